#pragma once
#include "definitions/EconTypes.h"
#include "definitions/RewardItem.h"

// Rewards as panels show and hand them over.
namespace UIGlobal {
// Its picture: of money a heap, the larger the more it is.
std::string GetGiftRewardShowPrefabName(const GiftReward& gift);
// At once, with a word about it. Things are for home, unless the player shall have them where he is.
void GiveReward_WithTip(const std::vector<RewardItem>& list, EnumEconEarnType earned = EnumEconEarnType::AD,
                        bool inCurrentLevel = false);
// Early versions wrote down what they gave away from home, and never brought it. Now it comes, once.
void PayOldRecords();
} // namespace UIGlobal
