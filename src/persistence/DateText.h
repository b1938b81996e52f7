#pragma once
#include "foundation/TimeStamp.h"

// A moment that a stream keeps as text: SaveAsText(archive, end). No moment is an empty text, and a text that can't be
// read is no moment.
template <class Archive> void SaveAsText(Archive& archive, DateTime& moment) {
    std::string text = moment.ToGeneralString();
    archive(text);
    if constexpr (Archive::Reads) moment = DateTime::Parse(text).value_or(DateTime());
}
// The same as seconds since 1970: 0 is none.
template <class Archive> void SaveAsSeconds(Archive& archive, DateTime& moment) {
    std::uint64_t seconds = TimeStamp(moment).GetTime();
    archive(seconds);
    if constexpr (Archive::Reads) moment = seconds == 0 ? DateTime() : TimeStamp(seconds).ConvertUtcTime();
}
