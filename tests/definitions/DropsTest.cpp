/*
 * Checks what opened chests, cleared obstacles, mines, spawning pieces and zoo chests hand out,
 * given small content tables written as JSON. The Drops fixture writes the home tables in its
 * constructor; a test then calls Load to parse them and asks the definition classes for lists of
 * prefab names. Player level, the prefabs on the board and the mines are shared state that tests
 * change between rolls without reloading. Random results are compared as averages or over many
 * rolls, fixed ones exactly.
 */
#include "definitions/BranchDefinition.h"
#include "definitions/ChestDefinition.h"
#include "definitions/ComplexDefinition.h"
#include "definitions/LvDefinition.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/ObstacleDefinition.h"
#include "definitions/PieceDefinitions.h"
#include "definitions/SmallContent.h"
#include "definitions/ZooChestDefinition.h"
#include "persistence/Player.h"

namespace {
using testing::ElementsAre;
using Kind = MatchObjectDefinition;
using Names = std::vector<std::string>;

// The lookup result is dereferenced at once, so the name must be a Prefab of the loaded table and
// Kind::LoadData must have run before.
const Kind& KindOf(const char* name) {
    return *Kind::GetDefinition(name);
}
// Averages how often each name comes up in one call of drop. A name may appear several times in a
// call, so a share can exceed 1; a name that never appears gets no entry.
std::map<std::string, double> PerDrop(int times, const std::function<Names()>& drop) {
    std::map<std::string, double> counts;
    for (int i = 0; i < times; ++i)
        for (const std::string& name : drop()) counts[name] += 1. / times;
    return counts;
}

struct Drops : testing::Test {
    SmallContent run;
    QZUserModel::Player& player = QZUserModel::Player::Instance();
    std::set<std::string> onBoard;
    void Load() {
        LvDefinition::LoadData();
        BranchDefinition::LoadData();
        Kind::LoadData();
        ChestDefinition::LoadData();
        ObstacleDefinition::LoadData();
        // The lambda looks into onBoard when it is asked, so a test only has to assign a new set
        // for the next roll to see it.
        ComplexDefinition::IsOnBoard.Answer([this](const Kind* kind) { return onBoard.contains(kind->PrefabName); });
        // Level 4 is enough for the characters in a chest, which level 3 does not give yet, but
        // below the 6 that the holders from obstacles need.
        player.curentLevel = 4;
    }
    Drops() {
        // The numbers behind the products act as weights. A chest with a ProductionAmount of 1 to
        // 3 gives 2 products on average, split 3 to 1 into 1.5 C1 and 0.5 C2.
        run.Write("home/Lv", R"([{"Index": 1, "Piece1": "C1,3", "Piece2": "C2,1", "Resources2": "C5,1"}])");
        run.Write("home/Branch", R"([
            {"Branch": 0, "Key - Chain": "ann", "Sort": 1, "Level": "Level_Home"},
            {"Branch": 0, "Key - Chain": "ben", "Sort": 2, "Level": "Level_Home"}])");
        // Categories tie the rows together: tree, hedge and MN_A1 are wood; rock, ivy and MN_B1
        // are stone. The hedge chain has two pieces, so that Hedge1 has a successor and Hedge2 has
        // none.
        run.Write("home/Object_Definitions_Pellimar", R"([
            {"Prefab": "Chest", "Template": "CH_A", "iLvl": 1, "Categories": "[\"chest\",\"wood\"]"},
            {"Prefab": "Tree_A", "Template": "OB_A", "iLvl": 2, "Categories": "[\"obstacle\",\"wood\"]"},
            {"Prefab": "Rock_B", "Template": "OB_A", "iLvl": 2, "Categories": "[\"obstacle\",\"stone\"]"},
            {"Prefab": "C1", "Code": 9, "Categories": "[\"product\"]"}, {"Prefab": "C2", "Code": 8, "Categories": "[\"product\"]"},
            {"Prefab": "C5"}, {"Prefab": "Match_prop_1"}, {"Prefab": "Boost_WR1"}, {"Prefab": "Hard5"},
            {"Prefab": "Ann", "Key - Chain": "ann", "Chain Order": 1},
            {"Prefab": "Hat", "Key - Chain": "ben", "Chain Order": 1}, {"Prefab": "Cup", "Key - Chain": "ben", "Chain Order": 2},
            {"Prefab": "Pen", "Key - Chain": "ben", "Chain Order": 3}, {"Prefab": "Ben", "Key - Chain": "ben", "Chain Order": 4},
            {"Prefab": "Plank", "Key - Chain": "wood", "Chain Order": 1, "Categories": "[\"building\",\"wood\"]"},
            {"Prefab": "Hedge1", "Key - Chain": "hedge", "Chain Order": 1, "Template": "HL", "iLvl": 1, "Categories": "[\"holder\",\"wood\"]"},
            {"Prefab": "Hedge2", "Key - Chain": "hedge", "Chain Order": 2, "Template": "HL", "iLvl": 1, "Categories": "[\"holder\",\"wood\"]"},
            {"Prefab": "Ivy1", "Key - Chain": "ivy", "Chain Order": 1, "Categories": "[\"holder\",\"stone\"]"},
            {"Prefab": "MN_A1", "Categories": "[\"mine\",\"wood\"]"}, {"Prefab": "MN_B1", "Categories": "[\"mine\",\"stone\"]"},
            {"Prefab": "AM", "Template": "MK_A"}, {"Prefab": "BM", "Template": "MK_A"}])");
        // The empty PieceWeights3 ends the list, so the four pieces are drawn with weights 30 and
        // 10: 4 * 30 / 40 = 3 for Main_A1, which comes out as Plank. If the last entry counted
        // too, C2 would gain 4 * 10 / 50 = 0.8.
        run.Write("home/Chests", R"([
            {"Uid": "CH_A", "Index": 1, "ProductionAmount": "1,3", "ResourcesAmount": 1, "CharactersAmount": "2", "PieceAmount": 4,
             "PieceWeights1": "Main_A1,30", "PieceWeights2": "Match_prop_1,10", "PieceWeights3": "", "PieceWeights4": "C2,10"}])");
        // Index is the step that is passed to Drop, and OB_A has rows for steps 1 and 2 only.
        run.Write("home/Obstacles", R"([
            {"Uid": "OB_A", "Index": 1, "HoldersAmount": 3, "PieceAmount": 1, "Piece1": "C1,1"},
            {"Uid": "OB_A", "Index": 2, "ChestId": "Chest_A0", "PieceAmount": 2, "Piece1": "C2,1"},
            {"Uid": "HL", "Index": 1, "ChestId": "Plank"}])");
    }
};

