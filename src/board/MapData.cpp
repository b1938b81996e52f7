#include "board/MapData.h"
#include "engine/RunSettings.h"
#include <charconv>
#include <pugixml.hpp>

namespace {
constexpr const char* layerNames[]{"Ground", "Death", "Entities", "Fog", "Keys"};
constexpr int widest = 999; // a cell is known by x + 1000 * y

struct Unreadable : std::runtime_error {
    using runtime_error::runtime_error;
};

int ToInt(std::string_view text) {
    const auto from = text.find_first_not_of(" \t\r\n"), to = text.find_last_not_of(" \t\r\n");
    text = from == text.npos ? "" : text.substr(from, to - from + 1);
    if (text.starts_with('+')) text.remove_prefix(1);
    int value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (text.empty() || error != std::errc() || end != text.data() + text.size())
        throw Unreadable("\"" + std::string(text.substr(0, 20)) + "\" is no number");
    return value;
}
// A missing one is 0.
int IntOf(pugi::xml_node node, const char* attribute) {
    const pugi::xml_attribute found = node.attribute(attribute);
    return found ? ToInt(found.value()) : 0;
}

pugi::xml_document Parse(const std::filesystem::path& file) {
    pugi::xml_document document;
    const pugi::xml_parse_result result = document.load_file(file.c_str());
    if (!result)
        throw Unreadable(result.description() +
                         (result.offset > 0 ? " at byte " + std::to_string(result.offset) : std::string()));
    return document;
}

struct TiledTileset {
    int slots = 0; // places for tiles in its picture
    std::unordered_map<int, TiledTile> tiles;
};

TiledTileset ReadTileset(const std::filesystem::path& file) {
    const pugi::xml_document document = Parse(file);
    const pugi::xml_node root = document.child("tileset"), image = root.child("image");
    if (!image) throw Unreadable("it is no tileset with a picture");
    const auto count = [&](const char* all, const char* one) {
        const int size = IntOf(root, one);
        return size > 0 ? IntOf(image, all) / size : 0;
    };
    TiledTileset set;
    set.slots = count("height", "tileheight") * count("width", "tilewidth");
    for (const pugi::xml_node node : root.children("tile")) {
        TiledTile tile;
        for (const pugi::xml_node property : node.child("properties").children("property")) {
            tile.TileName = property.attribute("name").value();
            tile.TileValue = property.attribute("value").value();
            tile.IsFiller |= tile.TileName == "IsFiller";
            tile.IsStartingCameraLocation |= tile.TileName == "cameraStart";
            tile.IsFogGroup |= tile.TileName == "Fog" || tile.TileName == "MainFog" || tile.TileName == "KeyObject";
        }
        set.tiles[IntOf(node, "id")] = std::move(tile);
    }
    return set;
}

// Each file is read once in a run: all maps share the tiles.
const TiledTileset& GetTileset(const std::filesystem::path& file) {
    static PerRun<std::map<std::filesystem::path, TiledTileset>> known;
    auto found = known->find(file);
    if (found == known->end()) found = known->emplace(file, ReadTileset(file)).first;
    return found->second;
}

// The numbers of a layer's tiles, the top row first: as elements, or as one list.
std::vector<int> NumbersOf(pugi::xml_node data) {
    std::vector<int> numbers;
    if (data.first_child()) {
        for (const pugi::xml_node tile : data.children("tile")) numbers.push_back(IntOf(tile, "gid"));
        return numbers;
    }
    const pugi::xml_attribute list = data.attribute("tiles");
    if (!list) return numbers;
    std::string_view rest = list.value();
    for (std::size_t comma = 0; comma != rest.npos; rest.remove_prefix(comma == rest.npos ? 0 : comma + 1)) {
        comma = rest.find(',');
        numbers.push_back(ToInt(rest.substr(0, comma)));
    }
    return numbers;
}
} // namespace

MapData::MapData(const std::filesystem::path& file, const std::vector<std::filesystem::path>& additiveMaps) {
    name = file.filename().string();
    try {
        Read(file);
    } catch (const std::exception& error) {
        Report(error.what());
    }
    for (const std::filesystem::path& more : additiveMaps) Merge(MapData(more), more.filename().string());
}

MapData MapData::OfLevel(const std::string& levelID) {
    return MapData(RunSettings::Instance().content / "maps" / (levelID + ".xml"));
}

