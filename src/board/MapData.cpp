/*
 * Reads maps and their tilesets into one grid of tile pointers for each layer. A file or a text
 * becomes LoadedXmlData, and Read then loads the tilesets, turns each layer's numbers into tiles
 * and places them. Additive maps are read the same way and merged into the cells still empty.
 * Errors in reading a map end in Report, so the caller gets a map with a problem noted in it and
 * not an exception. The tiles belong to the shared tilesets, which have to outlive the maps.
 */
#include "board/MapData.h"
#include "board/LoadedXmlData.h"
#include "engine/Files.h"
#include "engine/RunSettings.h"
#include "foundation/EnumNames.h"

namespace {
std::filesystem::path Folder() {
    return RunSettings::Instance().content / "maps";
}
// With x below 1000 no two cells share a number: (998, 0) is 998 and (0, 1) is 1000.
constexpr int widest = 999; // a cell is known by x + 1000 * y

// The file needn't describe each tile of the picture, so the size of tiles doesn't tell how far
// the set's numbers reach; slots does.
struct TiledTileset {
    std::filesystem::path file;
    int slots = 0; // places for tiles in its picture
    std::unordered_map<int, TiledTile> tiles;
};

TiledTileset ReadTileset(const std::filesystem::path& file) {
    const LoadedXmlData xml(file);
    const XmlDataItem* root = xml.Data().GetFirstElementWithName("tileset");
    const XmlDataItem* image = root ? root->GetFirstElementWithName("image") : nullptr;
    if (!image) throw std::runtime_error("it is no tileset with a picture");
    // How many whole tiles fit along one side; a missing or zero tile size gives 0 and no division
    // by zero. A picture of 512 x 256 with tiles of 64 x 64 has 4 * 8 = 32 slots.
    const auto count = [&](const char* all, const char* one) {
        const int size = root->AttributeInt32(one);
        return size > 0 ? image->AttributeInt32(all) / size : 0;
    };
    TiledTileset set{file, count("height", "tileheight") * count("width", "tilewidth")};
    for (const XmlDataItem* item : root->GetElementsWithName("tile")) {
        TiledTile tile{.ID = item->AttributeInt32("id")};
        if (const XmlDataItem* properties = item->GetFirstElementWithName("properties"))
            for (const XmlDataItem* property : properties->GetElementsWithName("property")) {
                const auto read = [&](const char* what) {
                    const std::string* text = property->Attribute(what);
                    return text ? *text : std::string();
                };
                // Name and value are overwritten by each property, so the last one in the file
                // stays. The flags below gather over all of them, whatever the order.
                tile.TileName = read("name");
                tile.TileValue = read("value");
                tile.IsFiller |= tile.TileName == "IsFiller";
                tile.IsStartingCameraLocation |= tile.TileName == "cameraStart";
                tile.IsFogGroup |= tile.TileName == "Fog" || tile.TileName == "MainFog" || tile.TileName == "KeyObject";
            }
        set.tiles[tile.ID] = std::move(tile);
    }
    return set;
}

// Each file is read once in a run, and all maps share the tiles. Where the numbers of two sets overlap in a map, the
// tile of that one counts which came first.
PerRun<std::deque<TiledTileset>> tilesets;
// Maps keep pointers to the tiles, and FirstNumbers is keyed by the address of a set. A deque
// leaves its elements in place when it grows at the end; a vector would not. A set that fails to
// read throws before it is added, so the next map tries it again.
const TiledTileset* GetTileset(const std::filesystem::path& file) {
    const auto found = std::ranges::find(*tilesets, file, &TiledTileset::file);
    return found == tilesets->end() ? &tilesets->emplace_back(ReadTileset(file)) : &*found;
}

using FirstNumbers = std::map<const TiledTileset*, int>;
FirstNumbers ReadTilesets(const XmlDataItem& map, const std::filesystem::path& folder) {
    FirstNumbers first;
    for (const XmlDataItem* item : map.GetElementsWithName("tileset")) {
        const std::string* text = item->Attribute("source");
        const std::filesystem::path source = text ? *text : "";
        // A tileset lies below its map: the text is no way to other files.
        if (source.empty() || source.is_absolute() || Contains(source, ".."))
            throw std::runtime_error("a tileset has no usable source: \"" + source.string() + "\"");
        // The errors from inside don't say which file they mean, so the name of the tileset is put
        // before them.
        try {
            first[GetTileset(folder / source)] = item->AttributeInt32("firstgid");
        } catch (const std::exception& error) {
            throw std::runtime_error("tileset " + source.string() + ": " + error.what());
        }
    }
    return first;
}
// With a first number of 101 and 32 slots, 105 is the tile with ID 4, while 133 lies just past the
// end. Sets that this map doesn't name are skipped. A number in range that its set doesn't
// describe is looked for in the other sets, and gives null if none has it.
const TiledTile* GetTile(const FirstNumbers& numbers, int number) {
    for (const TiledTileset& set : *tilesets) {
        const auto first = numbers.find(&set);
        if (first == numbers.end() || number < first->second || number - first->second >= set.slots) continue;
        if (const auto tile = set.tiles.find(number - first->second); tile != set.tiles.end()) return &tile->second;
    }
    return nullptr;
}

// By name or number; without either it is the ground.
std::optional<MapTileLayerID> LayerOf(const XmlDataItem& layer) {
    const std::string* text = layer.Attribute("name");
    if (!text || text->empty()) return MapTileLayerID::Ground;
    if (const auto named = EnumNames<MapTileLayerID>::Find(*text)) return named;
    const auto number = Text::ToWhole<int>(*text);
    // The range is checked before the cast: "4" is a layer, "5" is none.
    return number && *number >= 0 && *number < 5 ? std::optional(MapTileLayerID(*number)) : std::nullopt;
}
// The numbers of a layer's tiles, the top row first: as elements, or as one list.
std::vector<int> NumbersOf(const XmlDataItem& layer) {
    // A layer without data gives an empty list, which Read takes as a layer without tiles and
    // doesn't report. If both forms are there, the elements count. An element without a gid
    // becomes 0, an empty cell.
    std::vector<int> numbers;
    const XmlDataItem* data = layer.GetFirstElementWithName("data");
    if (!data) return numbers;
    if (!data->DataItems.empty()) {
        for (const XmlDataItem* tile : data->GetElementsWithName("tile"))
            numbers.push_back(tile->AttributeInt32("gid"));
    } else if (const std::string* list = data->Attribute("tiles"))
        for (const std::string_view number : Text::Split(*list, ',')) numbers.push_back(XmlDataItem::ToInt32(number));
    return numbers;
}
std::string Pair(int a, int b) {
    return "(" + std::to_string(a) + ", " + std::to_string(b) + ")";
}
} // namespace

