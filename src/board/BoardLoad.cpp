#include "board/Board.h"
#include "board/DrawnObject.h"
#include "board/Ground.h"
#include "definitions/MatchObjectDefinition.h"
#include "game/Game.h"
#include "motion/ObjectAnim.h"
#include "persistence/LevelRecord.h"

namespace {
PerLevel<std::vector<SaveData_DrawnObject>> notRestored;
}

void Board::LoadNewBoard(MapData newMap) {
    if (!newMap.Problem().empty()) throw std::runtime_error(newMap.Problem());
    map = std::move(newMap);
    width = map.Width();
    height = map.Height();
    allCells.clear();
    cells.clear();
    cells.resize(std::size_t(width * height));

    // What was open when it was saved stays open, and all that lay there stands in the record.
    const std::optional<SaveData_Level>& saved = *SaveData_Level::CurrentLoadedData;
    std::set<std::pair<int, int>> open;
    if (saved)
        for (const SaveData_Cell& cell : saved->board.cells) open.insert({cell.xIndex, cell.yIndex});
    fog = saved ? FogMap(map, open) : FogMap(map);

    int land = 0;
    const auto forEachPlace = [&](auto visit) {
        for (int x = 0; x < width; ++x)
            for (int y = 0; y < height; ++y) visit(x, y);
    };
    forEachPlace([&](int x, int y) {
        land += IsGround(x, y);
        // At home the land below the fog comes when the fog goes.
        if (!Game::InAHomeArea() || fog.IsClearAt(x, y)) CreateCell(x, y);
    });
    playObjectAppearAnimsOnLoad = land <= 150;
    LockInBounds(Game::InAnEventArea() || Game::InAnNpcEventArea());
    if (saved) LoadFromSave(*saved);
    forEachPlace([&](int x, int y) {
        if (fog.IsClearAt(x, y) && !open.contains({x, y})) LoadEntity(x, y);
    });
    UpdateObstacleCells();
    ground = Ground::Lay(GetObject(),
                         {.width = width,
                          .height = height,
                          .land = [this](int x, int y) { return IsGround(x, y); },
                          .fogged = [this](int x, int y) { return fog.FoggedAt(x, y); },
                          .isolated = [this](int x, int y) { return GetCell(x, y) && GetCell(x, y)->Isolated(); }});
}

bool Board::IsGround(int x, int y) const {
    const TiledTile* tile = map.Tile(MapTileLayerID::Ground, x, y);
    return tile && !tile->PrefabName().empty();
}
void Board::CreateCell(int x, int y) {
    if (!IsGround(x, y) || !InBounds(x, y) || GetCell(x, y)) return;
    cells[std::size_t(x * height + y)] = std::make_unique<Cell>(*this, x, y);
    allCells.push_back(GetCell(x, y));
}

void Board::LoadEntity(int x, int y) {
    const TiledTile* tile = map.Tile(MapTileLayerID::Entities, x, y);
    if (!tile || !InBounds(x, y)) return;
    const std::string name(tile->PrefabName());
    const MatchObjectDefinition* definition = MatchObjectDefinition::GetDefinition(name);
    if (!definition) return Log::Error("[LoadCellFromMapData_Entities] matchObjectDefinition == null ,name:" + name);
    const MetaCell place(x, y, definition->WidthInTiles, definition->HeightInTiles);
    if (!place) return;
    if (const TiledTile* key = map.Tile(MapTileLayerID::Keys, x, y)) {
        // The map's thing is the key that this keyhole waits for.
        GetCell(x, y)->keyhole = Keyhole{ToFogGroupID(key->TileValue), definition};
        return;
    }
    Guarded("[LoadCellFromMapData] " + name, [&] {
        const Ref<DrawnObject> made = DrawnObject::Create(name);
        made->createdDuringFreshMapLoad = true;
        made->SetRootPosition(place.Center());
        if (definition->RequiresCellPlacement) made->OccupyMetaCell(place);
        if (playObjectAppearAnimsOnLoad) ObjectAnim::PlayNewObjectAppear(*made);
    });
}

std::vector<std::pair<int, int>> Board::Fog_PreLoadCellEntity_GetDependentCellCoords(int x, int y) const {
    std::vector<std::pair<int, int>> others;
    const TiledTile* tile = map.Tile(MapTileLayerID::Entities, x, y);
    const MatchObjectDefinition* kind =
        tile ? MatchObjectDefinition::GetDefinition(std::string(tile->PrefabName())) : nullptr;
    if (!kind || !kind->RequiresCellPlacement) return others;
    for (int i = 0; i < kind->WidthInTiles; ++i)
        for (int j = 0; j < kind->HeightInTiles; ++j)
            if (i + j > 0) others.push_back({x + i, y + j});
    return others;
}
void Board::LoadCellDuringGameplay_Unfogged(int x, int y, bool withEntity) {
    CreateCell(x, y);
    const Ref<Cell> cell = GetCell(x, y);
    if (!cell || !withEntity || cell->Occupied()) return;
    for (const auto& [i, j] : Fog_PreLoadCellEntity_GetDependentCellCoords(x, y)) CreateCell(i, j);
    LoadEntity(x, y);
}

// ---- What is saved

SaveData_Board Board::GetSaveDataObject() const {
    SaveData_Board record;
    for (int x = 0; x < width; ++x)
        for (int y = 0; y < height; ++y)
            if (const Ref<Cell> cell = ClearCell(x, y)) {
                SaveData_Cell& saved = record.cells.emplace_back();
                saved.xIndex = x;
                saved.yIndex = y;
                if (const std::optional<Keyhole>& hole = cell->keyhole)
                    saved.keyhole = {hole->unlocked, hole->opens, hole->key ? hole->key->PrefabName : ""};
            }
    record.fogMap = fog.GetSaveDataObject();
    return record;
}

const std::vector<SaveData_DrawnObject>& Board::NotRestored() {
    return *notRestored;
}

void Board::LoadFromSave(const SaveData_Level& saved) {
    for (const SaveData_Cell& record : saved.board.cells)
        if (const Ref<Cell> cell = ClearCell(record.xIndex, record.yIndex); cell && record.keyhole)
            cell->keyhole = Keyhole{record.keyhole->keyedFogGroupId,
                                    MatchObjectDefinition::GetDefinition(record.keyhole->keyObjectPrefabName),
                                    record.keyhole->isUnlocked};
    // Things whose place is gone come last: so they take nobody else's.
    std::vector<SaveData_DrawnObject> records = saved.drawnObjects;
    std::ranges::stable_partition(records, [&](const SaveData_DrawnObject& record) {
        return record.position && InBounds(WorldPoint(record.position->XY()), true);
    });
    for (const SaveData_DrawnObject& record : records) {
        try {
            DrawnObject::LoadFromSave_Entity(record);
        } catch (...) {
            ReportError("Initializing object from save data. The data loaded fine from the save file, but creating the "
                        "object failed: " +
                        record.prefabName);
            notRestored->push_back(record);
        }
    }
}
