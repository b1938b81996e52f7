#pragma once
#include "engine/Drawable.h"
#include "engine/Sequence.h"

// Goes to and fro between 0 and 1, for as long as something wants the player's eye. It leaves no trace.
class Pulse : public Component {
public:
    float factor; // seconds from 0 to 1, and as many back
    explicit Pulse(float seconds) : factor(seconds) {}
    float Progress() const { return progress; }
    void Update() override;

protected:
    virtual void Show(float progress) = 0;

private:
    float progress = 0;
    bool addition = true;
};

// Half fades and comes back: a widget, or anything in the world.
class Component_FadeTo : public Pulse {
public:
    explicit Component_FadeTo(float seconds = 0.35f) : Pulse(seconds) {}
    void Awake() override;
    void OnDestroy() override { GetObject().SetAlpha(defaultAlpha); }

private:
    void Show(float progress) override { GetObject().SetAlpha((0.5f + 0.5f * progress) * defaultAlpha); }
    float defaultAlpha = 1;
};

// All pictures on it blush: these are meant.
class Component_LightFlash : public Pulse {
public:
    explicit Component_LightFlash(float seconds = 0.6f) : Pulse(seconds) {}
    void SetLight(float to) { lightValue = to; }
    void Awake() override;
    void OnDestroy() override;

private:
    void Show(float progress) override;
    struct Flashing {
        Ref<Picture> picture;
        Colour colour; // before
        float amount;
    };
    std::vector<Flashing> renders;
    float lightValue = 0.4f;
};

// An hourglass: it is turned over now and then.
class Component_Hourglass : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;

private:
    Ref<Sequence> turning;
};
