/*
 * Runs a store without money: prices come from the game's catalogue, and orders are kept under
 * "orders" in ServiceMemory. A purchase goes from "pay" through Ask to Buy, which writes the order
 * and sends it to the game. The game closes it with "consumePurchase" and its token; until then
 * "query" sends it again, and a new "pay" for the same product brings the old order back.
 */
#include "bridge/local/LocalServices.h"
#include "bridge/local/Offers.h"
#include "bridge/local/ServiceMemory.h"
#include "bridge/local/ServiceSettings.h"
#include "engine/ContentFiles.h"
#include "engine/RunSettings.h"
#include "foundation/Guid.h"
#include "foundation/Terms.h"

namespace {
constexpr int Everything = -1;

// The store's price list is the game's own catalogue. Names are terms, said in the player's language.
struct Product {
    // The cost is the bare amount as text; PriceOf puts the currency before it.
    std::string cost, name, picture;
};
// Read once, at first use. Without the catalogue the list stays empty and the store sells nothing
// it knows.
struct PriceList : Singleton<PriceList> {
    std::map<int, Product> byId;
    PriceList() {
        const std::string file = "shop/Catalog_Gems.json";
        std::error_code error;
        if (!std::filesystem::exists(RunSettings::Instance().content / file, error)) return;
        Guarded("price list", [&] {
            // try_emplace leaves an existing entry alone, so of two rows with the same ID the
            // first one counts.
            for (const Json& row : ContentFiles::Read(file).Items())
                byId.try_emplace(row.GetInt("Orvel ID"),
                                 Product{row["Cost"].ToText(), row["Name"].ToText(), row["Icon Prefab"].ToText()});
        });
    }
};
// None: the store doesn't sell it, or can't be reached.
const Product* Find(int billingId) {
    const auto& products = PriceList::Instance().byId;
    const auto found = products.find(billingId);
    return found == products.end() || ServiceSettings::IsOffline() ? nullptr : &found->second;
}
std::string PriceOf(const Product& product) {
    // With "$" as the currency and a cost of "4.99" this gives "$4.99".
    return ServiceSettings::Get("currency") + product.cost;
}
Json GetPrice(int billingId) {
    const Product* product = Find(billingId);
    // An unknown product, or any product while offline, gives an empty object, not an error.
    if (!product) return Json::Object();
    const std::string name = Say(product->name);
    return Json::Object{{"price", PriceOf(*product)}, {"usd", product->cost}, {"title", name}, {"descStr", name}};
}

// Orders stand in the order in which they were paid: {"id", "order", "token", "payload", "consumed"}.
bool IsOpen(const Json& order, int billingId) {
    // With Everything the id is not compared, and each order that isn't consumed matches.
    return !order.GetBool("consumed") && (billingId == Everything || order.GetInt("id") == billingId);
}
void SendOrder(LocalServices& services, const Json& order) {
    services.Say("onPaymentSuccessWithPurchase", order["id"].ToText(), order["order"].ToText(), order["token"].ToText(),
                 order["payload"].ToText());
}
// Those that the game has not closed.
void SendOpenOrders(LocalServices& services, int billingId) {
    for (const Json& order : ServiceMemory::Get("orders").Items())
        if (IsOpen(order, billingId)) SendOrder(services, order);
}
void Buy(LocalServices& services, int billingId, const std::string& payload, int choice) {
    // Failed is -1 and must be told apart before the next test, which takes any other choice than
    // 0 as a cancellation.
    if (choice == LocalServices::Failed) return services.Say("onPaymentFailure", billingId);
    if (choice != 0) return services.Say("onPaymentCanceled", billingId);
    const Json order = Json::Object{{"id", billingId},
                                    {"order", "HB-" + NewGuid()},
                                    {"token", NewGuid()},
                                    {"payload", payload},
                                    {"consumed", false}};
    Json orders = ServiceMemory::Get("orders");
    orders.Add(order);
    // The order is written before the game hears of it. If the game ends in between, the order is
    // still open and "query" can deliver it; if writing fails, nothing counts as sold.
    if (!LocalServices::Succeeds("sell", [&] { ServiceMemory::Keep("orders", std::move(orders)); }))
        return services.Say("onPaymentFailure", billingId);
    // A held payment is paid and kept but not announced. It stays open until a later "query" or
    // "pay" sends it.
    if (ServiceSettings::Get("payments") != "hold") SendOrder(services, order);
}
void Consume(LocalServices& services, const std::string& token) {
    Json::List orders = ServiceMemory::Get("orders").Items();
    // Consumed orders are searched too, so consuming the same token twice succeeds both times.
    const auto order = std::ranges::find(orders, Json(token), [](const Json& one) { return one["token"]; });
    if (ServiceSettings::IsOffline()) return services.Say("onConsumeError", token, 2, "offline");
    if (order == orders.end()) return services.Say("onConsumeError", token, 8, "nobody bought this");
    // The order is marked and not removed. The iterator points into this list, so the mark must be
    // set before the list is moved away.
    order->Set("consumed", true);
    if (!LocalServices::Succeeds("consume an order", [&] { ServiceMemory::Keep("orders", std::move(orders)); }))
        return services.Say("onConsumeError", token, 6, "not written");
    services.Say("onConsumeSuccess", token);
}
} // namespace

