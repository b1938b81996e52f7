#include "board/Board.h"
#include "board/DrawnObject.h"
#include "definitions/MatchObjectDefinition.h"
#include "game/Game.h"

void Board::LoadNewBoard(MapData newMap) {
    map = std::move(newMap);
    width = map.Width();
    height = map.Height();
    allCells.clear();
    cells.clear();
    cells.resize(std::size_t(width * height));
    fog = FogMap(map);

    for (int x = 0; x < width; ++x)
        for (int y = 0; y < height; ++y)
            // At home the land below the fog comes when the fog goes.
            if (!Game::InAHomeArea() || fog.IsClearAt(x, y)) CreateCell(x, y);
    LockInBounds(Game::InAnEventArea() || Game::InAnNpcEventArea());
    for (int x = 0; x < width; ++x)
        for (int y = 0; y < height; ++y)
            if (fog.IsClearAt(x, y)) LoadEntity(x, y);
    UpdateObstacleCells();
    if (!map.Problem().empty()) throw std::runtime_error(map.Problem());
}

void Board::CreateCell(int x, int y) {
    const TiledTile* tile = map.Tile(MapTileLayerID::Ground, x, y);
    if (!tile || tile->PrefabName().empty() || !InBounds(x, y) || GetCell(x, y)) return;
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
        GetCell(x, y)->keyhole = {ToFogGroupID(key->TileValue), definition};
        return;
    }
    Guarded("[LoadCellFromMapData] " + name, [&] {
        const Ref<DrawnObject> made = DrawnObject::Create(name);
        made->createdDuringFreshMapLoad = true;
        made->SetRootPosition(place.Center());
        if (definition->RequiresCellPlacement) made->OccupyMetaCell(place);
    });
}

void Board::LoadCellDuringGameplay_Unfogged(int x, int y, bool withEntity) {
    CreateCell(x, y);
    const Ref<Cell> cell = GetCell(x, y);
    if (cell && withEntity && !cell->Occupied()) LoadEntity(x, y);
}
