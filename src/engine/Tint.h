#pragma once
#include <cstdint>
#include <string_view>

struct Colour {
    float r = 1, g = 1, b = 1, a = 1;
    bool operator==(const Colour&) const = default;
    // "#RRGGBB" or "#RRGGBBAA".
    static Colour Hex(std::string_view text);
    Colour Faded(float alpha) const { return {r, g, b, a * alpha}; }
};
// 0xRRGGBB.
constexpr Colour Rgb(std::uint32_t code, float alpha = 1) {
    return {float(code >> 16 & 255) / 255, float(code >> 8 & 255) / 255, float(code & 255) / 255, alpha};
}

// How a picture is recoloured. Each is kept as a copy of its own: tinting while drawing is far too slow.
struct Tint {
    enum class Look : std::uint8_t { Plain, Glow, Locked, Outline }; // merge partner, not possible now, not yet found
    Look look = Look::Plain;
    float grey = 0;  // 0 to 1
    float light = 0; // -1 black, 1 white
    float hue = 0;   // turned by this share of the circle
    Colour colour;
    float amount = 0; // of the colour, 0 to 1
    float round = 0;  // its corners are cut off: from 0, not at all, to 1, a circle
    bool operator==(const Tint&) const = default;
};
