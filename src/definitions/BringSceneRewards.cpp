/*
 * Keeps what the player is owed in two stores. The first lists rewards by name and target: they
 * are added, read by target, and removed piece by piece once handed over, while those for
 * receivers are taken out all at once. The second holds whole lists for panels under a number:
 * SaveReward gives the number, Show only looks, and GetRewardByID takes the list out. What panels
 * of earlier runs never fetched is granted by GetAllMissReward.
 */
#include "definitions/BringSceneRewards.h"
#include "definitions/Currencies.h"
#include "definitions/EconTypes.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Rewards.h"
#include "foundation/Sum.h"
#include "persistence/Commit.h"

// What no sheet knows today waits for one that does.
bool BringSceneRewards::IsThing(const std::string& name) {
    return !Rewards::IsForReceiver(name) && MatchObjectDefinition::ContainsKey(name);
}
bool BringSceneRewards::AddItemToSavedBringRewards(const BundleItem& item) {
    if (!item || item.Num < 1) return false;
    const bool isThing = IsThing(item.PrefabName);
    const RewardTargetType target = item.Target.value_or(RewardTargetType::Garden);
    // A thing gets an entry of its own each time; anything else is added to the entry with the
    // same name and target. Points of 5 and then 3 make one entry of 8, while two equal things
    // make two entries.
    const auto known = std::ranges::find_if(
        rewards, [&](const Owed& owed) { return !isThing && owed.id == item.PrefabName && owed.target == target; });
    if (known == rewards.end())
        rewards.push_back({item.PrefabName, item.Num, target});
    else // points come by and by, perhaps for months
        known->amount = Sum(known->amount, item.Num);
    AutoCommit::Soon();
    return true;
}
std::vector<BundleItem> BringSceneRewards::GetRewardsByTarget(RewardTargetType target) const {
    std::vector<BundleItem> found;
    // These are copies: the entries stay owed until RemoveItem is called for them.
    for (const Owed& owed : rewards)
        if (owed.target == target && !Rewards::IsForReceiver(owed.id)) found.emplace_back(owed.id, owed.amount, target);
    return found;
}
std::vector<BundleItem> BringSceneRewards::TakeOutForReceivers() {
    std::vector<BundleItem> found;
    // The test runs exactly once for each entry, so it can collect in the same pass what it
    // removes.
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
    // One piece goes at a time, from the first entry that fits: 3 becomes 2, and 1 removes the
    // entry.
    if (--owed->amount < 1) rewards.erase(owed);
}

// ---- Rewards that panels hand out

namespace {
constexpr std::size_t MostKept = 100;
// A panel may still ask by its number when its rewards are long gone, so that no number comes twice in a run.
struct Numbers {
    int first = 0, next = 0;
};
PerRun<Numbers> numbers;
} // namespace

int BringSceneRewards::UIRewardManager::SaveReward(const std::vector<RewardItem>& list) {
    auto& all = Instance().UIRewardInfo;
    if (all.size() >= MostKept) {
        Log::Error("UI奖励异常");
        return -1;
    }
    // A first of 0 means that this run has given no number yet. It then starts above the highest
    // one saved, and at 101 at least: an empty store gives 101, a highest of 250 gives 251. The
    // upper bound keeps the sum far from the end of int.
    if (numbers->first == 0) {
        const int last = all.empty() ? 0 : all.rbegin()->first;
        *numbers = {.first = std::clamp(last, int(MostKept), 1 << 30) + 1};
        numbers->next = numbers->first;
    }
    const int id = numbers->next++;
    // If no reward in the list is valid, no entry is made; the number is returned all the same and
    // Show finds nothing under it.
    for (const RewardItem& reward : list)
        if (reward) all[id].list.push_back({reward.PrefabName, reward.Num});
    AutoCommit::Soon();
    return id;
}
std::vector<RewardItem> BringSceneRewards::UIRewardManager::Show(int id) {
    std::vector<RewardItem> list;
    if (const auto found = Instance().UIRewardInfo.find(id); found != Instance().UIRewardInfo.end())
        for (const UIReward& reward : found->second.list) list.emplace_back(reward.name, reward.count);
    return list;
}
std::vector<RewardItem> BringSceneRewards::UIRewardManager::GetRewardByID(int id) {
    // Read before it is erased; asking a second time gives an empty list.
    std::vector<RewardItem> list = Show(id);
    if (Instance().UIRewardInfo.erase(id) > 0) AutoCommit::Soon();
    return list;
}
void BringSceneRewards::UIRewardManager::GetAllMissReward() {
    std::vector<RewardItem> due;
    for (auto& [id, rewards] : Instance().UIRewardInfo) {
        // The numbers rise, so all from here on belong to this run. With first at 251, list 250 is
        // paid out and 251 waits for its panel. While first is 0 everything is from earlier runs.
        if (numbers->first > 0 && id >= numbers->first) break; // its panel is still to come
        std::erase_if(rewards.list, [&](const UIReward& reward) {
            // What no sheet knows today waits for one that does.
            const bool isKnown = UIHelper::GetCurrencyIDByString(reward.name) != CurrencyID::NONE ||
                                 Rewards::IsForReceiver(reward.name) || MatchObjectDefinition::ContainsKey(reward.name);
            if (isKnown) due.emplace_back(reward.name, reward.count);
            return isKnown;
        });
    }
    // Done after the loop, since erasing entries inside it would break the iteration. Lists with a
    // name still unknown stay.
    std::erase_if(Instance().UIRewardInfo, [](const auto& entry) { return entry.second.list.empty(); });
    if (!due.empty()) Rewards::Grant(due, EnumEconEarnType::REWARDED);
}
