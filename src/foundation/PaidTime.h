#pragma once
#include "foundation/Clock.h"

// Time that the player has paid for, as a hired worker's or that of endless energy. It runs down by the seconds that
// have surely passed, so no clock that starts wrong ends it, and no more is ever left than there was when he got some
// last.
struct PaidTime {
    DateTime end; // as it was then
    double seconds = 0;

    double Left() { // below 0 when it is over
        const DateTime begun = end - seconds;
        if (begun > TimerService::UtcNow()) end = TimerService::Past(begun) + seconds; // by a clock that was ahead
        return seconds - TimerService::PassedSince(end - seconds);
    }
    DateTime End() { return TimerService::UtcNow() + Left(); }
    void Add(double more) {
        seconds = std::max(0., Left()) + more;
        end = TimerService::UtcNow() + seconds;
    }
};
