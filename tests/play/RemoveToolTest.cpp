/*
 * Plays the spade that takes things off the board: it is dragged from its button onto a thing, a
 * question opens, and the thing goes if the player agrees. The fixture boots the game, makes the
 * button appear and puts two equal things side by side, so that a test can see whether the wrong
 * one was touched. The tests break into this path at each stage, with fingers, panels, a turned
 * screen, travel or the end of the game. Many then call a common check that the button is back and
 * that one more removal works from start to end.
 */
#include "hud/RemoveTool.h"
#include "board/Board.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "engine/Screen.h"
#include "foundation/Terms.h"
#include "hud/UIPanel_PellimarMainPanel.h"
#include "objects/Worker.h"
#include "play/driver/GamePlay.h"
#include "ui/GuideGate.h"
#include "ui/UIManager.h"

namespace {
using State = RemoveTool::RemoveButtonStateID;
constexpr const char *Yes = "UIPanel_RemovePopup/btn_Func", *No = "UIPanel_RemovePopup/btn_Canel";

// Two equal things lie on the board, at 26, 5 and 27, 5.
struct SpadePlay : testing::Test {
    GamePlay play;
    SpadePlay() {
        play.Boot();
        GiveSpade();
        play.Set("PR_C2", "26,5");
        play.Set("PR_C2", "27,5");
    }
    // The player has got that far.
    void GiveSpade() {
        GuideGate::IsLegal_Local.Replace([](SoftGuideType) { return false; });
        UIPanel_PellimarMainPanel::Current()->ShowMainPanel_ForLevelOrHome();
        CameraManager::SetPosition(Board::MapGridToWorld({26.5f, 5.5f}));
        play.Wait(1);
    }
    static PixelPoint Button() { return WidgetRoot::Find("imgRemove")->centre; }
    // The pixels hold for the present camera and screen. They have to be worked out anew after
    // either has changed, and the cell must be in view to be touched.
    static PixelPoint Cell(int x, int y) {
        return View::ToPixels(Board::MapGridToWorld({float(x) + 0.5f, float(y) + 0.5f}));
    }
    // The step of 2 pixels aside and back gives the tool some moves over the target cell before
    // the finger is lifted.
    void Drag(int x, int y) { play.Drag({Button(), Cell(x, y), Cell(x, y) + Vec2{2, 0}, Cell(x, y)}); }
    // The finger stays down.
    void Carry(int x, int y) {
        // The start is read once, before the first touch, so the path stays straight even if the
        // button's picture moves along. The finger takes 41 frames, and the caller has to lift it
        // with TouchEnd(1).
        const PixelPoint from = Button();
        for (int i = 0; i <= 40; ++i) {
            Input::Instance().TouchTo(1, from + (Cell(x, y) - from) * (float(i) / 40));
            play.Frames(1);
        }
    }
    static State ToolState() { return WidgetRoot::Find("imgRemove")->widget->GetObject().Get<RemoveTool>()->State(); }
    static bool Asks() { return bool(UIManager::GetUIByPrefabName("UIPanel_RemovePopup")); }
    // Whatever happened: the button is there again, nothing is faded, and the spade works.
    void ExpectAllIsWell() {
        play.Wait(4);
        // A failing ASSERT leaves this function alone, and the test that called it goes on.
        ASSERT_TRUE(WidgetRoot::Find("imgRemove"));
        EXPECT_EQ(ToolState(), State::None);
        EXPECT_EQ(WidgetRoot::Find("imgRemove")->widget->GetObject().World().alpha, 1);
        for (const Ref<DrawnObject>& thing : DrawnObject::GetCellObjectList())
            EXPECT_EQ(thing->GetObject().Local().alpha, 1) << thing->ToString();
        // Uses a cell of its own and clears it again, so the check can run many times in one test
        // without touching the things at 26 and 27. The camera is put back first, because a trick
        // may have moved it and Drag aims by pixels.
        play.Set("PR_C3", "28,5");
        CameraManager::SetPosition(Board::MapGridToWorld({26.5f, 5.5f}));
        play.Frames(2);
        Drag(28, 5);
        ASSERT_TRUE(Asks());
        play.Tap(Yes);
        play.Wait(4);
        EXPECT_EQ(play.At(28, 5), "");
    }
};
} // namespace

TEST_F(SpadePlay, TakesAwayWhatThePlayerAgreesTo) {
    Drag(26, 5);
    ASSERT_TRUE(Asks());
    play.Tap(No);
    play.Wait(4);
    EXPECT_EQ(play.At(26, 5), "PR_C2");
    Drag(26, 5);
    play.Tap(Yes);
    play.Wait(2.7f);
    EXPECT_EQ(play.At(26, 5), "");
    EXPECT_EQ(play.At(27, 5), "PR_C2");
    play.Wait(1); // the button is back
    Drag(27, 5);
    play.SetScreen(1560, 720); // the device is turned while it asks
    play.Wait(0.5f);
    play.Tap(Yes);
    play.Wait(2.7f);
    EXPECT_EQ(play.At(27, 5), "");
    ExpectAllIsWell();
}

