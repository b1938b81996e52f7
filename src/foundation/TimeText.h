#pragma once
#include <string>
#include <string_view>

// Durations as texts, from seconds. The forms differ in small ways that show on the screen; each says what it makes of
// a day, two hours, three minutes and four seconds.
namespace TimeText {
// In words of the player's language, two of them: "1d 2h ".
std::string GetFormatTime(double seconds);
// "1d 2h", "2h 3m", below an hour "3:04": what runs down beside other clocks.
std::string Left(double seconds);
// "1d  02:03:04", below a day "02:03:04".
std::string GetFormatCountDownTime(double seconds);
// "26:03:04", below an hour "03:04".
std::string GetFormatCountDownTime_Two(double seconds);
// "1 d, 2 h": the two largest units, also when the smaller one is 0.
std::string FormatTimeSpan(double seconds);
// "26h 3m": the same without days.
std::string FormatTimeSpanWithUnits(double seconds);
// How long ago that was, a time as the server writes it: "a day ago". Empty for an empty one.
std::string GetLastSaveString(std::string_view serverTime);

// ---- Nothing uses these yet

// "1d2h3m": three at most.
std::string GetFormatTime_BySecond_ThreeUnit(double seconds);
// "1d 2h"; without days it begins with the blank.
std::string GetFormatTime_BySecond_TwoUnit(double seconds);
} // namespace TimeText
