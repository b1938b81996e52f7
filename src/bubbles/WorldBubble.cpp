#include "bubbles/WorldBubble.h"
#include "engine/Screen.h"
#include "objects/ThingMark.h"

void WorldBubble::Start() {
    const float z = owner ? owner->GetObject().World().position.z : 0;
    const auto& all = GetObject().Parent()->Children();
    const auto isInFront = [&](const Object* other) {
        const Ref<WorldBubble> bubble = other != &GetObject() ? other->Get<WorldBubble>() : nullptr;
        return bubble && bubble->owner && bubble->owner->GetObject().World().position.z < z;
    };
    GetObject().SetOrder(std::size_t(std::ranges::find_if(all, isInFront) - all.begin()));
    Place();
}
void WorldBubble::LateUpdate() {
    owner ? Place() : Remove();
}
WorldPoint WorldBubble::Foot() const {
    const Ref<DrawnObject> thing = Thing();
    return thing ? thing->Position2D() : WorldPoint(owner->GetObject().World().position.XY());
}
void WorldBubble::Place() {
    if (!owner) return;
    const float unit = 2 * View::Instance().size / Screen::UIHeight; // of the screen, in the world
    const Ref<DrawnObject> thing = Thing();
    const Vec2 head{0, thing ? ThingMark::Above(*thing) : 0};
    WorldPoint at = Foot() + head + beside + Vec2{0, unit * size.y / 2};
    if (staysOnScreen) at = OnScreen(at, size * (unit / 2));
    Object& object = GetObject();
    object.SetScale(unit * grown / object.Parent()->World().scale.y);
    object.SetWorldPosition({at.x, at.y, 0});
}
WorldPoint WorldBubble::OnScreen(WorldPoint at, Vec2 half) const {
    constexpr float side = 1 / 9.f, top = 0.85f, below = 0.5f; // of the screen; of a thing's height
    const Screen& screen = Screen::Instance();
    const float width = float(screen.width), height = float(screen.height);
    const WorldPoint low = View::ToWorld(PixelPoint(width * side, 0));
    const WorldPoint high = View::ToWorld(PixelPoint(width * (1 - side), height * top));
    const float room = std::max(0.f, (high.x - low.x) / 2 - half.x), middle = (low.x + high.x) / 2;
    at.x = std::clamp(at.x, middle - room, middle + room);
    if (at.y + half.y > high.y) at.y = Foot().y - below - half.y;
    return at;
}
