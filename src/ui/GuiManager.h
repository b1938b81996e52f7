#pragma once
#include "engine/Object.h"
#include "engine/Screen.h"

// What kind of screen it is, and what lies where on it; points go from the world to the screen by View.
class GuiManager {
public:
    // Screens are one of two kinds. What is nearly 16:9 counts as that.
    static bool Aspect4x3() { return Pixels().x / Pixels().y < 1.6777778f; }
    // Of a widget on the screen: the point of the world under it.
    static WorldPoint GetWorldPositionOfGUI(const Object& widget) {
        return View::ToWorld(UIPoint(widget.World().position.XY()));
    }
    // On the very edge it isn't seen.
    static bool IsWorldPositionInScreen(WorldPoint point) {
        const PixelPoint at = View::ToPixels(point);
        return at.x > 0 && at.y > 0 && at.x < Pixels().x && at.y < Pixels().y;
    }

private:
    static Vec2 Pixels() { return {float(Screen::Instance().width), float(Screen::Instance().height)}; }
};
