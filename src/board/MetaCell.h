#pragma once
#include "engine/Pch.h"

class Cell;
class DrawnObject;
class MatchObjectDefinition;
struct PlaceSearch;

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
    int Area() const { return *this ? width * height : 0; }
    WorldPoint Center() const;
    std::string ToString() const;
    // The lower left cell, or none.
    Ref<Cell> Anchor() const;
    // Those that exist, column by column.
    std::vector<Ref<Cell>> Cells() const;
    bool Contains(const Cell& cell) const;

    // Inside the board, and a cell on each place.
    bool IsLand() const;
    // What the land below is like. Each asks for any of the cells.
    bool Occupied() const;
    bool HasAnyDeadCells() const;
    bool HasAnyIsolated() const;
    bool HasAnyDeadOrFog() const;
    bool IsOverlapObject(const DrawnObject& object) const;

    // Who may stand here. All cells have to agree, and the thing has to be as large as the footprint.
    bool CanBeOccupiedBy(const DrawnObject& object) const;
    bool IsFullyOccupiedBy(const DrawnObject& object, bool requireSizeParity) const;
    bool CanBeOverlapOccupiedBy(const DrawnObject& object) const;
    bool OccupantsCanBePushedOutAndOccupiedBy(const DrawnObject& pusher) const;
    // Whether the dragged thing may change places with what stands here.
    bool IsDragSwapCell(const DrawnObject& dragged) const;
    bool MeetsRequirements(const PlaceSearch& search) const;
    void SetOccupant(DrawnObject& object) const;
    void SetOverlapOccupant(DrawnObject& object) const;
    void Vacate(DrawnObject& object) const;
    // Each once.
    std::vector<Ref<DrawnObject>> GetOccupants() const;

    // The nearest obstacle that closes off land and can be removed, on a way over land.
    Ref<Cell> GetNearNailCell() const;
    float GetCellSeparationInCellRings(const MetaCell& other) const;
    bool IsCloserToInCellRingCount(const MetaCell& other, const MetaCell& reference) const;
    bool SharesXorYOverlap(const MetaCell& other) const;

    // The free cells right beside it, not below fog.
    std::vector<Ref<Cell>> FindFreeCell_Recursive() const;
    // Of its dead cells, over all cells: 0 without any, else at least 1.
    int GetAverageDeathLevel() const;

    // Equal things that touch this footprint, directly or through one another; each found one is claimed.
    void FindAvailableMatchesFor_Recursive(const MatchObjectDefinition& definition,
                                           std::vector<Ref<DrawnObject>>& partners, DrawnObject& requester) const;
    // The same without claiming anybody; visited holds the cells that were looked at, by XYID.
    void FindAvailableMatchesFor_Recursive_NoReservation(const MatchObjectDefinition& definition,
                                                         std::vector<Ref<DrawnObject>>& partners,
                                                         DrawnObject& requester, std::set<int>& visited) const;
    // A merge into something of which there is only one takes two partners and no more, and none while that one exists
    // already, or the building that the chain ends in.
    static bool IsUniqueExistedToStopFindMatches(const MatchObjectDefinition& definition,
                                                 const std::vector<Ref<DrawnObject>>& partners);

    // ---- Nothing uses it yet
    // It ends farther left than the other one.
    bool OverlapsLeftwardOn(const MetaCell& other) const {
        return !other || (x == other.x && width == other.width) || x + width < other.x + other.width;
    }

private:
    bool Fits(const DrawnObject& object, bool report = true) const;
    // The cells just outside its edges.
    std::vector<Ref<Cell>> Border() const;
    int x = -1, y = -1, width = -1, height = -1;
};
