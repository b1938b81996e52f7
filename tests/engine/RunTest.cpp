/*
 * Checks that what belongs to a run or a level is made when first asked for, ends with its owner
 * and begins afresh in the next one, and that signals, moments, arrivals and random numbers behave
 * within a run. A GameRun on the stack marks the span of a run; tests that look at what its end
 * does put it in an inner block and read the trace afterwards. Since the trace outlives runs,
 * tests that compare it clear it first.
 */
#include "engine/Arrivals.h"
#include "engine/Moments.h"
#include "engine/Random.h"
#include <thread>

namespace {
std::string trace;

struct First : Singleton<First> {
    std::string name = "first";
    ~First() { trace += "-First"; }
};
struct Second : Singleton<Second> {
    // Asking for First here finishes it before Second, so ending in reverse order lets the
    // destructor below still read it.
    Second() { First::Instance(); }
    ~Second() { trace += "Second sees " + First::Instance().name; }
};
struct Ring : Singleton<Ring> {
    // Asks for itself while it is being made, which must throw instead of recursing without end.
    Ring() { Ring::Instance(); }
};
PerRun<int> counter([] { return 7; });
PerLevel<int> inLevel([] { return 1; });
PerRun<Signal<int>> OnTapped;
// An ordinary global, so it is not reset between runs: it must become empty because its Object
// ended.
Ref<Object> outlives;

TEST(Run, ValuesEndWithItLastMadeFirst) {
    trace.clear();
    {
        GameRun run;
        Second::Instance();
        EXPECT_THROW(Ring::Instance(), std::logic_error);
    }
    EXPECT_EQ(trace, "Second sees first-First");
}

TEST(Run, OneValueMayEndAlone) {
    GameRun run;
    EXPECT_FALSE(First::Exists());
    First::Instance().name = "other";
    EXPECT_TRUE(First::Exists());
    trace.clear();
    First::Dispose();
    // The second call finds nothing to end, so "-First" is traced once.
    First::Dispose();
    EXPECT_EQ(trace, "-First");
    EXPECT_FALSE(First::Exists());
    EXPECT_EQ(First::Instance().name, "first");
}

TEST(Run, TwoHundredOneAfterTheOtherAllBeginClean) {
    for (int i = 0; i < 200; ++i) {
        GameRun run;
        EXPECT_EQ(*counter, 7);
        EXPECT_EQ(OnTapped->Size(), 0u);
        EXPECT_FALSE(outlives);
        // A listener left from an earlier run would add another 2, and the result would be 11 or
        // more instead of 9.
        OnTapped->Connect([](int by) { *counter += by; });
        OnTapped->Raise(2);
        EXPECT_EQ(*counter, 9);
        outlives = Scene::Instance().Create("thing");
        Scene::Instance().Frame();
    }
    EXPECT_FALSE(outlives);
}

TEST(Run, TheLevelsValuesEndWithTheLevel) {
    GameRun run;
    *inLevel = 5;
    *counter = 5;
    run.NextLevel();
    EXPECT_EQ(*inLevel, 1);
    EXPECT_EQ(*counter, 5);
}

TEST(Run, ThingsMayAskForTheirLevelWhenTheyEndWithIt) {
    struct Asks : Component {
        // Things must end before the level's values do. In the other order this would read a
        // freshly made 1 instead of 5.
        void OnDestroy() override { trace = std::to_string(*inLevel); }
    };
    trace.clear();
    {
        GameRun run;
        *inLevel = 5;
        Scene::Instance().Create("thing").Add<Asks>();
    }
    EXPECT_EQ(trace, "5");
}

TEST(Signal, IsHeardAsItWasWhenRaised) {
    GameRun run;
    trace.clear();
    Signal<> signal;
    Ref<Object> owner = Scene::Instance().Create("owner");
    int last = 0;
    // In the first raise, the listener disconnected here is still heard, the one whose owner is
    // destroyed is not, and the one added waits for the next raise. So the traces are "1" and "2"
    // first, then "1" and "new".
    signal.Connect([&] {
        trace += "1";
        signal.Disconnect(last);
        signal.Connect([] { trace += "new"; });
        Scene::Instance().DestroyNow(*owner);
    });
    signal.Connect(*owner, [] { trace += "gone"; });
    // Set after the first listener was connected, which is why that one captures last by
    // reference.
    last = signal.Connect([] { trace += "2"; });
    signal.Raise();
    EXPECT_EQ(trace, "12");
    signal.Raise();
    EXPECT_EQ(trace, "121new");
}

TEST(Signal, SurvivesErrorsItsOwnEndAndManyShortLivedOwners) {
    GameRun run;
    trace.clear();
    Log::SetSilent(true);
    auto signal = std::make_unique<Signal<>>();
    signal->Connect([] { throw 1; });
    // Destroys the signal in the middle of its own Raise; the listener after it must be reached
    // all the same.
    signal->Connect([&] { signal.reset(); });
    signal->Connect([] { trace += "heard"; });
    signal->Raise();
    Log::SetSilent(false);
    EXPECT_EQ(trace, "heard");
    EXPECT_EQ(run.errors.Count(), 1);
    run.errors.Clear();
    Signal<> many;
    // Nothing raises this signal, so listeners of ended owners must be cleared away while new ones
    // connect.
    for (int i = 0; i < 10000; ++i) {
        Object& owner = Scene::Instance().Create("bubble");
        many.Connect(owner, [] {});
        Scene::Instance().DestroyNow(owner);
    }
    EXPECT_LT(many.Size(), 100u);
}

TEST(Moments, RunTheStepsOfTheListWhoeverEnteredFirst) {
    GameRun run;
    trace.clear();
    // "nobody" stays without an entry, which Check accepts. The reverse, an entry for a step that
    // is not in the list, makes it throw.
    Moments::Define("level ready", {"goals", "orders", "nobody", "music"});
    Moments::Enter("level ready", "music", [] { trace += "m"; });
    Moments::Enter("level ready", "orders", [] { trace += "o"; });
    Moments::Enter("level ready", "goals", [] { trace += "g"; });
    Moments::Check();
    Moments::Run("level ready");
    EXPECT_EQ(trace, "gom");
    Moments::Enter("level ready", "party", [] {});
    EXPECT_THROW(Moments::Check(), std::logic_error);
}

TEST(Arrivals, ComeOnTheMainThreadAtTheBeginningOfAFrame) {
    GameRun run;
    trace.clear();
    Arrivals& arrivals = Arrivals::Instance();
    // Joined before the trace is read: the posted calls have surely been handed over, yet none has
    // run. Nothing else touches the trace meanwhile, so it needs no lock.
    std::thread([&] {
        for (int i = 0; i < 3; ++i) arrivals.Post([i] { trace += std::to_string(i); });
    }).join();
    EXPECT_EQ(trace, "");
    Scene::Instance().Frame();
    EXPECT_EQ(trace, "012");
}

TEST(Random, IsTheSameForASeedAndReachesBothEnds) {
    GameRun run;
    Random a, b;
    a.Seed(5);
    b.Seed(5);
    std::set<int> seen;
    for (int i = 0; i < 200; ++i) {
        const int value = a.Range(-1, 2);
        EXPECT_EQ(value, b.Range(-1, 2));
        seen.insert(value);
        const float part = a.Range(0.f, 1.f);
        // Takes one draw from b for the float drawn from a. Both must use up the same amount of
        // randomness, or the next pair of integers would differ.
        b.Unit();
        EXPECT_TRUE(part >= 0 && part < 1);
    }
    EXPECT_EQ(seen, (std::set{-1, 0, 1, 2}));
}
} // namespace
