/*
 * Checks how far a layer moves along with the view, and how the children of a wrapping layer jump
 * ahead to cover new ground. Look moves the view and runs a frame; the tests then read local
 * positions.
 */
#include "motion/ParallaxLayer.h"
#include "engine/Screen.h"

namespace {
struct ParallaxLayerTest : testing::Test {
    GameRun run;
    Object& layer = Scene::Instance().Create("layer");
    using Kind = ParallaxLayer::ParallaxTypeID;

    void Look(float x, float y) {
        View::Instance().centre = {x, y};
        Scene::Instance().Frame();
    }
};
} // namespace

TEST_F(ParallaxLayerTest, LayersMoveAtTheirOwnRate) {
    struct Case {
        ParallaxLayer::Settings settings;
        Vec2 after;
    };
    // With factor 0.5, a view moved by (4, 2) carries (1, 2) to (3, 3), and a foreground goes the
    // other way to (-1, 1). In the third case the view stands at originPoint, so x gains nothing,
    // and y is locked.
    for (const Case& c :
         std::vector<Case>{{{.movementFactor = 0.5f}, {3, 3}},
                           {{.type = Kind::Foreground, .movementFactor = 0.5f}, {-1, 1}},
                           {{.movementFactor = 0.5f, .originPoint = {4, 0}, .y = {.locked = true}}, {1, 2}}}) {
        Object& moved = Scene::Instance().Create("moved");
        moved.SetPosition({1, 2, 7});
        moved.Add<ParallaxLayer>(c.settings);
        Look(0, 0);
        Look(4, 2);
        EXPECT_EQ(moved.Local().position.XY(), c.after);
        EXPECT_EQ(moved.Local().position.z, 7);
    }
}

// Its children lie at -10 and 10, so they repeat themselves every 32 units.
TEST_F(ParallaxLayerTest, AFewThingsCoverALandWithoutEnd) {
    Object &left = layer.AddChild("left"), &right = layer.AddChild("right");
    left.SetPosition({-10, 0});
    right.SetPosition({10, 0});
    layer.Add<ParallaxLayer>(ParallaxLayer::Settings{.x = {.wraps = true, .limits = std::pair{-30.f, 100.f}}});
    Look(0, 0);
    Look(46, 0); // the strip goes from 30 to 62 now; the left one was 40 short of it
    // The left one jumps two whole repeats, -10 + 64 = 54, the right one a single repeat, 10 + 32
    // = 42.
    EXPECT_EQ(left.Local().position.x, 54);
    EXPECT_EQ(right.Local().position.x, 42);
    Look(-200, 0); // where nothing wraps
    EXPECT_EQ(left.Local().position.x, 54);
}
