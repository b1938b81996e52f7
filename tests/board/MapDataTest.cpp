/*
 * Checks how tiled maps are read from XML, down to single cells and to the message that says what
 * is wrong. The fixture writes a tileset and small maps into a folder of its own; MapData reads
 * them, and NamesOf turns a layer into a short text that can be compared. Tile numbers count from
 * the firstgid of their tileset, so with firstgid 1 the number 1 is the tile with id 0, and 0 is
 * an empty cell. Further tests read the maps of the game itself and convert the names of fog
 * groups.
 */
#include "board/MapData.h"
#include "engine/RunSettings.h"
#include "foundation/FogGroupID.h"
#include "QuietRun.h"
#include <fstream>

namespace {
using enum MapTileLayerID;

// A folder with one tileset of ten places: 0 and 1 are things, 2 the rest of a larger thing, 3 fog, 4 the start.
struct MapDataTest : testing::Test {
    QuietRun run;
    // The process number keeps test runs at the same time out of each other's folder, which
    // TearDown deletes.
    std::filesystem::path folder = std::filesystem::temp_directory_path() / ("maps" + std::to_string(getpid()));

    void SetUp() override {
        std::filesystem::create_directories(folder);
        const auto tile = [](int id, const std::string& properties) {
            return "<tile id='" + std::to_string(id) + "'><properties>" + properties + "</properties></tile>";
        };
        const auto property = [](const std::string& name, const std::string& value) {
            return "<property name='" + name + "' value='" + value + "'/>";
        };
        // Fifty by twenty with tiles of ten by ten makes 5 x 2 places, of which only ids 0 to 4
        // are described.
        Write("tiles.xml", "<tileset tilewidth='10' tileheight='10'><image width='50' height='20'/>" +
                               tile(0, property("prefab", "A")) + tile(1, property("prefab", "B")) +
                               tile(2, property("prefab", "B") + property("IsFiller", "x")) +
                               tile(3, property("Fog", "C4")) + tile(4, property("cameraStart", "x")) + "</tileset>");
    }
    void TearDown() override { std::filesystem::remove_all(folder); }

