/*
 * Sells energy for coins, for a film and for money, with separate rules for the area that is
 * played. Here() picks the kind, and the kind picks the counts, pack size and remote shelf. Buying
 * with coins and the free pack both end in GivePack, which grants, commits and holds back the next
 * purchase for a moment. Films are checked before they start and recorded once seen. Paid packs
 * are taken from the remote shelf in order, and PaySuccess moves the day's count along it.
 */
#include "energy_ads/EnergyShelf.h"
#include "bridge/QZAnalyticsHelper.h"
#include "definitions/Currencies.h"
#include "definitions/EconTypes.h"
#include "definitions/LiveEvent.h"
#include "definitions/Price.h"
#include "definitions/Remote.h"
#include "definitions/Rewards.h"
#include "energy_ads/EnergyShop.h"
#include "energy_ads/LotteryManager.h"
#include "foundation/Game.h"
#include "foundation/PartOf.h"
#include "hud/MainScreen.h"
#include "persistence/Commit.h"
#include "purchases/offers/RemotePacks.h"
#include "purchases/PackSeller.h"
#include "ui/AdManager.h"

namespace {
constexpr int Hour = 3600, Prices[] = {350, 700, 1050};
constexpr double TwoTaps = 0.4; // seconds in which a second tap means the same
constexpr double AfterGift = 3; // three slow ones: nobody expects a price beside what was free

// Indexed by Kind, so the rows must keep the order of the enum. The assertion below checks their
// number, not their order.
constexpr struct {
    const char* energy;
    int pack;           // so much for coins
    const char* onSale; // in the remote value of what is sold for money
} Kinds[] = {
    {"Energy", 90, "Shop_Energy"}, {"EventEnergy", 85, "Event_Energy"}, {"NpcEventEnergy", 85, "Event_Npc_Energy"}};
static_assert(std::size(Kinds) == std::size_t(EnergyShelf::Kind::Count));
} // namespace

EnergyShelf::Kind EnergyShelf::Here() {
    // The neighbour's area is asked about first and wins if both answers are yes.
    return Game::InAnNpcEventArea() ? Kind::NpcEvent : Game::InAnEventArea() ? Kind::Event : Kind::Home;
}
const char* EnergyShelf::EnergyOf(Kind kind) {
    return Kinds[std::size_t(kind)].energy;
}

// ---- For coins

int EnergyShelf::PackSize() {
    return Kinds[std::size_t(Here())].pack;
}
int EnergyShelf::getCost() {
    // Must come before the count is read, since a new day resets it.
    LotteryManager::TryRefresh();
    const int cheap = Here() == Kind::Home ? RemoteConfig::Int("energy_buy_times", 2, 3) : 2;
    const int bought = Of(Here()).bought;
    // With cheap at 2, the first two packs cost 350, the next two 700, and from the fifth on it is
    // 1050.
    return Prices[bought >= cheap + 2 ? 2 : bought < cheap ? 0 : 1];
}
bool EnergyShelf::IsCostRaised() {
    return getCost() > Prices[0];
}
bool EnergyShelf::IsCostHighest() {
    return getCost() == Prices[2];
}
void EnergyShelf::TryBuyEnegy(const Rewards::From& from) {
    if (Clock::Elapsed() < Instance().sellsAgain) return; // by then it may cost more than he has seen
    if (LiveEvent::IsOverHere()) return;
    // Read before the purchase is counted: afterwards getCost may already give the next price, and
    // the tracking below needs what was paid.
    const int cost = getCost();
    if (!PrefabItem("Coins", cost).Charge(EnumEconSpendType::BUY_ENERGY)) return;
    ++Of(Here()).bought;
    GivePack(Here(), EnumEconEarnType::ENERGY_SHOP_BUY, from);
    QZAnalyticsHelper::TrackEvent_PayEnergy(cost);
    if (Here() == Kind::NpcEvent) QZAnalyticsHelper::AdjustEventTrack("event_npc_py");
}
void EnergyShelf::GivePack(Kind kind, EnumEconEarnType earned, const Rewards::From& from) {
    // One moment for all kinds, set before anything is granted. TryBuyEnegy ignores taps until it
    // has passed.
    Instance().sellsAgain = Clock::Elapsed() + (earned == EnumEconEarnType::ENERGY_SHOP ? AfterGift : TwoTaps);
    Rewards::Grant({{EnergyOf(kind), Kinds[std::size_t(kind)].pack}}, earned, from);
    Commit();
    MainScreen::Refresh();
}

// ---- For a film

