/*
 * Converts between a count of 100-nanosecond ticks since year 1 and dates, Unix times, file times
 * and texts. std::chrono counts its days from 1970, so UnixEpochTicks is added or taken off on
 * each way between the two. Parse lets a Scanner eat the text from its front into a Written,
 * checks the ranges, and only then makes a moment. Whatever is made here ends in FromTicks, which
 * holds it within the calendar.
 */
#include "foundation/DateTime.h"
#include <array>
#include <chrono>

namespace {
// Division in C++ cuts towards zero, which would put moments before 1970 one unit too late. A
// negative remainder takes one off: -1 by 86400 gives -1, while -86400 gives exactly -1 too. The
// divisor must be above 0.
constexpr std::int64_t Floor(std::int64_t value, std::int64_t by) {
    return value / by - (value % by < 0);
}
std::int64_t TicksOfDate(std::chrono::year_month_day date) {
    return std::chrono::sys_days(date).time_since_epoch().count() * DateTime::TicksPerDay + DateTime::UnixEpochTicks;
}
// Pads with zeros in front and never shortens: 5 at width 2 is "05". The comparison keeps the
// unsigned difference from wrapping when the number is longer than the width.
std::string Digits(int value, std::size_t width) {
    std::string text = std::to_string(value);
    return std::string(width > text.size() ? width - text.size() : 0, '0') + text;
}

// Takes a text apart from its front.
struct Scanner {
    std::string_view rest;
    // Nothing is consumed unless it matches, so callers can try one form after another.
    bool Take(char c) {
        if (rest.empty() || rest[0] != c) return false;
        rest.remove_prefix(1);
        return true;
    }
    bool TakeWord(std::string_view word) {
        if (!rest.starts_with(word)) return false;
        rest.remove_prefix(word.size());
        return true;
    }
    void SkipBlanks() {
        while (Take(' ')) {}
    }
    // Stops after the given count of digits and leaves the others in place: "20240" read with 4
    // gives 2024 and leaves "0". No digit at all is none, not 0.
    std::optional<int> Number(std::size_t most) {
        int value = 0;
        std::size_t count = 0;
        for (; count < most && !rest.empty() && rest[0] >= '0' && rest[0] <= '9'; ++count) {
            value = value * 10 + (rest[0] - '0');
            rest.remove_prefix(1);
        }
        return count ? std::optional(value) : std::nullopt;
    }
};

// Raw parts, unchecked until Parse looks at them. The fraction is in ticks, the offset in seconds.
struct Written {
    int year = 0, month = 0, day = 0, hour = 0, minute = 0, second = 0;
    std::int64_t fraction = 0, offset = 0;
};

// The sign behind the first number decides the order: "/" means month, day, year, and "-" means
// year, month, day. The same sign must follow the second number. Years are taken as they stand, so
// "1/31/24" is the year 24.
bool ReadDate(Scanner& text, Written& to) {
    const auto first = text.Number(4);
    if (!first) return false;
    const bool american = text.Take('/');
    if (!american && !text.Take('-')) return false;
    const auto second = text.Number(2);
    if (!second || !text.Take(american ? '/' : '-')) return false;
    const auto third = text.Number(american ? 4 : 2);
    if (!third) return false;
    if (american)
        to.month = *first, to.day = *second, to.year = *third;
    else
        to.year = *first, to.month = *second, to.day = *third;
    return true;
}
bool ReadTime(Scanner& text, Written& to) {
    const auto hour = text.Number(2);
    if (!hour || !text.Take(':')) return false;
    const auto minute = text.Number(2);
    if (!minute) return false;
    to.hour = *hour, to.minute = *minute;
    if (text.Take(':')) {
        const auto second = text.Number(2);
        if (!second) return false;
        to.second = *second;
        // The first digit is worth 1,000,000 ticks and each further one a tenth of that: ".25"
        // gives 2,500,000. From the eighth digit on the worth is 0, so they are consumed without
        // effect.
        if (text.Take('.'))
            for (std::int64_t worth = DateTime::TicksPerSecond / 10; auto digit = text.Number(1); worth /= 10)
                to.fraction += *digit * worth;
    }
    text.SkipBlanks();
    const bool afternoon = text.TakeWord("PM");
    if (afternoon || text.TakeWord("AM")) {
        // Must come before the remainder below, which would turn 13 PM into 1 PM. 12 AM becomes 0,
        // 12 PM stays 12, and 1 PM becomes 13.
        if (to.hour < 1 || to.hour > 12) return false;
        to.hour = to.hour % 12 + (afternoon ? 12 : 0);
    }
    return true;
}
bool ReadOffset(Scanner& text, Written& to) {
    text.SkipBlanks();
    if (text.Take('Z')) return true;
    const bool minus = text.Take('-');
    // Without a sign the time counts as UTC; whatever else stands there is left for Parse to
    // refuse.
    if (!minus && !text.Take('+')) return true;
    const auto hours = text.Number(2);
    if (!hours) return false;
    text.Take(':');
    // Colon and minutes may be missing: "+02:00" and "+02" both give 7200, "-0330" gives -12600.
    to.offset = (minus ? -60 : 60) * (*hours * 60 + text.Number(2).value_or(0));
    return true;
}
} // namespace

