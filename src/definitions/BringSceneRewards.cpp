#include "definitions/BringSceneRewards.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Rewards.h"
#include "persistence/Commit.h"

bool BringSceneRewards::AddItemToSavedBringRewards(const BundleItem& item) {
    const bool isForReceiver = Rewards::IsForReceiver(item.PrefabName);
    if (item.Num < 1 || (!isForReceiver && !MatchObjectDefinition::ContainsKey(item.PrefabName))) return false;
    const RewardTargetType target = item.Target.value_or(RewardTargetType::Garden);
    const auto known = std::ranges::find_if(rewards, [&](const Owed& owed) {
        return isForReceiver && owed.id == item.PrefabName && owed.target == target;
    });
    if (known == rewards.end())
        rewards.push_back({item.PrefabName, item.Num, target});
    else // points come by and by, perhaps for months
        known->amount = int(std::min<std::int64_t>(std::int64_t(known->amount) + item.Num, INT32_MAX));
    AutoCommit::Soon();
    return true;
}
std::vector<BundleItem> BringSceneRewards::GetRewardsByTarget(RewardTargetType target) const {
    std::vector<BundleItem> found;
    for (const Owed& owed : rewards)
        if (owed.target == target && !Rewards::IsForReceiver(owed.id)) found.emplace_back(owed.id, owed.amount, target);
    return found;
}
std::vector<BundleItem> BringSceneRewards::TakeOutForReceivers() {
    std::vector<BundleItem> found;
    std::erase_if(rewards, [&](const Owed& owed) {
        const bool isForReceiver = Rewards::IsForReceiver(owed.id);
        if (isForReceiver) found.emplace_back(owed.id, owed.amount, owed.target);
        return isForReceiver;
    });
    return found;
}
void BringSceneRewards::RemoveItem(const std::string& id, RewardTargetType target) {
    const auto owed = std::ranges::find_if(rewards, [&](const Owed& o) { return o.id == id && o.target == target; });
    if (owed == rewards.end()) return;
    if (--owed->amount < 1) rewards.erase(owed);
}
