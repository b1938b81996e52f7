/*
 * Components that fit objects in the world to the interface: position, visibility and scale are
 * set again every frame, a random picture once in Awake.
 */
#include "board/Placement.h"
#include "board/CameraManager.h"
#include "engine/Drawable.h"
#include "engine/Random.h"
#include "engine/Screen.h"
#include "ui/OpenThings.h"

void Component_FollowUITarget::LateUpdate() {
    if (!uiTarget) return;
    const WorldPoint at = View::ToWorld(UIPoint(uiTarget->World().position.XY()));
    // Only x and y follow the widget; z stays the object's own.
    GetObject().SetWorldPosition(Vec3(at, GetObject().World().position.z));
}
void Component_CheckAlpha::Update() {
    const auto isSeen = [](const Ref<Object>& widget) {
        return widget && widget->ActiveInScene() && widget->World().alpha > 0;
    };
    const Ref<Picture> picture = GetObject().Get<Picture>();
    // With no widgets to check, only an open popup hides the picture.
    if (picture)
        picture->SetEnabled(!Component_ModalMarker::AreAnyPopupsShowing() &&
                            std::ranges::all_of(checkWidgetArray, isSeen));
}
void Component_RandomizedSprite::Awake() {
    std::erase(sprites, "");
    const Ref<Picture> picture = GetObject().Get<Picture>();
    if (picture && !sprites.empty()) picture->name = Random::Looks().Pick(sprites);
}
void Component_MaintainScale::LateUpdate() {
    // It starts from the stored scale, not the current one, or the factor would pile up frame by
    // frame.
    GetObject().SetScale(original * CameraManager::ZoomCounteractionScale());
}
