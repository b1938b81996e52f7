#pragma once
#include "foundation/DateTime.h"
#include "foundation/Range.h"

// A moment that is saved: whole seconds since 1970, by the game's time. It says how long it is until then, and
// serves as the appointment of things that refill one by one.
class TimeStamp {
public:
    static constexpr std::uint64_t k_SECONDS_IN_WEEK = 604800, k_SECONDS_IN_DAY = 86400, k_SECONDS_IN_HOUR = 3600;
    static constexpr std::uint64_t DATE_MAX_VALUE = 253402300800; // the end of the year 9999

    TimeStamp() { SetToNow(); }
    explicit TimeStamp(std::int32_t secondsFromNow) { ResetTo(secondsFromNow); }
    // A moment outside of the calendar becomes 0.
    explicit TimeStamp(std::int64_t seconds) : seconds(seconds < 0 ? 0 : Valid(std::uint64_t(seconds))) {}
    explicit TimeStamp(std::uint64_t seconds) : seconds(Valid(seconds)) {}
    explicit TimeStamp(DateTime utc) : TimeStamp(utc.UnixSeconds()) {}
    static TimeStamp Current() { return {}; }
    static TimeStamp TimeZero() { return TimeStamp(std::uint64_t(0)); }

    void SetToNow();
    void SetToTime(std::uint64_t to) { seconds = Valid(to); }
    void ResetTo(std::int32_t secondsFromNow);
    std::uint64_t GetTime() const { return seconds; }
    auto operator<=>(const TimeStamp&) const = default;

    // Below 0 once it is past; more than an int can hold becomes the most it can.
    std::int32_t SecondsLeft() const;
    static std::int32_t GetElapsedSecondsSince(const TimeStamp& then);
    bool Going() const { return SecondsLeft() > 0; }
    bool Done() const { return !Going(); }
    bool InTwoTime(const TimeStamp& min, const TimeStamp& max) const { return min < *this && *this < max; }

    // How many units came due, one each cycle, the first at this moment itself.
    int Appointment_GetElapsedCycles(int cycleSeconds, bool makeTimerCurrent);
    // Moves a past appointment on to its next one after now.
    void Appointment_MakeCurrent(int cycleSeconds);

    std::string GetDisplayStringOfCountdown(bool addLeadingZeros, int numberOfSignificantSections) const;
    DateTime ConvertUtcTime() const;
    bool IsToday() const; // in UTC
    bool IsToday(DateTime today) const { return ConvertUtcTime().Date() == today.Date(); }

    // In a saved stream: the format, then the seconds. Format 0 has none.
    template <class Archive> void Fields(Archive& archive) {
        const bool hasSeconds = archive.Version(std::uint8_t(1)) != 0;
        if constexpr (Archive::Reads) seconds = 0;
        if (hasSeconds) archive(seconds);
        if constexpr (Archive::Reads) seconds = Valid(seconds);
    }

    // ---- Nothing uses these yet
    std::int32_t Appointment_SecondsUntil() const { return SecondsLeft(); }
    bool HappenedWithin_Hours(int hours) const;
    bool HappenedWithin_Days(int days) const { return HappenedWithin_Hours(days * 24); }
    DateTime ConvertLocalTime() const;
    int DaysToNow() const;
    int SecondsToNow() const { return GetElapsedSecondsSince(*this); }

private:
    static constexpr std::uint64_t Valid(std::uint64_t seconds) { return seconds > DATE_MAX_VALUE ? 0 : seconds; }
    std::uint64_t seconds = 0;
};

// Seconds that its owner counts down, frame by frame. With a range, each new start draws a new length.
class Timer {
public:
    static constexpr float k_defaultTimerTime = 1;
    explicit Timer(float seconds = k_defaultTimerTime) { Set(seconds); }
    Timer(float hours, float minutes, float seconds) : Timer(GetSeconds(hours, minutes, seconds)) {}
    explicit Timer(RangeF range) : range(range) { Reset(); }

    float TimeLeft() const { return left; }
    bool Done() const { return left <= 0; }
    bool Going() const { return left > 0; }
    float PercentElapsed() const { return (length - left) / length; }
    float PercentLeft() const { return left / length; }

    void Set(float seconds) { length = left = seconds; }
    void Set(const RangeF& once) { Set(once.Random()); }
    // Clamped, it stops at its two ends.
    void Update(float delta, bool clamp = false);
    bool IsUpdateDone(float delta);
    void TimeTravelTo(float seconds) { left = seconds; }
    void Reset();

    static float GetSeconds(float hours, float minutes, float seconds) { return hours * 3600 + minutes * 60 + seconds; }
    std::string GetDisplayString(int numberOfSignificantSections = 3) const {
        return GetDisplayString(left, false, numberOfSignificantSections);
    }
    // "1h 2m 5s", "1h 3m" or "2h": with fewer sections the last one counts what has begun.
    static std::string GetDisplayString(float totalSeconds, bool addLeadingZeros, int numberOfSignificantSections = 3);

    // ---- Nothing uses these yet
    float OriginalTime() const { return length; }
    void SetOriginalTime(float seconds);
    void AddTime(float delta) { left += delta; }
    void SubTime(float delta) { left -= delta; }
    void ResetToPercent(float percentLeft) { left = length * percentLeft; }
    void Invert() { left = length - left; }
    TimeStamp GetStamp() const { return TimeStamp(std::int32_t(left)); }

private:
    float left = 0, length = 0;
    std::optional<RangeF> range;
};

// Days as the server counts them.
class DateTimeExtensions {
public:
    static bool IsToday(DateTime time);
    static bool IsWeek(DateTime time);

    // ---- Nothing uses these yet
    static std::int64_t GetUTCTimestamp(DateTime time, bool second = true); // rounded, a half to the even one
    static bool IsYear(DateTime time);
    // Weeks begin on Monday; January 1 lies in the first.
    static int GetWeekOfYear(DateTime time);
};
// Whether it is past by a clock that was checked: false while the game's time is stale. Nothing uses it yet.
bool IsServerTimeDone(const TimeStamp& stamp);
