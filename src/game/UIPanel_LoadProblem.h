#pragma once
#include "ui/MessagePanel.h"

// Tells what keeps the game from starting, and tries again when the player wishes. Nothing is saved meanwhile.
class UIPanel_LoadProblem : public MessagePanel {
public:
    void InitPanel() override;
    void CloseBtnClickedEvent() override;
};
