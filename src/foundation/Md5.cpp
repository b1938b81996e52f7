/*
 * Computes the MD5 sum of a text. CalculateMD5Hash reduces the text to ASCII, pads it to blocks of
 * 64 bytes, lets Mix work them into the state one by one and writes the state as hex digits.
 */
#include "foundation/Md5.h"
#include <array>
#include <bit>
#include <cmath>
#include <cstdint>

namespace {
using State = std::array<std::uint32_t, 4>;

void Mix(State& state, std::string_view block) {
    static constexpr int turns[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};
    std::array<std::uint32_t, 16> words{};
    // Puts four bytes into a word, lowest byte first, whatever the machine's own byte order.
    for (std::size_t i = 0; i < 64; ++i) words[i / 4] |= std::uint32_t(std::uint8_t(block[i])) << i % 4 * 8;
    auto [a, b, c, d] = state;
    for (int i = 0; i < 64; ++i) {
        const int round = i / 16;
        const std::uint32_t mixed[] = {(b & c) | (~b & d), (d & b) | (~d & c), b ^ c ^ d, c ^ (b | ~d)};
        static constexpr int step[4] = {1, 5, 3, 7}, first[4] = {0, 1, 5, 0};
        const auto sine = std::uint32_t(std::int64_t(std::abs(std::sin(i + 1.0)) * 4294967296.0));
        const std::uint32_t sum = a + mixed[round] + sine + words[std::size_t((i * step[round] + first[round]) % 16)];
        a = d;
        d = c;
        c = b;
        b += std::rotl(sum, turns[round][i % 4]);
    }
    state = {state[0] + a, state[1] + b, state[2] + c, state[3] + d};
}
} // namespace

std::string CalculateMD5Hash(std::string_view text) {
    // What isn't ASCII counts as "?".
    std::string bytes;
    // A UTF-8 letter of several bytes gives one "?": its first byte is 0xC0 or more, and those
    // that follow are dropped.
    for (const char c : text) {
        const auto byte = std::uint8_t(c);
        if (byte < 0x80)
            bytes += c;
        else if (byte >= 0xC0)
            bytes += '?';
    }
    const std::uint64_t bits = bytes.size() * 8;
    bytes += '\x80';
    // Leaves room for the 8 length bytes: 55 bytes of text fit into one block, 56 need two.
    bytes.resize((bytes.size() + 8 + 63) / 64 * 64);
    for (std::size_t i = 0; i < 8; ++i) bytes[bytes.size() - 8 + i] = char(bits >> i * 8);

    State state{0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476};
    for (std::size_t at = 0; at < bytes.size(); at += 64) Mix(state, std::string_view(bytes).substr(at, 64));
    // The shifts run 4, 0, 12, 8 and so on, so the lowest byte comes first, with its high digit in
    // front.
    std::string digits;
    for (const std::uint32_t part : state)
        for (int i = 0; i < 8; ++i) digits += "0123456789ABCDEF"[part >> (i ^ 1) * 4 & 15];
    return digits;
}
