/*
 * Lets a player rest in front of a nearly empty board and checks when the finger appears, what it
 * proposes and what makes it go. The fixture removes everything that can be dragged, so the only
 * merges are those that a test lays out. One test carries out the proposed drag itself, which ties
 * the hint to the real rules of merging. The last one is about the guided tour, whose steps write
 * letters into a string, so that their order can be read from it.
 */
#include "board/Board.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "objects/Component_ArrowTip.h"
#include "play/driver/GamePlay.h"
#include "tutorial/Component_FingelGuide.h"
#include "tutorial/UIPanel_Guide.h"
#include "ui/GuideGate.h"
#include "ui/Messages.h"
#include "ui/UIManager.h"

namespace {
// The waits are written relative to this, so they stay right when the time of rest is changed.
constexpr float Rest = Component_FingelGuide::RestSeconds;

struct RestingPlayer : testing::Test {
    GamePlay play;
    RestingPlayer() {
        play.Boot();
        // Nothing else on the screen can be merged.
        for (const Ref<DrawnObject>& thing : DrawnObject::GetAllDrawnObjects())
            if (thing->CanDrag()) thing->DestroyDrawnObject_Immediate();
        // The cells used below lie around this point. The finger shows nothing that is out of
        // sight, so the view has to be here.
        CameraManager::SetPosition(Board::MapGridToWorld({26.5f, 5.5f}));
        play.Frames(5);
    }
    void Put(const char* name, std::initializer_list<const char*> cells) {
        for (const char* cell : cells) play.Set(name, cell);
    }
    static bool IsShown() { return bool(Component_FingelGuide::Current()); }
};
} // namespace

// What the finger shows can be done, by the very drag that it shows.
TEST_F(RestingPlayer, IsShownAMergeThatWorks) {
    struct Case {
        const char* what;
        std::vector<std::pair<int, int>> cells;
        int merge; // so many at once, or none
    };
    // Naming the type in the first entry lets the compiler take the whole list as Cases. In the
    // first case 25,5 and 26,5 touch, so dragging 28,7 to them makes three. In the second no two
    // touch, so no single drag can join three. In the last, four hang together and the fifth makes
    // five.
    for (const Case& one : {
             Case{"a pair and one aside", {{25, 5}, {26, 5}, {28, 7}}, 3},
             {"all of them apart", {{24, 4}, {26, 5}, {28, 7}}, 0},
             {"only two", {{25, 5}, {26, 5}}, 0},
             {"three in a row", {{25, 5}, {26, 5}, {27, 5}}, 3},
             {"four around a corner, and one more", {{25, 5}, {26, 5}, {26, 6}, {26, 7}, {29, 5}}, 5},
         }) {
        SCOPED_TRACE(one.what);
        for (const auto& [x, y] : one.cells) play.Set("PR_B1", std::to_string(x) + "," + std::to_string(y));
        play.Wait(Rest + 1);
        EXPECT_EQ(IsShown(), one.merge > 0);
        if (IsShown()) {
            // Taken by value before the drag, because the guide is gone as soon as the drag is
            // made.
            const PossibleMerge merge = Component_FingelGuide::Current()->Merge();
            EXPECT_EQ(merge.Inputs(), one.merge);
            const Ref<Cell> from = merge.thing->GetMetaCell().Anchor(), to = merge.onto->GetMetaCell().Anchor();
            play.DragCell(from->XIndex(), from->YIndex(), to->XIndex(), to->YIndex());
            EXPECT_FALSE(IsShown());
            play.Wait(2);
            // Three make one of the next kind, five make two.
            EXPECT_EQ(DrawnObject::GetDefObject("PR_B2").size(), one.merge == 5 ? 2u : 1u);
        }
        // Clears the unmerged and the merged ones, so that the next case starts empty. The loop
        // runs over a copy, since destroying a thing may change the list it came from.
        for (const char* name : {"PR_B1", "PR_B2"})
            for (const Ref<DrawnObject>& thing : std::vector(DrawnObject::GetDefObject(name)))
                thing->DestroyDrawnObject_Immediate();
        play.Frames(3);
    }
}

