/*
 * Runs small visual components frame by frame and checks the colours, positions, scales and angles
 * they reach. One second is 60 frames, from which most of the expected numbers follow. Where a
 * motion goes to and fro or is random, its extreme over many frames is checked instead of one
 * moment.
 */
#include "engine/ObjectTweens.h"
#include "engine/Screen.h"
#include "engine/widgets/Views.h"
#include "Frames.h"
#include "motion/BaseAnimTween.h"
#include "motion/CurveAnimation.h"
#include "motion/ObjectBody.h"
#include "waiting/motion/ColorTo.h"
#include "waiting/motion/Placement.h"
#include "waiting/motion/SkeletonAnimTest.h"
#include "waiting/motion/TweenRandom.h"
#include "waiting/ui/Companions.h"

namespace {
struct SmallMotions : testing::Test {
    // Declared before the scene, as members are initialised in this order and the scene must be
    // taken from the run that has just begun.
    GameRun run;
    Scene& scene = Scene::Instance();
};

TEST_F(SmallMotions, ATextTurnsToAnotherColourAndBack) {
    Label& label = Widget::Make<Label>(scene.Create("screen"), "time", {50, 50});
    const Colour before = label.caption.style.colour;
    auto& shown = label.GetObject().Add<UILabelAutoShowHide>();
    Frames(90);
    // After 90 frames the text is at its faintest, an alpha of 20 out of 255, and after 90 more it
    // is back at full colour.
    EXPECT_NEAR(label.caption.style.colour.a, 20 / 255.f, 0.01f);
    Frames(90);
    EXPECT_EQ(label.caption.style.colour, Rgb(0xF3DD16));
    scene.Destroy(shown);
    auto& red = label.GetObject().Add<Component_ColorTo>(Rgb(0xFF0000));
    Frames(60);
    EXPECT_EQ(label.caption.style.colour, Rgb(0xFF0000));
    scene.Destroy(red);
    Frames(1);
    EXPECT_NE(label.caption.style.colour, before) << "each leaves the colour that it found";
}

TEST_F(SmallMotions, WhatIsInAThingStaysInTheBoxOfItsIdleMotion) {
    ObjectBody& body = ObjectBody::MakeNest("chick", nullptr).Add<ObjectBody>();
    body.GetObject().Add<Component_BaseAnimTween>(IdleMotion{.bob = {0, 0.5f}});
    body.GetObject().Add<Component_LocalPositionFixer>();
    Object& moved = body.LocalPositionAnimTarget();
    moved.SetPosition({1, 2});
    Frames(5);
    // For five frames a position set from outside is left alone; the sixth puts the object back
    // where the idle motion has it.
    EXPECT_EQ(moved.Local().position, Vec3(1, 2));
    Frames(1);
    EXPECT_EQ(moved.Local().position, Vec3(0, 0.5f));
}

TEST_F(SmallMotions, WhatIsPressedGrowsAndShrinksBack) {
    Object& button = scene.Create("button");
    auto& touch = button.Add<ObjectTouchScale>();
    // The comma keeps both calls in the loop, so there is one press for each frame. Six of them
    // add 0.2 to the scale.
    for (int i = 0; i < 6; ++i) touch.Pressed(), Frames(1);
    EXPECT_NEAR(button.Local().scale.x, 1.2f, 0.001f);
    // However long the press goes on, growth ends at 1.35.
    for (int i = 0; i < 60; ++i) touch.Hovered(), touch.Pressed(), Frames(1);
    EXPECT_NEAR(button.Local().scale.x, 1.35f, 0.001f);
    // A press has to be told again in each frame; once the calls stop, the object shrinks by
    // itself.
    Frames(3);
    EXPECT_LT(button.Local().scale.x, 1.35f);
    Frames(20);
    EXPECT_NEAR(button.Local().scale.x, 1, 0.001f);
}

TEST_F(SmallMotions, WaysAndTurns) {
    EXPECT_EQ(DrawQuadratic().GetNewVector(0), Vec2(-10, 100));
    // Both points lie on y = x * x: -10 gives 100, and halfway along the way x is 0.
    EXPECT_EQ(DrawQuadratic().GetNewVector(0.5f), Vec2(0, 0));
    Object& spark = scene.Create("spark");
    spark.SetPosition({5, 0});
    auto& circle = spark.Add<Component_RotationCircle>();
    circle.SetTarget({1, 1});
    Frames(30);
    EXPECT_FALSE(circle.IsArrive());
    Frames(300);
    EXPECT_TRUE(circle.IsArrive());

    Object& wheel = scene.Create("wheel");
    wheel.Add<LoadingIndicator>();
    Frames(60);
    EXPECT_NEAR(wheel.Local().angle, 200, 0.1f);

    Object& leaf = scene.Create("leaf");
    leaf.Add<TweenRandom>();
    float most = 0;
    // The turns are random, so the widest one in ten seconds is kept; it should come close to the
    // limit of 5 degrees.
    for (int i = 0; i < 600; ++i) Frames(1), most = std::max(most, std::abs(leaf.Local().angle));
    EXPECT_NEAR(most, 5, 0.2f);
}

TEST_F(SmallMotions, ACardTurnsLikeADoor) {
    Object& card = scene.Create("card");
    card.SetScale({2, 2});
    auto& player = card.Add<CurveAnimation>();
    // The turn is drawn as a change of width. After half a second the angle is 90 and the width 2
    // * cos 90 = 0, while the height is halfway from 2 to 3. At 180 degrees the width is -2, which
    // mirrors the card.
    player.AddClip({.CurveInfos = {{"", "angleY", {{0, 0}, {1, 180}}}, {"", "height", {{0, 2}, {1, 3}}}}});
    player.Play();
    Frames(30);
    EXPECT_NEAR(card.Local().scale.x, 0, 0.01f);
    EXPECT_NEAR(card.Local().scale.y, 2.5f, 0.01f);
    // One frame more than the second half needs, so the clip has surely reached its last key.
    Frames(31);
    EXPECT_NEAR(card.Local().scale.x, -2, 0.01f) << "its back";
}

TEST_F(SmallMotions, CompanionsComeAndGo) {
    Object& lamp = scene.Create("lamp");
    Object& light = scene.Create("light");
    light.SetActive(false);
    lamp.Add<UIPanel_ComponentCtrl>().orderComponent = light;
    lamp.SetActive(false);
    lamp.SetActive(true);
    EXPECT_TRUE(light.Active());
    lamp.SetActive(false);
    EXPECT_FALSE(light.Active());
    // Both components now act on the same light, and the lamp going off must still switch it off.
    lamp.Add<ObjectEnableActivateObject>().needActivateObj = light;
    lamp.SetActive(true);
    lamp.SetActive(false);
    EXPECT_FALSE(light.Active()) << "the first one takes it away again";

    auto& shield = Widget::Make<UI_RayIgnore>(scene.Create("screen"), "shield", {50, 50});
    EXPECT_TRUE(shield.Feels({5, 5}));
    // Touches inside this zone pass through the shield; it still catches those outside, such as
    // (15, 5).
    shield.SetNotIgnoreScreenZone(Bounds::Between({0, 0}, {10, 10}));
    EXPECT_FALSE(shield.Feels({5, 5}));
    EXPECT_TRUE(shield.Feels({15, 5}));

    auto& veil = Widget::Make<Component_FadeInOut>(scene.Create("screen"), "veil", {50, 50});
    float least = 1;
    for (int i = 0; i < 200; ++i) Frames(1), least = std::min(least, veil.GetObject().Local().alpha);
    EXPECT_NEAR(least, 0.15f, 0.01f);
    // Being above the minimum at the end shows that the veil brightens again after its darkest
    // point.
    EXPECT_GT(veil.GetObject().Local().alpha, 0.15f);
}
} // namespace
