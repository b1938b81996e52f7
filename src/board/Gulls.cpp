/*
 * Lays out a small flock of gulls around a point and lets the wind carry them along. Spread builds
 * one parent with the gulls as children; the parent holds both the ParallaxLayer, which wraps in
 * both directions, and Gulls itself, whose Update moves the children.
 */
#include "board/Gulls.h"
#include "engine/Drawable.h"
#include "engine/Quiet.h"
#include "engine/Time.h"
#include "motion/BaseAnimTween.h"
#include "motion/ParallaxLayer.h"

namespace {
constexpr Vec2 Wind{0.42f, 0.16f}; // in a second
constexpr float Size = 0.95f;
constexpr Vec2 Places[] = {{-15, 6}, {-13.5f, 4.6f}, {2, -9}, {13, 8}, {16, -3}}; // two of them together

// A finger passes through.
struct Gull : Picture {
    bool Touched(WorldPoint) const override { return false; }
};
} // namespace

void Gulls::Spread(Object& parent, WorldPoint middle) {
    Scene::Instance().Instantiate([&]() -> Object& {
        Object& flock = parent.AddChild("Gulls");
        for (const Vec2 place : Places) {
            Object& object = flock.AddChild("Gull");
            object.SetPosition(Vec3(middle + place));
            object.SetAngle(-50);
            Gull& gull = object.Add<Gull>();
            gull.name = "Sky_Gull";
            gull.size = Size;
            gull.layer = SortingLayer::Effects;
            object.Add<Component_BaseAnimTween>(
                IdleMotion{.sway = 9, .swaySeconds = 2.6f, .swell = 0.06f, .swellSeconds = 3});
        }
        flock.Add<ParallaxLayer>(ParallaxLayer::Settings{.type = ParallaxLayer::ParallaxTypeID::Foreground,
                                                         .movementFactor = 0.3f,
                                                         .originPoint = middle,
                                                         .x = {.wraps = true},
                                                         .y = {.wraps = true}});
        // Update walks the children of the object it sits on, so Gulls belongs on the flock and
        // not on a gull.
        flock.Add<Gulls>();
        return flock;
    });
}
void Gulls::Update() {
    // Liveliness scales the step: at 1, half a second moves a gull 0.21 right and 0.08 up; at 0
    // the wind does not move it.
    const float seconds = Time::Delta() * Quiet::Liveliness();
    for (Object* gull : GetObject().Children()) gull->SetPosition(gull->Local().position + Vec3(Wind * seconds));
}
