/*
 * Plays the lessons of the tutorial and checks that they can be learnt, come when they should and
 * leave the game in order. Most cases use a Pupil, who reads the way of the hand from
 * UI_HandControl and drags along it until the lesson is over; a table gives the board each lesson
 * needs, the number of touches and what it brings. Other cases disturb a lesson with the back key,
 * a moved view, a slipping finger or the end of the game. The last ones watch the view being led
 * to new land and back, and a guide panel going from step to step.
 */
#include "board/Board.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "board/MasterObjectMover.h"
#include "engine/Screen.h"
#include "fog/balloons/AirBalloon.h"
#include "fog/Component_FogArea.h"
#include "objects/BuildObject.h"
#include "objects/Component_ArrowTip.h"
#include "objects/MistBalloon.h"
#include "objects/Worker.h"
#include "OnBoard.h"
#include "play/driver/GamePlay.h"
#include "quests/MainGoalsManager.h"
#include "tutorial/GuideScripts.h"
#include "tutorial/GuideViews.h"
#include "tutorial/Lesson.h"
#include "tutorial/UI_TutorManager.h"
#include "tutorial/UIPanel_Guide.h"
#include "ui/GuideGate.h"
#include "ui/GuiManager.h"
#include "ui/UIManager.h"

namespace {
// A player who does what the hand shows him, and nothing else.
struct Pupil : GamePlay {
    // Adds up over all lessons of one Pupil, and counts only what FollowHand does; touches made by
    // the test itself are left out.
    int touches = 0;
    // False when the lesson doesn't end.
    bool Learn(const std::string& lesson) {
        Set("lesson", lesson);
        return FollowHand(lesson);
    }
    // Takes up a lesson that is already running. If it isn't, the loop is skipped and the result
    // is true without a touch, so a test that expects a lesson to start by itself has to check
    // that first, or count the touches.
    bool FollowHand(const std::string& lesson) {
        std::vector<PixelPoint> before;
        // At most 120 looks half a second apart, about a minute of play, so a lesson that is stuck
        // fails instead of hanging the test.
        for (int moments = 0; UI_TutorManager::IsRunning(lesson) && moments < 120; ++moments) {
            const std::vector<PixelPoint> way = UI_HandControl::Way();
            // The hand counts as resting when two looks in a row find the same number of points
            // and a start moved by less than one pixel. The sizes are compared first, so that
            // before[0] is not read from an empty way.
            const bool rests = !way.empty() && way.size() == before.size() && (way[0] - before[0]).Length() < 1;
            if (rests) {
                Drag(way);
                ++touches;
            }
            // Forgetting the way after a touch means that the hand must be seen at rest twice
            // again. Without it the next look could touch the old place while the lesson is still
            // moving on.
            before = rests ? std::vector<PixelPoint>() : way;
            Wait(0.5f);
        }
        return !UI_TutorManager::IsRunning(lesson);
    }
};

// One lesson with the Set commands that prepare the board, in order, and the touches it takes from
// start to end. Some lessons need what an earlier land or level brings, hence the long lists.
struct Case {
    const char* lesson;
    std::vector<std::pair<const char*, const char*>> before;
    int touches;
    const char* then = ""; // what is on the board afterwards, and wasn't before
};
// Has to stay above Cases, which copies it while the globals are being set up in the order they
// are written.
const std::vector<std::pair<const char*, const char*>> toE4{
    {"fog", "A4"}, {"fog", "B4"}, {"fog", "C4"}, {"fog", "D4"}, {"fog", "E4"}};
// Takes the steps by value, so toE4 itself stays as it is for the other cases.
auto With(auto steps, std::initializer_list<std::pair<const char*, const char*>> more) {
    steps.insert(steps.end(), more);
    return steps;
}
const Case Cases[] = {
    {"RingLevel", {}, 1},
    {"NewStart", {}, 1, "NPC_A"},
    {"RingLevel2", {}, 1},
    {"Dialog1End", {}, 2},
    {"Dialog1End", {{"take", "28,9"}}, 1}, // two sprouts make nothing
    {"FiveToTwo", {{"take", "27,9"}, {"PR_C3", "27,9"}}, 1, "PR_C4"},
    {"CollectOrder", {{"level", "2"}, {"PR_C4", "26,5"}}, 1, "PR_C5"},
    {"ClickOrder1", {{"level", "2"}, {"PR_C5", "26,5"}}, 1},
    {"UnlockOrder", {{"NPC_A", "26,5"}, {"level", "2"}}, 1},
    {"MakeOrder", {{"NPC_A", "26,5"}, {"level", "2"}}, 1},
    {"ClickOrder2", {{"RC_I", "26,5"}}, 1},
    {"FirstChest", {{"fog", "A4"}}, 1},
    {"Boost", toE4, 2, "Boost_WR"},
    {"FirstWorker", With(toE4, {{"take", "30,16"}, {"Boost_WR", "30,16"}}), 1, "A7"},
    {"ClickBuilding", {{"A7", "26,5"}}, 1},
    {"Market", {{"level", "6"}}, 2, "CH_Free"},
    {"Daily", {{"level", "7"}}, 1},
    {"Mist", {{"Mist_Balloon", "26,5"}}, 1},
    {"ZooInit", {{"level", "9"}}, 2},
    {"Zoo0", {{"area", "Level_Zoo"}}, 2, "CR_E3"},
    {"ZooLevel4", {{"level", "9"}, {"area", "Level_Zoo"}, {"zoomarket", ""}}, 2},
    {"ZooLevel5",
     {{"level", "9"},
      {"area", "Level_Zoo"},
      {"fog", "A4"},
      {"fog", "B4"},
      {"fog", "C4"},
      {"fog", "D4"},
      {"CR_E3", "34,46"}},
     3},
    {"ZooLevel5a1", {{"level", "9"}, {"area", "Level_Zoo"}, {"fog", "D4"}, {"zoomarket", ""}}, 2, "Z_SK_PR_Free"},
};
} // namespace

