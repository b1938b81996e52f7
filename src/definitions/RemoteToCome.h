#pragma once
#include "definitions/Remote.h"

// What the server tunes of features that are still to come, by the folder that they will live in: names, and what
// counts without an answer. Whoever builds one takes its lines with him, and the last one this file.
namespace RemoteToCome {
using Remote = RemoteConfig;
inline const Json& Switches() {
    return GameNetConfig::ConfigSetting();
}

// ---- cloud/
inline std::string GetRequireUpdateVersion() {
    const Json& document = Remote::Document("check_version");
    return document.IsObject() ? document.GetString("android") : "1.2.9";
}
inline bool IsDotCompleteLevel(int level) { // whether reaching it is reported
    const Json& levels = Remote::Document("conversion_levels");
    if (levels.Items().empty()) return level == 11;
    return std::ranges::find(levels.Items(), Json(level)) != levels.Items().end();
}

// ---- events/, and what drifts by on the wind
inline int BE_FlyEnergyLimit() {
    return Remote::Member("event_buff_floatenergy", "limit", 10);
}
inline float BE_FlyEnergyWeight() {
    return Remote::Member("event_buff_floatenergy", "weight", 0.6f);
}
inline float BE_ProductWeight() {
    return Remote::Member("event_buff_product_config", "weight", 0.8f);
}
inline int BE_ProductLimitPer() {
    return Remote::Member("event_buff_product_config", "limit_per", 2);
}
inline int BE_ProductLimitDay() {
    return Remote::Member("event_buff_product_config", "limit_day", 12);
}
inline int BufferyflyTimeSpan() { // seconds
    return Remote::Member("butterfly_timespan", "timespan", 3600);
}
inline int BufferyflyLimit() {
    return Remote::Member("butterfly_timespan", "limit", 10);
}
inline int Get_WindLoot_Wave_ZooGreenButterfly() { // per cent
    return GameNetConfig::Least("wind_wave_greenbutterfly", 10);
}
inline bool GetOpenHomeBottle() {
    return Switches().GetBool("open_bottle");
}
} // namespace RemoteToCome