// Ranges aren't checked: hour 24 runs on into the next day, and the month must be from 1 to 12.
// Parse checks before it comes here.
DateTime::DateTime(int year, int month, int day, int hour, int minute, int second)
    : DateTime(FromTicks(TicksOfDate(std::chrono::year(year) / month / day) +
                         (hour * 3600LL + minute * 60 + second) * TicksPerSecond)) {}

DateTime DateTime::FromUnixSeconds(std::int64_t seconds) {
    // Cut before multiplying, as a large number of seconds would overflow 64 bits in ticks. The
    // bound is the length of the whole calendar, so it still reaches past both ends and FromTicks
    // does the exact cut.
    constexpr std::int64_t most = MaxTicks / TicksPerSecond;
    return FromTicks(std::clamp(seconds, -most, most) * TicksPerSecond + UnixEpochTicks);
}
DateTime DateTime::FromUnixMilliseconds(std::int64_t milliseconds) {
    constexpr std::int64_t most = MaxTicks / (TicksPerSecond / 1000);
    return FromTicks(std::clamp(milliseconds, -most, most) * (TicksPerSecond / 1000) + UnixEpochTicks);
}
DateTime DateTime::FromFileTime(std::int64_t ticks) {
    return FromTicks(std::clamp(ticks, -FileEpochTicks, MaxTicks) + FileEpochTicks);
}
std::int64_t DateTime::UnixSeconds() const {
    return Floor(ticks - UnixEpochTicks, TicksPerSecond);
}
std::int64_t DateTime::UnixMilliseconds() const {
    return Floor(ticks - UnixEpochTicks, TicksPerSecond / 1000);
}

std::optional<DateTime> DateTime::Parse(std::string_view text) {
    Scanner scanner{text};
    Written written;
    scanner.SkipBlanks();
    if (!ReadDate(scanner, written)) return {};
    const bool hasTime = scanner.Take('T') || scanner.Take(' ');
    scanner.SkipBlanks();
    // A blank or "T" with nothing behind it still counts as a date alone.
    if (hasTime && !scanner.rest.empty() && (!ReadTime(scanner, written) || !ReadOffset(scanner, written))) return {};
    scanner.SkipBlanks();
    const auto date = std::chrono::year(written.year) / written.month / written.day;
    // Text left over refuses the whole. date.ok() turns down days like February 30, and year 0
    // needs its own check because std::chrono knows it but ticks begin at year 1.
    if (!scanner.rest.empty() || !date.ok() || written.year < 1 || written.hour > 23 || written.minute > 59 ||
        written.second > 59)
        return {};
    DateTime made(written.year, written.month, written.day, written.hour, written.minute, written.second);
    // Local time ahead of UTC has to go back: 08:05 at "+02:00" becomes 06:05.
    return FromTicks(made.ticks + written.fraction - written.offset * TicksPerSecond);
}

DateTime::Parts DateTime::Split() const {
    const std::chrono::year_month_day date{
        std::chrono::sys_days(std::chrono::days(Floor(ticks - UnixEpochTicks, TicksPerDay)))};
    return {int(date.year()), int(unsigned(date.month())), int(unsigned(date.day()))};
}
int DateTime::DayOfYear() const {
    return int((ticks - TicksOfDate(std::chrono::year(Year()) / 1 / 1)) / TicksPerDay) + 1;
}

std::string DateTime::ToDateString() const {
    const Parts date = Split();
    return Digits(date.year, 4) + "-" + Digits(date.month, 2) + "-" + Digits(date.day, 2);
}
std::string DateTime::ToString() const {
    return ToDateString() + " " + Digits(Hour(), 2) + ":" + Digits(Minute(), 2) + ":" + Digits(Second(), 2) + "Z";
}
std::string DateTime::ToGeneralString() const {
    const Parts date = Split();
    // Hour 0 gives 11 % 12 + 1 = 12, hour 12 gives 12, and hour 13 gives 1.
    return std::to_string(date.month) + "/" + std::to_string(date.day) + "/" + std::to_string(date.year) + " " +
           std::to_string((Hour() + 11) % 12 + 1) + ":" + Digits(Minute(), 2) + ":" + Digits(Second(), 2) +
           (Hour() < 12 ? " AM" : " PM");
}

DateTime DateTime::operator+(double seconds) const {
    // The cut comes before rounding, since llround has no defined result for what 64 bits can't
    // hold. Even the largest sum of ticks then fits.
    const double most = double(MaxTicks) / TicksPerSecond;
    return FromTicks(ticks + std::llround(std::clamp(seconds, -most, most) * TicksPerSecond));
}
