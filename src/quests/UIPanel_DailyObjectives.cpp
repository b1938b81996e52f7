/*
 * Shows the day's tasks as a list under a row of big reward cards. InitPanel builds the widgets
 * and connects to the manager's change signal; OnRefresh then takes a new copy of the tasks,
 * restyles the cards and tells the list how many rows it has, and FillRow fills a row from that
 * copy by index. A tap claims what is complete, leads to where a task can be done, or, for the
 * task that asks for all others, glides to the first one left. When all are received, a countdown
 * takes the place of the list.
 */
#include "quests/UIPanel_DailyObjectives.h"
#include "definitions/DailyGoalDefinition.h"
#include "foundation/Terms.h"
#include "motion/Tween.h"
#include "quests/QuestFinder.h"
#include "ui/Messages.h"

namespace {
UIPoint PlaceOf(const Widget& widget) {
    return UIPoint(widget.GetObject().World().position.XY());
}
std::string AllDone(double seconds) {
    return Say("window.daily.quest.message.all.cleared") + "\n<sprite name=icon_Clock>" +
           TimeText::GetFormatCountDownTime(seconds);
}
} // namespace

void UIPanel_DailyObjectives::InitPanel() {
    // Low enough for the counters, which come over the panel while something flies to them.
    const Rect window(std::min(1440 * Skin::Widening(), size.x - 100), 914); // four tasks are seen
    Rect room = AddWindowAt(window.Moved(0, -57), Look::Leaf, Say("window.daily.quest.information.title"));
    // OnRefresh pairs rewards[i] with places[i], so cards of an earlier layout must not stay in
    // front.
    rewards.clear();
    const std::size_t count = DailyGoalsManager::PermanentCircle().size();
    places = room.CutTop(160, Skin::Tabs).Columns(int(count), Skin::Cards);
    for (const Rect& place : places) rewards.push_back(Container().Add<GoodsCard>("reward", place));

    Rect head = room.CutTop(56, Skin::Tabs);
    Container().Add<PushButton>("btn_RewardTip", head.CutRight(72, Skin::Cards), Look::Sky, "?").onClick = [] {
        UIPanel_EasyPopup::Open({.title = Say("window.daily.quest.information.title"),
                                 .content = Say("window.daily.quest.information.message")});
    };
    Sprite& clock = Container().Add<Sprite>("icon_Clock", head.CutLeft(56, Skin::Tabs), "icon_Clock");
    Label& title = Container().Add<Label>("label_ResetTitle", head, Say("screen.tasks.reset"),
                                          Skin::Dark(Skin::Value, TextStyle::Align::Left));
    // The title's measured width is cut off, so the countdown starts right behind the words in any
    // language.
    head.CutLeft(title.Extent().x, Skin::Tabs);
    label_Reset = Container().Add<Label>("label_ResetCountDown", head, "",
                                         Skin::Dark(Skin::Value, TextStyle::Align::Left, Skin::Quiet));
    line = {clock, title, label_Reset};
    list = Container().Add<LongList<ListRow>>("scrollView", room, Vec2{0, ListRow::Height},
                                              [this](ListRow& row, int i) { FillRow(row, i); });
    label_AllDone = Container().Add<Label>("label_centre_ResetCountDown", room.Inside(60, 20), "",
                                           Skin::Dark(Skin::Value, TextStyle::Align::Centre, Skin::Quiet));
    DailyGoalsManager::OnChanged->Connect(*this, [this] { OnRefresh(); });
}

