/*
 * Moves single values between an activity's fields and their keys, in a cloud document if one was
 * given and on the device otherwise. Saving goes through Write() to Keep(), loading through Find()
 * to Read(), and the type of the field picks the pair. Lists become one text with commas, so that
 * each key holds a plain value.
 */
#include "liveops/activities/SavedKeys.h"
#include "foundation/Convert.h"
#include "foundation/StringForms.h"
#include "persistence/Prefs.h"

namespace {
using Moment = DateTimeOffsetString2JsonConverter;

// The numbers 3 and 7 become "3,7", and an empty list becomes an empty text.
template <class List, class Form> std::string Join(const List& values, Form form) {
    std::string text;
    for (auto value = values.begin(); value != values.end(); ++value)
        text += (value == values.begin() ? "" : ",") + form(*value);
    return text;
}
} // namespace

// None differs from an empty text: for a missing key Read() isn't called, and the field stays as
// it was.
std::optional<std::string> SavedKeys::Find(const char* key) const {
    if (!document) return SaveUtils::HasKey(key) ? std::optional(SaveUtils::GetString(key)) : std::nullopt;
    const Json* value = document->Find(key);
    return value ? std::optional(value->ToText()) : std::nullopt;
}
void SavedKeys::Keep(const char* key, const Json& value) const {
    // The device takes two kinds here: texts, and whole numbers, with true as 1 and false as 0.
    if (document)
        document->Set(key, value);
    else if (value.IsText())
        SaveUtils::SetString(key, value.ToText());
    else
        SaveUtils::SetLong(key, value.IsBool() ? value == Json(true) : ConvertExtensions::Long(value.ToText()));
}

Json SavedKeys::Write(DateTime value) {
    return Moment::Write(value);
}
Json SavedKeys::Write(const std::vector<DateTime>& values) {
    return Join(values, [](DateTime value) { return Moment::Write(value).ToText(); });
}
Json SavedKeys::Write(const std::set<int>& values) {
    return Join(values, [](int value) { return Text::Of(value); });
}
void SavedKeys::Read(const std::string& text, int& value) {
    value = Text::ToWhole<int>(text).value_or(value);
}
void SavedKeys::Read(const std::string& text, bool& value) {
    value = Text::IsTrue(text);
}
void SavedKeys::Read(const std::string& text, Json& value) {
    if (!text.empty()) ConvertExtensions::TryDeserializeObject(text, value);
}
void SavedKeys::Read(const std::string& text, DateTime& value) {
    value = Moment::Read(text);
}
void SavedKeys::Read(const std::string& text, std::vector<DateTime>& values) {
    values.clear();
    for (const std::string_view part : Text::Split(text, ',')) values.push_back(Moment::Read(part));
}
void SavedKeys::Read(const std::string& text, std::set<int>& values) {
    // What was there is dropped, and pieces that are no numbers are passed over: "3,x,7" gives 3
    // and 7.
    values.clear();
    for (const std::string_view part : Text::Split(text, ','))
        if (const auto number = Text::ToWhole<int>(part)) values.insert(*number);
}
