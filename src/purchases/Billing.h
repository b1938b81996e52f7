#pragma once
#include "definitions/Catalogue.h"
#include "foundation/DateTime.h"
#include "purchases/OrderBook.h"
#include "ui/WorldValue.h"

class PaidPack;
struct BillingPriceInfo;

// The road on which everything goes that is bought with money: the store is asked to sell, what was paid is handed out
// by its seller (PackSeller), booked and saved in one piece, and only then closed at the store. An order that was cut
// short anywhere on this road comes again, and goes the rest of it.
class Billing : public Singleton<Billing> {
public:
    static void Install();

    // The one call behind every button with a price in money. Nothing is to be awaited: the seller hears when it is
    // paid, perhaps in another run. What the pack would bring now must be what its button shows: else nothing is sold,
    // and the panel shows what is true. turn: what the purchase belongs to, if its seller doesn't know that by himself.
    static void TryMakePurchase(const PremiumCurrencyPackDefinition& pack, std::string turn = {});
    // Something was free, and what is sold moves to its place: for three taps nothing is.
    static void GiftTaken();
    static bool IsGiftJustTaken();
    // The store tells again of all that was paid and not delivered.
    static void AskForOrders();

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
    // Not new: another progress has received it before.
    static bool Give(PaidPack pack, bool isDouble, bool isNew = true);
    static bool IsDoubleNow(const PremiumCurrencyPackDefinition& pack);
    static void GiveWithoutOrder(const PremiumCurrencyPackDefinition& pack);
    static void Refused(bool byPlayer, int payID);
    bool UpdateDouble();
    void Watch();
    static void HearPrice(const BillingPriceInfo& info);
    static void SentryLog(const std::string& message);
    static void EnterArea();
    bool hasEntered = false;
    static constexpr double Never = -1000;
    double askedAt = Never;    // the store, which has not answered
    int waited = 0;            // seconds since then; 0: nobody waits
    double sellsAgain = 0;     // after a gift
    int unasked = 0;           // seconds since it told of open orders
    std::vector<int> inDoubt;  // products that it may have sold when the game ended
    WorldValue<bool> isDouble; // what stands on the buttons
    double reportedAt = Never;
};
