#include "engine/drawing/Fonts.h"
#include "engine/drawing/Ink.h"
#include <filesystem>
#include <SDL2/SDL_ttf.h>
#include <utility>

namespace {
constexpr int EmojiSize = 109; // the only one that the font has
constexpr int Measured = 96;   // texts are measured in this size, so that layouts are the same on all screens
constexpr float Capitals = 0.7f;

struct File {
    const char *folder, *name;
    int index;
};
constexpr File Files[] = {
    {"truetype/quicksand", "Quicksand-Bold.ttf", 0}, {"truetype/comfortaa", "Comfortaa-Bold.ttf", 0},
    {"opentype/noto", "NotoSansCJK-Bold.ttc", 0},    {"opentype/noto", "NotoSansCJK-Bold.ttc", 1},
    {"opentype/noto", "NotoSansCJK-Bold.ttc", 2},    {"opentype/noto", "NotoSansCJK-Bold.ttc", 3},
    {"truetype/noto", "NotoColorEmoji.ttf", 0},
};

// Where Debian puts it, else anywhere among the system's fonts.
std::string Find(const File& file) {
    const std::filesystem::path fonts = "/usr/share/fonts", usual = fonts / file.folder / file.name;
    std::error_code error;
    if (std::filesystem::exists(usual, error)) return usual;
    for (std::filesystem::recursive_directory_iterator i(fonts, error), end; !error && i != end; i.increment(error))
        if (i->path().filename() == file.name) return i->path();
    return {};
}

// The next letter, and what it takes of the text; a broken one counts as U+FFFD.
char32_t Next(std::string_view& text) {
    const auto first = static_cast<unsigned char>(text[0]);
    const std::size_t length = first < 0x80   ? 1
                               : first < 0xC0 ? 0
                               : first < 0xE0 ? 2
                               : first < 0xF0 ? 3
                               : first < 0xF8 ? 4
                                              : 0;
    if (length == 0 || length > text.size()) {
        text.remove_prefix(1);
        return 0xFFFD;
    }
    char32_t letter = length == 1 ? first : first & (0x7Fu >> length);
    for (std::size_t i = 1; i < length; ++i) letter = letter << 6 | (static_cast<unsigned char>(text[i]) & 63);
    text.remove_prefix(length);
    return letter;
}

Raster FromSurface(SDL_Surface* drawn) {
    SDL_Surface* s = drawn ? SDL_ConvertSurfaceFormat(drawn, SDL_PIXELFORMAT_ARGB8888, 0) : nullptr;
    SDL_FreeSurface(drawn);
    if (!s) return {};
    Raster made(s->w, s->h);
    for (int y = 0; y < s->h; ++y) {
        const auto* from = reinterpret_cast<const std::uint32_t*>(static_cast<const char*>(s->pixels) + y * s->pitch);
        for (int x = 0; x < s->w; ++x) {
            const std::uint32_t p = from[x];
            const float cover = float(p >> 24) / 255, k = cover / 255;
            made.Row(y)[x] = Ink{float(p >> 16 & 255) * k, float(p >> 8 & 255) * k, float(p & 255) * k, cover};
        }
    }
    SDL_FreeSurface(s);
    return made;
}
} // namespace

Fonts::Fonts() {
    TTF_Init();
}
Fonts::~Fonts() {
    for (auto& [key, font] : open)
        if (font) TTF_CloseFont(font);
    TTF_Quit();
}
void Fonts::Missing(const std::string& what) {
    if (known.insert(what).second) missing.push_back(what);
}
std::vector<std::string> Fonts::TakeMissing() {
    const std::lock_guard lock(guard);
    return std::exchange(missing, {});
}

// Changing size or rim of an open font would empty its glyphs: each has a font of its own.
TTF_Font* Fonts::Open(Face face, int size, int rim) {
    auto [found, fresh] = open.try_emplace({face, size, rim}, nullptr);
    if (!fresh) return found->second;
    const std::string path = Find(Files[face]);
    TTF_Font* font = path.empty() ? nullptr : TTF_OpenFontIndex(path.c_str(), size, Files[face].index);
    if (font) {
        TTF_SetFontHinting(font, TTF_HINTING_NONE);
        if (face == Cyrillic) TTF_SetFontStyle(font, TTF_STYLE_BOLD);
        TTF_SetFontOutline(font, rim);
    } else
        Missing("The font " + std::string(Files[face].name) + " is missing or broken.");
    return found->second = font;
}
bool Fonts::Has(Face face, char32_t letter) {
    TTF_Font* font = Open(face, face == Emojis ? EmojiSize : Measured);
    return font && TTF_GlyphIsProvided32(font, letter);
}

// Quicksand comes first: the emoji font also holds digits. Where it lacks a letter that Comfortaa has, the whole text
// is in Comfortaa.
std::vector<Fonts::Run> Fonts::Split(std::string_view text, std::string_view language) {
    Face letters = Latin;
    for (std::string_view rest = text; !rest.empty();) {
        const char32_t letter = Next(rest);
        if (letter >= 0x370 && letter < 0x2000 && !Has(Latin, letter) && Has(Cyrillic, letter)) letters = Cyrillic;
    }
    std::vector<Run> runs;
    for (std::string_view rest = text; !rest.empty();) {
        const std::string_view before = rest;
        const char32_t letter = Next(rest);
        const bool joins = letter == 0x200D || letter == 0xFE0F;
        Face face = letters;
        if (joins && !runs.empty())
            face = runs.back().face;
        else if (letter >= 0x80 && !Has(letters, letter)) {
            if (letter >= 0xAC00 && letter < 0xD7B0)
                face = Korean;
            else if (letter >= 0x3040 && letter < 0x3100)
                face = Japanese;
            else if (Has(Emojis, letter))
                face = Emojis;
            else
                face = language == "ja"      ? Japanese
                       : language == "ko"    ? Korean
                       : language == "zh-TW" ? Traditional
                                             : Simplified;
        }
        if (runs.empty() || runs.back().face != face) runs.push_back({face, {}});
        runs.back().text += before.substr(0, before.size() - rest.size());
    }
    return runs;
}

