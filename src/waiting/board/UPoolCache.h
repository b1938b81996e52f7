#pragma once
#include "board/Cell.h"
#include "waiting/ui/CacheObjList.h"

// For boards that are built often; nothing uses it yet.
//
// Cells that are used again on the next board. All go back when the area changes: references to them are empty then.
class UPoolCache : public Singleton<UPoolCache> {
public:
    Ref<Cell> PopCell(Board& board, int x, int y) { return cells.PopGo("Cell")->cell.emplace(board, x, y); }
    void SceneChangeCleanup() { cells.RecycleAll(); }

private:
    struct Place : IPoolCacheObject {
        std::optional<Cell> cell;
        void OnCacheRecycle() override { cell.reset(); }
    };
    CacheObjList<Place> cells{3, 600};
};
