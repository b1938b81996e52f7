#include "bubbles/Component_ShowNpcOrder.h"
#include "engine/widgets/Brush.h"
#include "ui/GuideGate.h"
#include "ui/Skin.h"

void Component_ShowNpcOrder::Update() {
    const bool isHome = producter && !GuideGate::isRunFiveTwo() && producter->Thing().IsRightMetaCell() &&
                        producter->Thing().OnLivingLand();
    std::optional<NPCObject::Order> now = isHome ? NPCObject::OrderOf(*producter) : std::nullopt;
    if (now && !order) Swing();
    order = std::move(now);
    area = order ? Rect({0, 56}, {112, 112}) : Rect();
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
