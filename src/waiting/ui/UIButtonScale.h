#pragma once
#include "engine/Sequence.h"
#include "engine/widgets/Touches.h"

// For buttons of the live-ops screens; nothing uses it yet.
//
// A button that gives way below the finger, with all that it holds. Until it is touched first it may breathe.
class UIButtonScale : public TouchArea {
public:
    explicit UIButtonScale(bool needBreath = false) : needBreath(needBreath) {}
    void Awake() override { saveScale = GetObject().Local().scale; }
    void OnEnable() override;
    void OnDisable() override;
    void Press(bool down) override;

private:
    const bool needBreath;
    Vec2 saveScale;
    Ref<Sequence> anim;
};
