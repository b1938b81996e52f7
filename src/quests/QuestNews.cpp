#include "quests/QuestNews.h"
#include "board/InputManager.h"
#include "bubbles/Component_WorldPopup.h"
#include "definitions/MainGoalDefinition.h"
#include "engine/RunSettings.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "motion/FlyTargets.h"
#include "objects/NPCObject.h"
#include "quests/MainGoalsManager.h"
#include "quests/UIPanel_PellimarMainPanel_TaskItem.h"
#include "ui/AudioManager.h"
#include "ui/GuideGate.h"
#include "ui/LoadingScreen.h"
#include "ui/Popups.h"
#include "ui/UIManager.h"

namespace {
constexpr float ReadDone = 2.2f, ReadNew = 1.4f, PerMore = 0.4f, InARow = 1.2f, LeaveTime = 0.2f; // seconds
constexpr float MayorsEdge = 670, TopOfCards = Ribbon::Height * QuestNews::Scale;
constexpr float CardStep = UIGridInTask::Card::Size.y + Skin::Pair;
constexpr std::size_t AtOnce = 3, InARowAtMost = 9; // what else a new sheet brings comes without a word

bool IsSeen() {
    return Game::State() == GameStateID::InLevel && !LoadingScreen::IsSeen() && !UIManager::HasUI();
}
// What the player is asked over the board has to be seen, and nobody pays for what he taps blindly.
bool IsAskedAt(const Bounds& place) {
    return std::ranges::any_of(WidgetRoot::AllSeen(), [&](const WidgetRoot::Seen& seen) {
        const auto* button = dynamic_cast<TouchArea*>(seen.widget);
        const auto* question = dynamic_cast<Component_WorldPopup*>(seen.widget);
        if (!(button && button->wantsThought) && !(question && !question->IsLeftOpen())) return false;
        const Bounds area = seen.Area();
        return area.Left() < place.Right() && area.Right() > place.Left() && area.Bottom() < place.Top() &&
               area.Top() > place.Bottom();
    });
}
// The first few of those that wait.
template <class T> std::vector<T> TakeSome(std::vector<T>& from, std::size_t most = AtOnce) {
    const auto end = from.begin() + std::ptrdiff_t(std::min(most, from.size()));
    std::vector<T> taken(std::make_move_iterator(from.begin()), std::make_move_iterator(end));
    from.erase(from.begin(), end);
    return taken;
}
} // namespace

void QuestNews::Awake() {
    *current = *this;
    ghost = true;
    Begin();
}
void QuestNews::TellDone(const MainGoals& goal) {
    if (!RunSettings::Instance().stories || waiting->done.size() == InARowAtMost) return;
    const MainGoalDefinition& row = *goal.GoalDefinition;
    waiting->done.push_back(
        {goal.GoalID,
         {.name = Say(row.KeyText), .picture = row.IconPrefab, .rewards = MainGoalsManager::RewardsOf(goal)}});
    Begin();
}
Rewards::From QuestNews::PlaceOf(const MainGoals& goal, std::size_t reward) {
    if (const Ref<QuestNews> news = *current; news && news->card && news->shown == goal.GoalID)
        return UIPoint(news->card->PlaceOf(reward));
    const Ref<Widget> card = FlyTargets::Find(goal.GoalID);
    return card ? Rewards::From(UIPoint(card->GetObject().World().position.XY())) : Rewards::From();
}
void QuestNews::TellNew(MainGoals& goal) {
    const bool isKnown = std::ranges::any_of(waiting->begun, [&](const Ref<MainGoals>& one) { return one == &goal; });
    if (!RunSettings::Instance().stories || waiting->begun.size() == InARowAtMost || isKnown) return;
    waiting->begun.push_back(goal);
    Begin();
}

