#include "definitions/GoalManager.h"
#include "persistence/LevelRecord.h"

Goal& GoalManager::Add(Goal goal) {
    goal.TimesToComplete = std::max(1, goal.TimesToComplete);
    auto& all = Instance().all;
    const auto known = std::ranges::find_if(
        all, [&](const Goal& each) { return each.LevelID == goal.LevelID && each.LocalID == goal.LocalID; });
    if (known == all.end()) {
        Goal& added = all.emplace_back(std::move(goal));
        OnAdded->Raise(added);
        return added;
    }
    goal.InitFromSaveData(known->GetSaveDataObject());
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
    return group == FogGroupID::NONE || found == goals.end() ? nullptr : *found;
}
void GoalManager::CheckMainFogUnLock() {
    if (ProgressAllowed()) OnCheckMainFogUnLock->Raise();
}
void GoalManager::Count(const GameAction& action) {
    if (Game::InAHomeArea() || !ProgressAllowed()) return;
    for (Goal* goal : Of(Game::CurrentLevelID()))
        if (goal->Counts(action)) goal->SatisfyOnce(action.amount);
}
