#pragma once
#include "definitions/RewardItem.h"

// What the player still has on an island, or waits for there, when its event is over.
namespace IslandEnd {
// Coins, gems and morning light that lie there are his at once, jokers and helpers come by balloon. The rest stays, as
// long as the island does.
void BringHome(const std::string& island);
// The next event is another's, with other things: what still waits for a balloon goes home, as far as home knows it.
void SendOwedHome(RewardTargetType island);
} // namespace IslandEnd
