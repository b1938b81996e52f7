/*
 * Plays lessons by drags and taps on the screen and checks what they allow, how they end and what
 * they leave behind. Most of the path runs through GamePlay, which starts a lesson and acts as the
 * player, while UI_TutorManager tells which one runs and which are still due. Several tests
 * disturb a lesson on purpose and then move a thing on the board, as proof that the player can go
 * on.
 */
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "foundation/EnumNames.h"
#include "foundation/Terms.h"
#include "play/driver/GamePlay.h"
#include "tutorial/GuideManager.h"
#include "tutorial/UI_TutorManager.h"
#include "ui/GuideGate.h"
#include "ui/Popups.h"
#include "ui/UIManager.h"

namespace {
// The first merges of the zoo: three eggs, then three chicks.
struct ZooLesson : GamePlay {
    // The area has to be there before its lesson, and the waits let each of them settle before a
    // test looks at the step.
    ZooLesson() {
        Boot();
        Set("area", "Level_Zoo");
        Wait(3);
        Set("lesson", "Zoo0");
        Wait(2);
    }
    std::string Step() const { return Value("lesson.step"); }
    bool Runs() const { return UI_TutorManager::IsTutoring(); }
    // Drags one egg to another, which is the first thing that the lesson asks for.
    void Merge() { DragCell(34, 47, 33, 49); }
};
} // namespace

TEST(Lessons, ArePlayedByTheHandAtEveryScreenShape) {
    for (const auto& [width, height] : {std::pair(1024, 768), {1280, 720}, {1560, 720}}) {
        ZooLesson play;
        // The shape changes while the lesson runs already, so its picture and the places to touch
        // have to follow.
        play.SetScreen(width, height);
        const std::string first = play.Step();
        play.Merge();
        play.Wait(3);
        EXPECT_NE(play.Step(), first) << width;
        // The second merge, with a chick from the first one. It is the last thing that the lesson
        // waits for.
        play.DragCell(33, 49, 32, 48);
        play.Wait(3);
        EXPECT_FALSE(play.Runs()) << width;
        // The state says that a lesson is still due, so it has to be false once this one is done.
        EXPECT_FALSE(UI_TutorManager::GetTutorState(TutorStep::Zoo0));
        // And everything is the player's again.
        play.Set("PR_A1", "34,47");
        // This thing has no part in the lesson, so it moves only if nothing is held back any more.
        play.DragCell(34, 47, 33, 46);
        play.Wait(1);
        EXPECT_EQ(play.At(33, 46), "PR_A1") << width;
    }
}

TEST(Lessons, NothingReactsButWhatIsLit) {
    ZooLesson play;
    const std::string step = play.Step();
    play.Set("PR_A1", "32,46");
    play.DragCell(32, 46, 33, 46); // a thing in the dark
    play.DragCell(33, 49, 33, 46); // a lit one, to a wrong place
    play.DragCell(34, 47, 33, 46); // nor the one that the hand means
    // Taken just before the map is dragged, so that only this drag and the touches after it could
    // change it.
    const WorldPoint view = CameraManager::Position();
    play.Drag({{900, 600}, {500, 500}}); // the map
    play.Wait(1);
    // A drag with a single point is a touch. These nine go to the upper and lower edges of the
    // screen, and none may open a panel.
    for (const float x : {100.f, 640.f, 1200.f})
        for (const float y : {30.f, 60.f, 690.f}) play.Drag({{x, y}});
    play.Wait(1);
    EXPECT_EQ(play.At(32, 46), "PR_A1");
    EXPECT_EQ(play.At(33, 49), "CR_E1");
    EXPECT_EQ(play.At(34, 47), "CR_E1");
    EXPECT_EQ(CameraManager::Position(), view);
    EXPECT_FALSE(UIManager::HasUI());
    EXPECT_EQ(play.Step(), step);
}

