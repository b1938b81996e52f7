#pragma once
#include "engine/Pch.h"

namespace Reports {
// The services hear how the player stands, and when his energy is full.
void Install();
} // namespace Reports
