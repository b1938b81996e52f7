/*
 * Checks how a pattern name such as Chest_A2 turns into the name of a real thing, and how branch
 * rows are sorted, filtered by area and grouped. Each test first writes its sheets into a
 * SmallContent folder, then loads the tables, and only then asks the static lookups, which share
 * the loaded tables. The rules handed to ComplexDefinition answer through Kind, so they need the
 * objects to be loaded by the time a name is resolved.
 */
#include "definitions/BranchDefinition.h"
#include "definitions/ComplexDefinition.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Rewards.h"
#include "definitions/SmallContent.h"

namespace {
using testing::ElementsAre;

const MatchObjectDefinition* Kind(const char* name) {
    return MatchObjectDefinition::GetDefinition(name);
}

TEST(Patterns, BecomeTheThingThatFits) {
    SmallContent run;
    run.Write("home/Object_Definitions_Pellimar", R"([
        {"Prefab": "Tree", "Categories": "[\"obstacle\",\"wood\"]"},
        {"Prefab": "Bush", "Template": "E_PR_OB", "Categories": "[\"obstacle\",\"wood\"]"},
        {"Prefab": "E_Rock", "Template": "E_OB_B_New", "Categories": "[\"obstacle\",\"panda\"]"},
        {"Prefab": "Lone", "Categories": "[\"obstacle\"]"},
        {"Prefab": "Snow", "Categories": "[\"obstacle\",\"winter\",\"big\"]"},
        {"Prefab": "Crate2", "Key - Chain": "z", "Chain Order": 2, "Categories": "[\"wood\",\"chest\",\"zoo\"]"},
        {"Prefab": "Chest2", "Key - Chain": "c", "Chain Order": 2, "Categories": "[\"chest\",\"wood\"]"},
        {"Prefab": "E2_A", "Key - Chain": "ea", "Chain Order": 1, "Template": "E_CH_A", "Categories": "[\"chest\",\"panda\"]"},
        {"Prefab": "E2_B", "Key - Chain": "eb", "Chain Order": 1, "Template": "E_CH_B", "Categories": "[\"chest\",\"panda\"]"},
        {"Prefab": "Ice1", "Key - Chain": "i", "Chain Order": 1, "Categories": "[\"winter\"]"},
        {"Prefab": "Event_A", "Categories": "[\"x\"]"}])");
    MatchObjectDefinition::LoadData();
    // The number behind the prefix goes to the rule: SN_CH_2 passes 2 and becomes Chest2, while
    // SN_CH_Free and SN_CH_x carry no number and lead to no thing.
    ComplexDefinition::SetRule("SN_CH_", [](int n) { return n == 2 ? Kind("Chest2") : nullptr; });
    ComplexDefinition::SetRule("character", [](int) { return Kind("Lone"); });
    // The rule is set in lower case and still has to answer for EventNpcFakeM_2 below, where 2
    // makes a list of two.
    ComplexDefinition::SetListRule("eventnpcfakem",
                                   [](int n) { return std::vector<std::string>(std::size_t(n), "x"); });
    // Chest_A3 asked by Bush becomes PR_C3: the drawn product gives the chain, the pattern gives
    // the 3. No row is called PR_C3, so the name is put together and not looked up.
    ComplexDefinition::DropLvProduct.Answer([] { return "PR_C1"; });

