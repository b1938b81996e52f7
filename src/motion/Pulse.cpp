/*
 * Small motions that draw the eye: growing in, fading, a pulsing light and a turning hourglass.
 * The first two take a step in each Update, the light is worked out from the clock whenever Now is
 * asked, and the hourglass leaves its turning to a looping sequence that is killed when it is
 * disabled.
 */
#include "motion/Pulse.h"
#include "engine/Time.h"
#include "motion/ObjectBody.h"
#include <numbers>

void Component_GrowIn::Show(Object& card, const std::string& what, float size) {
    constexpr float small = 0.2f;
    Component_GrowIn& grow = card.GetOrAdd<Component_GrowIn>();
    grow.size = size;
    // Only other content starts the growth afresh; the same again goes on from the size it has.
    if (std::exchange(grow.shown, what) != what) card.SetScale(small * size);
    grow.SetEnabled(true);
}
// In each frame by half of what is missing.
void Component_GrowIn::Update() {
    constexpr float near = 0.01f;
    const float now = std::lerp(GetObject().Local().scale.x, size, 0.5f);
    // From 0.2 to 1 the gap halves from 0.8 to 0.00625 in seven frames; below 0.01 the exact size
    // is set and the updates end.
    const bool isThere = std::abs(size - now) < near;
    GetObject().SetScale(isThere ? size : now);
    if (isThere) SetEnabled(false);
}

void Component_FadeTo::Awake() {
    defaultAlpha = GetObject().Local().alpha;
    Show();
}
void Component_FadeTo::Update() {
    const float step = Time::Delta() / factor;
    progress = std::clamp(progress + (addition ? step : -step), 0.f, 1.f);
    if (progress <= 0) addition = true;
    if (progress >= 1) addition = false;
    Show();
}

void Component_LightFlash::Set(ObjectBody& body, bool on, float seconds, float light) {
    body.SetShining(on);
    Pulse(body, on, seconds, light);
}
void Component_LightFlash::Pulse(ObjectBody& body, bool on, float seconds, float light) {
    const Ref<Component_LightFlash> flash = body.GetObject().Get<Component_LightFlash>();
    if (flash && !on) Scene::Instance().Destroy(*flash);
    if (!flash && on) body.GetObject().Add<Component_LightFlash>(seconds).SetLight(light);
}
void Component_LightFlash::Awake() {
    begun = Time::Now();
}
Pose Component_LightFlash::Now() {
    constexpr float White = 0.6f; // of a light of 1: its colours are still seen
    const double rounds = (Time::Now() - begun) / factor;
    // Dark at first and brightest after one factor: with 0.6 seconds and a light of 0.4 it peaks
    // at 0.24, and is dark again after 1.2 seconds.
    return {.light = White * lightValue * float(0.5 - 0.5 * std::cos(rounds * std::numbers::pi))};
}

void Component_Hourglass::OnEnable() {
    GetObject().SetAngle(0);
    const auto turn = [](Object& glass, float share) { glass.SetAngle(180 * share); };
    turning = Tweens::New(*this).Wait(1.5f).Append(GetObject(), 1, turn, InBack).Loop(-1);
}
void Component_Hourglass::OnDisable() {
    if (turning) turning->Kill();
    GetObject().SetAngle(0);
}
