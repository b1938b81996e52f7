/*
 * Paints a map of square cells as slanted ground with cliffs and water, each pixel worked out from
 * distances and chance. The constructor prepares the inks of every look and the depth of the water
 * at the corners of the grid. Paint then goes block by block: PaintBlock turns pixels into places
 * on the grid, and where land and water meet, Look chooses between Meadow, Cliff and Water. Shapes
 * rest on signed distances in cells, positive inside, which Border finds from the four cells
 * around the nearest corner. Inks are already multiplied by their cover, so they can be blended
 * and averaged as they are.
 */
#include "engine/drawing/Land.h"
#include "engine/drawing/Ink.h"
#include <utility>

namespace {
constexpr float Round = Land::Round;
constexpr int Block = 16; // pixels of a side
constexpr int Sea = 14;   // cells of water around the map whose depth is known

Ink Opaque(std::uint32_t rgb) {
    return ToInk(Rgb(rgb));
}
Ink Blend(Ink a, Ink b, float t) {
    return a + (b - a) * All(t);
}

// Chance without corners.
float Clouds(float x, float y, int what) {
    // Rounding down, not towards zero, carries the pattern on below 0: -0.3 lies in cell -1, at
    // 0.7 of its width. Neighbouring cells ask Chance for the same corners, so nothing jumps
    // between them. The result stays between 0 and 1.
    const float fx = std::floor(x), fy = std::floor(y);
    const int ix = int(fx), iy = int(fy);
    const float u = Smooth(0, 1, x - fx), v = Smooth(0, 1, y - fy);
    const float low = Chance(ix, iy, what) * (1 - u) + Chance(ix + 1, iy, what) * u;
    const float high = Chance(ix, iy + 1, what) * (1 - u) + Chance(ix + 1, iy + 1, what) * u;
    return low * (1 - v) + high * v;
}

Ink WithoutColours(Ink grass) {
    // Black becomes 0.24 and white 0.24 + 0.72 = 0.96, so the result is never quite dark nor quite
    // white. Blue is lowered the most, which leaves the grey a little warm.
    const float light = 0.24f + 0.72f * (0.3f * grass[0] + 0.6f * grass[1] + 0.1f * grass[2]);
    return {light, light * 0.985f, light * 0.93f, 1};
}

// Distance from the edge of a quarter with a round corner.
float Quarter(float u, float v) {
    // The arc counts only within Round of both sides. At the sharp corner, u = v = 0, the result
    // is Round - 1.414 * Round, which is negative: the tip is cut off.
    const float a = Round - u, b = Round - v;
    return a > 0 && b > 0 ? Round - Length(a, b) : std::min(u, v);
}
// Distance from the border of some of the four cells around a point, positive inside. Bits from the cell to the upper
// right, against the clock.
float Border(int cells, float u, float v) {
    // Quarter knows only the quarter where u and v are positive, so the signs are turned for the
    // others: number 1, the upper left, takes (-u, v).
    const auto quarter = [&](int which) { return Quarter(which == 0 || which == 3 ? u : -u, which < 2 ? v : -v); };
    switch (cells) {
    case 0:
        // Callers measure from the nearest corner, so u and v are half a cell at most. With four
        // cells alike, 0.5 stands for that far or farther.
        return -0.5f;
    case 15:
        return 0.5f;
    case 1:
    case 2:
    case 4:
    case 8:
        // The place of the only bit is the number of the quarter: 4 gives 2, the lower left.
        return quarter(__builtin_ctz(unsigned(cells)));
    case 3:
        return v;
    case 6:
        return -u;
    case 12:
        return -v;
    case 9:
        return u;
    case 5:
        // Two cells that touch at a corner only. The larger distance joins both, but as each is
        // rounded off, a gap stays between them.
        return std::max(quarter(0), quarter(2));
    case 10:
        return std::max(quarter(1), quarter(3));
    default:
        // Three cells are everything but the missing one. For 7 that is bit 3, the lower right;
        // the minus turns its inside out, so the inner corner becomes round as well.
        return -quarter(__builtin_ctz(unsigned(~cells & 15)));
    }
}
} // namespace

// The factor on seaFar lowers its cover, too. Whoever paints with the sea has to set the cover
// back to 1, as Water and PaintBlock do.
Land::Inks::Inks(const LandLook& look)
    : light(Opaque(look.light)),
      mid(Opaque(look.mid)),
      dark(Opaque(look.dark)),
      rim(Opaque(look.rim)),
      turf(Opaque(look.turf)),
      earth{Opaque(look.earth[0]), Opaque(look.earth[1]), Opaque(look.earth[2])},
      shallow(Opaque(look.waterShallow)),
      seaNear(Blend(Opaque(look.waterDeep), Opaque(look.waterShallow), 0.1f)),
      seaFar(Opaque(look.waterDeep) * All(0.93f)) {}

