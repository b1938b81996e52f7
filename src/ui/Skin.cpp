/*
 * Holds the faces of all boxes in one table and derives the text styles that go with them. Style,
 * Light and Filling read the table by the number of the look, so its rows must stand in the order
 * of the enum. All text styles pass through Legible, which enlarges small letters on wide screens,
 * so a size that is asked for isn't always the size that is drawn.
 */
#include "ui/Skin.h"
#include "engine/Screen.h"

namespace {
// With an alpha of 0: for faces that have no line or lip.
constexpr Colour None = Rgb(0, 0);

struct Row {
    // For the reader of the table only; rows are found by position, not by this.
    Look look;
    BoxStyle style;
    // The button looks bring their own dark colour; the rows that name none take Ink.
    Colour rim = Skin::Ink; // of texts on it
};
// What stands on the screen: radius, face, line, lip, gloss, shadow (blur, drop, strength), inner shade.
constexpr Row Rows[] = {
    {Look::Leaf,
     {32, Rgb(0xA5E65B), Rgb(0x62BE2F), Rgb(0x3C8A1B), 4, Rgb(0x3C8A1B), 9, 0.42f, 6, 5, 0.25f},
     Rgb(0x2F7314)},
    {Look::Sun,
     {32, Rgb(0xFFE36E), Rgb(0xFFB42B), Rgb(0xC9740F), 4, Rgb(0xC9740F), 9, 0.45f, 6, 5, 0.25f},
     Rgb(0xA65A08)},
    {Look::Sky,
     {32, Rgb(0x7FD6FF), Rgb(0x38A6F0), Rgb(0x1D6FB6), 4, Rgb(0x1D6FB6), 9, 0.42f, 6, 5, 0.25f},
     Rgb(0x175C99)},
    {Look::Grape,
     {32, Rgb(0xC9A0FF), Rgb(0x8D5BEA), Rgb(0x5A31AE), 4, Rgb(0x5A31AE), 9, 0.40f, 6, 5, 0.25f},
     Rgb(0x4B2796)},
    {Look::Coral,
     {32, Rgb(0xFF9C86), Rgb(0xF2543F), Rgb(0xAE2F20), 4, Rgb(0xAE2F20), 9, 0.40f, 6, 5, 0.25f},
     Rgb(0x96261A)},
    {Look::Off, {32, Rgb(0xDAD2C6), Rgb(0xBDB2A3), Rgb(0x93877A), 4, Rgb(0x93877A), 9, 0.30f}, Rgb(0x7B7065)},
    {Look::Window, {48, Rgb(0xFFF4DE), Rgb(0xFFF4DE), Rgb(0xD9954F), 7, Rgb(0xA9642D), 12, 0, 26, 16, 0.40f}},
    {Look::Inset, {30, Rgb(0xF1DAB2), Rgb(0xF1DAB2), None, 0, None, 0, 0, 0, 0, 0, 0.25f}},
    {Look::Card, {26, Rgb(0xFFFFFF), Rgb(0xFFF4DF), Rgb(0xEACB98), 3, Rgb(0xD9AE72), 7, 0, 8, 5, 0.16f}},
    {Look::CardGold, {26, Rgb(0xFFF9D8), Rgb(0xFFE491), Rgb(0xF4A92B), 4, Rgb(0xD0811A), 7, 0, 8, 5, 0.2f}},
    {Look::CardPass, {26, Rgb(0xF4E9FF), Rgb(0xD9BEFF), Rgb(0x9565E6), 4, Rgb(0x6B3FBD), 7, 0, 8, 5, 0.2f}},
    {Look::CardOff, {26, Rgb(0xEDE6DB), Rgb(0xE2D8C9), Rgb(0xCFC2AF), 3, Rgb(0xBEB09B), 7}},
    {Look::Bubble, {36, Rgb(0xFFFFFF), Rgb(0xFFF7E8), Rgb(0xD9954F), 5, Rgb(0xA9642D), 6, 0, 16, 10, 0.3f}},
    {Look::Tip, {20, Rgb(0x5A3A2D), Rgb(0x472C22), None, 0, None, 0, 0, 10, 6, 0.3f}},
    {Look::Field, {26, Rgb(0xFFF3DA), Rgb(0xFFFCF3), Rgb(0xD6AE77), 4, None, 0, 0, 0, 0, 0, 0.18f}},
    {Look::Pill, {40, Rgb(0xFFFDF6), Rgb(0xFFF0D2), Rgb(0xC98B4E), 3, Rgb(0xA9642D), 5, 0, 8, 5, 0.28f}},
    {Look::Well, {40, Rgb(0x6E4A38), Rgb(0x8A6049), None, 0, None, 0, 0, 0, 0, 0, 0.35f}},
    {Look::Round, {99, Rgb(0xFFFFFF), Rgb(0xFFEBC6), Rgb(0xD9954F), 5, Rgb(0xA9642D), 8, 0, 10, 7, 0.32f}},
    {Look::Tab, {30, Rgb(0xF3D9AE), Rgb(0xE6C08A), Rgb(0xC28B4D), 4, None, 0, 0.25f}},
    {Look::TabOn, {30, Rgb(0xFFFAEF), Rgb(0xFFF6E4), Rgb(0xD9954F), 5, None, 0, 0, 6, -2, 0.12f}},
    {Look::Dot, {99, Rgb(0xFF8A75), Rgb(0xF0402C), Rgb(0xFFFFFF), 4, None, 0, 0.3f, 5, 3, 0.3f}},
};
// This proves the number of rows, not their order. Two rows that changed places would still
// compile, and swap their looks. A new look needs its row at the same place as in the enum.
static_assert(std::size(Rows) == std::size_t(Look::Count));

const Row& Of(Look look) {
    // There is no check of the range: Look::Count has no row and must not be passed.
    return Rows[std::size_t(look)]; // they stand in the order of the looks
}
// A wide screen is a small one, and has room for larger notes.
float Legible(float size) {
    // From a width of about 2112 on, sizes below 28 grow by 28/24: Note goes from 24 to 28, Tiny
    // from 22 to 25.7. Body and larger sizes stay.
    return size < Skin::Body && Skin::Widening() > 1.1f ? size * Skin::Body / Skin::Note : size;
}
// White is read by its dark rim and a small drop.
TextStyle Rimmed(float size, Colour rim, TextStyle::Align align) {
    // Enlarged first, so that rim and drop follow the final size. A Heading of 50 gets a rim of 5
    // and a drop of 2.5; up to 24 the rim stays at 2.4, or it would be too thin to see.
    size = Legible(size);
    return {size, Skin::White, rim, std::max(2.4f, size / 10), size / 20, align};
}
} // namespace

