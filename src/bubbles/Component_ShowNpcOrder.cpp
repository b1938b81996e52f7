/*
 * Shows what a neighbour wants in a bubble by his house. Update asks NPCObject afresh for the
 * order and sets the area from it, and Paint draws from what Update stored, so both agree within a
 * frame.
 */
#include "bubbles/Component_ShowNpcOrder.h"
#include "bubbles/Faces.h"
#include "engine/widgets/Brush.h"
#include "ui/GuideGate.h"
#include "ui/Skin.h"

void Component_ShowNpcOrder::Update() {
    const bool isHome = producter && !GuideGate::isRunFiveTwo() && producter->Thing().IsRightMetaCell() &&
                        producter->Thing().OnLivingLand();
    std::optional<NPCObject::Order> now = isHome ? NPCObject::OrderOf(*producter) : std::nullopt;
    if (now && !order) {
        // Returning here leaves the stored order empty, so the bubble still counts as new later
        // and swings in once the effect is over.
        if (producter->Thing().spawnReplaceEffect) return; // he is just moving in
        Swing(1, 0.25f);
    }
    order = std::move(now);
    area = order ? Room() : Rect();
}
// Over his head, or aside, where he would hide who stands behind him.
Rect Component_ShowNpcOrder::Room() const {
    constexpr Vec2 size{112, 112}, middle{0, 56};
    const DrawnObject& thing = producter->Thing();
    const WorldPoint head = thing.Position2D() + Vec2{0, Above(thing)};
    // Tries the middle first, then the smaller steps aside before the wider ones. If each place
    // would cover a face, the middle is taken after all.
    for (const float aside : {0.f, -50.f, 50.f, -90.f, 90.f}) {
        const Vec2 at = middle + Vec2{aside, 0};
        if (!Faces::IsOnOne(head + at * Unit, size * (Unit / 2), &thing)) return {at, size};
    }
    return {middle, size};
}
void Component_ShowNpcOrder::Paint(const Brush& brush) const {
    if (!order) return;
    using Look = NPCObject::OrderLook;
    constexpr float side = 52;
    const bool isMade = order->look == Look::Making;
    brush.Box(Skin::Style(order->look == Look::Finished ? ::Look::CardGold : ::Look::Bubble), area);
    brush.Icon(isMade ? "icon_Clock" : order->what, area.centre + Vec2{0, 3}, isMade ? 72 : 104);
    const Vec2 corner = area.centre + area.extents * 0.82f;
    if (order->look == Look::Finished) brush.Picture("icon_Tick", corner, side);
    if (order->look != Look::CanMake) return;
    brush.Box(Skin::Style(::Look::Dot), {corner, {side, side}});
    brush.Text("!", corner, Skin::Plain(Skin::Value));
}
