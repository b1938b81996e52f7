#pragma once
#include "rings/RingGame.h"

class Brush;

namespace RingButtonGame {
// How a puzzle looks, in play and small in the list of all levels. The widget is scaled so that it measures in the
// units of the level.
struct RingView {
    std::vector<std::string> icons; // of what hangs there
    bool isLocked = false;          // all is grey

    void Draw(const Brush& brush, const RingGame& game) const;
    // What lies behind it: warm sand in the first levels, then the sky.
    static bool IsOnSand(int level) { return level <= 5; }
    static void DrawGround(const Brush& brush, Vec2 size, int level);

private:
    void DrawPiece(const Brush& brush, const RingGame::RotateControl& piece) const;
    void DrawKnobs(const Brush& brush, const RingGame& game, const RingGame::RotateControl& piece) const;
};
} // namespace RingButtonGame
