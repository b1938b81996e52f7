#pragma once
#include "bridge/AnalyticsUtils.h"
#include "definitions/Currencies.h"

struct PremiumCurrencyPackDefinition;

namespace Reports {
// The services hear how the player stands, and when his energy is full.
void Install();

// ---- Nothing uses these yet
// Reports call what is earned, spent and owned by short names of their own.
std::string ConvertEarnType(EnumEconEarnType earned);
std::string ConvertSpendType(EnumEconSpendType spent);
// The currency's name, and how much there is of it.
std::pair<std::string, int> getCurrencyStrValue(CurrencyID id);
// Which pack it is about; none: it is about another thing.
void addPackFields(AnalyticsUtils::Pairs& pairs, const PremiumCurrencyPackDefinition* pack);
} // namespace Reports
