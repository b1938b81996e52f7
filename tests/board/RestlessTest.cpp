/*
 * Plays at random on the small garden and then checks that the board is in order. RestlessPlayer
 * calls the drag and death methods of the things directly; HastyHand sends touches through Input
 * and keeps a tally of what should exist. Both seed their random source, so a run can be repeated.
 * The checks wait until what is under way has had time to end, since things in flight or merging
 * may break the rules for a while.
 */
#include "board/LatePart.h"
#include "board/SmallGarden.h"
#include "definitions/BringSceneRewards.h"
#include "engine/Random.h"
#include "motion/ObjectAnim.h"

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
            // Below 2 something new is made, 2 may clear a thing, 3 and 4 kill or shake it, and
            // the rest drags. A 2 that misses its chance falls through to the drag as well. The
            // object is null on an empty board, which has to lead to the first branch, for the
            // later ones use it.
            const int what = chance.Range(0, 10);
            DrawnObject* object = AnyOf();
            if (!object || what < 2)
                DrawnObject::CreateAtPointAndSwoopToFreeCell(kinds[chance.Range(0, 7)], board->GetCell(2, 2)->Center());
            else if (what == 2 && chance.Chance(0.3))
                object->DestroyDrawnObject(DeathReasonID::Clear);
            else if (what == 3)
                object->TrySetToSetToDying(DeathReasonID::Tapped);
            else if (what == 4) { // it is shaken and punched, whatever it does
                ObjectAnim::PlayTapBehaviorJitter(*object);
                ObjectAnim::PlayHitBoundary(*object);
            } else if (object->IsInADraggableState()) {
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
    // The garden is not emptied between seeds, so seed 7 starts with what the first six left
    // behind and has to be repeated along with them.
    for (int seed = 1; seed <= 20; ++seed) {
        chance.Seed(std::uint64_t(seed));
        Play(150);
        Settle();
        ASSERT_NO_THROW(Things()) << seed;
        int taken = 0, covered = 0;
        for (const auto& cell : board->AllCells()) {
            taken += cell->Occupied();
            EXPECT_FALSE(cell->OverlapOccupant()) << seed;
        }
        for (const auto& object : DrawnObject::GetAllDrawnObjects()) {
            covered += object->GetMetaCell().Area();
            EXPECT_TRUE(object->AtOriginalLocalTransform()) << object->ToString();
        }
        // A thing of two by two cells adds four to both sums. More taken means a cell still held
        // by something gone; more covered means things sharing a cell or one without its place.
        ASSERT_EQ(taken, covered) << seed;
        ASSERT_EQ(Errors(), "") << seed;
    }
}

struct HastyHand : SmallGarden {
    using Counts = std::map<std::string, int>;
    Random random;
    Input& input = Input::Instance();

    // Rewards still waiting for the garden are counted at both ends of a round, so one that comes
    // down in between is not taken for a double.
    static Counts Owed() {
        Counts counts;
        for (const auto& item : BringSceneRewards::Instance().GetRewardsByTarget(RewardTargetType::Garden))
            counts[item.PrefabName] += item.Num;
        return counts;
    }
    PixelPoint Somewhere() {
        return View::ToPixels(Board::MapGridToWorld({random.Range(-1.f, 7.f), random.Range(-1.f, 6.f)}));
    }
    // Takes something and pulls it onto its like, onto something else or nowhere, not waiting for anything.
    void Grab() {
        PixelPoint from = Somewhere(), to = Somewhere();
        const auto things = DrawnObject::GetAllDrawnObjects();
        if (!things.empty() && random.Chance(0.9)) {
            const Ref<DrawnObject> one = random.Pick(things);
            from = View::ToPixels(one->Position2D());
            // Sought by its original kind, since a wildcard takes on another definition while it
            // merges. With things on the board, about half of the grabs aim at a like one: 0.9
            // times 0.7 times 0.8.
            const auto& onto = random.Chance(0.8) ? DrawnObject::GetDefObject(one->OriginalDefinition()) : things;
            if (random.Chance(0.7)) to = View::ToPixels(random.Pick(onto)->Position2D());
        }
        input.TouchTo(0, from);
        Frames(random.Range(1, 3));
        const int steps = random.Range(1, 8);
        for (int i = 1; i <= steps; ++i) {
            // The last step lands on the target, as i then equals steps. The finger stays down
            // afterwards; the caller lifts it, so removals and sorting can happen in the middle of
            // a drag.
            input.TouchTo(0, from + (to - from) * (float(i) / float(steps)));
            Frames(random.Range(1, 4));
        }
    }
};

