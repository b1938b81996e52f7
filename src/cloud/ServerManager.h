#pragma once
#include "engine/Json.h"
#include "engine/Promise.h"
#include "engine/Routine.h"
#include "engine/Run.h"
#include "engine/Signal.h"
#include "foundation/DateTime.h"

// The player's garden and the one that his account has in the cloud. Each sign-in compares them: one that goes on from
// the other is saved online by itself from then on, and where both have something of their own the player chooses.
// Until he has, neither is written over.
class ServerManager : public Singleton<ServerManager> {
public:
    static void Install();

    enum class Cloud : std::uint8_t {
        Empty,
        Known,     // this garden goes on from it
        Other,     // it has something that this one hasn't
        Unreadable // for this version of the game at least
    };
    enum class Next : std::uint8_t { Save, Take, Ask, Rest };
    // The whole decision. Nothing is to be lost here while the game starts, if the player is new, or if all that he did
    // here is in the online garden too. An account that this device doesn't trust is left alone.
    static Next Decide(Cloud there, bool isNothingToLose, bool isTrusted);

    // What the player asked for; he hears how it went.
    enum class Wish : std::uint8_t { None, Save, Load };
    static void Compare(Wish wish = Wish::None);
    static void SaveNow();
    // He may change over to another account, and this one keeps his garden as it is now. Whether one does so.
    static void SaveBeforeLeaving();
    static bool IsKeptElsewhere();
    static void LoadNow();
    // When all of this garden was online; empty: it isn't.
    static std::string LastSave();
    // Nothing is saved online until the gardens were compared again: somebody signs in.
    static void TakeOffCanSendServerMessage();

    // It is certain which garden he plays: they were compared, and he has chosen if he had to.
    inline static PerRun<Signal<>> OnSettled;

    // For testers, at once: the second copy of this garden is written; it is read, and the player chooses between both.
    static void Debug_sendData() { Instance().WriteBackup(); }
    static void Debug_requestRestore();

    // Something was given to this garden that no other one gets.
    static void Played() { Instance().hasPlayed = true; }

    // The other garden, as long as the player has to choose.
    struct Other {
        Json garden, baseInfo, record;
        std::string there;     // the save that lies in the cloud: this may be an older one
        DateTime Time() const; // when it was saved; none: nobody knows
    };
    static const std::optional<Other>& Question() { return Instance().other; }
    static void OpenQuestion();
    // His answer: the online garden takes the place of this one, or the other way round.
    static void Choose(bool takesOnline);

private:
    struct Found {
        Json baseInfo, garden, backup, record;
    };
    static Routine Meet(bool isThorough);
    static Routine Cover();
    void Settle(Wish wish, Found found);
    void GoOnFrom(const std::string& save, Wish wish, bool isDue);
    void Ask(Other question);
    bool Take(const Other& online) const;
    void Send(Wish wish);
    void SendBackup() const;
    void WriteBackup() const;
    void OnSaved();
    bool IsNothingToLose(const Json& online) const;
    static Promise<> AwaitGarden();
    static Routine Await(Promise<>::Resolver done);
    static Routine Return();
    static Routine Watch();

    bool canSend = false, isComparing = false, isSending = false, isLeaving = false;
    bool isStarting = true; // he hasn't done anything yet, and what the game does by itself is nothing to lose
    bool hasPlayed = false; // he has touched something since the garden was saved online
    bool isMarked = false;  // what is being saved just now goes online
    bool isToldOfUpdate = false;
    Wish wish = Wish::None; // the comparison that runs will answer it
    int account = 0;        // counts those that were signed in: answers for others come too late
    double next = 0;        // frames' seconds until it is saved online by itself
    Json baseInfo;
    std::optional<Other> other;
};
