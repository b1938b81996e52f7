#pragma once
#include "ui/Parts.h"
#include "ui/PopupUIBase.h"

// Money, levels and events at a tap, and some commands that want a word more. It opens from the settings.
class UIPanel_DEBUG_GM : public PopupUIBase {
public:
    static void InitCommand();
    void InitPanel() override;

private:
    struct Input;
    void UIPopupInit(Rect room);
    void Choose(const Input& input);
    static void Run(const std::string& command);
    std::string popupListAction; // a command; empty until he has chosen one
    Ref<Label> label_PopupList;
    Ref<Field> input_PopupList;
};
