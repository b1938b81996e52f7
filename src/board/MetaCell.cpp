/*
 * Answers questions about a rectangle of board cells, given by its lower left cell and its size,
 * and puts things on it or takes them off. It keeps only those numbers and looks the cells up on
 * the current board each time, so an answer is as fresh as the board. Tests either stop at the
 * first cell that matches or demand the same of all cells; those that place a thing ask first for
 * land and an equal size. Searches for merge partners start from the cells around the rectangle
 * and go on from the place of each thing they find.
 */
#include "board/MetaCell.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "definitions/CategoryID.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/MatchRecipe.h"

namespace {
// Things ask all the time whether one of their cells is so.
template <class Test> bool AnyCell(const MetaCell& place, Test test) {
    // The board is fetched once for the whole walk. Without one the answer is false, and places
    // that have no cell are passed over, so a true answer always comes from a real cell.
    const Ref<Board> board = Board::Current();
    for (int x = place.X(); board && x < place.X() + place.Width(); ++x)
        for (int y = place.Y(); y < place.Y() + place.Height(); ++y)
            if (const Ref<Cell> cell = board->GetCell(x, y); cell && test(*cell)) return true;
    return false;
}
} // namespace

// Each early return leaves the members at their defaults. The size is checked even with force,
// which waives only the demand for land.
MetaCell::MetaCell(int x, int y, int width, int height, bool force) {
    const Ref<Board> board = Board::Current();
    if (!board) return;
    if (width < 1 || height < 1) {
        Log::Error("Trying to make MetaCell with less than a dimension of 1! Size requested: (" +
                   std::to_string(width) + ", " + std::to_string(height) + ")");
        return;
    }
    if (!force && !board->IsLand(x, y, width, height)) return;
    this->x = x;
    this->y = y;
    this->width = width;
    this->height = height;
}
// Takes its position from a cell that exists already, so neither board nor land is asked.
MetaCell::MetaCell(const Cell& cell) : x(cell.XIndex()), y(cell.YIndex()), width(1), height(1) {}

// Grid lines have whole numbers, so a single cell at x = 3 has its middle at 3.5, and a place two
// wide from there has it at 4, on the line between its cells.
WorldPoint MetaCell::Center() const {
    return Board::MapGridToWorld({float(x) + float(width) / 2, float(y) + float(height) / 2});
}
std::string MetaCell::ToString() const {
    const std::string at = "[" + std::to_string(x) + ", " + std::to_string(y) + "]";
    if (width == 1 && height == 1) return "-=MetaCell=- Size 1, Cell Index: " + at;
    return "-=MetaCell=- Size(" + std::to_string(width) + ", " + std::to_string(height) +
           ") Lower Left Cell Index: " + at;
}

Ref<Cell> MetaCell::Anchor() const {
    return *this ? Board::Current()->GetCell(x, y) : nullptr;
}
// Goes column by column, each from the bottom up. Cells that the board doesn't have are left out,
// so the list may be shorter than the area; IsFullyOccupiedBy counts on that.
std::vector<Ref<Cell>> MetaCell::Cells() const {
    std::vector<Ref<Cell>> cells;
    const Ref<Board> board = Board::Current();
    if (!*this || !board) return cells;
    cells.reserve(std::size_t(Area()));
    for (int i = x; i < x + width; ++i)
        for (int j = y; j < y + height; ++j)
            if (const Ref<Cell> cell = board->GetCell(i, j)) cells.push_back(cell);
    return cells;
}
// Compares numbers only. The far ends are excluded: from x = 3 with a width of 2, columns 3 and 4
// belong to it and 5 doesn't.
bool MetaCell::Contains(const Cell& cell) const {
    return cell.XIndex() >= x && cell.XIndex() < x + width && cell.YIndex() >= y && cell.YIndex() < y + height;
}

bool MetaCell::Occupied() const {
    return AnyCell(*this, [](const Cell& cell) { return cell.Occupied(); });
}
bool MetaCell::HasAnyDeadCells() const {
    return AnyCell(*this, [](const Cell& cell) { return cell.Dead(); });
}
bool MetaCell::HasAnyIsolated() const {
    return AnyCell(*this, [](const Cell& cell) { return cell.Isolated(); });
}
bool MetaCell::HasAnyDeadOrFog() const {
    return AnyCell(*this, [](const Cell& cell) { return cell.Dead() || cell.Fogged(); });
}
// One cell is enough to ask, since SetOverlapOccupant hands the thing to all cells of the place.
bool MetaCell::IsOverlapObject(const DrawnObject& object) const {
    const Ref<Cell> anchor = Anchor();
    return anchor && anchor->OverlapOccupant() == &object;
}

