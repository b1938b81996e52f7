/*
 * Checks that a level survives being saved and loaded: a typical test builds a garden, changes the
 * board or its record, builds again from that record and compares. BoardRecord uses the map
 * Level_Home, LaterMap small maps written as rows of letters. The record isn't handed to the board
 * but left in SaveData_Level::CurrentLoadedData, where loading finds it. Each build clears the
 * scene and makes a new board, so cells and things held from before belong to the old one and have
 * to be looked up again.
 */
#include "board/Board.h"
#include "board/Cell.h"
#include "board/DrawnObject.h"
#include "board/SmallGarden.h"
#include "definitions/LootTable.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/MatchRecipe.h"
#include "definitions/Rewards.h"
#include "foundation/Game.h"
#include "persistence/LevelRecord.h"

namespace {
// The garden of the real game, built, saved and built again.
struct BoardRecord : testing::Test {
    // Declared first, so the run exists before the tables are loaded and outlives the reference to
    // the board.
    GameRun run;
    Ref<Board> board;
    BoardRecord() {
        LootTable::LoadData();
        MatchRecipe::LoadData();
        MatchObjectDefinition::LoadData();
        Build({});
    }
    // Without a record the garden is as the map has it. The record must be in place before
    // LoadNewBoard, which gets only the map as its argument.
    void Build(std::optional<SaveData_Level> record, MapData map = MapData::OfLevel("Level_Home")) {
        Scene::Instance().Clear();
        run.NextLevel();
        *SaveData_Level::CurrentLoadedData = std::move(record);
        board = Scene::Instance().Create("Board").Add<Board>();
        board->LoadNewBoard(std::move(map));
        Scene::Instance().RunPendingStarts();
    }
    // Goes through bytes and back, so a field that the stream leaves out is missing in the tests
    // too.
    SaveData_Level Save() const {
        SaveData_Level record;
        record.board = board->GetSaveDataObject();
        record.drawnObjects = DrawnObject::GetSaveDataForAllDrawnObjects();
        QZBinaryWriter writer;
        writer(record);
        return QZBinaryReader(writer.Bytes()).Read<SaveData_Level>();
    }
    // What stands where, land by land.
    std::set<std::string> Things() const {
        // One entry for each occupied cell, not for each thing: what covers four cells is in here
        // four times, with the same guid. So the set also shows whether a footprint has shifted.
        std::set<std::string> things;
        for (const Ref<Cell>& cell : board->AllCells())
            if (cell->Occupied())
                things.insert(cell->UniqueCellID() + " " + cell->Occupant()->GetPrefabName() +
                              std::to_string(cell->Occupant()->Guid()) + (cell->Isolated() ? " grey" : ""));
        return things;
    }
    void ClearFog(const std::string& group) {
        board->ClearFog(ToFogGroupID(group));
        Scene::Instance().RunPendingStarts();
    }
};

struct LaterMap : SmallGarden {
    LaterMap() : SmallGarden({"soA", "oo."}) {}
};

TEST_F(BoardRecord, TheGardenComesBackAsItWas) {
    const std::size_t atFirst = Things().size();
    EXPECT_GT(atFirst, 15u);
    ClearFog("A4");
    ClearFog("D4");
    EXPECT_EQ(board->GetCell(34, 21)->Occupant()->GetPrefabName(), "AMFake");
    // Two cells that differ in x and y have the same occupant: a thing larger than one cell, whose
    // footprint must come back whole.
    EXPECT_EQ(board->GetCell(34, 21)->Occupant(), board->GetCell(35, 22)->Occupant());
    const std::set<std::string> before = Things();
    EXPECT_GT(before.size(), atFirst + 10);
    const int open = board->GetLandCellCountStats().unlocked;

    Build(Save());
    EXPECT_EQ(Things(), before);
    EXPECT_EQ(board->GetLandCellCountStats().unlocked, open);
    EXPECT_EQ(run.errors.Count(), 0);
}

TEST_F(BoardRecord, LandThatWasComingAliveGoesOn) {
    *Cell::DeadLevels = {{1, {.HP = 10, .RevivalScore = 4}}};
    board->GetCell(26, 5)->Die(1);
    // The land asks for 10, so 8 of these 18 are left over. It is saved before a frame has run, so
    // the healing has to end on the new board, which then pays the 4 points and gives the rest
    // back as one particle.
    board->GetCell(26, 5)->HitByLifeParticle(18);
    Build(Save());
    Game::Instance().state = GameStateID::InLevel;
    int points = 0;
    Board::OnLandRevived->Connect(*board, [&](Cell&, int more) { points += more; });
    Frames(60);
    EXPECT_FALSE(board->GetCell(26, 5)->Dead());
    EXPECT_EQ(points, 4);
    EXPECT_EQ(DrawnObject::GetCategoryObjects("LifeParticles").size(), 1u) << "of what was left over";
}

TEST_F(BoardRecord, WhatNoLongerFitsIsMendedAndNothingIsLost) {
    SaveData_Level record = Save();
    const std::size_t count = record.drawnObjects.size();
    // One in the sea, one far away, two at the same place, one of a kind that is gone.
    record.drawnObjects[0].position = Vec3(Board::MapGridToWorld({45, 2}));
    record.drawnObjects[1].position = Vec3(1e9f, -1e9f);
    record.drawnObjects[2].position = record.drawnObjects[3].position;
    record.drawnObjects[4].prefabName = "GoneForEver";
    // The player hasn't been on this cell: what the map has there comes again.
    const Ref<Cell> fresh = board->GetCell(28, 10);
    ASSERT_EQ(fresh->Occupant()->GetPrefabName(), "PR_C1");
    // The cell's record has to go together with that of the thing on it. A cell that is still
    // recorded counts as visited, and then the map's own thing wouldn't be expected again.
    std::erase_if(record.board.cells, [](const SaveData_Cell& cell) { return cell.GUID() == "28_10"; });
    std::erase_if(record.drawnObjects,
                  [&](const SaveData_DrawnObject& thing) { return thing.guid == fresh->Occupant()->Guid(); });

    Build(record);
    // The kind that is gone is in this loop too: even that gets an object under its old guid, and
    // cells of its own.
    for (const SaveData_DrawnObject& thing : record.drawnObjects) {
        const Ref<DrawnObject> object = DrawnObject::TryGetFromGuidMap(thing.guid);
        ASSERT_TRUE(object) << thing.prefabName;
        EXPECT_TRUE(object->GetMetaCell().IsFullyOccupiedBy(*object, true));
    }
    EXPECT_EQ(board->GetCell(28, 10)->Occupant()->GetPrefabName(), "PR_C1");

    const SaveData_Level again = Save();
    // One record was taken out above, but the map has put its thing there anew, so the sum is the
    // same.
    EXPECT_EQ(again.drawnObjects.size(), count);
    const auto gone = std::ranges::find(again.drawnObjects, "GoneForEver", &SaveData_DrawnObject::prefabName);
    ASSERT_NE(gone, again.drawnObjects.end());
    // The saved place is kept to the digit, although the object that stands for it may have been
    // given other cells.
    EXPECT_EQ(gone->position, record.drawnObjects[4].position);
}

TEST_F(BoardRecord, ThinFogShowsWhatCannotBeUsedYet) {
    const FogGroupID group = ToFogGroupID("D4");
    Board::IsShownThin.Answer([=](FogGroupID which) { return which == group; });
    // Taken before the thin fog is shown, because showing it must not add to the living land.
    const int living = int(board->LivingCells().size());
    int thin = 0;
    for (int x = 0; x < board->Width(); ++x)
        for (int y = 0; y < board->Height(); ++y)
            if (board->Fog().GetFogGroupId(x, y) == group) {
                board->LoadCellDuringGameplay_SetIsolated(x, y);
                ++thin;
            }
    EXPECT_EQ(board->GetLandCellCountStats().shown, thin);
    EXPECT_EQ(int(board->LivingCells().size()), living);
    const Ref<DrawnObject> seen = board->GetCell(35, 22)->Occupant();
    ASSERT_EQ(seen->GetPrefabName(), "AMFake");
    EXPECT_TRUE(seen->GetPicture()->Enabled());
    EXPECT_GT(seen->GetPicture()->tint.grey, 0);
    EXPECT_FALSE(seen->IsInLandToPlay());
    // Cells that are only shown don't go into the record; otherwise they would count as opened
    // after loading.
    EXPECT_EQ(Save().board.cells.size(), std::size_t(board->GetLandCellCountStats().unlocked));

    ClearFog("A4");
    ClearFog("C4");
    ClearFog("D4");
    // The object made for the thin fog is the one that stays when the fog goes. A second one made
    // at clearing would double it.
    EXPECT_EQ(board->GetCell(34, 21)->Occupant(), seen);
    EXPECT_GT(seen->GetPicture()->tint.grey, 0);
    Frames(240); // until the land has come alive
    EXPECT_EQ(seen->GetPicture()->tint.grey, 0);
    EXPECT_TRUE(seen->IsInLandToPlay());
}

TEST_F(LaterMap, MayHaveMoreLandButNotMuchLess) {
    Put("Egg", 1, 1);
    Put("Chick", 0, 0);
    Settle();
    board->GetCell(1, 0)->keyhole = Keyhole{FogGroupID::Key_A, "Hen"};
    SaveData_Level record;
    record.board = board->GetSaveDataObject();
    record.drawnObjects = DrawnObject::GetSaveDataForAllDrawnObjects();
    // Copies the record instead of moving it, so each of the maps below is tried with the same
    // save, 3 wide and 2 high.
    const auto build = [&](const std::vector<std::string>& rows) {
        Scene::Instance().Clear();
        run.NextLevel();
        *SaveData_Level::CurrentLoadedData = record;
        board = SmallBoard(rows);
        Scene::Instance().RunPendingStarts();
    };
    build({"soAo", "oo.o", "oooo"});
    // Rows are counted from the bottom, and the later map has one more there. What was at y = 1 is
    // now at y = 2, and what was at y = 0 at y = 1; the upper left corner stays where it was.
    EXPECT_EQ(At(1, 2) + At(0, 1), "EggChick");
    EXPECT_TRUE(board->GetCell(1, 1)->IsLocked());
    EXPECT_TRUE(board->Fog().FoggedAt(2, 2));
    EXPECT_EQ(board->GetSaveDataObject().fogMap.height, 3);
    EXPECT_EQ(Errors(), "");
    // One row instead of two is refused. Losing the third column, which held just fog and water,
    // is accepted below; losing the second as well, with its land, is not.
    EXPECT_THROW(build({"soAoo"}), std::runtime_error);
    EXPECT_NO_THROW(build({"so", "oo", "oo"}));
    EXPECT_THROW(build({"s", "o", "o"}), std::runtime_error);
}

TEST_F(BoardRecord, AKeyholeWaitsForItsKey) {
    // The map has it where it has a fog to open and the key for it.
    static const TiledTile opens{.TileName = "KeyObject", .TileValue = "Key_A", .IsFogGroup = true};
    MapData map = MapData::OfLevel("Level_Home");
    const TiledTile* entity = map.Tile(MapTileLayerID::Entities, 28, 15);
    ASSERT_EQ(entity->PrefabName(), "CH1_A");
    // The entity layer names the thing that serves as key, the key layer the fog group that it
    // opens. Together on one cell they make a keyhole, and the entity isn't put there as a thing.
    map.SetTile(MapTileLayerID::Entities, 26, 5, entity);
    map.SetTile(MapTileLayerID::Keys, 26, 5, &opens);
    Build({}, std::move(map));
    const Ref<Cell> hole = board->GetCell(26, 5);
    EXPECT_FALSE(hole->Occupied());
    std::vector<bool> pending;
    Board::OnKeyPending->Connect(*board, [&](Cell& cell, bool on) {
        EXPECT_EQ(&cell, hole.Get());
        pending.push_back(on);
    });
    const Ref<DrawnObject> thing = DrawnObject::Create("CH1_A");
    thing->OccupyMetaCell(MetaCell(*hole));
    Scene::Instance().RunPendingStarts();
    // Exactly one signal, and it says on: the key is in, but nothing has been opened yet.
    EXPECT_EQ(pending, std::vector<bool>{true});

    // The game ends before the key has opened anything.
    SaveData_Level record = Save();
    // This builds on the plain map, without the two tiles set above, so the keyhole with its key
    // and its group can come only from the record.
    Build(record);
    EXPECT_TRUE(board->GetCell(26, 5)->IsLocked());
    EXPECT_EQ(board->GetCell(26, 5)->keyhole->key, "CH1_A");
    EXPECT_EQ(board->GetCell(26, 5)->keyhole->opens, FogGroupID::Key_A);
    EXPECT_FALSE(board->GetCell(26, 5)->Occupied());
    EXPECT_EQ(DrawnObject::GetDefObject("CH1_A").size(), 1u);
    // What lies in the keyhole itself is only its picture.
    record.drawnObjects.push_back({.guid = 99999, .prefabName = "CH1_A"});
    record.drawnObjects.back().position = Vec3(board->GetCell(26, 5)->Center());
    Build(record);
    EXPECT_EQ(DrawnObject::GetDefObject("CH1_A").size(), 1u);
}

// Whatever its kind says today, the player had it.
TEST_F(BoardRecord, WhatWasSavedIsSavedAgain) {
    SaveData_Level record = Save();
    record.drawnObjects.push_back({.prefabName = "Fly_Bee"});
    Build(record);
    // This one is made now and isn't saved. The one from the record is, so the count is 1 and not
    // 2.
    DrawnObject::Create("Fly_Bee");
    EXPECT_EQ(std::ranges::count(Save().drawnObjects, "Fly_Bee", &SaveData_DrawnObject::prefabName), 1);
}

TEST_F(BoardRecord, AThingThatFailsToComeBackKeepsItsRecord) {
    static bool sick;
    // Set here and not where it is declared, as a static is initialised just once even if the test
    // is repeated. It is static because a local struct can't use the function's ordinary
    // variables.
    sick = true;
    struct Sick : ObjectPart {
        void ApplyRecord(SaveData_DrawnObject&) override {
            if (sick) throw std::runtime_error("sick");
        }
    };
    const SaveData_Level record = Save();
    ObjectParts::Enter<Sick>("sick", [](const MatchObjectDefinition& kind) { return kind.PrefabName == "PR_C2"; });
    Build(record);
    EXPECT_FALSE(DrawnObject::IsExists("PR_C2"));
    // The things that failed are not on the board, yet their records are still in the save.
    EXPECT_EQ(Save().drawnObjects.size(), record.drawnObjects.size());
    sick = false;
    // Builds from what the failed board saved, not from the first record, so the kept records must
    // be complete enough to make both things again.
    Build(Save());
    EXPECT_EQ(DrawnObject::GetDefObject("PR_C2").size(), 2u);
}
} // namespace
