/*
 * Keeps the day's goals from the draw to the reward. Actions reach Count, which raises the goals
 * they fit. FinishDailyGoals pays a complete one and moves the goal for all the others a step on.
 * UpdateTodayGoals draws a new list when the saved stamp isn't of today, but only after
 * CollectWhatIsLeft has paid what was done. Goals in the list called today have a definition;
 * those whose row is gone are kept apart.
 */
#include "quests/DailyGoalsManager.h"
#include "bridge/AnalyticsUtils.h"
#include "bridge/UPushNotification.h"
#include "definitions/DailyGoalDefinition.h"
#include "definitions/EconTypes.h"
#include "engine/Moments.h"
#include "foundation/DevTools.h"
#include "foundation/Sum.h"
#include "foundation/Terms.h"
#include "foundation/TimerSystem.h"
#include "persistence/Commit.h"
#include "persistence/SavedModules.h"
#include "quests/MainGoals.h"
#include "ui/GuideGate.h"
#include "ui/Popups.h"
#include "ui/Toast.h"

using enum GameActionTypeID;

bool DailyGoals::IsOfAll() const {
    return GoalDefinition->ObjectiveType == CompleteDaily;
}
int DailyGoals::TimesToComplete() const {
    // It follows the length of today's list: of 8 goals it needs 7, and if one of them has lost
    // its row on reading, 6.
    return IsOfAll() ? int(DailyGoalsManager::Instance().today.size()) - 1 : GoalDefinition->Count;
}
// The name stays empty, so the category decides. CompleteDaily isn't among the types that
// Verifiy_Conform accepts: that goal is moved by FinishDailyGoals alone.
bool DailyGoals::Counts(const GameAction& action) const {
    return !Complete() && GoalDefinition->ObjectiveType == action.type &&
           MainGoals::Verifiy_Conform(action, "", GoalDefinition->ObjectTargetCategory);
}

// ---- The day

const std::vector<RewardItem>& DailyGoalsManager::PermanentCircle() {
    // The save holds a position in this list, so another order changes what a saved index means.
    static const std::vector<RewardItem> circle{{"Soft4", 1, RewardTargetType::Garden},
                                                {"Hard4", 1, RewardTargetType::Garden},
                                                {"Soft5", 1, RewardTargetType::Garden},
                                                {"SK3_PR", 1, RewardTargetType::Garden},
                                                {"CH_NPC", 1, RewardTargetType::Garden}};
    return circle;
}
bool DailyGoalsManager::UpdateTodayGoals() {
    DailyGoalsManager& all = Instance();
    // Area entry and the turn of the day both come here; a second call on the same day must change
    // nothing.
    if (all.drawn.IsToday()) return false;
    // Before the list is cleared, and before the circle is moved: paying the last goals can
    // complete and collect the one for all, which the next step asks about.
    CollectWhatIsLeft();
    all.drawn = TimeStamp(TimerService::UtcNow());
    // Without yesterday's big reward the index stays. From the last one it goes (4 + 1) % 5 = 0,
    // back to the first.
    if (IsTodayReceived()) all.index = (all.index + 1) % int(PermanentCircle().size());
    all.today.clear();
    all.unknown.clear();
    for (const DailyGoalDefinition* row : DailyGoalDefinition::SelectTodayGoals())
        all.today.push_back({.GoalID = row->GoalID, .GoalDefinition = row});
    OnChanged->Raise();
    AutoCommit::Soon();
    return true;
}
DateTime DailyGoalsManager::GetDailyRefreshTime() {
    return TimerService::Tomorrow();
}
std::vector<DailyGoals> DailyGoalsManager::GetTodayGoals() {
    std::vector<DailyGoals> goals = Instance().today;
    // Ranks are 0 for complete, 1 for unfinished, 2 for collected. The stable sort keeps the drawn
    // order within a rank, and it works on a copy, so the saved order stays.
    std::ranges::stable_sort(goals, {}, [](const DailyGoals& goal) { return goal.m_received ? 2 : !goal.Complete(); });
    return goals;
}
// The pointer leads into the vector, so it holds only until today is cleared or grows. Null when
// no such goal was drawn.
DailyGoals* DailyGoalsManager::OfAll() {
    const auto found = std::ranges::find_if(today, &DailyGoals::IsOfAll);
    return found == today.end() ? nullptr : &*found;
}
bool DailyGoalsManager::IsTodayReceived() {
    const DailyGoals* goal = Instance().OfAll();
    return goal && goal->m_received;
}
int DailyGoalsManager::CountToCollect() {
    // Zero while locked, which also keeps CollectWhatIsLeft from greeting or paying then.
    return IsLocked() ? 0 : int(std::ranges::count_if(Instance().today, &DailyGoals::MayCollect));
}
std::string DailyGoalsManager::Progress() {
    const auto& today = Instance().today;
    return std::to_string(std::ranges::count_if(today, &DailyGoals::Complete)) + "/" + std::to_string(today.size());
}
bool DailyGoalsManager::IsLocked() {
    return GuideGate::IsLegal_Local(SoftGuideType::lockTask);
}

// ---- What is done

