#include "board/Drops.h"
#include "board/Board.h"
#include "board/LootOrb.h"
#include "definitions/MatchObjectDefinition.h"

void Drops::MoveDropToFreeMetaCell(DrawnObject& object, Move move, bool allowStickyCells) {
    const Board& board = *Board::Current();
    if (object.RequiresCellPlacement()) {
        const MatchObjectDefinition& size = *object.Definition();
        return MoveDropToMetaCell(object,
                                  board.GetEmptyMetaCellNear(object.Position2D(), size.WidthInTiles, size.HeightInTiles,
                                                             {.allowStickyCells = allowStickyCells}),
                                  move);
    }
    const WorldPoint place = board.GetEmptyWorldPointNear(object.Position2D());
    if (move == Move::Swoop)
        object.SwoopOffGridTo(place);
    else
        object.SetRootPosition(place);
}

void Drops::MoveDropToMetaCell(DrawnObject& object, const MetaCell& place, Move move) {
    if (!object.RequiresCellPlacement()) return;
    if (!place) {
        LootOrb::CreateFromInstance(object);
        return object.DestroyDrawnObject_Immediate();
    }
    object.OccupyMetaCell(place);
    if (move == Move::Swoop) object.TrySwitchToSwooping();
    if (move == Move::Jump) object.SetRootPosition(place.Center());
    if (move == Move::Fly) object.TrySwitchToJumping();
}
void Drops::SwoopDropToMetaCell(DrawnObject& object, const MetaCell& place, WorldPoint from) {
    object.SetRootPosition(from);
    if (object.RequiresCellPlacement())
        MoveDropToMetaCell(object, place, Move::Swoop);
    else
        object.SwoopOffGridTo(place.Center());
}

bool Drops::OrderFoodDropToFreeMetaCell(const DrawnObject& npc, DrawnObject& food, int minIndex, int maxIndex) {
    const MetaCell& house = npc.GetMetaCell();
    const Ref<Cell> cell =
        Board::Current()->GetRandomCellWithinMinIndexAndMaxIndex(house.X(), house.Y(), minIndex, maxIndex);
    if (!cell) return false;
    const MetaCell place(cell->XIndex(), cell->YIndex(), food.Definition()->WidthInTiles,
                         food.Definition()->HeightInTiles);
    if (!place || !place.CanBeOccupiedBy(food)) return false;
    MoveDropToMetaCell(food, place, Move::Fly);
    return true;
}
