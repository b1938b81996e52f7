#pragma once
#include <cmath>
#include <compare>

struct Vec2 {
    float x = 0, y = 0;
    bool operator==(const Vec2&) const = default;
    Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
    Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
    Vec2 operator*(float k) const { return {x * k, y * k}; }
    Vec2& operator+=(Vec2 o) { return *this = *this + o; }
    float Length() const { return std::sqrt(x * x + y * y); }
};

struct Vec3 {
    float x = 0, y = 0, z = 0;
    Vec3() = default;
    Vec3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    explicit Vec3(Vec2 v, float z = 0) : x(v.x), y(v.y), z(z) {}
    bool operator==(const Vec3&) const = default;
    Vec3 operator+(Vec3 o) const { return {x + o.x, y + o.y, z + o.z}; }
    Vec3 operator-(Vec3 o) const { return {x - o.x, y - o.y, z - o.z}; }
    Vec3 operator*(float k) const { return {x * k, y * k, z * k}; }
    Vec2 XY() const { return {x, y}; }
};

// A point that knows in which space it lies, so that none is taken for another. y grows upwards in all of them.
template <class Space> struct Point : Vec2 {
    Point() = default;
    Point(float x, float y) : Vec2{x, y} {}
    explicit Point(Vec2 v) : Vec2(v) {}
    bool operator==(const Point&) const = default;
    Point operator+(Vec2 o) const { return Point(x + o.x, y + o.y); }
    Vec2 operator-(Point o) const { return {x - o.x, y - o.y}; }
};
using WorldPoint = Point<struct WorldSpace>;
// Cell (3, 7) covers 3 to 4 and 7 to 8.
using GridPoint = Point<struct GridSpace>;
// The screen is 2 high, its centre is 0. Widgets measure in units of 1080 a screen, below a root scaled by 2/1080.
using UIPoint = Point<struct UISpace>;
// Pixels from the lower left corner of the screen.
using PixelPoint = Point<struct PixelSpace>;

// A rectangle by its centre and half its size.
struct Bounds {
    Vec2 centre, extents;
    bool operator==(const Bounds&) const = default;
    bool Contains(Vec2 p) const {
        return std::abs(p.x - centre.x) <= extents.x && std::abs(p.y - centre.y) <= extents.y;
    }
    float Left() const { return centre.x - extents.x; }
    float Right() const { return centre.x + extents.x; }
    float Bottom() const { return centre.y - extents.y; }
    float Top() const { return centre.y + extents.y; }
    static Bounds Between(Vec2 a, Vec2 b) {
        return {(a + b) * 0.5f, {std::abs(b.x - a.x) / 2, std::abs(b.y - a.y) / 2}};
    }
};
