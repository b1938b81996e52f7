#include "game/Boot.h"
#include "board/Install.h"
#include "books/Install.h"
#include "bridge/Install.h"
#include "bridge/LocalStore.h"
#include "bridge/StoredKeys.h"
#include "bubbles/Install.h"
#include "cloud/Install.h"
#include "definitions/Install.h"
#include "energy_ads/Install.h"
#include "engine/Moments.h"
#include "engine/Random.h"
#include "engine/RunSettings.h"
#include "engine/Screen.h"
#include "engine/Studio.h"
#include "engine/Text.h"
#include "events/Install.h"
#include "fog/Install.h"
#include "foundation/LoadScript.h"
#include "foundation/QZServices.h"
#include "foundation/TimerSystem.h"
#include "game/GameLoader.h"
#include "game/GameLoop.h"
#include "game/StartUp.h"
#include "game/UIPanel_LoadProblem.h"
#include "hud/Install.h"
#include "levels/Install.h"
#include "liveops/Install.h"
#include "motion/Install.h"
#include "objects/Install.h"
#include "orders/Install.h"
#include "persistence/Install.h"
#include "purchases/Install.h"
#include "quests/Install.h"
#include "rings/Install.h"
#include "tutorial/Install.h"
#include "ui/Install.h"
#include "ui/LanguageManager.h"
#include "ui/Popups.h"
#include "ui/Templates.h"
#include "zoo/Install.h"

