/*
 * Keeps tasks whose stars bring points, and a pass whose levels open with those points.
 * AddTaskFinishCount() adds progress, TryClaimStar() turns the next star reached into points, and
 * TryClaimPass() marks a level as collected, one with a pay reward only after OnBuyPassComplete().
 * Claims change and save the state, while handing out a level's rewards is left to the caller.
 * Unclaimed() works out what was earned but never claimed.
 */
#include "waiting/liveops/Activity_TaskPass.h"
#include "engine/Text.h"

bool Activity_TaskPass::ReadConfig(const Json& document) {
    if (!document["tasks"].IsList() || !document["pass"].IsObject())
        throw std::invalid_argument("there are no tasks, or no pass");
    Config read{.PayID = ActivityText::Whole(document, "pay_id")};
    std::set<std::string> known;
    for (const Json& task : document["tasks"].Items()) {
        const std::string id = task.GetString("id");
        // Progress is stored by id, so two tasks with the same one would share it. An empty or
        // repeated id rejects the whole document.
        if (id.empty() || !known.insert(id).second)
            throw std::invalid_argument("this is no task of its own: " + task.Write());
        // Left out of the tasks, though its id stays taken.
        if (!task.Find("type")) continue;
        TaskConfig one{id, task.GetString("type"), task.GetString("target"), task.GetString("icon"),
                       task.GetString("desc")};
        // Stars keep their place in the list: if only 1 and 3 are given, the second is left at its
        // defaults. GetTask() passes over stars whose count isn't above 0.
        for (const int star : {1, 2, 3})
            if (const Json* found = task["stars"].Find(Text::Of(star))) {
                one.Stars.resize(std::size_t(star));
                one.Stars.back() = {ActivityText::Whole(*found, "count"), ActivityText::Whole(*found, "point")};
            }
        read.Tasks.push_back(std::move(one));
    }
    int before = 0;
    for (int level = 1; level <= 100; ++level)
        if (const Json* found = document["pass"].Find(Text::Of(level))) {
            PassConfig& pass = read.PassConfigs[level];
            pass = {.IsPayReward = found->GetBool("is_pay"), .Rewards = ActivityText::Rewards((*found)["rewards"])};
            // Such a level leaves the running value alone, so the next tier is measured from the
            // last level that had points.
            if (!found->Find("need_points")) continue;
            pass.Need_points = ActivityText::Whole(*found, "need_points");
            // The document gives totals, and the tier is the step from the one before: 10, 30 and
            // 60 give tiers of 10, 20 and 30.
            pass.Tier_points = pass.Need_points - std::exchange(before, pass.Need_points);
        }
    config = std::move(read);
    return DatedActivity::ReadConfig(document);
}
// The number of purchases and the rewards left over are not reset here.
void Activity_TaskPass::ResetProgress() {
    isPay = false;
    points = 0;
    taskDatas.clear();
    collectedPass.clear();
}
void Activity_TaskPass::Fields(SavedKeys& keys) {
    int version = 1;
    Json tasks{Json::List()};
    for (const auto& [id, task] : taskDatas)
        tasks.Add(Json::Object{{"id", id}, {"progress", task.progress}, {"star", task.finishStar}});
    keys("A_TaskPass_Version", version);
    keys("A_TaskPass_EndDate", EndDate);
    keys("A_TaskPass_TotalPayCount", totalPayCount);
    keys("A_TaskPass_IsPay", isPay);
    keys("A_TaskPass_Points", points);
    keys("A_TaskPass_TaskDatas", tasks);
    keys("A_TaskPass_CollectedPass", collectedPass);
    keys("A_TaskPass_LeftOver", leftOver);
    // For saving, the list built above was all that was needed; only loading has to turn it back
    // into the map.
    if (!keys.IsLoading()) return;
    taskDatas.clear();
    for (const Json& task : tasks.Items())
        if (const std::string id = task.GetString("id"); !id.empty())
            taskDatas[id] = {task.GetInt("progress"), task.GetInt("star")};
}

