#pragma once
#include "foundation/SceneAttachment.h"

// Calls that come later, whatever scene is shown by then. What must end with its object uses Tweens::After instead.
class DelayInvoke {
public:
    // In the game's own time, or in real time. The update is called in each frame of the wait. Without a delay the call
    // comes at once.
    static Ref<RunningRoutine> DelayDo(std::function<void()> call, float seconds, bool ignoreTimeScale = false,
                                       std::function<void()> update = {});

    // ---- Nothing uses it yet
    static void StopDelayRoutine(Ref<RunningRoutine> routine) { SceneAttachment::KillRoutine(routine); }
};
