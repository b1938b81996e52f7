#pragma once
#include "objects/ThingMark.h"

// Over a thing that waits only so long: a bar runs out, and then it goes, or says that it is too late.
struct ProgressMeter_TimeDown {
    enum class TimeDownEndStateID : std::int32_t { KillMeter, ShowExpired };
    static Component_ProgressMeter& Hang(const DrawnObject& thing, float duration,
                                         TimeDownEndStateID endState = TimeDownEndStateID::ShowExpired);
    static float ProgressValue(float secondsLeft, float duration) { return duration == 0 ? 1 : secondsLeft / duration; }
};
