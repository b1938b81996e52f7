/*
 * Draws the marks that hang over things of the board and grow, leap or bob there. Hang makes a
 * mark as a child of the thing, at the height that Above finds; Draw turns its place in the world
 * into a brush, adds the leap and lets the subclass paint. The area a subclass gives is in
 * measures of which 90 make one unit of the world, and it also serves as the bounds for a finger.
 */
#include "objects/ThingMark.h"
#include "engine/Screen.h"
#include "engine/Sequence.h"
#include "engine/Studio.h"
#include "engine/Time.h"
#include "engine/widgets/Brush.h"
#include "motion/Tween.h"
#include "ui/GuideGate.h"
#include "ui/Skin.h"
#include <numbers>

float ThingMark::Above(const DrawnObject& thing) {
    constexpr float most = 0.34f; // of its canvas: a mark may lie on a crown of leaves
    const Ref<Picture> picture = thing.GetPicture();
    if (!picture) return 0;
    const Bounds& seen = Studio::Current()->Pictures().Area(picture->name); // of a canvas of 100, from its top
    // The area is measured from the canvas's top, the result from its middle: an upper edge at 20
    // gives 0.3 of the size, one at 5 gives 0.45 and is held to 0.34.
    const float top = 0.5f - (seen.centre.y - seen.extents.y) / 100;
    return picture->offset.y + std::min(top, most) * picture->size;
}

void ThingMark::Swing(float seconds, float wait) {
    Object& object = GetObject();
    const auto grow = [=, this] { Tween::ScaleTo(GetObject(), "ShowLootScale", seconds, {1, 1}); };
    object.SetScale(wait > 0 ? 0 : 0.1f);
    if (wait > 0)
        Tweens::After(*this, wait, grow);
    else
        grow();
    leaps = true;
}
void ThingMark::PopUp(const Rect& room) {
    // Only the change from no room to some room pops; from one room to another the mark just
    // moves.
    if (area == Rect() && !(room == Rect())) {
        GetObject().SetScale(0);
        Tween::ScaleTo(GetObject(), "ShowLootScale", 0.15f, {1, 1});
    }
    area = room;
}
// One after the other, as the wind comes over the land.
float ThingMark::Leap() const {
    constexpr double Every = 5;
    // A mark 4 units further right leaps a fifth of the cycle later. The 60 keeps the sum above 0
    // there: fmod keeps a minus sign, and a negative t would pass the test below.
    const double t = std::fmod(Time::Softly() + 60 - GetObject().World().position.x / 4, Every);
    return t < 1 ? 0.16f * float(std::sin(t * std::numbers::pi)) : 0;
}

void ThingMark::Draw(Canvas& canvas) {
    const Place& place = GetObject().World();
    const float unit = Unit * View::PixelsPerUnit();
    const WorldPoint at = WorldPoint(place.position.XY()) + Vec2{0, leaps ? Leap() : 0};
    Paint(Brush(canvas, View::ToPixels(at), place.scale * unit, place.alpha, 0));
}
Bounds ThingMark::WorldBounds() const {
    // Neither the leap nor the scale enters here, so the area for a finger keeps still while the
    // mark moves.
    const Place& place = GetObject().World();
    return {place.position.XY() + area.centre * Unit, area.extents * Unit};
}
bool ThingMark::Touched(WorldPoint at) const {
    const Bounds bounds = WorldBounds();
    const Vec2 off = at - WorldPoint(bounds.centre);
    return std::abs(off.x) <= bounds.extents.x && std::abs(off.y) <= bounds.extents.y;
}

LootMark::LootMark(std::string what, bool isWhole)
    : ThingMark({{0, 46}, {90, 88}}), what(std::move(what)), isWhole(isWhole) {}
void LootMark::Show(Ref<LootMark>& mark, const DrawnObject& over, const std::string& what, bool isWhole) {
    // What a mark shows is fixed, so a change hangs a new one, which swings in again. If nothing
    // changed the old one stays, so this can be called at each update.
    if (mark && (mark->what != what || mark->isWhole != isWhole)) ThingMark::TakeDown(mark);
    if (!mark && !what.empty()) mark = Hang<LootMark>(over, what, isWhole);
}
void LootMark::Paint(const Brush& brush) const {
    brush.Box(Skin::Style(isWhole ? Look::Bubble : Look::Coral), area);
    brush.Icon(what, area.centre + Vec2{0, 3}, 85);
}

PriceMark::PriceMark(std::function<std::string()> price)
    : ThingMark({{0, -14}, {124, 44}}), price(std::move(price)), caption("", Skin::Dark(Skin::Value)) {}
void PriceMark::Awake() {
    // Hang has put it at the head of the thing; this brings it down to the root.
    GetObject().SetPosition(Vec3());
    Update();
}
void PriceMark::Paint(const Brush& brush) const {
    if (caption.text.empty()) return;
    brush.Box(Skin::Style(Look::Bubble), area);
    caption.Draw(brush, area.Moved(0, 2));
}

ArrowMark::ArrowMark(float room) : ThingMark({{0, 45 + room}, {90, 90}}) {}
void ArrowMark::Awake() {
    Swing();
}
// Up and down without a pause. A lesson has a hand of its own that points.
void ArrowMark::Paint(const Brush& brush) const {
    if (GuideGate::IsTutoring()) return;
    constexpr float Way = 0.15f / Unit;
    const auto up = float(0.5 - 0.5 * std::cos(Time::Softly() * std::numbers::pi));
    // The picture's middle moves up to 13.5 measures away from its resting place, along a line
    // through the tip, so a lean turns it round the tip.
    const float length = area.extents.y + Way * up;
    const Vec2 tip = area.centre - Vec2{0, area.extents.y}, at = tip + Vec2{std::sin(lean), std::cos(lean)} * length;
    const float angle = -lean * 180 / std::numbers::pi_v<float>;
    Brush(brush.canvas, brush.ToPixels(at), {brush.Scale(), brush.Scale()}, brush.Alpha(), angle)
        .Picture("ArrowTip", {}, 90);
}
