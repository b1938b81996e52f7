/*
 * Paints clouds, ground tiles, sea crests and daylight into a Raster supplied by the caller,
 * scaling everything from its width and height. Each function stands alone and keeps nothing
 * between calls. Clouds and waves hand Cover a box, a distance that is negative inside and a
 * colour for each point, while the tile is drawn as a polygon and daylight is laid pixel by pixel
 * over what is there. Only the cloud is first built on a raster of its own, because its shadow,
 * blur and transparency apply to the finished shape as a whole.
 */
#include "engine/drawing/Scenery.h"
#include "engine/drawing/Ink.h"
#include <numbers>

void PaintCloud(Raster& on, int shape, CloudPlace place, CloudKind kind) {
    const bool edge = place == CloudPlace::Edge;
    // Heights count in widths too, so puffs stay round whatever the picture's height: at 200
    // pixels wide the first one has its centre at (100, 80) and a radius of 50.
    constexpr float Puffs[3][6][3] = {// places and radii, in widths of the picture
                                      {{.50f, .40f, .25f},
                                       {.29f, .50f, .18f},
                                       {.72f, .49f, .19f},
                                       {.45f, .58f, .20f},
                                       {.62f, .59f, .18f},
                                       {.17f, .59f, .10f}},
                                      {{.44f, .39f, .235f},
                                       {.67f, .45f, .21f},
                                       {.27f, .52f, .17f},
                                       {.80f, .57f, .12f},
                                       {.53f, .59f, .20f},
                                       {.36f, .60f, .15f}},
                                      {{.55f, .42f, .24f},
                                       {.33f, .46f, .20f},
                                       {.75f, .54f, .15f},
                                       {.22f, .58f, .12f},
                                       {.42f, .60f, .18f},
                                       {.62f, .60f, .17f}}};
    struct Colours {
        Colour light, shade, mild; // mild: the shade inside the fog
    };
    // Rows are picked by int(kind), so they must stay in the order of CloudKind, and a new kind
    // needs its row at the same place.
    constexpr Colours kinds[] = {
        {{0.984f, 0.98f, 1}, {0.706f, 0.675f, 0.902f}, {0.878f, 0.859f, 0.969f}},
        {{1, 0.976f, 0.882f}, {0.929f, 0.741f, 0.451f}, {0.98f, 0.89f, 0.702f}},
        {{1, 0.957f, 0.965f}, {0.906f, 0.627f, 0.722f}, {0.969f, 0.839f, 0.882f}},
        {{0.827f, 0.808f, 0.925f}, {0.525f, 0.49f, 0.741f}, {0.718f, 0.69f, 0.863f}},
        {{0.984f, 0.98f, 1}, {0.706f, 0.675f, 0.902f}, {0.878f, 0.859f, 0.969f}},
        {{0.745f, 0.769f, 0.976f}, {0.361f, 0.373f, 0.714f}, {0.588f, 0.608f, 0.890f}},
    };
    const auto& [white, shade, mild] = kinds[int(kind)];
    const auto wide = float(on.Width());
    Raster cloud(on.Width(), on.Height());
    for (const auto& [x, y, radius] : Puffs[shape % 3]) {
        const float cx = x * wide, cy = y * wide, r = radius * wide;
        // The box reaches one pixel beyond the puff, which leaves room for pixels that the edge
        // covers only in part.
        Cover(
            cloud, {{cx, cy}, {r + 1, r + 1}}, [&](float px, float py) { return Length(px - cx, py - cy) - r; },
            [&](float px, float py) {
                const float dx = (px - cx) / r, dy = (py - cy) / r;
                // The larger share depends on the height in the whole cloud, which ties the puffs
                // together; the smaller one on the place within the puff, darker below and to the
                // right, which keeps each one visible. The weights add up to 1.
                const float dark =
                    0.62f * Smooth(0.30f, 0.80f, py / wide) + 0.38f * Smooth(-0.2f, 1.1f, dy * 0.9f + dx * 0.35f);
                return Mix(white, edge ? shade : mild, dark);
            });
    }
    // The shadow has to go down before the cloud, which then hides most of it. At 200 pixels wide
    // it is blurred by 6 and moved 4 to the right and 10 down.
    if (edge)
        on.Draw(cloud.Silhouette({0.227f, 0.235f, 0.541f, 0.4f}, 0, wide * 0.03f), int(wide * 0.02f),
                int(wide * 0.05f));
    if (place == CloudPlace::Thin) {
        // Blurring and fading the joined cloud, not each puff, keeps overlapping puffs from
        // showing through as denser patches.
        cloud.Blur(wide * 0.025f);
        return on.Draw(cloud, 0, 0, kind == CloudKind::Hazy ? 0.26f : 0.58f);
    }
    on.Draw(cloud, 0, 0);
    // This empties whole rows of the target, not just the cloud's own pixels, so anything painted
    // there earlier goes as well. With a height of 90, rows 50 to 89 are cleared.
    if (place == CloudPlace::Behind)
        for (int y = on.Height() * 5 / 9; y < on.Height(); ++y) std::fill(on.Row(y), on.Row(y) + on.Width(), Ink{});
}

