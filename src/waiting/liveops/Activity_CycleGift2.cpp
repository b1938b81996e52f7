/*
 * Reads a row of gift packs and keeps the index of the next one to take. ClaimReward() only moves
 * that index on and saves it; giving out the rewards is left to its caller.
 */
#include "waiting/liveops/Activity_CycleGift2.h"

bool Activity_CycleGift2::ReadConfig(const Json& document) {
    gifts.GiftPacks = CyclePacks::Read(document["packages"]);
    openLevel = ActivityText::Whole(document, "open_lv");
    title = document.GetString("title");
    desc = document.GetString("desc");
    return DatedActivity::ReadConfig(document);
}
void Activity_CycleGift2::Fields(SavedKeys& keys) {
    int version = 2;
    keys("CycleGift2_Version", version);
    keys("CycleGift2_EndDate", EndDate);
    keys("CycleGift2_Index", gifts.currentIndex);
}
bool Activity_CycleGift2::ClaimReward(int index) {
    if (!CanBuy(index)) return false;
    ++gifts.currentIndex;
    SaveToLocal();
    return true;
}
