/*
 * Asks a yes-or-no question and reports the outcome through at most one of two callbacks: yes
 * calls funAction, any other end calls closeAction when the panel is removed.
 */
#include "hud/UIPanel_RemovePopup.h"
#include "foundation/Terms.h"
#include "ui/UIManager.h"

Ref<UIPanel_RemovePopup> UIPanel_RemovePopup::Open(Data data) {
    return UIManager::OpenUIPanel<UIPanel_RemovePopup>(std::move(data), UILayer::Popup, ShowUIType::AddFirst, false);
}
void UIPanel_RemovePopup::InitPanel() {
    const auto say = [](const std::string& own, const char* term) { return own.empty() ? Say(term) : own; };
    AddMessage({.title = say(data.title, "window.remove.title"),
                .text = say(data.content, "window.remove.message"),
                .picture = data.templateName});
    AddAnswer("btn_Canel", Look::Leaf, Say("screen.remove.no"));
    AddAnswer("btn_Func", Look::Coral, Say("screen.remove.yes"), [this] {
        // Set before the callback runs, so neither a second tap nor the removal reports again.
        if (!std::exchange(isAnswered, true) && data.funAction) data.funAction();
    });
}
void UIPanel_RemovePopup::OnRemove() {
    if (!std::exchange(isAnswered, true) && data.closeAction) data.closeAction();
}
