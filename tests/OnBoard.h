#pragma once
#include "board/Board.h"
#include "board/DrawnObject.h"

// So many things of a kind the player can find there.
inline int OnBoard(const std::string& kind) {
    return int(DrawnObject::GetDefObject(kind).size());
}

// What stands on a cell.
inline DrawnObject& ThingOn(int x, int y) {
    return *Board::Current()->GetCell(x, y)->Occupant();
}