// Cells come row by row: 0 is water, and the bit of value 2 marks barren land. At least one look
// is needed, as the water takes its colours from the first, and a cell's kind is the place of its
// look. Members are set up in the order of their declaration, so cells must be declared before
// anyBarren and looks before inks.
Land::Land(int width, int height, std::vector<std::uint8_t> cells, Vec2 tile, std::vector<LandLook> looks,
           std::vector<std::uint8_t> kinds, Around around)
    : width(width),
      height(height),
      around(around),
      tile(tile),
      cells(std::move(cells)),
      kinds(std::move(kinds)),
      anyBarren(std::ranges::any_of(this->cells, [](std::uint8_t cell) { return cell & 2; })),
      looks(std::move(looks)),
      inks(this->looks.begin(), this->looks.end()) {
    // Two walks over the corners, forth and back, spread the distance to the land.
    const int across = width + 1 + 2 * Sea, down = height + 1 + 2 * Sea;
    // Every corner starts with the greatest depth, so water farther than that from land keeps 14.
    depths.assign(std::size_t(across) * std::size_t(down), float(Sea));
    const auto at = [&](int x, int y) -> float& { return depths[std::size_t(y * across + x)]; };
    const auto near = [&](int x, int y, int dx, int dy, float far) {
        if (x + dx >= 0 && x + dx < across && y + dy >= 0 && y + dy < down)
            at(x, y) = std::min(at(x, y), at(x + dx, y + dy) + far);
    };
    for (int y = 0; y < down; ++y)
        for (int x = 0; x < across; ++x) {
            const int i = x - Sea, j = y - Sea;
            // Corner (i, j) is shared by these four cells; if one of them is land, the depth is 0.
            if (At(i, j) || At(i - 1, j) || At(i, j - 1) || At(i - 1, j - 1)) at(x, y) = 0;
            // The way forth asks only neighbours that it has already visited; the way back asks
            // the other four. Two corners aside and one down cost 1 + 1.414 = 2.414, a little more
            // than the true 2.236.
            near(x, y, -1, 0, 1), near(x, y, 0, -1, 1), near(x, y, -1, -1, 1.414f), near(x, y, 1, -1, 1.414f);
        }
    for (int y = down - 1; y >= 0; --y)
        for (int x = across - 1; x >= 0; --x)
            near(x, y, 1, 0, 1), near(x, y, 0, 1, 1), near(x, y, 1, 1, 1.414f), near(x, y, -1, 1, 1.414f);
    if (std::ranges::any_of(this->looks, &LandLook::fence)) BuildBridges();
}

// Everything beyond the map counts as water, so neighbours can be asked for without checking the
// range first.
bool Land::At(int x, int y) const {
    return x >= 0 && y >= 0 && x < width && y < height && cells[std::size_t(y * width + x)];
}
bool Land::IsBarren(int x, int y) const {
    return At(x, y) && cells[std::size_t(y * width + x)] & 2;
}
Land::Patch Land::PatchAt(Spot at) const {
    if (inks.size() == 1) return {0, 0.5f, 0};
    const float cx = std::round(at.x), cy = std::round(at.y);
    const int i = int(cx), j = int(cy);
    const auto kindOf = [this](int x, int y) { return At(x, y) ? KindAt(x, y) : -1; };
    // In the order of Border's bits. -1 is water.
    const std::array<int, 4> around{kindOf(i, j), kindOf(i - 1, j), kindOf(i - 1, j - 1), kindOf(i, j - 1)};
    int best = -1, next = -1;
    float inside = -1, nextInside = -1;
    for (const int kind : around) {
        if (kind < 0 || kind == best || kind == next) continue;
        int cells = 0; // what is water belongs to all of them
        for (int k = 0; k < 4; ++k) cells |= (around[std::size_t(k)] < 0 || around[std::size_t(k)] == kind) << k;
        // Nothing but this kind and water is near, so it is its own neighbour.
        if (cells == 15) return {kind, 0.5f, kind};
        const float here = Border(cells, at.x - cx, at.y - cy);
        if (here > inside) {
            next = std::exchange(best, kind);
            // The former best moves to second place together with its distance.
            nextInside = std::exchange(inside, here);
        } else if (here > nextInside) {
            next = kind;
            nextInside = here;
        }
    }
    // Only water around: the first look steps in, so that the result can still serve as an index.
    if (best < 0) return {0, 0.5f, 0};
    // Halfway between the two, also where both reach out over the shore.
    return {best, (inside - nextInside) / 2, next};
}
// Up in the world adds the same to x and y; to the right adds to x and takes from y. Look counts
// on this when it climbs the screen. ToWorld is the exact reverse, and the world's 0 is the grid's
// (0, height).
Land::Spot Land::ToGrid(Vec2 w) const {
    return {w.y / tile.y + w.x / tile.x, w.y / tile.y - w.x / tile.x + float(height)};
}
Vec2 Land::ToWorld(Spot g) const {
    return {(g.x - g.y + float(height)) * tile.x / 2, (g.x + g.y - float(height)) * tile.y / 2};
}

