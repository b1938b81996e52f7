#include "purchases/PackSeller.h"
#include "definitions/EconTypes.h"
#include "definitions/Rewards.h"
#include "engine/Registry.h"
#include "foundation/Terms.h"
#include "purchases/InnerMetrics.h"
#include "ui/Messages.h"

namespace {
const Registry<PackSeller> sellers{"sellers of packs"};

// Some know their packs from a list of their own, which may hold what looks like another's. So these are asked first,
// one after the other.
constexpr std::string_view askedFirst[] = {
    "worker",          "monthly card",  "premium land",   "score pass",  "cycle gift",
    "big energy gift", "newcomer gift", "limit buy gift", "energy pass", "neighbour's goal",
    "balloon",         "holiday pack",  "map chest",      "battle pass", "message",
    "event pack",      "offer pack",    "piggy bank",     "score event", "live event pass",
    "event offer",     "daily pack",    "halloween",      "christmas",   "energy",
};
int Twice(int count) {
    return int(std::min<std::int64_t>(std::int64_t(count) * 2, INT_MAX));
}
std::size_t PlaceOf(const std::string& name) {
    return std::size_t(std::ranges::find(askedFirst, name) - std::begin(askedFirst));
}
} // namespace

void PackSeller::Add(std::string name, PackSeller seller) {
    sellers.Enter(std::move(name), std::move(seller));
}
const PackSeller* PackSeller::Of(const PremiumCurrencyPackDefinition& pack) {
    const PackSeller* first = nullptr;
    std::size_t place = 0;
    for (const auto& [name, seller] : sellers) {
        if ((first && PlaceOf(name) >= place) || !seller.owns(pack)) continue;
        first = &seller;
        place = PlaceOf(name);
    }
    return first;
}

void PaidPack::Double() {
    isDouble = true;
    for (BundleItem& item : BundleItems) item.Num = Twice(item.Num);
}
bool PaidPack::Give() {
    std::vector<RewardItem> goods = Goods();
    if (isDouble && NumberOfGems > 0) goods.front().Num = Twice(NumberOfGems);
    const Rewards::Granted granted = Rewards::Grant(goods, EnumEconEarnType::IAP, {}, RewardTargetType::Garden);
    if (granted.arrived.empty() && granted.owed.empty()) return false;
    InnerMetrics::Instance().GemsPurchased += std::max(0, NumberOfGems);
    return isHandedOut = true;
}
bool PaidPack::GiveAndThank() {
    if (!Give()) return false;
    UIPanel_EasyPopup::Open({.title = ScriptLocalization::Get("window.shop.crystals.title"),
                             .content = ScriptLocalization::Get("window.shop.offer.thank")});
    return true;
}
