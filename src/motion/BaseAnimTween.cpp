/*
 * Works out idle motions as a pose for a given time and applies them in two ways. IdleMotion::At
 * keeps no state, so the same time gives the same pose. Component_BaseAnimTween returns that pose
 * from Now, weakened by a strength that fades in and out. Component_GameObjBaseAnimTween writes it
 * into its object's local place and remembers what it added, so that it can take it off again.
 */
#include "motion/BaseAnimTween.h"
#include "engine/Quiet.h"
#include "engine/Random.h"
#include "engine/Time.h"
#include "motion/ObjectBody.h"
#include <numbers>

Pose IdleMotion::At(double time) const {
    constexpr double Half = std::numbers::pi;
    time = std::max(0., time);
    // Goes softly from 0 to 1 in the given seconds and back to 0 in as many: with 2 s it is 0 at 0
    // s, 1 at 2 s and 0 again at 4 s.
    const auto there = [time](float seconds) { return float(0.5 - 0.5 * std::cos(time / seconds * Half)); };
    Pose pose;
    pose.shift = Vec2{0, lift} + bob * there(bobSeconds);
    // Without "turns" a full swing to both sides takes twice swaySeconds; with it the angle runs
    // evenly from 0 to sway and starts over.
    pose.angle = sway * float(turns ? std::fmod(time / swaySeconds, 1) : std::sin(time / swaySeconds * Half));
    const float size = 1 + swell * there(swellSeconds);
    pose.stretch = {size, size};
    if (jitter == Vec2()) return pose;
    const double round = std::floor(time / jitterSeconds);
    Random chance;
    // The number of the round is the seed, so every call within a round finds the same random
    // beginning without storing it. Time was held at 0 or more above, so the number fits an
    // unsigned type.
    chance.Seed(std::uint64_t(round));
    // The factor 2 makes t run from 0 to 1 within half a second; the trembling fades out along it.
    const double begin = (round + chance.Unit()) * jitterSeconds, t = (time - begin) * 2;
    if (t >= 0 && t < 1)
        pose.shift += Vec2{jitter.x * float(std::sin(t * 40)), jitter.y * float(std::sin(t * 29))} * float(1 - t);
    return pose;
}

IdleMotion IdleMotion::Floating(float length, float speed) {
    // It starts at the lowest point and bobs up by twice the length, so 0.05 moves between -0.05
    // and 0.05. One way is half a wave: about 3.14 s at speed 1.
    return {.lift = -length, .bob = {0, 2 * length}, .bobSeconds = std::numbers::pi_v<float> / speed};
}

// No two that were made together move in step.
void Component_BaseAnimTween::Awake() {
    const double chance = Random::Looks().Unit();
    // With a delay the beginning lies ahead, and At holds the pose of second 0 until then. Without
    // one it lies up to 60 s back, so the motion is already somewhere on its way.
    begun = Time::Living() + (motion.randomDelay > 0 ? motion.randomDelay * chance : -60 * chance);
    Turn(true);
}
void Component_BaseAnimTween::Turn(bool to) {
    if (on == to) return;
    // Must be read before "turned" and "on" change, as it depends on both. Turned off after 0.15 s
    // of fading in, it goes down from 0.5 instead of jumping to 1 first.
    before = Strength();
    turned = Time::Now();
    on = to;
}
float Component_BaseAnimTween::Strength() const {
    constexpr float Seconds = 0.3f;
    const float passed = std::min(1.f, float(Time::Now() - turned) / Seconds);
    return before + ((on ? 1.f : 0.f) - before) * passed;
}
Pose Component_BaseAnimTween::Now() {
    const float strength = Strength();
    return strength > 0 ? motion.At(Time::Softly() - begun).Times(strength) : Pose();
}

Bounds Component_BaseAnimTween::GetMovementBounds() const {
    const Ref<ObjectBody> body = GetObject().Get<ObjectBody>();
    const Ref<Picture> picture = GetObject().Get<Picture>();
    const Vec2 rest = body ? body->RestingPosition().XY() : Vec2();
    return Bounds::Between(rest, rest + motion.bob * (picture ? picture->size : 1));
}

void Component_GameObjBaseAnimTween::Awake() {
    // Counting from below 0 is the delay: At treats negative times as 0.
    if (motion.randomDelay > 0) seconds = -motion.randomDelay * Random::Looks().Unit();
}
void Component_GameObjBaseAnimTween::Update() {
    Bend(motion.At(seconds += Time::UnscaledDelta() * Quiet::Liveliness()));
}
// Only the difference is laid on it, so that other motions mix with this one.
void Component_GameObjBaseAnimTween::Bend(const Pose& pose) {
    Place place = GetObject().Local();
    place.position = place.position + Vec3(pose.shift - given.shift);
    // The stretch is a share of the size that OnEnable noted, not of the present one: at a size of
    // 2, going from 1 to 1.1 adds 0.2.
    place.scale += {size.x * (pose.stretch.x - given.stretch.x), size.y * (pose.stretch.y - given.stretch.y)};
    place.angle += pose.angle - given.angle;
    GetObject().SetLocal(place);
    // What has been laid on so far; the Bend({}) of OnDisable takes off just that and leaves what
    // others have added.
    given = pose;
}
