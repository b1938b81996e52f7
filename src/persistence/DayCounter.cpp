#include "persistence/DayCounter.h"
#include "foundation/Convert.h"
#include "persistence/Prefs.h"

// "2024-05-15 3"
int DayCounter::Count() const {
    const std::string saved = PlayerDataPrefs::Instance().GetString(key), today = clock().ToDateString() + " ";
    return saved.starts_with(today) ? ConvertExtensions::Int(std::string_view(saved).substr(today.size())) : 0;
}
void DayCounter::Add(int times) const {
    PlayerDataPrefs::Instance().SetString(key, clock().ToDateString() + " " + std::to_string(Count() + times));
}
bool DayCounter::Once() const {
    if (Count() > 0) return false;
    Add();
    return true;
}
