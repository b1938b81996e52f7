/*
 * Draws, recolours, blurs and resizes pictures whose pixels are four floats: three colours
 * multiplied by the cover, and the cover itself. A Figure tells for a point how far it is from the
 * edge, negative inside, and drawing makes cover from that. Blurring is shared by bare cover
 * values and whole inks, and outlines and enlarging are built on it. Steps that could push a
 * colour above its cover clamp it afterwards, as later laying and recolouring count on that.
 */
#include "engine/drawing/Ink.h"
#include <numbers>
#include <utility>

namespace {
constexpr float Degree = std::numbers::pi_v<float> / 180;

// Takes the nearest point on every edge and compares squares, so only one root is needed. For the
// square from 0 to 10 and the point 4, 3 the upper edge is nearest and the result is -3.
float PolygonDistance(const std::vector<Vec2>& points, float x, float y) {
    float nearest = 1e12f;
    bool inside = false;
    // The previous corner starts out as the last one, which closes the polygon without repeating a
    // point.
    for (std::size_t i = 0, j = points.size() - 1; i < points.size(); j = i++) {
        const Vec2 a = points[i], edge = points[j] - a;
        const float px = x - a.x, py = y - a.y, length = edge.x * edge.x + edge.y * edge.y;
        // Two equal corners in a row make an edge of length 0; it then counts as a single point
        // and nothing is divided by 0.
        const float t = length > 0 ? Unit((px * edge.x + py * edge.y) / length) : 0;
        const float dx = px - edge.x * t, dy = py - edge.y * t;
        nearest = std::min(nearest, dx * dx + dy * dy);
        // Each edge that crosses the height of the point to its right flips inside. The first test
        // also keeps level edges out, so edge.y isn't 0 in the division.
        if ((a.y > y) != (points[j].y > y) && px < edge.x * py / edge.y) inside = !inside;
    }
    return inside ? -std::sqrt(nearest) : std::sqrt(nearest);
}

float Luminance(Ink q) {
    return 0.3f * q[0] + 0.59f * q[1] + 0.11f * q[2];
}

// Three boxes one after the other are nearly a bell. The pixels are inks, or only how much they cover.
template <class Pixel> void BlurPixels(Pixels<Pixel>& pixels, int width, int height, float radius) {
    // The shortest reach is one pixel to each side, which would already be too much for so small a
    // radius.
    if (radius < 0.4f) return;
    // A box is 2 * reach + 1 pixels wide: radius 3 gives reach 2 and boxes of 5. Large radii cost
    // no more time per pixel, as each sum is carried on from its neighbour.
    const int reach = std::max(1, int(std::lround(radius * 0.6f)));
    const Pixel share = Pixel{} + 1.f / float(2 * reach + 1);
    const auto w = std::size_t(width);
    // With room on both sides no pixel is a special case.
    std::vector<Pixel> line(w + 2 * std::size_t(reach) + 1);
    for (int y = 0; y < height; ++y) {
        Pixel* row = pixels.data() + std::size_t(y) * w;
        for (int pass = 0; pass < 3; ++pass) {
            std::copy(row, row + w, line.begin() + reach + 1);
            // The sum starts with the first pixels right of the border. Each step then adds the
            // one that comes into the box and takes away the one that has left it. Beyond the
            // border lies nothing, so cover sinks there.
            Pixel sum{};
            for (int x = 0; x < reach; ++x) sum += line[std::size_t(reach + 1 + x)];
            for (std::size_t x = 0; x < w; ++x) {
                sum += line[x + 2 * std::size_t(reach) + 1] - line[x];
                row[x] = sum * share;
            }
        }
    }
    // Of the rows above only those are kept as they were that are still to be taken away.
    const std::vector<Pixel> nothing(w);
    // A ring of reach + 1 rows. Going down row by row instead of column by column keeps the memory
    // that is touched close together.
    Pixels<Pixel> sums, above(w * std::size_t(reach + 1));
    for (int pass = 0; pass < 3; ++pass) {
        sums.assign(w, Pixel{});
        for (int y = 0; y < std::min(reach, height); ++y)
            for (std::size_t x = 0; x < w; ++x) sums[x] += pixels[std::size_t(y) * w + x];
        // Cleared for each pass, as the ring still holds the last rows of the pass before, and
        // above the picture there is nothing.
        std::ranges::fill(above, Pixel{});
        for (int y = 0; y < height; ++y) {
            const Pixel* in = y + reach < height ? pixels.data() + std::size_t(y + reach) * w : nothing.data();
            Pixel *row = pixels.data() + std::size_t(y) * w, *sum = sums.data();
            // This place holds the row that leaves the box now and takes the current one next.
            // With reach 2, row 5 uses place 2, where row 2 was put.
            Pixel* out = above.data() + std::size_t(y % (reach + 1)) * w;
            for (std::size_t x = 0; x < w; ++x) {
                sum[x] += in[x] - out[x];
                // Has to stand between its neighbours: the old row must be taken away before it is
                // replaced, and the current one kept before it is blurred.
                out[x] = row[x];
                row[x] = sum[x] * share;
            }
        }
    }
}

// Which pixels of a row make one of a row of another length, and how much of each.
struct Share {
    // The first source pixel; the weights belong to it and those after it.
    int from = 0;
    std::vector<float> weights;
};
std::vector<Share> Shares(int from, int to) {
    auto curve = [](float x) { // Catmull-Rom
        x = std::abs(x);
        return x < 1 ? 1.5f * x * x * x - 2.5f * x * x + 1 : x < 2 ? -0.5f * x * x * x + 2.5f * x * x - 4 * x + 2 : 0;
    };
    std::vector<Share> shares(std::size_t(to), Share{});
    // When shrinking, the curve is widened so that every source pixel has a part in the result.
    // From 100 to 25 step is 4 and the curve reaches 8 pixels to each side; when enlarging it
    // stays at 2.
    const float step = float(from) / float(to), wide = std::max(1.f, step);
    for (int i = 0; i < to; ++i) {
        Share& share = shares[std::size_t(i)];
        const float centre = (float(i) + 0.5f) * step;
        const int first = int(std::floor(centre - 2 * wide)), last = int(std::ceil(centre + 2 * wide));
        share.from = std::clamp(first, 0, from - 1);
        share.weights.resize(std::size_t(std::clamp(last, 0, from - 1) - share.from + 1));
        float sum = 0;
        for (int j = first; j <= last; ++j) { // beyond the border its last pixel counts on
            const float weight = curve((float(j) + 0.5f - centre) / wide);
            share.weights[std::size_t(std::clamp(j, 0, from - 1) - share.from)] += weight;
            sum += weight;
        }
        // The curve is only sampled at pixel centres and doesn't add up to exactly 1. Without this
        // an even surface would get stripes.
        for (float& weight : share.weights) weight /= sum;
    }
    return shares;
}
} // namespace

