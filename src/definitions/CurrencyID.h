#pragma once
#include <cstdint>

enum class CurrencyID : std::int32_t {
    NONE,
    Emblems, // coins
    Stone,
    Premium, // gems
    Energy,
    MagicWand,
    EventEnergy,
    LevelKey, // has no amount
    NpcEventEnergy
};
