#pragma once
#include "definitions/RewardItem.h"
#include "engine/Ref.h"

class MatchObjectDefinition;
class UIPanel_RingGame;

// How far the player is with the ring puzzles, and the one that he plays. The first five belong to the opening, where
// lessons and blocks on the board begin them; all are in a list later on, three more for each of his levels.
//     RingSenceManager::StartRingLevel(2, false, [] { ... }, true);
// Over the board lies a panel meanwhile. The call comes when the puzzle is solved and its prize is there; when the
// player leaves it, only in a lesson, which has to go on.
class RingSenceManager : public Singleton<RingSenceManager> {
public:
    // Nothing happens while one is played, or when there is no such level: false. isPlayed: its prize was had before.
    static bool StartRingLevel(int level, bool isPlayed, std::function<void()> callback = {}, bool isTutor = false);
    // What a solved one gives. First prizes that lie on the board already are shown, but not given.
    struct Prize {
        RewardItem item;
        bool isOnBoard = false;
        bool isOfLesson = false; // its first one: who handed it over isn't known yet
    };
    // The last ring has fallen. From now on the prize is the player's, also when the game ends while he looks at it.
    static Prize Solve();
    // Of the one that is played. Solved, it gives what it holds and is remembered.
    static void EndRingLevel(bool isSuccess);
    // For who begins something anew: the puzzle goes, and nothing follows it.
    static void ClearRingLevel();
    static Prize PrizeOf(int level, bool isTutor);
    static bool IsPlayRing() { return bool(Instance().panel); }
    static bool IsPlayedIn(const UIPanel_RingGame& panel) { return Instance().panel == &panel; }

    // Whether the player may choose one himself.
    static bool IsOpen();
    static bool IsUnlock(int level);
    static int LevelOfUnlock(int level); // of the player, from which on he may play it
    static bool IsPlayedLevel(int level);
    static bool IsFirstGuided() { return Instance().IsClear(1); } // he has begun the first one
    static bool IsRealFinishLevel_1();                            // and solved it

    // The first orders, and the first chest, are shown once. A ring lies on that chest: once it is off, the next one of
    // its chain holds what the player needs.
    bool IsGuidedOrderBtn = false, IsGuidedFirstChest = false;
    static constexpr std::string_view GuidedFirstChestChain = "window.codex.branch.CH_A";
    static constexpr std::array FirstChestLoot{"NPC_B1", "NPC_B2", "A1", "A1", "PR_C1"};
    void PackFirstChest(); // also for who came to it without the ring
    static std::vector<std::string> TakeFirstChestLoot(const MatchObjectDefinition& chest);

    template <class Archive> void Fields(Archive& archive) {
        const int version = archive.Version(2);
        archive.Array(ClearLevel);
        if (version > 1) archive(IsGuidedOrderBtn, IsGuidedFirstChest);
    }

    // ---- Nothing uses it yet
    static bool IsSecondGuided() { return Instance().IsClear(2); }

private:
    // Among the levels: the first one was solved, not only begun; the first chest is still closed.
    static constexpr int RealFinish = -1, FirstChestWaits = -2;
    bool IsClear(int level) const { return Contains(ClearLevel, level); }
    void Remember(int level) {
        if (!IsClear(level)) ClearLevel.push_back(level);
    }
    std::vector<int> ClearLevel;
    Ref<UIPanel_RingGame> panel; // of the one that is played
    int nowLevel = 0;
    std::optional<Prize> won; // it is solved
    int rewardID = -1;        // by which its prize is kept
    bool isTutor = false;
    std::function<void()> callback;
};