void Blur(Pixels<float>& cover, int width, int height, float radius) {
    BlurPixels(cover, width, height, radius);
}

Colour Fill::At(float height) const {
    // The colours are spread evenly from 0 to 1 and there must be at least one. Of three, a height
    // of 0.75 gives place 1.5, halfway between the second and the third.
    const float place = Unit(height) * float(colours.size() - 1);
    const auto above = std::size_t(place);
    // At height 1 no colour follows, so the last one is taken instead of reading past the end.
    return above + 1 < colours.size() ? Mix(colours[above], colours[above + 1], place - float(above)) : colours.back();
}

Figure Figure::Box(Vec2 centre, Vec2 size, float radius) {
    Figure f;
    f.centre = centre;
    f.size = size;
    // A radius above half the shorter side would make the corners overlap.
    f.radius = std::min(radius, std::min(size.x, size.y) / 2);
    return f;
}
Figure Figure::Ellipse(Vec2 centre, Vec2 size) {
    Figure f = Box(centre, size);
    f.kind = Kind::Ellipse;
    return f;
}
Figure Figure::Ring(Vec2 centre, Vec2 size, float width) {
    Figure f = Box(centre, size);
    f.kind = Kind::Ring;
    // For a ring this field holds the width of the band, not a corner radius.
    f.radius = width;
    return f;
}
Figure Figure::Polygon(std::vector<Vec2> points) {
    // An empty list throws here.
    Vec2 low = points.at(0), high = low;
    for (Vec2 p : points) {
        low = {std::min(low.x, p.x), std::min(low.y, p.y)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y)};
    }
    Figure f = Box((low + high) * 0.5f, high - low);
    f.kind = Kind::Polygon;
    // Stored relative to the centre, because Distance asks with a point that is already relative
    // to it.
    for (Vec2& p : points) p = p - f.centre;
    f.points = std::move(points);
    return f;
}
Figure Figure::Star(Vec2 centre, Vec2 size, int points, float inner) {
    std::vector<Vec2> corners;
    for (int i = 0; i < 2 * points; ++i) {
        // Begins straight up, as y grows downwards, and goes between the outer and the inner
        // corners: five points make ten corners, 36 degrees apart.
        const float angle = std::numbers::pi_v<float> * (float(i) / float(points) - 0.5f), out = i % 2 ? inner : 1;
        corners.push_back({std::cos(angle) * size.x / 2 * out, std::sin(angle) * size.y / 2 * out});
    }
    // Keeps the given centre and size, which Polygon would replace by those of the corners: a star
    // of five reaches less far down than up, so its middle would shift.
    Figure f = Box(centre, size);
    f.kind = Kind::Polygon;
    f.points = std::move(corners);
    return f;
}
Figure Figure::Turned(float degrees) const {
    Figure f = *this;
    // Sets the angle anew: turning twice keeps only the second turn, while growing twice adds up.
    f.sine = std::sin(degrees * Degree);
    f.cosine = std::cos(degrees * Degree);
    return f;
}
Figure Figure::Grown(float pixels) const {
    Figure f = *this;
    f.grown += pixels;
    return f;
}
float Figure::Distance(float x, float y) const {
    // Instead of the figure the point is turned, the other way round, so each kind is measured
    // upright and around 0, 0.
    const float dx = x - centre.x, dy = y - centre.y, u = dx * cosine + dy * sine, v = dy * cosine - dx * sine;
    switch (kind) {
    case Kind::Box:
        return BoxDistance(u, v, size.x, size.y, radius) - grown;
    case Kind::Polygon:
        return PolygonDistance(points, u, v) - grown;
    case Kind::Ring:
        // Squeezed sideways until the ring is a circle as high as size.y, then measured from the
        // middle of the band. At 100 by 100 with width 10 that middle is at 45; a point at 48
        // gives 3 - 5 = -2, inside. The factor keeps narrow rings from getting distances that are
        // too large.
        return (std::abs(Length(u / size.x * size.y, v) - size.y / 2 + radius / 2) - radius / 2) *
                   std::min(1.f, size.x / size.y) -
               grown;
    case Kind::Ellipse:
        break;
    }
    // Exact along the short axis and only near elsewhere: for 100 by 50, a point 60 from the
    // centre on the long axis gives 0.2 * 25 = 5, though it is 10 away from the edge.
    return (Length(u / size.x, v / size.y) * 2 - 1) * std::min(size.x, size.y) / 2 - grown;
}
Bounds Figure::Area() const {
    Vec2 half = size * 0.5f;
    // A turned figure gets half its diagonal in both directions, which holds it at any angle.
    if (sine != 0) half.x = half.y = Length(half.x, half.y);
    // The distance of a flat ellipse is too small at its long ends.
    const float more = kind == Kind::Ellipse && grown > 0 ? grown * std::max(size.x / size.y, size.y / size.x) : grown;
    // One pixel more on each side leaves room for the soft edge. Draw takes it off again when it
    // spreads the colours.
    return {centre, {half.x + more + 1, half.y + more + 1}};
}

