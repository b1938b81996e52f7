/*
 * Checks the pools that keep objects for another use: by template or name, for widgets, in batches
 * with callbacks, and for the cells of a board. Most tests hold a Ref to what they give back, and
 * tell from it whether the same object returns or has been destroyed. The fixture registers Leaf
 * as a template, and its callbacks write into one string that all tests of the file share.
 */
#include "waiting/ui/PoolManager.h"
#include "board/Board.h"
#include "Frames.h"
#include "QuietRun.h"
#include "ui/Templates.h"
#include "waiting/board/UPoolCache.h"

namespace {
std::string heard; // by what is kept ready

struct Leaf : Component, IPoolCacheObject {
    void OnCacheInit() override { heard += "i"; }
    void OnCacheReuse() override { heard += "+"; }
    void OnCacheRecycle() override { heard += "-"; }
};

struct Pools : testing::Test {
    QuietRun run;
    // The string outlives a test, so it is emptied before each.
    Pools() {
        Templates::Add<Leaf>();
        heard.clear();
    }
};

TEST_F(Pools, GiveTheLastOneByTemplateOrName) {
    PoolManager& pools = PoolManager::Instance();
    EXPECT_FALSE(pools.GetPoolObject("Leaf", false));
    const Ref<Object> first = pools.GetPoolObject("Leaf", true), second = pools.GetPoolObject("Leaf", false);
    // The first is stored before the second, and the second is the one that comes back: last in,
    // first out. Both are parked while the scene is cleared, and outlive that.
    pools.StoreObject(*first, true);
    pools.StoreObject(*second, true);
    EXPECT_FALSE(second->Active());
    Scene::Instance().Clear(); // the area changes
    EXPECT_EQ(pools.GetPoolObject("Leaf", true), second);
    EXPECT_TRUE(second->Active());
    // The pool still has this one on its list when it dies, so it must pass over it and make
    // another.
    Scene::Instance().DestroyNow(*first);
    const Ref<Object> other = pools.GetPoolObject("Leaf", true);
    EXPECT_TRUE(other && other->Active()) << "somebody has destroyed the first";

    int made = 0;
    const auto make = [&]() -> Ref<Object> {
        ++made;
        return Scene::Instance().Create("made");
    };
    // With nothing parked under that name and no function to make one, there is nothing to give.
    EXPECT_FALSE(pools.GetPoolObject("names", true, {}));
    const Ref<Object> named = pools.GetPoolObject("names", false, make);
    pools.StoreObject(*named, true);
    EXPECT_EQ(pools.GetPoolObject("names", false, make), named);
    EXPECT_FALSE(named->Active()) << "as it was parked";
    EXPECT_EQ(made, 1);

    // This one didn't come from the pool. The second argument decides what becomes of it: false
    // leaves it as it is, true destroys it.
    Object& stranger = Scene::Instance().Create("stranger");
    pools.StoreObject(stranger, false);
    EXPECT_FALSE(stranger.Destroyed());
    pools.StoreObject(stranger, true);
    EXPECT_TRUE(stranger.Destroyed());
}

TEST_F(Pools, GiveWidgetsInTheirOrder) {
    UIPoolManager& pool = UIPoolManager::Instance();
    Object& parent = Scene::Instance().Create("parent");
    EXPECT_FALSE(pool.Spawn("Nobody", parent));
    EXPECT_EQ(run.errors.Last().text, "Cannot find UI prefab.pathKey:Nobody");
    std::vector<Ref<Object>> leaves;
    // Twenty go back and sixteen are alive a frame later, so the pool keeps no more than that
    // under one name.
    for (int i = 0; i < 20; ++i) leaves.push_back(pool.Spawn("Leaf", parent));
    for (const Ref<Object>& leaf : leaves) pool.UnSpawn("Leaf", leaf);
    Frames(1);
    EXPECT_EQ(std::ranges::count_if(leaves, [](auto& leaf) { return bool(leaf); }), 16);
    const Ref<Object> back =
        pool.Spawn("Leaf", parent, {.localPos = {3, 4}, .localRotation = 90, .localScale = {2, 2}, .active = false});
    // Widgets come back in the order in which they were given back, first in, first out, unlike
    // those of PoolManager.
    EXPECT_EQ(back, leaves[0]);
    EXPECT_EQ(back->Parent(), &parent);
    EXPECT_EQ(back->Local().position, Vec3(3, 4));
    EXPECT_FALSE(back->Active());
    // An empty name leads to no pool, so the widget is destroyed instead of kept.
    pool.UnSpawn("", back);
    EXPECT_TRUE(back->Destroyed());
    pool.SpawnAsync("Nobody", parent, [](Object&) { FAIL(); });
    Ref<Object> next;
    pool.SpawnAsync("Leaf", parent, [&](Object& leaf) { next = leaf; });
    // The callback has run before SpawnAsync returned; no frame is needed in between.
    EXPECT_EQ(next, leaves[1]);
    pool.CleanAll();
    EXPECT_TRUE(leaves[2]->Destroyed());
    // Only parked widgets are cleaned away. This one was handed out before and belongs to whoever
    // holds it.
    EXPECT_FALSE(next->Destroyed());
}

TEST_F(Pools, KeepSomeReady) {
    // Leaves are made two at a time. The first call makes two and hands out one (ii+), the second
    // hands out the other (+), the third makes two more and hands out one (ii+). So four exist
    // although the limit is 3, and one is left.
    CacheObjList<Leaf> list(2, 3);
    list.PopGo("Leaf");
    const Ref<Leaf> second = list.PopGo("Leaf");
    list.PopGo("Leaf");
    EXPECT_EQ(heard, "ii++ii+");
    EXPECT_EQ(list.GetPrefabCount("Leaf"), 4) << "whole batches";
    EXPECT_EQ(list.GetCacheCount("Leaf"), 1);
    heard.clear();
    // Three are out and one is still kept, yet this one comes from outside the list: no callback
    // is heard, and Recycle refuses it later.
    const Ref<Leaf> outside = list.PopGo("Leaf");
    EXPECT_TRUE(outside);
    EXPECT_EQ(heard, "");
    EXPECT_FALSE(list.Recycle("Leaf", outside));
    EXPECT_TRUE(list.Recycle("Leaf", second));
    EXPECT_EQ(second->GetObject().World().position, CacheObjList<Leaf>::UnLookPosition);
    list.RecycleAll();
    list.RecycleAll();
    // One sign is from Recycle and two from the first RecycleAll. The second finds nothing that is
    // still out.
    EXPECT_EQ(heard, "---") << "once each";
    EXPECT_EQ(list.GetCacheCount("Leaf"), 4);
    EXPECT_FALSE(list.PopGo("Nobody"));
}

TEST_F(Pools, CellsGoBackWithTheirBoard) {
    Board& board = Scene::Instance().Create("board").Add<Board>();
    UPoolCache& cells = UPoolCache::Instance();
    const Ref<Cell> cell = cells.PopCell(board, 3, 4), other = cells.PopCell(board, 5, 6);
    // The id is y * 1000 + x, so column 3 in row 4 gives 4003.
    EXPECT_EQ(cell->XYID(), 4003);
    EXPECT_EQ(other->XIndex(), 5);
    cells.SceneChangeCleanup();
    EXPECT_FALSE(cell);
    // After the cleanup the cache still serves the same board with a new cell.
    EXPECT_EQ(cells.PopCell(board, 1, 2)->YIndex(), 2);
}
} // namespace
