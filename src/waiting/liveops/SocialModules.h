#pragma once
#include "definitions/RewardItem.h"
#include "liveops/activities/ActivityBase.h"
#include "liveops/social/ChatModule.h"

// For leagues, friends and ranks; nothing uses it yet.
//
// The doors of what players do together, and what is fixed about them. Of all this the game has the league's room; the
// others wait for a server that knows them.

struct RankSystem : Singleton<RankSystem> {};

struct LeagueSystem : Singleton<LeagueSystem> {
    ChatSystem _ChatSystem;
};
enum class LeaguePlayerState : std::int32_t { NoLeague, WaitForJoin, InLeague };
enum class AcceptResultState : std::int32_t { None, Wait, Accept, Reject };

struct LeaderboardSystem : Singleton<LeaderboardSystem> {
    enum class ClaimResult : std::int32_t { Success, HasClaimed, Error };
    static constexpr const char* cloudFuncPrefix = "leaderboard";
    bool AddSnapMessageListener = false, isDebug = true;
};
// What a leaderboard's activity begins with: it goes on whatever its text says.
struct SampleActivity_WeekendActivity : ActivityBase {
    bool ReadText(const std::string&) override { return true; }
    void Fields(SavedKeys&) override {}
};

struct InvitePlayerSystem : Singleton<InvitePlayerSystem> {
    bool AddSnapMessageListener = false;
};
struct InvitePlayerWithLinkSystem : Singleton<InvitePlayerWithLinkSystem> {};
struct InvitePlayerTreeDonate {
    struct ItemPack {
        std::string name;
        float num = 0;
    };
};
struct LevelProgressReward {
    int level = 0;
    std::vector<RewardItem> rewards;
};
struct ClaimLevelState {
    bool HasClaimed = false, ShowTip = false;
};

struct FriendsSystem : Singleton<FriendsSystem> {
    bool AddSnapMessageListener = false;
};
struct FriendsHelpSystem : Singleton<FriendsHelpSystem> {};
enum class ClaimGiftState : std::int32_t { NoGift, Success, Error };

struct LoadingPromotionSystem : Singleton<LoadingPromotionSystem> {
    struct PackageInfo {
        float anchor_y = 0.6f, pivot_y = 0.5f;
    };
};
// Of an advert for another game: class SpringAD : public CrossPromotionADBase<SpringAD>.
template <class T> struct CrossPromotionADBase : Singleton<T> {
    bool initSuccess = false, hasAddListener = false;
};
