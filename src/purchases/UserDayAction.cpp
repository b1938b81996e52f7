/*
 * Keeps one record per UTC day of the purchases made, the money paid and the products bought, and
 * turns these into figures for offers and reports. LoadDays replaces the map with the saved
 * records; OnPurchaseSuccess changes today's entry, saves, reports and then raises OnChanged. In
 * memory a day is a number and in the save a date, and DayOf and GetDayTimeString turn one into
 * the other. The count of films has a key of its own and is reported by the next load.
 */
#include "purchases/UserDayAction.h"
#include "bridge/TarvoSdkBase.h"
#include "engine/Moments.h"
#include "foundation/Clock.h"
#include "persistence/SavedModules.h"

namespace {
const DateTime Record_Start_Time(2022, 1, 1);
constexpr double SecondsADay = 86400;

// Whole days only: noon of 3 January 2022 is 2.5 days after the start and gives 2, while the start
// itself is day 0.
int DayOf(DateTime time) {
    return int(std::abs(time - Record_Start_Time) / SecondsADay);
}
} // namespace

int UserDayAction::GetTodayID() {
    return DayOf(TimerService::UtcNow());
}
std::string UserDayAction::GetDayTimeString(int dayID) {
    return (Record_Start_Time + dayID * SecondsADay).ToDateString();
}

void UserDayAction::Install() {
    SavedModules::Add({.key = "day_actions", .loadValues = [] { Instance().LoadDays(); }});
    Moments::Enter("area entry", "analytics", [] { Instance().Report(); });
}
SaveData_UserDayAction UserDayAction::Day::GetSaveData() const {
    SaveData_UserDayAction saved;
    saved.pay_times = purchaseMade;
    saved.pay_money = purchasePrice;
    // The products are saved as JSON text inside a text field, which stays empty when there are
    // none.
    if (!purchaseOrvelIDList.empty()) saved.pay_list = Json(purchaseOrvelIDList).Write();
    return saved;
}
void UserDayAction::SaveDays() const {
    Json::Object all;
    for (const auto& [id, day] : days) all.emplace_back(GetDayTimeString(id), day.GetSaveData().ToJson());
    PlayerRecordPrefs::Instance().SetCustomObject(PlayerRecordPrefs::Key_UserDayActions, all);
}
void UserDayAction::LoadDays() {
    PlayerRecordPrefs& prefs = PlayerRecordPrefs::Instance();
    std::map<int, Day> read;
    for (const auto& [date, value] : prefs.GetCustomObject(PlayerRecordPrefs::Key_UserDayActions).Members()) {
        const SaveData_UserDayAction saved(value);
        Day day{saved.pay_times, saved.pay_money, {}};
        Json products;
        ConvertExtensions::TryDeserializeObject(saved.pay_list, products);
        for (const Json& product : products.Items()) day.purchaseOrvelIDList.push_back(product.ToText());
        const int id = DayOf(DateTime::Parse(date).value_or(DateTime()));
        // Two saved dates that give the same number aren't added up: emplace keeps the one read
        // first, and the other is only logged.
        if (!read.emplace(id, std::move(day)).second)
            Log::Error("UserDayaActions InitSaveObjList dayID repeat!dayID:" + std::to_string(id));
    }
    days = std::move(read);
    // What was watched until now is told once.
    const int watched = prefs.GetInt(PlayerRecordPrefs::Key_UserADNums);
    TarvoSdk::Instance().SetUserProperty("last_appopen_ad_num", Text::Of(watched));
    if (watched) prefs.SetInt(PlayerRecordPrefs::Key_UserADNums, 0);
}

void UserDayAction::OnPurchaseSuccess(const PremiumCurrencyPackDefinition& pack, float price) {
    const int id = GetTodayID();
    // The first purchase of a day makes its entry here. The reference stays valid below, as a map
    // doesn't move its entries.
    Day& today = days[id];
    ++today.purchaseMade;
    today.purchasePrice += price;
    today.purchaseOrvelIDList.push_back(pack.OrvelID);
    SaveDays();
    Report();
    OnChanged->Raise(GetDayTimeString(id), today.GetSaveData());
}
void UserDayAction::OnPlayAd(int rewardId) {
    if (rewardId != 1) return;
    // A day with a film but no purchase gets an entry too, so that History counts it as active; an
    // existing entry is left as it is.
    days.try_emplace(GetTodayID());
    // This run's count overwrites the stored one, so LoadDays has to report the old one before.
    PlayerRecordPrefs::Instance().SetInt(PlayerRecordPrefs::Key_UserADNums, ++last_appopen_ad_num);
}

float UserDayAction::GetTotalPrice(int last) const {
    float most = 0;
    const int today = GetTodayID();
    // On day 800 with last = 7 the bound is 793, so days from 794 on are compared.
    for (const auto& [id, day] : days)
        if (id > today - last) most = std::max(most, day.purchasePrice);
    return last < 1 ? 0 : most;
}
float UserDayAction::GetMaxTotalPrice() const {
    // The bound can't overflow: on day 800 it is 800 - 2147483647, which still fits an int and
    // lies below every id.
    return GetTotalPrice(INT_MAX);
}

float UserDayAction::CalcTotalPurchase() const {
    float sum = 0;
    for (const auto& [id, day] : days)
        if (id <= GetTodayID()) sum += day.purchasePrice;
    return sum;
}

// Today is still going on: it only says that he pays.
std::vector<std::pair<std::string, std::string>> UserDayAction::History() const {
    struct Sum {
        int days = 0, purchases = 0;
        float paid = 0;
    } longAgo, lately;
    // 9999 is what remains when no paid day is found.
    int active = 0, lastPaid = 9999;
    for (const auto& [id, day] : days) {
        const int ago = GetTodayID() - id;
        if (ago < 0) continue;
        if (ago >= 1 && ago <= 5) ++active;
        if (!day.Pays()) continue;
        lastPaid = std::min(lastPaid, ago);
        if (ago == 0) continue;
        // Five days ago still counts as lately, six as long ago. Today has left the loop by now
        // and could only bring lastPaid down to 0.
        Sum& sum = ago > 5 ? longAgo : lately;
        ++sum.days;
        sum.purchases += day.purchaseMade;
        sum.paid += day.purchasePrice;
    }
    return {{"history_pay_days", Text::Of(longAgo.days)}, {"history_pay_num", Text::Of(longAgo.purchases)},
            {"history_payment", Text::Of(longAgo.paid)},  {"last_5d_active", Text::Of(active)},
            {"last_5d_pay_days", Text::Of(lately.days)},  {"last_5d_pay_num", Text::Of(lately.purchases)},
            {"last_5d_payment", Text::Of(lately.paid)},   {"last_pay_days", Text::Of(lastPaid)}};
}
void UserDayAction::Report() const {
    for (const auto& [name, value] : History()) TarvoSdk::Instance().SetUserProperty(name, value);
}
