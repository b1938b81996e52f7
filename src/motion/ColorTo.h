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

private:
    void Show(float share);
    Ref<Label> label;
    Ref<Sprite> sprite;
    Colour DefaultColor;
    float progress = 0;
};
