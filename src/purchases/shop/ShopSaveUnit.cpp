/*
 * Keeps the player's monthly basket, the days he took from it, the daily free coins and the notice
 * at the end. Two records hold this: "mk_shop" has the basket itself, "SK_NewMonthCardData" the
 * rest. Questions about the basket's days go through Pass, which first brings the missed days up
 * to date. A new basket is accepted only when the old one has no days left.
 */
#include "purchases/shop/ShopSaveUnit.h"
#include "definitions/EconTypes.h"
#include "definitions/Rewards.h"
#include "foundation/Convert.h"
#include "persistence/Commit.h"
#include "persistence/SavedModules.h"

void ShopSaveUnit::Install() {
    SavedModules::Add<ShopSaveUnit>("mk_shop");
    SavedModules::Add({.key = "SK_NewMonthCardData",
                       .saveValues = [] { Instance().SaveNewMonthCardData(); },
                       .loadValues = [] { Instance().LoadNewMonthCardData(); }});
}

DailyPass* ShopSaveUnit::Pass() {
    std::optional<DailyPass>& pass = Instance().pass;
    if (!pass) return nullptr;
    pass->UpdateMissedDays();
    // This points into the unit's own optional, so don't keep it: clearing the basket destroys
    // what it points to.
    return &*pass;
}
bool ShopSaveUnit::HasDailyPass() {
    const DailyPass* pass = Pass();
    return pass && pass->DaysLeft() > 0;
}
bool ShopSaveUnit::DailyPassReceiveInToday() {
    const DailyPass* pass = Pass();
    return pass && pass->HasGemsToCollectToday();
}

bool ShopSaveUnit::Event_BuyDailyPass(const PremiumCurrencyPackDefinition& pack) {
    // Refusing comes before any change, so the running basket and its claimed days stay as they
    // were.
    if (HasDailyPass()) {
        Log::Error("New Daily Pass purchased while there is an existing one still. It waits until that one is empty.");
        return false;
    }
    Instance().pass = DailyPass(pack);
    // The numbers belong to the former basket; left here, HasClaimed would report them for the new
    // one.
    Instance().claimDays.clear();
    Instance().ShowMonthCardRenewals = true;
    return true;
}
void ShopSaveUnit::CollectToday(const Rewards::From& from) {
    DailyPass* pass = Pass();
    // If the basket gives nothing, no day is noted and nothing is committed.
    if (!pass || !pass->TryGiveTodaysGems(from)) return;
    Instance().claimDays.push_back(pass->ToDay());
    Commit();
}

bool ShopSaveUnit::CanShowMonthCardEnd() {
    // HasDailyPass is false both for an empty basket and for none, so the basket itself is asked
    // for first. Whoever took nothing on any day gets no notice.
    return Instance().pass && !HasDailyPass() && !Instance().claimDays.empty() && Instance().ShowMonthCardRenewals;
}
void ShopSaveUnit::RecordShowMonthCardRenewals() {
    Instance().ShowMonthCardRenewals = false;
    AutoCommit::Soon();
}

bool ShopSaveUnit::CanClaimFreeReward() {
    return !TimerService::IsToday(Instance().FreeRewardClaimTime);
}
void ShopSaveUnit::ClaimFreeReward(const Rewards::From& from) {
    if (!CanClaimFreeReward()) return;
    // The time is set before the coins are granted, so that whatever asks during the grant already
    // hears that today's are taken.
    Instance().FreeRewardClaimTime = TimerService::UtcNow();
    Rewards::Grant({FreeReward}, EnumEconEarnType::DAILY, from);
    Commit();
}

void ShopSaveUnit::Debug_ClearDailyPass() {
    Instance().pass.reset();
    Instance().claimDays.clear();
}
void ShopSaveUnit::Debug_SetDaysLeft(int days) {
    if (DailyPass* pass = Pass()) pass->Debug_SetDaysLeft(days);
}
void ShopSaveUnit::Debug_SetTodayAsNotCollected() {
    if (DailyPass* pass = Pass()) pass->Debug_SetTodayAsNotCollected();
}

// Older records leave out what it holds, or all but the times: it was the only basket then.
DailyPass ShopSaveUnit::OldBasket() {
    const auto* pack = PremiumCurrencyPackDefinition::GetPackBySaveID("dailypass");
    // Without a definition for "dailypass" a default basket takes its place, so the reader always
    // has one to fill.
    return pack ? DailyPass(*pack) : DailyPass();
}
void ShopSaveUnit::ReadOldTimes(std::uint64_t bought, std::uint64_t received) {
    // There must be a basket already: Fields puts in OldBasket just before it calls this for
    // records of format 1.
    pass->CreationTime = DateTime::FromUnixSeconds(std::int64_t(bought));
    pass->LastUpdatedTime = DateTime::FromUnixSeconds(std::int64_t(received));
}

void ShopSaveUnit::SaveNewMonthCardData() const {
    // The same time is written under two keys, in ticks, but loading reads only
    // SK_MonthCardFreeReward.
    const std::string claimed = std::to_string(FreeRewardClaimTime.Ticks());
    PlayerDataPrefs::Instance().SetCustomObject("SK_NewMonthCardData",
                                                Json::Object{{"SK_MonthCardFreeReward", claimed},
                                                             {"SK_ShowMonthCardRenewals", ShowMonthCardRenewals},
                                                             {"SK_MonthCard_ClaimDays", Json(claimDays)},
                                                             {"SK_MonthCard_OpenClaimTime", claimed},
                                                             {"SK_MonthCard_OpenBuyTime", "0"},
                                                             {"SK_UseMonthCard", pass.has_value()}});
}
void ShopSaveUnit::LoadNewMonthCardData() {
    const Json data = PlayerDataPrefs::Instance().GetCustomObject("SK_NewMonthCardData");
    FreeRewardClaimTime = DateTime::FromTicks(data.GetLong("SK_MonthCardFreeReward"));
    ShowMonthCardRenewals = data.GetBool("SK_ShowMonthCardRenewals");
    // Emptied first, so that loading again doesn't double the days. They are read only if the
    // record says there was a basket; the basket itself doesn't come from here.
    claimDays.clear();
    if (data.GetBool("SK_UseMonthCard"))
        for (const Json& day : data["SK_MonthCard_ClaimDays"].Items())
            claimDays.push_back(ConvertExtensions::Int(day.ToText()));
}
