/*
 * Plays a hand on the screen, with one or two fingers or the mouse, and checks what becomes of it:
 * a tap, a hold, a dragged thing or a moved view. Positions go into the shared Input as pixels,
 * and each frame the game turns them into events and movement. The fixture writes the events into
 * one string, which a test reads and empties with Heard, so what one step has left there must be
 * read before the next. Where a rule depends on time or distance, tables list cases on both sides
 * of the limit.
 */
#include "board/LatePart.h"
#include "board/MasterObjectMover.h"
#include "board/SmallGarden.h"
#include "engine/widgets/Touches.h"
#include "foundation/Game.h"
#include "motion/Tween.h"
#include "ui/GuideGate.h"

namespace {
struct Hand : SmallGarden {
    // Six columns of land, one of sea and two under fog. The tests use (7, 2) to tap the fog, and
    // column 6 as the edge over which things are held.
    Hand() : SmallGarden({"oooooo.AA", "oooooo.AA", "oooooo.AA", "oooooo.AA", "sooooo.AA"}) {
        CameraManager::Instance().bounds = board->GetBounds();
        // All positions are given in pixels, so the view has to stand over the board before any
        // are worked out.
        CameraManager::SetPosition(WorldPoint(board->GetBounds().centre));
        DrawnObject::OnTapped->Connect([this](DrawnObject& o) { heard += "tap " + o.GetPrefabName() + " "; });
        MasterObjectMover::OnHeld->Connect([this](DrawnObject& o) { heard += "hold " + o.GetPrefabName() + " "; });
        MasterObjectMover::OnLandReleased->Connect([this](bool tap) { heard += tap ? "land " : "passing "; });
        FogMap::OnTapped->Connect([this](FogGroupID) { heard += "fog "; });
        LatePart::Begin();
        Frames(1);
    }
    // The half leads to the middle of the cell. The result holds only for the present view: once
    // the camera has moved, the same cell lies at other pixels.
    static PixelPoint Pixel(int x, int y) { return View::ToPixels(Board::MapGridToWorld({x + 0.5f, y + 0.5f})); }
    static PixelPoint Pixel(DrawnObject& object) { return View::ToPixels(object.Position2D()); }
    void Finger(PixelPoint at, int finger = 0) {
        input.TouchTo(finger, at);
        Frames(1);
    }
    void Lift(int finger = 0) {
        // The end of the touch is handled in the first of the three frames.
        input.TouchEnd(finger);
        Frames(3);
    }
    // Through the points between, as a finger goes.
    void Slide(PixelPoint to, int finger = 0) {
        // Starts at the first touch in the list, whichever finger is named, so the named finger
        // has to be the only one down or the first in that list.
        const PixelPoint from = input.touches[0].position;
        for (int i = 1; i <= 10; ++i) Finger(from + (to - from) * (float(i) / 10), finger);
    }
    // Hands out what was heard and empties it, so that each check sees only what came after the
    // last one.
    std::string Heard() { return std::exchange(heard, ""); }

