/*
 * Shows the running quests as cards and keeps their column in step with MainGoalsManager. InitTask
 * builds the list anew, Take carries over the cards that stay, SlotOf says where each belongs, and
 * Update moves them there bit by bit through Lay. Arrange fits the scroll view, the shelf and the
 * button to the number of cards, so it has to run after the list or isUnfolded changes. Progress
 * alone refreshes the numbers without a new list. TasksMoveStart lets a card that was shown
 * elsewhere fly in, and uncovers a new card in the column when the flight is over.
 */
#include "quests/UIPanel_PellimarMainPanel_TaskItem.h"
#include "definitions/MainGoalDefinition.h"
#include "engine/drawing/Raster.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "engine/widgets/Brush.h"
#include "foundation/Game.h"
#include "foundation/Geometry.h"
#include "foundation/NumberText.h"
#include "foundation/Terms.h"
#include "hud/MainScreen.h"
#include "motion/FlyTargets.h"
#include "motion/Tween.h"
#include "quests/MainGoalsManager.h"
#include "quests/QuestNews.h"
#include "quests/UIPanel_TaskQuest.h"
#include "ui/GuideGate.h"
#include "ui/OpenThings.h"
#include "ui/UIManager.h"
#include <numbers>

using Card = UIPanel_PellimarMainPanel_TaskItem;

// ---- A card