void OfferPayments(LocalServices& services) {
    services.Offer("pay", [&services](int billingId, const std::string& item, const std::string& payload) {
        const auto answer = [&services, billingId, payload](int choice) { Buy(services, billingId, payload, choice); };
        // What comes back with the goods must be found between the marks.
        if (payload.find('|') != payload.npos) return answer(LocalServices::Failed);
        const bool isOffline = ServiceSettings::IsOffline(), isHeld = ServiceSettings::Get("payments") == "hold";
        // Nobody pays again for what he hasn't got yet: its order comes in place of a new one.
        if (const Json orders = ServiceMemory::Get("orders");
            !isOffline && std::ranges::any_of(orders.Items(), [&](const Json& one) { return IsOpen(one, billingId); }))
            return isHeld ? void() : SendOpenOrders(services, billingId);
        // Ask would not answer a held question, so the purchase is made here; Buy then keeps the
        // order without sending it.
        if (isHeld && !isOffline) return answer(0);
        // Offline there is no product either, but the question is still passed on, because Ask
        // then answers it with a failure. Online, an unknown product is offered under the given
        // item name at the price "?".
        const Product* product = Find(billingId);
        ServiceQuestion question{.kind = ServiceQuestion::Kind::Store,
                                 .title = Say("service.store.title"),
                                 .text = product ? Say(product->name) : item,
                                 .picture = product ? product->picture : "",
                                 .choices = {product ? PriceOf(*product) : "?", Say("common.button.cancel")},
                                 .answer = answer};
        services.Ask("payments", std::move(question));
    });
    // With -1 this sends each open order, otherwise those of one product. Offline the game gets no
    // message.
    services.Offer("query", [&services](int billingId) {
        if (!ServiceSettings::IsOffline()) SendOpenOrders(services, billingId);
    });
    services.Offer("consumePurchase", [&services](const std::string& token) { Consume(services, token); });

    services.Offer("getPaymentData", [](int billingId) { return GetPrice(billingId).Write(); });
    for (const char* operation : {"getPaymentDataAsyn", "getPaymentDatasAsyn"})
        services.Offer(operation, [&services](const std::string& billingIds) {
            if (ServiceSettings::IsOffline()) return;
            // Each number gets a message of its own, and what isn't a number is passed over:
            // "3,x,7" brings two, for 3 and for 7. An unknown product is answered with an empty
            // object.
            for (const std::string_view id : Text::Split(billingIds, ','))
                if (const auto number = Text::ToWhole<int>(id))
                    services.Say("onPaymentData", *number, LocalServices::Field(GetPrice(*number)));
        });
}
