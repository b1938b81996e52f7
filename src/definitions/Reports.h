#pragma once
#include "definitions/Currencies.h"

// Reports call what is earned, spent and owned by short names of their own.
namespace Reports {
std::string ConvertEarnType(EnumEconEarnType earned);
std::string ConvertSpendType(EnumEconSpendType spent);
// The currency's name, and how much there is of it.
std::pair<std::string, int> getCurrencyStrValue(CurrencyID id);

// Whether the server wants to hear that the player reached this level.
bool IsDotCompleteLevel(int level);

// The services hear how the player stands, and when his energy is full.
void Install();
} // namespace Reports
