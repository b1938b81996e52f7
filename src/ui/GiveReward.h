#pragma once
#include "definitions/Rewards.h"

// Rewards as panels show and hand them over.
namespace UIGlobal {
// Its picture: of money a heap, the larger the more it is.
std::string GetGiftRewardShowPrefabName(const GiftReward& gift);
// Its number: money with its sign, things as "x5".
std::string GetGiftRewardShowCount(const GiftReward& gift);
// One more in a list that shows each kind once, with all that comes of it.
void AddTo(std::vector<RewardItem>& list, const RewardItem& more);
// For a film, with a word about it. Things are for home, by balloon.
void GiveReward_WithTip(const std::vector<RewardItem>& list, const Rewards::From& from = {});
// Early versions wrote down what they gave away from home, and never brought it. Now it comes, once.
void PayOldRecords();
} // namespace UIGlobal
