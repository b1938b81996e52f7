/*
 * Starts the game as different countries, stores and players would, and checks which panels stand
 * in the way before it begins. The driver's services say where he is and what is known of him. Its
 * whenAsked handler is called with a panel's name during the start and has to answer, so the tests
 * record or count the calls there. The last tests look at the default name, the help panel and the
 * age in a card's number.
 */
#include "game/StartUp.h"
#include "cloud/RestoreUtils.h"
#include "foundation/Game.h"
#include "hud/UIPanel_Settings.h"
#include "persistence/Prefs.h"
#include "play/driver/GamePlay.h"
#include "ui/UIManager.h"

namespace {
using Asked = std::vector<std::string>;

TEST(StartUp, EachRegionAsksForWhatItWants) {
    // Country, identity and channel, then the panels that must come, in this order.
    const std::tuple<const char*, const char*, const char*, Asked> regions[] = {
        {"us", "asked", "", {}},
        {"de", "asked", "", {}},
        {"cn", "known", "", {"UIPanel_Startgame"}},
        {"cn", "asked", "", {"UIPanel_Startgame", "UIPanel_Certification"}},
        {"cn", "asked", "a store", {"UIPanel_Startgame"}}};
    for (const auto& [country, identity, channel, wanted] : regions) {
        SCOPED_TRACE(std::string(country) + " " + identity + " " + channel);
        GamePlay play("first");
        play.Service("country", country);
        play.Service("identity", identity);
        play.Service("channel", channel);
        Asked asked;
        play.whenAsked = [&](GamePlay& game, const std::string& panel) {
            asked.push_back(panel);
            GamePlay::Answer(game, panel);
            game.Wait(1);
        };
        play.Boot();
        EXPECT_EQ(asked, wanted);
        // Who plays is asked once, also when nothing else was saved. In China the game is always begun by hand.
        const Asked later(wanted.empty() ? 0 : 1, "UIPanel_Startgame");
        asked.clear();
        play.Kill();
        EXPECT_EQ(asked, later);
        asked.clear();
        Game::StartAgain(Game::LevelHomeID);
        play.Restart();
        EXPECT_EQ(asked, Asked()) << "it begins again by itself";
        // An empty channel begins with its closing zero, so just the row with a store leaves the
        // round here.
        if (*channel) continue; // a store wants a network each time
        play.Service("offline", "true");
        play.Kill();
        EXPECT_EQ(asked, later) << "nor without a network";
    }
}

// Nobody comes past it without having read, and without being known.
TEST(StartUp, OnlyTheRightAnswerStartsTheGame) {
    GamePlay play("first");
    play.Service("country", "cn");
    play.Service("identity", "asked");
    int tried = 0;
    play.whenAsked = [&](GamePlay& game, const std::string& panel) {
        ++tried;
        const auto stays = [&] {
            game.Wait(1);
            EXPECT_EQ(game.Value("panels[0]"), panel);
        };
        if (panel == "UIPanel_Startgame") {
            game.Tap(panel + "/btn_startgame");
            stays();
            game.Press(Input::Key::Back);
            stays();
            game.Tap(panel + "/btn_Toogle");
            game.SetScreen(1024, 768);
            game.Wait(1);
            EXPECT_TRUE(WidgetRoot::Find(panel + "/sprite_toggle")) << "his tick stays";
            return game.Tap(panel + "/btn_startgame");
        }
        game.Tap(panel + "/btn"); // without a word
        stays();
        game.Type(panel + "/input_name", "Han Mei");
        // It has the right length of 18, but zeros where the birthday stands, so it must not be
        // accepted.
        game.Type(panel + "/input_cert", "110105000000000021");
        game.Tap(panel + "/btn");
        stays();
        game.Service("offline", "true");
        game.Tap(panel + "/btn");
        stays();
        game.Service("offline", "false");
        for (int i = 0; i < 18; ++i) game.Press(Input::Key::Backspace);
        game.Type(panel + "/input_cert", "");
        for (int i = 0; i < 18; ++i) game.Press(Input::Key::Backspace);
        game.Type(panel + "/input_cert", "110105199012310021");
        game.Tap(panel + "/btn");
        game.Wait(1);
    };
    play.Boot();
    // Panels are counted, not taps: the handler is called once for each of the two, however often
    // he tries there.
    EXPECT_EQ(tried, 2);
}

// What he has read is ticked when he comes again. His garden is kept online under the name that the store knows.
TEST(StartUp, AStoreLetsNobodyInWhomItDoesntKnow) {
    GamePlay play("home");
    play.Service("country", "cn");
    play.Service("channel", "a store");
    play.Service("accounts", "cancel");
    int tried = 0;
    play.whenAsked = [&](GamePlay& game, const std::string& panel) {
        EXPECT_EQ(panel, "UIPanel_Startgame");
        // The first call answers while the accounts say cancel, so he is asked again. The second
        // switches them to succeed and taps start without setting the tick, which is remembered.
        // The third comes from the Restart below.
        if (++tried != 2) return GamePlay::Answer(game, panel), game.Wait(1);
        game.Service("accounts", "succeed");
        game.Tap(panel + "/btn_startgame");
        game.Wait(1);
    };
    play.Boot();
    EXPECT_EQ(tried, 2);
    play.Wait(5);
    EXPECT_EQ(SaveUtils::GetString("cnPlatform_type"), "a store");
    EXPECT_FALSE(RestoreUtils::FirestoreID().empty());
    play.Restart();
    EXPECT_EQ(tried, 3);
}

TEST(StartUp, InChinaTheNamelessAreNumberedAndHelpHasANumberToo) {
    GamePlay play("home");
    play.Service("country", "cn");
    play.Boot();
    std::set<std::string> names;
    // The second look comes after a restart. A set that still holds one name then shows that the
    // number was kept.
    for (int look = 0; look < 2; ++look) {
        const auto panel = UIManager::OpenUIPanel<UIPanel_Settings>({});
        play.Wait(0.5f);
        names.insert(panel->GetObject().GetInChildren<Field>()->hint.text);
        UIPanel_Settings::ContactUsAction();
        play.Wait(0.5f);
        EXPECT_EQ(play.Value("panels[0]"), "UIPanel_EasyPopup");
        play.ClosePanels();
        play.Restart();
    }
    ASSERT_EQ(names.size(), 1u);
    EXPECT_THAT(*names.begin(), testing::MatchesRegex("Gardener #[1-9][0-9][0-9][0-9]"));
}

TEST(StartUp, ABirthdayStandsInTheNumberOfACard) {
    const DateTime today(2026, 12, 24);
    // Builds a number of 18 signs: six digits, the birthday as year, month and day, and four more.
    // For 18 * 365 days it gives 110105200812280021, as that many days before today is 28 December
    // 2008.
    const auto born = [&](int days) {
        const std::string date = (today - days * 86400.).ToDateString();
        return "110105" + date.substr(0, 4) + date.substr(5, 2) + date.substr(8, 2) + "0021";
    };
    // A year counts as 365 days: that birthday is four days short of 18 calendar years and still
    // gives 18, while one day less gives 17. The 15 digits have a short year, 65 for 1965: 22637
    // days make 62. A number that is too short, has month 13, lies in the future or holds letters
    // gives 0.
    const std::pair<std::string, int> numbers[] = {
        {born(18 * 365), 18}, {born(18 * 365 - 1), 17},  {"110105650101002", 62},   {"", 0},
        {"1101051990", 0},    {"110105199013410021", 0}, {"11010529900101002X", 0}, {"abcdefghijklmnopqr", 0}};
    for (const auto& [number, age] : numbers)
        EXPECT_EQ(UIPanel_Certification::GetAgeByIdCard(number, today), age) << number;
}
} // namespace
