#pragma once
#include "definitions/GameActionTypeID.h"
#include "definitions/RewardItem.h"
#include "definitions/Table.h"

enum class DailyGoalGroupID : std::int32_t { None, Easy, Normal, Permanent, Hard };

// Something to do within a day. Each day so many are drawn from every group.
class DailyGoalDefinition {
public:
    using List = std::vector<const DailyGoalDefinition*>;

    std::string GoalID;
    GameActionTypeID ObjectiveType = GameActionTypeID::None;
    std::string ObjectTargetCategory; // empty: whatever it is done with
    int Count = 0;
    int PlayerLevel = 0; // before it nobody is asked for it
    RewardItem Reward1;
    std::string KeyDec, IconPrefab;
    DailyGoalGroupID Group = DailyGoalGroupID::None;

    static void LoadData() { Table<DailyGoalDefinition>::LoadData(); }
    static const DailyGoalDefinition* GetDefinition(const std::string& id) {
        return Table<DailyGoalDefinition>::Find(id);
    }
    // Drawn anew each time, of what the player can do by now. From level 9 on the large order is always among them.
    static List SelectTodayGoals();
    bool AsksForSame(const DailyGoalDefinition& other) const; // but more or less of it

    static constexpr SheetInfo Sheet{
        .name = "Goals_Daily",
        .repeatedText = "ERROR:DailyGoalDefinition Found two Match Object Definitions with the same GoalID! --> [",
    };
    const std::string& Key() const { return GoalID; }
    void Read(const SheetRow& cell);
};
