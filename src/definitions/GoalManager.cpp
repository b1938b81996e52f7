/*
 * Holds the goals of the areas in one deque and passes the player's actions on to those of the
 * area that is played. Add either appends a goal or overwrites the known one in its place, so the
 * pointers and references that the lookups give out stay valid while the deque grows. Lookups
 * filter the deque anew at each call and build a fresh vector of pointers. Chains and fogs are two
 * ways of grouping the same goals, and HasChains decides which of them an area's totals are taken
 * from.
 */
#include "definitions/GoalManager.h"
#include "definitions/LevelData.h"
#include "foundation/Errors.h"
#include "persistence/LevelRecord.h"

namespace {
constexpr std::array AllChains{GoalChainID::A, GoalChainID::B, GoalChainID::C};

// Needs a row in the sheet: an unknown area has no chains.
bool HasChains(std::string_view level) {
    const LevelData* area = Table<LevelData>::Find(std::string(level));
    return area && (area->IsAHomeArea || area->IsEventLevel());
}
} // namespace

Goal& GoalManager::Add(Goal goal) {
    if (!goal.PrefabName.empty() && !goal.TargetCategory.empty())
        DebugSetting::LogError(
            "A goal has both a Target Prefab Name AND and a Target Category ID. It can only have one "
            "or the other." +
            goal.LevelID + " " + goal.LocalID);
    // A target below 1 would be reached before anything was done, and a negative one would break
    // the clamping of the count, whose lower end is 0.
    goal.TimesToComplete = std::max(1, goal.TimesToComplete);
    auto& all = Instance().all;
    const auto known = std::ranges::find_if(
        all, [&](const Goal& each) { return each.LevelID == goal.LevelID && each.LocalID == goal.LocalID; });
    if (known == all.end()) {
        Goal& added = all.emplace_back(std::move(goal));
        OnAdded->Raise(added);
        return added;
    }
    // The progress has to be taken over before the old goal is overwritten below. The count is
    // clamped to the new target, and no signal is raised.
    goal.InitFromSaveData(known->GetSaveDataObject());
    // A place in a chain that was given once is kept, even if the new data names another chain.
    if (known->ChainQuestNumber > 0) {
        goal.ChainID = known->ChainID;
        goal.ChainQuestNumber = known->ChainQuestNumber;
    }
    return *known = std::move(goal);
}
std::vector<Goal*> GoalManager::Of(std::string_view level) {
    std::vector<Goal*> goals;
    for (Goal& goal : Instance().all)
        if (goal.LevelID == level) goals.push_back(&goal);
    return goals;
}
Goal* GoalManager::OfFog(FogGroupID group) {
    const auto goals = Of(Game::CurrentLevelID());
    const auto found = std::ranges::find(goals, group, &Goal::FogGroup);
    // Goals without a fog carry NONE too, so asking for NONE must not find one of them. With
    // several goals for one fog, the first that was entered is taken.
    return group == FogGroupID::NONE || found == goals.end() ? nullptr : *found;
}
void GoalManager::CheckMainFogUnLock() {
    if (ProgressAllowed()) OnCheckMainFogUnLock->Raise();
}
void GoalManager::Count(const GameAction& action) {
    if (Game::InAHomeArea() || !ProgressAllowed()) return;
    // The loop runs over a copy of the pointers, so a listener may add goals while it is counting.
    for (Goal* goal : Of(Game::CurrentLevelID()))
        if (goal->Counts(action)) goal->SatisfyOnce(action.amount);
}

Goal* GoalManager::AddChainGoal(Goal goal) {
    const auto refuse = [&](const char* why) {
        DebugSetting::LogError(why + goal.LevelID + " " + goal.LocalID);
        return nullptr;
    };
    if (!Contains(AllChains, goal.ChainID))
        return refuse("Trying to add a Chain Goal, but the goal does not have a chain set: ");
    if (!HasChains(goal.LevelID)) return refuse("Trying to add a Chain Goal to a non-home level: ");
    // Has to be counted before the goal is moved into Add. With two numbered goals in the chain, a
    // new one without a number gets 3; a known one keeps the number that Add has carried over.
    const int last = int(GoalChain(goal.LevelID, goal.ChainID).size());
    Goal& added = Add(std::move(goal));
    if (added.ChainQuestNumber == 0) added.ChainQuestNumber = last + 1;
    return &added;
}
std::vector<Goal*> GoalManager::GoalChain(std::string_view level, GoalChainID chain) {
    auto goals = Of(level);
    // A goal that has a chain but no number yet, because it came in through Add alone, isn't part
    // of the chain.
    std::erase_if(goals, [&](const Goal* goal) { return goal->ChainID != chain || goal->ChainQuestNumber == 0; });
    std::ranges::sort(goals, {}, &Goal::ChainQuestNumber);
    return goals;
}
int GoalManager::GoalChainTotalCount(std::string_view level) {
    int count = 0;
    for (const GoalChainID chain : AllChains) count += int(GoalChain(level, chain).size());
    return count;
}
int GoalManager::GoalsCompleteInAllChains(std::string_view level) {
    int count = 0;
    for (const GoalChainID chain : AllChains) count += CountCompleteGoalsInList(GoalChain(level, chain));
    return count;
}
int GoalManager::CountCompleteGoalsInList(const std::vector<Goal*>& goals) {
    return int(std::ranges::count_if(goals, &Goal::m_completed));
}
std::vector<Goal*> GoalManager::StarGoals(std::string_view level) {
    const LevelData* area = Table<LevelData>::Find(std::string(level));
    const bool isZoo = level.starts_with("Level_Zoo");
    if (!area || area->IsAHomeArea || !(isZoo || area->IsEventLevel() || area->IsNpcEventLevel())) return {};
    std::vector<Goal*> stars;
    // Where several goals share a fog, only the first that was entered gives a star.
    for (Goal* goal : Of(level))
        if (goal->FogGroup != FogGroupID::NONE && !Contains(stars, goal->FogGroup, &Goal::FogGroup))
            stars.push_back(goal);
    return stars;
}
int GoalManager::MaxStars(std::string_view level) {
    return HasChains(level) ? GoalChainTotalCount(level) : int(StarGoals(level).size());
}
int GoalManager::GoalsCompleteTotal(std::string_view level) {
    return HasChains(level) ? GoalsCompleteInAllChains(level) : CountCompleteGoalsInList(StarGoals(level));
}

void GoalManager::SetGoalInfoPanelTextAndState(int index) {
    OnGoalInfo->Raise();
    // The index is a place in the list that StarGoals builds now, so it holds only as long as the
    // goals stay the same. OnGoalInfo is raised even when the index is refused.
    if (VerifyGoalIndex(index)) StarGoals(Game::CurrentLevelID())[std::size_t(index)]->EverViewed = true;
}
bool GoalManager::VerifyGoalIndex(int index) {
    if (index >= 0 && index < int(StarGoals(Game::CurrentLevelID()).size())) return true;
    DebugSetting::LogError("Trying to set data for goals in the UI, but the index is out of bounds for the number of "
                           "star goals that are active. Index: " +
                           std::to_string(index));
    return false;
}
// The level is only the beginning of an id, which lets one call cover a whole family of areas. The
// land must be from 1 up, since 0 would match goals that have nothing to do with land.
Goal* GoalManager::FindLand(std::string_view level, int land) {
    auto& all = Instance().all;
    const auto found = std::ranges::find_if(
        all, [&](const Goal& goal) { return goal.LevelID.starts_with(level) && goal.PremiumLand() == land; });
    return found == all.end() ? nullptr : &*found;
}