TEST(LessonPlay, EachIsLearntByWhoFollowsTheHand) {
    for (const Case& one : Cases) {
        SCOPED_TRACE(one.lesson);
        Pupil play;
        play.Boot();
        for (const auto& [what, value] : one.before) {
            play.Set(what, value);
            play.Wait(1);
        }
        play.ClosePanels();
        play.Wait(2);
        // If the thing were there already, finding it after the lesson would prove nothing.
        EXPECT_FALSE(DrawnObject::IsExists(one.then));
        EXPECT_TRUE(play.Learn(one.lesson)) << "step " << play.Value("lesson.step");
        EXPECT_EQ(play.touches, one.touches);
        play.Wait(2);
        // Holds in both directions: a case that names a thing must bring it, and for one with an
        // empty name the count must be 0. Things still on their way to the board count too.
        EXPECT_EQ(OnBoardOrComing(one.then) > 0, *one.then != 0);
    }
}

// It leads him to the mist, where he reads what it is for; but the next lesson has the view to itself.
TEST(LessonPlay, TheViewGoesAlongWithTheFirstDew) {
    for (const bool isNextSoon : {false, true}) {
        SCOPED_TRACE(isNextSoon);
        Pupil play;
        play.Boot();
        // ClickOrder2 needs this on the board, so it is put there before the first dew is sold.
        play.Set("RC_I", "26,5");
        MistBalloon::Sell(*DrawnObject::CreateInFreeCell("SN_A8", {}));
        play.Wait(4);
        play.ClosePanels();
        EXPECT_TRUE(play.Learn("Mist"));
        if (isNextSoon) EXPECT_TRUE(play.Learn("ClickOrder2"));
        play.Wait(8);
        // The panel about the mist comes in both rounds; only the view differs. It ends within 1
        // of the mist when no other lesson follows, and stays away when one does.
        EXPECT_EQ(play.Value("panels[0]"), "UIPanel_Tip_Mist");
        const Vec2 off = CameraManager::Position() - Board::MapGridToWorld({20.5f, 28.5f});
        EXPECT_EQ(off.Length() < 1, !isNextSoon);
    }
}

