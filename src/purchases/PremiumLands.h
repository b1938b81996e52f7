#pragma once

// Land below the fog is sold here: the fog asks, and opens what was bought.
namespace PremiumLands {
void Install();
// The player has no room left: he is shown the cheapest land that he can have now, if there is one.
void TrySearchAreaToPopup();
} // namespace PremiumLands
