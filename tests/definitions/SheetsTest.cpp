/*
 * Checks how sheet rows become typed records, and what the definitions, chains, recipes, weights
 * and loot tables make of them. Crate is a record made for these tests, which Table fills row by
 * row from the sheets of both areas. The sheet tests write files, load, and then compare the
 * values kept with the errors logged. Object definitions have to be loaded before discoveries are
 * read back or recipes are attached to them.
 */
#include "definitions/CategoryID.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/LevelData.h"
#include "definitions/LootTable.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/MatchRecipe.h"
#include "definitions/ObjectDefState.h"
#include "definitions/Rarity.h"
#include "definitions/SmallContent.h"
#include "persistence/Stream.h"

namespace {
using testing::ElementsAre;
using testing::HasSubstr;

// Shows what Table asks of a record: Sheet names the file, Key tells rows apart and Read ties
// columns to fields. A field keeps its default when its column is missing.
struct Crate {
    // The key and a closing bracket are put behind repeatedText, so a second row named a is
    // reported as "again [a]".
    static constexpr SheetInfo Sheet{.name = "Crates", .repeatedText = "again ["};
    std::string name;
    // -1 can be told from a size that was read: a row without the cell stays at -1, while the
    // unreadable "big" ends as 0.
    int size = -1;
    RarityID rarity = RarityID::Common;
    RangeI content;
    PrefabItem price;
    RewardItem reward;
    WeightDefinitionList drops;
    bool heavy = false;
    std::string Key() const { return name; }
    void Read(const SheetRow& cell) {
        cell("Name", name);
        cell("Size", size);
        cell("Rarity", rarity);
        cell("Content", content);
        cell("Price", price);
        cell("Reward", reward);
        // Reads Drop1 and Drop2 into one list. An unreadable Drop1 doesn't stop Drop2 from being
        // read.
        cell.Numbered("Drop", 2, drops);
        cell("Heavy", heavy);
    }
};

TEST(Sheets, BadRowsNameThemselvesAndTheRestIsRead) {
    SmallContent run;
    // The bare 5 is no row, yet it is counted, so the bad Size behind it is reported for row 3.
    run.Write("home/Crates", R"([{"Name": "a"}, 5, {"Name": "b", "Size": "big"}, {"Name": "a", "Size": 3}])");
    run.Write("zoo/Crates", R"([{"Size": 2}, {"Name": "c", "Rarity": "Shiny"},
        {"Name": "d", "Size": "7", "Content": "2,x", "Price": "Coins", "Reward": "Coins,x", "Drop1": "a,b", "Drop2": "a,2", "Heavy": "yes"},
        {"Name": "e", "Content": "", "Price": "Coins,5", "Reward": "", "Heavy": "false"}])");
    Table<Crate>::LoadData();
    // Errors come in the order of areas, then rows, then the cells in Read. Row numbers start
    // again at 1 in each file. The empty Content and Reward of e are no errors, unlike the Price
    // of d, which names a currency without an amount.
    EXPECT_THAT(run.Errors(), ElementsAre("home/Crates.json row 2: has no cells",
                                          "home/Crates.json row 3: \"Size\" is no whole number: big",
                                          "home/Crates.json row 4: again [a]", "zoo/Crates.json row 1: has no key",
                                          "zoo/Crates.json row 2: \"Rarity\" is no Shiny",
                                          "zoo/Crates.json row 3: \"Content\" can't be read: 2,x",
                                          "zoo/Crates.json row 3: \"Price\" can't be read: Coins",
                                          "zoo/Crates.json row 3: \"Reward\" can't be read: Coins,x",
                                          "zoo/Crates.json row 3: \"Drop1\" can't be read: a,b",
                                          "zoo/Crates.json row 3: \"Heavy\" is no mark: yes"));
    EXPECT_EQ(Table<Crate>::Find("d")->drops.Count(), 1);
    std::string all;
    for (const Crate* crate : Table<Crate>::All()) all += crate->name + std::to_string(crate->size) + " ";
    // The first a wins, so its size is -1 and not the 3 of the repeated row. The number 7 may be
    // written as text.
    EXPECT_EQ(all, "a-1 b0 d7 e-1 ");
    // A rarity that doesn't exist costs the whole row, while the other unreadable cells cost only
    // their value.
    EXPECT_FALSE(Table<Crate>::Find("c"));
}

