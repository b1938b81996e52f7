/*
 * Drives the developers' tools: the typed console, the taking over of an account, screenshots,
 * gifts sent to testers and a simulated slow device. Most cases start from DevelopersGame, type or
 * tap through the play driver, let some time pass and then compare the purse, the open panels or
 * the files on disk. One case boots a plain GamePlay instead, to show that players get no console.
 */
#include "cloud/PlayerDocuments.h"
#include "definitions/BringSceneRewards.h"
#include "definitions/Currencies.h"
#include "devtools/Diagnostics.h"
#include "devtools/RestoreAccount.h"
#include "devtools/ScreenshotHelper.h"
#include "devtools/UIPanel_Console.h"
#include "engine/Time.h"
#include "foundation/Game.h"
#include "play/driver/GamePlay.h"
#include "Purse.h"
#include "QuietRun.h"
#include "ui/UIManager.h"

namespace {
struct DevelopersGame : GamePlay {
    DevelopersGame() {
        // Has to come before Boot: the plain game in the second console test, booted without this
        // version, has no console template and no commands.
        Service("version", "9.9.9");
        Boot();
    }
};

TEST(Console, DoesWhatIsTyped) {
    DevelopersGame play;
    // Each row holds the typed line, the change of the purse and whether the command was
    // understood. The rows build on each other: from an empty purse come 100 - 30 + 5 = 75 coins,
    // so "Coins 3" changes it by 3 - 75 = -72. Taking 500 from the 70 there are is understood but
    // changes nothing.
    const std::tuple<const char*, int, bool> lines[] = {
        {"ADDCOIN 100", 100, true}, {"addcoin", 0, false},    {"addcoin ten", 0, false}, {"addcoin  100", 0, false},
        {"subcoin 30", -30, true},  {"subcoin 500", 0, true}, {"addcoin -5", 0, true},   {"addcoin 5 more", 5, true},
        {"help ", 0, false},        {"nonsense", 0, false},   {"Coins 3", -72, true}};
    for (const auto& [line, gained, isKnown] : lines) {
        SCOPED_TRACE(line);
        const Silence silence;
        UIPanel_Console::Open();
        play.Wait(0.5f);
        const int before = Coins();
        play.Type("UIPanel_Console/input_Command", line);
        play.Tap("UIPanel_Console/btn_Func");
        EXPECT_EQ(Coins() - before, gained);
        EXPECT_EQ(play.Says("UIPanel_Console/label_DescUp") != "无效命令", isKnown);
        play.ClosePanels();
    }
    UIPanel_Console::Open();
    play.Wait(0.5f);
    play.Type("UIPanel_Console/input_Command", "add");
    EXPECT_EQ(play.Says("UIPanel_Console/label_DescUp"),
              "addcoin:增加金币\naddmagic:增加魔棒\naddpremium:增加钻石\naddenergy:增加体力\naddexp:增加经验\n");
    play.Type("UIPanel_Console/input_Command", "exp 5");
    play.Tap("UIPanel_Console/toggle");
    play.Tap("UIPanel_Console/btn_Func");
    play.Wait(1);
    EXPECT_FALSE(UIManager::TryGetUI<UIPanel_Console>());
}
TEST(Console, IsNotToBeHadByPlayers) {
    GamePlay play;
    play.Boot();
    EXPECT_FALSE(Templates::Has("UIPanel_Console"));
    EXPECT_FALSE(Templates::Has("UIPanel_DEBUG_GM"));
    EXPECT_FALSE(DevTools::commands.Find("addcoin"));
    UIManager::OpenUIPanel("UIPanel_Settings");
    play.Wait(1);
    EXPECT_THROW(play.Tap("UIPanel_Settings/btn_Debug"), std::runtime_error);
    play.ClosePanels();
    play.Press(Input::Key::Console);
    play.Wait(0.5f);
    EXPECT_FALSE(UIManager::HasUI());
}

TEST(RestoreAccount, OnlyAWholeGardenOfTheAskedPlayerTakesThePlace) {
    DevelopersGame play;
    const std::string garden = PlayerDocuments::MakeGarden().Write();
    // The garden was written before this amount was set, so the purse tells later which of the two
    // games is loaded.
    Currencies::SetCurrencyAmount(CurrencyID::Emblems, 4321);
    play.Wait(6);
    for (const std::string& answer :
         {std::string(), std::string("null"), std::string("[]"), std::string("{}"), std::string(R"({"error": "no"})"),
          std::string(R"({"anna": {}})"), std::string(R"({"anna": {"coin": 3}})"), R"({"ben": )" + garden + "}",
          R"({"anna": )" + garden + R"(, "ben": {}})"}) {
        // Only anna's whole garden, with no other player beside it, is taken; a refused answer
        // must not set a restart going either.
        EXPECT_FALSE(RestoreAccount::Take(answer, "anna")) << answer.substr(0, 40);
        EXPECT_TRUE(Game::StartsAgainIn().empty());
    }
    play.Restart();
    EXPECT_EQ(Coins(), 4321);
    EXPECT_TRUE(RestoreAccount::Take(R"({"anna": )" + garden + "}", "anna"));
    play.Wait(2);
    EXPECT_NE(Coins(), 4321);
}

TEST(ScreenshotHelper, CountsOnAndLetsTheGameGoOn) {
    DevelopersGame play;
    const FreshFolder folder;
    ScreenshotHelper& helper = ScreenshotHelper::Instance();
    helper.savePath = folder.path / "shots";
    helper.shotInfo = {{640, 480}, {800, 450, "tab"}};
    for (int i = 0; i < 2; ++i) {
        helper.GetScreenShots();
        EXPECT_TRUE(helper.IsTakingShots());
        // A call during a series must be ignored: a further series would add files numbered higher
        // than the _0 and _1 expected below.
        helper.GetScreenShots();
        play.Frames(5);
    }
    std::set<std::string> names;
    for (const auto& entry : std::filesystem::directory_iterator(helper.savePath))
        names.insert(entry.path().filename());
    EXPECT_EQ(names,
              (std::set<std::string>{"640x480_0.png", "640x480_1.png", "tab_800x450_0.png", "tab_800x450_1.png"}));
    EXPECT_EQ(Time::Scale(), 1);

    // Other keys, another folder, and as the window shows it.
    std::set<std::string> held;
    helper.DefaultsSet = [&] { helper.shotInfo = {{320, 240}}; };
    helper.SetDefaults();
    helper.isHeld = [&](const std::string& key) { return held.contains(key); };
    helper.buildSavePathRoot = folder.path;
    helper.buildSavePathExtra = "more";
    helper.useRenderTexture = false;
    // Holds the keys for five frames and returns the number of files so far, or 0 while the folder
    // doesn't exist. One press must add one file, however many frames it lasts.
    const auto press = [&](std::set<std::string> keys) {
        held = std::move(keys);
        play.Frames(5);
        held.clear();
        play.Frames(1);
        const auto more = folder.path / "more";
        return std::filesystem::exists(more) ? std::distance(std::filesystem::directory_iterator(more), {}) : 0;
    };
    EXPECT_EQ(press({"S"}), 0);
    EXPECT_EQ(press({"S", "Left Shift"}), 1);
    helper.keyToHold.clear();
    EXPECT_EQ(press({"S"}), 2);
    helper.keyToPress.clear();
    EXPECT_EQ(press({"S"}), 2);

    const Silence silence;
    // No folder can be made there, yet the series has to end and leave the game at its normal
    // speed.
    helper.savePath = "/proc/nowhere";
    helper.GetScreenShots();
    play.Frames(5);
    EXPECT_FALSE(helper.IsTakingShots());
    EXPECT_EQ(Time::Scale(), 1);
    GameRun::Current().errors.Clear();
}

TEST(Testers, GetWhatTheyAskForByBalloon) {
    DevelopersGame play;
    const auto owed = [] { return BringSceneRewards::Instance().GetRewardsByTarget(RewardTargetType::Garden).size(); };
    // A word in place of the number, or a third part after it, must leave nothing owed.
    for (const char* text : {"CH1_A,hint", "CH1_A,2,3"}) play.Set("send", text);
    EXPECT_EQ(owed(), 0u);
    play.Set("send", "CH1_A,2");
    EXPECT_EQ(owed(), 1u);
}

TEST(Speed, ASlowDeviceIsFoundStepByStep) {
    const QuietRun run;
    LowFramerateSimulator& slow = Scene::Instance().Create("slow").Add<LowFramerateSimulator>();
    // Adjust gets the seconds a frame took. At 60 frames a second 10000 loops are added, at 5.1
    // they stay, and at 4 10000 are taken off, down to 0 and not below.
    for (const auto& [frames, loops] :
         {std::pair(60.f, 10000), {60.f, 20000}, {5.1f, 20000}, {4.f, 10000}, {4.f, 0}, {4.f, 0}}) {
        slow.Adjust(1 / frames);
        EXPECT_EQ(slow.Loops(), loops);
    }
}
} // namespace
