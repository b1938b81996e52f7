/*
 * Reads the daily goals from their sheet and draws a day's selection, group by group. Each draw
 * looks at what was chosen before it, so the order of the draws decides which goals have to give
 * way.
 */
#include "definitions/DailyGoalDefinition.h"
#include "foundation/RandomUtil.h"
#include "persistence/Player.h"

void DailyGoalDefinition::Read(const SheetRow& cell) {
    cell("Goal ID", GoalID);
    cell.OrNone("Objective Type", ObjectiveType);
    cell("Object Target Category", ObjectTargetCategory);
    cell("Count", Count);
    cell("PlayerLevel", PlayerLevel);
    cell("Reward1", Reward1);
    cell("Key - Dec", KeyDec);
    cell("Icon Prefab", IconPrefab);
    cell.OrNone("Group", Group);
}

// The count doesn't matter, and an empty category matches each other one of the same type.
bool DailyGoalDefinition::AsksForSame(const DailyGoalDefinition& other) const {
    return ObjectiveType == other.ObjectiveType && (ObjectTargetCategory == other.ObjectTargetCategory ||
                                                    ObjectTargetCategory.empty() || other.ObjectTargetCategory.empty());
}

DailyGoalDefinition::List DailyGoalDefinition::SelectTodayGoals() {
    const int level = QZUserModel::Player::Instance().curentLevel;
    const DailyGoalDefinition* always = GetDefinition("Daily_Quest_13");
    List today;
    const auto draw = [&](DailyGoalGroupID group, int count) {
        List left = Table<DailyGoalDefinition>::All();
        // The fixed goal is kept out of the draws, so up to level 8 it doesn't appear at all.
        std::erase_if(left, [&](const DailyGoalDefinition* goal) {
            return goal->Group != group || goal == always || goal->PlayerLevel > level;
        });
        if (!left.empty() && int(left.size()) < count)
            Log::Error("SelectList error num > count ,num:" + Text::Of(count) + "  count:" + Text::Of(left.size()));
        for (; count > 0 && !left.empty(); --count) {
            List others = left; // "Fill 4 orders" beside "Fill 6 orders" would be one task
            std::erase_if(others, [&](const DailyGoalDefinition* goal) {
                return std::ranges::any_of(today, [&](const auto* asked) { return asked->AsksForSame(*goal); });
            });
            // If all that are left resemble a chosen goal, a similar one is better than one too
            // few.
            today.push_back(RandomUtil::RandomElement(others.empty() ? left : others));
            std::erase(left, today.back());
        }
    };
    using enum DailyGoalGroupID;
    const bool withAlways = always && level > 8;
    draw(Easy, 1);
    draw(Normal, 2);
    // Added before the permanent goals are drawn, so that they avoid its task. It takes the place
    // of one of them: 8 goals either way, if the groups suffice.
    if (withAlways) today.push_back(always);
    draw(Permanent, withAlways ? 2 : 3);
    draw(Hard, 1);
    draw(None, 1);
    return today;
}
