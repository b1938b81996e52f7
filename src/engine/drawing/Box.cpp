/*
 * Paints a box with its shadow, lip, line and gloss into a raster that is larger than the box by
 * BoxMargin() on each side. Each part covers some of the one before, so their order makes the
 * look. Who places the picture has to take off the same margin.
 */
#include "engine/drawing/Box.h"
#include "engine/Canvas.h"
#include "engine/drawing/Ink.h"

// A blur of 10 and a drop of 4 give 22; without a shadow one pixel is left for the soft edge.
int BoxMargin(const BoxStyle& style) {
    return style.shadow > 0 ? int(std::ceil(style.shadowBlur * 1.6f + std::abs(style.shadowDrop))) + 2 : 1;
}
// The 9 or 4 units cover the inner shade or the bright line, which PaintBox() lets fade out within
// them.
int BoxEdge(const BoxStyle& style) {
    return int(std::ceil(style.radius + style.lipHeight + style.lineWidth +
                         (style.innerShade > 0 ? 9 : 4) * style.unit)) +
           1;
}

// From below: shadow, lip, line, face, the bright inner line at its top, gloss.
Raster PaintBox(const BoxStyle& style, int width, int height) {
    constexpr Colour shadow{0.29f, 0.14f, 0.07f}, shade{0.42f, 0.23f, 0.12f};
    const auto margin = float(BoxMargin(style));
    const Vec2 size{float(width), float(height)}, centre = size * 0.5f + Vec2{margin, margin};
    Raster made(width + 2 * int(margin), height + 2 * int(margin));
    const Figure whole = Figure::Box(centre, size, style.radius);
    if (style.shadow > 0) {
        // Its colour doesn't matter: only the silhouette is kept, and it replaces the whole
        // raster, so this has to come first.
        made.Draw(Figure::Box(centre + Vec2{0, style.shadowDrop}, size, style.radius), Colour{1, 1, 1});
        made = made.Silhouette(shadow.Faded(style.shadow), 0, style.shadowBlur);
    }
    if (style.lipHeight > 0) made.Draw(whole, style.lip);

    // The lip is what the shorter box leaves free below: of 60 pixels with a lip of 6 and a line
    // of 2, the face gets 50.
    const float tall = size.y - style.lipHeight, line = style.lineWidth;
    const Vec2 middle{centre.x, margin + tall / 2};
    const Figure outer = Figure::Box(middle, {size.x, tall}, style.radius);
    if (line > 0) made.Draw(outer, style.line);
    const Figure face = Figure::Box(middle, {size.x - 2 * line, tall - 2 * line}, std::max(0.f, style.radius - line));
    const float top = margin + line, inner = tall - 2 * line;
    const float unit = style.unit;
    Cover(
        made, face.Area(), [&](float x, float y) { return face.Distance(x, y); },
        [&](float x, float y) {
            const float down = (y - top) / inner, depth = -face.Distance(x, y);
            const Colour colour = Mix(style.face, style.faceBelow, Unit(down));
            // Strongest at the edge, gone 9 units inside, and down to a fifth at the bottom.
            if (style.innerShade > 0)
                return Mix(colour, shade, style.innerShade * (1 - Smooth(0, 9 * unit, depth)) * Unit(1.2f - down));
            if (line > 0 && colour.a > 0.99f)
                return Mix(colour, Colour{},
                           0.65f * (1 - Smooth(1.2f * unit, 3.4f * unit, depth)) * Unit(1.1f - down * 1.3f));
            return colour;
        });
    if (style.gloss > 0) {
        const float high = inner * 0.44f, wide = size.x - 2 * line - 7 * unit;
        const Vec2 place{centre.x, top + 3.5f * unit + high / 2};
        if (wide > 2 && high > 1)
            made.Draw(Figure::Box(place, {wide, high}, std::max(2.f, style.radius - line - 3 * unit)),
                      Fill(Colour{1, 1, 1, style.gloss}, Colour{1, 1, 1, style.gloss * 0.45f}));
    }
    return made;
}