TEST(LessonPlay, WhoAsksTheMistHimselfReadsItOnce) {
    Pupil play;
    play.Boot();
    MistBalloon::Sell(*DrawnObject::CreateInFreeCell("SN_A8", {}));
    play.Wait(4);
    play.ClosePanels();
    EXPECT_TRUE(play.Learn("Mist"));
    play.TapCell(20, 28);
    play.Wait(1);
    EXPECT_EQ(play.Value("panels[0]"), "UIPanel_Tip_Mist");
    play.Press(Input::Key::Back);
    // The test before this one waits as long for the panel to come by itself. Here it has been
    // read and closed already, so it must not come again.
    play.Wait(8);
    EXPECT_FALSE(UIManager::HasUI());
}

TEST(LessonPlay, TheSecondBedComesIntoTheFieldThatIsLit) {
    Pupil play;
    play.Boot();
    play.Set("take", "27,9");
    play.Set("PR_C3", "27,9");
    EXPECT_TRUE(play.Learn("FiveToTwo"));
    play.Wait(2);
    // Five pieces make two of the next kind, and both have to lie in these two cells, not just
    // anywhere nearby.
    for (const int x : {31, 32}) {
        const Ref<DrawnObject> bed = Board::Current()->GetCell(x, 9)->Occupant();
        EXPECT_TRUE(bed && bed->GetPrefabName() == "PR_C4") << x;
    }
}

// Until it is dark the board is the player's, but no button; then what he holds goes back.
TEST(LessonPlay, ABrightGardenAnswers) {
    GamePlay play;
    play.Boot();
    play.Set("RC_I", "26,5");
    play.Wait(1);
    play.ClosePanels();
    const auto at = [](int x, int y) {
        const Ref<DrawnObject> thing = Board::Current()->GetCell(x, y)->Occupant();
        return thing ? thing->GetPrefabName() : "";
    };
    // No wait follows, so the first drag happens while the garden is still bright and moves the
    // piece from 28,10 to 26,8.
    play.Set("lesson", "ClickOrder2");
    play.DragCell(28, 10, 26, 8);
    EXPECT_EQ(at(26, 8), "PR_C1");
    EXPECT_EQ(at(28, 10), "");
    play.Tap("btn_Profile");
    EXPECT_FALSE(UIManager::HasUI());
    EXPECT_FALSE(GuideGate::MaySelect(AirBalloon::Land().Thing())) << "what it brings would lie in the way";
    play.HoldCell(26, 8);
    // In these three seconds it grows dark, and the piece is taken out of his hand although the
    // finger is still down.
    play.Wait(3);
    EXPECT_FALSE(MasterObjectMover::Instance().ActiveObject());
    play.Lift();
    // Now that it is dark the same piece can't be dragged back.
    play.DragCell(26, 8, 28, 10);
    EXPECT_EQ(at(26, 8), "PR_C1");
}

TEST(LessonPlay, TheFirstLaneIsSentToTheCastleOnceTheHelperHasBuiltIt) {
    Pupil play;
    play.Boot();
    for (const auto& [what, land] : toE4) {
        play.Set(what, land);
        play.Wait(1);
    }
    play.Set("take", "30,16");
    play.Set("Boost_WR", "30,16");
    play.ClosePanels();
    play.Wait(2);
    UI_TutorManager::UpdateTutorState(TutorStep::ClickBuilding, true);
    EXPECT_TRUE(play.Learn("FirstWorker"));
    play.Wait(5);
    // FollowHand would also return true for a lesson that isn't running, so the test stops here if
    // this one hasn't started by itself.
    ASSERT_TRUE(UI_TutorManager::IsRunning("ClickBuilding"));
    EXPECT_TRUE(play.FollowHand("ClickBuilding"));
    // One lane has been sent: the building that stands for the castle on the board counts one
    // source.
    EXPECT_EQ(DrawnObject::GetDefObject("AMFake").front()->Part<BuildObject>()->GetCurrentSourceCout(), 1);
}

// The hand shows the way from 34, 47 to 33, 49.
TEST(LessonPlay, AnyOfWhatIsToMergeMayBeDroppedOntoAnyOther) {
    // None of the three drags is the one the hand shows, yet each joins two of the three pieces
    // and has to be accepted.
    for (const auto& [x, y, toX, toY] : {std::array{34, 47, 34, 49}, {33, 49, 34, 47}, {34, 49, 33, 49}}) {
        SCOPED_TRACE(x);
        Pupil play;
        play.Boot();
        play.Set("area", "Level_Zoo");
        play.Wait(2);
        play.ClosePanels();
        play.Set("lesson", "Zoo0");
        play.Wait(2);
        play.DragCell(x, y, toX, toY);
        play.Wait(2);
        EXPECT_TRUE(play.FollowHand("Zoo0"));
        // Zoo0 takes two touches when the hand is followed throughout. The test's own drag stands
        // for the first, so one is left.
        EXPECT_EQ(play.touches, 1);
        EXPECT_TRUE(DrawnObject::IsExists("CR_E3"));
    }
}

