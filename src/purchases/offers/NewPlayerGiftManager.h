/*
 * Describes a gift of three days to the DayGift template: its fixed row, its look, its product and
 * how it is saved.
 */
#pragma once
#include "purchases/offers/DayGift.h"
#include "purchases/offers/ServedGift.h"

class UIPanel_NewPlayerGift : public DayGiftPanel {};

// The welcome basket, for who has lifted the first larger part of the fog.
class NewPlayerGiftManager : public DayGift<NewPlayerGiftManager, ServedGift> {
public:
    static constexpr Row row{.seller = "newcomer gift",
                             .key = "mk_newPlayerGift",
                             .pack = "ThreeDays_Special_Pack",
                             .button = "btn_NewPlayerGift",
                             .picture = "icon_NewPlayerGift",
                             .scenery = Scenery::Blossom,
                             .report = "newPlayerGift",
                             .staysOpen = true};
    static constexpr const char* Member = "ThreeDays_Pack";
    using Panel = UIPanel_NewPlayerGift;
    static void Install();
    // It was there, or never will be.
    static bool IsOver();

    Goods OnOffer() const;
    // A single day without goods is enough for false.
    bool HoldsAll() const {
        return std::ranges::none_of(OnOffer(), [](auto& day) { return day.empty(); });
    }
    OfferLook Look() const { return LookOf("window.specialoffer.starter.title", "Obj/DuzarUdir/tips2"); }
    PremiumCurrencyPackDefinition Product() const { return PackWith({}); }

    template <class Archive> void Fields(Archive& archive) {
        const int version = archive.Version(std::uint8_t(2));
        // The order of these calls is the save format: three received flags, the end, two flags,
        // the time of purchase, then the goods.
        for (bool& one : received) archive(one);
        SaveAsText(archive, end);
        // Neither flag is kept as a member: writing derives them from the state, and reading
        // overwrites them here, then hands them on to bought and HadBegun.
        bool isBuy = IsBought(), hasBegun = end != DateTime();
        archive(isBuy, hasBegun);
        SaveAsText(archive, buyTime);
        bought = isBuy;
        HadBegun(hasBegun);
        // A save of version 1 ends before the goods, so none may be read from it.
        if (version > 1) SaveGoods(archive);
    }
};