// Each hindrance is tried alone and then removed, so that a missing finger can have only one
// cause.
TEST_F(RestingPlayer, IsLeftAloneWhileAnythingWantsHim) {
    Put("PR_B1", {"25,5", "26,5", "28,7"});
    // Two waits of Rest - 2 are longer together than one Rest: with 10 seconds they make 16. So
    // the finger stays away only because the tap between them starts the rest anew.
    play.Wait(Rest - 2);
    play.TapCell(24, 7); // he does something
    play.Wait(Rest - 2);
    EXPECT_FALSE(IsShown());

    UIPanel_EasyPopup::Open({.title = "news", .content = "news"});
    play.Wait(Rest + 5);
    EXPECT_FALSE(IsShown());
    play.ClosePanels();
    play.Wait(Rest + 1);
    ASSERT_TRUE(IsShown());
    // This time the finger is already there, and it must go within a few frames.
    UIPanel_EasyPopup::Open({.title = "news", .content = "news"});
    play.Frames(3);
    EXPECT_FALSE(IsShown());
    play.ClosePanels();

    bool isTutoring = true;
    // The lambda reads the local variable, so setting it to false below ends the tutoring without
    // another Replace.
    GuideGate::IsTutoring.Replace([&] { return isTutoring; });
    play.Wait(Rest + 5);
    EXPECT_FALSE(IsShown());
    isTutoring = false;

    play.HoldCell(28, 7);
    play.Wait(Rest + 1);
    EXPECT_FALSE(IsShown());
    // The hand must be lifted before the arrow is tried, or holding alone would explain why
    // nothing is shown.
    play.Lift();
    const Ref<DrawnObject> seed = DrawnObject::GetDefObject("PR_B1").front();
    Component_ArrowTip::Add(*seed, "look here");
    play.Wait(Rest + 1);
    EXPECT_FALSE(IsShown());
    seed->Part<Component_ArrowTip>()->Tapped();
    play.Wait(Rest + 1);
    ASSERT_TRUE(IsShown());
    // What it is about goes by itself.
    Component_FingelGuide::Current()->Merge().partners.front()->DestroyDrawnObject_Immediate();
    // Two seeds are left, which is too few for a merge, so the finger has nothing to show.
    play.Frames(3);
    EXPECT_FALSE(IsShown());
}

// A player who doesn't want it isn't pestered, and the view stays where it is.
TEST_F(RestingPlayer, IsNotPestered) {
    Put("PR_B1", {"25,5", "26,5", "28,7"});
    const WorldPoint view = CameraManager::Position();
    int times = 0;
    for (int i = 0; i < 300; ++i) {
        const bool before = IsShown();
        play.Wait(1);
        // Counts the moments when it appears, not the seconds it stays: shown for five seconds in
        // a row is still one time.
        times += IsShown() && !before;
    }
    EXPECT_EQ(times, Component_FingelGuide::Patience);
    EXPECT_EQ(CameraManager::Position(), view);
    CameraManager::SetPosition(view + Vec2{60, 0}); // nothing of it is in sight
    play.TapCell(26, 9);
    // Set once more, in case the tap has moved the view.
    CameraManager::SetPosition(view + Vec2{60, 0});
    play.Wait(Rest + 2);
    EXPECT_FALSE(IsShown());
}

// ---- The tour

TEST_F(RestingPlayer, IsLedFromStepToStep) {
    std::string order;
    bool done = false;
    const auto say = [&](const char* what) { return [&order, what] { order += what; }; };
    // A tour without steps isn't opened at all.
    ASSERT_FALSE(UIPanel_Guide::ReallyOpen({}));
    // The first step has no CompleteJudge and goes on by the button. The second waits for its
    // judge and has no such button.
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
    // The place is kept because the button is gone after the first press. The second press lands
    // on the same spot and must not skip step two, or a d would already follow in the order.
    const PixelPoint next = WidgetRoot::Find("UIPanel_Guide/bnt_Next")->centre;
    play.Drag({next});
    play.Drag({next}); // a fast finger
    play.Wait(1);
    // Ready, reset, final, and then the second step is ready.
    EXPECT_EQ(order, "arbc");
    EXPECT_EQ(tour->Step(), 1);
    EXPECT_FALSE(WidgetRoot::Find("UIPanel_Guide/bnt_Next"));
    EXPECT_TRUE(WidgetRoot::Find("Hand"));
    // Nothing is tapped here: the tour must ask the judge by itself, finish the step and clear
    // away the panel and the hand.
    done = true;
    play.Wait(1);
    EXPECT_EQ(order, "arbcd");
    EXPECT_FALSE(UIManager::HasUI());
    EXPECT_FALSE(WidgetRoot::Find("Hand"));
}
