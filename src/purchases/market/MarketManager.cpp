#include "purchases/market/MarketManager.h"
#include "board/DrawnObject.h"
#include "bridge/QZAnalyticsHelper.h"
#include "definitions/CategoryID.h"
#include "definitions/Currencies.h"
#include "definitions/EconTypes.h"
#include "definitions/EUtils.h"
#include "definitions/Extensions.h"
#include "definitions/GameActionHandler.h"
#include "definitions/LiveEvent.h"
#include "definitions/SeasonProductManager.h"
#include "definitions/ZooChestDefinition.h"
#include "foundation/Clock.h"
#include "foundation/EnumNames.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "objects/CastleObject.h"
#include "persistence/Commit.h"
#include "persistence/SavedModules.h"
#include "ui/AdManager.h"
#include "ui/GuideGate.h"
#include "ui/Toast.h"

namespace {
using Type = EnumEconSpendType;
constexpr const char* PresentKey = "market_first_crate";
constexpr double TwoTaps = 0.4;   // seconds in which a second tap means the same
constexpr double AfterGift = 1.8; // and in which nobody expects a price where something was free

// Also what is still locked, and would be out of season as soon as it opens.
bool IsOutOfSeason(const MarketProduct& product) {
    const bool isSeason =
        SeasonProductManager::CanUseSeasonOrder() || product.slot->UnlockLevel >= SeasonProductManager::FirstLevel;
    return isSeason && product.Weight_Uid.starts_with("PR_") && product.kind &&
           Extensions::IsSeasonProduct(product.kind) && !SeasonProductManager::IsCurSeasonProduct(*product.kind);
}
// A golden crate holds no more than a blue one, as long as the player has met no legendary animal, and a blue one no
// more than a plain one before he has met a rare animal.
bool IsWorthItsPrice(const MarketProduct& product) {
    const ZooChestDefinition* crate = ZooChestDefinition::GetDefinition(product.Weight_Uid);
    if (!crate || crate->RareAmount.Max < 1 || MarketManager::IsPresent(product)) return true;
    return !ZooChestDefinition::AnimalsOf(crate->LegendaryAmount.Max > 0 ? RarityID::Legendary : RarityID::Rare)
                .empty();
}
// The zoo gives nothing else away.
bool IsFood(const MarketProduct& product) {
    return !product.Price || (product.kind && product.kind->HasCategory(CategoryID::zooproduct));
}
bool IsSoldHere(const MarketProduct& product, bool isEverywhere = false) {
    if (product.kind && CastleObject::HasNoUse(*product.kind)) return false;
    const std::string& field = product.slot->GameFieldType;
    if (isEverywhere) return field == "Any" || field == "Main";
    if (LiveEvent::IsOverHere()) return false;
    // A lock would name the player's level, and here the zoo's is seen.
    if (Game::InAnZooArea())
        return field == "Zoo" && !product.IsLocked() && (!IsFood(product) || MarketManager::HasZooNuts()) &&
               IsWorthItsPrice(product);
    if (field == "Any") return true;
    if (Game::InAnEventArea()) return field == "Event";
    if (Game::InAnNpcEventArea()) return field == "Event_NPC";
    return !Game::InAHomeArea() || field == "Main";
}

void Report(const MarketProduct& product, const PrefabItem& price) {
    const CurrencyID paid = UIHelper::GetCurrencyIDByString(price.name);
    const bool isGems = paid == CurrencyID::Premium;
    const std::string value = std::to_string(price.num), tab(EnumNames<TabType>::Of(product.Tab()));
    const auto tell = [&](const std::string& event) {
        QZAnalyticsHelper::AdjustEventTrack(event, {{"value", value}, {"label", product.Weight_Uid}, {"catalog", tab}});
    };
    if (price && product.kind && Game::InAnNpcEventArea()) QZAnalyticsHelper::AdjustEventTrack("event_npc_shopprops");
    if (product.IsForFilm()) return tell("event_market_ad");
    if (!price) {
        if (!GuideGate::IsTutoring()) QZAnalyticsHelper::AdjustEventTrack("zoo_box_feed");
        return;
    }
    if (!isGems && paid != CurrencyID::Emblems) return;
    const std::string money = isGems ? "gems" : "coins";
    if (Game::InAnEventArea()) tell("event_market_" + money);
    if (Game::InHomeCampArea()) tell("home_market_" + money);
    if (Game::InAnNpcEventArea()) tell("eventnpc_market_coins");
    if (isGems)
        QZAnalyticsHelper::TrackMarket_BugGems(price.num);
    else
        QZAnalyticsHelper::TrackMarket_BugCoins(price.num);
}
} // namespace

