#pragma once
#include "bridge/NativeBridge.h"

// The game's single door to the services of the device. Asking them never fails: what they can't answer reads as if it
// weren't there.
class TarvoSdkBase : public Singleton<TarvoSdkBase> {
public:
    enum class Config : std::int32_t { Version = 9, PackageID = 10, UserID = 11 };

    TarvoSdkBase();
    // Other services than those of this device.
    void Use(std::unique_ptr<NativeBridge> other) { bridge = std::move(other); }

    // "_" where there is none.
    std::string GetConfig(Config id);
    void LogError(const std::string& text) { Call("logError", text); }
    // Parameters as the analytics helper joins them.
    void TrackEvent(const std::string& category, const std::string& keyValueData) {
        Call("trackEvent", category, keyValueData);
    }
    // Values that the server may tune; empty when it has none.
    std::string GetRemoteConfigString(const std::string& key) { return Call("getRemoteConfigString", key).ToText(); }

private:
    template <class... A> Json Call(const char* operation, const A&... arguments) {
        return Call(operation, Json::List{Json(arguments)...});
    }
    Json Call(const char* operation, const Json::List& arguments);
    std::unique_ptr<NativeBridge> bridge;
};
using TarvoSdk = TarvoSdkBase;
