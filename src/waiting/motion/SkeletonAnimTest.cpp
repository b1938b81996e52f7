/*
 * Three components that work by themselves in Update: one turns its object, one plays a chosen
 * motion, one renews a tint.
 */
#include "waiting/motion/SkeletonAnimTest.h"
#include "engine/Quiet.h"
#include "engine/Time.h"

void LoadingIndicator::Update() {
    // The remainder keeps the angle small, as a float that grew on would lose precision.
    GetObject().SetAngle(std::fmod(GetObject().Local().angle + speed * Time::Delta() * Quiet::Liveliness(), 360.f));
}

void Component_SkeletonAnimTest::Update() {
    const Ref<Component_SkeletonAnimator> animator = GetObject().Get<Component_SkeletonAnimator>();
    if (pause || !animator) return;
    const Ref<Picture> picture = GetObject().Get<Picture>();
    // The flag is cleared even if there is no picture or skin; during a pause it waits.
    if (std::exchange(testActive, false) && picture && !testSkin.empty()) picture->name = testSkin;
    const std::string name = testAniName.empty() ? "idle" : testAniName;
    if (animator->CurentPlayAnimationName() != name) animator->Play(name, true);
}

void Component_SkeletonChangeColor::Update() {
    if ((left -= Time::Delta()) <= 0) Apply();
}
void Component_SkeletonChangeColor::Apply() {
    constexpr float Every = 2, Share = 0.45f;
    // Another colour lasts about two seconds at most.
    left = Every;
    const Ref<Picture> picture = GetObject().Get<Picture>();
    if (!picture) return;
    picture->tint.colour = _TwinkleColor;
    picture->tint.amount = Share;
}