// Around each corner of the grid lie four cells; which of them are land decides the shore there.
float Land::Shore(Spot at) const {
    const float cx = std::round(at.x), cy = std::round(at.y);
    const int i = int(cx), j = int(cy);
    return Border(At(i, j) | At(i - 1, j) << 1 | At(i - 1, j - 1) << 2 | At(i, j - 1) << 3, at.x - cx, at.y - cy);
}
float Land::Barren(Spot at, float pixel) const {
    const float cx = std::round(at.x), cy = std::round(at.y);
    const int i = int(cx), j = int(cy);
    const int barren = IsBarren(i, j) | IsBarren(i - 1, j) << 1 | IsBarren(i - 1, j - 1) << 2 | IsBarren(i, j - 1) << 3;
    if (barren == 0) return 0;
    // What is water counts with it: the shore may bulge into such a cell.
    const int meadow = ~barren & (At(i, j) | At(i - 1, j) << 1 | At(i - 1, j - 1) << 2 | At(i, j - 1) << 3);
    const float soft = std::max(pixel, 0.03f);
    // Border is positive on the meadow, so the ends are swapped: 0 from soft inside the meadow, 1
    // from soft inside the barren part.
    return Smooth(soft, -soft, Border(meadow, at.x - cx, at.y - cy));
}
float Land::Depth(Spot at) const {
    const int across = width + 1 + 2 * Sea, down = height + 1 + 2 * Sea;
    // Stopping 1.01 short of the end keeps the corners i + 1 and j + 1, which are read below,
    // inside the table.
    const float x = std::clamp(at.x + Sea, 0.f, float(across) - 1.01f),
                y = std::clamp(at.y + Sea, 0.f, float(down) - 1.01f);
    const int i = int(x), j = int(y);
    const float u = x - float(i), v = y - float(j);
    const float* d = depths.data() + j * across + i;
    return (d[0] * (1 - u) + d[1] * u) * (1 - v) + (d[across] * (1 - u) + d[across + 1] * u) * v;
}

Land::Near Land::Cells(Spot low, Spot high) const {
    const bool first = At(int(std::floor(low.x)), int(std::floor(low.y)));
    for (int y = int(std::floor(low.y)); y <= int(std::floor(high.y)); ++y)
        for (int x = int(std::floor(low.x)); x <= int(std::floor(high.x)); ++x)
            if (At(x, y) != first) return Near::Both;
    return first ? Near::Land : Near::Water;
}

// What changes so little from pixel to pixel that PaintBlock asks for it only at the corners of a
// block. The brightness of the meadow stays between 0.9475 and 1.0525.
Land::Slow Land::Slowly(Spot at) const {
    const float patch = Clouds(at.x * 0.35f, at.y * 0.35f, 1) - 0.5f, fine = Clouds(at.x * 2.2f, at.y * 2.2f, 2) - 0.5f;
    const float swell = Clouds(at.x * 0.5f, at.y * 0.5f, 5) + 0.5f * Clouds(at.x * 1.3f, at.y * 1.3f, 6) - 0.75f;
    // Water lies at the foot of the cliffs, so what is seen here belongs to the place Height
    // farther up the grid.
    const Ink sea = Blend(inks[0].seaNear, inks[0].seaFar, Smooth(1, 9, Depth({at.x + Height, at.y + Height})));
    return {1 + patch * 0.07f + fine * 0.035f, sea * All(1 + 0.05f * swell)};
}

