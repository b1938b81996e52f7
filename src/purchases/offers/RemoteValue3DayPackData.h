#pragma once
#include "persistence/DateText.h"
#include "purchases/offers/DayGift.h"

class UIPanel_Value3DayPack : public DayGiftPanel {};

// A second basket for three days, when the server says so, and the welcome basket has gone. What he bought is written
// down: the next one may hold something else.
class RemoteValue3DayPackData : public DayGift<RemoteValue3DayPackData, Offer> {
public:
    static constexpr Row row{.seller = "three-day pack",
                             .key = "super_3day_pack",
                             .pack = "super_3day_pack",
                             .button = "btn_Value3DayPack",
                             .picture = "icon_Value3DayPack",
                             .scenery = Scenery::Night};
    using Panel = UIPanel_Value3DayPack;
    int Limit() const;
    TimeWindow Window() const;
    Goods OnOffer() const;
    OfferLook Look() const;
    PremiumCurrencyPackDefinition Product() const;
    bool Deliver(PaidPack& pack);

    template <class Archive> void Fields(Archive& archive) {
        const int version = archive.Version(std::uint8_t(3));
        SaveAsSeconds(archive, start);
        SaveAsSeconds(archive, end);
        archive(payID, price);
        if (version > 1) SaveAsSeconds(archive, buyTime);
        bool isPay = IsBought();
        if (version > 2) archive(isPay);
        SaveGoods(archive);
        for (bool& one : received) archive(one);
        bought = isPay;
    }

private:
    // Of the one that he bought.
    DateTime start;
    std::int32_t payID = 0;
    std::string price;
};