// Wherever it is done: who merges on an island has merged.
void DailyGoalsManager::Count(const GameAction& action) {
    for (DailyGoals& goal : today)
        if (goal.Counts(action)) Satisfy(goal, action.amount);
}
void DailyGoalsManager::Satisfy(DailyGoals& goal, int times) {
    if (IsLocked()) return;
    // No further than what is needed: 3 done of 5 and 4 more make 5.
    goal.TimesDoneSoFar = std::min(Sum(goal.TimesDoneSoFar, times), goal.TimesToComplete());
    OnChanged->Raise();
}

bool DailyGoalsManager::FinishDailyGoals(const std::string& id, const Rewards::From& from) {
    std::vector<DailyGoals>& today = Instance().today;
    const auto goal = std::ranges::find(today, id, &DailyGoals::GoalID);
    if (goal == today.end() || !goal->MayCollect()) return false;
    // Marked before anything is paid, so that a second call for the same goal finds MayCollect
    // false.
    goal->m_received = true;
    std::vector<RewardItem> rewards{goal->GoalDefinition->Reward1};
    // The goal for all adds today's entry of the circle to its own reward. Any other lifts the
    // goal for all by one, so the last of them completes it.
    if (goal->IsOfAll())
        rewards.push_back(PermanentCircle()[std::size_t(Instance().index)]);
    else if (DailyGoals* all = Instance().OfAll())
        Instance().Satisfy(*all, 1);
    // This goal is counted already: the first of the day gives 1 and starts the activity, the last
    // gives the list's length and ends it.
    const auto collected = int(std::ranges::count_if(today, &DailyGoals::m_received));
    if (collected == 1) AnalyticsUtils::TrackActivityStart("daily_goals", "");
    if (collected == int(today.size())) AnalyticsUtils::TrackActivityEnd("daily_goals");
    AnalyticsUtils::TrackActivityStep("daily_goals", collected);
    if (goal->IsOfAll())
        Rewards::Send(rewards, EnumEconEarnType::GOAL_DAILY, from);
    else // coins may count anew
        Rewards::Grant(rewards, EnumEconEarnType::GOAL_DAILY, from, RewardTargetType::Garden);
    OnChanged->Raise();
    Commit();
    return true;
}

// What was done and not collected is the player's, also when the day is over. That of all of them comes last.
void DailyGoalsManager::CollectWhatIsLeft() {
    // Looked at before the loop, as nothing is left to count after it.
    if (CountToCollect() > 0) Popups::Ask("greeting", [] { Toast::ShowTip(Say("screen.tasks.yesterday")); });
    // Counted anew each round, because a payment may complete the goal for all. A refusal must end
    // the loop, or it would find the same goal again forever.
    while (CountToCollect() > 0)
        if (!FinishDailyGoals(std::ranges::find_if(Instance().today, &DailyGoals::MayCollect)->GoalID, {})) return;
}

// ---- What is saved

template <class Archive> void DailyGoalsManager::Fields(Archive& archive) {
    archive.Version(std::uint8_t(1));
    // One byte each, so both lists together may hold 255 goals at most.
    auto step = std::uint8_t(index), count = std::uint8_t(today.size() + unknown.size());
    std::uint64_t seconds = drawn.GetTime();
    archive(step, seconds, count);
    if constexpr (Archive::Reads) {
        // Keeps the index inside the circle: with five entries a saved 6 becomes 1.
        index = step % int(PermanentCircle().size());
        drawn = TimeStamp(seconds);
        today.clear();
        unknown.clear();
        for (; count > 0; --count) {
            DailyGoals goal;
            archive(goal);
            // The row is found again by id and not saved. A goal without one goes to unknown,
            // where no method asks for its row, and is written back behind today's.
            goal.GoalDefinition = DailyGoalDefinition::GetDefinition(goal.GoalID);
            (goal.GoalDefinition ? today : unknown).push_back(std::move(goal));
        }
    } else
        for (const auto* some : {&today, &unknown})
            for (const DailyGoals& goal : *some) archive(goal);
}

void DailyGoalsManager::Install() {
    SavedModules::Add<DailyGoalsManager>("mk_dailytask");
    GameActionHandler::OnAction->Connect([](const GameAction& action) { Instance().Count(action); });
    // A device whose clock is wrong must not lose today's: they wait for the server's time, if there is any.
    const auto update = [] { UpdateTodayGoals(); };
    Moments::Enter("area entry", "goal progress", [update] { TimerSystem::TryExcuteWithServerUtc(update, update); });
    TimerSystem::Instance().RefreshOnNextDay.Connect(update);
    // While there is an hour left, and something to be had.
    UPushNotification::OnLeave->Connect([] {
        constexpr int hour = 3600, day = 24 * hour;
        // Due an hour before the refresh, or 24 hours later when the big reward is collected: with
        // a refresh at midnight that is 23:00 today or 23:00 tomorrow.
        if (!IsLocked())
            UPushNotification::AddMessage(PushMessageID::DailyTimeout, "daily_goal",
                                          TimeStamp(GetDailyRefreshTime() - hour + (IsTodayReceived() ? day : 0)), day);
    });
    DevTools::AddState("tasks", [] {
        Json::Object tasks;
        for (const DailyGoals& goal : Instance().today) {
            const std::string progress =
                std::to_string(goal.TimesDoneSoFar) + "/" + std::to_string(goal.TimesToComplete());
            tasks.emplace_back(goal.GoalID, goal.m_received ? "collected" : progress);
        }
        return Json(std::move(tasks));
    });
}
