/*
 * Draws widgets on a small canvas and reads single pixels back, to check round panels, partly
 * filled pictures, blurred edges, trails and fonts. The fixture makes one root in front to which
 * the tests add their widgets. After each change Draw must run before a pixel is read, because the
 * probes look at the picture shown last.
 */
#include "engine/Screen.h"
#include "engine/SdlCanvas.h"
#include "Frames.h"
#include "QuietRun.h"
#include "ui/Lights.h"
#include "waiting/ui/AutoChangeTextFont.h"
#include "waiting/ui/TrailEffect.h"
#include "waiting/ui/UI_CheckBox.h"

namespace {
// One plain colour on black ground, so that a pixel tells at once whether it was cut away.
struct Red : Widget {
    void Draw(const Brush& brush) override { brush.Fill(Area(), Rgb(0xFF0000)); }
};

// What is cut to a shape, blurred, or written in another font, as it is seen on a screen of 216 x 216 pixels.
struct Shapes : testing::Test {
    QuietRun run;
    SdlCanvas canvas{216, 216};
    Object* front = nullptr;
    Shapes() {
        // The screen must be as large as the canvas, or the places that At works out wouldn't be
        // those where things are drawn.
        Screen::Instance().width = Screen::Instance().height = 216;
        front = &WidgetRoot::OnScreen("front", 1).GetObject();
    }
    // The ground is painted black first, so nothing remains from the drawing before. The result
    // tells whether the canvas had anything new to show: it is false when the same picture is
    // drawn twice.
    bool Draw() {
        canvas.Fill(Bounds::Between({}, {216, 216}), Rgb(0));
        WidgetRoot::DrawAll(canvas);
        return canvas.Show();
    }
    std::uint32_t At(float x, float y) const { // in units
        // A pixel is 5 units wide, the middle is pixel 108, and rows count downwards while y goes
        // up. So (0, 380) is column 108 in row 108 - 76 = 32. The mask leaves the three bytes of
        // the colour.
        return canvas.Shown().Row(108 - int(y / 5))[108 + int(x / 5)] & 0xFFFFFF;
    }
    // The upper left, upper right, lower left and lower right.
    std::string Quarters() const {
        std::string seen;
        for (const Vec2 at : {Vec2{-150, 150}, {150, 150}, {-150, -150}, {150, -150}})
            seen += At(at.x, at.y) == 0 ? '.' : 'x';
        return seen;
    }
};

TEST_F(Shapes, AreRound) {
    Panel& panel = Widget::Make<Panel>(*front, "panel", {800, 800});
    panel.UseCircle = true;
    Widget& red = panel.Add<Red>("red", {2000, 2000});
    Draw();
    // The circle has a radius of 400, so 380 straight up is inside. The point (350, 350) is about
    // 495 from the middle, outside the circle though inside the square.
    EXPECT_EQ(At(0, 380), 0xFF0000u);
    EXPECT_EQ(At(350, 350), 0u);
    EXPECT_FALSE(Draw());
    red.Put({{1000, 0}, {1000, 1000}}); // what moves is cut where it is now
    EXPECT_TRUE(Draw());
    EXPECT_EQ(At(0, 380), 0u);
    panel.UseCircle = false;
    red.Put({2000, 2000});
    Draw();
    EXPECT_EQ(At(350, 350), 0xFF0000u);
}

TEST_F(Shapes, BoxesToTickFillRound) {
    using enum UI_CheckBox::FillMethod;
    struct Case {
        UI_CheckBox::FillMethod method;
        int origin;
        bool clockwise;
        float amount;
        const char* seen;
    };
    // Radial360 from origin 0 starts at the bottom: a quarter clockwise fills the lower left, the
    // other way round the lower right. From origin 2 it starts at the top, and three quarters
    // leave the upper left empty. A fifth of Radial90 is only 18 degrees and reaches none of the
    // four points.
    for (const auto& [method, origin, clockwise, amount, seen] : {Case{Radial360, 0, true, 0.25f, "..x."},
                                                                  {Radial360, 0, false, 0.25f, "...x"},
                                                                  {Radial360, 2, true, 0.75f, ".xxx"},
                                                                  {Radial180, 0, true, 0.5f, "x.x."},
                                                                  {Radial180, 0, false, 0.5f, ".x.x"},
                                                                  {Radial90, 0, true, 0.2f, "...."},
                                                                  {Horizontal, 1, true, 0.5f, ".x.x"},
                                                                  {Vertical, 0, true, 0.5f, "..xx"}}) {
        const UI_CheckBox::Face face{.picture = "icon_Coins",
                                     .fillAmount = amount,
                                     .fillMethod = method,
                                     .fillOrigin = origin,
                                     .clockwise = clockwise};
        auto& box = Widget::Make<UI_CheckBox>(*front, "box", {900, 900}, face, face);
        Draw();
        EXPECT_EQ(Quarters(), seen) << int(method) << " " << origin << " " << clockwise;
        // The next box stands in the same place, so this one must be gone before anything is drawn
        // again.
        Scene::Instance().DestroyNow(box.GetObject());
    }
    // As wide as the box, if it may lose its proportions.
    const UI_CheckBox::Face plain{.picture = "icon_Coins"}, wide{.picture = "icon_Coins", .preserveAspect = false};
    // The box shows its first face while it is checked and the second when it isn't. The point at
    // 300 is covered only by the picture that is stretched over the whole width.
    auto& box = Widget::Make<UI_CheckBox>(*front, "box", {1000, 300}, wide, plain);
    Draw();
    EXPECT_NE(At(300, 0), 0u);
    box.Set(false);
    Draw();
    EXPECT_EQ(At(300, 0), 0u);
}

TEST_F(Shapes, EdgesAreBlurred) {
    Widget::Make<Red>(*front, "red", {{0, 480}, {1080, 60}});
    auto& edges = Widget::Make<PostEffects_EdgeGradient>(*front, "edges", {1080, 1080}, Rgb(0, 0));
    // Without iterations nothing is blurred, and the point just below the red strip stays black.
    // Three of them carry the colour down to it, but not to the middle of the screen.
    edges.iterations = 0;
    Draw();
    EXPECT_EQ(At(0, 420), 0u);
    edges.iterations = 3;
    edges.blurSpread = 20;
    Draw();
    EXPECT_NE(At(0, 420), 0u);
    EXPECT_EQ(At(0, 0), 0u);
}

TEST_F(Shapes, WhatMovesLeavesATrail) {
    auto& trail = Widget::Make<TrailEffect>(*front, "trail", {200, 200});
    const auto move = [&] {
        for (int i = 0; i <= 10; ++i) {
            // It goes from -400 to 400 in steps of 80. At the end the widget, 200 wide, begins at
            // 300, so what is seen at 160 can only be its trail.
            trail.GetObject().SetPosition({-400 + 80 * float(i), 0});
            Frames(1);
        }
        Draw();
        return At(160, 0) != 0;
    };
    EXPECT_FALSE(move());
    trail.SetEffectActive(true);
    EXPECT_TRUE(move());
    // The trail keeps to the path and doesn't spread 300 units above it.
    EXPECT_EQ(At(160, 300), 0u);
    trail.ClearTrail();
    Draw();
    EXPECT_EQ(At(160, 0), 0u);
}

TEST_F(Shapes, LabelsTakeAnotherFontTogether) {
    Label& label = Widget::Make<Label>(*front, "label", {1000, 200}, "Garden", TextStyle{.size = 200});
    const auto width = [&] {
        Draw();
        // Both begin beyond the far edge, so the first lit pixel sets them. A label that isn't
        // drawn at all gives -216, which can't pass for a width near its own.
        int left = 216, right = 0;
        for (int y = 0; y < 216; ++y)
            for (int x = 0; x < 216; ++x)
                if (canvas.Shown().Row(y)[x] & 0xFFFFFF) left = std::min(left, x), right = std::max(right, x);
        return right - left;
    };
    const int own = width();
    label.GetObject().Add<AutoChangeTextFont>();
    EXPECT_EQ(label.caption.style.font, TextFont::Own);
    for (const TextFont font : {TextFont::Manrope, TextFont::Noto}) {
        // A copy of the picture, since the next drawing changes the canvas. The width must stay
        // within 10 pixels while the picture differs; otherwise a font that was never changed
        // would pass too.
        const auto before = canvas.Shown().pixels;
        AutoChangeTextFont::SetTextFont(font);
        EXPECT_NEAR(width(), own, 10);
        EXPECT_NE(canvas.Shown().pixels, before);
    }
}
} // namespace
