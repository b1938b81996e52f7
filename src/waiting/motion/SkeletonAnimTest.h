#pragma once
#include "engine/Tint.h"
#include "motion/SkeletonAnimator.h"

// Turns for as long as something is awaited.
class LoadingIndicator : public Component {
public:
    float speed = 200; // degrees a second; it stands while the game does
    void Update() override;
};

// To look at a creature's motions: it repeats one of them, and can put on a skin.
class Component_SkeletonAnimTest : public Component {
public:
    std::string testAniName, testSkin;
    bool testActive = false; // puts on the skin, once
    bool pause = false;
    void Update() override;
};

// A creature that keeps its colour, whoever gives it another one meanwhile.
class Component_SkeletonChangeColor : public Component {
public:
    explicit Component_SkeletonChangeColor(Colour twinkle) : _TwinkleColor(twinkle) {}
    void Start() override { Apply(); }
    void Update() override;

private:
    void Apply();
    const Colour _TwinkleColor;
    float left = 0; // until it looks again
};
