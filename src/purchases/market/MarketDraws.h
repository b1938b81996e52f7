#pragma once
#include "definitions/MarketDefinition.h"
#include "definitions/MatchObjectDefinition.h"

// What the market chooses from when it is filled up. One chain of chests and three of buildings are in stock at a time,
// of those that the player knows; ripe crops don't come twice, but the dearer slots may repeat the cheap ones.
class MarketDraws {
public:
    using Definition = const MatchObjectDefinition*;
    using Kinds = MatchObjectDefinition::List;
    // None: nothing fits.
    Definition Draw(const MarketDefinition& slot);
    // For chests on the map: a chest, or a piece of the castle. Empty: nothing fits.
    static std::string GetAidName(RandomType type);

private:
    void Choose();
    bool isChosen = false;
    std::array<Kinds, 2> crops;  // for the cheap slots, for all others
    std::array<Kinds, 4> chains; // chests, the castle, two other buildings
};
