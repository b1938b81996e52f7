#pragma once
#include "definitions/Table.h"

class LootTable;

// What merging a kind of thing gives: another thing, or one roll of a loot table, drawn anew each time it is asked.
class MatchRecipe {
public:
    static constexpr SheetInfo Sheet{.name = "Combos_Pellimar", .repeated = SheetInfo::Repeated::Replaces};
    const std::string& Key() const { return input; }
    void Read(const SheetRow& cell);
    static void LoadData() { Table<MatchRecipe>::LoadData(); }

    // The outputs of one step: always one name.
    std::vector<std::string> GetPrefabsOfOutputs() const { return {GetOutput()}; }
    const std::string& GetOutputName() const { return output; }
    std::string GetOutput() const;

private:
    std::string input, output;
    mutable std::shared_ptr<const LootTable> table; // once found it stays, whatever takes its name later
};
