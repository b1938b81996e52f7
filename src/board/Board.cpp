/*
 * Holds the geometry of the board: it turns world points into grid coordinates and back, finds
 * cells and footprints under a point, and keeps the boxes that limit the camera and the things
 * without a cell. The grid lies as a diamond in the world, with its corner (0, height) at the
 * world's origin. The conversions are static but take the height from the current board, so they
 * need one that has woken up.
 */
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Random.h"
#include "engine/widgets/Widget.h"
#include <cfloat>

namespace {
PerRun<Ref<Board>> current;

// Of a footprint of that size whose middle lies nearest to the coordinate.
int GetLowerLeftMetaCellCornerIndex(float centre, int size) {
    // Limited so that the conversion to int can't overflow.
    centre = centre > -2000 ? std::min(centre, 2000.f) : -2000; // also what is no number
    // An odd footprint has a middle cell, and that is the one under the point: size 3 at 5.7
    // starts at 4 and covers 4 to 6.
    if (size % 2 == 1) return int(centre - float((size - 1) / 2));
    centre -= float((size - 2) / 2);
    const float fraction = std::abs(centre) - std::trunc(std::abs(centre));
    // The middle of an even one is a line between cells, and the nearest is taken: size 2 at 5.7
    // covers 5 and 6, at 5.3 it covers 4 and 5.
    return fraction > 0.5f ? int(centre) : int(centre) - 1;
}
} // namespace

Ref<Board> Board::Current() {
    return *current;
}
void Board::Awake() {
    *current = *this;
}

// Exact inverse of MapGridToWorld. With a height of 16, grid (4, 10) lies 5 tile widths to the
// right and 1 tile height down, and from there u = -1 and v = 5 give (4, 10) again.
GridPoint Board::MapWorldToGrid(WorldPoint point) {
    const float u = point.y / TileH, v = point.x / TileW;
    return {u + v, u - v + float(Current()->height)};
}
WorldPoint Board::MapGridToWorld(GridPoint point) {
    const float fromTop = float(Current()->height) - point.y;
    return {(fromTop + point.x) * 0.5f * TileW, (point.x - fromTop) * 0.5f * TileH};
}
Vec2 Board::MapGridToWorldNoOffset(Vec2 grid) {
    return {1.202107f * grid.x - 0.49975f * grid.y, 0.261094f * grid.x + 0.60745f * grid.y};
}

Ref<Cell> Board::GetCell(int x, int y) const {
    // Both ends of y matter: with a height of 16, (3, 16) would otherwise yield the cell of (4,
    // 0).
    if (x < 0 || y < 0 || x >= width || y >= height) return {};
    return cells[std::size_t(x * height + y)].get();
}
Ref<Cell> Board::GetCell(WorldPoint point) const {
    const GridPoint grid = MapWorldToGrid(point);
    // Also false for what is no number.
    if (!(grid.x >= 0 && grid.y >= 0 && grid.x < float(width) && grid.y < float(height))) return {};
    // Cutting off the fraction is right only after the check above: -0.4 would become column 0.
    return GetCell(int(grid.x), int(grid.y));
}
// Without alsoNull, open water inside the grid is in bounds. Mist is outside either way.
bool Board::InBounds(int x, int y, bool alsoNull) const {
    if (x < 0 || y < 0 || x >= width || y >= height) return false;
    if (alsoNull && (!GetCell(x, y) || fog.FoggedAt(x, y))) return false;
    return !IsMistLand(x, y);
}
bool Board::InBounds(WorldPoint point, bool alsoNull) const {
    const GridPoint grid = MapWorldToGrid(point);
    if (!(grid.x >= 0 && grid.y >= 0 && grid.x < float(width) && grid.y < float(height))) return false;
    return InBounds(int(grid.x), int(grid.y), alsoNull);
}

// Places beyond the edge have no cell, so a footprint that hangs over it fails as well.
bool Board::IsLand(int x, int y, int w, int h) const {
    for (int i = x; i < x + w; ++i)
        for (int j = y; j < y + h; ++j)
            if (!GetCell(i, j)) return false;
    return true;
}

MetaCell Board::GetMetaCell_CenteredOn(WorldPoint point, int w, int h) const {
    // A footprint larger than the board would give the clamp below a lower limit above its upper
    // one, which is undefined.
    if (w < 1 || h < 1 || w > width || h > height) return {};
    const GridPoint grid = MapWorldToGrid(point);
    const int x = GetLowerLeftMetaCellCornerIndex(grid.x, w), y = GetLowerLeftMetaCellCornerIndex(grid.y, h);
    const MetaCell onBoard(std::clamp(x, 0, width - w), std::clamp(y, 0, height - h), w, h, true);
    if (onBoard.Cells().size() == std::size_t(w * h)) return onBoard;
    // Only the land matters here, so dead and occupied cells are good enough.
    return GetEmptyMetaCellNear(onBoard, w, h, {.allowDeadCells = true, .allowOccupiedCells = true});
}
MetaCell Board::GetForceMetaCell(WorldPoint point, const DrawnObject& object) const {
    const MatchObjectDefinition* definition = object.Definition();
    return definition ? GetForceMetaCell(point, definition->WidthInTiles, definition->HeightInTiles)
                      : GetForceMetaCell(point, 1, 1);
}
// Nothing is clamped, so the result may hold places without a cell; GetMetaCell_CenteredOn is for
// those that need land.
MetaCell Board::GetForceMetaCell(WorldPoint point, int w, int h) const {
    const GridPoint grid = MapWorldToGrid(point);
    return MetaCell(GetLowerLeftMetaCellCornerIndex(grid.x, w), GetLowerLeftMetaCellCornerIndex(grid.y, h), w, h, true);
}