TEST_F(Drops, ComeByLevelAndWeight) {
    Load();
    const Kind& chest = KindOf("Chest");
    // With Ann on the board the first branch is finished, so the characters come from the next one
    // by Sort, ben.
    onBoard = {"Ann"};
    const auto shares = PerDrop(4000, [&] { return ChestDefinition::OpenChestByTap(chest); });
    // The four shares over 42 add up to 84 / 42 = 2, the CharactersAmount of the chest. Ben, the
    // last piece of his chain, is not among them.
    const std::map<std::string, double> expected = {{"C1", 1.5},
                                                    {"C2", 0.5},
                                                    {"C5", 1},
                                                    {"Hat", 42. / 42},
                                                    {"Cup", 24. / 42},
                                                    {"Pen", 6. / 42},
                                                    {"Boost_WR1", 12. / 42},
                                                    {"Plank", 3}};
    // The size catches names that should not drop at all; an expected name that is missing makes
    // at() throw below.
    ASSERT_EQ(shares.size(), expected.size());
    // With independent draws the mean of 4000 chests strays by about 0.014 for Plank and C1, so
    // 0.06 leaves more than four standard deviations.
    for (const auto& [name, share] : expected) EXPECT_NEAR(shares.at(name), share, 0.06) << name;
    EXPECT_THAT(ChestDefinition::GetChestObjectChancePrefabs(chest),
                ElementsAre("Plank", "C2", "C1", testing::_, testing::_, testing::_, testing::_, testing::_));

    // At level 4 a chest holds one Hat on average, so 200 chests without any can't be luck.
    player.curentLevel = 3;
    EXPECT_FALSE(PerDrop(200, [&] { return ChestDefinition::OpenChestByTap(chest); }).contains("Hat"));
    player.curentLevel = 4;
    // Now both branches are finished, and no further one is left to supply characters.
    onBoard = {"Ann", "Ben"};
    EXPECT_FALSE(PerDrop(200, [&] { return ChestDefinition::OpenChestByTap(chest); }).contains("Hat"));
    // C1 has no Template and so leads to no chest row; the result is an empty list.
    EXPECT_THAT(ChestDefinition::OpenChestByTap(KindOf("C1")), ElementsAre());
}

