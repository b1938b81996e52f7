#include "purchases/shop/DailyPass.h"
#include "definitions/EconTypes.h"
#include "definitions/Rewards.h"

namespace {
constexpr double Day = 86400;
} // namespace

DailyPass::DailyPass(const PremiumCurrencyPackDefinition& pack)
    : GemsPerDay(pack.NumberOfGems),
      TotalDaysStartedWith(pack.SubscriptionDays),
      BundleItems(pack.BundleItems),
      SaveId(pack.SaveID) {}

// Whole ones. That of today isn't missed as long as it can be taken.
int DailyPass::DaysMissed() const {
    return std::max(0, int(TimerService::PassedSince(LastUpdatedTime) / Day) - int(!CollectedToday()));
}
void DailyPass::UpdateMissedDays() {
    const bool wasAhead = LastUpdatedTime > TimerService::UtcNow(); // a clock
    for (DateTime* moment : {&CreationTime, &LastCollectedTime, &LastUpdatedTime})
        if (*moment > TimerService::UtcNow()) *moment = TimerService::Past(*moment);
    if (wasAhead) GiveBackDays();
    // Who comes almost a day after he took the last one, and finds that no other day has begun, has come all the same.
    constexpr double almostADay = 20 * 3600;
    const bool hasCome = CollectedToday() && TimerService::PassedSince(LastUpdatedTime) > almostADay;
    if (DaysMissed() == 0 && !hasCome) return;
    DaysLeftToCollect = DaysLeft();
    LastUpdatedTime = TimerService::UtcNow();
}
// No more can be over than have begun since he bought it, and none is there twice.
void DailyPass::GiveBackDays() {
    const int begun = int((TimerService::Today() - CreationTime.Date()) / Day) + int(CollectedToday());
    DaysLeftToCollect = std::max(DaysLeftToCollect, TotalDaysStartedWith - std::max(begun, DaysCollected));
}
std::vector<RewardItem> DailyPass::GoodsOfADay() const {
    std::vector<RewardItem> goods = BundleItems;
    goods.insert(goods.begin(), {"Gems", GemsPerDay});
    return goods;
}

bool DailyPass::TryGiveTodaysGems(const Rewards::From& from) {
    if (!HasGemsToCollectToday()) return false;
    Rewards::Send(GoodsOfADay(), EnumEconEarnType::DAILY, from);
    UpdateMissedDays();
    --DaysLeftToCollect;
    ++DaysCollected;
    LastCollectedTime = LastUpdatedTime = TimerService::UtcNow();
    return true;
}
void DailyPass::Debug_SetDaysLeft(int days) {
    DaysLeftToCollect = std::clamp(days, 0, TotalDaysStartedWith);
    LastUpdatedTime = TimerService::UtcNow();
}
void DailyPass::Debug_SetTodayAsNotCollected() {
    if (CollectedToday()) LastCollectedTime = TimerService::UtcNow() - Day;
}
