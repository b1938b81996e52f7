/*
 * Draws random hex digits and shapes them into a version 4 GUID.
 */
#include "foundation/Guid.h"
#include <random>

std::string NewGuid() {
    std::random_device device;
    std::string text;
    for (const int length : {8, 4, 4, 4, 12}) {
        if (!text.empty()) text += '-';
        for (int i = 0; i < length; ++i) text += "0123456789abcdef"[device() % 16];
    }
    // Places 14 and 19 hold the version and variant digits.
    text[14] = '4';
    text[19] = "89ab"[device() % 4];
    return text;
}
