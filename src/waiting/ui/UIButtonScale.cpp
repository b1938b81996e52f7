/*
 * Tweens the object around the scale that Awake has saved: OnEnable starts the breathing, a press
 * kills it in favour of a short tween, and OnDisable puts the saved scale back, wherever the tween
 * stood.
 */
#include "waiting/ui/UIButtonScale.h"

void UIButtonScale::OnEnable() {
    if (!needBreath) return;
    anim = Tweens::New(*this).Delay(1).Loop(-1);
    for (const auto& [share, seconds] : {std::pair(0.94f, 0.35f), {1.1f, 0.55f}, {0.98f, 0.35f}, {1, 0.35f}})
        anim->Append(GetObject(), seconds, ScaleTo(saveScale * share), InOutSine);
}
void UIButtonScale::Press(bool down) {
    TouchArea::Press(down);
    if (anim) anim->Kill();
    anim = Tweens::New(*this).Append(GetObject(), 0.06f, ScaleTo(saveScale * (down ? 0.9f : 1)));
}
void UIButtonScale::OnDisable() {
    TouchArea::OnDisable();
    if (anim) anim->Kill();
    GetObject().SetScale(saveScale);
}
