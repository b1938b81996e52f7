#pragma once
#include "ui/LoadingScreen.h"

// Lies over the game that runs, while something takes its time that the player waits for: his garden comes back from
// the cloud.
class UIPanel_Loading : public LoadingScreen {
public:
    // While it is up, another text changes nothing.
    static void ShowScreenTransition(const std::string& text);
    // How far it is, from 0 to 1.
    static void SetScreenTransitionProgress(float share);
    static void HideScreenTransition();

    using LoadingScreen::LoadingScreen;
};
