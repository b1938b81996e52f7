/*
 * Knows the sellers of packs, finds whose a pack is, and hands out what an order brought. Give,
 * GiveAndThank and GiveGems all go through HandOut, which sends the goods, counts the gems and
 * marks the pack as handed out. That mark is what they answer with, so a pack from which nothing
 * came is reported as not given.
 */
#include "purchases/PackSeller.h"
#include "definitions/EconTypes.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Rewards.h"
#include "engine/Moments.h"
#include "engine/Registry.h"
#include "fog/balloons/UIPanel_Tip_AirBalloon.h"
#include "foundation/Sum.h"
#include "foundation/Terms.h"
#include "purchases/InnerMetrics.h"
#include "purchases/StorePrices.h"
#include "ui/Messages.h"

namespace {
const Registry<PackSeller> sellers{"sellers of packs"};
} // namespace

void PackSeller::Add(std::string name, PackSeller seller) {
    // The step does nothing; it gives the sellers their order, which Of follows. It must come
    // first, since the next line moves the name away.
    Moments::Enter("sellers", name, [] {});
    sellers.Enter(std::move(name), std::move(seller));
}
const PackSeller* PackSeller::Of(const PremiumCurrencyPackDefinition& pack) {
    // The first owner wins, so where two sellers would claim a pack, the order decides. A step
    // without a seller is passed over.
    for (const Moments::Step& step : Moments::StepsOf("sellers"))
        if (const PackSeller* seller = sellers.Find(step.name); seller && seller->owns(pack)) return seller;
    return nullptr;
}
const PackSeller* PackSeller::Find(std::string_view name) {
    return sellers.Find(name);
}
void PackSeller::CheckProducts() {
    for (const auto& [name, seller] : sellers)
        for (const int product : seller.products)
            if (!PremiumCurrencyPackDefinition::GetPackByPayID(product))
                throw std::logic_error("Catalog_Gems has no row for the product " + std::to_string(product) + " of \"" +
                                       name + "\"");
}

// Call it once per order: a second call would make 12 of 3 things, while the gems stay at twice
// their number.
void PaidPack::Double() {
    isDouble = true;
    for (BundleItem& item : BundleItems) {
        const auto* kind = MatchObjectDefinition::GetDefinition(item.PrefabName);
        if (!kind || !kind->HasCategory("skin")) item.Num = Sum(item.Num, item.Num); // nobody needs a coat twice
    }
}
std::vector<RewardItem> PaidPack::GoodsToGive() const {
    std::vector<RewardItem> goods = Goods();
    // Relies on Goods() putting the gems first when there are any.
    if (isDouble && NumberOfGems > 0) goods.front().Num = Sum(NumberOfGems, NumberOfGems);
    return goods;
}
bool PaidPack::Give(const std::optional<Rewards::From>& from) {
    const Rewards::Granted granted = HandOut(from.value_or(StorePrices::PlaceOf(*this)));
    UIPanel_Tip_AirBalloon::Tell(granted);
    return isHandedOut;
}
Rewards::Granted PaidPack::HandOut(const Rewards::From& from) {
    const EnumEconEarnType as = earned.value_or(EnumEconEarnType::IAP);
    const Rewards::Granted granted = isLaidDown ? Rewards::Grant(GoodsToGive(), as, from, RewardTargetType::Garden)
                                                : Rewards::Send(GoodsToGive(), as, from);
    // Nothing arrived and nothing is owed, so the order must not count as delivered.
    if (granted.arrived.empty() && granted.owed.empty()) return granted;
    std::int32_t& purchased = InnerMetrics::Instance().GemsPurchased;
    // Counts the gems of the pack itself: 100 that are given as 200 add 100.
    purchased = Sum(purchased, std::max(0, NumberOfGems));
    isHandedOut = true;
    return granted;
}
namespace {
// So many as the shop sells for that.
int GemsFor(float cost) {
    // Takes the best rate among the gem packs that cost no more, scaled to this price. With 500
    // for 5 and 1100 for 10, a cost of 8 gives 800 and a cost of 10 gives 1100. If every pack
    // costs more, it is 0.
    float gems = 0;
    for (const auto* pack : Table<PremiumCurrencyPackDefinition>::All())
        if (pack->IsCurrencyPack && pack->SubscriptionDays == 0 && pack->Cost > 0 && pack->Cost <= cost + 0.01f)
            gems = std::max(gems, float(pack->NumberOfGems) * cost / pack->Cost);
    return int(std::ceil(gems));
}
} // namespace
bool PaidPack::GiveGems() {
    const auto* product = GetPackByPayID(PayID());
    if (!product) return false;
    NumberOfGems = product->NumberOfGems > 0 ? product->NumberOfGems : GemsFor(product->Cost);
    // The gems come instead of the goods, so these must go before the pack is handed out.
    BundleItems.clear();
    return GiveAndThank();
}
bool PaidPack::GiveAndThank() {
    HandOut(StorePrices::PlaceOf(*this));
    if (!isHandedOut) return false;
    UIPanel_EasyPopup::Open({.title = Say("window.shop.crystals.title"), .content = Say("window.shop.offer.thank")});
    return true;
}
