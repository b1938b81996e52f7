/*
 * Runs a wait as a routine that looks at the chosen clock once a frame, then makes the call.
 */
#include "foundation/DelayInvoke.h"
#include "engine/Time.h"

namespace {
double Now(bool real) {
    return real ? Time::UnscaledNow() : Time::Now();
}

Routine Wait(std::function<void()> call, double seconds, bool real, std::function<void()> update) {
    // The small allowance ends the wait in a frame that falls just short through rounding; with 0
    // seconds the loop is never entered.
    for (const double end = Now(real) + seconds - 1e-4; Now(real) < end;) {
        if (update) update();
        co_await NextFrame();
    }
    if (call) call();
}
} // namespace

Ref<RunningRoutine> DelayInvoke::DelayDo(std::function<void()> call, float seconds, bool ignoreTimeScale,
                                         std::function<void()> update) {
    return SceneAttachment::AttachRoutine(Wait(std::move(call), seconds, ignoreTimeScale, std::move(update)));
}