namespace {
constexpr float Foot = 32, AboveFoot = 4;
// A card's room is cut into the picture and, beside it, the words.
Rect CutPicture(Rect& room) {
    // Awake and ShowNumber both cut through here, so that the bar under a long title lands exactly
    // on the icon's foot.
    room = room.Moved(0, 3).Inside(12, 10);
    return room.CutLeft(76, 12);
}
} // namespace
void Card::Awake() {
    Rect room = Area();
    icon = Add<Thing>("icon", CutPicture(room));
    icon->hasGlow = true;
    // The bar and the plain count share this strip: ShowNumber leaves the label empty whenever it
    // shows the bar.
    const Rect foot = room.CutBottom(Foot, AboveFoot);
    label_Progress = Add<ProgressBar>("label_Progress", foot);
    label_Once = Add<Label>("label_Once", foot, "", Skin::Dark(Skin::Note, TextStyle::Align::Left, Skin::Quiet));
    label_Title = Add<Label>("label_Title", room, "", Skin::Dark(Skin::Note, TextStyle::Align::Left));
}
void Card::Show(const std::string& picture, const std::string& title, Look look, int done) {
    style = &Skin::Style(look);
    icon->Set(picture);
    label_Title->SetText(title);
    // The ShowNumber that follows finds the same number here, so a card that is being filled
    // doesn't hop.
    TimesDoneSoFarCache = done;
}
// Picks bar or plain count, and makes room for the title. The number of things to do must be above
// zero, as it is divided by.
void Card::ShowNumber(const MainGoals::Progress& progress) {
    const auto& [done, all] = progress;
    const std::string count = progress.Text();
    label_Progress->Show(all > 1);
    // A title of three lines needs the room: then the bar lies at the picture's foot, and "0/1" nowhere.
    Rect whole = Area();
    const Rect picture = CutPicture(whole);
    Rect above = whole;
    const Rect foot = above.CutBottom(Foot, AboveFoot);
    // Measured in the smaller room, wherever the title lies at the moment. Otherwise a title that
    // was given the whole room could count as short at the next refresh, and jump back and forth.
    const bool isLong = label_Title->caption.Layout(above.Size()).lines.size() > 2;
    label_Title->Put(isLong ? whole : above);
    label_Progress->Put(isLong ? picture.AtBottom(Foot) : foot);
    const bool fits = !isLong || count.size() <= 6; // large numbers are too wide for the picture's foot
    // Under a long title "12/100" has six characters and stays, while 120 of 500 becomes 24
    // percent. The fraction is cut off: 2 of 3 gives 66. The 100.0 keeps large counts from
    // overflowing an int.
    label_Progress->Set(float(done) / float(all), fits ? count : NumberText::Percent(int(100.0 * done / all)));
    label_Once->SetText(all > 1 || isLong ? "" : count);
    if (std::exchange(TimesDoneSoFarCache, done) != done)
        Tween::PunchScale(GetObject(), "progress", 0.8f, {0.08f, 0.08f});
}
// Also runs for cards that are in the column already, at each InitTask, so it has to set
// everything anew. mainGoals must be set before NumRefresh, which tells a quest from the pass by
// it.
void Card::PageRefresh(MainGoals& goal) {
    const MainGoalDefinition& row = *goal.GoalDefinition;
    Show(row.IconPrefab, Say(row.KeyText), row.IsEventNpcGoal() ? Look::CardPass : Look::Card, goal.Shown().done);
    GetObject().SetName(goal.GoalID);
    mainGoals = goal;
    onClick = [this] {
        UIManager::OpenUIPanel<UIPanel_TaskQuest>({mainGoals}, UILayer::Popup, ShowUIType::AddFirst, false);
    };
    NumRefresh();
}
// Leaves mainGoals empty. That is the mark by which NumRefresh, Take and Update know the card of
// the pass.
void Card::PageRefresh(const BattlePassTask& task) {
    Show(task.icon, task.title, Look::CardPass, task.done);
    GetObject().SetName("BattlePass");
    onClick = [] { // to what is asked for by then
        if (const auto now = UIGridInTask::GetBPCurentTask(); now && now->find) now->find();
    };
    NumRefresh();
}
// When the pass has no task any more, the card keeps its last words until Update notices and has
// the list built without it.
void Card::NumRefresh() {
    if (mainGoals)
        ShowNumber(mainGoals->Shown());
    else if (const auto task = UIGridInTask::GetBPCurentTask()) {
        icon->Set(task->icon); // it may have moved on to the next one
        label_Title->SetText(task->title);
        ShowNumber({task->done, std::max(1, task->all)});
    }
}
// From here on Draw paints the card by hand. The title is hidden as a widget, but its caption and
// place are still read there.
void Card::TakeOff() {
    isFlying = true;
    for (Widget* words : std::initializer_list<Widget*>{label_Progress.Get(), label_Once.Get(), label_Title.Get()})
        words->Show(false);
}
// Boxes and labels always lie level.
void Card::Draw(const Brush& brush) {
    if (!isFlying) return Button::Draw(brush);
    // Whole degrees keep the number of baked pictures small: a lean between 0 and 30 needs at most
    // 31 for each look.
    const int lean = int(std::lround(GetObject().World().angle));
    // The card's diagonal, about 343 for 322 by 118, so that the square holds it at any angle.
    const float side = Size.Length();
    const BoxStyle& face = *style;
    // The name has to tell apart whatever changes the picture, here the angle and the look.
    // Another look for flying cards would need its own ending.
    brush.Baked("flying card " + std::to_string(lean) + (face == Skin::Style(Look::Card) ? "" : " pass"),
                Rect(side, side), [face, lean, side](Raster& on) {
                    const float unit = float(on.Width()) / side;
                    const Vec2 middle{float(on.Width()) / 2, float(on.Height()) / 2};
                    const auto box = [&](float less) {
                        // The corner radius shrinks along with the box, so the line keeps its
                        // width around the corners, too.
                        const Vec2 size = (Size - Vec2{2 * less, 2 * less}) * unit;
                        return Figure::Box(middle, size, (face.radius - less) * unit).Turned(float(-lean));
                    };
                    on.Draw(box(0), face.line);
                    on.Draw(box(face.lineWidth), {face.face, face.faceBelow});
                });
    const Caption& title = label_Title->caption;
    const TextLayout& words = title.Layout(label_Title->size);
    const float step = words.size * TextLayout::LineHeight, turn = float(lean) * std::numbers::pi_v<float> / 180;
    Vec2 at = label_Title->GetObject().Local().position.XY();
    at.x -= label_Title->size.x / 2;
    // Up to the middle of the first line, as the block is centred on the label: three lines lie at
    // plus one step, zero and minus one step.
    at.y += step * float(words.lines.size() - 1) / 2;
    TextStyle written = title.style;
    written.align = TextStyle::Align::Centre;
    // The size that the layout arrived at, to which its line widths belong.
    written.size = words.size;
    for (const TextLayout::Line& line : words.lines) {
        // Text is drawn around its middle. Half the line's width from the common left edge keeps
        // the lines flush left, and the middle is then turned about the card's centre.
        const Vec2 centre = at + Vec2{line.width / 2, 0};
        const Vec2 turned{centre.x * std::cos(turn) - centre.y * std::sin(turn),
                          centre.x * std::sin(turn) + centre.y * std::cos(turn)};
        brush.Text(line.Text(), turned, written, float(lean));
        at.y -= step;
    }
}

