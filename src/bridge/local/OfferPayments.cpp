#include "bridge/local/LocalServices.h"
#include "bridge/local/Offers.h"
#include "bridge/local/ServiceMemory.h"
#include "bridge/local/ServiceSettings.h"
#include "engine/Files.h"
#include "engine/RunSettings.h"
#include "foundation/Guid.h"
#include "foundation/Terms.h"

namespace {
using Words = ScriptLocalization;
constexpr int Everything = -1;

// The store's price list is the game's own catalogue.
struct PriceList : Singleton<PriceList> {
    std::map<int, Json> byId;
    std::map<int, std::string> pictures;
    PriceList() {
        const std::filesystem::path file = RunSettings::Instance().content / "shop" / "Catalog_Gems.json";
        std::error_code error;
        if (!std::filesystem::exists(file, error)) return;
        Guarded("price list", [&] {
            for (const Json& row : Files::ReadJson(file).Items()) {
                const std::string cost = row["Cost"].ToText(), name = row["Analytics Name"].ToText();
                const int id = row.GetInt("Orvel ID");
                pictures.try_emplace(id, row["Icon Prefab"].ToText());
                byId.try_emplace(
                    id, Json::Object{{"price", "$" + cost}, {"usd", cost}, {"title", name}, {"descStr", name}});
            }
        });
    }
};
Json GetPrice(int billingId) {
    const auto& prices = PriceList::Instance().byId;
    const auto found = prices.find(billingId);
    return found == prices.end() || ServiceSettings::IsOffline() ? Json(Json::Object()) : found->second;
}

// Orders stand in the order in which they were paid: {"id", "order", "token", "payload", "consumed"}.
void SendOrder(LocalServices& services, const Json& order) {
    services.Say("onPaymentSuccessWithPurchase", order["id"].ToText(), order["order"].ToText(), order["token"].ToText(),
                 order["payload"].ToText());
}
void Buy(LocalServices& services, int billingId, const std::string& payload, int choice) {
    if (choice == LocalServices::Failed) return services.Say("onPaymentFailure", billingId);
    if (choice != 0) return services.Say("onPaymentCanceled", billingId);
    const Json order = Json::Object{{"id", billingId},
                                    {"order", "HB-" + NewGuid()},
                                    {"token", NewGuid()},
                                    {"payload", payload},
                                    {"consumed", false}};
    Json orders = ServiceMemory::Get("orders");
    orders.Add(order);
    if (!LocalServices::Succeeds("sell", [&] { ServiceMemory::Keep("orders", std::move(orders)); }))
        return services.Say("onPaymentFailure", billingId);
    if (ServiceSettings::Get("payments") != "hold") SendOrder(services, order);
}
void Consume(LocalServices& services, const std::string& token) {
    Json::List orders = ServiceMemory::Get("orders").Items();
    const auto order = std::ranges::find(orders, Json(token), [](const Json& one) { return one["token"]; });
    if (ServiceSettings::IsOffline()) return services.Say("onConsumeError", token, 2, "offline");
    if (order == orders.end()) return services.Say("onConsumeError", token, 8, "nobody bought this");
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
        if (ServiceSettings::Get("payments") == "hold" && !ServiceSettings::IsOffline()) return answer(0);
        const Json price = GetPrice(billingId);
        ServiceQuestion question{.kind = ServiceQuestion::Kind::Store,
                                 .title = Words::Get("service.store.title"),
                                 .text = price.GetString("title", item) + "\n[9A6E52]" + payload + "[-]",
                                 .picture = PriceList::Instance().pictures[billingId],
                                 .choices = {price.GetString("price", "?"), Words::Get("common.button.cancel")},
                                 .answer = answer};
        services.Ask("payments", std::move(question));
    });
    services.Offer("query", [&services](int billingId) {
        if (ServiceSettings::IsOffline()) return;
        for (const Json& order : ServiceMemory::Get("orders").Items())
            if (!order.GetBool("consumed") && (billingId == Everything || order.GetInt("id") == billingId))
                SendOrder(services, order);
    });
    services.Offer("consumePurchase", [&services](const std::string& token) { Consume(services, token); });

    services.Offer("getPaymentData", [](int billingId) { return GetPrice(billingId).Write(); });
    for (const char* operation : {"getPaymentDataAsyn", "getPaymentDatasAsyn"})
        services.Offer(operation, [&services](const std::string& billingIds) {
            if (ServiceSettings::IsOffline()) return;
            for (const std::string_view id : Text::Split(billingIds, ','))
                if (const auto number = Text::ToWhole<int>(id))
                    services.Say("onPaymentData", *number, LocalServices::Field(GetPrice(*number)));
        });
}
