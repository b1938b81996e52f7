#include "hud/PipManager.h"
#include "engine/Guard.h"

bool PipManager::IsOn(std::string_view name) {
    bool on = false;
    if (const auto* test = tests.Find(name)) Guarded("The dot " + std::string(name), [&] { on = (*test)(); });
    return on;
}
std::vector<std::string> PipManager::AllOn() {
    std::vector<std::string> names;
    for (const auto& [name, test] : tests)
        if (IsOn(name)) names.push_back(name);
    return names;
}
