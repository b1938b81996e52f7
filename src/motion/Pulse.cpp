#include "motion/Pulse.h"
#include "engine/Time.h"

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

void Component_Hourglass::OnEnable() {
    GetObject().SetAngle(0);
    const auto turn = [](Object& glass, float share) { glass.SetAngle(180 * share); };
    turning = Tweens::New(*this).Wait(1.5f).Append(GetObject(), 1, turn, InBack).Loop(-1);
}
void Component_Hourglass::OnDisable() {
    if (turning) turning->Kill();
    GetObject().SetAngle(0);
}
