#pragma once
#include "definitions/Lots.h"
#include "definitions/Table.h"

// What a chest of one template and level gives when it is opened: crops and goods of the player's level, belongings of
// the neighbour who comes next, and pieces of its own.
class ChestDefinition {
public:
    std::string templateId;
    int index = 0;
    RangeI ProductionAmount, ResourcesAmount, CharactersAmount;
    // Things of the neighbours' islands: which of the chain, and how many.
    int EventNpcPosition = 0, EventNpcAmout = 0;
    int PieceAmount = 0, Score = 0;
    WeightDefinitionList PieceWeights;

    static void LoadData() { Table<ChestDefinition>::LoadData(); }
    static const ChestDefinition* GetDefinition(const std::string& templateId, int level) {
        return Table<ChestDefinition>::Find(GetID(templateId, level));
    }
    // None for a thing that is no chest.
    static const ChestDefinition* GetDefinition(const MatchObjectDefinition& chest);
    static std::string GetID(const std::string& templateId, int level) {
        return templateId + "_" + std::to_string(level);
    }

    // Drawn anew each time. Nothing for a thing that is no chest.
    static Lots::Names OpenChestByTap(const MatchObjectDefinition& chest);
    // Everything that it may give now, the best first.
    static Lots::Names GetChestObjectChancePrefabs(const MatchObjectDefinition& chest);
    Lots GetLots() const;

    // What obstacles drop by the same rules. Small belongings of the next neighbour are the most likely.
    static WeightDefinitionList GetCharactersAmountRandomList(const std::string& templateId);
    WeightDefinitionList GetEventNpcPiecesRewardList() const;

    static constexpr SheetInfo Sheet{
        .name = "Chests",
        .repeatedText = "ERROR:ChestDefinition Found two Match Object Definitions with the same Prefab Name! --> [",
    };
    std::string Key() const { return GetID(templateId, index); }
    void Read(const SheetRow& cell);
};
