/*
 * Checks dates, clocks, timers, stamps and countdowns against a given time that moves only when a
 * test moves it. The fixture hands that time to Clock, and its Frames lets it pass by one step
 * before each frame of the scene, so clock and timers go on together. Pass moves the time on,
 * while SetDevice changes the device's date alone, which the server's time doesn't follow.
 */
#include "engine/Time.h"
#include "foundation/Clock.h"
#include "foundation/TimerSystem.h"
#include "foundation/TimeStamp.h"

namespace {
struct TimeTest : testing::Test {
    // Members are destroyed in reverse order, so the time outlives the run. It starts ten seconds
    // before midnight, ahead of a leap day.
    GivenTime time{DateTime(2024, 2, 28, 23, 59, 50)};
    GameRun run;
    TimeTest() { Clock::Use(time); }
    std::int64_t Now() { return Clock::UtcNow().UnixSeconds(); }
    void Frames(int count) {
        for (int i = 0; i < count; ++i) {
            // The time passes first, so that the frame already sees the new moment.
            time.Pass(Time::Step);
            Scene::Instance().Frame();
        }
    }
};

TEST_F(TimeTest, DatesAsTextsAndNumbers) {
    const DateTime date(2024, 2, 29, 8, 5, 9);
    EXPECT_EQ(date.ToString(), "2024-02-29 08:05:09Z");
    EXPECT_EQ(date.UnixSeconds(), 1709193909);
    // Both count steps of 100 nanoseconds, file times from the year 1601 and ticks from the year
    // 1.
    EXPECT_EQ(date.FileTime(), 133536675090000000);
    EXPECT_EQ(date.Ticks(), 638447907090000000);
    EXPECT_EQ(DateTime().ToString(), "0001-01-01 00:00:00Z");
    EXPECT_EQ(DateTime::FromTicks(DateTime::MaxTicks).ToString(), "9999-12-31 23:59:59Z");
    // Seconds beyond the calendar end at its last moment instead of overflowing.
    EXPECT_EQ(DateTime::FromUnixSeconds(INT64_MAX), DateTime::FromTicks(DateTime::MaxTicks));
    // Part of a second before 1970 is rounded down to -1, not towards 0.
    EXPECT_EQ(DateTime::FromUnixMilliseconds(-1).UnixSeconds(), -1);

    // All six are the same moment: a text without a zone is taken as UTC, and 10:05:09 at +02:00
    // is 08:05:09.
    for (const char* text : {"2024-02-29 08:05:09Z", "2024-02-29T08:05:09", "2024-02-29T10:05:09+02:00",
                             "2024-02-29T08:05:09.000Z", "2/29/2024 8:05:09 AM", "2/29/2024 8:05:09 AM +00:00"})
        EXPECT_EQ(DateTime::Parse(text), date) << text;
    EXPECT_EQ(DateTime::Parse("2024-02-29"), date.Date());
    EXPECT_EQ(date.ToGeneralString(), "2/29/2024 8:05:09 AM");
    // On the clock of twelve hours noon is 12 PM and midnight 12 AM, so neither may be written as
    // 0.
    EXPECT_EQ(DateTime(2024, 2, 29, 12).ToGeneralString(), "2/29/2024 12:00:00 PM");
    EXPECT_EQ(date.Date().ToGeneralString(), "2/29/2024 12:00:00 AM");
    EXPECT_EQ(DateTime::Parse("2/29/2024 12:05:09 PM"), DateTime(2024, 2, 29, 12, 5, 9));
    // Among these are a leap day in a common year, hour 25, a sign left over after a full date,
    // and month 13.
    for (const char* text : {"", "tomorrow", "2023-02-29", "2024-02-29 25:00", "2024-02-29 08:05:09Z!", "13/1/2024"})
        EXPECT_FALSE(DateTime::Parse(text)) << text;
}

TEST_F(TimeTest, EachClockMeansSomethingElse) {
    time.localOffset = 7200;
    // Two hours are added, which leads into the next day; the text ends in Z although it is local
    // time.
    EXPECT_EQ(Clock::LocalNow().ToString(), "2024-02-29 01:59:50Z");
    EXPECT_EQ(Clock::ToUtc(Clock::LocalNow()), Clock::UtcNow());

    TimerSystem::Instance().InitSystem();
    int days = 0;
    TimerSystem::Instance().RefreshOnNextDay.Connect([&] { ++days; });
    // The device jumps a day ahead. QZDate follows it, but the server's time only moves by the 120
    // frames, or two seconds.
    time.SetDevice(Clock::UtcNow() + 86400.0);
    Frames(120);
    EXPECT_EQ(QZDate::UtcNow().Day(), 29);
    EXPECT_EQ(TimerSystem::ServerUtcNow().ToString(), "2024-02-28 23:59:52Z");
    EXPECT_EQ(days, 0);
    // Ten more seconds bring the server's time past midnight, and only that counts as a new day.
    Frames(600);
    EXPECT_EQ(days, 1);
}

TEST_F(TimeTest, TheServerIsAskedUntilItAnswers) {
    std::string trace, answer = "{}";
    TimerSystem::ServerAnswer.Answer([&] {
        trace += "?";
        return answer;
    });
    const auto ask = [&] { TimerSystem::TryExcuteWithServerUtc([&] { trace += "yes"; }, [&] { trace += "no"; }); };
    ask();
    // The first question is asked at once and repeated about every two seconds, so four fall into
    // the first six seconds.
    Frames(60 * 6);
    EXPECT_EQ(trace, "????");
    Frames(60 * 2);
    // The fifth question is the last, and only then is the failure told.
    EXPECT_EQ(trace, "?????no");
    trace.clear();
    ask();
    // After that failure a new call asks just once and tells the result at once.
    EXPECT_EQ(trace, "?no");
    ask();
    answer = R"({"result": "ok", "value": 1000})";
    ask();
    EXPECT_EQ(trace, "?no?no?yes");
    // The answer's value is in milliseconds, so 1000 is one second after the start of 1970.
    EXPECT_EQ(TimerSystem::ServerUtcNow(), DateTime(1970, 1, 1, 0, 0, 1));
}

TEST_F(TimeTest, TheGameTimeFollowsItsReference) {
    EXPECT_EQ(TimerService::UtcNow(), Clock::UtcNow());
    int heard = 0;
    // Only calls that report a time which isn't stale are counted.
    TimerService::OnGetServerTime->Connect([&](bool stale) { heard += !stale; });
    TimerService::MarkRemoteTimeDirty();
    // Marking the time dirty fetches a new one right away, so it is clean again when the call
    // returns.
    EXPECT_EQ(heard, 1);
    EXPECT_FALSE(TimerService::IsRemoteTimeDirty());
    for (const char* unreadable : {"", "soon", "12x"}) TimerService::OnGetCurrentServerUTCSuccess(unreadable);
    EXPECT_EQ(TimerService::UtcNow(), Clock::UtcNow());
    // The answer is in milliseconds and a minute ahead; from then on the game's time keeps that
    // lead over the clock. The unreadable answers before it changed nothing and weren't heard as
    // fresh.
    TimerService::OnGetCurrentServerUTCSuccess(std::to_string((Now() + 60) * 1000));
    EXPECT_EQ(TimerService::UtcNow(), Clock::UtcNow() + 60);
    EXPECT_EQ(heard, 2);
}

TEST_F(TimeTest, TimersCallOnceAndMayChangeTheirList) {
    TimerSystem& system = TimerSystem::Instance();
    std::string trace;
    system.AddTimer(0.f, [&] {
        trace += "a";
        system.AddTimer(0.f, [&] { trace += "b"; });
    });
    system.AddTimer(Clock::UtcNow() + 1, [&] { trace += "c"; });
    auto removed = system.AddTimer(0.5f, [&] { trace += "never"; });
    Object& panel = Scene::Instance().Create("panel");
    system.AddTimer(panel, 0.5f, [&] { trace += panel.Name(); });
    system.AddTimer(panel, Clock::UtcNow() + 1, [&] { trace += panel.Name(); });
    // A new timer joins the list only in the next frame, so until then it can't be removed.
    EXPECT_FALSE(system.RemoveTimer(removed));
    Frames(1);
    EXPECT_EQ(trace, "");
    // The first frame let the timers join without calling them. Now the removal works, but only
    // once.
    EXPECT_TRUE(system.RemoveTimer(removed));
    EXPECT_FALSE(system.RemoveTimer(removed));
    Frames(1);
    EXPECT_EQ(trace, "a");
    // Timers that belong to an object fall silent with it, whether they were given a delay or a
    // moment.
    Scene::Instance().DestroyNow(panel);
    Frames(70);
    EXPECT_EQ(trace, "abc");
    system.AddTimer(0.1f, [&] { trace += "never"; });
    Frames(1);
    system.AddTimer(0.1f, [&] { trace += "d"; });
    // Only the timer that has already joined is removed; d is still waiting to join and gets its
    // call.
    system.RemoveAllTimer();
    Frames(10);
    EXPECT_EQ(trace, "abcd");
}

TEST_F(TimeTest, StampsStayInTheCalendar) {
    // The 64-bit number is a moment counted from 1970, while a plain int counts from now. Moments
    // before 1970 or past the maximum become 0.
    EXPECT_EQ(TimeStamp(std::int64_t(-5)).GetTime(), 0u);
    EXPECT_EQ(TimeStamp(TimeStamp::DATE_MAX_VALUE + 1).GetTime(), 0u);
    EXPECT_EQ(TimeStamp(DateTime(1969, 12, 31)).GetTime(), 0u);
    time.SetDevice(DateTime(1970, 1, 1, 0, 0, 50));
    // 50 - 100 lies before 1970, so this is 0 as well.
    EXPECT_EQ(TimeStamp(-100).GetTime(), 0u);
    time.SetDevice(DateTime(2050, 1, 1));
    EXPECT_TRUE(TimeStamp::TimeZero().Done());
    // By 2050 more seconds have passed since 1970 than an int can hold, so the result stops at its
    // lowest value.
    EXPECT_EQ(TimeStamp::TimeZero().SecondsLeft(), INT32_MIN);
}

TEST_F(TimeTest, CountdownsAndAppointments) {
    TimeStamp stamp(10);
    EXPECT_EQ(stamp.SecondsLeft(), 10);
    // A stamp that is still ahead hasn't happened, however near it is.
    EXPECT_FALSE(stamp.HappenedWithin_Hours(1));
    time.Pass(10);
    EXPECT_TRUE(stamp.Done());
    time.Pass(7200);
    // Exactly two hours still count; one second more doesn't.
    EXPECT_TRUE(stamp.HappenedWithin_Hours(2));
    time.Pass(1);
    EXPECT_FALSE(stamp.HappenedWithin_Hours(2));

    struct Case {
        int late, cycles, next;
    };
    // Being due counts as the first cycle, and each full 180 seconds add one: 400 / 180 is 2, so 3
    // cycles, and the stamp moves on by 540 to the next time ahead. One that isn't due stays.
    for (const Case& c : {Case{-1, 0, 0}, {0, 1, 180}, {179, 1, 180}, {400, 3, 540}}) {
        TimeStamp due(-c.late);
        const std::uint64_t was = due.GetTime();
        EXPECT_EQ(due.Appointment_GetElapsedCycles(180, true), c.cycles) << c.late;
        EXPECT_EQ(due.GetTime() - was, std::uint64_t(c.next)) << c.late;
    }
    // A cycle of no length gives 0 instead of a division by zero.
    EXPECT_EQ(TimeStamp(-5).Appointment_GetElapsedCycles(0, true), 0);
    TimeStamp due(180);
    time.SetDevice(Clock::UtcNow() - 86400.0);
    // With the date a day back, the stamp would be 86580 seconds away. The call counts no cycle
    // but pulls it back to one cycle from now.
    EXPECT_EQ(due.Appointment_GetElapsedCycles(180, true), 0);
    EXPECT_EQ(due.SecondsLeft(), 180) << "the clock was set back";
}

TEST_F(TimeTest, CountdownsAsTexts) {
    struct Case {
        float seconds;
        const char *three, *two, *one, *padded;
    };
    // With fewer units the last one is raised by one unless it is the seconds: 3725 is 1h 3m with
    // two units and 2h with one. That also happens when nothing is left over, so 3600 gives 1h 1m.
    // The sign is dropped, and units of zero leave only their blanks.
    for (const Case& c : {Case{3725, "1h 2m 5s", "1h 3m", "2h", "1h 02m 05s"},
                          {3600, "1h  ", "1h 1m", "2h", "1h  "},
                          {125, "2m 5s", "2m 5s", "3m", "02m 05s"},
                          {-125, "2m 5s", "2m 5s", "3m", "02m 05s"},
                          {120, "2m ", "2m ", "3m", "02m "},
                          {45, "45s", "45s", "45s", "45s"},
                          {0, "", "", "", ""}}) {
        EXPECT_EQ(Timer::GetDisplayString(c.seconds, false, 3), c.three);
        EXPECT_EQ(Timer::GetDisplayString(c.seconds, false, 2), c.two);
        EXPECT_EQ(Timer::GetDisplayString(c.seconds, false, 1), c.one);
        EXPECT_EQ(Timer::GetDisplayString(c.seconds, true), c.padded);
    }
}

TEST_F(TimeTest, TimersStopAtTheirEndsAndDrawTheirLength) {
    Timer timer(10);
    // Three times 4 is more than 10, so the timer stops at 0; going back by 20 stops at its full
    // length.
    for (int i = 0; i < 3; ++i) timer.Update(4, true);
    EXPECT_EQ(timer.TimeLeft(), 0);
    timer.Update(-20, true);
    EXPECT_EQ(timer.TimeLeft(), 10);
    Timer drawn(RangeF(5, 6));
    const float first = drawn.OriginalTime();
    // A timer with a range draws a new length at each reset, its upper end left out.
    drawn.Reset();
    EXPECT_NE(drawn.OriginalTime(), first);
    EXPECT_TRUE(drawn.TimeLeft() >= 5 && drawn.TimeLeft() < 6);
}

TEST_F(TimeTest, DaysAndWeeksOfTheServer) {
    EXPECT_TRUE(DateTimeExtensions::IsToday(DateTime(2024, 2, 28)));
    EXPECT_FALSE(DateTimeExtensions::IsToday(DateTime(2023, 2, 28)));
    // Now is a Wednesday, and its week runs from Monday to this Sunday, so the next day is
    // outside.
    EXPECT_TRUE(DateTimeExtensions::IsWeek(DateTime(2024, 3, 3)));
    EXPECT_FALSE(DateTimeExtensions::IsWeek(DateTime(2024, 3, 4)));
    EXPECT_EQ(DateTimeExtensions::GetWeekOfYear(DateTime(2023, 1, 1)), 1); // a Sunday
    // Weeks begin on Monday, so a Sunday that opens the year is a first week by itself.
    EXPECT_EQ(DateTimeExtensions::GetWeekOfYear(DateTime(2023, 1, 2)), 2);
    // Halves go to the even number: 0.5 to 0 and 1.5 to 2.
    EXPECT_EQ(DateTimeExtensions::GetUTCTimestamp(DateTime(1970, 1, 1) + 0.5), 0);
    EXPECT_EQ(DateTimeExtensions::GetUTCTimestamp(DateTime(1970, 1, 1) + 1.5), 2);
}
} // namespace
