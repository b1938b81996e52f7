/*
 * Drives the pop-up queue through simulated seconds and checks what comes up, in which order and
 * after what pause. A test may set its own order of turns, queues requests with Ask, taps the land
 * with Touch where playing matters, then compares the text that Watch returns. A request adds to
 * the shared string seen when Popups runs it, so the text gives the order of appearance. Pauses
 * are often pinned from both sides, by an empty result just short of the delay and a filled one
 * just past it.
 */
#include "ui/Popups.h"
#include "engine/widgets/Finger.h"
#include "foundation/Clock.h"
#include "foundation/Game.h"
#include "ui/GuideGate.h"
#include "ui/Install.h"
#include "ui/UIManager.h"

namespace {
struct UIPanel_News : PopupUIBase {};
struct UIPanel_Opened : PopupUIBase {};

struct PopupsTest : testing::Test {
    // Members are destroyed in reverse order, so time, which the constructor hands to Clock,
    // outlives run and finger.
    GivenTime time;
    GameRun run;
    Finger finger;
    bool inTheWay = false;
    std::string seen;
    PopupsTest() {
        Clock::Use(time);
        InstallUI();
        Templates::Add<UIPanel_News>();
        Templates::Add<UIPanel_Opened>();
        Game::Instance().state = GameStateID::InLevel;
        Popups::SetOrder({{"talks"}, {"levels"}, {"offers", true}, {.name = "far things", .leadsAway = true}});
        Popups::InTheWay.Enter("the test", [this] { return inTheWay; });
    }
    void Ask(const char* turn, std::string what) {
        // The request runs later, from inside Popups, so what is captured by value; its result
        // tells Popups whether a panel really opened.
        Popups::Ask(turn, [this, what] {
            seen += what + " ";
            return UIManager::OpenUIPanel("UIPanel_News");
        });
    }
    // The land.
    void Touch() {
        finger.Press({0, 0});
        Finger::Wait(1);
        finger.Lift();
    }
    // What came up, each closed after a moment.
    std::string Watch(int seconds) {
        // Sixty steps of Finger::Wait count as one second. The size check comes before the close,
        // so two panels shown together fail the test.
        for (int i = 0; i < seconds; ++i) {
            Finger::Wait(60);
            EXPECT_LE(UIManager::OpenPanels().size(), 1u);
            UIManager::CloseUIPanel("UIPanel_News");
        }
        // Emptying seen here makes each Watch report just what came up since the last one.
        return std::exchange(seen, {});
    }
};

TEST_F(PopupsTest, ComeOneAtATimeInTheOrderOfTurns) {
    Ask("levels", "l1");
    // A request that returns false opens nothing and must not use up the turn: l2 still follows
    // l1.
    Popups::Ask("levels", [] { return false; }); // pointless by now
    Ask("levels", "l2");
    Ask("talks", "t");
    EXPECT_EQ(Watch(10), "t l1 l2 ");
    EXPECT_THROW(Ask("ofers", "misspelt"), std::logic_error);
}

TEST_F(PopupsTest, SellSomethingEveryTenMinutesAndFiveTimesADay) {
    constexpr int rest = 10 * 60;
    Touch();
    for (int i = 0; i < 7; ++i) Ask("offers", "o");
    EXPECT_EQ(Watch(rest - 5), "") << "who has just begun is left in peace";
    // The first wait stopped 5 seconds short of ten minutes, so each further window of 600 seconds
    // holds exactly one offer. Five of the seven are shown; the other two stay queued until a day,
    // 86400 seconds, has passed.
    for (int i = 0; i < 5; ++i) EXPECT_EQ(Watch(rest), "o ");
    Ask("talks", "t");
    EXPECT_EQ(Watch(2 * rest), "t ") << "they hold nobody else up";
    time.Pass(86400);
    EXPECT_EQ(Watch(2), "o ");
}

TEST_F(PopupsTest, WhoComesBackIsGreetedByThree) {
    for (const char* kept : {"k1", "k2"}) Ask("levels", kept);
    Popups::Greet();
    for (const char* news : {"t1", "t2", "t3"}) Ask("talks", news);
    EXPECT_EQ(Watch(12), "t1 t2 t3 ");
    // Asked after the greeting, this overtakes k1 and k2 although they wait in the same turn and
    // were asked earlier.
    Ask("levels", "his own");
    EXPECT_EQ(Watch(5), "his own ") << "what he does is answered at once";
    for (const char* kept : {"k1 ", "k2 "}) EXPECT_EQ(Watch(60), kept) << "one a minute";
}

TEST_F(PopupsTest, ShowNoPriceBeforeHeHasPlayed) {
    Popups::SetOrder({{.name = "prizes", .hasPrice = true}, {"talks"}});
    Popups::Greet();
    Ask("prizes", "p");
    Ask("talks", "t");
    EXPECT_EQ(Watch(120), "t ") << "he only looks at his garden";
    Touch();
    // The touch starts the wait for prices: nothing in the first 30 seconds, the prize within the
    // next 30.
    EXPECT_EQ(Watch(30), "");
    EXPECT_EQ(Watch(30), "p ");
}

TEST_F(PopupsTest, ShowAPriceEveryTenMinutesAndNoneOverAQuestion) {
    Popups::SetOrder({{"talks"}, {.name = "prizes", .hasPrice = true}, {"offers", true}});
    bool isAsked = true;
    Popups::Questions.Enter("the test", [&] { return isAsked; });
    Touch();
    Watch(10 * 60);
    for (const char* turn : {"talks", "prizes", "offers"}) Ask(turn, turn);
    EXPECT_EQ(Watch(5 * 60), "talks ");
    isAsked = false;
    // Prizes and offers share one pause: the offer is absent in the 9 minutes that bring the prize
    // and comes in the 2 after. The next prize likewise waits more than 8 minutes after that
    // offer.
    EXPECT_EQ(Watch(9 * 60), "prizes ");
    EXPECT_EQ(Watch(2 * 60), "offers ");
    Ask("prizes", "prizes");
    EXPECT_EQ(Watch(8 * 60), "");
    EXPECT_EQ(Watch(3 * 60), "prizes ");
}

TEST_F(PopupsTest, OfferWhatTheDayHasAlsoInAShortVisit) {
    Popups::SetOrder({{"talks"}, {.name = "of the day", .ofTheDay = true}, {"offers", true}});
    const auto comeBack = [&](int hours) {
        time.Pass(hours * 3600);
        Popups::Greet();
        Touch();
    };
    // Eight hours away make a new visit, zero hours do not. That is why d2 stays back after
    // comeBack(0) but comes 40 to 60 seconds after the next comeBack(8).
    comeBack(8);
    for (const char* what : {"d1", "d2", "d3"}) Ask("of the day", what);
    Ask("offers", "o");
    EXPECT_EQ(Watch(9 * 60), "") << "who has just begun is left in peace";
    EXPECT_EQ(Watch(2 * 60), "d1 ");
    comeBack(0);
    EXPECT_EQ(Watch(5 * 60), "") << "he was only in the zoo";
    comeBack(8);
    EXPECT_EQ(Watch(40), "") << "nobody is greeted with a price";
    EXPECT_EQ(Watch(20), "d2 ");
    EXPECT_EQ(Watch(9 * 60), "") << "one in a visit";
    EXPECT_EQ(Watch(2 * 60), "d3 ");
}

TEST_F(PopupsTest, DontComeBetweenTwoTaps) {
    Touch();
    Watch(15 * 60);
    Ask("talks", "t");
    Ask("offers", "o");
    for (int second = 0; second < 60; ++second) {
        Touch();
        // Touch itself waits 1 step, so 59 more make one tap a second for a minute.
        Finger::Wait(59);
    }
    EXPECT_EQ(seen, "");
    Finger::Wait(30);
    EXPECT_EQ(Watch(3), "t ");
    EXPECT_EQ(Watch(3), "o ") << "and nothing is sold to who closes a panel";
}

TEST_F(PopupsTest, NeitherTakeTheViewNorShowAPriceToWhoHasJustClosedAPanel) {
    Popups::SetOrder({{.name = "far things", .leadsAway = true}, {.name = "prizes", .hasPrice = true}});
    Touch();
    Watch(60);
    for (const char* turn : {"far things", "prizes"}) {
        UIManager::OpenUIPanel("UIPanel_Opened");
        Ask(turn, turn);
        // Watch closes UIPanel_News alone, so UIPanel_Opened stays up for these ten seconds, and a
        // request that came up over it would break the size check. After it closes, the pause is
        // between 4 and 6 seconds.
        Watch(10);
        UIManager::CloseUIPanel("UIPanel_Opened");
        EXPECT_EQ(Watch(4), "");
        EXPECT_EQ(Watch(2), turn + std::string(" "));
    }
}

TEST_F(PopupsTest, AreFollowedByACalmMinute) {
    Ask("talks", "t");
    Watch(10);
    EXPECT_FALSE(Popups::IsCalm());
    Watch(60);
    EXPECT_TRUE(Popups::IsCalm());
    Popups::Greet();
    EXPECT_FALSE(Popups::IsCalm());
}

TEST_F(PopupsTest, LeaveWhoIsOnAnIslandAloneWithWhatIsAboutHome) {
    Living island, home;
    Popups::SetOrder({{.name = "dishes", .atHome = true}, {"talks"}});
    Game::EnterArea({.levelID = "Level_Event"}, island);
    Ask("dishes", "d");
    Ask("talks", "t");
    // The dishes come first in the order but are held back, not dropped, while the area is not
    // home.
    EXPECT_EQ(Watch(20), "t ");
    Game::EnterArea({.levelID = "Level_Home", .isHome = true}, home);
    EXPECT_EQ(Watch(5), "d ");
}

TEST_F(PopupsTest, TellAtOnceWhatAnIslandIsAboutHoweverManyGreetedAtHome) {
    Living island;
    Popups::SetOrder({{.name = "story", .goesOn = true}, {"levels"}});
    Popups::Greet();
    for (const char* news : {"l1", "l2", "l3"}) Ask("levels", news);
    EXPECT_EQ(Watch(10), "l1 l2 l3 ");
    Game::EnterArea({.levelID = "Level_Event"}, island);
    // The three shown at home have used up the greeting and a second Greet does not renew it for
    // levels, so l4 keeps waiting while the story goes through.
    Popups::Greet();
    Ask("levels", "l4");
    Ask("story", "welcome");
    EXPECT_EQ(Watch(10), "welcome ");
}

TEST_F(PopupsTest, WaitUntilNothingIsInTheWay) {
    bool lesson = false;
    GuideGate::IsTutoring.Replace([&] { return lesson; });
    UIManager::OpenUIPanel("UIPanel_Opened");
    Ask("levels", "first");
    Ask("levels", "second");
    EXPECT_EQ(Watch(5), "") << "over a panel";
    lesson = true;
    UIManager::CloseAllUI();
    EXPECT_EQ(Watch(5), "") << "over a lesson";
    lesson = false;
    inTheWay = true;
    EXPECT_EQ(Watch(5), "") << "over a thing in the hand";
    inTheWay = false;
    finger.Press({0, 0});
    EXPECT_EQ(Watch(5), "") << "below a finger";
    finger.Lift();
    Finger::Wait(60);
    EXPECT_EQ(seen, "") << "as soon as it is lifted";
    // Plain waiting leaves the panel open and seen unemptied, which is why the last Watch returns
    // both words.
    Finger::Wait(80);
    EXPECT_EQ(seen, "first ");
    UIManager::CloseAllUI();
    EXPECT_EQ(Watch(5), "first second ") << "closing everything leaves the rest waiting";
}
} // namespace
