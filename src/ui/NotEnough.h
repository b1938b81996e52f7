#pragma once
#include "definitions/CurrencyID.h"

// Tells the player that he lacks coins, gems or energy for what he wants, and leads him to where he gets more.
class NotEnough {
public:
    // Whoever sells a currency enters what opens his shop for it.
    static void AddShop(CurrencyID id, std::function<void()> open);
    // None if nobody sells it.
    static std::function<void()> ShopOf(CurrencyID id);
    static bool HasShop(CurrencyID id);
    static void Install();

private:
    inline static PerRun<std::map<CurrencyID, std::function<void()>>> shops;
};
