/*
 * Moves figures by functions of time. A Skeleton lists named animations, each with its seconds and
 * a function that makes a Pose from a share between 0 and 1. The component remembers which one is
 * running, when it began and how long it lasts. Now lets Advance replace what has run out, asks
 * the function for the pose, and lets the pose of an interrupted motion die away on top of it. All
 * of this is measured on Clock, which has its own speed, follows scaled or unscaled time, and
 * stands still during a pause.
 */
#include "motion/SkeletonAnimator.h"
#include "engine/Quiet.h"
#include "engine/Random.h"
#include "engine/Time.h"
#include <numbers>

namespace {
constexpr float Turn = 2 * std::numbers::pi_v<float>;

// Up and down once, softly at both ends.
float Swell(float t) {
    return 0.5f - 0.5f * std::cos(t * Turn);
}
// Taller and thinner by the share, or lower and broader.
Pose Stretched(float by) {
    // The width gives way by 0.6 of what the height gains: 0.1 makes it 1.1 tall and 0.94 wide.
    return {.stretch = {1 - 0.6f * by, 1 + by}};
}
Pose Leaning(float degrees) {
    return {.angle = degrees};
}
// Down to gather strength, up, and a soft landing.
Pose Jump(float t, float height) {
    // On the ground until 0.25, in the air until 0.7, then landing. The stretch is 0 at each of
    // these borders, so the parts join without a jerk.
    constexpr float Off = 0.25f, On = 0.7f;
    if (t < Off) return Stretched(-0.1f * Swell(t / Off));
    if (t >= On) return Stretched(-0.14f * Swell((t - On) / (1 - On)) * (1.6f - t));
    const float air = (t - Off) / (On - Off);
    Pose pose = Stretched(0.08f * Swell(air));
    // A parabola that is 0 at both ends and 1 in the middle: Hop reaches its full 0.16 at t =
    // 0.475.
    pose.shift.y = height * 4 * air * (1 - air);
    return pose;
}
Pose Breathe(float t) {
    return Stretched(0.045f * Swell(t));
}
// Once, and then it rests for as long.
Pose BreatheAndRest(float t) {
    return Breathe(std::min(1.f, t * 2));
}
Pose LookAround(float t) {
    // The sine leans to one side and then the other, and Swell makes it begin and end upright.
    return Leaning(7 * std::sin(t * Turn) * Swell(t));
}
Pose Nod(float t) {
    return Stretched(-0.06f * Swell(std::fmod(t * 2, 1.f)));
}
Pose Hop(float t) {
    return Jump(t, 0.16f);
}
Pose Wriggle(float t) {
    Pose pose = Leaning(11 * std::sin(t * Turn * 2) * Swell(t));
    return pose += Stretched(0.05f * Swell(t));
}
Pose Rejoice(float t) {
    return Jump(std::fmod(t * 2, 1.f), t < 0.5f ? 0.06f : 0.1f) +=
           Leaning(t < 0.5f ? -3 * Swell(t * 2) : 3 * Swell(t * 2 - 1));
}
// Both wings fold and open, twice; then it glides.
Pose Flutter(float t) {
    constexpr float Beats = 0.6f;
    return {.stretch = {t < Beats ? 1 - 0.55f * Swell(std::fmod(t / Beats * 2, 1.f)) : 1, 1}};
}
Pose Stand(float) {
    return {};
}

const Skeleton skeletons[] = {
    {.name = "animal",
     .animations = {{"idle", 4.8f, BreatheAndRest},
                    {"look", 2, LookAround},
                    {"nod", 1.2f, Nod},
                    {"hop", 0.9f, Hop},
                    {"wriggle", 0.9f, Wriggle},
                    {"static", 1, Stand}},
     .touch = "wriggle",
     .order = "hop",
     .holds = 0.5f},
    {.name = "neighbour",
     .animations = {{"idle", 6, BreatheAndRest},
                    {"look", 2.6f, LookAround},
                    {"nod", 1.4f, Nod},
                    {"rejoice", 1.4f, Rejoice},
                    {"static", 1, Stand}},
     .touch = "nod",
     .order = "rejoice",
     .holds = 0.5f},
    {.name = "butterfly", .animations = {{"idle", 0.9f, Flutter}}},
};
} // namespace

const Skeleton& Skeleton::Find(std::string_view name) {
    // Names come from the table above; an unknown one is an error here, while an unknown animation
    // merely gives null.
    const auto found = std::ranges::find(skeletons, name, &Skeleton::name);
    if (found == std::end(skeletons)) throw std::invalid_argument("there is no skeleton " + std::string(name));
    return *found;
}
const Skeleton::Animation* Component_SkeletonAnimator::Find(std::string_view name) const {
    const auto found = std::ranges::find(skeleton.animations, name, &Skeleton::Animation::name);
    return found == skeleton.animations.end() ? nullptr : &*found;
}

