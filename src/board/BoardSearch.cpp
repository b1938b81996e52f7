/*
 * Finds free cells, free places for things of several cells, and things of a given kind or chain.
 * A search starts at a clear cell near the wanted point and goes outwards in square rings.
 * GrowRings decides whether to stop at the first ring with a result or to gather them all, and one
 * of the results is picked at random. The searches for a place beside relatives build on this:
 * they try the things of the same chain one after another, then the point itself.
 */
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Remote.h"
#include "engine/Random.h"
#include "foundation/RandomUtil.h"
#include "ui/GuiManager.h"
#include <cfloat>

namespace {
// The same rule as in EmptyLivingCells: a locked keyhole may look empty, but nothing can be put
// there.
bool HasRoom(const Ref<Cell>& cell) {
    return cell->EmptyAndAlive() && !cell->IsLocked();
}
// Along the edges of a rectangle: its top to the right, then down, back and up.
template <class Visit> void WalkAround(int left, int right, int bottom, int top, Visit visit) {
    // Each side leaves its last corner to the next one, so no place is visited twice: a ring of
    // radius 1 around one cell has 8. A single point has no sides and gets no visit, which is why
    // callers treat radius 0 themselves.
    for (int x = left; x < right; ++x) visit(x, top);
    for (int y = top; y > bottom; --y) visit(right, y);
    for (int x = right; x > left; --x) visit(x, bottom);
    for (int y = bottom; y < top; ++y) visit(left, y);
}

// Grows until a ring has something, or through all of them.
template <class T, class Ring> std::vector<T> GrowRings(int radius, CellProximitySearchTypeID proximity, Ring ring) {
    std::vector<T> found;
    // Ring 0 is the centre itself. With PreferCloser a ring is always taken whole before the
    // search ends, so the random choice is among all its places.
    for (int r = 0; r <= radius; ++r) {
        std::vector<T> more = ring(r);
        found.insert(found.end(), more.begin(), more.end());
        if (!found.empty() && proximity == CellProximitySearchTypeID::PreferCloser) break;
    }
    return found;
}
} // namespace

// Counts down and stops at the last cell that is needed: for 3, the third free cell brings count
// to 0, and the board isn't too full. For 0 or less, one free cell is still needed.
bool Board::BoardTooFullFor(int count) const {
    return std::ranges::none_of(allCells, [&](const Ref<Cell>& cell) { return HasRoom(cell) && --count <= 0; });
}
bool Board::BoardTooFullFor(const MatchObjectDefinition* definition) const {
    if (!definition || !definition->RequiresCellPlacement) return false;
    const int w = definition->WidthInTiles, h = definition->HeightInTiles;
    if (w == 1 && h == 1) return BoardTooFullFor(1);
    // A quick test before the slow one, and a stricter one: a thing of 2 x 2 cells needs 6 free
    // cells somewhere, even if four of them make a fitting square.
    if (BoardTooFullFor(w * h + 2)) return true;
    // Tries every cell as the corner of the place. One that fits is enough.
    return std::ranges::none_of(allCells, [&](const Ref<Cell>& cell) {
        const MetaCell place(cell->XIndex(), cell->YIndex(), w, h);
        return place && std::ranges::all_of(place.Cells(), HasRoom);
    });
}
bool Board::BoardTooFullFor(const std::string& prefabName) const {
    return BoardTooFullFor(MatchObjectDefinition::GetDefinition(prefabName));
}

// Falls back step by step: an empty living cell, any living cell, and if nothing lives, any cell
// at all, which may be dead or fogged.
Ref<Cell> Board::GetRandomLivingCell(bool preferEmpty) const {
    if (preferEmpty)
        if (const Ref<Cell> empty = RandomUtil::RandomElement(EmptyLivingCells())) return empty;
    const std::vector<Ref<Cell>> living = LivingCells();
    return RandomUtil::RandomElement(living.empty() ? allCells : living);
}
std::vector<Ref<Cell>> Board::GetCellWithinMinIndexAndMaxIndex(int x, int y, int minIndex, int maxIndex) const {
    std::vector<Ref<Cell>> band = EmptyLivingCells();
    std::erase_if(band, [&](const Ref<Cell>& cell) {
        // Counted in square rings, so a diagonal step is as far as a straight one. minIndex is
        // left out and maxIndex belongs to it: 1 and 3 give the rings 2 and 3.
        const int away = std::max(std::abs(cell->XIndex() - x), std::abs(cell->YIndex() - y));
        return away <= minIndex || away > maxIndex;
    });
    return band;
}

