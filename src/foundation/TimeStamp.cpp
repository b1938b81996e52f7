/*
 * Compares saved moments with the game's clock, counts timers down and writes what is left as
 * text. A TimeStamp holds an absolute second and asks Now() afresh for how long is left, while a
 * Timer moves when its owner tells it to. Differences are taken in signed 64 bits and saturated at
 * the end, because the stored seconds are unsigned and would wrap for past moments.
 */
#include "foundation/TimeStamp.h"
#include "engine/Log.h"
#include "foundation/Clock.h"

namespace {
std::int64_t Now() {
    return TimerService::UtcNow().UnixSeconds();
}
std::int32_t Saturated(std::int64_t value) {
    return std::int32_t(std::clamp<std::int64_t>(value, INT32_MIN, INT32_MAX));
}
} // namespace

void TimeStamp::SetToNow() {
    *this = TimeStamp(Now());
}
// The 64-bit sum picks the constructor for an absolute moment. A 32-bit one would pick the
// constructor for seconds from now, which calls this method again.
void TimeStamp::ResetTo(std::int32_t secondsFromNow) {
    *this = TimeStamp(Now() + secondsFromNow);
}

std::int32_t TimeStamp::SecondsLeft() const {
    return Saturated(std::int64_t(seconds) - Now());
}
std::int32_t TimeStamp::GetElapsedSecondsSince(const TimeStamp& then) {
    return Saturated(Now() - std::int64_t(then.seconds));
}
bool TimeStamp::HappenedWithin_Hours(int hours) const {
    const std::int64_t ago = Now() - std::int64_t(seconds);
    return ago >= 0 && ago <= std::int64_t(hours) * 3600;
}

// With a cycle of 60 and 130 seconds past, 130 / 60 + 1 makes 3 units. Made current, the stamp
// moves to 60 - 130 % 60 = 50 seconds from now, which keeps the rhythm. Without makeTimerCurrent a
// past stamp stays, and the same units are counted again next time.
int TimeStamp::Appointment_GetElapsedCycles(int cycleSeconds, bool makeTimerCurrent) {
    const std::int64_t late = Now() - std::int64_t(seconds);
    if (cycleSeconds == 0) return 0;
    // Nothing is farther away than one cycle, unless it was saved by a wrong clock.
    if (makeTimerCurrent && late < -cycleSeconds) ResetTo(cycleSeconds);
    if (late < 0) return 0;
    if (makeTimerCurrent) Appointment_MakeCurrent(cycleSeconds);
    return Saturated(late / cycleSeconds + 1);
}
void TimeStamp::Appointment_MakeCurrent(int cycleSeconds) {
    const std::int64_t now = Now(), late = now - std::int64_t(seconds);
    if (cycleSeconds != 0 && late >= 0) *this = TimeStamp(now + cycleSeconds - late % cycleSeconds);
}

std::string TimeStamp::GetDisplayStringOfCountdown(bool addLeadingZeros, int numberOfSignificantSections) const {
    return Timer::GetDisplayString(float(SecondsLeft()), addLeadingZeros, numberOfSignificantSections);
}
DateTime TimeStamp::ConvertUtcTime() const {
    // Valid() lets DATE_MAX_VALUE itself through, but that is already the first second of the year
    // 10000.
    if (seconds < DATE_MAX_VALUE) return DateTime::FromUnixSeconds(std::int64_t(seconds));
    Log::Error("[ConvertUtcTime] error,m_timestamp:" + std::to_string(seconds));
    return {};
}
DateTime TimeStamp::ConvertLocalTime() const {
    return Clock::LocalNow() + SecondsLeft();
}
bool TimeStamp::IsToday() const {
    return TimerService::IsToday(ConvertUtcTime());
}
int TimeStamp::DaysToNow() const {
    return int((TimerService::UtcNow() - ConvertUtcTime()) / k_SECONDS_IN_DAY);
}

void Timer::SetOriginalTime(float seconds) {
    length = seconds;
    left = std::min(left, length);
}
void Timer::Update(float delta, bool clamp) {
    left -= delta;
    // The sign of delta picks the end: counting down stops at 0, a negative delta stops at the
    // full length.
    if (clamp) left = delta > 0 ? std::max(left, 0.f) : std::min(left, length);
}
bool Timer::IsUpdateDone(float delta) {
    Update(delta);
    return Done();
}
void Timer::Reset() {
    if (range) length = range->Random();
    left = length;
}

std::string Timer::GetDisplayString(float totalSeconds, bool addLeadingZeros, int numberOfSignificantSections) {
    const int sections = numberOfSignificantSections;
    if (sections < 1 || sections > 3)
        Log::Error("Timer.GetDisplayString() only handles 1-3 significant sections. You are asking for: " +
                   std::to_string(sections));
    const std::int64_t total = std::abs(std::int64_t(totalSeconds));
    const std::int64_t hours = total / 3600, minutes = total / 60 % 60, seconds = total % 60;
    auto padded = [&](std::int64_t value, const char* unit) {
        return (addLeadingZeros && value < 10 ? "0" : "") + std::to_string(value) + unit;
    };
    // A zero is left out, so a total below one second gives an empty text.
    auto part = [&](std::int64_t value, const char* unit) { return value ? padded(value, unit) : ""; };

    if (hours) {
        if (sections == 1) return std::to_string(hours + 1) + "h";
        const std::string start = std::to_string(hours) + "h ";
        return start + (sections == 2 ? padded(minutes + 1, "m") : part(minutes, "m") + " " + part(seconds, "s"));
    }
    if (minutes) return sections == 1 ? padded(minutes + 1, "m") : part(minutes, "m") + " " + part(seconds, "s");
    return part(seconds, "s");
}

bool IsServerTimeDone(const TimeStamp& stamp) {
    return !TimerService::IsRemoteTimeDirty() && stamp.Done();
}

std::int64_t DateTimeExtensions::GetUTCTimestamp(DateTime time, bool second) {
    const std::int64_t ticks = time.Ticks() - DateTime::UnixEpochTicks;
    const std::int64_t unit = second ? DateTime::TicksPerSecond : DateTime::TicksPerSecond / 1000;
    const std::int64_t whole = (second ? time.UnixSeconds() : time.UnixMilliseconds()), rest = ticks - whole * unit;
    // 2.5 seconds leave a half on the even 2 and stay 2; 3.5 go from the odd 3 to 4.
    return whole + (rest * 2 > unit || (rest * 2 == unit && whole % 2 != 0));
}
bool DateTimeExtensions::IsYear(DateTime time) {
    return time.Year() == TimerService::UtcNow().Year();
}
bool DateTimeExtensions::IsToday(DateTime time) {
    return TimerService::IsToday(time);
}
bool DateTimeExtensions::IsWeek(DateTime time) {
    // Week numbers repeat each year, so the year must match too; a week across New Year counts as
    // two.
    return IsYear(time) && GetWeekOfYear(time) == GetWeekOfYear(TimerService::UtcNow());
}
int DateTimeExtensions::GetWeekOfYear(DateTime time) {
    const int day = time.DayOfYear() - 1;
    const int firstWeekday = (DateTime(time.Year(), 1, 1).DayOfWeek() + 6) % 7; // Monday is 0
    // In a year that begins on a Sunday firstWeekday is 6, so January 2 gives (1 + 6) / 7 + 1 = 2.
    return (day + firstWeekday) / 7 + 1;
}
