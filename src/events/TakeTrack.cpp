/*
 * Collects the waiting prizes of a reward track in one go and hands them out in the way the
 * caller's AfterTaking asks for. TakeTrack marks the track, compares it with its earlier state,
 * and sorts each new prize into sending, balloon or direct grant. CloseSoon then closes the panel
 * after a pause where that is wanted.
 */
#include "events/TakeTrack.h"
#include "definitions/MatchObjectDefinition.h"
#include "fog/balloons/UIPanel_Tip_AirBalloon.h"
#include "hud/MainScreen.h"
#include "persistence/CommitTogether.h"
#include "purchases/TrackPanel.h"
#include "ui/UIManager.h"

namespace {
// Not at once: a finger on its way to the next prize would meet a button of the main screen.
void CloseSoon(const char* name) {
    constexpr float seconds = 1.2f;
    const Ref<PopupUIBase> panel = UIManager::GetUIByPrefabName(name);
    // The panel may not be open; the prizes are given all the same.
    if (!panel) return;
    panel->Refresh();
    Tweens::New(*panel).Unscaled().Wait(seconds).Call([&panel = *panel] { UIManager::CloseUIPanel(panel); });
}
} // namespace

std::vector<TakenPrize> TakeTrack(RewardTrack& track, int points, const char* panel, AfterTaking then,
                                  EnumEconEarnType earned) {
    // MarkAll doesn't tell what it changed, so a step counts as new if it is taken now and wasn't
    // in this copy.
    const RewardTrack before = track;
    std::vector<TakenPrize> taken;
    std::vector<RewardItem> things, arrived;
    const bool isAny = CommitTogether([&] {
        track.MarkAll(points);
        for (int i = 0; i < int(track.steps.size()); ++i)
            for (const auto row : {RewardTrack::Free, RewardTrack::Pass}) {
                if (!track.IsTaken(i, row) || before.IsTaken(i, row)) continue;
                taken.push_back({i, row});
                // A copy: what is granted may lead to a look at the track, which reads its steps anew.
                const RewardItem gift = track.steps[std::size_t(i)].gifts[row];
                const Rewards::From from = TrackPanel::PlaceOf(panel, i, row);
                if (then == AfterTaking::Stays)
                    Rewards::Send({gift}, earned, from);
                else if (MatchObjectDefinition::ContainsKey(gift.PrefabName) &&
                         !Rewards::IsForReceiver(gift.PrefabName))
                    things.push_back(gift);
                else {
                    Rewards::Grant({gift}, earned, from);
                    arrived.push_back(gift);
                }
            }
        UIPanel_Tip_AirBalloon::Open(things, {}, arrived);
        return !taken.empty();
    });
    if (!isAny) return taken;
    // Under MakesRoom the panel closes only if something goes by balloon; a track that gave just
    // currency stays open. Under Stays the list of things remains empty, so the panel isn't
    // closed.
    if (then == AfterTaking::Closes || !things.empty()) CloseSoon(panel);
    MainScreen::Refresh();
    return taken;
}
