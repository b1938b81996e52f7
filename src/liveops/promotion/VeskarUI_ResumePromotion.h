#pragma once
#include "liveops/promotion/CrossPromotionSystem.h"
#include "ui/Parts.h"
#include "ui/PopupUIBase.h"

// Other games of the house, one after the other, for a player who comes back. They go on by themselves until he takes
// them into his own hand.
class VeskarUI_ResumePromotion : public PopupUIBase {
public:
    class Card;
    void InitPanel() override;
    void Update() override;
    Routine ShowPopupTween() override;
    Routine HidePopupTween() override;

private:
    void Go(int index);
    std::vector<CrossPromotionSystem::AppInfo> apps;
    Ref<LongList<Card>> bottomScroller;
    float still = 0, seen = 0;       // seconds since it moved last; where it was
    std::optional<float> pulledFrom; // where it was when the finger took it,
    float pulled = 0;                // and how far that went
};