// At least one pixel each way, so clamping to width - 1 or height - 1 always finds a pixel.
Raster::Raster(int width, int height)
    : width(std::max(1, width)),
      height(std::max(1, height)),
      pixels(std::size_t(this->width) * std::size_t(this->height), Ink{}) {}

void Raster::Draw(const Figure& figure, const Fill& fill) {
    const Bounds area = figure.Area();
    // The colours run from the upper to the lower edge of the figure itself.
    Draw(figure, fill, area.Bottom() + 1, area.Top() - 1);
}
void Raster::Draw(const Figure& figure, const Fill& fill, float top, float bottom) {
    float row = -1;
    Colour colour;
    Cover(
        *this, figure.Area(), [&](float x, float y) { return figure.Distance(x, y); },
        [&](float, float y) {
            // The colour depends on the height alone, so it is worked out again only when the row
            // changes. Above top and below bottom the end colours go on.
            if (std::exchange(row, y) != y) colour = fill.At((y - top) / (bottom - top));
            return colour;
        });
}
void Raster::Draw(const Raster& picture, int left, int top, float alpha) {
    // Starts behind what juts out at the top: with top at -3, row 3 of the picture is the first
    // one drawn. The columns do the same.
    for (int y = std::max(0, -top); y < picture.height && y + top < height; ++y) {
        const Ink* from = picture.Row(y);
        Ink* to = Row(y + top) + left;
        for (int x = std::max(0, -left); x < picture.width && x + left < width; ++x)
            if (from[x][3] > 0) Lay(to[x], from[x] * All(alpha));
    }
}
void Raster::DrawInside(const Raster& picture, int left, int top) {
    for (int y = std::max(0, -top); y < picture.height && y + top < height; ++y) {
        const Ink* from = picture.Row(y);
        Ink* to = Row(y + top) + left;
        // What is already there limits the picture: where half is covered it counts half, and
        // where nothing is it leaves no trace.
        for (int x = std::max(0, -left); x < picture.width && x + left < width; ++x)
            if (from[x][3] > 0) Lay(to[x], from[x] * All(to[x][3]));
    }
}
void Raster::DrawTurned(const Raster& picture, Vec2 centre, float degrees, bool flipped, float alpha) {
    // Half the diagonal holds the picture at any angle, and two more pixels its soft rim.
    const float w = float(picture.width), h = float(picture.height), reach = Length(w, h) / 2 + 2;
    const float sine = std::sin(degrees * Degree), cosine = std::cos(degrees * Degree);
    const int top = std::max(0, int(centre.y - reach)), bottom = std::min(height, int(centre.y + reach) + 1);
    const int left = std::max(0, int(centre.x - reach)), right = std::min(width, int(centre.x + reach) + 1);
    for (int y = top; y < bottom; ++y)
        for (int x = left; x < right; ++x) {
            const float dx = float(x) + 0.5f - centre.x, dy = float(y) + 0.5f - centre.y;
            const float across = dx * cosine + dy * sine;
            // Mirrored along the picture's own width, before the turn. Half a pixel is taken off
            // so that whole numbers fall on pixel centres.
            const float u = (flipped ? -across : across) + w / 2 - 0.5f, v = dy * cosine - dx * sine + h / 2 - 0.5f;
            const int iu = int(std::floor(u)), iv = int(std::floor(v));
            // One pixel outside is still let in, where the border fades out: at u = -0.25 the
            // first column counts three quarters and the missing one nothing.
            if (iu < -1 || iv < -1 || iu >= picture.width || iv >= picture.height) continue;
            const float fu = u - float(iu), fv = v - float(iv);
            Ink sum{};
            for (int j = 0; j < 2; ++j)
                for (int i = 0; i < 2; ++i)
                    if (iu + i >= 0 && iv + j >= 0 && iu + i < picture.width && iv + j < picture.height)
                        sum += picture.Row(iv + j)[iu + i] * All((i ? fu : 1 - fu) * (j ? fv : 1 - fv));
            if (sum[3] > 0) Lay(Row(y)[x], sum * All(alpha));
        }
}