TEST(LessonPlay, ComesThoughTheGameEndsWhileTheFogLifts) {
    GamePlay play;
    play.Boot();
    for (const auto& [what, land] : toE4)
        if (land != std::string("E4")) play.Set(what, land);
    play.Wait(3);
    UI_TutorManager::UpdateTutorState(TutorStep::Boost, true);
    play.Set("fog", "E4");
    // There is no wait after the last land is opened, so the game ends while its fog is still
    // lifting, and the lesson has to come after the restart.
    play.Restart();
    play.ClosePanels();
    play.Wait(3);
    EXPECT_TRUE(UI_TutorManager::IsRunning("Boost"));
}

TEST(LessonPlay, TheFirstCrateIsAPresentAndTheSecondIsNot) {
    Pupil play;
    play.Boot();
    play.Set("level", "9");
    play.Set("area", "Level_Zoo");
    play.Set("zoomarket", "");
    play.Wait(2);
    play.ClosePanels();
    // Also counts crates that are still on their way, so the moment of looking doesn't matter.
    const auto crates = [] { return OnBoardOrComing("BOX_B2"); };
    const int before = crates();
    const std::string gems = play.Value("currencies.Gems");
    for (int i = 0; i < 2; ++i) {
        EXPECT_TRUE(play.Learn("ZooLevel4"));
        play.Wait(6); // that he has learnt it is saved by then
        play.ClosePanels();
        // The same number in both rounds: the first lesson adds one crate, and the second, after
        // the game has been ended and opened again, adds none. The gems stay as they were each
        // time, so neither round is paid for.
        EXPECT_EQ(crates(), before + 1);
        EXPECT_EQ(play.Value("currencies.Gems"), gems);
        if (i == 0) play.Kill();
    }
}

TEST(LessonPlay, OneLeadsToTheFreeHelperAndTheNextToHisButton) {
    Pupil play;
    play.Boot();
    Worker::AddWorkers();
    EXPECT_TRUE(play.Learn("Worker_3days"));
    play.Wait(1);
    // The second lesson has to begin by itself after the first, hence FollowHand and not Learn,
    // which would start it. The touches are the sum over both.
    EXPECT_TRUE(play.FollowHand("Worker_3days2"));
    EXPECT_EQ(play.touches, 2);
    EXPECT_TRUE(Worker::HasExtraWorker());
}

// The mayor's coat hangs in the garden's album, and the zoo has another one.
TEST(LessonPlay, WaitsUntilThePlayerIsWhereItIsAbout) {
    GamePlay play{"zoo"};
    play.Boot();
    play.ClosePanels();
    for (const TutorStep step : {TutorStep::NpcSkin, TutorStep::NpcSkin2, TutorStep::NpcSkin3})
        UI_TutorManager::UpdateTutorState(step, true);
    play.Set("give", "NPC_A_Xmas,1");
    play.Wait(5);
    // He is in the zoo and the coat is the garden's, so nothing may run yet. The lesson has to be
    // kept, not dropped, since it is expected after the move home.
    EXPECT_EQ(UI_TutorManager::Running(), "");
    play.Set("area", "Level_Home");
    play.Wait(5);
    play.ClosePanels();
    play.Wait(4);
    EXPECT_EQ(UI_TutorManager::Running(), "NpcSkin3");
}

// The game ended in the middle of the invitation, and is opened again when the island has gone.
TEST(LessonPlay, EndsWhenWhatItIsAboutHasGone) {
    GamePlay play;
    play.StartDevice();
    play.Boot();
    play.Set("level", "7");
    play.Wait(2);
    play.ClosePanels();
    for (const float hours : {1.f, 24 * 30.f}) {
        play.Set("lesson", "Tiger");
        play.Wait(1);
        play.StayAway(hours);
        play.Wait(3);
        // After one hour the island is still there and the lesson goes on; after 30 days, 720
        // hours, it has gone and the lesson must have ended.
        EXPECT_EQ(UI_TutorManager::IsRunning("Tiger"), hours < 24) << hours;
        // After the short absence the lesson is still running, and the next round has to start it
        // afresh.
        UI_TutorManager::EndCurrentTutor();
    }
}