Ink Land::Grass(Spot at, float shore, float brightness, float pixel) const {
    const float fx = std::floor(at.x), fy = std::floor(at.y);
    const bool light = (int(fx) + int(fy)) & 1;
    const Patch patch = PatchAt(at);
    const Inks& ink = inks[std::size_t(patch.kind)];
    // Each tile is 0.95 wide, which leaves a dark seam of 0.05 between neighbours.
    const float tileEdge = BoxDistance(at.x - fx - 0.5f, at.y - fy - 0.5f, 0.95f, 0.95f, 0.2f);
    Ink c = Blend(ink.dark, light ? ink.light : ink.mid, Smooth(pixel, -pixel, tileEdge)) * All(brightness);
    if (patch.inside < Path + 0.1f) { // trodden, with a pale edge
        const float soft = std::max(pixel, 0.02f);
        const Ink sand = Blend(Opaque(0xF3DFAE), Opaque(0xE6CC94), Smooth(0.02f, Path, std::abs(patch.inside)));
        // The rim goes on before the sand, which covers it up to Path; a line about 0.02 wide
        // stays visible.
        c = Blend(ink.rim, c, Smooth(Path + 0.02f, Path + 0.02f + soft, patch.inside));
        c = Blend(sand * All(brightness), c, Smooth(Path - soft, Path, patch.inside));
    }
    if (shore < 0.15f) c = Blend(c, ink.rim, 0.9f * (1 - Smooth(0.05f, 0.05f + std::max(pixel, 0.035f), shore)));
    c[3] = 1;
    return c;
}
// Down runs from 0 at the edge to 1 at the foot, so pixel has to come as a share of the cliff's
// height, too.
Ink Land::Cliff(Spot at, Spot edge, float down, float lit, float pixel) const {
    // Where another kind of ground begins, the earth of both runs together.
    constexpr float Mixed = 0.25f;
    const Patch patch = PatchAt(edge);
    const Inks &ink = inks[std::size_t(patch.kind)], &beside = inks[std::size_t(patch.next)];
    // One half on the border itself, where both kinds thus arrive at the same mixture and no seam
    // shows.
    const float own = Smooth(-Mixed, Mixed, patch.inside);
    const auto earth = [&](int layer) { return Blend(beside.earth[layer], ink.earth[layer], own); };
    const Ink high = earth(0), middle = earth(1), low = earth(2);
    // Stays the same all the way up the screen, so the tongues hang straight down. 9.42 is about
    // three times pi, which makes three tongues for each step of 1.
    const float along = at.x - at.y;
    Ink c = down < 0.5f ? Blend(high, middle, down * 2) : Blend(middle, low, down * 2 - 1);
    // Turf hangs over the edge in tongues; below it lies its shadow.
    const float turf = 0.20f + 0.07f * std::abs(std::sin(along * 9.42f)) + 0.05f * Clouds(along * 5, 0.5f, 3);
    const auto below = [&](float line) { return Smooth(line - pixel, line + pixel, down); };
    c *= All(1 + 0.08f * (Clouds(along * 3, down * 7, 4) - 0.5f)); // layers of earth
    // The shadow reaches 0.08 lower than the turf and is painted first, so only its lower part
    // stays visible.
    c = Blend(Blend(c, low * All(0.9f), 0.5f), c, below(turf + 0.08f));
    c = Blend(Blend(beside.turf, ink.turf, own), c, below(turf));
    c = Blend(Blend(c, Opaque(0x5A2E3E), 0.24f), Blend(c, Opaque(0xFFE0A8), 0.14f), Smooth(0, 1, lit));
    c = Blend(c, Opaque(0x6B6A55), 0.5f * below(0.88f)); // wet
    c[3] = 1;
    return c;
}
// Here shore is positive away from the land. Without a sea the ink starts out transparent, and the
// shallow water fades into nothing; that's why the cover isn't set to 1 at the end.
Ink Land::Water(Spot at, float shore, Ink sea) const {
    Ink c{};
    if (around.sea) {
        c = sea;
        c[3] = 1;
    }
    if (shore < 0.5f && around.HasShore()) {
        c = Blend(inks[0].shallow, c, Smooth(0.02f, 0.5f, shore));
        const Ink foam = Opaque(0xF2FFFB);
        const float ragged = shore + 0.018f * (Clouds((at.x - at.y) * 4, at.x + at.y, 7) - 0.5f);
        c = Blend(c, foam, 1 - Smooth(0.075f, 0.095f, ragged));
        c = Blend(c, foam, 0.55f * (Smooth(0.16f, 0.18f, ragged) - Smooth(0.20f, 0.22f, ragged)));
    }
    return c;
}

