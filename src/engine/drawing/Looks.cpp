/*
 * Makes new pictures out of finished ones: a tinted or glowing copy, a shadow on the ground, a
 * blurred backdrop. The shadow is reckoned as bare cover values and gets its colour only at the
 * end. The backdrop goes from a Bitmap to a small Raster and back, and leaves the enlarging to
 * Paint. Colours stay multiplied by their cover all the way, so whoever changes the cover has to
 * multiply all four channels.
 */
#include "engine/drawing/Looks.h"
#include "engine/drawing/Ink.h"

namespace {
// The lowest row in which the picture really stands.
int Foot(const Raster& picture) {
    // Goes up from the bottom until the summed cover of a row passes 4% of the width: at 100
    // pixels wide that is more than four full pixels, so faint specks don't count. Row 0 isn't
    // tried, and a clear picture gives its bottom row.
    for (int y = picture.Height() - 1; y > 0; --y) {
        float cover = 0;
        for (int x = 0; x < picture.Width(); ++x) cover += picture.Row(y)[x][3];
        if (cover > float(picture.Width()) * 0.04f) return y;
    }
    return picture.Height() - 1;
}
} // namespace

Raster WithLook(Raster picture, const Tint& tint) {
    if (tint.grey != 0 || tint.light != 0 || tint.hue != 0 || tint.amount != 0) picture.Recolour(tint);
    const float size = float(picture.Width());
    if (tint.round > 0) {
        // Measured by the width alone, so the picture is taken to be square. With round at 1 the
        // radius is half the box, which leaves a circle.
        const Figure left = Figure::Box({size / 2, size / 2}, {size - 2, size - 2}, tint.round * (size / 2 - 1));
        for (int y = 0; y < picture.Height(); ++y)
            for (int x = 0; x < picture.Width(); ++x)
                picture.Row(y)[x] *= All(std::clamp(-left.Distance(float(x) + 0.5f, float(y) + 0.5f) + 0.5f, 0.f, 1.f));
    }
    switch (tint.look) {
    case Tint::Look::Plain:
        break;
    case Tint::Look::Glow: {
        const Raster light = picture.Silhouette({1, 0.89f, 0.30f}, size * 0.03f, size * 0.03f);
        Raster made(picture.Width(), picture.Height());
        made.Draw(light, 0, 0);
        // Laid down a second time, the soft halo gets denser. The picture itself has to come last,
        // or the light would cover it.
        made.Draw(light, 0, 0);
        made.Draw(picture.Silhouette({1, 0.965f, 0.66f}, size * 0.018f), 0, 0);
        made.Draw(picture, 0, 0);
        return made;
    }
    case Tint::Look::Locked:
        picture.Recolour({.grey = 0.85f, .colour = {0.557f, 0.522f, 0.467f}, .amount = 0.35f});
        picture.Fade(0.75f);
        break;
    case Tint::Look::Outline:
        return picture.Silhouette({0.788f, 0.682f, 0.525f}, 0);
    }
    return picture;
}

