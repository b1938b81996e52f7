#include "engine/Drawable.h"

namespace {
PerRun<std::vector<Drawable*>> all;
}

const std::vector<Drawable*>& Drawable::All() {
    return *all;
}
void Drawable::OnEnable() {
    slot = std::uint32_t(all->size());
    all->push_back(this);
}
void Drawable::OnDisable() {
    auto& list = *all;
    list[slot] = list.back();
    list[slot]->slot = slot;
    list.pop_back();
}

Bounds Picture::WorldBounds() const {
    const Place& place = GetObject().World();
    const Vec3 centre = place.Out(Vec3(offset));
    return {centre.XY(), {std::abs(place.scale.x) * size / 2, std::abs(place.scale.y) * size / 2}};
}

// Only the middle of the canvas is surely painted. Further out things hide behind each other's empty corners.
bool Picture::Touched(WorldPoint at) const {
    constexpr float painted = 0.55f;
    const Bounds bounds = WorldBounds();
    const Vec2 off = at - WorldPoint(bounds.centre);
    return Vec2{off.x / bounds.extents.x, off.y / bounds.extents.y}.Length() < painted;
}