TEST_F(SpadePlay, IsNoSlowerThanTheFinger) {
    const PixelPoint from = Button(), to = Cell(26, 5);
    // The way takes 7 frames here instead of the 41 of Carry, and the finger is lifted on arrival
    // without lingering. The tool must still know the cell under the last touch.
    for (int i = 0; i <= 6; ++i) {
        Input::Instance().TouchTo(1, from + (to - from) * (float(i) / 6));
        play.Frames(1);
    }
    Input::Instance().TouchEnd(1);
    play.Wait(1);
    ASSERT_TRUE(Asks());
    play.Tap(Yes);
    play.Wait(4);
    EXPECT_EQ(play.At(26, 5), "");
}

TEST_F(SpadePlay, LeavesWhatCantBeHadAgain) {
    for (const char* name : {"OB1_A", "AM", "NPC_B", "NPC_A1"}) {
        const Ref<DrawnObject> thing = DrawnObject::CreateInFreeCell(name, {.near = Board::MapGridToWorld({26, 6})});
        ASSERT_TRUE(thing) << name;
        play.Frames(3);
        EXPECT_FALSE(RemoveTool::CanRemove(*thing)) << name;
        // A thing may cover several cells, so the drag aims at its anchor. The reference turns
        // empty if the thing is destroyed, which is what the last check looks at.
        const Ref<::Cell> anchor = thing->GetMetaCell().Anchor();
        ASSERT_TRUE(anchor) << name;
        Drag(anchor->XIndex(), anchor->YIndex());
        EXPECT_FALSE(Asks()) << name;
        play.Wait(1);
        EXPECT_TRUE(thing) << name;
    }
}

// Behind the question the board goes on, and so do fingers.
TEST_F(SpadePlay, TakesTheVeryThingOrNothing) {
    const auto standing = [] { return Board::Current()->GetCell(26, 5)->Occupant(); };
    const std::pair<const char*, std::function<void()>> meanwhile[] = {
        {"it is gone", [&] { standing()->DestroyDrawnObject_Immediate(); }},
        {"another one stands there",
         [&] {
             standing()->DestroyDrawnObject_Immediate();
             play.Frames(2);
             play.Set("PR_C3", "26,5");
         }},
        {"it became something else", [&] { standing()->DestroyAndReplaceWith("PR_C3"); }},
    };
    for (const auto& [name, happens] : meanwhile) {
        SCOPED_TRACE(name);
        // An empty cell gets a new thing; one that the case before left standing is used again.
        if (!standing()) play.Set("PR_C2", "26,5");
        CameraManager::SetPosition(Board::MapGridToWorld({26.5f, 5.5f}));
        play.Frames(2);
        Drag(26, 5);
        ASSERT_TRUE(Asks());
        happens();
        play.Frames(3);
        // Read after the event and before the answer, so yes must change nothing from here on.
        // Where the thing is gone, this is the empty text.
        const std::string now = play.At(26, 5);
        play.Tap(Yes);
        play.Wait(4);
        EXPECT_EQ(play.At(26, 5), now);
        EXPECT_EQ(play.At(27, 5), "PR_C2");
        EXPECT_EQ(ToolState(), State::None);
    }
    ExpectAllIsWell();
}

