/*
 * Begins the three-day gift when the fog group F4 is destroyed, reads its goods from the served
 * packs, and tells by IsOver when RemoteValue3DayPackData may follow.
 */
#include "purchases/offers/NewPlayerGiftManager.h"
#include "definitions/ReadGoods.h"
#include "fog/Component_FogArea.h"

void NewPlayerGiftManager::Install() {
    Offer::Install();
    Component_FogArea::OnDestroyFog->Connect([](FogGroupID group) {
        if (group == FogGroupID::F4) TryBegin();
    });
}
bool NewPlayerGiftManager::IsOver() {
    const NewPlayerGiftManager& my = Instance();
    // An unset end means that it hasn't begun, so then only a limit below 1 makes it over.
    return my.Limit() < 1 || (my.end != DateTime() && !IsOpen());
}
NewPlayerGiftManager::Goods NewPlayerGiftManager::OnOffer() const {
    const Json packs = Served()["packs"];
    return {ReadGoods(packs["Pack_Day_1"]["items"]), ReadGoods(packs["Pack_Day_2"]["items"]),
            ReadGoods(packs["Pack_Day_3"]["items"])};
}