// ---- The column

namespace {
// Empty outside the home areas and as long as the guide keeps the pass locked. Update compares
// with this answer to see whether the card has to come or go.
std::optional<BattlePassTask> PassNow() {
    const bool hasPass = Game::InAHomeArea() && !GuideGate::IsLegal_Local(SoftGuideType::lockBattlePass);
    return hasPass ? UIGridInTask::GetBPCurentTask() : std::nullopt;
}
} // namespace

void UIGridInTask::Install() {
    MainScreen::AddIcon({.name = "Tasks",
                         .place = MainScreen::Place::Left,
                         .rank = 10,
                         .area = MainScreen::Home | MainScreen::Neighbours,
                         .make = [](Widget& parent, const std::string& name) -> Widget& {
                             const float height = Pitch * Visible + MoreButton::Size.y;
                             return parent.Add<UIGridInTask>(name, {Card::Size.x, height});
                         }});
}
void UIGridInTask::Awake() {
    *current = *this;
    shelf = Add<Pane>("quests", Rect(), Skin::Style(Look::Bubble));
    scrollView_Goal = Add<ScrollView>("scrollView_Goal", Area());
    scrollView_Goal->margin = 10; // for the shadows
    uiGrid = scrollView_Goal->Add("uiGrid", Rect(Card::Size));
    btn_More =
        Add<MoreButton>("btn_More", Area().AtBottom(MoreButton::Size.y).Middle(MoreButton::Size.x, MoreButton::Size.y));
    btn_More->onClick = [this] { Unfold(!isUnfolded); };
    const Vec2 beside{Area().Right() + 2 * Gap + QuestNews::Size.x / 2, Area().Top() - QuestNews::Size.y / 2 - 2 * Gap};
    news = Add<QuestNews>("news", Rect{beside, QuestNews::Size});
    GetObject().Add<Component_CloseWithExternalTap>().Event_CustomToHideOrDestroy = [this] { Unfold(false); };
    UIManager::OnOpening->Connect(*this, [this] { Unfold(false); });
    // Needs all the parts above, the tap component included, since Arrange touches them.
    InitTask();
    // Whoever holds a new quest back may hear of it after this.
    MainGoalsManager::OnAddGoal->Connect(*this, [this](MainGoals&) { isDirty = true; });
    MainGoalsManager::OnComplete->Connect(*this, [this](MainGoals&) {
        InitTask();
        scrollView_Goal->ResetPosition();
    });
    MainGoalsManager::OnProgress->Connect(*this, [this](MainGoals&) {
        for (const Place& place : places)
            if (place.card) place.card->NumRefresh();
    });
}

