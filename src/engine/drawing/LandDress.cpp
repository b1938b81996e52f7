/*
 * Draws what stands on the painted ground and water: grass, flowers, pebbles, pads, fences and
 * bridges. The painters walk the grid from far to near, so that nearer things cover those behind,
 * turn grid places into picture points, where y grows downwards, and hand these to the small
 * helpers at the top. Chance is asked with nothing but numbers of the grid and a key, so pictures
 * of neighbouring parts agree. BuildBridges has to run before tufts and fences are painted, since
 * both ask IsOnBridge where to leave a gap.
 */
#include "engine/drawing/Ink.h"
#include "engine/drawing/Land.h"
#include <climits>

namespace {
// Three triangles; the tallest, in the middle, comes last and so stands before the other two.
void PaintGrass(Raster& on, Vec2 foot, float unit, Colour dark, Colour light) {
    struct Blade {
        float x, height, lean, light;
    };
    for (const Blade& b :
         {Blade{-0.07f, 0.19f, -0.06f, 0.27f}, {0.065f, 0.21f, 0.07f, 0.1f}, {0, 0.29f, 0.01f, 0.44f}}) {
        const Vec2 root = foot + Vec2{b.x, 0} * unit;
        on.Draw(Figure::Polygon({root + Vec2{-0.03f, 0} * unit, root + Vec2{b.lean, -b.height} * unit,
                                 root + Vec2{0.03f, 0} * unit})
                    .Grown(0.01f * unit),
                Mix(dark, light, b.light));
    }
}
void PaintFlower(Raster& on, Vec2 foot, float unit, Colour petals, Colour shadow) {
    on.Draw(Figure::Ellipse(foot + Vec2{0.02f, 0.05f} * unit, Vec2{0.26f, 0.13f} * unit), shadow.Faded(0.35f));
    for (int i = 0; i < 5; ++i) {
        // The petals are a fifth of a turn apart (1.2566 is 72 degrees); the sine is scaled less
        // than the cosine, so the ring looks flattened, as if seen at a slant.
        const float angle = float(i) * 1.2566f - 0.3f;
        on.Draw(Figure::Ellipse(foot + Vec2{0.085f * std::cos(angle), 0.07f * std::sin(angle)} * unit,
                                Vec2{0.13f, 0.115f} * unit),
                petals);
    }
    on.Draw(Figure::Ellipse(foot, Vec2{0.10f, 0.09f} * unit), Rgb(0xFFB52E));
}
// Of the kinds 0 to 9, 0 to 4 are grass, 5 to 8 flowers, the rest pebbles. As kind % 3 picks the
// petals, 5, 6, 7 and 8 give entries 2, 0, 1 and 2.
void PaintPlant(Raster& on, Vec2 foot, float unit, int kind, const LandLook& look) {
    const Colour shadow = Mix(Rgb(look.turf), Rgb(0x000000), 0.13f);
    if (kind < 5)
        PaintGrass(on, foot, unit, Rgb(look.turf), Rgb(look.light));
    else if (kind < 9)
        PaintFlower(on, foot, unit, Rgb(look.petals[std::size_t(kind % 3)]), shadow);
    else { // pebbles
        on.Draw(Figure::Ellipse(foot + Vec2{0.02f, 0.03f} * unit, Vec2{0.20f, 0.11f} * unit), shadow.Faded(0.45f));
        on.Draw(Figure::Ellipse(foot, Vec2{0.17f, 0.11f} * unit), Fill(Rgb(0xE4E6DC), Rgb(0xB5BCAE)));
        on.Draw(Figure::Ellipse(foot + Vec2{0.12f, 0.03f} * unit, Vec2{0.10f, 0.07f} * unit),
                Fill(Rgb(0xE4E6DC), Rgb(0xB5BCAE)));
    }
}

// The colours of worked wood.
struct Wood {
    // face has to stay first: members are initialised in the order they are declared, and the
    // other two are mixed from it.
    Colour face, light, dark;
    explicit Wood(std::uint32_t colour)
        : face(Rgb(colour)), light(Mix(face, Rgb(0xFFFFFF), 0.3f)), dark(Mix(face, Rgb(0x4A2412), 0.55f)) {}
};
// thick is measured straight down the picture, not across the bar, so the ends are upright and
// bars that follow one another share an edge without a notch.
void PaintBar(Raster& on, Vec2 from, Vec2 to, float thick, Colour colour) {
    const Vec2 up{0, thick / 2};
    on.Draw(Figure::Polygon({from - up, to - up, to + up, from + up}), colour);
}
void PaintPost(Raster& on, Vec2 foot, float height, float unit, const Wood& wood) {
    const Vec2 size{0.085f * unit, height * unit};
    const Figure figure = Figure::Box(foot - Vec2{0, size.y / 2 - 0.03f * unit}, size, size.x * 0.4f);
    on.Draw(figure.Grown(0.018f * unit), wood.dark);
    on.Draw(figure, Fill(wood.light, wood.face));
}
} // namespace

