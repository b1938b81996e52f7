#include "board/Cell.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "definitions/MatchObjectDefinition.h"

std::string Cell::UniqueCellID() const {
    return "Cell[" + std::to_string(x) + "," + std::to_string(y) + "]";
}
std::string Cell::ToString() const {
    return "Cell: [" + std::to_string(x) + ", " + std::to_string(y) + "] (" +
           (occupant ? occupant->ToString() : std::string("empty")) + ")";
}
WorldPoint Cell::Center() const {
    return Board::MapGridToWorld({float(x) + 0.5f, float(y) + 0.5f});
}

Ref<Cell> Cell::Left() const {
    return board.ClearCell(x - 1, y);
}
Ref<Cell> Cell::Right() const {
    return board.ClearCell(x + 1, y);
}
Ref<Cell> Cell::Up() const {
    return board.ClearCell(x, y + 1);
}
Ref<Cell> Cell::Down() const {
    return board.ClearCell(x, y - 1);
}

FogGroupID Cell::FogGroup() const {
    return board.Fog().GetFogGroupId(x, y);
}
bool Cell::IsNail() const {
    return occupant && occupant->IsNail();
}
bool Cell::IsCantRemove() const {
    return occupant && occupant->Definition() && occupant->Definition()->IsCantRemove();
}

bool Cell::Admits(const DrawnObject& object) const {
    return !Blocked() && (!IsLocked() || (keyhole->key && object.Definition() == keyhole->key));
}
bool Cell::CanBeOccupiedBy(const DrawnObject& object) const {
    return Admits(object) && (!occupant || occupant == &object);
}
bool Cell::CanBeOverlapOccupiedBy(const DrawnObject& object) const {
    if (!Admits(object)) return false;
    if (occupant && (occupant->Definition() != object.Definition() || occupant->spawnReplaceEffect)) return false;
    return !overlapOccupant || overlapOccupant == &object;
}
bool Cell::OccupantsCanBePushedOutAndOccupiedBy(const DrawnObject& pusher) const {
    if (Blocked() || IsLocked()) return false;
    return !occupant || occupant == &pusher || (occupant->IsInADraggableState() && occupant->IsSwapPosition());
}
bool Cell::IsDragSwapCell(const DrawnObject& dragged) const {
    return !Blocked() && (!occupant || occupant->IsDragSwap(dragged));
}

bool Cell::SetOccupant(DrawnObject& object) {
    if (occupant) return false;
    occupant = object;
    return true;
}
bool Cell::SetOverlapOccupant(DrawnObject& object) {
    if (overlapOccupant) {
        Log::Error("Trying to set the Overlap Occupant of a cell that's already got one.\nExisting Overlap Occupant: " +
                   overlapOccupant->ToString() + "\nNew Overlap Occupant: " + object.ToString());
        return false;
    }
    overlapOccupant = object;
    return true;
}
void Cell::ClearOccupant() {
    const bool openedTheWay = IsNail();
    occupant = {};
    if (openedTheWay) board.UpdateObstacleCells();
}
void Cell::ClearOverlapOccupant() {
    overlapOccupant = {};
}
