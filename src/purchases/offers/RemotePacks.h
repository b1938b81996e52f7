#pragma once
#include "definitions/Catalogue.h"

// Packs that the server describes, for whoever offers them. What it leaves out or spoils is none.
namespace RemotePacks {
// {"payID": "51", "price": 0.99, "items": {"a": "energy,510"}}, as all of them write it. Of several lists of goods the
// first one counts.
PremiumCurrencyPackDefinition Read(const std::string& saveID, const Json& row);
} // namespace RemotePacks
