#pragma once

// Land below the fog is sold here: the fog asks, and opens what was bought.
namespace PremiumLands {
void Install();
}