// No two that were made together move in step.
void Component_SkeletonAnimator::Awake() {
    const Skeleton::Animation* idle = Find("idle");
    Begin(idle, idle ? idle->seconds : 1, Clock());
    begun -= Random::Looks().Unit() * length;
}
double Component_SkeletonAnimator::Clock() const {
    return pause ? pausedAt : clockThen + ((playUI ? Time::UnscaledNow() : Time::Now()) - scaledAt) * timeScale;
}
void Component_SkeletonAnimator::SetTimeScale(float to) {
    // What has passed is settled at the old speed before the new one holds. Otherwise a change
    // from 1 to 2 after 10 seconds would make the clock leap to 20.
    clockThen = Clock();
    scaledAt = playUI ? Time::UnscaledNow() : Time::Now();
    timeScale = to;
}

void Component_SkeletonAnimator::Begin(const Skeleton::Animation* animation, float seconds, double at) {
    current = animation;
    length = seconds;
    begun = at;
}
float Component_SkeletonAnimator::PlayAnimation(std::string_view name) {
    const Skeleton::Animation* animation = Find(name);
    if (!animation || pause || stopped) return 0;
    // The old pose has to be taken before Begin replaces the motion that it comes from.
    interrupted = Now();
    isLoop = false;
    Begin(animation, animation->seconds, Clock());
    return animation->seconds;
}
bool Component_SkeletonAnimator::Play(std::string_view name, bool loop) {
    if (!Find(name)) return false;
    // PlayAnimation refuses while stopped, so this comes first; a pause is not lifted, and makes
    // Play return false.
    stopped = false;
    if (PlayAnimation(name) == 0) return false;
    isLoop = loop;
    return true;
}
float Component_SkeletonAnimator::GetDurationAnimationClip(std::string_view name) const {
    const Skeleton::Animation* animation = Find(name);
    return animation ? animation->seconds : 0;
}
void Component_SkeletonAnimator::OnRandomPlay() {
    if (const Skeleton::Animation* next = GetRandomAnimationState(); next && next != current) PlayAnimation(next->name);
}
const Skeleton::Animation* Component_SkeletonAnimator::GetRandomAnimationState() const {
    Random& chance = Random::Looks();
    return randomActions.empty() ? &chance.Pick(skeleton.animations) : Find(chance.Pick(randomActions));
}
std::string_view Component_SkeletonAnimator::CurentPlayAnimationName() {
    Advance();
    return current ? current->name : "";
}

// After each motion it idles; only from there it goes on to hold still.
void Component_SkeletonAnimator::Advance() {
    // The next motion starts exactly where the last one ended, so no time is lost between two
    // looks. After a gap of more than a second it starts now, which spares going through
    // everything that was missed.
    while (!pause && !stopped && Clock() >= begun + length) {
        // Later, if nobody has looked for a while.
        const double end = Clock() - begun - length > 1 ? Clock() : begun + length;
        Random& chance = Random::Looks();
        interrupted = {};
        if (isLoop) {
            Begin(current, length, end);
            continue;
        }
        // A choice that is unknown or already running is dropped, and it idles instead. After an
        // idle it may also hold still: current is then null for 1 to 4 seconds.
        const Skeleton::Animation* next = chance.Chance(randomToChance) ? GetRandomAnimationState() : nullptr;
        const Skeleton::Animation* idle = Find("idle");
        if (next && next != current)
            Begin(next, next->seconds, end);
        else if (!idle || (current == idle && chance.Chance(stopToChance)))
            Begin(nullptr, chance.Range(1.f, 4.f), end);
        else
            Begin(idle, idle->seconds, end);
    }
}

void Component_SkeletonAnimator::PlayIdleUI() {
    // Set before Awake, which reads the clock that this switches to unscaled time. With both
    // chances at 0, idle follows idle.
    playUI = true;
    randomToChance = stopToChance = 0;
    Awake();
}
void Component_SkeletonAnimator::SetNotChange(bool flag) {
    if (pause == flag) return;
    // Clock goes on beneath a pause, so begun is moved by what was missed. Begun at 9, paused at
    // 10 and released at 14, it counts as begun at 13 and is still one second in.
    const double now = Clock();
    pause = flag;
    if (flag)
        pausedAt = now;
    else
        begun += Clock() - now;
}
void Component_SkeletonAnimator::Stop() {
    // Advance and PlayAnimation do nothing from here on, until Play clears this.
    stopped = true;
    current = nullptr;
}

Pose Component_SkeletonAnimator::Now() {
    constexpr float Blend = 0.15f;
    Advance();
    if (Quiet::Liveliness() == 0) return last;
    const double now = length > 1.5f ? Time::Softly(Clock()) : Clock();
    const auto passed = std::max(0.f, float(now - begun));
    Pose pose = current ? current->at(std::clamp(passed / length, 0.f, 1.f)) : Pose();
    // Added to the new motion, which runs in full from its start: after 0.05 seconds two thirds of
    // the old pose are left, after 0.15 nothing.
    if (passed < Blend) pose += interrupted.Times(1 - passed / Blend);
    return last = pose;
}
