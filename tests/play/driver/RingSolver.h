#pragma once
#include "rings/RingGame.h"
#include <map>
#include <numbers>

// Somebody who plays ring puzzles: he takes any ring that can turn, and leads the finger around it until it lets go.
class RingSolver {
public:
    // The way of the next drag, in the units of the level, in steps of at most 40 degrees. Empty: nothing can be turned
    // free.
    std::vector<Vec2> Next(const RingButtonGame::RingGame& game) {
        struct Move {
            int tries;
            float turn;
            std::size_t piece, holder;
        };
        std::vector<Move> moves;
        for (std::size_t i = 0; i < game.Pieces().size(); ++i) {
            const auto& piece = game.Pieces()[i];
            if (piece.gone || piece.IsFalling() || piece.piece->isDoubleButton || piece.IsBuckling()) continue;
            const auto room = game.RoomOf(piece);
            for (std::size_t k = 0; k < piece.Start.size(); ++k) {
                if (int(k) == piece.releaseNO) continue;
                const float left = std::fmod(piece.Angles[k] - piece.angle + 720, 360.f);
                for (const float turn : {left, left - 360})
                    if (turn <= room.left && turn >= room.right)
                        moves.push_back({tried[{piece.piece, piece.Start[k]}], turn, i, piece.Start[k]});
            }
        }
        if (moves.empty()) return {};
        const Move& best = *std::ranges::min_element(
            moves, {}, [](const Move& move) { return std::pair(move.tries, std::abs(move.turn)); });
        const auto& piece = game.Pieces()[best.piece];
        ++tried[{piece.piece, best.holder}];
        for (int start = 0; start < 360; start += 15) {
            if (game.Find(At(piece.position, float(start))) != best.piece) continue;
            std::vector<Vec2> way;
            const int steps = int(std::abs(best.turn) / 40) + 1;
            for (int i = 0; i <= steps; ++i)
                way.push_back(At(piece.position, float(start) + best.turn * float(i) / float(steps)));
            return way;
        }
        throw std::runtime_error("no finger reaches ring " + piece.piece->Name);
    }

    // Something is on its way out.
    static bool IsFalling(const RingButtonGame::RingGame& game) {
        return std::ranges::any_of(game.Pieces(), [](const auto& p) { return p.IsFalling() && !p.gone; }) ||
               std::ranges::any_of(game.Rewards(), [](const auto& r) { return r.escaped > 0 && !r.gone; });
    }

private:
    static Vec2 At(Vec2 middle, float degrees) {
        const float angle = degrees * std::numbers::pi_v<float> / 180, radius = RingButtonGame::Tuning::Now().Radius;
        return middle + Vec2{std::cos(angle), std::sin(angle)} * radius;
    }
    std::map<std::pair<const void*, std::size_t>, int> tried; // who hangs on two rings must let go of both
};
