/*
 * Derives the shades of face, line and rim from one colour when it is made, and fits the caption
 * inside the plate as it draws.
 */
#include "quests/NameTag.h"
#include "ui/Skin.h"

NameTag::NameTag(std::string name, Colour colour)
    : caption(std::move(name), Skin::Light(Skin::Speech, Look::Leaf)), style(Skin::Style(Look::Leaf)) {
    // Share of the colour, rest of the other: mix(0.75, 1) lifts 0.4 to 0.55, and mixing with 0
    // darkens.
    const auto mix = [&](float share, float with) {
        const auto part = [=](float value) { return value * share + with * (1 - share); };
        return Colour{part(colour.r), part(colour.g), part(colour.b)};
    };
    style.face = mix(0.75f, 1);
    style.faceBelow = colour;
    style.line = style.lip = mix(0.6f, 0);
    caption.style.rim = mix(1.f / 3, 0);
}
void NameTag::Draw(const Brush& brush) {
    constexpr float oneLine = 72; // a long name has two
    const Rect plate = Area().Middle(std::min(size.x, Width()), Width() > size.x ? size.y : std::min(size.y, oneLine));
    brush.Box(style, plate);
    caption.Draw(brush, plate.Moved(0, style.lipHeight / 2).Inside(16, 6));
}
