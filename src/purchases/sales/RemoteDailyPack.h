#pragma once
#include "purchases/PacksPanel.h"

class UIPanel_ThreePack : public PacksPanel {
public:
    void OnRefresh() override; // the next day begins while it is open
};

// The baskets of the day: each can be bought once, and all are there again tomorrow.
class RemoteDailyPack {
public:
    static void Install();
    static bool HaveSaveID(const PremiumCurrencyPackDefinition& pack);

private:
    static PacksPanel::Data Now();
    static bool IsOpen();
    static void ShowItself();
};
