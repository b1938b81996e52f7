#pragma once
#include "engine/widgets/Widget.h"

// A curtain for whoever changes the area; nothing uses it yet, as journeys have a screen of their own.
//
// It is drawn over all that is there, and opens again when the other area has come:
//     UIPanel_SceneChange::EnterScene([] { Game::LoadLevel("Level_Zoo"); });
class UIPanel_SceneChange : public Panel {
public:
    // One at a time. The panels close first; the action comes when nothing is seen any more.
    static void EnterScene(std::function<void()> action);
    void Draw(const Brush& brush) override;

private:
    Routine Change(std::function<void()> handleAction);
    void Move(float to);
    float down = 0; // 1: closed
};