// The name is set before anything can fail, as Report puts it into its message. What fails inside
// Read is caught by the constructor called here; the catch in this one is for a file that can't be
// loaded or parsed, and then the map stays without cells. A missing additive map is only logged
// and doesn't count as a problem of this map.
MapData::MapData(const std::filesystem::path& file, const std::vector<std::filesystem::path>& additiveMaps)
    : name(file.filename().string()) {
    try {
        *this = MapData(LoadedXmlData(file), name, file.parent_path());
    } catch (const std::exception& error) {
        Report(error.what());
    }
    for (const std::filesystem::path& more : additiveMaps)
        if (std::filesystem::exists(more))
            Merge(MapData(more));
        else
            Log::Error("Could not find resource with name: " + more.filename().string());
}
MapData::MapData(const LoadedXmlData& xml, std::string name, const std::filesystem::path& folder)
    : name(std::move(name)) {
    // Layers read before an error stay in the map, so a map with a problem may be half filled.
    try {
        Read(xml, folder);
    } catch (const std::exception& error) {
        Report(error.what());
    }
}
MapData MapData::OfText(const std::string& levelID, std::string text) {
    MapData map;
    // Named ahead of the parsing, because a text that can't be parsed leaves this map in place to
    // report it. Tilesets are looked for in the maps folder, as for a level's file.
    map.name = levelID;
    try {
        map = MapData(LoadedXmlData::Create(std::move(text)), levelID, Folder());
    } catch (const std::exception& error) {
        map.Report(error.what());
    }
    return map;
}
// The text comes unparsed, and nothing here catches what reading it may throw.
std::string MapData::TextOfLevel(const std::string& levelID) {
    return Files::Read(Folder() / (levelID + ".xml"));
}
MapData MapData::OfLevel(const std::string& levelID) {
    MapData map(Folder() / (levelID + ".xml"));
    const auto isLand = [](const TiledTile* tile) { return tile && !tile->PrefabName().empty(); };
    // Asked only if all went well so far: a map that failed may have no ground for that very
    // reason, and its first problem says more.
    if (map.problem.empty() && std::ranges::none_of(map.layers[std::size_t(MapTileLayerID::Ground)], isLand))
        map.Report("there is no land on it");
    return map;
}

// Cells are stored column by column: with a height of 10, cell (2, 3) has index 23. A place
// outside the map gives null, just like an empty cell.
const TiledTile* MapData::Tile(MapTileLayerID layer, int x, int y) const {
    return Contains(x, y) ? layers[std::size_t(layer)][std::size_t(x * height + y)] : nullptr;
}
void MapData::SetTile(MapTileLayerID layer, int x, int y, const TiledTile* tile) {
    if (Contains(x, y)) layers[std::size_t(layer)][std::size_t(x * height + y)] = tile;
}

