/*
 * Builds the board from a map and what was saved of it, opens more of it during play, and writes
 * its cells back into a record. LoadNewBoard first fits the record to the map, then makes fog,
 * cells and saved things, and adds the map's own things where the land wasn't open before. The
 * walk over the land and the ground come last, since they depend on what stands where. During play
 * ClearFog and its helpers create cells and things in the same way. Changes set groundChanged, and
 * LateUpdate redraws once for all of them.
 */
#include "board/BackgroundImage.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "board/Ground.h"
#include "board/GroundLook.h"
#include "board/Gulls.h"
#include "board/LootOrb.h"
#include "board/SavedThings.h"
#include "board/StoneChangeInfo.h"
#include "definitions/Extensions.h"
#include "definitions/LiveEvent.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Parcel.h"
#include "engine/Sequence.h"
#include "engine/Studio.h"
#include "foundation/Game.h"
#include "motion/ObjectAnim.h"
#include "persistence/LevelRecord.h"

namespace {
// Saved things that failed to be created, or whose land isn't there. NotRestored hands their
// records out, so they aren't lost with the load.
PerLevel<std::vector<SaveData_DrawnObject>> notRestored;
// Land that the player has opened, and the map has no more. It may come back.
PerLevel<std::vector<SaveData_Cell>> beyondMap;

// Another map may have more or less land at its right and its lower edge. In the world everything stays where it is,
// only rows are counted from below. A map that lacks a third of the land is the wrong one.
void FitToMap(SaveData_Board& saved, const MapData& map) {
    const int columns = saved.fogMap.width, rows = saved.fogMap.height;
    // Multiplied out to stay with whole numbers: for 30 saved columns a map of 20 will do, as 60
    // isn't less than 60, and one of 19 won't. It throws before the record is touched.
    if (3 * map.Width() < 2 * columns || 3 * map.Height() < 2 * rows) {
        const auto size = [](int w, int h) { return std::to_string(w) + " x " + std::to_string(h); };
        throw std::runtime_error("The map of " + Game::CurrentLevelID() + " has only " +
                                 size(map.Width(), map.Height()) + " cells, but what was saved of it " +
                                 size(columns, rows) + ". It is kept as it is.");
    }
    constexpr int farAway = 1000; // there never was land
    // Widened first, because the absolute value of the smallest int doesn't fit into an int. These
    // cells are dropped for good, unlike those that go to beyondMap.
    std::erase_if(saved.cells, [](const SaveData_Cell& cell) {
        return std::max(std::abs(std::int64_t(cell.xIndex)), std::abs(std::int64_t(cell.yIndex))) > farAway;
    });
    // With 40 rows saved and 42 on the map, a cell of row 0 moves to row 2, and two new rows lie
    // below it.
    if (!saved.fogMap.groups.empty()) // else it could not be read, and nobody knows
        for (SaveData_Cell& cell : saved.cells) cell.yIndex += map.Height() - rows;
    // The cells that fit come first, in their old order, and beyond is the range of the others. A
    // hole inside the map counts as beyond too. Tile is asked last, when the indices are known to
    // be in range.
    const auto beyond = std::ranges::stable_partition(saved.cells, [&](const SaveData_Cell& cell) {
        return cell.xIndex >= 0 && cell.yIndex >= 0 && cell.xIndex < map.Width() && cell.yIndex < map.Height() &&
               map.Tile(MapTileLayerID::Ground, cell.xIndex, cell.yIndex);
    });
    // Copied before they are erased from the record. assign replaces what an earlier load left
    // here, so nothing is listed twice.
    beyondMap->assign(beyond.begin(), beyond.end());
    saved.cells.erase(beyond.begin(), beyond.end());
}
} // namespace

