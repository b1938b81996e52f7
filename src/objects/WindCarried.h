#pragma once
#include "board/ObjectPart.h"

// The wind carries it across the area, until it is far out at sea. While the player drags it, or something else moves
// it, the wind leaves it alone.
//     auto& wind = thing.Add<Component_WindCarried>();
//     wind.Init(0.6f);
//     wind.EnterFromAbove(); // or it sets out from where it is
class Component_WindCarried : public ObjectPart {
public:
    // World units a second.
    void Init(float to) { speed = to; }
    // Just beyond the upper edge of the board, from where the wind blows it through the middle of the screen. Those
    // that come one after another fan out to both sides, until the next ones start anew.
    void EnterFromAbove();
    static void StartProductWindCarried();
    // It refuses something.
    void StartShaking();

    static void Install();
    void UpdateObject() override;
    bool KeepsAwake() const override { return true; }

private:
    void CheckForDeath();
    float speed = 0, shakeTime = 0;
};