    // The source narrows the choice. For Chest_A2, Tree shares wood with Chest2, but Lone has only
    // obstacle and finds nothing. E2_A and E2_B both share panda with E_Rock, so the B in the
    // templates has to decide.
    const struct {
        const char *name, *source, *thing;
    } cases[] = {
        {"Chest2", nullptr, "Chest2"},   {"Event_A", "Tree", "Event_A"},
        {"Chest_A2", "Tree", "Chest2"},  {"Chest_A3", "Tree", ""},
        {"Chest_A2", nullptr, ""},       {"Chest_A2", "Lone", ""},
        {"EChest_A1", "E_Rock", "E2_B"}, {"Chest_A3", "Bush", "PR_C3"},
        {"SN_CH_2", nullptr, "Chest2"},  {"SN_CH_Free", nullptr, ""},
        {"SN_CH_x", nullptr, ""},        {"character7", nullptr, "Lone"},
        {"character7", "Lone", ""},      {"Seasonal_A1", "Snow", "Ice1"},
        {"nothing", nullptr, ""},        {"", nullptr, ""},
    };
    for (const auto& c : cases)
        EXPECT_EQ(ComplexDefinition::TryGetParsePrefabName(c.name, c.source ? Kind(c.source) : nullptr), c.thing)
            << c.name << " of " << (c.source ? c.source : "nobody");
    // The safe variant hands back the name it was given when nothing fits.
    EXPECT_EQ(ComplexDefinition::TryGetParsePrefabNameSafe("Chest_A3"), "Chest_A3");
    EXPECT_THAT(ComplexDefinition::TryGetParsePrefabNameList("EventNpcFakeM_2"), ElementsAre("x", "x"));
    EXPECT_THAT(ComplexDefinition::TryGetParsePrefabNameList("a_b_c"), ElementsAre());
    // With no amount or area written, a resolved name counts once and goes to the Garden; the next
    // line shows that a blank before the area and its lower case don't matter.
    EXPECT_EQ(DefinitionUtils::TryParseSplitBundleItem("SN_CH_2"), BundleItem("Chest2", 1, RewardTargetType::Garden));
    EXPECT_EQ(DefinitionUtils::TryParseSplitBundleItem("X,2, zoo"), BundleItem("X", 2, RewardTargetType::Zoo));
}

TEST(Branches, KeepTheirOrderAndArea) {
    SmallContent run;
    // The area is compared without regard to case or outer blanks, so "level_home " is the same
    // place as Level_Home.
    run.Write("home/Branch", R"([
        {"Branch": 1, "Key - Chain": "c3", "Sort": 3, "Level": "Level_Home"},
        {"Branch": 1, "Key - Chain": "c1", "Sort": 1, "Level": "level_home "},
        {"Branch": 1, "Key - Chain": "c2", "Sort": 2, "Level": "All"},
        {"Branch": 0, "Key - Chain": "n", "Sort": 1, "Level": "Level_Home"},
        {"Branch": 0, "Key - Chain": "piece.name.NPC_N", "Sort": 2, "Level": "Level_Home"},
        {"Branch": 5, "Key - Chain": "c1", "Sort": 1, "Level": "All"}])");
    run.Write("home/Object_Definitions_Pellimar", R"([
        {"Prefab": "N1", "Code": 1, "Key - Chain": "n", "Chain Order": 1},
        {"Prefab": "B1", "Code": 2, "Key - Chain": "c2", "Chain Order": 1}])");
    BranchDefinition::LoadData();
    MatchObjectDefinition::LoadData();
    EXPECT_THAT(BranchDefinition::GetBranchIndex(1), ElementsAre("c1", "c2", "c3"));
    // A row for All is left out of the building chains of a single area, so c2 is missing here.
    EXPECT_THAT(BranchDefinition::GetBuildingChain("Level_Home"), ElementsAre("c1", "c3"));
    // In a question, ALL covers the rows of each area. The chain named piece.name.NPC_N is not
    // listed as an NPC chain.
    EXPECT_THAT(BranchDefinition::GetNPCKeyChain("ALL "), ElementsAre("n"));
    EXPECT_TRUE(BranchDefinition::IsNPCKeyChain(Kind("N1")));
    EXPECT_EQ(BranchDefinition::TryGetSort(Kind("B1")), 2);
    // Without an area only what belongs to all of them is shown.
    const auto book = BranchDefinition::GetAllBranchs();
    ASSERT_EQ(book.size(), 1);
    EXPECT_THAT(book[0].second, ElementsAre(ElementsAre(Kind("B1"))));
    // There is one entry for each chain in Sort order, and a chain without things keeps an empty
    // one, so B1 stays second.
    EXPECT_THAT(BranchDefinition::GetBranchsInHome(1),
                ElementsAre(ElementsAre(), ElementsAre(Kind("B1")), ElementsAre()));
    // Each row is written as type and chain, with a bar after each group. Level_Zoo has only the
    // row for All, while Level_Home gets its own rows and that one, type 0 before type 1.
    std::string shown;
    for (const char* area : {"Level_Zoo", "Level_Home"})
        for (const auto& rows : BranchDefinition::GetCurrentLevelShowBranchs(area)) {
            for (const BranchDefinition* row : rows) shown += std::to_string(row->Type) + row->KeyChain + " ";
            shown += "| ";
        }
    EXPECT_EQ(shown, "1c2 | 0n 0piece.name.NPC_N | 1c1 1c2 1c3 | ");
    EXPECT_EQ(run.errors.Count(), 1);
}
} // namespace
