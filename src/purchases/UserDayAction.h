#pragma once
#include "definitions/Catalogue.h"
#include "engine/Json.h"
#include "engine/Signal.h"
#include <map>

// What was bought on one day.
struct SaveData_UserDayAction {
    int pay_times = 0;
    float pay_money = 0;
    std::string pay_list;

    SaveData_UserDayAction() = default;
    explicit SaveData_UserDayAction(const Json& saved)
        : pay_times(saved.GetInt("pay_times")),
          pay_money(saved.GetFloat("pay_money")),
          pay_list(saved.GetString("pay_list")) {}
    Json ToJson() const {
        return Json::Object{{"pay_times", pay_times}, {"pay_money", pay_money}, {"pay_list", pay_list}};
    }
};

// What the player bought, and whether he watched films, day by day. Offers ask how much he is used to spend, and
// reports tell it.
class UserDayAction : public Singleton<UserDayAction> {
public:
    static void Install();

    void OnPurchaseSuccess(const PremiumCurrencyPackDefinition& pack, float price);
    void OnPlayAd(int rewardId); // only films that began with the game count, which are 1

    // The most that he spent in a day: of the last ones with today, or of all. In dollars.
    float GetTotalPrice(int days) const;
    // "history_pay_days" and its kin, for reports.
    std::vector<std::pair<std::string, std::string>> History() const;

    // Days count from the first one of 2022.
    static int GetTodayID();
    static std::string GetDayTimeString(int dayID); // "2024-05-15"
    // For the cloud's record of the player.
    inline static PerRun<Signal<const std::string&, const SaveData_UserDayAction&>> OnChanged;

    // ---- Nothing uses these yet
    float GetMaxTotalPrice() const;
    float CalcTotalPurchase() const; // all of it until today

private:
    struct Day {
        int purchaseMade = 0;
        float purchasePrice = 0;
        std::vector<std::string> purchaseOrvelIDList;
        bool Pays() const { return purchaseMade > 0 && purchasePrice > 0; }
        SaveData_UserDayAction GetSaveData() const;
    };
    void LoadDays();
    void SaveDays() const;
    void Report() const;
    std::map<int, Day> days;
    int last_appopen_ad_num = 0;
};
