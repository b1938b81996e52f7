/*
 * Paints strokes into a Bitmap, in the order given. Paint cuts each stroke to what is seen of it
 * and hands it to the way of painting that fits its kind; most of these make or find a row of
 * source pixels and let LayRow put it over what is there. Colours are already multiplied by their
 * cover, so laying one pixel over another is the upper one plus what the lower one has left. Sums
 * are done in 16 bits per channel, several at once, and some loops read up to three pixels too
 * far, for which buffers and bitmaps need spare room.
 */
#include "engine/drawing/Painter.h"
#include "engine/drawing/Ink.h"
#include <cstring>

namespace {
using Bytes4 = std::uint8_t __attribute__((vector_size(4)));
using Words4 = std::uint16_t __attribute__((vector_size(8)));
using Bytes8 = std::uint8_t __attribute__((vector_size(8)));
using Words8 = std::uint16_t __attribute__((vector_size(16)));
using Bytes16 = std::uint8_t __attribute__((vector_size(16)));
using Words16 = std::uint16_t __attribute__((vector_size(32)));

// Divides by 255 without a division. The largest product, 255 * 255 + 128 = 65153, plus its own
// high byte 254 still fits into 16 bits. For 128 and 128: 16384 + 128 = 16512, plus 64 is 16576,
// and the high byte of that is 64, as 64.25 rounded.
template <class Words> Words Times(Words value, Words share) { // of 255, rounded
    const Words product = value * share + 128;
    return (product + (product >> 8)) >> 8;
}
// Widened to 16 bits per channel, since products of two bytes wouldn't fit into eight.
Words4 Load(std::uint32_t pixel) {
    Bytes4 bytes;
    std::memcpy(&bytes, &pixel, 4);
    return __builtin_convertvector(bytes, Words4);
}
// Cuts each channel to its low byte and doesn't stop at 255, so the sums that come here must be in
// range already.
std::uint32_t Store(Words4 words) {
    const Bytes4 bytes = __builtin_convertvector(words, Bytes4);
    std::uint32_t pixel;
    std::memcpy(&pixel, &bytes, 4);
    return pixel;
}
// No channel of above may exceed its cover: then colour plus the rest of below is at most 255 and
// nothing wraps round. A channel of 50 with cover 128 over 200 gives 50 + 100 = 150.
void Lay(std::uint32_t& below, Words4 above) {
    below = Store(above + Times<Words4>(Load(below), 255 - __builtin_shufflevector(above, above, 3, 3, 3, 3)));
}

// Four pixels at a time, with two short ways out: four clear ones change nothing, and four fully
// covering ones are copied. The rest is mixed as in Lay. It neither reads nor writes beyond count.
void LayRow(std::uint32_t* to, const std::uint32_t* from, int count, std::uint8_t alpha) {
    int x = 0;
    for (; x + 4 <= count; x += 4) {
        // Copied by memcpy, as a row may begin at any pixel and needn't be aligned for a vector.
        std::uint64_t pair[2];
        std::memcpy(pair, from + x, 16);
        if ((pair[0] | pair[1]) == 0) continue;
        constexpr std::uint64_t Covers = 0xFF000000FF000000;
        if (alpha == 255 && (pair[0] & pair[1] & Covers) == Covers) {
            std::memcpy(to + x, pair, 16);
            continue;
        }
        Bytes16 bytes, below;
        std::memcpy(&bytes, from + x, 16);
        std::memcpy(&below, to + x, 16);
        Words16 above = __builtin_convertvector(bytes, Words16);
        if (alpha != 255) above = Times<Words16>(above, Words16{} + alpha);
        // Spreads the cover of each pixel over its four channels, so that one multiplication
        // serves all sixteen.
        const Words16 cover =
            __builtin_shufflevector(above, above, 3, 3, 3, 3, 7, 7, 7, 7, 11, 11, 11, 11, 15, 15, 15, 15);
        above += Times<Words16>(__builtin_convertvector(below, Words16), 255 - cover);
        below = __builtin_convertvector(above, Bytes16);
        std::memcpy(to + x, &below, 16);
    }
    // The last one to three pixels go singly, because a block of four would write past the end of
    // the row.
    for (; x < count; ++x)
        if (from[x]) Lay(to[x], alpha == 255 ? Load(from[x]) : Times<Words4>(Load(from[x]), Words4{} + alpha));
}
// An opaque colour replaces what is there, and a colour of 0 leaves it alone; only those between
// have to be mixed.
void FillRow(std::uint32_t* to, std::uint32_t colour, int count) {
    if (colour >> 24 == 255) {
        std::fill(to, to + count, colour);
        return;
    }
    const Words4 above = Load(colour);
    if (colour)
        for (int x = 0; x < count; ++x) Lay(to[x], above);
}

// Which pixel of a box is seen at i, when it is drawn longer than it is.
int Stretched(int i, int length, int drawn, int edge) {
    // Both edges keep their size and all between shows the middle. With length 21, drawn 100 and
    // edge 8, i = 5 gives 5, i = 50 gives 10 and i = 95 gives 16.
    if (i < edge) return i;
    return i >= drawn - edge ? i - drawn + length : length / 2;
}
void PaintBoxed(Bitmap& on, int originX, int originY, const PixelArea& seen, const Stroke& s) {
    const Bitmap& from = *s.picture;
    const int width = s.area.Width(), middle = from.width / 2;
    // Both borders are held within what is seen, so each of the three pieces below can be empty
    // but none gets a negative length.
    const int left = std::clamp(s.area.left + s.edgeX, seen.left, seen.right);
    const int right = std::clamp(s.area.left + width - s.edgeX, left, seen.right);
    for (int y = seen.top; y < seen.bottom; ++y) {
        const std::uint32_t* row = from.Row(Stretched(y - s.area.top, from.height, s.area.Height(), s.edgeY));
        // Moved back by originX, so that it can be indexed with the same x as the areas.
        std::uint32_t* to = on.Row(y - originY) - originX;
        LayRow(to + seen.left, row + (seen.left - s.area.left), left - seen.left, s.alpha);
        FillRow(to + left, s.alpha == 255 ? row[middle] : Store(Times<Words4>(Load(row[middle]), Words4{} + s.alpha)),
                right - left);
        // Counted from the right end of the picture, as Stretched does it for the lower edge.
        LayRow(to + right, row + (right - s.area.left - width + from.width), seen.right - right, s.alpha);
    }
}

// Between two pixels each is mixed with its left neighbour.
void PaintBent(Bitmap& on, int originX, int originY, const PixelArea& seen, const Stroke& s) {
    const Bitmap& from = *s.picture;
    // Read by fours from x and from x + 1, so up to four entries after the last pixel are touched.
    std::vector<std::uint32_t> row(std::size_t(seen.Width() + 5)), moved(row.size());
    for (int y = seen.top; y < seen.bottom; ++y) {
        // The shift grows with the square of the height above the lower border of the area, so the
        // foot hardly moves and the top moves by nearly the whole bend.
        const float height = float(s.area.bottom - 1 - y) / float(from.height), aside = s.bend * height * height;
        // Rounded down, also below zero, so the remaining fraction is never negative: -0.25
        // becomes one whole pixel to the left and 192 / 256 back to the right.
        const int whole = int(std::floor(aside));
        const auto right = std::uint16_t((aside - float(whole)) * 256), left = std::uint16_t(256 - right);
        // The picture stands in the middle of its area before it is moved. A moved row is one
        // pixel longer, as the last one spills over into the next column.
        const int start = s.area.left + (s.area.Width() - from.width) / 2 + whole, first = std::max(start, seen.left);
        const int count = std::min(start + from.width + 1, seen.right) - first;
        if (count <= 0) continue;
        const int before = first - start - 1, // the left neighbour of the first that is seen; there may be none
            begin = std::max(before, 0), end = std::min(before + count + 1, from.width);
        // The buffer still holds the row before. These two places stay unfilled when the picture
        // has no neighbour there, and must then count as clear.
        row.front() = row[std::size_t(count)] = 0;
        std::copy(from.Row(y - s.area.top) + begin, from.Row(y - s.area.top) + end, row.begin() + (begin - before));
        for (int x = 0; x < count; x += 4) {
            Bytes16 beside, here;
            std::memcpy(&beside, row.data() + x, 16);
            std::memcpy(&here, row.data() + x + 1, 16);
            const Words16 sum =
                (__builtin_convertvector(beside, Words16) * right + __builtin_convertvector(here, Words16) * left) >> 8;
            here = __builtin_convertvector(sum, Bytes16);
            std::memcpy(moved.data() + x, &here, 16);
        }
        LayRow(on.Row(y - originY) + first - originX, moved.data(), count, s.alpha);
    }
}

// Four neighbours are mixed by how near they are: when the picture isn't turned, first those above each other, a whole
// row at once, then those beside each other.
void PaintScaled(Bitmap& on, int originX, int originY, PixelArea seen, const Stroke& s) {
    const Bitmap& from = *s.picture;
    const Mapping& m = s.mapping;
    const auto beside = [&](int x) {
        const float u = m.startX + m.acrossX * (float(x) + 0.5f);
        return u < 0 || u >= float(from.width);
    };
    while (!seen.Empty() && beside(seen.left)) ++seen.left;
    while (!seen.Empty() && beside(seen.right - 1)) --seen.right;
    if (seen.Empty()) return;
    struct Place {
        int pixel;
        std::uint16_t left, right; // how much of it, and of its right neighbour
    };
    const auto place = [](float at, int length) -> Place {
        // In 256ths of a pixel, counted from pixel centres, hence the 128. At 2.75 it is 704 - 128
        // = 576: pixel 2 with 192 parts and its right neighbour with 64. The clamp lets border
        // pixels go on for their outer half.
        const int fixed = std::clamp(int(std::floor(at * 256)) - 128, 0, (length - 1) * 256);
        return {fixed >> 8, std::uint16_t(256 - (fixed & 255)), std::uint16_t(fixed & 255)};
    };
    std::vector<Place> places;
    for (int x = seen.left; x < seen.right; ++x)
        places.push_back(place(m.startX + m.acrossX * (float(x) + 0.5f), from.width));
    // The first and last place bound all others only because acrossX is positive, which Paint
    // checks before it calls.
    const int first = places.front().pixel, last = std::min(places.back().pixel + 1, from.width - 1);
    std::vector<std::uint32_t> mixed(std::size_t(last - first + 5)), row(places.size());
    for (int y = seen.top; y < seen.bottom; ++y) {
        const float v = m.startY + m.downY * (float(y) + 0.5f);
        if (v < 0 || v >= float(from.height)) continue;
        const Place down = place(v, from.height);
        const std::uint32_t *upper = from.Row(down.pixel) + first,
                            *lower = from.Row(std::min(down.pixel + 1, from.height - 1)) + first;
        const int count = last - first + 1;
        // May read three pixels past the row. After the last row these are the spare ones at the
        // end of the Bitmap.
        for (int x = 0; x < count; x += 4) {
            Bytes16 a, b;
            std::memcpy(&a, upper + x, 16);
            std::memcpy(&b, lower + x, 16);
            const Words16 sum =
                (__builtin_convertvector(a, Words16) * down.left + __builtin_convertvector(b, Words16) * down.right) >>
                8;
            a = __builtin_convertvector(sum, Bytes16);
            std::memcpy(mixed.data() + x, &a, 16);
        }
        // The pair taken at the last pixel reaches one further, so there must be something to
        // read.
        mixed[std::size_t(count)] = mixed[std::size_t(count - 1)];
        for (std::size_t x = 0; x < places.size(); ++x) {
            const auto [pixel, l, r] = places[x];
            Bytes8 pair;
            // Two neighbours are loaded together, each multiplied by its share, and the two halves
            // added. The shares make 256, so 255 * 256 still fits into 16 bits.
            std::memcpy(&pair, mixed.data() + pixel - first, 8);
            const Words8 shares = __builtin_convertvector(pair, Words8) * Words8{l, l, l, l, r, r, r, r};
            const Words8 other = __builtin_shufflevector(shares, shares, 4, 5, 6, 7, 0, 1, 2, 3);
            const Bytes8 sum = __builtin_convertvector((shares + other) >> 8, Bytes8);
            std::memcpy(&row[x], &sum, 4);
        }
        LayRow(on.Row(y - originY) + seen.left - originX, row.data(), int(row.size()), s.alpha);
    }
}
// For pictures that are turned or mirrored: each pixel of the screen is taken back into the
// picture on its own, and the four pixels around that place are mixed, first beside each other,
// then one above the other.
void PaintMapped(Bitmap& on, int originX, int originY, const PixelArea& seen, const Stroke& s) {
    const Bitmap& from = *s.picture;
    const Mapping& m = s.mapping;
    const float wide = float(from.width), high = float(from.height);
    for (int y = seen.top; y < seen.bottom; ++y) {
        std::uint32_t* to = on.Row(y - originY) - originX;
        const float u0 = m.startX + m.downX * (float(y) + 0.5f), v0 = m.startY + m.downY * (float(y) + 0.5f);
        for (int x = seen.left; x < seen.right; ++x) {
            const float u = u0 + m.acrossX * (float(x) + 0.5f), v = v0 + m.acrossY * (float(x) + 0.5f);
            // Put as a negation, so that a coordinate that isn't a number is left out too.
            if (!(u >= 0 && v >= 0 && u < wide && v < high)) continue;
            const int fixedU = std::max(0, int(u * 256) - 128), fixedV = std::max(0, int(v * 256) - 128);
            const int iu = fixedU >> 8, iv = fixedV >> 8;
            // In the last row and column the missing neighbour is replaced by the pixel itself, so
            // nothing outside the picture is read.
            const std::uint32_t *upper = from.Row(iv) + iu, *lower = iv + 1 < from.height ? upper + from.width : upper;
            const int next = iu + 1 < from.width ? 1 : 0;
            if ((upper[0] | upper[next] | lower[0] | lower[next]) == 0) continue;
            const auto right = std::uint16_t(fixedU & 255), down = std::uint16_t(fixedV & 255);
            const auto left = std::uint16_t(256 - right), up = std::uint16_t(256 - down);
            const Words4 high2 = (Load(upper[0]) * left + Load(upper[next]) * right) >> 8;
            const Words4 low2 = (Load(lower[0]) * left + Load(lower[next]) * right) >> 8;
            Words4 above = (high2 * up + low2 * down) >> 8;
            if (s.alpha != 255) above = Times<Words4>(above, Words4{} + s.alpha);
            Lay(to[x], above);
        }
    }
}
} // namespace

