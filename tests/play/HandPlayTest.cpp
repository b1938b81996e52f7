/*
 * Plays the moves of fingers on a board, once without a window and once in one, and demands that
 * both leave the same objects. Hands gives touches straight to Input, while HandsOnAWindow sends
 * them as SDL events and draws, so each move is written once against the base. The moves run in a
 * fixed order on one board and end with the check that nothing is held, selected or still moving.
 * Two more tests look at a joker let go while the view slides, and at a second finger that stays
 * down.
 */
#include "board/Board.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "board/MasterObjectMover.h"
#include "bubbles/Component_WorldUIMatchChain.h"
#include "engine/Screen.h"
#include "engine/SdlCanvas.h"
#include "engine/widgets/Touches.h"
#include "engine/Window.h"
#include "game/GameLoop.h"
#include "play/driver/GamePlay.h"
#include <SDL2/SDL.h>

namespace {
// Fingers on a screen, sixty times a second.
struct Hands {
    GamePlay& play;
    explicit Hands(GamePlay& play) : play(play) {}
    virtual ~Hands() = default;
    virtual void To(int finger, PixelPoint at) { Input::Instance().TouchTo(finger, at); }
    virtual void Up(int finger) { Input::Instance().TouchEnd(finger); }
    virtual void Frame() { play.Frames(1); }

    void Frames(int count) {
        for (int i = 0; i < count; ++i) Frame();
    }
    // Puts no finger down at the start: the first step is already 1/frames of the way, so the
    // caller touches there before. The last step lands on the goal.
    void Slide(int finger, PixelPoint from, PixelPoint to, int frames = 15) {
        for (int i = 1; i <= frames; ++i) {
            To(finger, from + (to - from) * (float(i) / float(frames)));
            Frame();
        }
    }
};

// The same in a window: its own messages, and everything is drawn.
struct HandsOnAWindow : Hands {
    using Hands::Hands;
    static constexpr int Width = 1024, Height = 576; // no larger than the screen that isn't there
    Window window{"Test", Width, Height};
    // Keeps a pointer to the window, which therefore has to stand before it: members are built in
    // this order and destroyed in reverse.
    SdlCanvas canvas{Width, Height, std::bind_front(&Window::Put, &window)};
    // Where each finger that is down was last. Having an entry is also what makes the next touch a
    // motion.
    std::map<int, PixelPoint> fingers;

