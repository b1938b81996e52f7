#include "bubbles/WorldBubble.h"
#include "engine/Screen.h"
#include "objects/ThingMark.h"

void WorldBubble::Start() {
    const float z = thing ? thing->GetObject().World().position.z : 0;
    const auto& all = GetObject().Parent()->Children();
    const auto isInFront = [&](const Object* other) {
        const Ref<WorldBubble> bubble = other != &GetObject() ? other->Get<WorldBubble>() : nullptr;
        return bubble && bubble->thing && bubble->thing->GetObject().World().position.z < z;
    };
    GetObject().SetOrder(std::size_t(std::ranges::find_if(all, isInFront) - all.begin()));
    Place();
}
void WorldBubble::LateUpdate() {
    thing ? Place() : Remove();
}
void WorldBubble::Place() {
    if (!thing) return;
    const float unit = 2 * View::Instance().size / Screen::UIHeight; // of the screen, in the world
    const WorldPoint head = thing->Position2D() + Vec2{0, ThingMark::Above(*thing)} + beside;
    Object& object = GetObject();
    object.SetScale(unit * grown / object.Parent()->World().scale.y);
    object.SetWorldPosition({head.x, head.y + unit * size.y / 2, 0});
}
