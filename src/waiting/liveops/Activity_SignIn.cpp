/*
 * Runs a calendar with two counts: signInDates for the days of the present cycle, and
 * cumulativeDays, which goes on across cycles. Begin() brings both up to a day and sets today,
 * from which the current day is reckoned; it must have run for a new day before anything is
 * signed, and TrySignInNow() sees to that. Sign() then fills the day, raises the total and saves.
 */
#include "waiting/liveops/Activity_SignIn.h"
#include "foundation/TimerSystem.h"

namespace {
// The first list that is there counts.
Activity_SignIn::Rewards ReadRewards(const Json& document, const char* lists, const char* singles,
                                     std::optional<int> last = {}) {
    return ActivityText::NumberedRewards(document[document.Find(lists) ? lists : singles], last);
}
} // namespace

bool Activity_SignIn::ReadConfig(const Json& document) {
    if (!document.Find("sign_in_type")) throw std::invalid_argument("there is no sign_in_type");
    // Everything is read into a separate Config first, so an exception on the way leaves the
    // present one whole.
    Config read{.SignInType = DailySignInType(ActivityText::Whole(document, "sign_in_type")),
                .MaxMissDay = std::max(0, ActivityText::Whole(document, "max_miss")),
                .DailyCycle = std::clamp(ActivityText::Whole(document, "daily_cycle"), 0, 366),
                .CumulativeCycle = ActivityText::Whole(document, "cumulative_cycle")};
    read.DailyRewards = ReadRewards(document, "daily_rewards", "daily_reward", read.DailyCycle);
    if (document.Find("cumulative_cycle"))
        read.CumulativeRewards = ReadRewards(document, "cumulative_rewards", "cumulative_reward");
    config = std::move(read);
    return config.SignInType != DailySignInType::None;
}

// What was signed by a wrong clock counts as signed now.
bool Activity_SignIn::Begin(DateTime now) {
    today = now.Date();
    // A date left in the future would make HasSignedInToday() true until that day came, and a
    // later resetDate would push CurrentDay() below 1.
    resetDate = std::min(resetDate, now);
    lastSignInDate = std::min(lastSignInDate, now);
    // The saved list may differ in length from the saved cycle; IsCycleOver() counts in it up to
    // dailyCycle and would run past its end.
    signInDates.resize(std::size_t(dailyCycle));
    const bool isNewDay = lastSignInDate.Date() < today;
    if (IsCycleOver()) {
        resetDate = now;
        dailyCycle = config.DailyCycle;
        signInDates.assign(std::size_t(dailyCycle), {});
    }
    // Waits for the day after the last signing, which leaves the player the rest of that day to
    // collect. With a cycle of 30, a total of 30 then becomes 0, and rewards not collected move to
    // leftOver.
    if (config.CumulativeCycle > 0 && cumulativeDays >= config.CumulativeCycle && isNewDay) {
        for (const auto& [total, rewards] : config.CumulativeRewards)
            if (cumulativeDays >= total && !collectCumulativeReward.contains(total))
                leftOver.insert(leftOver.end(), rewards.begin(), rewards.end());
        cumulativeDays -= config.CumulativeCycle;
        collectCumulativeReward.clear();
    }
    SaveToLocal();
    return true;
}
// A cycle ends if the configured length has changed, or on the day after its last open day was
// signed. A Consecutive one also ends when its days have run out or too many were missed.
bool Activity_SignIn::IsCycleOver() const {
    if (dailyCycle != config.DailyCycle) return true;
    if (SignedDays() == dailyCycle) return lastSignInDate.Date() < today;
    if (config.SignInType != DailySignInType::Consecutive) return false;
    const int day = CurrentDay();
    if (day > dailyCycle) return true;
    // Only the days before the current one count as missed, as today can still be signed. On day 5
    // with MaxMissDay 1, two gaps in days 1 to 4 end the cycle.
    return std::count(signInDates.begin(), signInDates.begin() + day - 1, DateTime()) > config.MaxMissDay;
}
void Activity_SignIn::Fields(SavedKeys& keys) {
    // Starts at 0 for loading, so that only a saved 1 lets the other fields be read.
    int version = keys.IsLoading() ? 0 : 1;
    keys("SIGNIN_DataVersion", version);
    if (version != 1) {
        dailyCycle = cumulativeDays = 0;
        lastSignInDate = {};
        collectCumulativeReward.clear();
        return;
    }
    keys("SIGNIN_DailyCycle", dailyCycle);
    keys("SIGNIN_ResetSignIn", resetDate);
    keys("SIGNIN_LastSignIn", lastSignInDate);
    keys("SIGNIN_SignInDates", signInDates);
    keys("SIGNIN_CumulativeDays", cumulativeDays);
    keys("SIGNIN_CollectedCumulative", collectCumulativeReward);
    keys("SIGNIN_LeftOver", leftOver);
    // Begin() makes a list of this length; a negative number would turn into a huge size.
    dailyCycle = std::clamp(dailyCycle, 0, 366);
    cumulativeDays = std::max(0, cumulativeDays);
}

bool Activity_SignIn::HasSignedInToday() const {
    return IsOn() && lastSignInDate.Date() >= TimerService::Today();
}
bool Activity_SignIn::HasSignedInAtDay(int day) const {
    return IsOn() && day > 0 && day <= int(signInDates.size()) && signInDates[std::size_t(day - 1)] != DateTime();
}
int Activity_SignIn::DayToSign() const {
    // On the fourth day with two days signed, Consecutive gives 4 and Cumulative 3.
    const int day = config.SignInType == DailySignInType::Consecutive ? CurrentDay() : SignedDays() + 1;
    return IsOn() && day <= dailyCycle ? day : 0;
}
void Activity_SignIn::Sign(int day) {
    // Without a day of the cycle to fill, the signing still counts for the total.
    if (day > 0) signInDates[std::size_t(day - 1)] = TimerService::UtcNow();
    ++cumulativeDays;
    SaveToLocal();
}
bool Activity_SignIn::TrySignInNow() {
    const DateTime now = TimerService::UtcNow();
    if (!IsOn() || HasSignedInToday()) return false;
    if (IsOutdated(now)) Begin(now); // a day that is not a second old
    // Only after Begin(), which needs the previous date to tell that the day is new and a full
    // cycle is over.
    lastSignInDate = now;
    Sign(DayToSign());
    return true;
}
bool Activity_SignIn::TrySignInAtMissDay(int day) {
    if (!IsOn() || config.SignInType != DailySignInType::Consecutive || day < 1 || day > dailyCycle ||
        day >= CurrentDay() || HasSignedInAtDay(day))
        return false;
    // lastSignInDate stays as it is, so making up for a day doesn't use up today's signing.
    Sign(day);
    return true;
}
bool Activity_SignIn::CanCollcetCumulativeRewardAtDay(int total) const {
    return IsOn() && cumulativeDays >= total && config.CumulativeRewards.contains(total) &&
           !collectCumulativeReward.contains(total);
}
// Records the claim only; the caller gives the rewards.
bool Activity_SignIn::TryCollectCumulativeReward(int total) {
    if (!CanCollcetCumulativeRewardAtDay(total)) return false;
    collectCumulativeReward.insert(total);
    SaveToLocal();
    return true;
}