TEST_F(SpadePlay, ComesBackWhateverFingersDo) {
    Input& input = Input::Instance();
    const std::pair<const char*, std::function<void()>> tricks[] = {
        {"a tap tells what it is for",
         [&] {
             play.Tap("imgRemove");
             EXPECT_TRUE(UIManager::HasUI());
             play.ClosePanels();
         }},
        {"onto an empty place", [&] { Drag(26, 7); }},
        {"back onto its button", [&] { play.Drag({Button(), {600, 400}, Button()}); }},
        {"let go at once", [&] { play.Drag({Button(), Button() + Vec2{60, 60}}); }},
        {"again and again",
         [&] {
             for (int i = 0; i < 5; ++i) play.Drag({Button(), Button() + Vec2{80, 80}});
         }},
        {"a second finger on the board",
         [&] {
             input.TouchTo(1, Button());
             play.Frames(2);
             for (int i = 1; i <= 40; ++i) {
                 input.TouchTo(1, Button() + Vec2{float(i) * 5, float(i) * 5});
                 // The second finger comes down at the eleventh step, while the first is already
                 // dragging, and is lifted after it. The tool must follow the finger it began with
                 // and not end with the wrong one.
                 if (i > 10) input.TouchTo(2, Cell(27, 5) + Vec2{0, float(i)});
                 play.Frames(1);
             }
             input.TouchEnd(1);
             play.Frames(2);
             input.TouchEnd(2);
             play.Frames(2);
             play.ClosePanels();
         }},
        {"yes twice, and more drags meanwhile",
         [&] {
             Drag(26, 5);
             // The place is kept because the popup may be gone after the first tap, and looking
             // the button up again would then fail. The second tap hits the same spot, whatever is
             // there by then.
             const PixelPoint yes = WidgetRoot::Find(Yes)->centre;
             play.Drag({yes});
             play.Drag({yes});
             play.Wait(0.5f);
             Drag(27, 5);
             EXPECT_FALSE(Asks());
             play.Wait(3);
             EXPECT_EQ(play.At(26, 5), "");
         }},
        {"a panel comes in between",
         [&] {
             // The finger is still down when the panel opens, so lifting it must not bring up the
             // question behind or over that panel.
             Carry(27, 5);
             UIManager::OpenUIPanel("UIPanel_Settings");
             play.Frames(5);
             input.TouchEnd(1);
             play.Frames(2);
             EXPECT_FALSE(Asks());
             play.ClosePanels();
         }},
        {"all panels close",
         [&] {
             Drag(27, 5);
             ASSERT_TRUE(Asks());
             play.ClosePanels();
         }},
        {"another language during the question",
         [&] {
             Drag(27, 5);
             ScriptLocalization::SetLanguage("ja");
             play.Frames(3);
             play.Tap(No);
         }},
        {"the screen turns while it is dragged",
         [&] {
             Carry(27, 5);
             play.SetScreen(1024, 768);
             play.Frames(3);
             input.TouchEnd(1);
             play.Frames(3);
             play.ClosePanels();
         }},
    };
    for (const auto& [name, trick] : tricks) {
        SCOPED_TRACE(name);
        trick();
        // Checks the thing at 27 alone, since one of the tricks really removes the one at 26.
        EXPECT_EQ(play.At(27, 5), "PR_C2");
        ExpectAllIsWell();
    }
}

// Who works there goes home, and comes again for the next job.
TEST_F(SpadePlay, FreesTheWorkerOfASite) {
    Worker::AddWorkers();
    // The number at rest is the measure: one less while the site is worked on, and the same again
    // once the spade has taken the site away.
    const int workers = Worker::IdleCount();
    ASSERT_GT(workers, 0);
    play.Set("A6Fake", "28,5");
    play.TapCell(28, 5);
    play.Wait(0.5f);
    play.Tap("WorldUI_BuildDelayModal/sendButton");
    play.Wait(0.5f);
    EXPECT_EQ(Worker::IdleCount(), workers - 1);
    Drag(28, 5);
    play.Tap(Yes);
    play.Wait(4);
    EXPECT_EQ(play.At(28, 5), "");
    EXPECT_EQ(Worker::IdleCount(), workers);
}

TEST_F(SpadePlay, StaysBehindWhenThePlayerTravels) {
    const std::pair<const char*, std::function<void()>> moments[] = {
        {"in the hand", [&] { Carry(27, 5); }},
        {"during the question", [&] { Drag(27, 5); }},
        {"at work",
         [&] {
             Drag(26, 5);
             play.Tap(Yes);
             play.Wait(0.7f);
         }},
    };
    for (const auto& [name, moment] : moments) {
        SCOPED_TRACE(name);
        moment();
        play.Set("area", "Level_Zoo");
        play.Wait(1);
        // In the first case the finger has been down during the whole journey and is lifted in
        // another area, where the spade has no button. This must neither open the question there
        // nor remove anything at home.
        Input::Instance().TouchEnd(1);
        play.Wait(3);
        EXPECT_FALSE(WidgetRoot::Find("imgRemove"));
        EXPECT_FALSE(Asks());
        play.Set("area", "Level_Home");
        play.Wait(1);
        EXPECT_EQ(play.At(27, 5), "PR_C2");
        ExpectAllIsWell();
    }
    // The third case left after yes, in the middle of the work, and an answer once given holds:
    // the thing is gone on return. The first two had no answer, so they took nothing.
    EXPECT_EQ(play.At(26, 5), "");
}

TEST_F(SpadePlay, AKillLeavesAWholeBoard) {
    play.Wait(3); // it is saved by then
    Drag(26, 5);
    play.Kill(); // before he has answered
    EXPECT_EQ(play.At(26, 5), "PR_C2");
    GiveSpade();
    Drag(26, 5);
    play.Tap(Yes);
    play.Wait(1);
    // One second after yes the removal is still going on, yet the next start must find it
    // complete. Before the answer, the kill above had to leave the thing as it was.
    play.Restart(); // while it goes
    EXPECT_EQ(play.At(26, 5), "");
    EXPECT_EQ(play.At(27, 5), "PR_C2");
}
