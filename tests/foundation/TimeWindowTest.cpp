/*
 * Finds the turn of a repeating window that a moment lies in, and tells whether that turn is new
 * for a saved mark. At returns the turn with its own dates, or nothing. IsNewFor also updates the
 * mark, so its calls depend on their order.
 */
#include "foundation/TimeWindow.h"

TEST(TimeWindow, ComesAgainAndTellsItsTurnsApart) {
    const TimeWindow week = TimeWindow::Read(Json::Parse(
        R"({"notice": "2026-01-04T08:00:00Z", "start": "2026-01-05 08:00:00Z", "end": "2026-01-12 08:00:00Z", "cycleDays": 14})"));
    const auto at = [&](int month, int day, int hour = 12) { return week.At(DateTime(2026, month, day, hour)); };
    EXPECT_FALSE(at(1, 4, 8)) << "at its very beginning it isn't told yet";
    EXPECT_TRUE(at(1, 4)->IsAnnounced(DateTime(2026, 1, 4, 12)));
    EXPECT_TRUE(at(1, 5)->IsOn(DateTime(2026, 1, 5, 12)));
    EXPECT_FALSE(at(1, 12, 8));
    EXPECT_FALSE(at(1, 17));
    // July 6 is 182 days after January 5, which is 13 turns of 14 days.
    EXPECT_EQ(at(7, 8)->start, DateTime(2026, 7, 6, 8));
    const TimeWindow autumn{{}, DateTime(2026, 10, 20), DateTime(2026, 11, 3), 365};
    // A cycle of 365 days keeps to the calendar; merely adding days would start the turn of 2028
    // on October 19.
    for (const int year : {2026, 2027, 2028, 2029, 2032}) // with a day more in some
        EXPECT_EQ(autumn.At(DateTime(year, 11, 2, 23))->start, DateTime(year, 10, 20));
    EXPECT_FALSE(autumn.At(DateTime(2028, 10, 19, 23)));
    // A window that ends before it starts has no turn.
    EXPECT_FALSE(TimeWindow({.start = week.end, .end = week.start}).At(week.start + 1));

    DateTime saved;
    EXPECT_TRUE(at(1, 5)->IsNewFor(saved));
    EXPECT_FALSE(at(1, 6)->IsNewFor(saved));
    TimeWindow longer = *at(1, 6);
    longer.end = longer.end + 86400;
    EXPECT_FALSE(longer.IsNewFor(saved)) << "it only lasts longer";
    EXPECT_TRUE(at(1, 20)->IsNewFor(saved));
    EXPECT_FALSE(at(1, 6)->IsNewFor(saved)) << "a clock is behind";
    EXPECT_FALSE(at(1, 20)->IsNewFor(saved)) << "which cost nothing";
    saved = DateTime(2031, 1, 1);
    EXPECT_TRUE(at(1, 20)->IsNewFor(saved)) << "a wrong clock saved it";
}