void MarketManager::Install() {
    SavedModules::Add({.key = "mk_market",
                       .save = [](QZBinaryWriter& writer) { writer(Instance()); },
                       .load = [](QZBinaryReader& reader) { reader(Instance()); }});
}

// ---- The goods

void MarketManager::Fill(std::optional<TabType> tab) {
    MarketDraws draws;
    for (const MarketDefinition* slot : MarketDefinition::Markets()) {
        if (tab && slot->Tab != *tab) continue;
        if (const MarketProduct product(*slot, draws); product)
            products.push_back(std::make_shared<MarketProduct>(product));
    }
}
void MarketManager::Refresh() {
    next = TimerService::UtcNow() + double(RefreshSeconds);
    isFilled = true;
    products.clear();
    unknownGoods.clear();
    unknownPacks.clear();
    Fill({});
    AutoCommit::Soon();
    OnChanged->Raise();
}
void MarketManager::RefreshTab(TabType tab) {
    std::erase_if(products, [&](const Product& product) { return product->Tab() == tab; });
    Fill(tab);
    AutoCommit::Soon();
    OnChanged->Raise();
}
// Another event has begun: its stall sells other things.
void MarketManager::MeetEvent(TabType tab, const std::string& family) {
    if (family.empty() || std::exchange(families[tab], family) == family) return;
    const bool isSold = std::ranges::any_of(products, [&](const Product& product) {
        return product->Tab() == tab && product->kind && product->kind->HasCategory(family);
    });
    if (!isSold) RefreshTab(tab);
}

// Its seeds and boxes come with it.
void MarketManager::MeetSeason() {
    const auto clear = [this] {
        return std::erase_if(products, [](const Product& product) { return IsOutOfSeason(*product); }) > 0;
    };
    const Season now = SeasonProductManager::CanUseSeasonOrder() ? GetSeason() : Season::NONE;
    const bool isNew = std::exchange(season, now) != now;
    if (isNew)
        for (const Product& product : products) product->MeetSeason();
    if (!clear() || !isNew) return;
    RefreshTab(TabType::Supplies);
    clear();
}

const MarketManager::Products& MarketManager::GetMarkets() {
    TimerService::AssertTimeUnDirty();
    const DateTime now = TimerService::UtcNow();
    const bool isTrusted = !TimerService::IsRemoteTimeDirty();
    // It can't be further away, unless the device's clock was set back.
    if (isTrusted) next = std::min(next, now + double(RefreshSeconds));
    // Whoever is told of other goods asks again. Nothing may be for sale now, and the calendar has an end.
    const bool isDue = isTrusted && now >= next && now < now + double(RefreshSeconds);
    if ((products.empty() && !isFilled) || isDue) Refresh();
    MeetEvent(TabType::Event, EUtils::GetCategoriesForEvent());
    MeetEvent(TabType::NpcEvent, EUtils::GetCategoriesForNpcEvent());
    MeetSeason();
    if (!isTrusted && !GuideGate::IsTutoring())
        for (const Product& product : products)
            if (!product->Price) product->Capacity = 0;
    return products;
}
bool MarketManager::HasGift() const {
    const bool isFilledUp = products.empty() || TimerService::UtcNow() >= next;
    if (isFilledUp && Game::InAHomeArea()) return true;
    return std::ranges::any_of(products, [&](const Product& product) {
        return product->IsFree() && (isFilledUp || !product->IsSoldOut()) && IsSoldHere(*product);
    });
}
bool MarketManager::HasGiftIn(std::string_view area) const {
    const bool isFilledUp = TimerService::UtcNow() >= next;
    return (area != "Zoo" || HasZooNuts()) && std::ranges::any_of(products, [&](const Product& product) {
               const std::string& field = product->slot->GameFieldType;
               return product->IsFree() && (isFilledUp || !product->IsSoldOut()) &&
                      (field == area || (field == "Any" && area != "Zoo")); // the zoo has its own stall alone
           });
}
MarketManager::Products MarketManager::OnTab(TabType tab, bool isEverywhere) {
    Products found;
    std::ranges::copy_if(GetMarkets(), std::back_inserter(found), [&](const Product& product) {
        return product->Tab() == tab && IsSoldHere(*product, isEverywhere);
    });
    const auto rank = [](const Product& product) { return std::pair(!product->IsOnSale(), product->IsForFilm()); };
    std::ranges::stable_sort(found, {}, rank);
    return found;
}

bool MarketManager::Sells(const std::function<bool(const std::string& thing)>& wanted) {
    return std::ranges::any_of(GetMarkets(), [&](const Product& product) {
        return product->IsOnSale() && IsSoldHere(*product) && wanted(product->Weight_Uid);
    });
}

// ---- Saved: what is sold for coins and gems alike comes from the sheet, and only keeps what is left of it.

