#pragma once
#include "bubbles/WorldBubble.h"
#include "ui/Parts.h"

// Over the mist that lifts next: how much dew there is, of how much it takes. What comes is counted up.
class Component_WorldUIMistSlider : public WorldBubble {
public:
    void Awake() override;
    void LateUpdate() override; // makes room for the question
    bool IsAt(WorldPoint finger) const;
    // There is another amount, which arrives after some seconds.
    void RefreshValue(float delay, float seconds);

private:
    void ChangeValue(float shown);
    Ref<ProgressBar> slider_Mist;
    Ref<Sequence> tween_add;
    float currentNum = 0;
};
