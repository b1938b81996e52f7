#pragma once
#include "board/MetaCell.h"

class Board;

// One square of the board: who stands on it, who is held over that one, and what kind of land it is.
class Cell : public Living {
public:
    Cell(Board& board, int x, int y);

    int XIndex() const { return x; }
    int YIndex() const { return y; }
    int XYID() const { return x + 1000 * y; }
    std::string UniqueCellID() const;
    std::string ToString() const;
    WorldPoint Center() const;

    Ref<DrawnObject> Occupant() const { return occupant; }
    Ref<DrawnObject> OverlapOccupant() const { return overlapOccupant; }
    bool Occupied() const { return bool(occupant); }
    bool OverlapOccupied() const { return bool(overlapOccupant); }
    bool Fogged() const;
    bool Dead() const;
    bool Isolated() const;
    bool EmptyAndAlive() const;

    bool CanBeOccupiedBy(const DrawnObject& object) const;
    bool CanBeOverlapOccupiedBy(const DrawnObject& object) const;
    bool OccupantsCanBePushedOutAndOccupiedBy(const DrawnObject& pusher) const;
    bool IsDragSwapCell(const DrawnObject& dragged) const;
    bool SetOccupant(DrawnObject& object);
    bool SetOverlapOccupant(DrawnObject& object);
    void ClearOccupant();
    void ClearOverlapOccupant();

    // Set by the board: none at its edge, or next to a missing cell.
    Ref<Cell> left, right, up, down;
    bool isSticky = false;

private:
    Board& board;
    int x, y;
    Ref<DrawnObject> occupant, overlapOccupant;
};