// Takes the cell below the point if it is clear, else the clear one with the nearest centre. If
// the whole board is fogged, the fogged cell below comes back, or nothing when there is none.
Ref<Cell> Board::GetCellNear(WorldPoint point) const {
    const Ref<Cell> below = GetCell(point);
    if (below && !below->Fogged()) return below;
    Ref<Cell> nearest = below;
    float least = FLT_MAX;
    for (const Ref<Cell>& cell : allCells) {
        if (cell->Fogged()) continue;
        const float distance = (cell->Center() - point).Length();
        if (distance < least) {
            least = distance;
            nearest = cell;
        }
    }
    return nearest;
}
int Board::MaxCellCountToEdgeOfBoardFrom(const Cell& cell) const {
    // Enough rings to cover the board from here. From column 2 of 10 it gives 8, though the last
    // column is only 7 away; the extra ring finds nothing.
    return std::max({cell.XIndex(), cell.YIndex(), width - cell.XIndex(), height - cell.YIndex()});
}

std::vector<Ref<Cell>> Board::GetCellRing(const Cell& center, int radius) const {
    const int x = center.XIndex(), y = center.YIndex();
    if (radius < 1) return {GetCell(x, y)};
    std::vector<Ref<Cell>> ring;
    WalkAround(x - radius, x + radius, y - radius, y + radius, [&](int i, int j) {
        if (InBounds(i, j, true)) ring.push_back(GetCell(i, j));
    });
    return ring;
}
Ref<Cell> Board::GetEmptyCellNear(WorldPoint point, const PlaceSearch& search) const {
    const Ref<Cell> center = GetCellNear(point);
    if (!center) return {};
    // A negative radius means the whole board.
    const int radius = search.radius < 0 ? MaxCellCountToEdgeOfBoardFrom(*center) : search.radius;
    return RandomUtil::RandomElement(GrowRings<Ref<Cell>>(radius, search.proximity, [&](int r) {
        std::vector<Ref<Cell>> ring = GetCellRing(*center, r);
        std::erase_if(
            ring, [&](const Ref<Cell>& cell) { return cell->Occupied() || (!search.allowDeadCells && cell->Dead()); });
        return ring;
    }));
}
WorldPoint Board::GetEmptyWorldPointNear(WorldPoint point, const PlaceSearch& search) const {
    const Ref<Cell> cell = GetEmptyCellNear(point, search);
    // With no free cell, the point itself is used, after the check against the bounds.
    if (!cell) return WideLevelBoundsCheck(point);
    Random& random = Random::Play();
    // A cell covers one unit from its index on, so the point falls anywhere inside it: for column
    // 3, between 3 and 4.
    return MapGridToWorld(
        {float(cell->XIndex()) + random.Range(0.f, 1.f), float(cell->YIndex()) + random.Range(0.f, 1.f)});
}

