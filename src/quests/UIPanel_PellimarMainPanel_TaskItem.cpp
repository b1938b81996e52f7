#include "quests/UIPanel_PellimarMainPanel_TaskItem.h"
#include "definitions/MainGoalDefinition.h"
#include "foundation/Terms.h"
#include "hud/MainScreen.h"
#include "motion/FlyTargets.h"
#include "motion/Tween.h"
#include "quests/MainGoalsManager.h"
#include "quests/UIPanel_TaskQuest.h"
#include "ui/UIManager.h"

using Card = UIPanel_PellimarMainPanel_TaskItem;

void Card::Awake() {
    Rect room = Area().Moved(0, 3).Inside(12, 10);
    icon = Add<Thing>("icon", room.CutLeft(76, 12));
    icon->hasGlow = true;
    label_Progress = Add<ProgressBar>("label_Progress", room.CutBottom(32, 4));
    label_Title = Add<Label>("label_Title", room, "", Skin::Dark(Skin::Note, TextStyle::Align::Left));
    onClick = [this] {
        UIManager::OpenUIPanel<UIPanel_TaskQuest>({mainGoals}, UILayer::Popup, ShowUIType::AddFirst, false);
    };
}
void Card::PageRefresh(MainGoals& goal) {
    const MainGoalDefinition& row = *goal.GoalDefinition;
    style = &Skin::Style(row.IsEventNpcGoal() ? Look::CardPass : Look::Card);
    icon->Set(row.IconPrefab);
    label_Title->SetText(ScriptLocalization::Get(row.KeyText));
    GetObject().SetName(goal.GoalID);
    FlyTargets::Set(goal.GoalID, *this);
    if (mainGoals.Get() != &goal) TimesDoneSoFarCache = goal.TimesDoneSoFar;
    mainGoals = goal;
    NumRefresh();
}
void Card::NumRefresh() {
    if (!mainGoals) return;
    const int done = mainGoals->TimesDoneSoFar, all = mainGoals->TimesToComplete;
    label_Progress->Set(float(done) / float(all), std::to_string(done) + "/" + std::to_string(all));
    if (std::exchange(TimesDoneSoFarCache, done) != done)
        Tween::PunchScale(GetObject(), "progress", 0.8f, {0.08f, 0.08f});
}

void UIGridInTask::Awake() {
    scrollView_Goal = Add<ScrollView>("scrollView_Goal", Area());
    uiGrid = scrollView_Goal->Add<Grid>("uiGrid", Rect(Card::Size));
    uiGrid->cell = Card::Size;
    uiGrid->gap = {Gap, Gap};
    TaskReposition();
    MainGoalsManager::OnAddGoal->Connect(*this, [this](MainGoals&) { TaskReposition(); });
    MainGoalsManager::OnComplete->Connect(*this, [this](MainGoals&) { TaskReposition(); });
    MainGoalsManager::OnProgress->Connect(*this, [this](MainGoals&) {
        for (Object* child : uiGrid->GetObject().Children())
            if (const Ref<Card> card = child->Get<Card>()) card->NumRefresh();
    });
}
// The view is no higher than its cards, so that fingers beside them touch the land.
void UIGridInTask::TaskReposition() {
    MainGoalsManager::Goals goals = MainGoalsManager::GetActiveGoals();
    std::erase_if(goals, [](const Ref<MainGoals>& goal) { return goal->Complete() || !goal->GoalDefinition; });
    std::ranges::reverse(goals);
    uiGrid->SetItems<Card>(goals.size(), [&](Card& card, int i) { card.PageRefresh(*goals[std::size_t(i)]); });
    scrollView_Goal->Put(Area().AtTop(std::min(size.y, uiGrid->size.y)));
    scrollView_Goal->Settle();
}
void UIGridInTask::Install() {
    MainScreen::AddIcon({.name = "Tasks",
                         .place = MainScreen::Place::Left,
                         .rank = 10,
                         .area = MainScreen::Home | MainScreen::Neighbours,
                         .make = [](Widget& parent, const std::string& name) -> Widget& {
                             const float height = (Card::Size.y + Gap) * Visible;
                             return parent.Add<UIGridInTask>(name, {Card::Size.x, height});
                         }});
}
