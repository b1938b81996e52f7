#pragma once
#include "engine/drawing/Raster.h"
#include <array>
#include <cstdint>
#include <vector>

// The colours of an area, as 0xRRGGBB: a chequered meadow with a bright rim, earth under turf, the sea.
struct LandLook {
    std::uint32_t light = 0xA3DA58, mid = 0x98D250, dark = 0x93CE4B, rim = 0xCFF08A, turf = 0x6FAE35;
    std::array<std::uint32_t, 3> earth{0xE0AC70, 0xC48750, 0x9A6138}; // from the turf down to the water
    std::uint32_t waterDeep = 0x35B4D6, waterShallow = 0x86E8DC;
    bool operator==(const LandLook&) const = default;
};

// Islands in the sea: round shores, cliffs, foam, chequered grass with tufts and flowers. Any part can be painted by
// itself; parts fit together, and flowers always grow in the same places.
class Land {
public:
    // cells row by row from the bottom: 0 water, 1 meadow, 2 land that nobody can use yet, without colours; tile is the
    // size of a cell's diamond in world units.
    Land(int width, int height, std::vector<std::uint8_t> cells, Vec2 tile, const LandLook& look = {});

    // corner: the world point of the upper left corner of the picture.
    void Paint(Raster& on, Vec2 corner, float pixelsPerUnit) const;
    // A part of the world that has the same sum on another day, or in another land, looks the same.
    std::uint64_t Sum(Vec2 corner, Vec2 size) const;
    // Of a light or a dark cell that nobody can use yet.
    Colour BarrenColour(bool light) const;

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
    bool At(int x, int y) const;
    bool IsBarren(int x, int y) const;
    // Whether all cells around are land, or all water, also above on the screen as far as a cliff reaches.
    enum class Around { Land, Water, Both };
    Around Cells(Spot low, Spot high) const;
    // Distance to the shore in cells, positive on land; exact up to half a cell.
    float Shore(Spot at) const;
    // The same to the land that nobody can use yet: 0 far from it, 1 inside.
    float Barren(Spot at, float pixel) const;
    float Depth(Spot at) const;
    Slow Slowly(Spot at) const;
    Sample Look(Spot at, const Slow& slow, float pixel) const;
    Ink Meadow(Spot at, float shore, float brightness, float pixel) const;
    Ink Grass(Spot at, float shore, float brightness, float pixel) const;
    Ink Cliff(Spot at, float down, float lit, float pixel) const;
    Ink Water(Spot at, float shore, Ink sea) const;
    void PaintBlock(Raster& on, int left, int top, Vec2 corner, float pixelsPerUnit) const;
    void PaintPlants(Raster& on, Vec2 corner, float pixelsPerUnit) const;
    Spot ToGrid(Vec2 world) const;
    Vec2 ToWorld(Spot grid) const;

    int width, height;
    Vec2 tile;
    std::vector<std::uint8_t> cells;
    bool anyBarren;
    LandLook look;
    struct Inks { // of the look, ready for use
        Ink light, mid, dark, rim, turf, earth[3], shallow, seaNear, seaFar;
    };
    Inks ink;
    std::vector<float> depths; // of the water at the corners of cells: distance to the land
};
