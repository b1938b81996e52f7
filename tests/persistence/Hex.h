#pragma once
#include <string>

// Bytes as they are written down in tests.
inline std::string Hex(std::string_view bytes) {
    std::string text;
    for (const char byte : bytes) {
        char pair[3];
        std::snprintf(pair, sizeof pair, "%02x", std::uint8_t(byte));
        text += pair;
    }
    return text;
}
