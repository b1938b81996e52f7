#pragma once
#include "engine/Moments.h"
#include "engine/Pch.h"
#include "engine/Routine.h"

class GameLoop;
class UIPanel_GameLoaderProgress;

// Takes the game from nothing to its first area, step by step, behind a bar. Every step ends: with what it brings, with
// the game going on without it, or with a message that names it.
class GameLoader : public Component {
public:
    // Begins. The steps are those of the moment "load".
    void Awake() override;

private:
    Routine LoadAllGameData();
    Routine Do(Moments::Step step);
    Ref<UIPanel_GameLoaderProgress> progressUI;
};
