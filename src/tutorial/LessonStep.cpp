#include "tutorial/LessonStep.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "engine/Text.h"
#include "engine/Time.h"
#include "engine/widgets/Lists.h"
#include "foundation/PartOf.h"
#include "tutorial/GuideViews.h"
#include "tutorial/UI_TutorManager.h"
#include "ui/LoadingScreen.h"

LessonStep::LessonStep(const Json& script) : script(&script), turn(UI_TutorManager::Instance().turn) {}

Vec3 LessonStep::Point(std::string_view key) const {
    const Json at = PartOf(*script, key);
    return {at.GetFloat("x"), at.GetFloat("y"), at.GetFloat("z")};
}
Ref<Cell> LessonStep::CellAt(std::string_view key) const {
    const Vec3 at = Point(key);
    const Ref<Board> board = Board::Current();
    return board ? board->GetCell(int(at.x), int(at.y)) : nullptr;
}
std::vector<Ref<Cell>> LessonStep::CellsOf(std::string_view key) const {
    const Ref<Board> board = Board::Current();
    const std::string places = Name(key);
    std::vector<Ref<Cell>> cells;
    for (const std::string_view place : Text::Split(places, ' ')) {
        const std::size_t comma = std::min(place.find(','), place.size());
        const auto x = Text::ToWhole<int>(place.substr(0, comma));
        const auto y = Text::ToWhole<int>(place.substr(std::min(comma + 1, place.size())));
        if (const Ref<Cell> cell = board && x && y ? board->GetCell(*x, *y) : nullptr) cells.push_back(cell);
    }
    return cells;
}
std::vector<Ref<Cell>> LessonStep::Cells() const {
    const Vec3 first = Point("leftTopCellIdx");
    const Ref<Board> board = Board::Current();
    std::vector<Ref<Cell>> cells;
    for (int i = 0; i <= Whole("rightCount"); ++i)
        for (int j = 0; j <= Whole("downCount"); ++j)
            if (const Ref<Cell> cell = board ? board->GetCell(int(first.x) + i, int(first.y) - j) : nullptr)
                cells.push_back(cell);
    return cells;
}

LessonStage& LessonStep::Stage() const {
    return UI_TutorManager::Stage();
}

namespace {
// Holds so long after it was first asked, in each frame.
std::function<bool()> Passed(float seconds) {
    return [left = std::make_shared<float>(seconds)] {
        const bool isOver = *left <= 0.0001f;
        *left -= Time::Delta();
        return isOver;
    };
}

// The player has done it: nothing speaks of it any more, and nothing points there.
void FallSilent() {
    UI_GuideTextControl::CloseAll();
    UI_HandControl::Close();
}
} // namespace

