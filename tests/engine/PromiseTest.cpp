/*
 * Chains listeners that append words to a shared trace, then compares the trace with the order
 * expected. Where a test must choose the moment of the answer, it takes a promise and its resolver
 * from Make; elsewhere it begins with promises that are already Resolved or Failed. The trace is
 * read straight after settling, with no frame between, so the tests also hold that listeners are
 * told within the call that settles the promise.
 */
#include "engine/Promise.h"

namespace {
struct PromiseTest : testing::Test {
    GameRun run;
    std::string trace;
    std::function<void(const int&)> Heard(std::string by) {
        return [this, by](int value) { trace += by + std::to_string(value) + " "; };
    }
    std::function<void(const std::string&)> Failed() {
        return [this](const std::string& reason) { trace += reason + " "; };
    }
};

TEST_F(PromiseTest, SettlesOnceAndTellsEverybody) {
    auto [promise, resolver] = Promise<int>::Make();
    Log::SetSilent(true);
    // The throw neither breaks the chain nor counts as a rejection: b is still told 1, and Failed
    // adds nothing.
    promise.Then(Heard("a")).Then([](int) { throw 1; }).Then(Heard("b")).Catch(Failed());
    resolver.Resolve(1);
    Log::SetSilent(false);
    run.errors.Clear();
    resolver.Resolve(2);
    resolver.Reject("late");
    promise.Then(Heard("c"));
    EXPECT_EQ(trace, "a1 b1 c1 ");
}

// A panel asks, is closed, and then the answer comes.
TEST_F(PromiseTest, WhoIsGoneHearsNothing) {
    // A good answer is heard by Then and Finally, a bad one by Catch and Finally. That makes two
    // words a round from the open panel, four in both, and none from the closed one, whose Object
    // is gone by then.
    for (const bool good : {true, false}) {
        auto [promise, resolver] = Promise<int>::Make();
        for (const char* name : {"closed ", "open "}) {
            Object& panel = Scene::Instance().Create(name);
            const auto hear = [this, &panel] { trace += panel.Name(); };
            promise.Then(panel, [=](int) { hear(); }).Catch(panel, [=](auto&) { hear(); }).Finally(panel, hear);
            if (panel.Name() == "closed ") Scene::Instance().DestroyNow(panel);
        }
        Scene::Instance().Frame();
        if (good)
            resolver.Resolve(1);
        else
            resolver.Reject("no");
    }
    EXPECT_EQ(trace, "open open open open ");
}

TEST_F(PromiseTest, ASequenceWaitsForEachStepAndStopsAtTheFirstFailure) {
    auto [slow, answer] = Promise<int>::Make();
    const auto step = [&](Promise<int> promise) {
        return [&, promise] {
            trace += "step ";
            return promise;
        };
    };
    Promise<int>::Sequence({step(Promise<int>::Resolved(1)), step(slow), step(Promise<int>::Resolved(3))})
        .Then([&](const std::vector<int>& all) { trace += std::to_string(all.size()) + " answers "; });
    // The first answer is at hand, so the second step is asked for at once; its open promise holds
    // back the third.
    EXPECT_EQ(trace, "step step ");
    answer.Resolve(2);
    EXPECT_EQ(trace, "step step step 3 answers ");

    trace.clear();
    Promise<int>::Sequence({step(Promise<int>::Failed("no")), step(Promise<int>::Resolved(2))}).Catch(Failed());
    Promise<int>::Sequence({[]() -> Promise<int> { throw std::runtime_error("broken"); }}).Catch(Failed());
    Promise<int>::Sequence({}).Then([&](auto&) { trace += "none"; });
    EXPECT_EQ(trace, "step no broken none");
}

TEST_F(PromiseTest, OneMayGoOnWithAnother) {
    using Maker = std::function<Promise<int>()>;
    const Maker second = [] { return Promise<int>::Resolved(2); }, broken = [] { return Promise<int>::Failed("no"); };
    auto [slow, answer] = Promise<int>::Make();
    for (const Maker& next : {second, broken, Maker()}) slow.Then(next, Failed()).Then(Heard("a")).Catch(Failed());
    EXPECT_EQ(trace, "");
    answer.Resolve(1);
    EXPECT_EQ(trace, "a2 no Invalid Next Promise ");
    trace.clear();
    // The reason is told twice: to the handler given beside second, and then, passed on, to the
    // Catch at the end.
    Promise<int>::Failed("late").Then(second, Failed()).Then(Heard("a")).Catch(Failed());
    EXPECT_EQ(trace, "late late ");

    trace.clear();
    Promise<int>::Sequence({second, Maker()}).Catch(Failed());
    // An empty function fails a sequence of int, yet counts as a finished step where no value is
    // expected.
    Promise<>::Sequence({{}, [] { return Promise<>::Resolved(); }, {}}).Then([&](auto&) { trace += "done"; });
    EXPECT_EQ(trace, "Invalid Function done");
}
} // namespace
