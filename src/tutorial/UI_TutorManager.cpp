/*
 * Plays a lesson as a list of scripted steps and keeps in saved strings which one was running and
 * which wait for their turn. RunTutorWithName sets up the veil and the state, GoNextTutor carries
 * out steps until one waits, and Step asks the locks and watches the target in each frame. However
 * a lesson ends, it goes through End, which clears the shared state before the follow-ups are
 * called. Start decides between now and later; TryAutoStartTutor and Resume bring back what was
 * put off or cut short.
 */
#include "tutorial/UI_TutorManager.h"
#include "board/Board.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "board/InputManager.h"
#include "board/MasterObjectMover.h"
#include "engine/Sequence.h"
#include "engine/Text.h"
#include "engine/Time.h"
#include "foundation/EnumNames.h"
#include "foundation/Game.h"
#include "levels/Level.h"
#include "persistence/Prefs.h"
#include "rings/RingSenceManager.h"
#include "tutorial/GuideManager.h"
#include "tutorial/GuideViews.h"
#include "tutorial/Lesson.h"
#include "tutorial/LessonStep.h"
#include "ui/Popups.h"
#include "ui/Templates.h"
#include "ui/UIManager.h"

namespace {
// The enum's name is also the key of the lesson table and what is saved, so renaming a step loses
// what players have stored under it.
std::string NameOf(TutorStep step) {
    return std::string(EnumNames<TutorStep>::Of(step));
}
// Names of lessons that stay on this device: the one that runs, with its area, and those that are to come next.
constexpr const char *CutShort = "lesson_runs", *Remembered = "lesson_waits";
// The level comes first, so that Resume can tell whether the lesson belongs here: ZooInit in a
// level L3 is saved as "L3 ZooInit".
void SetCutShort(const std::string& name) {
    SaveUtils::SetString(CutShort, Game::CurrentLevelID() + " " + name);
}
std::vector<std::string> RememberedOnes() {
    const std::string all = SaveUtils::GetString(Remembered);
    std::vector<std::string> names;
    for (const std::string_view name : Text::Split(all, ' '))
        if (!name.empty()) names.emplace_back(name);
    return names;
}
void Remember(const std::vector<std::string>& names) {
    std::string all;
    for (const std::string& name : names) all += (all.empty() ? "" : " ") + name;
    if (all.empty())
        SaveUtils::DeleteKey(Remembered);
    else
        SaveUtils::SetString(Remembered, all);
}
// The player has just come, or something else came up unasked.
bool HasToWait(const UI_TutorAtomData* lesson) {
    return lesson && lesson->canWait && !Popups::IsCalm();
}
// The need is looked at after HasToWait, since looking may put things on the board. A look that
// throws leaves the result at true, so the need counts as met.
bool HasWhatItNeeds(const std::string& name) {
    bool has = !HasToWait(Table<UI_TutorAtomData>::Find(name));
    if (const auto* look = UI_TutorManager::needs.Find(name); has && look)
        Guarded("What lesson " + name + " needs", [&] { has = (*look)(); });
    return has;
}
// Most are about the garden. Those of events lead to them, and go on there.
bool IsAboutHere(const std::string& name) {
    if (name.starts_with("NpcChest_") || name.starts_with("BuyEventPass")) return true;
    const bool isOfZoo = name.starts_with("Zoo") && name != "ZooInit"; // which leads there
    return isOfZoo ? Game::InAnZooArea() : Game::InAHomeArea();
}
// It comes when the player's finger rests, and no lesson gets ahead of it.
bool IsLevelUncelebrated() {
    return Popups::Waits("new level");
}
} // namespace

// ---- What the running lesson leaves to the player

const std::string& UI_TutorManager::Running() {
    static const std::string none;
    return IsTutoring() ? Instance().running->Name : none;
}
bool UI_TutorManager::MayOpen(const std::string& panel) {
    if (!IsTutoring() || panel == Stage().panel) return true;
    const std::vector<std::string>& panels = Instance().running->panels;
    return Contains(panels, panel);
}
bool UI_TutorManager::MayDrag() {
    return !IsTutoring() || Instance().running->mayDrag;
}

