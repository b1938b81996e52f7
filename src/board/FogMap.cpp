/*
 * Builds the fog cell by cell from the map, takes away what was already opened, and copies the
 * result for saving. Changes go through Set, which keeps the count per group in step with the
 * cells.
 */
#include "board/FogMap.h"
#include "persistence/LevelRecord.h"

FogMap::FogMap(const MapData& map) : width(map.Width()), height(map.Height()), groups(std::size_t(width * height)) {
    // Has to stand before the first Set, which takes one off the count of the group a cell had.
    sizes[std::size_t(FogGroupID::NONE)] = width * height;
    for (int x = 0; x < width; ++x)
        for (int y = 0; y < height; ++y)
            if (const TiledTile* tile = map.Tile(MapTileLayerID::Fog, x, y); tile && tile->IsFogGroup)
                Set(x, y, ToFogGroupID(tile->TileValue));
}

FogMap::FogMap(const MapData& map, const std::set<std::pair<int, int>>& open) : FogMap(map) {
    for (const auto& [x, y] : open) Set(x, y, FogGroupID::NONE);
    // Fog over water goes with the last of its group over land.
    std::set<FogGroupID> left;
    const auto isLand = [&](int x, int y) { return map.Tile(MapTileLayerID::Ground, x, y) != nullptr; };
    for (int x = 0; x < width; ++x)
        for (int y = 0; y < height; ++y)
            if (isLand(x, y)) left.insert(GetFogGroupId(x, y));
    // A pass of its own, since a group's last land cell may come after its water.
    for (int x = 0; x < width; ++x)
        for (int y = 0; y < height; ++y)
            if (!isLand(x, y) && !left.contains(GetFogGroupId(x, y))) Set(x, y, FogGroupID::NONE);
}

std::set<FogGroupID> FogMap::Groups() const {
    std::set<FogGroupID> found(groups.begin(), groups.end());
    found.erase(FogGroupID::NONE);
    return found;
}
SaveData_FogMap FogMap::GetSaveDataObject() const {
    SaveData_FogMap record;
    record.width = width;
    record.height = height;
    record.groups = groups;
    return record;
}
