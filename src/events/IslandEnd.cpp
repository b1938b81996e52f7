/*
 * Settles what is left on an island when its event is over. One path opens the island's saved
 * level, takes out the objects that have a worth at home, saves the level without them and hands
 * out their worth in the same commit. The other path goes through the rewards still owed to the
 * island and owes them to the garden instead, leaving out what home doesn't know.
 */
#include "events/IslandEnd.h"
#include "definitions/BringSceneRewards.h"
#include "definitions/EconTypes.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Rewards.h"
#include "persistence/CommitTogether.h"
#include "persistence/LevelRecord.h"
#include "persistence/Prefs.h"
#include "ui/GiveReward.h"

namespace {
// What a tap on it would have brought. Jokers and helpers, for which he may have paid, are as good at home.
RewardItem WorthOf(const std::string& thing) {
    // Matched against the tap function in the object's definition, so what the object is called
    // doesn't matter. The amount is the definition's strength, cut to a whole number.
    constexpr std::pair<std::string_view, const char*> kinds[] = {{"CustomCall_CoinsTapped", "coins"},
                                                                  {"CustomCall_CrystalsTapped", "gems"},
                                                                  {"CustomCall_ManaTapped", "magicwand"}};
    const auto* kind = MatchObjectDefinition::GetDefinition(thing);
    // Asked before the tap behaviour, because a booster comes home as itself, one piece for each
    // object. The garden as target is also what later sends it by balloon.
    if (kind && kind->HasCategory("booster")) return {thing, 1, RewardTargetType::Garden};
    if (!kind || !kind->TapBehavior) return {};
    for (const auto& [call, money] : kinds)
        if (kind->TapBehavior->Event_CustomTapFunction == call) return {money, int(kind->Strength)};
    return {};
}
// Those of the islands have numbers of their own.
bool IsKnownAtHome(const std::string& thing) {
    const auto* kind = MatchObjectDefinition::GetDefinition(thing);
    // Codes from 20000 to 39999 belong to the islands: 19999 and 40000 are known at home, 20000 is
    // not.
    return kind && (kind->Code < 20000 || kind->Code >= 40000);
}
} // namespace

void IslandEnd::BringHome(const std::string& island) {
    SaveData_Level record;
    if (!PlayerDataPrefs::Instance().HasLevelData(island) || !LoadCustomStream(record, island)) return;
    std::vector<RewardItem> all;
    // One pass both adds up the worth and removes the object, so nothing can be paid for and still
    // lie in the record.
    std::erase_if(record.drawnObjects, [&](const SaveData_DrawnObject& thing) {
        const RewardItem worth = WorthOf(thing.prefabName);
        if (worth) UIGlobal::AddTo(all, worth);
        return bool(worth);
    });
    if (all.empty()) return;
    CommitTogether([&] {
        // The level is saved without the objects before anything is given. If that fails, the
        // commit is told so and no reward is handed out.
        if (!SaveCustomStream(record, island)) return false;
        for (const RewardItem& one : all)
            if (one.Target)
                Rewards::Owe(one); // by balloon
            else
                Rewards::Grant({one}, EnumEconEarnType::COLLECT);
        return true;
    });
}
void IslandEnd::SendOwedHome(RewardTargetType island) {
    BringSceneRewards& owed = BringSceneRewards::Instance();
    for (const BundleItem& item : owed.GetRewardsByTarget(island)) {
        // RemoveItem is called once for each piece, three times for a Num of 3. This happens for
        // unknown things too, so they leave the island's list without being owed anywhere else.
        for (int i = 0; i < item.Num; ++i) owed.RemoveItem(item.PrefabName, island);
        if (IsKnownAtHome(item.PrefabName)) Rewards::Owe({item.PrefabName, item.Num, RewardTargetType::Garden});
    }
}