TEST(LessonPlay, WhatTheMarketGaveIsPointedAt) {
    Pupil play;
    play.Boot();
    play.Set("level", "6");
    // With this task there is a card to begin from, so the lesson takes 4 touches instead of the 2
    // it takes in the table.
    MainGoalsManager::AddFreeTask("21_OpenChest");
    play.Wait(1);
    play.ClosePanels();
    play.Wait(2);
    // The view starts at a place where the gift can't land, so it is seen in the end only if the
    // view is led to it.
    play.Set("look", "45,20"); // nothing has room there
    EXPECT_TRUE(play.Learn("Market"));
    EXPECT_EQ(play.touches, 4); // the card, "Take me there", the market, its gift
    play.ClosePanels();
    play.Wait(2);
    const auto given = DrawnObject::GetDefObject("CH_Free");
    ASSERT_EQ(given.size(), 1u);
    EXPECT_TRUE(GuiManager::IsSeen(given.front()->Position2D()));
    const Ref<Component_ArrowTip> arrow = given.front()->Part<Component_ArrowTip>();
    EXPECT_TRUE(arrow && arrow->IsShown());

    // What was in it is his before he is led on to the next land.
    given.front()->Tapped();
    play.Wait(1);
    play.Tap("UIPanel_OpenChest/btn_Buy");
    const WorldPoint work = CameraManager::Position();
    play.Wait(3.5f);
    // The view must not stir for the first 3.5 seconds after the chest is opened; within the 3
    // that follow it has to travel more than 4.
    EXPECT_EQ(CameraManager::Position(), work);
    play.Wait(3);
    EXPECT_GT((CameraManager::Position() - work).Length(), 4);
}

// A finger that slips doesn't carry away what is lit in a list, and new ones don't push it out; also after the screen
// was built anew.
TEST(LessonPlay, WhatIsLitInAListStaysInSight) {
    Pupil play;
    play.Boot();
    play.Set("level", "6");
    // Adds the quests one by one in the order given.
    const auto bring = [](auto... quests) { (MainGoalsManager::AddFreeTask(quests), ...); };
    bring("13_CoinCollect", "14_HitTree", "33_Match", "24_UseWorker", "21_OpenChest");
    play.Wait(1);
    play.ClosePanels();
    play.Wait(2);
    play.Set("lesson", "Market");
    play.Wait(2);
    // Changing the language builds the screen anew while the lesson is running, so the hand has to
    // find its card again.
    play.Set("language", "de");
    play.Wait(1);
    const std::vector<PixelPoint> card = UI_HandControl::Way();
    ASSERT_EQ(card.size(), 1u);
    // A slip of 200 pixels that starts on the card. If the list scrolled with it, the hand would
    // lose what it points at.
    play.Drag({card[0], card[0] + Vec2{0, 200}});
    play.Wait(1);
    EXPECT_EQ(UI_HandControl::Way().size(), 1u);
    bring("56_Match5Plus", "40_CompleteOrder", "37_CreatePiece_A5");
    EXPECT_TRUE(play.FollowHand("Market"));
    // As many touches as without the slip and the new quests: neither may cost the player a step
    // or skip one.
    EXPECT_EQ(play.touches, 4);
}

// With two fingers he may move the view far away, also while a lesson holds him.
TEST(LessonPlay, WhatTheHandShowsComesBackIntoView) {
    Pupil play;
    play.Boot();
    play.Set("lesson", "Dialog1End");
    play.Wait(2);
    // Moves the view directly, far enough that the hand's target is left behind; within the wait
    // it must be brought back.
    CameraManager::SetPosition(CameraManager::Position() + Vec2{30, 0});
    play.Wait(3);
    EXPECT_TRUE(play.FollowHand("Dialog1End"));
    EXPECT_EQ(play.touches, 2);
}

