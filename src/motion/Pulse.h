#pragma once
#include "engine/Drawable.h"
#include "engine/Sequence.h"

class ObjectBody;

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

// A card of a list grows out of a fifth of its size when it shows something else than before: say it with each filling.
class Component_GrowIn : public Component {
public:
    static void Show(Object& card, const std::string& what, float size = 1);
    void Update() override;

private:
    std::string shown;
    float size = 1;
};

// A light that comes and goes: these are meant. It moves nothing, and costs nothing unseen.
class Component_LightFlash : public PictureMotion {
public:
    // With the golden light around it, and without both.
    static void Set(ObjectBody& body, bool on, float seconds = 0.6f, float light = 0.4f);
    // It alone. What has one already keeps it.
    static void Pulse(ObjectBody& body, bool on, float seconds = 0.6f, float light = 0.4f);
    explicit Component_LightFlash(float seconds = 0.6f) : factor(seconds) {}
    void SetLight(float to) { lightValue = to; }
    void Awake() override;
    Pose Now() override;

private:
    const float factor; // seconds there, and as many back
    float lightValue = 0.4f;
    double begun = 0;
};

// An hourglass: it is turned over now and then.
class Component_Hourglass : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;

private:
    Ref<Sequence> turning;
};
