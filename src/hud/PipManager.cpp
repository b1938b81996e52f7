/*
 * Finds what a dot says by running its test anew at each question; a test that throws is reported
 * and counts as no dot.
 */
#include "hud/PipManager.h"
#include "engine/Guard.h"

std::string PipManager::Text(std::string_view name) {
    const PipTest* test = tests.Find(name);
    try {
        return test ? (*test)() : "";
    } catch (...) {
        ReportError("The dot " + std::string(name));
        return "";
    }
}
std::vector<std::string> PipManager::AllOn() {
    std::vector<std::string> names;
    for (const auto& [name, test] : tests)
        if (IsOn(name)) names.push_back(name);
    return names;
}
