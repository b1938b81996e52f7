#include "foundation/Utf8.h"
#include <algorithm>
#include <cstdint>

namespace {
// How many bytes the letter at the front has, and whether all of them are right.
std::pair<std::size_t, bool> Letter(std::string_view text) {
    const auto first = std::uint8_t(text[0]);
    if (first < 0x80) return {1, true};
    const std::size_t length = first >= 0xF0 ? 4 : first >= 0xE0 ? 3 : 2;
    if (first < 0xC2 || first > 0xF4) return {1, false};
    // The second byte keeps out what has a shorter form, halves of a pair, and what is too large.
    std::uint8_t low = 0x80, high = 0xBF;
    if (first == 0xE0) low = 0xA0;
    if (first == 0xED) high = 0x9F;
    if (first == 0xF0) low = 0x90;
    if (first == 0xF4) high = 0x8F;
    for (std::size_t i = 1; i < length; ++i, low = 0x80, high = 0xBF)
        if (i == text.size() || std::uint8_t(text[i]) < low || std::uint8_t(text[i]) > high) return {i, false};
    return {length, true};
}
} // namespace

std::string Utf8::Clean(std::string_view text) {
    if (std::ranges::all_of(text, [](char c) { return std::uint8_t(c) < 0x80; })) return std::string(text);
    std::string clean;
    while (!text.empty()) {
        const auto [length, right] = Letter(text);
        clean += right ? text.substr(0, length) : "\xEF\xBF\xBD";
        text.remove_prefix(length);
    }
    return clean;
}
