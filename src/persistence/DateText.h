#pragma once
#include "foundation/DateTime.h"

// A moment that a stream keeps as text: SaveAsText(archive, end). None, or one that can't be read, is the empty one.
template <class Archive> void SaveAsText(Archive& archive, DateTime& moment) {
    std::string text = moment.ToGeneralString();
    archive(text);
    if constexpr (Archive::Reads) moment = DateTime::Parse(text).value_or(DateTime());
}
