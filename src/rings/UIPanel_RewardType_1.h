#pragma once
#include "rings/RingSenceManager.h"
#include "ui/MessagePanel.h"

// A puzzle is solved: what it gives. The call comes when the player has seen it.
class UIPanel_RewardType_1 : public MessagePanel {
public:
    struct Data {
        RingSenceManager::Prize prize;
        std::function<void()> callback;
    } data;
    static void Open(Data data);
    void InitPanel() override;
    void OnOpened() override;
    void CloseBtnClickedEvent() override { PopupUIBase::CloseBtnClickedEvent(); }
    void OnRemove() override;

private:
    void AddMayor();
};
