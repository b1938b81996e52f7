#pragma once
#include "engine/Pch.h"

// The object that stays when scenes change. Code that is no component runs its routines here, and hears of each frame
// and of pause and resume.
class SceneAttachment : public Component {
public:
    static SceneAttachment& Instance();
    inline static PerRun<Signal<>> OnUpdate;
    inline static PerRun<Signal<bool>> OnPause; // true: the game goes to the background

    static Ref<RunningRoutine> AttachRoutine(Routine routine) { return Instance().StartRoutine(std::move(routine)); }
    static void KillRoutine(Ref<RunningRoutine> routine) {
        if (routine) routine->Stop();
    }
    void Update() override { OnUpdate->Raise(); }
};