// It begins when the player sees where he is.
void LessonStep::Wait(float seconds) const {
    AwaitGame([passed = Passed(seconds)] { return !LoadingScreen::IsSeen() && passed(); });
}
void LessonStep::Later(float seconds, std::function<void()> call) const {
    if (turn != UI_TutorManager::Instance().turn) return;
    UI_TutorManager::LockByAction(Passed(seconds), std::move(call));
}
void LessonStep::AwaitGame(std::function<bool()> holds) const {
    UI_TutorManager& lesson = UI_TutorManager::Instance();
    if (turn != lesson.turn || holds()) return;
    lesson.waits = true;
    lesson.locks.push_back({std::move(holds), UI_TutorManager::GoNextTutor});
}
void LessonStep::Until(std::function<bool()> holds, std::function<bool()> isPossible) const {
    AwaitGame(std::move(holds));
    if (turn != UI_TutorManager::Instance().turn) return;
    AtEnd(FallSilent);
    UI_TutorManager::Instance().isPossible =
        isPossible ? std::move(isPossible) : [] { return UI_TutorManager::Stage().HasTarget(); };
}
void LessonStep::ShowCard(const std::string& card) const {
    Stage().shownUI = {card};
    AtEnd([stage = &Stage()] { stage->shownUI.clear(); });
}
void LessonStep::AwaitClick(const std::string& widget, float seconds) const {
    const auto found = WidgetRoot::Find(widget);
    if (!found || !found->widget->GetObject().GetInChildren<TouchArea>()) return;
    Stage().highLightUI.push_back(widget);
    const auto putOut = [=, stage = &Stage()] { std::erase(stage->highLightUI, widget); };
    const auto clicked = std::make_shared<bool>(false);
    TouchArea::OnClicked->Connect(*UI_TutorManager::Instance().veil, [=](TouchArea& area) {
        if (*clicked) return; // now a later step speaks
        const auto lit = WidgetRoot::Find(widget);
        for (const Object* object = &area.GetObject(); object && lit && !*clicked; object = object->Parent())
            if (object == &lit->widget->GetObject()) *clicked = true;
        if (!*clicked) return;
        putOut();
        FallSilent();
    });
    // In a list it stays in sight: no finger moves that, and nothing new pushes it out. It may be built anew.
    struct Place {
        Ref<Widget> target;
        Ref<ScrollView> list;
    };
    const auto place = std::make_shared<Place>();
    const auto hold = [=](const Ref<Widget>& target) {
        if (place->list) place->list->isHeld = false;
        *place = {target, target ? target->GetObject().GetInParents<ScrollView>() : nullptr};
        if (place->list) place->list->isHeld = true;
    };
    hold(found->widget);
    // What has gone for good, like the card of a quest that is done, keeps nobody in the dark.
    const auto isGone = [=] {
        return !place->target && !WidgetRoot::Find(widget) && UI_TutorManager::Instance().lost > 0.5f;
    };
    Until([=, passed = Passed(seconds)] { return *clicked ? passed() : isGone(); },
          [=] {
              const auto lit = WidgetRoot::Find(widget);
              if (lit && !(place->target == lit->widget)) hold(lit->widget);
              if (!lit && place->list && place->target) place->list->Reveal(*place->target);
              return *clicked || (lit && UI_TutorManager::Stage().MayTouch(*lit->widget));
          });
    AtEnd([=] {
        putOut();
        hold(nullptr);
    });
}
void LessonStep::AwaitTap(const Ref<DrawnObject>& thing) const {
    const auto tapped = std::make_shared<bool>(false);
    DrawnObject::OnTapped->Connect(*UI_TutorManager::Instance().veil,
                                   [=](DrawnObject& one) { *tapped = *tapped || thing == &one; });
    Until([=] { return *tapped; },
          [=] {
              const LessonStage& stage = UI_TutorManager::Stage();
              return thing && stage.MayReachBoard() && stage.MaySelect(*thing);
          });
}
void LessonStep::Append(std::function<void()>& calls, std::function<void()> call) const {
    if (turn != UI_TutorManager::Instance().turn) return;
    calls = [before = std::move(calls), call = std::move(call)] {
        if (before) before();
        call();
    };
}
void LessonStep::AwaitTouch() const {
    constexpr float tooSoon = 0.4f; // that was meant for the step before
    const auto touched = std::make_shared<bool>(false);
    const auto touch = [=, begun = Time::Now()](auto&) { *touched = *touched || Time::Now() - begun > tooSoon; };
    Component& owner = *UI_TutorManager::Instance().veil;
    TouchArea::OnClicked->Connect(owner, touch);
    DrawnObject::OnTapped->Connect(owner, touch);
    AwaitGame([=] { return *touched; });
}
void LessonStep::AtEnd(std::function<void()> call) const {
    Append(UI_TutorManager::Instance().atEnd, std::move(call));
}
void LessonStep::AtLessonEnd(std::function<void()> call) const {
    Append(UI_TutorManager::Instance().atLessonEnd, std::move(call));
}
void LessonStep::EndLesson() const {
    if (!UI_TutorManager::Instance().isResumed) UI_TutorManager::EndCurrentTutor();
}
