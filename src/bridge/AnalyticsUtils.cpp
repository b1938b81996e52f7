/*
 * Flattens an event's pairs into one text with commas between them; commas within a value become
 * dashes, so that they don't split it.
 */
#include "bridge/AnalyticsUtils.h"
#include "engine/Text.h"

std::string AnalyticsUtils::ConvertKeyValueData(const Pairs& pairs) {
    std::string text;
    for (const auto& [name, value] : pairs)
        if (!value.empty()) text += name + "," + Text::Replace(value, ",", "-") + ",";
    return text;
}
void AnalyticsUtils::TrackEvent(std::string_view type, const Pairs& pairs) {
    type = Text::Trim(type);
    if (!type.empty()) Sdk().TrackEvent(std::string(type), ConvertKeyValueData(pairs));
}
