#include "board/Ground.h"
#include "engine/drawing/Land.h"
#include "engine/Screen.h"
#include "engine/SdlCanvas.h"
#include <random>

namespace {
// Flowers and shores run on from one part of the ground into the next.
TEST(GroundTest, PartsFitTogether) {
    const Land land(3, 3, {1, 1, 1, 1, 0, 1, 1, 1, 1}, {2, 1});
    constexpr float Pixels = 32;
    Raster whole(192, 96), part(96, 48);
    land.Paint(whole, {0, 1.5f}, Pixels);
    land.Paint(part, {48 / Pixels, 1.5f - 16 / Pixels}, Pixels);
    int different = 0;
    for (int y = 0; y < part.Height(); ++y)
        for (int x = 0; x < part.Width(); ++x)
            for (int k = 0; k < 3; ++k) different += std::abs(part.Row(y)[x][k] - whole.Row(y + 16)[x + 48][k]) > 0.02f;
    EXPECT_LT(different, 20);
}

TEST(GroundTest, CloudsLieOverFogAndDriftAway) {
    GameRun run;
    Screen::Instance().width = 160;
    Screen::Instance().height = 90;
    View::Instance().size = 4;
    bool fog = true;
    Ground& ground = Ground::Lay(Scene::Instance().Create("Level"),
                                 {5, 5, [](int, int) { return true; }, [&](int, int) { return fog; }});
    View::Instance().centre = ground.ToWorld({2.5f, 2.5f});
    SdlCanvas canvas(160, 90);
    const auto white = [&] {
        Drawable::DrawAll(canvas);
        canvas.Show();
        const std::uint32_t middle = canvas.Shown().Row(45)[80];
        return (middle & 255) > 200;
    };
    EXPECT_TRUE(white());
    fog = false;
    ground.Refresh();
    EXPECT_TRUE(white()) << "not gone yet";
    for (int i = 0; i < 120; ++i) Scene::Instance().Frame();
    EXPECT_FALSE(white());
}

// However much of it is gone: clouds with others all around are white in their middle, and shaded only at the edge.
TEST(GroundTest, CloudsAreNeverCut) {
    GameRun run;
    constexpr int Size = 14, Wide = 800, High = 500;
    Screen::Instance().width = Wide;
    Screen::Instance().height = High;
    View::Instance().size = 11;
    std::mt19937 random{1};
    std::set<std::pair<int, int>> open;
    const auto fogged = [&](int x, int y) { return !open.contains({x, y}); };
    Ground& ground =
        Ground::Lay(Scene::Instance().Create("Level"), {Size, Size, [](int, int) { return true; }, fogged});
    View::Instance().centre = ground.ToWorld({Size / 2.f, Size / 2.f});
    SdlCanvas canvas(Wide, High);
    int darkest = 255;
    const auto lookBelow = [&](int x, int y) {
        for (float down = 0; down < 0.9f; down += 0.05f) {
            const WorldPoint at = ground.ToWorld({float(x) + 0.5f, float(y) + 0.5f}) + Vec2{0, -down};
            const PixelPoint pixel = View::ToPixels(at);
            const std::uint32_t colour = canvas.Shown().Row(High - 1 - int(pixel.y))[int(pixel.x)];
            darkest = std::min(darkest, int(colour >> 8 & 255));
        }
    };
    for (int step = 0; step < 12; ++step) {
        const int left = int(random() % Size), low = int(random() % Size);
        for (int i = 0; i < 9; ++i) open.insert({left + i % 3, low + i / 3});
        ground.Refresh();
        for (int i = 0; i < 120; ++i) Scene::Instance().Frame();
        Drawable::DrawAll(canvas);
        canvas.Show();
        for (int x = 1; x < Size - 1; ++x)
            for (int y = 1; y < Size - 1; ++y)
                if (fogged(x, y) && fogged(x - 1, y) && fogged(x + 1, y) && fogged(x, y - 1) && fogged(x, y + 1))
                    lookBelow(x, y);
    }
    EXPECT_GT(darkest, 210);
}
} // namespace
