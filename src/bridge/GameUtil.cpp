/*
 * Tells the build's version and sorts links by their beginning. An empty version isn't kept, so
 * the next question asks the device again; the debug version counts only in a run with tools.
 */
#include "bridge/GameUtil.h"
#include "engine/RunSettings.h"

const std::string& GameUtil::GetVersion() {
    static PerRun<std::string> version;
    if (version->empty()) *version = TarvoSdk::Instance().GetConfig(TarvoSdk::Config::Version);
    return *version;
}
bool GameUtil::IsDebugVersion() {
    return RunSettings::Instance().tools && GetVersion() == DebugVersion;
}
bool GameUtil::IsPageOrStore(std::string_view link) {
    constexpr std::string_view kinds[] = {"https://", "http://", "market://", "itms-apps://"};
    return std::ranges::any_of(kinds, [&](std::string_view kind) { return link.starts_with(kind); });
}
