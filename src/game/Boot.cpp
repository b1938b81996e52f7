#include "game/Boot.h"
#include "board/Install.h"
#include "bridge/LocalStore.h"
#include "bridge/TarvoSdkBase.h"
#include "definitions/Install.h"
#include "engine/Moments.h"
#include "engine/Random.h"
#include "engine/RunSettings.h"
#include "engine/Screen.h"
#include "game/Game.h"
#include "game/UIPanel_LoadProblem.h"
#include "levels/Install.h"
#include "persistence/SavedModules.h"
#include "ui/Install.h"
#include "ui/Templates.h"

namespace {
// The orders that are fixed. Features enter their work by the names of the steps.
void DefineMoments() {
    Moments::Define("load", {"Globals",
                             "DialogDefinition",
                             "MistLandDefinition",
                             "Currencies",
                             "LvDefinition",
                             "ZooExperienceDefinition",
                             "LootTables",
                             "MatchRecipes",
                             "BranchDefinition",
                             "MatchObjectDefinitions",
                             "OrderDefinition",
                             "ChestDefinition",
                             "ObstacleDefinition",
                             "PiecesMakingDefinition",
                             "PiecesMineDefinition",
                             "LevelData",
                             "ProfileDefinition",
                             "MainGoalDefinition",
                             "DailyGoalDefinition",
                             "MainFogDefinition",
                             "ZooFogDefinition",
                             "MarketDefinition",
                             "LotteryDefinition",
                             "PieceSpawnDefinition",
                             "Billing",
                             "ZooChestDefinition",
                             "BattlePassActivity",
                             "OfferPackDefinition",
                             "ScorePass",
                             "CycleGift3",
                             "player data"});
    Moments::Define("level ready", {});
    Moments::Define("area entry", {"saved game"});
    Moments::Define("pause", {"analytics", "reminders"});
    Moments::Define("resume", {"reminders", "back path"});
}

// The device's services hear of errors.
void ConnectServices() {
    GameRun& run = GameRun::Current();
    run.errors.onNew = [](const ErrorReport::Entry& error) { TarvoSdk::Instance().LogError(error.text); };
    run.AtEnd([&run] { run.errors.onNew = {}; });
}
} // namespace

void Boot() {
    const RunSettings& settings = RunSettings::Instance();
    Random::Play().Seed(settings.seed);
    Random::Looks().Seed(settings.seed);
    if (settings.headless) {
        Screen::Instance().width = settings.width;
        Screen::Instance().height = settings.height;
    }

    ConnectServices();
    DefineMoments();
    InstallDefinitions();
    InstallUI();
    InstallBoard();
    InstallLevels();
    Templates::Add<UIPanel_LoadProblem>();
    Moments::Enter("load", "player data", SavedModules::Load);
    Moments::Check();
    Game& game = Scene::Instance().Create("Game").Add<Game>();
    try {
        if (!settings.profile.empty()) LocalStore::Instance().Open(settings.profile);
        Moments::Demand("load");
        game.LoadCompleted();
    } catch (const std::exception& error) {
        Log::Error(error.what());
        game.LoadFailed(error.what());
    }
}
