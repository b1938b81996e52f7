#pragma once
#include "ui/AdManager.h"
#include "ui/PopupUIBase.h"

// At the top of the screen: a film is there now, which the player had asked for in vain.
class UIPanel_TopNoticeBar : public PopupUIBase {
public:
    struct Data {
        AdManager::ADFailLoadEvent film;
    } data;
    static void Install();
    void InitPanel() override;
    void OnOpened() override { AdManager::ClearFailEvent(); } // once
};
