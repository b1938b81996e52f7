/*
 * Drives a real Window on SDL's dummy video driver, with made-up events in SDL's queue. Each call
 * of window.Frame takes in events, runs the step callback as often as time demands and then lets
 * the game draw, and the callbacks write down what happened. So the tests can compare the order of
 * input, the number of steps to a picture and the calls on going away and coming back. Every
 * Window is a local of its test and is gone before the run of the fixture ends.
 */
#include "engine/Window.h"
#include "engine/Input.h"
#include "engine/Quiet.h"
#include "engine/Screen.h"
#include <SDL2/SDL.h>
#include <thread>

namespace {
// Calls holds the step, the drawing and the news of going away or coming back, in this order. The
// lambdas keep a pointer to the fixture, so a test can change slow and moves while the window is
// open.
struct WindowTest : testing::Test {
    GameRun run;
    std::vector<std::string> seen;
    int drawn = 0;
    bool slow = false, moves = true;
    Window::Calls calls{[this] { Step(); },
                        [this](bool) {
                            // The exchange sets slow back, so just one picture is late.
                            if (std::exchange(slow, false)) SDL_Delay(300);
                            ++drawn;
                            // The answer tells the window whether anything moved in this picture;
                            // the tests of resting depend on it.
                            return moves;
                        },
                        [this](bool away) { seen.push_back(away ? "away" : "back"); }};

    // Must happen before a test opens its Window, since SDL picks the driver when video starts.
    // The 1 overwrites a value already set.
    void SetUp() override { SDL_setenv("SDL_VIDEODRIVER", "dummy", 1); }
    void Step() {
        Scene::Instance().Frame();
        seen.push_back("step");
    }
};

std::string NameOf(Touch::Phase phase) {
    if (phase == Touch::Phase::Began) return "touch ";
    return phase == Touch::Phase::Ended ? "lift " : "keep ";
}
// What fill doesn't set stays zero. SDL copies the event into its queue, so the local one may go.
void Push(Uint32 type, auto fill) {
    SDL_Event event{};
    event.type = type;
    fill(event);
    SDL_PushEvent(&event);
}
} // namespace

// Everything that came between two frames arrives, in its order; a quick tap isn't lost.
TEST_F(WindowTest, TapWithinOneFrameIsPressAndRelease) {
    Window window("Test", 800, 600);
    calls.step = [&] {
        const Input& input = Input::Instance();
        if (input.mousePressed) seen.push_back("mouse down");
        if (input.mouseReleased) seen.push_back("mouse up");
        for (const Touch& touch : input.touches)
            seen.push_back(NameOf(touch.phase) + std::to_string(int(touch.position.x)) + "," +
                           std::to_string(int(touch.position.y)));
        if (input.wheel != 0) seen.push_back("wheel");
        Scene::Instance().Frame();
    };
    for (Uint32 type : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP})
        Push(type, [](SDL_Event& e) { e.button.button = SDL_BUTTON_LEFT; });
    for (Uint32 type : {SDL_FINGERDOWN, SDL_FINGERUP})
        Push(type, [](SDL_Event& e) {
            // Fingers come as shares of the window: 0.25 * 800 = 200 across and 0.25 * 600 = 150
            // from the top, which is 450 counted from the bottom.
            e.tfinger.x = 0.25f;
            e.tfinger.y = 0.25f;
        });
    Push(SDL_MOUSEWHEEL, [](SDL_Event& e) { e.wheel.preciseY = 1; });
    for (int i = 0; i < 6; ++i) ASSERT_TRUE(window.Frame(calls));
    EXPECT_THAT(seen, testing::ElementsAre("mouse down", "mouse up", "touch 200,450", "lift 200,450", "wheel"));
}

