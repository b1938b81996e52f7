/*
 * Decorative motion in two forms. TweenRandom runs through timed states: Update counts the time
 * down, asks Next for a state and its length when it is over, and passes a wave from 0 to 1 to
 * Sway. TweenRandom_2 overrides both to have a fixed order and a rest. Component_RotationCircle is
 * separate and draws its object towards a target.
 */
#include "waiting/motion/TweenRandom.h"
#include "engine/Random.h"
#include "engine/Time.h"
#include "engine/widgets/Widget.h"
#include <numbers>

constexpr float Circle = 2 * std::numbers::pi_v<float>;

void TweenRandom::Awake() {
    startPos = GetObject().Local().position;
    // Without a widget the height stays 0, and breathing doesn't move the object up.
    if (const Ref<Widget> widget = GetObject().Get<Widget>()) height = widget->size.y;
}
void TweenRandom::Update() {
    activeSwayTimeLenght -= Time::Step;
    // The time begins at 0, so the first update already leaves SlowRotation.
    if (activeSwayTimeLenght < 0) {
        std::tie(swayState, swayTimeLenght) = Next(swayState);
        activeSwayTimeLenght = swayTimeLenght;
    }
    const int counts[] = {SlowRotationCount, QuickRotationCount, ScaleCount};
    // Falls from the count to 0. With whole counts the wave starts and ends near 0.5, which is
    // angle 0 for -5 to 5, so that turning sets in without a jump.
    const float turns = float(counts[int(swayState)]) * activeSwayTimeLenght / swayTimeLenght;
    Sway(swayState, 0.5f + 0.5f * std::sin(turns * Circle));
}
std::pair<TweenRandom::SwayState, float> TweenRandom::Next(SwayState state) const {
    Random& chance = Random::Looks();
    const SwayState next = state != SwayState::SlowRotation ? SwayState::SlowRotation : SwayState(chance.Range(1, 2));
    return {next, chance.Range(1.f, 2.f)};
}
void TweenRandom::Sway(SwayState state, float share) {
    if (state == SwayState::Scale) {
        const Vec2 scale = ScaleFrom + (ScaleTo - ScaleFrom) * share;
        GetObject().SetScale(scale);
        // Half of the growth is added to the height: 100 high at 1.08 goes up by 4.
        GetObject().SetPosition(startPos + Vec3(0, (scale.y - 1) / 2 * height));
    } else
        GetObject().SetAngle(rotationMin + (rotationMax - rotationMin) * share);
}

std::pair<TweenRandom::SwayState, float> TweenRandom_2::Next(SwayState state) const {
    switch (state) {
    case SwayState::SlowRotation:
        return {SwayState::Scale, ScaleTime};
    case SwayState::Scale:
        return {SwayState::QuickRotation, QuickRotationTime};
    default:
        return {SwayState::SlowRotation, SlowRotationTime};
    }
}
void TweenRandom_2::Sway(SwayState state, float share) {
    if (state != SwayState::SlowRotation) return TweenRandom::Sway(state, share);
    const Place& now = GetObject().Local();
    // Resting takes a tenth of what is left in each update: an angle of 5 becomes 4.5, then 4.05.
    GetObject().SetAngle(now.angle * 0.9f);
    GetObject().SetScale(now.scale + (Vec2{1, 1} - now.scale) * 0.1f);
}

bool Component_RotationCircle::IsArrive() const {
    return target && (GetObject().World().position.XY() - *target).Length() < 0.25f;
}
void Component_RotationCircle::Update() {
    if (!target) return;
    constexpr float turn = 3, share = 0.02f; // in each frame
    // The offset from the target is turned and shortened to 98 percent: 10 becomes 9.8, then
    // 9.604. It never quite gets to 0, hence the distance of 0.25 in IsArrive.
    const Place around{.position = Vec3(*target), .scale = {1 - share, 1 - share}, .angle = turn};
    const Vec3 before = GetObject().World().position;
    GetObject().SetWorldPosition(Vec3(around.Out(before - around.position).XY(), before.z));
}
