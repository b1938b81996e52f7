/*
 * Tells whether a box in the world would cover the face of a neighbour or of a "Worker1" object. A
 * face is kept as fractions of its picture's size, so it scales with the picture.
 */
#include "bubbles/Faces.h"
#include "board/DrawnObject.h"
#include "engine/Drawable.h"
#include "objects/NPCObject.h"

namespace {
// Where it is in a picture, from its middle, and how far it reaches. A neighbour stands beside his house.
constexpr Bounds neighbour{{0.16f, 0.12f}, {0.13f, 0.14f}}, helper{{0, 0.2f}, {0.13f, 0.14f}};

bool Meets(const DrawnObject& thing, const Bounds& face, WorldPoint at, Vec2 half) {
    const Ref<Picture> picture = thing.GetPicture();
    if (!picture || !thing.GetObject().ActiveInScene()) return false;
    const float size = picture->size;
    const Vec2 off = thing.Position2D() + picture->offset + face.centre * size - at;
    // They overlap if the middles are nearer than both half sizes together on both axes. With a
    // picture of size 2, a face reaches 0.26 sideways; a box of half width 0.5 meets it below
    // 0.76.
    return std::abs(off.x) < half.x + face.extents.x * size && std::abs(off.y) < half.y + face.extents.y * size;
}
} // namespace

bool Faces::IsOnOne(WorldPoint at, Vec2 half, const DrawnObject* but) {
    for (const Ref<NPCObject>& npc : DrawnObject::GetAllParts<NPCObject>())
        if (&npc->Thing() != but && Meets(npc->Thing(), neighbour, at, half)) return true;
    return std::ranges::any_of(DrawnObject::GetDefObject("Worker1"), [&](const Ref<DrawnObject>& thing) {
        return thing && thing.Get() != but && Meets(*thing, helper, at, half);
    });
}
