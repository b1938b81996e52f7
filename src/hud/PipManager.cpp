#include "hud/PipManager.h"
#include "engine/Guard.h"

std::string PipManager::Text(std::string_view name) {
    std::string text;
    if (const PipTest* test = tests.Find(name)) Guarded("The dot " + std::string(name), [&] { text = (*test)(); });
    return text;
}
std::vector<std::string> PipManager::AllOn() {
    std::vector<std::string> names;
    for (const auto& [name, test] : tests)
        if (IsOn(name)) names.push_back(name);
    return names;
}
