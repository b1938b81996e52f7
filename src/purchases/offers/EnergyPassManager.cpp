/*
 * Sells a pass once and then hands out a gift for each listed level the player has reached. The
 * remote document lists levels and gifts; Track turns them into steps and marks those found in
 * receivedList, and the methods that need the steps build them afresh. The panel gets its data
 * from Now and calls back into Take, which writes the level down and grants the gift.
 */
#include "purchases/offers/EnergyPassManager.h"
#include "definitions/EconTypes.h"
#include "definitions/Remote.h"
#include "engine/Moments.h"
#include "foundation/NumberText.h"
#include "foundation/Terms.h"
#include "persistence/CommitTogether.h"
#include "persistence/Player.h"
#include "ui/Icons.h"

namespace {
constexpr int OpenLevel = 6;
const Json& Document() {
    return RemoteConfig::Document("energypass_reward");
}
} // namespace

void EnergyPassManager::Install() {
    Offer::Install();
    Moments::Enter("main screen", "energy pass", TryPushPanel);
}
void EnergyPassManager::TryPushPanel() {
    if (PlayerLevel() >= OpenLevel) TryBegin();
}
int EnergyPassManager::Limit() const {
    // Without a positive pay ID and a pack name that begins like the row's, the document counts as
    // not served and the limit is 0.
    const bool isServed = Document().GetInt("payid") > 0 && Document().GetString("Pack_id").starts_with(row.pack);
    return isServed && Document().GetBool("open") && !Track().steps.empty() ? 1 : 0;
}
// Steps above the player's level count here too, while Ready counts by the level he has now.
bool EnergyPassManager::HasMore() const {
    return bought > 0 && std::ranges::count(Track().taken[RewardTrack::Pass], false) > 0;
}
int EnergyPassManager::Ready() const {
    return bought > 0 ? Track().Waiting(PlayerLevel()) : 0;
}

// What is taken is written down by its level, as the steps may change.
RewardTrack EnergyPassManager::Track() const {
    RewardTrack track{.hasPass = bought > 0, .isOfLevels = true};
    for (const Json& entry : Document()["rewards"].Items()) {
        const RewardItem gift(std::string_view(entry.GetString("item")));
        const int level = entry.GetInt("lv");
        // Unusable entries are dropped before either list grows, so that a step and its taken mark
        // share one index.
        if (!gift || gift.Num < 1 || level < 1) continue;
        track.steps.push_back({.need = level, .gifts = {RewardItem(), gift}});
        track.taken[RewardTrack::Pass].push_back(Contains(receivedList, level));
    }
    return track;
}
void EnergyPassManager::Take(int step, const Rewards::From& from) {
    const RewardTrack track = Track();
    if (!track.hasPass || !track.IsReady(step, RewardTrack::Pass, PlayerLevel())) return;
    // The level and its gift are committed together; apart, an interruption could lose the gift or
    // let it be taken twice.
    CommitTogether([&] {
        receivedList.push_back(track.steps[std::size_t(step)].need);
        Rewards::Grant({track.steps[std::size_t(step)].gifts[RewardTrack::Pass]}, EnumEconEarnType::REWARDED, from);
        return true;
    });
    Refresh();
}

EnergyPassManager::Panel::Data EnergyPassManager::Now() const {
    Panel::Data data{.offer = {.title = Say("Obj/DuzarUdir/tips3"),
                               .text = Say("Obj/DuzarUdir/tips4") + "\n" + Say("Obj/DuzarUdir/tips5"),
                               .hero = "NPC_B_Dialog",
                               .scenery = row.scenery,
                               .look = Look::Grape},
                     .track = Track(),
                     .level = PlayerLevel(),
                     .pack = {.SaveID = Document().GetString("Pack_id"), .OrvelID = Document().GetString("payid")},
                     .take = [](int step, const Rewards::From& from) { Instance().Take(step, from); }};
    data.pack.TakeCost();
    // All of it together, when it is all the same.
    RewardItem sum;
    // Gifts of 50, 50 and 100 of one item give a value of 200. At the first step with another item
    // the method returns with no value set.
    for (const RewardTrack::Step& step : data.track.steps) {
        const RewardItem& gift = step.gifts[RewardTrack::Pass];
        if (sum && sum.PrefabName != gift.PrefabName) return data;
        sum.PrefabName = gift.PrefabName;
        sum.AddNum(gift.Num);
    }
    data.offer.value = NumberText::Whole(sum.Num);
    data.offer.valueWords = "<sprite name=" + UIHelper::GetPrefabNameByString(sum.PrefabName) + ">";
    return data;
}
