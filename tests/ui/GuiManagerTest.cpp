/*
 * Checks how world points, widgets and pixels map onto one another, and how parts of the screen
 * are cut out by ratio or by size. Each test makes a GameRun, then sets the shared Screen, and the
 * first one the View too; the expected numbers follow from these settings.
 */
#include "ui/GuiManager.h"
#include "engine/widgets/Widget.h"

// A thing of the world, the widget over it and the pixels of both are one place, however the view lies.
TEST(GuiManager, WorldAndWidgetsMeetOnTheScreen) {
    GameRun run;
    Screen::Instance().width = 1000;
    Screen::Instance().height = 500;
    View::Instance().centre = {40, -3};
    View::Instance().size = 5;
    const WorldPoint thing(45, -1);
    // The view's size is half its height, so 500 pixels show 10 units, 50 pixels each: x = 500 + 5
    // * 50, y = 250 + 2 * 50, counted upwards.
    EXPECT_EQ(View::ToPixels(thing), PixelPoint(750, 350));

    const UIPoint over = View::ToUI(thing);
    WidgetRoot& root = WidgetRoot::OnScreen("Root", 0);
    Widget& widget = Widget::Make<Widget>(root.GetObject(), "Over", Rect(over * (Screen::UIHeight / 2), {10, 10}));
    EXPECT_LT((GuiManager::GetWorldPositionOfGUI(widget.GetObject()) - thing).Length(), 1e-4f);

    // The view spans x from 30 to 50 and y from -8 to 2; a point exactly on the right edge is
    // outside.
    EXPECT_TRUE(GuiManager::IsWorldPositionInScreen({49.9f, 1.9f}));
    EXPECT_FALSE(GuiManager::IsWorldPositionInScreen({50, 0}));
}

TEST(GuiManager, PartsOfTheScreen) {
    GameRun run;
    Screen::Instance().width = 1001;
    Screen::Instance().height = 500;
    const Bounds part = GuiManager::GetScreenSpaceRectByRatio({0.1f, 0.5f}, {0.9f, 1});
    // Fractions of a pixel are dropped: 0.9 * 1001 = 900.9 gives 900.
    EXPECT_EQ(part, Bounds::Between({100, 250}, {900, 500}));
    const Bounds land = GuiManager::GetWorldSpaceRectOfScreenByRatio({0.1f, 0.5f}, {0.9f, 1});
    EXPECT_NEAR(View::ToPixels(WorldPoint(land.Right(), land.Bottom())).x, 900, 0.01f);
    EXPECT_NEAR(View::ToPixels(WorldPoint(land.Right(), land.Bottom())).y, 250, 0.01f);
    EXPECT_EQ(GuiManager::GetScreenSpaceRectOfSize({200, 100}), Bounds::Between({400, 200}, {600, 300}));
    // A part wider than the screen starts at 0, not at a negative x, and keeps its full width.
    EXPECT_EQ(GuiManager::GetScreenSpaceRectOfSize({2000, 100}), Bounds::Between({0, 200}, {2000, 300}));

    Object& thing = Scene::Instance().Create("thing");
    struct Case {
        float x, y;
        bool near;
    };
    // The corners differ in reach: at 0.2 from the left the upper one is near, the lower one
    // isn't.
    for (const auto& [x, y, near] : {Case{0.2f, 0.8f, true},
                                     {0.2f, 0.2f, false},
                                     {0.1f, 0.2f, true},
                                     {0.1f, 0.5f, false},
                                     {0.9f, 0.8f, true},
                                     {0.9f, 0.2f, true},
                                     {0.9f, 0.5f, false},
                                     {0.5f, 0.9f, false}}) {
        thing.SetPosition(Vec3(View::ToWorld(PixelPoint(1001 * x, 500 * y))));
        EXPECT_EQ(GuiManager::DrawnObjectIsNearOfBoardCorner(thing), near) << x << " " << y;
    }
}
