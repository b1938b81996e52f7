/*
 * Connects the lessons to the rest of the game: step kinds, the guide panel, loading, area entry
 * and saved values are entered under their names. The GuideGate answers let other code ask what a
 * lesson allows without knowing the tutorial classes. Those on selecting and dropping let
 * everything through while no lesson runs, and otherwise turn to the current LessonStage.
 */
#include "tutorial/Install.h"
#include "board/Board.h"
#include "engine/Moments.h"
#include "foundation/DevTools.h"
#include "foundation/EnumNames.h"
#include "persistence/SavedModules.h"
#include "tutorial/GuideManager.h"
#include "tutorial/GuideScripts.h"
#include "tutorial/Lesson.h"
#include "tutorial/Opening.h"
#include "tutorial/StepKinds.h"
#include "tutorial/StoryReactor.h"
#include "tutorial/UI_TutorManager.h"
#include "tutorial/UIPanel_Guide.h"
#include "ui/GuideGate.h"
#include "ui/UIManager.h"

void InstallTutorial() {
    AddStepKinds();
    UI_GuideAction::Install();
    Opening::Install();
    StoryReactor::Install();
    Templates::Add<UIPanel_Guide>();
    Moments::Enter("load", "LoadTutor", Table<UI_TutorAtomData>::LoadData);
    Moments::Enter("area entry", "lessons", GuideManager::ShowAction::TryContinue);
    SavedModules::Add({.key = "mk_guide2", .saveValues = GuideManager::Setmmkv, .loadValues = GuideManager::Getmmkv});

    GuideGate::IsTutoring.Answer(UI_TutorManager::IsTutoring);
    GuideGate::Lesson.Answer([] { return UI_TutorManager::Running(); });
    GuideGate::IsLegal_Local.Answer(GuideManager::IsLegal_Local);
    GuideGate::Unlock_Local.Answer(GuideManager::Unlock_Local);
    GuideGate::MayOpen.Answer(UI_TutorManager::MayOpen);
    GuideGate::MayDrag.Answer(UI_TutorManager::MayDrag);
    // The given point comes back unchanged unless the lesson runs and the cell exists. The board
    // is asked before the lesson, so one must be current whenever this is called.
    GuideGate::GetFiveToTwoCellPos.Answer([](WorldPoint at) {
        const Ref<Cell> second = Board::Current()->GetCell(32, 9); // in the field that is lit
        return second && UI_TutorManager::IsRunning("FiveToTwo") ? WorldPoint(second->Center()) : at;
    });
    GuideGate::MaySelect.Answer([](const DrawnObject& thing) {
        return !UI_TutorManager::IsTutoring() || UI_TutorManager::Stage().MaySelect(thing);
    });
    // Stricter than MaySelect: the stage must name what can be selected. A thing that is merely
    // lit gives false here, and so does everything while no lesson runs or the stage is open.
    GuideGate::IsToMerge.Answer([](const DrawnObject& thing) {
        const LessonStage& stage = UI_TutorManager::Stage();
        return UI_TutorManager::IsTutoring() && !stage.isOpen && stage.CanSelectObject && stage.MaySelect(thing);
    });
    GuideGate::MayDrop.Answer(
        [](const Cell& cell) { return !UI_TutorManager::IsTutoring() || UI_TutorManager::Stage().MayDrop(cell); });
    UIManager::OnDispear->Connect(UI_TutorManager::ClearAutoTutor);

    DevTools::AddCommand("lesson", "begins a lesson, like Market", [](const std::string& name) {
        if (!UI_TutorManager::RunTutorWithName(name)) throw std::runtime_error("lesson " + name + " can't begin");
    });
    DevTools::AddCommand("lesson-to-come", "as if the player hadn't had it, like Tiger", [](const std::string& name) {
        const auto step = EnumNames<TutorStep>::Find(name);
        if (!step) throw std::invalid_argument("there is no lesson " + name);
        UI_TutorManager::UpdateTutorState(*step, true);
    });
    // Steps are counted from 1 here, so index 0 is told as step 1.
    DevTools::AddState("lesson", [] {
        return Json::Object{{"name", UI_TutorManager::Running()},
                            {"step", UI_TutorManager::CurrentRunningDataIndex() + 1}};
    });
}
