#include "engine/drawing/ImageFile.h"
#include <memory>
#include <SDL2/SDL_image.h>

namespace {
// So large a picture may be that is shown somewhere. A small file can hold one that fills the memory.
constexpr int Largest = 2048;

struct Side {
    int width = 0, height = 0;
};
// What the head of the file says, before anything of it is unpacked: of PNG, JPEG, GIF and WebP.
Side SizeOf(std::string_view bytes) {
    const auto at = [&](std::size_t i) { return i < bytes.size() ? int(std::uint8_t(bytes[i])) : 0; };
    const auto high = [&](std::size_t i) { return at(i) << 8 | at(i + 1); }; // the high byte comes first
    const auto low = [&](std::size_t i) { return at(i) | at(i + 1) << 8; };
    if (bytes.starts_with("\x89PNG") && high(16) == 0 && high(20) == 0) return {high(18), high(22)};
    if (bytes.starts_with("GIF8")) return {low(6), low(8)};
    if (bytes.starts_with("RIFF") && bytes.substr(8, 4) == "WEBP") {
        const std::string_view kind = bytes.substr(12, 4);
        if (kind == "VP8 ") return {low(26) & 0x3FFF, low(28) & 0x3FFF};
        if (kind == "VP8L") return {(low(21) & 0x3FFF) + 1, ((low(22) >> 6 | at(24) << 10) & 0x3FFF) + 1};
        if (kind == "VP8X" && at(26) == 0 && at(29) == 0) return {low(24) + 1, low(27) + 1};
    }
    if (!bytes.starts_with("\xFF\xD8")) return {};
    for (std::size_t i = 2; at(i) == 0xFF;) {
        const int mark = at(i + 1);
        const bool isFrame = mark >= 0xC0 && mark <= 0xCF && mark != 0xC4 && mark != 0xC8 && mark != 0xCC;
        if (isFrame) return {high(i + 7), high(i + 5)};
        i += mark == 0xFF ? 1 : std::size_t(2 + high(i + 2));
    }
    return {};
}
} // namespace

std::optional<Raster> ReadImage(const std::string& bytes) {
    const Side told = SizeOf(bytes);
    if (told.width < 1 || told.height < 1 || told.width > Largest || told.height > Largest) return {};
    using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;
    const Surface read(IMG_Load_RW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), 1), SDL_FreeSurface);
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
