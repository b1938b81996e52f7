#pragma once
#include "engine/Pch.h"

namespace Reports {
// Whether the server wants to hear that the player reached this level.
bool IsDotCompleteLevel(int level);

// The services hear how the player stands, and when his energy is full.
void Install();
} // namespace Reports
