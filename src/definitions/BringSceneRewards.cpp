#include "definitions/BringSceneRewards.h"
#include "definitions/MatchObjectDefinition.h"
#include "persistence/Commit.h"

bool BringSceneRewards::AddItemToSavedBringRewards(const BundleItem& item) {
    if (item.Num < 1 || !MatchObjectDefinition::ContainsKey(item.PrefabName)) return false;
    rewards.push_back({item.PrefabName, item.Num, item.Target.value_or(RewardTargetType::Garden)});
    AutoCommit::Soon();
    return true;
}
std::vector<BundleItem> BringSceneRewards::GetRewardsByTarget(RewardTargetType target) const {
    std::vector<BundleItem> found;
    for (const Owed& owed : rewards)
        if (owed.target == target) found.emplace_back(owed.id, owed.amount, target);
    return found;
}
void BringSceneRewards::RemoveItem(const std::string& id, RewardTargetType target) {
    const auto owed = std::ranges::find_if(rewards, [&](const Owed& o) { return o.id == id && o.target == target; });
    if (owed == rewards.end()) return;
    if (--owed->amount < 1) rewards.erase(owed);
}
