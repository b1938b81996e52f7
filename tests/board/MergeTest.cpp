/*
 * Plays merges on a small board of 6 x 5 cells: things are put down, one is held over a group and
 * let go, frames run until all is at rest, and what is there is counted by name. Many tests look
 * at awkward moments, such as a second merge during the first, a thing still in flight, a partner
 * that vanishes, or a board without a free cell. Some counts include the store of owed things,
 * since what finds no room goes there. At the end a long random game keeps its own books from the
 * merge and destroy events and compares them with the board again and again.
 */
#include "board/ChainMatchInfo.h"
#include "board/SmallGarden.h"
#include "definitions/BringSceneRewards.h"
#include "engine/Random.h"
#include "Purse.h"

namespace {
struct Merging : SmallGarden {
    // A reward stands for Num copies, so its name is repeated that often and can be counted like
    // things on the board. The list is a copy, which allows Clear to empty the store while going
    // through it.
    std::vector<std::string> Owed() const {
        std::vector<std::string> names;
        for (const auto& item : BringSceneRewards::Instance().GetRewardsByTarget(RewardTargetType::Garden))
            names.insert(names.end(), std::size_t(item.Num), item.PrefabName);
        return names;
    }
    // On the board and in the store of what has no place there.
    std::map<std::string, int> All() const {
        // A kind of which there is none has no entry, not a zero, so whoever compares with this
        // map must leave zeros out, too.
        std::map<std::string, int> counts;
        for (const auto& object : DrawnObject::GetAllDrawnObjects()) ++counts[object->GetPrefabName()];
        for (const std::string& name : Owed()) ++counts[name];
        return counts;
    }
    void Clear() {
        for (const auto& object : DrawnObject::GetAllDrawnObjects()) object->DestroyDrawnObject_Immediate();
        for (const std::string& name : Owed()) BringSceneRewards::Instance().RemoveItem(name, RewardTargetType::Garden);
        Frames(1);
    }
    // So many in one group, row by row from the upper left.
    void PutGroup(const std::string& name, int count) {
        // Eight things fill row 4 from x = 0 to 5 and then take 0 and 1 of row 3.
        for (int i = 0; i < count; ++i) Put(name, i % 6, 4 - i / 6);
    }
};

// What comes out of so many, and how many of them are left.
struct Result {
    int inputs, outputs, leftovers;
};
// Groups of five are made first and threes from the rest: 9 is 5 + 3 and leaves 1, with 2 + 1
// outputs. That holds even where threes alone would use up more, as 6 gives 2 and leaves 1.
constexpr Result results[] = {{3, 1, 0}, {4, 1, 1}, {5, 2, 0},  {6, 2, 1},  {7, 2, 2},
                              {8, 3, 0}, {9, 3, 1}, {10, 4, 0}, {11, 4, 1}, {12, 4, 2}};

// With a wildcard for one of them, into something larger, and where no other place is free.
TEST_F(Merging, ThreeGiveOneAndFiveGiveTwo) {
    struct Kind {
        const char *hand, *group, *next;
    };
    for (const auto& [hand, group, next] :
         {Kind{"Egg", "Egg", "Chick"}, {"Boost_CR", "Egg", "Chick"}, {"Brick", "Brick", "House"}})
        for (const bool full : {false, true})
            for (const auto& [inputs, outputs, leftovers] : results) {
                PutGroup(group, inputs - 1);
                DrawnObject& held = Put(hand, 5, 0);
                std::map<std::string, int> expected{{next, outputs}};
                // What is left is of the group's kind, also when the wildcard was in the hand.
                if (leftovers) expected[group] = leftovers;
                // On a full board the outputs have only the cells that the inputs give up.
                for (const auto& cell : board->EmptyLivingCells())
                    if (full) Put("Stone", cell->XIndex(), cell->YIndex()), ++expected["Stone"];
                Settle();
                Drop(held, 1, 4);
                EXPECT_EQ(All(), expected) << inputs << " with " << hand << (full ? " on a full board" : "");
                Things(); // all rest on their places
                // The text is compared, not the pointer. A House needs several cells and may end
                // up in the store, which All counts; the others must find a place.
                if (next != std::string("House")) EXPECT_THAT(Owed(), testing::IsEmpty());
                Clear();
            }
    PutGroup("Egg", 1);
    Drop(Put("Egg", 5, 0), 0, 4);
    EXPECT_EQ(Things(), "Egg 2");
    EXPECT_EQ(Errors(), "");
}

TEST_F(Merging, TheGroupShowsItselfWhileTheFingerIsOnIt) {
    PutRow("Egg", 0, 3, 2);
    DrawnObject& egg = Put("Egg", 3, 0);
    const auto shining = [&](int x) {
        return board->GetCell(x, 3)->Occupant()->GetPicture()->tint.look == Tint::Look::Glow;
    };
    HoldOver(egg, 2, 3); // beside the pair
    // Being next to the group isn't enough: the finger has to be on a member of it.
    EXPECT_TRUE(egg.MatchPartners().empty());
    HoldOver(egg, 1, 3);
    EXPECT_EQ(egg.MatchPartners().size(), 2u);
    EXPECT_EQ(egg.ComingOutput(), "Chick");
    EXPECT_TRUE(shining(0) && shining(1));
    HoldOver(egg, 4, 1);
    // Moving away takes back both the coming output and the glow, and letting go there is a plain
    // move.
    EXPECT_EQ(egg.ComingOutput(), "");
    EXPECT_FALSE(shining(0) || shining(1));
    LetGo(egg);
    Settle();
    EXPECT_EQ(Things(), "Egg 3");
    EXPECT_EQ(At(4, 1), "Egg");
}

TEST_F(Merging, OthersHearOfItWithAllTheFacts) {
    std::string told;
    const auto note = [&](const char* what) {
        return [&told, what](DrawnObject& object) { told += what + object.GetPrefabName() + " "; };
    };
    PutRow("Egg", 0, 3, 4);
    DrawnObject& leader = Put("Egg", 3, 0);
    // Settled before the listeners are connected, so that the coming of the five eggs isn't in the
    // record.
    Settle();
    DrawnObject::OnMergeStart->Connect(note("in:"));
    DrawnObject::OnObjectDestroy->Connect(note("-"));
    DrawnObject::OnObjectSpawn->Connect(note("+"));
    DrawnObject::OnMerged->Connect([&](const DrawnObject::Merge& merge) {
        EXPECT_EQ(merge.leader, &leader);
        EXPECT_EQ(merge.kind->PrefabName, "Egg");
        EXPECT_EQ(merge.inputs, 5);
        EXPECT_EQ(merge.outputs.size(), 2u);
        EXPECT_EQ(merge.bonus, 1);
        EXPECT_TRUE(merge.outputs[0]->CreatedByMatch());
        told += "merged ";
    });
    Drop(leader, 0, 3);
    // All five announce themselves, leader included, then all are destroyed, and only then is the
    // merge told. Its two outputs are known to the listener by that time, but their spawn is
    // announced after it.
    EXPECT_EQ(told, "in:Egg in:Egg in:Egg in:Egg in:Egg -Egg -Egg -Egg -Egg -Egg merged +Chick +Chick ");
}

TEST_F(Merging, WhatComesOutMergesNoFurtherUnlessTheRulesSaySo) {
    int longest = 0;
    DrawnObject::OnMerged->Connect([&](const DrawnObject::Merge& merge) {
        // The chain is on record only while it runs, so it is read within the event; after the
        // drop the list is empty.
        const ChainMatchInfo& chain = ChainMatchInfo::ChainMatchInfos->at(0);
        longest = chain.ChainCount;
        EXPECT_EQ(chain.OriginatorPrefabName, "Egg");
        // The originator is the leader of the first merge, while the second is led by another
        // thing.
        EXPECT_EQ(chain.MatchOriginatorGUID == merge.leader->Guid(), longest == 1);
    });
    for (const bool chain : {false, true}) {
        DrawnObject::Rules->allowChainReactions = chain;
        // The two eggs lie right above two chicks, so the chick made of three eggs comes to lie
        // beside those. With the rule on, all three go on to a hen.
        PutRow("Egg", 0, 3, 2);
        PutRow("Chick", 0, 2, 2);
        Drop(Put("Egg", 3, 0), 0, 3);
        EXPECT_EQ(Things(), chain ? "Hen 1" : "Chick 3");
        EXPECT_EQ(longest, chain ? 2 : 1);
        EXPECT_TRUE(ChainMatchInfo::ChainMatchInfos->empty());
        Clear();
    }
}

// Unless the player has caught it meanwhile.
TEST_F(Merging, WhatComesOutMergesInAQuickHand) {
    PutRow("Egg", 0, 4, 2);
    PutRow("Chick", 0, 1, 2);
    DrawnObject& egg = Put("Egg", 5, 4);
    HoldOver(egg, 0, 4);
    LetGo(egg);
    while (DrawnObject::GetDefObject("Chick").size() < 3) Frames(1);
    // The newest is the last in the list. Going on frame by frame stops as soon as it exists,
    // while it still moves, which the next line makes sure of.
    DrawnObject& made = *DrawnObject::GetDefObject("Chick").back();
    EXPECT_FALSE(made.Idle());
    Drop(made, 1, 1);
    EXPECT_EQ(Things(), "Hen 1");
}

// It needn't have come to rest: the hand may be quicker.
TEST_F(Merging, WhatStillFliesToItsPlaceMergesThere) {
    for (const int frames : {1, 10, 20, 30}) {
        PutRow("Egg", 0, 3, 1);
        DrawnObject& hand = Put("Egg", 5, 0);
        Settle();
        DrawnObject& flying = Put("Egg", 1, 3);
        // Cell (1, 3) stays its own while it is shown at (4, 1) and jumps back, so the hand finds
        // the group there. The different frame counts meet it at different points of the flight.
        flying.SetRootPosition(board->GetCell(4, 1)->Center());
        flying.TrySwitchToJumping();
        HoldOver(hand, 1, 3, frames);
        LetGo(hand);
        Settle();
        EXPECT_EQ(Things(), "Chick 1") << frames;
        Clear();
    }
}

TEST_F(Merging, OfAUniqueThingThereIsOne) {
    for (const Result& result : results) {
        PutGroup("Hen", result.inputs - 1);
        Drop(Put("Hen", 5, 0), 0, 4);
        std::map<std::string, int> expected{{"Queen", 1}};
        if (result.inputs > 3) expected["Hen"] = result.inputs - 3; // it takes two of the others with it
        EXPECT_EQ(All(), expected);
        Clear();
    }
    // With a Queen on the board five hens stay five, as there may be no second one.
    PutGroup("Hen", 4);
    Put("Queen", 2, 1);
    Drop(Put("Hen", 5, 0), 0, 4);
    EXPECT_EQ(Things(), "Hen 5, Queen 1");
}

// Also when a second merge begins before the first one is done, however much sooner.
TEST_F(Merging, TwoQuickMergesMakeOneUniqueThing) {
    for (int between = 1; between < 40; ++between) {
        PutRow("Hen", 0, 4, 2);
        PutRow("Hen", 0, 1, 2);
        DrawnObject &first = Put("Hen", 4, 4), &second = Put("Hen", 4, 1);
        Settle();
        HoldOver(second, 1, 1, 10); // found its partners, and waits there
        HoldOver(first, 1, 4, 10);
        // The second hen found its partners before there was a Queen, so finding them can't be the
        // last word: letting go has to look again, whether the Queen is made by then or still
        // coming.
        LetGo(first);
        Frames(between);
        LetGo(second);
        Settle();
        // Six hens, less three for the one Queen. ASSERT ends the test at the first gap that
        // fails.
        ASSERT_EQ(Things(), "Hen 3, Queen 1") << between << " frames";
        Clear();
    }
}

// They stand between the cells, and find each other over neighbouring ones.
TEST_F(Merging, ThingsWithoutACellMergeWhereTheyMeet) {
    // Puts a bird at a point of the grid, where whole numbers are the edges of cells: (1.4, 3.3)
    // lies in cell (1, 3).
    const auto put = [&](float x, float y) -> DrawnObject& {
        DrawnObject& bird = *DrawnObject::Create("Bird");
        bird.SetRootPosition(Board::MapGridToWorld({x, y}));
        Frames(3);
        return bird;
    };
    const auto dragTo = [&](DrawnObject& bird, float x, float y) {
        bird.Select();
        bird.StartingDrag();
        bird.SetRootPosition(Board::MapGridToWorld({x, y}));
        bird.OnDrag({});
        // Asked before letting go, because the merge may take the bird and its partners away.
        const std::size_t partners = bird.MatchPartners().size();
        LetGo(bird);
        Settle();
        return partners;
    };
    // Cells 0, 1 and 2 of row 3 get a bird each. At x = 4.5 cell 3 lies empty between, so there is
    // no partner; at 2.1 the hand is in cell 2 and takes two of the three, which leaves one bird.
    for (const float x : {0.2f, 1.4f, 2.5f}) put(x, 3.3f);
    DrawnObject& last = put(5.5f, 0.5f);
    EXPECT_EQ(dragTo(last, 4.5f, 3.5f), 0u); // an empty cell lies between
    EXPECT_EQ(dragTo(last, 2.1f, 3.9f), 2u); // of a flock there is one
    EXPECT_EQ(DrawnObject::GetDefObject("Flock").size(), 1u);
    EXPECT_EQ(DrawnObject::GetDefObject("Bird").size(), 1u);
    put(0.5f, 3.5f), put(0.7f, 3.7f);
    // Enough birds are about, but the Flock exists already, so none becomes a partner.
    EXPECT_EQ(dragTo(put(5.5f, 0.5f), 1.4f, 3.4f), 0u);
    EXPECT_EQ(Errors(), "");
}

// What a book gathers, wherever it stands.
TEST_F(Merging, ThingsAreMergedFromAfar) {
    // They lie apart, so no finger could gather them: MergeWith takes the partners it is given,
    // whatever the distance. With a hen among them it refuses and changes nothing.
    DrawnObject &egg = Put("Egg", 0, 4), &second = Put("Egg", 3, 2), &third = Put("Egg", 5, 0), &hen = Put("Hen", 2, 0);
    Settle();
    EXPECT_FALSE(egg.MergeWith({second, hen}));
    Settle();
    EXPECT_EQ(Things(), "Egg 3, Hen 1");
    EXPECT_TRUE(egg.MergeWith({second, third}));
    Settle();
    EXPECT_EQ(Things(), "Chick 1, Hen 1");
}

TEST_F(Merging, ALargeOutputFindsRoomOrIsOwed) {
    PutRow("Brick", 0, 3, 2);
    const int coins = Coins();
    Drop(Put("Brick", 3, 0), 0, 3);
    EXPECT_EQ(Things(), "House 1");
    EXPECT_EQ(Coins(), coins + 5);
    // Now all but five cells are taken.
    for (int x = 0; x < 6; ++x)
        for (int y = 0; y < 5; ++y)
            if (!board->GetCell(x, y)->Occupied() && board->EmptyLivingCells().size() > 5) Put("Rock", x, y);
    Settle();
    // Taken before the bricks go down, so that their cells are known afterwards.
    const auto free = board->EmptyLivingCells();
    for (int i = 0; i < 3; ++i) Put("Brick", free[std::size_t(i)]->XIndex(), free[std::size_t(i)]->YIndex());
    Settle();
    DrawnObject& leader = *free[0]->Occupant();
    Drop(leader, free[1]->XIndex(), free[1]->YIndex());
    // The bricks' own cells are free again, five in all, but a House doesn't fit into them and
    // goes to the store. Of the 30 cells 21 have rocks and 5 are free, so the standing House
    // covers 4.
    EXPECT_THAT(Owed(), testing::ElementsAre("House"));
    EXPECT_EQ(Things(), "House 1, Rock 21");
}

TEST_F(Merging, AFullBoardStillMerges) {
    for (int x = 0; x < 6; ++x)
        for (int y = 0; y < 5; ++y) Put(x < 5 || y > 0 ? "Stone" : "Egg", x, y);
    Settle();
    // Nothing is returned, yet the egg isn't lost but owed.
    EXPECT_FALSE(DrawnObject::CreateAtPointAndSwoopToFreeCell("Egg", {5, 0}));
    EXPECT_THAT(Owed(), testing::ElementsAre("Egg"));
    // A stranger in the way has nowhere to go but the free place of the one that pushed it.
    Drop(*board->GetCell(5, 0)->Occupant(), 0, 4);
    EXPECT_EQ(At(0, 4), "Egg");
    EXPECT_EQ(Things(), "Egg 1, Stone 29");
}

TEST_F(Merging, ALossInTheMiddleStopsNothing) {
    // Starts a merge of four eggs in that row and stops two frames after the leader has begun it,
    // so that a loss can be placed in its middle.
    const auto merging = [&](int row) -> DrawnObject& {
        PutRow("Egg", 0, row, 3);
        DrawnObject& leader = Put("Egg", 5, row);
        HoldOver(leader, 0, row);
        LetGo(leader);
        while (leader.State() != MatchStateID::Matching) Frames(1);
        Frames(2);
        return leader;
    };
    // The one in the hand goes: the others are free again.
    PutRow("Hen", 4, 2, 2);
    DrawnObject& held = Put("Hen", 0, 1);
    HoldOver(held, 4, 2);
    held.DestroyDrawnObject(DeathReasonID::Clear);
    Settle();
    EXPECT_EQ(Things(), "Hen 2");
    DrawnObject::DestroyDrawnObjectListsElement("Hen", DeathReasonID::Clear);
    // A partner goes: what was begun is done.
    merging(0).MatchPartners()[1]->DestroyDrawnObject(DeathReasonID::Clear);
    Settle();
    // Four went in, which gives a chick and leaves one. The egg that vanished still counts, since
    // three would have left none.
    EXPECT_EQ(Things(), "Chick 1, Egg 1");
    // The leader goes: the others return to their places.
    merging(3).DestroyDrawnObject(DeathReasonID::Clear);
    Settle();
    // Three eggs are back, and one was there from before. No second chick is made of the three,
    // although they would be enough.
    EXPECT_EQ(Things(), "Chick 1, Egg 4");
}

TEST_F(Merging, WhereNothingComesOfItNothingIsLost) {
    PutRow("Dream", 0, 3, 2);
    Drop(Put("Dream", 3, 0), 0, 3);
    EXPECT_EQ(Things(), "Dream 3");
    // Here an error is wanted, and the three inputs must be there again.
    EXPECT_GT(run.errors.Count(), 0);
}

TEST_F(Merging, TheWildcardCompletesTheBestGroup) {
    PutRow("Egg", 0, 4, 4);
    PutRow("Hen", 0, 2, 2);
    DrawnObject& wildcard = Put("Boost_CR", 5, 0);
    Settle();
    wildcard.Select();
    wildcard.StartingDrag();
    EXPECT_EQ(board->GetCell(0, 2)->Occupant()->GetPicture()->tint.look, Tint::Look::Plain);
    EXPECT_EQ(board->GetCell(0, 4)->Occupant()->GetPicture()->tint.look, Tint::Look::Glow); // 4 + 1 against 2 + 3
    HoldOver(wildcard, 0, 2);
    // Over a group the wildcard takes on its definition, and gives it back on leaving.
    EXPECT_EQ(wildcard.Definition()->PrefabName, "Hen");
    HoldOver(wildcard, 3, 1);
    EXPECT_EQ(wildcard.Definition()->PrefabName, "Boost_CR");
    Drop(wildcard, 0, 2);
    // The glow is only a hint: the hens under the finger are taken, and the four eggs stay.
    EXPECT_EQ(Things(), "Egg 4, Queen 1");
}

// Somebody drags whatever there is to wherever, and doesn't wait until the last merge is done. Things vanish in
// between, others come, the level is left and comes back. Whatever happens, what should be there is there.
// HOLLOWBY_MERGES=100000 plays for longer.
struct MergeSoak : Merging {
    const std::map<std::string, std::string> becomes{
        {"Egg", "Chick"}, {"Chick", "Hen"}, {"Hen", "Queen"}, {"Brick", "House"}, {"Bird", "Flock"}};
    // What should be on the board or owed, by name. Destroy events take off what went into merges,
    // OnMerged adds what came out, and Vanish and Fill book their own changes.
    std::map<std::string, int> expected;
    // Here consumed counts the things used up since the last merge was told, and vanished those
    // removed in the middle of one and not yet settled.
    int merges = 0, consumed = 0, vanished = 0;
    Random random;