// Along the borders of cells, where no thing hides them.
void Land::PaintPlants(Raster& on, Vec2 corner, float ppu) const {
    const auto spot = [&](int x, int y) { return ToGrid({corner.x + float(x) / ppu, corner.y - float(y) / ppu}); };
    const int w = on.Width(), h = on.Height();
    // Grid x grows towards the upper right of the picture and y towards the upper left, so each
    // limit comes from another corner. The extra cell makes up for int() cutting towards zero: a
    // lower limit of -1.5 becomes -1, then -2.
    const int left = int(spot(0, h).x) - 1, right = int(spot(w, 0).x) + 1, low = int(spot(w, h).y) - 1,
              high = int(spot(0, 0).y) + 1;
    const bool hasPads = around.HasShore() && std::ranges::any_of(looks, &LandLook::pads);
    for (int y = high; y >= low; --y)
        for (int x = right; x >= left; --x)
            for (int n = 0; n < 2; ++n) {
                // Tufts come before the test for barren ground because such cells can have them
                // too; n == 0 keeps tufts and pads to once per cell.
                if (n == 0) PaintTufts(on, corner, ppu, x, y);
                if (hasPads && n == 0 && !At(x, y)) PaintPads(on, corner, ppu, x, y);
                // Each cell has two tries: n = 0 on its border towards smaller x, n = 1 on the one
                // towards smaller y.
                if (!At(x, y) || IsBarren(x, y) || Chance(x, y, 20 + n) > 0.34f) continue;
                const float along = 0.12f + 0.76f * Chance(x, y, 30 + n), aside = 0.14f * (Chance(x, y, 40 + n) - 0.5f);
                const Spot place =
                    n ? Spot{float(x) + along, float(y) + aside} : Spot{float(x) + aside, float(y) + along};
                // A plant can stand up to 0.07 of a cell beyond the border, so shore, path and
                // look are asked for the point itself, not for cell x, y.
                const Patch patch = PatchAt(place);
                if (Shore(place) < 0.2f || patch.inside < 0.25f) continue;
                const Vec2 at = ToWorld(place) - corner;
                PaintPlant(on, {at.x * ppu, -at.y * ppu}, ppu * (0.85f + 0.3f * Chance(x, y, 50 + n)),
                           int(Chance(x, y, 60 + n) * 10), looks[std::size_t(patch.kind)]);
            }
}

