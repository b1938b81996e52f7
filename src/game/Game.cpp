/*
 * Leads a run from loading through travel between areas to play, or to an error. LoadLevel only
 * notes where to go; Update then makes the change over two frames, and LateUpdate handles input
 * once the state is InLevel. The static questions go through the one Game of the run and have a
 * plain answer when there is none yet. Pauses are a list of holds beside it, each with a cause and
 * an owner, and nothing is saved unless loading has succeeded.
 */
#include "game/Game.h"
#include "board/CameraManager.h"
#include "board/InputManager.h"
#include "bridge/TarvoSdkBase.h"
#include "definitions/LevelData.h"
#include "engine/Drawable.h"
#include "engine/Input.h"
#include "engine/Moments.h"
#include "engine/RunSettings.h"
#include "engine/widgets/Widget.h"
#include "foundation/Clock.h"
#include "foundation/Terms.h"
#include "levels/Level.h"
#include "persistence/Commit.h"
#include "persistence/Prefs.h"
#include "ui/Messages.h"
#include "ui/Skin.h"
#include "ui/UIManager.h"
#include "ui/UIPanel_Loading.h"

namespace {
PerRun<Ref<Game>> game;

// One reason to stand still. It counts until Resume takes it away or its owner is gone, so an
// owner that is destroyed can't leave the game paused.
struct Hold {
    PauseCause cause;
    Ref<Living> owner;
};
PerRun<std::vector<Hold>> holds;

template <class Counts> bool Held(Counts counts) {
    return std::ranges::any_of(*holds, [&](const Hold& hold) { return hold.owner && counts(hold.cause); });
}
} // namespace

Ref<Game> Game::Instance() {
    return *game;
}
void Game::Awake() {
    *game = *this;
    // Update clears the scene between two areas, and this object must still be there in the next
    // frame to build the new one.
    GetObject().Keep();
}

GameStateID Game::State() {
    return *game ? (*game)->state : GameStateID::GameLoad;
}
bool Game::IsLoaded() {
    return *game && (*game)->loaded;
}
Ref<Level> Game::CurrentLevel() {
    return *game ? (*game)->level : nullptr;
}
std::string Game::CurrentLevelID() {
    const Ref<Level> level = CurrentLevel();
    return level ? level->ID() : "";
}
const LevelData* Game::CurrentLevelData() {
    const Ref<Level> level = CurrentLevel();
    return level ? level->Data() : nullptr;
}
bool Game::InAHomeArea() {
    const LevelData* data = CurrentLevelData();
    return data && data->IsAHomeArea;
}
bool Game::InAnEventArea() {
    const LevelData* data = CurrentLevelData();
    return data && data->IsEventLevel();
}
bool Game::InAnEventArea_Type2_ScorePuzzle() {
    const LevelData* data = CurrentLevelData();
    return data && data->IsEventLevel_Type2_ScorePuzzle();
}
bool Game::InAnNpcEventArea() {
    const LevelData* data = CurrentLevelData();
    return data && data->IsNpcEventLevel();
}

void Game::Pause(PauseCause cause, Living& owner) {
    // Holds without an owner are swept out only here; until then Held passes over them.
    std::erase_if(*holds, [](const Hold& hold) { return !hold.owner; });
    holds->push_back({cause, owner});
}
// Takes away all holds of this cause and owner together, so two calls of Pause need one Resume.
// Those of other causes or owners stay.
void Game::Resume(PauseCause cause, const Living& owner) {
    std::erase_if(*holds, [&](const Hold& hold) { return hold.cause == cause && hold.owner == &owner; });
}
bool Game::IsSimulationPaused() {
    return Held([](PauseCause) { return true; });
}
// Panels don't count here. With only a Panel hold IsSimulationPaused is true, this is false and
// IsModalShowingInLevel is true.
bool Game::IsSimulationPausedNew() {
    return Held([](PauseCause cause) { return cause != PauseCause::Panel; });
}
bool Game::IsModalShowingInLevel() {
    return Held([](PauseCause cause) { return cause == PauseCause::Panel; });
}

void Game::LoadLevel(std::string levelID) {
    const Ref<Game> self = *game;
    if (!self) return;
    // Taking the old hold away first keeps a single Travel hold, however often a destination is
    // chosen before arrival. EnterLevel lifts it.
    Resume(PauseCause::Travel, *self);
    Pause(PauseCause::Travel, *self);
    if (CurrentLevel()) UIPanel_Loading::ShowLoadTransition(ScriptLocalization::Get("Script/Load_EnteringCamp"));
    self->nextLevelID = std::move(levelID);
    self->state = GameStateID::LoadLevelRealy;
}
void Game::Request_LoadHome() {
    const Ref<Game> self = *game;
    if (!self) return;
    // EnterLevel remembers the last home area, so the way back from an event leads to the home
    // that the player came from.
    LoadLevel(self->mostRecentHomeID.empty() ? std::string(Level::LevelHomeID) : self->mostRecentHomeID);
}
void Game::SaveCurrentSceneAndPlayerData() {
    if (IsLoaded()) Commit(); // before that, what isn't read yet would be lost
}
void Game::OnApplicationPause(bool away) {
    // Stands before the check, because the clock can also change while the game is still loading.
    TimerService::MarkRemoteTimeDirty(); // the device's clock may have been set
    if (!IsLoaded()) return;
    Moments::Run(away ? "pause" : "resume");
    // Comes after the "pause" steps, so that what they change is already in place.
    if (away) AutoCommit::Leave();
}
void Game::RunShutdownTasks() {
    OnApplicationPause(true);
}
void Game::StartAgain() {
    if (*game) (*game)->startsAgain = true;
}
bool Game::StartsAgain() {
    return *game && (*game)->startsAgain;
}