    MergeSoak() {
        random.Seed(20);
        DrawnObject::OnObjectDestroy->Connect([this](DrawnObject& thing) {
            // Other deaths are booked where they are caused, and would be taken off twice here.
            if (thing.DeathReason() != DeathReasonID::MasterMatched &&
                thing.DeathReason() != DeathReasonID::SlaveMatched)
                return;
            --expected[thing.GetPrefabName()];
            ++consumed;
        });
        DrawnObject::OnMerged->Connect([this](const DrawnObject::Merge& merge) {
            ++merges;
            // What vanished on its way counts as if it had arrived.
            vanished -= merge.inputs - std::exchange(consumed, 0);
            // With five inputs of which one vanished, four were consumed, so 5 - 4 = 1 is settled.
            // Below zero, something was lost that nobody removed. More than zero may remain,
            // because a merge whose leader vanished comes to nothing and settles nothing.
            EXPECT_GE(vanished, 0);
            // Capped at 12 so that the search finds an entry before it is dereferenced; for more
            // inputs the entry isn't used.
            const auto& result = *std::ranges::find(results, std::min(merge.inputs, 12), &Result::inputs);
            if (merge.inputs > 12) return Recount(merge);
            expected[becomes.at(merge.kind->PrefabName)] += result.outputs;
            expected[merge.kind->PrefabName] += result.leftovers;
        });
    }
    // Beyond the table: groups of five first, then of three.
    void Recount(const DrawnObject::Merge& merge) {
        // Thirteen, for example: two fives give 4, the remaining three give 1, and nothing is
        // left.
        int left = merge.inputs, outputs = 0;
        for (; left >= 5; left -= 5) outputs += 2;
        for (; left >= 3; left -= 3) ++outputs;
        expected[becomes.at(merge.kind->PrefabName)] += outputs;
        expected[merge.kind->PrefabName] += left;
    }