    void Tell(Uint32 type, int finger) {
        SDL_Event event{};
        event.type = type;
        event.tfinger.fingerId = finger;
        event.tfinger.x = fingers[finger].x / Width;
        // SDL wants shares from 0 to 1, with y growing downwards, while y grows upwards here: 144
        // of 576 becomes 0.75.
        event.tfinger.y = 1 - fingers[finger].y / Height;
        SDL_PushEvent(&event);
    }
    void To(int finger, PixelPoint at) override {
        // Asked before the place is stored, because storing it makes the entry, and then no touch
        // would ever begin.
        const bool isNew = !fingers.contains(finger);
        fingers[finger] = at;
        Tell(isNew ? SDL_FINGERDOWN : SDL_FINGERMOTION, finger);
    }
    void Up(int finger) override {
        // Tell() reads the place from the map, so the entry goes afterwards. Erased first, it
        // would be made again by the reading, and the next touch of this finger would pass for a
        // motion.
        Tell(SDL_FINGERUP, finger);
        fingers.erase(finger);
    }
    void Frame() override {
        // A machine that is busy draws less often, but the fingers do the same.
        bool done = false;
        const Window::Calls calls{[&] {
                                      // The window may ask for more than one step in a frame. Only
                                      // the first is taken, so a frame moves the game as far as it
                                      // does without a window.
                                      if (!std::exchange(done, true)) play.Frames(1);
                                  },
                                  [this](bool lost) {
                                      GameLoop::Draw(canvas);
                                      return canvas.Show(lost);
                                  },
                                  [](bool) {}};
        window.Frame(calls);
    }
};

PixelPoint At(float x, float y) {
    return View::ToPixels(Board::MapGridToWorld({x + 0.5f, y + 0.5f}));
}
bool ShowsChain() {
    return !WorldBubble::All<Component_WorldUIMatchChain>(Board::InWorldNearUI()).empty();
}
void ExpectEmptyHands(Hands& hands, const char* after) {
    // Gives whatever was let go most of a second, at sixty frames each, to come to rest.
    hands.Frames(50);
    EXPECT_EQ(MasterObjectMover::Instance().State(), ObjectMovementStateID::None) << after;
    EXPECT_FALSE(MasterObjectMover::Instance().ActiveObject()) << after;
    EXPECT_EQ(CameraManager::Instance().CurrentState(), CameraStateID::Idle) << after;
    for (const auto& thing : DrawnObject::GetAllDrawnObjects()) {
        EXPECT_FALSE(thing->Selected()) << after << ": " << thing->ToString();
        EXPECT_TRUE(thing->Idle()) << after << ": " << thing->ToString();
    }
}

// ---- What fingers do to the board: a thing that merges lies on 31,5, its kind on 26,5, and one that doesn't on 30,5.

void LookAgain(Hands& hands) {
    // At() goes by the view of the moment, which earlier moves have shifted and zoomed. A move
    // that needs its cells at known places on the screen starts from here.
    CameraManager::SetPosition(Board::MapGridToWorld({29, 6}));
    CameraManager::SetZoom(7);
    hands.Frames(1);
}
PixelPoint MiddleOfScreen() {
    return {float(Screen::Instance().width) / 2, float(Screen::Instance().height) / 2};
}

void Tap(Hands& hands) {
    hands.To(1, At(31, 5));
    hands.Frame();
    EXPECT_TRUE(MasterObjectMover::Instance().ActiveObject()) << "in the same frame";
    hands.Frames(3);
    hands.Up(1);
    ExpectEmptyHands(hands, "a tap");
}
void Hold(Hands& hands) {
    hands.To(1, At(31, 5));
    hands.Frames(50);
    EXPECT_TRUE(ShowsChain());
    hands.Up(1);
    ExpectEmptyHands(hands, "a hold");
}
// So fast that the chain is still there, and the finger below it.
void DragAfterHold(Hands& hands) {
    hands.To(1, At(31, 5));
    hands.Frames(50);
    std::optional<PixelPoint> covered;
    // Looks through 8 by 7 cells and keeps the last one under the chain. If there were none, the
    // drag would begin on open land and prove nothing about the chain, hence the throw.
    for (float x = 26; x < 34; ++x)
        for (float y = 3; y < 10; ++y)
            if (Touches::Covers(At(x, y))) covered = At(x, y);
    if (!covered) throw std::logic_error("the chain covers nothing");
    hands.To(1, *covered);
    hands.Frames(3);
    EXPECT_TRUE(MasterObjectMover::IsDraggingObject());
    hands.Slide(1, *covered, At(31, 5));
    hands.Frames(5);
    hands.Up(1);
    ExpectEmptyHands(hands, "a drag after a hold");
}
void DragOntoItsKind(Hands& hands) {
    hands.To(1, At(31, 5));
    hands.Frames(2);
    hands.Slide(1, At(31, 5), At(26, 5));
    hands.Frames(5);
    hands.Up(1);
    ExpectEmptyHands(hands, "a drag");
    // The PR_A1 from 31,5 joined those on 26,5 and 27,5, and the three became one.
    EXPECT_EQ(hands.play.At(26, 5), "PR_A2");
}
// The land comes along.
void DragToTheEdge(Hands& hands) {
    const WorldPoint seen = CameraManager::Position();
    // Ten pixels from the right edge: 1014 on a screen 1024 wide.
    const PixelPoint middle = MiddleOfScreen(), edge{middle.x * 2 - 10, middle.y};
    hands.To(1, At(30, 5));
    hands.Frames(2);
    hands.Slide(1, At(30, 5), edge);
    hands.Frames(40);
    EXPECT_GT(CameraManager::Position().x, seen.x + 1);
    // Goes back by way of the middle, so that the view no longer slides when At(30, 5) is worked
    // out for the second part. The cell is at another pixel than before.
    hands.Slide(1, edge, middle);
    hands.Slide(1, middle, At(30, 5));
    hands.Frames(5);
    hands.Up(1);
    ExpectEmptyHands(hands, "a drag to the edge");
    EXPECT_EQ(hands.play.At(30, 5), "PR_B1");
}
// One of the two fingers lies on a thing.
void Pinch(Hands& hands) {
    LookAgain(hands);
    const PixelPoint left = At(30, 5), right = left + Vec2{200, 100};
    // The land below the point halfway between the fingers. Both move apart by equal steps, so
    // this pixel stays the same and the land below it has to stay too.
    const WorldPoint held = View::ToWorld(left + (right - left) * 0.5f);
    hands.To(1, left);
    hands.To(2, right);
    hands.Frames(3);
    // Twenty steps widen the distance from 200, 100 to 360, 180, which is 1.8 times as far. The
    // zoom starts at 7 and has to fall below 6.5.
    for (int i = 1; i <= 20; ++i) {
        hands.To(1, left + Vec2{-4, -2} * float(i));
        hands.To(2, right + Vec2{4, 2} * float(i));
        hands.Frame();
    }
    hands.Frames(5);
    EXPECT_LT(CameraManager::Zoom(), 6.5f);
    EXPECT_LT((View::ToWorld(left + (right - left) * 0.5f) - held).Length(), 0.05f);
    hands.Up(2);
    hands.Frame();
    hands.Up(1);
    ExpectEmptyHands(hands, "a pinch");
    EXPECT_EQ(hands.play.At(30, 5), "PR_B1");
}
// The second finger comes when the first has moved a thing already.
void PinchLate(Hands& hands) {
    LookAgain(hands);
    hands.To(1, At(30, 5));
    hands.Frames(1);
    // The thing is already in the air on its way to 31,5, yet after the pinch it has to lie on
    // 30,5 again.
    hands.Slide(1, At(30, 5), At(31, 5), 5);
    EXPECT_TRUE(MasterObjectMover::IsDraggingObject());
    hands.To(2, At(26, 5));
    hands.Frames(2);
    hands.Slide(2, At(26, 5), At(27, 6));
    hands.Up(2);
    hands.Frames(3);
    hands.Up(1);
    ExpectEmptyHands(hands, "a late pinch");
    EXPECT_EQ(hands.play.At(30, 5), "PR_B1");
}
// A second finger comes and goes meanwhile.
void DragWithAnotherFinger(Hands& hands) {
    LookAgain(hands);
    hands.To(1, At(30, 5));
    hands.Frames(2);
    hands.Slide(1, At(30, 5), At(31, 5));
    hands.To(2, At(26, 5));
    // Unlike in PinchLate, the second finger stays where it was put. The drag then counts, and the
    // PR_A2 below that finger must not be taken along.
    hands.Frames(10);
    hands.Up(2);
    hands.Frames(5);
    hands.Up(1);
    ExpectEmptyHands(hands, "a second finger");
    EXPECT_EQ(hands.play.At(31, 5), "PR_B1");
    EXPECT_EQ(hands.play.At(26, 5), "PR_A2");
}
void LetGoBesideTheWindow(Hands& hands) {
    hands.To(1, At(31, 5));
    hands.Frames(2);
    // Ends 60 pixels to the left of the screen. Where the thing comes down is left open; only that
    // it isn't lost is checked.
    hands.Slide(1, At(31, 5), {-60, MiddleOfScreen().y + 40});
    hands.Up(1);
    ExpectEmptyHands(hands, "a release outside");
    EXPECT_EQ(DrawnObject::GetDefObject("PR_B1").size(), 1u);
    DrawnObject::DestroyDrawnObjectListsElement("PR_B1", DeathReasonID::Clear); // a pixel decides where it lies
}
// Somebody takes away what the finger holds.
void LoseWhatIsHeld(Hands& hands) {
    // The move before cleared away the PR_B1, so this one brings its own.
    hands.play.Set("PR_B1", "27,5");
    LookAgain(hands);
    hands.To(1, At(27, 5));
    hands.Frames(2);
    hands.Slide(1, At(27, 5), At(29, 6));
    MasterObjectMover::Instance().ActiveObject()->DestroyDrawnObject(DeathReasonID::Clear);
    hands.Slide(1, At(29, 6), At(26, 5)); // it takes up nothing else
    EXPECT_FALSE(MasterObjectMover::Instance().ActiveObject());
    hands.Up(1);
    ExpectEmptyHands(hands, "a thing that vanished");
}

// All of it, one after the other. Gives what stands there in the end.
std::string PlayWith(Hands& hands) {
    for (const char* cell : {"26,5", "27,5", "31,5"}) hands.play.Set("PR_A1", cell);
    hands.play.Set("PR_B1", "30,5");
    LookAgain(hands);
    hands.Frames(30);
    // The order matters. The first three need the PR_A1 on 31,5, which DragOntoItsKind then uses
    // up, leaving the PR_A2 that DragWithAnotherFinger looks for. That one lays the PR_B1 on 31,5,
    // where LetGoBesideTheWindow takes it.
    for (void (*const move)(Hands&) : {Tap, Hold, DragAfterHold, DragOntoItsKind, DragToTheEdge, Pinch, PinchLate,
                                       DragWithAnotherFinger, LetGoBesideTheWindow, LoseWhatIsHeld})
        move(hands);
    return hands.play.State("objects").ToText();
}
} // namespace