// ---- Playing

bool UI_TutorManager::RunTutorWithTutorStep(TutorStep step) {
    return RunTutorWithName(NameOf(step));
}
bool UI_TutorManager::RunTutorWithName(const std::string& name) {
    UI_TutorManager& self = Instance();
    const UI_TutorAtomData* lesson = Table<UI_TutorAtomData>::Find(name);
    if (!lesson || !Level::Current()) return false;
    if (self.running) {
        Log::Error("当前教学未结束,新教学未能正常进行!");
        return false;
    }
    if (lesson->steps.empty()) {
        Log::Warning("当前教学内容为空,新教学未能正常进行!");
        return false;
    }
    MasterObjectMover::Instance().DeselectActiveObject();
    self.running = lesson;
    self.index = -1;
    self.level = Level::Current();
    self.veil = LessonVeil::Open();
    DrawnObject::OnObjectSpawn->Connect(
        *self.veil, [](DrawnObject& thing) { LessonStage::AddOnce<DrawnObject>(Stage().newDrawnObjects, thing); });
    if (!lesson->allowUIwhenTutor) UIManager::LeaveScene();
    CameraManager::Instance().ReleaseForTutor();
    // From here until End a restart can find the lesson. The needs below are looked at for a fresh
    // lesson too, for what they put on the board, but unmet ones end a resumed lesson alone. That
    // call has to stay first in its condition, or a fresh start would skip it.
    SetCutShort(name);
    // While the game was closed it may have gone.
    if (!HasWhatItNeeds(name) && self.isResumed)
        EndCurrentTutor();
    else
        GoNextTutor();
    // True says that the lesson began. If none of its steps waited, it is already over.
    return true;
}

// Steps that don't wait follow each other in this loop: if 0 and 1 don't and 2 does, one call
// takes index from -1 to 2.
void UI_TutorManager::GoNextTutor() {
    UI_TutorManager& self = Instance();
    while (self.running) {
        // Taken out before the call, so that it runs once. The index still names the step that
        // ends.
        if (const auto call = std::exchange(self.atEnd, {})) Guarded("The end of a step", call);
        if (++self.index >= int(self.running->steps.size())) return EndCurrentTutor();
        // A step may itself call GoNextTutor or end the lesson. Either changes turn, say from 5 to
        // 6, and this outer loop then stops; otherwise it would run on over the step that the
        // inner call has begun.
        const unsigned turn = ++self.turn;
        self.waits = false;
        self.isPossible = {};
        self.lost = 0;
        const Json& script = self.running->steps[std::size_t(self.index)];
        // A step that throws before it has set waits is passed over, and the loop goes on with the
        // next.
        Guarded("A step of lesson " + Running(),
                [&] { (*LessonStep::Find(script.GetString("ShowInMenuName")))(LessonStep(script)); });
        if (self.waits || self.turn != turn) return; // or it has ended the lesson
    }
}
// Locks belong to the lesson and not to the step: GoNextTutor leaves them in place, and End clears
// them.
void UI_TutorManager::LockByAction(std::function<bool()> holds, std::function<void()> then) {
    if (holds())
        then();
    else
        Instance().locks.push_back({std::move(holds), std::move(then)});
}