TEST(LessonPlay, TheBackKeyLeadsNowhere) {
    for (const char* area : {"Level_Home", "Level_Zoo"}) {
        Pupil play;
        play.Boot();
        if (play.Value("area") != area) play.Set("area", area);
        play.Wait(2);
        play.ClosePanels();
        const std::string lesson = play.Value("area") == "Level_Zoo" ? "Zoo0" : "Dialog1End";
        play.Set("lesson", lesson);
        play.Wait(2);
        // Three times, so that a key press that closes one thing can't open the way for the next
        // to leave the area or the lesson.
        for (int i = 0; i < 3; ++i) play.Press(Input::Key::Back);
        play.Wait(2);
        EXPECT_TRUE(play.FollowHand(lesson));
        play.Wait(1);
        EXPECT_EQ(play.Value("area"), area);
        // Nothing may be left open either, such as a question the key brought up behind the
        // lesson.
        EXPECT_FALSE(UIManager::HasUI()) << play.Value("panels");
    }
}

// On a board where most of what they are about is missing.
TEST(LessonPlay, NoneIsADeadEnd) {
    // One game for all lessons, so each one meets the board as the earlier ones left it. Touches
    // aren't counted, as they depend on what is there; it only matters that each lesson ends.
    Pupil play;
    play.Boot();
    for (const UI_TutorAtomData* lesson : Table<UI_TutorAtomData>::All()) {
        SCOPED_TRACE(lesson->Name);
        // Drops lessons that wait to start by themselves, so that none comes between this one and
        // the hand.
        UI_TutorManager::ClearAutoTutor();
        EXPECT_TRUE(play.Learn(lesson->Name)) << "step " << play.Value("lesson.step");
        play.ClosePanels();
    }
}

TEST(LessonPlay, AnArrowHangsOverTheFogUntilItIsTouched) {
    GamePlay play;
    play.Boot();
    const FogGroupID group = ToFogGroupID("B4");
    UI_GuideAction::AciveGuide_FogGuide(group);
    play.Wait(2);
    EXPECT_TRUE(WidgetRoot::Find("ArrowItem"));
    // A way with a single point is a tap.
    play.Drag({View::ToPixels(Component_FogArea::Of(group)->Position2D())});
    play.Wait(0.5f);
    EXPECT_FALSE(WidgetRoot::Find("ArrowItem"));
    play.Set("fog", "B4");
    play.Wait(3);
    UI_GuideAction::AciveGuide_FogGuide(group);
    // The land is open by now, so asking for the arrow again must not show one.
    EXPECT_FALSE(WidgetRoot::Find("ArrowItem"));
}

TEST(LessonPlay, WhoRestsIsShownTheNextLandAndLedBack) {
    for (const bool opensWindow : {false, true}) {
        GamePlay play;
        play.Boot();
        play.Set("fog", "A4");
        play.Set("level", "4"); // both new levels want to show it
        play.Restart();
        const WorldPoint work = CameraManager::Position();
        const auto away = [&] { return (CameraManager::Position() - work).Length(); };
        play.Wait(2.5f);
        // For the first moments after a return the view stays where it was.
        EXPECT_LT(away(), 0.2f) << "he is back, and reaches for something";
        float farthest = 0;
        for (int i = 0; i < 150; ++i) {
            play.Wait(0.1f);
            farthest = std::max(farthest, away());
            // Goes on only once the view is more than 10 away and no balloon is there. The balloon
            // landed below then keeps the disturbance from being repeated in later turns.
            if (away() <= 10 || AirBalloon::Current()) continue;
            AirBalloon::Land(CameraManager::Position());
            if (opensWindow) { // and has closed it before the view would have gone
                UIManager::OpenUIPanel("UIPanel_Market");
                play.Wait(1.5f);
                play.Press(Input::Key::Back);
                // In this round the window is the whole disturbance; the finger on the grass
                // belongs to the other.
                continue;
            }
            // His finger was on its way to something else, and finds grass.
            const auto isSeen = [](const Ref<Cell>& cell) { return GuiManager::IsSeen(cell->Center()); };
            const std::vector<Ref<Cell>> grass = Board::Current()->EmptyLivingCells();
            const auto seen = std::ranges::find_if(grass, isSeen);
            ASSERT_TRUE(seen != grass.end());
            play.Drag({View::ToPixels((*seen)->Center())});
        }
        EXPECT_GT(farthest, 4) << opensWindow;
        EXPECT_LT(away(), 0.2f) << opensWindow;
        // The balloon was given the position of the far view, yet it has to be in sight once the
        // view is back.
        EXPECT_TRUE(GuiManager::IsSeen(AirBalloon::Current()->Thing().Position2D())) << "what came meanwhile";
    }
}

