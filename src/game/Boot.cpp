#include "game/Boot.h"
#include "board/Install.h"
#include "bridge/Install.h"
#include "bridge/LocalStore.h"
#include "bridge/QZAnalyticsHelper.h"
#include "definitions/ConfigService.h"
#include "definitions/Install.h"
#include "devtools/Install.h"
#include "engine/Moments.h"
#include "engine/Random.h"
#include "engine/RunSettings.h"
#include "engine/Screen.h"
#include "engine/Studio.h"
#include "engine/Text.h"
#include "foundation/Clock.h"
#include "foundation/QZServices.h"
#include "foundation/TimerSystem.h"
#include "game/GameLoop.h"
#include "game/UIPanel_LoadProblem.h"
#include "hud/Install.h"
#include "levels/Install.h"
#include "objects/Install.h"
#include "orders/Install.h"
#include "persistence/Install.h"
#include "ui/Install.h"
#include "ui/Templates.h"

namespace {
// The orders that are fixed. Features enter their work by the names of the steps.
void DefineMoments() {
    Moments::Define("load", {"language",
                             "Globals",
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
    // All that is saved, by its keys, in the order in which it comes back and is put down: the player, what he has, how
    // he likes it, every feature, and last the area that he is in.
    const auto keys = Text::Split(
        "uid guid_counter coin land1 zoo_land1 lastByData exWorkerTime merge_five_count "
        "f_audio f_music f_pay f_push f_tap f_haptics "
        "mk_def mk_worker mk_ware mk_page mk_dailytask mk_maintask mk_market mk_inner day_actions mk_cacherewards "
        "mk_LandFog mk_mist Save_Zoo mk_eventProfile mk_npcskin mk_guide2 adshop mk_energy "
        "mk_event mk_event_firsttime mk_npcevent_firsttime mk_npc_finallygoal mk_sssMine mk_piggyBankEnergy "
        "mk_piggyBankEventEnergy mk_bp mk_scorepass mk_eventscore mk_seasongift mk_ringlevel "
        "mk_shop SK_NewMonthCardData mk_offerpack mk_cyclegift mk_mapchest mk_strengthchest mk_floatingballoon "
        "mk_bigStrengthGift mk_limitBuyGift mk_holidaypack mk_energyPass mk_newPlayerGift SK_HalloweenSaveData "
        "sk_christmas "
        "m_savedInLevelID",
        ' ');
    const std::vector<std::string> saved(keys.begin(), keys.end());
    Moments::Define("full load", saved);
    Moments::Define("full save", saved);
    Moments::Define("level-up", {"score pass", "goals", "piggy bank", "rewards", "LvDefinition", "Currencies",
                                 "experience bar", "orders", "tutorial", "offers", "main screen", "analytics"});
    // The board stands, play hasn't begun yet.
    Moments::Define("level ready", {"level goals", "in-level handler", "music"});
    Moments::Define("area entry", {"saved game", "goal progress", "area tasks", "live events", "analytics"});
    // The player leaves, perhaps for ever; he is back, or begins.
    Moments::Define("pause", {"sound", "analytics", "reminders", "services"});
    Moments::Define("resume", {"services", "sound", "reminders", "back path"});
}

// Without them the player would see an empty land and no words.
void DemandFonts() {
    Fonts& fonts = Studio::Current()->fonts;
    fonts.Width("a", 28);
    fonts.Emoji("🌱");
    const std::vector<std::string> missing = fonts.TakeMissing();
    if (!missing.empty()) throw std::runtime_error(missing.front() + " The program tools/setup installs it.");
}

// At once, unless the content server is asked first.
Routine LoadAllGameData(Ref<GameLoop> game) {
    const RunSettings& settings = RunSettings::Instance();
    try {
        if (!settings.profile.empty()) LocalStore::Instance().Open(settings.profile);
        if (!settings.headless) DemandFonts();
        co_await ConfigService::Initialize(true);
        QZServices::Init({});
        Moments::Demand("load");
        AdjustEvents::OnLaunch();
        game->LoadCompleted();
    } catch (const std::exception& error) {
        Log::Error(error.what());
        game->LoadFailed(error.what());
    }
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

    DefineMoments();
    InstallBridge();
    InstallPersistence();
    InstallDefinitions();
    InstallUI();
    InstallBoard();
    InstallObjects();
    InstallLevels();
    InstallHud();
    InstallOrders();
    InstallDevTools();
    Templates::Add<UIPanel_LoadProblem>();
    Moments::Check();
    GameLoop& game = Scene::Instance().Create("Game").Add<GameLoop>();
    TimerService::UpdateRemoteTime();
    TimerSystem::Instance().InitSystem();
    game.StartRoutine(LoadAllGameData(game));
}
