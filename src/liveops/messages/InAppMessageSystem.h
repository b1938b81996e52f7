#pragma once
#include "definitions/Price.h"
#include "definitions/Rewards.h"
#include "liveops/messages/InAppMessageSystemBase.h"

// What messages bring is offered to the player: a panel comes by itself when he has a moment, and its icon hangs on the
// main screen for as long as it lives. He gets it once, also when the game ends in the middle.
class InAppMessageSystem : public InAppMessageSystemBase, public Singleton<InAppMessageSystem> {
public:
    static void Install();
    // The current pack. False: there is none, or the panel can't come now.
    bool ShowInAppMessage();
    // For a price, if it has one. He gets it once.
    void GiveInAppMessageReward(const Pack& pack, const PrefabItem& price = {}, const Rewards::From& from = {});
    bool CanShowMainPanelCountDown() const;

private:
    void TryShowPackUIAuto() override;
    bool IsWanted(const Pack& pack) const override;
    void OnFirstShown(const Pack& pack) override;
    bool ShowWhenAsked(const std::string& packID);
    bool isAsked = false; // its turn among all that shows itself hasn't come yet
};
