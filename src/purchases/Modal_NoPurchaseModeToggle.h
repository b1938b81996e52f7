#pragma once
#include "ui/MessagePanel.h"

// Locks purchases, and unlocks them again: for whoever can read four numbers and write them in digits.
class Modal_NoPurchaseModeToggle : public MessagePanel {
public:
    void InitPanel() override;
    static void Install();

private:
    void GenerateNewCode();
    void TryEnterValidCode();
    std::string code;
    Ref<Label> label_Code;
    Ref<Field> input;
};
