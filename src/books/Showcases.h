#pragma once
#include "definitions/RewardItem.h"
#include "ui/MessagePanel.h"

class MatchObjectDefinition;

// What a showcase presents, and what comes with it: given once, when the player sees it.
struct NewFace {
    const MatchObjectDefinition* hero = nullptr;
    std::vector<RewardItem> rewards;
    std::function<void(UIPoint from)> give = [](UIPoint) {};
    // Each new neighbour and each new castle, at the next quiet moment.
    static void Install();
};

// A new neighbour steps onto the stage: who it is, and what he brings along.
class UIPanel_CharacterUnlock : public PopupUIBase {
public:
    NewFace data;
    using Data = NewFace;
    void InitPanel() override;
    void OnOpened() override;

private:
    Ref<Widget> m_2dSp_character, m_Lbl_Reward;
};

// A castle stands.
class UIPanel_CastleUnlock : public MessagePanel {
public:
    NewFace data;
    using Data = NewFace;
    void InitPanel() override;
    void OnOpened() override;

private:
    Ref<Widget> m_Lbl_Reward;
};