// The pointer leads into config.Tasks and is good only until ReadConfig() replaces the config.
const Activity_TaskPass::TaskConfig* Activity_TaskPass::Find(const std::string& taskID) const {
    const auto found = std::ranges::find(config.Tasks, taskID, &TaskConfig::TaskID);
    return found == config.Tasks.end() ? nullptr : &*found;
}
// Shows the first star above the last claimed one that has a count. With counts of 5, 10 and 20,
// star 1 claimed and a progress of 12, that is star 2, and it can be claimed; after that it is
// star 3, which can't yet.
Activity_TaskPass::TaskInfo Activity_TaskPass::GetTask(const TaskConfig& task) const {
    const auto known = taskDatas.find(task.TaskID);
    const TaskData data = known == taskDatas.end() ? TaskData() : known->second;
    TaskInfo info{.progress = data.progress, .finishStar = data.finishStar};
    const auto show = [&](int star) {
        const StarInfo& shown = task.Stars[std::size_t(star - 1)];
        info.targetStar = star;
        info.targetCount = shown.targetCount;
        info.targetRewardPoint = shown.point;
        return shown.targetCount > 0;
    };
    const int last = int(task.Stars.size());
    for (int star = std::max(0, data.finishStar) + 1; star <= last; ++star)
        if (show(star)) {
            info.CanClaim = data.progress >= info.targetCount;
            return info;
        }
    // A finished task still shows the numbers of its last star.
    if (last > 0) show(last);
    info.IsFinish = true;
    return info;
}

bool Activity_TaskPass::AddTaskFinishCount(const std::string& taskID, int count) {
    if (!HasBegun() || !Find(taskID)) return false;
    // The first count creates the entry; unknown ids were turned away above, so they leave none
    // behind.
    int& progress = taskDatas[taskID].progress;
    // Added in 64 bits and capped at INT32_MAX, so the progress can't wrap round. A negative count
    // adds nothing.
    progress = int(std::min<std::int64_t>(INT32_MAX, std::int64_t(progress) + std::max(0, count)));
    SaveToLocal();
    return true;
}
bool Activity_TaskPass::AddTaskFinishCount(const std::string& type, const std::string& target, int count) {
    bool counts = false;
    // An empty target accepts every target. One event may count for several tasks, and the result
    // is true if at least one took it.
    for (const TaskConfig& task : config.Tasks)
        if (task.Type == type && (task.Target.empty() || task.Target == target))
            counts |= AddTaskFinishCount(task.TaskID, count);
    return counts;
}
void Activity_TaskPass::OnBuyPassComplete() {
    // Loads first, so that the purchase is added to the saved state and saving doesn't put older
    // values from memory over it. HasBegun() isn't asked: the purchase is recorded in either case.
    LoadFromLocal();
    isPay = true;
    ++totalPayCount;
    SaveToLocal();
}
bool Activity_TaskPass::TryClaimStar(const std::string& taskID) {
    const TaskConfig* task = HasBegun() ? Find(taskID) : nullptr;
    const TaskInfo info = task ? GetTask(*task) : TaskInfo();
    if (!info.CanClaim) return false;
    // Takes the star that was shown, not just the next number: if star 2 has no count, this goes
    // from 1 to 3.
    taskDatas[taskID].finishStar = info.targetStar;
    points += info.targetRewardPoint;
    SaveToLocal();
    return true;
}
// The parameter hides the member of the same name, so that Unclaimed() can ask with more points
// than were claimed.
bool Activity_TaskPass::CanClaim(int level, const PassConfig& pass, int points) const {
    return points >= pass.Need_points && (isPay || !pass.IsPayReward) && !HasClaimed(level);
}
bool Activity_TaskPass::TryClaimPass(int level) {
    const auto pass = config.PassConfigs.find(level);
    if (!HasBegun() || pass == config.PassConfigs.end() || !CanClaim(level, pass->second, points)) return false;
    collectedPass.insert(level);
    SaveToLocal();
    return true;
}
// The stars of what he has done count as well.
std::vector<RewardItem> Activity_TaskPass::Unclaimed() const {
    std::vector<RewardItem> all;
    // A copy: the stars counted below raise only this sum, not the saved points.
    int earned = points;
    for (const TaskConfig& task : config.Tasks) {
        const auto done = taskDatas.find(task.TaskID);
        if (done == taskDatas.end()) continue;
        // Here star is an index from 0, so finishStar already points at the first unclaimed one.
        // With counts of 5, 10 and 20, star 1 claimed and a progress of 12, only the points of
        // star 2 are added.
        for (int star = std::max(0, done->second.finishStar); star < int(task.Stars.size()); ++star)
            if (const StarInfo& one = task.Stars[std::size_t(star)]; done->second.progress >= one.targetCount)
                earned += one.targetCount > 0 ? one.point : 0;
    }
    // Levels with a pay reward are included only if the pass was bought, as CanClaim() checks that
    // too.
    for (const auto& [level, pass] : config.PassConfigs)
        if (CanClaim(level, pass, earned)) all.insert(all.end(), pass.Rewards.begin(), pass.Rewards.end());
    return all;
}
