#pragma once
#include "board/MetaCell.h"
#include "foundation/FogGroupID.h"

class Board;

// On a cell: while it is locked, it takes nothing but its key.
struct Keyhole {
    FogGroupID opens = FogGroupID::NONE;
    const MatchObjectDefinition* key = nullptr;
    bool unlocked = false;
};

// One square of the board: who stands on it, who is held over that one, and what kind of land it is.
class Cell : public Living {
public:
    Cell(Board& board, int x, int y) : board(board), x(x), y(y) {}

    int XIndex() const { return x; }
    int YIndex() const { return y; }
    int XYID() const { return x + 1000 * y; }
    std::string UniqueCellID() const;
    std::string ToString() const;
    WorldPoint Center() const;
    // The cell beside it, or none: at the edge, over water, under fog.
    Ref<Cell> Left() const;
    Ref<Cell> Right() const;
    Ref<Cell> Up() const;
    Ref<Cell> Down() const;
    std::array<Ref<Cell>, 4> Neighbours() const { return {Left(), Right(), Up(), Down()}; }

    Ref<DrawnObject> Occupant() const { return occupant; }
    Ref<DrawnObject> OverlapOccupant() const { return overlapOccupant; }
    bool Occupied() const { return bool(occupant); }
    bool OverlapOccupied() const { return bool(overlapOccupant); }

    bool Fogged() const { return FogGroup() != FogGroupID::NONE; }
    FogGroupID FogGroup() const;
    // Land that has to be healed first.
    bool Dead() const { return dead; }
    // Land that can't be reached from where the area begins; drawn grey.
    bool Isolated() const { return isolated; }
    // Land in use: neither of them, nor under fog.
    bool Alive() const { return !dead && reachable && !Fogged(); }
    bool EmptyAndAlive() const { return !occupant && Alive(); }
    // Closed by an obstacle that can't be dragged away: nobody gets through.
    bool IsNail() const;
    bool IsCantRemove() const;

    std::optional<Keyhole> keyhole;
    bool IsLocked() const { return keyhole && !keyhole->unlocked; }
    // Things stay where they are on a sticky cell.
    bool isSticky = false;

    bool CanBeOccupiedBy(const DrawnObject& object) const;
    bool CanBeOverlapOccupiedBy(const DrawnObject& object) const;
    bool OccupantsCanBePushedOutAndOccupiedBy(const DrawnObject& pusher) const;
    bool IsDragSwapCell(const DrawnObject& dragged) const;
    // False when somebody is there already.
    bool SetOccupant(DrawnObject& object);
    bool SetOverlapOccupant(DrawnObject& object);
    void ClearOccupant();
    void ClearOverlapOccupant();

private:
    friend class Board;
    bool Blocked() const { return dead || isolated || Fogged(); }
    bool Admits(const DrawnObject& object) const;
    Board& board;
    int x, y;
    Ref<DrawnObject> occupant, overlapOccupant;
    bool dead = false, isolated = false, reachable = true;
};
