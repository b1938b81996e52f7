#pragma once
#include "engine/Sequence.h"

// Half fades and comes back, a widget or anything in the world, for as long as it wants the player's eye. It leaves no
// trace.
class Component_FadeTo : public Component {
public:
    explicit Component_FadeTo(float seconds = 0.35f) : factor(seconds) {}
    void Awake() override;
    void Update() override;
    void OnDestroy() override { GetObject().SetAlpha(defaultAlpha); }

private:
    void Show() { GetObject().SetAlpha((0.5f + 0.5f * progress) * defaultAlpha); }
    const float factor; // seconds there, and as many back
    float defaultAlpha = 1, progress = 0;
    bool addition = true;
};

// An hourglass: it is turned over now and then.
class Component_Hourglass : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;

private:
    Ref<Sequence> turning;
};
