#pragma once
#include "engine/Run.h"
#include "liveops/activities/ActivityBase.h"

// For a festival with a puzzle; nothing uses it yet.
//
// A picture in pieces: the player collects them and lays them out, and so many that lie bring a reward.
class Activity_Jigsaw : public DatedActivity, public Singleton<Activity_Jigsaw> {
public:
    struct Config {
        int TotalJigsaw = 0;
        std::map<int, std::vector<RewardItem>> Rewards; // by the number of pieces that lie
    };
    const Config& ActivityConfig() const { return config; }
    int JigsawCount() const { return jigsawCount; } // collected so far
    const std::set<int>& UnlockPos() const { return unlockPos; }
    bool HasClaimed(int pieces) const { return claimedReward.contains(pieces); }

    bool AddJigsaw(int count);
    // From 1 on.
    bool TryUnlock(int position);
    // True once: now that reward is his.
    bool TryClaimReward(int pieces);

private:
    bool ReadConfig(const Json& document) override;
    void ResetProgress() override;
    std::vector<RewardItem> Unclaimed() const override;
    void Fields(SavedKeys& keys) override;
    Config config;
    int jigsawCount = 0;
    std::set<int> unlockPos, claimedReward;
};
