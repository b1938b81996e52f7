/*
 * Grow adds size up to a limit; Update takes it back from its fourth run after the last Grow.
 */
#include "motion/ObjectTouchScale.h"
#include "engine/Time.h"

static constexpr float scalePerSecond = 2;

void ObjectTouchScale::Set(float to) {
    const Vec2 scale = GetObject().Local().scale;
    // Only the difference is applied: when added goes from 0.16 to 0, a scale of 1.16 becomes 1.
    GetObject().SetScale({scale.x + to - added, scale.y + to - added});
    added = to;
}
void ObjectTouchScale::Grow(float most) {
    framesWithNoIncrease = 0;
    if (added < most) Set(std::min(most, added + scalePerSecond * Time::UnscaledDelta()));
}
void ObjectTouchScale::Update() {
    if (++framesWithNoIncrease > 3 && added > 0) Set(std::max(0.f, added - scalePerSecond * Time::UnscaledDelta()));
}
