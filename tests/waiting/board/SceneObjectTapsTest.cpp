/*
 * Sends touches and a mouse position at an object in the scene and checks what its listener is
 * told. Taps and releases are added to one string, so their order is checked too, while holds and
 * hovers only set flags. Each touch hands that string over and empties it for the next.
 */
#include "waiting/board/SceneObjectTaps.h"
#include "board/LatePart.h"
#include "board/SmallGarden.h"

namespace {
struct Listener : ISceneObjectInputListener {
    void On_SceneObject_Tapped() override { heard += "tap "; }
    void On_SceneObject_DoubleTapped() override { heard += "double "; }
    void On_SceneObject_Held() override { isHeld = true; }
    void On_SceneObject_Released() override { heard += "up "; }
    void On_SceneObject_Hovered() override { isHovered = true; }
    std::string heard;
    bool isHeld = false, isHovered = false;
};
struct Spot : Drawable {
    void Draw(Canvas&) override {}
    Bounds WorldBounds() const override { return {GetObject().World().position.XY(), {0.5f, 0.5f}}; }
    // Only x is compared: a point counts when it lies less than half a unit to the right of the
    // centre, whatever its y.
    bool Touched(WorldPoint at) const override { return at.x < GetObject().World().position.x + 0.5f; }
};
struct SceneTaps : SmallGarden {
    SceneTaps() : SmallGarden({"ooooo", "ooooo", "ooooo"}) { LatePart::Begin(); }
};

TEST_F(SceneTaps, AreToldToWhateverIsInFront) {
    Object& spot = Scene::Instance().Create("spot");
    spot.Add<Spot>();
    CameraManager::SetPosition({});
    Scene::Instance().Create("taps").Add<SceneObjectTaps>();
    const PixelPoint at = View::ToPixels(WorldPoint());
    Listener& listener = spot.Add<Listener>();
    Input& input = Input::Instance();
    const auto touch = [&](float inches, int frames) {
        // The frames pass twice, once at the start point and once at the end point, so touch(0, 2)
        // lasts four frames and touch(0, 30) sixty.
        for (const float share : {0.f, 1.f}) {
            // Inches times dpi gives pixels, so a drag is equally long on a screen of any density.
            input.TouchTo(0, at + Vec2{inches * share * Screen::Instance().dpi, 0});
            Frames(frames);
        }
        input.TouchEnd(0);
        Frames(3);
        return std::exchange(listener.heard, "");
    };
    EXPECT_EQ(touch(0, 2), "up tap ");
    // Even a touch of four frames is told as held; the call doesn't wait for a long press.
    EXPECT_TRUE(listener.isHeld);
    EXPECT_EQ(touch(0, 2), "up double ");
    EXPECT_EQ(touch(0, 2), "up tap ") << "the third begins anew";
    // Without this pause the next tap would follow the third closely and be heard as a double one.
    Frames(60);
    EXPECT_EQ(touch(0, 2), "up tap ") << "too late for a double one";
    EXPECT_EQ(touch(0, 30), "up ") << "held for too long";
    EXPECT_EQ(touch(0.15f, 2), "up ") << "a drag";
    input.mouse = at;
    Frames(2);
    EXPECT_TRUE(listener.isHovered);
}
} // namespace
