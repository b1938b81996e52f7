/*
 * Checks which cells a thing may take, which equals it finds around a cell and where a new thing
 * comes down. A test draws a small board from letters, puts things straight onto cells and then
 * asks the board or a MetaCell, without running frames. In the drawings A is a cell under fog and
 * a dot is water; x counts along a string from 0, y down the list. The expectations rest on the
 * sizes and chains in the loaded definitions.
 */
#include "board/DrawnObject.h"
#include "board/SmallBoard.h"
#include "definitions/LootTable.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/MatchRecipe.h"
#include "engine/Screen.h"

namespace {
// Real kinds of things: crops PR_C1 and PR_C2 take one cell, a mine MN_A1 four, and of Anna, NPC_A, there is only one.
struct Places : testing::Test {
    GameRun run;
    Places() {
        LootTable::LoadData();
        MatchRecipe::LoadData();
        MatchObjectDefinition::LoadData();
        struct Rock : ObjectPart {
            bool IsNail() const override { return true; }
        };
        ObjectParts::Enter<Rock>("rock", [](const MatchObjectDefinition& kind) { return kind.PrefabName == "OB1_A"; });
    }
    // Takes the cells without asking whether they are free, so the caller must pick a free place.
    // The size comes from the definition: MN_A1 at 6, 0 takes columns 6 and 7 of rows 0 and 1.
    DrawnObject& Put(const std::string& name, int x, int y) {
        const Ref<DrawnObject> made = DrawnObject::Create(name);
        const MetaCell place(x, y, made->Definition()->WidthInTiles, made->Definition()->HeightInTiles);
        made->SetRootPosition(place.Center());
        made->OccupyMetaCell(place);
        return *made;
    }
    // How many would merge with a thing that is dropped onto the place.
    static std::size_t PartnersAt(DrawnObject& requester, const MetaCell& place) {
        std::vector<Ref<DrawnObject>> partners;
        place.FindAvailableMatchesFor_Recursive(*requester.Definition(), partners, requester);
        // The search reserves the partners it finds. Without the release, a second question on the
        // same board would meet things that are already spoken for.
        for (const auto& partner : partners) partner->ReleaseMatchReservation();
        return partners.size();
    }
    // Of many parts no more merge than make one whole, and none once that stands there.
    void ExpectOnlyOne(const char* whole, const char* part) {
        const SmallBoard board({"soooooo", "ooooooo"});
        DrawnObject& held = Put(part, 6, 1);
        for (int x = 0; x < 4; ++x) Put(part, x, 0);
        // Four parts lie in the row, but two are enough to make three with the held one.
        EXPECT_EQ(PartnersAt(held, MetaCell(0, 0, 1, 1)), 2u);
        Put(whole, 4, 0);
        Scene::Instance().RunPendingStarts();
        EXPECT_EQ(PartnersAt(held, MetaCell(0, 0, 1, 1)), 0u);
    }
};

TEST_F(Places, WhoMayStandWhere) {
    const SmallBoard board({"oooooooo", "soooAooo", "oooooooo"});
    DrawnObject& crop = Put("PR_C1", 1, 1);
    DrawnObject& equal = Put("PR_C1", 0, 0);
    DrawnObject& stranger = Put("PR_C2", 3, 0);
    DrawnObject& mine = Put("MN_A1", 6, 0);
    board->GetCell(5, 2)->keyhole = Keyhole{FogGroupID::Key_A, crop.GetPrefabName()};

    struct Case {
        std::string what;
        const DrawnObject& object;
        MetaCell place;
        bool free, onTop, pushing;
    };
    // The flags are the answers for taking the place as it is, for lying over an equal thing, and
    // for taking it after pushing the occupants away. Fog and the outside refuse all three. The
    // keyhole admits only the kind it names and does not allow pushing even for that one.
    const Case cases[]{
        {"free land", crop, MetaCell(0, 2, 1, 1), true, true, true},
        {"its own place", crop, MetaCell(1, 1, 1, 1), true, true, true},
        {"an equal thing", crop, MetaCell(0, 0, 1, 1), false, true, true},
        {"a stranger", crop, MetaCell(3, 0, 1, 1), false, false, true},
        {"fog", crop, MetaCell(4, 1, 1, 1), false, false, false},
        {"its keyhole", crop, MetaCell(5, 2, 1, 1), true, true, false},
        {"another's keyhole", stranger, MetaCell(5, 2, 1, 1), false, false, false},
        {"outside", crop, MetaCell(8, 0, 1, 1, true), false, false, false},
        {"four free cells", mine, MetaCell(2, 1, 2, 2), true, true, true},
        {"four cells, one with a crop", mine, MetaCell(0, 1, 2, 2), false, false, true},
        {"four cells, one under fog", mine, MetaCell(4, 1, 2, 2), false, false, false},
        {"four cells, two of them its own", mine, MetaCell(5, 0, 2, 2), true, true, true},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(c.place.CanBeOccupiedBy(c.object), c.free) << c.what;
        EXPECT_EQ(c.place.CanBeOverlapOccupiedBy(c.object), c.onTop) << c.what;
        EXPECT_EQ(c.place.OccupantsCanBePushedOutAndOccupiedBy(c.object), c.pushing) << c.what;
    }
    EXPECT_TRUE(MetaCell(0, 0, 1, 1).IsFullyOccupiedBy(equal, true));
}

TEST_F(Places, EqualThingsThatTouchFindEachOther) {
    const SmallBoard board({"ooooooo", "sooooAo", "ooooooo", "ooooooo"});
    DrawnObject& held = Put("PR_C1", 0, 3);
    // A row with a corner, one more behind a corner only, one under fog.
    for (const auto& [x, y] : {std::pair(0, 0), {1, 0}, {2, 0}, {2, 1}, {3, 2}}) Put("PR_C1", x, y);
    // The row of three and the corner at 2, 1 make four; the one at 3, 2 touches them only
    // diagonally and is left out.
    EXPECT_EQ(PartnersAt(held, MetaCell(0, 0, 1, 1)), 4u);
    EXPECT_EQ(PartnersAt(held, MetaCell(2, 1, 1, 1)), 4u);
    // The occupant here stands alone, and with the held one that makes only two, so nobody is
    // reported.
    EXPECT_EQ(PartnersAt(held, MetaCell(3, 2, 1, 1)), 0u);
    // This free cell shares a side with both 2, 1 and 3, 2, so a thing dropped here joins the four
    // and the single one.
    EXPECT_EQ(PartnersAt(held, MetaCell(3, 1, 1, 1)), 5u);

    std::vector<Ref<DrawnObject>> group;
    std::set<int> visited;
    // This variant only collects: the members stay Idle and nothing has to be released.
    MetaCell(1, 0, 1, 1).FindAvailableMatchesFor_Recursive_NoReservation(*held.Definition(), group, held, visited);
    EXPECT_EQ(group.size(), 4u);
    for (const auto& member : group) EXPECT_EQ(member->State(), MatchStateID::Idle);
}

TEST_F(Places, OfSomeThingsThereIsOnlyOne) {
    ExpectOnlyOne("NPC_A", "NPC_A1");
}
TEST_F(Places, TheSiteOfAUniqueBuildingStandsForIt) {
    ExpectOnlyOne("EN2_A6Fake", "EN2_A5");
}

TEST_F(Places, ARockClosesOffTheLandBehindIt) {
    const SmallBoard board({"soooo"});
    DrawnObject& crop = Put("PR_C1", 4, 0);
    DrawnObject& rock = Put("OB1_A", 2, 0);
    Scene::Instance().RunPendingStarts();
    std::vector<DrawnObject*> revived;
    DrawnObject::OnBecomeAlive->Connect([&](DrawnObject& object) { revived.push_back(&object); });
    board->UpdateObstacleCells();
    EXPECT_TRUE(crop.Isolated());
    EXPECT_FALSE(rock.Isolated());
    // Cells 0 and 1 and the rock's own cell count as living; 3 and 4 lie behind it.
    EXPECT_EQ(board->LivingCells().size(), 3u);
    EXPECT_EQ(MetaCell(*board->GetCell(4, 0)).GetNearNailCell(), board->GetCell(2, 0));

    // Giving up the cell opens the land at once, with no further call of UpdateObstacleCells here,
    // and the crop is announced a single time.
    rock.VacateMetaCell();
    EXPECT_FALSE(crop.Isolated());
    EXPECT_EQ(revived, std::vector{&crop});
}

TEST_F(Places, ANewThingLandsBesideItsOwnKind) {
    const SmallBoard board(std::vector<std::string>(12, "ooooooooooos"));
    Put("PR_C2", 1, 1);
    Put("PR_C1", 9, 9);
    Put("PR_A1", 6, 6);
    const auto nearestTo = [&](const std::string& name) {
        const MetaCell place = board->GetHollowbyEmptyMetaCellByMatchDefinition(
            *MatchObjectDefinition::GetDefinition(name), board->GetCell(5, 4)->Center());
        return std::pair(place.X(), place.Y());
    };
    // Counts rings of cells around x, y, diagonals included: 0 is the cell itself, 1 one of its
    // eight neighbours.
    const auto ringsFrom = [&](std::pair<int, int> place, int x, int y) {
        return std::max(std::abs(place.first - x), std::abs(place.second - y));
    };
    // With this size all three things are in view. From 5, 4 the PR_C2 is 5 cells away and the
    // PR_C1 about 6.4, so an equal wins over a nearer step of the chain. PR_A1 is nearest but
    // belongs to another chain.
    View::Instance().centre = board->GetCell(6, 6)->Center();
    View::Instance().size = 30;
    EXPECT_EQ(ringsFrom(nearestTo("PR_C1"), 9, 9), 1); // same level, though farther away
    EXPECT_EQ(ringsFrom(nearestTo("PR_C3"), 1, 1), 1); // the nearest of its chain
    EXPECT_EQ(nearestTo("NPC_B1"), std::pair(5, 4));   // nobody: where it was asked for
    View::Instance().centre = WorldPoint(500, 500);
    EXPECT_EQ(nearestTo("PR_C1"), std::pair(5, 4)); // nobody whom the player sees
    const Screen& screen = Screen::Instance();
    const WorldPoint belowTheQuests =
        View::ToWorld(PixelPoint(0.08f * float(screen.width), 0.5f * float(screen.height)));
    // Shifts the view until cell 9, 9 lies under the pixel. Both points of the difference must
    // belong to the same view: if the pixel lies ten units left of the centre, the new centre goes
    // ten units right of the cell.
    View::Instance().centre = board->GetCell(9, 9)->Center() + (View::Instance().centre - belowTheQuests);
    EXPECT_EQ(nearestTo("PR_C1"), std::pair(5, 4)) << "what lands there is covered";
}

TEST_F(Places, ANewThingLandsWhereThePlayerLooks) {
    const SmallBoard board(std::vector<std::string>(12, "ooooooooooos"));
    Put("PR_C1", 9, 9);
    Put("PR_C2", 1, 1);
    // Small enough that the view holds at most one of the two crops, and neither from 5, 4.
    View::Instance().size = 2;
    struct Case {
        std::string what;
        int seenX, seenY, x, y;
    };
    for (const Case& c : {Case{"beside its like", 9, 9, 9, 9},
                          {"beside its chain, though its like is elsewhere", 1, 1, 1, 1},
                          {"none of them: near the point that was asked for", 5, 4, 5, 4},
                          {"nothing of the land: beside its like", 500, 500, 9, 9}}) {
        // The half leads to the middle of the cell. Going by grid numbers also works for 500, 500,
        // where there is no cell to ask.
        View::Instance().centre = Board::MapGridToWorld({float(c.seenX) + 0.5f, float(c.seenY) + 0.5f});
        const MetaCell place = board->GetHollowbyEmptyMetaCellByMatchDefinitionInScreen(
            *MatchObjectDefinition::GetDefinition("PR_C1"), board->GetCell(5, 4)->Center());
        ASSERT_TRUE(place) << c.what;
        EXPECT_LE(std::max(std::abs(place.X() - c.x), std::abs(place.Y() - c.y)), 1) << c.what;
        EXPECT_FALSE(place.Anchor()->Occupied()) << c.what;
    }
}

TEST_F(Places, OfAChainTheNearestStepsAreFound) {
    const SmallBoard board({"soooooo"});
    const char* kinds[] = {"PR_C1", "PR_C2", "PR_C4", "PR_C4", "PR_A3"};
    for (int x = 0; x < 5; ++x) Put(kinds[x], x, 0);
    const MatchObjectDefinition& first = *MatchObjectDefinition::GetDefinition("PR_C1");
    const auto found = [&](int bias, bool dead = false) {
        std::string columns;
        for (const MetaCell& place : board->GetMetaCellsWithOccupantOfSameChainAs(first.EnglishChainName(), bias, dead))
            columns += std::to_string(place.X());
        return columns;
    };
    EXPECT_EQ(found(-1), "0123");
    // There is no PR_C3. PR_C2 and both PR_C4 are one step from that position and PR_C1 is two, so
    // the tie keeps both kinds.
    EXPECT_EQ(found(first.ChainPosition + 2), "123");
    EXPECT_EQ(found(first.ChainPosition), "0");
    *Cell::DeadLevels = {{1, {.HP = 5}}};
    board->GetCell(0, 0)->Die(1);
    EXPECT_EQ(found(-1), "123");
    // With dead set, only things on dead land are found, here the crop that just dropped out of
    // the list above.
    EXPECT_EQ(found(first.ChainPosition, true), "0");
}

// Land, and what stands on it, wherever there is no fog; what stands there already stays.
TEST_F(Places, LandOfAnotherMapComesDuringPlay) {
    const SmallBoard board({"so..A", "oo..."});
    Put("PR_C2", 0, 0);
    const TiledTile crop{.TileName = "prefab", .TileValue = "PR_C1"};
    MapData more = board->Map();
    const TiledTile* grass = more.Tile(MapTileLayerID::Ground, 0, 0);
    for (const auto& [x, y] : {std::pair(2, 0), {3, 0}, {3, 1}}) more.SetTile(MapTileLayerID::Ground, x, y, grass);
    for (const auto& [x, y] : {std::pair(0, 0), {3, 0}, {4, 0}, {4, 1}})
        more.SetTile(MapTileLayerID::Entities, x, y, &crop);
    // Ground goes first: 3, 0 is water until then, and a crop is set only onto open land.
    for (const MapTileLayerID layer : {MapTileLayerID::Ground, MapTileLayerID::Entities})
        board->AdditivelyAddBoardLayerFromData(layer, more);
    // Four open cells from the drawing and three new ones; the one under fog is not counted.
    EXPECT_EQ(board->LivingCells().size(), 7u);
    EXPECT_FALSE(board->HasDeadCells());
    EXPECT_EQ(board->GetCell(0, 0)->Occupant()->GetPrefabName(), "PR_C2");
    ASSERT_TRUE(board->GetCell(3, 0)->Occupied());
    Scene::Instance().RunPendingStarts();
    EXPECT_EQ(DrawnObject::GetDefObject("PR_C1").size(), 1u) << "none on water, none below fog";
}
} // namespace
