#include "waiting/board/SceneObjectTaps.h"
#include "board/InputManager.h"
#include "engine/Time.h"

namespace {
constexpr float TapSeconds = 0.6f, DragInches = 0.1f;

void Tell(const Ref<Object>& object, void (ISceneObjectInputListener::*what)()) {
    if (const Ref<ISceneObjectInputListener> listener = object ? object->Get<ISceneObjectInputListener>() : nullptr)
        Guarded("ISceneObjectInputListener", [&] { (*listener.*what)(); });
}
} // namespace

bool SceneObjectTaps::WasDrag() const {
    return InputManager::ScreenToInches((InputManager::MouseFingerPosition() - pressedAt).Length()) > DragInches;
}
void SceneObjectTaps::Forget() {
    active = nullptr;
    if (sincePressOrTap >= TapSeconds) tappedBefore = nullptr;
}
void SceneObjectTaps::LateUpdate() {
    using Listener = ISceneObjectInputListener;
    sincePressOrTap += Time::Delta();
    if (InputManager::UI_HasPriority()) return Forget();
    const Ref<Object> under = InputManager::SceneObjectUnderCursor();
    if (InputManager::IsDown() && under && InputManager::InputJustPressed()) {
        if (sincePressOrTap >= TapSeconds) tappedBefore = nullptr;
        sincePressOrTap = 0;
        pressedAt = InputManager::MouseFingerPosition();
        active = under;
    } else if (InputManager::IsDown() && under && under == active)
        Tell(under, &Listener::On_SceneObject_Held);
    else if (InputManager::InputJustReleased() && active) {
        const Ref<Object> released = std::exchange(active, nullptr);
        Tell(released, &Listener::On_SceneObject_Released);
        if (sincePressOrTap >= TapSeconds || WasDrag()) return;
        sincePressOrTap = 0;
        const bool isSecond = tappedBefore == released;
        Tell(released, isSecond ? &Listener::On_SceneObject_DoubleTapped : &Listener::On_SceneObject_Tapped);
        tappedBefore = isSecond ? nullptr : released;
    } else {
        if (!InputManager::IsDown()) Tell(under, &Listener::On_SceneObject_Hovered);
        Forget();
    }
}
