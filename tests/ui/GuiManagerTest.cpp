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
    EXPECT_EQ(View::ToPixels(thing), PixelPoint(750, 350));

    const UIPoint over = View::ToUI(thing);
    WidgetRoot& root = WidgetRoot::OnScreen("Root", 0);
    Widget& widget = Widget::Make<Widget>(root.GetObject(), "Over", Rect(over * (Screen::UIHeight / 2), {10, 10}));
    EXPECT_LT((GuiManager::GetWorldPositionOfGUI(widget.GetObject()) - thing).Length(), 1e-4f);

    EXPECT_TRUE(GuiManager::IsWorldPositionInScreen({49.9f, 1.9f}));
    EXPECT_FALSE(GuiManager::IsWorldPositionInScreen({50, 0}));
}