// The size must be equal, not merely large enough, and nothing is turned: a thing of 2 by 1
// doesn't fit a place of 1 by 2. A thing without a definition fits nowhere.
bool MetaCell::Fits(const DrawnObject& object, bool report) const {
    const MatchObjectDefinition* definition = object.Definition();
    if (definition && definition->WidthInTiles == width && definition->HeightInTiles == height) return true;
    if (report)
        Log::Error("Size mismatch in MetaCell. Object size: [" +
                   std::to_string(definition ? definition->WidthInTiles : 0) + ", " +
                   std::to_string(definition ? definition->HeightInTiles : 0) + "] and MetaCell Size: [" +
                   std::to_string(width) + ", " + std::to_string(height) + "] obj name:" + object.GetPrefabName());
    return false;
}
bool MetaCell::IsLand() const {
    const Ref<Board> board = Board::Current();
    return *this && board && board->IsLand(x, y, width, height);
}
// Land has to be asked first: a test of all cells is true for an empty list, so a place without
// cells would otherwise take anything.
bool MetaCell::CanBeOccupiedBy(const DrawnObject& object) const {
    return IsLand() && Fits(object) &&
           std::ranges::all_of(Cells(), [&](const Ref<Cell>& cell) { return cell->CanBeOccupiedBy(object); });
}
// The count catches cells that are missing from the board. Without size parity, a small place
// wholly below a larger thing counts, too.
bool MetaCell::IsFullyOccupiedBy(const DrawnObject& object, bool requireSizeParity) const {
    const std::vector<Ref<Cell>> cells = Cells();
    return int(cells.size()) == Area() && (!requireSizeParity || Fits(object)) &&
           std::ranges::all_of(cells, [&](const Ref<Cell>& cell) { return cell->Occupant() == &object; });
}
bool MetaCell::CanBeOverlapOccupiedBy(const DrawnObject& object) const {
    return IsLand() && Fits(object) &&
           std::ranges::all_of(Cells(), [&](const Ref<Cell>& cell) { return cell->CanBeOverlapOccupiedBy(object); });
}
bool MetaCell::OccupantsCanBePushedOutAndOccupiedBy(const DrawnObject& pusher) const {
    return IsLand() && Fits(pusher) && std::ranges::all_of(Cells(), [&](const Ref<Cell>& cell) {
               return cell->OccupantsCanBePushedOutAndOccupiedBy(pusher);
           });
}
// Each cell must be empty, hold the dragged thing itself, or hold a draggable thing of a single
// cell. So a thing of 2 by 2 may swap with four small ones, but not with another that covers two
// cells. A wrong size is an ordinary no here and isn't logged.
bool MetaCell::IsDragSwapCell(const DrawnObject& dragged) const {
    if (!IsLand() || !Fits(dragged, false)) return false;
    return std::ranges::all_of(Cells(), [&](const Ref<Cell>& cell) {
        if (cell->Fogged() || cell->Isolated()) return false;
        const Ref<DrawnObject> occupant = cell->Occupant();
        if (!occupant) return true;
        const MatchObjectDefinition* definition = occupant->Definition();
        return definition && definition->Draggable && !occupant->InFog() && !occupant->Isolated() &&
               !occupant->spawnReplaceEffect && (occupant == &dragged || definition->AreaInTiles() == 1);
    });
}
// With all three allowances no cell is looked at. Otherwise a locked cell rules the place out,
// whichever of them are given.
bool MetaCell::MeetsRequirements(const PlaceSearch& search) const {
    if (search.allowOccupiedCells && search.allowDeadCells && search.allowStickyCells) return true;
    return std::ranges::all_of(Cells(), [&](const Ref<Cell>& cell) {
        return (search.allowOccupiedCells || !cell->Occupied()) && (search.allowDeadCells || cell->Alive()) &&
               (search.allowStickyCells || !cell->isSticky) && !cell->IsLocked();
    });
}

