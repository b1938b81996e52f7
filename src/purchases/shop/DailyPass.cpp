#include "purchases/shop/DailyPass.h"
#include "definitions/EconTypes.h"
#include "definitions/Rewards.h"
#include "foundation/TimerSystem.h"

DailyPass::DailyPass(const PremiumCurrencyPackDefinition& pack)
    : GemsPerDay(pack.NumberOfGems),
      TotalDaysStartedWith(pack.SubscriptionDays),
      BundleItems(pack.BundleItems),
      SaveId(pack.SaveID) {}

void DailyPass::FollowClock() {
    const int ahead = DaysBetween(TimerService::UtcNow(), LastUpdatedTime);
    if (ahead < 2) return; // a day is waited for
    for (DateTime* moment : {&CreationTime, &LastCollectedTime, &LastUpdatedTime})
        if (*moment != DateTime()) *moment = *moment - 86400. * ahead;
}
int DailyPass::DaysLeft() const {
    const bool wasTaken = LastCollectedTime.Date() == LastUpdatedTime.Date();
    return std::max(0, DaysLeftToCollect -
                           std::max(0, DaysBetween(LastUpdatedTime, TimerService::UtcNow()) - int(wasTaken)));
}
std::vector<RewardItem> DailyPass::GoodsOfADay() const {
    std::vector<RewardItem> goods = BundleItems;
    goods.insert(goods.begin(), {"Gems", GemsPerDay});
    return goods;
}

bool DailyPass::TryGiveTodaysGems() {
    if (!HasGemsToCollectToday()) return false;
    Rewards::Grant(GoodsOfADay(), EnumEconEarnType::DAILY, {}, RewardTargetType::Garden);
    DaysLeftToCollect = DaysLeft() - 1;
    ++DaysCollected;
    LastCollectedTime = LastUpdatedTime = TimerService::UtcNow();
    return true;
}
