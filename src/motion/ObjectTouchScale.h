#pragma once
#include "engine/Object.h"

// Grows while a finger presses it or rests over it, and shrinks back afterwards.
class ObjectTouchScale : public Component {
public:
    float maxScaleAddPressed = 0.35f, maxScaleAddHovered = 0.16f;
    // Called in each frame for as long as it lasts.
    void Pressed() { Grow(maxScaleAddPressed); }
    void Hovered() { Grow(maxScaleAddHovered); }
    void Update() override;

private:
    void Grow(float most);
    void Set(float to);
    float added = 0;
    int framesWithNoIncrease = 0;
};
