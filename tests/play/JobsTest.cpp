/*
 * Plays the timed jobs of things on the board: obstacles that are cleared, houses that are built,
 * beds that rest. Begin taps a thing and confirms its question, Job then reaches the running job,
 * and from there a test waits, skips, stops or shortens it. Some tests run a bare TimedJob whose
 * callback counts meals, to try time and price alone. Clocks that are moved, restarts and absences
 * come between beginning and end, because the time left, the price paid and the number of workers
 * have to come through them unharmed.
 */
#include "board/Board.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "board/MasterObjectMover.h"
#include "bridge/local/ServiceMemory.h"
#include "definitions/Currencies.h"
#include "definitions/GameActionHandler.h"
#include "engine/Input.h"
#include "engine/Screen.h"
#include "game/GameLoop.h"
#include "objects/BuildObject.h"
#include "objects/Component_ArrowTip.h"
#include "objects/ObstacleObject.h"
#include "objects/OnTapBehavior.h"
#include "objects/ThingMark.h"
#include "objects/Worker.h"
#include "objects/WorkerObject.h"
#include "OnBoard.h"
#include "persistence/ObjectRecord.h"
#include "play/driver/GamePlay.h"
#include "Purse.h"
#include "ui/UIManager.h"

namespace {
struct Jobs : testing::Test {
    GamePlay play;
    Jobs() { play.Boot(); }
    // Taps the thing, and answers its question.
    void Begin(int x, int y) {
        // Obstacles and buildings ask in different panels, so the kind decides which button
        // answers. Whether a job has begun is not checked here, since some tests call this where
        // no worker is free.
        const bool isObstacle = bool(ThingOn(x, y).Part<ObstacleObject>());
        play.TapCell(x, y);
        play.Wait(0.5f);
        play.Tap(isObstacle ? "WorldUI_ObstacleClear/FreeButton" : "WorldUI_BuildDelayModal/sendButton");
    }
    // Dereferences the job, so it is for things that have one. Where none is expected, the tests
    // ask TimedJob::Of itself.
    static TimedJob& Job(int x, int y) { return *TimedJob::Of(ThingOn(x, y)); }
};

TEST_F(Jobs, PointAtAHelperWhoWaitsWhenThereIsNone) {
    play.Set("OB1_TT", "27,6");
    play.Set("Worker1", "25,4");
    play.Wait(0.5f);
    // Worker1 stands on the board but does not count as a worker until he is tapped. With nobody
    // to send, the arrow goes to him.
    Begin(27, 6);
    play.Wait(0.2f);
    EXPECT_TRUE(ThingOn(25, 4).Part<Component_ArrowTip>());
    play.TapCell(25, 4);
    play.Wait(2);
    EXPECT_EQ(Worker::IdleCount(), 1);
    Begin(27, 6);
    play.Wait(0.2f);
    EXPECT_EQ(Worker::IdleCount(), 0);
}

// Nobody is told to touch what is done already.
TEST_F(Jobs, HideTheArrowOverThem) {
    play.Set("Worker1", "25,4");
    play.TapCell(25, 4);
    play.Wait(2);
    play.Set("OB1_A", "27,6");
    DrawnObject& rock = ThingOn(27, 6);
    Component_ArrowTip::Point(rock, 60);
    play.Wait(1);
    // Looks the arrow up at each call and needs it to be there. The checks for its end therefore
    // ask for the ArrowMark itself.
    const auto shown = [&] { return rock.GetObject().GetInChildren<ArrowMark>()->GetObject().World().alpha; };
    EXPECT_EQ(shown(), 1);
    // Begins the job without the question. Three frames later the arrow must be as good as gone,
    // while its return below takes about a second: 0.45 after half of one.
    rock.Part<ObstacleObject>()->Clear();
    play.Frames(3);
    ASSERT_TRUE(rock.Part<ObstacleObject>()->job.Running());
    EXPECT_LT(shown(), 0.05f);
    rock.Part<ObstacleObject>()->job.Cancel();
    play.Wait(0.5f);
    EXPECT_NEAR(shown(), 0.45f, 0.1f) << "softly";
    // A new time of 0.2 seconds replaces the 60. At 0.4 it is over but the arrow still fades, at
    // 0.8 it is removed.
    Component_ArrowTip::Point(rock, 0.2f);
    play.Wait(0.4f);
    EXPECT_TRUE(rock.GetObject().GetInChildren<ArrowMark>()) << "it fades";
    play.Wait(0.4f);
    EXPECT_FALSE(rock.GetObject().GetInChildren<ArrowMark>());
}

TEST_F(Jobs, HaveClocksThatLeaveFacesFree) {
    play.Set("Worker1", "25,4");
    play.TapCell(25, 4);
    play.Wait(2);
    play.Set("OB1_TT", "26,5");
    Begin(26, 5);
    play.Wait(0.2f);
    // Both are looked up anew, as the clock moves when somebody stands behind the thing. A greater
    // y is higher up.
    const auto isAbove = [] {
        return WidgetRoot::Find("WorldUI_ClockTimer")->centre.y > View::ToPixels(ThingOn(26, 5).Position2D()).y;
    };
    EXPECT_TRUE(isAbove());
    play.Set("NPC_A", "27,6"); // behind it
    play.Wait(0.2f);
    EXPECT_FALSE(isAbove());
}

TEST_F(Jobs, EndByAClockThatNobodySets) {
    int meals = 0;
    TimedJob cooking("kitchen", {}, [&] { ++meals; });
    EXPECT_TRUE(cooking.Begin(100));
    // A day forward, and yet 50 played seconds take just 50 off the 100. The three days back must
    // not stretch the rest either: 49 seconds leave one, and 1.1 more end it.
    play.MoveClock(86400);
    play.Wait(50);
    EXPECT_EQ(cooking.SecondsLeft(), 50);
    play.MoveClock(-3 * 86400);
    play.Wait(49);
    EXPECT_EQ(meals, 0);
    play.Wait(1.1f);
    EXPECT_EQ(meals, 1);

    // What was saved while the clock stood years ahead takes as long as a new one, no longer.
    const std::uint64_t now = std::uint64_t(TimerService::UtcNow().UnixSeconds());
    // An end a billion seconds away is cut to the job's full length, here 100.
    cooking.Resume(now + 1'000'000'000, 100);
    EXPECT_EQ(cooking.SecondsLeft(), 100);
    // What ended while the game was closed is there at once, and once only.
    cooking.Resume(now - 5, 100);
    play.Frames(3);
    EXPECT_EQ(meals, 2);
    // An end of 0 means that there is nothing to resume. It is not an end long past, so no third
    // meal comes.
    cooking.Resume(0, 100);
    play.Frames(3);
    EXPECT_EQ(meals, 2);
}

// He went to the zoo meanwhile, and the game was opened there once more.
TEST_F(Jobs, AreToldOfWhereverThePlayerIs) {
    play.Set("level", "9");
    Worker::AddWorkers();
    play.Set("A6Fake", "26,5");
    Begin(26, 5);
    // Taken while the thing is in reach. In the zoo the job can no longer be asked for its name,
    // but the notices still carry it at the end of their keys.
    const std::string key = Job(26, 5).Name();
    play.Set("area", "Level_Zoo");
    play.Wait(5);
    const auto told = [&] {
        // Notices are written when the game goes into the background, so each count is framed by a
        // pause and a return.
        GameLoop::OnApplicationPause(true);
        const Json notices = ServiceMemory::Get("notices");
        GameLoop::OnApplicationPause(false);
        return std::ranges::count_if(notices.Items(),
                                     [&](const Json& one) { return one["key"].ToText().ends_with("_" + key); });
    };
    EXPECT_EQ(told(), 1);
    play.Restart();
    EXPECT_EQ(told(), 1);
    // The house takes about 900 seconds, so it is done by then and there is nothing left to
    // announce.
    play.Wait(900);
    EXPECT_EQ(told(), 0);
}

TEST_F(Jobs, AreNoFasterWhenTheClockIsSetWhileTheGameIsClosed) {
    play.StartDevice();
    play.Restart();
    Worker::AddWorkers();
    play.Set("A6Fake", "26,5");
    Begin(26, 5);
    play.Wait(3);
    // Whatever the clock says, a few seconds have really passed, so each time 880 to 900 of the
    // 900 must be left.
    for (const double days : {400, -403, 5}) {
        play.MoveClock(days * 86400);
        play.Restart();
        EXPECT_NEAR(Job(26, 5).SecondsLeft(), 890, 10) << days;
    }
    // After a start of the device the clock is all there is to go by. It stands 400 - 403 + 5 = 2
    // days ahead, which is more than the job needs, so the house is finished.
    play.StartDevice(); // nobody knows how long it was off
    play.Restart();
    play.Wait(1);
    EXPECT_EQ(play.At(26, 5), "A6");
}

TEST_F(Jobs, AreSkippedAtAPriceThatFallsWithTheTime) {
    int meals = 0;
    TimedJob cooking("kitchen", {.mayStop = true}, [&] { ++meals; });
    cooking.Begin(3600);
    EXPECT_EQ(cooking.SkipPrice(), PrefabItem("Gems", 41));
    // Leaves 180 seconds, and the price falls from 41 to 3 at once. The clock that is shown stays
    // at 3600 until it has had time to run down.
    cooking.Shorten(3600 - 180);
    EXPECT_EQ(cooking.SkipPrice(), PrefabItem("Gems", 3));
    EXPECT_EQ(cooking.ShownSeconds(), 3600);
    play.Set("Gems", "2");
    cooking.Tapped();
    play.Wait(2.5f);
    EXPECT_EQ(cooking.ShownSeconds(), cooking.SecondsLeft()) << "the clock has run down";
    play.Tap("UIPanel_JumpTimePopup/btn_Func");
    play.Wait(1);
    EXPECT_EQ(meals, 0) << "too few gems";
    UIManager::CloseAllUI();
    play.Wait(1);
    play.Set("Gems", "20");
    cooking.Tapped();
    // Eight frames after it has opened, the panel does not yet take the tap. A second later the
    // same tap counts and costs 3 of the 20 gems.
    play.Frames(8);
    play.Tap("UIPanel_JumpTimePopup/btn_Func");
    EXPECT_EQ(Gems(), 20) << "something else was there a moment ago";
    play.Wait(1);
    play.Tap("UIPanel_JumpTimePopup/btn_Func");
    play.Wait(1);
    EXPECT_EQ(meals, 1);
    EXPECT_EQ(Gems(), 17);
    EXPECT_FALSE(UIManager::HasUI());

    // Or shortened by a film: one in three hours.
    const auto hasFilm = [] { return WidgetRoot::Find("UIPanel_JumpTimePopup/btn_AD").has_value(); };
    cooking.Begin(3000);
    play.Service("ads", "none");
    cooking.Tapped();
    play.Wait(1);
    EXPECT_FALSE(hasFilm());
    UIManager::CloseAllUI();
    play.Service("ads", "succeed");
    play.Wait(1);
    cooking.Tapped();
    play.Wait(1);
    // The film is withdrawn while the panel is open. The button must stay where it is; without a
    // film from the start, as above, there is none.
    play.Service("ads", "none");
    play.Wait(1);
    EXPECT_TRUE(hasFilm()) << "in grey";
    play.Service("ads", "succeed");
    play.Wait(1);
    play.Tap("UIPanel_JumpTimePopup/btn_AD");
    play.Wait(1);
    // Six seconds were waited and the film takes off 900: 3000 - 6 - 900 = 2094.
    EXPECT_NEAR(cooking.SecondsLeft(), 2094, 2);
    cooking.Tapped();
    play.Wait(1);
    // The second film within three hours is not to be had, and Tap throws for a button that cannot
    // be tapped.
    EXPECT_THROW(play.Tap("UIPanel_JumpTimePopup/btn_AD"), std::exception);
    play.Tap("UIPanel_JumpTimePopup/btn_Stop");
    play.Wait(1);
    EXPECT_TRUE(cooking.Running()) << "he is asked first";
    play.Tap("UIPanel_EasyPopup_TwoButton/btn");
    play.Wait(1);
    EXPECT_FALSE(cooking.Running());
    EXPECT_EQ(meals, 1);

    // Not by buttons that were shown before, either.
    TimedJob::WatchFilm("kitchen", [&] { meals += 100; });
    // The job called kitchen has been stopped, so there is nothing to shorten. Had the film
    // counted after all, there would be 101 meals.
    play.Wait(1);
    EXPECT_EQ(meals, 1);

    // After the wait 29.5 seconds are left, and the button reads Free. From then on a tap on the
    // thing ends the job at once, with no panel and at no cost.
    cooking.Begin(31);
    cooking.Tapped();
    play.Wait(1.5f);
    EXPECT_EQ(play.Says("UIPanel_JumpTimePopup/btn_Func"), "Free");
    UIManager::CloseAllUI();
    cooking.Tapped();
    EXPECT_EQ(meals, 2);
    EXPECT_EQ(Gems(), 17);
}

TEST_F(Jobs, HaveTheHiredWorkerForAllTheDaysThatWerePaidFor) {
    const auto days = [] { return (Worker::ExWorkerTime() - TimerService::UtcNow()) / 86400; };
    // The second hiring is added to the first and does not begin beside it: 14 + 14 = 28 days.
    Worker::AddExtraWorkersHasName(14);
    Worker::AddExtraWorkersHasName(14);
    play.Restart();
    EXPECT_NEAR(days(), 28, 0.01);
    play.StayAway(24);
    EXPECT_NEAR(days(), 27, 0.01);
    // Hired while the device's clock stood a year ahead.
    play.MoveClock(365 * 86400.);
    play.Restart();
    Worker::AddExtraWorkersHasName(7);
    const double sold = days();
    play.MoveClock(-365 * 86400.);
    play.Restart();
    // Were the end kept as a mere date, it would be 365 days further off now that the clock is
    // back. He may gain nothing by that.
    EXPECT_LE(days(), sold + 0.01);
}

// The home map: two workers wait behind the first fog, pines close off a pass further on.
TEST_F(Jobs, ClearTheWayAndBuildWhateverHappensMeanwhile) {
    for (const char* fog : {"A4", "B4", "C4"}) play.Set("fog", fog);
    play.Wait(1);
    const int full = Energy();
    Begin(33, 14);
    play.Wait(3);
    // A try without a worker must not cost energy.
    EXPECT_EQ(Energy(), full) << "nobody is there to do it";
    // With no energy and no worker either, it is the energy that is asked about first.
    play.Set("Energy", "0");
    Begin(33, 14);
    play.Frames(5);
    EXPECT_EQ(play.Value("panels[0]"), "UIPanel_EnergyShop");
    UIManager::CloseAllUI();
    play.Wait(1);
    play.Set("Energy", "80");
    play.TapCell(27, 13);
    // The value reads as free workers before all workers.
    play.Wait(1);
    EXPECT_EQ(play.Value("workers"), "1/1");

    Begin(33, 14);
    play.Wait(0.5f);
    EXPECT_EQ(play.Value("workers"), "0/1");
    // Paid when the worker is sent. The same number is expected after the restart and the first
    // half, so a resumed job must not charge a second time.
    const int energy = Energy();
    EXPECT_LT(energy, 80);
    play.Restart();
    EXPECT_EQ(play.Value("workers"), "1/2") << "the other one is taken in, too";
    play.Wait(3);
    EXPECT_EQ(play.Value("workers"), "2/2");
    const auto showsSteps = [] { return ThingOn(33, 14).Part<ObstacleObject>()->ShowsSteps(); };
    EXPECT_FALSE(showsSteps());
    play.TapCell(33, 14); // takes what was uncovered
    play.Wait(1);
    EXPECT_TRUE(showsSteps()) << "it is cut half";
    // The thing beyond the pines is cut off as long as they stand, also when they are half cut. It
    // is freed when the second step has taken them away.
    EXPECT_TRUE(ThingOn(36, 16).Isolated());
    EXPECT_EQ(Energy(), energy);
    Begin(33, 14);
    play.Wait(4);
    play.TapCell(33, 14);
    play.Wait(1);
    EXPECT_NE(play.At(33, 14), "OB2_A");
    EXPECT_FALSE(ThingOn(36, 16).Isolated());

    play.Set("A6Fake", "26,5");
    Begin(26, 5);
    play.Wait(1);
    const int begun = int(Job(26, 5).SecondsLeft());
    EXPECT_GT(begun, 60);
    play.Wait(2);
    play.Kill();
    EXPECT_NEAR(Job(26, 5).SecondsLeft(), begun - 2, 1);
    // By the clock the end is now a day further off, and after the device's start nothing else
    // tells the time. The job may then last as long as its full length at most, for which the
    // tolerance of 3 leaves room.
    play.MoveClock(-86400);
    play.StartDevice();
    play.Restart();
    EXPECT_NEAR(Job(26, 5).SecondsLeft(), begun - 2, 3) << "not a day longer";
    play.Set("Gems", "100");
    play.TapCell(26, 5);
    play.Wait(1);
    play.Tap("UIPanel_JumpTimePopup/btn_Func");
    play.Wait(1);
    EXPECT_EQ(play.At(26, 5), "A6");
    // Skipping a house that is almost new cost 11 of the 100 gems.
    EXPECT_EQ(Gems(), 89);
    EXPECT_EQ(play.Value("workers"), "2/2");
}

TEST_F(Jobs, AreShownToWhoComesBackWhenTheyHaveEnded) {
    Worker::AddExtraWorkersHasName(1);
    play.Set("A6Fake", "26,5");
    Begin(26, 5);
    play.Wait(1);
    play.Set("look", "40,20");
    // Works before and after the end, since something stands on that cell in both cases: first
    // A6Fake, then A6.
    const auto away = [] { return (CameraManager::Position() - ThingOn(26, 5).Position2D()).Length(); };
    EXPECT_GT(away(), 3);
    // Thirty hours are more than enough for the house. The camera, which was looking elsewhere,
    // has to go to it by itself.
    play.StayAway(30);
    play.Wait(5);
    EXPECT_EQ(play.At(26, 5), "A6");
    EXPECT_LT(away(), 0.5f);
}

TEST_F(Jobs, ArePaidForOnceWhereverTheirWorkerIs) {
    Worker::AddExtraWorkersHasName(1);
    play.Set("A7Fake", "26,5");
    play.Set("A6Fake", "27,5");
    Begin(26, 5);
    play.Wait(1);
    Begin(27, 5);
    play.Wait(1);
    EXPECT_FALSE(TimedJob::Of(ThingOn(27, 5))) << "the only worker is busy";
    play.Set("Gems", "50");
    EXPECT_EQ(Job(26, 5).OfferedGems(), 0) << "too much for a small button";
    // Of the 1800 seconds about 300 are left, which brings the price down to 4 gems, and the small
    // button offers it.
    Job(26, 5).Shorten(1500);
    EXPECT_EQ(Job(26, 5).OfferedGems(), 4);
    Begin(27, 5);
    play.Frames(3);
    play.Tap("WorldUI_ClockTimer/freeButton"); // which came under a finger that was after something else
    EXPECT_EQ(Gems(), 50);
    GameLoop::OnApplicationPause(true);
    EXPECT_THAT(ServiceMemory::Get("notices").ToText(), testing::HasSubstr("1_"));
    GameLoop::OnApplicationPause(false);
    // A job that is called off must take its notice along, or he would be told of something that
    // never ends.
    Job(26, 5).Stop();
    GameLoop::OnApplicationPause(true);
    EXPECT_THAT(ServiceMemory::Get("notices").ToText(), testing::Not(testing::HasSubstr("1_")));
    GameLoop::OnApplicationPause(false);
    Begin(26, 5);
    play.Wait(1);

    // He leaves in the middle of it, in the player's absence.
    play.StayAway(72);
    EXPECT_EQ(play.Value("workers"), "0/0");
    play.Wait(1);
    EXPECT_EQ(play.At(26, 5), "A7");

    // An earned one stays, whatever number he got.
    Worker::AddExtraWorkersHasName(1);
    Worker::AddWorkers();
    // Two days end the one day of the hired worker and leave the earned one. With the next earned
    // worker there are two, both free.
    play.StayAway(48);
    Worker::AddWorkers();
    play.Restart();
    EXPECT_EQ(play.Value("workers"), "2/2");
    // They are free while their things are in another area, and busy again when the player is back.
    Begin(27, 5);
    play.Wait(1);
    EXPECT_EQ(play.Value("workers"), "1/2");
    play.Set("area", "Level_Zoo");
    play.Wait(2);
    EXPECT_EQ(play.Value("workers"), "2/2");
    play.Set("area", "Level_Home");
    play.Wait(2);
    EXPECT_EQ(play.Value("workers"), "1/2");
    EXPECT_TRUE(Job(27, 5).Running());
    // The garden has three of its own, and a hired one takes nobody's place.
    Worker::AddWorkers();
    Worker::AddExtraWorkersHasName(1);
    play.Restart();
    // Three of his own and one hired make four. One of them is still busy at 27,5.
    EXPECT_EQ(play.Value("workers"), "3/4");
}

TEST_F(Jobs, AreHelpedByTheTinHelperAsFarAsHeCan) {
    play.Set("A7Fake", "26,5"); // 1800 seconds, of his 3600
    play.Set("AMFake", "28,4"); // 3600
    play.Set("Boost_WR", "31,5");
    // Five for four places, so that one of them can be refused below.
    for (const char* cell : {"24,4", "24,5", "24,6", "25,3", "25,4"}) play.Set("A7", cell);
    EXPECT_FALSE(ThingOn(28, 4).Part<BuildObject>()->CanBeFedWith(ThingOn(31, 5))) << "it lacks what it is built of";
    for (const auto& [x, y] : {std::pair{24, 4}, {24, 5}, {24, 6}, {25, 3}}) {
        play.DragCell(x, y, 28, 4);
        play.Wait(1);
        EXPECT_EQ(play.At(x, y), "");
    }
    // The four that were given must be kept through the restart. The fifth is then turned away and
    // AMFake stays as it was.
    play.Restart();
    play.DragCell(25, 4, 28, 4);
    play.Wait(1);
    EXPECT_EQ(play.At(28, 4), "AMFake");
    EXPECT_EQ(ThingOn(28, 4).Part<BuildObject>()->GetCurrentSourceCout(), 4) << "there are four places";

    play.DragCell(31, 5, 26, 5);
    play.Wait(1);
    EXPECT_EQ(play.At(26, 5), "A7Fake") << "the clock runs down";
    // The helper needed 1800 of his 3600 seconds here, so he is still on the board with the other
    // half.
    play.Wait(3);
    EXPECT_EQ(play.At(26, 5), "A7");
    EXPECT_EQ(play.At(31, 5), "Boost_WR");
    play.DragCell(31, 5, 28, 4);
    play.Wait(4);
    // His last 1800 seconds bring the 3600 down to 1800, and four more have been waited since.
    EXPECT_NEAR(Job(28, 4).SecondsLeft(), 1796, 2);
    EXPECT_EQ(play.At(31, 5), "") << "he is used up";
}

// The finger stays where it is: what was in it stands in its place, and nothing else is taken along.
TEST_F(Jobs, EndInThePlayersHand) {
    Worker::AddWorkers();
    play.Set("A6Fake", "26,5");
    play.Set("Boost_WR", "29,5");
    Begin(26, 5);
    // Leaves about two seconds, so that the job ends during the wait below, with the thing still
    // in the hand.
    Job(26, 5).Shorten(898);
    // Half a cell is added to reach the middle of the cell and not its corner.
    const auto at = [](float x, float y) { return View::ToPixels(Board::MapGridToWorld({x + 0.5f, y + 0.5f})); };
    // Moves the finger without lifting it, and gives the game three frames to notice.
    const auto moveTo = [&](PixelPoint to) {
        Input::Instance().TouchTo(1, to);
        play.Frames(3);
    };
    moveTo(at(26, 5));
    moveTo(at(28, 10));
    EXPECT_TRUE(MasterObjectMover::IsDraggingObject());
    play.Wait(3);
    // The finger goes on after the end. The finished house must be back on its own cell, and
    // PR_C1, over which the finger rested, must not have been picked up.
    moveTo(at(27, 4));
    Input::Instance().TouchEnd(1);
    play.Wait(1);
    EXPECT_EQ(play.At(26, 5), "A6");
    EXPECT_EQ(play.At(28, 10), "PR_C1");

    // The tin helper is caught on his way to work.
    play.Set("A7Fake", "24,8");
    // Sends him directly, so that he can be caught before he arrives. Where he is put down he
    // stays, and the building he was meant for has no job.
    ThingOn(24, 8).Part<BuildObject>()->SendHelper(*ThingOn(29, 5).Part<WorkerObject>());
    moveTo(at(29, 5));
    moveTo(at(29, 6));
    moveTo(at(30, 5));
    play.Wait(1);
    Input::Instance().TouchEnd(1);
    play.Wait(1);
    EXPECT_EQ(play.At(30, 5), "Boost_WR");
    EXPECT_FALSE(TimedJob::Of(ThingOn(24, 8)));
}

TEST_F(Jobs, LetBedsBearUntilTheyAreSpent) {
    play.Set("level", "3"); // what it is told about comes later
    play.Set("PR_C4", "26,5");
    play.Wait(1);
    // A reference into the bed itself: setting it below changes what the bed has left. It holds
    // only as long as this very thing stays on the board, so there is no restart in this test.
    int& left = ThingOn(26, 5).Part<Component_OnTapBehavior>()->tapsLimitLeft;
    const int before = left;
    play.TapCell(26, 5);
    play.Wait(1);
    play.Wait(float(Job(26, 5).SecondsLeft()) + 0.5f);
    EXPECT_FALSE(TimedJob::Of(ThingOn(26, 5)));
    EXPECT_EQ(left, before - 1);
    // The last one is told of, and seen.
    const auto look = [&] { return ThingOn(26, 5).GetPicture()->name; };
    EXPECT_EQ(look(), "PR_C4");
    // Baskets before the bed are taken first.
    const auto harvest = [&] {
        // Ends when a rest has begun or the bed has turned into something else. The limit of four
        // taps keeps it from going on for ever if neither happens.
        for (int taps = 0; taps < 4 && play.At(26, 5) == "PR_C4" && !TimedJob::Of(ThingOn(26, 5)); ++taps) {
            play.TapCell(26, 5);
            play.Wait(1);
        }
    };
    // The last harvest is near. After it the bed is bare while it rests, then tired, and the
    // harvest that follows turns it into PR_C3.
    left = 1;
    harvest();
    EXPECT_EQ(look(), "PR_C4_Bare");
    play.Wait(float(Job(26, 5).SecondsLeft()) + 0.5f);
    EXPECT_EQ(look(), "PR_C4_Tired");
    harvest();
    EXPECT_EQ(play.At(26, 5), "PR_C3"); // something to sow again
}

TEST_F(Jobs, TakeAsLongAsTheObstacleIsLarge) {
    // cleared is the number of steps already done, seconds what the next one then takes. The level
    // counts, too: OB4_A after 2 steps takes 3 seconds at level 1 and 8 at level 4.
    struct Row {
        const char* kind;
        int cleared, seconds;
        int level = 1; // of the player
    };
    for (const Row& row :
         {Row{"OB4_A", 1, 2}, {"OB4_A", 2, 3}, {"OB9_A", 4, 3}, {"OB5_A", 3, 2400, 4}, {"OB4_A", 2, 8, 4}}) {
        play.Set("level", std::to_string(row.level));
        const Ref<DrawnObject> tree = DrawnObject::CreateInFreeCell(row.kind, {});
        // Puts the steps that are done into the obstacle as if loaded from a save, so that nobody
        // has to work for them.
        SaveData_DrawnObject record{.kind = SaveData_ObstacleObject{row.cleared, 0}};
        tree->Part<ObstacleObject>()->ApplyRecord(record);
        EXPECT_EQ(tree->Part<ObstacleObject>()->StepSeconds(), row.seconds) << row.kind << " after " << row.cleared;
    }
}

TEST_F(Jobs, CountAsHelpOnceWhenSomebodyIsSent) {
    int helped = 0;
    const auto listen = [&] {
        GameActionHandler::OnAction->Connect(
            [&](const GameAction& action) { helped += action.type == GameActionTypeID::UseWorker; });
    };
    listen();
    Worker::AddWorkers();
    play.Set("A6Fake", "26,5");
    Begin(26, 5);
    EXPECT_EQ(helped, 1);
    Job(26, 5).Stop();
    play.Restart();
    // Connected once more for the new run. Otherwise the last check could pass simply because
    // nobody listened.
    listen();
    Begin(26, 5);
    Job(26, 5).Finish();
    EXPECT_EQ(helped, 1) << "called off and sent again";
}

TEST_F(Jobs, CostInsteadOfTakingAWorkerWhereThereAreNone) {
    play.Set("area", "Level_Event_Tiger");
    play.Wait(2);
    const Ref<DrawnObject> site = DrawnObject::CreateInFreeCell("ET6Fake", {});
    play.Wait(1);
    site->Part<BuildSite>()->Send();
    EXPECT_FALSE(TimedJob::Of(*site)) << "no event runs";
    // Gives the building a price in event energy. With it the job begins without a worker, and 20
    // are taken, which leaves 55.
    BuildSite::EventPrice.Replace([](const MatchObjectDefinition&) { return PrefabItem("EventEnergy", 20); });
    site->Part<BuildSite>()->Send();
    EXPECT_TRUE(TimedJob::Of(*site));
    EXPECT_EQ(Currencies::GetCurrencyAmount(CurrencyID::EventEnergy), 55);
    TimedJob::Of(*site)->Tapped();
    play.Wait(1);
    play.Tap("UIPanel_JumpTimePopup/btn_Stop");
    play.Wait(1);
    EXPECT_THAT(play.Says("UIPanel_EasyPopup_TwoButton/label_DescUp"), testing::HasSubstr("20")) << "what is lost";
}
} // namespace
