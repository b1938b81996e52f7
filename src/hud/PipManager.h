#pragma once
#include "engine/Registry.h"
#include <functional>

// Red dots: something waits for the player behind a button. The feature that knows it enters a test, and whoever shows
// the button asks for the dot by its name:
//     PipManager::Add("parcels", [] { return !Parcels::All().empty(); });
//     button.SetDot(PipManager::IsOn("parcels") ? "!" : "");
class PipManager {
public:
    static void Add(std::string name, std::function<bool()> test) { tests.Enter(std::move(name), std::move(test)); }
    // Not for a name that nobody has entered.
    static bool IsOn(std::string_view name);
    static std::vector<std::string> AllOn();

private:
    inline static const Registry<std::function<bool()>> tests{"red dots"};
};