void UI_TutorManager::Step() {
    if (!running) return;
    // Its board has gone, and with it all that it is about.
    if (!(level == Level::Current()) || !Board::Current()) return End(false);
    // What is done may end the lesson, or add to the list.
    const UI_TutorAtomData* lesson = running;
    for (std::size_t i = 0; i < locks.size() && running == lesson;) {
        // A copy, since what is called can add to the list or clear it, and either could leave a
        // reference dangling.
        const Lock lock = locks[i];
        bool holds = true; // one that fails is no reason to wait for ever
        Guarded("A condition of lesson " + Running(), [&] { holds = lock.holds(); });
        if (running != lesson) return;
        if (!holds) {
            ++i;
            continue;
        }
        // Removed before it is carried out, so that it can't fire twice. The next lock moves to
        // position i, which therefore isn't raised.
        locks.erase(locks.begin() + std::ptrdiff_t(i));
        Guarded("A step of lesson " + Running(), lock.then);
    }
    if (running) CheckTarget();
}
void UI_TutorManager::CheckTarget() {
    // Counts an unbroken absence: after 9 seconds away and one frame back it starts again from 0.
    // A step without isPossible stays at 0.
    lost = isPossible && !isPossible() ? lost + Time::Delta() : 0;
    if (lost < LostSeconds) return;
    Log::Warning("lesson " + Running() + " ends: what its step " + std::to_string(index + 1) +
                 " is about has been gone for ten seconds");
    EndCurrentTutor();
}

void UI_TutorManager::EndCurrentTutor() {
    Instance().End(true);
}
void UI_TutorManager::End(bool withFollowUp) {
    if (!running) return;
    const UI_TutorAtomData& lesson = *running;
    // This belongs to the lesson's row, so it stays valid after running is cleared.
    const std::string& name = lesson.Name;
    if (const auto call = std::exchange(atEnd, {})) Guarded("The end of a step", call);
    // Cleared before the calls below, so that they find no lesson running and a nested End returns
    // at once.
    running = nullptr;
    isResumed = false;
    SaveUtils::DeleteKey(CutShort);
    index = -1;
    // Tells a GoNextTutor loop that is still under way to stop.
    ++turn;
    locks.clear();
    if (const auto call = std::exchange(atLessonEnd, {})) Guarded("The end of a lesson", call);
    // Emptied after atLessonEnd, which can still read the stage.
    stage = {};
    if (veil) Scene::Instance().DestroyNow(veil->GetObject());
    UI_GuideTextControl::CloseAll();
    UI_HandControl::Close();
    UI_HandControl::TapAlso({});
    CameraManager::Instance().isLocked = false;
    InputManager::Instance().IsZoomDisabled = false;
    // Also done when the lesson is broken off without a follow-up. A name outside TutorStep has no
    // such state.
    if (const auto step = EnumNames<TutorStep>::Find(name)) UpdateTutorState(*step, false);
    if (const auto next = EnumNames<TutorStep>::Find(lesson.next); next && withFollowUp)
        StartAfter(*next, lesson.after);
    if (const auto* call = withFollowUp ? followUps.Find(name) : nullptr) Guarded("What follows lesson " + name, *call);
    UIManager::TutorProgressCallBack();
}
void UI_TutorManager::ClearAutoTutor() {
    UI_TutorManager& self = Instance();
    for (const Ref<Sequence>& start : std::exchange(self.coming, {}))
        if (start) start->Kill();
    RingSenceManager::ClearRingLevel();
    self.End(false);
    // End does nothing when no lesson runs, but a delayed start may already have written this key,
    // so it is deleted here as well.
    SaveUtils::DeleteKey(CutShort);
    SaveUtils::DeleteKey(Remembered);
}

// ---- Which he has had

bool UI_TutorManager::GetTutorState(TutorStep step) {
    return GuideManager::GetTutorState(step);
}
void UI_TutorManager::UpdateTutorState(TutorStep step, bool toCome) {
    GuideManager::UpdateTutorState(step, toCome);
}
void UI_TutorManager::Start(TutorStep step) {
    const UI_TutorAtomData* lesson = Table<UI_TutorAtomData>::Find(NameOf(step));
    if (lesson && !std::ranges::all_of(lesson->panels, Templates::Has)) return;
    // One that closes all panels waits until the player has closed them.
    const bool wouldClose = lesson && !lesson->allowUIwhenTutor && UIManager::HasUI();
    if (IsTutoring() || wouldClose || HasToWait(lesson) || IsLevelUncelebrated() || !IsAboutHere(NameOf(step)))
        return SetAutoStartTutor(step); // this one isn't lost
    RunTutorWithTutorStep(step);
    // The lesson counts as had from its start. If the game closes midway, Resume finds it through
    // CutShort and doesn't ask for this state.
    UpdateTutorState(step, false);
}

