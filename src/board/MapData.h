#pragma once
#include "engine/Pch.h"

class LoadedXmlData;

// The layers of a map. The order is that of their numbers in map files.
enum class MapTileLayerID : std::int32_t { Ground, Death, Entities, Fog, Keys };

// One kind of tile: what stands on the cells that bear it, or what it says of them.
struct TiledTile {
    int ID = -1; // in its tileset
    // Its last property.
    std::string TileName, TileValue;
    bool IsFiller = false; // marks the further cells of a thing larger than one cell
    bool IsStartingCameraLocation = false;
    bool IsFogGroup = false;
    // The cell or thing that the tile places; empty for other tiles.
    std::string_view PrefabName() const { return TileName == "prefab" ? std::string_view(TileValue) : ""; }
};

// An area as it was drawn: five layers of tiles over one grid, cell (0, 0) in the lower left corner. Read from a file
// of content/maps.
class MapData {
public:
    MapData() = default;
    // What can't be read is left out, and Problem() tells. Further maps of the same size fill the places left free.
    explicit MapData(const std::filesystem::path& file, const std::vector<std::filesystem::path>& additiveMaps = {});
    // The map of an area, and its text. Another text of it may have been kept.
    static MapData OfLevel(const std::string& levelID);
    static std::string TextOfLevel(const std::string& levelID);
    static MapData OfText(const std::string& levelID, std::string text);

    int Width() const { return width; }
    int Height() const { return height; }
    // None on an empty place and outside. Tiles live until the run ends.
    const TiledTile* Tile(MapTileLayerID layer, int x, int y) const;
    // For land that comes to an area later. Nothing happens outside.
    void SetTile(MapTileLayerID layer, int x, int y, const TiledTile* tile);

    // The first thing that was wrong, with the file that it stands in; empty when all of the map was read. What is
    // built from a broken map must never be saved: it would lack what the player has.
    const std::string& Problem() const { return problem; }

private:
    // From a text that was read already; its tilesets lie below the folder.
    MapData(const LoadedXmlData& xml, std::string name, const std::filesystem::path& folder);
    void Read(const LoadedXmlData& xml, const std::filesystem::path& folder);
    void Merge(const MapData& other);
    void Report(const std::string& what, const std::string& hint = "");
    bool Contains(int x, int y) const { return x >= 0 && y >= 0 && x < width && y < height; }
    std::string name, problem;
    int width = 0, height = 0;
    std::array<std::vector<const TiledTile*>, 5> layers; // column by column
};
