#pragma once
#include "engine/drawing/Raster.h"
#include <deque>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <SDL2/SDL_ttf.h>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <vector>

enum class TextFont : std::uint8_t;

// What a text looks like. Sizes in pixels.
struct Lettering {
    float size = 28;
    Colour colour, rim;
    float rimWidth = 0, drop = 0;
    TextFont font{};
};

// The fonts of the game, and the emoji that its pictures are made of.
class Fonts {
public:
    Fonts();
    ~Fonts();
    Fonts(const Fonts&) = delete;

    // Asked again and again for the same texts.
    float Width(std::string_view text, float size);
    // The size in which a font takes as much room as the game's own does in a size of 1.
    float Evened(TextFont font);
    // Its capitals stand in the middle of the height, and around it there is a margin for the rim. The language ("ja",
    // "zh-TW") decides how Chinese characters look.
    Raster Write(std::string_view text, const Lettering& look, std::string_view language);
    static int Margin(const Lettering& look);

    // 136 x 136 pixels, or none. Any thread may ask.
    std::optional<Raster> Emoji(const std::string& glyph);
    // Fonts and emoji that were found missing since the last call, each told once.
    std::vector<std::string> TakeMissing();

private:
    enum Face { Latin, Cyrillic, Japanese, Korean, Simplified, Traditional, Emojis, Hebrew, Arabic, Devanagari, Thai };
    struct Run {
        Face face;
        std::string text;
    };
    float Measure(std::string_view text, TextFont font = {}); // at a size of 1
    std::vector<Run> Split(std::string_view text, std::string_view language, TextFont font);
    // Has that size and rim until the next one is asked for.
    TTF_Font* Open(Face face, int size, int rim = 0);
    std::span<char> Load(const std::string& path);
    void ForgetRead();
    bool Has(Face face, char32_t letter);
    void Missing(const std::string& what);
    std::shared_ptr<struct SDL_Surface> DrawEmoji(const std::string& glyph);

    struct Opened {
        TTF_Font* font = nullptr;
        int size = 0, rim = 0;
    };
    std::map<std::tuple<Face, bool, bool>, Opened> open;
    std::map<std::string, std::span<char>> files; // by their paths
    int texts = 0;                                // that were written
    std::set<std::string> known;
    std::vector<std::string> missing;
    std::deque<std::pair<std::string, std::shared_ptr<SDL_Surface>>> emoji; // the latest first
    std::map<std::string, float, std::less<>> widths;
    std::map<TextFont, float> evened;
    std::mutex guard;
};
