#pragma once
#include "quests/MainGoals.h"
#include "ui/Parts.h"

// The card of a quest: what to make or find, in a few words, and how far the player is. A tap tells more.
class UIPanel_PellimarMainPanel_TaskItem : public Button {
public:
    static constexpr Vec2 Size{322, 118};
    void Awake() override;
    void PageRefresh(MainGoals& goal);
    // It hops when the player did something for it.
    void NumRefresh();

private:
    Ref<MainGoals> mainGoals;
    Ref<Thing> icon;
    Ref<Label> label_Title;
    Ref<ProgressBar> label_Progress;
    int TimesDoneSoFarCache = 0;
};

// All of them in a column on the main screen, the newest first. What is longer than its room scrolls.
class UIGridInTask : public Widget {
public:
    static constexpr float Gap = 12;
    static constexpr float Visible = 5.35f; // a piece of the next one tells that there are more
    void Awake() override;
    static void Install();

private:
    void TaskReposition();
    Ref<ScrollView> scrollView_Goal;
    Ref<Grid> uiGrid;
};
