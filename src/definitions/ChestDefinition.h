#pragma once
#include "definitions/Table.h"
#include "definitions/Weighted.h"
#include "foundation/Range.h"

// What a chest of one template and level gives when it is opened.
class ChestDefinition {
public:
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
    static std::string GetID(const std::string& templateId, int level) {
        return templateId + "_" + std::to_string(level);
    }

    static constexpr SheetInfo Sheet{
        .name = "Chests",
        .repeatedText = "ERROR:ChestDefinition Found two Match Object Definitions with the same Prefab Name! --> [",
    };
    std::string Key() const { return GetID(templateId, index); }
    void Read(const SheetRow& cell);
};
