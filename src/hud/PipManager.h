#pragma once
#include "engine/Registry.h"
#include <concepts>
#include <functional>

// What a red dot says: "!" or a number; nothing, and there is none. It is made of a call that gives a truth, a number
// or a text.
class PipTest {
public:
    PipTest() = default;
    template <class F>
        requires std::invocable<F&>
    PipTest(F test) : text([test = std::move(test)]() mutable { return ToText(test()); }) {}
    explicit operator bool() const { return bool(text); }
    std::string operator()() const { return text(); }

private:
    static std::string ToText(bool on) { return on ? "!" : ""; }
    static std::string ToText(std::string text) { return text; }
    template <std::integral N>
        requires(!std::same_as<N, bool>)
    static std::string ToText(N count) {
        return count > 0 ? std::to_string(count) : "";
    }
    std::function<std::string()> text;
};

// Red dots: something waits for the player behind a button. The feature that knows it enters a test, and whoever shows
// the button asks for the dot by its name:
//     PipManager::Add("parcels", [] { return !Parcels::All().empty(); });
//     button.SetDot(PipManager::Text("parcels"));
// The main screen does that for its buttons and counters by their own names: "btn_Market", "btn_Energy".
class PipManager {
public:
    static void Add(std::string name, PipTest test) { tests.Enter(std::move(name), std::move(test)); }
    // Nothing for a name that nobody has entered.
    static std::string Text(std::string_view name);
    static bool IsOn(std::string_view name) { return !Text(name).empty(); }
    static std::vector<std::string> AllOn();

private:
    inline static const Registry<PipTest> tests{"red dots"};
};
