/*
 * Reads what merging a thing gives and settles it only when asked: first as a thing, then as a
 * loot table.
 */
#include "definitions/MatchRecipe.h"
#include "definitions/LootTable.h"
#include "definitions/MatchObjectDefinition.h"

void MatchRecipe::Read(const SheetRow& cell) {
    cell("Match Input Item", input);
    cell("Default Output", output);
}

std::string MatchRecipe::GetOutput() const {
    // A thing wins over a loot table of the same name.
    if (MatchObjectDefinition::ContainsKey(output)) return output;
    if (output.empty()) {
        Log::Error("Croikey! There's a MatchOutput with no actual output defined!");
        return {};
    }
    // The table is looked up once and kept for later calls.
    if (!table) table = LootTable::GetLoot_CreateIfNecessary(output);
    return table->DropPrefab();
}
