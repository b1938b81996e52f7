#pragma once
#include "board/Cell.h"

// The grid of the level that is loaded, and the only way from world points to cells and back.
class Board : public Component {
public:
    static constexpr float TileW = 2.469753f, TileH = 1.4256f; // of a cell's diamond

    // The one that is loaded, or none.
    static Ref<Board> Current();

    int Width() const { return width; }
    int Height() const { return height; }
    Ref<Cell> GetCell(int x, int y) const;
    Ref<Cell> GetCell(WorldPoint point) const;
    // alsoNull: a missing or fogged cell counts as outside too.
    bool InBounds(int x, int y, bool alsoNull = false) const;
    bool InBounds(WorldPoint point, bool alsoNull = false) const;

    static GridPoint MapWorldToGrid(WorldPoint point);
    static WorldPoint MapGridToWorld(GridPoint point);
    // A small nudge along the grid, for motions.
    static Vec2 MapGridToWorldNoOffset(Vec2 grid);

    // The footprint of that size whose middle is nearest to the point; clamped to the board.
    MetaCell GetMetaCell_CenteredOn(WorldPoint point, int width, int height) const;
    // The same without clamping: it may reach beyond the board.
    MetaCell GetForceMetaCell(WorldPoint point, const DrawnObject& object) const;

private:
    int width = 0, height = 0;
};
