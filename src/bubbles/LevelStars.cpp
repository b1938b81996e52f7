/*
 * Draws a row of stars that fills up to a level and its fraction. The derived classes say through
 * Thing() whose stars they are, where null hides them, and through Reached() how far it has come.
 * Update moves shown towards that value, and Paint draws from shown alone. Swell makes the object
 * stretch and flash while the star being won grows.
 */
#include "bubbles/LevelStars.h"
#include "board/MasterObjectMover.h"
#include "engine/Time.h"
#include "engine/widgets/Brush.h"
#include "motion/Pulse.h"
#include "motion/Tween.h"
#include "objects/CastleObject.h"
#include "objects/MineObject.h"

namespace {
constexpr float Side = 46;
constexpr int MineSlots = 3;
} // namespace

void LevelStars::Awake() {
    GetObject().SetPosition(Vec3(0, above));
    Update();
}
void LevelStars::Update() {
    const DrawnObject* thing = Thing();
    const bool isSeen = thing && thing->IsRightMetaCell() && thing->OnLivingLand();
    // An empty area means that the stars were hidden until now, so they pop once when they appear.
    if (isSeen && area == Rect()) Tween::PunchScale(GetObject(), "PunchConfirmPopup", 1, {0.06f, 0.06f});
    area = isSeen ? Rect(float(slots) * Side, Side) : Rect();
    // Has to come before Reached(), which uses the castle or mine without a test of its own.
    if (!thing) return;
    constexpr float frames = 25;
    const float reached = Reached();
    // The first value and any drop are taken over at once; only a gain flows in.
    if (shown < 0 || reached < shown) shown = target = reached;
    // The missing part is spread over 25 updates: from 2 to 2.5 it is 0.02 each time.
    if (reached != target) perFrame = (std::exchange(target, reached), reached - shown) / frames;
    shown = std::min(target, shown + perFrame);
    const float step = (swelling.size - 1) * Time::Delta() / swelling.seconds;
    nextSize = std::clamp(nextSize + (isSwelling ? step : -step), 1.f, swelling.size);
}
void LevelStars::Swell(DrawnObject& thing, bool on) {
    // The castle calls this on each update, so an unchanged state must not start the tween anew.
    if (on == std::exchange(isSwelling, on)) return;
    Component_LightFlash::Set(thing, on, 0.6f, 0.15f);
    if (on) return Tween::ScaleTo(thing, "hungry", swelling.seconds, {1, 1.03f}, Tween::Loop::PingPong);
    Tween::EaseBackToOriginalScale(thing);
}
void LevelStars::Paint(const Brush& brush) const {
    if (area.Width() <= 0) return;
    int star = 0;
    for (const Rect& place : area.Columns(slots)) {
        // With 2.4 shown, the stars get 1, 1, 0.4 and then 0. The one that swells is number
        // int(2.4) = 2, counted from 0; once all are full, none matches.
        const float share = std::clamp(shown - float(star), 0.f, 1.f);
        const float size = Side * (star == int(shown) ? nextSize : 1);
        brush.Picture("starBar_Empty", place.centre, size);
        if (share > 0) {
            const Brush::Clip clip(brush, place.Middle(size, size).AtLeft(size * share));
            brush.Picture("starBar_Mine2", place.centre, size);
        }
        ++star;
    }
}

Component_CastleStar::Component_CastleStar(CastleObject& castle)
    : LevelStars(CastleObject::MaxLevel, 0.1f, {1.55f, 0.5f}), castle(castle) {}
const DrawnObject* Component_CastleStar::Thing() const {
    return castle ? &castle->Thing() : nullptr;
}
float Component_CastleStar::Reached() const {
    return float(castle->CurentLevel()) + castle->StarFillAmount();
}
void Component_CastleStar::Update() {
    // While it eats, the stars and the swelling stay as they are.
    if (!castle || castle->IsEating()) return;
    LevelStars::Update();
    const Ref<DrawnObject> held = MasterObjectMover::Instance().ActiveObject();
    Swell(castle->Thing(), held && MasterObjectMover::IsDraggingObject() && castle->CanBeFedWith(*held));
}

Component_MineStar::Component_MineStar(MineObject& mine) : LevelStars(MineSlots, 0.1f, {1.75f, 0.35f}), mine(mine) {}
void Component_MineStar::TouchScale() {
    if (Thing() && mine->StarCount() > 0 && mine->StarCount() < MineSlots) Swell(mine->Thing(), true);
}
void Component_MineStar::TouchStop() {
    if (mine) Swell(mine->Thing(), false);
}
const DrawnObject* Component_MineStar::Thing() const {
    // A mine that can loop and has no loot shows no stars.
    return mine && (!mine->CanLoop() || mine->HasLoot()) ? &mine->Thing() : nullptr;
}
float Component_MineStar::Reached() const {
    return float(mine->StarCount()) + mine->StarFillAmount();
}
