/*
 * Draws the clouds over fogged cells and judges them by the red of single pixels, which is high
 * where a cloud is white and lower where it is shaded or gone. The tests lay the clouds, centre
 * the view, clear fog by groups, and let frames pass and draw again before they read a pixel.
 */
#include "fog/FogClouds.h"
#include "board/SmallBoard.h"
#include "engine/Screen.h"
#include "engine/SdlCanvas.h"
#include "Frames.h"
#include "QuietRun.h"
#include <random>

namespace {
struct FogCloudsTest : testing::Test {
    static constexpr int Wide = 800, High = 500;
    FogCloudsTest() {
        Screen::Instance().width = Wide;
        Screen::Instance().height = High;
        View::Instance().size = 11;
    }
    void Draw() {
        Drawable::DrawAll(canvas);
        canvas.Show();
    }
    // How dark it is there, somewhat below the middle of a cell: its least red.
    int Red(const Board& board, int x, int y, float below = 0) {
        const PixelPoint at =
            View::ToPixels(Board::MapGridToWorld({float(x) + 0.5f, float(y) + 0.5f}) + Vec2{0, -below});
        // Rows of the canvas count from the top and at.y from the bottom, hence the flip: y 0 is
        // row 499 of 500. Red lies in bits 16 to 23.
        return int(canvas.Shown().Row(High - 1 - int(at.y))[int(at.x)] >> 16 & 255);
    }
    QuietRun run;
    SdlCanvas canvas{Wide, High};
};

TEST_F(FogCloudsTest, LieOverTheFogAndDriftAway) {
    SmallBoard board({"AAAAA", "AAAAA", "AAAAA", "AAAAA", "soooo"});
    FogClouds::Lay(*board);
    View::Instance().centre = Board::MapGridToWorld({2.5f, 2.5f});
    Scene::Instance().Frame();
    Draw();
    EXPECT_GT(Red(*board, 2, 2), 200);
    board->ClearFog(FogGroupID::A);
    Scene::Instance().Frame();
    Draw();
    EXPECT_GT(Red(*board, 2, 2), 200) << "not gone yet";
    Frames(150);
    Draw();
    EXPECT_LT(Red(*board, 2, 2), 200);
}

// However much of it is gone: clouds with others all around are white in their middle, and shaded only at the edge.
TEST_F(FogCloudsTest, AreNeverCut) {
    constexpr int Size = 14;
    // The fixed seed gives the same land in each run.
    std::mt19937 random{1};
    std::vector<std::string> land(Size, std::string(Size, 'Z'));
    for (char group = 'A'; group < 'M'; ++group) {
        // Both are at most 11, so a block of 3 by 3 fits into the 14 cells: 11 + 2 = 13. Later
        // blocks may cover parts of earlier ones.
        const std::size_t left = random() % (Size - 2), low = random() % (Size - 2);
        for (std::size_t i = 0; i < 9; ++i) land[low + i / 3][left + i % 3] = group;
    }
    SmallBoard board(land);
    FogClouds::Lay(*board);
    View::Instance().centre = Board::MapGridToWorld({Size / 2.f, Size / 2.f});
    const auto fogged = [&](int x, int y) { return board->Fog().FoggedAt(x, y); };
    int darkest = 255;
    for (int group = 1; group < 13; ++group) {
        board->ClearFog(FogGroupID(group));
        Frames(150);
        Draw();
        // Only cells that are fogged together with their four direct neighbours count, so the
        // outermost ring is left out, which also keeps the neighbours' coordinates on the board.
        for (int x = 1; x < Size - 1; ++x)
            for (int y = 1; y < Size - 1; ++y)
                if (fogged(x, y) && fogged(x - 1, y) && fogged(x + 1, y) && fogged(x, y - 1) && fogged(x, y + 1))
                    for (float down = 0; down < 0.9f; down += 0.05f)
                        darkest = std::min(darkest, Red(*board, x, y, down));
    }
    EXPECT_GT(darkest, 210);
}
} // namespace
