/*
 * Turns bytes into Base64 text and back, three bytes to four letters. Both directions share one
 * alphabet, from which the reverse table is built at compile time.
 */
#include "foundation/Base64.h"
#include <array>
#include <cstdint>

namespace {
constexpr std::string_view letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
constexpr auto values = [] {
    std::array<std::int8_t, 256> table{};
    // Whatever isn't a letter of the alphabet stays -1, which makes Decode fail, also for "=" in
    // the middle.
    table.fill(-1);
    for (std::size_t i = 0; i < letters.size(); ++i) table[std::uint8_t(letters[i])] = std::int8_t(i);
    return table;
}();
} // namespace

std::string Base64::Encode(std::string_view bytes) {
    std::string text((bytes.size() + 2) / 3 * 4, '=');
    char* out = text.data(); // plain, as all that is saved comes by here every few seconds
    const char *in = bytes.data(), *letter = letters.data();
    for (std::size_t left = bytes.size(); left > 0; in += 3, out += 4) {
        const std::size_t have = std::min<std::size_t>(3, left);
        std::uint32_t group = 0;
        for (std::size_t k = 0; k < 3; ++k) group = group << 8 | (k < have ? std::uint8_t(in[k]) : 0);
        // One letter more than there are bytes; the rest keeps the "=" it was filled with. The
        // single byte 77 gives 19 and 16, thus "TQ==".
        for (std::size_t k = 0; k <= have; ++k) out[k] = letter[group >> (18 - 6 * k) & 63];
        left -= have;
    }
    return text;
}

std::optional<std::string> Base64::Decode(std::string_view text) {
    if (text.size() % 4 != 0) return {};
    for (int i = 0; i < 2 && text.ends_with('='); ++i) text.remove_suffix(1);
    std::string bytes;
    bytes.reserve(text.size() / 4 * 3 + 2);
    std::uint32_t group = 0;
    int bits = 0;
    for (const char letter : text) {
        const int value = values[std::uint8_t(letter)];
        if (value < 0) return {};
        group = group << 6 | std::uint32_t(value);
        bits += 6;
        if (bits < 8) continue;
        bits -= 8;
        // Older bits above the byte are cut off by the cast. For "TQ", 1232 >> 4 is 77 again, and
        // the 4 bits left over are dropped.
        bytes += char(group >> bits);
    }
    return bytes;
}
