#pragma once
#include "definitions/GameActionHandler.h"

struct SaveData_Goal;

enum class GoalChainID : std::int32_t { NONE = -1, A, B, C };

// Something to reach in an area, which then opens a part of its fog: so many magic wands, a thing that was made, land
// that is bought.
struct Goal {
    GameActionTypeID GoalType = GameActionTypeID::None;
    std::string LevelID, LocalID; // unique within its area
    FogGroupID FogGroup = FogGroupID::NONE;
    std::string PrefabName, TargetCategory; // what it has to be done with: a thing, or any of a category; "ANY"
    int TimesToComplete = 1;
    std::string locKey_text = "Goals/Title/Fog", locKey_helpText;
    std::string IconPrefabName;
    int SkipCostGems = -1;            // for which the player may pay it away; not at all below 1
    int OverrideStarRewardIndex = -1; // of the stars that fall from the sky, in place of the usual one
    GoalChainID ChainID = GoalChainID::NONE;
    int ChainQuestNumber = 0; // from 1, once AddChainGoal has taken it

    int TimesDoneSoFar = 0;
    bool m_completed = false;
    bool EverViewed = false;

    std::string Text() const { return Fill(locKey_text); }
    std::string CountLabelText() const; // "3 / 5"
    bool TimesUpToStandard() const { return TimesDoneSoFar >= TimesToComplete; }
    // Which of the lands that are sold lies below, from 1; 0: none does.
    int PremiumLand() const;
    bool Counts(const GameAction& action) const;

    // Progress. Reaching the whole of it completes the goal, once.
    void SetSatisfactionCount(int count);
    void SatisfyOnce(int times = 1) { SetSatisfactionCount(TimesDoneSoFar + times); }
    void ForceComplete();
    void Skip();
    void Reset();
    // The fogs of home: as many wands as the player has, who may still spend them elsewhere. Land that was made ready
    // to be bought is done.
    void UpdateHomeMainFogsCount(bool isForSale);

    SaveData_Goal GetSaveDataObject() const;
    void InitFromSaveData(const SaveData_Goal& saved);

    // ---- Nothing uses these yet
    std::string HelpText() const { return Fill(locKey_helpText); }
    bool HasIcon() const { return !IconPrefabName.empty(); }
    bool CanPayToSkip() const { return SkipCostGems > 0; }
    bool HasOverrideStar() const { return OverrideStarRewardIndex >= 0 && OverrideStarRewardIndex < 6; }

private:
    std::string Fill(const std::string& term) const;
};
