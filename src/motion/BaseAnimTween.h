#pragma once
#include "engine/Drawable.h"

// How something moves while nothing happens to it: it bobs, sways, swells, and now and then trembles.
struct IdleMotion {
    float lift = 0; // above its place, where its shadow lies
    Vec2 bob;       // as far as this and back; of a picture in its sizes, else in the object's units
    float bobSeconds = 1;
    float sway = 0; // degrees to either side
    float swaySeconds = 1;
    bool turns = false; // by "sway" in its seconds, evenly, and on from the beginning: 360 goes round and round
    float swell = 0;    // a share of its size
    float swellSeconds = 1;
    Vec2 jitter;
    float jitterSeconds = 4; // in which it trembles once, for half a second
    float randomDelay = 0;   // it begins after so many seconds at most, no two at once
    // After so many seconds. Each way there and each way back takes its time.
    Pose At(double time) const;
    // Up and down around its place; the speed is in radians a second.
    static IdleMotion Floating(float length = 0.05f, float speed = 1);
};

// The idle motion of a picture in the world: a balloon, a coin that waits to be taken.
class Component_BaseAnimTween : public PictureMotion {
public:
    explicit Component_BaseAnimTween(IdleMotion motion) : motion(motion) {}
    // It comes and goes softly.
    void StartAnim() { Turn(true); }
    void StopAnim() { Turn(false); }
    void Awake() override;
    Pose Now() override;

    // ---- Nothing uses these yet
    bool IsStartAnim() const { return on; }
    // The box in which it bobs, beside its thing's resting place.
    Bounds GetMovementBounds() const;

private:
    void Turn(bool to);
    float Strength() const;
    IdleMotion motion;
    double begun = 0, turned = 0;
    bool on = false;
    float before = 0; // its strength when it was turned on or off
};

// The same for anything, like a widget: it really moves, and is back in its place when this ends.
class Component_GameObjBaseAnimTween : public Component {
public:
    explicit Component_GameObjBaseAnimTween(IdleMotion motion) : motion(motion) {}
    void Awake() override;
    void OnEnable() override { size = GetObject().Local().scale; }
    void Update() override;
    void OnDisable() override { Bend({}); }

private:
    void Bend(const Pose& pose);
    IdleMotion motion;
    double seconds = 0;
    Vec2 size; // before it began
    Pose given;
};