// Discoveries are saved by code. One that doesn't fit would be taken for another thing's.
TEST(Discoveries, OfAThingWithoutACodeAreNobodyElses) {
    SmallContent run;
    // 65541 is 65536 + 5. Cut down to 16 bits it would be 5, the code of Duck.
    run.Write("home/Object_Definitions_Pellimar",
              R"([{"Prefab": "Duck", "Code": 5, "Key - Chain": "d", "Chain Order": 1},
        {"Prefab": "Swan", "Code": 65541}, {"Prefab": "Goose", "Code": 7}])");
    MatchObjectDefinition::LoadData();
    EXPECT_THAT(run.Errors(), ElementsAre(HasSubstr("Swan has no code")));
    // The lambda has to return a reference, or the assignment below would change a copy and not
    // the definition.
    const auto state = [](const char* name) -> auto& {
        return MatchObjectDefinition::GetDefinition(name)->DiscoveryState;
    };
    state("Swan") = state("Goose") = DiscoveryItemStateID::Discovered;
    QZBinaryWriter writer;
    ObjectDefState::WriteStream(writer);
    // The definitions are loaded anew between writing and reading, so the saved codes are matched
    // against fresh rows.
    MatchObjectDefinition::LoadData();
    QZBinaryReader reader(writer.Bytes());
    ObjectDefState::ReadStream(reader);
    EXPECT_EQ(state("Goose"), DiscoveryItemStateID::Discovered);
    // Swan was discovered too, but has no code to be saved under. Duck would show up as discovered
    // here if Swan's code had been shortened.
    EXPECT_EQ(state("Duck"), DiscoveryItemStateID::Undiscovered);
}

TEST(Sheets, WhatIsNeededAndMissingIsTold) {
    SmallContent run;
    // Turns a failed load into its message; an empty text means the load went through.
    const auto problem = [] {
        try {
            Table<Crate>::LoadData();
        } catch (const SheetError& error) {
            return std::string(error.what());
        }
        return std::string();
    };
    EXPECT_THAT(problem(), HasSubstr("\"Crates\" is missing"));
    // A sheet with no rows in it counts as missing, just like a file that isn't there.
    run.Write("home/Crates", "[]");
    EXPECT_THAT(problem(), HasSubstr("\"Crates\" is missing"));
    run.Write("zoo/Crates", "[{\"Name\": \"a\"},\n{\"Name\" \"b\"}]");
    EXPECT_THAT(problem(), testing::AllOf(HasSubstr("zoo/Crates.json"), HasSubstr("line 2")));
    // Rows in one area are enough: home/Crates is still empty here and the load succeeds.
    run.Write("zoo/Crates", R"([{"Name": "a"}])");
    EXPECT_EQ(problem(), "");
    EXPECT_TRUE(Table<Crate>::Find("a"));
    // The list of areas is needed even though the sheets themselves are still in place.
    std::filesystem::remove(run.folder / "areas.json");
    EXPECT_THAT(problem(), HasSubstr("areas.json"));
}

// Rows may come from a server. They change values, and lead to no file and to no endless work.
TEST(Sheets, NothingGetsOutOfBounds) {
    SmallContent run;
    // The numbers are chosen to overflow or to make no sense: a width of 2000000000 times a height
    // of -1, and up to 2000000000 creations from one tap. They have to come out as an area of 10
    // and a range of 1 to 100.
    run.Write(
        "home/Object_Definitions_Pellimar",
        R"([{"Prefab": "A", "Code": 1, "W": 2000000000, "H": -1, "On Tap: Create": "B", "On Tap: Creation Count": "1,2000000000"}])");
    // The first ID starts like a level but climbs out of the folder, and the second isn't named
    // like a level. One row of the three is kept.
    run.Write("home/Levels", R"([{"Level ID": "Level_/../../x"}, {"Level ID": "coin"}, {"Level ID": "Level_Home"}])");
    MatchObjectDefinition::LoadData();
    Table<LevelData>::LoadData();
    const MatchObjectDefinition& thing = *MatchObjectDefinition::GetDefinition("A");
    EXPECT_EQ(thing.AreaInTiles(), 10);
    EXPECT_EQ(thing.TapBehavior->CreationCount_Range, RangeI(1, 100));
    EXPECT_EQ(Table<LevelData>::All().size(), 1u);
    EXPECT_EQ(run.errors.Count(), 5);
    // A config name that leads out of its folder yields empty text and not the file it points to.
    EXPECT_EQ(Sheets::Config("../../home/Levels"), "");
}

