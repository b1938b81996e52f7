#include "engine/drawing/ImageFile.h"
#include <algorithm>
#include <memory>
#include <SDL2/SDL_image.h>

namespace {
// So large a picture may be that is shown somewhere. A small file can hold one that fills the memory.
constexpr int Largest = 2048;
constexpr int MostScans = 100; // each goes over the whole picture, and takes a few bytes only

struct Side {
    int width = 0, height = 0;
};
using Bytes = std::string_view;
// Behind the end there is nothing but zeros.
int At(Bytes bytes, std::size_t i) {
    return i < bytes.size() ? int(std::uint8_t(bytes[i])) : 0;
}
int High(Bytes bytes, std::size_t i) { // the high byte comes first
    return At(bytes, i) << 8 | At(bytes, i + 1);
}
int Low(Bytes bytes, std::size_t i) {
    return At(bytes, i) | At(bytes, i + 1) << 8;
}

// ---- How large it is, before anything is unpacked. Each looks where the reader of its kind does: a file may hold
// ---- several sizes, and whatever isn't as it should be counts as no picture.

// Texts and the like that come with a picture are packed, too: only what it is made of stays.
Side MeasurePng(std::string& bytes) {
    constexpr std::size_t head = 8, around = 12; // of the file; a part's length, name and sum
    std::string needed = bytes.substr(0, head);
    for (std::size_t i = head; i + around <= bytes.size();) {
        const std::size_t length = around + (std::size_t(High(bytes, i)) << 16 | std::size_t(High(bytes, i + 2)));
        const Bytes part = Bytes(bytes).substr(i, length), name = part.substr(4, 4);
        if ((name[0] & 0x20) == 0 || name == "tRNS") needed += part;
        i += length;
    }
    bytes = std::move(needed);
    return High(bytes, 16) == 0 && High(bytes, 20) == 0 ? Side{High(bytes, 18), High(bytes, 22)} : Side{};
}
Side MeasureJpeg(std::string& bytes) {
    int scans = 0;
    for (std::size_t i = 0; (i = bytes.find("\xFF\xDA", i)) != bytes.npos; i += 2) ++scans;
    for (std::size_t i = 2; scans <= MostScans && At(bytes, i) == 0xFF;) {
        const int mark = At(bytes, i + 1);
        const bool isTable = mark == 0xC4 || mark == 0xCC || mark >= 0xDB;
        if (mark >= 0xC0 && mark <= 0xCF && !isTable) return {High(bytes, i + 7), High(bytes, i + 5)};
        if (!isTable) return {};
        i += mark == 0xFF ? 1 : std::size_t(2 + High(bytes, i + 2));
    }
    return {};
}
Side MeasureWebP(std::string& bytes) {
    const Bytes kind = Bytes(bytes).substr(std::min<std::size_t>(bytes.size(), 8), 8);
    if (kind == "WEBPVP8 ") return {Low(bytes, 26) & 0x3FFF, Low(bytes, 28) & 0x3FFF};
    if (kind == "WEBPVP8L")
        return {(Low(bytes, 21) & 0x3FFF) + 1, ((Low(bytes, 22) >> 6 | At(bytes, 24) << 10) & 0x3FFF) + 1};
    if (kind == "WEBPVP8X" && At(bytes, 26) == 0 && At(bytes, 29) == 0) return {Low(bytes, 24) + 1, Low(bytes, 27) + 1};
    return {};
}

// No others: some readers write beyond their room when a file is damaged.
struct Kind {
    Bytes begins;
    Side (*measure)(std::string& bytes); // and takes out what isn't needed
    SDL_Surface* (*read)(SDL_RWops*);
};
constexpr Kind Kinds[] = {{"\x89PNG\r\n\x1A\n", MeasurePng, IMG_LoadPNG_RW},
                          {"\xFF\xD8", MeasureJpeg, IMG_LoadJPG_RW},
                          {"RIFF", MeasureWebP, IMG_LoadWEBP_RW}};
} // namespace

std::optional<Raster> ReadImage(std::string bytes) {
    const auto kind = std::ranges::find_if(Kinds, [&](const Kind& one) { return bytes.starts_with(one.begins); });
    if (kind == std::end(Kinds)) return {};
    const Side told = kind->measure(bytes);
    if (told.width < 1 || told.height < 1 || told.width > Largest || told.height > Largest) return {};
    using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;
    using File = std::unique_ptr<SDL_RWops, decltype(&SDL_FreeRW)>;
    const File file(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), SDL_FreeRW);
    const Surface read(file ? kind->read(file.get()) : nullptr, SDL_FreeSurface);
    if (!read || read->w != told.width || read->h != told.height) return {};
    const Surface image(SDL_ConvertSurfaceFormat(read.get(), SDL_PIXELFORMAT_RGBA32, 0), SDL_FreeSurface);
    if (!image) return {};
    Raster picture(image->w, image->h);
    for (int y = 0; y < image->h; ++y) {
        const auto* from = static_cast<const unsigned char*>(image->pixels) + std::ptrdiff_t(y) * image->pitch;
        Ink* to = picture.Row(y);
        for (int x = 0; x < image->w; ++x, from += 4) {
            const float cover = float(from[3]) / 255;
            to[x] = Ink{float(from[0]) / 255, float(from[1]) / 255, float(from[2]) / 255, 1} * cover;
        }
    }
    return picture;
}
