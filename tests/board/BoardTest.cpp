/*
 * Tries the rules of the board on small maps drawn as rows of letters: o is land, s the land from
 * which reach is counted, a dot water, A land under fog. The first row is the top one and has the
 * highest y, so cell (0, 0) is the first letter of the last row. The tests go from grid and
 * footprints over reach, dead land and smoke to the search for free room. Particles, wonders and
 * smoke take time, so those tests run frames before they look at the result.
 */
#include "board/SmallBoard.h"
#include "engine/Random.h"
#include "Frames.h"
#include "persistence/LevelRecord.h"
#include "QuietRun.h"

namespace {
using Index = std::pair<int, int>;
// Keeps the order of the cells, as the ring tests compare where a ring starts and which way it
// goes.
std::vector<Index> IndexesOf(const std::vector<Ref<Cell>>& cells) {
    std::vector<Index> indexes;
    for (const Ref<Cell>& cell : cells) indexes.push_back({cell->XIndex(), cell->YIndex()});
    return indexes;
}
std::vector<Index> IndexesOf(const std::vector<MetaCell>& places) {
    std::vector<Index> indexes;
    for (const MetaCell& place : places) indexes.push_back({place.X(), place.Y()});
    return indexes;
}
// Needs a width and a height of at least 1, since the first letter is overwritten. That start lies
// in the upper left corner, at y = height - 1.
std::vector<std::string> Land(int width, int height) {
    std::vector<std::string> rows(std::size_t(height), std::string(std::size_t(width), 'o'));
    rows[0][0] = 's';
    return rows;
}

TEST(Board, TheWorldAndTheGridLieOnEachOther) {
    GameRun run;
    const SmallBoard board(Land(10, 8));
    // A step in x adds (1.2348765, 0.7128) to the world point, a step in y adds (-1.2348765,
    // 0.7128), and grid (0, height) is the world's origin. So (3.5, 5.5) lies at 9.879012 - 2 *
    // 1.2348765 = 7.409259 and -5.7024 + 9 * 0.7128 = 0.7128.
    const std::pair<GridPoint, WorldPoint> cases[]{{{0.5f, 0.5f}, {9.879012f, -4.9896f}},
                                                   {{3.5f, 5.5f}, {7.409259f, 0.7128f}},
                                                   {{0, 0}, {9.879012f, -5.7024f}},
                                                   {{0, 8}, {0, 0}}};
    for (const auto& [grid, world] : cases) {
        EXPECT_NEAR((Board::MapGridToWorld(grid) - world).Length(), 0, 1e-5);
        EXPECT_NEAR((Board::MapWorldToGrid(world) - grid).Length(), 0, 1e-5);
    }
    EXPECT_EQ(board->GetCell(WorldPoint(7.4f, 0.7f))->ToString(), "Cell: [3, 5] (empty)");
    // The last two can't be turned into an int, which is undefined in C++, so the bounds have to
    // be settled before any such conversion.
    for (const WorldPoint outside : {WorldPoint(-1, 0), {9.9f, -6}, {1e30f, 0}, {NAN, 0}}) {
        EXPECT_FALSE(board->GetCell(outside));
        EXPECT_FALSE(board->InBounds(outside));
    }
}

TEST(Board, AFootprintLiesWhereItsMiddleIsNearest) {
    GameRun run;
    const SmallBoard board(Land(10, 8));
    struct Case {
        float x;
        int size, index;
    };
    // An odd size is centred on the cell under the point: 3.7 with size 3 begins at 3 - 1 = 2. An
    // even size is centred on the nearest grid line: 3.7 with size 2 begins at 4 - 1 = 3, and 3.5,
    // halfway between two lines, takes the lower one. The result may lie off the board, as with
    // -3.
    for (const auto& [x, size, index] :
         {Case{3.7f, 1, 3}, {3.7f, 3, 2}, {3.3f, 2, 2}, {3.7f, 2, 3}, {3.5f, 2, 2}, {5.3f, 4, 3}, {-3, 1, -3}})
        EXPECT_EQ(board->GetForceMetaCell(Board::MapGridToWorld({x, 4}), size, size).X(), index) << x << " " << size;

    // On the board it stays inside.
    const auto at = [&](float x, float y) {
        const MetaCell place = board->GetMetaCell_CenteredOn(Board::MapGridToWorld({x, y}), 3, 3);
        return Index(place.X(), place.Y());
    };
    EXPECT_EQ(at(0.1f, 0.1f), Index(0, 0));
    // The last start that fits three cells is 10 - 3 = 7 across and 8 - 3 = 5 up.
    EXPECT_EQ(at(9.9f, 7.9f), Index(7, 5));
    EXPECT_EQ(at(-500, 500), Index(0, 5));
    EXPECT_FALSE(board->GetMetaCell_CenteredOn({0, 0}, 11, 1));
    // Columns 8, 9 and 10 on a board that ends at 9: no place at all, unless the last argument
    // allows it to be cut, which leaves two cells.
    EXPECT_FALSE(MetaCell(8, 0, 3, 1));
    EXPECT_EQ(MetaCell(8, 0, 3, 1, true).Cells().size(), 2u);
}

TEST(Board, OverWaterAFootprintMovesToTheNearestLand) {
    GameRun run;
    const SmallBoard board({"soo....", "ooo....", "......."});
    // The land is three wide and two high, at y = 1 and 2, so the start nearest to the point is
    // (1, 1). A square of three fits nowhere.
    const MetaCell place = board->GetMetaCell_CenteredOn(Board::MapGridToWorld({5, 1}), 2, 2);
    EXPECT_EQ(Index(place.X(), place.Y()), Index(1, 1));
    EXPECT_FALSE(board->GetMetaCell_CenteredOn({0, 0}, 3, 3));
}

TEST(Board, RingsOfCellsGoAroundInOneDirection) {
    GameRun run;
    const SmallBoard board(Land(11, 11));
    EXPECT_EQ(IndexesOf(board->GetCellRing(*board->GetCell(5, 5), 1)),
              (std::vector<Index>{{4, 6}, {5, 6}, {6, 6}, {6, 5}, {6, 4}, {5, 4}, {4, 4}, {4, 5}}));
    // Around a corner only the part on the board is left: three cells at y = 2 and two more at x =
    // 2.
    EXPECT_EQ(board->GetCellRing(*board->GetCell(0, 0), 2).size(), 5u);

    const MetaCell around(*board->GetCell(5, 5));
    const auto beside = IndexesOf(board->GetMetaCellRing(around, 1, 2, 2, {.allowOverlapOfCenter = false}));
    // Squares of two that touch the middle without covering it start at 3 to 6 in both directions.
    // The edge of that 4 by 4 block has 12 starts.
    EXPECT_EQ(beside.size(), 12u);
    EXPECT_EQ(beside.front(), Index(3, 6));
    EXPECT_EQ(beside.back(), Index(3, 5));
    for (const auto& [x, y] : beside) EXPECT_FALSE(MetaCell(x, y, 2, 2).Contains(*board->GetCell(5, 5)));
}

TEST(Board, LandThatNobodyCanReachIsIsolated) {
    GameRun run;
    const SmallBoard board({"so.oo", "oo.oA", "oo..A"});
    EXPECT_EQ(IndexesOf(board->DeadCells()), (std::vector<Index>{{3, 1}, {3, 2}, {4, 2}}));
    EXPECT_TRUE(board->GetCell(3, 1)->Isolated());
    const auto stats = board->GetLandCellCountStats();
    // The isolated cells are among the unlocked ones: 9 without fog, of which 3 can't be reached,
    // and 2 under fog.
    EXPECT_EQ(std::tuple(stats.unlocked, stats.isolated, stats.fogged), std::tuple(9, 3, 2));

    // Whoever opens that land says where it begins.
    Board::LandSeeds->push_back([] { return std::vector<Index>{{4, 2}, {70, 70}}; });
    // New seeds count only after this. The one at (70, 70) is off the board and must do no harm.
    board->UpdateObstacleCells();
    EXPECT_FALSE(board->HasDeadCells());
    EXPECT_EQ(board->LivingCells().size(), 9u);
}

// Who leaves it heals it for three times the points.
TEST(Board, DeadLandIsHealed) {
    const QuietRun run;
    const SmallBoard board({"soo"});
    Cell &first = *board->GetCell(0, 0), &last = *board->GetCell(2, 0);
    int points = 0;
    Board::OnLandRevived->Connect(*board, [&](Cell&, int more) { points += more; });
    first.Die(3);
    EXPECT_FALSE(first.Dead()) << "no area has such land";

    *Cell::DeadLevels = {{3, {.HP = 40, .RevivalScore = 5}}};
    for (Cell* cell : {&first, &last}) cell->Die(3);
    EXPECT_EQ(board->LivingCells().size(), 1u);
    EXPECT_EQ(board->GetSaveDataObject().cells[0].death->HP_Target, 40);

    EXPECT_TRUE(last.TryInstantHeal());
    EXPECT_EQ(points, 5);
    first.ClearOccupant(); // whatever stood there was pulled off
    // 5 from before and three times 5 for leaving the cell.
    EXPECT_EQ(points, 20);
    EXPECT_EQ(board->LivingCells().size(), 3u);

    // Little by little: the less is left, the easier it gets.
    *Cell::DeadLevels = {{1, {.HP = 5}}, {2, {.HP = 20}}, {3, {.HP = 40, .RevivalScore = 5}}};
    last.Die(3);
    std::string levels;
    // Of 40 there remain 30, 15, 5 and 1, then nothing. The level is the highest whose HP is no
    // more than the rest, and at least 1: 30 gives 2, the others 1. The land pays the 5 points of
    // level 3, at which it died.
    for (const int strength : {10, 15, 10, 4, 9}) {
        last.HitByLifeParticle(strength);
        Frames(50);
        levels += last.Dead() ? std::to_string(last.Death()->level) : " alive";
    }
    EXPECT_EQ(levels, "2111 alive");
    EXPECT_EQ(points, 25);
}

// All at once, with the neighbours of a place; and while little of it lives, it smokes.
TEST(Board, LandDiesAndIsHealedByAWonder) {
    const QuietRun run;
    const SmallBoard board({"sooo", "oooo"});
    *Cell::DeadLevels = {{1, {.HP = 5}}, {3, {.HP = 40, .saturation = 0, .brightness = 0.5f}}};
    const Cell& middle = *board->GetCell(1, 0);
    const auto smokes = [&] { return bool(board->GetObject().Find("ParticleRoot_LevelIsDying")); };
    // These are the neighbours on the sides of (1, 0). The corners (0, 1) and (2, 1) stay alive
    // but don't count as neighbours below.
    for (const auto& [x, y] : {Index{0, 0}, {2, 0}, {1, 1}}) board->GetCell(x, y)->Die(3);
    // Two cells of level 3 and two living ones make 6 / 4, rounded down to 1.
    EXPECT_EQ(MetaCell(0, 0, 2, 2).GetAverageDeathLevel(), 1);
    EXPECT_EQ(MetaCell(1, 0, 1, 1).GetAverageDeathLevel(), 0);
    EXPECT_FALSE(middle.HasAnyLivingNeighbors());
    EXPECT_EQ(board->OutterRingDeadCells().size(), 3u);
    const Colour grey = Cell::DeadLevels->at(3).Dim({0, 1, 0});
    EXPECT_EQ(std::tuple(grey.r, grey.b), std::tuple(grey.g, grey.g));
    Frames(2);
    EXPECT_TRUE(smokes());
    EXPECT_TRUE(board->GetCell(1, 0)->TryInfiniteHealNeighbors());
    // The cell itself is alive, so there is nothing to heal and the answer is false.
    EXPECT_FALSE(board->GetCell(1, 0)->TryInfiniteHeal());
    EXPECT_TRUE(board->HasDeadCells()) << "it takes a moment";
    Frames(50);
    EXPECT_FALSE(board->HasDeadCells());
    EXPECT_FALSE(smokes());
}
// What can't be reached smokes until it can.
TEST(Board, GreyLandSmokes) {
    const QuietRun run;
    const SmallBoard board({"so.o", "A..o"});
    const auto smoking = [&] {
        return std::ranges::count(board->GetObject().Children(), "Isolate_Premiumland", &Object::Name);
    };
    EXPECT_EQ(smoking(), 2);
    Board::LandSeeds->push_back([] { return std::vector<Index>{{3, 0}}; });
    board->UpdateObstacleCells();
    Frames(30);
    EXPECT_EQ(smoking(), 0);
}
// There is smoke for so many cells only. When some come to life, others have theirs.
TEST(Board, MuchGreyLandSmokesInTurn) {
    const QuietRun run;
    const std::string island(30, 'o');
    const SmallBoard board({"s." + island, std::string(32, '.'), ".." + island});
    const auto smokes = [&](int y) {
        // A smoke that is already destroyed may still be among the children, so it is left out.
        // Which island it belongs to follows from the cell under it.
        return std::ranges::count_if(board->GetObject().Children(), [&](const Object* child) {
            return child->Name() == "Isolate_Premiumland" && !child->Destroyed() &&
                   board->GetCell(WorldPoint(child->World().position.XY()))->YIndex() == y;
        });
    };
    // 60 cells are grey, but there is smoke for just 36 of them.
    EXPECT_EQ(smokes(0) + smokes(2), 36);
    Board::LandSeeds->push_back([] { return std::vector<Index>{{2, 0}}; });
    board->UpdateObstacleCells();
    Frames(200);
    EXPECT_EQ(smokes(0), 0);
    // With the lower island alive, the 36 are enough for all 30 cells of the upper one.
    EXPECT_EQ(smokes(2), 30);
}

TEST(Board, TheOuterRingIsTheFirstLandFromOutside) {
    GameRun run;
    const SmallBoard board(Land(3, 3));
    EXPECT_EQ(IndexesOf(board->GetOutterCellRing()),
              (std::vector<Index>{{0, 2}, {1, 2}, {2, 2}, {2, 1}, {2, 0}, {1, 0}, {0, 0}, {0, 1}}));
    const SmallBoard bay({"s.o", "o.o", "ooo"});
    EXPECT_EQ(bay->GetFirstCellInLine(1, 2, 0, -1), bay->GetCell(1, 0));
    // The line steps from (1, 2), which is water, to (2, 3), which is off the board, so it ends
    // without a cell.
    EXPECT_FALSE(bay->GetFirstCellInLine(1, 2, 1, 1));
}

TEST(Board, NothingStandsInAForbiddenArea) {
    GameRun run;
    const SmallBoard board(Land(9, 9));
    const WorldPoint middle(board->GetBounds().centre);
    EXPECT_TRUE(board->InWideBounds_WorldSpace(middle));
    board->AddBoardForbiddenAreas({middle, {1, 1}});
    EXPECT_FALSE(board->InWideBounds_WorldSpace(middle));
}

TEST(Board, AFullBoardHasNoRoomLeft) {
    GameRun run;
    const SmallBoard board({"soo", "ooA"});
    // Five cells are free here, too few for this question but enough for harvesting. Without the
    // fog there are six, and that suffices.
    EXPECT_TRUE(board->BoardTooFullForBeingToMakeNewObjects());
    EXPECT_FALSE(board->BoardTooFullForBeingToHarvest());
    EXPECT_EQ(MetaCell(1, 0, 1, 1).FindFreeCell_Recursive().size(), 2u) << "none below fog";
    board->Fog().Set(2, 0, FogGroupID::NONE);
    EXPECT_FALSE(board->BoardTooFullForBeingToMakeNewObjects());
    // A keyhole waits for its key.
    for (const Ref<Cell>& cell : board->AllCells()) cell->keyhole.emplace();
    EXPECT_TRUE(board->BoardTooFullFor());
    EXPECT_FALSE(board->GetEmptyMetaCellNear(WorldPoint(), 1, 1));
    board->GetCell(1, 0)->keyhole->unlocked = true;
    EXPECT_FALSE(board->BoardTooFullFor());
    const MetaCell place = board->GetEmptyMetaCellNear(WorldPoint(), 1, 1);
    // The only free cell is found, however far it is from the asked point.
    EXPECT_EQ(place, MetaCell(1, 0, 1, 1));
}

TEST(Board, ASearchTakesTheNearestRingOrAllOfThem) {
    GameRun run;
    const SmallBoard board(Land(9, 9));
    const MetaCell middle(*board->GetCell(4, 4));
    const auto allFound = [&](const PlaceSearch& how) {
        std::set<Index> found;
        // The choice is random, so the set is gathered from many draws. With 25 equally likely
        // places, 300 draws would miss one about once in 8000 times.
        for (int i = 0; i < 300; ++i) {
            const MetaCell place = board->GetEmptyMetaCellNear(middle, 1, 1, how);
            found.insert({place.X(), place.Y()});
        }
        return found;
    };
    using enum CellProximitySearchTypeID;
    using enum CellAdjacencySearchTypeID;
    EXPECT_EQ(allFound({}), std::set<Index>{Index(4, 4)});
    EXPECT_EQ(allFound({.radius = 2, .proximity = RandomFromAll}).size(), 25u);

    board->GetCell(4, 4)->keyhole.emplace(); // taken
    // The place itself comes first while it is free. Now that it is taken, the ring around it is
    // next, with 8 cells, of which 4 lie side by side with it.
    EXPECT_EQ(allFound({}).size(), 8u);
    EXPECT_EQ(allFound({.adjacency = PreferAdjacent}), (std::set<Index>{{3, 4}, {4, 3}, {4, 5}, {5, 4}}));
    // Radius 0 allows just the place itself, which is taken. An empty result has the index -1 in
    // both directions.
    EXPECT_EQ(allFound({.radius = 0}), std::set<Index>{Index(-1, -1)});
}

TEST(Board, ABrokenMapMakesNoBoard) {
    const QuietRun run;
    const SmallBoard board({"so"});
    try {
        board->LoadNewBoard(MapData("nowhere.xml"));
        FAIL();
    } catch (const std::runtime_error& error) {
        EXPECT_THAT(error.what(), testing::StartsWith("nowhere.xml"));
    }
    // The failed load has left the former board as it was.
    EXPECT_EQ(board->Width(), 2);
}
} // namespace
