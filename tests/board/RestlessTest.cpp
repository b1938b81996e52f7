#include "board/SmallGarden.h"
#include "engine/Random.h"

namespace {
// A player who never rests: drags anything anywhere, lets go early, while things come and go by themselves.
struct RestlessPlayer : SmallGarden {
    Random chance;
    DrawnObject* AnyOf() {
        auto all = DrawnObject::GetAllDrawnObjects();
        return all.empty() ? nullptr : chance.Pick(all).Get();
    }
    void Play(int steps) {
        for (int step = 0; step < steps; ++step) {
            static constexpr const char* kinds[] = {"Egg",   "Egg",   "Chick", "Hen",
                                                    "Brick", "Stone", "House", "Boost_CR"};
            const int what = chance.Range(0, 9);
            DrawnObject* object = AnyOf();
            if (!object || what < 2)
                DrawnObject::CreateAtPointAndSwoopToFreeCell(kinds[chance.Range(0, 7)], board->GetCell(2, 2)->Center());
            else if (what == 2 && chance.Chance(0.3))
                object->DestroyDrawnObject(DeathReasonID::Clear);
            else if (what == 3)
                object->TrySetToSetToDying(DeathReasonID::Tapped);
            else if (object->IsInADraggableState()) {
                object->Select();
                object->StartingDrag();
                for (int i = chance.Range(1, 3); i > 0 && object->Selected(); --i)
                    HoldOver(*object, chance.Range(-2, 7), chance.Range(-1, 5), chance.Range(1, 12));
                if (object->Selected()) LetGo(*object);
            }
            Frames(chance.Range(0, 15));
        }
    }
};

TEST_F(RestlessPlayer, NeverLeavesAnythingHanging) {
    for (int seed = 1; seed <= 20; ++seed) {
        chance.Seed(std::uint64_t(seed));
        Play(150);
        Settle();
        ASSERT_NO_THROW(Things()) << seed;
        int taken = 0, covered = 0;
        for (const auto& cell : board->AllCells()) {
            taken += cell->Occupied();
            EXPECT_FALSE(cell->OverlapOccupied()) << seed;
        }
        for (const auto& object : DrawnObject::GetAllDrawnObjects()) covered += object->GetMetaCell().Area();
        ASSERT_EQ(taken, covered) << seed;
        ASSERT_EQ(Errors(), "") << seed;
    }
}
} // namespace
