#pragma once
#include "engine/Hook.h"
#include "foundation/DateTime.h"

// How fast the player's energy comes back: the share of its usual time that the next point takes, for one that begins
// to grow at the given moment. Points that grew while he was away ask it too.
struct EnergyPace {
    inline static const Hook<float(DateTime begun)> Share{[](DateTime) { return 1.f; }};
};