// Some of his garden comes into view, or the land itself leads him on: to the light that it lacks.
TEST(LessonPlay, WhoGoesOnWhereHeWasLedIsLeftThere) {
    for (const bool asksTheFog : {false, true}) {
        GamePlay play;
        play.Boot();
        play.Set("fog", "A4");
        play.Set("level", "4");
        play.Restart();
        const WorldPoint work = CameraManager::Position();
        // Waits up to 10 seconds for the view to be led at least 10 away, and stops there so that
        // the finger comes while it is still at the new land.
        for (int i = 0; i < 100 && (CameraManager::Position() - work).Length() < 10; ++i) play.Wait(0.1f);
        if (asksTheFog) {
            play.Drag({View::ToPixels(Component_FogArea::Next()->Position2D())});
        } else {
            // In the test before, a tap right on arrival didn't keep the view there. After this
            // pause the drag counts as meant for the new land.
            play.Wait(1.5f); // this finger was on its way to nothing else
            play.Drag({{900, 300}, {700, 560}});
        }
        play.Wait(1);
        const WorldPoint there = CameraManager::Position();
        EXPECT_GT((there - work).Length(), 1) << asksTheFog;
        play.Wait(5);
        // The view would have been led back by now; it may drift by less than 0.5 from where he
        // left it.
        EXPECT_LT((CameraManager::Position() - there).Length(), 0.5f) << asksTheFog;
    }
}

TEST(LessonPlay, ATourLeadsFromStepToStep) {
    GamePlay play;
    play.Boot();
    // The middle of cell 26,5, which the second step lights up.
    CameraManager::SetPosition(Board::MapGridToWorld({26.5f, 5.5f}));
    std::string order;
    bool done = false;
    // Each action adds its letter, so the string shows the order and any repeat. what is copied
    // because it is gone once say returns; order outlives the tour.
    const auto say = [&](const char* what) { return [&order, what] { order += what; }; };
    // A tour without steps doesn't open.
    ASSERT_FALSE(UIPanel_Guide::ReallyOpen({}));
    const auto tour = UIPanel_Guide::ReallyOpen(
        {{.RightTip = "one", .ReadyAction = say("a"), .FinalAction = say("b"), .ResetAction = say("r")},
         {.TitleTip = "two",
          .highLights = {{.widget = "btn_Task"}, {.cell = Board::Current()->GetCell(26, 5)}},
          .gesture = {{.widget = "btn_Task"}},
          .CompleteJudge = [&] { return done; },
          .ReadyAction = say("c"),
          .FinalAction = say("d")}});
    ASSERT_TRUE(tour);
    play.Wait(1);
    EXPECT_EQ(play.Says("UIPanel_Guide/label_RightTip"), "one");
    play.Tap("UIPanel_Guide/bnt_Reset");
    // The place is remembered before the first tap, so the second hits the same spot even when the
    // button has gone.
    const PixelPoint next = WidgetRoot::Find("UIPanel_Guide/bnt_Next")->centre;
    play.Drag({next});
    play.Drag({next}); // a fast finger
    play.Wait(1);
    // Ready, reset, final, then ready of the second step. The reset doesn't run the ready action
    // again, and the second tap neither repeats b nor skips ahead to d.
    EXPECT_EQ(order, "arbc");
    EXPECT_EQ(tour->Step(), 1);
    // A step with a CompleteJudge has no button to go on; it ends when the judge says so, here
    // once done is true.
    EXPECT_FALSE(WidgetRoot::Find("UIPanel_Guide/bnt_Next"));
    EXPECT_TRUE(WidgetRoot::Find("Hand"));
    done = true;
    play.Wait(1);
    EXPECT_EQ(order, "arbcd");
    EXPECT_FALSE(UIManager::HasUI());
    EXPECT_FALSE(WidgetRoot::Find("Hand"));
}
