/*
 * Loads services.json once, when the instance is made, and writes the whole of it again at each
 * Keep.
 */
#include "bridge/local/ServiceMemory.h"
#include "engine/Files.h"
#include "engine/RunSettings.h"

ServiceMemory::ServiceMemory() {
    const std::filesystem::path& profile = RunSettings::Instance().profile;
    if (profile.empty()) return;
    file = profile / "services.json";
    std::error_code error;
    if (!std::filesystem::exists(file, error)) return;
    try {
        all = Files::ReadJson(file);
    } catch (const std::exception& problem) {
        // Open orders may still be found in it by hand.
        Log::Error(problem.what());
        // Moved away so that the next Keep doesn't write over it; all is still the empty object.
        std::filesystem::rename(file, file.string() + ".damaged", error);
    }
}
void ServiceMemory::Keep(std::string_view name, Json value) {
    ServiceMemory& self = Instance();
    Json next = self.all;
    next.Set(name, std::move(value));
    // Written before all is replaced: if Write throws, the memory still matches the disk.
    if (!self.file.empty()) Files::Write(self.file, next.Write());
    self.all = std::move(next);
}
