/*
 * Keeps a puzzle in two steps: AddJigsaw() raises the number of pieces held, and TryUnlock() lays
 * one of them at a position. TryClaimReward() goes by the pieces laid, not by those held. It only
 * records the claim, so its caller has to give the reward. Each successful change is saved at
 * once.
 */
#include "waiting/liveops/Activity_Jigsaw.h"

bool Activity_Jigsaw::ReadConfig(const Json& document) {
    config = {.TotalJigsaw = ActivityText::Whole(document, "total_jigsaw"),
              .Rewards = ActivityText::NumberedRewards(document["rewards"])};
    return DatedActivity::ReadConfig(document);
}
void Activity_Jigsaw::ResetProgress() {
    jigsawCount = 0;
    unlockPos.clear();
    claimedReward.clear();
}
void Activity_Jigsaw::Fields(SavedKeys& keys) {
    int version = 2;
    keys("JIGSAW_Version", version);
    keys("JIGSAW_EndDate", EndDate);
    keys("JIGSAW_Count", jigsawCount);
    keys("JIGSAW_UnlockPos", unlockPos);
    keys("JIGSAW_Claimed", claimedReward);
    keys("JIGSAW_LeftOver", leftOver);
}

bool Activity_Jigsaw::AddJigsaw(int count) {
    if (!HasBegun() || count < 1 || jigsawCount >= config.TotalJigsaw) return false;
    // Takes no more than still fit: with 7 of 9 held, a count of 5 adds 2. Subtracting first also
    // keeps a huge count from overflowing.
    jigsawCount += std::min(count, config.TotalJigsaw - jigsawCount);
    SaveToLocal();
    return true;
}
bool Activity_Jigsaw::TryUnlock(int position) {
    // Needs a piece that is held but not yet laid. The insert stands last, so a refused position
    // isn't recorded; it fails by itself if the position is already filled.
    if (!HasBegun() || position < 1 || position > config.TotalJigsaw || int(unlockPos.size()) >= jigsawCount ||
        !unlockPos.insert(position).second)
        return false;
    SaveToLocal();
    return true;
}
bool Activity_Jigsaw::TryClaimReward(int pieces) {
    if (!HasBegun() || !config.Rewards.contains(pieces) || int(unlockPos.size()) < pieces ||
        !claimedReward.insert(pieces).second)
        return false;
    SaveToLocal();
    return true;
}
// Pieces that he has and didn't lay count as well.
std::vector<RewardItem> Activity_Jigsaw::Unclaimed() const {
    std::vector<RewardItem> all;
    for (const auto& [pieces, rewards] : config.Rewards)
        if (jigsawCount >= pieces && !HasClaimed(pieces)) all.insert(all.end(), rewards.begin(), rewards.end());
    return all;
}