    Input& input = Input::Instance();
    std::string heard;
};

TEST_F(Hand, TellsTapsFromHoldsAndDrags) {
    DrawnObject& egg = Put("Egg", 2, 2);
    DrawnObject& rock = Put("Rock", 4, 2);
    Settle();
    const auto touch = [&](PixelPoint at, float inches, float seconds) {
        Finger(at);
        Finger(at + Vec2{inches * Screen::Instance().dpi, 0});
        Frames(int(seconds * 60));
        // Asked before the finger is lifted, because lifting ends the drag.
        const bool dragged = MasterObjectMover::IsDraggingObject();
        Lift();
        Settle();
        return Heard() + (dragged ? "drag" : "");
    };
    struct Case {
        PixelPoint at;
        float inches, seconds;
        std::string heard;
    };
    // Moves of 0.05 inches stay below the tenth of an inch at which a drag begins, and 0.2 lie
    // above it. Of the times, 0.1 s makes 6 frames, 0.55 s makes 33 and 1 s makes 60. After 33 the
    // hold is reported and lifting still counts as a tap, and after 60 it no longer does. The rock
    // can't be taken up, so the long move over it is neither tap nor drag.
    for (const Case& c : std::vector<Case>{{Pixel(egg), 0.05f, 0.1f, "tap Egg "},
                                           {Pixel(egg), 0.05f, 0.55f, "hold Egg tap Egg "},
                                           {Pixel(egg), 0.05f, 1, "hold Egg "},
                                           {Pixel(egg), 0.2f, 0.1f, "drag"},
                                           {Pixel(rock), 0.05f, 0.1f, "tap Rock "},
                                           {Pixel(rock), 0.2f, 0.1f, ""},
                                           {Pixel(0, 4), 0.05f, 0.1f, "land "},
                                           {Pixel(7, 2), 0.05f, 0.1f, "fog "}}) {
        EXPECT_EQ(touch(c.at, c.inches, c.seconds), c.heard) << c.inches << " inches, " << c.seconds << " s";
        EXPECT_FALSE(egg.Selected());
    }
    EXPECT_EQ(At(2, 2), "Egg");

    // One frame 24 pixels to the side and then back again. The finger is lifted where it came
    // down, and that has to remain a tap.
    for (const float way : {0.f, 24.f, 0.f}) Finger(Pixel(rock) + Vec2{way, 0});
    Lift();
    EXPECT_EQ(Heard(), "tap Rock ") << "he trembles";
}

TEST_F(Hand, DragsAThingOntoItsKind) {
    PutRow("Egg", 3, 2, 2);
    DrawnObject& egg = Put("Egg", 0, 0);
    Settle();
    // Taken at its side, it hangs there and doesn't jump under the finger.
    Finger(Pixel(egg) + Vec2{25, 10});
    // Both ends of the way have the same offset of (25, 10), so the egg itself, and not the
    // finger, must arrive at the middle of the cell.
    Slide(Pixel(3, 2) + Vec2{25, 10});
    Frames(20);
    EXPECT_LT((egg.Position2D() - board->GetCell(3, 2)->Center()).Length(), 0.1f);
    // The partners are known while the egg still hangs on the finger. Together with it they are
    // the three that become a Chick.
    EXPECT_EQ(egg.MatchPartners().size(), 2u);
    Lift();
    Settle();
    EXPECT_EQ(Things(), "Chick 1");
}

// However fast the hand is, and wherever it has passed: what counts is where the finger left the screen.
TEST_F(Hand, AThingGoesWhereTheFingerLetGo) {
    struct Case {
        std::string what;
        std::vector<std::pair<int, int>> way; // a frame each; in the last one the finger is lifted
        std::string thing, after;
    };
    for (const Case& c :
         std::vector<Case>{{"on in the last frame", {{0, 1}, {1, 2}, {2, 3}}, "Egg", "Chick 1, House 1, Rock 4"},
                           {"in a single frame", {{0, 1}, {2, 3}}, "Egg", "Chick 1, House 1, Rock 4"},
                           {"past strangers into the sea",
                            {{0, 1}, {2, 1}, {3, 1}, {4, 1}, {5, 1}, {6, 1}, {7, 1}},
                            "Egg",
                            "Egg 3, House 1, Rock 4"},
                           {"half over the edge", {{4, 3}, {4, 2}, {5, 1}}, "House", "Egg 3, House 1, Rock 4"}}) {
        PutRow("Egg", 2, 3, 2);
        for (int x = 2; x < 6; ++x) Put("Rock", x, 1);
        DrawnObject &egg = Put("Egg", 0, 1), &house = Put("House", 4, 3);
        Settle();
        DrawnObject& held = c.thing == "Egg" ? egg : house;
        const MetaCell home = held.GetMetaCell();
        for (const auto& [x, y] : c.way) {
            input.TouchTo(0, Pixel(x, y));
            // Moves and lifts the finger before the frame runs, so the game sees both at once. The
            // last step is recognised by its column alone, so no earlier step of a way may be in
            // the same column.
            if (x == c.way.back().first) input.TouchEnd(0);
            Frames(1);
        }
        Settle();
        EXPECT_EQ(Things(), c.after) << c.what;
        // Only where no merge took place does the list begin with Egg. After a merge the egg in
        // hand is gone, and the reference to it must not be used.
        if (Things().starts_with("Egg")) EXPECT_EQ(held.GetMetaCell(), home) << c.what;
        for (const auto& object : DrawnObject::GetAllDrawnObjects()) object->DestroyDrawnObject_Immediate();
        Frames(1);
    }
}

TEST_F(Hand, OverTheEdgeALargeThingHangsStill) {
    DrawnObject& house = Put("House", 2, 2);
    Settle();
    Finger(Pixel(house));
    Slide(View::ToPixels(Board::MapGridToWorld({5.8f, 2.2f})));
    Frames(30);
    const WorldPoint place = house.Position2D();
    // The middle of a house of two by two cells lies on a corner of the grid. At (6, 2) it covers
    // columns 5 and 6, so half of it is over the sea, although the finger stands at (5.8, 2.2).
    EXPECT_EQ(place, Board::MapGridToWorld({6, 2}));
    EXPECT_GT(house.GetPicture()->tint.amount, 0); // red
    // Looks at each single frame, since a thing that jumps to and fro between two places could be
    // in the right one at the end.
    for (int i = 0; i < 60; ++i) {
        Frames(1);
        ASSERT_EQ(house.Position2D(), place);
    }
    Lift();
    Settle();
    EXPECT_EQ(house.GetMetaCell(), MetaCell(2, 2, 2, 2));
}

TEST_F(Hand, ASecondFingerHoldsTheThingAndDoesntGetIt) {
    DrawnObject& egg = Put("Egg", 1, 1);
    Settle();
    Finger(Pixel(egg));
    Slide(Pixel(3, 1));
    Frames(20);
    Finger(Pixel(5, 4), 1);
    Frames(5);
    EXPECT_TRUE(MasterObjectMover::IsDraggingObject());
    // The second finger is still down at this moment. The egg has to be put down below the first
    // one and must not pass to the other.
    Lift(0);
    Settle();
    EXPECT_FALSE(egg.Selected());
    EXPECT_EQ(At(3, 1), "Egg");
    EXPECT_EQ(Things(), "Egg 1");
}

TEST_F(Hand, APinchOverThingsMovesNone) {
    DrawnObject& egg = Put("Egg", 1, 1);
    Put("Stone", 3, 3);
    Settle();
    const PixelPoint left = Pixel(egg), right = Pixel(3, 3);
    Finger(left);
    Finger(right, 1);
    for (int i = 0; i < 10; ++i) {
        Finger(left + Vec2{-6.f * float(i), 0});
        Finger(right + Vec2{6.f * float(i), 0}, 1);
    }
    Lift(1);
    Lift(0);
    Settle();
    // The zoom shows that the pinch did reach the camera. Without this the silence checked next
    // could also mean that no touch arrived.
    EXPECT_LT(CameraManager::Zoom(), 7.5f);
    EXPECT_EQ(Heard(), "");
    EXPECT_EQ(At(1, 1), "Egg");
    EXPECT_EQ(At(3, 3), "Stone");

    // The finger that is lifted last taps, holds and moves nothing either.
    WidgetRoot::OnScreen("screen", 0); // it knows where fingers came from
    for (const int first : {0, 1}) {
        Finger(Pixel(1, 1));
        for (int i = 0; i < 10; ++i) Finger(Pixel(3, 3) + Vec2{-6.f * float(i), 0}, 1);
        Finger(Pixel(3, 3), 1);
        // The finger that stays is tried in two ways. In the first round finger 1 rests on the
        // stone long enough for a hold, and in the second finger 0 slides on to another cell.
        // Neither may have any effect, because both fingers belonged to a pinch.
        Lift(first);
        if (first == 0)
            Frames(32);
        else
            Finger(Pixel(2, 2));
        Lift(1 - first);
        Settle();
        EXPECT_EQ(Heard(), "") << first;
        EXPECT_EQ(At(1, 1), "Egg") << first;
    }

    const PixelPoint fog = Pixel(7, 2);
    Finger(fog); // rests there
    // Only the second finger moves, from 100 pixels beside the first to 46. The one on the fog has
    // not stirred and would be a tap by itself, so it is the pinch that must silence it.
    for (int i = 0; i < 10; ++i) Finger(fog + Vec2{-100 + 6.f * float(i), 0}, 1);
    Lift(1);
    Lift(0);
    EXPECT_EQ(Heard(), "");
}

TEST_F(Hand, AThumbThatTapsMeanwhileStopsNoDrag) {
    Put("Egg", 1, 1);
    Put("Stone", 4, 3);
    Settle();
    WidgetRoot::OnScreen("screen", 0);
    const PixelPoint egg = Pixel(1, 1);
    Finger(Pixel(4, 3));
    for (int i = 0; i < 5; ++i) Finger(egg + Vec2{3.f * float(i), 0}, 1);
    // With the thumb gone, finger 1 is the first touch in the list, which Slide needs in order to
    // start from it.
    Lift(0);
    Slide(Pixel(3, 1), 1);
    Frames(5);
    Lift(1);
    Settle();
    EXPECT_EQ(At(3, 1), "Egg");
}

TEST_F(Hand, MovesTheViewAlongTheEdgesAndWhereNothingCanBeTaken) {
    DrawnObject& egg = Put("Egg", 2, 2);
    DrawnObject& rock = Put("Rock", 4, 2);
    Settle();
    const auto moves = [&](PixelPoint from) {
        const WorldPoint before = CameraManager::Position();
        Finger(from);
        Slide(from + Vec2{0, 60});
        // Measured at the far end of the way, before the finger goes back. It returns to its start
        // so that lifting it there could be mistaken for a tap, which is ruled out below.
        const bool moved = (CameraManager::Position() - before).Length() > 0.1f;
        Slide(from);
        Lift();
        Settle();
        EXPECT_THAT(Heard(), testing::Not(testing::HasSubstr("tap"))) << "he only looked there";
        // Puts the view back, since the pixels for the next call are worked out from it.
        CameraManager::SetPosition(before);
        return moved;
    };
    EXPECT_FALSE(moves(Pixel(egg)));
    EXPECT_TRUE(moves(Pixel(rock)));
    EXPECT_TRUE(moves(Pixel(0, 4)));
    // Bounds this wide keep the camera from being stopped before the egg is at the edge of the
    // screen.
    CameraManager::Instance().bounds = {{}, {1000, 1000}};
    CameraManager::SetPosition(egg.Position2D() +
                               Vec2{View::ToWorld(PixelPoint(620, 0)) - View::ToWorld(PixelPoint())});
    // The camera stands 620 pixels to the right of the egg, which therefore appears 20 pixels from
    // the left edge of a screen 1280 wide. Taken up there, it takes the view along, unlike in the
    // middle.
    EXPECT_TRUE(moves(Pixel(egg)));
}

// What is taken up at the edge may be meant for its neighbour.
TEST_F(Hand, TakesTheViewAlongFromAnEdgeOnlyWhenThatIsMeant) {
    DrawnObject& egg = Put("Egg", 1, 0);
    Settle();
    CameraManager& camera = CameraManager::Instance();
    camera.bounds = {{}, {1000, 1000}};
    struct Case {
        const char* what;
        float from; // pixels above the lower edge
        std::vector<Vec2> way;
        int rests; // frames
        bool moves;
    };
    // At the lower edge the view waits. After 20 frames near it nothing has moved, after 40 it
    // has. Whoever leads the thing 120 pixels away from the edge and back has shown that he means
    // it, and then 5 frames are enough.
    for (const Case& c : std::vector<Case>{{"beside it", 45, {{80, 0}}, 20, false},
                                           {"held there", 45, {{80, 0}}, 40, true},
                                           {"below it", 100, {{0, -70}}, 20, false},
                                           {"away and back", 45, {{0, 120}, {0, -120}}, 5, true}}) {
        camera.SetPosition(egg.Position2D());
        // Moves the camera by the distance between where the egg is seen and where it should be
        // seen, turned from pixels into units. Then the egg lies in the middle of the width, as
        // many pixels above the lower edge as the case says.
        camera.SetPosition(egg.Position2D() + (Pixel(egg) - PixelPoint(640, c.from)) * (1 / View::PixelsPerUnit()));
        Frames(3);
        const WorldPoint before = camera.Position();
        Finger(Pixel(egg));
        for (const Vec2 step : c.way) Slide(input.touches[0].position + step);
        Frames(c.rests);
        EXPECT_EQ((camera.Position() - before).Length() > 0.05f, c.moves) << c.what;
        Lift();
        Settle();
    }
}

// A chest is opened by one tap too many, and its neighbours by one each.
TEST_F(Hand, TapsNeighboursInAHurryButNothingThatComesOut) {
    // A tenth of an inch is now 200 pixels, so distance alone can't tell the neighbours apart.
    Screen::Instance().dpi = 2000; // all of them lie within a tenth of an inch
    PutRow("Egg", 1, 2, 3);
    DrawnObject::OnTapped->Connect([](DrawnObject& o) {
        if (o.GetPrefabName() == "Egg") o.DestroyAndReplaceWith("Stone");
    });
    const auto tap = [&](int x) {
        Finger(Pixel(x, 2));
        Lift();
    };
    // Five taps, but only three are heard. The second one on column 1 and the second one on column
    // 3 meet the stone that has just come out of the egg and are dropped, while each neighbour
    // still answers to its first.
    for (const int x : {1, 1, 2, 3, 3}) tap(x);
    EXPECT_EQ(Heard(), "tap Egg tap Egg tap Egg ");
    // Each tap takes four frames, so these twenty last 80. Somewhere on the way the stone has to
    // begin to answer again.
    for (int i = 0; i < 20; ++i) tap(3);
    EXPECT_NE(Heard(), "") << "he goes on, so he means it";
}

TEST_F(Hand, AFingerThatCameDownUnderAPanelTakesNothing) {
    DrawnObject& egg = Put("Egg", 2, 2);
    Settle();
    Game::Pause(PauseCause::Panel, egg);
    Finger(Pixel(egg));
    // The finger is still down when the game goes on. It belongs to the time of the panel and
    // takes nothing, and only a new touch does.
    Game::Resume(PauseCause::Panel, egg);
    Frames(5);
    EXPECT_FALSE(egg.Selected());
    Lift();
    Finger(Pixel(egg));
    EXPECT_TRUE(egg.Selected());
}

TEST_F(Hand, LeavesWhatLiesUnderAWidgetAlone) {
    DrawnObject& egg = Put("Egg", 1, 1);
    DrawnObject& stone = Put("Stone", 4, 1);
    Settle();
    WidgetRoot& root = WidgetRoot::OnScreen("Root", 0);
    const UIPoint at = Screen::ToUI(Pixel(stone));
    Widget::Make<TouchArea>(root.GetObject(), "Button", Rect(at * (Screen::UIHeight / 2), {100, 100}));
    Finger(Pixel(stone));
    EXPECT_FALSE(stone.Selected());
    // Nor is it taken when the finger slides off the button.
    Slide(Pixel(egg));
    // What counts is where the finger came down. It began on the button, so the egg it now passes
    // over stays where it is.
    EXPECT_FALSE(egg.Selected());
    Lift();

    // What the hand has taken up goes on below the button, and is let go there.
    input.mouse = Pixel(egg);
    input.MouseButton(true);
    // One frame with the button down lets the hand take up the egg before the pointer moves on.
    Frames(1);
    input.mouse = Pixel(2, 1);
    Frames(20);
    input.mouse = Pixel(stone);
    Frames(2);
    input.MouseButton(false);
    Settle();
    EXPECT_FALSE(egg.Selected());
    EXPECT_EQ(At(2, 1), "");
    // The release happens over the button, yet the egg goes to the cell below it, where the stone
    // had been.
    EXPECT_EQ(At(4, 1), "Egg");
}

// The thing hangs on the finger everywhere, and turns red where the lesson doesn't want it.
TEST_F(Hand, ALessonShowsWhereAThingMayGo) {
    DrawnObject& egg = Put("Egg", 1, 1);
    Settle();
    GuideGate::IsTutoring.Answer([] { return true; });
    GuideGate::MayDrop.Answer([](const Cell& cell) { return cell.XIndex() == 4; });
    const auto red = [&] { return egg.GetPicture()->tint.amount > 0; };
    Finger(Pixel(egg));
    Slide(Pixel(4, 1));
    Frames(5);
    EXPECT_FALSE(red());
    // One place is land the lesson refuses, the other lies outside the board. In both the egg has
    // to stay within a pixel of the finger instead of being held back.
    for (const PixelPoint elsewhere : {Pixel(2, 3), Pixel(-2, 1)}) {
        Slide(elsewhere);
        Frames(5);
        EXPECT_LT((Pixel(egg) - elsewhere).Length(), 1);
    }
    Slide(Pixel(2, 3));
    EXPECT_TRUE(red());
    Lift();
    Settle();
    EXPECT_EQ(Things(), "Egg 1");
    EXPECT_EQ(At(2, 3), "");
    // With dragging forbidden altogether the egg must not move at all, which is why the positions
    // are compared exactly.
    GuideGate::MayDrag.Answer([] { return false; });
    const WorldPoint before = egg.Position2D();
    Finger(Pixel(egg));
    Slide(Pixel(4, 3));
    EXPECT_EQ(egg.Position2D(), before);
}

TEST_F(Hand, DropsIntoABasketOnTheScreen) {
    DrawnObject &egg = Put("Egg", 1, 1), &stone = Put("Stone", 2, 1);
    Settle();
    const PixelPoint basket = Pixel(4, 3);
    Widget::Make<TouchArea>(WidgetRoot::OnScreen("Root", 0).GetObject(), "Basket",
                            Rect(Screen::ToUI(basket) * (Screen::UIHeight / 2), {100, 100}));
    // The basket takes only eggs, and only while the finger is within 50 pixels of its middle. The
    // stone is led to the same spot first and must neither be reported nor vanish.
    MasterObjectMover::IsOverBasket.Answer([=](const DrawnObject& object) {
        return object.GetPrefabName() == "Egg" && (InputManager::MouseFingerPosition() - basket).Length() < 50;
    });
    MasterObjectMover::OnDroppedIntoBasket->Connect([this](DrawnObject& o) { heard += "basket " + o.GetPrefabName(); });
    for (DrawnObject* object : {&stone, &egg}) {
        Finger(Pixel(*object));
        Slide(basket);
        Lift();
        Settle();
    }
    EXPECT_EQ(Heard(), "basket Egg");
    EXPECT_EQ(Things(), "Stone 1");
    // What it doesn't take has no place below it, and goes back.
    MasterObjectMover::IsSeenOverBasket.Answer(
        [&](const DrawnObject&) { return (InputManager::MouseFingerPosition() - basket).Length() < 50; });
    DrawnObject& other = Put("Stone", 1, 3);
    const WorldPoint home = other.Position2D();
    Finger(Pixel(other));
    Slide(basket);
    // This second question only asks whether the finger is over the basket, not whether the basket
    // takes the thing. A stone let go there then returns to its old cell instead of falling on the
    // one behind the basket.
    EXPECT_TRUE(MasterObjectMover::IsDraggingOverBasket());
    Lift();
    Settle();
    EXPECT_EQ(other.Position2D(), home);
}

TEST_F(Hand, TouchesOnlyWhatAnswers) {
    DrawnObject& egg = Put("Egg", 2, 2);
    Put("Stone", 3, 2);
    Settle();
    // Stone, land and fog are touched before the egg, and none of them is heard, so the answer
    // holds for the ground as well as for things.
    MasterObjectMover::MayTouch.Answer([&](const DrawnObject* thing) { return thing == &egg; });
    for (const PixelPoint at : {Pixel(3, 2), Pixel(0, 4), Pixel(7, 2), Pixel(2, 2)}) {
        Finger(at);
        Lift();
    }
    EXPECT_EQ(Heard(), "tap Egg ");
    // The view moves from all else.
    const WorldPoint before = CameraManager::Position();
    Finger(Pixel(3, 2));
    Slide(Pixel(3, 2) + Vec2{60, 0});
    Lift();
    // A thing that doesn't answer behaves like bare land, and dragging on it moves the view.
    EXPECT_FALSE(CameraManager::Position() == before);
    EXPECT_EQ(At(3, 2), "Stone");
}

TEST_F(Hand, SwapsOrMergesByTwoTapsIfThatIsWished) {
    *MasterObjectMover::AllowTapTapToSwapObjects = true;
    DrawnObject &egg = Put("Egg", 0, 0), &stone = Put("Stone", 4, 4);
    Settle();
    const auto tap = [&](PixelPoint at) {
        Frames(40);
        Finger(at);
        Lift();
        Settle();
    };
    tap(Pixel(egg));
    EXPECT_EQ(Heard(), "tap Egg ");
    tap(Pixel(stone));
    // The second tap is used up by the swap and is not reported as a tap on the stone.
    EXPECT_EQ(Heard(), "");
    EXPECT_EQ(At(4, 4) + At(0, 0), "EggStone");
    PutRow("Egg", 2, 1, 2);
    tap(Pixel(egg));
    // The first egg, now at (4, 4), is tapped and then one of the two in row 1. As they are of the
    // same kind, the tap merges all three instead of swapping two.
    tap(Pixel(2, 1));
    Frames(120);
    EXPECT_EQ(DrawnObject::GetDefObject("Egg").size(), 0u) << Things();
}

TEST_F(Hand, LetsGoOfWhatIsNoLongerThere) {
    DrawnObject& egg = Put("Egg", 2, 2);
    Settle();
    Finger(Pixel(egg));
    Slide(Pixel(4, 4));
    // Destroyed while the finger still holds it. The mover has to forget it by itself, since no
    // lifting follows.
    egg.DestroyDrawnObject(DeathReasonID::Clear);
    Frames(5);
    EXPECT_FALSE(MasterObjectMover::Instance().ActiveObject());
    EXPECT_EQ(Errors(), "");
}

TEST_F(Hand, TheViewFollowsAThingUntilItIsGone) {
    CameraManager& camera = CameraManager::Instance();
    DrawnObject& egg = Put("Egg", 1, 1);
    Settle();
    camera.SetFollowTarget(egg, true);
    Frames(120);
    EXPECT_EQ(camera.CurrentState(), CameraStateID::Follow);
    Finger(Pixel(egg)); // whoever takes something up wants to look at that
    EXPECT_EQ(camera.CurrentState(), CameraStateID::Idle);
    Lift();
    Settle(); // a tap squashes it for a moment
    camera.SetFollowTarget(egg, false);
    Frames(1);
    const WorldPoint before = camera.Position();
    egg.SetRootPosition(egg.Position2D() + Vec2{1, 0.5f});
    Frames(1);
    // A single frame must be enough for the view to move by exactly as much as the egg did. The
    // lag allowed is only that of rounding.
    EXPECT_LT((camera.Position() - before - Vec2{1, 0.5f}).Length(), 1e-3f);

    // A tremor leaves it where it was.
    float strongest = 0;
    Tween::ShakeCamera_VerticalImpact();
    for (int i = 0; i < 60; ++i) {
        Frames(1);
        // The tremor is read apart from the position of the camera. It has to be felt here, while
        // the position checked below is still the one from before it.
        strongest = std::max(strongest, std::abs(Tween::CameraShake().y));
    }
    EXPECT_GT(strongest, 0.01f);
    egg.DestroyDrawnObject(DeathReasonID::Clear);
    Frames(3);
    // With its target gone the view stops following and stays where it last was.
    EXPECT_EQ(camera.CurrentState(), CameraStateID::Idle);
    EXPECT_LT((camera.Position() - before - Vec2{1, 0.5f}).Length(), 1e-3f);
}

// Somebody sends it elsewhere in the moment in which a thing is taken up.
TEST_F(Hand, ViewStaysWhereAThingIsHeld) {
    DrawnObject& egg = Put("Egg", 2, 2);
    Settle();
    int arrived = 0;
    CameraManager& camera = CameraManager::Instance();
    camera.SwoopTo(camera.Position() + Vec2{2, 1}, [&] { ++arrived; });
    Frames(5);
    Finger(Pixel(egg));
    Frames(1);
    const WorldPoint held = camera.Position();
    Frames(30);
    EXPECT_EQ(camera.Position(), held);
    // The glide was cut short by the touch, yet its callback has run once, so nobody waits for it
    // in vain.
    EXPECT_EQ(arrived, 1);
    Slide(Pixel(4, 2));
    Lift();
    Settle();
    EXPECT_EQ(At(4, 2), "Egg");
}

// A finger finds the thing in front where pictures lie over each other, and a small one also beside its picture.
TEST_F(Hand, FindsWhatLiesUnderTheFinger) {
    DrawnObject &back = Put("Egg", 2, 3), &front = Put("Stone", 1, 2);
    Settle();
    const auto at = [](WorldPoint point) {
        const Ref<DrawnObject> found = InputManager::GetObjectUnderScreenPoint(View::ToPixels(point));
        return found ? found->GetPrefabName() : "";
    };
    EXPECT_EQ(at(back.Position2D() + Vec2{0, 0.4f}), "Egg");
    EXPECT_EQ(at(front.Position2D()), "Stone");
    // The stone is still found 0.7 units beside its middle, but no longer at 1.1.
    EXPECT_EQ(at(front.Position2D() + Vec2{0.7f, -0.2f}), "Stone");
    EXPECT_EQ(at(front.Position2D() + Vec2{1.1f, -0.2f}), "");
    front.SetRootPosition(back.Position2D() + Vec2{0, -0.1f});
    // Works out the depth anew after the stone was set down by hand. It lies a little lower than
    // the egg and so comes in front of it.
    front.UpdateZ(true);
    EXPECT_EQ(at(back.Position2D() + Vec2{0, 0.5f}), "Stone");
    EXPECT_EQ(at(back.Position2D()), "Stone");
    // On land that can't be reached yet it keeps nothing from the finger.
    board->LoadCellDuringGameplay_SetIsolated(1, 2);
    // The stone still belongs to cell (1, 2), though its picture was moved over the egg. With that
    // cell cut off, the egg wins where both could be meant, and half a unit higher the stone is
    // still found.
    EXPECT_EQ(at(back.Position2D()), "Egg");
    EXPECT_EQ(at(back.Position2D() + Vec2{0, 0.5f}), "Stone");

    // A lesson points at cells.
    GuideGate::IsTutoring.Answer([] { return true; });
    Finger(View::ToPixels(back.Position2D()));
    EXPECT_TRUE(back.Selected());
}
} // namespace
