#pragma once
#include "engine/Pch.h"

// The object that stays when scenes change: code that is no component runs its routines here. Each frame is heard of
// through Game::OnUpdate, pause and resume through the moments of these names.
class SceneAttachment : public Component {
public:
    static SceneAttachment& Instance();
    static Ref<RunningRoutine> AttachRoutine(Routine routine) { return Instance().StartRoutine(std::move(routine)); }
    static void KillRoutine(Ref<RunningRoutine> routine) {
        if (routine) routine->Stop();
    }
};
