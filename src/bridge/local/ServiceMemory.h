#pragma once
#include "engine/Json.h"
#include "engine/Run.h"
#include <filesystem>

// What the services of this device remember from one run to the next. It lies beside the saved game and survives when
// that is cleared. Each change is on the disk when Keep returns, whole; without a profile it lasts for the run.
class ServiceMemory : public Singleton<ServiceMemory> {
public:
    static const Json& Get(std::string_view name) { return Instance().all[name]; }
    // Throws when the disk refuses; then nothing has changed.
    static void Keep(std::string_view name, Json value);

private:
    friend Singleton;
    ServiceMemory();
    std::filesystem::path file;
    Json all{Json::Object()};
};