TEST(Definitions, ReadWhatTheirRowsSay) {
    SmallContent run;
    // Chain a leaves out position 3, code 7 is used twice, and the last row repeats A1 with other
    // values. The checks below depend on these three oddities.
    run.Write("home/Object_Definitions_Pellimar", R"([
        {"Prefab": "A1", "Code": 7, "Key - Chain": "a", "Chain Order": 1, "Can Drag": "x", "Can Select": false},
        {"Prefab": "A2", "Code": 2, "Key - Chain": "a", "Chain Order": 2, "Dupe Chance": 0.95, "Categories": "[\"building\"]"},
        {"Prefab": "A2Fake", "Code": 3, "Delay_FinishTo": "A2", "Dupe Chance": 0.5, "Dupe Cost": 9},
        {"Prefab": "A4", "Code": 4, "Key - Chain": "a", "Chain Order": 4, "On Tap: Num Taps": "2,3", "On Tap: Audio": "x"},
        {"Prefab": "L", "Code": 7, "Categories": "[\"creature\",\"lion\",\"zoopack\"]", "Off-Grid": "x", "W": 2, "H": 3},
        {"Prefab": "A1", "Code": 5, "Categories": "[\"creature\"]"}])");
    MatchObjectDefinition::LoadData();
    const auto kind = [](const char* name) -> const MatchObjectDefinition& {
        return *MatchObjectDefinition::GetDefinition(name);
    };

    EXPECT_TRUE(kind("A1").Selectable);
    // Chain Order counts from 1 and ItemLevel from 0. A thing outside any chain has the position
    // -1.
    EXPECT_EQ(kind("A1").ItemLevel, 0);
    EXPECT_EQ(kind("L").ChainPosition, -1);
    EXPECT_EQ(kind("L").AreaInTiles(), 6);
    EXPECT_FALSE(kind("L").RequiresCellPlacement);
    // Without a Num Taps cell a thing can be tapped forever. TapBehavior exists for A4, whose row
    // has tap cells, and not for A1.
    EXPECT_TRUE(kind("A1").InfiniteTaps);
    EXPECT_FALSE(kind("A4").InfiniteTaps);
    EXPECT_TRUE(kind("A4").TapBehavior);
    EXPECT_FALSE(kind("A1").TapBehavior);
    EXPECT_TRUE(kind("A2Fake").IsBuild());
    // Until A2 is discovered its chance is 1, whatever the row says; afterwards it is the 0.95 of
    // its own row and not the 0.5 of A2Fake.
    EXPECT_EQ(kind("A2").GetDupeChance(), 1);
    kind("A2").DiscoveryState = DiscoveryItemStateID::Discovered;
    EXPECT_EQ(kind("A2").GetDupeChance(), 0.95f);
    // A2 has no cost of its own. The 9 comes from A2Fake, which finishes to A2.
    EXPECT_EQ(kind("A2").GetDupeCostGems(), 9);
    EXPECT_TRUE(kind("L").HasCategory(CategoryID::creature));
    EXPECT_FALSE(kind("L").HasCategory(CategoryID::NONE));

    EXPECT_THAT(MatchObjectDefinition::ZooAnimalCategoryList(), ElementsAre("lion"));
    // A1 and L share code 7, and the first row keeps it.
    EXPECT_EQ(MatchObjectDefinition::GetDefinitionByCode(7), &kind("A1"));
    // The row that was left out stands nowhere.
    EXPECT_THAT(MatchObjectDefinition::GetDefinitionsForCategory("creature"), ElementsAre(&kind("L")));
    EXPECT_THAT(run.Errors(), ElementsAre(HasSubstr("row 6: ERROR: Found two Match Object Definitions")));

    // A chain with a gap.
    EXPECT_THAT(DiscoveryChain::GetChainListByKeyChain("a"), ElementsAre(&kind("A1"), &kind("A2"), &kind("A4")));
    const DiscoveryChain& chain = *kind("A1").ChainObj;
    EXPECT_EQ(chain.GetNextAfter(&kind("A1")), &kind("A2"));
    EXPECT_EQ(chain.GetNextAfter(&kind("A2")), nullptr);
    EXPECT_EQ(chain.GetNextAfter(&kind("A4")), nullptr);
    EXPECT_EQ(chain.GetPreNotNullBegin(&kind("A4")), &kind("A2"));
    EXPECT_EQ(chain.GetPreNotNullBegin(&kind("A1")), nullptr);
    EXPECT_EQ(DiscoveryChain::GetLastPosition("a"), &kind("A4"));
    // This rests on A2 having been marked as discovered further up.
    EXPECT_TRUE(DiscoveryChain::IsDiscoveredBreed("a"));
    EXPECT_FALSE(DiscoveryChain::IsDiscoveredAndUnlockBreed("a"));
    EXPECT_EQ(chain.GetChainLocalName(), kind("A1").ChainName());
    // The index counts from 1, so 2 is A2. Both 0 and 4 are refused with a null and an error,
    // which the last check looks for.
    EXPECT_EQ(DiscoveryChain::GetChainSiblingAtIndex(&kind("A4"), 2), &kind("A2"));
    EXPECT_EQ(DiscoveryChain::GetChainSiblingAtIndex(&kind("A1"), 0), nullptr);
    EXPECT_EQ(DiscoveryChain::GetChainSiblingAtIndex(&kind("A1"), 4), nullptr);
    EXPECT_THAT(run.Errors(), testing::IsSupersetOf({HasSubstr("that was 0"), HasSubstr("size of the chain: 4")}));
}

