#pragma once
#include "definitions/Catalogue.h"
#include "definitions/Price.h"

// Packs that the server describes, for whoever offers them. What it leaves out or spoils is none.
namespace RemotePacks {
// {"payID": "51", "price": 0.99, "items": {"a": "energy,510"}}, as all of them write it. Of several lists of goods the
// first one counts. They may stand there as a text that holds them.
PremiumCurrencyPackDefinition Read(const std::string& saveID, const Json& row);
// It has a product and goods, and all of them can be given here: else nobody is shown its price.
bool CanBeSold(const PremiumCurrencyPackDefinition& pack);

// ---- Nothing uses these yet
// What an energy shop with a single pack sells: there always is one.
PremiumCurrencyPackDefinition EnergyShopPackDefinition();
// For the treasure hunt.
std::optional<PremiumCurrencyPackDefinition> TryGetFindTreasurePack();

// The last chance of a garden pass, before its season ends: for gems, or by the store.
struct BattlePassLastPayOffer {
    bool isGoldPass = false; // for who has the golden ticket
    PrefabItem price;
    std::string payID;
    std::array<RewardItem, 12> rewardItems; // by their places, some of which may be empty
};
// Without the ticket, and with it. One that the server leaves out is empty.
std::optional<std::array<BattlePassLastPayOffer, 2>> TryGetBattlePassLastPayOffer();
} // namespace RemotePacks
