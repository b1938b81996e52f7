#pragma once
#include "ui/MessagePanel.h"

struct PremiumCurrencyPackDefinition;

// One more worker for a week: Chuck, who may stay longer as long as less than a fortnight is left.
class UIPanel_Worker : public MessagePanel {
public:
    void InitPanel() override;

private:
    static const PremiumCurrencyPackDefinition* PackNow();
};
