#include "board/Ground.h"
#include "engine/Canvas.h"
#include "engine/Screen.h"

namespace {
// Flowers, shores, fences, paths between two kinds of ground and the bridge to an islet run on from one part of the
// ground into the next.
TEST(GroundTest, PartsFitTogether) {
    const LandLook meadow{.fence = 0xC08A55, .pads = 0x5FAE4E}, snow{.light = 0xFFFFFF, .fence = 0xC08A55};
    const Land lands[] = {
        {3, 3, {1 | Land::Down, 1, 1, 1 | Land::Right, 0, 2 | Land::Left, 1, 1 | Land::Down, 1 | Land::Up}, {2, 1}},
        {4, 3, {1, 1, 0, 1, 1, 1, 0, 0, 1, 1, 0, 0}, {2, 1}, {meadow, snow}, {0, 1, 0, 1, 0, 1, 0, 0, 0, 1, 0, 0}}};
    for (const Land& land : lands) {
        constexpr float Pixels = 32;
        Raster whole(192, 96), part(96, 48);
        land.Paint(whole, {0, 1.5f}, Pixels);
        land.Paint(part, {48 / Pixels, 1.5f - 16 / Pixels}, Pixels);
        int different = 0;
        for (int y = 0; y < part.Height(); ++y)
            for (int x = 0; x < part.Width(); ++x)
                for (int k = 0; k < 3; ++k)
                    different += std::abs(part.Row(y)[x][k] - whole.Row(y + 16)[x + 48][k]) > 0.02f;
        EXPECT_LT(different, 20);
    }
}

// A picture lies behind it, and is seen where the open sea would be. Land without cliffs has no water at all.
TEST(GroundTest, WithoutSeaAllButTheLandAndItsShoreIsClear) {
    int filled[2]{};
    for (const bool cliffs : {false, true}) {
        Raster picture(96, 96);
        Land(1, 1, {1}, {2, 1}, {LandLook()}, {}, {.sea = false, .cliffs = cliffs}).Paint(picture, {-0.5f, 1.5f}, 32);
        for (int y = 0; y < picture.Height(); ++y)
            for (int x = 0; x < picture.Width(); ++x) filled[cliffs] += picture.Row(y)[x][3] > 0.5f;
    }
    EXPECT_NEAR(filled[0], 32 * 32, 200);
    EXPECT_GT(filled[1], filled[0] + 300);
    EXPECT_LT(filled[1], 96 * 96 / 2);
}

// Writes down which pixels the parts of the land fill.
class PartsCanvas : public Canvas {
public:
    std::map<std::pair<int, int>, std::array<long, 4>> parts; // left, right, bottom, top
    int Width() const override { return Screen::Instance().width; }
    int Height() const override { return Screen::Instance().height; }
    void DrawBaked(const std::string& name, Bounds area, const std::function<void(Raster&)>&, float,
                   Painting) override {
        int x = 0, y = 0;
        if (std::sscanf(name.c_str(), "land %d %d", &x, &y) != 2) return;
        const auto height = float(Height());
        parts[{x, y}] = {std::lround(area.Left()), std::lround(area.Right()), std::lround(height - area.Bottom()),
                         std::lround(height - area.Top())};
    }
    void DrawPicture(const std::string&, PixelPoint, float, const Tint&, float, float, bool, Vec2, float) override {}
    void DrawGroundShadow(const std::string&, PixelPoint, float, float) override {}
    void DrawBox(const BoxStyle&, Bounds, float) override {}
    void DrawText(std::string_view, PixelPoint, const TextStyle&, float, float, Vec2) override {}
    void Fill(Bounds, Colour) override {}
    void PushClip(Bounds) override {}
    void PopClip() override {}
};

// However far away the land is, and wherever the view stands: no line of the background lies between two parts.
TEST(GroundTest, PartsMeetInTheSamePixel) {
    const GameRun run;
    Screen::Instance().width = 2340;
    Screen::Instance().height = 1080;
    Ground& ground = Ground::Lay(Scene::Instance().Create("Board"),
                                 {.width = 1, .height = 1, .land = [](int, int) { return true; }});
    for (int i = 0; i < 300; ++i) {
        View::Instance().size = 20 + float(i) * 0.1f;
        View::Instance().centre = WorldPoint(float(i) * 0.37f, float(i) * -0.23f);
        const SteadyView steady;
        PartsCanvas canvas;
        ground.Draw(canvas);
        ASSERT_GT(canvas.parts.size(), 4u);
        for (const auto& [at, part] : canvas.parts) {
            const auto right = canvas.parts.find({at.first + 1, at.second});
            const auto above = canvas.parts.find({at.first, at.second + 1});
            if (right != canvas.parts.end()) ASSERT_EQ(part[1], right->second[0]) << i;
            if (above != canvas.parts.end()) ASSERT_EQ(part[3], above->second[2]) << i;
        }
    }
}
} // namespace
