/*
 * Checks the clocks, questions, chains and signs that hang over things on the board. The fixture
 * boots a game; a test puts things on cells, taps, holds or merges them, and waits, since bubbles
 * take some time to open and close. Clocks are counted below one root and questions below another,
 * while places and sizes are read from the widgets seen on the screen. Where the camera matters it
 * is set first, and offsets given in pixels are divided by the pixels per unit to become distances
 * in the world.
 */
#include "board/CameraManager.h"
#include "bubbles/ActionPopup.h"
#include "bubbles/Component_ClockTimer.h"
#include "bubbles/Component_LifeClock.h"
#include "bubbles/Component_WorldUIMatchChain.h"
#include "bubbles/NameBoard.h"
#include "bubbles/TapQuestions.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Screen.h"
#include "objects/BuildSite.h"
#include "objects/Worker.h"
#include "OnBoard.h"
#include "persistence/Player.h"
#include "play/driver/GamePlay.h"
#include "purchases/InfinityEnergySystem.h"
#include "Purse.h"
#include "ui/UIManager.h"

namespace {
// The worker is added after Boot, to the game that is then running. The test framework makes a new
// fixture for each test, so neither the board nor the worker carries over.
struct Bubbles : testing::Test {
    GamePlay play;
    Bubbles() {
        play.Boot();
        Worker::AddExtraWorkersHasName(1);
    }
    // Only for a cell whose thing has a timed job, as the result of Of is dereferenced unchecked.
    static TimedJob& Job(int x, int y) { return *TimedJob::Of(ThingOn(x, y)); }
    static std::size_t Clocks() { return WorldBubble::All<Component_ClockTimer>(Board::InWorldUIRoot()).size(); }
    // Where a bubble is on the screen, and how high, in pixels.
    static Bounds AreaOf(const std::string& name) {
        for (const WidgetRoot::Seen& seen : WidgetRoot::AllSeen())
            if (seen.widget->GetObject().Name() == name) return seen.Area();
        // A name that isn't on the screen gives empty bounds and no error. HeightOf then says 0,
        // which is why the tests ask for a height above a limit before they trust a position.
        return {};
    }
    // Extents reach from the middle to the edge, so the full height is twice that.
    static float HeightOf(const std::string& name) { return AreaOf(name).extents.y * 2; }
};

TEST_F(Bubbles, AClockStandsOverWorkAndFinishesItAtTheEnd) {
    play.Set("level", "3"); // what it is told about comes later
    play.Set("A6Fake", "26,5");
    EXPECT_EQ(Clocks(), 0u);
    ThingOn(26, 5).Part<BuildSite>()->Send();
    play.Wait(1);
    play.Restart();
    play.Wait(1);
    EXPECT_EQ(Clocks(), 1u) << "one, after it went on too";
    play.Wait(1);
    play.ClosePanels();
    const float height = HeightOf("WorldUI_ClockTimer");
    // Another zoom must not change how large the clock is on the screen; a tenth of a pixel is
    // allowed for rounding.
    CameraManager::SetZoom(9.8f);
    play.Wait(0.2f);
    EXPECT_NEAR(HeightOf("WorldUI_ClockTimer"), height, 0.1f);

    // Nothing has been offered yet, so the button can't be tapped and the driver throws.
    EXPECT_THROW(play.Tap("WorldUI_ClockTimer/freeButton"), std::exception);
    play.Set("Gems", "50");
    // Leaves 200 seconds whatever the full time is: with 900 left it would take off 700.
    Job(26, 5).Shorten(Job(26, 5).SecondsLeft() - 200);
    Job(26, 5).OfferSkip(true);
    play.Wait(2.5f);
    // Read before the tap, because the work is gone afterwards. A price of 0 ends the test here,
    // as the checks of the gems below would then prove nothing.
    const int price = Job(26, 5).OfferedGems();
    ASSERT_GT(price, 0);
    play.Tap("WorldUI_ClockTimer/freeButton");
    play.Wait(1);
    EXPECT_EQ(play.At(26, 5), "A6");
    EXPECT_EQ(Gems(), 50 - price);
    EXPECT_EQ(Clocks(), 0u);

    play.Set("A6Fake", "26,6");
    ThingOn(26, 6).Part<BuildSite>()->Send();
    // With 25 seconds left the button is there without OfferSkip and costs nothing.
    Job(26, 6).Shorten(Job(26, 6).SecondsLeft() - 25);
    play.Wait(0.5f);
    play.Tap("WorldUI_ClockTimer/freeButton");
    play.Wait(1);
    EXPECT_EQ(play.At(26, 6), "A6");
    EXPECT_EQ(Gems(), 50 - price) << "the end is for free";

    // While coins are taken for gems, this button takes them, too.
    TimedJob::IsTimerPriceBuff.Replace([] { return true; });
    play.Set("A6Fake", "27,6");
    ThingOn(27, 6).Part<BuildSite>()->Send();
    Job(27, 6).Shorten(Job(27, 6).SecondsLeft() - 50);
    Job(27, 6).OfferSkip(true);
    play.Set("Coins", "4");
    // The button takes 5 coins below, from 50 to 45, so 4 are not enough and nothing is offered.
    EXPECT_EQ(Job(27, 6).OfferedGems(), 0) << "too few coins";
    play.Set("Coins", "50");
    play.Wait(2.5f);
    play.Tap("WorldUI_ClockTimer/freeButton");
    EXPECT_EQ(play.Value("currencies.Coins"), "45");
    EXPECT_EQ(Gems(), 50 - price);
    play.Wait(1);

    // A bed has none, but for the moment in which a film takes some of its time.
    play.Set("PR_C4", "27,5");
    play.Wait(1);
    play.TapCell(27, 5);
    play.Wait(1);
    EXPECT_EQ(Clocks(), 0u);
    // Taking off time brings the clock up within a second, and 2.5 seconds after the cut it has
    // left again.
    Job(27, 5).Shorten(5);
    play.Wait(1);
    EXPECT_EQ(Clocks(), 1u);
    play.Wait(1.5f);
    EXPECT_EQ(Clocks(), 0u);
}

TEST_F(Bubbles, ClocksInFrontLieOverThoseBehindAlsoAfterAStart) {
    // Two more than the fixture gives, so that three sites can be worked on at once.
    Worker::AddWorkers();
    Worker::AddWorkers();
    for (const auto& [x, y] : {std::pair{26, 5}, {27, 6}, {26, 6}}) {
        play.Set("A6Fake", std::to_string(x) + "," + std::to_string(y));
        ASSERT_TRUE(ThingOn(x, y).Part<BuildSite>()->job.Begin(900, {}));
    }
    for (int start = 0; start < 2; ++start) {
        play.Wait(0.5f);
        const auto clocks = WorldBubble::All<Component_ClockTimer>(Board::InWorldUIRoot());
        ASSERT_EQ(clocks.size(), 3u);
        // What comes later in the list lies on top. So the order must run from the highest
        // position to the lowest, which puts the clocks of things nearer the lower edge in front.
        EXPECT_TRUE(std::ranges::is_sorted(clocks, std::greater(),
                                           [](const auto& clock) { return clock->Thing()->Position2D().y; }));
        // The second round sees the clocks as they are made from the saved jobs, where the order
        // in which the work was begun no longer helps.
        play.Restart();
    }
}

TEST_F(Bubbles, OneQuestionAtATimeTakesOneAnswer) {
    play.Set("A6Fake", "26,5");
    play.Set("A7Fake", "27,5");
    const auto open = [] { return WorldBubble::All<ActionPopup>(Board::InWorldNearUI()).size(); };
    play.TapCell(26, 5);
    play.Wait(0.5f);
    EXPECT_EQ(open(), 1u);
    play.TapCell(27, 5);
    play.Wait(0.5f);
    EXPECT_EQ(open(), 1u) << "the next one takes its place";
    UIManager::OpenUIPanel("UIPanel_ChooseLanguage");
    play.Wait(0.5f);
    EXPECT_EQ(open(), 0u);
    UIManager::CloseAllUI();
    play.Wait(1);

    int answers = 0;
    bool possible = false;
    // Both functions refer to variables of this test, so the question must not outlive them. The
    // value of "possible" is asked for at the click, so changing it later opens the way without a
    // new question.
    ActionPopup::Ask(
        ThingOn(26, 5), "question",
        {.title = "?",
         .answers = {{.name = "yes", .text = "Yes", .act = [&] { ++answers; }, .can = [&] { return possible; }}}});
    play.Wait(0.5f);
    const auto tap = [&] { // faster than it can go away
        // Two clicks with no frame between them. The first button found is used unchecked, so a
        // question must still be there when this is called.
        for (int i = 0; i < 2; ++i) WorldBubble::All<PushButton>(Board::InWorldNearUI())[0]->Click();
    };
    tap();
    play.Wait(0.5f);
    EXPECT_EQ(answers, 0);
    EXPECT_EQ(open(), 1u) << "refused";
    possible = true;
    tap();
    play.Wait(0.05f);
    // Clicks the same button again while the question is on its way out. Four clicks come after it
    // is allowed, and only one may count.
    tap();
    play.Wait(0.5f);
    EXPECT_EQ(answers, 1);
    EXPECT_EQ(open(), 0u);
}

TEST_F(Bubbles, AHurriedSecondTapLeavesTheQuestionOpen) {
    play.Set("A6Fake", "26,5");
    const auto open = [] { return WorldBubble::All<ActionPopup>(Board::InWorldNearUI()).size(); };
    // Both taps come before any wait. The second belongs to the same hurry and must not close what
    // the first has opened.
    for (int i = 0; i < 2; ++i) play.TapCell(26, 5);
    play.Wait(0.5f);
    EXPECT_EQ(open(), 1u);
    // The thing on the board is A6Fake, but the question names A6, which is what the work will
    // turn it into.
    EXPECT_EQ(play.Says("WorldUI_BuildDelayModal/nameLabel"), MatchObjectDefinition::GetDefinition("A6")->Name());
    // Keeps a finger on the thing for the given time, lifts it, and tells how many questions are
    // open half a second later.
    const auto tap = [&](float seconds) {
        play.MoveFinger(1, View::ToPixels(ThingOn(26, 5).Position2D()), seconds);
        Input::Instance().TouchEnd(1);
        play.Wait(0.5f);
        return open();
    };
    EXPECT_EQ(tap(0.3f), 0u) << "later another tap closes it, also a slow one";
    EXPECT_EQ(tap(0.1f), 1u);
    play.TapCell(29, 5);
    // The tap on the land closes the question and the quick one on the thing asks again, so one is
    // open.
    EXPECT_EQ(tap(0.1f), 1u) << "he was quick";
    play.TapCell(29, 5);
    play.Wait(0.5f);
    EXPECT_EQ(open(), 0u);
    // Thing first, land directly after: the leniency towards a second tap holds for the thing
    // itself and not for a tap elsewhere.
    for (const int x : {26, 29}) play.TapCell(x, 5);
    play.Wait(0.5f);
    EXPECT_EQ(open(), 0u) << "he means the land";
}

TEST_F(Bubbles, NoQuestionHangsOnAThingThatIsDragged) {
    play.Set("Boost_WR", "26,5");
    play.Wait(1);
    play.TapCell(26, 5);
    play.DragCell(26, 5, 29, 5); // before a touch beside it would close it
    play.Wait(0.5f);
    EXPECT_EQ(play.At(29, 5), "Boost_WR");
    EXPECT_TRUE(WorldBubble::All<ActionPopup>(Board::InWorldNearUI()).empty());
}

// Below the quests of the main screen nobody could read it.
TEST_F(Bubbles, AQuestionAtTheEdgeComesIntoView) {
    play.Set("A6Fake", "26,10");
    for (const int width : {1440, 1920, 2340}) {
        play.SetScreen(width, 1080);
        // At a width of 1920 this is 672 pixels to the right and 324 down. With the camera there,
        // the thing stands as far to the left of the middle and above it, up where the quests are.
        const Vec2 aside = Vec2{0.35f * float(width), -0.3f * 1080} * (1 / View::PixelsPerUnit());
        CameraManager::SetPosition(ThingOn(26, 10).Position2D() + aside);
        play.Frames(2);
        play.TapCell(26, 10);
        play.Wait(3);
        const auto seen = WidgetRoot::AllSeen();
        // Throws for a missing name where AreaOf would give empty bounds, since those could pass
        // the check of the upper limit.
        const auto area = [&](const std::string& name) {
            const auto found = std::ranges::find(seen, name, [](auto& one) { return one.widget->GetObject().Name(); });
            return found != seen.end() ? found->Area() : throw std::runtime_error(name + " isn't there");
        };
        EXPECT_GE(area("WorldUI_BuildDelayModal").Left(), area("scrollView_Goal").Right()) << width;
        // The limit is about 929 of 1080 pixels, so the top of the screen stays free.
        EXPECT_LE(area("WorldUI_BuildDelayModal").Top(), 0.86f * 1080) << width;
        Component_WorldPopup::RemovePopWorldUI();
        play.Wait(1);
    }
}

TEST_F(Bubbles, AQuestionComesIntoViewAlsoWhileTheMapSlides) {
    play.Set("MN_A1", "26,10");
    play.SetScreen(1920, 1080);
    const DrawnObject& mill = ThingOn(26, 10);
    CameraManager::SetPosition(mill.Position2D() + Vec2{0, -0.2f * 1080} * (1 / View::PixelsPerUnit()));
    play.Frames(2);
    constexpr int finger = 1;
    play.MoveFinger(finger, {960, 400}, 0);
    // Moves 80 pixels up in a tenth of a second and lets go, so the map keeps sliding upwards and
    // carries the mill towards the upper edge.
    play.MoveFinger(finger, {960, 480}, 0.1f);
    Input::Instance().TouchEnd(finger);
    play.Frames(3);
    // The place is worked out at the moment of the tap, because the mill moves with the map.
    play.Drag({View::ToPixels(mill.Position2D())});
    // If the map had already come to rest, the rest would pass without having tested the slide, so
    // the test stops here.
    ASSERT_EQ(CameraManager::Instance().CurrentState(), CameraStateID::DragResidual);
    play.Wait(3);
    EXPECT_GT(HeightOf("WorldUI_MineCollect"), 100);
    EXPECT_LE(AreaOf("WorldUI_MineCollect").Top(), 0.86f * 1080);
}

// It comes out of a merge, and he is on his way to the next thing.
TEST_F(Bubbles, TheQuestionAfterAMergeLeavesTheView) {
    const WorldPoint at = Board::Current()->GetCell(27, 5)->Center();
    for (const Vec2 aside : {Vec2{-440, 0}, Vec2{440, 0}, Vec2{0, -200}, Vec2{0, 250}}) {
        for (const int x : {26, 27, 28}) play.Set("A2", std::to_string(x) + ",5");
        play.Wait(1);
        // The offset is turned round, because things move against the camera: for 440 pixels to
        // the right it goes 440 to the left.
        CameraManager::SetPosition(at + aside * (-1 / View::PixelsPerUnit()));
        play.Frames(2);
        const WorldPoint view = CameraManager::Position();
        ThingOn(27, 5).MergeWith({ThingOn(26, 5), ThingOn(28, 5)});
        play.Wait(2);
        EXPECT_GT(HeightOf("WorldUI_BuildDelayModal"), 100);
        // Here the view has to stay exactly where it was, unlike after a tap, where the question
        // is brought into view.
        EXPECT_EQ(CameraManager::Position(), view) << aside.x << " " << aside.y;
        Component_WorldPopup::RemovePopWorldUI();
        play.Wait(1);
        // Clears the sites that came out of the merge, so the three cells are free for the next
        // round.
        for (const auto& site : DrawnObject::GetDefObject("A3Fake")) site->DestroyDrawnObject_Immediate();
    }
}

TEST_F(Bubbles, WhatCostsNothingForAWhileSaysSo) {
    const PrefabItem price("Energy", 3);
    EXPECT_THAT(ActionPopup::PriceText(price), testing::EndsWith("3"));
    InfinityEnergySystem::AddInfinityTime(600);
    // The text has markup before the number, so only its end is compared. With the ">" a price
    // that merely ends in 0 doesn't pass.
    EXPECT_THAT(ActionPopup::PriceText(price), testing::EndsWith(">0"));
}

// Marks over things hide behind the buttons of the lower corners. What the player has asked for doesn't.
TEST_F(Bubbles, WhatIsAskedBesideTheButtonsIsSeen) {
    play.Set("level", "30"); // then all of them are there
    play.Set("OB3_A", "26,10");
    play.Set("PR_C1", "27,10");
    play.SetScreen(1920, 1080);
    const auto inTheCorner = [&](int x, float aside) {
        const WorldPoint at = ThingOn(x, 10).Position2D();
        // The camera goes about 491 pixels above the thing, which leaves it some 49 above the
        // lower edge, and 384 to one side. The place in pixels is worked out at the end, after the
        // view has come to rest.
        CameraManager::SetPosition(at + Vec2{aside * 1920, 0.455f * 1080} * (1 / View::PixelsPerUnit()));
        play.Wait(1);
        play.ClosePanels(); // somebody greets him
        return View::ToPixels(at);
    };
    for (const float aside : {-0.2f, 0.2f}) {
        play.Drag({inTheCorner(26, aside)});
        play.Wait(1);
        EXPECT_GT(HeightOf("WorldUI_ObstacleClear"), 100) << aside;
        Component_WorldPopup::RemovePopWorldUI();
        play.Wait(1);

        constexpr int finger = 1;
        // Holds the finger down for a second instead of tapping, as the chain is shown only while
        // the thing is held. It is lifted after the check.
        play.MoveFinger(finger, inTheCorner(27, aside), 0);
        play.Wait(1);
        EXPECT_GT(HeightOf("WorldUI_MatchChain"), 100) << aside;
        Input::Instance().TouchEnd(finger);
        play.Wait(1);
    }
}

TEST_F(Bubbles, AThingThatIsHeldShowsItsChain) {
    play.Set("PR_C3", "26,5");
    play.Wait(1);
    const auto open = [] { return WorldBubble::All<Component_WorldUIMatchChain>(Board::InWorldNearUI()).size(); };
    play.HoldCell(26, 5);
    EXPECT_EQ(open(), 1u);
    play.Lift();
    play.Wait(0.3f);
    EXPECT_EQ(open(), 0u);
}

TEST_F(Bubbles, WhatMayGoIsAskedAbout) {
    play.Set("PR_C3", "26,5");
    play.Set("Soft2", "28,5");
    play.Wait(1);
    // Only asks. The thing must still be there half a second later and goes when the button of the
    // question is tapped.
    TouchRemove(ThingOn(26, 5));
    play.Wait(0.5f);
    EXPECT_EQ(play.At(26, 5), "PR_C3");
    play.Tap("WorldUI_Remove/removeButton");
    play.Wait(1);
    EXPECT_EQ(play.At(26, 5), "");
    AskToConfirmTap(ThingOn(28, 5));
    play.Wait(0.5f);
    play.Tap("Component_ConfirmButton/Text");
    play.Wait(2);
    EXPECT_EQ(play.At(28, 5), "") << "it does what a tap does";
}

TEST_F(Bubbles, WhatIsThereForAWhileShowsHowLong) {
    play.Set("CH1_A", "26,5");
    play.Set("CH1_A", "27,5");
    play.Wait(1);
    // One ends in 65 seconds, the other a second ago. The late one must be cleared as well and not
    // wait for a moment that has already gone by. After 5 + 61 = 66 seconds the first is gone too.
    Component_LifeClock::StartDestoryCountDown(ThingOn(26, 5), TimerService::UtcNow() + 65);
    Component_LifeClock::StartDestoryCountDown(ThingOn(27, 5), TimerService::UtcNow() - 1);
    play.Wait(5);
    EXPECT_GT(HeightOf("WorldUI_LifeClock"), 0);
    EXPECT_EQ(play.At(26, 5), "CH1_A");
    EXPECT_EQ(play.At(27, 5), "");
    play.Wait(61);
    EXPECT_EQ(play.At(26, 5), "");
}

TEST_F(Bubbles, TheSignBearsThePlayersName) {
    EXPECT_EQ(play.Says("WorldUI_TextForNameBoard/boardText"), "My Garden");
    QZUserModel::Player::Instance().Name = "Ada";
    play.Frames(1);
    EXPECT_EQ(play.Says("WorldUI_TextForNameBoard/boardText"), "Ada");
    QZUserModel::Player::Instance().Name = "";

    // An arrow stands over it from level 8 on, until the garden has a name.
    const auto hasArrow = [] { return Component_WorldUITextForNameBoard::Current()->GetArrowState(); };
    EXPECT_FALSE(hasArrow());
    play.Set("level", "8");
    EXPECT_TRUE(hasArrow());
    play.Restart();
    play.Wait(1);
    EXPECT_TRUE(hasArrow());
    play.Set("lessons-had", "");
    UIManager::OpenUIPanel("UIPanel_Settings");
    play.Wait(1);
    // The name is typed as a player would do it, and the arrow must go without another start.
    play.Type("UIPanel_Settings/input_Name", "Green Hill");
    play.Frames(2);
    EXPECT_FALSE(hasArrow());
}
} // namespace
