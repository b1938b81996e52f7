/*
 * Draws pictures, whole or cut off on the right, and bars with a text over them.
 */
#include "engine/widgets/Views.h"

void Sprite::Draw(const Brush& brush) {
    if (name.empty() || share <= 0) return;
    const float side = std::min(size.x, size.y);
    const auto draw = [&] { brush.Picture(name, {}, side, tint, flipped); };
    if (share >= 1) return draw();
    // The picture keeps its size; at share 0.5 the clip lets its left half through.
    const Brush::Clip clip(brush, Rect(side, side).AtLeft(side * share));
    draw();
}

void Bar::Set(float to, std::string text) {
    // NaN fails the comparison with 0, so it never gets to min.
    value = to > 0 ? std::min(to, 1.f) : 0;
    caption.text = std::move(text);
}
void Bar::Draw(const Brush& brush) {
    brush.Box(*track, Area());
    const Rect inside = Area().Inside(Edge);
    // Its round ends need their room.
    if (value > 0) brush.Box(*fill, inside.AtLeft(std::max(inside.Height(), inside.Width() * value)));
    if (!caption.text.empty()) caption.Draw(brush, Area());
}
