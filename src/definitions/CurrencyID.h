#pragma once
#include <cstdint>

enum class CurrencyID : std::int32_t {
    NONE,
    Emblems, // coins
    Stone,
    Premium, // gems
    Energy,
    MagicWand,     // light, which lifts the fog
    EventEnergy,   // on the event's island
    LevelKey,      // has no amount
    NpcEventEnergy // on the neighbour's
};
