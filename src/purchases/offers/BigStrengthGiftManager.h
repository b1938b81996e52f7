/*
 * Describes an offer of energy by one row of constants and gives it a panel and a saved state.
 * HoldsAll and Now both call Goods, which reads the served packs anew each time, so the offer
 * follows what is served at that moment.
 */
#pragma once
#include "definitions/EconTypes.h"
#include "purchases/offers/ServedGift.h"
#include "purchases/offers/UIPanel_GiftBag.h"

class UIPanel_BigStrengthGift : public UIPanel_GiftBag {
public:
    void OnRefresh() override; // its price closes it, whatever comes of that
};

// A hearty breakfast: energy, for who is in the middle of his work.
class BigStrengthGiftManager : public ServedGift<BigStrengthGiftManager> {
public:
    static constexpr Row row{.seller = "big energy gift",
                             .key = "mk_bigStrengthGift",
                             .pack = "BigEnergy_Pack",
                             .button = "btn_BigStrengthGift",
                             .picture = "icon_EnergyGift",
                             .scenery = Scenery::Harvest,
                             .isEnergy = true,
                             .report = "bigStrengthGift",
                             .isLaidDown = true,
                             .earned = EnumEconEarnType::REWARDED};
    static constexpr const char* Member = "BigEnergy_Pack";
    using Panel = UIPanel_BigStrengthGift;
    static void Install();
    Panel::Data Now() const;
    bool HoldsAll() const { return !Goods().empty(); }

    template <class Archive> void Fields(Archive& archive) {
        archive.Version(std::uint8_t(1));
        SaveTime(archive);
        // The save keeps only whether it was bought, not how often.
        bool isBuy = bought > 0;
        archive(isBuy);
        // This runs on saving too: a count of 3 is written as true and is 1 from then on.
        bought = isBuy;
    }

private:
    static std::vector<RewardItem> Goods();
};
