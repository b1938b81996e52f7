#pragma once
#include "engine/Json.h"
#include "engine/Pch.h"

// Messages from the server to the player who plays: each member of his document "messages" is one, by its name.
//     SnapMessageSystem::Listen("friend_request", [](const std::string&, const Json& who) { return Add(who); });
// All whose key fits hear of it, those with the exact one first; then it is taken out of the document.
class SnapMessageSystem : public Singleton<SnapMessageSystem> {
public:
    // False: not yet, and the message stays.
    using Hear = std::function<bool(const std::string& key, const Json& message)>;
    static void Listen(const std::string& key, Hear hear);
    static void ListenTo(const std::string& pattern, Hear hear); // searched anywhere in the key

    // All of them, for who needs several together. He takes them out himself, and may leave something in their place.
    inline static PerRun<Signal<const Json&>> OnMessages;
    static void TakeOut(const std::vector<std::string>& keys, Json::Object left = {});

    // Whoever wasn't ready hears again what is still there.
    static void Look();
    static void Install();

private:
    void Write();
    Json messages; // as the cloud told them last; null is what was taken out since then
    std::string account;
    Json change;            // what becomes of the document
    bool isLooking = false; // then all of it is written at once
};
