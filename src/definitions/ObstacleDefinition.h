#pragma once
#include "definitions/ChestDefinition.h"
#include "definitions/Price.h"
#include "definitions/RewardItem.h"
#include "engine/Hook.h"
#include "foundation/FogGroupID.h"

// One step of clearing an obstacle: what it costs, what it gives at once, and what falls out of it. An obstacle takes
// as many steps as the level of its kind says.
class ObstacleDefinition {
public:
    std::string templateId, ChestId;
    int index = 0; // the step, from 1
    PrefabItem Price;
    RewardItem StepRewards;
    RangeI ProductionAmount, CharactersAmount, HoldersAmount, EventPiecesAmount;
    float ProSTChest = 0; // the chance that it uncovers a strength chest
    int Delay = 0;        // seconds
    int PieceAmount = 0;
    WeightDefinitionList PieceWeights;

    static void LoadData() { Table<ObstacleDefinition>::LoadData(); }
    static bool HasKey(const std::string& templateId) {
        return !Table<ObstacleDefinition>::FindAll(templateId).empty();
    }
    static const ObstacleDefinition* GetDefinition(const std::string& templateId, int step);

    // What an obstacle drops after that many steps, drawn anew each time. The last step may leave one thing of its own
    // in place of everything else.
    static Lots::Names Drop(const MatchObjectDefinition& obstacle, int step);
    // All that this step may drop.
    Lots::Names PossibleDrops(const MatchObjectDefinition& obstacle) const;

    // ---- Holders are obstacles that may be dragged, and leave the next of their kind when they are cleared. They drop
    // for a family whose mine is at work and whose castle is still missing.
    struct Mine {
        const MatchObjectDefinition* kind;
        bool isAtWork;
    };
    inline static const Hook<std::vector<Mine>()> MinesOnBoard{[] { return std::vector<Mine>(); }};
    // Whether the fog of a group still waits for its goal.
    inline static const Hook<bool(FogGroupID)> IsGoalOpen{[](FogGroupID) { return false; }};

    static constexpr SheetInfo Sheet{.name = "Obstacles", .repeated = SheetInfo::Repeated::Stands};
    const std::string& Key() const { return templateId; }
    void Read(const SheetRow& cell);

private:
    Lots GetLots(const MatchObjectDefinition& obstacle) const;
    WeightDefinitionList GetEventNpcPiecesRewardList(const MatchObjectDefinition& obstacle) const;
    Lots::Names GetHoldersAmountRewards(const MatchObjectDefinition& obstacle) const;
};
