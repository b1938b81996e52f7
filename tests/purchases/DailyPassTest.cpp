/*
 * Checks that a DailyPass gives all of its 30 days to somebody who comes once a day, a little
 * early or late. It is tried in six time zones and from each half hour of the day, with a clock
 * that the test moves itself.
 */
#include "purchases/shop/DailyPass.h"
#include "QuietRun.h"

namespace {
// Wherever he lives, and whatever his hour is: people are never quite on time.
TEST(DailyPass, WhoComesEveryDayLosesNoneOfIt) {
    constexpr double hour = 3600, day = 24 * hour;
    constexpr double late[] = {0, 20, -15, 5, 25, -25, 0, -20}; // minutes
    for (const double zone : {-10., -6., 0., 5.5, 9., 13.})
        for (double at = 0; at < 24; at += 0.5) {
            SCOPED_TRACE("UTC" + std::to_string(zone) + " at " + std::to_string(at));
            GivenTime time(DateTime(2026, 2, 20) + (at - zone) * hour);
            GameRun run;
            time.localOffset = int(zone * hour);
            Clock::Use(time);
            DailyPass basket;
            double now = 0;
            for (int visit = 1; visit < 60 && basket.DaysLeft() > 0; ++visit) {
                // Visit 1 comes 20 minutes late and visit 2 comes 15 early, so 23 hours and 25
                // minutes lie between them.
                const double next = visit * day + late[std::size_t(visit) % std::size(late)] * 60;
                time.Pass(next - std::exchange(now, next));
                basket.UpdateMissedDays();
                basket.TryGiveTodaysGems();
                ASSERT_EQ(basket.DaysCollected + basket.DaysLeft(), 30) << visit;
            }
            EXPECT_EQ(basket.DaysCollected, 30);
        }
}
} // namespace
