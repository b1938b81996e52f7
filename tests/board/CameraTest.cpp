/*
 * Plays fingers, mouse wheel and scripted moves to the camera and compares its position and zoom
 * with what should come of them. Touches are only written into the shared Input, and the game
 * answers them when Frames runs, so the helpers that drag and lift run frames themselves. Before
 * each test SetUp puts bounds, view centre and view size back to fixed values, on which the
 * numbers in the tests rest.
 */
#include "board/LatePart.h"
#include "board/SmallBoard.h"
#include "Frames.h"

namespace {
struct CameraTest : testing::Test {
    // Members are built in the order in which they are declared, so the run exists before the two
    // references below ask for their singletons.
    GameRun run;
    CameraManager& camera = CameraManager::Instance();
    Input& input = Input::Instance();

    void SetUp() override {
        LatePart::Begin();
        camera.bounds = {{0, 0}, {10, 5}};
        View::Instance().centre = {0, 0};
        View::Instance().size = 7;
        Frames(1);
    }
    void Touch(int finger, float x, float y) { input.TouchTo(finger, {x, y}); }
    // From where it is, so many pixels in each frame.
    void Drag(int finger, Vec2 step, int frames) {
        for (int i = 0; i < frames; ++i) {
            // The finger must be down already, because what find returns is used unchecked. The
            // leading colons are needed since the member function Touch hides the type of that
            // name.
            PixelPoint at = std::ranges::find(input.touches, finger, &::Touch::finger)->position;
            input.TouchTo(finger, at + step);
            Frames(1);
        }
    }
    void Lift(int finger) {
        input.TouchEnd(finger);
        Frames(1);
    }
};
} // namespace

TEST_F(CameraTest, LandFollowsTheFingerAndGlidesOnInsideItsBounds) {
    Touch(0, 800, 300);
    Frames(1);
    Drag(0, {-10, 0}, 1);
    EXPECT_EQ(camera.Position(), WorldPoint()) << "a tenth of an inch is no drag yet";
    Drag(0, {-10, 0}, 1);
    // Taken only after the second step of ten pixels, when the land has begun to move. From here
    // on the same point of the land has to stay below the finger.
    const WorldPoint held = InputManager::MouseFingerPositionWorldSpace();
    Drag(0, {-20, 10}, 10);
    EXPECT_LT((InputManager::MouseFingerPositionWorldSpace() - held).Length(), 1e-3f);

    const WorldPoint lifted = camera.Position();
    Lift(0);
    Frames(10);
    EXPECT_GT(camera.Position().x, lifted.x + 1) << "it glides on";
    Frames(60);
    const WorldPoint rest = camera.Position();
    Frames(60);
    EXPECT_LT((camera.Position() - rest).Length(), 1e-3f) << "and comes to rest";

    // Each flick pulls the land 800 pixels to the left, so that three of them would carry the view
    // beyond the right edge if nothing held it.
    for (int flick = 0; flick < 3; ++flick) {
        Touch(0, 1200, 300);
        Frames(1);
        Drag(0, {-100, 0}, 8);
        Lift(0);
        Frames(90);
        EXPECT_LE(camera.Position().x, camera.bounds.Right() + 0.01f);
    }
    EXPECT_GT(camera.Position().x, camera.bounds.Right() - 0.5f);
}

TEST_F(CameraTest, PinchKeepsWhatLiesBetweenTheFingers) {
    Touch(0, 500, 400);
    Frames(1);
    Touch(1, 700, 300);
    Frames(1);
    // Halfway between the fingers at (500, 400) and (700, 300).
    const WorldPoint held = View::ToWorld(PixelPoint(600, 350));
    for (int i = 0; i < 20; ++i) {
        Drag(0, {-5, 2}, 1);
        Drag(1, {7, 0}, 1);
    }
    EXPECT_LT(camera.Zoom(), 6.5f);
    // The fingers end at (400, 440) and (840, 300), so their middle has gone from (600, 350) to
    // (620, 370), and the held point must have gone with it.
    EXPECT_LT((View::ToWorld(InputManager::ZoomTouchCenter()) - held).Length(), 1e-2f);
    Drag(1, {10, 0}, 50);
    EXPECT_EQ(camera.Zoom(), camera.zoomMin);

    // The finger that stays moves the land on, without a jump.
    const WorldPoint before = camera.Position();
    Lift(0);
    Frames(5);
    EXPECT_LT((camera.Position() - before).Length(), 0.05f);
}

TEST_F(CameraTest, WheelZoomsAroundThePointer) {
    input.mouse = {900, 500};
    const WorldPoint held = InputManager::MouseFingerPositionWorldSpace();
    input.wheel = 1;
    Frames(3);
    // The wheel is set once but three frames run. Were the notch counted in each, the zoom would
    // be 7 * 0.88 * 0.88 * 0.88, about 4.77, instead of 6.16.
    EXPECT_NEAR(camera.Zoom(), 7 * 0.88f, 1e-4f) << "one notch, one time";
    EXPECT_LT((InputManager::MouseFingerPositionWorldSpace() - held).Length(), 1e-4f);
    input.wheel = -50;
    Frames(1);
    EXPECT_EQ(camera.Zoom(), camera.zoomMax);
}

