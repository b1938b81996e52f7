#include "tutorial/StepKinds.h"
#include "board/Board.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "board/InputManager.h"
#include "engine/Sequence.h"
#include "engine/Text.h"
#include "foundation/Convert.h"
#include "hud/UIPanel_PellimarMainPanel.h"
#include "levels/Level.h"
#include "tutorial/GuideActions.h"
#include "tutorial/GuideViews.h"
#include "tutorial/Lesson.h"
#include "tutorial/LessonPicture.h"
#include "tutorial/LessonStep.h"
#include "tutorial/UI_TutorManager.h"
#include "ui/UIManager.h"

// The kinds of steps, by the names that they have in guide.json.
namespace {
using enum UI_HandControl::HandType;

// ---- The dark

void Mask(LessonStep step) {
    const auto mask = LessonVeil::MaskType(step.Whole("maskType"));
    LessonVeil::Current()->Fade(mask, step.Number("tweenTime"), step.Flag("show") ? step.Number("endAlpha") : 0);
}
void ShowMask(LessonStep step) {
    const float seconds = step.Number("FadeInTime_");
    const auto from = step.Flag("KeepStartAlpha_") ? std::nullopt : std::optional(step.Number("StartAlpha_"));
    LessonVeil::Current()->Fade(LessonVeil::MaskType::CommonUI, seconds, step.Number("EndAlpha_"), from);
    step.Wait(seconds + step.Number("GoNextTutorTime_"));
}
// First to another depth, then away.
void HideMask(LessonStep step) {
    const float seconds = step.Number("fadeOutTime");
    LessonVeil::Current()->Fade(LessonVeil::MaskType::CommonUI, seconds, step.Number("EndAlpha_"));
    step.Wait(seconds);
    step.AtEnd([] { LessonVeil::Current()->Fade(LessonVeil::MaskType::CommonUI, 0.1f, 0); });
}

// ---- What is lit, and what may be done with it

// What a step about a cell means. The second ring puzzle lies off the grid, upon what stands there.
Ref<DrawnObject> ThingAt(const Ref<Cell>& cell) {
    if (!cell) return {};
    const bool isRing = UI_TutorManager::IsRunning("RingLevel2") && DrawnObject::IsExists("RingBlock2");
    return isRing ? DrawnObject::GetDefObject("RingBlock2").front() : cell->Occupant();
}
Ref<DrawnObject> ThingAt(LessonStep step, std::string_view key) {
    return ThingAt(step.CellAt(key));
}
// Cells with what stands on them, or nothing any more.
void Lift(LessonStep step) {
    if (step.Flag("close")) return step.Stage().Close();
    for (const Ref<Cell>& cell : step.Cells())
        if (const Ref<DrawnObject> thing = ThingAt(cell); thing == cell->Occupant())
            step.Stage().Light(cell);
        else
            step.Stage().Light(thing);
}
// These in place of all others, perhaps none.
void LiftOnly(LessonStep step) {
    step.Stage().highLightCell.clear();
    step.Stage().highLightObject.clear();
    if (step.Flag("highlightArea"))
        for (const Ref<Cell>& cell : step.Cells()) step.Stage().Light(cell);
}
void Ring(LessonStep step) {
    LessonStage::Things& ringed = step.Stage().highLightPiece;
    if (step.Flag("clear")) return ringed.clear();
    LessonStage::AddOnce(ringed, ThingAt(step, "leftTopCellIdx"));
}
template <class T> void Allow(LessonStep step, std::optional<std::vector<Ref<T>>>& list, const Ref<T>& one) {
    if (step.Flag("clear")) return list.reset();
    if (!list) list.emplace();
    LessonStage::AddOnce(*list, one);
}
LessonStep::Begin CanSelect(const char* cell) {
    return [cell](LessonStep step) { Allow(step, step.Stage().CanSelectObject, ThingAt(step, cell)); };
}
LessonStep::Begin CanDragEnd(const char* cell) {
    return [cell](LessonStep step) { Allow(step, step.Stage().CanEndPos, step.CellAt(cell)); };
}
// Things in an area, perhaps only those of some kinds: "A1,A2".
void HideThings(LessonStep step) {
    LessonStage& stage = step.Stage();
    if (step.Flag("close")) return stage.ShowHidden();
    const std::string names = step.Name("targetNames");
    const std::vector<std::string_view> kinds = Text::Split(names, ',');
    for (const Ref<Cell>& cell : step.Cells()) {
        const Ref<DrawnObject> thing = cell->Occupant();
        if (thing && (names.empty() || Contains(kinds, thing->GetPrefabName()))) stage.Hide(thing);
    }
    step.AtLessonEnd([&stage] { stage.ShowHidden(); });
}
// Until the thing on a cell is gone, or at least elsewhere.
void AwaitAway(LessonStep step) {
    enum class ActionType : std::int32_t { FadeAway, Move };
    const Ref<Cell> cell = step.CellAt("targetCellIdx");
    const Ref<DrawnObject> thing = cell ? cell->Occupant() : nullptr;
    if (!thing) return;
    step.AtEnd(LessonPicture::Hide);
    switch (ActionType(step.Whole("actionType"))) {
    case ActionType::FadeAway:
        return step.Until([=] { return !thing; });
    case ActionType::Move:
        return step.Until([=] { return !cell->Occupied(); });
    }
}

// ---- What the guide shows and says

void PointHand(LessonStep step) {
    const auto angle = float(step.Whole("angle"));
    switch (UI_HandControl::HandType(step.Whole("handType"))) {
    case FollowSenceObject:
        UI_HandControl::Follow(ThingAt(step, "targetCellIdx"), angle);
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
void TapHand(LessonStep step) {
    UI_HandControl::TapAlso(step.Flag("hand2Clear") ? "" : step.Name("ControlName_"));
}
void PlayPicture(LessonStep step, const std::string& over = {}, float delay = 0) {
    const auto* lesson = Table<UI_TutorAtomData>::Find(UI_TutorManager::Running());
    if (!lesson) return;
    LessonPicture::Play(lesson->tutorAnimatorName, step.Whole("animatorState"), over, delay);
    step.AtLessonEnd(LessonPicture::Hide);
}
// With the lesson's picture, and as long as the script gives the player to look at it.
LessonStep::Begin Shown(LessonStep::Begin begin) {
    return [begin = std::move(begin)](LessonStep step) {
        begin(step);
        PlayPicture(step);
        const float seconds = step.Number("GoNextTutorTime_");
        if (seconds <= 0) return;
        step.Wait(seconds);
        step.AtEnd(LessonPicture::Hide);
    };
}
void AwaitPictureTap(LessonStep step) {
    PlayPicture(step);
    UI_HandControl::Follow(LessonPicture::Name);
    step.AwaitClick(LessonPicture::Name);
    step.AtEnd([] {
        LessonPicture::Hide();
        UI_HandControl::Close();
    });
}

// ---- The screen

// A widget by its name; with a parent and a number below that one's child, or in it.
std::string WidgetName(LessonStep step) {
    const std::string name = step.Name("ControlName_"), parent = step.Name("controlParentName");
    const int index = step.Whole("controlIdx");
    if (parent.empty() || index < 0) return name;
    const auto holder = WidgetRoot::Find(parent);
    if (!holder) return "";
    if (index >= int(holder->widget->GetObject().Children().size())) return name;
    return parent + "/[" + std::to_string(index) + "]" + (name.empty() ? "" : "/" + name);
}
void AwaitWidget(LessonStep step) {
    const std::string name = WidgetName(step);
    const auto found = WidgetRoot::Find(name);
    if (!found) return;
    const Ref<Widget> widget = found->widget;
    PlayPicture(step, name, step.Number("controlDelayHighlight"));
    step.AwaitClick(name, step.Number("clickDelayDestroy"));
    step.AtEnd(LessonPicture::Hide);
    if (step.Flag("forceScale")) {
        const Vec2 before = widget->GetObject().Local().scale;
        widget->GetObject().SetScale(step.Point("forceScaleValue").XY());
        step.AtEnd([=] {
            if (widget) widget->GetObject().SetScale(before);
        });
    }
    if (step.Flag("originControlRestoreInactive")) {
        const auto show = [=](bool on) {
            if (widget) widget->Show(on);
        };
        step.AtEnd([=] { show(false); });
        step.AtLessonEnd([=] { show(true); });
    }
}
void OpenPanel(LessonStep step) {
    const std::string name = step.Name("PanelName");
    step.Stage().panel = name;
    // Behind the dark: the panel is lit as a widget is.
    const UILayer layer = std::min(UILayer(step.Whole("showUILayer")), UILayer::MostTop);
    UIManager::OpenUIPanel(name, layer, ShowUIType(step.Whole("showType")));
    PlayPicture(step);
    step.Wait(step.Number("delayTime"));
    step.AtEnd(LessonPicture::Hide);
}
// The player closes what is open, and nothing keeps him from that.
void AwaitNoPanel(LessonStep step) {
    if (!step.Flag("close")) return;
    step.Stage().isOpen = true;
    step.AwaitGame([] { return Level::Current() && !UIManager::HasUI(); });
    step.AtEnd([stage = &step.Stage()] { stage->isOpen = false; });
}
void LockInput(LessonStep step) {
    LessonStage& stage = step.Stage();
    stage.CanToucheSense = step.Flag("sceneObject");
    stage.sceneUI = step.Flag("sceneUI");
    stage.commonUI = step.Flag("commonUI");
}
void ShowMainScreen(LessonStep step) {
    const auto show = [](bool on) {
        if (const auto screen = UIPanel_PellimarMainPanel::Current()) screen->SetAlpha(on);
    };
    show(step.Flag("needLock"));
    step.AtLessonEnd([=] { show(true); });
}

// ---- The view

void LockCamera(bool on) {
    CameraManager::Instance().isLocked = InputManager::Instance().IsZoomDisabled = on;
}
// At once, or on the way for some time, which it says.
float MoveCamera(LessonStep step) {
    const auto to = WorldPoint(step.Point("endPos").XY());
    const float size = step.Number("endSize"), seconds = step.Flag("tweenMove") ? step.Number("tweenTime") : 0;
    if (seconds <= 0) {
        CameraManager::SetZoom(size);
        CameraManager::SetPosition(to);
        return 0;
    }
    const WorldPoint from = CameraManager::Position();
    const float before = CameraManager::Zoom();
    Tweens::New(*LessonVeil::Current()).Append(*LessonVeil::Current(), seconds, [=](LessonVeil&, float share) {
        CameraManager::SetZoom(before + (size - before) * share);
        CameraManager::SetPosition(from + (to - from) * share);
    });
    return seconds;
}
void MoveCameraAndWait(LessonStep step) {
    MoveCamera(step);
    PlayPicture(step);
    step.Wait(step.Number("tweenTime") + step.Number("delayAutoNextTutorTime"));
    step.AtEnd(LessonPicture::Hide);
}

// ---- Deeds

// What it does stands under a name of its own, as if it were another kind of step.
void Act(LessonStep step) {
    const auto action = ConvertExtensions::GetEnumValue<GuideAction>(step.Name("action"));
    const std::string name(EnumNames<GuideAction>::Of(action));
    if (const LessonStep::Begin* begin = LessonStep::Find(name)) return (*begin)(step);
    Log::Warning("lesson " + UI_TutorManager::Running() + " asks for what nobody has made: " + name);
    step.EndLesson();
}

// Whether the camera was locked before a lesson did so; lessons that follow each other share it.
const PerRun<std::optional<bool>> lockedBefore;

// What a step "执行事件" does, by its number; about what, if it says so. One without a deed does what the kind of step
// of that name does, or only waits.
struct Deed {
    std::string_view name;
    void (*call)(LessonStep step, const std::string& about) = nullptr;
};
const Deed deeds[] = {
    {"test"},
    {"ChainReactionsForceOff"},
    {"ChainReactionsForceOn"},
    {"ChainReactionsReturn"},
    {"PauseAllMonster"},
    {"ResumeAllMonster"},
    {"LockWorldCamera",
     [](LessonStep, const std::string&) {
         *lockedBefore = CameraManager::Instance().isLocked;
         LockCamera(true);
     }},
    {"RestoreWorldCamera",
     [](LessonStep, const std::string&) {
         LockCamera(lockedBefore->value_or(CameraManager::Instance().isLocked));
         lockedBefore->reset();
     }},
    {"SwitchTabViewToCrimson"},
    {"RunTutorLater",
     [](LessonStep, const std::string& lesson) {
         const auto next = EnumNames<TutorStep>::Find(lesson, true);
         if (!next || !UI_TutorManager::GetTutorState(*next)) return;
         UI_TutorManager::SetAutoStartTutor(*next);
         Tweens::New().Wait(0.6f).Call([] { UI_TutorManager::TryAutoStartTutor(0); });
     }},
    {"FinishTutor",
     [](LessonStep, const std::string& lesson) {
         if (const auto step = EnumNames<TutorStep>::Find(lesson)) UI_TutorManager::UpdateTutorState(*step, false);
     }},
    {"OpenLimitlessWindow"},
    {"CloseAllUI", [](LessonStep, const std::string&) { UIManager::CloseAllUI(true); }},
    {"CloseUICamera", [](LessonStep step, const std::string&) { step.Stage().commonUI = false; }},
    {"Execute"},
    {"Guide_Worker_0"},
    {"Guide_Worker_1"},
};
void Do(LessonStep step) {
    const auto which = std::size_t(step.Whole("action"));
    const float before = step.Number("delayTimeDo"), after = step.Number("delayTimeNext");
    if (which < std::size(deeds))
        step.Later(before, [=] {
            const Deed& deed = deeds[which];
            if (deed.call) return deed.call(step, step.Name("paramValue1"));
            if (const LessonStep::Begin* begin = LessonStep::Find(deed.name)) (*begin)(step);
        });
    if (before + after > 0) step.Wait(before + after);
}
} // namespace

void AddStepKinds() {
    LessonStep::Add("guide_等待", [](LessonStep step) { step.Wait(step.Number("timeTween")); });
    LessonStep::Add("guide_遮罩", Mask);
    LessonStep::Add("guide_抬高层级", Lift);
    LessonStep::Add("guide_可选择的位置", CanSelect("CellIdx"));
    LessonStep::Add("guide_可落下的位置", CanDragEnd("CellIdx"));
    LessonStep::Add("guide_手势控制", PointHand);
    LessonStep::Add("guide_文本控制", Speak);
    LessonStep::Add("guide_展示高亮UI", [](LessonStep step) {
        if (step.Has("card")) step.ShowCard(step.Name("card"));
        step.AwaitClick(step.Name("ControlName_"));
    });
    LessonStep::Add("guide_摄像机控制", [](LessonStep step) { step.Wait(MoveCamera(step)); });
    LessonStep::Add("guide_执行事件", Act);
    LessonStep::Add("guide_隐藏物体", HideThings);
    LessonStep::Add("guide_消除物体", [](LessonStep step) {
        if (const Ref<DrawnObject> thing = ThingAt(step, "leftTopCellIdx")) thing->DestroyDrawnObject_Immediate();
    });
    LessonStep::Add("guide_手势控制2", TapHand);
    LessonStep::Add("guide_等待UI消失", AwaitNoPanel);
    LessonStep::Add("guide_输入锁定", LockInput);
    LessonStep::Add("guide_摄像机锁定控制", [](LessonStep step) { LockCamera(step.Flag("needLock")); });
    LessonStep::Add("guide_是否显示主UI", ShowMainScreen);

    LessonStep::Add("显示UI遮挡层", ShowMask);
    LessonStep::Add("隐藏UI遮挡层", HideMask);
    LessonStep::Add("延迟", [](LessonStep step) { step.Wait(step.Number("DelayTime_")); });
    LessonStep::Add("点击UI控件", AwaitWidget);
    LessonStep::Add("教学纯展示", [](LessonStep step) {
        const float seconds = step.Number("AutoGoNextTutorTime");
        if (seconds > 0)
            step.Wait(seconds);
        else
            step.AwaitTouch();
    });
    LessonStep::Add("结束教学", [](LessonStep step) {
        step.Later(step.Number("delayTime"), UI_TutorManager::EndCurrentTutor);
        step.AwaitGame([] { return false; });
    });
    LessonStep::Add("显示场景物体遮挡层", Shown(LiftOnly));
    LessonStep::Add("隐藏场景物体遮挡层", Shown([](LessonStep step) { step.Stage().Close(); }));
    LessonStep::Add("添加高亮物体",
                    Shown([](LessonStep step) { step.Stage().Light(ThingAt(step, "leftTopCellIdx")); }));
    LessonStep::Add("闪烁地块", Shown(Ring));
    LessonStep::Add("阻塞事件", Shown(AwaitAway));
    LessonStep::Add("手势操作", Shown(PointHand));
    LessonStep::Add("添加可操作物体", Shown(CanSelect("leftTopCellIdx")));
    LessonStep::Add("添加可能的落点", Shown(CanDragEnd("leftTopCellIdx")));
    LessonStep::Add("打开UI窗口", OpenPanel);
    LessonStep::Add("相机控制", MoveCameraAndWait);
    LessonStep::Add("播放动画", AwaitPictureTap);
    LessonStep::Add("执行事件", Do);
}
