/*
 * Compares spans of time with the texts they are shown as. The forms are functions of one
 * signature, so a single table holds them all; they differ in their units, blanks and treatment of
 * zero units. The age of a save is measured against a given clock instead, which the test hands to
 * Clock first.
 */
#include "foundation/TimeText.h"
#include "foundation/Clock.h"
#include "foundation/Terms.h"
#include "QuietRun.h"

namespace {
constexpr int Minute = 60, Hour = 60 * Minute, Day = 24 * Hour;

TEST(TimeText, HasAFormForEachPlace) {
    const GameRun run;
    using Form = std::string (*)(double);
    struct Case {
        Form form;
        double seconds;
        const char* text;
    };
    using namespace TimeText;
    // GetFormatTime drops seconds from a day on, while the form with three units skips empty ones
    // and goes on to the next. Left shows only units that are neighbours, so 4 days and 43 minutes
    // are 4d, and below an hour it turns into minutes and seconds: 184 is 3:04.
    // GetFormatCountDownTime drops the sign and splits off days, whereas its variant for two lets
    // the hours grow: 360000 / 3600 = 100. FormatTimeSpanWithUnits has no days either.
    const Case cases[] = {
        {GetFormatTime, -5, "0s"},
        {GetFormatTime, 59, "59s"},
        {GetFormatTime, 5 * Minute + 3, "5m 3s"},
        {GetFormatTime, Hour, "1h "},
        {GetFormatTime, 2 * Hour + 5 * Minute + 3, "2h 5m "},
        {GetFormatTime, 2 * Hour + 3, "2h 3s"},
        {GetFormatTime, Day + 5 * Minute + 3, "1d 5m "},
        {GetFormatTime, Day + 3, "1d "},
        {GetFormatTime_BySecond_ThreeUnit, 0.5, "0s"},
        {GetFormatTime_BySecond_ThreeUnit, 90, "1m30s"},
        {GetFormatTime_BySecond_ThreeUnit, Day + 2 * Hour + 3 * Minute + 4, "1d2h3m"},
        {GetFormatTime_BySecond_ThreeUnit, Day + 3 * Minute + 4, "1d3m4s"},
        {GetFormatTime_BySecond_ThreeUnit, Day + 2 * Hour + 4, "1d2h4s"},
        {GetFormatTime_BySecond_TwoUnit, 45, " 45s"},
        {GetFormatTime_BySecond_TwoUnit, 2 * Hour + 5 * Minute + 3, " 2h 5m"},
        {GetFormatTime_BySecond_TwoUnit, Day + 5, "1d 5s"},
        {Left, Day + 2 * Hour + 5, "1d 2h"},
        {Left, 4 * Day + 43 * Minute, "4d"},
        {Left, Hour + 3, "1h"},
        {Left, Hour - 1, "59:59"},
        {Left, 184, "3:04"},
        {GetFormatCountDownTime, -3725, "01:02:05"},
        {GetFormatCountDownTime, 307, "00:05:07"},
        {GetFormatCountDownTime, Day - 1, "23:59:59"},
        {GetFormatCountDownTime, Day, "1d  00:00:00"},
        {GetFormatCountDownTime_Two, 307, "05:07"},
        {GetFormatCountDownTime_Two, Hour - 1, "59:59"},
        {GetFormatCountDownTime_Two, Hour, "01:00:00"},
        {GetFormatCountDownTime_Two, 360000, "100:00:00"},
        {FormatTimeSpan, -1, "0 s"},
        {FormatTimeSpan, 59, "59 s"},
        {FormatTimeSpan, Day + 5 * Minute, "1 d, 0 h"},
        {FormatTimeSpanWithUnits, Day + 30 * Minute, "24h 30m"},
        {FormatTimeSpanWithUnits, 61, "1m 1s"},
    };
    for (const Case& c : cases) EXPECT_EQ(c.form(c.seconds), c.text) << c.seconds;
    // The switch comes after the table, which expects the English letters.
    ScriptLocalization::SetLanguage("ru");
    EXPECT_EQ(GetFormatTime_BySecond_TwoUnit(Day + 23 * Hour), "1д 23ч");
}

TEST(TimeText, SaysHowOldASaveIs) {
    const GivenTime time(DateTime(2024, 5, 15, 12));
    const GameRun run;
    Clock::Use(time);
    // Ages are cut to whole units: 90 seconds are a minute, 2 hours and 1 minute are 2 hours, 26
    // hours are a day. A text without a zone is read as UTC.
    const std::pair<const char*, const char*> cases[] = {
        {"", ""},
        {"2024-05-15 12:00:30Z", "just now"}, // by a clock that is ahead
        {"2024-05-15 11:59:30Z", "just now"},
        {"2024-05-15T11:58:30Z", "a minute ago"},
        {"2024-05-15 09:59:00", "2 hours ago"},
        {"2024-05-14 10:00:00Z", "a day ago"},
    };
    for (const auto& [saved, text] : cases) EXPECT_EQ(TimeText::GetLastSaveString(saved), text) << saved;
}
} // namespace
