#include "game/GameLoop.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "board/InputManager.h"
#include "bridge/AnalyticsUtils.h"
#include "bridge/QZAnalyticsHelper.h"
#include "bridge/Region.h"
#include "cloud/QZCamp.h"
#include "definitions/LevelData.h"
#include "definitions/LiveEvent.h"
#include "engine/Drawable.h"
#include "engine/Input.h"
#include "engine/Moments.h"
#include "engine/RunSettings.h"
#include "engine/Screen.h"
#include "engine/widgets/Widget.h"
#include "foundation/Clock.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "levels/Level.h"
#include "liveops/promotion/OtherGames.h"
#include "persistence/Commit.h"
#include "persistence/LevelRecord.h"
#include "persistence/Player.h"
#include "persistence/Prefs.h"
#include "ui/GuideGate.h"
#include "ui/LoadingScreen.h"
#include "ui/Messages.h"
#include "ui/Skin.h"
#include "ui/Toast.h"
#include "ui/UIManager.h"

namespace {
// Where the player was when the game was saved last. An event may be over by now.
std::string GetGameStartLevelId() {
    const std::string& wanted = RunSettings::Instance().level;
    if (!wanted.empty()) return wanted;
    const std::string last = PlayerDataPrefs::Instance().GetString("m_savedInLevelID");
    const LevelData* area = Table<LevelData>::Find(last);
    const bool stays = area && (area->EventType == EventTypeID::NONE || LiveEvent::IsOnIn(last));
    return stays && Level::LoadSaveDataWithID(last) ? last : std::string(Game::LevelHomeID);
}

// Asks whether the player wants to leave the game. He may just switch the device off now.
void Quit() {
    Commit();
    if (ServerlessConnect::IsCN()) return TarvoSdk::Instance().OnExit(); // the store asks
    UIPanel_QuitPopup::Open([] { TarvoSdk::Instance().OnKill(); });
}

// Out of the area, or of the game. A lesson keeps the player where he is.
void GoBack() {
    if (GuideGate::IsTutoring()) return;
    if (Game::IsModalShowingInLevel() || Level::Current()->State() != LevelStateID::Playing) return;
    if (*DrawnObject::autoMatching) return Toast::ShowUIFloatingText(Say("UI/MergeAssist/Tips3"), UILayer::PopupFront);
    if (*DrawnObject::autoSorting) return Toast::ShowUIFloatingText(Say("UI/MergeAssist/Tips4"), UILayer::PopupFront);
    if (Game::InHomeCampArea())
        Quit();
    else
        Game::Request_LoadHome();
}
} // namespace

void GameLoop::Awake() {
    GetObject().Keep();
    TimerService::OnPutRight->Connect(*this, [] {
        if (Game::IsLoaded())
            Game::StartAgain(Game::State() == GameStateID::InLevel ? Game::CurrentLevelID() : Game::LevelHomeID);
    });
}
void GameLoop::OnApplicationPause(bool away) {
    TimerService::MarkRemoteTimeDirty(); // the device's clock may have been set
    if (!Game::IsLoaded()) return;
    Moments::Run(away ? "pause" : "resume");
    if (away) AutoCommit::KeepAll();
}

void GameLoop::LoadCompleted() {
    Game::Instance().loaded = true;
    Moments::Run("resume");
    AdjustEvents::OnLaunch();
    AnalyticsUtils::TrackEvent("game_data_load_finish", {});
}
void GameLoop::EnterFirstLevel() {
    try {
        Game::LoadLevel(GetGameStartLevelId());
    } catch (const std::bad_alloc& error) {
        LoadFailed(error.what());
    }
}
void GameLoop::LoadFailed(std::string why) {
    Game& game = Game::Instance();
    game.problem = std::move(why);
    game.state = GameStateID::Error;
    game.loaded = false; // and so nothing is saved
    if (cover) cover->Leave();
    UIManager::CloseAllUI();
    UIManager::OpenUIPanel("UIPanel_LoadProblem", UILayer::UITutor);
}

