#pragma once
#include "engine/Json.h"
#include "engine/Space.h"
#include "foundation/DateTime.h"
#include "foundation/IntVector2.h"

// Values that some documents hold as texts. Whatever stands there, a value comes out: what can't be understood gives
// the neutral one.
struct FloatStringJsonConverter {
    static Json Write(float value);
    static float Read(const Json& json);
};
struct LongStringJsonConverter {
    static Json Write(std::int64_t value);
    static std::int64_t Read(const Json& json);
};
// Unix milliseconds; no moment is an empty text.
struct DateTimeOffsetStringJsonConverter {
    static Json Write(DateTime value);
    static DateTime Read(const Json& json);
};
// "1/31/2024 8:05:00 AM +00:00"; no moment is an empty text.
struct DateTimeOffsetString2JsonConverter {
    static Json Write(DateTime value);
    static DateTime Read(const Json& json);
};
// {"x": "1.50", "y": "2.00", "z": "3.00"}, without z for a flat one. Nothing uses them yet.
struct ServerUtils {
    static Json ToDict(Vec2 position);
    static Json ToDict(Vec3 position);
    static Vec2 ToVector2(std::string_view text) { return ToVector3(text).XY(); }
    static Vec3 ToVector3(std::string_view text);
};
// "(3,-4)"; the pair of zeroes is an empty text. An object with x and y is read too.
struct Vector2IntStringJsonConverter {
    static Json Write(IntVector2 value);
    static IntVector2 Read(const Json& json);
};