// Areas that don't meet give a right edge left of the left one: 0 to 10 and 20 to 30 make left 20,
// right 10. Ask Empty before using the width.
PixelArea PixelArea::Inside(const PixelArea& o) const {
    return {std::max(left, o.left), std::max(top, o.top), std::min(right, o.right), std::min(bottom, o.bottom)};
}
// An empty area is passed over, or its corners would stretch the result to a place where nothing
// is.
PixelArea PixelArea::Around(const PixelArea& o) const {
    if (Empty()) return o;
    if (o.Empty()) return *this;
    return {std::min(left, o.left), std::min(top, o.top), std::max(right, o.right), std::max(bottom, o.bottom)};
}

// Begins clear. The three further pixels belong to no row, so a count of pixels must come from
// width and height and not from the size of the vector.
Bitmap::Bitmap(int width, int height)
    : width(width), height(height), pixels(std::size_t(width) * std::size_t(height) + 3, 0) {}
Bitmap::Bitmap(const Raster& raster) : Bitmap(raster.Width(), raster.Height()) {
    // Holds until one pixel is found that doesn't cover fully. Paint then knows whether it can
    // copy the rows as they are.
    opaque = true;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            Row(y)[x] = ToPixel(raster.Row(y)[x]);
            opaque = opaque && Row(y)[x] >> 24 == 255;
        }
}

