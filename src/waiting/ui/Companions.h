#pragma once
#include "engine/widgets/Touches.h"
#include "ui/Lights.h"

// A veil over the edges of the screen that pulses as long as it is shown.
class Component_FadeInOut : public PostEffects_EdgeGradient {
public:
    float fadeSpeed = 1.5f;
    using PostEffects_EdgeGradient::PostEffects_EdgeGradient;
    void Update() override;
};

// Keeps touches from all that lies behind it, but for one part of the screen.
class UI_RayIgnore : public TouchArea {
public:
    void SetNotIgnoreScreenZone(const Bounds& pixels) {
        zone = pixels;
        isOpen = true;
    }
    void SetEnable(bool on) { isOpen = on; }
    bool Feels(PixelPoint at) const override { return !isOpen || !zone.Contains(at); }

private:
    Bounds zone;
    bool isOpen = false;
};

// Another object comes with this one.
class ObjectEnableActivateObject : public Component {
public:
    Ref<Object> needActivateObj;
    void OnEnable() override {
        if (needActivateObj) needActivateObj->SetActive(true);
    }
};

// Another object comes and goes with this one.
class UIPanel_ComponentCtrl : public Component {
public:
    Ref<Object> orderComponent;
    void OnEnable() override { Set(true); }
    void OnDisable() override { Set(false); }

private:
    void Set(bool on) const {
        if (orderComponent) orderComponent->SetActive(on);
    }
};