TEST(HandPlay, FingersLeaveTheSameBoardInAWindowAndWithoutOne) {
    std::string headless, shown;
    {
        GamePlay play;
        play.Boot();
        // The same size as the window has, so that At() gives the same pixels in both runs.
        play.SetScreen(HandsOnAWindow::Width, HandsOnAWindow::Height);
        Hands hands(play);
        headless = PlayWith(hands);
    }
    // Has to be set before the window is made. SDL's dummy driver needs no display.
    SDL_setenv("SDL_VIDEODRIVER", "dummy", 1);
    {
        GamePlay play;
        play.Boot();
        HandsOnAWindow hands(play);
        shown = PlayWith(hands);
    }
    EXPECT_EQ(headless, shown);
}

// At the edge of the screen the view slides on below a finger that rests: what it brings there wasn't chosen.
TEST(HandPlay, AJokerIsUsedUpOnlyWhereTheFingerBroughtIt) {
    GamePlay play;
    play.Boot();
    play.Set("Boost_CR", "26,5");
    const Board& board = *Board::Current();
    // Sows every empty living cell to the right of column 28, so that the sliding view brings
    // seeds below the finger.
    for (const Ref<Cell>& cell : board.EmptyLivingCells())
        if (cell->XIndex() > 28)
            play.Set("PR_B1", std::to_string(cell->XIndex()) + "," + std::to_string(cell->YIndex()));
    const std::size_t seeds = DrawnObject::GetDefObject("PR_B1").size();
    ASSERT_GT(seeds, 4u);
    const auto isOverSeeds = [] {
        const Ref<DrawnObject> held = MasterObjectMover::Instance().ActiveObject();
        // Null when nothing is held or the target has no anchor, and the seed is then not looked
        // for.
        const Ref<Cell> below = held ? held->TargetMetaCell().Anchor() : nullptr;
        return below && below->Occupant() && below->Occupant()->GetPrefabName() == "PR_B1";
    };
    CameraManager::SetZoom(4.8f);
    // Six units to the left of the joker, which puts it to the right of the middle.
    CameraManager::SetPosition(Board::MapGridToWorld({26.5f, 5.5f}) + Vec2{-6, 0});
    Hands hands(play);
    hands.Frames(5);
    const PixelPoint joker = At(26, 5), edge{float(Screen::Instance().width) - 5, joker.y};
    hands.To(1, joker);
    hands.Frames(2);
    hands.Slide(1, joker, edge);
    // The finger rests now, so only the view can bring a seed below it. It gets 300 frames, five
    // seconds at sixty each.
    for (int i = 0; i < 300 && !isOverSeeds(); ++i) hands.Frame();
    ASSERT_TRUE(isOverSeeds());
    hands.Frames(10);
    hands.Up(1);
    ExpectEmptyHands(hands, "a release while the view slides");
    ASSERT_EQ(DrawnObject::GetDefObject("Boost_CR").size(), 1u);
    EXPECT_EQ(DrawnObject::GetDefObject("PR_B1").size(), seeds);

    // Both places are read from the board, because the release may have left the joker on another
    // cell. Dragged onto a seed by the finger itself, it is used up, which shows that the seeds do
    // take it.
    const MetaCell place = DrawnObject::GetDefObject("Boost_CR").front()->GetMetaCell();
    const MetaCell seed = DrawnObject::GetDefObject("PR_B1").front()->GetMetaCell();
    play.DragCell(place.X(), place.Y(), seed.X(), seed.Y());
    play.Wait(2);
    EXPECT_TRUE(DrawnObject::GetDefObject("Boost_CR").empty());
}

// A second finger rests on the bar above while the first one lays the thing down.
TEST(HandPlay, AnotherFingerKeepsNothingInTheAir) {
    GamePlay play;
    play.Boot();
    play.Set("PR_C2", "26,5");
    play.Set("look", "26,5");
    play.Wait(1);
    const auto cell = [](int x, int y) {
        return View::ToPixels(Board::MapGridToWorld({float(x) + 0.5f, float(y) + 0.5f}));
    };
    Hands hands(play);
    hands.To(0, cell(26, 5));
    play.Frames(3);
    hands.Slide(0, cell(26, 5), cell(28, 5));
    const auto bar = WidgetRoot::Find("btn_Coin_Add");
    ASSERT_TRUE(bar);
    hands.To(1, bar->centre);
    play.Frames(3);
    // The first finger leaves while the second is still down. The second is lifted only after the
    // checks, so the thing cannot have been laid down merely because the last finger went.
    hands.Up(0);
    play.Wait(1);
    EXPECT_FALSE(MasterObjectMover::IsDraggingObject());
    EXPECT_EQ(play.At(28, 5), "PR_C2");
    hands.Up(1);
    play.Frames(3);
}
