/*
 * Checks the scale and lean animations of a body when they start over or meet each other: a new
 * one must not build on a half-finished one, and the body must end in its original local
 * transform.
 */
#include "motion/ObjectAnim.h"
#include "Frames.h"

namespace {
struct ObjectAnimTest : testing::Test {
    GameRun run;
    Scene& scene = Scene::Instance();
    ObjectBody& body = ObjectBody::MakeNest("chick", nullptr).Add<ObjectBody>();
};

TEST_F(ObjectAnimTest, APunchStartsAndEndsAtRestWhateverWentBefore) {
    Tween::ScaleTo(body, "Shrink", 1, {0.2f, 0.2f});
    Frames(30);
    EXPECT_LT(body.GetObject().Local().scale.x, 0.7f);
    Tween::PunchScale(body, "Punch");
    // The shrinking was on its way to 0.2, and the punch has to set the full size at once, before
    // a frame passes.
    EXPECT_EQ(body.GetObject().Local().scale, Vec2(1, 1));
    Frames(100);
    EXPECT_TRUE(body.AtOriginalLocalTransform());
}

TEST_F(ObjectAnimTest, AppearingDoesNotPileUp) {
    ObjectAnim::PlayNewObjectAppear(body);
    Frames(5);
    const Vec2 grown = body.GetObject().Local().scale;
    ObjectAnim::PlayNewObjectAppear(body);
    ObjectAnim::PlayHitBoundary(body);
    // Neither a second appearance nor a hit at the boundary may disturb the one that is running.
    EXPECT_EQ(body.GetObject().Local().scale, grown);
    Frames(40);
    EXPECT_FALSE(Tween::ObjectHasScaleAnimPlaying(body));
    ObjectAnim::PlayNewObjectAppear(body);
    EXPECT_TRUE(Tween::ObjectHasScaleAnimPlaying(body));
}

TEST_F(ObjectAnimTest, APartnerLeansTowardsTheMergeAndComesBack) {
    body.Root().SetPosition({2, 1, 0});
    ObjectAnim::PlayPotentialMatch(body, {2, 5});
    Frames(21);
    EXPECT_NEAR(body.DrawnObjectPosition2D().y, 1.75f, 0.02f);
    // Only the drawn object leans, by 0.75 towards y = 5; the body's own position must stay.
    EXPECT_EQ(body.Position2D(), WorldPoint(2, 1));
    Frames(50);
    ObjectAnim::StopPotentialMatch(body);
    Frames(15);
    EXPECT_TRUE(body.AtOriginalLocalTransform());
}
} // namespace
