#pragma once
#include "definitions/RewardItem.h"

// One of several gifts that are taken in their order.
struct CyclePack {
    std::string type, pack_id; // "free", for "gems" or "coins", for money ("pay"), or for a film ("ad", "ads", none)
    int payID = 0, cost = 0;
    std::vector<RewardItem> rewards;
    bool IsFree() const { return type != "pay" && type != "gems" && type != "coins"; }
    bool IsKnown() const { return Contains(std::array{"", "ad", "ads", "free", "gems", "coins", "pay"}, type); }
    // Nobody pays for nothing, and what is to be sold isn't given away because its type is misspelt.
    bool IsSpoiled() const { return !IsKnown() || (!IsFree() && rewards.empty()); }
};