// What is left goes in one frame, what comes is built in the next: so nothing meets that belongs to two areas.
void GameLoop::Update() {
    if (!Game::IsLoaded()) return;
    Game::OnUpdate->Raise();
    if (Game::State() == GameStateID::LoadLevelRealy)
        LeaveLevel();
    else if (Game::State() == GameStateID::LoadingLevel)
        EnterLevel();
    else if (Game::State() == GameStateID::LoadingFriendCamp)
        EnterCamp();
}
void GameLoop::LeaveLevel() {
    Game& game = Game::Instance();
    const bool goesVisiting = game.nextLevelID == QZCamp::Scene;
    if (Level::Current()) {
        if (!AutoCommit::LeaveArea()) return Game::StartAgain(game.nextLevelID);
        if (Level::Current()->State() != LevelStateID::Defeat)
            ++Level::VisitsOf(Level::Current()->ID()).TimesExitedWithoutEnd;
        if (cover) Scene::Instance().DestroyNow(cover->GetObject());
        const char* way = Level::IsHomeLevel(game.nextLevelID) ? "screen.loading" : "screen.loading.away";
        if (goesVisiting) way = "Script/Load_EnteringCamp";
        cover = Widget::Make<LoadingScreen>(UIManager::GetUIParent(UILayer::MostTop), "UIPanel_ReadyGo",
                                            Rect(Screen::UIWidth(), Screen::UIHeight), Say(way));
        cover->SetLoadProgressTo(0.5f);
    }
    UIManager::LeaveScene();
    Scene::Instance().Clear();
    game.state = goesVisiting ? GameStateID::LoadingFriendCamp : GameStateID::LoadingLevel;
    TarvoSdk::Instance().UpdateLeaderboard("world_exp_rank", QZUserModel::Player::Instance().uiShowCurentExperience);
}
void GameLoop::EnterLevel() {
    GameRun::Current().NextLevel();
    Game& game = Game::Instance();
    Level& level = Level::Load(game.nextLevelID);
    if (const std::string why = level.Problem(); !why.empty()) {
        Scene::Instance().DestroyNow(level.GetObject());
        return CantEnter(why);
    }
    game.state = GameStateID::InLevel;
    Moments::Run("level ready");
    Guarded("LoadComplete_StartPlaying", [&] { level.LoadComplete_StartPlaying(); });
    Game::Resume(PauseCause::Travel, game);
    if (cover) {
        cover->SetLoadProgressTo(0.8f);
        cover->Finish();
    }
    Moments::Run("area entry");
    if (std::exchange(cameBack, false))
        UIPanel_EasyPopup::Open({.title = Say("screen.main.travel"), .content = Say("screen.travel.fails")});
}
void GameLoop::EnterCamp() {
    GameRun::Current().NextLevel();
    QZCamp::LoadCamp();
    if (cover) cover->Finish();
}
// Everything that a player can't do without is at home, so only there it is the end.
void GameLoop::CantEnter(const std::string& why) {
    if (Level::IsHomeLevel(Game::Instance().nextLevelID)) return LoadFailed(why);
    cameBack = true;
    Game::LoadLevel(std::string(Game::LevelHomeID));
}

// Touches, what the hand does, taps, and then the view: a press on a thing must not move the map.
void GameLoop::LateUpdate() {
    const bool visits = Game::State() == GameStateID::InFriendCamp;
    if (Game::State() != GameStateID::InLevel && !visits) return;
    if (!visits) InputManager::LateUpdate_PlayingState();
    CameraManager::Instance().LateUpdate_Custom();
    InputManager::FinalUpdate();
    // Nobody before it had an answer to the back key.
    if (!Input::Instance().TakeReleased(Input::Key::Back)) return;
    if (visits)
        QZCamp::QuitCamp();
    else
        GoBack();
}

void GameLoop::Draw(Canvas& canvas) {
    if (!Level::Current()) // the open sea
        canvas.Fill(Bounds::Between({}, {float(canvas.Width()), float(canvas.Height())}), Rgb(0x35B4D6));
    if (!WidgetRoot::HidesWorld(canvas)) Drawable::DrawAll(canvas);
    WidgetRoot::DrawAll(canvas);
}