// Along the sides where the land ends that the player has. They are low: things stand there.
void Land::PaintTufts(Raster& on, Vec2 corner, float ppu, int x, int y) const {
    // The two low bits hold the kind of cell and the Sides lie above them, so a value below Up has
    // no side with tufts. At is asked first so that cells is read only for land.
    const int sides = At(x, y) ? cells[std::size_t(y * width + x)] : 0;
    if (sides < Up) return;
    constexpr int Count = 5;
    constexpr float Trodden = Path + 0.07f;
    const LandLook& look = looks[std::size_t(KindAt(x, y))];
    const bool isBarren = IsBarren(x, y);
    const Colour light = isBarren ? BarrenColour(x, y) : Rgb(look.light);
    const Colour dark = isBarren ? Mix(light, Rgb(0x5A4A3A), 0.35f) : Rgb(look.turf);
    for (int side = 0; side < 4; ++side)
        for (int n = 0; n < Count && sides & Up << side; ++n) {
            // Three keys for each tuft, 110 to 169 in all. Plants use keys from 20 to 61, planks
            // 70, pads 80 to 104; a new question needs a key outside these, or its answers would
            // go along with theirs.
            const int what = 110 + 3 * (side * Count + n);
            // Each tuft keeps to the middle of its own fifth of the side, so they don't bunch: n =
            // 2 lies between 0.44 and 0.56.
            const float along = (float(n) + 0.2f + 0.6f * Chance(x, y, what)) / Count;
            const auto place = [&](float in) {
                switch (Up << side) {
                case Up:
                    return Spot{float(x) + along, float(y) + 1 - in};
                case Right:
                    return Spot{float(x) + 1 - in, float(y) + along};
                case Down:
                    return Spot{float(x) + along, float(y) + in};
                default:
                    return Spot{float(x) + in, float(y) + along};
                }
            };
            float in = 0.05f + 0.06f * Chance(x, y, what + 1);
            // From 0.05 to 0.11 the tuft moves in to between 0.22 and 0.28. The tests for shore
            // and bridge have to follow this, as they need the final place.
            if (PatchAt(place(in)).inside < Trodden) in += Trodden; // beside the path
            const float size = Chance(x, y, what + 2);              // there are gaps
            if (size < 0.2f || Shore(place(in)) < 0.04f || IsOnBridge(place(in))) continue;
            const Vec2 at = ToWorld(place(in)) - corner;
            PaintGrass(on, {at.x * ppu, -at.y * ppu}, ppu * (0.45f + 0.6f * size), dark, light);
        }
}

// A few together on the water of a cell, near the shore.
void Land::PaintPads(Raster& on, Vec2 corner, float ppu, int x, int y) const {
    if (Chance(x, y, 80) > 0.3f) return;
    const LandLook* look = nullptr;
    // There is no break: the last neighbour that is land gives the look, so the order of this list
    // decides between two kinds of shore.
    for (const auto& [dx, dy] : {std::pair{1, 0}, {0, 1}, {-1, 0}, {0, -1}})
        if (At(x + dx, y + dy)) look = &looks[std::size_t(KindAt(x + dx, y + dy))];
    if (!look || !look->pads) return;
    const Colour face = Rgb(look->pads);
    for (int n = 0; n < 4; ++n) {
        // Where it floats lies lower than the land.
        const Spot foot{float(x) + Chance(x, y, 81 + n), float(y) + Chance(x, y, 91 + n)};
        // Going down by the cliff's height is a step of Height along both axes. Land at the foot,
        // halfway or at the place itself would get in the pad's way, so all three must be 0.2 of a
        // cell out in the water.
        const Spot place{foot.x - Height, foot.y - Height}, between{foot.x - Height / 2, foot.y - Height / 2};
        if (std::max({Shore(foot), Shore(place), Shore(between)}) > -0.2f) continue;
        const Vec2 at = ToWorld(place) - corner, centre{at.x * ppu, -at.y * ppu};
        const float unit = ppu * (0.7f + 0.5f * Chance(x, y, 101 + n));
        on.Draw(Figure::Ellipse(centre + Vec2{0.02f, 0.04f} * unit, Vec2{0.36f, 0.19f} * unit),
                Rgb(0x10506E).Faded(0.3f));
        on.Draw(Figure::Ellipse(centre, Vec2{0.34f, 0.18f} * unit), Fill(Mix(face, Rgb(0xFFFFFF), 0.25f), face));
        if (look->padFlowers && n % 2 == 0)
            PaintFlower(on, centre - Vec2{0.02f, 0.05f} * unit, unit * 0.8f, Rgb(look->padFlowers), face);
    }
}

// ---- Fences: posts and rails along the shore, a little inside of it

void Land::PaintFences(Raster& on, Vec2 corner, float ppu) const {
    if (std::ranges::none_of(looks, &LandLook::fence)) return;
    const Vec2 size = Vec2{float(on.Width()), float(on.Height())} * (1 / ppu);
    const Spot upperLeft = ToGrid(corner), lowerRight = ToGrid({corner.x + size.x, corner.y - size.y});
    const Spot upperRight = ToGrid({corner.x + size.x, corner.y}), lowerLeft = ToGrid({corner.x, corner.y - size.y});
    // These are corners of the grid, not cells; the limits are wider because a corner's piece
    // reaches half a cell to each side.
    for (int y = int(upperLeft.y) + 2; y >= int(lowerRight.y) - 1; --y)
        for (int x = int(upperRight.x) + 2; x >= int(lowerLeft.x) - 1; --x) PaintFence(on, corner, ppu, x, y);
}

