#pragma once
#include "ui/Parts.h"
#include "ui/PopupUIBase.h"

// All ring puzzles, small, to choose from. Three more open with each level of the player.
class UIPanel_RingLevelSlot : public Pane {
public:
    UIPanel_RingLevelSlot() : Pane(Skin::Style(Look::Card)) {}
    void Info(int level);
    void Awake() override;

private:
    class Preview;
    Ref<Preview> preview;
    Ref<Label> label_Level;
    Ref<PushButton> btn;
};

class UIPanel_RingLevel : public PopupUIBase {
public:
    void InitPanel() override;
    void OnRefresh() override;
    void OnOpened() override;

private:
    Ref<LongList<UIPanel_RingLevelSlot>> list;
};
