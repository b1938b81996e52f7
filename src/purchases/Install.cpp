#include "purchases/Install.h"
#include "foundation/DevTools.h"
#include "objects/Worker.h"
#include "purchases/Billing.h"
#include "purchases/InfinityEnergySystem.h"
#include "purchases/InnerMetrics.h"
#include "purchases/MapChestManager.h"
#include "purchases/market/UIPanel_Market.h"
#include "purchases/Modal_NoPurchaseModeToggle.h"
#include "purchases/PackSeller.h"
#include "purchases/PremiumLands.h"
#include "purchases/ShopSaveManager.h"
#include "purchases/StrengthChestManager.h"
#include "purchases/UIPanel_Chest.h"
#include "purchases/UIPanel_Worker.h"
#include "purchases/UserDayAction.h"
#include "ui/Templates.h"
#include "ui/UIManager.h"

namespace {
// Those who need no more than a function.
void AddSellers() {
    PackSeller::Add("worker", {.owns = PackSeller::Begins("Worker"), .paid = [](PaidPack& pack) {
                                   Worker::AddExtraWorkersHasName(pack.isDouble ? 14 : 7);
                                   return true;
                               }});
    // These are sold in panels that have done their work then.
    PackSeller::Add("event pack", {.owns = PackSeller::Begins("event_pack_"), .paid = [](PaidPack& pack) {
                                       UIManager::CloseUIPanel_StackFirst(1);
                                       return pack.Give();
                                   }});
    PackSeller::Add("treasure pack", {.owns = PackSeller::Is("pack_minievent"), .paid = [](PaidPack& pack) {
                                          UIManager::CloseUIPanel_StackFirst(1);
                                          return pack.GiveAndThank();
                                      }});
    for (const char* shelf : {"market_", "homepack_"})
        PackSeller::Add(shelf, {.owns = PackSeller::Begins(shelf), .paid = [](PaidPack& pack) {
                                    UIManager::CloseAllUI();
                                    return pack.GiveAndThank();
                                }});
}

void LetTestersBuy() {
    DevTools::AddCommand("buy", "a pack, from the store: Gems1", [](const std::string& saveID) {
        const auto* pack = PremiumCurrencyPackDefinition::GetPackBySaveID(saveID);
        if (!pack) throw std::invalid_argument("there is no pack " + saveID);
        Billing::TryMakePurchase(*pack);
    });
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
    AddSellers();
    PremiumLands::Install();
    StrengthChestManager::Install();
    MapChestManager::Install();
    InfinityEnergySystem::Install();
    InstallMarket();
    Modal_NoPurchaseModeToggle::Install();
    UIPanel_Worker::Install();
    Templates::Add<UIPanel_Chest>();
    LetTestersBuy();
}
