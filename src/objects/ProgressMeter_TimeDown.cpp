/*
 * Hangs a meter over a thing and works out its bar and countdown from a fixed end time.
 */
#include "objects/ProgressMeter_TimeDown.h"
#include "engine/Time.h"
#include "foundation/Terms.h"
#include "foundation/TimeText.h"

Component_ProgressMeter& ProgressMeter_TimeDown::Hang(const DrawnObject& thing, float duration,
                                                      TimeDownEndStateID endState) {
    using State = Component_ProgressMeter::State;
    return ThingMark::Hang<Component_ProgressMeter>(
        thing, [duration, endState, end = Time::Now() + duration]() -> std::optional<State> {
            // With 4 of 10 seconds left the bar stands at 0.4; below zero, endState decides
            // between no state and an empty bar with a text.
            const auto left = float(end - Time::Now());
            if (left >= 0) return State{ProgressValue(left, duration), TimeText::GetFormatCountDownTime_Two(int(left))};
            if (endState == TimeDownEndStateID::KillMeter) return {};
            return State{0, ScriptLocalization::Get("Script/ContentsPerished")};
        });
}
