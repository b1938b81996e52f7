#pragma once
#include "definitions/GameActionTypeID.h"
#include "definitions/RewardItem.h"
#include "definitions/Table.h"

// A quest: what there is to do, when it begins, and what it brings. Those of home and of the neighbours' islands stand
// in two sheets.
class MainGoalDefinition {
public:
    std::string GoalID, DialogId;
    GameActionTypeID ObjectiveType = GameActionTypeID::None;
    std::string ObjectTargetPrefabName;
    int Count = 0, CountMin = 0, CountMax = 0; // without a count one of the range is drawn
    std::vector<std::string> FrontGoal;        // must be done before it begins
    std::vector<std::string> Unlock;           // may begin after it
    std::string FogCleared;
    std::string PieceUnlocked, PieceNotUnlocked; // things known, or not yet known; or the island that it belongs to
    int PlayerLevel = 0, TutorialStep = 0;
    RewardItem Reward1, Reward2, Reward3;
    std::string KeyText, KeyDec, KeyHelp, IconPrefab;

    static const MainGoalDefinition* GetDefinition(const std::string& id) {
        return Table<MainGoalDefinition>::Find(id);
    }
    bool IsEventNpcGoal() const;
    std::string Task() const; // what there is to do, in words
    // Whether it may begin now, as far as its own row says.
    bool IsFullCondition() const;

    static constexpr SheetInfo Sheet{.name = "Goals_Main",
                                     .addition = "Goals_Eventnpc",
                                     .repeatedText = "ERROR: Found two goals with the same GoalID! --> ["};
    const std::string& Key() const { return GoalID; }
    void Read(const SheetRow& cell);
};
