/*
 * Runs coroutines on a Host component and checks when they resume, when their bodies are freed and
 * where their errors go. StartRoutine runs a body up to its first real wait, and Scene::Frame
 * takes it further. The bodies write to a trace shared by the whole test program part, which the
 * fixture clears before each test, and AtEnd adds its mark when a body is destroyed, so the trace
 * shows the order of freeing as well as of running.
 */
#include "engine/Object.h"
#include "engine/Time.h"

namespace {
std::string trace;

// Tells when the body that holds it is freed.
struct AtEnd {
    std::string mark;
    ~AtEnd() { trace += mark; }
};

struct Host : Component {
    int steps = 0;
    Ref<RunningRoutine> self;

    Routine Loop() {
        AtEnd end{"|"};
        for (;;) {
            ++steps;
            co_await NextFrame();
        }
    }
    // Destroying the host does not cut off the body that is running: it goes on to its next wait,
    // so "after " is traced, and is never resumed from there.
    Routine EndsHost() {
        AtEnd end{"inner "};
        co_await NextFrame();
        Scene::Instance().DestroyNow(GetObject());
        trace += "after ";
        co_await NextFrame();
        trace += "never ";
    }
    Routine AwaitsTheEndOfHost() {
        AtEnd end{"outer "};
        co_await EndsHost();
        trace += "never ";
    }
    Routine StopsItself() {
        co_await NextFrame();
        // As with the end of the host, stopping takes effect at the next wait, so "rest " is still
        // traced.
        self->Stop();
        trace += "rest ";
        co_await NextFrame();
        trace += "never ";
    }
    // With depth 2, three bodies are stacked and only the innermost waits and throws. The error
    // leaves each outer one at its co_await, so their own waits are not reached.
    Routine ThrowsDeep(int depth) {
        if (depth > 0) co_await ThrowsDeep(depth - 1);
        co_await NextFrame();
        throw std::runtime_error("deep");
    }
    Routine Catches() {
        bool caught = false;
        try {
            co_await ThrowsDeep(2);
        } catch (const std::runtime_error&) {
            caught = true;
        }
        trace += caught ? "caught" : "missed";
    }
    Routine EndsHostBetweenFrames() {
        AtEnd end{"freed "};
        const std::string text(40, 'x');
        // The condition is asked once on starting, which makes steps 1, and again in the next
        // frame, where 2 ends the host. It then still reads its captured text, so it must outlive
        // the call that ended its host.
        co_await Until{[this, text] {
            if (++steps == 2) Scene::Instance().DestroyNow(GetObject());
            return text.empty();
        }};
    }
    // Ends without ever waiting, so whoever awaits it goes on at once.
    Routine AtHand() {
        ++steps;
        co_return;
    }
    Routine Many(int count) {
        for (int i = 0; i < count; ++i) co_await AtHand();
    }
    // Each level counts after the one below it has ended, so a depth of 100'000 gives 100'001
    // steps, all in the frame that wakes the innermost.
    Routine Deep(int depth) {
        if (depth > 0)
            co_await Deep(depth - 1);
        else
            co_await NextFrame();
        ++steps;
    }
    // The text is taken by value because the body outlives the call that made it; a reference to
    // the caller's temporary would dangle after the first wait.
    Routine Says(std::string text, Seconds time) {
        co_await time;
        trace += text;
    }
    Routine SaysReal(std::string text, RealSeconds time) {
        co_await time;
        trace += text;
    }
    // A rejection arrives as a thrown Rejected at the co_await, and its what() is the reason.
    Routine Asks(Promise<int> promise) {
        std::string heard;
        try {
            const int value = co_await promise;
            heard = std::to_string(value);
        } catch (const Rejected& rejected) {
            heard = rejected.what();
        }
        trace += heard;
    }
    Routine WaitsUntil(std::function<bool()> condition) {
        std::string heard = "met";
        try {
            co_await Until{condition};
        } catch (const std::exception& error) {
            heard = error.what();
        }
        trace += heard;
    }
};

struct RoutineTest : testing::Test {
    // Must be declared before scene, so that the run exists when Scene::Instance is first asked
    // for.
    GameRun run;
    Scene& scene = Scene::Instance();
    RoutineTest() { trace.clear(); }
    Host& NewHost() { return scene.Create("host").Add<Host>(); }
    // Compares the whole trace, so text from earlier steps must be cleared or included. Gives 1000
    // if the text never comes, which lets the test fail instead of hang.
    int FramesUntil(const std::string& text) {
        int frames = 0;
        while (trace != text && frames < 1000) {
            scene.Frame();
            ++frames;
        }
        return frames;
    }
};

TEST_F(RoutineTest, RunsAtOnceUpToItsFirstWaitAndEndsWhenHidden) {
    Host& host = NewHost();
    auto running = host.StartRoutine(host.Loop());
    EXPECT_EQ(host.steps, 1);
    scene.Frame();
    host.SetEnabled(false); // its routines go on
    scene.Frame();
    EXPECT_EQ(host.steps, 3);
    host.GetObject().SetActive(false);
    EXPECT_FALSE(running);
    EXPECT_EQ(trace, "|");
}

TEST_F(RoutineTest, MayEndItsHostOrItself) {
    Host& host = NewHost();
    host.StartRoutine(host.AwaitsTheEndOfHost());
    scene.Frame();
    scene.Frame();
    EXPECT_EQ(trace, "after inner outer ");
    trace.clear();
    Host& other = NewHost();
    // The routine can use self because it waits a frame before doing so, and by then this
    // assignment is done.
    other.self = other.StartRoutine(other.StopsItself());
    scene.Frame();
    scene.Frame();
    EXPECT_EQ(trace, "rest ");
    trace.clear();
    Host& third = NewHost();
    third.StartRoutine(third.EndsHostBetweenFrames());
    scene.Frame();
    EXPECT_EQ(trace, "freed ");
}

TEST_F(RoutineTest, AnErrorReachesWhoeverAwaitsElseTheReport) {
    Host& host = NewHost();
    host.StartRoutine(host.Catches());
    scene.Frame();
    EXPECT_EQ(trace, "caught");
    EXPECT_EQ(run.errors.Count(), 0);
    Log::SetSilent(true);
    // Nobody catches it this time, and though it passes through three bodies it is reported once.
    host.StartRoutine(host.ThrowsDeep(2));
    scene.Frame();
    Log::SetSilent(false);
    EXPECT_EQ(run.errors.Count(), 1);
    run.errors.Clear();
}

TEST_F(RoutineTest, NeitherManyNorDeepAwaitsOverflow) {
    Host& host = NewHost();
    // A million awaits that are ready at once, and below a chain 100'000 deep: resuming or freeing
    // them by nested calls would use up the stack.
    host.StartRoutine(host.Many(1'000'000));
    EXPECT_EQ(host.steps, 1'000'000);
    host.steps = 0;
    host.StartRoutine(host.Deep(100'000));
    scene.Frame();
    EXPECT_EQ(host.steps, 100'001);
}

TEST_F(RoutineTest, SecondsAreWholeFramesOfTheGamesOwnTime) {
    Host& host = NewHost();
    host.StartRoutine(host.Says("half", {0.5f}));
    // Half a second in 30 frames means that a frame counts as a sixtieth of a second.
    EXPECT_EQ(FramesUntil("half"), 30);
    trace.clear();
    host.StartRoutine(host.Says("none", {0}));
    // Even a wait of no time lasts until the next frame.
    EXPECT_EQ(trace, "");
    EXPECT_EQ(FramesUntil("none"), 1);
    trace.clear();
    // At scale 0 game time stands still, so only the real 0.1 seconds pass, in 6 frames. At scale
    // 2 the game's 0.1 seconds, untouched until now, take 3, and the trace still begins with
    // "real".
    Time::SetScale(0);
    host.StartRoutine(host.Says("game", {0.1f}));
    host.StartRoutine(host.SaysReal("real", {0.1f}));
    EXPECT_EQ(FramesUntil("real"), 6);
    Time::SetScale(2);
    EXPECT_EQ(FramesUntil("realgame"), 3);
}

TEST_F(RoutineTest, AwaitsPromisesAndConditions) {
    Host& host = NewHost();
    auto [promise, resolver] = Promise<int>::Make();
    host.StartRoutine(host.Asks(promise));
    scene.Frame();
    EXPECT_EQ(trace, "");
    resolver.Resolve(42);
    scene.Frame();
    EXPECT_EQ(trace, "42");
    trace.clear();
    host.StartRoutine(host.Asks(Promise<int>::Resolved(5))); // at hand: at once
    EXPECT_EQ(trace, "5");
    trace.clear();
    // Only the promise leaves the lambda; its resolver ends there, unanswered.
    const Promise<int> dropped = [] { return Promise<int>::Make().first; }();
    host.StartRoutine(host.Asks(dropped)); // nobody is left to answer
    EXPECT_EQ(trace, "dropped without an answer");
    trace.clear();
    bool open = false;
    host.StartRoutine(host.WaitsUntil([&] { return open; }));
    scene.Frame();
    EXPECT_EQ(trace, "");
    open = true;
    scene.Frame();
    EXPECT_EQ(trace, "met");
    trace.clear();
    host.StartRoutine(host.WaitsUntil([]() -> bool { throw std::runtime_error("bad"); }));
    EXPECT_EQ(trace, "bad");
}
} // namespace