void Board::LoadNewBoard(MapData newMap) {
    if (!newMap.Problem().empty()) throw std::runtime_error(newMap.Problem());
    // A reference: FitToMap changes the loaded record itself, and LoadFromSave reads the shifted
    // rows later.
    std::optional<SaveData_Level>& saved = *SaveData_Level::CurrentLoadedData;
    // Must come before the map is moved away. If it throws, the board still has its old map and
    // cells.
    if (saved) FitToMap(saved->board, newMap);
    map = std::move(newMap);
    width = map.Width();
    height = map.Height();
    allCells.clear();
    cells.clear();
    cells.resize(std::size_t(width * height));

    // What was open when it was saved stays open, and all that lay there stands in the record.
    std::set<std::pair<int, int>> open;
    if (saved)
        for (const SaveData_Cell& cell : saved->board.cells) open.insert({cell.xIndex, cell.yIndex});
    // The fog has to stand before any cell is made, as IsGround and IsClearAt ask it.
    fog = saved ? FogMap(map, open) : FogMap(map);

    int land = 0;
    const auto forEachPlace = [&](auto visit) {
        for (int x = 0; x < width; ++x)
            for (int y = 0; y < height; ++y) visit(x, y);
    };
    forEachPlace([&](int x, int y) {
        // Counts the land below the fog as well, whether or not it gets a cell.
        land += IsGround(x, y);
        // At home the land below the fog comes when the fog goes.
        if (!Game::InAHomeArea() || fog.IsClearAt(x, y)) CreateCell(x, y);
    });
    // With more than 150 places of land, things are there at once instead of appearing one by one
    // with an animation.
    playObjectAppearAnimsOnLoad = land <= 150;
    LockInBounds(Game::InAnEventArea() || Game::InAnNpcEventArea());
    // Saved things go first, and the map's things fill in afterwards. The other way round, the
    // map's things could take the places of saved ones.
    if (saved) LoadFromSave(*saved);
    forEachPlace([&](int x, int y) {
        if (ShouldLoadEntity(x, y, open.contains({x, y}))) LoadEntity(x, y);
    });
    if (Game::InAnZooArea()) StoneChangeInfo::ChangeStoneAndItemPos();
    // Only when everything stands, since nails block the walk. LayGround then finds the isolated
    // flags already set.
    UpdateObstacleCells();
    LayGround();
    // The ground was laid just now with all of these changes, so it needn't be refreshed for them.
    groundChanged = false;
}

// ---- The ground