// The first problem is the one that is kept; later ones are only logged. The hint goes to the log
// with the first problem alone, so the log line has to come before problem is set.
void MapData::Report(const std::string& what, const std::string& hint) {
    Log::Error("Map " + name + ": " + what + (problem.empty() ? hint : ""));
    if (problem.empty()) problem = name + ": " + what;
}

void MapData::Read(const LoadedXmlData& xml, const std::filesystem::path& folder) {
    const XmlDataItem* map = xml.Data().GetFirstElementWithName("map");
    if (!map || !map->GetFirstElementWithName("layer")) throw std::runtime_error("it holds no map with layers");
    // Before the layers, whose numbers mean nothing without the first numbers of the sets.
    const FirstNumbers tilesetNumbers = ReadTilesets(*map, folder);
    for (const XmlDataItem* layer : map->GetElementsWithName("layer")) {
        const auto id = LayerOf(*layer);
        if (!id) {
            // The name can be used unchecked: LayerOf gives a layer for a missing or empty one.
            Report("there is no layer of the name \"" + *layer->Attribute("name") + "\"");
            continue;
        }
        const std::string layerName(EnumNames<MapTileLayerID>::Of(*id));
        const int w = layer->AttributeInt32("width"), h = layer->AttributeInt32("height");
        // The limits also keep w * h small enough for an int, at most 998001.
        if (w < 1 || h < 1 || w > widest || h > widest)
            throw std::runtime_error("a layer can't be " + std::to_string(w) + " x " + std::to_string(h) +
                                     " cells large");
        // The first layer that gets this far sets the size for all. Every grid is made at once,
        // also for layers the file lacks, so that Tile finds a full grid for each.
        if (width == 0) {
            width = w;
            height = h;
            for (auto& tiles : layers) tiles.assign(std::size_t(w * h), nullptr);
        } else if (w != width || h != height) {
            Report("Found a layer size mismatch. We expect that all layers cover the entire map. Mismatch sizes: " +
                   Pair(w, h) + " != " + Pair(width, height));
            continue;
        }
        const std::vector<int> numbers = NumbersOf(*layer);
        // A wrong number of tiles is reported, but those that are there and fit are still placed.
        if (!numbers.empty() && numbers.size() != std::size_t(w * h))
            Report("layer " + layerName + " has " + std::to_string(numbers.size()) + " tiles for " +
                   std::to_string(w * h) + " cells");
        for (int i = 0; i < std::min(int(numbers.size()), w * h); ++i) {
            // The file begins with the top row, while y counts up from the bottom. In a layer of 4
            // x 3, index 0 is cell (0, 2) and index 5 is cell (1, 1).
            const int number = numbers[std::size_t(i)], x = i % w, y = h - 1 - i / w;
            if (number == 0) continue;
            // An unknown number is a problem; a filler is known but leaves its cell empty. If two
            // layers have the same id, the later one wins where it has a tile.
            const TiledTile* tile = GetTile(tilesetNumbers, number);
            if (!tile)
                Report("Trying to access tile ID [" + std::to_string(number) + "] that doesn't exist. For map layer: " +
                           layerName + " at cell [" + std::to_string(x) + ", " + std::to_string(y) + "]",
                       "\nIs there a multi-tile object that doesn't have its additional cells set to IsFiller? They "
                       "need an IsFiller property (mark 'x' in value).\nOr maybe you deleted a tile from a tileset "
                       "that this map is still trying to use.");
            else if (!tile->IsFiller)
                SetTile(*id, x, y, tile);
        }
    }
}

void MapData::Merge(const MapData& other) {
    // A problem of the added map becomes one of this map, but what could be read of it is still
    // merged if the sizes agree.
    if (!other.problem.empty()) Report(other.problem);
    // The tiles are matched by index alone, and with another height the same index would be
    // another cell.
    if (other.width != width || other.height != height)
        return Report("Error loading additive map file " + other.name + ". Dimensions of + " +
                      Pair(other.width, other.height) + " do not match base map file dimensions of + " +
                      Pair(width, height));
    for (std::size_t id = 0; id < layers.size(); ++id)
        for (std::size_t i = 0; i < layers[id].size(); ++i) {
            // The tile that is already there stays. A conflict is logged without becoming a
            // problem of the map, and its place is worked back from the index: 23 at a height of
            // 10 is (2, 3).
            if (!other.layers[id][i]) continue;
            if (!layers[id][i])
                layers[id][i] = other.layers[id][i];
            else
                Log::Error("Additive map " + other.name +
                           " has a tile that conflicts with a tile in the destination on the " +
                           std::string(EnumNames<MapTileLayerID>::Of(MapTileLayerID(id))) + " layer at location " +
                           Pair(int(i) / height, int(i) % height));
        }
}
