#pragma once
#include "engine/Run.h"
#include "liveops/activities/ActivityBase.h"
#include "liveops/activities/CyclePacks.h"

// For a second garland of the server's; nothing uses it yet.
//
// Gifts in a row that come again with each turn. Whoever has taken the last one waits for the next turn.
class Activity_CycleGift2 : public DatedActivity, public Singleton<Activity_CycleGift2> {
public:
    bool HasCycleGift() const { return IsOn() && TimerService::UtcNow() < Turn().end; } // or it is announced
    bool CanBuy(int index) const { return HasBegun() && gifts.IsNext(index); }
    // True once: now its rewards are his.
    bool ClaimReward(int index);

    const CyclePacks& Gifts() const { return gifts; }
    int OpenLevel() const { return openLevel; }
    const std::string& Title() const { return title; }
    const std::string& Description() const { return desc; }

private:
    bool ReadConfig(const Json& document) override;
    void ResetProgress() override { gifts.currentIndex = 0; }
    void Fields(SavedKeys& keys) override;
    CyclePacks gifts;
    int openLevel = 0;
    std::string title, desc;
};