bool Board::IsGround(int x, int y) const {
    const TiledTile* tile = map.Tile(MapTileLayerID::Ground, x, y);
    // Land of a fog group in away doesn't exist for now: it gets no cell and isn't drawn until
    // LookForIslands drops the group from the set.
    return tile && !tile->PrefabName().empty() && !away.contains(fog.GetFogGroupId(x, y));
}
// Collects anew the fog groups that haven't come yet, and tells whether that set has changed. A
// groundChanged that is already true stays true.
bool Board::LookForIslands() {
    std::set<FogGroupID> still = fog.Groups();
    std::erase_if(still, [](FogGroupID group) { return HasCome(group); });
    const bool have = std::exchange(away, still) != still;
    groundChanged = groundChanged || have;
    return have;
}
// As it was drawn: what an event's map calls grass may be sand on its island.
std::string Board::GroundName(int x, int y) const {
    // There must be a ground tile at this place, as it isn't checked. LayGround asks IsGround
    // first.
    const std::string name(map.Tile(MapTileLayerID::Ground, x, y)->PrefabName());
    const LiveEvent* event = LiveEvent::In(Game::CurrentLevelID());
    if (!event) return name;
    const auto own = event->tileSet.find(name);
    return own == event->tileSet.end() ? name : own->second;
}
void Board::LayGround() {
    // The functions in look ask the board when they are called and keep no copy of the cells, so a
    // later refresh sees the land as it is then.
    Ground::Map look{.width = width, .height = height, .land = [this](int x, int y) { return IsGround(x, y); }};
    look.isolated = [this](int x, int y) {
        const Ref<Cell> cell = GetCell(x, y);
        return cell && (cell->Isolated() || cell->Dead());
    };
    look.open = [this](int x, int y) { return !*hasNoTufts && ClearCell(x, y); };
    look.tinge = [this](int x, int y, Colour grass) -> std::optional<Colour> {
        const Ref<Cell> cell = GetCell(x, y);
        // end() stands for both cases without a tinge: the cell isn't dead, or its level has no
        // entry.
        const auto dead = cell && cell->Dead() ? Cell::DeadLevels->find(cell->Death()->level) : Cell::DeadLevels->end();
        return dead == Cell::DeadLevels->end() ? std::nullopt : std::optional(dead->second.Dim(grass));
    };
    look.lives = [this](int x, int y) {
        const Ref<Cell> cell = GetCell(x, y);
        return cell && cell->Alive();
    };
    // Numbers the kinds of ground in the order they are met, and the number is also the index in
    // look.looks. The first name gets 0, the next new one 1, and a known name gets its old number
    // again. Places without land keep 0.
    std::map<std::string, int> kinds;
    std::vector<int> kindOf(std::size_t(width * height));
    look.looks.clear();
    for (int x = 0; x < width; ++x)
        for (int y = 0; y < height; ++y) {
            if (!IsGround(x, y)) continue;
            const auto [kind, isNew] = kinds.try_emplace(GroundName(x, y), int(look.looks.size()));
            kindOf[std::size_t(x * height + y)] = kind->second;
            if (!isNew) continue;
            const GroundLook* row = Table<GroundLook>::Find(kind->first);
            // The first kind with a row decides for the whole level, unless Here was set already.
            if (row && !*GroundLook::Here) *GroundLook::Here = row;
            look.looks.push_back(row ? row->colours : LandLook());
        }
    Studio::Current()->groundShadow = *GroundLook::Here ? (*GroundLook::Here)->shadow : GrassShadow;
    // Kind 0 must have a look, even when there is no land at all.
    if (look.looks.empty()) look.looks.push_back({});
    // This one owns its table and the number of rows, so it doesn't change with the board.
    look.kind = [kindOf = std::move(kindOf), rows = height](int x, int y) { return kindOf[std::size_t(x * rows + y)]; };
    // Not before the kinds are gathered: land that is taken away here has its kind already, and
    // can be drawn once it comes.
    LookForIslands();
    const std::string level = Game::CurrentLevelID();
    look.around = {.sea = !BackgroundImage::Lay(GetObject(), level, bounds),
                   .cliffs = BackgroundImage::HasCliffs(level)};
    ground = Ground::Lay(GetObject(), std::move(look));
    Gulls::Spread(GetObject(), WorldPoint(bounds.centre));
}
// Reviving goes on in every frame. The rest runs once after a change, no matter how many cells
// changed, because the flag is taken down as it is read.
void Board::LateUpdate() {
    ReviveLand();
    if (!std::exchange(groundChanged, false)) return;
    if (ground) ground->Refresh();
    IsDying() ? TryAddLevelDyingVFX() : TryRemoveLevelDyingVFX();
}
// Does nothing without land, outside the board, or when the cell exists. So callers may name a
// place twice, as ClearFog does.
void Board::CreateCell(int x, int y) {
    if (!IsGround(x, y) || !InBounds(x, y) || GetCell(x, y)) return;
    // Cells lie column by column: with a height of 10, the cell at (2, 3) has the index 23. cells
    // owns them, while allCells lists just those that exist.
    cells[std::size_t(x * height + y)] = std::make_unique<Cell>(*this, x, y);
    allCells.push_back(GetCell(x, y));
    groundChanged = true;
}

// ---- What lies on it from the beginning

const MatchObjectDefinition* Board::EntityOf(int x, int y) const {
    const TiledTile* tile = map.Tile(MapTileLayerID::Entities, x, y);
    return tile ? MatchObjectDefinition::GetDefinition(std::string(tile->PrefabName())) : nullptr;
}
// Where the land was open, the record knows what lay there. To load the map's thing again would
// double it, or bring back what the player has removed. Animals' homes in the zoo are the
// exception.
bool Board::ShouldLoadEntity(int x, int y, bool wasOpen) const {
    const MatchObjectDefinition* kind = Game::InAnZooArea() ? EntityOf(x, y) : nullptr;
    const bool isHome = Extensions::IsHabitat(kind);
    // The homes of animals stand under the fog already.
    if (!wasOpen) return isHome || fog.IsClearAt(x, y);
    // Nobody can take them away: one that isn't there was lost, and comes again.
    if (!isHome || !kind->Saves || !kind->RequiresCellPlacement || kind->Draggable || kind->CanRemove) return false;
    // A home comes again if its place is empty or taken by something whose name doesn't begin with
    // "HB_". LoadEntity then turns that thing out.
    const Ref<Cell> cell = GetCell(x, y);
    return cell && (!cell->Occupied() || !cell->Occupant()->GetPrefabName().starts_with("HB_"));
}

