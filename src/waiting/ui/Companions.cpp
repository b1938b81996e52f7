/*
 * Lowers the veil's alpha by a share each frame and sets it back to 1 once it would fall to 0.15.
 */
#include "waiting/ui/Companions.h"
#include "engine/Quiet.h"
#include "engine/Time.h"

void Component_FadeInOut::Update() {
    const float alpha = GetObject().Local().alpha, share = std::min(1.f, fadeSpeed * Time::Delta());
    const float next = alpha * (1 - share * Quiet::Liveliness());
    GetObject().SetAlpha(next > 0.15f ? next : 1);
}