// The look is refreshed only after all cells know the thing. Off the land or with a wrong size
// nothing changes.
void MetaCell::SetOccupant(DrawnObject& object) const {
    if (!IsLand() || !Fits(object)) return;
    for (const Ref<Cell>& cell : Cells()) cell->SetOccupant(object);
    object.RefreshLook();
}
void MetaCell::SetOverlapOccupant(DrawnObject& object) const {
    if (!IsLand() || !Fits(object)) return;
    for (const Ref<Cell>& cell : Cells()) cell->SetOverlapOccupant(object);
}
// Clears only what this thing holds; cells that have passed to another one stay as they are.
// Neither land nor size is asked, so it also works where SetOccupant would refuse.
void MetaCell::Vacate(DrawnObject& object) const {
    for (const Ref<Cell>& cell : Cells())
        if (cell->Occupant() == &object)
            cell->ClearOccupant();
        else if (cell->OverlapOccupant() == &object)
            cell->ClearOverlapOccupant();
}
// A thing that covers several cells is listed once, at the first of them.
std::vector<Ref<DrawnObject>> MetaCell::GetOccupants() const {
    std::vector<Ref<DrawnObject>> occupants;
    for (const Ref<Cell>& cell : Cells())
        if (cell->Occupied() && !::Contains(occupants, cell->Occupant())) occupants.push_back(cell->Occupant());
    return occupants;
}

// Only straight neighbours, no corners: at most 4 around one cell and 8 around 2 by 2. Fogged
// cells of the place contribute none. In a place one cell wide, that cell is both the left and the
// right edge, so the tests don't exclude each other.
std::vector<Ref<Cell>> MetaCell::Border() const {
    std::vector<Ref<Cell>> border;
    for (const Ref<Cell>& cell : Cells()) {
        if (cell->Fogged()) continue;
        const int i = cell->XIndex() - x, j = cell->YIndex() - y;
        const auto add = [&](bool atEdge, const Ref<Cell>& neighbour) {
            if (atEdge && neighbour) border.push_back(neighbour);
        };
        add(i == 0, cell->Left());
        add(i == width - 1, cell->Right());
        add(j == 0, cell->Down());
        add(j == height - 1, cell->Up());
    }
    return border;
}
// Looks no further than the direct neighbours, and tests nothing but whether they are occupied.
std::vector<Ref<Cell>> MetaCell::FindFreeCell_Recursive() const {
    std::vector<Ref<Cell>> free = Border();
    std::erase_if(free, [](const Ref<Cell>& cell) { return cell->Occupied(); });
    return free;
}
// The test always says false, so that AnyCell visits every cell and the sum is complete. Living
// cells count as 0 in the average, which is rounded down but is at least 1 once there is any
// death: a single level 3 among four cells gives 3 / 4 = 0, hence 1.
int MetaCell::GetAverageDeathLevel() const {
    int sum = 0;
    AnyCell(*this, [&](const Cell& cell) {
        if (cell.Dead()) sum += cell.Death()->level;
        return false;
    });
    return sum > 0 ? std::max(1, sum / Area()) : 0;
}
// A search in widening rings: the list is also the queue, beginning with the place's own cells, so
// the first hit is one of the fewest steps away. Cells are marked when they are queued, so none
// enters twice and the search ends. Empty when no cell within reach will do.
Ref<Cell> MetaCell::GetNearNailCell() const {
    std::vector<Ref<Cell>> way = Cells();
    std::set<int> seen;
    for (const Ref<Cell>& cell : way) seen.insert(cell->XYID());
    // By index, and with a copy of the reference, because the list grows during the loop and may
    // move its contents.
    for (std::size_t i = 0; i < way.size(); ++i) {
        const Ref<Cell> cell = way[i];
        if (!cell->Isolated() && cell->IsNail() && !cell->IsCantRemove()) return cell;
        for (const Ref<Cell>& next : cell->Neighbours())
            if (next && seen.insert(next->XYID()).second) way.push_back(next);
    }
    return {};
}

