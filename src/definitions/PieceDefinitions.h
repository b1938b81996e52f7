#pragma once
#include "definitions/Price.h"
#include "definitions/RewardItem.h"
#include "definitions/Table.h"
#include "definitions/Weighted.h"
#include "foundation/Range.h"

class MatchObjectDefinition;

// Three small tables of what things on the board give again and again. Their rows are found by the thing's template and
// a number: "MK_A3". What they give is drawn anew each time.

// A castle, by its level.
class PiecesMakingDefinition {
public:
    std::string Uid;
    int Index = 0, PieceAmount = 0;
    int Delay = 0; // seconds
    PrefabItem Price;
    RewardItem StepRewards;
    WeightDefinitionList PieceWeights;

    static const PiecesMakingDefinition* GetDefinition(const std::string& id) {
        return Table<PiecesMakingDefinition>::Find(id);
    }
    std::vector<std::string> CollectDrop(const MatchObjectDefinition& castle) const;

    static constexpr SheetInfo Sheet{
        .name = "PiecesMaking",
        .repeatedText =
            "ERROR:PiecesMakingDefinition Found two Match Object Definitions with the same Prefab Name! --> [",
    };
    std::string Key() const { return Uid + std::to_string(Index); }
    void Read(const SheetRow& cell);
};

// A mine, by the level of its kind. It grows after so many collections.
class PiecesMineDefinition {
public:
    std::string Uid;
    int Index = 0, Loop = 0, Size = 0;
    int Delay = 0; // seconds
    PrefabItem Price;
    RangeI StepPiecesRange;
    RewardItem StepCurrencyRewards;
    WeightDefinitionList StepPiecesRewards;

    static const PiecesMineDefinition* GetDefinition(const std::string& id) {
        return Table<PiecesMineDefinition>::Find(id);
    }
    std::vector<std::string> CollectStepPiecesRewards(const MatchObjectDefinition& mine) const;

    static constexpr SheetInfo Sheet{.name = "PiecesMine"};
    std::string Key() const { return Uid + std::to_string(Index); }
    void Read(const SheetRow& cell);
};

// What a thing lets appear in an event, by its place in the chain: always the same, so many of each.
class PieceSpawnDefinition {
public:
    std::string Uid;
    int Index = 0;
    WeightDefinitionList SpawnPieces;

    static std::vector<std::string> GetSpawnDrops(const MatchObjectDefinition& source);

    static constexpr SheetInfo Sheet{
        .name = "PiecesSpawn",
        .repeatedText =
            "ERROR:PiecesSpawnDefinition Found two Match Object Definitions with the same Prefab Name! --> [",
    };
    std::string Key() const { return Uid + std::to_string(Index); }
    void Read(const SheetRow& cell);
};
