/*
 * Turns a month into a season: December gives (4 + 3) % 4 = 3, WINTER.
 */
#include "definitions/Season.h"
#include "foundation/Clock.h"

Season GetSeason(DateTime utc) {
    return Season((utc.Month() / 3 + 3) % 4);
}
Season GetSeason() {
    TimerService::AssertTimeUnDirty();
    return GetSeason(TimerService::UtcNow());
}
