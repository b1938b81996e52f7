#include "board/Placement.h"
#include "board/CameraManager.h"
#include "engine/Screen.h"

void Component_FollowUITarget::LateUpdate() {
    if (!uiTarget) return;
    const WorldPoint at = View::ToWorld(UIPoint(uiTarget->World().position.XY()));
    GetObject().SetWorldPosition(Vec3(at, GetObject().World().position.z));
}
void Component_MaintainScale::LateUpdate() {
    GetObject().SetScale(original * CameraManager::ZoomCounteractionScale());
}