TEST_F(WindowTest, TellsThatMemoryRunsLow) {
    Window window("Test", 800, 600);
    // An empty step keeps "step" out of the notes, so one "let go" must be all there is.
    calls.step = [] {};
    calls.letGo = [this] { seen.push_back("let go"); };
    Push(SDL_APP_LOWMEMORY, [](SDL_Event&) {});
    for (int i = 0; i < 3; ++i) ASSERT_TRUE(window.Frame(calls));
    EXPECT_THAT(seen, testing::ElementsAre("let go"));
}

// Half of a screen is higher than wide: the picture stays 4:3, and fingers find what they see.
TEST_F(WindowTest, NarrowWindowShowsALowerPicture) {
    Window window("Test", 640, 700);
    std::vector<PixelPoint> pressed;
    calls.step = [&] {
        if (Input::Instance().mousePressed) pressed.push_back(Input::Instance().mouse);
        Scene::Instance().Frame();
    };
    // 640 wide at 4:3 makes a picture 480 high, with (700 - 480) / 2 = 110 pixels free above and
    // below it. The click at 50 falls into the upper strip and isn't a press. The one at 350 is
    // 240 below the top of the picture, which is row 479 - 240 = 239 from the bottom.
    for (const int y : {50, 350})
        for (Uint32 type : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP})
            Push(type, [&](SDL_Event& e) {
                e.button.button = SDL_BUTTON_LEFT;
                e.button.x = 320;
                e.button.y = y;
            });
    for (int i = 0; i < 6; ++i) ASSERT_TRUE(window.Frame(calls));
    EXPECT_EQ(Screen::Instance().height, 480);
    EXPECT_THAT(pressed, testing::ElementsAre(PixelPoint(320, 239)));
}

TEST_F(WindowTest, CopiedTextIsTyped) {
    Window window("Test", 800, 600);
    SDL_SetClipboardText("SPRING");
    Push(SDL_KEYDOWN, [](SDL_Event& e) { e.key.keysym = {.sym = SDLK_v, .mod = KMOD_LCTRL}; });
    std::string typed;
    calls.step = [&] {
        // Collected over all steps, so text that arrived twice would show as well.
        typed += Input::Instance().typed;
        Scene::Instance().Frame();
    };
    for (int i = 0; i < 3; ++i) ASSERT_TRUE(window.Frame(calls));
    EXPECT_EQ(typed, "SPRING");
}

TEST_F(WindowTest, SlowFrameIsMadeUpForAndDrawnOnce) {
    Window window("Test", 800, 600);
    slow = true;
    // The picture of this frame takes 300 ms; the next frame has to catch up.
    window.Frame(calls);
    seen.clear();
    drawn = 0;
    window.Frame(calls);
    // 300 ms would be 18 steps of 1/60 s, but no more than 5 are made up for, so one hitch can't
    // cause the next.
    EXPECT_EQ(seen.size(), 5u);
    EXPECT_EQ(drawn, 1);
    EXPECT_EQ(Screen::Instance().width, 800);
    EXPECT_GT(Screen::Instance().dpi, 0);
}

TEST_F(WindowTest, WhoOnlyLooksOnGetsFewerPictures) {
    Window window("Test", 800, 600);
    window.Frame(calls);
    // About 6.7 s of game without any input. Stepping past the window gets there without waiting
    // for it.
    for (int i = 0; i < 400; ++i) Step();
    // Counts the notes of one window.Frame, which are all "step" as long as nobody goes away.
    const auto stepsToAPicture = [&] {
        seen.clear();
        window.Frame(calls);
        return seen.size();
    };
    EXPECT_GE(stepsToAPicture(), 4u);
    // After a minute plants and animals rest; the first picture in which nothing moved tells.
    while (Quiet::Seconds() < 61) Step();
    EXPECT_EQ(Quiet::Liveliness(), 0);
    moves = false;
    stepsToAPicture();
    EXPECT_GE(stepsToAPicture(), 30u);
    // After this the pictures must be back to one step each within 2 s; the assertion also keeps
    // the loop from running for ever.
    Quiet::Break();
    while (stepsToAPicture() > 1) ASSERT_LT(Quiet::Seconds(), 2);
}