// The larger of the two distances between the middles. One cell at (0, 0) and a place of 2 by 2 at
// (3, 1) have their middles at (0.5, 0.5) and (4, 2), which makes 3.5.
float MetaCell::GetCellSeparationInCellRings(const MetaCell& other) const {
    const auto middle = [](int from, int size) { return float(from) + float(size) / 2; };
    return std::max(std::abs(middle(x, width) - middle(other.x, other.width)),
                    std::abs(middle(y, height) - middle(other.y, other.height)));
}
// Separations come in steps of a half, so the small margin hides no real difference; it only makes
// equal distances count as not closer.
bool MetaCell::IsCloserToInCellRingCount(const MetaCell& other, const MetaCell& reference) const {
    return GetCellSeparationInCellRings(reference) + 0.001f < other.GetCellSeparationInCellRings(reference);
}
bool MetaCell::SharesXorYOverlap(const MetaCell& other) const {
    // Along one axis: an edge on the same line, or one of this footprint's edges inside the other one.
    const auto share = [](int from, int size, int otherFrom, int otherSize) {
        // The last cell that belongs to it, not the one after: from 3 with a size of 2 it is 4.
        const int to = from + size - 1, otherTo = otherFrom + otherSize - 1;
        return from == otherFrom || to == otherTo || (from > otherFrom && from < otherTo) ||
               (to > otherFrom && to < otherTo);
    };
    return share(x, width, other.x, other.width) || share(y, height, other.y, other.height);
}

// ---- Merge partners

bool MetaCell::IsUniqueExistedToStopFindMatches(const MatchObjectDefinition& definition,
                                                const std::vector<Ref<DrawnObject>>& partners) {
    // Without a recipe or a known output there is nothing unique to guard, and the search goes on.
    const MatchRecipe* recipe = definition.MatchRecipe();
    const MatchObjectDefinition* output =
        recipe ? MatchObjectDefinition::GetDefinition(recipe->GetOutputName()) : nullptr;
    if (!output) return false;
    // A site stands for what is built there.
    const MatchObjectDefinition* built = MatchObjectDefinition::GetDefinition(output->DelayFinishTo);
    if (!output->IsUnique && !(built && built->IsUnique)) return false;
    const auto exists = [](const MatchObjectDefinition* kind) {
        return kind && DrawnObject::IsExistsOrComes(kind->PrefabName);
    };
    // Two partners are enough for a unique thing, so the search takes no third. If the thing, or
    // what its site becomes, exists or is on its way, not even the first is taken. For buildings
    // the last of their chain counts as well.
    return partners.size() > 1 || exists(output) || exists(built) ||
           (definition.HasCategory(CategoryID::building) &&
            exists(DiscoveryChain::GetLastPosition(definition.locKey_Chain)));
}

void MetaCell::FindAvailableMatchesFor_Recursive(const MatchObjectDefinition& definition,
                                                 std::vector<Ref<DrawnObject>>& partners,
                                                 DrawnObject& requester) const {
    // Spreads from thing to thing through all that touch, depth first. The claim is what ends it,
    // and it comes after the other tests so that nothing is claimed that won't be a partner.
    for (const Ref<Cell>& cell : Border()) {
        const Ref<DrawnObject> found = cell->Occupant();
        if (!found || found->Definition() != &definition || IsUniqueExistedToStopFindMatches(definition, partners))
            continue;
        if (!found->TryClaimForMatch(requester)) continue; // also whoever was found already
        partners.push_back(found);
        found->GetMetaCell().FindAvailableMatchesFor_Recursive(definition, partners, requester);
    }
}
// Finds partners without claiming them; the visited cells end the search instead. The cells of the
// starting place aren't entered here: unless the caller has done so, a thing of the same kind that
// stands there is found again from its neighbour.
void MetaCell::FindAvailableMatchesFor_Recursive_NoReservation(const MatchObjectDefinition& definition,
                                                               std::vector<Ref<DrawnObject>>& partners,
                                                               DrawnObject& requester, std::set<int>& visited) const {
    for (const Ref<Cell>& cell : Border()) {
        const Ref<DrawnObject> found = cell->Occupant();
        // The cell is marked before anything else is tested, so empty cells and other kinds are
        // looked at only once, too.
        if (!visited.insert(cell->XYID()).second || !found || found->Definition() != &definition) continue;
        if (IsUniqueExistedToStopFindMatches(definition, partners)) continue;
        partners.push_back(found);
        found->GetMetaCell().FindAvailableMatchesFor_Recursive_NoReservation(definition, partners, requester, visited);
    }
}
