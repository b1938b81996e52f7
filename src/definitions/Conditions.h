#pragma once
#include "engine/Registry.h"

// What must hold before something is offered, told or shown, as sheets, documents and messages write it: "Level 12",
// "EnergyEmpty 3", "EventID event_tiger". Whoever knows the answer enters the test:
//     Conditions::Add("EventID", [](const std::string& id) { return ScoreEvent::Accepts(id); });
//     if (Conditions::Hold({{"Level", "12"}, {"EventID", "event_tiger"}})) Show();
class Conditions {
public:
    using Pair = std::pair<std::string, std::string>;
    // Why it is asked. Few tests want to know.
    struct Asked {
        std::string by;   // the offer or the message
        std::string made; // what the player has made just now
        bool hasBegun;    // it runs already, and must hold on
    };
    // A test gets what stands behind its name, and if it likes why it is asked.
    template <class F> static void Add(std::string name, F test) {
        if constexpr (std::invocable<F&, const std::string&, const Asked&>)
            tests.Enter(std::move(name), std::move(test));
        else
            tests.Enter(std::move(name), [test](const std::string& target, const Asked&) { return test(target); });
    }
    // All of them. The first one of a name counts; a name that nobody has entered says nothing.
    static bool Hold(std::span<const Pair> pairs, const Asked& asked);
    static bool Hold(const std::vector<Pair>& pairs, const Asked& asked) { return Hold(std::span(pairs), asked); }
    static bool Hold(const std::vector<Pair>& pairs) { return Hold(pairs, {}); }

    // Those that need no feature: "Level", "EnergyEmpty", and "Area" with a word for it ("zoo").
    static void Install();

private:
    using Test = std::function<bool(const std::string& target, const Asked& asked)>;
    inline static const Registry<Test> tests{"conditions"};
};