bool Board::InWideBounds_WorldSpace(WorldPoint point) const {
    return wideBounds.Contains(point) && !InBoard_ForbiddenAreas(point);
}
bool Board::InBoard_ForbiddenAreas(WorldPoint point) const {
    return std::ranges::any_of(forbiddenAreas, [&](const Bounds& area) { return area.Contains(point); });
}
WorldPoint Board::WideLevelBoundsCheck(WorldPoint point) const {
    return InWideBounds_WorldSpace(point) ? point : GetRandomPointOnInternalGridJoint();
}
WorldPoint Board::GetRandomPointOnInternalGridJoint() const {
    // A joint is a corner where cells meet, away from the outer edge. The inner max keeps the
    // upper limit at 1 on a board one cell wide.
    Random& random = Random::Play();
    return MapGridToWorld(
        {float(random.Range(1, std::max(1, width - 1))), float(random.Range(1, std::max(1, height - 1)))});
}

WorldPoint Board::NearLand(WorldPoint point, float distance) const {
    const GridPoint at = MapWorldToGrid(point);
    // Rounded down, not cut off, so that -0.4 gives -1 and counts as outside.
    if (IsGround(int(std::floor(at.x)), int(std::floor(at.y)))) return point;
    std::optional<Vec2> shortest;
    for (int x = 0; x < width; ++x)
        for (int y = 0; y < height; ++y) {
            const Vec2 way = MapGridToWorld({float(x) + 0.5f, float(y) + 0.5f}) - point;
            if (IsGround(x, y) && (!shortest || way.Length() < shortest->Length())) shortest = way;
        }
    // Also keeps the division below from meeting a length of 0, as long as the distance isn't
    // negative.
    if (!shortest || shortest->Length() <= distance) return point;
    // Stops short of the cell's middle by the distance: 10 away with a distance of 3 goes 0.7 of
    // the way, which is 7.
    return point + *shortest * (1 - distance / shortest->Length());
}

// The camera stays inside the one box, things without a cell inside the other.
void Board::LockInBounds(bool aroundTheLand) {
    const auto between = [&](float inset) {
        const float w = float(width) - inset, h = float(height) - inset;
        // Each side comes from another corner of the diamond: left (0, height), bottom (0, 0),
        // right (width, 0), top (width, height). A grid of 100 by 16 is 58 tile widths wide and
        // reaches from 8 tile heights below the origin to 50 above.
        return Bounds::Between({MapGridToWorld({inset, h}).x, MapGridToWorld({inset, inset}).y},
                               {MapGridToWorld({w, inset}).x, MapGridToWorld({w, h}).y});
    };
    bounds = between(0);
    wideBounds = between(5);
    if (!aroundTheLand) return;

    Vec2 low{FLT_MAX, FLT_MAX}, high{-FLT_MAX, -FLT_MAX};
    for (int x = 0; x < width; ++x)
        for (int y = 0; y < height; ++y) {
            // The map is asked, not the cells, so land under fog counts too.
            const TiledTile* tile = map.Tile(MapTileLayerID::Ground, x, y);
            if (!tile || tile->PrefabName().empty()) continue;
            const WorldPoint corner = MapGridToWorld({float(x), float(y)});
            low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
            high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
        }
    // No ground was found and the limits still hold their starting values, so the boxes of the
    // whole board stay.
    if (low.x > high.x) return;
    const auto around = [&](float tiles) {
        const Vec2 margin{tiles / 2 * TileW, tiles / 2 * TileH};
        return Bounds::Between(low - margin, high + margin);
    };
    // The corners are the lowest points of their cells, which reach one tile height up and half a
    // width to each side; a margin of one tile all round covers that.
    bounds = around(2);
    wideBounds = around(5);
}

// At the origin, so that widgets stand where the things do; 240 of their units are one of the world.
Object& Board::WidgetsRoot(const std::string& name, int layer) {
    Object& board = Current()->GetObject();
    if (const Ref<Object> root = board.Find(name)) return *root;
    Object& root = board.AddChild(name);
    root.SetScale(1 / 240.f);
    root.Add<WidgetRoot>(WidgetRoot::Space::World, layer);
    return root;
}