// Whatever comes between: the lesson goes on, or it is over, and the player has his game.
TEST(Lessons, LeaveAGameThatCanBePlayed) {
    // Each trouble comes to a lesson of its own that has just begun. Some end it and some do not,
    // and the test accepts both.
    const std::pair<const char*, std::function<void(GamePlay&)>> troubles[] = {
        {"kill", [](GamePlay& play) { play.Kill(); }},
        {"restart", [](GamePlay& play) { play.Restart(); }},
        {"back key", [](GamePlay& play) { play.Press(Input::Key::Back); }},
        {"another language", [](GamePlay&) { ScriptLocalization::SetLanguage("ja"); }},
        {"another area", [](GamePlay& play) { play.Set("area", "Level_Home"); }},
        {"what it needs is lost",
         [](GamePlay&) { UI_TutorManager::Stage().CanSelectObject->front()->DestroyDrawnObject_Immediate(); }},
        {"the others are lost",
         [](GamePlay&) {
             // Spares the thing that may be taken up, so that the lesson keeps its subject and
             // loses the partners for it.
             for (const auto& thing : LessonStage::Things(UI_TutorManager::Stage().highLightObject))
                 if (!(thing == UI_TutorManager::Stage().CanSelectObject->front()))
                     thing->DestroyDrawnObject_Immediate();
         }},
        {"another progress", [](GamePlay&) { UIManager::Dispear(); }},
    };
    for (const auto& [name, trouble] : troubles) {
        SCOPED_TRACE(name);
        ZooLesson play;
        trouble(play);
        // Long enough for the lesson to notice by itself that it can't go on.
        play.Wait(14);
        // If it still runs, the two merges must bring it to its end. A lesson that neither gives
        // up nor can be finished fails below.
        if (play.Runs()) {
            play.Merge();
            play.Wait(3);
            play.DragCell(33, 49, 32, 48);
            play.Wait(3);
        }
        EXPECT_FALSE(play.Runs());
        const bool isHome = play.Value("area") == "Level_Home";
        // The trouble may have changed the area, and each has its own free cells for the last
        // move.
        const int x = isHome ? 26 : 32, y = isHome ? 5 : 46;
        play.Set("PR_A1", std::to_string(x) + "," + std::to_string(y));
        play.DragCell(x, y, x + 1, y);
        play.Wait(1);
        EXPECT_EQ(play.At(x + 1, y), "PR_A1");
    }
}

TEST(Lessons, EndWhenTheirTargetIsGone) {
    ZooLesson play;
    // The steps before have said that only this one may be taken up, and it waits for another kind.
    UI_TutorManager::Stage().CanSelectObject->clear();
    // With both lists empty there is nothing left to take up, so the lesson has to end without the
    // player.
    UI_TutorManager::Stage().highLightObject.clear();
    play.Wait(14);
    EXPECT_FALSE(play.Runs());
}

// What waits for its turn is still there after a restart, but not when another progress has come.
TEST(Lessons, WaitThroughARestartButForNoOtherGame) {
    for (const bool isOther : {false, true}) {
        ZooLesson play;
        // Marks the lesson as due. The mark goes when it gets its turn, which is what the last
        // check reads.
        UI_TutorManager::UpdateTutorState(TutorStep::ZooLevel4, true);
        UI_TutorManager::Start(TutorStep::ZooLevel4); // refused: it comes next
        // Stands for the arrival of another progress, which must drop both the lesson that runs
        // and the one that waits.
        if (isOther) UIManager::Dispear();
        play.Restart();
        play.Wait(3);
        EXPECT_EQ(UI_TutorManager::Running(), isOther ? "" : "Zoo0") << "it was cut short";
        // Makes way for the one that waits. Where none waits this changes nothing, and ZooLevel4
        // is still due.
        UI_TutorManager::EndCurrentTutor();
        play.Wait(3);
        EXPECT_EQ(UI_TutorManager::GetTutorState(TutorStep::ZooLevel4), isOther);
    }
}

// The quest of the first chest comes with its lesson, and without for who has opened it already.
TEST(Lessons, HoldNoQuestBackForEver) {
    for (const bool isOpen : {false, true}) {
        GamePlay play;
        play.Boot();
        UI_TutorManager::UpdateTutorState(TutorStep::FirstChest, true);
        play.Set("fog", "A4");
        play.Wait(1);
        // Takes the chest away, as for a player who has opened it before.
        if (isOpen) play.Set("take", "28,15");
        play.Set("quest", "1_CreatePiece_PR_C4");
        play.Wait(3);
        // Without the chest the quest is there at once with 0 of 1. With it the quest is still
        // held back for the lesson.
        EXPECT_EQ(play.Value("quests.10_OpenChest"), isOpen ? "0/1" : "");
        EXPECT_TRUE(UIManager::GetUIByPrefabName("UIPanel_LevelUP") || Popups::Waits("new level"))
            << "no lesson takes it from the player";
        // The lesson comes after the panel of the new level, so that has to be closed first.
        play.ClosePanels();
        play.Wait(2);
        EXPECT_EQ(UI_TutorManager::Running(), isOpen ? "" : "FirstChest");
    }
}

