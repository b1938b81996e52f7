/*
 * Draws widget trees on a canvas that writes words instead of painting, and compares the words.
 * WidgetRoot::DrawAll walks the roots, each widget calls the canvas, and Draw hands over the notes
 * and empties them, so each expectation covers one picture. The first test is about order and
 * clipping. The second follows the picture of the scene that is kept behind open panels, from the
 * moment it is taken until it has to be taken anew.
 */
#include "engine/Screen.h"
#include "engine/widgets/Lists.h"
#include "engine/widgets/Views.h"

namespace {
// Writes down what it is asked to draw.
class NotedCanvas : public Canvas {
public:
    std::string notes;
    // Never emptied, so a second "TAKE" in the notes means that the widgets asked with a new key.
    std::set<std::string> scenes;
    std::string Take() { return std::exchange(notes, {}); }

    int Width() const override { return 1920; }
    int Height() const override { return 1080; }
    void DrawPicture(const std::string& name, PixelPoint, float, const Tint&, float, float, bool, Vec2,
                     float) override {
        notes += name + " ";
    }
    void DrawGroundShadow(const std::string&, PixelPoint, float, float) override {}
    void DrawBox(const BoxStyle&, Bounds, float) override {}
    void DrawText(std::string_view text, PixelPoint, const TextStyle&, float, float, Vec2) override {}
    void Fill(Bounds, Colour) override { notes += "veil "; }
    void DrawBaked(const std::string&, Bounds, const std::function<void(Raster&)>&, float, Painting) override {}
    bool HasBehind(const std::string& key) const override { return scenes.contains(key); }
    void DrawBehind(const std::string& key, Colour, float) override {
        notes += scenes.insert(key).second ? "TAKE " : "scene ";
    }
    void DrawTogether(const std::string&, const std::function<void()>& draw, PixelPoint, float, Vec2, float) override {
        notes += "(";
        draw();
        notes += ") ";
    }
    // Notes the full height, twice the extent, so a view 200 high opens with "[200".
    void PushClip(Bounds area) override { notes += "[" + std::to_string(int(area.extents.y * 2)) + " "; }
    void PopClip() override { notes += "] "; }
};

struct DrawingTest : testing::Test {
    GameRun run;
    NotedCanvas canvas;
    // The back root has the lower number and is drawn first, whatever the order in which widgets
    // were added.
    WidgetRoot *front = &WidgetRoot::OnScreen("front", 2), *back = &WidgetRoot::OnScreen("back", 1);
    DrawingTest() {
        // The same size as NotedCanvas reports, so that layout and canvas agree.
        Screen::Instance().width = 1920;
        Screen::Instance().height = 1080;
    }
    std::string Draw() {
        WidgetRoot::DrawAll(canvas);
        return canvas.Take();
    }
    // The name serves for the object and for its picture, and so turns up in the notes.
    static Widget& Show(Object& in, const char* name, const Rect& at = {50, 50}) {
        return Widget::Make<Sprite>(in, name, at, name);
    }
};

TEST_F(DrawingTest, WidgetsLieInTheOrderOfTheTreeAndInsideTheirFrames) {
    Widget& a = Show(front->GetObject(), "a");
    Show(back->GetObject(), "b");
    Show(front->GetObject(), "c");
    Show(a.GetObject(), "a1");
    // A child follows its parent and comes before the parent's next sibling.
    EXPECT_EQ(Draw(), "b a a1 c ");
    // A higher order moves the widget behind c in the drawing, and its child goes along.
    a.GetObject().SetOrder(1);
    EXPECT_EQ(Draw(), "b c a a1 ");
    a.Show(false);

    ScrollView& view = front->GetObject().AddChild("view").Add<ScrollView>();
    view.size = {300, 200};
    Grid& grid = view.Add<Grid>("grid", Rect());
    grid.cell = {300, 150};
    // A view 200 high shows one row of 150 and a part of the next, so two of the four are drawn.
    for (const char* row : {"row1", "row2", "row3", "row4"}) Show(grid.GetObject(), row, grid.cell);
    grid.Reposition();
    Show(front->GetObject(), "d");
    EXPECT_EQ(Draw(), "b c [200 row1 row2 ] d ") << "what is far outside isn't drawn";
}

TEST_F(DrawingTest, TheSceneBehindPanelsIsTakenOnce) {
    Show(back->GetObject(), "hud");
    EXPECT_FALSE(WidgetRoot::HidesWorld(canvas));
    const auto open = [&](const char* name) -> Panel& {
        Panel& panel = Widget::Make<Panel>(front->GetObject(), name, {1920, 1080});
        // The backdrop lies beside the inner panel and not in it, so a scaled inner panel leaves
        // the backdrop as it is.
        panel.Add<Backdrop>("backdrop", panel.Area(), Colour{});
        Show(panel.Add<Panel>("moving", panel.Area()).GetObject(), name);
        return panel;
    };
    Panel& first = open("first");
    EXPECT_FALSE(WidgetRoot::HidesWorld(canvas)) << "it must be drawn once more";
    EXPECT_EQ(Draw(), "hud TAKE first ");
    EXPECT_TRUE(WidgetRoot::HidesWorld(canvas));
    EXPECT_EQ(Draw(), "scene first ");
    Panel& second = open("second");
    // One picture of the scene serves both: the upper backdrop only lays a veil over the first
    // panel.
    EXPECT_EQ(Draw(), "scene first veil second ");
    first.Show(false);
    // With the lower panel gone, the backdrop of the second has to show the scene itself.
    EXPECT_EQ(Draw(), "scene second ");
    second.Show(false);
    EXPECT_EQ(Draw(), "hud ");
    first.Show(true);
    EXPECT_EQ(Draw(), "hud TAKE first ") << "the world has changed meanwhile";

    // While the backdrop comes, the world can still be seen.
    Object& backdrop = *first.GetObject().Find("backdrop");
    backdrop.SetAlpha(0.5f);
    EXPECT_FALSE(WidgetRoot::HidesWorld(canvas));
    // The picture taken before is used again, but half transparent, so the hud under it must be
    // drawn as well.
    EXPECT_EQ(Draw(), "hud scene first ");
    backdrop.SetAlpha(1);
    // What moves is drawn as one picture.
    first.GetObject().Find("moving")->Get<Panel>()->motion.scale = 0.9f;
    EXPECT_EQ(Draw(), "scene (first ) ");
}
} // namespace
