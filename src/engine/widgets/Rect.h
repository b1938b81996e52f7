#pragma once
#include "engine/Space.h"
#include <algorithm>
#include <vector>

// Room for widgets, measured from the centre of the widget that holds them. A panel is laid out by cutting pieces off:
//     Rect body = window.Inside(36);
//     Rect tabs = body.CutTop(96);
//     Rect foot = body.CutBottom(100, 20);
// so it fits whatever the width of the screen gives.
struct Rect : Bounds {
    Rect() = default;
    Rect(Vec2 size) : Bounds{{}, size * 0.5f} {}
    Rect(float width, float height) : Rect(Vec2{width, height}) {}
    Rect(Vec2 centre, Vec2 size) : Bounds{centre, size * 0.5f} {}
    static Rect Sides(float left, float bottom, float right, float top) {
        return {{(left + right) / 2, (bottom + top) / 2}, {std::max(0.f, right - left), std::max(0.f, top - bottom)}};
    }

    float Width() const { return extents.x * 2; }
    float Height() const { return extents.y * 2; }
    Vec2 Size() const { return extents * 2; }
    Rect Moved(float x, float y) const { return {centre + Vec2{x, y}, Size()}; }
    // The same place, from the centre of a widget that fills another one.
    Rect From(const Rect& other) const { return {centre - other.centre, Size()}; }

    Rect Inside(float margin) const { return Inside(margin, margin); }
    Rect Inside(float x, float y) const {
        return {centre, {std::max(0.f, Width() - 2 * x), std::max(0.f, Height() - 2 * y)}};
    }
    // One that touches a side, or stands in the middle.
    Rect AtLeft(float width) const { return Sides(Left(), Bottom(), Left() + width, Top()); }
    Rect AtRight(float width) const { return Sides(Right() - width, Bottom(), Right(), Top()); }
    Rect AtTop(float height) const { return Sides(Left(), Top() - height, Right(), Top()); }
    Rect AtBottom(float height) const { return Sides(Left(), Bottom(), Right(), Bottom() + height); }
    Rect Middle(float width, float height) const { return {centre, {width, height}}; }

    // Takes a piece off and gives it back; the gap goes too.
    Rect CutLeft(float width, float gap = 0) {
        const Rect piece = AtLeft(width);
        *this = Sides(Left() + width + gap, Bottom(), Right(), Top());
        return piece;
    }
    Rect CutRight(float width, float gap = 0) {
        const Rect piece = AtRight(width);
        *this = Sides(Left(), Bottom(), Right() - width - gap, Top());
        return piece;
    }
    Rect CutTop(float height, float gap = 0) {
        const Rect piece = AtTop(height);
        *this = Sides(Left(), Bottom(), Right(), Top() - height - gap);
        return piece;
    }
    Rect CutBottom(float height, float gap = 0) {
        const Rect piece = AtBottom(height);
        *this = Sides(Left(), Bottom() + height + gap, Right(), Top());
        return piece;
    }
    // Equal parts, from the left or from the top.
    std::vector<Rect> Columns(int count, float gap = 0) const {
        std::vector<Rect> parts;
        const float width = (Width() - gap * float(count - 1)) / float(count);
        for (Rect rest = *this; int(parts.size()) < count;) parts.push_back(rest.CutLeft(width, gap));
        return parts;
    }
    std::vector<Rect> Rows(int count, float gap = 0) const {
        std::vector<Rect> parts;
        const float height = (Height() - gap * float(count - 1)) / float(count);
        for (Rect rest = *this; int(parts.size()) < count;) parts.push_back(rest.CutTop(height, gap));
        return parts;
    }
};