TEST(Weights, OfAnythingMayBeFractions) {
    const QuietRun run;
    WeightedList<int> list;
    // An empty list gives the default value of its element type, 0 for an int.
    EXPECT_EQ(list.GetRandomElementWeighted(), 0);
    // Weights below 1 must not be cut to whole numbers, or all three would be 0. A weight of 0 is
    // never drawn.
    for (const auto& [element, weight] : {std::pair(1, 0.f), {2, 0.25f}, {3, 0.75f}}) list.Add(element, weight);
    std::map<int, int> drawn;
    for (int i = 0; i < 4000; ++i) ++drawn[list.GetRandomElementWeighted()];
    EXPECT_EQ(drawn[1], 0);
    // A quarter of 4000 draws is 1000. The standard deviation is about 27, so a margin of 150 is
    // more than five of them.
    EXPECT_NEAR(drawn[2], 1000, 150);
}

TEST(Weights, ANameStandsOnceAndCountsForTheSum) {
    WeightDefinitionList list;
    const struct {
        const char* name;
        int weight;
        bool addUp, isNew;
        float sum;
    } steps[] = {{"A", 5, false, true, 5},
                 {"A", 3, true, false, 8},
                 {"A", 2, false, false, 2},
                 {"B", -4, false, true, 2},
                 {"A", INT32_MAX, true, false, INT32_MAX},
                 {"C", INT32_MAX, false, true, 2.f * INT32_MAX}};
    for (const auto& step : steps) {
        EXPECT_EQ(list.Add(step.name, step.weight, step.addUp), step.isNew);
        EXPECT_EQ(list.GetSumOfWeights(), step.sum);
    }
    // B has a negative weight and is left out of the items that can be drawn.
    EXPECT_THAT(list.GetTotalItem(), ElementsAre("A", "C"));
    WeightDefinitionList later;
    later.Add("A", 1);
    list.AddRange(later);
    // AddRange replaces the weight of a name already in the list, so the 1 stands in place of
    // INT32_MAX.
    EXPECT_EQ(list.GetPairByName("A")->Weight, 1);
}

