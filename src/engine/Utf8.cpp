/*
 * Mends UTF-8, cuts it to a number of letters, and turns it into UTF-16 bytes and back. Clean and
 * ToUtf16 walk along by First, which takes at least one byte of a text that isn't empty, so their
 * loops end. FromUtf16 sends its result through Clean.
 */
#include "engine/Utf8.h"
#include <algorithm>

std::string Utf8::Clean(std::string_view text) {
    if (std::ranges::all_of(text, [](char c) { return std::uint8_t(c) < 0x80; })) return std::string(text);
    std::string clean;
    while (!text.empty()) {
        const auto [length, code] = First(text);
        clean += code == Unreadable ? "\uFFFD" : text.substr(0, length);
        // Of a broken letter only the well-formed start goes, so the byte that broke it is read
        // again as a possible beginning.
        text.remove_prefix(length);
    }
    return clean;
}

std::string Utf8::ToUtf16(std::string_view text) {
    std::string bytes;
    const auto add = [&](std::uint32_t unit) { (bytes += char(unit & 255)) += char(unit >> 8); };
    while (!text.empty()) {
        const auto [length, letter] = First(text);
        text.remove_prefix(length);
        if (letter < 0x10000) {
            add(letter);
        } else { // in two halves
            add(0xD800 + ((letter - 0x10000) >> 10));
            // 0x10000 has no low ten bits, so nothing is subtracted here: 0x1F600 becomes D83D and
            // DE00.
            add(0xDC00 + (letter & 0x3FF));
        }
    }
    return bytes;
}

std::string Utf8::Shorten(std::string text, std::size_t letters) {
    std::size_t count = 0;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (GoesOn(text[i]) || ++count <= letters) continue;
        const std::size_t blank = text.rfind(' ', i);
        // A blank is used only when it is fewer than letters / 2 bytes back: with 10 letters
        // "hello big world" becomes "hello big…".
        text.resize(blank != text.npos && blank + letters / 2 > i ? blank : i);
        return text + "…";
    }
    return text;
}

std::string Utf8::FromUtf16(std::string_view bytes) {
    std::string text;
    const auto unit = [&](std::size_t i) -> std::uint32_t {
        return i + 1 < bytes.size() ? std::uint8_t(bytes[i]) | std::uint8_t(bytes[i + 1]) << 8 : 0;
    };
    for (std::size_t i = 0; i + 1 < bytes.size(); i += 2) {
        std::uint32_t letter = unit(i);
        if (letter >> 10 == 0xD800 >> 10 && unit(i + 2) >> 10 == 0xDC00 >> 10) {
            letter = 0x10000 + ((letter & 0x3FF) << 10 | (unit(i + 2) & 0x3FF));
            i += 2;
        }
        const int more = letter < 0x80 ? 0 : letter < 0x800 ? 1 : letter < 0x10000 ? 2 : 3;
        // The cast keeps the low byte: for more = 1, 0xFF00 >> 2 is 0x3FC0, which leaves C0.
        text += char(more ? (0xFF00 >> (more + 1)) | (letter >> (6 * more)) : letter);
        for (int left = more; left > 0; --left) text += char(0x80 | ((letter >> (6 * (left - 1))) & 0x3F));
    }
    return Clean(text); // a half without its other one
}
