#include "energy_ads/LotteryManager.h"
#include "board/Board.h"
#include "bridge/QZAnalyticsHelper.h"
#include "bridge/UPushNotification.h"
#include "definitions/EconTypes.h"
#include "definitions/LiveEvent.h"
#include "definitions/LotteryDefinition.h"
#include "definitions/Price.h"
#include "definitions/Remote.h"
#include "definitions/Rewards.h"
#include "definitions/Weighted.h"
#include "energy_ads/EnergyShop.h"
#include "foundation/FogGroupID.h"
#include "foundation/Game.h"
#include "hud/Component_CurrencyBar.h"
#include "hud/MainScreen.h"
#include "persistence/Commit.h"
#include "persistence/Player.h"
#include "persistence/SavedModules.h"
#include "purchases/LiveIcon.h"
#include "purchases/offers/OfferPackManager.h"
#include "purchases/offers/RemotePacks.h"
#include "purchases/PackSeller.h"
#include "ui/AdManager.h"
#include "ui/NotEnough.h"
#include "ui/UIManager.h"

namespace {
constexpr double Minute = 60, Hour = 60 * Minute, Day = 24 * Hour;
constexpr struct {
    int from, to;
} FreeHours[] = {{8, 10}, {12, 14}, {17, 19}, {21, 23}};
constexpr int CardsADay = 4, Prices[] = {350, 700, 1050};
constexpr double TwoTaps = 0.4;         // seconds in which a second tap means the same
constexpr const char* FirstPrize = "7"; // of the first card
constexpr const char* GiftPack = "energy2";

struct KindRow {
    const char* energy;
    CurrencyID currency;
    int pack;           // so much for coins
    const char* onSale; // in the remote value of what is sold for money
};
constexpr KindRow Kinds[] = {{"Energy", CurrencyID::Energy, 90, "Shop_Energy"},
                             {"EventEnergy", CurrencyID::EventEnergy, 85, "Event_Energy"},
                             {"NpcEventEnergy", CurrencyID::NpcEventEnergy, 85, "Event_Npc_Energy"}};
static_assert(std::size(Kinds) == std::size_t(LotteryManager::Kind::Count));
const KindRow& RowOf(LotteryManager::Kind kind) {
    return Kinds[std::size_t(kind)];
}

DateTime LocalNow() {
    return Clock::ToLocal(TimerService::UtcNow());
}
std::string Never() {
    return DateTime().ToDateString();
}
std::string Today() {
    return TimerService::UtcNow().ToDateString();
}
} // namespace

EnergyValueFlop EnergyValueFlop::GetNextFlop(DateTime local) {
    for (const double day : {0., double(Day)})
        for (const auto& [from, to] : FreeHours) {
            const DateTime date = local.Date() + day;
            if (local < date + to * Hour) return {date + from * Hour, date + to * Hour};
        }
    return {local, local}; // on the calendar's last day, which a clock may show
}

LotteryManager::LotteryManager() : lastRefreshTime(TimerService::UtcNow()), date_energyGift(Never()) {}
LotteryManager::Kind LotteryManager::Here() {
    return Game::InAnNpcEventArea() ? Kind::NpcEvent : Game::InAnEventArea() ? Kind::Event : Kind::Home;
}
const char* LotteryManager::EnergyOf(Kind kind) {
    return RowOf(kind).energy;
}
void LotteryManager::Changed() {
    Commit();
    MainScreen::Refresh();
}

// With a new day. As long as nobody knows what time it is, none begins.
void LotteryManager::TryRefresh() {
    LotteryManager& my = Instance();
    const DateTime now = TimerService::UtcNow();
    if (TimerService::IsRemoteTimeDirty()) return;
    if (!TimerService::IsToday(my.lastPremium)) {
        my.todayPremium = 0;
        my.lastPremium = {};
    }
    if (TimerService::IsToday(my.lastRefreshTime)) return;
    my.lastRefreshTime = now;
    my.LotteryCount = 0;
    my.scratched.clear();
    for (Shelf& shelf : my.shelves) shelf.bought = 0;
    AutoCommit::Soon();
}

// ---- Scratch cards