// Whatever is taken while it flies, jumps, merges or goes: in the end each thing rests on its place and looks as ever,
// and none was lost or doubled.
TEST_F(HastyHand, LeavesEverythingInOrder) {
    CameraManager& camera = CameraManager::Instance();
    camera.bounds = board->GetBounds();
    LatePart::Begin();
    Counts expected;
    DrawnObject::OnMergeStart->Connect([&](DrawnObject& object) { // the wildcard counts as one of them
        if (object.Definition() == object.OriginalDefinition()) return;
        ++expected[object.Definition()->PrefabName];
        --expected["Boost_CR"];
    });
    DrawnObject::OnMerged->Connect([&](const DrawnObject::Merge& merge) {
        const auto tally = DrawnObject::TallyMergeOutputs(merge.inputs);
        // Three Eggs that yield one output and no leftovers take three from Egg and add one to
        // outputName. If one of them was a wildcard, the handler above has already moved it from
        // Boost_CR to Egg.
        expected[merge.kind->PrefabName] += tally.leftovers - merge.inputs;
        expected[merge.outputName] += tally.outputs;
    });
    const std::vector<std::string> kinds{"Egg",   "Egg",   "Egg",   "Chick", "Hen",      "Stone",
                                         "Brick", "Brick", "House", "Rock",  "Boost_CR", "Barn"};
    for (int round = 1; round <= 320 && !HasFailure(); ++round) {
        SCOPED_TRACE(round);
        random.Seed(std::uint64_t(round));
        CameraManager::SetPosition(WorldPoint(board->GetBounds().centre));
        for (const auto& object : DrawnObject::GetAllDrawnObjects()) object->DestroyDrawnObject_Immediate();
        Frames(3);
        // Set only after the clearing, so whatever the handlers counted during it is thrown away.
        expected = Owed();
        for (int i = random.Range(5, 26); i > 0; --i)
            if (const auto made = DrawnObject::CreateInFreeCell(random.Pick(kinds), {.allowLootOrb = false}))
                ++expected[made->GetPrefabName()];
        for (int i = 0; i < 25; ++i) {
            Grab();
            const auto things = DrawnObject::GetAllDrawnObjects();
            const Ref<DrawnObject> gone = random.Chance(0.1) && !things.empty() ? random.Pick(things) : nullptr;
            // A thing in a merge is spared: OnMerged takes off the inputs, and this would take it
            // off twice.
            if (gone && gone->State() != MatchStateID::Matching) {
                --expected[gone->GetPrefabName()];
                gone->DestroyDrawnObject(DeathReasonID::Clear);
            }
            if (random.Chance(0.1)) board->DrawnObjectAutoSort();
            input.TouchEnd(0);
            Frames(random.Range(1, 40));
        }
        Frames(60 * 4); // the way to one's like may be long
        EXPECT_NO_THROW(Things());
        Counts found = Owed();
        for (const auto& object : DrawnObject::GetAllDrawnObjects()) {
            ++found[object->GetPrefabName()];
            const Tint& tint = object->GetPicture()->tint;
            EXPECT_TRUE(tint.look == Tint::Look::Plain && tint.amount == 0) << object->ToString();
            EXPECT_TRUE(object->AtOriginalLocalTransform()) << object->ToString();
            EXPECT_EQ(object->Definition(), object->OriginalDefinition());
        }
        // Maps compare by key too, and a kind that was merged away stays in expected with 0 while
        // found has no entry for it.
        std::erase_if(expected, [](const auto& kind) { return kind.second == 0; });
        EXPECT_EQ(found, expected);
        EXPECT_EQ(Errors(), "");
    }
}
} // namespace
