#pragma once
#include "engine/Drawable.h"

// A thing that was hit flashes for a moment, with all its pictures. One at a time.
class Flasher : public Component {
public:
    static void FlashWhite(Object& thing) { Flash(thing, {.light = 1}); }
    static bool IsFlashing(const Object& thing) { return bool(thing.Get<Flasher>()); }
    // So much is added to its own tint at first.
    static void Flash(Object& thing, const Tint& more, float seconds = 0.15f);

    void Update() override;
    void OnDestroy() override;

    // ---- Nothing uses it yet

    // In the opposite colour, perhaps brighter.
    static void NudgeHue(Object& thing, bool flash) { Flash(thing, {.light = flash ? 0.3f : 0, .hue = 0.5f}); }

private:
    struct Value {
        float own, shown = own;
    };
    struct Flashing {
        Ref<Picture> picture;
        Value light, hue;
    };
    void Show(float share);
    Tint more;
    float seconds = 0, age = 0;
    std::vector<Flashing> pictures;
};
