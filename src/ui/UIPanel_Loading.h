#pragma once
#include "ui/Parts.h"

// Lies over everything while an area is left and the next one is built.
class UIPanel_Loading : public Panel {
public:
    // While it is up, another text changes nothing.
    static void ShowLoadTransition(std::string text);
    // How far it is, from 0 to 1.
    static void SetProgress(float share, std::string text = {});
    // The new area is seen by and by, and can be touched at once.
    static void HideLoadTransition();

    explicit UIPanel_Loading(std::string text) : text(std::move(text)) {}
    void Awake() override;
    void Draw(const Brush& brush) override;

private:
    std::string text;
    Ref<ProgressBar> LoadTransitionProgressBar;
};