// What a button does happens once, and the lesson goes on once.
TEST(Lessons, LightTheButtonsOfTheMainScreen) {
    GamePlay play;
    play.Boot();
    play.Set("level", "7");
    play.Wait(1);
    play.Set("lesson", "Daily");
    play.Wait(1.5f);
    ASSERT_TRUE(UI_TutorManager::IsTutoring());
    // Touches the screen and not a widget by name, so it meets what lies on top there.
    play.Drag({{60, 690}}); // the level, in the dark
    play.Wait(1);
    EXPECT_FALSE(UIManager::HasUI());
    play.Tap("btn_Task");
    play.Wait(1);
    EXPECT_FALSE(UI_TutorManager::IsTutoring());
    // Two panels, or none, would mean that the button and the lesson had both acted on the tap, or
    // neither had.
    EXPECT_EQ(UIManager::OpenPanels().size(), 1u);
}

TEST(Lessons, GoOnPointingWhenHeTouchedSomethingElse) {
    GamePlay play;
    play.Boot();
    play.Set("level", "9");
    play.Set("lesson", "ZooInit");
    play.Wait(2);
    // This is the tap that the lesson waits for, and it opens the panel that the next one tries to
    // close.
    play.Tap("btn_travel");
    play.Wait(2);
    play.Tap("UIPanel_Travel/btn_Close"); // in the dark
    play.Wait(1);
    // The panel must still be open, and the hand and the text still there to show what is wanted.
    EXPECT_TRUE(WidgetRoot::Find("UIPanel_Travel"));
    EXPECT_TRUE(WidgetRoot::Find("Hand"));
    EXPECT_TRUE(WidgetRoot::Find("GuideText"));
}

TEST(Lessons, LeaveToThePlayerThePanelsThatTheyNeed) {
    GamePlay play;
    play.Boot();
    play.Wait(1);
    play.Set("lesson", "Daily");
    // Asked right after the start, with no frames between, so the gate has to know the lesson's
    // panel from the beginning.
    EXPECT_TRUE(GuideGate::MayOpen("UIPanel_DailyObjectives"));
    EXPECT_FALSE(GuideGate::MayOpen("UIPanel_Market"));
    // With the lesson gone the gate must let the other panel through again.
    UI_TutorManager::ClearAutoTutor();
    EXPECT_TRUE(GuideGate::MayOpen("UIPanel_Market"));
}

TEST(Lessons, LocksOpenAsThePlayerGetsOn) {
    GamePlay play;
    play.Boot();
    // Goes through the types in a fixed order and puts a space behind each name, which is why the
    // expected texts end with one.
    const auto locked = [] {
        std::string names;
        for (const SoftGuideType type : {SoftGuideType::lockOrder, SoftGuideType::lockBook, SoftGuideType::lockMarket,
                                         SoftGuideType::lockLevelUI, SoftGuideType::lockShovel})
            if (GuideManager::IsLegal_Local(type)) names += std::string(EnumNames<SoftGuideType>::Of(type)) + " ";
        return names;
    };
    EXPECT_EQ(locked(), "lockOrder lockBook lockMarket lockLevelUI lockShovel ");
    // The order opens at level 2, the book and the market by level 6 and the level display at 7.
    // The shovel is still locked then.
    play.Set("level", "2");
    EXPECT_EQ(locked(), "lockBook lockMarket lockLevelUI lockShovel ");
    play.Set("level", "6");
    EXPECT_EQ(locked(), "lockLevelUI lockShovel ");
    play.Set("level", "7");
    EXPECT_EQ(locked(), "lockShovel ");

    EXPECT_TRUE(GuideManager::IsLegal_Local(SoftGuideType::firstOrder));
    // Opened by hand and not by a level, so after the restart only the saved record can tell.
    GuideManager::Unlock_Local(SoftGuideType::firstOrder);
    play.Restart();
    EXPECT_FALSE(GuideManager::IsLegal_Local(SoftGuideType::firstOrder));
}
