/*
 * Turns event tokens into progress. A receiver for each token looks up the event of its type and
 * passes the points to RecieveEventCurrency, which adds them to the saved record, raises the level
 * signal, sends icons flying and looks for step gifts. Those gifts open only on the event's own
 * island, so the same look is repeated on area entry.
 */
#include "bridge/AnalyticsUtils.h"
#include "engine/Moments.h"
#include "events/FlyingPoints.h"
#include "events/QZEventManager.h"
#include "events/UI_MainPanel_Event_Level.h"
#include "events/UIPanel_StageComplete.h"
#include "foundation/Sum.h"
#include "persistence/Commit.h"
#include "ui/UIManager.h"

namespace {
// On the island each step has a gift of its own. It is kept together with its mark until the player sees it.
void CheckStepRewardCollect(const QZEventDefinition& event, SaveData_Event& record) {
    if (QZEventManager::Here() != &event) return;
    for (std::size_t i = 0; i < std::min(event.tiers.size(), record.steps.size()); ++i) {
        // The mark is set just before the panel opens, so a step's gift comes once. A step whose
        // gift can't be read stays unmarked and is tried again at the next look.
        if (record.steps[i] || record.progress < event.tiers[i].scoreThreshold) continue;
        const RewardItem gift = DefinitionUtils::TryParseSplitBundleItem(event.tiers[i].stepReward);
        if (!gift) continue;
        record.steps[i] = true;
        UIPanel_StageComplete::Open(int(i) + 1, int(event.tiers.size()), gift);
    }
}
} // namespace

RewardTrack& QZEventManager::TrackOf(const QZEventDefinition& event) {
    RewardTrack& track = GetEventSaveData(event).track;
    // The steps are filled in from the definition at each call, so whoever counts them should get
    // the track here and not from the record.
    track.steps = event.GetTrackSteps();
    return track;
}

void QZEventManager::RecieveEventCurrency(const QZEventDefinition& event, int points, const Rewards::From& from) {
    SaveData_Event& record = GetEventSaveData(event);
    // Worked out afresh at each call, so it serves both before and after the points are added.
    const auto levelNow = [&] {
        const auto progress = event.GetEventProgress(record.progress);
        return progress ? progress->level : 0;
    };
    const int before = levelNow();
    if (points < 1 || !event.IsLive() || before >= event.GetMaxLevel()) return;
    // Zero progress marks the first points of this record, so this has to come before the sum.
    if (record.progress == 0) AnalyticsUtils::TrackActivityStart(event.type, "");
    record.progress = Sum(record.progress, points);
    AutoCommit::Soon();
    // One signal for each level gained: from level 2 to 4, listeners hear 3 and then 4.
    for (int level = before + 1; level <= levelNow(); ++level) OnEventLevelUp->Raise(event, level);
    FlyingPoints::Send("icon_Token", UI_MainPanel_Event_Level::NameOf(event), points, event.npcEvent ? 6 : 8, from);
    CheckStepRewardCollect(event, record);
}

void QZEventManager::InstallPoints() {
    UIManager::Add<UIPanel_StageComplete>([] { return UIPanel_StageComplete::Data(); });
    constexpr std::pair<const char*, EventTypeID> tokens[] = {{"eventtoken", EventTypeID::Type1_ResourceCollection},
                                                              {"eventtokennpc", EventTypeID::Type_NpcEvnet}};
    // Those of an event that is over are worth nothing any more.
    for (const auto& [token, type] : tokens)
        Rewards::SetReceiver(token, [type](const RewardItem& reward, const Rewards::From& from) {
            if (const QZEventDefinition* event = Of(type)) RecieveEventCurrency(*event, reward.Num, from);
            return true;
        });
    // Points may have come while he was elsewhere.
    Moments::Enter("area entry", "live events", [] {
        if (const QZEventDefinition* event = Here()) CheckStepRewardCollect(*event, GetEventSaveData(*event));
    });
}
