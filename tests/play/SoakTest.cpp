#include "board/Board.h"
#include "board/DrawnObject.h"
#include "engine/Random.h"
#include "play/driver/GamePlay.h"

namespace {
using Places = std::multiset<std::string>;

// Each thing with its place. Two that overlap, or one that its cells don't know, is a fault.
Places Look() {
    Places places;
    for (const Ref<DrawnObject>& thing : DrawnObject::GetCellObjectList()) {
        const MetaCell& at = thing->GetMetaCell();
        places.insert(thing->GetPrefabName() + " " + std::to_string(at.X()) + "," + std::to_string(at.Y()));
        for (const Ref<Cell>& cell : at.Cells()) EXPECT_EQ(cell->Occupant(), thing.Get()) << thing->ToString();
    }
    return places;
}

// Somebody drags whatever is there to wherever, and ends the game in between: the board stays in order, and what was
// seen before a restart is there after it.
TEST(Soak, TheBoardStaysInOrderWhateverIsDragged) {
    GamePlay play("home", 5);
    play.Boot();
    std::uint64_t seed = 17;
    Random random;
    random.Seed(seed);
    const char* kinds[] = {"PR_A1", "PR_C1", "Soft2", "A1", "Hard2", "NPC_A1"};
    for (int round = 0; round < 20 && !testing::Test::HasFailure(); ++round) {
        for (int i = 0; i < 6; ++i) DrawnObject::CreateInFreeCell(kinds[random.Range(0, 5)], {.allowLootOrb = false});
        for (int i = 0; i < 12; ++i) {
            play.DragCell(random.Range(23, 33), random.Range(3, 12), random.Range(22, 34), random.Range(2, 13));
            play.Frames(random.Range(0, 40));
        }
        play.Wait(4);
        const Places before = Look();
        for (const auto& error : GameRun::Current().errors.Entries()) ADD_FAILURE() << error.text;
        random.Chance(0.5) ? play.Restart() : play.Kill();
        EXPECT_EQ(Look(), before) << "round " << round;
    }
}
} // namespace
