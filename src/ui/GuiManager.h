#pragma once
#include "engine/Object.h"
#include "engine/Run.h"
#include "engine/Screen.h"
#include "foundation/Game.h"

// What kind of screen it is, and what lies where on it; points go from the world to the screen by View.
class GuiManager {
public:
    // Screens are one of two kinds. What is nearly 16:9 counts as that.
    static bool Aspect4x3() { return Pixels().x / Pixels().y < 1.6777778f; }
    // Of a widget on the screen: the point of the world under it.
    static WorldPoint GetWorldPositionOfGUI(const Object& widget) {
        return View::ToWorld(UIPoint(widget.World().position.XY()));
    }
    // In pixels: what the quests on the left, the icons on the right and the counters leave free.
    static Bounds FreeScreen() {
        constexpr float side = 1 / 9.f, cards = 370 / Screen::UIHeight;
        const bool hasPoints = Game::InAnEventArea() || Game::InAnNpcEventArea(); // below the counters
        const float top = hasPoints ? 0.75f : 0.85f;
        const Vec2 all = Pixels();
        return Bounds::Between({std::max(all.x * side, all.y * cards), 0}, {all.x * (1 - side), all.y * top});
    }
    // The round buttons of its lower corners, in pixels.
    inline static const PerRun<std::vector<Bounds>> Buttons;
    static bool IsBehindButtons(WorldPoint at, Vec2 half) {
        const PixelPoint middle = View::ToPixels(at);
        const Vec2 reach = half * View::PixelsPerUnit();
        return std::ranges::any_of(*Buttons, [&](const Bounds& button) {
            return std::abs(middle.x - button.centre.x) < reach.x + button.extents.x &&
                   std::abs(middle.y - button.centre.y) < reach.y + button.extents.y;
        });
    }
    // What lies there isn't cut by the edge of the screen, nor covered.
    static bool IsSeen(WorldPoint thing) {
        constexpr Vec2 room{1.2f, 1}, body{0.4f, 0.4f};
        return FreeScreen().Contains(View::ToPixels(thing)) && IsWorldPositionInScreen(thing + room) &&
               IsWorldPositionInScreen(thing + room * -1) && !IsBehindButtons(thing, body);
    }
    // On the very edge it isn't seen.
    static bool IsWorldPositionInScreen(WorldPoint point) {
        const PixelPoint at = View::ToPixels(point);
        return at.x > 0 && at.y > 0 && at.x < Pixels().x && at.y < Pixels().y;
    }

private:
    static Vec2 Pixels() {
        const Screen& screen = Screen::Instance();
        return {float(screen.width), float(screen.height)};
    }
};