const BoxStyle& Skin::Style(Look look) {
    return Of(look).style;
}
const BoxStyle& Skin::Filling(Look button) {
    // Made at the first call and kept, since callers get references into it.
    static const auto fillings = [] {
        // One for each look from Leaf to Off. This counts on the buttons being the first in the
        // enum; a look put before them, or between them, gets a filling as well.
        std::array<BoxStyle, std::size_t(Look::Off) + 1> made;
        for (std::size_t i = 0; i < made.size(); ++i)
            made[i] = {.radius = 40, .face = Rows[i].style.face, .faceBelow = Rows[i].style.faceBelow, .gloss = 0.5f};
        return made;
    }();
    // A look after Off has no filling, and at() throws for it.
    return fillings.at(std::size_t(button));
}

TextStyle Skin::Dark(float size, TextStyle::Align align, Colour colour) {
    return {.size = Legible(size), .colour = colour, .align = align};
}
TextStyle Skin::Light(float size, Look on, TextStyle::Align align) {
    // The look is the face that the text lies on, not one for the text itself; only its rim colour
    // is used.
    return Rimmed(size, Of(on).rim, align);
}
TextStyle Skin::OverMap(float size, TextStyle::Align align) {
    return Rimmed(size, Ink, align);
}
TextStyle Skin::Plain(float size, Colour colour) {
    return {.size = Legible(size), .colour = colour};
}
float Skin::Widening() {
    // 1920 is the width of 16:9 at a height of 1080. A width of 2340 gives about 1.22; narrower
    // screens give 1, so nothing shrinks by it.
    return std::max(1.f, Screen::UIWidth() / 1920);
}
