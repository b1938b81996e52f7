#pragma once
#include "ui/PopupUIBase.h"

// The languages of the game, each in its own words. The one that is spoken has a tick.
class UIPanel_ChooseLanguage : public PopupUIBase {
public:
    void InitPanel() override;
};
