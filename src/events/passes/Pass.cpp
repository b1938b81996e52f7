#include "events/passes/Pass.h"
#include "definitions/EconTypes.h"
#include "definitions/MatchObjectDefinition.h"
#include "fog/balloons/UIPanel_Tip_AirBalloon.h"
#include "hud/MainScreen.h"
#include "persistence/Commit.h"
#include "persistence/Prefs.h"

void Pass::TakeAll() {
    const RewardTrack before = track;
    std::vector<RewardItem> things, others;
    {
        // Gifts and marks are saved in one piece.
        const auto together = PlayerDataPrefs::Instance().HoldSaving();
        for (const RewardItem& gift : track.MarkAll(Points())) {
            const bool isThing =
                MatchObjectDefinition::ContainsKey(gift.PrefabName) && !Rewards::IsForReceiver(gift.PrefabName);
            (isThing ? things : others).push_back(gift);
        }
        Rewards::Grant(others, EnumEconEarnType::REWARDED);
        UIPanel_Tip_AirBalloon::Open(things);
    }
    if (things.empty() && others.empty()) return;
    Commit();
    for (int i = 0; i < int(track.steps.size()); ++i)
        for (const Row row : {Row::Free, Row::Pass})
            if (track.IsTaken(i, row) && !before.IsTaken(i, row)) Report(i, row);
    if (names.closes || !things.empty()) UIManager::CloseUIPanel(names.panel);
    MainScreen::Refresh();
}

TrackPanel::Data Pass::Now() {
    TrackPanel::Data data = Tell();
    data.track = track;
    data.points = Points();
    data.ticketPanel = names.ticketPanel;
    data.take = [this](int step, Row row) { Take(step, row); };
    return data;
}
void Pass::Refresh() const {
    MainScreen::Refresh();
    if (const Ref<PopupUIBase> panel = UIManager::GetUIByPrefabName(names.panel)) panel->Refresh();
}

void Pass::Enter(const std::string& seller, decltype(PackSeller::owns) owns) {
    UIManager::Add<TrackPanel>([this] { return Now(); }, names.panel);
    UIManager::Add<TicketPanel>([this] { return Now().Ticket(); }, names.ticketPanel);
    // One who has a ticket already can't use another. The order stays open, and comes again when he can.
    PackSeller::Add(seller, {.owns = std::move(owns), .paid = [this](PaidPack& pack) {
                                 if (track.hasPass || !TakeTicket(pack)) return false;
                                 track.hasPass = pack.isHandedOut = true;
                                 UIManager::CloseUIPanel(names.ticketPanel);
                                 Refresh();
                                 return true;
                             }});
}
