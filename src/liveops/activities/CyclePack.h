#pragma once
#include "definitions/RewardItem.h"
#include "engine/Json.h"

// One of several gifts that are taken in their order. Some are paid.
struct CyclePack {
    std::string type, pack_id;
    int payID = 0, cost = 0;
    std::vector<RewardItem> rewards;
};
struct CyclePacks {
    std::vector<CyclePack> GiftPacks;
    int currentIndex = 0; // the next one
    bool IsNext(int index) const { return index == currentIndex && index >= 0 && index < int(GiftPacks.size()); }
    // Throws for what can't be read.
    static std::vector<CyclePack> Read(const Json& packages);
};