Ink Land::Meadow(Spot at, float shore, float brightness, float pixel) const {
    const Ink grass = Grass(at, shore, brightness, pixel);
    const float barren = anyBarren ? Barren(at, pixel) : 0;
    if (barren == 0) return grass;
    // Asleep sets how much of the colour is lost: at 0 barren land looks like the meadow.
    return Blend(grass, WithoutColours(grass), looks[std::size_t(PatchAt(at).kind)].asleep * barren);
}
Colour Land::GrassColour(int x, int y) const {
    const Inks& ink = inks[std::size_t(At(x, y) ? KindAt(x, y) : 0)];
    const Ink& grass = (x + y) & 1 ? ink.light : ink.mid;
    return {grass[0], grass[1], grass[2]};
}
Colour Land::BarrenColour(int x, int y) const {
    const auto kind = std::size_t(At(x, y) ? KindAt(x, y) : 0);
    const Inks& ink = inks[kind];
    const Ink grass = (x + y) & 1 ? ink.light : ink.mid, c = Blend(grass, WithoutColours(grass), looks[kind].asleep);
    return {c[0], c[1], c[2]};
}
// What is seen at a point: the land itself, the cliff below its edge, or the water at the cliff's foot.
Land::Sample Land::Look(Spot at, const Slow& slow, float pixel) const {
    const float shore = Shore(at);
    if (shore > 0) return {Meadow(at, shore, slow.meadow, pixel), shore};
    if (!around.cliffs) return {Water(at, -shore, slow.sea), -shore};
    // Upwards along the screen to the edge of the land, if it's near enough.
    float up = 0, distance = -shore, nearest = distance;
    while (up < Height) {
        // A step of s along both axes covers 1.414 * s, so 0.707 of the distance goes just as far
        // as is known to be free of land. The least step of 0.02 keeps the climb from stalling
        // close to the edge.
        const float next = up + std::max(0.02f, distance * 0.707f), there = -Shore({at.x + next, at.y + next});
        nearest = std::min(nearest, std::abs(there));
        if (there <= 0) {
            // The edge lies between the last two points, in proportion to their distances: from up
            // = 0.2 with 0.01 before it and -0.01 at 0.22 it comes to 0.21.
            up += (next - up) * distance / (distance - there);
            if (up >= Height) break;
            const Spot edge{at.x + up, at.y + up};
            constexpr float e = 0.02f;
            // The side on which the land begins tells where the cliff faces. If the land grows
            // along x alone, it faces the lower left and lit is 1; along y alone, the lower right
            // and 0. The tiny addend below prevents a division by zero.
            const float slopeX = std::max(0.f, Shore({edge.x + e, edge.y}) - Shore({edge.x - e, edge.y}));
            const float slopeY = std::max(0.f, Shore({edge.x, edge.y + e}) - Shore({edge.x, edge.y - e}));
            return {Cliff(at, edge, up / Height, slopeX / (slopeX + slopeY + 1e-6f), pixel / Height),
                    std::min(-shore, Height - up)};
        }
        up = next;
        distance = there;
    }
    const float foot = -Shore({at.x + Height, at.y + Height});
    // The nearest approach on the climb counts as an edge, too, so that pixels just beside a cliff
    // are smoothed.
    return {Water(at, foot, slow.sea), std::min(nearest, std::abs(foot))};
}

