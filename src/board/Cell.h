#pragma once
#include "board/MetaCell.h"
#include "engine/Tint.h"
#include "foundation/FogGroupID.h"

class Board;
class Component_FilledWithDeath;

// On a cell: while it is locked, it takes nothing but its key.
struct Keyhole {
    FogGroupID opens = FogGroupID::NONE;
    std::string key; // the thing that fits
    bool unlocked = false;
};

// Land that has to be healed before it can be used. Its level says how hard that is.
struct DeadLand {
    int level = 0, HP = 0, maxHP = 0; // below 0 it is coming alive, and so much healing is left over
    int revivalPoints = 0;            // paid when it comes back to life
};
struct DeadLevel {
    int HP = 0, RevivalScore = 0;
    float saturation = 0.1f, brightness = 1; // of its colours, and of what stands on it
    Colour Dim(Colour living) const;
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
    int Distance(const Cell& other) const { return std::abs(x - other.x) + std::abs(y - other.y); }
    // The cell beside it, or none: at the edge, over water, under fog.
    Ref<Cell> Left() const;
    Ref<Cell> Right() const;
    Ref<Cell> Up() const;
    Ref<Cell> Down() const;
    std::array<Ref<Cell>, 4> Neighbours() const { return {Left(), Right(), Up(), Down()}; }

    Ref<DrawnObject> Occupant() const { return occupant; }
    Ref<DrawnObject> OverlapOccupant() const { return overlapOccupant; }
    bool Occupied() const { return bool(occupant); }

    bool Fogged() const { return FogGroup() != FogGroupID::NONE; }
    FogGroupID FogGroup() const;
    bool Dead() const { return death.has_value(); }
    // Land that can't be reached from where the area begins; drawn grey.
    bool Isolated() const { return isolated; }
    // Also a moment longer, while it is coming alive.
    bool LooksGrey() const { return grey; }
    // Land in use: neither of them, nor under fog.
    bool Alive() const { return !death && reachable && !Fogged(); }
    bool EmptyAndAlive() const { return !occupant && Alive(); }
    // Closed by an obstacle that can't be dragged away: nobody gets through.
    bool IsNail() const;
    bool IsCantRemove() const;
    // Such an obstacle beside it that closes off land.
    Ref<Cell> GetNearNailCell() const;
    // What stands here without a cell of its own.
    std::vector<Ref<DrawnObject>> GetOffGridObjectsAboveMe() const;

    // ---- Dead land. An area that has some enters its levels; of a level that nobody knows no land is dead.

    inline static PerRun<std::map<int, DeadLevel>> DeadLevels;
    static constexpr float k_pointMultiplierForHealingDeadTileByPullingObjectFromIt = 3;
    const std::optional<DeadLand>& Death() const { return death; }
    void Die(const DeadLand& land);
    void Die(int level);
    // Heals it a little, which takes a moment: it gets easier, and in the end it is alive again.
    // The level is that of the spark: the stronger, the more fly up.
    void HitByLifeParticle(int strength, int itemLevel = 1);
    // Back to life at once, for so many times its points. False when it wasn't dead.
    bool TryInstantHeal(float pointsMultiplier = 1);

    std::optional<Keyhole> keyhole;
    bool IsLocked() const { return keyhole && !keyhole->unlocked; }
    // For good; its key stays where it is.
    void Unlock();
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

    // ---- Nothing uses these yet
    // All that is missing, in a moment. False when it wasn't dead.
    bool TryInfiniteHeal();
    bool TryInfiniteHealNeighbors();
    bool HasAnyLivingNeighbors() const;
    bool HasAnyEmptyAdjacentLivingCells() const;
    bool CellAroundIsFood() const; // a finished order lies beside it

private:
    friend class Board;
    friend class Component_FilledWithDeath;
    bool Blocked() const { return death || isolated || Fogged(); }
    bool FitsKeyhole(const DrawnObject& object) const;
    bool Admits(const DrawnObject& object) const { return !Blocked() && (!IsLocked() || FitsKeyhole(object)); }
    void SetKeyPending(bool to);
    // Its level changed.
    void ShowDeath();
    Board& board;
    int x, y;
    Ref<DrawnObject> occupant, overlapOccupant;
    std::optional<DeadLand> death;
    Ref<Component_FilledWithDeath> healing; // while it is on its way
    bool isolated = false, reachable = true, keyPending = false;
    bool grey = false, smokes = false;
};
