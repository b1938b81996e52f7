/*
 * Keeps a count and its day together in one text, so nothing has to reset it: with another day in
 * it the text counts as 0, and the next Add writes over it.
 */
#include "persistence/DayCounter.h"
#include "engine/Text.h"
#include "foundation/Clock.h"
#include "foundation/Convert.h"
#include "persistence/Prefs.h"

// "2024-05-15 3"
int DayCounter::Count() const {
    const std::string saved = PlayerDataPrefs::Instance().GetString(key);
    const auto parts = Text::Split(saved, ' ');
    const auto day = parts.size() == 2 ? DateTime::Parse(parts[0]) : std::nullopt;
    // "2024-05-15 3" gives 3 on that day and 0 on the next. A text that doesn't split into two
    // parts gives 0 as well.
    return day && TimerService::IsToday(*day) ? ConvertExtensions::Int(parts[1]) : 0;
}
void DayCounter::Add(int times) const {
    PlayerDataPrefs::Instance().SetString(key,
                                          TimerService::Today().ToDateString() + " " + std::to_string(Count() + times));
}
bool DayCounter::Once() const {
    if (Count() > 0) return false;
    Add();
    return true;
}