// The piece around a corner of the grid, from the middle of one cell's edge to that of the next.
void Land::PaintFence(Raster& on, Vec2 corner, float ppu, int x, int y) const {
    constexpr float inside = 0.13f, post = 0.3f; // in cells, in world units
    // Bit k of the mask is quarter k around the corner, and the signs in paint and the masks below
    // rely on this order: 3 is land towards larger y, 9 land towards larger x.
    const std::array<std::pair<int, int>, 4> around{{{x, y}, {x - 1, y}, {x - 1, y - 1}, {x, y - 1}}};
    int cells = 0;
    const LandLook* look = nullptr;
    for (int k = 0; k < 4; ++k) {
        const auto [i, j] = around[std::size_t(k)];
        if (!At(i, j)) continue;
        cells |= 1 << k;
        look = &looks[std::size_t(KindAt(i, j))];
    }
    // With only water or only land around, no shore passes here. Where kinds meet, the last land
    // cell decides on the fence and its colour.
    if (!look || cells == 15 || !look->fence) return;

    using Line = std::vector<Spot>;
    // In a quarter of its own: around the land in it, or around the water.
    const auto bend = [](float in) {
        // A positive in keeps the line inside the quarter, a negative one outside. The arc has the
        // same centre as the shore's corner, so its distance to the shore stays even: 0.13 gives a
        // radius of 0.29, -0.13 one of 0.55. The ends at 0.5 meet the pieces of the next corners.
        Line line{{0.5f, in}};
        for (int i = 0; i <= 4; ++i) {
            const float angle = 1.5708f * (1 + float(i) / 4);
            line.push_back({Round + (Round - in) * std::cos(angle), Round - (Round - in) * std::sin(angle)});
        }
        line.push_back({in, 0.5f});
        return line;
    };
    const Wood wood(look->fence);
    const auto paint = [&](const Line& line, int quarter) {
        const float sx = quarter == 0 || quarter == 3 ? 1.f : -1.f, sy = quarter < 2 ? 1.f : -1.f;
        std::vector<Vec2> feet;
        std::vector<bool> open; // for who comes over a bridge
        for (const Spot& spot : line) {
            const Spot there{float(x) + sx * spot.x, float(y) + sy * spot.y};
            const Vec2 at = ToWorld(there) - corner;
            feet.push_back({at.x * ppu, -at.y * ppu});
            open.push_back(IsOnBridge(there));
        }
        const auto rail = [&](float height, float thick, Colour colour) {
            const Vec2 up{0, -height * ppu};
            // One end on a bridge is enough to drop a rail. On a straight shore the middle of a
            // cell's edge is such an end, so the gap reaches from corner to corner.
            for (std::size_t i = 1; i < feet.size(); ++i)
                if (!open[i] && !open[i - 1]) PaintBar(on, feet[i - 1] + up, feet[i] + up, thick * ppu, colour);
        };
        rail(-0.03f, 0.05f, Rgb(look->turf).Faded(0.5f)); // its shadow
        for (const float height : {0.1f, 0.2f}) {
            rail(height, 0.075f, wood.dark);
            rail(height, 0.04f, wood.light);
        }
        // Posts cover the joints of the rails: points 0, 1 and 2 of a straight piece, 0, 3 and 6
        // of a bend.
        for (const std::size_t i : {std::size_t(0), feet.size() / 2, feet.size() - 1})
            if (!open[i]) PaintPost(on, feet[i], post, ppu, wood);
    };
    const bool isStraight = cells == 3 || cells == 6 || cells == 9 || cells == 12;
    if (cells == 3 || cells == 12) return paint({{0.5f, inside}, {0, inside}, {-0.5f, inside}}, cells == 3 ? 0 : 3);
    if (isStraight) return paint({{inside, 0.5f}, {inside, 0}, {inside, -0.5f}}, cells == 9 ? 0 : 1);
    // One land cell, or two that touch only at the corner, get a bend each. With three, the fence
    // goes around the one water cell and stays on land by the negative distance: mask 7 gives a
    // single bend, in quarter 3.
    const bool isLand = __builtin_popcount(unsigned(cells)) < 3;
    for (int k = 0; k < 4; ++k)
        if (bool(cells >> k & 1) == isLand) paint(bend(isLand ? inside : -inside), k);
}

