#pragma once
#include "engine/Json.h"
#include "foundation/DateTime.h"
#include "foundation/EnumNames.h"

// Tolerant readers of single texts, for everything that comes from sheets, servers and old saves. What can't be read
// gives the neutral value. Members of documents are read by Json's own GetInt and its kin.
namespace ConvertExtensions {
int Int(std::string_view text, int otherwise = 0);
std::int64_t Long(std::string_view text, std::int64_t otherwise = 0);
std::uint64_t ULong(std::string_view text, std::uint64_t otherwise = 0);
float Float(std::string_view text, float otherwise = 0);
double Double(std::string_view text, double otherwise = 0);
// "x", "true", "t" and "1" are true; no text turns a true default into false.
bool Bool(std::string_view text, bool otherwise = false);
// False, and a line in the log, for a text that is no JSON; an empty one is silent.
bool TryDeserializeObject(std::string_view text, Json& value);
// Seconds since 1970 in UTC; see UExt for milliseconds.
DateTime ConvertUtcToDateTime(std::string_view seconds);
void ReportEnum(std::string_view text, std::string_view type);

// A name, a number, or several names joined by ",". An unknown text gives the value 0 and a line in the log.
template <class E> E GetEnumValue(std::string_view text, bool ignoreCase = false) {
    std::int64_t all = 0;
    if (Text::Trim(text).empty()) return E(0);
    for (std::string_view part : Text::Split(text, ',')) {
        part = Text::Trim(part);
        if (const auto named = EnumNames<E>::Find(part, ignoreCase))
            all |= std::int64_t(*named);
        else if (const auto number = Text::ToWhole<int>(part))
            all |= *number;
        else {
            ReportEnum(text, EnumNames<E>::Type());
            return E(0);
        }
    }
    return E(all);
}
} // namespace ConvertExtensions

namespace UExt {
// The moments in messages of servers. One that can't be read is told, and counts as now.
DateTime ConvertUtcToDateTime(std::string_view milliseconds);
} // namespace UExt
