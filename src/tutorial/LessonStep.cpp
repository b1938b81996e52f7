#include "tutorial/LessonStep.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "engine/Time.h"
#include "tutorial/UI_TutorManager.h"

Vec3 LessonStep::Point(std::string_view key) const {
    const Json& at = (*script)[key];
    return {at.GetFloat("x"), at.GetFloat("y"), at.GetFloat("z")};
}
Ref<Cell> LessonStep::CellAt(std::string_view key) const {
    const Vec3 at = Point(key);
    const Ref<Board> board = Board::Current();
    return board ? board->GetCell(int(at.x), int(at.y)) : nullptr;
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

void LessonStep::Wait(float seconds) const {
    AwaitGame([left = std::make_shared<float>(seconds)] {
        const bool isOver = *left <= 0.0001f; // it takes a frame at least
        *left -= Time::Delta();
        return isOver;
    });
}
void LessonStep::AwaitGame(std::function<bool()> holds) const {
    if (holds()) return;
    UI_TutorManager& lesson = UI_TutorManager::Instance();
    lesson.waits = true;
    lesson.locks.push_back({std::move(holds), UI_TutorManager::GoNextTutor});
}
void LessonStep::Until(std::function<bool()> holds, std::function<bool()> isPossible) const {
    AwaitGame(std::move(holds));
    UI_TutorManager::Instance().isPossible =
        isPossible ? std::move(isPossible) : [] { return UI_TutorManager::Stage().HasTarget(); };
}
void LessonStep::AwaitClick(const std::string& widget) const {
    if (!WidgetRoot::Find(widget)) return;
    Stage().highLightUI.push_back(widget);
    const auto clicked = std::make_shared<bool>(false);
    TouchArea::OnClicked->Connect(*UI_TutorManager::Instance().veil, [=](TouchArea& area) {
        const auto lit = WidgetRoot::Find(widget);
        for (const Object* object = &area.GetObject(); object && lit; object = object->Parent())
            if (object == &lit->widget->GetObject()) *clicked = true;
    });
    Until([=] { return *clicked; });
    AtEnd([=, stage = &Stage()] { std::erase(stage->highLightUI, widget); });
}
void LessonStep::AwaitTap(const Ref<DrawnObject>& thing) const {
    const auto tapped = std::make_shared<bool>(false);
    DrawnObject::OnTapped->Connect(*UI_TutorManager::Instance().veil,
                                   [=](DrawnObject& one) { *tapped = *tapped || thing == &one; });
    Until([=] { return *tapped; });
}
void LessonStep::AtEnd(std::function<void()> call) const {
    UI_TutorManager::Instance().atEnd = std::move(call);
}
void LessonStep::EndLesson() const {
    UI_TutorManager::EndCurrentTutor();
}
