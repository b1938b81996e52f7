#include "engine/widgets/Controls.h"
#include "engine/widgets/Finger.h"
#include "engine/widgets/Lists.h"

namespace {
struct TouchesTest : testing::Test {
    GameRun run;
    Finger finger;
    WidgetRoot& root = WidgetRoot::OnScreen("root", 0);
    std::string heard;

    TouchArea& Place(Object& in, const char* name, const Rect& at) {
        TouchArea& area = Widget::Make<TouchArea>(in, name, at);
        area.onClick = [=, this] { heard += std::string(name) + " "; };
        area.onPress = [=, this](bool down) { heard += down ? "(" : ")"; };
        return area;
    }
    std::string Heard() { return std::exchange(heard, {}); }
};

TEST_F(TouchesTest, TheFrontMostTakesTheTouchAndKeepsIt) {
    TouchArea& back = Place(root.GetObject(), "back", {400, 400});
    TouchArea& front = Place(root.GetObject(), "front", {{150, 0}, {100, 400}});
    finger.Tap({-50, 0});
    finger.Tap({150, 0});
    EXPECT_EQ(Heard(), "()back ()front ");
    // Lifted elsewhere, it is no click; and nobody else hears of it.
    finger.Press({150, 0});
    finger.Lift({-100, 0});
    EXPECT_EQ(Heard(), "()");
    // Two fingers press once.
    Finger second(1);
    finger.Press({150, 0});
    second.Press({150, 10});
    second.Lift();
    finger.Lift();
    EXPECT_EQ(Heard(), "()front ");
    // One that is disabled or hidden lets touches through.
    front.SetEnabled(false);
    finger.Tap({150, 0});
    back.Show(false);
    finger.Tap({150, 0});
    EXPECT_EQ(Heard(), "()back ");
    EXPECT_FALSE(Touches::Covers(PixelPoint(640, 360)));
}

TEST_F(TouchesTest, WhatIsTakenIsNotTheWorldsUntilTheFingerIsGone) {
    Panel& panel = Widget::Make<Panel>(root.GetObject(), "panel", {400, 400});
    Place(panel.GetObject(), "button", {100, 100});
    finger.Press({0, 0});
    EXPECT_TRUE(Touches::Instance().Has(0));
    finger.Lift();
    EXPECT_TRUE(Touches::Instance().Has(0)) << "the world still sees the touch end";
    finger.Press({300, 0});
    EXPECT_FALSE(Touches::Instance().Has(0));
    finger.Lift();
    Heard();
    // A panel on its way out hears nothing more, and still covers what is behind.
    panel.deaf = true;
    finger.Press({0, 0});
    EXPECT_TRUE(Touches::Instance().Has(0));
    EXPECT_EQ(Heard(), "");
}

TEST_F(TouchesTest, AHurriedFingerHitsNothingBehindAPanelThatItHasClosed) {
    Place(root.GetObject(), "shop", {100, 100});
    Panel& layer = Widget::Make<Panel>(root.GetObject(), "layer", {400, 400});
    Panel& panel = layer.Add<Panel>("panel", Rect(400, 400));
    TouchArea& cross = Place(panel.GetObject(), "cross", {100, 100});
    cross.onClick = [&] { panel.Show(false); };
    for (int i = 0; i < 4; ++i, Finger::Wait(12)) finger.Tap({0, 0});
    EXPECT_EQ(Heard(), "()");
    Finger::Wait(20);
    finger.Tap({0, 0});
    EXPECT_EQ(Heard(), "()shop ");
    // The next panel's button is meant.
    panel.Show(true);
    finger.Tap({0, 0});
    Place(layer.GetObject(), "next", {100, 100});
    finger.Tap({0, 0});
    EXPECT_EQ(Heard(), "()()next ");
}

TEST_F(TouchesTest, AHurriedFingerClosesNothingThatItHasJustOpened) {
    Panel& main = Widget::Make<Panel>(root.GetObject(), "main", {400, 400});
    TouchArea& door = Place(main.GetObject(), "door", {100, 100});
    const auto open = [this](const char* what) -> TouchArea& {
        return Place(Widget::Make<Panel>(root.GetObject(), "panel", {400, 400}).GetObject(), what, {100, 100});
    };
    door.onClick = [&] {
        TouchArea& cross = open("cross");
        cross.wantsThought = true;
        // The next panel's cross is meant, also while the first one is still going.
        cross.onClick = [&] { open("next cross").wantsThought = true; };
    };
    for (int i = 0; i < 3; ++i, Finger::Wait(12)) finger.Tap({0, 0});
    EXPECT_EQ(Heard(), "()");
    Finger::Wait(20);
    finger.Tap({0, 0});
    finger.Tap({0, 0});
    EXPECT_EQ(Heard(), "()()next cross ");
    // So is whatever else comes below the finger of somebody who knows the way.
    Finger::Wait(20);
    TouchArea& clear = open("clear");
    clear.onClick = [&] { open("finish"); };
    finger.Tap({0, 0});
    finger.Tap({0, 0});
    EXPECT_EQ(Heard(), "()()finish ");
}

TEST_F(TouchesTest, AHurriedSecondTapOnWhatHasGoneIsNotTheWorlds) {
    TouchArea& button = Place(root.GetObject(), "button", {100, 100});
    button.onClick = [&] { button.Show(false); };
    finger.Tap({0, 0});
    finger.Press({300, 0});
    EXPECT_FALSE(Touches::Instance().Has(0)) << "elsewhere";
    finger.Lift();
    finger.Press({10, 0});
    EXPECT_TRUE(Touches::Instance().Has(0));
    finger.Lift();
    Finger::Wait(20);
    finger.Press({10, 0});
    EXPECT_FALSE(Touches::Instance().Has(0)) << "later";
}

TEST_F(TouchesTest, ASmallButtonIsHitBesideItUnlessSomethingElseIsThere) {
    TouchArea& window = Place(root.GetObject(), "window", {800, 800});
    Place(window.GetObject(), "small", {40, 40});
    Place(window.GetObject(), "other", {{60, 0}, {60, 60}});
    finger.Tap({-40, 0}); // inside the window only
    finger.Tap({35, 0});  // on the other one's edge
    finger.Tap({-60, 0});
    EXPECT_EQ(Heard(), "()small ()other ()window ");
    Place(root.GetObject(), "nothing", {}); // there was no room for it
    finger.Tap({0, 0});
    EXPECT_EQ(Heard(), "()small ");
}

TEST_F(TouchesTest, ADragAlwaysEnds) {
    TouchArea& area = Place(root.GetObject(), "area", {200, 200});
    Vec2 moved;
    area.onDrag = [&](Vec2 by) { moved += by; };
    area.onDragEnd = [this] { heard += "end "; };
    finger.Press({0, 0});
    finger.Move({4, 0}); // a finger trembles
    EXPECT_EQ(moved, Vec2());
    finger.Move({300, 30});
    finger.Lift({900, 30});
    EXPECT_NEAR(moved.x, 896, 0.1f);
    EXPECT_EQ(Heard(), "()end ");

    const auto drag = [&] {
        finger.Press({0, 0});
        finger.Move({50, 0});
        Heard();
    };
    drag();
    area.Show(false);
    EXPECT_EQ(Heard(), ")end ");
    finger.Lift();
    EXPECT_EQ(Heard(), "");
    area.Show(true);
    drag();
    Scene::Instance().Destroy(area.GetObject());
    Finger::Wait(1);
    EXPECT_EQ(Heard(), ")end ");
}

// Also when it comes back from beyond the end.
TEST_F(TouchesTest, AKnobStaysUnderTheFinger) {
    const BoxStyle plain;
    Slider& slider = Widget::Make<Slider>(root.GetObject(), "slider", {400, 60}, plain, plain, plain);
    slider.Set(0.5f);
    finger.Press({0, 0});
    finger.Move({300, 0});
    EXPECT_EQ(slider.Value(), 1);
    finger.Move({100, 0});
    EXPECT_NEAR(slider.Value(), 0.75f, 0.01f);
    finger.Lift({-300, 0});
    EXPECT_EQ(slider.Value(), 0);
}

TEST_F(TouchesTest, AScrollViewTakesOverFromItsButtonsAndClipsThem) {
    ScrollView& view = Widget::Make<ScrollView>(root.GetObject(), "view", {200, 300});
    Grid& grid = view.Add<Grid>("grid", Rect());
    grid.cell = {200, 100};
    grid.gap = {};
    for (const char* name : {"a", "b", "c", "d", "e", "f"}) Place(grid.GetObject(), name, grid.cell);
    grid.Reposition();
    finger.Tap({0, 100});
    finger.Tap({0, 160});  // beyond the view's edge, where nothing is
    finger.Tap({0, -200}); // on "d", which can't be seen
    EXPECT_EQ(Heard(), "()a ");

    finger.Press({0, -100});
    finger.Move({0, -60});
    EXPECT_EQ(Heard(), "()") << "the button is let go";
    finger.Move({0, 100});
    Finger::Wait(30); // the finger rests, so nothing glides on
    finger.Lift();
    EXPECT_NEAR(view.Value(), 200 / 300.f, 0.01f);
    Heard();
    finger.Tap({0, 100});
    EXPECT_EQ(Heard(), "()c ");

    // Pulled over its end it springs back.
    finger.Press({0, 0});
    finger.Move({0, 500});
    finger.Lift();
    Finger::Wait(60);
    EXPECT_EQ(view.Value(), 1);
    // With stops it rests where no row is cut, and at the end.
    view.stops = {0, 100, 200, 270};
    view.SetValue(130 / 300.f);
    Finger::Wait(60);
    EXPECT_NEAR(view.Value(), 100 / 300.f, 0.001f);
    view.SetValue(0.99f);
    Finger::Wait(60);
    EXPECT_EQ(view.Value(), 1);
    view.stops.clear();
    // A widget somewhere inside is brought into view, by as little as it takes.
    view.Reveal(*grid.GetObject().Children()[1]->Get<TouchArea>());
    EXPECT_NEAR(view.Value(), 100 / 300.f, 0.01f);
    // When the content shrinks, what is left is in view.
    for (int i = 1; i < 6; ++i) grid.GetObject().Children()[std::size_t(i)]->SetActive(false);
    grid.Reposition();
    Heard();
    finger.Tap({0, 100});
    EXPECT_EQ(Heard(), "()a ");

    // Another list takes the place of this one.
    Scene::Instance().Destroy(grid.GetObject());
    Grid& next = view.Add<Grid>("next", Rect());
    next.cell = {200, 100};
    Place(next.GetObject(), "new", next.cell);
    next.Reposition();
    finger.Tap({0, 100});
    EXPECT_EQ(Heard(), "()new ");
}
// Whoever stops a list doesn't want to buy what lies under the finger.
TEST_F(TouchesTest, ATouchStopsWhatGlidesAndClicksNothing) {
    ScrollView& view = Widget::Make<ScrollView>(root.GetObject(), "view", {200, 300});
    Grid& grid = view.Add<Grid>("grid", Rect());
    grid.cell = {200, 100};
    for (int i = 0; i < 200; ++i) Place(grid.GetObject(), "row", grid.cell);
    grid.Reposition();
    for (const int wait : {1, 10, 30}) {
        finger.Press({0, -100});
        for (float y = -60; y < 100; y += 40) finger.Move({0, y});
        finger.Lift();
        Finger::Wait(wait);
        Heard();
        finger.Press({0, 0});
        const float value = view.Value();
        Finger::Wait(20);
        EXPECT_EQ(view.Value(), value) << wait;
        finger.Lift();
        EXPECT_EQ(Heard(), "") << wait;
        finger.Tap({0, 0});
        EXPECT_EQ(Heard(), "()row ") << wait;
    }
}
TEST_F(TouchesTest, AListGlidesToAPlaceByItselfUntilAFingerTakesIt) {
    ScrollView& view = Widget::Make<ScrollView>(root.GetObject(), "view", {200, 300});
    view.Add<Widget>("long", Rect(200, 1300)); // 1000 of it are hidden
    const auto after = [&](int frames) {
        Finger::Wait(frames);
        return view.Before();
    };
    int arrived = 0;
    const auto count = [&arrived] { ++arrived; };
    view.GlideTo(0.8f, {.atEnd = count});
    EXPECT_FLOAT_EQ(after(1), 100); // an eighth of the way
    EXPECT_FLOAT_EQ(after(1), 187.5f);
    EXPECT_EQ(after(90), 800);
    view.GlideTo(-1, {.seconds = 0.5f, .atEnd = count});
    EXPECT_GT(after(29), 0);
    EXPECT_EQ(after(2), 0);
    view.GlideToPlace(300, {.speed = 600, .wait = 0.5f, .atEnd = count});
    EXPECT_EQ(after(29), 0);
    EXPECT_NEAR(after(15), 140, 11);
    EXPECT_EQ(after(20), 300);
    EXPECT_EQ(arrived, 3);

    // Out of sight it stays until it has arrived, though other things come meanwhile; then it springs back.
    view.GlideToPlace(1300, {.seconds = 1, .atEnd = count});
    Finger::Wait(50);
    view.Settle();
    EXPECT_EQ(view.After(), 0);
    EXPECT_EQ(arrived, 3);
    EXPECT_EQ(after(90), 1000);
    EXPECT_EQ(arrived, 4);

    view.GlideFromStart({.seconds = 1, .atEnd = count});
    EXPECT_EQ(view.Before(), 0);
    Finger::Wait(20);
    finger.Press({0, 0});
    const float caught = view.Before();
    EXPECT_GT(caught, 0);
    finger.Lift();
    EXPECT_EQ(after(60), caught);
    EXPECT_EQ(arrived, 4);
}
// A bubble over the board goes where the view goes.
TEST_F(TouchesTest, WidgetsStandInTheWorldToo) {
    Object& world = Scene::Instance().Create("world");
    world.Add<WidgetRoot>(WidgetRoot::Space::World, -1);
    Object& bubble = world.AddChild("bubble");
    bubble.SetScale(1 / 240.f);
    bubble.SetPosition({3, 2});
    Place(bubble, "tap", {240, 240});
    View::Instance().centre = {3, 2};
    View::Instance().size = 4;
    finger.Tap({60, 60});
    View::Instance().centre = {1, 2};
    finger.Tap({0, 0});
    finger.Tap({270, 0});
    EXPECT_EQ(Heard(), "()tap ()tap ");

    // One that shares the finger is tapped, and the map can still be moved from there.
    bubble.GetInChildren<TouchArea>()->sharesFinger = true;
    finger.Press({270, 0});
    EXPECT_FALSE(Touches::Instance().Has(0));
    finger.Lift();
    EXPECT_EQ(Heard(), "()tap ");
    finger.Press({270, 0});
    View::Instance().centre = {2, 2}; // the map follows the finger
    finger.Lift({135, 0});
    EXPECT_EQ(Heard(), "()");
}
} // namespace
