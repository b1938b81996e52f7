#include "engine/drawing/Fonts.h"
#include "engine/Canvas.h"
#include "engine/drawing/Ink.h"
#include "engine/Utf8.h"
#include <fcntl.h>
#include <filesystem>
#include <sys/mman.h>
#include <unistd.h>
#include <utility>

namespace {
constexpr int EmojiSize = 109; // the only one that the font has
constexpr int Measured = 96;   // texts are measured in this size, so that layouts are the same on all screens
constexpr float Capitals = 0.7f;

struct File {
    const char *folder, *name;
    int index;
    // Of one for a single script: its letters, its name for who joins them, and whether they go to the left.
    char32_t first = 0, last = 0;
    const char* script = nullptr;
    bool goesLeft = false;
    bool IsFor(char32_t letter) const { return letter >= first && letter <= last && script; }
};
constexpr File Files[] = {
    {"truetype/quicksand", "Quicksand-Bold.ttf", 0},
    {"truetype/manrope", "Manrope-Bold.ttf", 0},
    {"opentype/noto", "NotoSansCJK-Bold.ttc", 0},
    {"opentype/noto", "NotoSansCJK-Bold.ttc", 1},
    {"opentype/noto", "NotoSansCJK-Bold.ttc", 2},
    {"opentype/noto", "NotoSansCJK-Bold.ttc", 3},
    {"truetype/noto", "NotoColorEmoji.ttf", 0},
    // The game speaks none of these, but players give names to their gardens.
    {"truetype/noto", "NotoSansHebrew-Bold.ttf", 0, 0x590, 0x5FF, "Hebr", true},
    {"truetype/noto", "NotoSansArabic-Bold.ttf", 0, 0x600, 0x77F, "Arab", true},
    {"truetype/noto", "NotoSansDevanagari-Bold.ttf", 0, 0x900, 0x97F, "Deva"},
    {"truetype/noto", "NotoSansThai-Bold.ttf", 0, 0xE00, 0xE7F, "Thai"},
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

char32_t TakeLetter(std::string_view& text) {
    const auto [length, letter] = Utf8::First(text);
    text.remove_prefix(length);
    return letter;
}

// How much of each pixel letters cover.
struct Mask {
    int width, height;
    Pixels<std::uint8_t> pixels;

    Mask(int width, int height) : width(width), height(height), pixels(std::size_t(width) * std::size_t(height)) {}
    void Add(SDL_Surface* drawn, int left, int top) {
        if (!drawn) return;
        for (int y = std::max(0, -top); y < drawn->h && y + top < height; ++y) {
            const auto* from =
                reinterpret_cast<const std::uint32_t*>(static_cast<const char*>(drawn->pixels) + y * drawn->pitch);
            std::uint8_t* to = pixels.data() + (y + top) * width + left;
            for (int x = std::max(0, -left); x < drawn->w && x + left < width; ++x)
                to[x] = std::max(to[x], std::uint8_t(from[x] >> 24));
        }
        SDL_FreeSurface(drawn);
    }
    void Fill(int left, int top, int wide, int high) {
        for (int y = top; y < top + high; ++y) std::fill_n(pixels.begin() + y * width + left, wide, std::uint8_t(160));
    }
    // Of a pixel twice as large.
    float Halved(int x, int y) const {
        if (y < 0 || y + 1 >= height) return 0;
        const std::uint8_t* p = pixels.data() + y * width + 2 * x;
        return float(p[0] + p[1] + p[width] + p[width + 1]) / (4 * 255);
    }
};

using Surface = std::shared_ptr<SDL_Surface>;
// An emoji, in one kind of pixels; none if it wasn't drawn.
Surface Coloured(SDL_Surface* drawn) {
    SDL_Surface* s = drawn ? SDL_ConvertSurfaceFormat(drawn, SDL_PIXELFORMAT_ARGB8888, 0) : nullptr;
    SDL_FreeSurface(drawn);
    return {s, SDL_FreeSurface};
}
// Its colours come multiplied by their cover already.
Raster ToRaster(const Surface& s) {
    if (!s) return {};
    Raster made(s->w, s->h);
    for (int y = 0; y < s->h; ++y) {
        const auto* from = reinterpret_cast<const std::uint32_t*>(static_cast<const char*>(s->pixels) + y * s->pitch);
        for (int x = 0; x < s->w; ++x) {
            const std::uint32_t p = from[x];
            made.Row(y)[x] =
                Ink{float(p >> 16 & 255), float(p >> 8 & 255), float(p & 255), float(p >> 24)} * All(1.f / 255);
        }
    }
    return made;
}
} // namespace

Fonts::Fonts() {
    TTF_Init();
}
Fonts::~Fonts() {
    for (auto& [key, one] : open)
        if (one.font) TTF_CloseFont(one.font);
    for (auto& [path, file] : files)
        if (!file.empty()) munmap(file.data(), file.size());
    TTF_Quit();
}
void Fonts::Missing(const std::string& what) {
    if (known.insert(what).second) missing.push_back(what);
}
std::vector<std::string> Fonts::TakeMissing() {
    const std::lock_guard lock(guard);
    return std::exchange(missing, {});
}

// Each letter is looked up in many places of the file: it lies in memory, once for all sizes. Only what was read of it
// lately takes room there.
std::span<char> Fonts::Load(const std::string& path) {
    const auto [found, fresh] = files.try_emplace(path);
    const int handle = fresh && !path.empty() ? ::open(path.c_str(), O_RDONLY | O_CLOEXEC) : -1;
    if (handle < 0) return found->second;
    const off_t size = lseek(handle, 0, SEEK_END);
    void* const memory = size > 0 ? mmap(nullptr, std::size_t(size), PROT_READ, MAP_PRIVATE, handle, 0) : MAP_FAILED;
    close(handle);
    if (memory != MAP_FAILED) found->second = {static_cast<char*>(memory), std::size_t(size)};
    return found->second;
}

// Each open font holds megabytes. Those that texts are measured with keep their size, as Has() and Split() ask them all
// the time; with the others letters are written, those that have a rim with one of their own.
TTF_Font* Fonts::Open(Face face, int size, int rim) {
    const bool isWritten = rim > 0 || size != (face == Emojis ? EmojiSize : Measured);
    const auto [found, fresh] = open.try_emplace({face, isWritten, rim > 0});
    auto& [font, itsSize, itsRim] = found->second;
    if (fresh) {
        const std::span<char> file = Load(Find(Files[face]));
        if (!file.empty())
            font = TTF_OpenFontIndexRW(SDL_RWFromConstMem(file.data(), int(file.size())), 1, size, Files[face].index);
        if (font) {
            TTF_SetFontHinting(font, face == Emojis ? TTF_HINTING_NONE : TTF_HINTING_LIGHT_SUBPIXEL);
            if (Files[face].script) TTF_SetFontScriptName(font, Files[face].script);
            if (Files[face].goesLeft) TTF_SetFontDirection(font, TTF_DIRECTION_RTL);
        } else
            Missing("The font " + std::string(Files[face].name) + " is missing or broken.");
        itsSize = size;
    }
    if (font && std::exchange(itsSize, size) != size) TTF_SetFontSize(font, size);
    if (font && std::exchange(itsRim, rim) != rim) TTF_SetFontOutline(font, rim);
    return font;
}
void Fonts::ForgetRead() {
    for (const auto& [path, file] : files)
        if (!file.empty()) madvise(file.data(), file.size(), MADV_DONTNEED);
}
bool Fonts::Has(Face face, char32_t letter) {
    TTF_Font* font = Open(face, face == Emojis ? EmojiSize : Measured);
    return font && TTF_GlyphIsProvided32(font, letter);
}

// Quicksand comes first: the emoji font also holds digits. Where it lacks a letter that Manrope has, the whole text
// is in Manrope; it also writes everything where Quicksand isn't installed, so that the player can read so.
std::vector<Fonts::Run> Fonts::Split(std::string_view text, std::string_view language, TextFont font) {
    Face letters = Open(Latin, Measured) ? Latin : Cyrillic;
    for (std::string_view rest = text; !rest.empty();) {
        const char32_t letter = TakeLetter(rest);
        if (letter >= 0x370 && letter < 0x2000 && !Has(Latin, letter) && Has(Cyrillic, letter)) letters = Cyrillic;
    }
    if (const Face other = font == TextFont::Noto ? Simplified : Cyrillic;
        font != TextFont::Own && Open(other, Measured))
        letters = other;
    std::vector<Run> runs;
    for (std::string_view rest = text; !rest.empty();) {
        const std::string_view before = rest;
        const char32_t letter = TakeLetter(rest);
        const bool joins = letter == 0x200D || letter == 0xFE0F;
        Face face = letters;
        if (joins && !runs.empty())
            face = runs.back().face;
        else if (letter >= 0x80 && !Has(letters, letter)) {
            const auto own = std::ranges::find_if(Files, [&](const File& file) { return file.IsFor(letter); });
            if (own != std::end(Files))
                face = Face(own - std::begin(Files));
            else if (letter >= 0xAC00 && letter < 0xD7B0)
                face = Korean;
            else if (letter >= 0x3040 && letter < 0x3100)
                face = Japanese;
            else if (Has(Emojis, letter))
                face = Emojis;
            else if (language == "ja")
                face = Japanese;
            else if (language == "ko")
                face = Korean;
            else
                face = language == "zh-TW" ? Traditional : Simplified;
        }
        // Words that go to the left do so together.
        if (runs.size() > 1 && Files[face].goesLeft && runs[runs.size() - 2].face == face && runs.back().text == " ") {
            runs.pop_back();
            runs.back().text += " ";
        }
        if (runs.empty() || runs.back().face != face) runs.push_back({face, {}});
        runs.back().text += before.substr(0, before.size() - rest.size());
    }
    return runs;
}

float Fonts::Width(std::string_view text, float size) {
    constexpr std::size_t most = 2000;
    const std::lock_guard lock(guard);
    auto found = widths.find(text);
    if (found == widths.end()) {
        if (widths.size() >= most) widths.clear();
        found = widths.emplace(text, Measure(text)).first;
    }
    return found->second * size;
}
float Fonts::Evened(TextFont font) {
    constexpr std::string_view sample = "Everybody in the garden waits for the 12 quickest foxes";
    const std::lock_guard lock(guard);
    const auto [found, isNew] = evened.try_emplace(font, 1.f);
    if (isNew && font != TextFont::Own) found->second = Measure(sample) / Measure(sample, font);
    return found->second;
}
float Fonts::Measure(std::string_view text, TextFont font) {
    float width = 0;
    for (const Run& run : Split(text, "", font)) {
        int w = 0, h = 0;
        TTF_Font* font = Open(run.face, run.face == Emojis ? EmojiSize : Measured);
        if (!font)
            width += float(run.text.size()) * 0.55f;
        else if (TTF_SizeUTF8(font, run.text.c_str(), &w, &h) == 0)
            width += float(w) * (run.face == Emojis ? 1.15f / 128 : 1.f / Measured);
    }
    return width;
}

int Fonts::Margin(const Lettering& look) {
    return int(std::ceil(look.rimWidth + look.drop)) + 2;
}
// Letters are drawn at twice the size and halved: they then stand on half pixels, evenly.
Raster Fonts::Write(std::string_view text, const Lettering& look, std::string_view language) {
    constexpr std::size_t Longest = 600; // no screen is wider, whoever sent the text
    text = text.substr(0, Longest);
    std::unique_lock lock(guard);
    if (++texts % 100 == 0) ForgetRead();
    const auto doubled = [](float pixels) { return int(std::lround(pixels * 2)); };
    const int size = std::max(2, doubled(look.size)), rim = doubled(look.rimWidth), drop = doubled(look.drop);
    const int margin = 2 * Margin(look), capital = int(std::lround(float(size) * Capitals));
    const std::vector<Run> runs = Split(text, language, look.font);
    std::vector<int> widths;
    int width = 0, above = capital, below = 0; // of the base line
    for (const Run& run : runs) {
        int w = int(run.text.size()) * size / 2, h = 0;
        TTF_Font* font = Open(run.face, run.face == Emojis ? EmojiSize : size);
        if (font) TTF_SizeUTF8(font, run.text.c_str(), &w, &h);
        if (run.face == Emojis) w = w * size * 115 / 12800;
        if (font && run.face != Emojis) {
            above = std::max(above, TTF_FontAscent(font));
            below = std::max(below, h - TTF_FontAscent(font));
        }
        widths.push_back(w);
        width += w;
    }
    const int half = (std::max(above - capital / 2, below + capital / 2) + margin + 1) / 2 * 2,
              base = half + capital / 2;
    Mask letters((width + 1) / 2 * 2 + 2 * margin, 2 * half), outline = letters;
    std::vector<std::pair<int, Raster>> coloured;
    int x = margin;
    for (std::size_t i = 0; i < runs.size(); x += widths[i++]) {
        const auto& [face, words] = runs[i];
        TTF_Font* font = Open(face, face == Emojis ? EmojiSize : size);
        const auto write = [&](Mask& on, int wider) { // one that is wider has only its rim
            if (TTF_Font* drawn = Open(face, size, wider))
                on.Add(TTF_RenderUTF8_Blended(drawn, words.c_str(), {255, 255, 255, 255}), x - wider,
                       base - TTF_FontAscent(font) - wider);
        };
        if (face == Emojis) {
            const Raster glyph = ToRaster(Coloured(TTF_RenderUTF8_Blended(font, words.c_str(), {255, 255, 255, 255})));
            coloured.emplace_back(
                x / 2, glyph.Resized(widths[i] / 2, glyph.Height() * widths[i] / 2 / std::max(1, glyph.Width())));
        } else if (font) {
            write(letters, 0);
            if (rim > 0) write(outline, rim);
        } else // without a font a bar as long as the text
            letters.Fill(x, base - capital * 2 / 3, widths[i], capital / 3);
    }
    lock.unlock();

    Raster made(letters.width / 2, letters.height / 2);
    const Ink colour = ToInk(look.colour), dark = ToInk(look.rim);
    const Mask& shadow = rim > 0 ? outline : letters;
    for (int row = 0; row < made.Height(); ++row)
        for (int column = 0; column < made.Width(); ++column) {
            Ink& q = made.Row(row)[column];
            if (drop > 0) q = dark * All(shadow.Halved(column, 2 * row - drop));
            if (rim > 0) Lay(q, dark * All(outline.Halved(column, 2 * row)));
            Lay(q, colour * All(letters.Halved(column, 2 * row)));
        }
    for (const auto& [left, glyph] : coloured) made.Draw(glyph, left, (made.Height() - glyph.Height()) / 2);
    return made;
}

std::optional<Raster> Fonts::Emoji(const std::string& glyph) {
    const Surface drawn = DrawEmoji(glyph);
    if (!drawn) return {};
    Raster made(136, 136);
    made.Draw(ToRaster(drawn), 0, 4);
    return made;
}
Surface Fonts::DrawEmoji(const std::string& glyph) {
    constexpr std::size_t most = 64;
    const std::lock_guard lock(guard);
    const auto known = std::ranges::find(emoji, glyph, [](const auto& kept) { return kept.first; });
    if (known != emoji.end()) {
        std::rotate(emoji.begin(), known, known + 1);
        return emoji.front().second;
    }
    Surface made;
    if (TTF_Font* font = Open(Emojis, EmojiSize)) {
        made = Coloured(TTF_RenderUTF8_Blended(font, glyph.c_str(), {255, 255, 255, 255}));
        TTF_SetFontSize(font, EmojiSize); // makes it forget its own copies, which would come to 17 MB
        // One that is missing draws nothing; a sequence that doesn't join is wider.
        if (made && made->w != 136) made = nullptr;
        if (!made) Missing("The emoji font doesn't draw " + glyph + " as one.");
    }
    emoji.emplace_front(glyph, made);
    if (emoji.size() > most) emoji.pop_back();
    return made;
}
