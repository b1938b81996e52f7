#pragma once
#include "engine/Hook.h"
#include "engine/Json.h"
#include "engine/Pch.h"
#include "foundation/DateTime.h"
#include <map>
#include <set>

// An order of the store that was handed out.
struct BillingInfo {
    int payID = 0;
    std::string orderID, purchaseToken, payload;
    DateTime purchaseDate, consumeDate; // none until the store says that it is closed
    int consumeFail = 0;                // how often the store could not close it after that
    bool isDouble = false;              // its goods counted double
    std::string turn;                   // what it belongs to, see PackSeller
    std::string account;                // who paid; none: the first who signs in. Each account's record has its own

    BillingInfo() = default;
    explicit BillingInfo(const Json& saved);
    Json ToJson() const;
    // The same in the cloud's record of the player, where all is text.
    static BillingInfo FromRecord(const std::string& token, const Json& record);
    Json ToRecord() const;
};

// Every order that was ever handed out, by the token that the store gave it. It is saved with the goods, in one piece,
// and stays when another progress is taken. So each progress has a list of those that it received: none is given to it
// twice, and one that comes from elsewhere, or from before a purchase, gets what it lacks.
class OrderBook : public Singleton<OrderBook> {
public:
    OrderBook();
    static void Install(); // the store's answers

    // Whose garden is played here; none until somebody has signed in by his name.
    inline static const Hook<std::string()> Account{[] { return std::string(); }};
    static bool IsMine(const std::string& account) {
        return account.empty() || Account().empty() || account == Account();
    }

    const std::map<std::string, BillingInfo>& Orders() const { return orders; }
    bool IsGiven(const std::string& token) const { return given.contains(token); }
    // Its goods were handed out just now.
    void Give(BillingInfo order);
    // The store could not be reached to close some that are handed out. It sells nothing anew of these products before.
    bool IsAnyUnclosed() const { return !unclosed.empty(); }
    // What the progress lacks of all that its player has paid for.
    std::vector<BillingInfo> Missing();

    // For the cloud's record: each change, all of it, and what a restored record knows beside what was handed out here.
    inline static PerRun<Signal<const BillingInfo&>> OnChangeConsumePurchaseOrder;
    Json GetConsumeData();
    void SetConsumeData(const std::string& json);

private:
    void Claim();
    void LoadGiven();
    void SaveGiven() const;
    void Put(BillingInfo order);
    void OnConsumeSuccess(const std::string& token);
    void OnConsumeError(const std::string& answer);
    BillingInfo Get(const std::string& token) const;
    bool Read(const std::string& text);
    void Save() const;
    std::map<std::string, BillingInfo> orders;
    std::set<std::string> given;    // to the progress that is played
    std::set<std::string> unclosed; // in this run
};
