#pragma once
#include "definitions/CurrencyID.h"
#include "definitions/Rewards.h"

class Widget;

// Icons that fly to where they are counted. They burst out of the place where something was gained, sail in an arc over
// the whole screen, also over panels, and make their counter hop.
//
// What Rewards::Grant gives flies by itself. Anything else:
//     EffectManager::Fly({.icon = "PR_A1", .to = "btn_Order", .count = 3, .from = thing.Position2D()});
class EffectManager {
public:
    enum class Way : std::uint8_t {
        Burst,    // one after the other, as coins do
        Leap,     // quickly, and larger: things of the board that are taken in
        Gather,   // they appear one by one, and then set off
        Straight, // a short way
        Drop      // out of a panel: they fall, rest and fly home, as drawn in content/motion
    };
    struct Flight {
        std::string icon; // a picture, or a reward's name
        std::string to;   // of FlyTargets
        int count = 1;
        Rewards::From from;
        Way way = Way::Burst;
        std::function<void()> onHit; // each time that one arrives
        std::function<void()> onEnd; // with the last one
    };
    // How many set off: none while nobody sees where they go. If the area is left meanwhile, they just are gone.
    static int Fly(Flight flight);
    // To a widget that has no name.
    static int Fly(Flight flight, Widget& to);

    // What the player has been given already flies to its counter, a few icons for any amount. The counter waits for
    // the first of them. Amount: how much of what it doesn't show yet.
    static void CreateMainFaceFlyingEffect(CurrencyID currency, const Rewards::From& from = {}, int amount = INT_MAX);
    static void CreateMainFaceUpdateExp(const Rewards::From& from = {}, int amount = INT_MAX);
    static int IconsFor(int gain);
    // What this panel gives as it opens sets off when its words were read, or when it goes.
    static void LetRead(Widget& panel);

    static UIPoint OnScreen(const Rewards::From& from);
    static void Install();
};
