#pragma once
#include "foundation/DateTime.h"

// The season of the year: what grows, what neighbours order, how things look. December to February is winter.
enum class Season : std::int32_t { NONE = -1, SPRING, SUMMER, FALL, WINTER };

Season GetSeason(DateTime utc);
// By the game's time.
Season GetSeason();
