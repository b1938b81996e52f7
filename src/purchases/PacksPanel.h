#pragma once
#include "purchases/OfferPanel.h"

// Packs side by side: each with its price, or all for one. They follow each other perhaps, and then some are locked.
//     class UIPanel_ThreePack : public PacksPanel {}; // its feature says what stands in it: UIPanel_ThreePack::Data
class PacksPanel : public OfferPanel {
public:
    struct Data {
        OfferLook offer;
        std::vector<Pack> packs;
        PremiumCurrencyPackDefinition all; // one price for all of them, until they are bought
    } data;
    void InitPanel() override;
    void OnRefresh() override;

private:
    Rect room;
};
