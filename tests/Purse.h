/*
 * Reads the player's balance in one of four currencies from Currencies at each call, so a number
 * kept earlier doesn't follow later changes.
 */
#pragma once
#include "definitions/Currencies.h"

// What the player has.
inline int Coins() {
    return Currencies::GetCurrencyAmount(CurrencyID::Emblems);
}
inline int Gems() {
    return Currencies::GetCurrencyAmount(CurrencyID::Premium);
}
inline int Energy() {
    return Currencies::GetCurrencyAmount(CurrencyID::Energy);
}
inline int Light() {
    return Currencies::GetCurrencyAmount(CurrencyID::MagicWand);
}
