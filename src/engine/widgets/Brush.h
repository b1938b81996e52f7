#pragma once
#include "engine/Canvas.h"
#include "engine/widgets/Rect.h"

class Showcase;

// A canvas as a widget sees it: in the widget's own units, its centre at 0, scaled, turned and faded as the widget is.
class Brush {
public:
    Brush(Canvas& canvas, PixelPoint origin, Vec2 unit, float alpha, float angle)
        : canvas(canvas), origin(origin), unit(unit), alpha(alpha), angle(angle) {}

    void Picture(const std::string& name, Vec2 at, float size, const Tint& tint = {}, bool flipped = false) const;
    // The same as an icon, which fills its room: what is small on its canvas, like the first steps of a chain, is drawn
    // larger, and in the middle.
    void Icon(const std::string& name, Vec2 at, float size, const Tint& tint = {}, bool flipped = false) const;
    void Box(const BoxStyle& style, const Rect& area) const;
    void Text(std::string_view text, Vec2 at, const TextStyle& style, float tilt = 0, Vec2 stretch = {1, 1}) const;
    void Fill(const Rect& area, Colour colour) const;
    void Baked(const std::string& key, const Rect& area, const std::function<void(Raster&)>& paint,
               Canvas::Painting when = Canvas::Painting::Now) const;
    // Things of the world that stand below the widget, whose object bears the showcase.
    void Things(const Showcase& showcase) const;
    // As long as it lives, nothing is drawn outside.
    class Clip {
    public:
        Clip(const Brush& brush, const Rect& area) : canvas(brush.canvas) { canvas.PushClip(brush.ToPixels(area)); }
        ~Clip() { canvas.PopClip(); }
        Clip(const Clip&) = delete;

    private:
        Canvas& canvas;
    };

    PixelPoint ToPixels(Vec2 point) const { return origin + Vec2{point.x * unit.x, point.y * unit.y}; }
    Bounds ToPixels(const Rect& area) const;
    // Pixels in one unit.
    float Scale() const { return std::abs(unit.y); }
    float Alpha() const { return alpha; }

    Canvas& canvas;

private:
    PixelPoint origin;
    Vec2 unit;
    float alpha, angle;
};
