#include "hud/UIHelper.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "engine/Screen.h"
#include "objects/NPCObject.h"

namespace {
// What fills several cells is as high as it is wide, and over a neighbour hangs what he orders.
bool IsHighOrOrders(const DrawnObject& thing) {
    return thing.GetMetaCell().Area() > 1 || thing.Part<NPCObject>();
}
bool StandsBehindOne(const Board& board, const Cell& cell) {
    return std::ranges::any_of(board.GetCellRing(cell, 1), [&](const Ref<Cell>& other) {
        return other && other->Occupied() && other->Center().y < cell.Center().y &&
               other->Occupant() != cell.Occupant() && IsHighOrOrders(*other->Occupant());
    });
}
} // namespace

Ref<DrawnObject> UIHelper::FindDrawnObjectByCondition(const std::function<bool(const DrawnObject&)>& test) {
    const Ref<Board> board = Board::Current();
    const Ref<Cell> centre = board ? board->GetCellNear(View::Instance().centre) : nullptr;
    if (!centre) return {};
    const int reach = std::max(board->Width(), board->Height());
    Ref<DrawnObject> hidden;
    for (int radius = 0; radius <= reach; ++radius)
        for (const Ref<Cell>& cell : board->GetCellRing(*centre, radius)) {
            const Ref<DrawnObject> thing = cell && cell->Occupied() && !cell->Fogged() ? cell->Occupant() : nullptr;
            if (!thing || !thing->Definition() || !test(*thing)) continue;
            if (!StandsBehindOne(*board, *cell)) return thing;
            if (!hidden) hidden = thing;
        }
    return hidden;
}
