#pragma once
#include "engine/widgets/Widget.h"

// Lights and shades that draw the eye somewhere.

// The edges of what it covers, in a colour that fades inwards: a warning, or the evening. What lies below them is
// blurred, which costs a lot while that moves.
class PostEffects_EdgeGradient : public Widget {
public:
    Colour colour;
    int iterations = 2, downSample = 1; // so often it is blurred, on a picture so many times smaller
    float blurSpread = 1;               // by so much more each time
    explicit PostEffects_EdgeGradient(Colour colour = {0, 0, 0, 0.5f}) : colour(colour) {}
    void Draw(const Brush& brush) override;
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
