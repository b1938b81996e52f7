#pragma once
#include "definitions/Rewards.h"
#include "engine/widgets/Views.h"
#include "ui/PopupUIBase.h"

// Presents what was given for the board, here or elsewhere: it goes into balloons, one for each area, that leave when
// the player has seen them.
class UIPanel_Tip_AirBalloon : public PopupUIBase {
public:
    // Gives it, too. What has come already, like money, is only listed with it.
    static void Open(const std::vector<RewardItem>& items, const Rewards::From& from = {},
                     const std::vector<RewardItem>& arrived = {});
    // The same for what was sent already. Without anything in a balloon he isn't told. What he has just tapped for
    // needn't wait for its turn, however much else greets him.
    static void Tell(const Rewards::Granted& sent, bool isAwaited = false);
    // Says over those that wait to be presented where they come from.
    static void Explain(const std::string& term) {
        if (!prizes->empty()) *about = term;
    }
    static bool IsAwaited() { return !prizes->empty(); }
    // He has got one of them before he was told: that one isn't presented any more.
    static void Unpack(const std::string& thing);
    // They have left before he had time to look.
    static void Forget() {
        prizes->clear();
        about->clear();
    }
    void InitPanel() override;
    void OnOpened() override;
    void OnRemove() override { Forget(); }
    void CloseBtnClickedEvent() override;

private:
    static bool Show();
    inline static PerLevel<std::vector<RewardItem>> prizes;
    inline static PerLevel<std::string> about; // a term
    Ref<Label> label_continue;
    bool allowClose = false;
};