void Land::PaintBlock(Raster& on, int left, int top, Vec2 corner, float ppu) const {
    const int right = std::min(left + Block, on.Width()), bottom = std::min(top + Block, on.Height());
    const float pixel = 1 / (tile.y * ppu), across = 1 / (tile.x * ppu); // of a cell
    const auto spot = [&](float x, float y) { return ToGrid({corner.x + x / ppu, corner.y - y / ppu}); };
    // The far corners ignore the end of the picture: a block that is cut off still blends over its
    // full width and meets its neighbours without a seam.
    const auto x0 = float(left), y0 = float(top), x1 = x0 + Block, y1 = y0 + Block;
    const Slow slow[] = {Slowly(spot(x0, y0)), Slowly(spot(x1, y0)), Slowly(spot(x0, y1)), Slowly(spot(x1, y1))};
    // The upper right corner has the largest x, the upper left the largest y.
    const float reach = 0.55f;
    // Shore looks at cells up to half a cell away, which reach covers with some to spare. Height
    // is added above because a cliff seen here may belong to land that far up.
    const Near near = Cells({spot(x0, y1).x - reach, spot(x1, y1).y - reach},
                            {spot(x1, y0).x + Height + reach, spot(x0, y0).y + Height + reach});
    for (int y = top; y < bottom; ++y) {
        Ink* row = on.Row(y);
        const float v = (float(y - top) + 0.5f) / Block;
        const Ink seaLeft = Blend(slow[0].sea, slow[2].sea, v), seaRight = Blend(slow[1].sea, slow[3].sea, v);
        const float meadowLeft = slow[0].meadow + (slow[2].meadow - slow[0].meadow) * v;
        const float meadowRight = slow[1].meadow + (slow[3].meadow - slow[1].meadow) * v;
        Spot at = spot(x0 + 0.5f, float(y) + 0.5f);
        // Moves on by one pixel without calling ToGrid again.
        for (int x = left; x < right; ++x, at.x += across, at.y -= across) {
            const float u = (float(x - left) + 0.5f) / Block;
            if (near == Near::Water) {
                row[x] = Blend(seaLeft, seaRight, u);
                row[x][3] = 1;
                if (!around.sea) row[x] = Ink{};
                continue;
            }
            const float meadow = meadowLeft + (meadowRight - meadowLeft) * u;
            if (near == Near::Land) {
                // 0.5 is as far inland as Border tells, which keeps Grass from drawing the rim of
                // the shore.
                row[x] = Meadow(at, 0.5f, meadow, pixel);
                continue;
            }
            const Slow here{meadow, Blend(seaLeft, seaRight, u)};
            const Sample middle = Look(at, here, pixel);
            row[x] = middle.colour;
            // Eight more looks are costly, so they are spent only where an edge runs within one
            // and a half pixels.
            if (middle.edge > pixel * 1.5f) continue;
            for (int i = 0; i < 9; ++i)
                if (i != 4) {
                    const float dx = float(i % 3 - 1) / 3 * across, dy = float(i / 3 - 1) / 3 * pixel;
                    // Thirds of a pixel around the middle, which is already in row[x]. Positive dy
                    // leads down the screen and so is taken from both x and y.
                    row[x] += Look({at.x + dx - dy, at.y - dx - dy}, here, pixel).colour;
                }
            row[x] /= All(9);
        }
    }
}

// Folds the looks, the surroundings, the bridges, and the depths and cells in view into one
// number. The height comes first because ToGrid depends on it.
std::uint64_t Land::Sum(Vec2 corner, Vec2 size) const {
    std::uint64_t sum = std::uint64_t(height);
    // Multiplying after each value makes the order count, so the same cells in other places give
    // another sum.
    const auto add = [&](std::uint64_t value) { sum = (sum ^ value) * 0x100000001B3; };
    for (const LandLook& look : looks)
        for (const std::uint32_t colour :
             {look.light, look.dark, look.rim, look.earth[0], look.waterDeep, look.fence, look.pads})
            add(colour);
    add(std::uint64_t(around.sea + 2 * around.cliffs));
    for (const Bridge& bridge : bridges) add(std::uint64_t(bridge.x * 1000 + bridge.y));
    const Spot left = ToGrid(corner), right = ToGrid({corner.x + size.x, corner.y - size.y});
    const Spot up = ToGrid({corner.x + size.x, corner.y}), down = ToGrid({corner.x, corner.y - size.y});
    for (const Spot& spot : {left, right, up, down}) add(std::uint64_t(Depth(spot) * 64));
    constexpr int Around = 2; // cells beyond it whose shores reach in
    // Kinds count in steps of 64, apart from the low bits of the cell: a cell of 2 with kind 1
    // gives 66, while water gives 0.
    for (int y = int(std::floor(right.y)) - Around; y <= int(std::floor(left.y)) + Around; ++y)
        for (int x = int(std::floor(down.x)) - Around; x <= int(std::floor(up.x)) + Around; ++x)
            add(At(x, y) ? std::uint64_t(cells[std::size_t(y * width + x)] + 64 * KindAt(x, y)) : 0);
    return sum;
}

void Land::Paint(Raster& on, Vec2 corner, float ppu) const {
    // PaintBlock overwrites every pixel, whatever was there before, so plants, fences and bridges
    // have to follow it.
    for (int y = 0; y < on.Height(); y += Block)
        for (int x = 0; x < on.Width(); x += Block) PaintBlock(on, x, y, corner, ppu);
    PaintPlants(on, corner, ppu);
    PaintFences(on, corner, ppu);
    for (const Bridge& bridge : bridges) PaintBridge(on, corner, ppu, bridge);
}
