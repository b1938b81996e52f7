/*
 * Turns measures in a widget's own units into pixels and hands the drawing to the canvas. Points
 * go through origin and unit, lengths through Scale, and the brush's alpha goes along with what is
 * drawn. Styles are scaled in copies, so the caller's stay as they are. Things works otherwise: it
 * moves the shared View for one draw and puts it back.
 */
#include "engine/widgets/Brush.h"
#include "engine/Drawable.h"
#include "engine/Screen.h"
#include "engine/Studio.h"

// An axis of unit is negative where the widget is mirrored; extents must stay positive all the
// same.
Bounds Brush::ToPixels(const Rect& area) const {
    return {ToPixels(area.centre), {area.extents.x * std::abs(unit.x), area.extents.y * std::abs(unit.y)}};
}

void Brush::Picture(const std::string& name, Vec2 at, float size, const Tint& tint, bool flipped) const {
    // Two mirrorings cancel out: a flipped picture in a mirrored widget is drawn unflipped.
    canvas.DrawPicture(name, ToPixels(at), size * Scale(), tint, alpha, angle, flipped != (unit.x < 0));
}
void Brush::Icon(const std::string& name, Vec2 at, float size, const Tint& tint, bool flipped) const {
    constexpr float full = 84, most = 0.8f; // of 100; the larger ones of a chain stay a little larger
    const Bounds& area = Studio::Current()->Pictures().Area(name);
    const float side = 2 * std::max(area.extents.x, area.extents.y);
    if (side <= 0 || side >= full) return Picture(name, at, size, tint, flipped);
    // With a drawn part 42 wide and size 100 the factor is 2^0.8 = 1.74, so it shows about 73
    // wide; an exponent of 1 would bring every icon to 84.
    const float larger = size * std::pow(full / side, most);
    // Measured at the enlarged size, and mirrored with the picture, so that the middle of the
    // drawn part lands on `at`.
    const Vec2 off = (area.centre - Vec2{50, 50}) * (larger / 100);
    Picture(name, at + Vec2{flipped ? off.x : -off.x, off.y}, larger, tint, flipped);
}
void Brush::Box(const BoxStyle& style, const Rect& area) const {
    const float k = Scale();
    BoxStyle scaled = style;
    for (float* measure :
         {&scaled.radius, &scaled.lineWidth, &scaled.lipHeight, &scaled.shadowBlur, &scaled.shadowDrop, &scaled.unit})
        *measure *= k;
    canvas.DrawBox(scaled, ToPixels(area), alpha);
}
void Brush::Text(std::string_view text, Vec2 at, const TextStyle& style, float tilt, Vec2 stretch) const {
    TextStyle scaled = style;
    for (float* measure : {&scaled.size, &scaled.rimWidth, &scaled.drop}) *measure *= Scale();
    canvas.DrawText(text, ToPixels(at), scaled, alpha, tilt, stretch);
}
void Brush::Fill(const Rect& area, Colour colour) const {
    canvas.Fill(ToPixels(area), colour.Faded(alpha));
}
void Brush::Baked(const std::string& key, const Rect& area, const std::function<void(Raster&)>& paint,
                  Canvas::Painting when) const {
    canvas.DrawBaked(key, ToPixels(area), paint, alpha, when);
}

// They are drawn as ever, through a view in which they are where the widget is.
void Brush::Things(const Showcase& showcase) const {
    const Place& place = showcase.GetObject().World();
    if (place.scale.x == 0 || place.scale.y == 0) return;
    const Screen& screen = Screen::Instance();
    // Pixels for one unit of the world, so that the object at its own scale comes out at the
    // widget's: Scale 2 and a scale of 0.01 give 200. On a screen 1000 high view.size, half the
    // height in world units, then becomes 2.5.
    const float pixels = Scale() / std::abs(place.scale.y);
    const Vec2 off = ToPixels(Vec2()) - PixelPoint(float(screen.width) / 2, float(screen.height) / 2);
    View& view = View::Instance();
    const WorldPoint centre = std::exchange(view.centre, WorldPoint(place.position.XY() - off * (1 / pixels)));
    const float size = std::exchange(view.size, float(screen.height) / (2 * pixels));
    showcase.Draw(canvas);
    view.centre = centre;
    view.size = size;
}
