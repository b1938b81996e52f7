/*
 * Shows an offer with its packs, and reserves a foot when one price buys all.
 */
#include "purchases/PacksPanel.h"

void PacksPanel::InitPanel() {
    room = AddOffer(data.offer, Wide);
    if (!data.all.OrvelID.empty()) room = LeaveFoot(room);
}
void PacksPanel::OnRefresh() {
    ShowText(data.offer);
    ShowPacks(room, data.packs);
    if (!data.all.OrvelID.empty()) ShowPrice(data.all);
}
