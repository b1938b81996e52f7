#pragma once
#include <functional>

// A price and its goods, a gift and the mark that it was taken: all of it is saved at once, whatever else saves while
// it is done. The call says whether anything was done; if not, nothing is saved for it.
//     CommitTogether([&] {
//         if (!calendar.TryCollectCumulativeReward(7)) return false;
//         Rewards::Grant(gifts, EnumEconEarnType::REWARDED);
//         return true;
//     });
bool CommitTogether(const std::function<bool()>& call);
