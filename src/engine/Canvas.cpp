/*
 * Reads colours from hex text, and hands text measuring and the language on to the current studio.
 */
#include "engine/Canvas.h"
#include "engine/Studio.h"

Colour Colour::Hex(std::string_view text) {
    if (text.starts_with('#')) text.remove_prefix(1);
    float parts[4] = {1, 1, 1, 1};
    // A pair counts only when both its digits are there: "#FF8000" gives 1, 0.502 and 0, and alpha
    // stays 1.
    for (std::size_t i = 0; i < 4 && 2 * i + 1 < text.size(); ++i) {
        int value = 0;
        for (char c : text.substr(2 * i, 2)) {
            const char* digits = "0123456789abcdef";
            const char* found = std::strchr(digits, std::tolower(static_cast<unsigned char>(c)));
            value = value * 16 + (found && c ? int(found - digits) : 0);
        }
        parts[i] = float(value) / 255;
    }
    return {parts[0], parts[1], parts[2], parts[3]};
}

float Canvas::TextWidth(std::string_view text, float size) {
    return Studio::Current()->fonts.Width(text, size);
}
void Canvas::SetLanguage(const std::string& code) {
    Studio::Current()->language = code;
}
