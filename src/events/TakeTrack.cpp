#include "events/TakeTrack.h"
#include "definitions/EconTypes.h"
#include "definitions/MatchObjectDefinition.h"
#include "fog/balloons/UIPanel_Tip_AirBalloon.h"
#include "hud/MainScreen.h"
#include "persistence/Commit.h"
#include "persistence/Prefs.h"

std::vector<TakenPrize> TakeTrack(RewardTrack& track, int points, const char* panel) {
    const RewardTrack before = track;
    std::vector<RewardItem> things, others;
    {
        // Gifts and marks are saved in one piece.
        const auto together = PlayerDataPrefs::Instance().HoldSaving();
        for (const RewardItem& gift : track.MarkAll(points)) {
            const bool isThing =
                MatchObjectDefinition::ContainsKey(gift.PrefabName) && !Rewards::IsForReceiver(gift.PrefabName);
            (isThing ? things : others).push_back(gift);
        }
        Rewards::Grant(others, EnumEconEarnType::REWARDED);
        UIPanel_Tip_AirBalloon::Open(things);
    }
    std::vector<TakenPrize> taken;
    for (int i = 0; i < int(track.steps.size()); ++i)
        for (const auto row : {RewardTrack::Free, RewardTrack::Pass})
            if (track.IsTaken(i, row) && !before.IsTaken(i, row)) taken.push_back({i, row});
    if (taken.empty()) return taken;
    Commit();
    if (!things.empty()) UIManager::CloseUIPanel(panel);
    MainScreen::Refresh();
    return taken;
}
