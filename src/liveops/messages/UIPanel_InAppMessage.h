#pragma once
#include "purchases/OfferPanel.h"

// Something that a neighbour offers for a while: for money, gems, coins, a short film, or just so.
class UIPanel_InAppMessage : public OfferPanel {
public:
    struct Data {
        std::string id;
        OfferLook offer;
        Pack pack;              // once it is taken the panel closes
        bool isForFilm = false; // what take() shows
        std::function<void()> shown = [] {};
    } data;
    void InitPanel() override;
    void OnOpened() override { data.shown(); }
};
