#pragma once
#include "ui/Parts.h"
#include "ui/PopupUIBase.h"

// Commands to type: all that features have entered for testers, and the ones for money that stand here. While somebody
// types, those are listed that begin so.
class UIPanel_Console : public PopupUIBase {
public:
    static Ref<UIPanel_Console> Open();
    static void InitCommand();

    void InitPanel() override;
    void Help() { OnChange({}); }

private:
    void OnChange(const std::string& typed);
    void OnBtnFuncClicked();
    void Write(std::string text);
    Ref<Field> input_Command;
    Ref<Switch> toggle; // closes the panel first: the command shows itself on the board
    Ref<ScrollView> scorll_DescUp;
    Ref<Label> label_DescUp;
};