void UI_TutorManager::StartAfter(TutorStep next, float seconds) {
    // Remembered at once, so that it outlasts a restart before its moment comes. The later try
    // takes the first remembered lesson that fits, which may be another one.
    SetAutoStartTutor(next);
    UIManager::AddActionAfterUIandTutor([=] { TryAutoStartTutor(seconds); });
}
void UI_TutorManager::SetAutoStartTutor(TutorStep step) {
    std::vector<std::string> names = RememberedOnes();
    if (Contains(names, NameOf(step))) return;
    names.push_back(NameOf(step));
    Remember(names);
}
bool UI_TutorManager::IsNext(TutorStep step) {
    const std::vector<std::string> names = RememberedOnes();
    return Contains(names, NameOf(step)) ||
           SaveUtils::GetString(CutShort) == Game::CurrentLevelID() + " " + NameOf(step);
}
// Say "A B C" is remembered, A has been had, B belongs to the other area and C fits: A is dropped,
// C is taken out to begin, and "B" is saved. Needs are looked at in that order up to the first
// lesson that passes, so later ones put nothing on the board.
void UI_TutorManager::TryAutoStartTutor(float delay) {
    if (IsTutoring() || IsLevelUncelebrated()) return;
    const auto isToCome = [](const std::string& name) {
        const auto step = EnumNames<TutorStep>::Find(name);
        return step && GetTutorState(*step);
    };
    const std::vector<std::string> before = RememberedOnes();
    std::vector<std::string> names = before;
    std::erase_if(names, std::not_fn(isToCome));
    const auto next =
        std::ranges::find_if(names, [](const std::string& name) { return IsAboutHere(name) && HasWhatItNeeds(name); });
    const auto step = next == names.end() ? std::nullopt : EnumNames<TutorStep>::Find(*next);
    if (step) names.erase(next);
    if (names != before) Remember(names);
    if (!step) return;
    if (delay <= 0) return Start(*step);
    // It has just left the remembered list, so this key alone keeps it if the game closes during
    // the delay.
    SetCutShort(NameOf(*step)); // from now on it is as good as begun
    // Start checks again after the delay and may put the lesson back on the list. The sequence is
    // kept so that ClearAutoTutor can stop it.
    Instance().coming.push_back(Tweens::New().Wait(delay).Call([step] { Start(*step); }));
}
void UI_TutorManager::LeaveOutWhatHeFound() {
    for (const std::string& name : RememberedOnes()) {
        const UI_TutorAtomData* lesson = Table<UI_TutorAtomData>::Find(name);
        const auto step = EnumNames<TutorStep>::Find(name);
        if (!step || !lesson || !lesson->canWait) continue;
        const auto isOpen = [&](const Ref<PopupUIBase>& panel) {
            return Contains(lesson->panels, panel->PrefabName());
        };
        // The name itself stays on the list until TryAutoStartTutor drops it as no longer to come.
        if (std::ranges::any_of(UIManager::OpenPanels(), isOpen)) UpdateTutorState(*step, false);
    }
}
void UI_TutorManager::Resume() {
    const std::string cut = SaveUtils::GetString(CutShort), here = Game::CurrentLevelID() + " ";
    if (!cut.starts_with(here)) return;
    const std::string name = cut.substr(here.size());
    if (const auto step = EnumNames<TutorStep>::Find(name); step && HasToWait(Table<UI_TutorAtomData>::Find(name))) {
        SaveUtils::DeleteKey(CutShort);
        // Start had marked it as had, and TryAutoStartTutor drops such names, so it has to be to
        // come again before it is remembered.
        UpdateTutorState(*step, true);
        return SetAutoStartTutor(*step);
    }
    // The flag is up while the lesson begins, so that unmet needs end it. End takes it down, or
    // the line below if the lesson didn't begin.
    UIManager::AddActionAfterUIandTutor([lesson = name] {
        Instance().isResumed = true;
        if (!RunTutorWithName(lesson)) Instance().isResumed = false;
    });
}
