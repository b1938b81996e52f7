/*
 * Loads the game as a routine that walks through the steps of the moment "load", giving a frame
 * back to the screen whenever the work has used up its share of one. Awake builds the bar, enters
 * the wait for the services and starts that routine. Each step goes to Do, which waits for what
 * the step needs, runs its work and decides whether a failure may be passed over. Progress goes
 * through LoadScript, whose signal moves the bar. After the last step GameLoop takes over, first
 * with LoadCompleted, then with EnterFirstLevel.
 */
#include "game/GameLoader.h"
#include "bridge/local/ServiceSettings.h"
#include "bridge/TarvoSdkBase.h"
#include "engine/RunSettings.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "foundation/Clock.h"
#include "foundation/Game.h"
#include "foundation/LoadScript.h"
#include "game/GameLoop.h"
#include "game/UIPanel_GameLoaderProgress.h"
#include "ui/UIManager.h"

namespace {
constexpr double FrameTime = 0.012; // then the player sees how far it is

// The services get ready. Nobody knows how long it takes, so the bar guesses.
Routine WaitForServices(Promise<>::Resolver ready) {
    constexpr float usual = 5;
    const double began = Time::UnscaledNow();
    while (!TarvoSdk::Instance().IsReady()) {
        // After 2.5 seconds this reports 0.5; from 5 seconds on it stays at 1 while the loop goes
        // on waiting.
        LoadScript::IncLoadProgress("SDK", std::min(1.f, float(Time::UnscaledNow() - began) / usual));
        co_await NextFrame{};
    }
    ready.Resolve();
}

// The game can be played without them.
constexpr std::string_view optional[] = {"SDK", "Services", "LoadAudioManager", "LoadSceneAssetBundle",
                                         "RestoreNewPlayer"};

// What testers wish for one of the steps: "LevelData hang".
std::string WishFor(const std::string& step) {
    // The blank belongs to the comparison: "LevelData hang" gives "hang" for LevelData, but
    // nothing for a step named Level.
    const std::string wish = ServiceSettings::Get("boot");
    return wish.starts_with(step + " ") ? wish.substr(step.size() + 1) : "";
}
} // namespace

void GameLoader::Awake() {
    progressUI =
        Widget::Make<UIPanel_GameLoaderProgress>(UIManager::GetUIParent(UILayer::MostTop), "UIPanel_GameLoaderProgress",
                                                 Rect(Screen::UIWidth(), Screen::UIHeight));
    // Entered before the loading starts, since Do looks waits up by name and takes a missing one
    // for nothing to wait for.
    LoadScript::waits.Enter("SDK", {[this] {
                                auto [promise, resolver] = Promise<>::Make();
                                StartRoutine(WaitForServices(resolver));
                                return promise;
                            }});
    LoadScript::OnProgress->Connect(*progressUI, [this](float share) { progressUI->SetLoadProgressTo(share); });
    StartRoutine(LoadAllGameData());
}

Routine GameLoader::LoadAllGameData() {
    const bool isSeen = !RunSettings::Instance().headless;
    if (isSeen) co_await NextFrame{};
    GameLoop& game = *GetObject().Get<GameLoop>();
    try {
        double began = Clock::Elapsed();
        for (const Moments::Step& step : Moments::StepsOf("load")) {
            progressUI->TryShowDebugLoadText(LoadScript::ShownName(step.name));
            co_await Do(step);
            if (step.name == "language") progressUI->ShowName();
            if (step.name == "SDK") progressUI->ShowPlayer();
            LoadScript::IncLoadProgress(step.name, 1);
            // Short steps share a frame: two of 5 ms run on, a third makes it 15 and lets the
            // screen have its turn.
            if (!isSeen || Clock::Elapsed() - began < FrameTime) continue;
            co_await NextFrame{};
            began = Clock::Elapsed();
        }
    } catch (const std::exception& error) {
        Log::Error(error.what());
        game.LoadFailed(error.what());
        progressUI->Leave();
        co_return;
    }
    game.LoadCompleted();
    co_await Until{[this] { return progressUI->HasReached(); }};
    game.EnterFirstLevel();
    // EnterFirstLevel only requests the area, which is built in later frames. Error has to count
    // as well, or this would wait forever after a failure.
    co_await Until{[] { return Game::State() == GameStateID::InLevel || Game::State() == GameStateID::Error; }};
    if (isSeen)
        progressUI->Finish();
    else
        progressUI->Leave();
}

Routine GameLoader::Do(Moments::Step step) {
    const LoadScript::Wait* entered = LoadScript::waits.Find(step.name);
    // A copy, so it stays whole while the routine is suspended. Without begin the promise below is
    // already resolved and the work follows without delay.
    const LoadScript::Wait wait = entered ? *entered : LoadScript::Wait{};
    try {
        const std::string wish = WishFor(step.name);
        auto [never, resolver] = Promise<>::Make();
        Promise<> done = Promise<>::Resolved();
        if (wish == "throw") throw std::runtime_error(step.name + " can't be loaded.");
        if (wish == "hang")
            done = never;
        else if (wish == "fail")
            done = Promise<>::Failed(step.name + " can't be loaded.");
        else if (wait.begin)
            done = wait.begin();
        // An infinite patience makes end infinite, so such a step never counts as too long.
        const double end = Time::UnscaledNow() + wait.patience;
        co_await Until{[=] { return done.Settled() || Time::UnscaledNow() > end; }};
        if (!done.Settled()) throw std::runtime_error(step.name + " takes too long.");
        done.Take();
        for (const auto& work : step.work) work();
    } catch (const std::exception& error) {
        // A step that is not optional throws on into LoadAllGameData, which ends the loading. An
        // optional one is logged, the rest of its work is left out, and the next step follows.
        if (!Contains(optional, step.name)) throw;
        Log::Error(error.what());
    }
}