void Board::LoadEntity(int x, int y) {
    const TiledTile* tile = map.Tile(MapTileLayerID::Entities, x, y);
    if (!tile || !InBounds(x, y)) return;
    const std::string name(tile->PrefabName());
    if (name.empty())
        return Log::Error("Level " + Game::CurrentLevelID() +
                          " has entity with null prefab. Tile GID: " + std::to_string(tile->ID));
    // KindOf returns a reference even for an unknown name, so such a thing is logged and loading
    // goes on with what it gave.
    const MatchObjectDefinition& definition = Parcel::KindOf(name);
    if (!MatchObjectDefinition::ContainsKey(name))
        Log::Error("[LoadCellFromMapData_Entities] matchObjectDefinition == null ,name:" + name);
    // The thing needs all the cells that it fills, with x and y as its lowest corner. If there is
    // no such place, it is left out without a word.
    const MetaCell place(x, y, definition.WidthInTiles, definition.HeightInTiles);
    if (!place) return;
    if (const TiledTile* key = map.Tile(MapTileLayerID::Keys, x, y)) {
        // The map's thing is the key that this keyhole waits for.
        GetCell(x, y)->keyhole = Keyhole{ToFogGroupID(key->TileValue), name};
        return;
    }
    // Whoever lost his own place and found this one leaves for the balloon store.
    for (const Ref<DrawnObject>& stranger : place.GetOccupants()) {
        // The orb is made from the thing itself, so this has to come before the thing is
        // destroyed.
        LootOrb::CreateFromInstance(*stranger);
        stranger->DestroyDrawnObject_Immediate(DeathReasonID::Error);
    }
    Guarded("[LoadCellFromMapData] " + name, [&] {
        const Ref<DrawnObject> made = DrawnObject::Create(name);
        made->createdDuringFreshMapLoad = true;
        made->SetRootPosition(place.Center());
        if (definition.RequiresCellPlacement) made->OccupyMetaCell(place);
        if (playObjectAppearAnimsOnLoad) ObjectAnim::PlayNewObjectAppear(*made);
    });
}

// ---- What comes during play

void Board::LoadCellFromMapData(int x, int y, MapTileLayerID layer) {
    switch (layer) {
    case MapTileLayerID::Ground:
        return CreateCell(x, y);
    case MapTileLayerID::Entities:
        // A taken place is left alone, so that a second call doesn't put another thing there.
        if (const Ref<Cell> cell = GetCell(x, y); cell && !cell->Occupied()) LoadEntity(x, y);
        return;
    case MapTileLayerID::Death: // only says where the area begins
        return;
    default:
        Log::Error("Trying to load a tile in Board from an unhandled Map Layer: " +
                   std::string(EnumNames<MapTileLayerID>::Of(layer)));
    }
}

// Ground has to be added before Entities: without a cell, a thing is passed over. Fogged places
// are skipped and keep what the board's own map has there.
void Board::AdditivelyAddBoardLayerFromData(MapTileLayerID layer, const MapData& other) {
    for (int x = 0; x < other.Width(); ++x)
        for (int y = 0; y < other.Height(); ++y)
            if (const TiledTile* tile = other.Tile(layer, x, y); tile && fog.IsClearAt(x, y)) {
                // The map first, because LoadCellFromMapData reads the tile from it.
                map.SetTile(layer, x, y, tile);
                LoadCellFromMapData(x, y, layer);
            }
    UpdateObstacleCells();
}

