#include "bridge/GameUtil.h"

const std::string& GameUtil::GetVersion() {
    static PerRun<std::string> version;
    if (version->empty()) *version = TarvoSdk::Instance().GetConfig(TarvoSdk::Config::Version);
    return *version;
}
