/*
 * Tells living land from land that is cut off or dead, and lets its look follow.
 * UpdateObstacleCells walks over the land from where it begins, marks what the walk didn't reach
 * as isolated, and queues what has become free. ReviveLand, called with every LateUpdate, takes
 * cells from that queue when their time has come and gives them back their colour. So the isolated
 * flag changes at once, while grey and smokes lag behind until the cell is seen to revive. The
 * rest answers questions about cells, such as which are dead or form the outer edge.
 */
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "board/Ground.h"
#include "engine/Time.h"
#include "motion/ObjectAnim.h"
#include "motion/ParticleManager.h"

namespace {
std::vector<Ref<Cell>> Where(const std::vector<Ref<Cell>>& cells, bool (*holds)(const Cell&)) {
    std::vector<Ref<Cell>> found;
    for (const Ref<Cell>& cell : cells)
        if (holds(*cell)) found.push_back(cell);
    return found;
}
// Land under fog isn't lost, even when it isn't alive: it doesn't count before it is opened.
bool Lost(const Cell& cell) {
    return !cell.Alive() && !cell.Fogged();
}
} // namespace

std::vector<Ref<Cell>> Board::LivingCells() const {
    return Where(allCells, [](const Cell& cell) { return cell.Alive(); });
}
std::vector<Ref<Cell>> Board::EmptyLivingCells() const {
    // LoadEntity puts nothing on a keyhole, so a locked one could pass for empty and needs a test
    // of its own.
    return Where(allCells, [](const Cell& cell) { return cell.EmptyAndAlive() && !cell.IsLocked(); });
}
std::vector<Ref<Cell>> Board::DeadCells() const {
    return Where(allCells, Lost);
}
bool Board::HasDeadCells() const {
    return std::ranges::any_of(allCells, [](const Ref<Cell>& cell) { return Lost(*cell); });
}
// Fogged places are counted by the map, since at home they have no cell yet. The conditions add 0
// or 1. A clear place without a cell is counted nowhere.
Board::LandCellCountStats Board::GetLandCellCountStats() const {
    LandCellCountStats stats;
    for (int x = 0; x < width; ++x)
        for (int y = 0; y < height; ++y) {
            if (fog.FoggedAt(x, y)) {
                stats.fogged += IsGround(x, y);
                stats.shown += IsGround(x, y) && IsShownThin(fog.GetFogGroupId(x, y));
            } else if (const Ref<Cell> cell = GetCell(x, y)) {
                ++stats.unlocked;
                stats.isolated += cell->Isolated();
                stats.healed += !cell->Dead();
            }
        }
    return stats;
}
bool Board::IsAllFogClear_ExcludingFoggedPremium() const {
    for (int x = 0; x < width; ++x)
        for (int y = 0; y < height; ++y)
            if (fog.FoggedAt(x, y) && !IsPremiumLand(fog.GetFogGroupId(x, y))) return false;
    return true;
}
bool Board::IsAllLandHealed_ExcludingFoggedPremium() const {
    return !HasDeadCells() && IsAllFogClear_ExcludingFoggedPremium();
}

