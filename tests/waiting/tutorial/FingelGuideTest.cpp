/*
 * Checks the test for points in a polygon, then follows a guide through its life: it locks the
 * camera, covers the screen except for a hole, moves a hand and leaves when its object is
 * destroyed. A second StartPlay on the same guide changes only part of what the first one set up.
 */
#include "board/CameraManager.h"
#include "engine/widgets/Finger.h"
#include "ui/Install.h"
#include "waiting/tutorial/Component_FingelGuide.h"

namespace {
TEST(FingelGuide, OnlyTheHoleLetsTheFingerThrough) {
    const std::vector<WorldPoint> square{{0, 0}, {2, 0}, {2, 2}, {0, 2}}, kite{{0, 0}, {1, 3}, {4, 4}, {3, 1}};
    struct Case {
        const std::vector<WorldPoint>& corners;
        float x, y;
        bool isInside;
    };
    // Points on the lower and left edges of the square are inside, those on the upper and right
    // edges are not, so squares side by side would not share a point. (0.5, 3) lies in the kite's
    // bounding box but outside its sides. No corners contain nothing.
    for (const auto& [corners, x, y, isInside] : std::initializer_list<Case>{{square, 1, 0, true},
                                                                             {square, 1, 2, false},
                                                                             {square, 0, 1, true},
                                                                             {square, 2, 1, false},
                                                                             {kite, 2, 2, true},
                                                                             {kite, 0.5f, 3, false},
                                                                             {{}, 0, 0, false}})
        EXPECT_EQ(Component_FingelGuide::IsPointInPolygon(x, y, corners), isInside) << x << " " << y;

    const GameRun run;
    InstallUI();
    // The screen size is set before points are converted to pixels for the checks below.
    Finger::SetScreen(1920, 1080);
    Object& thing = Scene::Instance().Create("thing");
    Component_FingelGuide& guide = Component_FingelGuide::Open();
    guide.StartPlay({.corners = square, .from = WorldPoint(0, 0), .to = WorldPoint(2, 2)});
    EXPECT_TRUE(CameraManager::Instance().isLocked);
    EXPECT_FALSE(Touches::Covers(View::ToPixels(WorldPoint(1, 1))));
    EXPECT_TRUE(Touches::Covers(View::ToPixels(WorldPoint(3, 1))));
    const Ref<Object> hand = guide.GetObject().Find("fingel");
    const Vec3 before = hand->Local().position;
    Finger::Wait(121);
    // The hand moves in pixels, so its way is compared with the distance between the two world
    // points on the screen.
    const Vec3 way = hand->Local().position - before, cells = Vec3(View::ToPixels({2, 2}) - View::ToPixels({0, 0}));
    EXPECT_NEAR(way.x, cells.x, 3);
    EXPECT_NEAR(way.y, cells.y, 3);

    // The list begins with an empty reference, which must not end the guide while the thing lives.
    guide.StartPlay({.corners = {}, .objList = {{}, thing}, .arrow = Component_FingelGuide::Arrow::Tap});
    EXPECT_FALSE(Touches::Covers(View::ToPixels(WorldPoint(1, 1)))) << "the hole stays";
    EXPECT_TRUE(guide.GetObject().Find("arrow"));
    // The time starts anew with the second StartPlay: the 121 steps waited before don't count, and
    // the end falls between 3599 and 3602.
    Finger::Wait(3599);
    EXPECT_FALSE(guide.TimeEnd());
    Finger::Wait(3);
    EXPECT_TRUE(guide.TimeEnd());
    Scene::Instance().Destroy(thing);
    Finger::Wait(2);
    EXPECT_FALSE(guide.GetObject().Active());
    EXPECT_FALSE(CameraManager::Instance().isLocked);
}
} // namespace
