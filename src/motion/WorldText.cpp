/*
 * Draws lines of text at a point of the world with letters sized by the screen, and estimates the
 * bounds they take up in world units.
 */
#include "motion/WorldText.h"
#include "engine/Screen.h"
#include "engine/Text.h"
#include "ui/Skin.h"

void WorldText::Draw(Canvas& canvas) {
    const Place& place = GetObject().World();
    // On a screen half as high as UIHeight this is 0.5, and letters, rim and drop shrink together.
    const float pixels = float(Screen::Instance().height) / Screen::UIHeight;
    TextStyle style = Skin::OverMap(size);
    for (float* part : {&style.size, &style.rimWidth, &style.drop}) *part *= pixels;
    PixelPoint at = View::ToPixels(WorldPoint(place.position.XY()));
    const auto lines = Text::Split(text, '\n');
    for (std::size_t i = lines.size(); i-- > 0;) { // from below
        if (i == 0 && first > 1) {
            // Makes room for the larger letters: at size 20 and first 1.5 the line rises by
            // another 5.
            at.y += style.size * 0.5f * (first - 1);
            for (float* part : {&style.size, &style.rimWidth, &style.drop}) *part *= first;
            style.colour = firstColour;
        }
        canvas.DrawText(lines[i], at, style, place.alpha);
        at.y += style.size * 1.1f;
    }
}
Bounds WorldText::WorldBounds() const {
    const float unit = 2 * View::Instance().size / Screen::UIHeight;
    // Counts each character as a full letter size wide, line breaks included, so the width is a
    // generous guess.
    return {GetObject().World().position.XY(), Vec2{float(text.size()), 2 + first} * (size * unit)};
}
