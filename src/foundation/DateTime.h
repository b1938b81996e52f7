#pragma once
#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// A moment of the calendar, from year 1 to 9999, to 100 nanoseconds. It is UTC, except where a name says local.
class DateTime {
public:
    static constexpr std::int64_t TicksPerSecond = 10'000'000, TicksPerDay = 86400 * TicksPerSecond;
    static constexpr std::int64_t UnixEpochTicks = 719162 * TicksPerDay, FileEpochTicks = 584388 * TicksPerDay;
    static constexpr std::int64_t MaxTicks = 3652059 * TicksPerDay - 1;

    // The first moment that there is; it also stands for "none".
    constexpr DateTime() = default;
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);
    // Ticks are 100 nanoseconds since year 1. What lies outside of the calendar becomes its nearest end.
    static constexpr DateTime FromTicks(std::int64_t ticks) {
        DateTime made;
        made.ticks = ticks < 0 ? 0 : ticks > MaxTicks ? MaxTicks : ticks;
        return made;
    }
    static DateTime FromUnixSeconds(std::int64_t seconds);
    static DateTime FromUnixMilliseconds(std::int64_t milliseconds);
    static DateTime FromFileTime(std::int64_t ticks); // since 1601
    // "2024-01-31 08:05:00Z", also with "T" between, with a fraction, an offset like "+02:00", or the date alone;
    // and "1/31/2024 8:05:00 AM".
    static std::optional<DateTime> Parse(std::string_view text);

    std::int64_t Ticks() const { return ticks; }
    std::int64_t UnixSeconds() const; // rounded down
    std::int64_t UnixMilliseconds() const;
    std::int64_t FileTime() const { return ticks - FileEpochTicks; }

    int Year() const { return Split().year; }
    int Month() const { return Split().month; }
    int Day() const { return Split().day; }
    int Hour() const { return int(ticks / TicksPerSecond / 3600 % 24); }
    int Minute() const { return int(ticks / TicksPerSecond / 60 % 60); }
    int Second() const { return int(ticks / TicksPerSecond % 60); }
    int DayOfWeek() const { return int((ticks / TicksPerDay + 1) % 7); } // Sunday is 0
    int DayOfYear() const;                                               // January 1 is 1
    // Midnight of the same day.
    DateTime Date() const { return FromTicks(ticks - ticks % TicksPerDay); }

    std::string ToString() const;        // "2024-01-31 08:05:00Z": how moments are saved as texts
    std::string ToDateString() const;    // "2024-01-31"
    std::string ToGeneralString() const; // "1/31/2024 8:05:00 AM": how some features save theirs

    auto operator<=>(const DateTime&) const = default;
    DateTime operator+(double seconds) const;
    DateTime operator-(double seconds) const { return *this + -seconds; }
    double operator-(DateTime earlier) const { return double(ticks - earlier.ticks) / TicksPerSecond; }

private:
    struct Parts {
        int year, month, day;
    };
    Parts Split() const;
    std::int64_t ticks = 0;
};
