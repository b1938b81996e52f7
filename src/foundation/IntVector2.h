/*
 * Holds a pair of ints that can be added, subtracted, compared and used as a key in hashed
 * containers.
 */
#pragma once
#include <cstdint>
#include <functional>
#include <string>

// Two whole numbers: a cell, a size in cells.
struct IntVector2 {
    int x = 0, y = 0;
    bool operator==(const IntVector2&) const = default;
    IntVector2 operator+(IntVector2 o) const { return {x + o.x, y + o.y}; }
    IntVector2 operator-(IntVector2 o) const { return {x - o.x, y - o.y}; }
    std::string ToString() const { return "[" + std::to_string(x) + "," + std::to_string(y) + "]"; }
};

template <> struct std::hash<IntVector2> {
    std::size_t operator()(IntVector2 v) const {
        // x fills the upper 32 bits, y the lower. Without the unsigned cast a y of -1 would set
        // the upper bits too and wipe out x.
        return std::hash<std::int64_t>()(std::int64_t(v.x) << 32 | std::uint32_t(v.y));
    }
};
