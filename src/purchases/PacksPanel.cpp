#include "purchases/PacksPanel.h"

void PacksPanel::InitPanel() {
    room = AddOffer(data.offer, Wide);
    if (!data.all.OrvelID.empty()) room = LeaveFoot(room);
}
void PacksPanel::OnRefresh() {
    ShowPacks(room, data.packs);
    if (!data.all.OrvelID.empty()) ShowPrice(data.all);
}
