#pragma once
#include "definitions/RewardItem.h"

// One of several gifts that are taken in their order.
struct CyclePack {
    std::string type, pack_id; // "free", for "gems" or "coins", for money ("pay"), or for a film
    int payID = 0, cost = 0;
    std::vector<RewardItem> rewards;
    bool IsFree() const { return type != "pay" && type != "gems" && type != "coins"; }
    // Nobody pays for nothing.
    bool IsSpoiled() const { return !IsFree() && rewards.empty(); }
};
