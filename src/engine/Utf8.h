#pragma once
#include <cstdint>
#include <string>
#include <string_view>

// Texts are UTF-8 everywhere in the game.
namespace Utf8 {
constexpr char32_t Unreadable = 0xFFFD;
struct Letter {
    std::size_t length; // in bytes
    char32_t code;
};
// The one at the front of a text that isn't empty.
constexpr Letter First(std::string_view text) {
    const auto byte = [&](std::size_t i) { return std::uint8_t(text[i]); };
    const std::uint8_t first = byte(0);
    if (first < 0x80) return {1, first};
    if (first < 0xC2 || first > 0xF4) return {1, Unreadable};
    const std::size_t length = first >= 0xF0 ? 4 : first >= 0xE0 ? 3 : 2;
    // The second byte keeps out what has a shorter form, halves of a pair, and what is too large.
    std::uint8_t low = first == 0xE0 ? 0xA0 : first == 0xF0 ? 0x90 : 0x80;
    std::uint8_t high = first == 0xED ? 0x9F : first == 0xF4 ? 0x8F : 0xBF;
    char32_t code = first & (0x7F >> length);
    for (std::size_t i = 1; i < length; ++i, low = 0x80, high = 0xBF) {
        if (i == text.size() || byte(i) < low || byte(i) > high) return {i, Unreadable};
        code = code << 6 | (byte(i) & 0x3F);
    }
    return {length, code};
}
// Whether a byte belongs to a letter that began before it.
constexpr bool GoesOn(char byte) {
    return (byte & 0xC0) == 0x80;
}

// What isn't UTF-8 becomes the sign for an unreadable letter.
std::string Clean(std::string_view text);
// A text from far away may be longer than its room: so many letters, and "…" for the rest.
std::string Shorten(std::string text, std::size_t letters);
// As other systems keep texts: two bytes for most letters, the low one first. Unreadable letters are cleaned too.
std::string ToUtf16(std::string_view text);
std::string FromUtf16(std::string_view bytes);
} // namespace Utf8
