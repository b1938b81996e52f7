/*
 * Turns the name of a loot table into the name of the thing that drops. GetLoot_CreateIfNecessary
 * finds the table or makes one up, Drop chooses an item by the table's kind, and Take returns its
 * name or goes on into the table that it stands for. Rows of the sheet belong to Table, while the
 * made-up ones are kept in "generated" until the sheet is loaded again. Sources of weights must be
 * set before the table that uses them is first asked for, because it keeps its own copy.
 */
#include "definitions/LootTable.h"
#include "definitions/LevelData.h"
#include "definitions/Table.h"
#include "engine/Registry.h"

constinit const SheetInfo LootTable::Sheet{
    .name = "LootTables",
    .required = false, // without them every name drops itself
    .repeatedText = "ERROR: Found two Loot Tables with the same Name! --> [",
};

namespace {
constexpr std::string_view levelLoot = "#LevelLoot_";
constexpr const char *products = "#LvProduct", *eventSpawn = "#FlyEventSpawn", *npcEventSpawn = "#FlyEventNpcSpawn";

// Tables that no sheet holds, by name.
const PerRun<std::unordered_map<std::string, LootTable::Pointer>> generated;
const Registry<LootTable::Source> sources{"sources of loot"};
} // namespace

void LootTable::Read(const SheetRow& cell) {
    cell("Loot Table Name", name);
    cell("tag", tag);
    if (!cell.Has("Default Item")) throw BadRow("has no \"Default Item\"");
    byDefault = MakeItem(cell.GetString("Default Item"), 1);
    for (const char number : {'1', '2', '3', '4', '5'}) {
        const std::string column = std::string("Item ") + number;
        // The first empty item ends the row, and its chance isn't read. If the whole column is
        // missing, the loop goes on with the next number.
        if (cell.Has(column) && cell.GetString(column).empty()) return;
        float chance = 0;
        cell(std::string("Chance ") + number, chance);
        if (chance > 0 && cell.Has(column)) items.push_back(MakeItem(cell.GetString(column), chance));
    }
}

LootTable::Item LootTable::MakeItem(std::string name, float chance) {
    // Whether a name leads to another table is settled here, once, and Take relies on it later.
    const bool isTable =
        name.starts_with(levelLoot) || Table<LootTable>::Find(name) != nullptr || generated->contains(name);
    return {std::move(name), chance, isTable};
}

void LootTable::LoadData() {
    Table<LootTable>::LoadData();
}

LootTable::Pointer LootTable::GetLoot_CreateIfNecessary(const std::string& name) {
    if (name.empty()) return {};
    if (const auto made = generated->find(name); made != generated->end()) return made->second;
    // The pointer shares ownership of nothing, since the row belongs to Table. It must not be used
    // after the rows are gone.
    if (const LootTable* row = Table<LootTable>::Find(name)) return Pointer(Pointer(), row);
    LootTable table;
    table.name = name;
    if (name == products || name == eventSpawn || name == npcEventSpawn) {
        // All islands have the same source: it looks at the one that is played.
        const Source* source = sources.Find(name == products ? products : eventSpawn);
        table.tag = LootTableTagID::LvProduct;
        // Without a source the list is empty, so a weighted drop gives an empty name and no error.
        table.weights = source ? *source : [] { return WeightDefinitionList(); };
    } else if (!name.starts_with(levelLoot))
        table.byDefault = {name};
    return generated->emplace(name, std::make_shared<const LootTable>(std::move(table))).first->second;
}

void LootTable::AfterLoad() {
    // Made-up tables are found before rows, so one left over would hide a row of the same name
    // that has now been loaded. Whoever still holds one keeps it alive.
    generated->clear();
}
void LootTable::SetSource(const std::string& name, Source source) {
    sources.Enter(name, std::move(source));
}

