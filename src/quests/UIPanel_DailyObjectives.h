#pragma once
#include "quests/DailyGoalsManager.h"
#include "ui/Parts.h"
#include "ui/PopupUIBase.h"

// Today's tasks: what each brings, the five big rewards with today's among them, and the time until there are others.
class UIPanel_DailyObjectives : public PopupUIBase {
public:
    void InitPanel() override;
    void OnRefresh() override;

private:
    void FillRow(ListRow& row, int i);
    void OnBtnFindClicked(const ListRow& row, int i);
    void JumpTop();
    std::vector<DailyGoals> dailyGoals; // as they are shown
    int pointAt = -1;                   // this row hops
    std::vector<Ref<GoodsCard>> rewards;
    std::vector<Rect> places; // of the rewards
    Ref<LongList<ListRow>> list;
    std::vector<Ref<Widget>> line; // until others come, above the list
    Ref<Label> label_Reset, label_AllDone;
};
