#pragma once
#include "engine/Object.h"

// Something in the world that stays where a widget is seen.
class Component_FollowUITarget : public Component {
public:
    explicit Component_FollowUITarget(Object& uiTarget) : uiTarget(uiTarget) {}
    void LateUpdate() override;

private:
    Ref<Object> uiTarget;
};

// Something in the world that is as large on the screen at any zoom.
class Component_MaintainScale : public Component {
public:
    void SetNewScale(Vec2 scale) { original = scale; }
    void Awake() override { original = GetObject().Local().scale; }
    void LateUpdate() override;

private:
    Vec2 original;
};