// ---- Bridges: from each fenced islet a short way to a larger one

void Land::BuildBridges() {
    // Gathers the fenced cells into islands, then gives each island at most one bridge, the one
    // with the least worth.
    constexpr int longest = 5;
    const auto isFenced = [this](int x, int y) { return At(x, y) && looks[std::size_t(KindAt(x, y))].fence; };
    const auto place = [this](int x, int y) { return std::size_t(y * width + x); };
    std::vector<int> islandOf(cells.size(), -1);
    std::vector<std::vector<std::pair<int, int>>> islands;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            if (!isFenced(x, y) || islandOf[place(x, y)] >= 0) continue;
            const int island = int(islands.size());
            // This hides the member of the same name, which isFenced still reads. The list is also
            // the queue of the search, and is walked by index because push_back may move its
            // elements.
            auto& cells = islands.emplace_back();
            cells.push_back({x, y});
            islandOf[place(x, y)] = island;
            for (std::size_t next = 0; next < cells.size(); ++next)
                for (const auto& [dx, dy] : {std::pair{1, 0}, {-1, 0}, {0, 1}, {0, -1}})
                    if (const int i = cells[next].first + dx, j = cells[next].second + dy;
                        isFenced(i, j) && islandOf[place(i, j)] < 0) {
                        islandOf[place(i, j)] = island;
                        cells.push_back({i, j});
                    }
        }
    for (const auto& island : islands) {
        int least = INT_MAX;
        Bridge best{};
        for (const auto& [x, y] : island)
            for (const auto& [dx, dy] : {std::pair{1, 0}, {-1, 0}, {0, 1}, {0, -1}}) {
                // Counts water cells in a straight line and stops at 6, one more than allowed,
                // which then means too far.
                int length = 0;
                while (length <= longest && !At(x + (length + 1) * dx, y + (length + 1) * dy)) ++length;
                const int i = x + (length + 1) * dx, j = y + (length + 1) * dy;
                // The other island must be strictly larger: that rules out a bridge across a bay
                // of the same island, and two islands bridging to each other. islandOf may be read
                // only after isFenced, since elsewhere it holds -1 or has no entry.
                if (length == 0 || length > longest || !isFenced(i, j) ||
                    islands[std::size_t(islandOf[place(i, j)])].size() <= island.size())
                    continue;
                // Rather to ground of its own kind, and not where the shore is round.
                int worth = 10 * length + 30 * (KindAt(x, y) != KindAt(i, j));
                // Each water cell beside either end adds 4. With straight shores, 4 cells of water
                // to the same kind cost 40 and win over 2 cells to another kind, at 20 + 30 = 50.
                for (const int side : {-1, 1})
                    worth += 4 * (!At(x + side * dy, y + side * dx) + !At(i + side * dy, j + side * dx));
                if (worth >= least) continue;
                least = worth;
                // Stored from the end with the smaller numbers, whichever end the islet is,
                // because painting and IsOnBridge count upwards from there.
                best = {std::min(x, i), std::min(y, j), length, dx != 0};
            }
        if (least < INT_MAX) bridges.push_back(best);
    }
}
bool Land::IsOnBridge(Spot at) const {
    constexpr float half = 0.3f;
    return std::ranges::any_of(bridges, [at](const Bridge& bridge) {
        // 0 is where the water begins, one cell past the start of the bridge's first cell. With x
        // = 3 and length 2, the bridge counts from 3.5 to 6.5, half a cell onto the land at both
        // ends.
        const float along = (bridge.alongX ? at.x - float(bridge.x) : at.y - float(bridge.y)) - 1;
        const float aside = (bridge.alongX ? at.y - float(bridge.y) : at.x - float(bridge.x)) - 0.5f;
        return along > -0.5f && along < float(bridge.length) + 0.5f && std::abs(aside) < half;
    });
}

