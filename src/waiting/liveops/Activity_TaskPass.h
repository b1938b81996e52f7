#pragma once
#include "engine/Run.h"
#include "liveops/activities/ActivityBase.h"

// For a pass with tasks of its own; nothing uses it yet.
//
// Tasks that the player does while he plays, each in up to three steps. Their stars bring points, and with these he
// climbs from level to level of a pass. Some levels are for those who have bought it.
class Activity_TaskPass : public DatedActivity, public Singleton<Activity_TaskPass> {
public:
    struct StarInfo {
        int targetCount = 0, point = 0;
    };
    struct TaskConfig {
        std::string TaskID, Type, Target, Icon, Description; // without a target everything of its type counts
        std::vector<StarInfo> Stars;
    };
    struct PassConfig {
        bool IsPayReward = false;
        int Need_points = 0, Tier_points = 0; // since the beginning, and since the level before
        std::vector<RewardItem> Rewards;
    };
    struct Config {
        std::vector<TaskConfig> Tasks;
        int PayID = 0;
        std::map<int, PassConfig> PassConfigs; // by level
    };
    struct TaskInfo {
        int progress = 0, finishStar = 0;
        int targetStar = 0, targetCount = 0, targetRewardPoint = 0; // what he works at
        bool CanClaim = false, IsFinish = false;
    };
    const Config& ActivityConfig() const { return config; }
    TaskInfo GetTask(const TaskConfig& task) const;
    int Points() const { return points; }
    bool IsPay() const { return isPay; }
    int PayCounts() const { return totalPayCount; } // over all turns
    bool HasClaimed(int level) const { return collectedPass.contains(level); }

    // Something was done. True when it counts for a task.
    bool AddTaskFinishCount(const std::string& type, const std::string& target, int count);
    bool AddTaskFinishCount(const std::string& taskID, int count);
    // PayID was paid; also when that was told late.
    void OnBuyPassComplete();
    bool TryClaimStar(const std::string& taskID);
    // True once: now the rewards of that level are his.
    bool TryClaimPass(int level);

private:
    struct TaskData {
        int progress = 0, finishStar = 0;
    };
    bool ReadConfig(const Json& document) override;
    void ResetProgress() override;
    std::vector<RewardItem> Unclaimed() const override;
    void Fields(SavedKeys& keys) override;
    const TaskConfig* Find(const std::string& taskID) const;
    bool CanClaim(int level, const PassConfig& pass, int points) const;
    Config config;
    int totalPayCount = 0, points = 0;
    bool isPay = false;
    std::map<std::string, TaskData> taskDatas;
    std::set<int> collectedPass;
};
