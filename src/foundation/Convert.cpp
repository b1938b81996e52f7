/*
 * Reads single texts as numbers, flags, JSON or moments. The number readers hand back the caller's
 * default only when no number comes out, so "0" gives 0 even where the default is 5. Both moment
 * readers go through one helper that takes the unit as a pair of functions, one to make the moment
 * and one to count it back.
 */
#include "foundation/Convert.h"
#include "foundation/Clock.h"
#include "foundation/Errors.h"

namespace {
// What lies outside of the calendar doesn't come back as the same number.
DateTime Moment(std::string_view text, DateTime (*make)(std::int64_t), std::int64_t (DateTime::*count)() const) {
    // 1700000000000 read as seconds is cut to the end of year 9999, which counts back as
    // 253402300799; the two differ, so it is refused and the clock's present time is returned.
    if (const auto number = Text::ToWhole<std::int64_t>(text))
        if (const DateTime moment = make(*number); (moment.*count)() == *number) return moment;
    Log::Error("[ConvertUtcToDateTime] error!" + std::string(text));
    return Clock::UtcNow();
}
} // namespace

int ConvertExtensions::Int(std::string_view text, int otherwise) {
    return Text::ToWhole<int>(text).value_or(otherwise);
}
std::int64_t ConvertExtensions::Long(std::string_view text, std::int64_t otherwise) {
    return Text::ToWhole<std::int64_t>(text).value_or(otherwise);
}
std::uint64_t ConvertExtensions::ULong(std::string_view text, std::uint64_t otherwise) {
    return Text::ToWhole<std::uint64_t>(text).value_or(otherwise);
}
float ConvertExtensions::Float(std::string_view text, float otherwise) {
    return Text::ToDecimal<float>(text).value_or(otherwise);
}
double ConvertExtensions::Double(std::string_view text, double otherwise) {
    return Text::ToDecimal(text).value_or(otherwise);
}
bool ConvertExtensions::Bool(std::string_view text, bool otherwise) {
    return Text::IsTrue(text) || otherwise;
}

bool ConvertExtensions::TryDeserializeObject(std::string_view text, Json& value) {
    if (text.empty()) return false;
    try {
        // Parse throws before the assignment, so value keeps what it held when the answer is
        // false.
        value = Json::Parse(text);
        return true;
    } catch (const JsonError& error) {
        DebugSetting::LogError(error, "TryDeserializeObject error");
        return false;
    }
}

DateTime ConvertExtensions::ConvertUtcToDateTime(std::string_view seconds) {
    return Moment(seconds, DateTime::FromUnixSeconds, &DateTime::UnixSeconds);
}
DateTime UExt::ConvertUtcToDateTime(std::string_view milliseconds) {
    return Moment(milliseconds, DateTime::FromUnixMilliseconds, &DateTime::UnixMilliseconds);
}

void ConvertExtensions::ReportEnum(std::string_view text, std::string_view type) {
    Log::Error("Error when trying to parse enum value from string [" + std::string(text) + "] with enum type [" +
               std::string(type) + "]");
}
