#pragma once
#include "purchases/OfferPanel.h"
#include "purchases/sales/SeasonSale.h"

// Baskets in a row, and below each its treat.
class UIPanel_HalloweenEvent : public OfferPanel {
public:
    struct Data {
        OfferLook offer;
        std::vector<Pack> baskets, treats;
    } data;
    void InitPanel() override { room = AddOffer(data.offer, Wide); }
    void OnRefresh() override;

private:
    Rect room;
};

// The pumpkin stall: one basket after the other, and with each comes a free treat.
class HalloweenEvent : public SeasonSale<HalloweenEvent> {
public:
    static constexpr Row row{.seller = "halloween",
                             .key = "SK_HalloweenSaveData",
                             .pack = "HalloweenEvent_Box_",
                             .button = "_event_HalloweenGO",
                             .picture = "icon_StallSale",
                             .scenery = Scenery::Dusk,
                             .staysOpen = true};
    static constexpr SeasonPacks::Sale sale{.document = "halloweensale_pack",
                                            .records = "SK_HalloweenPayInfo",
                                            .end = "SK_HalloweenEndTimeData",
                                            .inherits = true,
                                            .endsWithLast = true};
    using Panel = UIPanel_HalloweenEvent;

    int Limit() const;
    int Bought() const;
    UIPanel_HalloweenEvent::Data Now() const;
    bool Deliver(PaidPack& pack);
    // Treats that belong to him wait for him, also when the stall is gone.
    int Ready() const;
    bool HasMore() const { return Ready() > 0; }
    std::optional<DateTime> Ends() const;

private:
    bool CanCollect(const SeasonPack& pack) const;
    void Collect(const std::string& saveID, const Rewards::From& from);
};
