/*
 * Checks that the lists of things, their numbers and the cells they occupy agree while things are
 * made, replaced, saved, loaded and destroyed. A thing enters the lists with its first frame and
 * leaves them at once when it is destroyed, which is why tests run frames before they look things
 * up. One test makes and ends things from within the very events that report them, and then
 * compares all the lists with each other. The last tests deal with sleep, depth on the ground and
 * loot on a full board.
 */
#include "board/AwakeObjects.h"
#include "board/Drops.h"
#include "board/SmallGarden.h"
#include "definitions/LootTable.h"
#include "engine/Random.h"
#include "persistence/ObjectRecord.h"
#include "Purse.h"
#include "waiting/board/CalculateGroundDeepth.h"

namespace {
struct ThingTest : SmallGarden {};

TEST_F(ThingTest, AreFoundByKindCategoryAndNumber) {
    DrawnObject &egg = Put("Egg", 0, 0), &stone = Put("Stone", 1, 0);
    EXPECT_FALSE(DrawnObject::IsExists("Egg")); // before its first frame
    Frames(1);
    EXPECT_EQ(DrawnObject::GetDefObject("Egg")[0], &egg);
    EXPECT_EQ(DrawnObject::GetCategoryObjects("stone")[0], &stone);
    EXPECT_EQ(DrawnObject::TryGetFromGuidMap(stone.Guid()), &stone);
    // An icon is made from the same kind but must not count as a thing on the board, so the list
    // of eggs stays at one.
    DrawnObject::CreateIcon_ForInWorld("Egg");
    Frames(1);
    EXPECT_EQ(DrawnObject::GetDefObject("Egg").size(), 1u);

    // Copied now, because the stone must not be asked for its number once it is destroyed.
    const std::uint64_t number = stone.Guid();
    DrawnObject::DestroyDrawnObjectListsElement("Stone", DeathReasonID::Clear);
    EXPECT_FALSE(DrawnObject::IsExists("Stone"));
    EXPECT_TRUE(DrawnObject::GetCategoryObjects("stone").empty());
    EXPECT_FALSE(DrawnObject::TryGetFromGuidMap(number));
    EXPECT_FALSE(board->GetCell(1, 0)->Occupied());
}

TEST_F(ThingTest, ComeBackAsTheyWere) {
    DrawnObject& house = Put("House", 2, 2);
    Put("Egg", 0, 0);
    Drop(Put("Barn", 3, 0), 1, 0);
    const std::uint64_t number = house.Guid();
    Reload();
    EXPECT_EQ(Things(), "Barn 1, Egg 1, House 1");
    // The barn is three cells wide and two high, and was moved from (3, 0) before the reload. What
    // counts is the place it was dropped at, not the one where it was made.
    EXPECT_EQ(DrawnObject::GetDefObject("Barn")[0]->GetMetaCell(), MetaCell(1, 0, 3, 2));
    EXPECT_EQ(DrawnObject::TryGetFromGuidMap(number)->GetMetaCell(), MetaCell(2, 2, 2, 2));
    // A new thing gets a number that no old one has.
    Put("Egg", 5, 0);
    Settle();
    std::set<std::uint64_t> numbers;
    for (const auto& object : DrawnObject::GetAllDrawnObjects()) numbers.insert(object->Guid());
    // A set keeps equal numbers only once, so a size of four proves that the three loaded things
    // and the new egg all differ.
    EXPECT_EQ(numbers.size(), 4u);
}

TEST_F(ThingTest, AMergeCutOffByTheEndIsUndone) {
    PutRow("Egg", 0, 3, 2);
    DrawnObject& leader = Put("Egg", 3, 0);
    HoldOver(leader, 0, 3);
    LetGo(leader);
    // Four frames are enough to begin the merge but not to finish it. A save at this moment has to
    // hold the three eggs and not half a result.
    Frames(4);
    EXPECT_EQ(leader.State(), MatchStateID::Matching);
    Reload();
    EXPECT_EQ(Things(), "Egg 3");
}

TEST_F(ThingTest, DamagedRecordsLoseNothingAndDoubleNothing) {
    const auto record = [](std::uint64_t number, const char* name, float x) {
        SaveData_DrawnObject made;
        made.guid = number;
        made.prefabName = name;
        // Adding a half puts the thing in the middle of its cell, in row 0.
        made.position = Vec3(Board::MapGridToWorld({x + 0.5f, 0.5f}));
        return made;
    };
    DrawnObject::LoadFromSave_Entity(record(7, "Egg", 1));
    DrawnObject::LoadFromSave_Entity(record(7, "Egg", 2));   // the same number
    DrawnObject::LoadFromSave_Entity(record(8, "Stone", 2)); // the same place
    DrawnObject::LoadFromSave_Entity(record(9, "Queen", 3));
    DrawnObject::LoadFromSave_Entity(record(10, "Queen", 4)); // there can be only one
    SaveData_DrawnObject unknown = record(11, "Dodo", 5);
    unknown.customLoot = {{"Feather"}, 1};
    DrawnObject::LoadFromSave_Entity(unknown);
    Frames(2);
    EXPECT_EQ(DrawnObject::GetDefObject("Egg").size(), 2u);
    EXPECT_EQ(DrawnObject::GetDefObject("Queen").size(), 1u);
    EXPECT_EQ(DrawnObject::GetDefObject("Stone").size(), 1u) << "beside it";
    // What isn't known any more stands there as a parcel, and is saved as it was.
    const auto saved = DrawnObject::GetSaveDataForAllDrawnObjects();
    // Six records came in and one Queen was refused, so two eggs, a stone, a Queen and the unknown
    // thing remain. The unknown one was loaded last and is therefore expected at the back.
    EXPECT_EQ(saved.size(), 5u);
    EXPECT_EQ(saved.back().prefabName, "Dodo");
    EXPECT_EQ(saved.back().customLoot->lootPrefabNames[0], "Feather");
}

TEST_F(ThingTest, TakeEachOthersPlace) {
    struct Case {
        const char *old, *wanted;
        bool byName; // which asks for an equal size
        std::string after;
    };
    // Asked for by name, another thing must cover as many cells as the old one, so egg and house
    // can't replace each other. Asked for by definition, it may be smaller: the house becomes an
    // egg, but not a barn, which is three cells wide where the house has two.
    const Case cases[] = {
        {"Egg", "Stone", true, "Stone 1"}, {"Egg", "House", true, "Egg 1"},     {"House", "Egg", true, "House 1"},
        {"House", "Egg", false, "Egg 1"},  {"House", "Barn", false, "House 1"}, {"Egg", "Bird", true, "Bird 1"},
        {"Egg", "Nothing", true, "Egg 1"}, {"Egg", "", true, "Egg 1"},
    };
    for (const Case& c : cases) {
        DrawnObject& old = Put(c.old, 2, 2);
        Settle();
        // The old thing may be gone after this call, so from here on only the result and the list
        // are used.
        const Ref<DrawnObject> made = c.byName
                                          ? old.DestroyAndReplaceWith(c.wanted)
                                          : old.DestroyAndReplaceWith(*MatchObjectDefinition::GetDefinition(c.wanted));
        Settle();
        const auto all = DrawnObject::GetAllDrawnObjects();
        EXPECT_EQ(all.size(), 1u);
        EXPECT_EQ(all[0]->GetPrefabName() + " 1", c.after) << c.old << " by " << c.wanted;
        // Holds in two cases: nothing was returned, or what was returned is the one thing on the
        // board. A new thing that isn't in the list would fail here.
        EXPECT_EQ(bool(made), made == all[0]);
        EXPECT_TRUE(all[0]->IsInASelectableState());
        all[0]->DestroyDrawnObject(DeathReasonID::Clear);
        Frames(2);
    }
    // Whoever builds a house has its reward; one that comes by itself brings none.
    const auto coins = [] { return Coins(); };
    const auto before = coins();
    const MatchObjectDefinition& house = *MatchObjectDefinition::GetDefinition("House");
    const Ref<DrawnObject> second = Put("House", 2, 2).DestroyAndReplaceWith(house);
    EXPECT_EQ(coins(), before + 5);
    // The second argument says whether the builder is rewarded. With false the purse stays at the
    // five coins the first replacement brought.
    second->DestroyAndReplaceWith(house, false);
    EXPECT_EQ(coins(), before + 5);
    Settle();
    EXPECT_EQ(Things(), "House 1");
}

// Where whoever hears of things makes and ends others.
struct CrowdTest : SmallGarden {
    CrowdTest() : SmallGarden(std::vector<std::string>(20, "sooooooooooooooooooo")) {}
    Random chance;
    int made = 0;
    // Runs inside the events for spawning, creating and destroying, and itself sets off more of
    // them, so it calls itself through the board. What it destroys may be the very thing being
    // reported.
    void Meddle(DrawnObject&) {
        static constexpr const char* kinds[] = {"Egg", "Stone", "House", "Bird", "Queen", "Dream"};
        // The limit of 300 ends the chain, since each thing made here may lead to further ones.
        if (chance.Chance(0.6) && made < 300) {
            ++made;
            DrawnObject::CreateAtPointAndSwoopToFreeCell(kinds[chance.Range(0, 5)],
                                                         board->GetCell(chance.Range(0, 19), 9)->Center());
        }
        const auto all = DrawnObject::GetAllDrawnObjects();
        if (!all.empty() && chance.Chance(0.5)) chance.Pick(all)->DestroyDrawnObject(DeathReasonID::Clear);
    }
};
TEST_F(CrowdTest, LeavesTheListsWhole) {
    for (auto* event : {&DrawnObject::OnObjectSpawn, &DrawnObject::OnCreated, &DrawnObject::OnObjectDestroy})
        (*event)->Connect([this](DrawnObject& thing) { Meddle(thing); });
    for (int seed = 1; seed <= 10; ++seed) {
        // A fixed seed for each round makes a failure repeatable, and the seed is printed with the
        // errors below.
        chance.Seed(std::uint64_t(seed));
        made = 0;
        for (int i = 0; i < 200; ++i)
            DrawnObject::CreateAtPointAndSwoopToFreeCell("Egg", board->GetCell(9, 9)->Center());
        Frames(1);
        // Reads how many things were made and at the same time sets the counter to its limit. From
        // here on Meddle can destroy but no longer create, so the next frame brings the lists to
        // rest.
        EXPECT_GT(std::exchange(made, 300), 50); // enough
        Frames(1);
        const auto all = DrawnObject::GetAllDrawnObjects();
        std::set<std::uint64_t> numbers;
        std::size_t stones = 0, taken = 0, covered = 0;
        for (const auto& thing : all) {
            ASSERT_TRUE(thing);
            ASSERT_EQ(DrawnObject::TryGetFromGuidMap(thing->Guid()), thing);
            numbers.insert(thing->Guid());
            stones += thing->GetPrefabName() == "Stone";
            covered += std::size_t(thing->GetMetaCell().Area());
        }
        for (const auto& cell : board->AllCells()) taken += cell->Occupied();
        EXPECT_EQ(numbers.size(), all.size());
        EXPECT_EQ(DrawnObject::GetCategoryObjects("stone").size(), stones);
        // Each thing adds the area of its cells. If the sums agree, no cell is still marked for a
        // thing that has gone, and no two things share one.
        EXPECT_EQ(taken, covered);
        EXPECT_EQ(Errors(), "") << seed;
        // With the counter at its limit, destroying makes nothing new, so the loop ends. The list
        // is fetched again each time because Meddle may have taken others out of it meanwhile.
        for (made = 300; !DrawnObject::GetAllDrawnObjects().empty();)
            DrawnObject::GetAllDrawnObjects()[0]->DestroyDrawnObject(DeathReasonID::Clear);
    }
}

TEST_F(ThingTest, SleepWhenTheyRest) {
    PutRow("Egg", 0, 0, 5);
    EXPECT_EQ(AwakeObjects::Count(), 0u);
    Drop(*board->GetCell(0, 0)->Occupant(), 3, 4);
    EXPECT_EQ(AwakeObjects::Count(), 0u);
}

// The meadow around a home: each piece is as deep as the cell below it, and those at the back lie behind everything.
TEST_F(ThingTest, PiecesOnTheGroundLieWhereTheirCellsDo) {
    DrawnObject& house = Put("House", 2, 2);
    for (const Vec2 place : {Vec2{1.3f, 0.1f}, Vec2{-1.3f, 0.2f}}) {
        Object& piece = house.GetObject().AddChild("piece");
        piece.SetPosition(Vec3(place));
        piece.Add<CalculateGroundDeepth>(1);
        Frames(4);
        const Ref<Cell> below = board->GetCellNear(WorldPoint(piece.World().position.XY()));
        // The first piece lies at 0.1 and gets the 1 that was handed to the component. The second,
        // at 0.2, is beyond 0.15 and so counts as lying at the back, which gives 7.
        EXPECT_NEAR(piece.World().position.z, below->Center().y + (place.y > 0.15f ? 7 : 1), 0.001f);
    }
}

TEST_F(ThingTest, LootComesOnlyWhenThereIsRoom) {
    const LootTable& table = *LootTable::GetLoot_CreateIfNecessary("Egg");
    // Five stones in row 0 and six in each of the four others make 29, and leave only (5, 0) free.
    for (int y = 0; y < 5; ++y) PutRow("Stone", 0, y, y == 0 ? 5 : 6);
    const Ref<DrawnObject> last = Drops::TryDrop_CheckFreeCells(table);
    ASSERT_TRUE(last);
    Drops::MoveDropToFreeMetaCell(*last, Drops::Move::Jump);
    Settle();
    EXPECT_EQ(At(5, 0), "Egg");
    // The egg has taken the last free cell, so this time nothing may be dropped at all.
    EXPECT_FALSE(Drops::TryDrop_CheckFreeCells(table));
    Settle();
    EXPECT_EQ(Things(), "Egg 1, Stone 29");
}
} // namespace
