#pragma once
#include "bridge/TarvoSdkBase.h"

// Which build this is.
class GameUtil {
public:
    // Asked of the device once in a run.
    static const std::string& GetVersion();
    static std::string GetAppVersionLabel() { return " v" + GetVersion(); }
    // The version of builds for developers and testers. To players' programs it is one like others.
    static constexpr const char* DebugVersion = "9.9.9";
    static bool IsDebugVersion();
    // Links come from far away, too: a page of the web, or of a store. Nothing else is ever opened.
    static bool IsPageOrStore(std::string_view link);
};
