#include "engine/drawing/ImageFile.h"
#include <memory>
#include <SDL2/SDL_image.h>

std::optional<Raster> ReadImage(const std::string& bytes) {
    constexpr int largest = 4096;
    using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;
    const Surface read(IMG_Load_RW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), 1), SDL_FreeSurface);
    if (!read || read->w < 1 || read->h < 1 || read->w > largest || read->h > largest) return {};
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