const TiledTile* MapData::Tile(MapTileLayerID layer, int x, int y) const {
    if (x < 0 || y < 0 || x >= width || y >= height) return nullptr;
    return layers[std::size_t(layer)][std::size_t(x * height + y)];
}

void MapData::Report(const std::string& what) {
    Log::Error("Map " + name + ": " + what);
    if (problem.empty()) problem = name + ": " + what;
}

void MapData::Read(const std::filesystem::path& file) {
    const pugi::xml_document document = Parse(file);
    const pugi::xml_node map = document.child("map");
    if (!map.child("layer")) throw Unreadable("it holds no map with layers");

    struct Used {
        int first;
        const TiledTileset& set;
    };
    std::vector<Used> tilesets;
    for (const pugi::xml_node node : map.children("tileset")) {
        const std::filesystem::path source = node.attribute("source").value();
        // A tileset lies below its map: the text is no way to other files.
        if (source.empty() || source.is_absolute() || std::ranges::find(source, "..") != source.end())
            throw Unreadable("a tileset has no usable source: \"" + source.string() + "\"");
        try {
            tilesets.push_back({IntOf(node, "firstgid"), GetTileset(file.parent_path() / source)});
        } catch (const std::exception& error) {
            throw Unreadable("tileset " + source.string() + ": " + error.what());
        }
    }
    const auto findTile = [&](int number) -> const TiledTile* {
        for (const auto& [first, set] : tilesets) {
            if (number < first || number - first >= set.slots) continue;
            if (const auto tile = set.tiles.find(number - first); tile != set.tiles.end()) return &tile->second;
        }
        return nullptr;
    };

    for (const pugi::xml_node layer : map.children("layer")) {
        const std::string_view layerName = layer.attribute("name").value();
        const auto id = std::size_t(std::ranges::find(layerNames, layerName) - std::begin(layerNames));
        if (id == layers.size()) {
            Report("there is no layer of the name \"" + std::string(layerName) + "\"");
            continue;
        }
        const int w = IntOf(layer, "width"), h = IntOf(layer, "height");
        if (w < 1 || h < 1 || w > widest || h > widest)
            throw Unreadable("a layer can't be " + std::to_string(w) + " x " + std::to_string(h) + " cells large");
        if (width == 0) {
            width = w;
            height = h;
            for (auto& tiles : layers) tiles.assign(std::size_t(w * h), nullptr);
        } else if (w != width || h != height) {
            Report("Found a layer size mismatch. We expect that all layers cover the entire map. Mismatch sizes: (" +
                   std::to_string(w) + ", " + std::to_string(h) + ") != (" + std::to_string(width) + ", " +
                   std::to_string(height) + ")");
            continue;
        }
        const std::vector<int> numbers = NumbersOf(layer.child("data"));
        if (!numbers.empty() && numbers.size() != std::size_t(w * h))
            Report("layer " + std::string(layerName) + " has " + std::to_string(numbers.size()) + " tiles for " +
                   std::to_string(w * h) + " cells");
        for (int i = 0; i < std::min(int(numbers.size()), w * h); ++i) {
            const int number = numbers[std::size_t(i)], x = i % w, y = h - 1 - i / w;
            if (number == 0) continue;
            const TiledTile* tile = findTile(number);
            if (!tile)
                Report("Trying to access tile ID [" + std::to_string(number) + "] that doesn't exist. For map layer: " +
                       std::string(layerName) + " at cell [" + std::to_string(x) + ", " + std::to_string(y) + "]");
            else if (!tile->IsFiller)
                layers[id][std::size_t(x * height + y)] = tile;
        }
    }
}

void MapData::Merge(const MapData& other, const std::string& otherName) {
    if (!other.problem.empty()) Report(other.problem);
    if (other.width != width || other.height != height) {
        Report("the additive map " + otherName + " has another size");
        return;
    }
    for (std::size_t id = 0; id < layers.size(); ++id)
        for (std::size_t i = 0; i < layers[id].size(); ++i) {
            if (!other.layers[id][i]) continue;
            if (!layers[id][i])
                layers[id][i] = other.layers[id][i];
            else
                Log::Error("Additive map " + otherName +
                           " has a tile that conflicts with a tile in the destination on the " + layerNames[id] +
                           " layer at location (" + std::to_string(int(i) / height) + ", " +
                           std::to_string(int(i) % height) + ")");
        }
}
