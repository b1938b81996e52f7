#include "energy_ads/LotteryManager.h"
#include "definitions/Currencies.h"
#include "definitions/EconTypes.h"
#include "hud/Component_CurrencyBar.h"
#include "hud/MainScreen.h"
#include "persistence/Commit.h"
#include "persistence/Player.h"
#include "persistence/SavedModules.h"
#include "purchases/offers/OfferPackManager.h"
#include "ui/NotEnough.h"
#include "ui/UIManager.h"

namespace {
constexpr const char* GiftPack = "energy2";

std::string Never() {
    return DateTime().ToDateString();
}
} // namespace

LotteryManager::LotteryManager() : lastRefreshTime(TimerService::UtcNow()), date_energyGift(Never()) {}

void LotteryManager::TryRefresh() {
    if (TimerService::IsRemoteTimeDirty()) return;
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
    constexpr int knownFrom = 7;
    return Instance().guide.disableAddEnergy && PlayerLevel() < knownFrom;
}
void LotteryManager::TakeFirstEnergy() {
    if (std::exchange(Instance().guide.firstEnergy, false))
        EnergyShelf::GivePack(EnergyShelf::Kind::Home, EnumEconEarnType::ENERGY_SHOP);
}
void LotteryManager::OpenShop() {
    if (EnergyShelf::Here() == EnergyShelf::Kind::Home) {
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
    const bool isOffered = EnergyShelf::Here() == EnergyShelf::Kind::Home && !my.guide.firstEnergy &&
                           my.date_energyGift != TimerService::Today().ToDateString() && PlayerLevel() >= firstLevel &&
                           Currencies::GetCurrencyAmount(CurrencyID::Energy) < little &&
                           OfferPackManager::Open(GiftPack, OpenShop);
    if (!isOffered) return OpenShop();
    my.date_energyGift = TimerService::Today().ToDateString();
    AutoCommit::Soon();
}

void LotteryManager::Install() {
    SavedModules::Add<LotteryManager>("mk_energy");
    for (const CurrencyID energy : {CurrencyID::Energy, CurrencyID::EventEnergy, CurrencyID::NpcEventEnergy})
        NotEnough::AddShop(energy, Help);
    OfferPackManager::MayBegin.Answer(
        [](const std::string& id) { return id != GiftPack || Instance().date_energyGift != Never(); });
    Component_CurrencyBar::IsEnergyLocked.Answer(Get_DisableAddEnergy);
    PipManager::Add("btn_Energy_Add", [] {
        if (Get_DisableAddEnergy()) return false;
        const bool isNew = Get_FirstEnergy() || Get_SecondEnergy();
        return ScratchCards::IsCanFlop() || (!isNew && EnergyShelf::IsFilmWanted(CurrencyID::Energy));
    });
    ScratchCards::Install();
    EnergyShelf::Install();
    GemFilm::Install();
}