// While the player looks at them they keep their places: a second tap shall not meet another task.
void UIPanel_DailyObjectives::OnRefresh() {
    std::vector<DailyGoals> now = DailyGoalsManager::GetTodayGoals();
    // The key is a task's index in the list shown until now. With A, B, C shown and C, A, D, B
    // coming in, the result is A, B, C, D: a new one gets the end index and goes last. At first
    // nothing is shown, all keys are 0, and the stable sort keeps the manager's order. The old
    // list may be replaced only after this.
    std::ranges::stable_sort(now, {}, [this](const DailyGoals& goal) {
        return std::ranges::find(dailyGoals, goal.GoalID, &DailyGoals::GoalID) - dailyGoals.begin();
    });
    dailyGoals = std::move(now);
    constexpr float larger = 1.15f;
    const int today = DailyGoalsManager::CurentPermanentIndex();
    for (int i = 0; i < int(rewards.size()); ++i) {
        // With today at 2, cards 0 and 1 are ticked, card 2 only once it was received, and cards 3
        // and 4 are not.
        const bool isTaken = i < today || (i == today && DailyGoalsManager::IsTodayReceived());
        rewards[std::size_t(i)]->Set({.name = Say("Obj/DuzarUdir/tips10", i + 1),
                                      .picture = DailyGoalsManager::PermanentCircle()[std::size_t(i)].PrefabName,
                                      .tag = i == today ? Say("window.daily.quest.reward.check") : "",
                                      .look = i == today ? Look::CardGold : Look::Card,
                                      .isDone = isTaken});
        const bool isNext = i == today && !isTaken;
        // Half of the added width: a card of 200 grows to 230, so an outer one moves 15 inwards
        // and its outer edge stays where it was.
        const float scale = isNext ? larger : 1, more = places[std::size_t(i)].Width() * (scale - 1) / 2;
        // The outer ones grow inwards.
        const float aside = i == 0 ? more : i + 1 == int(rewards.size()) ? -more : 0;
        rewards[std::size_t(i)]->Put(places[std::size_t(i)].Moved(aside, 0));
        rewards[std::size_t(i)]->GetObject().SetScale(scale);
        // Last among the siblings, so that the enlarged card lies over its neighbours.
        if (isNext) rewards[std::size_t(i)]->GetObject().SetOrder(Container().GetObject().Children().size() - 1);
    }
    // Also true for an empty list, so without tasks the panel looks as it does when all are
    // received.
    const bool isAllDone = std::ranges::all_of(dailyGoals, &DailyGoals::m_received);
    for (const Ref<Widget>& widget : line) widget->GetObject().SetActive(!isAllDone);
    label_AllDone->GetObject().SetActive(isAllDone);
    // Only the label that is visible now counts down. At the end the manager is asked for the new
    // tasks.
    Countdown::On(isAllDone ? *label_AllDone : *label_Reset,
                  {.end = DailyGoalsManager::GetDailyRefreshTime(),
                   .form = isAllDone ? AllDone : TimeText::GetFormatCountDownTime,
                   .atEnd = [] { DailyGoalsManager::UpdateTodayGoals(); }});
    list->SetCount(isAllDone ? 0 : dailyGoals.size());
}

void UIPanel_DailyObjectives::FillRow(ListRow& row, int i) {
    const DailyGoals& goal = dailyGoals[std::size_t(i)];
    const DailyGoalDefinition& definition = *goal.GoalDefinition;
    // Capped for the display: 7 of 5 reads "5/5". Where nothing is to be counted, the bar is full,
    // which also avoids a division by zero.
    const int all = goal.TimesToComplete(), done = std::min(goal.TimesDoneSoFar, all);
    row.AtRight<Thing>("reward", 84).Set(definition.Reward1.PrefabName);
    row.AtRight<Thing>("reward", 84).count.text = std::to_string(definition.Reward1.Num);
    const char* button =
        goal.Complete() ? "window.daily.quest.task.button.claim" : "window.daily.quest.task.button.help";
    row.Set({.name = Say(definition.KeyDec),
             .picture = definition.IconPrefab,
             .note = goal.IsOfAll() ? Say("window.daily.quest.todays.reward.text") : "",
             .button = goal.m_received ? "" : Say(button),
             .look = goal.MayCollect() ? Look::CardGold : Look::Card,
             .buttonLook = goal.Complete() ? Look::Leaf : Look::Sky,
             .progress = all > 0 ? float(done) / float(all) : 1,
             .count = std::to_string(done) + "/" + std::to_string(all),
             .isDone = goal.m_received});
    // Set at each filling, so that a tap always goes with the index this row was last filled for.
    row.btn->onClick = [this, &row, i] { OnBtnFindClicked(row, i); };
    if (i != pointAt) return;
    // Cleared before the hop, so later fillings of the same row don't repeat it.
    pointAt = -1;
    Tween::PunchScale(row.GetObject(), "here", 3, {0.015f, 0.1f});
}
// The first of those that are left comes to the top, and hops.
void UIPanel_DailyObjectives::JumpTop() {
    const int first = int(std::ranges::find(dailyGoals, false, &DailyGoals::m_received) - dailyGoals.begin());
    // The row is marked only when the glide is over; the refresh then fills the rows again, and
    // FillRow makes the marked one hop.
    list->GlideToItem(first, {.atEnd = [this, first] {
                          pointAt = first;
                          list->Refresh();
                      }});
}

void UIPanel_DailyObjectives::OnBtnFindClicked(const ListRow& row, int i) {
    // A copy, because OnRefresh replaces dailyGoals, and the goal is still read after the call
    // that finishes it.
    const DailyGoals goal = dailyGoals[std::size_t(i)];
    const DailyGoalDefinition& definition = *goal.GoalDefinition;
    if (goal.Complete()) {
        const auto today = std::size_t(DailyGoalsManager::CurentPermanentIndex());
        // The reward flies from today's big card if the task is the one for all, otherwise from
        // the tapped row.
        DailyGoalsManager::FinishDailyGoals(
            goal.GoalID, PlaceOf(goal.IsOfAll() ? *rewards[today] : static_cast<const Widget&>(row)));
        if (goal.IsOfAll()) CloseBtnClickedEvent();
    } else if (goal.IsOfAll())
        JumpTop();
    else {
        // The panel is closed first, then the search begins, as it leads the player away from
        // here.
        CloseBtnClickedEvent();
        QuestFinder::Find(definition.ObjectiveType, "", definition.ObjectTargetCategory);
    }
}