TEST_F(Drops, OfObstaclesDependOnTheStepAndOnMines) {
    Load();
    const Kind &tree = KindOf("Tree_A"), &rock = KindOf("Rock_B");
    // The row allows three holders, but at level 4 and before any mines are supplied none is added
    // to the single piece.
    EXPECT_THAT(ObstacleDefinition::Drop(tree, 1), ElementsAre("C1"));
    EXPECT_THAT(ObstacleDefinition::Drop(tree, 2), ElementsAre("C2", "C2")) << "there is no such chest";
    EXPECT_THAT(ObstacleDefinition::Drop(tree, 3), ElementsAre());
    // A holder leaves the next piece of its chain first and then what ChestId names. Hedge2 ends
    // the chain, so only the Plank remains.
    EXPECT_THAT(ObstacleDefinition::Drop(KindOf("Hedge1"), 1), ElementsAre("Hedge2", "Plank"));
    EXPECT_THAT(ObstacleDefinition::Drop(KindOf("Hedge2"), 1), ElementsAre("Plank"));

    using Mine = ObstacleDefinition::Mine;
    std::vector<Mine> mines;
    // The list is captured by reference, so each case below can replace the mines without setting
    // a new answer.
    ObstacleDefinition::MinesOnBoard.Answer([&] { return mines; });
    const Mine wood{&KindOf("MN_A1"), true}, idle{&KindOf("MN_A1"), false}, stone{&KindOf("MN_B1"), true};
    // ofTree and ofRock name the holder expected from a wood and from a stone obstacle, empty for
    // none. With both mines and AM on the board the wood family is finished, so the tree passes on
    // to stone and gives Ivy1. With BM the stone family is finished and has no successor, so the
    // rock gives nothing.
    const struct {
        const char* what;
        int level;
        std::vector<Mine> mines;
        std::set<std::string> onBoard;
        const char *ofTree, *ofRock;
    } cases[] = {
        {"no mine", 9, {}, {}, "", ""},
        {"too early", 5, {wood}, {}, "", ""},
        {"the first mine serves all", 6, {idle}, {}, "Hedge1", "Ivy1"},
        {"a castle beside the only mine", 6, {wood}, {"AM"}, "", ""},
        {"two mines", 6, {wood, stone}, {}, "Hedge1", "Ivy1"},
        {"the own mine rests", 6, {idle, stone}, {}, "", "Ivy1"},
        {"a finished family helps the next one", 6, {wood, stone}, {"AM"}, "Ivy1", "Ivy1"},
        {"the last family is finished", 6, {wood, stone}, {"BM"}, "Hedge1", ""},
    };
    for (const auto& c : cases) {
        player.curentLevel = c.level;
        mines = c.mines;
        onBoard = c.onBoard;
        const auto holder = [](const Kind& kind) {
            const Names names = ObstacleDefinition::Drop(kind, 1);
            EXPECT_LE(names.size(), 2u) << "each holder once";
            // Step 1 puts the piece C1 in front, so a holder can only be the second name.
            return names.size() == 2 ? names[1] : "";
        };
        EXPECT_EQ(holder(tree), c.ofTree) << c.what;
        EXPECT_EQ(holder(rock), c.ofRock) << c.what;
    }
}

