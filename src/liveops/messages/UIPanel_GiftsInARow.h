#pragma once
#include "purchases/OfferPanel.h"

// Gifts that a message has brought. They are taken one after the other, and some have a price.
class UIPanel_GiftsInARow : public OfferPanel {
public:
    struct Data {
        OfferLook offer;
        std::vector<Pack> packs;
    } data;
    static void Install();
    // One was paid with money: by the name of its pack.
    static bool IsFor(const std::string& saveID);
    static void Paid(const std::string& saveID);

    void InitPanel() override;
    void OnRefresh() override;

private:
    Rect room;
};
