#pragma once
#include "definitions/RewardTrack.h"
#include "purchases/OfferPanel.h"

// A gift for each level, on the way up. Bought or not, the player sees all that it brings.
class UIPanel_EnergyPass : public OfferPanel {
public:
    struct Data {
        OfferLook offer;
        RewardTrack track; // only its second row
        int level = 0;     // of the player
        PremiumCurrencyPackDefinition pack;
        std::function<void(int step, const Rewards::From& from)> take = [](int, const Rewards::From&) {};
    } data;
    void InitPanel() override;
    void OnRefresh() override;
    void OnOpened() override;

private:
    class Column;
    void Fill(Column& column, int step);
    Ref<LongList<Column>> list;
    bool wasPaid = false;
};
