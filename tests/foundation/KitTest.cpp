/*
 * Exercises delayed calls, events, the start of services, curves and random picks. Callbacks
 * append to the fixture's trace, so one comparison shows which of them came and in what order.
 */
#include "engine/Time.h"
#include "foundation/DelayInvoke.h"
#include "foundation/EventDispatcher.h"
#include "foundation/Geometry.h"
#include "foundation/QZServices.h"
#include "foundation/RandomUtil.h"
#include "Frames.h"

namespace {
struct KitTest : testing::Test {
    GameRun run;
    std::string trace;
    // The text is copied into the callback but the fixture is held by pointer, so the callback
    // must not run after the fixture is gone.
    auto Says(std::string text) {
        return [this, text] { trace += text; };
    }
};

TEST_F(KitTest, DelayedCallsKeepTheirClockAndSurviveTheScene) {
    // Without a delay the call comes before DelayDo returns.
    DelayInvoke::DelayDo(Says("now "), 0, false, Says("never "));
    EXPECT_EQ(trace, "now ");
    // Scale 0 halts the game's clock, so only the calls that ask for real time can fall due in the
    // next ten frames.
    Time::SetScale(0);
    DelayInvoke::DelayDo(Says("game "), 0.1f);
    DelayInvoke::DelayDo(Says("real "), 0.1f, true);
    auto stopped = DelayInvoke::DelayDo(Says("never "), 0.1f, true);
    DelayInvoke::StopDelayRoutine(stopped);
    DelayInvoke::StopDelayRoutine({});
    // Clearing the scene doesn't take the waiting calls along.
    Scene::Instance().Clear();
    Frames(10);
    EXPECT_EQ(trace, "now real ");
    Time::SetScale(1);
    // Six frames of a sixtieth of a second make up the 0.1 that didn't pass while the scale was 0.
    Frames(6);
    EXPECT_EQ(trace, "now real game ");
}

TEST_F(KitTest, TheNewestListenerHearsFirstAndAOneShotOnce) {
    auto says = [&](std::string text) {
        return [this, text](const std::string&, const EventDispatcher::Payload&) { trace += text; };
    };
    const std::string a = EventDispatcher::AddEventListener("x", says("a"));
    EventDispatcher::AddEventListener("x", says("b"), true);
    // This listener adds another while the event is being dispatched; d is first heard in the next
    // dispatch.
    EventDispatcher::AddEventListener("x", [&](auto& type, auto&) {
        trace += "c";
        EventDispatcher::AddEventListener(type, says("d"));
    });
    // An empty type is refused, and the returned id is empty.
    EXPECT_EQ(EventDispatcher::AddEventListener("", says("")), "");
    EventDispatcher::DispatchEvent("x");
    EXPECT_EQ(trace, "cba");
    EventDispatcher::RemoveEventListener("x", a);
    EventDispatcher::DispatchEvent("x");
    // Of the first three only c is left, since b was for one time and a is removed; d is newer and
    // comes before it.
    EXPECT_EQ(trace, "cbadc");
    // These are c and two of d, as c added one in each dispatch.
    EXPECT_EQ(EventDispatcher::EventListenerCountByType("x"), 3);
}

struct Failing : IService {
    void Start() override { throw std::runtime_error("no"); }
};
struct Fine : IService {};
TEST_F(KitTest, TheBootGoesOnWithoutAServiceThatFails) {
    Log::SetSilent(true);
    QZServices::Add(std::make_shared<Fine>());
    QZServices::Add(std::make_shared<Failing>());
    QZServices::Init(Says("ready"));
    // The callback comes in spite of the failure, but IsReady stays false and the failed service
    // can't be found.
    EXPECT_EQ(trace, "ready");
    EXPECT_FALSE(QZServices::IsReady());
    EXPECT_TRUE(ServiceLocator::Instance().HasService<Fine>());
    EXPECT_FALSE(ServiceLocator::Instance().GetService<Failing>());
    Log::SetSilent(false);
    run.errors.Clear();

    GameStatsService& stats = QZServices::GetGameStatsService();
    // The listener gets the new total, not the step: 2, then 2 + 3 = 5. Update replaces the total.
    stats.TrackStat("stars", [&](auto& key, const Json& value) { trace += key + value.ToText(); });
    stats.Increment("stars", 2);
    stats.Increment("stars", 3);
    stats.Update("stars", 2.5);
    EXPECT_EQ(trace, "readystars2stars5stars2.5");
    EXPECT_FALSE(ServiceLocator::Instance().LoadServices({}, [] { return false; }));
}

TEST_F(KitTest, ArcsCurvesAndBounds) {
    EXPECT_EQ(EMath::Parabola(Vec3(0, 0, 0), Vec3(10, 0, 0), 2, 0.5f), Vec3(5, 2, 0));
    // Past the end the place stays at 10 while the height goes on along the curve: 4 * 2 * 1.5 *
    // (1 - 1.5) = -6.
    EXPECT_EQ(EMath::Parabola(Vec3(0, 0, 0), Vec3(10, 0, 0), 2, 1.5f), Vec3(10, -6, 0));
    EXPECT_EQ(EMath::Bezier_3({0, 0, 0}, {0, 1, 0}, {1, 1, 0}, {1, 0, 0}, 0.5f), Vec3(0.5f, 0.75f, 0));
    UberBounds bounds(0, 4, 0, 2);
    bounds.CenterOn(10, 10);
    // The width 4 and height 2 are kept, so x runs from 8 to 12, its right end included, and the
    // top is 10 + 1.
    EXPECT_EQ(bounds.Left, 8);
    EXPECT_EQ(bounds.Top, 11);
    EXPECT_TRUE(bounds.ContainsX(12));
}

TEST_F(KitTest, PicksReachEveryElementAndTakeOnlyOne) {
    EXPECT_EQ(RandomUtil::RandomInt(5, 3), 3);
    EXPECT_EQ(RandomUtil::RandomElement(std::vector<int>{}), 0);
    std::vector<int> list{1, 2, 3, 4, 5};
    EXPECT_THAT(RandomUtil::RandomizedListCopy(list), testing::UnorderedElementsAre(1, 2, 3, 4, 5));
    const int taken = RandomUtil::RemoveRandomElement(list);
    EXPECT_EQ(list.size(), 4u);
    // The numbers are all different, so this shows that the returned element is the one that was
    // removed.
    EXPECT_THAT(list, testing::Not(testing::Contains(taken)));
}
} // namespace