// Four are his on each day by UTC, which may begin in the middle of those hours: then another one is there.
std::optional<DateTime> LotteryManager::OpensIn(const EnergyValueFlop& hours) {
    TryRefresh();
    const LotteryManager& my = Instance();
    const DateTime begin = Clock::ToUtc(hours.from), from = std::max(begin, TimerService::UtcNow());
    const int had = from.Date() > TimerService::Today() ? 0 : my.LotteryCount;
    const bool isHis = had == 0 || (had < CardsADay && TimerService::Past(my.lastLotteryTime) < begin);
    const DateTime opens = isHis ? from : from.Date() + Day;
    return opens < Clock::ToUtc(hours.to) ? std::optional(opens) : std::nullopt;
}
bool LotteryManager::IsCanFlop() {
    const LotteryManager& my = Instance();
    if (my.guide.secondEnergy && !my.guide.lockSecondEnergy) return true;
    const DateTime now = LocalNow();
    const EnergyValueFlop flop = EnergyValueFlop::GetNextFlop(now);
    if (TimerService::IsRemoteTimeDirty() || !flop.IsOpen(now)) return false;
    const auto opens = OpensIn(flop);
    return opens && *opens <= TimerService::UtcNow();
}
DateTime LotteryManager::GetNextTimePoint() {
    constexpr int soon = 9; // cards
    const DateTime now = LocalNow();
    EnergyValueFlop flop = EnergyValueFlop::GetNextFlop(now);
    if (flop.IsOpen(now) && IsCanFlop()) return Clock::ToUtc(flop.to);
    for (int i = 0; i < soon; ++i, flop = EnergyValueFlop::GetNextFlop(flop.to))
        if (const auto opens = OpensIn(flop)) return *opens;
    return Clock::ToUtc(flop.from);
}
const std::vector<LotteryManager::Scratched>& LotteryManager::ScratchedToday() {
    TryRefresh();
    return Instance().scratched;
}
void LotteryManager::Scratch(int pos) {
    LotteryManager& my = Instance();
    if (!IsCanFlop() || std::ranges::find(ScratchedToday(), pos, &Scratched::pos) != my.scratched.end()) return;
    const bool isFirst = std::exchange(my.guide.secondEnergy, false);
    const LotteryDefinition* prize = isFirst ? LotteryDefinition::GetDefinition(FirstPrize) : nullptr;
    if (!prize) {
        const std::size_t turn = std::size_t(std::clamp(my.LotteryCount, 0, CardsADay - 1));
        WeightDefinitionList prizes;
        for (const LotteryDefinition* row : LotteryDefinition::Lotterys())
            prizes.Add(row->Uid, std::max(0, int(row->Weights[turn] * 1000)));
        prize = LotteryDefinition::GetDefinition(prizes.GetRandomElementWeighted());
    }
    if (!prize) return Log::Error("No prize of the sheet \"Lottery\" can be drawn.");
    my.lastLotteryTime = TimerService::UtcNow();
    my.scratched.push_back({pos, prize->Uid});
    ++my.LotteryCount;
    Rewards::Grant({prize->Reward}, EnumEconEarnType::LOTTERY);
    Changed();
}

// ---- For coins

int LotteryManager::PackSize() {
    return RowOf(Here()).pack;
}
int LotteryManager::getCost() {
    TryRefresh();
    const int cheap = Here() == Kind::Home ? RemoteConfig::Int("energy_buy_times", 2, 3) : 2;
    const int bought = Instance().shelves[std::size_t(Here())].bought;
    return Prices[bought >= cheap + 2 ? 2 : bought < cheap ? 0 : 1];
}
bool LotteryManager::IsCostRaised() {
    return getCost() > Prices[0];
}
bool LotteryManager::IsCostHighest() {
    return getCost() == Prices[2];
}
void LotteryManager::TryBuyEnegy() {
    if (Clock::Elapsed() - Instance().lastGiven < TwoTaps) return; // by then it may cost more than he has seen
    if (LiveEvent::IsOverHere()) return;
    const int cost = getCost();
    if (!PrefabItem("Coins", cost).Charge(EnumEconSpendType::BUY_ENERGY)) return;
    Instance().lastGiven = Clock::Elapsed();
    ++Instance().shelves[std::size_t(Here())].bought;
    Rewards::Grant({{EnergyOf(Here()), PackSize()}}, EnumEconEarnType::ENERGY_SHOP_BUY);
    Changed();
    QZAnalyticsHelper::TrackEvent_PayEnergy(cost);
    if (Here() == Kind::NpcEvent) QZAnalyticsHelper::AdjustEventTrack("event_npc_py");
}

// ---- For films