// The area has to lie inside the bitmap, as strokes are cut to the area but not to the bitmap.
// Each kind but Fill needs a picture. Nothing outside the area is written, so calls with separate
// areas can share one bitmap.
void Paint(Bitmap& on, int originX, int originY, const PixelArea& area, const std::vector<Stroke>& strokes) {
    for (const Stroke& s : strokes) {
        const PixelArea seen = s.area.Inside(s.clip).Inside(area);
        const bool isLeftOut = s.picture && s.picture->pixels.empty(); // for lack of memory, or nothing is to be seen
        if (seen.Empty() || isLeftOut) continue;
        switch (s.kind) {
        case Stroke::Kind::Fill:
            for (int y = seen.top; y < seen.bottom; ++y)
                FillRow(on.Row(y - originY) + seen.left - originX, s.colour, seen.Width());
            break;
        case Stroke::Kind::Plain:
            for (int y = seen.top; y < seen.bottom; ++y) {
                std::uint32_t* to = on.Row(y - originY) + seen.left - originX;
                // Read pixel for pixel, without a check against the picture's size: the area of a
                // plain stroke mustn't be larger than its picture.
                const std::uint32_t* from = s.picture->Row(y - s.area.top) + seen.left - s.area.left;
                if (s.picture->opaque && s.alpha == 255)
                    std::memcpy(to, from, std::size_t(seen.Width()) * 4);
                else
                    LayRow(to, from, seen.Width(), s.alpha);
            }
            break;
        case Stroke::Kind::Boxed:
            PaintBoxed(on, originX, originY, seen, s);
            break;
        case Stroke::Kind::Bent:
            PaintBent(on, originX, originY, seen, s);
            break;
        case Stroke::Kind::Mapped:
            // Neither turned nor mirrored, so that a whole row of the screen lies in one row of
            // the picture and its places go from left to right. A negative acrossX takes the
            // slower way.
            if (s.mapping.acrossY == 0 && s.mapping.downX == 0 && s.mapping.acrossX > 0)
                PaintScaled(on, originX, originY, seen, s);
            else
                PaintMapped(on, originX, originY, seen, s);
            break;
        }
    }
}
