#pragma once
#include "engine/drawing/Raster.h"
#include <algorithm>
#include <cmath>

// Arithmetic of colours and pixels, for the files that paint.

inline Ink All(float value) {
    return Ink{value, value, value, value};
}
inline Ink ToInk(Colour c) {
    return Ink{c.r * c.a, c.g * c.a, c.b * c.a, c.a};
}
// In eight bits for each: blue, green, red and cover.
inline std::uint32_t ToPixel(Ink ink) {
    const Ink q = ink * All(255) + All(0.5f);
    const auto cover = std::uint32_t(std::clamp(q[3], 0.f, 255.f));
    const auto part = [&](int k) { return std::uint32_t(std::clamp(q[k], 0.f, float(cover))); };
    return cover << 24 | part(0) << 16 | part(1) << 8 | part(2);
}
inline void Lay(Ink& below, Ink above) {
    below = above + below * All(1 - above[3]);
}
inline Colour Mix(Colour a, Colour b, float t) {
    return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t, a.a + (b.a - a.a) * t};
}
inline float Unit(float x) {
    return x < 0 ? 0 : x > 1 ? 1 : x;
}
// From 0 at a to 1 at b, without corners.
inline float Smooth(float a, float b, float x) {
    x = Unit((x - a) / (b - a));
    return x * x * (3 - 2 * x);
}
inline float Length(float x, float y) {
    return std::sqrt(x * x + y * y);
}
// From 0 to 1, always the same for the same place.
inline float Chance(int x, int y, int what) {
    auto n = std::uint32_t(x) * 0x9E3779B1u ^ std::uint32_t(y) * 0x85EBCA77u ^ std::uint32_t(what) * 0xC2B2AE3Du;
    n = (n ^ n >> 15) * 0x2C1B3C6Du;
    n = (n ^ n >> 12) * 0x297A2D39u;
    return float((n ^ n >> 15) >> 8) / 16777216.f;
}
// Distance from a box around 0 with round corners.
inline float BoxDistance(float x, float y, float width, float height, float radius) {
    const float u = std::abs(x) - width / 2 + radius, v = std::abs(y) - height / 2 + radius;
    return Length(std::max(u, 0.f), std::max(v, 0.f)) + std::min(std::max(u, v), 0.f) - radius;
}

// Paints what distance(x, y) encloses inside the area with colour(x, y). From one pixel to the next the distance
// changes by one at most, so beside a pixel that is far from the edge, inside or outside, it needn't be asked for.
template <class Distance, class Paint> void Cover(Raster& on, Bounds area, Distance distance, Paint colour) {
    const int left = std::max(0, int(area.Left()) - 1), right = std::min(on.Width(), int(area.Right()) + 2);
    const int top = std::max(0, int(area.Bottom()) - 1), bottom = std::min(on.Height(), int(area.Top()) + 2);
    for (int y = top; y < bottom; ++y) {
        Ink* row = on.Row(y);
        const float py = float(y) + 0.5f;
        for (int x = left; x < right; ++x) {
            const float far = distance(float(x) + 0.5f, py), cover = Unit(0.5f - far);
            const int alike = int(std::min(std::abs(far) - 0.5f, float(right - 1 - x)));
            if (cover > 0 && cover < 1)
                Lay(row[x], ToInk(colour(float(x) + 0.5f, py)) * All(cover));
            else if (cover == 1)
                for (int i = x; i <= x + alike; ++i) Lay(row[i], ToInk(colour(float(i) + 0.5f, py)));
            if (alike > 0) x += alike;
        }
    }
}

// The same as Raster::Blur, of one value for each pixel.
void Blur(Pixels<float>& cover, int width, int height, float radius);
