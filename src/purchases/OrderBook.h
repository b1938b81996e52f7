#pragma once
#include "engine/Json.h"
#include "engine/Pch.h"
#include "foundation/DateTime.h"
#include <map>

// An order of the store that was handed out.
struct BillingInfo {
    int payID = 0;
    std::string orderID, purchaseToken, payload;
    DateTime purchaseDate, consumeDate; // none until the store says that it is closed
    int consumeFail = 0;                // how often the store could not close it after that

    BillingInfo() = default;
    explicit BillingInfo(const Json& saved);
    Json ToJson() const;
    // The same in the cloud's record of the player, where all is text.
    static BillingInfo FromRecord(const std::string& token, const Json& record);
    Json ToRecord() const;
};

// Every order that was ever handed out, by the token that the store gave it: what is in it is never given again. It is
// saved with the goods, in one piece.
class OrderBook : public Singleton<OrderBook> {
public:
    OrderBook();
    static void Install(); // the store's answers

    bool Has(const std::string& token) const { return orders.contains(token); }
    const std::map<std::string, BillingInfo>& Orders() const { return orders; }
    void Put(BillingInfo order);

    // For the cloud's record: each change, all of it, and what a restored record knows beside what was handed out here.
    inline static PerRun<Signal<const BillingInfo&>> OnChangeConsumePurchaseOrder;
    Json GetConsumeData() const;
    void SetConsumeData(const std::string& json);

private:
    void OnConsumeSuccess(const std::string& token);
    void OnConsumeError(const std::string& answer);
    BillingInfo Get(const std::string& token) const;
    bool Read(const std::string& text);
    void Save() const;
    std::map<std::string, BillingInfo> orders;
};
