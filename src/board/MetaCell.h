#pragma once
#include "engine/Pch.h"

class Cell;
class DrawnObject;
class MatchObjectDefinition;

// The footprint of a thing: a rectangle of cells by its lower left one. It is a value; an empty one lies nowhere.
class MetaCell {
public:
    MetaCell() = default;
    // Empty when it would leave the board or cover a missing cell, unless forced.
    MetaCell(int x, int y, int width, int height, bool force = false);
    explicit MetaCell(const Cell& cell);

    explicit operator bool() const { return width > 0; }
    bool operator==(const MetaCell&) const = default;
    int X() const { return x; }
    int Y() const { return y; }
    int Width() const { return width; }
    int Height() const { return height; }
    int Area() const { return width * height; }
    WorldPoint Center() const;
    // The lower left and the upper right cell, or none.
    Ref<Cell> Anchor() const;
    Ref<Cell> OppositeAnchor() const;
    // Those that exist, column by column.
    std::vector<Ref<Cell>> Cells() const;
    bool Contains(const Cell& cell) const;

    bool Occupied() const;
    bool HasAnyDeadCells() const;
    bool HasAnyIsolated() const;
    bool HasAnyDeadOrFog() const;
    bool IsOverlapObject(const DrawnObject& object) const;

    bool CanBeOccupiedBy(const DrawnObject& object) const;
    bool IsFullyOccupiedBy(const DrawnObject& object, bool requireSizeParity) const;
    bool CanBeOverlapOccupiedBy(const DrawnObject& object) const;
    bool OccupantsCanBePushedOutAndOccupiedBy(const DrawnObject& pusher) const;
    bool IsDragSwapCell(const DrawnObject& dragged) const;
    bool MeetsRequirements(bool occupiedAllowed, bool deadAllowed, bool stickyAllowed) const;
    void SetOccupant(DrawnObject& object) const;
    void SetOverlapOccupant(DrawnObject& object) const;
    void Vacate(DrawnObject& object) const;
    std::vector<Ref<DrawnObject>> GetOccupants() const;

    std::vector<Ref<Cell>> FindFreeCells() const;
    float GetCellSeparationInCellRings(const MetaCell& other) const;
    bool IsCloserToInCellRingCount(const MetaCell& other, const MetaCell& reference) const;
    bool SharesXorYOverlap(const MetaCell& other) const;

    // Equal things that touch this footprint, directly or through one another; each found one is claimed.
    void FindAvailableMatchesFor_Recursive(const MatchObjectDefinition& definition,
                                           std::vector<Ref<DrawnObject>>& partners, DrawnObject& requester) const;
    // The same without claiming anybody.
    void FindAvailableMatchesFor_Recursive_NoReservation(const MatchObjectDefinition& definition,
                                                         std::vector<Ref<DrawnObject>>& partners,
                                                         DrawnObject& requester, std::set<int>& visited) const;

private:
    int x = -1, y = -1, width = -1, height = -1;
};
