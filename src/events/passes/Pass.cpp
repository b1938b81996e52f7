/*
 * Gives out the prizes that wait on a track, and ties its panels and its ticket to the payments.
 * Both panels ask Now for their content, and Now calls back into TakeAll and Take. A paid order
 * opens the second row only after TakeTicket has agreed.
 */
#include "events/passes/Pass.h"
#include "hud/MainScreen.h"

void Pass::TakeAll() {
    const std::vector<TakenPrize> taken = TakeTrack(track, Points(), names.panel, names.then, names.earned);
    for (const auto& [step, row] : taken) Report(step, row);
}

TrackPanel::Data Pass::Now() {
    // Tell goes first: the fields below are laid over its answer, even over an empty one.
    TrackPanel::Data data = Tell();
    data.track = track;
    data.points = Points();
    data.ticketPanel = names.ticketPanel;
    data.take = [this](int step, Row row) { Take(step, row); };
    data.takeAll = [this] { TakeAll(); };
    return data;
}
void Pass::Refresh() const {
    MainScreen::Refresh();
    if (const Ref<PopupUIBase> panel = UIManager::GetUIByPrefabName(names.panel)) panel->Refresh();
}

void Pass::Enter(const std::string& seller, decltype(PackSeller::owns) owns) {
    UIManager::Add<TrackPanel>([this] { return Now(); }, names.panel);
    UIManager::Add<TicketPanel>([this] { return Now().Ticket(); }, names.ticketPanel);
    // One who has a ticket already can't use another. The order stays open, and comes again when he can; if he never
    // can, it brings gems.
    PackSeller::Add(seller, {.owns = std::move(owns), .paid = [this](PaidPack& pack) {
                                 if (track.hasPass && names.isForEver) return pack.GiveGems();
                                 // TakeTicket stands behind the test of hasPass because it already
                                 // notes the purchase, which a second ticket must not do.
                                 if (track.hasPass || !TakeTicket(pack)) return false;
                                 track.hasPass = pack.isHandedOut = true;
                                 UIManager::CloseUIPanel(names.ticketPanel);
                                 Refresh();
                                 return true;
                             }});
}