void MarketManager::Collect(std::vector<MarketProduct>& goods, std::vector<MarketProduct>& packs) const {
    for (const Product& product : products)
        if (product->Tab() != TabType::Coins)
            goods.push_back(*product);
        else if (!product->slot->IsPermanent)
            packs.push_back(*product);
    goods.insert(goods.end(), unknownGoods.begin(), unknownGoods.end());
    packs.insert(packs.end(), unknownPacks.begin(), unknownPacks.end());
}
void MarketManager::Restore(const std::vector<MarketProduct>& goods, const std::vector<MarketProduct>& packs) {
    isFilled = false;
    products.clear();
    Fill(TabType::Coins);
    for (const MarketProduct& pack : packs)
        for (const Product& product : products)
            if (product->slot == pack.slot && !product->slot->IsPermanent) product->Capacity = pack.Capacity;
    const auto isSold = [&](const MarketProduct& good) { // something else has taken its slot meanwhile
        return std::ranges::any_of(products, [&](const Product& product) { return product->slot == good.slot; });
    };
    for (const MarketProduct& good : goods)
        if (good && !isSold(good)) products.push_back(std::make_shared<MarketProduct>(good));
    const auto isUnknown = [](const MarketProduct& one) { return !one.slot; };
    unknownGoods.clear();
    unknownPacks.clear();
    std::ranges::copy_if(goods, std::back_inserter(unknownGoods), isUnknown);
    std::ranges::copy_if(packs, std::back_inserter(unknownPacks), isUnknown);
}

// ---- Selling

bool MarketManager::IsPresent(const MarketProduct& product) {
    return GuideGate::Lesson() == "ZooLevel4" && product.Weight_Uid == "BOX_B2" && SaveUtils::GetInt(PresentKey) == 0;
}
bool MarketManager::Buy(const Product& product, const Rewards::From& from) {
    const double now = Clock::Elapsed();
    // Where what he has just bought has gone, the goods have closed up, and another lies under his finger.
    const auto isOnceMore = [&] {
        return product == lastSold || !Contains(products, lastSold) || !IsSoldHere(*lastSold);
    };
    const bool isGift = product->IsFree() || IsPresent(*product);
    if (!product->IsOnSale() || !Contains(products, product) || LiveEvent::IsOverHere()) return false;
    if (!isGift && now < sellsAgain) return false;
    if (now - lastSale < (wasGift && !isGift ? AfterGift : TwoTaps) && isOnceMore()) {
        if (wasGift) lastSale = now; // as long as he goes on tapping
        return false;
    }
    lastSold = product;
    lastSale = now;
    sellsAgain = 0;
    wasGift = isGift;
    if (product->IsForFilm()) {
        // It is his when he has seen the film, whatever is sold by then.
        AdManager::PlayAd(AdManager::ADTag::CoinShop,
                          [this, product, from] { Deliver(product, product->Price, from); });
        return true;
    }
    if (IsPresent(*product)) { // remembered together with what he gets
        SaveUtils::SetInt(PresentKey, 1);
        Deliver(product, {}, from);
        return true;
    }
    if (product->Price && !product->Price.Charge(Type::MARKET_BUY, product->kind)) return false;
    Deliver(product, product->Price, from);
    return true;
}
void MarketManager::LeadToGift() {
    constexpr double threeTaps = 2.7;
    sellsAgain = Clock::Elapsed() + threeTaps;
}
void MarketManager::Deliver(const Product& sold, const PrefabItem& price, const Rewards::From& from) {
    const auto earned = price ? EnumEconEarnType::MARKET_BUY : EnumEconEarnType::MARKET_GET;
    sold->Capacity = std::max(0, sold->Capacity - 1);
    RewardItem goods(sold->Weight_Uid, sold->Amount);
    if (Rewards::IsForZoo(goods.PrefabName)) goods.Target = RewardTargetType::Zoo; // he may have left it meanwhile
    if (GuideGate::Lesson() == "Market") // what he learns with lies there at once
        Rewards::Grant({goods}, earned, from);
    else
        Rewards::Send({goods}, earned, from, Rewards::CurrentArea());
    Commit();
    if (price) GameActionHandler::RegisterAction({.type = GameActionTypeID::PurchaseInMarket, .kind = sold->kind});
    Report(*sold, price);
    Toast::ShowScreenTipFlyTip(Say("window.market.item.claimed"));
    OnSold->Raise(*sold);
    OnChanged->Raise();
}

bool MarketManager::ResetForGems() {
    if (LiveEvent::IsOverHere() || !PrefabItem("Gems", ResetGems).Charge(Type::MARKET_UPDATE)) return false;
    QZAnalyticsHelper::TrackMarket_Refresh();
    Refresh();
    Commit();
    return true;
}
