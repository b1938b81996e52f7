#pragma once
#include "ui/LoadingScreen.h"

// Lies over the game while something takes its time that the player waits for: another progress that comes from the
// cloud, a friend's garden.
class UIPanel_Loading : public LoadingScreen {
public:
    // While it is up, another text changes nothing.
    static void ShowLoadTransition(const std::string& text);
    // How far it is, from 0 to 1.
    static void SetScreenTransitionProgress(float share);
    static void HideLoadTransition();

    using LoadingScreen::LoadingScreen;
};