Bitmap GroundShadow(const Raster& picture, Colour colour) {
    constexpr float Flat = 0.40f, Lean = 0.42f;
    const int size = picture.Width(), foot = Foot(picture);
    const auto wide = float(size);
    int left = size, right = 0;
    // Only the lowest ninth above the foot tells how wide the picture stands; what spreads out
    // higher up doesn't widen the patch.
    for (int y = std::max(0, foot - size / 9); y <= foot; ++y)
        for (int x = 0; x < size; ++x)
            if (picture.Row(y)[x][3] > 0.5f) {
                left = std::min(left, x);
                right = std::max(right, x);
            }
    // It has one colour: how much it covers is enough until the end.
    const int across = 2 * size, down = size + size / 4;
    const auto pixels = std::size_t(across) * std::size_t(down);
    Pixels<float> cast(pixels), patch(pixels);
    const float ground = float(foot) - wide * 0.07f;
    // Goes backwards from each row of the shadow to the row of the picture that casts it. With
    // size 100 and foot 90, ground is 83; for y = 63, up is 20 / 0.4 = 50, so row 33 is drawn
    // there, 21 pixels further right and with 0.255 of its cover.
    for (int y = 0; y < std::min(down, int(ground) + 1); ++y) {
        const float up = (ground - float(y)) / Flat;
        const int from = int(ground - up);
        if (from < 0) continue;
        const float alpha = 0.34f * (1 - 0.5f * up / wide), shift = up * Lean;
        for (int x = int(shift); x < across; ++x)
            if (const int source = int(float(x) - shift); source >= 0 && source < size)
                cast[std::size_t(y * across + x)] = alpha * picture.Row(from)[source][3];
    }
    Blur(cast, across, down, wide * 0.018f);
    // If no pixel near the foot is more than half covered, left is still size and right 0, and
    // there is no patch.
    if (right > left) {
        const float half = float(right - left) / 2 + wide * 0.035f, high = std::max(wide * 0.07f, half * 0.4f);
        const Figure stands = Figure::Ellipse({float(left + right) / 2 + wide * 0.02f, float(foot) - wide * 0.045f},
                                              {2 * half, 2 * high});
        const Bounds area = stands.Area();
        // Bottom is the smaller y of the bounds, so the rows run from there to Top.
        for (int y = std::max(0, int(area.Bottom())); y < std::min(down, int(area.Top()) + 1); ++y)
            for (int x = std::max(0, int(area.Left())); x < std::min(across, int(area.Right()) + 1); ++x)
                patch[std::size_t(y * across + x)] =
                    0.46f * Unit(0.5f - stands.Distance(float(x) + 0.5f, float(y) + 0.5f));
        Blur(patch, across, down, wide * 0.03f);
    }
    Bitmap made(across, down);
    const Ink ink = ToInk(colour);
    // The larger of the two, not their sum: otherwise the shadow would be darker where cast and
    // patch overlap.
    for (std::size_t i = 0; i < pixels; ++i)
        if (const float cover = std::max(cast[i], patch[i]); cover > 1e-5f) made.pixels[i] = ToPixel(ink * All(cover));
    return made;
}

namespace {
// In a fifth of the size: the blur hides it.
constexpr int Part = 5;
void Shrink(const Bitmap& scene, Raster& small, int y) {
    for (int x = 0; x < small.Width(); ++x) {
        // Blue lies in the low half of others and red in the high half. 25 pixels add up to 6375
        // at most, so blue can't run over into red.
        std::uint32_t others = 0, green = 0; // two colours are added up in one number
        for (int row = 0; row < Part; ++row) {
            const std::uint32_t* from = scene.Row(std::min(y * Part + row, scene.height - 1));
            for (int column = 0; column < Part; ++column) {
                const std::uint32_t pixel = from[std::min(x * Part + column, scene.width - 1)];
                others += pixel & 0xFF00FF;
                green += pixel >> 8 & 0xFF;
            }
        }
        small.Row(y)[x] =
            Ink{float(others >> 16), float(green), float(others & 0xFFFF), 255 * Part * Part} / All(255 * Part * Part);
    }
}
} // namespace

Bitmap BehindPanel(const Bitmap& scene, Colour veil, const ShareWork& share) {
    Raster small(scene.width / Part, scene.height / Part);
    // Each part writes one row of its own, so parts need no lock. The call must come back only
    // when all are done, as the blur reads every row.
    share(std::size_t(small.Height()), [&](std::size_t y) { Shrink(scene, small, int(y)); });
    small.Blur(3);
    const Ink over = ToInk(veil);
    for (int y = 0; y < small.Height(); ++y)
        for (int x = 0; x < small.Width(); ++x) {
            Ink& q = small.Row(y)[x];
            q /= All(std::max(q[3], 0.01f)); // the blur took nothing from beyond the border
            Lay(q, over);
        }
    const Bitmap source(small);
    Bitmap made(scene.width, scene.height);
    Stroke whole;
    whole.kind = Stroke::Kind::Mapped;
    whole.picture = &source;
    whole.area = whole.clip = {0, 0, made.width, made.height};
    whole.mapping.acrossX = float(source.width) / float(made.width);
    whole.mapping.downY = float(source.height) / float(made.height);
    constexpr int Strip = 64;
    share(std::size_t((made.height + Strip - 1) / Strip), [&](std::size_t i) {
        const int top = int(i) * Strip;
        // Strips don't overlap, so they can be painted at once. A height of 1080 makes 17 of them,
        // the last from 1024 to 1080.
        Paint(made, 0, 0, {0, top, made.width, std::min(top + Strip, made.height)}, {whole});
    });
    made.opaque = true;
    return made;
}
