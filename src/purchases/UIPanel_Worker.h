#pragma once
#include "engine/Signal.h"
#include "ui/MessagePanel.h"

struct PremiumCurrencyPackDefinition;

// One more worker for a week: Chuck, who may stay longer as long as less than a fortnight is left. Once he comes for
// free, for three days.
class UIPanel_Worker : public MessagePanel {
public:
    static void Install();
    void InitPanel() override;
    void OnOpened() override;
    void CloseBtnClickedEvent() override;
    Routine HidePopupTween() override;
    // For the lesson that tells how he is hired.
    inline static PerRun<Signal<>> OnFreeOffer;

private:
    static bool IsFree();
    static void TakeFreeWorker();
    static const PremiumCurrencyPackDefinition* PackNow();
};
