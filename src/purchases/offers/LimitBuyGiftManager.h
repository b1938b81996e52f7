/*
 * Declares an offer that is bought step by step, with its limit and goods taken from the served
 * document and only its time and the number bought saved.
 */
#pragma once
#include "purchases/offers/ServedGift.h"
#include "purchases/PacksPanel.h"

class UIPanel_LimitBuyGift : public PacksPanel {};

// Three of a kind: the same basket several times, each time with a better extra.
class LimitBuyGiftManager : public ServedGift<LimitBuyGiftManager> {
public:
    static constexpr Row row{.seller = "limit buy gift",
                             .key = "mk_limitBuyGift",
                             .pack = "Limit_three_Pack",
                             .button = "btn_LimitBuyGift",
                             .picture = "icon_LimitGift",
                             .report = "LimitBuyGift"};
    static constexpr const char* Member = "Limit_Pack";
    using Panel = UIPanel_LimitBuyGift;
    static void Install();

    // The base limit acts as a switch: 0 there gives 0 here. A negative number in the document
    // counts as 0.
    int Limit() const { return ServedGift::Limit() * std::max(0, Served().GetInt("Limit")); }
    bool HoldsAll() const { return !PackAfter(0).BundleItems.empty(); }
    PacksPanel::Data Now() const;

    template <class Archive> void Fields(Archive& archive) {
        archive.Version(std::uint8_t(1));
        SaveTime(archive);
        // The count is also the place in the row of extras, so losing it would start the row
        // again.
        archive(bought);
    }

private:
    static PremiumCurrencyPackDefinition PackAfter(int before);
};
