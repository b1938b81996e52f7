/*
 * Steps a small game by counted frames and checks where tweens have brought an object by then.
 * Frames stand for time at 60 a second, so a motion of 0.5 s is over after 30 frames and not after
 * 29. Sequences built with Tweens and named tweens started through ObjectTweens can act on the
 * same object, and one test lets both kinds run before it kills them. The ease curves are checked
 * at the end without a game.
 */
#include "engine/ObjectTweens.h"
#include "engine/Quiet.h"
#include "Frames.h"

namespace {
// The run stands first, so the game is there before the scene is fetched and the object created.
// Googletest builds all three anew for each test.
struct TweenTest : testing::Test {
    GameRun run;
    Scene& scene = Scene::Instance();
    Object& thing = scene.Create("thing");
};

TEST_F(TweenTest, ASequenceTakesItsStepsInTurnAndEndsExactly) {
    std::string told;
    Tweens::New(thing)
        .Append(thing, 0.5f, MoveTo({10, 0, 0}))
        .Wait(0.1f)
        .Call([&] { told += "c"; })
        .Append(thing, 0.5f, MoveTo({10, 4, 0}))
        .Join(thing, 0.25f, FadeTo(0))
        .OnEnd([&] { told += "e"; });
    // After 29 frames the object is still short of 10; the 30th puts it there exactly, so the
    // comparison needs no tolerance.
    Frames(29);
    EXPECT_LT(thing.Local().position.x, 10);
    Frames(1);
    EXPECT_EQ(thing.Local().position, Vec3(10, 0, 0));
    EXPECT_EQ(told, "");
    // 6 frames of waiting and 30 for the second move. The joined fade takes 15 of those 30 and
    // adds none.
    Frames(36);
    EXPECT_EQ(thing.Local().position, Vec3(10, 4, 0));
    EXPECT_EQ(thing.Local().alpha, 0);
    EXPECT_EQ(told, "ce");
    EXPECT_EQ(Tweens::Instance().Count(), 0u);
}

TEST_F(TweenTest, ALostTargetIsSkippedALostScopeEndsAll) {
    std::string told;
    Object& other = scene.Create("other");
    // The scope given to New lives on and only the target of one step is lost, so the call is
    // still reached. The next sequence has the lost object as its scope and must not get to its
    // call.
    Tweens::New(thing).Append(other, 0.1f, MoveTo({1, 1, 0})).Call([&] { told += "on"; });
    Tweens::New(other).Wait(0.1f).Call([&] { told += "never"; });
    scene.Destroy(other);
    Frames(10);
    EXPECT_EQ(told, "on");
}

TEST_F(TweenTest, KillLeavesTheValueCompleteJumpsToTheEnd) {
    int ends = 0;
    auto& killed = Tweens::New(thing).Append(thing, 1, MoveTo({10, 0, 0}), Linear).OnEnd([&] { ++ends; });
    Frames(30);
    killed.Kill();
    Frames(1);
    EXPECT_NEAR(thing.Local().position.x, 5, 0.01);
    EXPECT_EQ(ends, 0);
    // Starts at 5, where the killed one left it. Complete reaches 10 and calls OnEnd with no frame
    // in between.
    Tweens::New(thing).Append(thing, 1, MoveTo({10, 0, 0})).OnEnd([&] { ++ends; }).Complete();
    EXPECT_EQ(thing.Local().position.x, 10);
    EXPECT_EQ(ends, 1);
}

TEST_F(TweenTest, KillingAllOfATargetLeavesTheOthersMoving) {
    Object& other = scene.Create("other");
    ObjectTweens::Start(thing, {NamedTween::Kind::PunchScale, "pop", 0.1f, {0.5f, 0.5f}});
    Frames(2);
    // One sequence moves two objects, so KillOf has to take out the part of one and leave the
    // other running.
    Tweens::New().Append(thing, 0.1f, MoveTo({1, 0, 0})).Join(other, 0.1f, MoveTo({1, 0, 0}));
    Tweens::New().Append(thing, 0.1f, FadeTo(0));
    Tweens::Instance().KillOf(thing);
    Frames(10);
    EXPECT_NEAR(thing.Local().scale.x, 1, 1e-5) << "a punch always comes back";
    EXPECT_EQ(thing.Local().position.x, 0);
    EXPECT_EQ(thing.Local().alpha, 1);
    EXPECT_EQ(other.Local().position.x, 1);
}

TEST_F(TweenTest, StandsStillWithTheGameUnlessUnscaled) {
    Time::SetScale(0);
    Object& real = scene.Create("real");
    Tweens::New(thing).Append(thing, 0.1f, MoveTo({1, 0, 0}));
    Tweens::New(real).Unscaled().Append(real, 0.1f, MoveTo({1, 0, 0}));
    Frames(10);
    EXPECT_EQ(thing.Local().position.x, 0);
    EXPECT_EQ(real.Local().position.x, 1);
}

TEST_F(TweenTest, WhatGoesOnForEverRestsWhenNobodyLooksOn) {
    Tweens::New(thing).Append(thing, 0.5f, MoveTo({1, 0, 0})).Loop(-1, true);
    Frames(int(Quiet::Resting) * 60 + 1);
    const Vec3 there = thing.Local().position;
    Frames(20);
    EXPECT_EQ(thing.Local().position, there);
    Quiet::Break();
    Frames(20);
    EXPECT_NE(thing.Local().position, there);
}

TEST_F(TweenTest, PunchesAndShakesMixWithAMotionAndLeaveNoTrace) {
    using Kind = NamedTween::Kind;
    ObjectTweens::Start(thing, {Kind::MoveTo, "go", 0.5f, {8, 2}});
    ObjectTweens::Start(thing, {Kind::PunchPosition, "hop", 0.4f, {0, 3}});
    ObjectTweens::Start(thing, {Kind::ShakePosition, "shiver", 0.3f, {1, 1}});
    // Ten starts under one name leave one tween, so the count is 4: go, hop, shiver and pop.
    for (int i = 0; i < 10; ++i) ObjectTweens::Start(thing, {Kind::PunchScale, "pop", 0.5f, {0.5f, 0.5f}});
    EXPECT_TRUE(ObjectTweens::Playing(thing, "Scale"));
    EXPECT_EQ(ObjectTweens::Count(thing), 4);
    Frames(12);
    EXPECT_NE(thing.Local().scale.x, 1);
    ObjectTweens::Stop(thing, "pop");
    // No frame has passed since Stop, so Stop itself must take back what the punch had added.
    EXPECT_NEAR(thing.Local().scale.x, 1, 1e-5);
    // One that begins in the middle of a punch goes to its end all the same.
    ObjectTweens::Start(thing, {Kind::PunchScale, "pop", 0.2f, {0.5f, 0.5f}});
    Frames(3);
    ObjectTweens::Start(thing, {Kind::ScaleTo, "grow", 0.1f, {2, 2}});
    // 12 + 3 + 20 = 35 frames since "go" began, which needs 30, so the position has arrived too.
    Frames(20);
    EXPECT_NEAR(thing.Local().scale.x, 2, 1e-4);
    EXPECT_NEAR(thing.Local().position.x, 8, 1e-4);
    EXPECT_NEAR(thing.Local().position.y, 2, 1e-4);
    EXPECT_EQ(ObjectTweens::Count(thing), 0);
}

TEST_F(TweenTest, NamedOnesRestWhileHiddenAndSwingForEver) {
    using Kind = NamedTween::Kind;
    ObjectTweens::Start(thing, {Kind::MoveBy, "idle", 0.5f, {0, 1}, NamedTween::Loop::PingPong, 21});
    Frames(30);
    EXPECT_NEAR(thing.Local().position.y, 1, 1e-4);
    thing.SetActive(false);
    Frames(15);
    EXPECT_NEAR(thing.Local().position.y, 1, 1e-4);
    thing.SetActive(true);
    Frames(30);
    EXPECT_NEAR(thing.Local().position.y, 0, 0.05);
}

TEST(Ease, BeginsAndEndsWhereItShould) {
    for (int i = 0; i < 33; ++i) {
        EXPECT_NEAR(EaseByNumber(i)(0), 0, 1e-3) << i;
        // Number 32 is the one curve that is back at 0 when it ends.
        EXPECT_NEAR(EaseByNumber(i)(1), i == 32 ? 0 : 1, 1e-3) << i;
    }
}
} // namespace