// The islands share one.
DateTime& LotteryManager::LastFilm() {
    return Instance().shelves[std::size_t(Here() == Kind::Home ? Kind::Home : Kind::Event)].film;
}
DateTime LotteryManager::NextFilm() {
    const double interval = Here() == Kind::Home
                                ? RemoteConfig::Int("ad_energy_time", 3 * int(Hour), 3 * int(Hour))
                                : RemoteConfig::Int("ad_energy_time_event", 4 * int(Hour), 4 * int(Hour));
    return TimerService::Past(LastFilm()) + interval;
}
void LotteryManager::WatchFilm() {
    const Kind kind = Here();
    const std::vector<RewardItem> gives{{EnergyOf(kind), FilmEnergy}};
    const auto mayHave = [kind] {
        return Here() == kind && !LiveEvent::IsOverHere() && NextFilm() <= TimerService::UtcNow();
    };
    if (!mayHave()) return;
    AdManager::PlayAd(AdManager::ADTag::EnergyShop,
                      [kind, gives] {
                          LotteryManager& my = Instance();
                          const DateTime now = TimerService::UtcNow();
                          DateTime& last = my.shelves[std::size_t(kind == Kind::Home ? Kind::Home : Kind::Event)].film;
                          if (kind == Kind::Home)
                              my.filmsOfTheDay = last.Date() == now.Date() ? my.filmsOfTheDay + 1 : 1;
                          last = now;
                          Rewards::Grant(gives, EnumEconEarnType::ENERGY_SHOP);
                          if (kind == Kind::NpcEvent) QZAnalyticsHelper::AdjustEventTrack("event_npc_watchad");
                          OfferPanel::ShowWhatIsTrue<UIPanel_EnergyShop>();
                      },
                      {.gives = [mayHave, gives] { return mayHave() ? gives : std::vector<RewardItem>(); }});
}

namespace {
int PremiumLimit() {
    return RemoteConfig::Member("ad_gems_limit", "limit", 0);
}
RewardItem PremiumReward() {
    return RewardItem(RemoteConfig::Document("ad_gems_limit").GetString("reward"));
}
} // namespace
bool LotteryManager::CanWatchAD_Premium() {
    TryRefresh();
    const LotteryManager& my = Instance();
    return PremiumReward() && my.todayPremium < PremiumLimit() &&
           TimerService::PassedSince(my.lastPremium) >= RemoteConfig::Member("ad_gems_limit", "timespan", 0);
}
void LotteryManager::WatchPremium() {
    if (!CanWatchAD_Premium()) return;
    AdManager::PlayAd(AdManager::ADTag::Premium, [] {
        ++Instance().todayPremium;
        Instance().lastPremium = TimerService::UtcNow();
        Rewards::Grant({PremiumReward()}, EnumEconEarnType::AD);
        MainScreen::Refresh();
    });
}

// ---- For money

