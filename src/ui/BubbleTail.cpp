/*
 * Places and draws the pointer of a bubble. At lets it overlap the bubble's edge, and Draw bakes
 * one picture for each direction, under its own name, from triangles laid over each other: lip,
 * line and face.
 */
#include "ui/BubbleTail.h"
#include "engine/drawing/Ink.h"
#include "engine/widgets/Brush.h"
#include "ui/Skin.h"

Rect BubbleTail::At(const Rect& bubble, float x, bool isUp) {
    constexpr float line = 6, lip = 6;
    // Upwards, at a bubble top of 100, the centre lies at 116 and the tail spans 94 to 138, so 6
    // of it cover the line.
    const float y = isUp ? bubble.Top() + Height / 2 - line : bubble.Bottom() - Height / 2 + line + lip;
    return {{x, y}, {Width, Height}};
}
void BubbleTail::Draw(const Brush& brush) {
    brush.Baked(isUp ? "bubble tail up" : "bubble tail", Area(), [isUp = isUp](Raster& on) {
        const BoxStyle& bubble = Skin::Style(Look::Bubble);
        const float w = float(on.Width()), h = float(on.Height()), unit = h / Height;
        const float line = bubble.lineWidth * unit, lip = isUp ? 0 : bubble.lipHeight * unit;
        // The figures for lip and line reach further and wider, so the face drawn last leaves them
        // showing as rims.
        const auto corner = [&](float lower, float wider) {
            const float side = 12 * unit - wider, tip = h - line - lip - 6 * unit + lower, foot = isUp ? h : 0;
            return Figure::Polygon({{side, foot}, {w - side, foot}, {w / 2, isUp ? h - tip : tip}}).Grown(3 * unit);
        };
        if (!isUp) on.Draw(corner(line + lip, line), bubble.lip);
        on.Draw(corner(line, line), bubble.line);
        on.Draw(corner(0, 0), isUp ? bubble.face : bubble.faceBelow);
    });
}