// The other cells of the thing whose corner is here, without the corner itself. For 2 x 2 cells at
// (4, 7) these are (4, 8), (5, 7) and (5, 8). Nothing comes back for a thing of one cell, or for
// one that sticks out of the board.
std::vector<std::pair<int, int>> Board::Fog_PreLoadCellEntity_GetDependentCellCoords(int x, int y) const {
    std::vector<std::pair<int, int>> others;
    const MatchObjectDefinition* kind = EntityOf(x, y);
    if (!kind || !kind->RequiresCellPlacement || kind->AreaInTiles() == 1) return others;
    for (int i = 0; i < kind->WidthInTiles; ++i)
        for (int j = 0; j < kind->HeightInTiles; ++j) {
            if (!InBounds(x + i, y + j)) {
                Log::Error("It appears that a multitile object is extending beyond the board. Obj: " +
                           kind->PrefabName + ", at (" + std::to_string(x) + ", " + std::to_string(y) + ")");
                return {};
            }
            if (i + j > 0) others.push_back({x + i, y + j});
        }
    return others;
}
// Three passes, in this order. The places are collected while the fog still knows its groups, then
// all of them are cleared, and only then loaded, so that a large thing finds none of its cells
// fogged. A place may be listed twice, which does no harm.
void Board::ClearFog(FogGroupID group) {
    std::vector<std::pair<int, int>> open;
    for (int x = 0; x < width; ++x)
        for (int y = 0; y < height; ++y) {
            // NONE is what cleared places carry, so it would match all the open land.
            if (fog.GetFogGroupId(x, y) != group || group == FogGroupID::NONE) continue;
            open.push_back({x, y});
            // A thing may reach into a neighbouring group. Those cells are opened with it, or it
            // would stand half in the fog.
            std::ranges::copy(Fog_PreLoadCellEntity_GetDependentCellCoords(x, y), std::back_inserter(open));
        }
    for (const auto& [x, y] : open) fog.Set(x, y, FogGroupID::NONE);
    for (const auto& [x, y] : open) LoadCellDuringGameplay_Unfogged(x, y);
    UpdateObstacleCells();
    // Raised last, so that listeners find cells, things and reachable land complete. A group
    // without any place raises nothing.
    if (!open.empty()) FogMap::OnCleared->Raise(group);
}
void Board::LoadCellDuringGameplay_Unfogged(int x, int y, bool withEntity) {
    CreateCell(x, y);
    const Ref<Cell> cell = GetCell(x, y);
    if (!cell) return;
    if (ground && !cell->Fogged()) ground->LetHop(x, y);
    // What stood here below the fog isn't loaded again, it just takes on its new look.
    if (cell->Occupied()) return cell->Occupant()->RefreshLook();
    if (!withEntity) return;
    // LoadEntity needs all cells of a large thing, and at home they may not exist yet.
    for (const auto& [i, j] : Fog_PreLoadCellEntity_GetDependentCellCoords(x, y)) CreateCell(i, j);
    LoadEntity(x, y);
    // It may still be empty: the map has nothing here, or it was a keyhole.
    if (!cell->Occupied() || cell->Fogged()) return;
    ObjectAnim::PlayCellAppears(*cell->Occupant());
    // Tall things would stick out of the clouds before these thin.
    Object& thing = cell->Occupant()->GetObject();
    // Invisible for 0.3 seconds, then fading in for 0.4, so it is fully seen after 0.7.
    thing.SetAlpha(0);
    Tweens::New(thing).Wait(0.3f).Append(thing, 0.4f, FadeTo(1));
}
// Shows land as cut off without a walk. The flags hold until the next UpdateObstacleCells, which
// passes over fogged cells. If it reaches a clear one, that cell counts as freed and revives like
// any other.
void Board::LoadCellDuringGameplay_SetIsolated(int x, int y) {
    std::vector<std::pair<int, int>> places = Fog_PreLoadCellEntity_GetDependentCellCoords(x, y);
    places.push_back({x, y});
    for (const auto& [i, j] : places) {
        CreateCell(i, j);
        const Ref<Cell> cell = GetCell(i, j);
        if (!cell) continue;
        cell->isolated = cell->grey = true;
        if (cell->Occupied()) cell->Occupant()->RefreshLook(); // it stood there below the fog
    }
    groundChanged = true;
    // After the flags are set, so that the thing is created on land that is grey already.
    LoadCellFromMapData(x, y, MapTileLayerID::Entities);
}

