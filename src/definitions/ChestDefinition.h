#pragma once
#include "definitions/Table.h"
#include "definitions/Weighted.h"
#include "foundation/Range.h"

class MatchObjectDefinition;

// What a chest of one template and level gives when it is opened: crops and goods of the player's level, belongings of
// the neighbour who comes next, and pieces of its own. Obstacles, castles and mines drop by the same rules.
class ChestDefinition {
public:
    using Names = std::vector<std::string>;

    std::string templateId;
    int index = 0;
    RangeI ProductionAmount, ResourcesAmount, CharactersAmount;
    // Things of the neighbours' islands: which of the chain, and how many. None: the chest has none.
    std::optional<std::pair<int, int>> EventNpcAmout;
    int PieceAmount = 0, Score = 0;
    WeightDefinitionList PieceWeights;

    static void LoadData() { Table<ChestDefinition>::LoadData(); }
    static const ChestDefinition* GetDefinition(const std::string& templateId, int level) {
        return Table<ChestDefinition>::Find(GetID(templateId, level));
    }
    static const ChestDefinition* GetDefinition(const MatchObjectDefinition& chest);
    static std::string GetID(const std::string& templateId, int level) {
        return templateId + "_" + std::to_string(level);
    }

    // Drawn anew each time. Nothing for a thing that is no chest.
    static Names OpenChestByTap(const MatchObjectDefinition& chest);
    // Everything that it may give now, the best first: each name once.
    static Names GetChestObjectChancePrefabs(const MatchObjectDefinition& chest);

    // ---- The rules by themselves.
    static Names GetProductionAmountReward(const RangeI& amount);
    static Names GetResourcesAmountRewards(const RangeI& amount);
    static WeightDefinitionList GetCharactersAmountRandomList(const std::string& templateId, const RangeI& amount);
    static Names GetCharactersAmountRewards(const std::string& templateId, const RangeI& amount);
    WeightDefinitionList GetEventNpcPiecesRewardList() const;
    // Names and patterns, which become the things that fit to what drops them.
    static Names GetPieceAmountRewards(int count, const WeightDefinitionList& weights,
                                       const MatchObjectDefinition& source);

    static constexpr SheetInfo Sheet{
        .name = "Chests",
        .repeatedText = "ERROR:ChestDefinition Found two Match Object Definitions with the same Prefab Name! --> [",
    };
    std::string Key() const { return GetID(templateId, index); }
    void Read(const SheetRow& cell);
};
