#pragma once

// Land below the fog is sold here: the fog asks, and opens what was bought.
namespace PremiumLands {
void Install();
// The player has no room left: he is shown the cheapest land that he can have now, if there is one.
void TrySearchAreaToPopup();

// ---- Nothing uses it yet
// What the fourth one at home costs, as the server says: its price in the store, or another number.
std::string PremiumLand4ShowPrice();
} // namespace PremiumLands