void Raster::Blur(float radius) {
    BlurPixels(pixels, width, height, radius);
    // Adding and taking away leaves a trace below nothing.
    for (Ink& q : pixels)
        for (int k = 0; k < 4; ++k)
            if (q[k] < 1e-5f) q[k] = 0;
}

void Raster::Recolour(const Tint& tint) {
    const float turn = tint.hue * 2 * std::numbers::pi_v<float>, sine = std::sin(turn), cosine = std::cos(turn);
    // A turn of the colour space that leaves greys alone, since each row of factors adds up to 1.
    // With hue at a third, third and side are both 0.5: red becomes green, green becomes blue and
    // blue becomes red.
    const float third = (1 - cosine) / 3, side = sine * 0.57735f;
    const float aim[3] = {tint.colour.r, tint.colour.g, tint.colour.b};
    for (Ink& q : pixels) {
        const float cover = q[3];
        if (cover <= 0) continue;
        if (tint.hue != 0) { // around the axis of the greys
            const float r = q[0], g = q[1], b = q[2];
            q[0] = r * (cosine + third) + g * (third - side) + b * (third + side);
            q[1] = r * (third + side) + g * (cosine + third) + b * (third - side);
            q[2] = r * (third - side) + g * (third + side) + b * (cosine + third);
        }
        // Grey still has the cover in it; light is the brightness without it, so half-covered
        // pixels are shaded like full ones.
        const float grey = Luminance(q), light = grey / cover;
        for (int k = 0; k < 3; ++k) {
            float value = q[k] + (grey - q[k]) * tint.grey;
            if (tint.amount > 0) {
                constexpr float Middle = 0.58f;
                // Keeps the shading while it takes on the colour: at light 0 it is 0.3 of it, at
                // 0.58 the colour itself, and at 0.79 halfway to white.
                const float aimed = light < Middle ? aim[k] * (0.3f + 0.7f * light / Middle)
                                                   : aim[k] + (1 - aim[k]) * (light - Middle) / (1 - Middle);
                value += (aimed * cover - value) * tint.amount;
            }
            // Above 0 it goes towards white, which under this cover is the cover itself; below 0
            // towards black, reached at -1.
            value += tint.light > 0 ? (cover - value) * tint.light : value * tint.light;
            // The turn of the hue can leave the range, and no colour may be above its cover or
            // below 0.
            q[k] = std::clamp(value, 0.f, cover);
        }
    }
}
void Raster::Fade(float alpha) {
    for (Ink& q : pixels) q *= All(alpha);
}

