/*
 * Plays an open ring puzzle to its end, one drag of the solver at a time, and then takes the
 * reward.
 */
#include "play/driver/RingSolver.h"
#include "play/driver/GamePlay.h"
#include "rings/UIPanel_RingGame.h"
#include "ui/UIManager.h"

void GamePlay::SolveRings() {
    const auto game = []() -> const RingButtonGame::RingGame& {
        if (const auto panel = UIManager::TryGetUI<UIPanel_RingGame>()) return panel->Game();
        throw std::runtime_error("no ring puzzle is open");
    };
    RingSolver solver;
    for (int drags = 0; game().PartsLeft() > 0; ++drags) {
        if (drags > 100) throw std::runtime_error("the rings don't come off");
        const WidgetRoot::Seen board = Find("UIPanel_RingGame/levelTran");
        std::vector<PixelPoint> way;
        // Turns level units into pixels around the board's centre, with unit.y as the scale for
        // both axes.
        for (const Vec2 at : solver.Next(game())) way.push_back(board.centre + at * board.unit.y);
        if (!way.empty()) Drag(way);
        // Parts still falling would change the room for the next turn.
        do Wait(0.2f);
        while (RingSolver::IsFalling(game()));
    }
    Wait(0.5f);
    Tap("UIPanel_RewardType_1/btn");
    Wait(0.5f);
}