// Places of w x h cells whose corner lies on the ring. The corner is the lowest one at the left,
// so a place reaches from there to the right and up, and the ring must begin further out on those
// sides to leave the centre free.
std::vector<MetaCell> Board::GetMetaCellRing(const MetaCell& around, int radius, int w, int h,
                                             const PlaceSearch& search) const {
    std::vector<MetaCell> ring;
    const auto tryAt = [&](int x, int y) {
        const MetaCell place(x, y, w, h);
        if (!place || !place.MeetsRequirements(search)) return;
        // Goes by the anchor cell alone: the rest of a large place may lie outside the screen.
        if (!search.onScreen || GuiManager::IsWorldPositionInScreen(place.Anchor()->Center())) ring.push_back(place);
    };
    if (!around) return ring;
    if (radius < 1) {
        tryAt(around.X(), around.Y());
        return ring;
    }
    // Without covering the centre the first ring touches it from outside.
    const int reachX = search.allowOverlapOfCenter ? 0 : w - 1, reachY = search.allowOverlapOfCenter ? 0 : h - 1;
    // For 2 x 2 cells around a single one at (5, 5), radius 1 without overlap runs from column 3
    // to 6: at 3 the place fills 3 and 4, at 6 it fills 6 and 7. With overlap it starts at 4 and
    // may cover the centre.
    WalkAround(around.X() - reachX - radius, around.X() + around.Width() - 1 + radius, around.Y() - reachY - radius,
               around.Y() + around.Height() - 1 + radius, tryAt);
    return ring;
}
MetaCell Board::GetEmptyMetaCellNear(const MetaCell& around, int w, int h, const PlaceSearch& search) const {
    if (!around || w < 1 || h < 1) return {};
    // Half a cell is added to get from the corner to the middle of the cell. If that cell is
    // fogged, the search begins at the nearest clear one.
    const Ref<Cell> anchor = GetCellNear(MapGridToWorld({float(around.X()) + 0.5f, float(around.Y()) + 0.5f}));
    if (!anchor) return {};
    // Keeps the size of around, so that the rings start at its edges and not at its corner cell.
    const MetaCell center(anchor->XIndex(), anchor->YIndex(), around.Width(), around.Height(), true);
    const int radius = search.radius < 0 ? MaxCellCountToEdgeOfBoardFrom(*anchor) : search.radius;
    std::vector<MetaCell> found =
        GrowRings<MetaCell>(radius, search.proximity, [&](int r) { return GetMetaCellRing(center, r, w, h, search); });
    // A wish, not a condition: places that lie diagonally are dropped only if others remain. It
    // comes after the rings, so it doesn't make the search go further out.
    if (search.adjacency == CellAdjacencySearchTypeID::PreferAdjacent) {
        std::vector<MetaCell> inLine = found;
        std::erase_if(inLine, [&](const MetaCell& place) { return !place.SharesXorYOverlap(center); });
        if (!inLine.empty()) found = std::move(inLine);
    }
    return RandomUtil::RandomElement(found);
}
MetaCell Board::GetEmptyMetaCellNear(WorldPoint point, int w, int h, const PlaceSearch& search) const {
    const Ref<Cell> anchor = GetCellNear(point);
    return anchor ? GetEmptyMetaCellNear(MetaCell(*anchor), w, h, search) : MetaCell();
}

// Everything that stands on the board, each once.
std::vector<Ref<DrawnObject>> Board::GetStanding(const std::function<bool(const MatchObjectDefinition&)>& kind) const {
    std::vector<Ref<DrawnObject>> standing;
    // A thing of several cells is met once for each of them, and counts only at its anchor.
    for (const Ref<Cell>& cell : allCells)
        if (const Ref<DrawnObject> object = cell->Occupant();
            object && object->Definition() && kind(*object->Definition()))
            if (object->GetMetaCell().Anchor() == cell) standing.push_back(object);
    return standing;
}
std::vector<MetaCell> Board::GetMetaCellsWithOccupantOfType(const MatchObjectDefinition& definition) const {
    std::vector<MetaCell> places;
    // Compares addresses, so it must be the very definition that the things point to, not an equal
    // copy.
    for (const Ref<DrawnObject>& object : GetStanding([&](const auto& kind) { return &kind == &definition; }))
        places.push_back(object->GetMetaCell());
    return places;
}
// Gives the members whose position in the chain is closest to bias. For 4, with members at 2, 3
// and 6, that is the one at 3. If two positions are equally close, both count. A negative bias
// makes no difference between them, and all are returned.
std::vector<MetaCell> Board::GetMetaCellsWithOccupantOfSameChainAs(const std::string& chain, int bias,
                                                                   bool allowDeadCells) const {
    auto members = GetStanding([&](const auto& kind) { return kind.HasChain && kind.locKey_Chain == chain; });
    std::erase_if(members, [&](const Ref<DrawnObject>& member) {
        const Ref<Cell> cell = member->GetMetaCell().Anchor();
        return cell->Fogged() || !(cell->Alive() || allowDeadCells);
    });
    const auto away = [&](const Ref<DrawnObject>& member) {
        return bias < 0 ? 0 : std::abs(member->Definition()->ChainPosition - bias);
    };
    // Without members it stays at INT_MAX, and the result is empty.
    int nearest = INT_MAX;
    for (const Ref<DrawnObject>& member : members) nearest = std::min(nearest, away(member));
    std::vector<MetaCell> places;
    for (const Ref<DrawnObject>& member : members)
        if (away(member) == nearest) places.push_back(member->GetMetaCell());
    return places;
}

