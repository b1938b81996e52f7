#pragma once
#include "engine/Input.h"

// Told what the finger does to the object that bears it, be it a thing of the board or not.
class ISceneObjectInputListener : public Component {
public:
    virtual void On_SceneObject_Tapped() {}
    virtual void On_SceneObject_DoubleTapped() {}
    virtual void On_SceneObject_Held() {}     // in each frame
    virtual void On_SceneObject_Released() {} // also after a drag
    virtual void On_SceneObject_Hovered() {}  // by a mouse that isn't pressed, in each frame
};

// Tells them. One in the scene is enough for all:
//     Scene::Instance().Create("taps").Add<SceneObjectTaps>();
class SceneObjectTaps : public Component {
public:
    void LateUpdate() override;

private:
    void Forget();
    bool WasDrag() const;
    Ref<Object> active, tappedBefore;
    float sincePressOrTap = 0;
    PixelPoint pressedAt;
};
