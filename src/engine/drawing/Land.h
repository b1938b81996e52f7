#pragma once
#include "engine/drawing/Raster.h"
#include <array>
#include <cstdint>
#include <vector>

// The colours of an area, as 0xRRGGBB: a chequered meadow with a bright rim, earth under turf, the sea.
struct LandLook {
    std::uint32_t light = 0xA3DA58, mid = 0x98D250, dark = 0x93CE4B, rim = 0xCFF08A, turf = 0x6FAE35;
    std::array<std::uint32_t, 3> earth{0xE0AC70, 0xC48750, 0x9A6138}; // from the turf down to the water
    std::uint32_t waterDeep = 0x35B4D6, waterShallow = 0x86E8DC;      // of the first one of a land
    std::array<std::uint32_t, 3> petals{0xFFFFFF, 0xFFD6EC, 0xFFE98A};
    std::uint32_t fence = 0;                // along its shores, and the bridges to its islets; 0: there are none
    float asleep = 0.92f;                   // so much of its colour it lacks while nobody can use it
    std::uint32_t pads = 0, padFlowers = 0; // what floats beside it: leaves with flowers, or ice; 0: nothing
    bool operator==(const LandLook&) const = default;
};

// Islands in the sea: round shores, cliffs, foam, chequered grass with tufts and flowers; paths where one kind of
// ground meets another. Any part can be painted by itself; parts fit together, and flowers always grow in the same
// places.
class Land {
public:
    static constexpr float Round = 0.42f;  // radius of a shore's corner, in cells
    static constexpr float Height = 0.42f; // of the cliff, in cells along the diagonal
    static constexpr float Path = 0.1f;    // half its width, where one kind of ground meets another, in cells
    enum Sides : std::uint8_t { Up = 4, Right = 8, Down = 16, Left = 32 };

    // Where a picture lies behind the land, the water is painted only along its shore; not even there if the land has
    // no cliffs, but lies flat on the picture.
    struct Around {
        bool sea = true, cliffs = true;
        bool HasShore() const { return sea || cliffs; }
    };
    // cells row by row from the bottom: 0 water, 1 meadow, 2 land that nobody can use yet, without colours, and with it
    // the Sides along which tufts of grass stand; tile is the size of a cell's diamond in world units; kinds says which
    // look each cell has, the first one if it is empty.
    Land(int width, int height, std::vector<std::uint8_t> cells, Vec2 tile, std::vector<LandLook> looks = {LandLook()},
         std::vector<std::uint8_t> kinds = {}, Around around = {true, true});

    // corner: the world point of the upper left corner of the picture.
    void Paint(Raster& on, Vec2 corner, float pixelsPerUnit) const;
    // A part of the world that has the same sum on another day, or in another land, looks the same.
    std::uint64_t Sum(Vec2 corner, Vec2 size) const;
    // Of a cell that nobody can use yet.
    Colour BarrenColour(int x, int y) const;
    Colour GrassColour(int x, int y) const;

private:
    struct Spot { // of the grid
        float x, y;
    };
    // What changes slowly from place to place: it is worked out for every sixteenth pixel.
    struct Slow {
        float meadow; // brightness of the grass
        Ink sea;      // away from the shore
    };
    // One point of the ground, and how far it is from where another colour begins, in cells.
    struct Sample {
        Ink colour;
        float edge;
    };
    // The kind of ground at a point, and how far it is to the next one, at most half a cell.
    struct Patch {
        int kind;
        float inside;
        int next; // the same when there is no other
    };
    Patch PatchAt(Spot at) const;
    int KindAt(int x, int y) const { return kinds.empty() ? 0 : kinds[std::size_t(y * width + x)]; }
    bool At(int x, int y) const;
    bool IsBarren(int x, int y) const;
    // Whether all cells around are land, or all water, also above on the screen as far as a cliff reaches.
    enum class Near { Land, Water, Both };
    Near Cells(Spot low, Spot high) const;
    // Distance to the shore in cells, positive on land; exact up to half a cell.
    float Shore(Spot at) const;
    // The same to the land that nobody can use yet: 0 far from it, 1 inside.
    float Barren(Spot at, float pixel) const;
    float Depth(Spot at) const;
    Slow Slowly(Spot at) const;
    Sample Look(Spot at, const Slow& slow, float pixel) const;
    Ink Meadow(Spot at, float shore, float brightness, float pixel) const;
    Ink Grass(Spot at, float shore, float brightness, float pixel) const;
    Ink Cliff(Spot at, Spot edge, float down, float lit, float pixel) const;
    Ink Water(Spot at, float shore, Ink sea) const;
    void PaintBlock(Raster& on, int left, int top, Vec2 corner, float pixelsPerUnit) const;
    void PaintPlants(Raster& on, Vec2 corner, float pixelsPerUnit) const;
    void PaintTufts(Raster& on, Vec2 corner, float pixelsPerUnit, int x, int y) const;
    void PaintPads(Raster& on, Vec2 corner, float pixelsPerUnit, int x, int y) const;
    void PaintFences(Raster& on, Vec2 corner, float pixelsPerUnit) const;
    void PaintFence(Raster& on, Vec2 corner, float pixelsPerUnit, int x, int y) const;
    // Over the water between two cells, from the one with the smaller numbers.
    struct Bridge {
        int x, y, length; // of the water
        bool alongX;
    };
    void BuildBridges();
    bool IsOnBridge(Spot at) const;
    void PaintBridge(Raster& on, Vec2 corner, float pixelsPerUnit, const Bridge& bridge) const;
    Spot ToGrid(Vec2 world) const;
    Vec2 ToWorld(Spot grid) const;

    int width, height;
    Around around;
    Vec2 tile;
    std::vector<std::uint8_t> cells, kinds;
    bool anyBarren;
    std::vector<LandLook> looks;
    struct Inks { // of a look, ready for use
        explicit Inks(const LandLook& look);
        Ink light, mid, dark, rim, turf, earth[3], shallow, seaNear, seaFar;
    };
    std::vector<Inks> inks;
    std::vector<Bridge> bridges;
    std::vector<float> depths; // of the water at the corners of cells: distance to the land
};