// The card of a quest that is there already, or a new one.
Card& UIGridInTask::Take(std::vector<Place>& from, const MainGoals* goal) {
    const auto known = std::ranges::find_if(
        from, [&](const Place& place) { return place.card && place.card->mainGoals.Get() == goal; });
    // The whole Place moves over with its present position, so a card that stays glides from where
    // it is. What is left in the old list afterwards is what InitTask destroys. A null goal finds
    // the card of the pass.
    if (known != from.end()) {
        places.push_back(*known);
        from.erase(known);
    } else {
        // A new card starts in the row it is added to, in the first column: the third one at 260.
        // Folded, that is its slot already and it doesn't glide.
        const Vec2 below{0, Pitch * float(places.size())};
        places.push_back({uiGrid->Add<Card>("item", Rect(Card::Size)), below, below});
    }
    return *places.back().card;
}
// The quest in arrived gets its card even while IsToBeTold still holds it back; the others that
// are held back are left out.
void UIGridInTask::InitTask(const MainGoals* arrived) {
    isDirty = false;
    MainGoalsManager::Goals goals = MainGoalsManager::GetActiveGoals();
    std::erase_if(goals, [&](const Ref<MainGoals>& goal) {
        return goal->Complete() || !goal->GoalDefinition || (goal.Get() != arrived && IsToBeTold(*goal));
    });
    // With A, a land, B and C in the list, turning round gives C, B, land, A, and the partition
    // then land, C, B, A. It has to be a stable one to keep the newest first.
    std::ranges::reverse(goals);
    // The next land is what all of it leads to.
    std::ranges::stable_partition(
        goals, [](const Ref<MainGoals>& goal) { return goal->GoalType() == GameActionTypeID::ClearFog; });

    std::vector<Place> before = std::exchange(places, {});
    if (const auto task = PassNow()) Take(before, nullptr).PageRefresh(*task);
    for (const Ref<MainGoals>& goal : goals) {
        Card& card = Take(before, goal.Get());
        card.PageRefresh(*goal);
        FlyTargets::Set(goal->GoalID, card);
    }
    for (const Place& gone : before)
        if (gone.card) Scene::Instance().Destroy(gone.card->GetObject());
    // Before the slots are worked out, because SlotOf depends on it. Unfold isn't needed, as slots
    // and Arrange follow here anyway.
    if (places.size() <= Visible) isUnfolded = false;
    for (std::size_t i = 0; i < places.size(); ++i) places[i].slot = SlotOf(i);
    Arrange();
}
// Folded, all cards stand in one column. Unfolded, they are spread over as many columns as the
// screen is wide enough for: 14 cards in three columns make 5 rows, while 6 cards still make 4, as
// a column is filled to Visible first.
int UIGridInTask::Rows() const {
    const int count = int(places.size()), columns = int((Screen::UIWidth() - 2 * Skin::Edge) / (Card::Size.x + Gap));
    return isUnfolded ? std::max(Visible, (count + columns - 1) / columns) : count;
}
// Fills column after column. With 4 rows, index 5 is the second card of the second column, at 334
// to the right and 130 down.
Vec2 UIGridInTask::SlotOf(std::size_t index) const {
    const int column = isUnfolded ? int(index) / Rows() : 0;
    return {(Card::Size.x + Gap) * float(column), Pitch * float(int(index) - column * Rows())};
}
void UIGridInTask::Unfold(bool on) {
    // Taps outside and opening panels ask for folding again and again; a column that is folded
    // already must not lose its scroll position by it.
    if (std::exchange(isUnfolded, on) == on) return;
    if (on) GetObject().SetOrder(GetObject().Parent()->Children().size() - 1); // over its neighbours
    for (std::size_t i = 0; i < places.size(); ++i) places[i].slot = SlotOf(i);
    scrollView_Goal->ResetPosition();
    Arrange();
}
// The view is no larger than its cards, so that fingers beside them touch the land.
void UIGridInTask::Arrange() {
    constexpr float around = 14;
    // Without cards a folded column has no rows, and the check keeps that from being divided by.
    const int count = int(places.size()), rows = Rows(), columns = count > 0 ? (count + rows - 1) / rows : 1;
    uiGrid->size = {(Card::Size.x + Gap) * float(columns) - Gap, std::max(0.f, Pitch * float(rows) - Gap)};
    // At most four cards high, 508 with the last gap taken off. The rest is reached by scrolling.
    const Rect column = Area().AtTop(std::min(Pitch * Visible - Gap, uiGrid->size.y));
    const Rect seen = column.AtLeft(uiGrid->size.x);
    scrollView_Goal->Put(seen.Inside(-scrollView_Goal->margin));
    scrollView_Goal->stops.clear();
    // One stop for each row, so that scrolling comes to rest at the top of a card.
    for (int row = 0; row < rows; ++row) scrollView_Goal->stops.push_back(Pitch * float(row));
    scrollView_Goal->Settle();
    shelf->Put(seen.Inside(-around));
    shelf->Show(isUnfolded);
    news->isInTheWay = isUnfolded;
    GetObject().Get<Component_CloseWithExternalTap>()->SetEnabled(isUnfolded);
    btn_More->Show(count > Visible);
    btn_More->Set(isUnfolded ? 0 : count - Visible);
    Lay();
}
// Places count to the right and down from the first card, while positions count up from the middle
// of uiGrid. In one column of four the first card lies at (118 - 508) / 2 = -195, turned round 195
// above the middle.
void UIGridInTask::Lay() {
    const Vec2 first = (Card::Size - uiGrid->size) * 0.5f;
    for (const Place& place : places)
        if (place.card) place.card->GetObject().SetPosition({first.x + place.now.x, -first.y - place.now.y});
}
void UIGridInTask::Update() {
    sinceTick += Time::Step;
    if (sinceTick >= 1) {
        sinceTick = 0;
        // The pass is taken first in InitTask, so looking at the first place is enough.
        const bool hasPass = !places.empty() && places[0].card && !places[0].card->mainGoals;
        isDirty = isDirty || hasPass != PassNow().has_value();
        for (const Place& place : places) // light and the pass count elsewhere
            if (place.card) place.card->NumRefresh();
    }
    // Several quests added since the last step cost a single new list.
    if (isDirty) InitTask();
    bool moved = false;
    for (Place& place : places) {
        if (place.now == place.slot) continue;
        const Vec2 rest = place.slot - place.now;
        // Each step covers 16 percent of what is left, 20.8 of the first 130, so cards slow down
        // as they arrive. The jump over the last half unit ends it; without that the places would
        // hardly ever be equal and Lay would go on running.
        place.now = rest.Length() < 0.5f ? place.slot : place.now + rest * 0.16f;
        moved = true;
    }
    if (moved) Lay();
}