// Planks on two beams, in a low arch, between rails.
void Land::PaintBridge(Raster& on, Vec2 corner, float ppu, const Bridge& bridge) const {
    constexpr float half = 0.24f, end = 0.2f, plank = 0.13f, arch = 0.2f; // in cells; its height in world units
    const float length = float(bridge.length) + 2 * end;
    const auto at = [&](float along, float aside, float up) {
        // along starts 0.2 of a cell before the water. 4t(1 - t) is 0 at both ends and 1 in the
        // middle, so the arch rises from the ground to its full height and back.
        const float x = 1 - end + along, t = along / length;
        const Spot spot = bridge.alongX ? Spot{float(bridge.x) + x, float(bridge.y) + 0.5f + aside}
                                        : Spot{float(bridge.x) + 0.5f + aside, float(bridge.y) + x};
        const Vec2 there = ToWorld(spot) - corner;
        return Vec2{there.x * ppu, -(there.y + up + arch * 4 * t * (1 - t)) * ppu};
    };
    Bounds area{at(length / 2, 0, 0), Vec2{length, length} * ppu * 1.3f};
    if (area.Right() < 0 || area.Left() > float(on.Width()) || area.Top() < 0 || area.Bottom() > float(on.Height()))
        return;

    // BuildBridges accepts only fenced cells as ends, so this colour is not 0.
    const Wood wood(looks[std::size_t(KindAt(bridge.x, bridge.y))].fence);
    // Rounding down keeps a step from being narrower than plank: one cell of water gives length
    // 1.4, 10 planks and a step of 0.14.
    const int planks = std::max(1, int(length / plank));
    const float step = length / float(planks);
    const auto quad = [&](Vec2 a, Vec2 b, Vec2 c, Vec2 d, Colour colour) {
        on.Draw(Figure::Polygon({a, b, c, d}).Grown(0.006f * ppu), colour);
    };
    // Its shadow, where that falls on water.
    std::vector<Vec2> shadow, back;
    for (int i = 0; i <= planks; ++i) {
        const float along = float(i) * step;
        const Vec2 near = at(along, -half, -0.72f), far = at(along, half, -0.72f), middle = (near + far) * 0.5f;
        if (Shore(ToGrid({corner.x + middle.x / ppu, corner.y - middle.y / ppu})) > -0.2f) continue;
        shadow.push_back(near);
        back.push_back(far);
    }
    if (shadow.size() > 1) {
        // Out along one edge and back along the other makes a closed outline; a single sample
        // would be no more than a line.
        shadow.insert(shadow.end(), back.rbegin(), back.rend());
        on.Draw(Figure::Polygon(shadow), Rgb(0x10506E).Faded(0.25f));
    }
    const auto rails = [&](float aside) {
        for (const float height : {0.13f, 0.25f})
            for (int i = 0; i < planks; ++i) {
                const Vec2 from = at(float(i) * step, aside, height), to = at(float(i + 1) * step, aside, height);
                PaintBar(on, from, to, 0.085f * ppu, wood.dark);
                PaintBar(on, from, to, 0.045f * ppu, wood.light);
            }
        const int posts = bridge.length + 1;
        for (int i = 0; i <= posts; ++i)
            PaintPost(on, at(length * float(i) / float(posts), aside, 0), 0.36f, ppu, wood);
    };
    // The far rail comes before the deck and the near one after it, as a smaller aside is nearer
    // to the eye.
    rails(half);
    for (int i = 0; i < planks; ++i) {
        const float from = float(i) * step, to = from + step * 0.86f;
        // The beam below the edge that faces the eye.
        quad(at(from, -half, 0), at(from + step, -half, 0), at(from + step, -half, -0.14f), at(from, -half, -0.14f),
             wood.dark);
        // Dark under the whole step; the plank covers 0.86 of it, and the rest shows as a gap.
        quad(at(from, -half, 0), at(from + step, -half, 0), at(from + step, half, 0), at(from, half, 0), wood.dark);
        quad(at(from, -half, 0), at(to, -half, 0), at(to, half, 0), at(from, half, 0),
             Mix(wood.light, wood.face, 0.7f * Chance(bridge.x + i, bridge.y, 70)));
    }
    rails(-half);
}
