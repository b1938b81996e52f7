#pragma once
#include "engine/Json.h"
#include "purchases/sales/CyclePack.h"

// Such gifts, and how far the player is.
struct CyclePacks {
    std::vector<CyclePack> GiftPacks;
    int currentIndex = 0; // the next one
    bool IsNext(int index) const { return index == currentIndex && index >= 0 && index < int(GiftPacks.size()); }
    // Throws for what can't be read.
    static std::vector<CyclePack> Read(const Json& packages);
};
