#pragma once
#include "engine/Run.h"
#include "foundation/DateTime.h"

// Pictures of the player's own that he can only win: one with the last step of each weekly event, one with each of his
// neighbours' new clothes.
class EventProfileManager : public Singleton<EventProfileManager> {
public:
    // What an event gives that began then: drawn from those that he hasn't got, and the same until the next one
    // begins. Empty when he has them all.
    static std::string GetNowProfile(DateTime eventStart);
    static bool IsUnlockProfile(const std::string& picture);
    // Of an event that is over by then, and went to its end.
    static void TakeWhatIsLeft(DateTime eventEnd);
    // He has won it. False when he has it already, or it isn't one of these.
    static bool AddProfile(const std::string& picture);

    // Saved as "mk_eventProfile".
    static constexpr const char* ReadError = "EventProfileManager ReadStream error:";
    template <class Archive> void Fields(Archive& archive) {
        archive.Version(std::int32_t(1));
        archive(lastStartTimeStr, lastProfile);
        archive.Array(unlockProfiles);
    }

private:
    std::string lastStartTimeStr, lastProfile;
    std::vector<std::string> unlockProfiles;
};