namespace {
// The orders that are fixed, each in a function or a line. Features enter their work by the names of the steps.

// The start, how much of the bar each step takes, and what developers read meanwhile, if that isn't its name.
void DefineLoading() {
    struct Step {
        const char* name;
        float weight;
        const char* shown = "";
    };
    constexpr Step start[] = {
        {"saved game", 0},
        {"language", 0},
        {"AssetLoader", 2, "Assetbundle loader Service"},
        {"SDK", 10},
        {"Services", 1},
        {"time", 0},
        {"consent", 0},
        {"identity", 0},
        {"day", 0},
        {"LoadAudioManager", 1, "Audio Manager"},
        {"LoadTutor", 1},
        {"ConfigJson", 2, "ConfigJsonInit"},
        {"LoadTileset", 3, "Tileset load"},
        {"Globals", 1},
        {"CommonUIs", 2},
        {"DialogDefinition", 1, "Dialog Definition"},
        {"MistLandDefinition", 1, "MistLand Definition"},
        {"Currencies", 1},
        {"LvDefinition", 1, "Lv Definition"},
        {"ZooExperienceDefinition", 1, "ZooExperience Definition"},
        {"LootTables", 1, "Loot Tables"},
        {"MatchRecipes", 2, "Match Recipe"},
        {"BranchDefinition", 1, "Branch Definition"},
        {"MatchObjectDefinitions", 3, "Object Definitions"},
        {"OrderDefinition", 1, "Order Definition"},
        {"ChestDefinition", 1, "Chest Definition"},
        {"ObstacleDefinition", 1, "Obstacle Definition"},
        {"PiecesMakingDefinition", 1, "PiecesMaking Definition"},
        {"PiecesMineDefinition", 1, "PiecesMine Definition"},
        {"LevelData", 1, "Level Data"},
        {"ProfileDefinition", 1, "Profile Definition"},
        {"MainGoalDefinition", 1, "MainGoal Definition"},
        {"DailyGoalDefinition", 1, "DailyGoal Definition"},
        {"MainFogDefinition", 1, "MainFog Definition"},
        {"ZooFogDefinition", 1, "ZooFog Definition"},
        {"MarketDefinition", 1, "Market Definition"},
        {"LotteryDefinition", 1, "Lottery Definition"},
        {"PieceSpawnDefinition", 1, "PieceSpawn Definition"},
        {"Billing", 1},
        {"ZooChestDefinition", 1, "ZooChest Definition"},
        {"BattlePassActivity", 1},
        {"UIPreLoad", 1},
        {"OfferPackDefinition", 1, "OfferPack Definition"},
        {"ScorePass", 1},
        {"CycleGift3", 1},
        {"player data", 0},
        {"LoadSceneAssetBundle", 5},
        {"RestoreNewPlayer", 3},
    };
    std::vector<std::string> steps;
    for (const auto& [step, weight, shown] : start) {
        LoadScript::Add(step, weight, shown);
        steps.push_back(step);
    }
    Moments::Define("load", std::move(steps));
}

// All that is saved, by its keys, in the order in which it comes back and is put down: the player, what he has, how he
// likes it, every feature, and last the area that he is in.
void DefineSaving() {
    const auto keys = Text::Split(
        "time_seen cloud_save uid guid_counter coin land1 zoo_land1 lastByData exWorkerTime merge_five_count "
        "f_audio f_music f_pay f_push f_tap f_haptics popups free_worker "
        "mk_def mk_worker mk_ware mk_page reminders mk_dailytask mk_maintask mk_story mk_market mk_inner day_actions "
        "billings_given "
        "mk_cacherewards mk_LandFog mk_mist Save_Zoo mk_eventProfile mk_npcskin mk_guide2 adshop mk_energy "
        "mk_event mk_event_firsttime mk_npcevent_firsttime mk_npc_finallygoal mk_sssMine mk_piggyBankEnergy "
        "mk_piggyBankEventEnergy mk_bp mk_scorepass mk_eventscore mk_seasongift mk_ringlevel "
        "mk_shop SK_NewMonthCardData mk_offerpack mk_cyclegift mk_mapchest mk_strengthchest mk_floatingballoon "
        "mk_bigStrengthGift mk_limitBuyGift mk_holidaypack mk_energyPass mk_newPlayerGift super_3day_pack "
        "SK_HalloweenSaveData "
        "sk_christmas "
        "m_savedInLevelID",
        ' ');
    std::vector<std::string> saved(keys.begin(), keys.end());
    const std::vector<std::string>& onTrial = TrialFeature::Instance().saved;
    saved.insert(saved.end(), onTrial.begin(), onTrial.end());
    Moments::Define("full load", saved);
    Moments::Define("full save", saved);
}

void DefinePlay() {
    Moments::Define("level-up",
                    {"score pass", "goals", "piggy bank", "rewards", "LvDefinition", "Currencies", "experience bar",
                     "orders", "tutorial", "market", "offers", "main screen", "analytics"});
    // The board stands, play hasn't begun yet.
    Moments::Define("level ready", {"homecoming", "fog", "scenery", "in-level handler", "name board", "music"});
    Moments::Define("area entry", {"homecoming", "saved game", "goal progress", "area tasks", "live events",
                                   "rewards owed", "balloon", "season", "lessons", "analytics"});
    // The player leaves, perhaps for ever; he is back, or begins.
    Moments::Define("pause", {"homecoming", "sound", "analytics", "reminders", "services", "other games"});
    Moments::Define("resume", {"homecoming", "services", "sound", "reminders", "other games"});
    // The main screen is laid out for the area, and what it has to show comes up.
    Moments::Define("main screen", {"flying ads", "layout", "calls from elsewhere", "score pass", "energy pass",
                                    "daily pack", "double pack"});
}

// Who is asked first whose a pack is that was paid. Some know theirs from a list of their own, which may hold what
// looks like another's.
void DefineSellers() {
    std::vector<std::string> sellers{
        "worker",        "monthly card",   "premium land",   "score pass",      "cycle gift",       "big energy gift",
        "newcomer gift", "three-day pack", "limit buy gift", "energy pass",     "neighbour's goal", "balloon",
        "holiday pack",  "map chest",      "battle pass",    "message",         "gifts in a row",   "event pack",
        "offer pack",    "piggy bank",     "score event",    "live event pass", "event offer",      "daily pack",
        "halloween",     "christmas",      "energy"};
    const std::vector<std::string>& onTrial = TrialFeature::Instance().sellers;
    sellers.insert(sellers.end(), onTrial.begin(), onTrial.end());
    Moments::Define("sellers", std::move(sellers));
}

// Where all that is saved belongs. What is new goes into the player's collection or is a saved module, and is the
// garden's by itself; a key that stands nowhere here is an error as soon as somebody sets it.
void ListKeys() {
    using enum StoredKeys::Home;
    StoredKeys::List(Garden,
                     "player_data.* Tutor_* localGuide_* lesson_runs lesson_waits level_waits hint_* five_told "
                     "market_first_crate PlayerAvatorCount PlayerAvator_* PlayerPrefs_GiveRewardInGarden "
                     "SaveKey_InfinityDate SaveKey_InfinityGiven BuildJumpTime ADShop_* "
                     "EnableWatchRewardedADForPaidPlayer shop_ad shopad_times "
                     "AD_BoatADProgressCount FlyADData_* wind_* buffery_* bufferyevent_* buffEnergy_* buff_product_* "
                     "SK_event_firstload event_island_explained npc_thanks_earned sk_pay_* sk_showpack_* "
                     "DoublePackUIShowTime CycleGift2_* IAMA_* SIGNIN_* JIGSAW_* A_TaskPass_* activities_awaited "
                     "Wendril_InAppMessage_Collected");
    StoredKeys::List(Account, "record.* billings_purchase_token billings_visits");
    // Who is signed in here, what he has read here, and what can be fetched again.
    StoredKeys::List(Device,
                     "local_cache.* cloud_document.* net_config_* language device_secret push_sent pushtime_login "
                     "last_firebase_id last_server_uid security_firestoreId qq_bind_openid wechat_bind_openid "
                     "cnPlatform_bind_openid cnPlatform_type sk_email_address MM_Mail_Message ResumePromotion_* "
                     "EXITGAME_CR_Index Wendril_InAppMessage_CurrentPack Wendril_InAppMessage_WaitList "
                     "Wendril_InAppMessage_Asked billings_promised");
}

// Who shows himself first, when several have something to tell. New turns stand beside their kin.
void DefinePopups() {
    Popups::SetOrder({
        {"two gardens"}, // and all the rest belongs to one of them
        {"notices"},     // a land that begins anew, a newer game in the store
        {"greeting"},    // of a player who was away: what he earned before
        {"season"},
        {"new faces"},                     // neighbours and castles, before the story speaks of them
        {.name = "story", .goesOn = true}, // quests that are done, talks, new quests
        {"new level"},
        {"lessons"},     // about what it brought
        {"new animals"}, // that he has found
        {.name = "new dishes", .atHome = true},
        {"things brought"},                                       // by a balloon
        {.name = "things out of sight", .leadsAway = true},       // that he was given
        {"films"},                                                // that were asked for when there was none
        {.name = "next land", .leadsAway = true, .atHome = true}, // that can be opened
        {.name = "islets", .leadsAway = true, .atHome = true},    // that can be freed
        {"events"},
        {.name = "pass tasks", .atHome = true, .apart = 120}, // that are done
        {.name = "passes", .hasPrice = true, .atHome = true},
        {"messages"},
        {"month card"},                      // the gift of the day
        {.name = "sales", .hasPrice = true}, // messages with a price, and that gems count double
        {.name = "animals at the market", .atHome = true},
        {.name = "offers of the day", .ofTheDay = true, .atHome = true},
        {.name = "basket of the day", .ofTheDay = true, .atHome = true}, // for who has none
        {.name = "offers", .sells = true},
        {.name = "other games", .sells = true},
        {.name = "opinions", .atHome = true},
    });
}

// Without them the player would see an empty land and no words.
void DemandFonts() {
    if (RunSettings::Instance().headless) return;
    Fonts& fonts = Studio::Current()->fonts;
    fonts.Width("a", 28);
    fonts.Emoji("🌱");
    const std::vector<std::string> missing = fonts.TakeMissing();
    if (!missing.empty()) throw std::runtime_error(missing.front() + " The program tools/setup installs it.");
}

void OpenStore() {
    const RunSettings& settings = RunSettings::Instance();
    try {
        if (!settings.profile.empty()) LocalStore::Instance().Open(settings.profile);
    } catch (...) {
        LanguageManager::SelectStartupLanguage(); // in which he is told why
        throw;
    }
    TimerSystem::Instance().InitSystem(); // it knows from there when the device started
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

    DefineLoading();
    DefineSaving();
    DefinePlay();
    DefineSellers();
    ListKeys();
    DefinePopups();
    InstallBridge();
    InstallPersistence();
    InstallDefinitions();
    InstallUI();
    InstallMotion();
    InstallBoard();
    InstallObjects();
    InstallBubbles();
    InstallFog();
    InstallLevels();
    InstallHud();
    InstallPurchases();
    InstallEnergyAds();
    InstallQuests();
    InstallOrders();
    InstallZoo();
    InstallBooks();
    InstallLiveOps();
    InstallEvents();
    InstallRings();
    InstallCloud();
    InstallTutorial();
    if (settings.tools) settings.tools();
    if (TrialFeature::Instance().install) TrialFeature::Instance().install();
    InstallStartUp();
    Templates::Add<UIPanel_LoadProblem>();
    Moments::Enter("load", "saved game", OpenStore);
    Moments::Enter("load", "AssetLoader", DemandFonts);
    Moments::Enter("load", "Services", [] { QZServices::Init({}); });
    Moments::Check();
    GameLoop& game = Scene::Instance().Create("Game").Add<GameLoop>();
    game.GetObject().Add<GameLoader>();
}
