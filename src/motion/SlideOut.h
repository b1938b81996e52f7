#pragma once
#include "engine/Sequence.h"
#include "engine/widgets/Widget.h"

// How a panel goes whose HidePopupTween waits for somebody: he slides out of it, while all else fades.
inline void SlideOut(const Panel& container, Object& last, Vec2 by, float seconds, Ease ease = OutQuad) {
    for (Object* part : container.GetObject().Children())
        if (part != &last) Tweens::New(*part).Unscaled().Append(*part, seconds, FadeTo(0));
    Tweens::New(last).Unscaled().Append(last, seconds, MoveTo(last.Local().position + Vec3(by)), ease);
}
