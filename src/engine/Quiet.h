#pragma once
#include "engine/Time.h"
#include <algorithm>

// How long the player has only looked on: he touched nothing, and nothing quick began by itself. Then the window is
// drawn less often, and in the end what lives may rest.
class Quiet : public Singleton<Quiet> {
public:
    static void Break() { Instance().begun = Time::UnscaledNow(); }
    static double Seconds() { return Time::UnscaledNow() - Instance().begun; }
    // The player did something; and how long that is ago.
    static void Touch() {
        Break();
        Instance().touched = Instance().begun;
    }
    static double SinceTouch() { return Time::UnscaledNow() - Instance().touched; }
    // How fast plants sway and animals breathe: from 1 to 0, where they rest.
    static float Liveliness() { return std::clamp(float(Resting - Seconds()) / 4, 0.f, 1.f); }
    static constexpr double Soft = 6; // seconds: what a tap began is over by then
    static constexpr double Resting = 60;

private:
    double begun = 0, touched = 0;
};
