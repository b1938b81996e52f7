/*
 * Reads the three tables and turns their rows into lists of prefab names. Castles and mines put
 * one weighted list into a fresh Lots and draw from it, so their results vary. Spawns draw
 * nothing: each pattern is resolved against the source and repeated by its count.
 */
#include "definitions/PieceDefinitions.h"
#include "definitions/ComplexDefinition.h"
#include "definitions/Lots.h"
#include "definitions/MatchObjectDefinition.h"

void PiecesMakingDefinition::Read(const SheetRow& cell) {
    cell("Uid", Uid);
    cell("Index", Index);
    cell("Delay", Delay);
    cell("Price", Price);
    cell("StepRewards", StepRewards);
    cell("PieceAmount", PieceAmount, 0, 100);
    cell.Numbered("Piece", 11, PieceWeights);
}
std::vector<std::string> PiecesMakingDefinition::CollectDrop(const MatchObjectDefinition& castle) const {
    Lots lots;
    // The amount says how much to draw, the weights what may come.
    lots.Add(PieceAmount, PieceWeights);
    return lots.Draw(castle);
}

void PiecesMineDefinition::Read(const SheetRow& cell) {
    cell("Uid", Uid);
    cell("Index", Index);
    cell("Delay", Delay);
    cell("Loop", Loop);
    cell("Size", Size);
    cell("Price", Price);
    cell("StepPiecesRange", StepPiecesRange, 0, 100);
    cell("StepCurrencyRewards", StepCurrencyRewards);
    cell.Numbered("StepPiecesRewards", 5, StepPiecesRewards);
}
std::vector<std::string> PiecesMineDefinition::CollectStepPiecesRewards(const MatchObjectDefinition& mine) const {
    Lots lots;
    lots.Add(StepPiecesRange, StepPiecesRewards);
    return lots.Draw(mine);
}

void PieceSpawnDefinition::Read(const SheetRow& cell) {
    cell("Uid", Uid);
    cell("Index", Index);
    cell.Numbered("SpawnPieces", 3, SpawnPieces);
}
std::vector<std::string> PieceSpawnDefinition::GetSpawnDrops(const MatchObjectDefinition& source) {
    std::vector<std::string> names;
    // Template "MK_A" at chain position 3 looks for "MK_A3", the same form that Key builds from
    // Uid and Index.
    const auto* row = Table<PieceSpawnDefinition>::Find(source.Template + std::to_string(source.ChainPosition));
    if (!row || !source.HasChain) return names;
    // The count is a number of copies here, not a weight, and is capped at 100. A pattern that
    // resolves to no name is left out.
    for (const auto& [pattern, count] : row->SpawnPieces.Elements())
        for (int i = 0; i < std::min(count, 100); ++i)
            if (std::string name = ComplexDefinition::TryGetParsePrefabName(pattern, &source); !name.empty())
                names.push_back(std::move(name));
    return names;
}
