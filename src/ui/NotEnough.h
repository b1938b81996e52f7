#pragma once
#include "definitions/Currencies.h"

// Tells the player that he lacks coins, gems or energy for what he wants, and leads him to where he gets more.
class NotEnough {
public:
    // Whoever sells a currency opens his shop for it. None: nobody does.
    inline static const Hook<std::function<void()>(CurrencyID)> ShopOf{
        [](CurrencyID) { return std::function<void()>(); }};
    static void Install();
};
