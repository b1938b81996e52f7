/*
 * Keeps the energy shop's daily counts and the steps by which a new player gets to know it, and
 * connects the shop to the places that need energy. ScratchCards, EnergyShelf and GemFilm hold
 * their own counters, but TryRefresh here begins the day for them. A missing payment for an
 * obstacle leads to the large pack first, and to the shop if that isn't offered.
 */
#include "energy_ads/LotteryManager.h"
#include "bubbles/ActionPopup.h"
#include "definitions/EconTypes.h"
#include "engine/Moments.h"
#include "foundation/Game.h"
#include "hud/Component_CurrencyBar.h"
#include "hud/MainScreen.h"
#include "objects/ObstacleObject.h"
#include "persistence/Commit.h"
#include "persistence/Player.h"
#include "persistence/SavedModules.h"
#include "purchases/offers/OfferPackManager.h"
#include "ui/NotEnough.h"
#include "ui/UIManager.h"

namespace {
constexpr const char* GiftPack = "energy2";
constexpr int KnownFrom = 7; // level

std::string Never() {
    // A default date as text stands for "not yet" and never equals today's.
    return DateTime().ToDateString();
}
} // namespace

LotteryManager::LotteryManager() : lastRefreshTime(TimerService::UtcNow()), date_energyGift(Never()) {}

void LotteryManager::TryRefresh() {
    if (TimerService::IsRemoteTimeDirty()) return;
    // Gems go by the time of their own last film, so this must stand before the return below,
    // which ends the call once the shop's day has begun.
    if (GemFilm& gems = GemFilm::Instance(); !TimerService::IsToday(gems.last)) {
        gems.today = 0;
        gems.last = {};
    }
    if (TimerService::IsToday(Instance().lastRefreshTime)) return;
    Instance().lastRefreshTime = TimerService::UtcNow();
    ScratchCards::Instance().today = 0;
    ScratchCards::Instance().scratched.clear();
    for (EnergyShelf::Counts& counts : EnergyShelf::Instance().counts) counts.bought = 0;
    AutoCommit::Soon();
}

bool LotteryManager::Get_DisableAddEnergy() {
    // Reaching level 7 unlocks the shop even if the guide's flag is still set.
    return Instance().guide.disableAddEnergy && PlayerLevel() < KnownFrom;
}
void LotteryManager::TakeFirstEnergy(const Rewards::From& from) {
    // The flag falls before the pack is given, so a second call gives nothing.
    if (std::exchange(Instance().guide.firstEnergy, false))
        EnergyShelf::GivePack(EnergyShelf::Kind::Home, EnumEconEarnType::ENERGY_SHOP, from);
}
void LotteryManager::GuideEnergyTip() {
    Guide& guide = Instance().guide;
    if (EnergyShelf::Here() != EnergyShelf::Kind::Home || (!guide.disableAddEnergy && !guide.lockSecondEnergy)) return;
    guide.disableAddEnergy = guide.lockSecondEnergy = false;
    MainScreen::Refresh();
}
void LotteryManager::OpenShop() {
    GuideEnergyTip();
    UIManager::OpenUIPanel("UIPanel_EnergyShop", UILayer::Normal, ShowUIType::AddFirst, false);
}
// Who can't pay for an obstacle is offered a large pack first, once a day; after the free one, and not while he is new.
bool LotteryManager::TryOpenEnergyGift() {
    constexpr int firstLevel = 6;
    LotteryManager& my = Instance();
    const std::string today = TimerService::Today().ToDateString();
    GuideEnergyTip();
    // Opening the pack stands last because it acts, while the others only ask. The day is written
    // only if it did open, so a refused try doesn't use up today's offer.
    if (my.guide.firstEnergy || my.date_energyGift == today || PlayerLevel() < firstLevel ||
        !OfferPackManager::Open(GiftPack, OpenShop))
        return false;
    my.date_energyGift = today;
    AutoCommit::Soon();
    return true;
}

void LotteryManager::Install() {
    SavedModules::Add<LotteryManager>("mk_energy");
    for (const CurrencyID energy : {CurrencyID::Energy, CurrencyID::EventEnergy, CurrencyID::NpcEventEnergy})
        NotEnough::AddShop(energy, OpenShop);
    ObstacleObject::OfferEnergy.Answer(TryOpenEnergyGift);
    ActionPopup::OnTooDear->Connect([](CurrencyID) { GuideEnergyTip(); });
    Moments::Enter("area entry", "lessons", [] {
        if (Game::InAHomeArea() && PlayerLevel() >= KnownFrom) UIManager::AddActionAfterUIandTutor(GuideEnergyTip);
    });
    // The large pack stays barred here until TryOpenEnergyGift has written its first day; other
    // packs are not held back.
    OfferPackManager::MayBegin.Answer(
        [](const std::string& id) { return id != GiftPack || Instance().date_energyGift != Never(); });
    Component_CurrencyBar::IsEnergyLocked.Answer(Get_DisableAddEnergy);
    PipManager::Add("btn_Energy_Add", [] {
        // The order sets the rank: a locked shop shows nothing, a card to scratch comes next, and
        // a film's dot waits until both first gifts are taken.
        if (Get_DisableAddEnergy()) return std::string();
        if (ScratchCards::IsCanFlop()) return std::string("!");
        const bool isNew = Get_FirstEnergy() || Get_SecondEnergy();
        return isNew ? std::string() : EnergyShelf::FilmDot(CurrencyID::Energy);
    });
    ScratchCards::Install();
    EnergyShelf::Install();
    GemFilm::Install();
}
