#pragma once
#include "quests/MainGoals.h"
#include "ui/MessagePanel.h"

// A quest at a closer look: what there is to do, how things become what it asks for, what it brings, and the way to
// where that can be done.
class UIPanel_TaskQuest : public MessagePanel {
public:
    struct Data {
        Ref<MainGoals> mainGoals;
    } data;
    void InitPanel() override;
    void Update() override; // it was done meanwhile
};