// A quick tap stays one when it ends a rest, in which many steps belong to a picture.
TEST_F(WindowTest, TapAfterARestIsQuick) {
    Window window("Test", 800, 600);
    window.Frame(calls);
    while (Quiet::Seconds() < 61) Step();
    moves = false;
    window.Frame(calls);
    window.Frame(calls);
    // Counts the steps that saw the button down, which is how long the game takes the tap to be.
    int held = 0;
    calls.step = [&] {
        held += Input::Instance().mouseDown;
        Scene::Instance().Frame();
    };
    const auto push = [](Uint32 type) { Push(type, [](SDL_Event& e) { e.button.button = SDL_BUTTON_LEFT; }); };
    // The press comes from another thread because window.Frame is busy resting. It has to fall
    // into that frame: if the frame ended before the 400 ms, the release below would be queued
    // ahead of the press.
    std::jthread finger([&] {
        SDL_Delay(400);
        push(SDL_MOUSEBUTTONDOWN);
    });
    window.Frame(calls);
    push(SDL_MOUSEBUTTONUP);
    while (Input::Instance().mouseDown) window.Frame(calls);
    EXPECT_GT(held, 0);
    // A resting picture spans 30 steps or more; the tap must not be stretched to that length.
    EXPECT_LE(held, 8);
}

TEST_F(WindowTest, HiddenGameStandsStillUntilItIsBack) {
    Window window("Test");
    window.Frame(calls);
    const auto tell = [](Uint8 what) { Push(SDL_WINDOWEVENT, [&](SDL_Event& e) { e.window.event = what; }); };
    seen.clear();
    tell(SDL_WINDOWEVENT_MINIMIZED);
    EXPECT_TRUE(window.Frame(calls));
    EXPECT_THAT(seen, testing::ElementsAre("away"));
    tell(SDL_WINDOWEVENT_RESTORED);
    EXPECT_TRUE(window.Frame(calls));
    // Just one step follows "back": the time spent hidden isn't made up for.
    EXPECT_THAT(seen, testing::ElementsAre("away", "back", "step"));
    Push(SDL_QUIT, [](SDL_Event&) {});
    EXPECT_FALSE(window.Frame(calls));
}

// Nobody tells the game that a finger is lifted, or a button, while the player looks at something else.
TEST_F(WindowTest, NothingIsHeldWhenThePlayerLooksAway) {
    Window window("Test", 800, 600);
    const Input& input = Input::Instance();
    Push(SDL_MOUSEBUTTONDOWN, [](SDL_Event& e) { e.button.button = SDL_BUTTON_LEFT; });
    Push(SDL_FINGERDOWN, [](SDL_Event& e) { e.tfinger.fingerId = 3; });
    while (input.touches.empty()) ASSERT_TRUE(window.Frame(calls));
    EXPECT_TRUE(input.mouseDown);
    Push(SDL_WINDOWEVENT, [&](SDL_Event& e) { e.window.event = SDL_WINDOWEVENT_FOCUS_LOST; });
    // A late movement of the same finger, queued behind the loss of focus, must not bring the
    // touch back.
    Push(SDL_FINGERMOTION, [](SDL_Event& e) { e.tfinger.fingerId = 3; });
    for (int i = 0; i < 4; ++i) ASSERT_TRUE(window.Frame(calls));
    EXPECT_FALSE(input.mouseDown);
    EXPECT_TRUE(input.touches.empty());
}

TEST_F(WindowTest, WithoutAScreenItSaysSo) {
    // Takes away the dummy driver too, which SetUp sets again for the next test.
    for (const char* name : {"SDL_VIDEODRIVER", "DISPLAY", "WAYLAND_DISPLAY"}) unsetenv(name);
    EXPECT_THROW(Window("Test"), Window::NoScreen);
}
