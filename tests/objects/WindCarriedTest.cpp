/*
 * Checks that things carried by the wind enter above the board, drift off diagonally and are gone
 * in the end, and that shaking holds one in place for a while. Carry adds the part and sets its
 * speed; the frames then do the moving.
 */
#include "objects/WindCarried.h"
#include "board/SmallGarden.h"
#include "engine/Screen.h"

namespace {
struct WindCarriedTest : SmallGarden {
    WindCarriedTest() {
        ObjectParts::Enter<Component_WindCarried>("wind");
        View::Instance().centre = WorldPoint(board->GetBounds().centre);
    }
    static Component_WindCarried& Carry(DrawnObject& thing, float speed) {
        auto& wind = thing.Add<Component_WindCarried>();
        wind.Init(speed);
        return wind;
    }
};
} // namespace

TEST_F(WindCarriedTest, ThingsFanOutAndDriftOutToSea) {
    std::vector<Ref<DrawnObject>> birds;
    std::set<float> columns;
    for (int i = 0; i < 6; ++i) {
        birds.push_back(DrawnObject::Create("Bird"));
        Carry(*birds.back(), 2).EnterFromAbove();
        const GridPoint at = Board::MapWorldToGrid(birds.back()->Position2D());
        EXPECT_NEAR(at.y, float(board->Height() + 3), 0.001f);
        // Counted in half cells, so the six birds have to take at least four different places.
        columns.insert(std::round(at.x * 2));
    }
    EXPECT_GT(columns.size(), 3u);
    const WorldPoint start = birds[0]->Position2D();
    Frames(60);
    const Vec2 way = birds[0]->Position2D() - start;
    EXPECT_NEAR(way.Length(), 2, 0.1f);
    // Speed 2 makes a way of 2 in 60 frames, about 1.41 along each axis with opposite signs.
    EXPECT_NEAR(way.x, -way.y, 0.1f);
    Frames(60 * 20);
    for (const auto& bird : birds) EXPECT_FALSE(bird);
    EXPECT_EQ(Errors(), "");
}

// It stays where it is while it shakes its head, and nothing of that is left.
TEST_F(WindCarriedTest, ATapThatIsRefusedHoldsItUp) {
    DrawnObject& bird = *DrawnObject::Create("Bird");
    bird.SetRootPosition(board->GetCell(2, 2)->Center());
    auto& wind = Carry(bird, 0.5f);
    Frames(5);
    const WorldPoint before = bird.Position2D();
    wind.StartShaking();
    float highest = 0;
    for (int i = 0; i < 58; ++i) {
        Frames(1);
        highest = std::max(highest, std::abs(bird.Position2D().y - before.y));
    }
    EXPECT_GT(highest, 0.1f);
    Frames(2);
    // After 60 frames at speed 0.5 it would be about 0.5 away if the wind had gone on meanwhile.
    EXPECT_LT((bird.Position2D() - before).Length(), 0.1f);
    Frames(60);
    EXPECT_GT((bird.Position2D() - before).Length(), 0.3f);
}
