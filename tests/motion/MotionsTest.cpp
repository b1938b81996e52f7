/*
 * Lets objects move frame by frame and checks where that leaves them: creatures with skeletons,
 * idle motions, pulses, particles and actions read from JSON. A test adds a component or starts an
 * action, passes some Frames, sixty to the second, and reads the place, scale, angle or alpha of
 * the object. Two rules come back in several tests: a motion that is interrupted goes on without a
 * jump, and one that is taken away gives back what it found. The fixture's body serves as the
 * owner where a picture or a skeleton is needed.
 */
#include "engine/ObjectTweens.h"
#include "engine/Quiet.h"
#include "engine/Random.h"
#include "Frames.h"
#include "motion/AutoPlayParticle.h"
#include "motion/BaseAnimTween.h"
#include "motion/GameActions.h"
#include "motion/ParticleManager.h"
#include "motion/Pulse.h"
#include "motion/SkeletonAnimator.h"
#include "QuietRun.h"

namespace {
// The members build on each other in this order: the run, then the scene, the body in it and the
// picture on that body, which the constructor finally hands to the body.
struct MotionsTest : testing::Test {
    QuietRun run;
    Scene& scene = Scene::Instance();
    ObjectBody& body = ObjectBody::MakeNest("duck", nullptr).Add<ObjectBody>();
    Picture& picture = body.GetObject().Add<Picture>();
    MotionsTest() { body.SetPicture(picture); }
};

// Whatever a creature does, and however it is interrupted, nobody sees it jump.
TEST_F(MotionsTest, CreaturesMoveWithoutAJerk) {
    for (const char* kind : {"animal", "neighbour"}) {
        const Skeleton& skeleton = Skeleton::Find(kind);
        auto& animator = body.GetObject().Add<Component_SkeletonAnimator>(skeleton);
        Pose last = animator.Now();
        Random chance;
        std::set<std::string_view> seen;
        // A thousand seconds, with about 120 touches and 60 calls for the next animation on
        // average, so that breaks fall into many different moments. The limits below hold for the
        // step from one frame to the next.
        for (int frame = 0; frame < 60000; ++frame) {
            Frames(1);
            if (chance.Chance(0.002)) animator.OnTouchPlay();
            if (chance.Chance(0.001)) animator.PlayOrderAniName();
            // The set keeps views and not copies, so the names must live as long as the loop.
            seen.insert(animator.CurentPlayAnimationName());
            const Pose now = animator.Now();
            ASSERT_LT((now.shift - last.shift).Length(), 0.05f) << animator.CurentPlayAnimationName();
            ASSERT_LT((now.stretch - last.stretch).Length(), 0.05f) << animator.CurentPlayAnimationName();
            ASSERT_LT(std::abs(now.angle - last.angle), 4) << animator.CurentPlayAnimationName();
            last = now;
        }
        EXPECT_EQ(seen.size(), skeleton.animations.size() + 1) << "all of them, and keeping still";
        // The first animator has to be gone before the next kind gets its own on the same body.
        scene.Destroy(animator);
        Frames(1);
    }
}

TEST_F(MotionsTest, CreaturesStandStillWhileTheyAreFaded) {
    auto& animator = body.GetObject().Add<Component_SkeletonAnimator>(Skeleton::Find("animal"));
    animator.PlayAnimation("hop");
    Frames(20);
    const float height = animator.Now().shift.y;
    EXPECT_GT(height, 0.05f);
    // Fading freezes the pose where it is, and an animation asked for meanwhile is refused with 0.
    // Clearing lets the same hop go on.
    body.FillAlpha(0.5f);
    Frames(100);
    EXPECT_EQ(animator.Now().shift.y, height);
    EXPECT_EQ(animator.PlayAnimation("nod"), 0);
    body.FillClear();
    EXPECT_NEAR(animator.Now().shift.y, height, 0.02f) << "it goes on from there";
    EXPECT_EQ(body.GetObject().Local().alpha, 1);
    animator.Stop();
    Frames(1);
    EXPECT_EQ(animator.Now().shift.y, 0);
    // Once stopped, the animator refuses PlayAnimation, but Play with true starts it again.
    EXPECT_EQ(animator.PlayAnimation("hop"), 0);
    EXPECT_FALSE(animator.Play("sing", true));
    EXPECT_TRUE(animator.Play("hop", true)) << "it may begin again";
    // Ten seconds for a clip of 0.9: the hop has to repeat about eleven times without another
    // taking its place.
    for (int i = 0; i < 600; ++i) {
        Frames(1);
        ASSERT_EQ(animator.CurentPlayAnimationName(), "hop");
    }
    animator.OnTouchPlay();
    Frames(600);
    EXPECT_NE(animator.CurentPlayAnimationName(), "hop") << "only until something else begins";
    EXPECT_EQ(animator.GetDurationAnimationClip("hop"), 0.9f);
}

TEST_F(MotionsTest, AnIdleMotionTurnsRoundAndRoundOrBeginsLater) {
    const IdleMotion round{.sway = -360, .swaySeconds = 3, .turns = true};
    EXPECT_NEAR(round.At(1).angle, -120, 0.01f);
    // One whole round of 3 seconds and a third of the next: the angle starts again with each round
    // instead of growing to -480.
    EXPECT_NEAR(round.At(4).angle, -120, 0.01f);
    std::set<int> begun;
    for (int i = 0; i < 20; ++i) {
        Object& object = scene.Create("leaf");
        object.Add<Component_GameObjBaseAnimTween>(IdleMotion{.bob = {0, 20}, .bobSeconds = 0.5f, .randomDelay = 2});
        int frames = 0;
        // The limit of 200 ends the loop for a leaf that never moves, and the check below then
        // fails. A delay of 2 seconds is at most 120 frames, and one more shows the first
        // movement.
        for (; object.Local().position.y == 0 && frames < 200; ++frames) Frames(1);
        EXPECT_LE(frames, 121);
        begun.insert(frames / 10);
    }
    // Starts are sorted into groups of ten frames; twenty leaves must fall into at least five of
    // them.
    EXPECT_GT(begun.size(), 4U);
}

TEST_F(MotionsTest, WhatWantsTheEyePulsesAndLeavesNoTrace) {
    Object& object = body.GetObject();
    // An alpha other than 1 shows that the pulse works on the object's own value: it swings
    // between 0.4 and 0.8.
    object.SetAlpha(0.8f);
    auto& fade = object.Add<Component_FadeTo>();
    EXPECT_NEAR(object.Local().alpha, 0.4f, 0.001f);
    Frames(21);
    EXPECT_NEAR(object.Local().alpha, 0.8f, 0.01f);
    Frames(21);
    EXPECT_NEAR(object.Local().alpha, 0.4f, 0.03f);
    // Taken away near the lowest point, so that 0.8 can't be reached by the pulse itself but has
    // to be put back.
    scene.Destroy(fade);
    Frames(1);
    EXPECT_EQ(object.Local().alpha, 0.8f);
}

// The idle motion of a widget mixes with others, and leaves it where it was.
TEST_F(MotionsTest, AnIdleMotionLeavesNoTrace) {
    Object& object = scene.Create("arrow");
    // Place, scale and angle all differ from the usual ones, so a reset to defaults would not pass
    // for a return to what was there.
    object.SetLocal({{3, 4}, {2, 2}, 10});
    auto& idle = object.Add<Component_GameObjBaseAnimTween>(
        IdleMotion{.bob = {0, 20}, .sway = 5, .swell = 0.2f, .jitter = {3, 3}, .jitterSeconds = 1});
    ObjectTweens::Start(object, {NamedTween::Kind::PunchScale, "punch", 0.5f, {1, 1}});
    // The punch lasts 0.5 seconds, 30 frames, and is over by now; what is left to undo is the idle
    // motion.
    Frames(50);
    EXPECT_GT((object.Local().position - Vec3(3, 4)).XY().Length(), 5);
    // No frame follows: disabling has to put everything back at once.
    idle.SetEnabled(false);
    EXPECT_NEAR(object.Local().position.y, 4, 1e-4f);
    EXPECT_NEAR(object.Local().scale.x, 2, 1e-4f);
    EXPECT_NEAR(object.Local().angle, 10, 1e-4f);
}

// As often as its seconds allow, and not at all where nobody could see it.
TEST_F(MotionsTest, WhatIsPreciousGlintsNowAndThen) {
    const auto countIn = [&](int seconds, RangeI range) {
        Object& object = scene.Create("chest");
        Picture& picture = object.Add<Picture>();
        object.Add<Component_AutoPlayParticle>("Glint", range);
        int begun = 0, before = 0;
        for (int i = 0; i < seconds * 60; ++i) {
            Quiet::Break();
            Frames(1);
            const int now = int(object.Children().size());
            // Counts a frame in which there are more children than in the one before. From 0 to 1
            // adds one, and from 1 to 0 adds nothing; exchange hands out the old number while
            // storing the new.
            begun += std::exchange(before, now) < now;
        }
        // A grey picture must start no new glint, and five seconds are enough for the last one to
        // end.
        picture.tint.grey = 1;
        Frames(300);
        EXPECT_TRUE(object.Children().empty());
        return begun;
    };
    // One every 3 seconds gives 10 in 31, the extra second being slack. With 2 to 4 seconds
    // between them, a minute holds 60 / 4 = 15 to 60 / 2 = 30, and a range of zeros gives none.
    EXPECT_EQ(countIn(31, {3, 3}), 10);
    const int some = countIn(60, {2, 4});
    EXPECT_TRUE(some >= 15 && some <= 30) << some;
    EXPECT_EQ(countIn(5, {0, 0}), 0);
}

TEST_F(MotionsTest, EndlessEffectsStandOnceForEachOwner) {
    const auto& errors = run.errors;
    const Ref<Object> smoke = ParticleManager::AddLoopedParticlesTo("CloudSmoke", body);
    EXPECT_EQ(errors.Count(), 0);
    // A second request for the same owner gives back the effect that stands there and reports an
    // error. After a removal a new one is made.
    EXPECT_EQ(ParticleManager::AddLoopedParticlesTo("CloudSmoke", body), smoke);
    EXPECT_EQ(errors.Count(), 1);
    ParticleManager::RemoveLoopedParticlesFrom("CloudSmoke", body);
    const Ref<Object> again = ParticleManager::AddLoopedParticlesTo("CloudSmoke", body);
    EXPECT_NE(again, smoke);
    scene.DestroyNow(body.Root());
    EXPECT_FALSE(again) << "it went with its owner";

    std::vector<Ref<ObjectBody>> ducks;
    int made = 0;
    for (int i = 0; i < 100; ++i) {
        ducks.push_back(ObjectBody::MakeNest("duck", nullptr).Add<ObjectBody>());
        made += bool(ParticleManager::AddLoopedParticlesTo("CloudSmoke", *ducks.back()));
    }
    // A hundred owners ask, but only 36 get an effect. Being refused is no error: the count is
    // still 1 below.
    EXPECT_EQ(made, 36);
    ParticleManager::RemoveLoopedParticlesFrom("CloudSmoke", *ducks.front());
    EXPECT_TRUE(ParticleManager::AddLoopedParticlesTo("CloudSmoke", *ducks.back())) << "what is gone doesn't count";
    EXPECT_EQ(errors.Count(), 1);

    const Ref<Object> place = ParticleManager::AddLoopedParticlesAt("FairyDust", {}, "here");
    EXPECT_EQ(ParticleManager::AddLoopedParticlesAt("FairyDust", {}, "here"), place);
    ParticleManager::RemoveLoopedParticlesFrom("FairyDust", "here", true);
    ParticleManager::RemoveLoopedParticlesFrom("FairyDust", "there");
    EXPECT_EQ(errors.Count(), 2);
    // Nothing stands there, and with true that is reported: the count goes from 2 to 3.
    ParticleManager::RemoveLoopedParticlesFrom("FairyDust", "there", true);
    EXPECT_EQ(errors.Count(), 3);
}

TEST_F(MotionsTest, ActionsDoWhatTheirDataSay) {
    Object& object = body.GetObject();
    const Vec3 home = object.Local().position;
    const auto isAt = [&](float x, float y) {
        return (object.Local().position - home - Vec3(x, y, 0)).XY().Length() < 0.01f;
    };
    GameActions::Run(Json::Parse(R"({"steps": [
        {"steps": [{"do": "move", "x": 1, "seconds": 0.5}, {"do": "wait", "delay": 0.5}], "loop": 2},
        {"do": "fade", "by": 0.5, "relative": false, "seconds": 1, "at": 0},
        {"do": "move", "y": 3, "seconds": 0, "delay": 1}, {"do": "show", "on": false}]})"),
                     object);
    // The inner list takes 1 second a round, so its moves end at 0.5 and 1.5 seconds, each adding
    // 1 to x. The fade starts at 0 beside it. The list ends at 2, the move in y waits 1 more, and
    // at 3 seconds the object is hidden; the frames passed are 31, 101 and 191.
    Frames(31);
    EXPECT_TRUE(isAt(1, 0));
    Frames(70);
    EXPECT_TRUE(isAt(2, 0));
    EXPECT_EQ(object.Local().alpha, 0.5f);
    EXPECT_TRUE(object.Active());
    Frames(90);
    EXPECT_TRUE(isAt(2, 3));
    EXPECT_FALSE(object.Active());
}

