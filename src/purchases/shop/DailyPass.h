#pragma once
#include "definitions/Catalogue.h"
#include "definitions/Rewards.h"
#include "foundation/Clock.h"

// A monthly basket that the player has bought: so many times it brings the same goods, once a day. Whoever stays away
// for more than a day loses what he misses. Who comes every day loses nothing, though he may come a little later than
// on the day before, and another day by UTC has passed.
class DailyPass {
public:
    int GemsPerDay = 25, TotalDaysStartedWith = 30;
    int DaysCollected = 0;
    DateTime CreationTime = TimerService::UtcNow(), LastCollectedTime;
    std::vector<BundleItem> BundleItems;
    std::string SaveId;

    DailyPass() = default;
    explicit DailyPass(const PremiumCurrencyPackDefinition& pack);

    // Takes off what was missed.
    void UpdateMissedDays();
    // That can still be taken, today among them.
    int DaysLeft() const { return std::max(0, DaysLeftToCollect - DaysMissed()); }
    // Which of them it is today, from 0; beyond the last one when it is over.
    int ToDay() const { return TotalDaysStartedWith - DaysLeft() - int(CollectedToday()); }
    bool CollectedToday() const { return TimerService::IsToday(LastCollectedTime); }
    bool HasGemsToCollectToday() const { return !CollectedToday() && DaysLeft() > 0; }
    std::vector<RewardItem> GoodsOfADay() const;
    bool TryGiveTodaysGems(const Rewards::From& from = {});
    void Debug_SetDaysLeft(int days);
    void Debug_SetTodayAsNotCollected();

    template <class Archive> void Fields(Archive& archive) {
        const int format = archive.Version(3);
        int left = DaysLeftToCollect;
        archive(GemsPerDay, TotalDaysStartedWith, DaysCollected, left);
        DaysLeftToCollect = left;
        SaveTicks(archive, CreationTime);
        SaveTicks(archive, LastCollectedTime);
        if (format < 2) LastUpdatedTime = std::max(CreationTime, LastCollectedTime);
        if (format > 1) SaveTicks(archive, LastUpdatedTime);
        if (format < 3) return;
        std::vector<SavedItem> items;
        for (const BundleItem& item : BundleItems) items.push_back({item.PrefabName, item.Num});
        archive(SaveId);
        archive.Array(items);
        BundleItems.clear();
        for (const SavedItem& item : items) BundleItems.emplace_back(item.name, item.count, RewardTargetType::Garden);
    }

private:
    friend class ShopSaveUnit;
    struct SavedItem {
        std::string name;
        int count = 0;
        template <class Archive> void Fields(Archive& archive) { archive(name, count); }
    };
    template <class Archive> static void SaveTicks(Archive& archive, DateTime& moment) {
        std::int64_t ticks = moment.Ticks();
        archive(ticks);
        moment = DateTime::FromTicks(ticks);
    }
    int DaysMissed() const; // since the last update
    void GiveBackDays();    // that a clock which was ahead had taken off

    int DaysLeftToCollect = TotalDaysStartedWith; // as it was then:
    DateTime LastUpdatedTime = CreationTime;
};
