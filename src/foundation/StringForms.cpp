/*
 * Turns numbers, moments and pairs into JSON texts and reads them back. The converters read
 * through Scalar, which makes null, lists and objects an empty text; what can't be parsed then
 * falls to the neutral value. Moments and pairs also write their neutral value as an empty text,
 * so it survives the round trip. Vectors go another way, as an object with a text for each axis.
 */
#include "foundation/StringForms.h"
#include "engine/Text.h"

namespace {
// Lists and objects have a text too, but not one that holds a value.
std::string Scalar(const Json& json) {
    return json.IsNull() || json.IsList() || json.IsObject() ? "" : json.ToText();
}
std::string WithTwoDecimals(float number) {
    // 64 characters are enough: the largest float has 39 digits, and sign, point and two decimals
    // make 43.
    char text[64];
    std::snprintf(text, sizeof text, "%.2f", double(number));
    return text;
}
} // namespace

Json FloatStringJsonConverter::Write(float value) {
    return Text::Of(value);
}
float FloatStringJsonConverter::Read(const Json& json) {
    return Text::ToDecimal<float>(Scalar(json)).value_or(0);
}
Json LongStringJsonConverter::Write(std::int64_t value) {
    return Text::Of(value);
}
std::int64_t LongStringJsonConverter::Read(const Json& json) {
    return Text::ToWhole<std::int64_t>(Scalar(json)).value_or(0);
}
Json DateTimeOffsetStringJsonConverter::Write(DateTime value) {
    return value == DateTime() ? "" : Text::Of(value.UnixMilliseconds());
}
DateTime DateTimeOffsetStringJsonConverter::Read(const Json& json) {
    // "0" is a real moment, the start of 1970; a text that is no whole number gives DateTime().
    const auto milliseconds = Text::ToWhole<std::int64_t>(Scalar(json));
    return milliseconds ? DateTime::FromUnixMilliseconds(*milliseconds) : DateTime();
}
Json DateTimeOffsetString2JsonConverter::Write(DateTime value) {
    return value == DateTime() ? "" : value.ToGeneralString() + " +00:00";
}
DateTime DateTimeOffsetString2JsonConverter::Read(const Json& json) {
    return DateTime::Parse(Scalar(json)).value_or(DateTime());
}
Json Vector2IntStringJsonConverter::Write(IntVector2 value) {
    return value == IntVector2() ? "" : "(" + Text::Of(value.x) + "," + Text::Of(value.y) + ")";
}
IntVector2 Vector2IntStringJsonConverter::Read(const Json& json) {
    const std::string text = Scalar(json);
    if (text.starts_with('(') && text.ends_with(')')) {
        // Two different brackets mean at least two characters, so size() - 2 can't wrap.
        const auto parts = Text::Split(std::string_view(text).substr(1, text.size() - 2), ',');
        if (parts.size() != 2) return {};
        const auto x = Text::ToWhole<int>(parts[0]), y = Text::ToWhole<int>(parts[1]);
        return x && y ? IntVector2{*x, *y} : IntVector2();
    }
    if (!text.starts_with('{')) return {};
    try {
        const Json object = Json::Parse(text);
        // One missing axis makes the whole pair neutral: {"x": 3} reads like an empty text.
        if (!object["x"].IsNull() && !object["y"].IsNull()) return {object.GetInt("x"), object.GetInt("y")};
    } catch (const JsonError&) {}
    return {};
}

Json ServerUtils::ToDict(Vec3 position) {
    Json all = ToDict(position.XY());
    all.Set("z", WithTwoDecimals(position.z));
    return all;
}
Json ServerUtils::ToDict(Vec2 position) {
    return Json::Object{{"x", WithTwoDecimals(position.x)}, {"y", WithTwoDecimals(position.y)}};
}
Vec3 ServerUtils::ToVector3(std::string_view text) {
    try {
        const Json all = Json::Parse(text);
        return {all.GetFloat("x"), all.GetFloat("y"), all.GetFloat("z")};
    } catch (const JsonError&) {
        return {};
    }
}