void QuestNews::Begin() {
    if (const Ref<QuestNews> news = *current; news && !news->telling) news->telling = news->StartRoutine(news->Tell());
}
Routine QuestNews::Tell() {
    while (!waiting->done.empty() || !waiting->begun.empty()) {
        // What has led to a new one is told first, and a lesson has its own words there, in the dark.
        co_await Until{[this] {
            return IsSeen() && !GuideGate::IsTutoring() && (!waiting->done.empty() || !Popups::Waits("story")) &&
                   HasRoom();
        }};
        if (!waiting->done.empty())
            co_await ShowDone();
        else
            co_await ShowNew();
    }
}
Panel& QuestNews::AddPage(const char* name) {
    Panel& page = Add<Panel>(name, Rect(TaskDoneCard::Size));
    page.GetObject().SetScale({Scale, Scale});
    return page;
}
// Where the page is, or the next one will be, with the mayor or the cards.
bool QuestNews::HasRoom() const {
    const bool isDone = card || !waiting->done.empty();
    const float cards = CardStep * float(std::min(AtOnce, waiting->begun.size()));
    const Vec2 from{-Size.x / 2, (Size.y + TopOfCards) / 2}; // with the ribbon
    const Vec2 to = isDone ? Vec2{MayorsEdge * Scale, -Size.y / 2} : Vec2{Size.x / 2, Size.y / 2 - TopOfCards - cards};
    const float unit = float(Screen::Instance().height) / Screen::UIHeight;
    const Vec2 middle = Screen::ToPixels(UIPoint(GetObject().World().position.XY()));
    const Bounds place = Bounds::Between(middle + from * unit, middle + to * unit);
    const bool isTouched = InputManager::IsDown() && place.Contains(InputManager::MouseFingerPosition());
    return !isInTheWay && !isTouched && !IsAskedAt(place);
}
// Who touches the land there has seen it; and what a panel covers after he could read it doesn't come back.
Routine QuestNews::LetRead(Ref<Panel> page, float seconds) {
    float age = 0;
    co_await Until{[&] {
        if (!IsSeen()) return age > InARow;
        age += Time::Step;
        const bool isHurried = !waiting->done.empty() || GuideGate::IsTutoring(); // which speaks soon
        return age > (isHurried ? InARow : seconds) || !HasRoom();
    }};
    Tweens::New(*page).Unscaled().Append(*page, LeaveTime, [](Panel& gone, float t) { gone.motion.alpha = 1 - t; });
    co_await RealSeconds{LeaveTime};
    Scene::Instance().Destroy(page->GetObject());
}
Routine QuestNews::ShowDone() {
    AudioManager::Play(AudioPlayID::TaskComplete);
    shown = waiting->done.front().id;
    std::vector<TaskDoneCard::Data> tasks;
    for (Done& task : TakeSome(waiting->done)) tasks.push_back(std::move(task.data));
    Panel& page = AddPage("CompleteTaskContent");
    // The mayor looks round its edge.
    constexpr float side = 400, hidden = 200, out = MayorsEdge - side / 2;
    Object& mayor =
        page.Add<Sprite>("speaker", {{hidden, -20}, {side, side}}, NPCObject::SkinOf("NPC_A_Dialog")).GetObject();
    mayor.SetAlpha(0); // until it is large enough to hide her
    Tweens::New(mayor)
        .Unscaled()
        .Wait(TaskDoneCard::ShowTime / 2)
        .Call([&mayor] { mayor.SetAlpha(1); })
        .Append(mayor, 0.4f, MoveTo({out, -20}), OutBack);
    card = page.Add<TaskDoneCard>("taskItem", page.Area(), tasks, Scale);
    co_await LetRead(page, ReadDone + PerMore * float(tasks.size() - 1));
}
Routine QuestNews::ShowNew() {
    const MainGoalsManager::Goals here = MainGoalsManager::GetActiveGoals();
    std::erase_if(waiting->begun,
                  [&](const Ref<MainGoals>& goal) { return !goal || goal->Complete() || !Contains(here, goal); });
    if (waiting->begun.empty()) co_return;
    AudioManager::Play(AudioPlayID::NewTask);
    Panel& page = AddPage("NewTaskContent");
    const Rect top = page.Area().AtTop(Ribbon::Height);
    page.Add<Ribbon>("label_Title", top.Middle(480, Ribbon::Height), Look::Leaf, Say("screen.tasks.added"));
    // In the order of the column, and beside the page: they stay when it goes.
    using Card = UIGridInTask::Card;
    std::vector<Ref<Card>> cards;
    const std::size_t count = std::min(AtOnce, waiting->begun.size());
    for (std::size_t i = 0; i < count; ++i) {
        const float below = TopOfCards + CardStep * (float(count - i) - 0.5f);
        MainGoals& goal = *waiting->begun[i];
        cards.push_back(Add<Card>("new", Rect(Card::Size).Moved(0, Size.y / 2 - below)));
        cards.back()->PageRefresh(goal);
        cards.back()->GetObject().SetName("new");
    }
    co_await LetRead(page, ReadNew + PerMore * float(count - 1));
    // Not over what a tap there has just opened, or may open yet: the column has them anyway.
    const bool mayFly = isInTheWay || HasRoom();
    TakeSome(waiting->begun, count); // others may have come meanwhile
    for (const Ref<Card>& one : cards)
        if (one) mayFly ? UIGridInTask::TasksMoveStart(*one) : Scene::Instance().Destroy(one->GetObject());
}
