#pragma once
#include "quests/TaskDoneCard.h"
#include "ui/Popups.h"
#include "ui/UIManager.h"

// A task of the battle pass is done: a neighbour brings the news. What it brings waits in the pass itself, to which an
// arrow points when no panel is open any more.
class UIPanel_TaskCompleteForBP : public PopupUIBase {
public:
    using Data = TaskDoneCard::Data;
    Data data;
    static void Open(Data task) {
        Popups::Ask("pass tasks", [task = std::move(task)] {
            return UIManager::OpenUIPanel<UIPanel_TaskCompleteForBP>(task, UILayer::Popup, ShowUIType::AddFirst, false);
        });
    }
    void InitPanel() override;
    void OnOpened() override;
    void CloseBtnClickedEvent() override;

private:
    void Run(float to, float seconds);
    Ref<TaskDoneCard> taskItem;
    Ref<Widget> leftWorker;
    Ref<Label> label_continue;
    std::string neighbour;
    bool allowClose = false;
};
