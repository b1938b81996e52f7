/*
 * Checks pairs of a name and a wanted value against the tests entered under those names, and stops
 * at the first that fails; an empty list holds.
 */
#include "definitions/Conditions.h"
#include "definitions/Currencies.h"
#include "foundation/Convert.h"
#include "foundation/Game.h"
#include "persistence/Player.h"

bool Conditions::Hold(std::span<const Pair> pairs, const Asked& asked) {
    for (auto pair = pairs.begin(); pair != pairs.end(); ++pair) {
        const auto& [name, target] = *pair;
        const Test* test = tests.Find(name);
        // After "Level 5" a later "Level 50" is skipped.
        if (!test || Contains(std::span(pairs.begin(), pair), name, &Pair::first)) continue;
        try {
            if (!(*test)(target, asked)) return false;
        } catch (...) {
            // A test that throws counts as failed, so the whole list does not hold.
            ReportError("The condition " + name + " " + target);
            return false;
        }
    }
    return true;
}

void Conditions::Install() {
    Add("Level", [](const std::string& level) { return PlayerLevel() >= ConvertExtensions::Int(level); });
    // Each time it has run dry is one occasion, and only one; what it began goes on.
    Add("EnergyEmpty", [](const std::string& times, const Asked& asked) {
        // "3" holds only while the count is exactly 3; zero or less holds at any count.
        const int wanted = ConvertExtensions::Int(times);
        return wanted <= 0 || asked.hasBegun || Currencies::EnergyEmptyTimes() == wanted;
    });
    Add("Area", [](const std::string& area) {
        if (area == "zoo") return Game::InAnZooArea();
        if (area == "event") return Game::InAnEventArea();
        if (area == "npcevent") return Game::InAnNpcEventArea();
        if (area == "level") return !Game::InAnEventArea() && Game::InAwayLevel();
        // Any other word, even a misspelt one, asks for a home area.
        return Game::InAHomeArea();
    });
}