void PaintTile(Raster& on, int roundCorners, Colour colour) {
    constexpr float Round = 0.42f;
    std::vector<Vec2> outline;
    const auto add = [&](float x, float y) { // of the cell, from 0 to 1
        // Turns the square cell into a diamond: (0, 0) lands at the bottom middle, (1, 0) at the
        // right, (1, 1) at the top and (0, 1) at the left. The sum is taken from 2 because y runs
        // downwards in the picture.
        outline.push_back({float(on.Width()) * (1 + x - y) / 2, float(on.Height()) * (2 - x - y) / 2});
    };
    for (int corner = 0; corner < 4; ++corner) {
        const float x = corner % 3 ? 1 : 0, y = corner < 2 ? 0 : 1;
        // Bit 0 stands for the bottom corner, then right, top and left: 5 rounds the bottom and
        // the top.
        if (!(roundCorners >> corner & 1)) {
            add(x, y);
            continue;
        }
        // Five points make a quarter circle. For corner 0 the angle runs from 180 to 270 degrees,
        // from (0, 0.42) to (0.42, 0), which is the direction in which the corners follow each
        // other, so the outline never crosses itself. Round must stay at or below 0.5, or
        // neighbouring arcs would overlap.
        for (int step = 0; step <= 4; ++step) {
            const float angle = (float(corner) + 2 + float(step) / 4) * std::numbers::pi_v<float> / 2;
            add(x + (x > 0 ? -Round : Round) + Round * std::cos(angle),
                y + (y > 0 ? -Round : Round) + Round * std::sin(angle));
        }
    }
    on.Draw(Figure::Polygon(outline), colour);
}

void PaintWave(Raster& on) {
    const auto wide = float(on.Width()), high = float(on.Height());
    Cover(
        on, {{wide / 2, high / 2}, {wide / 2, high / 2}},
        [&](float x, float y) {
            // 9.42 is about three times pi, which gives one and a half waves across the width: up,
            // down, up.
            const float along = x / wide, crest = high * (0.5f - 0.2f * std::sin(along * 9.42f));
            // Half the thickness is taken from the vertical gap to the crest line, and it shrinks
            // to nothing at both ends. In a picture 40 high, the middle has its crest at 28 and is
            // filled from 23.2 to 32.8.
            return std::abs(y - crest) - high * 0.12f * std::sin(along * std::numbers::pi_v<float>);
        },
        [](float, float) { return Colour{0.847f, 0.984f, 1}; });
}

void PaintDaylight(Raster& on, int strip, int strips) {
    constexpr Colour warm{1, 0.953f, 0.722f}, cool{0.07f, 0.227f, 0.47f};
    for (int y = 0; y < on.Height(); ++y)
        for (int x = 0; x < on.Width(); ++x) {
            const float u = (float(x) + 0.5f) / float(on.Width());
            // The height is that on the whole screen, so neighbouring strips join without a seam.
            // Strips count from 0: the middle of strip 2 of 4 is at 0.625.
            const float v = ((float(y) + 0.5f) / float(on.Height()) + float(strip)) / float(strips);
            const float sun = 1 - Smooth(0, 0.75f, Length(u - 0.12f, (v - 0.02f) * 0.8f));
            // The centre lies left of and above the middle, so the lower right corner gets the
            // full shade and the upper left only a little.
            const float corner = Smooth(0.52f, 1, Length((u - 0.40f) * 1.2f, (v - 0.36f) * 1.15f));
            // A grain too fine to be seen keeps the faint colours from forming bands.
            const float grain = float((x * 29 + y * 71 + (x * y & 31) * 13) % 64) / 64 / 255;
            Ink& q = on.Row(y)[x];
            // The test keeps the grain from tinting pixels that the light doesn't reach.
            if (sun > 0) Lay(q, ToInk(warm.Faded(0.12f * sun + grain)));
            if (corner > 0) Lay(q, ToInk(cool.Faded(0.24f * corner + grain)));
        }
}