std::vector<LotteryManager::PaidEnergy> LotteryManager::PacksOf(Kind kind) {
    const Json& shelf = RemoteConfig::Document("Shop_Energy_Pack")[RowOf(kind).onSale];
    std::vector<PaidEnergy> packs;
    if (!shelf.GetBool("open")) return packs;
    for (const auto& [name, row] : shelf["packs"].Members()) {
        const int limit = row.GetInt("limit");
        if (limit < 1) continue;
        packs.push_back({.pack = RemotePacks::Read(name, row),
                         .title = row.GetString("title", "window.offer.title"),
                         .left = limit,
                         .of = limit});
    }
    return packs;
}
int LotteryManager::PaidToday(Kind kind) {
    const Shelf& shelf = Instance().shelves[std::size_t(kind)];
    return shelf.paidOn == Today() ? shelf.paid : 0;
}
std::optional<LotteryManager::PaidEnergy> LotteryManager::GetPackDefinitionPayEnergy() {
    if (LiveEvent::IsOverHere()) return {};
    int paid = PaidToday(Here());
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
void LotteryManager::PaySuccess(const std::string& saveID) {
    for (const Kind kind : {Kind::Home, Kind::Event, Kind::NpcEvent})
        for (const PaidEnergy& one : PacksOf(kind))
            if (one.pack.SaveID == saveID) {
                const int paid = PaidToday(kind) + 1;
                Shelf& shelf = Instance().shelves[std::size_t(kind)];
                shelf.paid = paid;
                shelf.paidOn = Today();
            }
    OfferPanel::ShowWhatIsTrue<UIPanel_EnergyShop>();
}

// ---- A new player

bool LotteryManager::Get_DisableAddEnergy() {
    constexpr int knownFrom = 7;
    return Instance().guide.disableAddEnergy && QZUserModel::Player::Instance().curentLevel < knownFrom;
}
void LotteryManager::TakeFirstEnergy() {
    if (!std::exchange(Instance().guide.firstEnergy, false)) return;
    Instance().lastGiven = Clock::Elapsed();
    Rewards::Grant({{EnergyOf(Kind::Home), RowOf(Kind::Home).pack}}, EnumEconEarnType::ENERGY_SHOP);
    Changed();
}
void LotteryManager::OpenShop() {
    if (Here() == Kind::Home) {
        Guide& guide = Instance().guide;
        guide.disableAddEnergy = guide.lockSecondEnergy = false;
        MainScreen::Refresh();
    }
    UIManager::OpenUIPanel("UIPanel_EnergyShop", UILayer::Normal, ShowUIType::AddFirst, false);
}
// Who has run out of it is offered a large pack first, once a day; after the free one, and not while he is new.
void LotteryManager::Help() {
    constexpr int firstLevel = 6, little = 15;
    LotteryManager& my = Instance();
    const bool isOffered = Here() == Kind::Home && !my.guide.firstEnergy && my.date_energyGift != Today() &&
                           QZUserModel::Player::Instance().curentLevel >= firstLevel &&
                           Currencies::GetCurrencyAmount(CurrencyID::Energy) < little &&
                           OfferPackManager::Open(GiftPack, OpenShop);
    if (!isOffered) return OpenShop();
    my.date_energyGift = Today();
    AutoCommit::Soon();
}

// ---- When he is away

// He hears of the four cards of a day: when each comes, and shortly before it goes. That begins when some of the garden
// is open, and goes on wherever he leaves from.
void LotteryManager::AddReminders() {
    constexpr const char* begun = "free_energy_told";
    PlayerDataPrefs& prefs = PlayerDataPrefs::Instance();
    const Ref<Board> board = Board::Current();
    if (Game::InAHomeArea() && board) prefs.SetBool(begun, !board->Fog().Has(ToFogGroupID("C4")));
    if (!prefs.GetBool(begun)) return;
    // The next time of each. Its date comes first, then the moment: the night between may be an hour shorter.
    const DateTime now = TimerService::UtcNow(), today = LocalNow().Date();
    int number = 0;
    for (const auto& [from, to] : FreeHours) {
        std::optional<DateTime> comes, goes;
        for (const double date : {0., Day, 2 * Day}) {
            const EnergyValueFlop flop{today + date + from * Hour, today + date + to * Hour};
            const auto opens = OpensIn(flop);
            if (!opens) continue;
            const DateTime last = Clock::ToUtc(flop.to) - 15 * Minute;
            if (!comes && *opens > now) comes = opens;
            if (!goes && last > now) goes = last;
        }
        const std::string which = std::to_string(++number);
        if (comes) UPushNotification::AddMessage(PushMessageID::FreeEnergyFull, "free_e" + which, TimeStamp(*comes));
        if (goes)
            UPushNotification::AddMessage(PushMessageID::FreeEnergyTimeout, "freetime_e" + which, TimeStamp(*goes));
    }
}

void LotteryManager::Install() {
    SavedModules::Add<LotteryManager>("mk_energy");
    for (const KindRow& kind : Kinds) NotEnough::AddShop(kind.currency, Help);
    OfferPackManager::MayBegin.Answer(
        [](const std::string& id) { return id != GiftPack || Instance().date_energyGift != Never(); });
    Component_CurrencyBar::IsEnergyLocked.Answer(Get_DisableAddEnergy);
    PackSeller::Add("energy", {.owns = PackSeller::Begins("payenergy"), .paid = [](PaidPack& pack) {
                                   if (!pack.GiveAndThank()) return false;
                                   QZAnalyticsHelper::AdjustEventTrack("buy_payenergy", {{"saveID", pack.SaveID}});
                                   PaySuccess(pack.SaveID);
                                   return true;
                               }});
    UPushNotification::OnLeave->Connect(AddReminders);
    // A film is worth a word only when the bar has room for what it brings.
    const auto isFilmWanted = [](CurrencyID energy) {
        const bool hasRoom = Currencies::GetCurrencyAmount(energy) + FilmEnergy <= Currencies::GetCurrencyCaps(energy);
        return hasRoom && NextFilm() <= TimerService::UtcNow() && AdManager::CanShowAD_Normal();
    };
    PipManager::Add("btn_Energy_Add", [=] {
        if (Get_DisableAddEnergy()) return false;
        return IsCanFlop() || (!Get_FirstEnergy() && !Get_SecondEnergy() && isFilmWanted(CurrencyID::Energy));
    });
    PipManager::Add("btn_EventEnergy_Add", [=] { return isFilmWanted(CurrencyID::EventEnergy); });
    PipManager::Add("btn_npcEvent_Add", [=] { return isFilmWanted(CurrencyID::NpcEventEnergy); });
    MainScreen::AddIcon({.name = "btn_ADPremium",
                         .title = "window.shop.energy.item4",
                         .rank = MainScreen::Always + 50,
                         .open =
                             [] {
                                 constexpr int fromLevel = 6; // as all films of the main screen
                                 return QZUserModel::Player::Instance().curentLevel >= fromLevel &&
                                        CanWatchAD_Premium() && AdManager::CanShowAD_Normal();
                             },
                         .tap = WatchPremium,
                         .make = LiveIcon::Maker("icon_ADGems", Scenery::Dusk)});
}
