/*
 * Moves a layer by a share of the view's distance from its origin point, and carries children that
 * fall out of a rectangle around the view back in. Start must come first: it notes the layer's
 * place and measures the rectangle from the children.
 */
#include "motion/ParallaxLayer.h"
#include "engine/Screen.h"

namespace {
constexpr float RoomAround = 6; // of the children, in which none is seen to jump

// How far something moves that fell out of the space from low to high: by as many of its lengths as bring it back.
float WayBack(const ParallaxLayer::Axis& axis, float at, float low, float high) {
    // The edge tested is the one across, near which the child would come in again.
    const auto allowed = [&](float edge) {
        return !axis.limits || (axis.limits->first <= edge && edge <= axis.limits->second);
    };
    const float length = high - low;
    // From 0 to 10, a child at -3 moves by 10 and one at -13 by 20; both land at 7.
    if (at < low && allowed(high)) return (std::trunc((low - at) / length) + 1) * length;
    if (at > high && allowed(low)) return -(std::trunc((at - high) / length) + 1) * length;
    return 0;
}
} // namespace

void ParallaxLayer::Start() {
    startingLocalPosition = GetObject().Local().position;
    const auto& children = GetObject().Children();
    if (children.empty()) {
        settings.x.wraps = settings.y.wraps = false;
        return;
    }
    // The room on both sides makes the length at least 12, even for a single child, so WayBack
    // never divides by zero.
    const auto edges = [&](float Vec3::* side) {
        const auto [low, high] =
            std::ranges::minmax(children, {}, [&](const Object* child) { return child->World().position.*side; });
        return std::pair(low->World().position.*side - RoomAround, high->World().position.*side + RoomAround);
    };
    const auto [left, right] = edges(&Vec3::x);
    const auto [bottom, top] = edges(&Vec3::y);
    bounds = UberBounds(left, right, bottom, top);
}

void ParallaxLayer::LateUpdate() {
    const Vec2 moved = View::Instance().centre - settings.originPoint;
    const float factor =
        settings.type == ParallaxTypeID::Foreground ? -settings.movementFactor : settings.movementFactor;
    // Worked out from the starting place each time, so no error adds up over the frames.
    Vec3 place = startingLocalPosition;
    if (!settings.x.locked) place.x += factor * moved.x;
    if (!settings.y.locked) place.y += factor * moved.y;
    if (place != GetObject().Local().position) GetObject().SetPosition(place);
    if (settings.x.wraps || settings.y.wraps) Wrap();
}
void ParallaxLayer::Wrap() {
    bounds.CenterOn(View::Instance().centre.x, View::Instance().centre.y);
    for (Object* child : GetObject().Children()) {
        const Vec3 at = child->World().position;
        Vec3 place = child->Local().position;
        if (settings.x.wraps) place.x += WayBack(settings.x, at.x, bounds.Left, bounds.Right);
        if (settings.y.wraps) place.y += WayBack(settings.y, at.y, bounds.Bottom, bounds.Top);
        if (place != child->Local().position) child->SetPosition(place);
    }
}
