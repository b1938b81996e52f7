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

    // ---- Nothing uses these yet

    // Where the main screen has its icons: the places are as large as they were when there were more of them.
    static bool DrawnObjectIsNearOfBoardCorner(const Object& thing) {
        const PixelPoint at = View::ToPixels(WorldPoint(thing.World().position.XY()));
        const float x = at.x / Pixels().x, y = at.y / Pixels().y;
        const bool isHigh = y >= 0.74f, isLow = y <= 0.26f;
        return (x <= 0.26f && isHigh) || (x <= 0.13f && isLow) || (x >= 0.85f && (isHigh || isLow));
    }
    // From two corners, given as shares of the screen; in whole pixels.
    static Bounds GetScreenSpaceRectByRatio(Vec2 from, Vec2 to) {
        const Vec2 all = Pixels();
        const Vec2 corner{std::trunc(all.x * from.x), std::trunc(all.y * from.y)};
        return Bounds::Between(corner,
                               corner + Vec2{std::trunc(all.x * (to.x - from.x)), std::trunc(all.y * (to.y - from.y))});
    }
    static Bounds GetWorldSpaceRectOfScreenByRatio(Vec2 from, Vec2 to) {
        const Bounds pixels = GetScreenSpaceRectByRatio(from, to);
        return Bounds::Between(View::ToWorld(PixelPoint(pixels.Left(), pixels.Bottom())),
                               View::ToWorld(PixelPoint(pixels.Right(), pixels.Top())));
    }
    // In the middle of the screen. One that is larger begins at its corner.
    static Bounds GetScreenSpaceRectOfSize(Vec2 size) {
        const Vec2 free = Pixels() - size;
        const Vec2 corner{std::max(0.f, std::trunc(free.x / 2)), std::max(0.f, std::trunc(free.y / 2))};
        return Bounds::Between(corner, corner + size);
    }

private:
    static Vec2 Pixels() {
        const Screen& screen = Screen::Instance();
        return {float(screen.width), float(screen.height)};
    }
};