// Each item is rolled for by itself, in order, so earlier ones have the advantage. If two items
// each succeed half the time, the first drops in 50% of the cases, the second in 25%, and in the
// other 25% there is none.
const LootTable::Item* LootTable::FirstSuccess() const {
    const auto lucky = std::ranges::find_if(items, [](const Item& i) { return Random::Play().Chance(i.chance); });
    return lucky == items.end() ? nullptr : &*lucky;
}

std::vector<LootTable::Item> LootTable::Items() const {
    if (!weights) return items;
    std::vector<Item> now;
    const WeightDefinitionList list = weights();
    for (const auto& [element, weight] : list.Elements()) now.push_back(MakeItem(element, float(weight)));
    return now;
}
// The result points into the given list, which has to outlive it. With weights 1 and 3 the draw
// lies between 0 and 4: 0.5 gives the first item, 2.5 the second. Items without weight are passed
// over.
const LootTable::Item* LootTable::ByWeight(const std::vector<Item>& items) {
    float sum = 0, reached = 0;
    for (const Item& item : items) sum += item.chance;
    const float drawn = Random::Play().Range(0.f, sum);
    for (const Item& item : items)
        if (item.chance > 0 && drawn <= (reached += item.chance)) return &item;
    // Reached when no item has any weight, or when rounding leaves the sum just below the draw.
    return items.empty() ? nullptr : &items.front();
}

std::string LootTable::Drop(bool byDefaultOnly, int depth) const {
    if (name.starts_with(levelLoot)) {
        // It stands for another table in each level, whose tag doesn't count.
        const LevelData* level = LevelData::Current();
        // With the prefix "A_", "#LevelLoot_Tree" leads to the table "A_Tree". Without a current
        // level the bare "Tree" is looked up.
        const std::string id = (level ? level->LevelLootPrefix : "") + name.substr(levelLoot.size());
        if (const LootTable* table = Table<LootTable>::Find(id)) {
            const Item* lucky = byDefaultOnly ? nullptr : table->FirstSuccess();
            return Take(lucky ? lucky : &table->byDefault, byDefaultOnly, depth);
        }
        Log::Error("Could not find level loot table with ID: " + id);
        return {};
    }
    if (tag == LootTableTagID::LvProduct && !byDefaultOnly) {
        const std::vector<Item> now = Items();
        return Take(ByWeight(now), false, depth);
    }
    // A vault gives only its default here; its items come out through DropVaultPrefab.
    const Item* lucky = byDefaultOnly || tag == LootTableTagID::vault ? nullptr : FirstSuccess();
    return Take(lucky ? lucky : &byDefault, byDefaultOnly, depth);
}

std::string LootTable::Take(const Item* item, bool byDefaultOnly, int depth) const {
    if (!item) return {};
    if (item->name.empty() && !byDefaultOnly)
        Log::Error("LootItemChancePair had no prefab or sub loot table set. Both were null. In: " + ToString());
    if (!item->isTable) return item->name;
    // Tables may refer to each other in a circle, and the depth ends that: after 20 steps there is
    // an error and an empty name. The wish for defaults only is passed on to each table on the
    // way.
    if (depth < 20) return GetLoot_CreateIfNecessary(item->name)->Drop(byDefaultOnly, depth + 1);
    Log::Error("The loot table " + name + " leads back to itself");
    return {};
}

std::string LootTable::DropVaultPrefab() const {
    // There is no falling back on the default: an empty name means that no item was lucky, or that
    // this is no vault.
    return tag == LootTableTagID::vault ? Take(FirstSuccess(), false, 0) : "";
}

std::string LootTable::ToString() const {
    const auto text = [](const Item& item) { return "(" + item.name + " @ " + Text::Of(item.chance) + ")"; };
    std::string all = (name.starts_with(levelLoot) ? "[LEVEL Loot: " : "[Loot: ") + name + "] Default: ";
    all += text(byDefault);
    // For a weighted table this asks the source again, and the numbers shown are weights instead
    // of chances.
    for (const Item& item : Items()) all += " " + text(item);
    return all;
}
