/*
 * Small components that fit an object's place, size or visibility to something else: a widget, the
 * camera's zoom, popups, a touch or a box of motion. Each works by itself on its own object. Those
 * that follow a widget, the zoom or an idle motion do so in LateUpdate.
 */
#include "waiting/motion/Placement.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "engine/Random.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "motion/BaseAnimTween.h"
#include "ui/OpenThings.h"

void Component_FollowUITarget::LateUpdate() {
    if (!uiTarget) return;
    const WorldPoint at = View::ToWorld(UIPoint(uiTarget->World().position.XY()));
    GetObject().SetWorldPosition(Vec3(at, GetObject().World().position.z));
}

void Component_CheckAlpha::Update() {
    constexpr float Every = 0.25f;
    const Ref<Picture> picture = GetObject().Get<Picture>();
    if (!picture) return;
    // Popups are checked in each frame, the widgets only four times a second. The timer stands
    // meanwhile, so the picture may come back up to a quarter of a second after the last popup has
    // closed.
    if (Component_ModalMarker::AreAnyPopupsShowing()) return picture->SetEnabled(false);
    if ((left -= Time::UnscaledDelta()) > 0) return;
    left = Every;
    if (checkWidgetArray.empty()) return; // it belongs to none
    const auto isSeen = [](const Ref<Object>& widget) {
        return widget && widget->ActiveInScene() && widget->World().alpha > 0;
    };
    // An empty reference in the array counts as unseen, but an empty checkPanel is ignored.
    picture->SetEnabled(std::ranges::all_of(checkWidgetArray, isSeen) && (!checkPanel || isSeen(checkPanel)));
}

void Component_RandomizedSprite::Awake() {
    // Empty names go first, so that the lot can't fall on one.
    std::erase(sprites, "");
    const Ref<Picture> picture = GetObject().Get<Picture>();
    if (picture && !sprites.empty()) picture->name = Random::Looks().Pick(sprites);
}

void Component_MaintainScale::LateUpdate() {
    // Reckoned from the original scale, since the present one would multiply anew in each frame.
    GetObject().SetScale(original * (CameraManager::Zoom() / CameraManager::StartingZoom));
}

static constexpr float scalePerSecond = 2;
void ObjectTouchScale::Set(float to) {
    const Vec2 scale = GetObject().Local().scale;
    // Only its own share is exchanged, so that what others did to the scale remains: at 1.1 with
    // 0.1 added, Set(0.2) gives 1.2.
    GetObject().SetScale({scale.x + to - added, scale.y + to - added});
    added = to;
}
void ObjectTouchScale::Grow(float most) {
    framesWithNoIncrease = 0;
    // A hover after a press doesn't shrink it: 0.35 is above 0.16, so the size stays until the
    // calls cease.
    if (added < most) Set(std::min(most, added + scalePerSecond * Time::UnscaledDelta()));
}
void ObjectTouchScale::Update() {
    // A few frames of grace, so that a short gap between calls doesn't make it flicker.
    if (++framesWithNoIncrease > 3 && added > 0) Set(std::max(0.f, added - scalePerSecond * Time::UnscaledDelta()));
}

void Component_LocalPositionFixer::Start() {
    body = GetObject().Get<ObjectBody>();
    if (!body || !GetObject().Get<Component_BaseAnimTween>()) Scene::Instance().Destroy(*this);
}
void Component_LocalPositionFixer::LateUpdate() {
    // The first five calls only count down from 5 to 0; the sixth is the first that clamps.
    if (frameDelay > 0 && --frameDelay >= 0) return;
    const Ref<Component_BaseAnimTween> idle = GetObject().Get<Component_BaseAnimTween>();
    if (!body || !idle) return Scene::Instance().Destroy(*this);
    const Bounds box = idle->GetMovementBounds();
    Object& moved = body->LocalPositionAnimTarget();
    const Vec3 at = moved.Local().position;
    const Vec3 inside(std::clamp(at.x, box.Left(), box.Right()), std::clamp(at.y, box.Bottom(), box.Top()), at.z);
    if (!(inside == at)) moved.SetPosition(inside);
}

void Component_ObjectContainer::Awake() {
    const Object* parent = GetObject().Parent();
    // This only reports it: the part can still be switched, but Of looks at direct children alone
    // and won't find it deeper down.
    if (!parent || !parent->Get<DrawnObject>())
        Log::Error("Component_ObjectContainer is trying to find its DrawnObject but it cannot find it. Make sure this "
                   "is exactly one step below the DrawnObject in the hierarchy, or update the functionality of how we "
                   "search for the DrawnObject.");
}
Ref<Component_ObjectContainer> Component_ObjectContainer::Of(const DrawnObject& thing) {
    for (const Object* child : thing.GetObject().Children())
        if (const auto found = child->Get<Component_ObjectContainer>()) return found;
    return {};
}
