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
} // namespace RemoteToCome
