#pragma once
#include "definitions/Catalogue.h"
#include "definitions/Price.h"

// Packs that the server describes, for whoever offers them. What it leaves out or spoils is none.
namespace RemotePacks {
// {"payID": "51", "price": 0.99, "items": {"a": "energy,510"}}, as all of them write it. Of several lists of goods the
// first one counts.
PremiumCurrencyPackDefinition Read(const std::string& saveID, const Json& row);

// Of the energy shop: without an answer there is a plain one.
PremiumCurrencyPackDefinition EnergyShop();
// For the treasure hunt.
std::optional<PremiumCurrencyPackDefinition> TreasureHunt();

// The last chance of a garden pass, before its season ends.
struct LastOffer {
    PrefabItem price;                   // in gems,
    PremiumCurrencyPackDefinition pack; // or the store sells it
    std::vector<RewardItem> rewards;
};
// For who has the golden ticket, or hasn't.
std::optional<LastOffer> BattlePassLast(bool isGoldPass);
} // namespace RemotePacks
