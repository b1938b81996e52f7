#pragma once
#include "foundation/Clock.h"

// How often something happened today; a new day begins at 0. Whatever is given once a day, or so many times, asks it:
//     const DayCounter films{"lottery_films"};
//     if (films.Count() < 3) films.Add();
// It is saved with the player under its key. The day is that of the clock, in UTC.
class DayCounter {
public:
    explicit DayCounter(std::string key, DateTime (*clock)() = TimerService::UtcNow)
        : key(std::move(key)), clock(clock) {}
    int Count() const;
    void Add(int times = 1) const;
    // True for the first one who asks today.
    bool Once() const;
    DateTime NextDay() const { return clock().Date() + 86400; }

private:
    std::string key;
    DateTime (*clock)();
};
