#pragma once
#include "engine/drawing/Pixels.h"
#include <cstdint>
#include <vector>

class Raster;

// A rectangle of whole pixels, y downwards; its right and lower edge are outside.
struct PixelArea {
    int left = 0, top = 0, right = 0, bottom = 0;
    int Width() const { return right - left; }
    int Height() const { return bottom - top; }
    bool Empty() const { return right <= left || bottom <= top; }
    bool operator==(const PixelArea&) const = default;
    PixelArea Inside(const PixelArea& other) const;
    PixelArea Around(const PixelArea& other) const;
};

// A finished picture: blue, green, red and cover in eight bits each, the colours already multiplied by the cover.
struct Bitmap {
    Bitmap() = default;
    Bitmap(int width, int height);
    Bitmap(const Raster& raster);
    std::uint32_t* Row(int y) { return pixels.data() + std::size_t(y) * std::size_t(width); }
    const std::uint32_t* Row(int y) const { return pixels.data() + std::size_t(y) * std::size_t(width); }

    int width = 0, height = 0;
    bool opaque = false;
    Pixels<std::uint32_t> pixels; // and three more, as they are read by fours
};

// Where a pixel of the screen lies in a picture that is drawn scaled or turned.
struct Mapping {
    float startX = 0, startY = 0, acrossX = 1, acrossY = 0, downX = 0, downY = 1;
};

// One thing to be painted.
struct Stroke {
    enum class Kind : std::uint8_t {
        Fill,
        Plain,
        Boxed, // stretched by repeating the middle column and row; the edges stay as they are
        Bent,  // its rows are moved aside, the more the higher they lie
        Mapped // scaled or turned
    };
    Kind kind = Kind::Fill;
    std::uint8_t alpha = 255;
    PixelArea area; // what it covers
    PixelArea clip; // what of it is seen
    std::uint32_t colour = 0;
    const Bitmap* picture = nullptr;
    std::uint64_t number = 0; // of the picture: no other one ever had it
    int edgeX = 0, edgeY = 0;
    float bend = 0; // how far its uppermost row is moved; the area has room for it on both sides
    Mapping mapping;
};

// Paints the strokes one over the other, inside the area only. The bitmap's first pixel lies at originX, originY.
void Paint(Bitmap& on, int originX, int originY, const PixelArea& area, const std::vector<Stroke>& strokes);
