#pragma once
#include "purchases/OfferPanel.h"

// Tells once a day that everything bought counts double, and for how long yet.
class UIPanel_DoublePackTip : public OfferPanel {
public:
    static void Install();
    void InitPanel() override;
    void OnShowBegin() override;
    void Update() override;

private:
    void OnUpdatePer1s();
    Ref<Label> countDown_Hour, countDown_Minute, countDown_Second;
    float time = 0; // since it was looked at last
};
