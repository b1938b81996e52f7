#pragma once
#include "engine/Run.h"
#include <functional>
#include <string>
#include <vector>

// Makes what a run of the game consists of, in the current GameRun with its RunSettings filled in. The loading itself
// goes on over the next frames, until Game::State() is InLevel, or Error.
void Boot();

// A feature that only a test brings along, with the names that the lists of Boot.cpp don't know. Set before Boot().
struct TrialFeature : Singleton<TrialFeature> {
    std::vector<std::string> saved, sellers;
    std::function<void()> install;
};
