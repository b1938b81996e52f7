/*
 * Sells one basket several times, with a different extra at each purchase. The number bought so
 * far picks both the part of the row that Now shows and the extra that PackAfter adds.
 */
#include "purchases/offers/LimitBuyGiftManager.h"
#include "definitions/ReadGoods.h"

void LimitBuyGiftManager::Install() {
    Offer::Install();
    CallWhenClearing(7, TryBegin);
}
PacksPanel::Data LimitBuyGiftManager::Now() const {
    constexpr int seen = 4;
    PacksPanel::Data data{.offer = LookOf("Obj/DuzarUdir/tips8", "Obj/DuzarUdir/tips7")};
    data.offer.hero = "NPC_A_Dialog";
    data.offer.text += "\n" + Say("window.offer.limitTip", Text::Of(Limit() - bought) + "/" + Text::Of(Limit()));
    using enum Pack::State;
    // Keeps the last purchase in view: with a limit of 6 and 3 bought, packs 2 to 5 are shown, as
    // taken, ready, locked and locked.
    const int first = std::clamp(bought - 1, 0, std::max(0, Limit() - seen));
    for (int i = first; i < std::min(first + seen, Limit()); ++i)
        data.packs.push_back({.state = i < bought ? Taken : i == bought ? Ready : Locked, .product = PackAfter(i)});
    return data;
}
// What the next purchase brings after so many.
PremiumCurrencyPackDefinition LimitBuyGiftManager::PackAfter(int before) {
    const Json packs = Served()["packs"];
    std::vector<RewardItem> goods = ReadGoods(packs["Pack_Common"]["items"]);
    const std::vector<RewardItem> more = ReadGoods(packs["Pack_Other"]["items"]);
    // Once the extras run out, the common basket is sold alone.
    if (std::size_t(before) < more.size()) goods.insert(goods.begin(), more[std::size_t(before)]);
    return PackWith(std::move(goods));
}
