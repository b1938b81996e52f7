#include "motion/Pulse.h"
#include "engine/Time.h"

void Pulse::Update() {
    const float step = factor > 0 ? Time::Delta() / factor : 1;
    progress = std::clamp(progress + (addition ? step : -step), 0.f, 1.f);
    if (progress <= 0) addition = true;
    if (progress >= 1) addition = false;
    Show(progress);
}

void Component_FadeTo::Awake() {
    defaultAlpha = GetObject().Local().alpha;
    Show(0);
}

void Component_LightFlash::Awake() {
    std::vector<Ref<Picture>> pictures;
    GetObject().AllInChildren(pictures);
    for (const Ref<Picture>& picture : pictures)
        renders.push_back({picture, picture->tint.colour, picture->tint.amount});
    Show(0);
}
// In a few steps: a picture is painted anew for each of its tints.
void Component_LightFlash::Show(float progress) {
    constexpr Colour blush{1, 0.5f, 0.5f, 1};
    constexpr float steps = 6, least = 0.15f;
    const float amount = least + lightValue * std::round(progress * steps) / steps;
    for (const Flashing& one : renders)
        if (one.picture) {
            one.picture->tint.colour = blush;
            one.picture->tint.amount = amount;
        }
}
void Component_LightFlash::OnDestroy() {
    for (const Flashing& one : renders)
        if (one.picture) {
            one.picture->tint.colour = one.colour;
            one.picture->tint.amount = one.amount;
        }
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
