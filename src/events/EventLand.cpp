/*
 * Sells one piece of land on an event's island. Offer shows the price, and its button leads to
 * Buy, which charges, marks the land as bought in the event's save data, opens it and commits.
 * That mark also answers whether the island's land is bought, and opens the land again at an area
 * entry.
 */
#include "events/EventLand.h"
#include "bridge/QZAnalyticsHelper.h"
#include "definitions/EconTypes.h"
#include "definitions/GoalManager.h"
#include "engine/Moments.h"
#include "events/QZEventManager.h"
#include "fog/PremiumLand.h"
#include "foundation/Terms.h"
#include "persistence/Commit.h"
#include "purchases/UIPanel_UnlockArea.h"
#include "ui/UIManager.h"

namespace {
const QZEventDefinition* Seller() {
    const QZEventDefinition* event = QZEventManager::Here();
    return event && event->land ? event : nullptr;
}
bool IsBought() {
    return Seller() && QZEventManager::GetEventSaveData(*Seller()).payland;
}
void Buy(const PrefabItem& price) {
    // Charging stands last because it takes the price: the checks before it must pass first. They
    // are repeated here since the event may have ended while the window was open.
    if (!Seller() || !Seller()->IsLive() || IsBought() || !price.Charge(EnumEconSpendType::UNLOCK)) return;
    QZEventManager::GetEventSaveData(*Seller()).payland = true;
    if (Goal* goal = GoalManager::OfFog(Seller()->land->fog)) goal->ForceComplete();
    PremiumLand::Open(1);
    Commit();
    QZAnalyticsHelper::AdjustEventTrack("event_npc_polt");
}
bool Offer() {
    if (!Seller() || !Seller()->IsLive()) return false;
    const QZEventDefinition::PaidLand& land = *Seller()->land;
    // Prices in the sheet may be fractions and are rounded up: 4.2 costs 5.
    const PrefabItem price(land.currency, int(std::ceil(land.price)));
    UIManager::OpenUIPanel<UIPanel_UnlockArea>({.title = Say(land.title),
                                                .text = Say(land.message),
                                                .land = land.fog,
                                                .price = price,
                                                .buy = [price] { Buy(price); }},
                                               UILayer::Popup);
    return true;
}
} // namespace

void InstallEventLand() {
    PremiumLand::OfferIsland.Answer(Offer);
    PremiumLand::IsIslandBought.Answer(IsBought);
    // It was paid, and the game ended before the fog was gone.
    Moments::Enter("area entry", "area tasks", [] {
        if (IsBought()) PremiumLand::Open(1);
    });
}
