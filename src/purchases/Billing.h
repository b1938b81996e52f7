#pragma once
#include "definitions/Catalogue.h"
#include "foundation/DateTime.h"
#include "purchases/OrderBook.h"

class PaidPack;

// The road on which everything goes that is bought with money: the store is asked to sell, what was paid is handed out
// by its seller (PackSeller), booked and saved in one piece, and only then closed at the store. An order that was cut
// short anywhere on this road comes again, and goes the rest of it.
class Billing : public Singleton<Billing> {
public:
    static void Install();

    // The one call behind every button with a price in money. Nothing is to be awaited: the seller hears when it is
    // paid, perhaps in another run.
    static void TryMakePurchase(const PremiumCurrencyPackDefinition& pack);

    // Support hands out what the store has no order for.
    static void GiveBilling_Mail(int payID);
    static void GiveBillingWithPayload_Email(int payID, const std::string& payload);
    static void GiveMissing();

    // Days on which what is bought counts double.
    static bool blackFridayDouble(DateTime day) { return DoubleUntil(day).has_value(); }
    // When those end that go on at that moment.
    static std::optional<DateTime> DoubleUntil(DateTime day);
    // What the player gets for a pack if he buys it now.
    static std::vector<RewardItem> GoodsNow(const PremiumCurrencyPackDefinition& pack);

private:
    static bool IsPurchaseSend();
    static void TakeOrder(const std::string& text);
    static void ConsumeOrder(BillingInfo order);
    static bool HandOut(BillingInfo order);
    // No day: it is bought just now. Not new: another progress has received it before.
    static bool Give(PremiumCurrencyPackDefinition pack, std::optional<DateTime> bought = {}, bool isNew = true);
    static bool IsDouble(const PremiumCurrencyPackDefinition& pack, std::optional<DateTime> day);
    static void GiveWithoutOrder(const PremiumCurrencyPackDefinition& pack);
    static void SentryLog(const std::string& message);
    static void EnterArea();
    bool hasEntered = false;
    static constexpr double Never = -1000;
    double askedAt = Never; // the store, which has not answered
    double reportedAt = Never;
};
