#pragma once
#include "ui/Parts.h"
#include "zoo/ZooSystem.h"

// A family of animals in the drawer, by its eldest: how many rest, and how rare they are.
class UI_ZooPack : public Button {
public:
    void RefreshInfo(const MatchObjectDefinition& eldest, int count, bool isChosen);
    void ShowFree(); // nobody rests there
    void Awake() override;

private:
    Ref<Thing> drawnObjectIcon;
    Ref<Tag> tipCircle;
};

// One animal that rests. Drawn out of the drawer it stands on the land again, and hangs on the finger.
class UI_ZooPackItem : public Pane {
public:
    UI_ZooPackItem() : Pane(Skin::Style(Look::Card)) {}
    void RefreshInfo(const MatchObjectDefinition* animal); // none: a bed that is free
    void Awake() override;
    bool WantsDrag(Vec2 moved) const override { return moved.y > std::abs(moved.x) / 4; }
    void Drag(Vec2 moved) override;

    static void Install();

private:
    std::string name;
    Ref<Thing> drawnObjectIcon;
    Ref<Label> lbl_LevelTip;
};