void Game::LoadCompleted() {
    // Must come first: until it is set, Update does nothing and the travel that LoadLevel asks for
    // would never begin.
    loaded = true;
    Moments::Run("resume");
    LoadLevel(GetGameStartLevelId());
}
// Where the player was when the game was saved last. Events may be over by now.
std::string Game::GetGameStartLevelId() {
    // A level from the settings wins and isn't checked against the table or the saved data.
    const std::string& wanted = RunSettings::Instance().level;
    if (!wanted.empty()) return wanted;
    const std::string last = PlayerDataPrefs::Instance().GetString("m_savedInLevelID");
    const LevelData* area = Table<LevelData>::Find(last);
    // An area that the table no longer knows counts as over too. One that stays also needs saved
    // data of its own, else the start is at LevelHomeID.
    const bool stays = area && !area->IsEventLevel() && !area->IsNpcEventLevel();
    return stays && PlayerDataPrefs::Instance().HasLevelData(last) ? last : std::string(Level::LevelHomeID);
}
void Game::LoadFailed(std::string why) {
    problem = std::move(why);
    state = GameStateID::Error;
    // This also stops Update, so a travel that was asked for doesn't go on and the state remains
    // Error.
    loaded = false; // and so nothing is saved
    UIPanel_Loading::HideLoadTransition();
    // Has to come before the panel is opened, or it would close that one too.
    UIManager::CloseAllUI();
    UIManager::OpenUIPanel("UIPanel_LoadProblem", UILayer::UITutor);
}
std::string Game::LoadProblem() {
    return *game ? (*game)->problem : "";
}
void Game::SetLevel(Level& to) {
    level = to;
}

// What is left goes in one frame, what comes is built in the next: so nothing meets that belongs to two areas.
void Game::Update() {
    if (!loaded) return;
    OnUpdate->Raise();
    if (state == GameStateID::LoadLevelRealy) {
        // Saves while the old level still stands, before the scene is cleared. Entering the same
        // area anew skips this.
        if (nextLevelID != CurrentLevelID()) SaveCurrentSceneAndPlayerData();
        UIManager::LeaveScene();
        Scene::Instance().Clear();
        state = GameStateID::LoadingLevel;
    } else if (state == GameStateID::LoadingLevel) {
        GameRun::Current().NextLevel();
        EnterLevel();
    }
}
void Game::EnterLevel() {
    // Level::Load has to hand its level over through SetLevel, because the next line already uses
    // it.
    Level::Load(nextLevelID);
    if (const std::string why = level->Problem(); !why.empty()) {
        Scene::Instance().DestroyNow(level->GetObject());
        return LoadFailed(why);
    }
    // The order matters from here: the "level ready" steps already see InLevel and the new home,
    // but still under the Travel hold. Only when the level plays is the hold lifted, and "area
    // entry" runs last, without it.
    state = GameStateID::InLevel;
    if (InAHomeArea()) mostRecentHomeID = nextLevelID;
    Moments::Run("level ready");
    level->LoadComplete_StartPlaying();
    Resume(PauseCause::Travel, *this);
    UIPanel_Loading::HideLoadTransition();
    Moments::Run("area entry");
}

// Touches, what the hand does, taps, and then the view: a press on a thing must not move the map.
void Game::LateUpdate() {
    if (state != GameStateID::InLevel) return;
    InputManager::LateUpdate_PlayingState();
    CameraManager::Instance().LateUpdate_Custom();
    InputManager::FinalUpdate();
    // Nobody before it had an answer to the back key.
    if (Input::Instance().TakeReleased(Input::Key::Back)) GoBack();
}

void Game::GoBack() {
    // An open panel or a level that isn't playing swallows the key. The level exists here, as
    // LateUpdate calls this only in the state InLevel.
    if (IsModalShowingInLevel() || level->State() != LevelStateID::Playing) return;
    if (InHomeCampArea())
        Quit();
    else
        Request_LoadHome();
}
void Game::Quit() {
    // Only asks; the game ends from the button's action, not from this call.
    UIPanel_EasyPopup_TwoButton::Open({.title = ScriptLocalization::Get("Script/Android_BackExitConfirm_Header2"),
                                       .content = ScriptLocalization::Get("Script/Android_BackExitConfirm_Body2"),
                                       .funcAction = [] { TarvoSdk::Instance().OnKill(); },
                                       .btnText = ScriptLocalization::Get("Script/Button_Exit")});
}

void Game::Draw(Canvas& canvas) {
    // Between two areas there is a frame without a level, which would otherwise have no
    // background.
    if (!CurrentLevel()) // the open sea
        canvas.Fill(Bounds::Between({}, {float(canvas.Width()), float(canvas.Height())}), Rgb(0x35B4D6));
    if (!WidgetRoot::HidesWorld(canvas)) Drawable::DrawAll(canvas);
    WidgetRoot::DrawAll(canvas);
}