Raster Raster::Silhouette(Colour colour, float grow, float blur) const {
    Pixels<float> cover(pixels.size());
    for (std::size_t i = 0; i < cover.size(); ++i) cover[i] = pixels[i][3];
    if (grow > 0) {
        // Blurred and then made steep: cover below about 0.05 vanishes and from about 0.245 on it
        // is full. As a straight edge lies near 0.5 after the blur, the outline moves outwards.
        // The size stays, so what grows past the border is cut off.
        BlurPixels(cover, width, height, grow * 1.6f);
        for (float& c : cover) c = Unit(c * 5.1f - 0.25f);
    }
    BlurPixels(cover, width, height, blur);
    Raster made(width, height);
    const Ink ink = ToInk(colour);
    for (std::size_t i = 0; i < cover.size(); ++i)
        if (cover[i] > 1e-5f) made.pixels[i] = ink * All(cover[i]);
    return made;
}
Raster Raster::Mirrored() const {
    Raster made = *this;
    for (int y = 0; y < height; ++y) std::reverse(made.Row(y), made.Row(y) + width);
    return made;
}
Raster Raster::Resized(int w, int h) const {
    w = std::max(1, w);
    h = std::max(1, h);
    if (w == width && h == height) return *this;
    const auto across = Shares(width, w), down = Shares(height, h);
    // First across, then down, so each pixel needs the weights of one row and one column and not
    // of a whole square.
    Raster narrow(w, height), made(w, h);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < w; ++x) {
            const Share& share = across[std::size_t(x)];
            const Ink* from = Row(y) + share.from;
            Ink sum{};
            for (float weight : share.weights) sum += *from++ * All(weight);
            narrow.Row(y)[x] = sum;
        }
    for (int y = 0; y < h; ++y) {
        const Share& share = down[std::size_t(y)];
        Ink* to = made.Row(y);
        for (std::size_t i = 0; i < share.weights.size(); ++i) {
            const Ink* from = narrow.Row(share.from + int(i));
            for (int x = 0; x < w; ++x) to[x] += from[x] * All(share.weights[i]);
        }
        for (int x = 0; x < w; ++x) { // the curve swings over at hard edges
            // The cover must be put right first, as it is the upper limit for the colours.
            to[x][3] = Unit(to[x][3]);
            for (int k = 0; k < 3; ++k) to[x][k] = std::clamp(to[x][k], 0.f, to[x][3]);
        }
    }
    return made;
}