// The order matters: Revive needs the cells that Isolate freed, and smoke goes by the isolated
// flags just set. The ground is redrawn later, in LateUpdate.
void Board::UpdateObstacleCells() {
    const Steps steps = WalkOverLand();
    Revive(Isolate(steps), steps);
    LetGreyLandSmoke();
    groundChanged = true;
}
// Breadth first, so that a count is the least number of steps from a start. Starts have 0 and
// their other neighbours 1, whatever stands on the starts; after that nails stop the walk. Cells
// missing from the result weren't reached.
Board::Steps Board::WalkOverLand() const {
    std::vector<Ref<Cell>> open;
    Steps steps;
    const auto reach = [&](const Ref<Cell>& cell, int count = 0) {
        // emplace fails for a cell that has a count: the first one stands, and no cell is queued
        // twice.
        if (cell && steps.emplace(cell.Get(), count).second) open.push_back(cell);
    };
    for (int x = 0; x < width; ++x)
        for (int y = 0; y < height; ++y)
            if (const TiledTile* tile = map.Tile(MapTileLayerID::Death, x, y); tile && tile->IsStartingCameraLocation)
                reach(ClearCell(x, y));
    for (const Seeds& seeds : *LandSeeds)
        Guarded("Board.LandSeeds", [&] {
            for (const auto& [x, y] : seeds()) reach(ClearCell(x, y));
        });
    // Weeds where the land begins don't close off all of it.
    for (const Ref<Cell>& start : std::vector(open))
        for (const Ref<Cell>& next : start->Neighbours()) reach(next, 1);
    // open grows during the loop, so it goes by index, and the cell is a copy: push_back may move
    // the whole vector.
    for (std::size_t i = 0; i < open.size(); ++i) {
        const Ref<Cell> cell = open[i];
        // A nail is reached itself, with all the cells that it fills, but nothing behind it.
        for (const Ref<Cell>& next : cell->Neighbours())
            if (next && (!cell->IsNail() || next->Occupant() == cell->Occupant())) reach(next, steps[cell.Get()] + 1);
    }
    return steps;
}
std::vector<Ref<Cell>> Board::Isolate(const Steps& steps) {
    std::vector<Ref<Cell>> freed;
    std::vector<Ref<DrawnObject>> changed;
    std::unordered_set<const DrawnObject*> listed;
    for (const Ref<Cell>& cell : allCells) {
        // Below the fog the flags stay as they are.
        if (cell->Fogged()) continue;
        // A thing that can't be removed keeps its cell from becoming isolated, but doesn't free
        // one that already is.
        const bool before = cell->isolated;
        cell->reachable = steps.contains(cell.Get());
        // What can never be removed doesn't turn grey, nor the land below it.
        cell->isolated = !cell->reachable && (before || !cell->IsCantRemove());
        if (cell->isolated == before) continue;
        // Grey comes at once, but goes later, in ReviveLand.
        if (cell->isolated)
            cell->grey = true;
        else
            freed.push_back(cell);
        // A thing on several cells is told once, and after the loop, when its cells have their new
        // flags.
        const Ref<DrawnObject> occupant = cell->Occupant();
        if (occupant && listed.insert(occupant.Get()).second) changed.push_back(occupant);
    }
    for (const Ref<DrawnObject>& object : changed)
        if (object) object->LandChanged();
    return freed;
}
// It is seen to come alive from the opening on, one cell after another.
void Board::Revive(const std::vector<Ref<Cell>>& freed, const Steps& steps) {
    constexpr double secondsForACell = 0.07;
    int first = INT_MAX;
    // at() finds them all, as an isolated cell is freed only by being reached. Cells at 5, 6 and 8
    // steps come alive after 0, 0.07 and 0.21 seconds.
    for (const Ref<Cell>& cell : freed) first = std::min(first, steps.at(cell.Get()));
    for (const Ref<Cell>& cell : freed) {
        const double when = Time::Now() + secondsForACell * (steps.at(cell.Get()) - first);
        reviving.push_back({when, cell});
        if (ground) ground->StayGreyUntil(when, cell->x, cell->y);
    }
}
// Until it is seen to be alive again.
void Board::LetGreyLandSmoke() {
    // If adding fails, smokes stays false and the next call tries again. ReviveLand removes the
    // smoke by the same cell ID.
    for (const Ref<Cell>& cell : allCells)
        if (cell->isolated && !cell->smokes && !cell->Fogged())
            cell->smokes = bool(ParticleManager::AddLoopedParticlesAt(
                ParticleSystemConfig::IsolatedEffect, cell->Center(), cell->UniqueCellID(), &GetObject()));
}
void Board::ReviveLand() {
    const std::size_t revived = std::erase_if(reviving, [](const auto& due) {
        const auto& [time, cell] = due;
        if (Time::Now() < time) return false;
        // Cut off again while it waited, the cell stays grey. If it was queued twice, the second
        // entry finds grey false and plays nothing.
        if (cell->isolated || !std::exchange(cell->grey, false)) return true;
        if (std::exchange(cell->smokes, false))
            ParticleManager::RemoveLoopedParticlesFrom(ParticleSystemConfig::IsolatedEffect, cell->UniqueCellID());
        Effects::Play("ParticleRoot_TileRestored", cell->Center());
        if (const Ref<DrawnObject> occupant = cell->Occupant()) {
            occupant->RefreshLook();
            ObjectAnim::PlayCellAppears(*occupant);
        }
        return true;
    });
    if (revived > 0 && reviving.empty()) LetGreyLandSmoke(); // there is smoke left for other land
}

// ---- Land that dies

void Board::TryAddLevelDyingVFX() {
    const bool hasDied = std::ranges::any_of(allCells, [](const Ref<Cell>& cell) { return cell->Dead(); });
    // isDying is set last, when the other tests have passed, so the effect is added once until it
    // is removed.
    if (!hasDied || !IsDying() || std::exchange(isDying, true)) return;
    ParticleManager::AddLoopedParticlesAt(ParticleSystemConfig::LevelIsDying, WorldPoint(bounds.centre),
                                          "levelDyingParticles", &GetObject());
}
void Board::TryRemoveLevelDyingVFX() {
    if (IsDying() || !std::exchange(isDying, false)) return;
    ParticleManager::RemoveLoopedParticlesFrom(ParticleSystemConfig::LevelIsDying, "levelDyingParticles");
}

// Goes along one axis until there is a cell. A diagonal step gives nothing, and so does a zero
// step, which would never leave an empty place.
Ref<Cell> Board::GetFirstCellInLine(int x, int y, int xDelta, int yDelta) const {
    if (std::abs(xDelta) + std::abs(yDelta) != 1) return {};
    if (!InBounds(x, y))
        Log::Error(
            "The starting cell index given to GetFirstCellInLine() was out of bounds. This should never happen.");
    for (; InBounds(x, y); x += xDelta, y += yDelta)
        if (const Ref<Cell> cell = GetCell(x, y)) return cell;
    return {};
}
// Looks inwards from every place on the edge, clockwise from the top left, and takes the first
// cell in sight. One seen from two sides stays where it was first found. Cells that are hidden
// behind others from all four sides are left out.
std::vector<Ref<Cell>> Board::GetOutterCellRing() const {
    std::vector<Ref<Cell>> ring;
    const auto look = [&](int x, int y, int xDelta, int yDelta) {
        const Ref<Cell> cell = InBounds(x, y) ? GetFirstCellInLine(x, y, xDelta, yDelta) : nullptr;
        if (cell && !Contains(ring, cell)) ring.push_back(cell);
    };
    for (int x = 0; x < width; ++x) look(x, height - 1, 0, -1);
    for (int y = height - 1; y >= 0; --y) look(width - 1, y, -1, 0);
    for (int x = width - 1; x >= 0; --x) look(x, 0, 0, 1);
    for (int y = 0; y < height; ++y) look(0, y, 1, 0);
    return ring;
}
std::vector<Ref<Cell>> Board::OutterRingDeadCells() const {
    return Where(GetOutterCellRing(), [](const Cell& cell) { return cell.Dead(); });
}
void Board::ShowTufts(bool on) {
    *hasNoTufts = !on;
    groundChanged = true;
}
