#include "board/Ground.h"
#include "engine/drawing/Land.h"
#include "engine/Screen.h"
#include "engine/SdlCanvas.h"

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
} // namespace
