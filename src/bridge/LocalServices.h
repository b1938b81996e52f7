#pragma once
#include "bridge/NativeBridge.h"
#include <filesystem>

// The services of a desktop. What they keep lies in the profile's folder, beside the saved game: it survives when that
// is cleared. A run without a profile has services that forget.
class LocalServices : public NativeBridge {
public:
    LocalServices();
    Json Call(const std::string& operation, const Json::List& arguments) override;

private:
    using Arguments = const Json::List&;
    Json GetConfig(Arguments arguments);
    Json GetRemoteConfig(Arguments arguments);
    Json LogError(Arguments arguments);
    Json TrackEvent(Arguments arguments);

    std::string UserID();
    void AddLine(const char* file, const std::string& line);
    void Keep(const char* name, Json value);

    std::filesystem::path folder;
    Json kept;   // services.json
    Json remote; // what a server would tune
};