TEST_F(MotionsTest, ActionsGoThereAndBackAndCanBeStopped) {
    Object& object = scene.Create("arrow");
    object.SetPosition({5, 7});
    const auto run = [&](const char* text, Sequence* next = nullptr) {
        return GameActions::Run(Json::Parse(text), object, next);
    };
    const auto at = [&] { return object.Local().position; };
    // An inner list on one axis, three ways in turn, while another step goes on; the ease holds for each way.
    run(R"({"steps": [
        {"steps": [{"do": "move", "x": 1, "relative": false, "seconds": 1, "ease": 21}], "loop": 3, "back": true, "ease": 0},
        {"do": "turn", "by": 350, "relative": false, "from": false, "at": 0, "seconds": 3}]})");
    // From x = 5 to 1, a quarter of the 4 leaves it at 4. It arrives at 1 second, is back at 5
    // after 2 and at 1 again after 3. An angle of 350 is reached as -10.
    Frames(30);
    EXPECT_NEAR(at().x, 4, 0.01f) << "a quarter of the way in half the time";
    Frames(30);
    EXPECT_NEAR(at().x, 1, 0.01f);
    Frames(60);
    EXPECT_NEAR(at().x, 5, 0.01f);
    Frames(62);
    EXPECT_NEAR(at().x, 1, 0.01f);
    EXPECT_EQ(at().y, 7);
    EXPECT_NEAR(object.Local().angle, -10, 0.01f) << "the shortest way";

    // For ever, with a deed in each round; then somebody ends it, and with it what was to follow.
    int beats = 0, after = 0;
    // The outer function gets the step's data and returns the deed that is done in each round.
    GameActions::RegistGameAction("beat", {"", [&](const Json&) { return [&](Object&, float) { ++beats; }; }});
    Ref<Sequence> beating = run(R"({"steps": [{"steps": [{"do": "wait", "delay": 0.5}, {"do": "beat"}], "loop": 0}]})",
                                &Tweens::New().Call([&] { ++after; }));
    // A round takes 0.5 seconds, so 300 frames hold ten beats; five more are slack.
    Frames(305);
    EXPECT_EQ(beats, 10);
    beating->Kill();
    Frames(60);
    EXPECT_EQ(beats, 10);
    EXPECT_EQ(after, 0);
    // An action without steps lives as long as the sequence that follows it: still there after 30
    // frames, gone once its 1 second is over.
    const Ref<Sequence> empty = run("{}", &Tweens::New().Wait(1).Call([&] { ++after; }));
    Frames(30);
    EXPECT_TRUE(empty) << "what follows belongs to it";
    Frames(40);
    EXPECT_EQ(after, 1);
    EXPECT_FALSE(empty);
}

TEST_F(MotionsTest, ActionsAreKnownByTwoNames) {
    EXPECT_TRUE(GameActions::AddGameAction("Hop", "Up", Json::Parse(R"([{"do": "move", "y": 1}])")));
    // Both names must be new: a known name is refused even with another description, and the
    // reverse.
    EXPECT_FALSE(GameActions::AddGameAction("Hop", "Higher", {}));
    EXPECT_FALSE(GameActions::AddGameAction("Leap", "Up", {}));
    EXPECT_EQ(GameActions::GetActionByDescription("Up")->GetString("name"), "Hop");
    EXPECT_TRUE(Contains(GameActions::GetAllActionsDescription(), "Up"));
    EXPECT_EQ(GameActions::GetDebugInfo(Json::Parse(R"({"steps": [{"do": "sing"}]})")),
              "<color=#ff0000>steps(序列行为)</color>\n");
    // Deleting by the one name must free the other as well.
    GameActions::DeleteGameActionByDescription("Up");
    EXPECT_TRUE(GameActions::IsActionNameNotRegisted("Hop"));
}
} // namespace