TEST_F(CameraTest, GlideArrivesOnceWhateverComesBetween) {
    int arrived = 0;
    // Counts instead of setting a flag, so that a second call would show.
    camera.SwoopTo({4, 2}, [&] { ++arrived; });
    Frames(20);
    EXPECT_EQ(arrived, 0);
    Frames(60);
    EXPECT_EQ(arrived, 1);
    EXPECT_EQ(camera.Position(), WorldPoint(4, 2));

    // Beyond the bounds it ends at their edge.
    camera.SwoopTo({400, 0}, [&] { ++arrived; });
    Frames(120);
    EXPECT_EQ(arrived, 2);
    EXPECT_EQ(camera.Position(), WorldPoint(10, 0));

    // The player takes over.
    camera.SwoopTo({-4, 0}, [&] { ++arrived; });
    Frames(5);
    // A touch ends the glide far from its goal. Whoever waits for the arrival is told all the
    // same, once, and the view stays where the finger left it.
    Touch(0, 600, 300);
    Frames(1);
    Lift(0);
    const WorldPoint taken = camera.Position();
    Frames(30);
    EXPECT_EQ(arrived, 3);
    EXPECT_EQ(camera.Position(), taken);

    // In the middle of what the right half of the screen leaves free.
    camera.SwoopTo({2, 0}, {.right = 640});
    Frames(120);
    // With 640 of 1280 pixels covered on the right, 640 are left, and their middle is at 320.
    EXPECT_NEAR(View::ToPixels({2, 0}).x, 320, 1);
    EXPECT_EQ(arrived, 3);
}

// Where lands lie far apart, the middle of the view may not rest between them, but it comes across.
TEST_F(CameraTest, GlideCrossesTheOpenSea) {
    // Land only in columns 0 and 41, with forty cells of sea between them.
    const SmallBoard board({"s" + std::string(40, '.') + "o"});
    camera.bounds = {{0, 0}, {100, 100}};
    const WorldPoint from = board->GetCell(0, 0)->Center(), to = board->GetCell(41, 0)->Center();
    camera.SetPosition(from);
    bool arrived = false;
    camera.SwoopTo(to, [&] { arrived = true; });
    Frames(150);
    EXPECT_TRUE(arrived);
    EXPECT_EQ(camera.Position(), to);
    // Put down in the middle of the sea instead of passing over it, the view has to leave that
    // place by itself.
    camera.SetPosition(WorldPoint((from + to) * 0.5f));
    Frames(60);
    EXPECT_GT((camera.Position() - WorldPoint((from + to) * 0.5f)).Length(), 1);
}

TEST_F(CameraTest, FlightTakesTheHandOffTheBoardAndGivesItBack) {
    bool landed = false;
    // The flight ends at zoom 5. It is still locked after 30 frames, and after 62 both the lock
    // and the ban on dragging must be gone.
    camera.MoveAndScaleCamera({3, 1}, 9, 5, 1, [&] { landed = true; });
    Frames(30);
    EXPECT_TRUE(camera.isLocked);
    EXPECT_FALSE(InputManager::Instance().allowDrag);
    Frames(32);
    EXPECT_TRUE(landed);
    EXPECT_FALSE(camera.isLocked);
    EXPECT_TRUE(InputManager::Instance().allowDrag);
    EXPECT_EQ(camera.Position(), WorldPoint(3, 1));
    EXPECT_EQ(camera.Zoom(), 5);
}

TEST_F(CameraTest, JumpsInTheNextFrame) {
    int arrived = 0;
    camera.CenterAt({3, 2}, [&] { ++arrived; });
    EXPECT_EQ(camera.Position(), WorldPoint());
    Frames(2);
    EXPECT_EQ(camera.Position(), WorldPoint(3, 2));
    EXPECT_EQ(arrived, 1);
    EXPECT_EQ(camera.CurrentState(), CameraStateID::Idle);
}

TEST_F(CameraTest, MovesFromSideToSideOnlyIfLocked) {
    const auto flick = [&] {
        Touch(0, 800, 300);
        Frames(1);
        Drag(0, {-20, 15}, 10);
        Lift(0);
        Frames(60);
    };
    camera.LockedToHorizontal = true;
    flick();
    EXPECT_GT(camera.Position().x, 0);
    EXPECT_EQ(camera.Position().y, 0);
    camera.SwoopTo({4, 3});
    Frames(120);
    EXPECT_NEAR(camera.Position().x, 4, 0.01f);
    EXPECT_EQ(camera.Position().y, 0);
    // A band that rises to the right: its middle is at half of x.
    camera.poly = {{-20, -12}, {20, 8}, {20, 12}, {-20, -8}};
    camera.SwoopTo({2, 5});
    Frames(120);
    // At x = 2 the lower edge of the band is at -1 and the upper one at 3, so the middle is 1,
    // whatever height was asked for.
    EXPECT_NEAR(camera.Position().y, 1, 0.01f);
    flick();
    EXPECT_NEAR(camera.Position().y, camera.Position().x / 2, 0.01f);
}
