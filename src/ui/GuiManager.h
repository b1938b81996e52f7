#pragma once
#include "engine/Object.h"
#include "engine/Screen.h"

// Where a thing is seen, from the world to the user interface and back; and parts of the screen.
class GuiManager {
public:
    // Screens are one of two kinds. What is nearly 16:9 counts as that.
    static bool Aspect16x9() { return float(Pixels().x) / float(Pixels().y) >= 1.6777778f; }
    static bool Aspect4x3() { return !Aspect16x9(); }

    static PixelPoint GetScreenCenterInScreenSpace() { return PixelPoint(Pixels() * 0.5f); }
    static UIPoint GetScreenCenterInGUI() { return {}; }
    static WorldPoint GetScreenCenterInWorldSpace() { return View::Instance().centre; }
    static UIPoint GetScreenPositionOfWorld(WorldPoint point) { return View::ToUI(point); }
    // Of a widget on the screen: the point of the world under it.
    static WorldPoint GetWorldPositionOfGUI(const Object& widget) {
        return View::ToWorld(UIPoint(widget.World().position.XY()));
    }
    // On the very edge it isn't seen.
    static bool IsWorldPositionInScreen(WorldPoint point) {
        const PixelPoint at = View::ToPixels(point);
        return at.x > 0 && at.y > 0 && at.x < Pixels().x && at.y < Pixels().y;
    }

    // From two corners, given as shares of the screen.
    static Bounds GetScreenSpaceRectByRatio(Vec2 from, Vec2 to) {
        return Bounds::Between({Pixels().x * from.x, Pixels().y * from.y}, {Pixels().x * to.x, Pixels().y * to.y});
    }
    static Bounds GetWorldSpaceRectOfScreenByRatio(Vec2 from, Vec2 to) {
        const Bounds pixels = GetScreenSpaceRectByRatio(from, to);
        return Bounds::Between(View::ToWorld(PixelPoint(pixels.Left(), pixels.Bottom())),
                               View::ToWorld(PixelPoint(pixels.Right(), pixels.Top())));
    }

private:
    static Vec2 Pixels() { return {float(Screen::Instance().width), float(Screen::Instance().height)}; }
};
