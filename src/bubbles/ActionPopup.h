#pragma once
#include "bubbles/Component_WorldPopup.h"
#include "definitions/CurrencyID.h"
#include "definitions/Price.h"
#include "ui/Countdown.h"
#include "ui/Skin.h"

class MatchObjectDefinition;

// A question over a thing of the board: what can be done with it, what that costs, how long it takes. Any answer closes
// it, and only one counts.
//     ActionPopup::Ask(thing, "WorldUI_MineCollect",
//                      {.title = ..., .kind = mine.Definition(),
//                       .answers = {{.name = "FreeButton", .text = ..., .act = [] { ... }}}});
class ActionPopup : public Component_WorldPopup {
public:
    struct Answer {
        std::string name, text;
        Look look = Look::Leaf;
        std::function<void()> act;
        std::function<bool()> can; // else nothing happens, and the question stays
    };
    // Whatever is left out isn't there.
    struct Data {
        std::string title;
        const MatchObjectDefinition* kind =
            nullptr; // what it is about: its picture and name, with the clock or the note
        std::vector<std::string> pictures;
        int steps = 0, stepsLeft = 0;
        struct Bar {
            float share = 0;
            std::string text;
            Look look = Look::Leaf;
        };
        std::optional<Bar> bar;
        int seconds = 0;      // that it takes
        Countdown::How clock; // or until then
        std::string note;
        std::vector<Answer> answers;
        bool movesAside = false; // in place of the view, where it has no room
    };
    static Ref<ActionPopup> Ask(Component& owner, const std::string& name, Data data) {
        return Open<ActionPopup>(owner, name, std::move(data));
    }
    // With its picture; reddish when the player has less energy than that.
    static std::string PriceText(const PrefabItem& price);
    // A question asks for more of an energy than the player has.
    inline static PerRun<Signal<CurrencyID>> OnTooDear;

    explicit ActionPopup(Data told) : data(std::move(told)) { staysOnScreen = data.movesAside; }
    void Awake() override;
    void LateUpdate() override;

private:
    static constexpr float ClockRoom = 44;
    bool HasClock() const { return data.seconds > 0 || data.clock.end != DateTime(); }
    void AddKind(Widget& pane, Rect room);
    void AddClock(Widget& pane, Rect room);
    void Take(const Answer& answer);
    const Data data;
    Ref<Widget> tail; // points at the thing
};
