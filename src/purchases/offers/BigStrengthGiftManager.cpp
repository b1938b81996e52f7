/*
 * Reads the goods of the energy offer, hands them to its panel, and lets the panel's price button
 * start the purchase.
 */
#include "purchases/offers/BigStrengthGiftManager.h"
#include "definitions/ReadGoods.h"
#include "purchases/Billing.h"

void UIPanel_BigStrengthGift::OnRefresh() {
    UIPanel_GiftBag::OnRefresh();
    ShowPrice(data.pack).onClick = [this] {
        // Copied before the panel closes, because data belongs to the panel and the purchase still
        // needs the pack afterwards.
        const PremiumCurrencyPackDefinition pack = data.pack;
        UIManager::CloseUIPanel(*this);
        Billing::TryMakePurchase(pack);
    };
}

void BigStrengthGiftManager::Install() {
    Offer::Install();
    CallWhenClearing(6, TryBegin);
}
BigStrengthGiftManager::Panel::Data BigStrengthGiftManager::Now() const {
    return {.offer = LookOf("Obj/DuzarUdir/tips1"), .pack = PackWith(Goods())};
}
std::vector<RewardItem> BigStrengthGiftManager::Goods() {
    return ReadGoods(Served()["packs"]);
}