// ---- A new one comes flying

void UIGridInTask::TasksMoveStart(Card& card) {
    // Takes over the given card and destroys it on every path: at once if there is no column in
    // the scene, no quest or no place for it, otherwise after the flight.
    const Ref<UIGridInTask> list = *current;
    const Ref<MainGoals> goal = card.mainGoals;
    card.onClick = {};
    if (!list || !goal || !list->GetObject().ActiveInScene()) return Scene::Instance().Destroy(card.GetObject());
    const auto find = [&] {
        return std::ranges::find_if(list->places, [&](const Place& place) { return place.card->mainGoals == goal; });
    };
    const bool isThere = find() != list->places.end();
    list->InitTask(goal.Get());
    list->scrollView_Goal->ResetPosition();
    // Looked up again, because InitTask has filled places anew.
    const auto mine = find();
    if (mine == list->places.end()) return Scene::Instance().Destroy(card.GetObject()); // it is done already
    const Ref<Card> real = mine->card;
    // A card that waits below the fold can't be seen, so the flight ends at the button that stands
    // for it.
    const bool isBelow = !list->isUnfolded && mine - list->places.begin() >= Visible;
    const Ref<Widget> goesTo = isBelow ? Ref<Widget>(*list->btn_More) : Ref<Widget>(*real);

    constexpr float flight = 1, small = 0.7f;
    const Vec2 from = card.GetObject().World().position.XY();
    const auto fly = [from, goesTo](Object& flying, float t) {
        if (!goesTo) return;
        // Asked anew at each step, since the target may still be gliding to its slot. The middle
        // point lies a little above the straight way and bends it into an arc.
        const Vec2 to = goesTo->GetObject().World().position.XY(), over = (from + to) * 0.5f + Vec2{0, 0.2f};
        flying.SetWorldPosition(EMath::Bezier_2(Vec3(from), Vec3(over), Vec3(to), t));
    };
    const auto lean = [](Object& flying, float t) {
        constexpr float most = 30; // half-way
        // 0 at the start, 15 degrees after a quarter, 30 half-way and back to 0 at the end, so the
        // card lands level.
        flying.SetAngle(most * (1 - std::abs(2 * t - 1)));
    };
    card.TakeOff();
    Object& flying = card.GetObject();
    Tweens::New(flying)
        .Append(flying, flight, ScaleTo({small, small}))
        .Join(flying, flight, Sequence::Step<Object>(fly))
        .Join(flying, flight, Sequence::Step<Object>(lean), Linear)
        .OnEnd([&flying] { Scene::Instance().Destroy(flying); });
    // It doesn't wait for the flying one, which may be gone before: with its area, or with what showed it.
    if (!isThere) real->GetObject().SetAlpha(0);
    Tweens::New(*real)
        .Wait(flight)
        .Call([real] {
            real->GetObject().SetAlpha(1);
            // The size at which the flying card ended, so that the change from one to the other
            // doesn't show.
            real->GetObject().SetScale(small);
        })
        .Append(real->GetObject(), 0.3f, ScaleTo({1, 1}), OutBack);
}
