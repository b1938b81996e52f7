#pragma once
#include "definitions/Catalogue.h"

// What goes to the store with an order, and comes back with it: which pack, and its goods as they are sold now. So an
// order is delivered as it was paid, also after a restart, and when the offer has changed or is gone.
//     Gems4,1150,19.99:b:energy,0,150,0;CH_NPC,0,3,2
namespace PayLoadData {
// Empty for a pack that would not come back as it is. Such a one must not be paid.
std::string Write(const PremiumCurrencyPackDefinition& pack);
// What else is known of the pack comes from the catalogue. None for a text of another form.
std::optional<PremiumCurrencyPackDefinition> Read(int payID, std::string_view text);
} // namespace PayLoadData
