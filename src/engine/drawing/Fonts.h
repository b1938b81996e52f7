#pragma once
#include "engine/drawing/Raster.h"
#include <map>
#include <mutex>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

// What a text looks like. Sizes in pixels.
struct Lettering {
    float size = 28;
    Colour colour, rim;
    float rimWidth = 0, drop = 0;
};

// The fonts of the game, and the emoji that its pictures are made of.
class Fonts {
public:
    Fonts();
    ~Fonts();
    Fonts(const Fonts&) = delete;

    // Asked again and again for the same texts.
    float Width(std::string_view text, float size);
    // Its capitals stand in the middle of the height, and around it there is a margin for the rim. The language ("ja",
    // "zh-TW") decides how Chinese characters look.
    Raster Write(std::string_view text, const Lettering& look, std::string_view language);
    static int Margin(const Lettering& look);

    // 136 x 136 pixels, or none. Any thread may ask.
    const Raster* Emoji(const std::string& glyph);
    // Fonts and emoji that were found missing since the last call, each told once.
    std::vector<std::string> TakeMissing();

private:
    enum Face { Latin, Cyrillic, Japanese, Korean, Simplified, Traditional, Emojis, Count };
    struct Run {
        Face face;
        std::string text;
    };
    float Measure(std::string_view text); // at a size of 1
    std::vector<Run> Split(std::string_view text, std::string_view language);
    struct _TTF_Font* Open(Face face, int size, int rim = 0);
    bool Has(Face face, char32_t letter);
    void Missing(const std::string& what);

    std::map<std::tuple<Face, int, int>, struct _TTF_Font*> open;
    std::set<std::string> known;
    std::vector<std::string> missing;
    std::unordered_map<std::string, Raster> emoji;
    std::map<std::string, float, std::less<>> widths;
    std::mutex guard;
};
