#pragma once
#include "definitions/EconTypes.h"
#include "definitions/RewardItem.h"

// Rewards as panels show and hand them over.
namespace UIGlobal {
// The thing that stands for it: money has one, too.
std::string GetGiftRewardShowTemplateName(const std::string& reward);
// "x5", of money its picture and the number; nothing for none.
std::string GetGiftRewardShowCount(const GiftReward& gift);
// At once, with a word about it. Things are for home, unless the player shall have them where he is.
void GiveReward_WithTip(const std::vector<RewardItem>& list, EnumEconEarnType earned = EnumEconEarnType::AD,
                        bool inCurrentLevel = false);
// Early versions wrote down what they gave away from home, and never brought it. Now it comes, once.
void PayOldRecords();
} // namespace UIGlobal
