#pragma once
#include "purchases/OfferPanel.h"

// Every few hours a bottle drifts ashore at home, close to where the player looks. What came with it is his for a film.
class ADBottle {
public:
    // As the server has it.
    static std::vector<RewardItem> Gifts();
    // The film was seen: a balloon brings what there is, and the bottle goes. Once for each bottle.
    static void Take(const Rewards::From& from = {});
    static void Install();
};

class UIPanel_ADBottle : public OfferPanel {
public:
    void InitPanel() override;
};
