/*
 * Splits a number of seconds into days, hours, minutes and seconds and writes them in several
 * forms. Span does the splitting, without the sign; each form then picks the units it shows. The
 * unit words come through Say, so they follow the language chosen at the time of the call. The
 * examples below use 93784 seconds, which are 1 day, 2 hours, 3 minutes and 4 seconds, and 86580,
 * a day and 3 minutes.
 */
#include "foundation/TimeText.h"
#include "foundation/Clock.h"
#include "foundation/Terms.h"

namespace {
struct Span {
    explicit Span(double seconds) : seconds(seconds), total(std::int64_t(std::abs(seconds))) {}
    double seconds;
    std::int64_t total; // whole ones, without the sign
    std::int64_t Days() const { return total / 86400; }
    std::int64_t Hours() const { return total / 3600 % 24; }
    std::int64_t Minutes() const { return total / 60 % 60; }
    std::int64_t Seconds() const { return total % 60; }
    // Looks at the signed value, so a negative time counts as nothing although total is positive.
    bool Nothing() const { return seconds < 1; }
};

std::string Two(std::int64_t number) {
    return (number < 10 ? "0" : "") + Text::Of(number);
}
// "02:03:04", and with so many hours as there are "25:03:04".
std::string ClockOf(std::int64_t hours, const Span& span) {
    return Two(hours) + ":" + Two(span.Minutes()) + ":" + Two(span.Seconds());
}

// "3h", in the letters of the player's language.
std::string Short(std::int64_t number, const char* unit) {
    // Blanks around the translated unit are cut, so callers set their own; GetFormatTime keeps
    // them.
    return Text::Of(number).append(Text::Trim(Say(std::string("UI/Time/") + unit)));
}

// How saves tell their age.
std::string Ago(const char* unit, std::int64_t count) {
    const std::string term = std::string("Script/CloudSave_LastSave_") + unit;
    // The singular gets no number, the plural gets it as {0}.
    return count == 1 ? Say(term + "_Singular") : Say(term + "_Plural", count);
}
} // namespace

std::string TimeText::GetFormatTime(double seconds) {
    const Span span(seconds);
    const auto part = [](std::int64_t number, const char* unit) {
        return Text::Of(number) + Say(std::string("UI/Time/") + unit);
    };
    if (span.Nothing()) return part(0, "Second");
    std::string text;
    int parts = 0;
    const auto add = [&](std::int64_t number, const char* unit) {
        // A zero takes up no place: 86580 shows the day and the 3 minutes.
        if (number == 0 || parts == 2) return;
        text += part(number, unit);
        ++parts;
    };
    add(span.Days(), "Day");
    add(span.Hours(), "Hour");
    add(span.Minutes(), "Minute");
    // With days the seconds are dropped even if a place is free: 86404 shows just the day.
    if (span.Days() == 0) add(span.Seconds(), "Second");
    return text;
}

std::string TimeText::GetFormatTime_BySecond_ThreeUnit(double seconds) {
    const Span span(seconds);
    if (span.Nothing()) return Short(0, "Second");
    std::string text;
    const auto add = [&](std::int64_t number, const char* unit) {
        if (number != 0) text += Short(number, unit);
    };
    add(span.Days(), "Day");
    add(span.Hours(), "Hour");
    add(span.Minutes(), "Minute");
    // Seconds come in when a larger unit is missing, which holds the text to three: 93784 ends
    // with its minutes, 86584 with 4 seconds.
    if (span.Days() == 0 || span.Hours() == 0 || span.Minutes() == 0) add(span.Seconds(), "Second");
    return text;
}
std::string TimeText::GetFormatTime_BySecond_TwoUnit(double seconds) {
    const Span span(seconds);
    if (span.Nothing()) return Short(0, "Second");
    std::string text = span.Days() ? Short(span.Days(), "Day") : "";
    int parts = span.Days() ? 1 : 0;
    // parts++ runs just for numbers other than 0, and a day has already taken one place, so 93784
    // stops after the hours.
    for (const auto& [number, unit] :
         {std::pair(span.Hours(), "Hour"), {span.Minutes(), "Minute"}, {span.Seconds(), "Second"}})
        if (number != 0 && parts++ < 2) text += " " + Short(number, unit);
    return text;
}

std::string TimeText::Left(double seconds) {
    const Span span(seconds);
    if (span.total < 3600) return Text::Of(span.Minutes()) + ":" + Two(span.Seconds());
    // Cutting to whole hours or minutes keeps a smaller unit from filling a free place: 86580
    // becomes 86400 and shows "1d", not "1d 3m".
    const int least = span.Days() > 0 ? 3600 : 60; // nobody counts days and minutes
    return std::string(Text::Trim(GetFormatTime_BySecond_TwoUnit(double(span.total / least * least))));
}

std::string TimeText::GetFormatCountDownTime(double seconds) {
    const Span span(seconds);
    return (seconds < 86400 ? "" : Short(span.Days(), "Day") + "  ") + ClockOf(span.Hours(), span);
}
std::string TimeText::GetFormatCountDownTime_Two(double seconds) {
    const Span span(seconds);
    if (seconds < 3600) return Two(span.Minutes()) + ":" + Two(span.Seconds());
    // Hours come from the total here, not modulo 24, so 93784 shows 26.
    return ClockOf(span.total / 3600, span);
}

std::string TimeText::FormatTimeSpan(double seconds) {
    const Span span(std::max(0.0, seconds));
    const std::pair<std::int64_t, const char*> units[] = {
        {span.Days(), "Day"}, {span.Hours(), "Hour"}, {span.Minutes(), "Minute"}, {span.Seconds(), "Second"}};
    const auto write = [](const auto& unit) {
        return Say(std::string("Script/Time_") + unit.second + "_Plural", unit.first);
    };
    // Stops before the seconds so that units[i + 1] stays inside the array. The neighbour is
    // written even at 0: 86580 gives 1 day and 0 hours.
    for (std::size_t i = 0; i < 3; ++i)
        if (units[i].first > 0) return write(units[i]) + ", " + write(units[i + 1]);
    return write(units[3]);
}
std::string TimeText::FormatTimeSpanWithUnits(double seconds) {
    const Span span(std::max(0.0, seconds));
    const auto write = [](std::int64_t number, const char* unit) {
        return Say(std::string("Script/Time_") + unit + "_Unit", number);
    };
    if (span.total >= 3600) return write(span.total / 3600, "Hour") + " " + write(span.Minutes(), "Minute");
    const std::string last = write(span.Seconds(), "Second");
    return span.Minutes() > 0 ? write(span.Minutes(), "Minute") + " " + last : last;
}

std::string TimeText::GetLastSaveString(std::string_view serverTime) {
    if (serverTime.empty()) return {};
    // A time that can't be read counts as 1970, so it shows as many days ago. One ahead of the
    // clock is raised to 0 below and reads as just now.
    const DateTime saved = DateTime::Parse(serverTime).value_or(DateTime::FromUnixSeconds(0));
    const Span span(std::max(0.0, TimerService::UtcNow() - saved));
    if (span.Days() > 0) return Ago("Days", span.Days());
    if (span.Hours() > 0) return Ago("Hours", span.Hours());
    if (span.Minutes() > 0) return Ago("Minutes", span.Minutes());
    return Say("Script/CloudSave_LastSave_JustNow");
}
