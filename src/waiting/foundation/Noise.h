#pragma once
#include <cmath>
#include <cstdint>

// For what wanders by itself and must always take the same way; nothing uses these yet.

// Soft at both ends; the second one also in how its speed changes.
inline float SCurve_Cubic(float t) {
    return t * t * (3 - 2 * t);
}
inline float SCurve_Quintic(float t) {
    return t * t * t * (t * (6 * t - 15) + 10);
}
// The same number always gives the same value between -1 and 1, and its neighbours wholly others.
inline float IntegerNoise(std::int32_t number) {
    const auto n = std::uint32_t(number ^ (number >> 13));
    const std::uint32_t mixed = (n * (n * n * 60493 + 19990303) + 1376312589) & 0x7FFFFFFF;
    return float(1 - double(mixed) / 1073741824);
}
// Goes smoothly from one of them to the next.
inline float CoherentNoise(float x) {
    const float whole = std::floor(x), share = SCurve_Quintic(x - whole);
    return (1 - share) * IntegerNoise(int(whole)) + share * IntegerNoise(int(whole) + 1);
}
// With so many decimals, cut and not rounded: 2.789 with one is 2.7, -2.789 is -2.7.
inline float Truncate(float number, int places) {
    const double scale = std::pow(10, places);
    return float(std::trunc(double(number) * scale) / scale);
}
