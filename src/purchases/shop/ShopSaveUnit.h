#pragma once
#include "persistence/Stream.h"
#include "purchases/shop/DailyPass.h"

// What the shop remembers of the player's monthly basket.
class ShopSaveUnit : public Singleton<ShopSaveUnit> {
public:
    static void Install();

    // The basket that he has, or had last. None: he never bought one.
    static DailyPass* Pass();
    // One with days that are still to come, and with something for today.
    static bool HasDailyPass();
    static bool DailyPassReceiveInToday();

    // False: another one isn't empty yet.
    static bool Event_BuyDailyPass(const PremiumCurrencyPackDefinition& pack);
    static void CollectToday(const Rewards::From& from = {});
    bool HasClaimed(int day) const { return Contains(claimDays, day); }

    // He is told once that it is empty.
    static bool CanShowMonthCardEnd();
    static void RecordShowMonthCardRenewals();

    // A few coins each day for whoever looks at the baskets.
    inline static const RewardItem FreeReward{"coins", 10};
    static bool CanClaimFreeReward();
    static void ClaimFreeReward(const Rewards::From& from = {});

    // For testers: none any more; so many days are left of it; that of today wasn't taken.
    static void Debug_ClearDailyPass();
    static void Debug_SetDaysLeft(int days);
    static void Debug_SetTodayAsNotCollected();

    template <class Archive> void Fields(Archive& archive) {
        const int format = archive.Version(3);
        if (format < 1) throw StreamError("Shop ReadStream error ,format :" + std::to_string(format));
        archive(hasExWorker);
        if (hasExWorker) archive(ExWorkerTime);
        bool hasPass = pass.has_value();
        archive(hasPass);
        if (!hasPass) return;
        std::uint64_t bought = 0, received = 0;
        archive(bought, received);
        if constexpr (Archive::Reads) pass = OldBasket();
        format > 1 ? archive(*pass) : ReadOldTimes(bought, received);
    }

private:
    static DailyPass OldBasket();
    void ReadOldTimes(std::uint64_t bought, std::uint64_t received);
    void SaveNewMonthCardData() const;
    void LoadNewMonthCardData();

    std::optional<DailyPass> pass;
    bool hasExWorker = false; // workers were kept here once
    std::uint64_t ExWorkerTime = 0;
    std::vector<int> claimDays; // by their numbers
    DateTime FreeRewardClaimTime;
    bool ShowMonthCardRenewals = false; // the notice at its end is still to come
};
