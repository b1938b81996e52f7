/*
 * Counts gems spent, purchases and dollars, and remembers which events were told already. Install
 * registers the saved module, listens for spent currency and answers what analytics and
 * AdjustEvents ask, while OnPurchase is called from outside for each sale.
 */
#include "purchases/InnerMetrics.h"
#include "bridge/QZAnalyticsHelper.h"
#include "definitions/Currencies.h"
#include "foundation/Sum.h"
#include "persistence/SavedModules.h"
#include "purchases/UserDayAction.h"

void InnerMetrics::Install() {
    SavedModules::Add<InnerMetrics>("mk_inner");
    Currencies::OnSpent->Connect([](CurrencyID id, int amount, EnumEconSpendType, const MatchObjectDefinition*) {
        if (id != CurrencyID::Premium) return;
        std::int32_t& spent = Instance().GemsSpent;
        spent = Sum(spent, amount);
        OnCounted->Raise();
    });
    // Read afresh at each request, so the figures are those of that moment.
    QZAnalyticsHelper::Payments.Answer([] {
        const InnerMetrics& self = Instance();
        return PaymentFigures{.purchases = self.NumPurchasesMade,
                              .gemsSpent = self.GemsSpent,
                              .gemsBought = self.GemsPurchased,
                              .adsWatched = self.NumAdsWatched,
                              .paid = self.TotalPurchasePrice,
                              .lastSpent = self.MostRecentSpend,
                              .firstSession = self.FirstSession,
                              .history = UserDayAction::Instance().History()};
    });
    AdjustEvents::NoteFirst.Answer([](const std::string& event) { return Instance().NoteFirst(event); });
    // Counts before it answers: the first chest gets 1.
    AdjustEvents::NoteChest.Answer([] { return ++Instance().ChestOpenWithGem; });
}
// Count and date change together, since the date is saved only when the count is above 0.
void InnerMetrics::OnPurchase(float price) {
    ++NumPurchasesMade;
    TotalPurchasePrice += price;
    MostRecentSpend.SetToNow();
}
bool InnerMetrics::NoteFirst(const std::string& event) {
    const std::pair<std::string_view, bool*> told[] = {
        {"event_first_purchase", &eventSentFirstPurchase},
        {"event_day_7", &eventSentDay7},
        {"event_day_30", &eventSentDay30},
        {"event_chest_open5plus", &EventSent5PlusChestsOpenedWithGem},
        {"event_chest_open7plus", &EventSent7PlusChestsOpenedWithGem},
        {"home_unlock", &eventSentHomeUnlocked},
    };
    // Asking sets the flag: "home_unlock" gets true once and false from then on, also after a
    // reload, as the flags are saved. Whoever gets true has to send the event.
    for (const auto& [name, flag] : told)
        if (name == event) return !std::exchange(*flag, true);
    // An unlisted name gets false, as if it had been told.
    return false;
}
