/*
 * Checks texts byte by byte and converts them between UTF-8 and two-byte units. Clean is the base
 * of both conversions: ToUtf16 runs it first, so that its decoding needs no checks, and FromUtf16
 * runs it last. Shorten doesn't call it and just counts the bytes that begin a letter.
 */
#include "foundation/Utf8.h"
#include <algorithm>
#include <cstdint>

namespace {
// How many bytes the letter at the front has, and whether all of them are right.
std::pair<std::size_t, bool> Letter(std::string_view text) {
    const auto first = std::uint8_t(text[0]);
    if (first < 0x80) return {1, true};
    const std::size_t length = first >= 0xF0 ? 4 : first >= 0xE0 ? 3 : 2;
    // 0x80 to 0xBF only continue a letter, 0xC0 and 0xC1 could only begin a longer form of ASCII,
    // and above 0xF4 lies nothing valid.
    if (first < 0xC2 || first > 0xF4) return {1, false};
    // The second byte keeps out what has a shorter form, halves of a pair, and what is too large.
    std::uint8_t low = 0x80, high = 0xBF;
    if (first == 0xE0) low = 0xA0;
    if (first == 0xED) high = 0x9F;
    if (first == 0xF0) low = 0x90;
    if (first == 0xF4) high = 0x8F;
    // The narrowed limits hold for the second byte only. A wrong byte isn't counted, so it is
    // tried again as a first one: E2 82 41 gives one sign for two bytes, then "A".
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

std::string Utf8::ToUtf16(std::string_view text) {
    std::string bytes;
    const auto add = [&](std::uint32_t unit) { (bytes += char(unit & 255)) += char(unit >> 8); };
    const std::string clean = Clean(text);
    for (std::size_t i = 0; i < clean.size();) {
        const auto first = std::uint8_t(clean[i++]);
        int more = first < 0x80 ? 0 : first < 0xE0 ? 1 : first < 0xF0 ? 2 : 3;
        // The mask leaves the letter's own bits: E2 82 AC starts with 2 and becomes 0x20AC.
        std::uint32_t letter = more ? first & (0x3F >> more) : first;
        for (; more > 0; --more) letter = letter << 6 | (std::uint8_t(clean[i++]) & 0x3F);
        if (letter < 0x10000) {
            add(letter);
        } else { // in two halves
            // 0x1F331 becomes D83C DF31. The second half needs no subtraction, since 0x10000
            // doesn't touch the lowest ten bits.
            add(0xD800 + ((letter - 0x10000) >> 10));
            add(0xDC00 + (letter & 0x3FF));
        }
    }
    return bytes;
}

std::string Utf8::Shorten(std::string text, std::size_t letters) {
    std::size_t count = 0;
    for (std::size_t i = 0; i < text.size(); ++i) {
        const bool begins = (std::uint8_t(text[i]) & 0xC0) != 0x80;
        if (!begins || ++count <= letters) continue;
        // Here i is where the first letter too many begins. The cut moves back to a blank only if
        // that is less than half of letters away, in bytes: with 10, "Hello, wonderful" becomes
        // "Hello,…", but "Hello wonderful" becomes "Hello wond…".
        const std::size_t blank = text.rfind(' ', i);
        text.resize(blank != text.npos && blank + letters / 2 > i ? blank : i);
        return text + "…";
    }
    return text;
}

std::string Utf8::FromUtf16(std::string_view bytes) {
    std::string text;
    const auto unit = [&](std::size_t i) -> std::uint32_t {
        // Zero past the end is no second half, so looking ahead from the last unit is allowed.
        return i + 1 < bytes.size() ? std::uint8_t(bytes[i]) | std::uint8_t(bytes[i + 1]) << 8 : 0;
    };
    for (std::size_t i = 0; i + 1 < bytes.size(); i += 2) {
        std::uint32_t letter = unit(i);
        if (letter >> 10 == 0xD800 >> 10 && unit(i + 2) >> 10 == 0xDC00 >> 10) {
            letter = 0x10000 + ((letter & 0x3FF) << 10 | (unit(i + 2) & 0x3FF));
            i += 2;
        }
        const int more = letter < 0x80 ? 0 : letter < 0x800 ? 1 : letter < 0x10000 ? 2 : 3;
        // The cast keeps the low byte: for more = 2 the shift gives 0x1FE0, of which E0 stays.
        text += char(more ? (0xFF00 >> (more + 1)) | (letter >> (6 * more)) : letter);
        for (int left = more; left > 0; --left) text += char(0x80 | ((letter >> (6 * (left - 1))) & 0x3F));
    }
    return Clean(text); // a half without its other one
}