float Fonts::Width(std::string_view text, float size) {
    const std::lock_guard lock(guard);
    float width = 0;
    for (const Run& run : Split(text, "")) {
        int w = 0, h = 0;
        TTF_Font* font = Open(run.face, run.face == Emojis ? EmojiSize : Measured);
        if (!font)
            width += float(run.text.size()) * 0.55f;
        else if (TTF_SizeUTF8(font, run.text.c_str(), &w, &h) == 0)
            width += float(w) * (run.face == Emojis ? 1.15f / 128 : 1.f / Measured);
    }
    return width * size;
}

// Letters are drawn at twice the size and halved: they then stand on half pixels, evenly.
int Fonts::Margin(const Lettering& look) {
    return int(std::ceil(look.rimWidth + look.drop)) + 2;
}
Raster Fonts::Write(std::string_view text, const Lettering& look, std::string_view language) {
    const std::lock_guard lock(guard);
    const int size = std::max(2, int(std::lround(look.size * 2))), rim = int(std::lround(look.rimWidth * 2));
    const int drop = int(std::lround(look.drop * 2)), margin = 2 * Margin(look);
    struct Part {
        Raster letters, outline;
        int x, up; // from the start; from the base line to the upper edge
    };
    std::vector<Part> parts;
    const int capital = int(std::lround(float(size) * Capitals));
    int width = 0, above = capital, below = 0;
    for (const Run& run : Split(text, language)) {
        Part part{{}, {}, width, 0};
        if (run.face == Emojis) {
            TTF_Font* font = Open(Emojis, EmojiSize);
            const Raster glyph = FromSurface(TTF_RenderUTF8_Blended(font, run.text.c_str(), {255, 255, 255, 255}));
            const float k = float(size) * 1.15f / 128;
            part.letters = glyph.Resized(int(float(glyph.Width()) * k), int(float(glyph.Height()) * k));
            part.up = capital / 2 + part.letters.Height() / 2;
        } else if (TTF_Font* font = Open(run.face, size)) {
            part.letters = FromSurface(TTF_RenderUTF8_Blended(font, run.text.c_str(), {255, 255, 255, 255}));
            part.up = TTF_FontAscent(font);
            if (rim > 0)
                if (TTF_Font* wide = Open(run.face, size, rim))
                    part.outline = FromSurface(TTF_RenderUTF8_Blended(wide, run.text.c_str(), {255, 255, 255, 255}));
        } else { // no font at all: a bar as long as the text
            part.letters = Raster(int(run.text.size()) * size / 2, capital);
            part.letters.Draw(Figure::Box({float(part.letters.Width()) / 2, float(capital) / 2},
                                          {float(part.letters.Width()), float(capital) / 3}, float(capital)),
                              Colour{1, 1, 1, 0.6f});
            part.up = capital;
        }
        // Colour glyphs keep their colours.
        if (run.face != Emojis) {
            part.letters = part.letters.Silhouette(look.colour, 0);
            if (rim > 0) part.outline = part.outline.Silhouette(look.rim, 0);
        }
        width += part.letters.Width();
        above = std::max(above, part.up);
        below = std::max(below, part.letters.Height() - part.up);
        parts.push_back(std::move(part));
    }
    const int half = (std::max(above - capital / 2, below + capital / 2) + margin + 1) / 2 * 2;
    Raster made(std::max(2, (width + 1) / 2 * 2) + 2 * margin, 2 * half);
    const int base = half + capital / 2;
    if (drop > 0)
        for (const Part& part : parts) {
            const Raster shadow = (rim > 0 ? part.outline : part.letters).Silhouette(look.rim, 0);
            made.Draw(shadow, margin + part.x - rim, base - part.up - rim + drop);
        }
    if (rim > 0)
        for (const Part& part : parts) made.Draw(part.outline, margin + part.x - rim, base - part.up - rim);
    for (const Part& part : parts) made.Draw(part.letters, margin + part.x, base - part.up);

    Raster halved(made.Width() / 2, made.Height() / 2);
    for (int y = 0; y < halved.Height(); ++y)
        for (int x = 0; x < halved.Width(); ++x) {
            const Ink *upper = made.Row(2 * y) + 2 * x, *lower = made.Row(2 * y + 1) + 2 * x;
            halved.Row(y)[x] = (upper[0] + upper[1] + lower[0] + lower[1]) * All(0.25f);
        }
    return halved;
}

const Raster* Fonts::Emoji(const std::string& glyph) {
    const std::lock_guard lock(guard);
    auto [found, fresh] = emoji.try_emplace(glyph);
    if (fresh)
        if (TTF_Font* font = Open(Emojis, EmojiSize)) {
            const Raster drawn = FromSurface(TTF_RenderUTF8_Blended(font, glyph.c_str(), {255, 255, 255, 255}));
            // One that is missing draws nothing; a sequence that doesn't join is wider.
            if (drawn.Width() == 136) {
                found->second = Raster(136, 136);
                found->second.Draw(drawn, 0, 4);
            } else
                Missing("The emoji font doesn't draw " + glyph + " as one.");
        }
    return found->second.Width() > 0 ? &found->second : nullptr;
}
