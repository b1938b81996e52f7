#include "tutorial/StepKinds.h"
#include "board/Board.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "engine/Sequence.h"
#include "foundation/EnumNames.h"
#include "foundation/IntVector2.h"
#include "tutorial/GuideActions.h"
#include "tutorial/GuideViews.h"
#include "tutorial/LessonStep.h"
#include "tutorial/UI_TutorManager.h"

// The kinds of steps, by the names that they have in guide.json.
namespace {
using enum UI_HandControl::HandType;

void Mask(LessonStep step) {
    const auto mask = LessonVeil::MaskType(step.Whole("maskType"));
    LessonVeil::Current()->Fade(mask, step.Number("tweenTime"), step.Flag("show") ? step.Number("endAlpha") : 0);
}
// Lights cells with what stands on them, or nothing any more.
void Lift(LessonStep step) {
    if (step.Flag("close")) return step.Stage().Close();
    for (const Ref<Cell>& cell : step.Cells()) step.Stage().Light(cell);
}
void CanSelect(LessonStep step) {
    auto& list = step.Stage().CanSelectObject;
    if (step.Flag("clear")) return list.reset();
    if (!list) list.emplace();
    if (const Ref<Cell> cell = step.CellAt("CellIdx")) LessonStage::AddOnce(*list, cell->Occupant());
}
void CanDragEnd(LessonStep step) {
    auto& list = step.Stage().CanEndPos;
    if (step.Flag("clear")) return list.reset();
    if (!list) list.emplace();
    LessonStage::AddOnce(*list, step.CellAt("CellIdx"));
}
void PointHand(LessonStep step) {
    const auto angle = float(step.Whole("angle"));
    switch (UI_HandControl::HandType(step.Whole("handType"))) {
    case FollowSenceObject:
        if (const Ref<Cell> cell = step.CellAt("targetCellIdx")) UI_HandControl::Follow(cell->Occupant(), angle);
        break;
    case SlideByTwoCell:
        UI_HandControl::Slide(step.CellAt("fromCellIdx"), step.CellAt("toCellIdx"),
                              step.Flag("hasPic") ? step.Name("picName") : "", angle);
        break;
    case FollowUIObject:
        UI_HandControl::Follow(step.Name("ControlName_"), angle);
        break;
    case Close:
        UI_HandControl::Close();
        break;
    }
}
void Speak(LessonStep step) {
    const auto place = UI_GuideTextControl::PosType(step.Whole("posType"));
    if (step.Flag("closeAll")) return UI_GuideTextControl::CloseAll();
    if (step.Flag("close")) return UI_GuideTextControl::Close(place);
    UI_GuideTextControl::Execute(place, step.Name("tutorText"), UI_GuideTextControl::SpriteType(step.Whole("picName")));
    const auto read = std::make_shared<bool>(false);
    if (!UI_GuideTextControl::OnButton(place, [=] { *read = true; })) return;
    step.AwaitGame([=] { return *read; });
    step.AtEnd([=] { UI_GuideTextControl::Close(place); });
}
// At once, or on the way while the step waits.
void MoveCamera(LessonStep step) {
    const auto to = WorldPoint(step.Point("endPos").XY());
    const float size = step.Number("endSize"), seconds = step.Flag("tweenMove") ? step.Number("tweenTime") : 0;
    if (seconds <= 0) {
        CameraManager::SetZoom(size);
        return CameraManager::SetPosition(to);
    }
    const WorldPoint from = CameraManager::Position();
    const float before = CameraManager::Zoom();
    Tweens::New(*LessonVeil::Current()).Append(*LessonVeil::Current(), seconds, [=](LessonVeil&, float share) {
        CameraManager::SetZoom(before + (size - before) * share);
        CameraManager::SetPosition(from + (to - from) * share);
    });
    step.Wait(seconds);
}
// What it does stands under a name of its own, as if it were another kind of step.
void Act(LessonStep step) {
    const std::string name(EnumNames<GuideAction>::Of(GuideAction(step.Whole("action"))));
    if (const LessonStep::Begin* begin = LessonStep::Find(name)) return (*begin)(step);
    Log::Warning("lesson " + UI_TutorManager::Running() + " asks for what nobody has made: " + name);
    step.EndLesson();
}

// Until the player has merged those of a kind that he may take up: the one on a cell, if given, beside what steps
// before have said.
void AwaitMerge(LessonStep step, const char* kind, std::optional<IntVector2> start = {}) {
    const auto isOfKind = [kind](const Ref<DrawnObject>& thing) { return thing && thing->GetPrefabName() == kind; };
    auto& mayTake = step.Stage().CanSelectObject;
    if (!mayTake) mayTake.emplace();
    for (const Ref<DrawnObject>& thing : step.Stage().highLightObject)
        if (isOfKind(thing)) LessonStage::AddOnce(step.Stage().highLightPiece, thing);
    if (start)
        if (const Ref<Cell> cell = Board::Current()->GetCell(start->x, start->y); cell && isOfKind(cell->Occupant()))
            LessonStage::AddOnce(*mayTake, cell->Occupant());
    step.Until(
        [step, isOfKind] {
            const auto& mine = step.Stage().CanSelectObject;
            return !mine || std::ranges::none_of(*mine, isOfKind);
        },
        [step, isOfKind] { return std::ranges::count_if(step.Stage().highLightObject, isOfKind) >= 3; });
}
} // namespace

void AddFollowUps() {
    using Lessons = UI_TutorManager;
    const auto startAfter = [](const char* lesson, TutorStep next, float seconds) {
        Lessons::followUps.Enter(lesson, [=] {
            Lessons::SetAutoStartTutor(next);
            Lessons::TryAutoStartTutor(seconds);
        });
    };
    startAfter("Boost", TutorStep::FirstWorker, 0.4f);
    startAfter("Dialog1End", TutorStep::FiveToTwo, 0.2f);
    startAfter("CollectOrder", TutorStep::ClickOrder1, 0.2f);
    startAfter("ClickOrder1", TutorStep::UnlockOrder, 1.5f);
    Lessons::followUps.Enter("FiveToTwo", [] { Lessons::SetAutoStartTutor(TutorStep::CollectOrder); });
}

void AddStepKinds() {
    LessonStep::Add("guide_等待", [](LessonStep step) { step.Wait(step.Number("timeTween")); });
    LessonStep::Add("guide_遮罩", Mask);
    LessonStep::Add("guide_抬高层级", Lift);
    LessonStep::Add("guide_可选择的位置", CanSelect);
    LessonStep::Add("guide_可落下的位置", CanDragEnd);
    LessonStep::Add("guide_手势控制", PointHand);
    LessonStep::Add("guide_文本控制", Speak);
    LessonStep::Add("guide_展示高亮UI", [](LessonStep step) { step.AwaitClick(step.Name("ControlName_")); });
    LessonStep::Add("guide_摄像机控制", MoveCamera);
    LessonStep::Add("guide_执行事件", Act);

    LessonStep::Add("Guide_Zoo0_0", [](LessonStep step) { AwaitMerge(step, "CR_E1", IntVector2{34, 47}); });
    LessonStep::Add("Guide_Zoo0_1", [](LessonStep step) { AwaitMerge(step, "CR_E2"); });
}
