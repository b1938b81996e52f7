#pragma once
#include "definitions/GameActionHandler.h"
#include "engine/Ref.h"
#include "foundation/Sum.h"

class MainGoalDefinition;

// A quest that the player has, or had: its row says what there is to do, this how far he is.
class MainGoals : public Living {
public:
    std::string GoalID;
    int TimesDoneSoFar = 0, TimesToComplete = 1;
    bool m_received = false; // it was paid
    bool m_dialogShownBefore = false, m_taskShownBefore = false;
    const MainGoalDefinition* GoalDefinition = nullptr; // none when the game knows it no more

    MainGoals() = default; // to be read
    explicit MainGoals(const MainGoalDefinition& row);

    bool Complete() const { return TimesDoneSoFar >= TimesToComplete; }
    // How far the player is, for him: land is opened at once, but its light is gathered for days.
    struct Progress {
        int done = 0, all = 1;
        std::string Text() const;
    };
    Progress Shown() const;
    GameActionTypeID GoalType() const;
    bool Counts(const GameAction& action) const;
    void SatisfyValue(int times) { TimesDoneSoFar = std::min(Sum(TimesDoneSoFar, times), TimesToComplete); }

    // What is asked for was done before the quest began, and can't be done again. It may also take over how many there
    // are.
    bool Check_Complete();
    // It can't be done any more.
    bool Check_Error() const;
    // It asks for a crop whose beds sleep, or for trees and rocks where the last one has gone.
    bool IsOutOfReach() const;

    // Whether something that was done is what a quest, a daily goal or a pass asks for: of a thing, of a category, or
    // of anything when both are empty.
    static bool Verifiy_Conform(const GameAction& action, const std::string& target, const std::string& category);

    template <class Archive> void Fields(Archive& archive) {
        const int version = archive.Version(std::uint8_t(2));
        archive(GoalID);
        Count16(archive, TimesDoneSoFar);
        Count16(archive, TimesToComplete);
        archive(m_received, m_dialogShownBefore);
        if (version > 1) archive(m_taskShownBefore);
        if constexpr (Archive::Reads) Recognise();
    }

private:
    template <class Archive> static void Count16(Archive& archive, int& count) {
        auto saved = std::uint16_t(std::clamp(count, 0, int(UINT16_MAX)));
        archive(saved);
        if constexpr (Archive::Reads) count = saved;
    }
    void Recognise(); // by its id, after it was read
};
