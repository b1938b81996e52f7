#include "board/FogMap.h"

FogMap::FogMap(const MapData& map) : width(map.Width()), height(map.Height()), groups(std::size_t(width * height)) {
    for (int x = 0; x < width; ++x)
        for (int y = 0; y < height; ++y)
            if (const TiledTile* tile = map.Tile(MapTileLayerID::Fog, x, y); tile && tile->IsFogGroup)
                Set(x, y, ToFogGroupID(tile->TileValue));
}
