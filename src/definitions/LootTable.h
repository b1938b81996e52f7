#pragma once
#include "definitions/Weighted.h"

class SheetRow;

// How a table rolls: entry by entry, each by its chance, until one succeeds; the same, but it may give nothing; or one
// entry by weight.
enum class LootTableTagID : std::int32_t { noraml, vault, LvProduct };

// A named rule that gives the name of a thing each time it is rolled: what falls out of a bush, what drifts in on the
// wind. An entry may be another table, which is rolled then. Besides those of the sheet there are tables that features
// make while the game runs, and every other name is a table that always gives that name.
class LootTable {
public:
    using Pointer = std::shared_ptr<const LootTable>;

    static void LoadData();
    // Never none, but for the empty name.
    static Pointer GetLoot_CreateIfNecessary(const std::string& name);
    // Whoever knows the weights of "#LvProduct" or "#FlyEventSpawn" enters itself. It is asked at each roll, as they
    // change with the area, the player's level and the season.
    using Source = std::function<WeightDefinitionList()>;
    static void SetSource(const std::string& name, Source source);

    // One roll. Empty when there is nothing to give.
    std::string DropPrefab() const { return Drop(false, 0); }
    // One roll of a vault: empty when every entry failed.
    std::string DropVaultPrefab() const;
    // What it gives when nothing else comes: shown for a producer.
    std::string GetDefaultLootPrefab() const { return Drop(true, 0); }
    const std::string& Name() const { return name; }
    std::string ToString() const;

    static const struct SheetInfo Sheet;
    const std::string& Key() const { return name; }
    void Read(const SheetRow& cell);
    static void AfterLoad(); // what was made before may mean another row now

private:
    // A thing, or a table by its name, as that one may be replaced meanwhile.
    struct Item {
        std::string name;
        float chance = 1;
        bool isTable = false;
    };
    static Item MakeItem(std::string name, float chance);
    std::string Drop(bool byDefaultOnly, int depth) const;
    std::string Take(const Item* item, bool byDefaultOnly, int depth) const;
    const Item* FirstSuccess() const;
    static const Item* ByWeight(const std::vector<Item>& items);
    std::vector<Item> Items() const; // as they are now

    std::string name;
    LootTableTagID tag = LootTableTagID::noraml;
    Item byDefault;
    std::vector<Item> items;
    Source weights; // in place of items
};
