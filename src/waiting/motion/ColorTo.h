#pragma once
#include "engine/widgets/Views.h"

// A text or a picture that turns to another colour and back, again and again: time that runs out.
class Component_ColorTo : public Component {
public:
    Colour ColorTo;
    float factor; // seconds there, and as many back

    explicit Component_ColorTo(Colour to, float seconds = 1) : ColorTo(to), factor(seconds) {}
    void Awake() override;
    void Update() override;
    void OnDestroy() override { Show(0); }

protected:
    Ref<Label> label;
    Colour DefaultColor;

private:
    void Show(float share);
    Ref<Sprite> sprite;
    float progress = 0;
};

// A text that comes and goes: from yellow to a white that is hardly seen.
class UILabelAutoShowHide : public Component_ColorTo {
public:
    UILabelAutoShowHide() : Component_ColorTo({1, 1, 1, 20 / 255.f}, 1.5f) {}
    void Awake() override;
};
