/*
 * Puts things down on taken cells, beyond the land and where a lesson forbids it, and looks where
 * they and their neighbours end up. Drop plays the whole way, while HoldOver and LetGo split it,
 * so that a test can look or meddle while the thing is in the hand. Comparing Things at the end
 * shows that nothing was lost or doubled on the way.
 */
#include "board/SmallGarden.h"
#include "ui/GuideGate.h"

namespace {
using Dragging = SmallGarden;

TEST_F(Dragging, AStrangerMovesAside) {
    Put("Stone", 2, 2);
    Drop(Put("Egg", 5, 4), 2, 2);
    EXPECT_EQ(At(2, 2), "Egg");
    EXPECT_EQ(Things(), "Egg 1, Stone 1");
}

TEST_F(Dragging, WhatCantBePushedKeepsItsPlace) {
    Put("Rock", 2, 2);
    DrawnObject& egg = Put("Egg", 5, 4);
    Drop(egg, 2, 2);
    EXPECT_EQ(At(2, 2), "Rock");
    // It lies beside the rock now, which is nearer than where it came from.
    EXPECT_LE(egg.GetMetaCell().GetCellSeparationInCellRings(MetaCell(*board->GetCell(2, 2))), 1.001f);
    // From next to it, it returns.
    Drop(egg, 3, 2);
    // This time the egg starts from (3, 2), which already touches the rock, so it has no reason to
    // go anywhere else.
    Drop(egg, 2, 2);
    EXPECT_EQ(At(3, 2), "Egg");
    EXPECT_EQ(Things(), "Egg 1, Rock 1");
}

TEST_F(Dragging, OffTheBoardItReturns) {
    DrawnObject& egg = Put("Egg", 1, 1);
    Settle();
    HoldOver(egg, -4, 1);
    EXPECT_LT(egg.Position2D().x, board->GetCell(1, 1)->Center().x - 2);
    EXPECT_EQ(At(1, 1), "Egg"); // keeps its place meanwhile
    LetGo(egg);
    Settle();
    EXPECT_EQ(At(1, 1), "Egg");
    EXPECT_EQ(Things(), "Egg 1");
}

// A chest may be down to its last treasure just then.
TEST_F(Dragging, WhatTurnsIntoSomethingElseBeyondTheLandIsAtHome) {
    DrawnObject& egg = Put("Egg", 1, 1);
    Settle();
    HoldOver(egg, -4, 1);
    // Replaced while it hangs four columns outside. The stone has to take the cell the egg has
    // kept, not the place where the egg was seen.
    egg.DestroyAndReplaceWith("Stone");
    Settle();
    EXPECT_EQ(At(1, 1), "Stone");
    EXPECT_EQ(Things(), "Stone 1");
}

TEST_F(Dragging, ALargeThingPushesAllThatLieBelow) {
    Put("Stone", 1, 1);
    Put("Egg", 2, 2);
    Put("Hen", 1, 2);
    DrawnObject& house = Put("House", 4, 3);
    Drop(house, 1, 1);
    // The house covers columns 1 and 2 in rows 1 and 2, so stone, egg and hen all lie below it and
    // each needs a new place.
    EXPECT_EQ(house.GetMetaCell(), MetaCell(1, 1, 2, 2));
    EXPECT_EQ(Things(), "Egg 1, Hen 1, House 1, Stone 1");
    // The other way round it stays.
    Drop(*DrawnObject::GetDefObject("Egg")[0], 1, 1);
    EXPECT_EQ(house.GetMetaCell(), MetaCell(1, 1, 2, 2));
    EXPECT_EQ(Things(), "Egg 1, Hen 1, House 1, Stone 1");
}

TEST_F(Dragging, TwoTapsSwapTwoThings) {
    DrawnObject &egg = Put("Egg", 0, 0), &stone = Put("Stone", 5, 4);
    Settle();
    EXPECT_TRUE(egg.TrySwapObjectWith_OrMatchOverlap(stone));
    Settle();
    EXPECT_EQ(At(5, 4), "Egg");
    EXPECT_EQ(At(0, 0), "Stone");
    DrawnObject& house = Put("House", 2, 2);
    EXPECT_FALSE(house.TrySwapObjectWith_OrMatchOverlap(egg)); // no room for it in that corner
    Settle();
    EXPECT_EQ(Things(), "Egg 1, House 1, Stone 1");
}

TEST_F(Dragging, OnlyWhatMayMoveIsTakenUp) {
    DrawnObject &egg = Put("Egg", 0, 0), &rock = Put("Rock", 1, 0);
    EXPECT_TRUE(egg.IsInADraggableState());
    EXPECT_FALSE(rock.IsInADraggableState());
    *DrawnObject::autoSorting = true;
    EXPECT_FALSE(egg.IsInASelectableState());
    *DrawnObject::autoSorting = false;
    // A sticky cell only forbids dragging, and the egg can still be selected. Sorting, above, and
    // dying, below, forbid selecting too.
    board->GetCell(0, 0)->isSticky = true;
    EXPECT_FALSE(egg.IsInADraggableState());
    EXPECT_TRUE(egg.IsInASelectableState());
    egg.TrySetToSetToDying(DeathReasonID::Clear);
    EXPECT_FALSE(egg.IsInASelectableState());
}

TEST_F(Dragging, ALessonSaysWhereThingsMayGo) {
    DrawnObject& egg = Put("Egg", 0, 0);
    Settle();
    GuideGate::MayDrop.Answer([](const Cell& cell) { return cell.XIndex() == 4; });
    // Cell (2, 2) is free, so only the answer given above, which allows column 4 alone, sends the
    // egg home.
    Drop(egg, 2, 2);
    EXPECT_EQ(At(0, 0), "Egg");
    Drop(egg, 4, 2);
    EXPECT_EQ(At(4, 2), "Egg");
    EXPECT_EQ(Things(), "Egg 1");
}
} // namespace
