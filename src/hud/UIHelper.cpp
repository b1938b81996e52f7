#include "hud/UIHelper.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "engine/Screen.h"

Ref<DrawnObject> UIHelper::FindDrawnObjectByCondition(const std::function<bool(const DrawnObject&)>& test) {
    const Ref<Board> board = Board::Current();
    const Ref<Cell> centre = board ? board->GetCellNear(View::Instance().centre) : nullptr;
    if (!centre) return {};
    const int reach = std::max(board->Width(), board->Height());
    for (int radius = 0; radius <= reach; ++radius)
        for (const Ref<Cell>& cell : board->GetCellRing(*centre, radius)) {
            const Ref<DrawnObject> thing = cell && cell->Occupied() && !cell->Fogged() ? cell->Occupant() : nullptr;
            if (thing && thing->Definition() && test(*thing)) return thing;
        }
    return {};
}
