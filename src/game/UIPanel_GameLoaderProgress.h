#pragma once
#include "ui/LoadingScreen.h"

// What the player sees while the game starts: its name, how far it is, who he is, and which game this is.
class UIPanel_GameLoaderProgress : public LoadingScreen {
public:
    UIPanel_GameLoaderProgress() : LoadingScreen("") {}
    // Once it is known what he reads.
    void ShowName();
    // Once the services can tell.
    void ShowPlayer();
    // For developers: what is being loaded.
    void TryShowDebugLoadText(const std::string& step);
    void Awake() override;

private:
    Ref<Label> m_debugLoadText;
};
