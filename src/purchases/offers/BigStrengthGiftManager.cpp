#include "purchases/offers/BigStrengthGiftManager.h"
#include "definitions/ReadGoods.h"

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
