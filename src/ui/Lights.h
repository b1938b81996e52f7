#pragma once
#include "engine/widgets/Widget.h"

// Lights and shades that draw the eye somewhere.

// The edges of what it covers, in a colour that fades inwards: a warning, or the evening.
class PostEffects_EdgeGradient : public Widget {
public:
    Colour colour;
    explicit PostEffects_EdgeGradient(Colour colour = {0, 0, 0, 0.5f}) : colour(colour) {}
    void Draw(const Brush& brush) override;
};

// The same, pulsing as long as it is shown.
class Component_FadeInOut : public PostEffects_EdgeGradient {
public:
    float fadeSpeed = 1.5f;
    using PostEffects_EdgeGradient::PostEffects_EdgeGradient;
    void Update() override;
};

// A gleam that goes up and down over something round, as wide as that is where it passes.
class Component_JumpLight : public Widget {
public:
    float jumpHight = 119, jumpSpeed = 108; // to either side of the middle, and in a second
    void Update() override;
    void Draw(const Brush& brush) override;

private:
    float y = 0;
};

// What a moving widget leaves behind: a few lights that go out.
class TrailEffect : public Widget {
public:
    void SetEffectActive(bool on);
    void ClearTrail() { points.clear(); }
    void LateUpdate() override;
    void Draw(const Brush& brush) override;

private:
    bool isActive = false;
    std::vector<Vec3> points; // in the world of its panel, the newest first
};