TEST_F(Drops, OfCastlesMinesAndEvents) {
    Load();
    // Load does not read the two sheets written here, so they can follow it and get their own
    // LoadData calls.
    run.Write("home/PiecesMine",
              R"([{"Uid": "MN_A", "Index": 1, "StepPiecesRange": "2,4", "StepPiecesRewards1": "C1,0"},
                                     {"Uid": "MN_A", "Index": 2, "StepPiecesRange": "2,4", "StepPiecesRewards1": "C1,1"}])");
    run.Write(
        "home/PiecesSpawn",
        R"([{"Uid": "HL", "Index": 2, "SpawnPieces1": "C2,2", "SpawnPieces2": "x,1", "SpawnPieces3": "Plank,1"}])");
    Table<PiecesMineDefinition>::LoadData();
    Table<PieceSpawnDefinition>::LoadData();
    // A set drops repeats and sorts, so it must end up as exactly 2, 3, 4, both ends of the range
    // included.
    std::set<std::size_t> counts;
    for (int i = 0; i < 100; ++i)
        counts.insert(PiecesMineDefinition::GetDefinition("MN_A2")->CollectStepPiecesRewards(KindOf("MN_A1")).size());
    EXPECT_THAT(counts, ElementsAre(2, 3, 4));
    // The only reward of this row has weight 0, so nothing is drawn although the range asks for at
    // least two pieces.
    EXPECT_THAT(PiecesMineDefinition::GetDefinition("MN_A1")->CollectStepPiecesRewards(KindOf("MN_A1")), ElementsAre());
    // The amounts are fixed here, not weights: C2 comes twice, and the unknown name x is passed
    // over. Hedge1 and Hedge2 share Template and iLvl; the row with Index 2 answers to the second
    // piece of the chain.
    EXPECT_THAT(PieceSpawnDefinition::GetSpawnDrops(KindOf("Hedge2")), ElementsAre("C2", "C2", "Plank"));
    EXPECT_THAT(PieceSpawnDefinition::GetSpawnDrops(KindOf("Hedge1")), ElementsAre());
}

TEST(ZooChests, HoldAnimalsThatThePlayerHasMet) {
    SmallContent run;
    run.Write("zoo/Object_Definitions_Pellimar", R"([
        {"Prefab": "Box", "iLvl": 3}, {"Prefab": "Plain"},
        {"Prefab": "Cat1", "Key - Chain": "cat", "Chain Order": 1, "Rarity": "Common", "Categories": "[\"creature\",\"cat\",\"zoopack\"]"},
        {"Prefab": "Cat2", "Key - Chain": "cat", "Chain Order": 2, "Rarity": "Common", "Categories": "[\"creature\",\"cat\",\"zoopack\"]"},
        {"Prefab": "Dog1", "Key - Chain": "dog", "Chain Order": 1, "Rarity": "Common", "Categories": "[\"creature\",\"dog\",\"zoopack\"]"},
        {"Prefab": "Owl1", "Key - Chain": "owl", "Chain Order": 1, "Rarity": "Legendary", "Categories": "[\"creature\",\"owl\",\"zoopack\"]"}])");
    run.Write("zoo/Zoo_Box", R"([{"Uid": "Box", "CommonAmount": 2, "RareAmount": 5, "LegendaryAmount": "1"}])");
    Kind::LoadData();
    ZooChestDefinition::LoadData();
    // No animal has been met yet, so even the fixed amounts of the box yield nothing.
    EXPECT_THAT(ZooChestDefinition::OpenZooChestByTap(KindOf("Box")), ElementsAre());
    // Meeting any piece of a chain is enough, yet the box gives the chain's first one: Cat2 is
    // known, Cat1 drops. Dogs stay out, and the five rare animals are left out because no such
    // kind exists.
    KindOf("Cat2").DiscoveryState = DiscoveryItemStateID::Discovered;
    EXPECT_THAT(ZooChestDefinition::OpenZooChestByTap(KindOf("Box")), ElementsAre("Cat1", "Cat1"));
    // This state counts as met, just like Discovered.
    KindOf("Owl1").DiscoveryState = DiscoveryItemStateID::JustDiscoveredAndUnlockable;
    EXPECT_THAT(ZooChestDefinition::OpenZooChestByTap(KindOf("Box")), ElementsAre("Cat1", "Cat1", "Owl1"));
    // The preview names each possible animal once, however many of it the box holds.
    EXPECT_THAT(ZooChestDefinition::GetChestObjectChancePrefabs(KindOf("Box")), ElementsAre("Cat1", "Owl1"));
    EXPECT_THAT(ZooChestDefinition::OpenZooChestByTap(KindOf("Plain")), ElementsAre());
    // The box counts as Legendary, the highest rarity it has an amount for, though it holds common
    // animals too; a kind without a box row has NONE.
    EXPECT_EQ(ZooChestDefinition::GetRarityID(KindOf("Box")), RarityID::Legendary);
    EXPECT_EQ(ZooChestDefinition::GetRarityID(KindOf("Plain")), RarityID::NONE);
}
} // namespace
