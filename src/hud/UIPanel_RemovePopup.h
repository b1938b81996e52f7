#pragma once
#include "ui/MessagePanel.h"

// Whether a thing shall really be taken off the board.
class UIPanel_RemovePopup : public MessagePanel {
public:
    struct Data {
        std::string templateName;          // of the thing
        std::function<void()> funAction;   // yes
        std::function<void()> closeAction; // anything else, also when the panel is closed from outside

        // ---- Nothing uses these yet
        std::string title, content; // in place of the usual words
    } data;
    static Ref<UIPanel_RemovePopup> Open(Data data);
    void InitPanel() override;
    void OnRemove() override;

private:
    bool isAnswered = false;
};