// Things of the same chain, first those of the same level, the nearest ones leading.
std::vector<Ref<DrawnObject>> Board::GetRelatives(const MatchObjectDefinition& definition, WorldPoint point) const {
    if (!definition.HasChain || !definition.Matchable()) return {};
    std::vector<Ref<DrawnObject>> relatives =
        GetStanding([&](const auto& kind) { return kind.locKey_Chain == definition.locKey_Chain; });
    std::ranges::sort(relatives, {}, [&](const Ref<DrawnObject>& relative) {
        // false sorts before true, so one of the same level at a distance of 9 still comes before
        // one of another level at 2.
        return std::pair(relative->Definition()->ChainPosition != definition.ChainPosition,
                         (relative->Position2D() - point).Length());
    });
    return relatives;
}
// Looks beside each relative in turn, the best one first, and last around the point. With seenOnly
// both the relative and the place must be in sight; a place that isn't leads on to the next
// relative, without another try at the same one. The last search takes what it finds, in sight or
// not.
MetaCell Board::GetHollowbyEmptyMetaCellByMatchDefinition(const MatchObjectDefinition& definition,
                                                          WorldPoint point) const {
    if (!definition.RequiresCellPlacement || BoardTooFullFor(&definition)) return {};
    const int w = definition.WidthInTiles, h = definition.HeightInTiles;
    const bool seenOnly = RemoteConfig::GetText("drop_item_rule") == "inscreen";
    for (const Ref<DrawnObject>& relative : GetRelatives(definition, point)) {
        if (seenOnly && !GuiManager::IsWorldPositionInScreen(relative->Position2D())) continue;
        // The larger side is the limit, so a thing of 2 x 1 cells lands at most in the second ring
        // around its relative.
        const PlaceSearch beside{.radius = std::max(w, h), .allowOverlapOfCenter = false};
        const MetaCell place = GetEmptyMetaCellNear(relative->GetMetaCell(), w, h, beside);
        if (place && (!seenOnly || GuiManager::IsSeen(place.Center()))) return place;
    }
    return GetEmptyMetaCellNear(GetMetaCell_CenteredOn(point, w, h), w, h);
}
// Here the screen is part of the search itself, so each relative is asked for a place in sight
// before it is given up. After the relatives comes a place in sight near the point, then the one
// remembered off the screen, then any place within the radius.
MetaCell Board::GetHollowbyEmptyMetaCellByMatchDefinitionInScreen(const MatchObjectDefinition& definition,
                                                                  WorldPoint point, int radius) const {
    if (!definition.RequiresCellPlacement || BoardTooFullFor(&definition)) return {};
    const int w = definition.WidthInTiles, h = definition.HeightInTiles;
    PlaceSearch beside{.radius = std::max(w, h), .allowOverlapOfCenter = false};
    MetaCell offScreen; // taken when the player sees no place at all
    for (const Ref<DrawnObject>& relative : GetRelatives(definition, point)) {
        beside.onScreen = true;
        if (const MetaCell place = GetEmptyMetaCellNear(relative->GetMetaCell(), w, h, beside)) return place;
        beside.onScreen = false;
        // Only the first one is kept: relatives are sorted, so it belongs to the best of them that
        // has room.
        if (!offScreen) offScreen = GetEmptyMetaCellNear(relative->GetMetaCell(), w, h, beside);
    }
    const MetaCell center = GetMetaCell_CenteredOn(point, w, h);
    if (const MetaCell place = GetEmptyMetaCellNear(center, w, h, {.radius = radius, .onScreen = true})) return place;
    return offScreen ? offScreen : GetEmptyMetaCellNear(center, w, h, {.radius = radius});
}