DateTime EnergyShelf::NextFilm() {
    const int interval = Here() == Kind::Home ? RemoteConfig::Int("ad_energy_time", 3 * Hour, 3 * Hour)
                                              : RemoteConfig::Int("ad_energy_time_event", 4 * Hour, 4 * Hour);
    // FilmsOf gives both islands the same record, so a film on one makes him wait on the other
    // too. With 3 hours at home, a film at 10:00 allows the next at 13:00.
    return TimerService::Past(FilmsOf(Here()).film) + interval;
}
void EnergyShelf::WatchFilm(const Rewards::From& from) {
    // The kind is fixed here, so the gift and the record belong to the area where he began,
    // wherever he is when the film ends.
    const Kind kind = Here();
    const std::vector<RewardItem> gives{{EnergyOf(kind), FilmEnergy}};
    const auto mayHave = [kind] {
        return Here() == kind && !LiveEvent::IsOverHere() && NextFilm() <= TimerService::UtcNow();
    };
    if (!mayHave()) return;
    const auto seen = [kind, gives, from] {
        const DateTime now = TimerService::UtcNow();
        // The old time is taken out as the new one goes in, because the count below compares their
        // dates: films at 9:00 and 13:00 make 2, and the first of another day makes 1.
        const DateTime last = std::exchange(FilmsOf(kind).film, now);
        int& today = Instance().filmsOfTheDay;
        if (kind == Kind::Home) today = last.Date() == now.Date() ? today + 1 : 1;
        Rewards::Grant(gives, EnumEconEarnType::ENERGY_SHOP, from);
        if (kind == Kind::NpcEvent) QZAnalyticsHelper::AdjustEventTrack("event_npc_watchad");
        OfferPanel::ShowWhatIsTrue<UIPanel_EnergyShop>();
    };
    AdManager::PlayAd(AdManager::ADTag::EnergyShop, seen,
                      {.gives = [mayHave, gives] { return mayHave() ? gives : std::vector<RewardItem>(); }});
}
std::string EnergyShelf::FilmDot(CurrencyID energy) {
    // With a cap of 100 the mark shows at 70, since 70 + 30 just fits, but not at 71.
    const bool hasRoom = Currencies::GetCurrencyAmount(energy) + FilmEnergy <= Currencies::GetCurrencyCaps(energy);
    const bool isWanted = hasRoom && NextFilm() <= TimerService::UtcNow() && AdManager::CanShowAD_Normal();
    return isWanted ? "<sprite name=icon_AD>" : "";
}

// ---- For money

std::vector<EnergyShelf::PaidEnergy> EnergyShelf::PacksOf(Kind kind) {
    const Json shelf = PartOf(RemoteConfig::Document("Shop_Energy_Pack"), Kinds[std::size_t(kind)].onSale);
    std::vector<PaidEnergy> packs;
    if (!shelf.GetBool("open")) return packs;
    const Json rows = PartOf(shelf, "packs");
    for (const auto& [name, row] : rows.Members()) {
        const int limit = row.GetInt("limit");
        PremiumCurrencyPackDefinition pack = RemotePacks::Read(name, row);
        if (limit < 1 || !RemotePacks::CanBeSold(pack)) continue;
        // left starts at the full limit; GetPackDefinitionPayEnergy takes off what was bought. The
        // order of the rows is the order of sale.
        packs.push_back({.pack = std::move(pack),
                         .title = row.GetString("title", "window.offer.title"),
                         .left = limit,
                         .of = limit});
    }
    return packs;
}
int EnergyShelf::PaidToday(Kind kind) {
    // A count from another day reads as 0, so nothing has to reset it.
    return Of(kind).paidOn == TimerService::Today().ToDateString() ? Of(kind).paid : 0;
}
std::optional<EnergyShelf::PaidEnergy> EnergyShelf::GetPackDefinitionPayEnergy() {
    if (LiveEvent::IsOverHere() || !Game::CanMakePurchase()) return {};
    int paid = PaidToday(Here());
    // Uses up the day's count pack by pack. With limits of 2 and 3 and 3 bought, the first takes 2
    // and the second is offered with 2 of 3 left. At 5 there is none.
    for (PaidEnergy& one : PacksOf(Here())) {
        if (paid < one.of) {
            one.left -= paid;
            return std::move(one);
        }
        paid -= one.of;
    }
    return {};
}
// It counts where it is sold, wherever the player is by then.
void EnergyShelf::PaySuccess(const std::string& saveID) {
    for (const Kind kind : {Kind::Home, Kind::Event, Kind::NpcEvent})
        for (const PaidEnergy& one : PacksOf(kind))
            if (one.pack.SaveID == saveID) {
                // The count must be written before the date: with today's date already in place,
                // PaidToday would carry on from an older day's number.
                Of(kind).paid = PaidToday(kind) + 1;
                Of(kind).paidOn = TimerService::Today().ToDateString();
            }
    OfferPanel::ShowWhatIsTrue<UIPanel_EnergyShop>();
}

void EnergyShelf::Install() {
    PackSeller::Add("energy", {.owns = PackSeller::Begins("payenergy"), .paid = [](PaidPack& pack) {
                                   // If the pack can't be given, it isn't counted either.
                                   if (!pack.GiveAndThank()) return false;
                                   QZAnalyticsHelper::AdjustEventTrack("buy_payenergy", {{"saveID", pack.SaveID}});
                                   PaySuccess(pack.SaveID);
                                   return true;
                               }});
    PipManager::Add("btn_EventEnergy_Add", [] { return FilmDot(CurrencyID::EventEnergy); });
    PipManager::Add("btn_npcEvent_Add", [] { return FilmDot(CurrencyID::NpcEventEnergy); });
}