// ---- What is saved

SaveData_Board Board::GetSaveDataObject() const {
    SaveData_Board record;
    record.cells.reserve(allCells.size());
    for (int x = 0; x < width; ++x)
        for (int y = 0; y < height; ++y)
            if (const Ref<Cell> cell = ClearCell(x, y)) {
                SaveData_Cell& saved = record.cells.emplace_back();
                saved.xIndex = x;
                saved.yIndex = y;
                if (const std::optional<DeadLand>& dead = cell->death)
                    saved.death = {dead->level, dead->HP, dead->maxHP, dead->revivalPoints};
                if (const std::optional<Keyhole>& hole = cell->keyhole)
                    saved.keyhole = {hole->unlocked, hole->opens, hole->key};
            }
    // FitToMap has left these in the same count of rows as the others, so the next load can shift
    // them all alike.
    record.cells.insert(record.cells.end(), beyondMap->begin(), beyondMap->end());
    record.fogMap = fog.GetSaveDataObject();
    return record;
}

const std::vector<SaveData_DrawnObject>& Board::NotRestored() {
    return *notRestored;
}
void SavedThings::Keep(const SaveData_DrawnObject& record) {
    notRestored->push_back(record);
}

// Cells come before things, because their keyholes decide which things are skipped. Things that
// find their place are restored next, and the homeless ones last.
void Board::LoadFromSave(const SaveData_Level& saved) {
    for (const SaveData_Cell& record : saved.board.cells) {
        const Ref<Cell> cell = ClearCell(record.xIndex, record.yIndex);
        if (!cell) continue;
        if (const auto& dead = record.death) {
            cell->Die(DeadLand{dead->deadLevel, dead->HP_Target, dead->maxHP, dead->revivalPoints});
            if (dead->HP_Target <= 0) cell->HitByLifeParticle(0); // it was coming alive
        }
        if (const auto& hole = record.keyhole)
            cell->keyhole = Keyhole{hole->keyedFogGroupId, hole->keyObjectPrefabName, hole->isUnlocked};
    }
    // Things whose place is gone come last: so they take nobody else's.
    std::vector<const SaveData_DrawnObject*> homeless;
    // One record that fails is reported and kept, and the others are still restored.
    const auto restore = [](const SaveData_DrawnObject& record) {
        try {
            DrawnObject::LoadFromSave_Entity(record);
        } catch (...) {
            ReportError("Initializing object from save data. The data loaded fine from the save file, but creating the "
                        "object failed: " +
                        record.prefabName);
            SavedThings::Keep(record);
        }
    };
    for (const SaveData_DrawnObject& record : saved.drawnObjects) {
        // What lies in a locked keyhole is the picture of its key.
        const Ref<Cell> below = record.position ? GetCell(WorldPoint(record.position->XY())) : nullptr;
        if (below && below->IsLocked() && below->keyhole->key == record.prefabName) continue;
        if (SavedThings::FindsItsPlace(record))
            restore(record);
        else
            homeless.push_back(&record);
    }
    // Rocks and trees don't move: they wait for their land.
    for (const SaveData_DrawnObject* record : homeless) {
        const MatchObjectDefinition* kind = MatchObjectDefinition::GetDefinition(record->prefabName);
        // Such a thing would otherwise be put elsewhere, although its own land may come back.
        // Anything that can be dragged, has an unknown kind or has no position is restored at
        // once, and so is a thing whose land exists.
        const bool stays = kind && !kind->Draggable && record->position && !GetCell(WorldPoint(record->position->XY()));
        if (stays)
            SavedThings::Keep(*record);
        else
            restore(*record);
    }
}
