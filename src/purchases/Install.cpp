/*
 * Joins the selling code to the rest of the game. InstallPurchases runs the Install of one module
 * after another, beginning with Billing, and in between enters panels as templates, a parser for a
 * cloud document and an answer for the ad code. At its end LetTestersBuy adds two commands and a
 * state to DevTools, which reach the store's packs, the table of offers and the counts of
 * purchases.
 */
#include "purchases/Install.h"
#include "bridge/CloudDocument.h"
#include "foundation/DevTools.h"
#include "purchases/Billing.h"
#include "purchases/InfinityEnergySystem.h"
#include "purchases/InnerMetrics.h"
#include "purchases/MapChestManager.h"
#include "purchases/market/UIPanel_Market.h"
#include "purchases/Modal_NoPurchaseModeToggle.h"
#include "purchases/Offer.h"
#include "purchases/offers/BigStrengthGiftManager.h"
#include "purchases/offers/EnergyPassManager.h"
#include "purchases/offers/FloatingBalloonManager.h"
#include "purchases/offers/HolidayPackManager.h"
#include "purchases/offers/LimitBuyGiftManager.h"
#include "purchases/offers/NewPlayerGiftManager.h"
#include "purchases/offers/OfferPackManager.h"
#include "purchases/offers/RemoteValue3DayPackData.h"
#include "purchases/offers/UIPanel_GiftBag.h"
#include "purchases/PassTicket.h"
#include "purchases/PremiumLands.h"
#include "purchases/sales/ChristmasEvent.h"
#include "purchases/sales/CycleGiftManager.h"
#include "purchases/sales/DoublePack.h"
#include "purchases/sales/HalloweenEvent.h"
#include "purchases/sales/RemoteDailyPack.h"
#include "purchases/shop/MonthCard.h"
#include "purchases/shop/RemotePackShop.h"
#include "purchases/shop/ShopFilm.h"
#include "purchases/shop/UIPanel_NewShop.h"
#include "purchases/ShopSaveManager.h"
#include "purchases/StrengthChestManager.h"
#include "purchases/UIPanel_Chest.h"
#include "purchases/UIPanel_Worker.h"
#include "purchases/UserDayAction.h"
#include "purchases/UserLayer.h"
#include "ui/AdManager.h"
#include "ui/Templates.h"

namespace {
void LetTestersBuy() {
    // Goes through Billing::TryMakePurchase, as the buy button of an offer panel does, so a test
    // runs the same code as a tap. A name without a pack throws before Billing is reached.
    DevTools::AddCommand("buy", "a pack, from the store: Gems1", [](const std::string& saveID) {
        const auto* pack = PremiumCurrencyPackDefinition::GetPackBySaveID(saveID);
        if (!pack) throw std::invalid_argument("there is no pack " + saveID);
        Billing::TryMakePurchase(*pack);
    });
    DevTools::AddCommand("offer", "one begins, by its seller's name: holiday pack", [](const std::string& name) {
        // Find gives a pointer to something that can be called, or null. The error text points to
        // Offers.json because its rows begin by their conditions and have no seller's name to type
        // here.
        const auto* begin = Offers::all.Find(name);
        if (!begin)
            throw std::invalid_argument("no seller offers \"" + name +
                                        "\"; a row of Offers.json begins when its conditions hold");
        (*begin)();
    });
    // The singletons are read inside the lambda, so the numbers are those of the moment it runs
    // and not of the installation.
    DevTools::AddState("purchases", [] {
        const InnerMetrics& metrics = InnerMetrics::Instance();
        return Json::Object{{"made", metrics.NumPurchasesMade},
                            {"paid", metrics.TotalPurchasePrice},
                            {"orders", OrderBook::Instance().Orders().size()}};
    });
}
} // namespace

void InstallPurchases() {
    Billing::Install();
    InnerMetrics::Install();
    UserDayAction::Install();
    ShopSaveManager::Install();
    // The function itself is handed over, not its result, so whether somebody is a paying user is
    // worked out when it is asked.
    AdManager::IsPayUser.Answer(UserLayer::IsPayUser);
    PremiumLands::Install();
    StrengthChestManager::Install();
    MapChestManager::Install();
    InfinityEnergySystem::Install();
    InstallMarket();
    UIPanel_NewShop::Install();
    MonthCard::Install();
    ShopFilm::Install();
    RemotePackShop::Install();
    OfferPackManager::Install();
    NewPlayerGiftManager::Install();
    RemoteValue3DayPackData::Install();
    BigStrengthGiftManager::Install();
    LimitBuyGiftManager::Install();
    EnergyPassManager::Install();
    HolidayPackManager::Install();
    FloatingBalloonManager::Install();
    // This panel is entered by its type alone, as are UIPanel_Chest and TicketPanel below.
    Templates::Add<UIPanel_GiftBag>();
    CycleGiftManager::Install();
    RemoteDailyPack::Install();
    UIPanel_DoublePackTip::Install();
    ChristmasEvent::Install();
    HalloweenEvent::Install();
    // Parse is only named here as the reader of "offerpack" in "configs_buff"; this line does not
    // call it.
    CloudDocument::Add("configs_buff", "offerpack", OfferOverride::Parse);
    Modal_NoPurchaseModeToggle::Install();
    UIPanel_Worker::Install();
    Templates::Add<UIPanel_Chest>();
    Templates::Add<TicketPanel>();
    LetTestersBuy();
}
