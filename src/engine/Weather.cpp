#include "engine/Weather.h"
#include "engine/Canvas.h"
#include "engine/drawing/Ink.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include <numbers>

namespace {
// Again and again, each time in another place, and not each time: how far the present turn is, from 0 to 1.
struct Turn {
    int number;
    float share;
    Turn(float seconds, float phase) {
        const double turns = Time::Slowly() / seconds + phase;
        number = int(std::floor(turns));
        share = float(turns - std::floor(turns));
    }
    float Swell() const { return std::sin(share * std::numbers::pi_v<float>); }
};
// Of a place on the canvas of a picture.
WorldPoint PlaceIn(Vec2 at, WorldPoint middle, float size) {
    return middle + Vec2{at.x - 50, 50 - at.y} * (size / 100);
}

void DrawSmoke(Canvas& canvas, WorldPoint chimney, int x, int y) {
    constexpr int Puffs = 3, TogetherFor = 4; // turns in which a house goes on, or doesn't
    constexpr float Seconds = 4.8f, Often = 0.6f;
    for (int i = 0; i < Puffs; ++i) {
        const Turn puff(Seconds, float(i) / Puffs + Chance(x, y, 1));
        if (Chance(x, y, 2 + puff.number / TogetherFor) > Often) continue;
        const float t = puff.share;
        const WorldPoint at = chimney + Vec2{0.3f * t * t, 0.75f * t};
        canvas.DrawPicture("fx_Puff", View::ToPixels(at), (0.2f + 0.34f * t) * View::PixelsPerUnit(), {},
                           Smooth(0, 0.15f, t) * (1 - t * t));
    }
}
void DrawGlints(Canvas& canvas, const Bounds& water, WorldPoint middle, float size, int x, int y) {
    constexpr int Glints = 3;
    for (int i = 0; i < Glints; ++i) {
        const Turn glint(1.7f, float(i) / Glints + Chance(x, y, 3));
        if (Chance(x, y, 4 * glint.number + i) > 0.7f) continue;
        const float angle = 2 * std::numbers::pi_v<float> * Chance(glint.number, x + i, y),
                    far = std::sqrt(Chance(glint.number, x + i, y + 1));
        const Vec2 at = water.centre + Vec2{std::cos(angle) * water.extents.x, std::sin(angle) * water.extents.y} * far;
        canvas.DrawPicture("fx_Glint", View::ToPixels(PlaceIn(at, middle, size)), 0.24f * View::PixelsPerUnit(), {},
                           glint.Swell() * glint.Swell());
    }
}
} // namespace

float Weather::Wind(WorldPoint at) {
    constexpr double Speed = 3; // of the gusts, in world units a second
    const double here = Time::Softly() - (0.93 * at.x + 0.36 * at.y) / Speed;
    const float gust = Smooth(0.3f, 1.7f, float(std::sin(here * 0.53) + std::sin(here * 0.83 + 2)));
    return gust * (0.6f + 0.4f * float(std::sin(here * 4.2 + at.x)));
}

void Weather::Draw(Canvas& canvas, const Recipe& recipe, WorldPoint middle, float size) {
    const int x = int(middle.x * 16), y = int(middle.y * 16); // no two of them together
    if (recipe.smoke) DrawSmoke(canvas, PlaceIn(*recipe.smoke, middle, size), x, y);
    if (recipe.water) DrawGlints(canvas, *recipe.water, middle, size, x, y);
}