    Ref<DrawnObject> AnyOf(const std::vector<Ref<DrawnObject>>& things) {
        return things.empty() ? nullptr : random.Pick(things);
    }
    Ref<DrawnObject> Any() { return AnyOf(DrawnObject::GetAllDrawnObjects()); }
    // What needs no cell hangs on the finger itself.
    void Hold(DrawnObject& thing, WorldPoint finger, int frames) {
        // Rounded down and not cut off, as the finger may be left of the board or below it: -0.5
        // is cell -1, where a cast would give 0.
        if (thing.RequiresCellPlacement()) {
            const GridPoint cell = Board::MapWorldToGrid(finger);
            return HoldOver(thing, int(std::floor(cell.x)), int(std::floor(cell.y)), frames);
        }
        thing.Select();
        thing.StartingDrag();
        for (; frames > 0; --frames) {
            // A share of the way still to go: with four frames a quarter, a third, a half and then
            // all of it, which makes even steps and ends on the finger.
            thing.SetRootPosition(thing.Position2D() + (finger - thing.Position2D()) * (1 / float(frames)));
            thing.OnDrag({});
            Frames(1);
        }
    }
    void Move() {
        const Ref<DrawnObject> thing = Any();
        if (!thing || !thing->IsInADraggableState()) return Frames(3);
        // Its own kind is preferred, otherwise merges would be rare; the thing may also draw
        // itself.
        const Ref<DrawnObject> onto =
            random.Chance(0.7) ? AnyOf(DrawnObject::GetDefObject(thing->Definition())) : Any();
        // Reaches past the 6 x 5 cells on each side, so drops beside the board occur, too.
        const WorldPoint somewhere = Board::MapGridToWorld({random.Range(-2.f, 8.f), random.Range(-2.f, 7.f)});
        Hold(*thing, onto && random.Chance(0.85) ? onto->Position2D() : somewhere, random.Range(1, 14));
        // During the frames of the drag the thing may have gone or slipped from the hand, so both
        // are asked again.
        if (thing && thing->Selected()) LetGo(*thing);
        Frames(random.Range(0, 20));
    }
    void Vanish() {
        const Ref<DrawnObject> thing = Any();
        if (!thing) return;
        // Booked here, as the destroy listener passes over the reason Clear. The state has to be
        // asked before the thing is destroyed.
        --expected[thing->GetPrefabName()];
        if (thing->State() == MatchStateID::Matching) ++vanished;
        thing->DestroyDrawnObject(DeathReasonID::Clear);
    }
    void Fill() {
        // The repeats are weights: 5 of 11 are eggs, 3 are bricks.
        const char* kinds[] = {"Egg",   "Egg",   "Egg",  "Egg",   "Egg",     "Brick",
                               "Brick", "Brick", "Bird", "Stone", "Boost_CR"};
        for (int i = 0; i < 4; ++i) {
            const std::string name = kinds[random.Range(0, int(std::size(kinds)) - 1)];
            DrawnObject::CreateInFreeCell(name, {.near = WorldPoint()});
            // Counted without a look at the result, since what finds no cell is owed, and All
            // counts that as well.
            ++expected[name];
        }
    }
    void Compare(int move) {
        // Gives begun merges time to end, as the books are only right when nothing is on its way.
        Frames(300);
        // All has no entry for a kind that is gone, so one booked down to zero must go, too.
        std::erase_if(expected, [](const auto& entry) { return entry.second == 0; });
        ASSERT_EQ(All(), expected) << "after " << move << " moves";
        ASSERT_EQ(Errors(), "") << "after " << move << " moves";
        for (const auto& thing : DrawnObject::GetCellObjectList())
            ASSERT_TRUE(thing->Idle() && thing->GetMetaCell().IsFullyOccupiedBy(*thing, true))
                << thing->ToString() << " in state " << int(thing->State()) << " after " << move << " moves";
    }
};

TEST_F(MergeSoak, NothingIsEverLost) {
    const char* longer = std::getenv("HOLLOWBY_MERGES");
    const int moves = longer ? std::atoi(longer) : 1500;
    // An ASSERT that fails in Compare leaves only Compare, so the loop has to ask for it.
    for (int move = 1; move <= moves && !HasFatalFailure(); ++move) {
        Move();
        if (random.Chance(0.02f)) Vanish();
        if (move % 5 == 0 && board->EmptyLivingCells().size() > 4) Fill();
        if (move % 25 != 0) continue;
        if (random.Chance(0.5)) {
            board->DrawnObjectAutoSort();
            Frames(random.Chance(0.5) ? 300 : 20);
        }
        Compare(move);
        if (move % 100 != 0) continue;
        // What found no place is fetched by somebody, and the rest is cleared where nothing merges any more.
        for (const std::string& name : Owed()) --expected[name];
        // The store is emptied in the books and in fact without a frame in between, in which more
        // could become owed.
        for (int i = 0; i < 8; ++i) Vanish();
        for (const std::string& name : Owed()) BringSceneRewards::Instance().RemoveItem(name, RewardTargetType::Garden);
        Frames(1);
        // The books are kept over this, so the next comparison shows whether the level came back
        // as it was.
        if (random.Chance(0.5f)) Reload();
    }
    // With 1500 moves there must be more than 60 merges, so that a game in which hardly anything
    // merged doesn't pass.
    EXPECT_GT(merges, moves / 25);
}
} // namespace