TEST(LootTables, RollByTheirKind) {
    SmallContent run;
    // In Never, the empty Item 2 ends the list; otherwise T with its chance of 1 would drop.
    // Outer's default is itself a table, so it rolls on and gives S, while its drawn item comes
    // out as the plain name Later.
    run.Write("home/LootTables", R"([
        {"Loot Table Name": "Sure", "Default Item": "D", "Item 1": "S", "Chance 1": 1},
        {"Loot Table Name": "Never", "Default Item": "D", "Item 1": "S", "Chance 1": 0, "Item 2": "", "Item 3": "T", "Chance 3": 1},
        {"Loot Table Name": "Outer", "Default Item": "Sure", "Item 1": "Later", "Chance 1": 0.5},
        {"Loot Table Name": "Later", "Default Item": "L"},
        {"Loot Table Name": "Vault", "Default Item": "D", "tag": "vault", "Item 1": "S", "Chance 1": 0.00001},
        {"Loot Table Name": "Broken", "Item 1": "S", "Chance 1": 1}])");
    run.Write("home/Object_Definitions_Pellimar", R"([{"Prefab": "A1"}, {"Prefab": "A2"}, {"Prefab": "Sure"}])");
    run.Write("home/Combos_Pellimar", R"([
        {"Match Input Item": "A1", "Default Output": "A9"},
        {"Match Input Item": "A1", "Default Output": "#LvProduct"},
        {"Match Input Item": "A2", "Default Output": "Sure"}])");
    LootTable::LoadData();
    const auto roll = [](const char* name) { return LootTable::GetLoot_CreateIfNecessary(name)->DropPrefab(); };
    EXPECT_EQ(roll("Sure"), "S");
    EXPECT_EQ(roll("Never"), "D");
    EXPECT_THAT(roll("Outer"), testing::AnyOf("S", "Later"));
    EXPECT_EQ(roll("Vault"), "D");
    EXPECT_EQ(LootTable::GetLoot_CreateIfNecessary("Vault")->DropVaultPrefab(), "");
    // A table without a default item isn't used, and its name stands for itself.
    EXPECT_EQ(roll("Broken"), "Broken");
    EXPECT_EQ(roll("#LevelLoot_Wind"), "");
    // Follows the default into the table Sure and gives that table's own default, D.
    EXPECT_EQ(LootTable::GetLoot_CreateIfNecessary("Outer")->GetDefaultLootPrefab(), "D");

    WeightDefinitionList weights;
    weights.Add("a", 1);
    weights.Add("b", 3);
    weights.Add("c", -4);
    // The source captures weights by reference and is asked on each roll, so later changes to the
    // list take effect.
    LootTable::SetSource("#LvProduct", [&] { return weights; });
    std::map<std::string, int> drawn;
    // Each pass draws once through the table and once from the list, 8000 in all. b holds 3 of the
    // 4 parts, so 6000 are expected; c is negative and must not appear.
    for (int i = 0; i < 4000; ++i) {
        ++drawn[roll("#LvProduct")];
        ++drawn[weights.GetRandomElementWeighted()];
    }
    EXPECT_NEAR(drawn["b"], 6000, 150);
    EXPECT_EQ(drawn.size(), 2);

    // A thing wins over a table.
    MatchObjectDefinition::LoadData();
    // Before the recipes are loaded nothing can be matched; they are attached to the definitions
    // that are already there.
    EXPECT_FALSE(MatchObjectDefinition::GetDefinition("A1")->Matchable());
    MatchRecipe::LoadData();
    const auto output = [](const char* name) {
        return MatchObjectDefinition::GetDefinition(name)->GetMatchOutputList();
    };
    EXPECT_THAT(output("A1"), ElementsAre(testing::AnyOf("a", "b")));
    weights.Clear();
    weights.Add("z", 1);
    // The output is worked out on each call and not kept from the first one.
    EXPECT_THAT(output("A1"), ElementsAre("z")) << "the season has changed";
    EXPECT_EQ(roll("#LvProduct"), "z");
    // Sure names both a thing and a table. As a table it would give S.
    EXPECT_THAT(output("A2"), ElementsAre("Sure"));
    EXPECT_THAT(output("Sure"), ElementsAre());
}
} // namespace