// Each pixel goes a step towards its darker or lighter neighbour, whichever side of the edge it is on.
void Raster::Sharpen(int times) {
    // Every step reads the unchanged picture and writes into the other one. Written in place, a
    // pixel would see neighbours that have already moved.
    Raster next = *this;
    auto weigh = [](Ink q) { return 0.3f * q[0] + 0.6f * q[1] + 0.1f * q[2] + q[3]; };
    for (int n = 0; n < times; ++n) {
        for (int y = 0; y < height; ++y) {
            const Ink *row = Row(y), *above = Row(std::max(y - 1, 0)), *below = Row(std::min(y + 1, height - 1));
            for (int x = 0; x < width; ++x) {
                const Ink here = row[x];
                const Ink around[] = {row[std::max(x - 1, 0)], row[std::min(x + 1, width - 1)], above[x], below[x]};
                // Above 0 the pixel is lower than its surroundings and goes to the lowest
                // neighbour, below 0 to the highest. In a run of 0, 0.2, 0.8, 1 the middle two
                // become 0.12 and 0.88, so the edge gets steeper.
                const float bend = weigh(around[0] + around[1] + around[2] + around[3] - here * All(4));
                Ink aim = here;
                // Where it is nearly even nothing moves, otherwise faint differences would be
                // drawn out into spots.
                if (std::abs(bend) >= 0.002f)
                    for (Ink q : around)
                        if (bend > 0 ? weigh(q) < weigh(aim) : weigh(q) > weigh(aim)) aim = q;
                next.Row(y)[x] = here + All(0.4f) * (aim - here);
            }
        }
        std::swap(pixels, next.pixels);
    }
}
// Smoothed first, then each edge snaps back. Colour and cover go apart, the colour drawn out beyond the edge first:
// else dark dashes run along it.
Raster Raster::Enlarged(int w, int h) const {
    const float times = float(w) / float(width);
    // For a small change the resampling alone will do. Only the widths are compared.
    if (times < 1.45f) return Resized(w, h);
    Raster solid = *this, cover = *this, colour = *this;
    // Soft edge pixels are left out as sources of colour; they get theirs from the solid ones
    // nearby.
    for (Ink& q : solid.pixels)
        if (q[3] < 0.9f) q = Ink{};
    Raster wide = solid;
    wide.Blur(2);
    Raster wider = wide;
    wider.Blur(8);
    for (std::size_t i = 0; i < pixels.size(); ++i) {
        // Close to solid pixels the narrow blur gives the nearer colour; further out it has faded
        // away and the wide one takes over.
        const Ink around = wide.pixels[i][3] > 0.02f ? wide.pixels[i] : wider.pixels[i];
        const Ink q = solid.pixels[i][3] > 0 ? solid.pixels[i] : around;
        // Dividing by the cover brings back the full colour, which a blur towards nothing has
        // weakened.
        colour.pixels[i] = q[3] > 1e-4f ? q / All(q[3]) : Ink{};
        colour.pixels[i][3] = 1;
        // The cover goes into all four channels, so that Sharpen, which weighs colour and cover
        // together, follows it.
        cover.pixels[i] = All(pixels[i][3]);
    }
    // The wider the blur after enlarging, the more steps the edge needs to become steep again: 10
    // at double size.
    const int steps = int(std::lround(times * 5));
    for (Raster* part : {&cover, &colour}) {
        *part = part->Resized(w, h);
        part->Blur(times * 0.5f);
        part->Sharpen(steps);
        part->Blur(0.5f);
    }
    for (std::size_t i = 0; i < colour.pixels.size(); ++i) {
        const float k = Smooth(0.12f, 0.88f, cover.pixels[i][3]);
        Ink& q = colour.pixels[i];
        // Puts the two together again: full colours, multiplied by the new cover.
        q = Ink{Unit(q[0]) * k, Unit(q[1]) * k, Unit(q[2]) * k, k};
    }
    return colour;
}
