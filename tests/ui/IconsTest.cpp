/*
 * Checks what is drawn for things shown inside widgets, for sparks over a widget, for flashes on a
 * picture and for several icons merged into one. The drawing tests go through a canvas that
 * records each picture's place, size and alpha under its name instead of painting it. A test lets
 * frames pass, draws, and reads the record; the last two look at the objects themselves.
 */
#include "ui/Icons.h"
#include "engine/Drawable.h"
#include "engine/Quiet.h"
#include "engine/Screen.h"
#include "engine/widgets/Finger.h"
#include "Frames.h"
#include "motion/Sparkle.h"
#include "ui/Flasher.h"
#include "ui/MergedImage.h"
#include "ui/Templates.h"

namespace {
// Writes down where pictures are drawn.
class PlacesCanvas : public Canvas {
public:
    struct Drawn {
        PixelPoint at;
        float size, alpha;
    };
    // Of several pictures with one name the last one drawn stays.
    std::map<std::string, Drawn> drawn;
    int Width() const override { return Screen::Instance().width; }
    int Height() const override { return Screen::Instance().height; }
    void DrawPicture(const std::string& name, PixelPoint at, float size, const Tint&, float alpha, float, bool, Vec2,
                     float) override {
        drawn[name] = {at, size, alpha};
    }
    // Only DrawPicture leaves a record, so boxes, shadows, text and baked pictures don't disturb a
    // count of what was drawn.
    void DrawGroundShadow(const std::string&, PixelPoint, float, float) override {}
    void DrawBox(const BoxStyle&, Bounds, float) override {}
    void DrawText(std::string_view, PixelPoint, const TextStyle&, float, float, Vec2) override {}
    void Fill(Bounds, Colour) override {}
    void DrawBaked(const std::string&, Bounds, const std::function<void(Raster&)>&, float, Painting) override {}
    void PushClip(Bounds) override {}
    void PopClip() override {}
};

struct IconsTest : testing::Test {
    GameRun run;
    PlacesCanvas canvas;
    IconsTest() {
        // A hen three units wide, whose middle is one unit above its feet, with a chick on it.
        Templates::Add("Hen", [](Object& root) {
            Picture& hen = root.Add<Picture>();
            hen.name = "hen";
            hen.size = 3;
            hen.offset = {0, 1};
            Object& chick = root.AddChild("chick");
            chick.SetPosition({0.5f, 1});
            chick.Add<Picture>().name = "chick";
        });
    }
    // Draws the world, which must add nothing, and then the widgets. A thing shown in an icon has
    // to come out with its widget and not a second time as a part of the land. Each call starts
    // with an empty record, so references into the old one end here.
    void Draw() {
        canvas.drawn.clear();
        Drawable::DrawAll(canvas);
        EXPECT_TRUE(canvas.drawn.empty()) << "it isn't in the world";
        WidgetRoot::DrawAll(canvas);
    }
};

TEST_F(IconsTest, AThingStandsWhereItsWidgetIs) {
    Finger::SetScreen(1920, 1080);
    View::Instance().centre = {7, 3};
    View::Instance().size = 5;
    Object& world = Scene::Instance().Create("bubbles");
    world.Add<WidgetRoot>(WidgetRoot::Space::World, -1);
    // The same panel is tried under a root on the screen and under one that hangs in the world;
    // the expected pixels differ by the unit alone, and by the alignment.
    for (Object* root : {&WidgetRoot::OnScreen("screen", 0).GetObject(), &world.AddChild("bubble")}) {
        const bool onScreen = root->Name() == "screen";
        if (!onScreen) root->SetScale(1 / 240.f);
        if (!onScreen) root->SetPosition({7, 3});
        // In the world 1080 pixels show 10 units, 108 each, and the root's scale of 1/240 makes a
        // widget's unit 0.45 pixels.
        const float unit = onScreen ? 1 : 1080 / 10.f / 240;
        Panel& panel = Widget::Make<Panel>(*root, "panel", {{100, 200}, {400, 400}});
        panel.GetObject().SetAlpha(0.5f);
        auto& icon = panel.Add<Component_UIDrawnObjectIcon>("icon", {{-50, 0}, {120, 90}});
        icon.Set("Hen", true);
        icon.alignToBottom = onScreen;
        icon.scale = 0.5f;
        for (int i = 0; i < 3; ++i) { // fitted again, it is as large as before
            icon.GetObject().SetScale(1 + float(i % 2));
            Draw();
        }
        const auto& hen = canvas.drawn["hen"];
        // Three units are fitted into the smaller side of the box, 90, and halved by the scale:
        // 45, so one unit of the hen's world becomes 15.
        EXPECT_NEAR(hen.size, 45 * unit, 0.1f);
        EXPECT_NEAR(hen.at.x, 960 + 50 * unit, 0.1f);
        // At the bottom the picture's middle is 45 - 22.5 = 22.5 below that of the box. Without
        // the alignment both middles meet, whatever the hen's own offset of one unit.
        EXPECT_NEAR(hen.at.y, 540 + (200 - (onScreen ? 22.5f : 0)) * unit, 0.1f);
        // The panel's alpha counts once for the hen; counted twice it would be 0.25.
        EXPECT_EQ(hen.alpha, 0.5f);
        // The chick stands half a unit aside, and 0.5 * 15 = 7.5.
        EXPECT_NEAR(canvas.drawn["chick"].at.x - hen.at.x, 7.5f * unit, 0.1f);

        const std::size_t before = Scene::Instance().Count();
        icon.Set("icon_Coins");
        Finger::Wait(1);
        // The difference is taken a frame after the change and includes whatever the new picture
        // itself needs.
        EXPECT_EQ(Scene::Instance().Count(), before - 3) << "what it showed has gone";
        Draw();
        EXPECT_EQ(canvas.drawn.size(), 1u);
        // Removed at once, so that the round for the next root starts without this panel.
        Scene::Instance().DestroyNow(panel.GetObject());
    }
}

TEST_F(IconsTest, SparksComeAndGoWithTheirWidget) {
    Finger::SetScreen(1920, 1080);
    Widget& card = WidgetRoot::OnScreen("screen", 0).GetObject().AddChild("card").Add<Widget>();
    card.size = {200, 300};
    const auto sparks = [&] {
        Draw();
        return canvas.drawn.contains("fx_Spark");
    };
    Sparkle::Burst(card);
    Frames(10);
    EXPECT_TRUE(sparks());
    Frames(60);
    EXPECT_FALSE(sparks()) << "once";
    Sparkle::Over(card);
    Frames(60);
    EXPECT_TRUE(sparks());
    card.Show(false);
    EXPECT_FALSE(sparks());
    card.Show(true);
    // Quiet::Resting is turned from seconds into frames, 60 to a second. After that long the
    // sparks are still drawn but have stopped moving, which the next 20 frames confirm.
    Frames(int(Quiet::Resting) * 60);
    EXPECT_TRUE(sparks());
    const PixelPoint there = canvas.drawn["fx_Spark"].at;
    const float size = canvas.drawn["fx_Spark"].size;
    Frames(20);
    EXPECT_TRUE(sparks());
    EXPECT_EQ(canvas.drawn["fx_Spark"].at, there) << "it rests with the land";
    EXPECT_EQ(canvas.drawn["fx_Spark"].size, size);
    Sparkle::Over(card, false);
    EXPECT_FALSE(sparks());
}

TEST_F(IconsTest, AFlashLeavesTheColoursAsTheyAre) {
    Object& hen = *Templates::Make("Hen");
    Picture& picture = *hen.Get<Picture>();
    picture.tint.grey = 1;
    Flasher::FlashWhite(hen);
    EXPECT_EQ(picture.tint.light, 1);
    // The flash is still running, so the nudge is dropped and doesn't touch the hue.
    Flasher::NudgeHue(hen, true);
    EXPECT_EQ(picture.tint.hue, 0) << "one at a time";
    Finger::Wait(5);
    EXPECT_GT(picture.tint.light, 0);
    EXPECT_LT(picture.tint.light, 1);
    picture.tint = {.look = Tint::Look::Glow, .light = 0.2f}; // meanwhile its land comes alive, and it may merge
    Finger::Wait(6);
    EXPECT_FALSE(Flasher::IsFlashing(hen));
    // The flash ends without putting back the tint it found at its start; that would have wiped
    // out the one set in the meantime.
    EXPECT_EQ(picture.tint, (Tint{.look = Tint::Look::Glow, .light = 0.2f}));
}
TEST_F(IconsTest, SeveralIconsAreOnePicture) {
    WidgetRoot& root = Scene::Instance().Create("UI").Add<WidgetRoot>(WidgetRoot::Space::Screen, 0);
    MergedImage& image = Widget::Make<MergedImage>(
        root.GetObject(), "image", {400, 400},
        std::vector<MergedImage::MergedImageItem>{
            {"Boost_WR", 1, {{50, 0}, {80, 80}}}, {"PR_A1", 3}, {"Light2ForPic", 2, {{0, 20}, {10, 10}}}});
    const auto icons = [&] {
        std::vector<std::pair<std::string, float>> all;
        // Icons replaced by a refresh may still be among the children until they are really
        // removed, so destroyed ones are skipped.
        for (Object* icon : image.GetObject().Children())
            if (!icon->Destroyed()) all.emplace_back(icon->Get<Sprite>()->name, icon->Get<Widget>()->size.x);
        return all;
    };
    using All = std::vector<std::pair<std::string, float>>;
    // The number after the name decides the order, not the place in the list; an item without a
    // rectangle has the width 0.
    EXPECT_EQ(icons(), (All{{"Boost_WR", 80}, {"Light2ForPic", 10}, {"PR_A1", 0}}));
    image.PageRefresh_BattlePass();
    // The battle pass brings its own sizes in place of those that were given.
    EXPECT_EQ(icons(), (All{{"Boost_WR", 210}, {"Light2ForPic", 450}, {"PR_A1", 95}}));
    Finger::Wait(75); // a quarter of its turn
    const Ref<Object> light = image.GetObject().Find("pic2");
    // A quarter turn clockwise is 270 degrees here, so a full turn takes 300 frames.
    EXPECT_NEAR(light->Local().angle, 270, 2);
    EXPECT_EQ(light->Local().position.XY(), (Vec2{0, 20}));
}
} // namespace
