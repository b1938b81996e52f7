#pragma once
#include "engine/Object.h"

// A decoration that now sways slowly, now shakes, now breathes.
class TweenRandom : public Component {
public:
    enum class SwayState : std::uint8_t { SlowRotation, QuickRotation, Scale };
    int SlowRotationCount = 1, QuickRotationCount = 4, ScaleCount = 2; // how often in each of these times
    Vec2 ScaleFrom{1, 1}, ScaleTo{1.08f, 1.08f};
    float rotationMin = -5, rotationMax = 5;
    void Awake() override;
    void Update() override;

protected:
    // What comes next, and for how many seconds.
    virtual std::pair<SwayState, float> Next(SwayState state) const;
    virtual void Sway(SwayState state, float share);

private:
    Vec3 startPos;
    float height = 0; // it stands on its lower edge while it breathes
    SwayState swayState = SwayState::SlowRotation;
    float swayTimeLenght = 0, activeSwayTimeLenght = 0;
};
// The same in turn: it breathes, shakes, and then rests for a while.
class TweenRandom_2 : public TweenRandom {
public:
    float SlowRotationTime = 9, QuickRotationTime = 1.2f, ScaleTime = 2.2f;

protected:
    std::pair<SwayState, float> Next(SwayState state) const override;
    void Sway(SwayState state, float share) override;
};

// Flies into a point on a narrowing spiral.
class Component_RotationCircle : public Component {
public:
    void SetTarget(WorldPoint to) { target = to; }
    bool IsArrive() const;
    void Update() override;

private:
    std::optional<WorldPoint> target;
};

// The path of a marker along (mul x)^index, from -range to range.
struct DrawQuadratic {
    float mul = 1, index = 2, range = 10;
    Vec2 GetNewVector(float share) const {
        const float x = (std::clamp(share, 0.f, 1.f) * 2 - 1) * range;
        return {x, std::pow(mul * x, index)};
    }
};