    // The stream is a temporary, closed at the end of the statement, so the text is in the file
    // before a MapData opens it.
    void Write(const std::string& name, const std::string& text) { std::ofstream(folder / name) << text; }
    // Replaces map.xml on each call, so a test may also call it just to have that file written.
    MapData Read(const std::string& layers,
                 const std::string& tilesets = "<tileset firstgid='1' source='tiles.xml'/>") {
        Write("map.xml", "<map>" + tilesets + layers + "</map>");
        return MapData(folder / "map.xml");
    }
};

// Rows come from the top, the largest y, down, each closed by a slash; a cell without a tile is a
// dot.
std::string NamesOf(const MapData& map, MapTileLayerID layer) {
    std::string names;
    for (int y = map.Height() - 1; y >= 0; --y, names += "/")
        for (int x = 0; x < map.Width(); ++x) {
            const TiledTile* tile = map.Tile(layer, x, y);
            names += tile ? std::string(tile->PrefabName()) : ".";
        }
    return names;
}

TEST_F(MapDataTest, TheFirstNumbersAreTheTopRow) {
    const MapData map = Read("<layer name='Entities' width='3' height='2'><data tiles='1,2,3,\n0, 1,2'/></layer>"
                             "<layer name='Fog' width='3' height='2'><data><tile gid='4'/><tile/><tile/><tile/>"
                             "<tile/><tile gid='5'/></data></layer>");
    EXPECT_EQ(map.Problem(), "");
    // The upper row 1,2,3 has y = 1. Its 3 is the filler, id 2, which comes back as no tile, hence
    // a dot and not a second B.
    EXPECT_EQ(NamesOf(map, Entities), "AB./.AB/");
    // Number 4 is id 3 with the fog C4: groups with a 4 start after 93, and C is the third letter,
    // so 96.
    EXPECT_EQ(ToFogGroupID(map.Tile(Fog, 0, 1)->TileValue), FogGroupID(96));
    EXPECT_TRUE(map.Tile(Fog, 2, 0)->IsStartingCameraLocation);
    // A layer that the file lacks and a column past the width both give null.
    EXPECT_EQ(map.Tile(Ground, 0, 0), nullptr);
    EXPECT_EQ(map.Tile(Entities, 3, 0), nullptr);
}

TEST_F(MapDataTest, ABrokenMapKeepsWhatWasReadAndSaysWhatIsWrong) {
    const std::string good = "<layer name='Ground' width='2' height='1'><data tiles='1,1'/></layer>";
    const std::string set = "<tileset firstgid='1' source='tiles.xml'/>";
    struct Case {
        std::string layers, tilesets, ground, says;
    };
    // Layers, tilesets, what is still to be found on Ground, and a part of the message. A text
    // that is no XML and a tileset that can't be had leave nothing, while a fault in a later layer
    // leaves the Ground read before it. Three tiles for 2 x 2 cells fill the top row and the first
    // cell below it: AA/A./
    const Case cases[]{
        {good + "<layer name='Death'", set, "", "byte"},
        {"", set, "", "no map with layers"},
        {good, "<tileset firstgid='1'/>", "", "no usable source"},
        {good, "<tileset firstgid='1' source='../tiles.xml'/>", "", "no usable source"},
        {good, "<tileset firstgid='1' source='gone.xml'/>", "", "gone.xml"},
        {good + "<layer name='Death' width='2' height='1'><data tiles='0,x'/></layer>", set, "AA/",
         "\"x\" is no number"},
        {good + "<layer name='Death' width='2' height='1'><data tiles='0,99'/></layer>", set, "AA/", "[99]"},
        {good + "<layer name='Death' width='2' height='2'><data tiles='0,0'/></layer>", set, "AA/", "size mismatch"},
        {good + "<layer name='Roofs' width='2' height='1'><data tiles='1,1'/></layer>", set, "AA/", "\"Roofs\""},
        {"<layer name='Ground' width='2' height='2'><data tiles='1,1,1'/></layer>", set, "AA/A./", "3 tiles for 4"},
        {"<layer name='Ground' width='-2' height='2'><data tiles='1'/></layer>", set, "", "-2 x 2"},
        {"<layer name='Ground' width='100000' height='100000'><data tiles='1'/></layer>", set, "", "cells large"},
    };
    for (const Case& c : cases) {
        const MapData map = Read(c.layers, c.tilesets);
        EXPECT_THAT(map.Problem(), testing::AllOf(testing::StartsWith("map.xml"), testing::HasSubstr(c.says)));
        EXPECT_EQ(NamesOf(map, Ground), c.ground) << c.says;
    }
    // A missing file is reported in the same way and throws nothing.
    EXPECT_NE(MapData(folder / "none.xml").Problem(), "");
}

TEST_F(MapDataTest, AnAreaNeedsLand) {
    const std::string set = "<tileset firstgid='1' source='tiles.xml'/>";
    const std::string things = "<layer name='Entities' width='1' height='1'><data tiles='1'/></layer>";
    const std::string ground = "<layer name='Ground' width='1' height='1'><data tiles='";
    std::filesystem::create_directories(folder / "maps");
    std::filesystem::copy(folder / "tiles.xml", folder / "maps/tiles.xml");
    // OfLevel looks in the maps folder below this path, so it is turned to the test's folder for a
    // while. The checks in the loop are EXPECT, which go on after a failure and so reach the line
    // that puts the old path back.
    const auto content = std::exchange(RunSettings::Instance().content, folder);
    // No Ground layer, a Ground without a tile, and one with a tile: only the last is whole.
    for (const auto& [layers, whole] : {std::pair(things, false),
                                        {things + ground + "0'/></layer>", false},
                                        {things + ground + "1'/></layer>", true}}) {
        Write("maps/Meadow.xml", "<map>" + set + layers + "</map>");
        EXPECT_EQ(MapData::OfLevel("Meadow").Problem().empty(), whole) << layers;
    }
    RunSettings::Instance().content = content;
}

TEST_F(MapDataTest, LayersHaveNumbersAndTilesetsAnOrder) {
    // A set of two further tiles, whose numbers overlap those of the first.
    Write("late.xml", "<tileset tilewidth='1' tileheight='1'><image width='9' height='1'/>"
                      "<tile id='0'><properties><property name='prefab' value='L0'/></properties></tile>"
                      "<tile id='7'><properties><property name='prefab' value='L7'/></properties></tile></tileset>");
    const std::string sets = "<tileset firstgid='2' source='late.xml'/><tileset firstgid='1' source='tiles.xml'/>";
    Read("<layer name='0' width='1' height='1'/>"); // the first set is known from now on
    // The layer named 2 is Entities and the one without a name is Ground. Number 2 is id 0 of
    // late.xml and id 1 of tiles.xml, and the latter is expected: B. Number 9 lies in both as
    // well, but tiles.xml describes no id 8, so it is id 7 of late.xml: L7.
    const MapData map = Read("<layer name='2' width='3' height='1'><data tiles='1,2,9'/></layer>"
                             "<layer width='3' height='1'><data tiles='2,0,0'/></layer>",
                             sets);
    EXPECT_EQ(map.Problem(), "");
    EXPECT_EQ(NamesOf(map, Entities), "ABL7/");
    EXPECT_EQ(NamesOf(map, Ground), "B../");
}

TEST_F(MapDataTest, AnotherMapFillsTheFreePlaces) {
    Write("more.xml", "<map><tileset firstgid='7' source='tiles.xml'/>"
                      "<layer name='Ground' width='2' height='1'><data tiles='8,8'/></layer></map>");
    // Called for the file it writes, in which the second cell is empty.
    Read("<layer name='Ground' width='2' height='1'><data tiles='1,0'/></layer>");
    const MapData map(folder / "map.xml", {folder / "more.xml", folder / "none.xml"});
    // Number 8 is id 1 where firstgid is 7, so B. It goes to the second cell only, as the first
    // has its A already, and the missing none.xml is no problem.
    EXPECT_EQ(NamesOf(map, Ground), "AB/");
    EXPECT_EQ(map.Problem(), "");
}

TEST(MapData, EachMapOfTheGameIsWhole) {
    GameRun run;
    int maps = 0;
    for (const auto& entry : std::filesystem::directory_iterator(RunSettings::Instance().content / "maps")) {
        if (entry.path().extension() != ".xml") continue;
        const MapData map = MapData::OfLevel(entry.path().stem());
        EXPECT_EQ(map.Problem(), "");
        ++maps;
        // Where it begins: land that nobody can walk to from there stays grey.
        int starts = 0;
        for (int x = 0; x < map.Width(); ++x)
            for (int y = 0; y < map.Height(); ++y) {
                const TiledTile* tile = map.Tile(Death, x, y);
                // The start is sought in the Death layer, and counts only where Ground has a tile
                // in the same cell.
                starts += tile && tile->IsStartingCameraLocation && map.Tile(Ground, x, y);
            }
        EXPECT_GE(starts, 1) << entry.path();
    }
    // Without a lower bound an empty folder would pass.
    EXPECT_GE(maps, 7);
}

TEST(FogGroupID, NamesAndNumbersBelongTogether) {
    // The numbers run on through the groups: 1 to 26 for the plain letters, 27 to 52 with a 2, 53
    // to 78 with a 3, then Key_A to Key_O up to 93, and 26 each for 4, 5 and 6. So Z6 is 93 + 3 *
    // 26 = 171.
    const std::pair<std::string, int> cases[]{{"A", 1},      {"Z", 26},  {"B2", 28},  {"A3", 53}, {"Key_A", 79},
                                              {"Key_O", 93}, {"F4", 99}, {"A5", 120}, {"Z6", 171}};
    for (const auto& [name, number] : cases) {
        EXPECT_EQ(int(ToFogGroupID(name)), number) << name;
        EXPECT_EQ(NameOf(FogGroupID(number)), name);
    }
    QuietRun run;
    for (const std::string name : {"", "NONE", "a", "AA", "A7", "Key_P", "Key_", "4"})
        EXPECT_EQ(ToFogGroupID(name), FogGroupID::NONE) << name;
    // Eight names but six errors: two of them mean NONE without a complaint.
    EXPECT_EQ(run.errors.Count(), 6);
}
} // namespace
