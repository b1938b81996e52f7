#pragma once
#include "engine/Time.h"

// How long the player has only looked on: he touched nothing, and nothing quick began by itself. Then the window is
// drawn less often, and in the end what lives may rest.
class Quiet : public Singleton<Quiet> {
public:
    static void Break() { Instance().begun = Time::UnscaledNow(); }
    static double Seconds() { return Time::UnscaledNow() - Instance().begun; }

private:
    double begun = 0;
};
