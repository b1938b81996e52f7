#pragma once
#include "engine/Hook.h"
#include <string>

class Component_FogArea;

// What the fog needs to know of land that is sold. The shop answers, and tells when one was bought.
struct PremiumLand {
    std::string name, pack, screen; // "premium_land_2", what the store calls it, and where it lies
    static PremiumLand Of(int number);

    // Asks the player whether he wants it. Ready: he has got as far as it takes. False: nobody sells it.
    inline static const Hook<bool(const PremiumLand&, bool isReady)> Offer{
        [](const PremiumLand&, bool) { return false; }};
    inline static const Hook<bool(const PremiumLand&)> IsBought{[](const PremiumLand&) { return false; }};
    // A neighbour's island has one of its own, which his event sells.
    inline static const Hook<bool()> OfferIsland{[] { return false; }}, IsIslandBought{[] { return false; }};
    // In the player's money; empty while it can't be bought.
    inline static const Hook<std::string(const PremiumLand&)> PriceOf{[](const PremiumLand&) { return std::string(); }};
    // One of the area that is played was bought, from 1.
    static void Open(int number);
    static void Tapped(Component_FogArea& area, bool onBalloon = false);
};
