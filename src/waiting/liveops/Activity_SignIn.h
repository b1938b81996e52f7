#pragma once
#include "engine/Run.h"
#include "liveops/activities/ActivityBase.h"

enum class DailySignInType : std::int32_t {
    None,
    Consecutive, // each day of the calendar is one of the cycle; some may be missed, and made up for
    Cumulative   // each signing in is the next one
};

// For a calendar of gifts; nothing uses it yet.
//
// A calendar in which the player signs in once a day, by the server's days. Each day of its cycle has a reward, and so
// have some totals of days.
class Activity_SignIn : public ActivityBase, public Singleton<Activity_SignIn> {
public:
    using Rewards = std::map<int, std::vector<RewardItem>>;
    struct Config {
        DailySignInType SignInType = DailySignInType::None;
        int MaxMissDay = 0, DailyCycle = 0, CumulativeCycle = 0;
        Rewards DailyRewards, CumulativeRewards; // by day from 1 on; by total
    };
    const Config& ActivityConfig() const { return config; }

    bool HasSignedInToday() const;
    bool HasSignedInAtDay(int day) const;
    // The day of the cycle that a signing in would count for; 0: none of them.
    int DayToSign() const;
    bool TrySignInNow();
    bool TrySignInAtMissDay(int day);
    int CumulativeDays() const { return cumulativeDays; }
    bool CanCollcetCumulativeRewardAtDay(int total) const;
    bool TryCollectCumulativeReward(int total);

    bool IsOutdated(DateTime now) const override { return IsOn() && now.Date() != today; }

private:
    bool ReadConfig(const Json& document) override;
    bool Begin(DateTime now) override;
    void Fields(SavedKeys& keys) override;
    bool IsCycleOver() const;
    int CurrentDay() const { return int((today - resetDate.Date()) / 86400) + 1; }
    int SignedDays() const { return int(signInDates.size() - std::ranges::count(signInDates, DateTime())); }
    void Sign(int day);
    Config config;
    DateTime today; // for which it was brought up to date
    int dailyCycle = 0, cumulativeDays = 0;
    DateTime resetDate, lastSignInDate;
    std::vector<DateTime> signInDates; // of each day of the cycle; none: not yet
    std::set<int> collectCumulativeReward;
};
