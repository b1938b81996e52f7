#pragma once
#include "engine/Pch.h"

class DrawnObject;

// What a purse can't hold lies on the board, as a thing that is worth just that: "x2.5".
class CurrencyRemainder {
public:
    static constexpr const char* Coins = "Magic_Coin_Overflow";
    // None on a full board: then it is lost.
    static Ref<DrawnObject> HandleCurrencyRemainderCreation(WorldPoint start, const std::string& name, float remainder);
};
