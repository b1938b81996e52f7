/*
 * Plays on the home map with taps, drags and given things, and checks what becomes of the objects
 * on its cells: what wakes, merges, greys, is saved or is shown. Tests set up their cells with
 * Set, then let time pass with Wait or Frames before they look, because much of the outcome comes
 * only as the game runs on. Where no wait stands between an act and its check, the effect has to
 * be there at once.
 */
#include "board/Board.h"
#include "board/CameraManager.h"
#include "board/Cell.h"
#include "board/DrawnObject.h"
#include "board/InputManager.h"
#include "definitions/BringSceneRewards.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Screen.h"
#include "objects/Chests.h"
#include "objects/LootBundle.h"
#include "objects/ThingMark.h"
#include "OnBoard.h"
#include "persistence/Commit.h"
#include "play/driver/GamePlay.h"

namespace {
// Sorted, so that two lists can be compared whatever order the objects come in. Equal things stay
// in the list as often as they occur, so a lost or doubled one shows.
std::vector<std::string> Things(const GamePlay& play) {
    std::vector<std::string> things;
    for (const Json& thing : play.State("objects").Items()) things.push_back(thing.Write());
    std::ranges::sort(things);
    return things;
}
// The name must have a definition, since the result is used without a check. Whatever state isn't
// Undiscovered counts as known.
bool IsKnown(const char* name) {
    return MatchObjectDefinition::GetDefinition(name)->DiscoveryState != DiscoveryItemStateID::Undiscovered;
}

// Behind the pines of the pass lies land that only seems to be open.
TEST(HomeMap, ComesToLifePieceByPieceAndStaysSo) {
    GamePlay play;
    play.Boot();
    for (const char* fog : {"A4", "B4", "C4"}) play.Set("fog", fog);
    play.Wait(1);
    const Board& board = *Board::Current();
    const Ref<DrawnObject> ledger = board.GetCell(36, 16)->Occupant();
    ASSERT_EQ(ledger->GetPrefabName(), "NPC_B2");
    EXPECT_TRUE(ledger->Isolated());
    EXPECT_FALSE(IsKnown("NPC_B2"));
    // Nothing is done to the ledger at 36,16 itself. Taking what is at 33,14 must be enough to end
    // its isolation and make it known.
    play.Set("take", "33,14");
    play.Wait(1);
    EXPECT_FALSE(ledger->Isolated());
    EXPECT_TRUE(IsKnown("NPC_B2"));

    // Whoever comes home takes in the workers that stand about.
    for (const Ref<DrawnObject>& worker : std::vector(DrawnObject::GetDefObject("Worker1"))) worker->Tapped();
    play.Wait(1);
    // Taken only after the tapped workers had a second to go, or the list would hold things that
    // are just leaving.
    const std::vector<std::string> before = Things(play);
    // Must come before Kill, so that the state compared below has been written.
    Commit();
    play.Kill();
    EXPECT_EQ(Things(play), before);
    EXPECT_TRUE(IsKnown("NPC_B2"));
}

TEST(HomeMap, AChestShowsWhatFoundNoRoom) {
    GamePlay play;
    play.Boot();
    const Ref<DrawnObject> chest = DrawnObject::CreateInFreeCell("CH3_A", {});
    play.Wait(1);
    // Asked for after the chest has its place, so its own cell isn't among these. The loop begins
    // at 2 and thereby leaves two cells free for the loot; what is over has to stay in the chest.
    const std::vector<Ref<Cell>> free = Board::Current()->EmptyLivingCells();
    for (std::size_t i = 2; i < free.size(); ++i)
        play.Set("A3", std::to_string(free[i]->XIndex()) + "," + std::to_string(free[i]->YIndex()));
    Chests::Open(*chest);
    play.Wait(4);
    // The chest must outlive its opening while it still holds something. The lines below reach
    // into it, so the test ends here if it is gone.
    ASSERT_TRUE(chest);
    EXPECT_TRUE(chest->Part<LootBundle>()->HasLoot());
    EXPECT_TRUE(chest->GetObject().GetInChildren<LootMark>());
}

// Strawberries in spring, and so on: of these four three are out of season, always.
TEST(HomeMap, CropsOfAnotherSeasonAreExchangedByATap) {
    GamePlay play;
    play.Boot();
    play.Set("level", "13");
    play.Wait(6);
    play.ClosePanels(); // the season is told
    // They lie side by side from 26,5 to 29,5. The digit at the end is the step of growth, which
    // an exchange has to keep: whatever comes for PR_L2 must end in 2 as well.
    const std::vector<std::string> crops{"PR_L2", "PR_H2", "PR_G2", "PR_K2"};
    for (std::size_t i = 0; i < crops.size(); ++i) play.Set(crops[i], std::to_string(26 + i) + ",5");
    play.Wait(1);
    int exchanged = 0;
    for (std::size_t i = 0; i < crops.size(); ++i) {
        const int x = 26 + int(i);
        play.TapCell(x, 5);
        play.Wait(2);
        const std::string now = play.At(x, 5);
        EXPECT_TRUE(now.ends_with("2")) << now;
        // Adds 1 if the name has changed. The one crop that is in season keeps its name, so four
        // taps make three exchanges.
        exchanged += now != crops[i];
        play.TapCell(x, 5); // it belongs there now
        play.Wait(2);
        EXPECT_EQ(play.At(x, 5), now);
    }
    EXPECT_EQ(exchanged, 3);
}

TEST(HomeMap, OneTapWakesAllThatBecomesTheSameCrop) {
    GamePlay play;
    play.Boot();
    play.Set("level", "13");
    play.Wait(6);
    play.ClosePanels();
    const std::string sleeps = "PR_H"; // it is spring
    // Step 1 goes to 26,5, step 2 to 27,5 and step 3 to 28,5. The one at 26,5 is never tapped, yet
    // must wake with the others.
    for (const int step : {1, 2, 3}) play.Set(sleeps + std::to_string(step), std::to_string(25 + step) + ",5");
    play.Wait(1);
    // No frame passes between the two taps, so the second reaches a thing whose exchange the first
    // may have begun already. That must neither log an error nor spoil the result.
    for (const int x : {27, 28}) ThingOn(x, 5).Tapped(); // two fingers at once
    play.Wait(2);
    EXPECT_THAT(GameRun::Current().errors.Entries(), testing::IsEmpty());
    for (const int step : {1, 2, 3}) {
        const std::string now = play.At(25 + step, 5);
        EXPECT_TRUE(!now.starts_with(sleeps) && now.ends_with(std::to_string(step))) << now;
    }
}

// Nobody gets a bed of last season by merging what sleeps.
TEST(HomeMap, CropsThatSleepDontMerge) {
    GamePlay play;
    play.Boot();
    play.Set("level", "13");
    play.Wait(6);
    play.ClosePanels();
    for (const char* cell : {"26,5", "27,5", "30,5"}) play.Set("PR_H3", cell); // it is spring
    play.Wait(1);
    // The third is dropped on one of two neighbours, so that three alike come together. A merge
    // would use them up, and fewer than three PR_H3 would be left.
    play.DragCell(30, 5, 27, 5);
    play.Wait(2);
    EXPECT_EQ(DrawnObject::GetDefObject("PR_H3").size(), 3);
}

// Something may still come to hang on a thing that is on its way into a merge.
TEST(Loot, OfWhatGoesIntoAMergeIsBroughtByABalloon) {
    GamePlay play;
    play.Boot();
    play.Set("EUA3", "26,5");
    DrawnObject& bush = ThingOn(26, 5);
    bush.Add<LootBundle>().AddPrefabLoot("PR_A1");
    // The reason matters: the bush goes as one that is used up in a merge, with its loot still in
    // it. What it held must be owed to the garden right away, without a frame in between.
    bush.DestroyDrawnObject(DeathReasonID::SlaveMatched);
    const auto owed = BringSceneRewards::Instance().GetRewardsByTarget(RewardTargetType::Garden);
    ASSERT_EQ(owed.size(), 1u);
    EXPECT_EQ(owed[0].PrefabName, "PR_A1");
}

// What floats has no cell of its own, but suffers with the land below it.
TEST(HomeMap, WhatHangsOverDeadLandIsGreyUntilThatIsHealed) {
    GamePlay play;
    play.Boot();
    *Cell::DeadLevels = {{1, {.HP = 5}}};
    Cell& cell = *Board::Current()->GetCell(28, 5);
    cell.Die(1);
    // It is created without a cell and only moved over the dead one, so it can learn of the death
    // by its position alone.
    const Ref<DrawnObject> balloon = DrawnObject::Create("Mist_Balloon");
    balloon->SetRootPosition(cell.Center());
    play.Frames(2);
    EXPECT_TRUE(balloon->Dead());
    EXPECT_GT(balloon->GetPicture()->tint.grey, 0);
    // Before this the balloon had two frames to turn grey. Here none pass: healing the cell must
    // clear both the state and the tint at once.
    cell.TryInstantHeal();
    EXPECT_FALSE(balloon->Dead());
    EXPECT_EQ(balloon->GetPicture()->tint.grey, 0);
}

TEST(HomeMap, TheStarsOfATreasureLeaveTheFingerToWhatStandsBehindIt) {
    GamePlay play;
    play.Boot();
    play.Set("CH3_TR", "26,5");
    play.Set("PR_C3", "27,5");
    play.Wait(1);
    const Bounds canvas = ThingOn(26, 5).GetPicture()->WorldBounds();
    const auto at = [&](float x, float y) { // in hundredths of its canvas
        // The extents are half the size, hence 50 and not 100: x = 50 gives the middle and x = 100
        // the right edge. y counts downwards from the top.
        const WorldPoint point{canvas.Left() + canvas.extents.x * x / 50, canvas.Top() - canvas.extents.y * y / 50};
        return InputManager::GetObjectUnderScreenPoint(View::ToPixels(point))->GetPrefabName();
    };
    EXPECT_EQ(at(50, 60), "CH3_TR");
    // Near the upper right corner, still within the canvas of the treasure, but the touch has to
    // go through to the neighbour at 27,5.
    EXPECT_EQ(at(86, 14), "PR_C3");
}

// Only the place that is farthest from where he looks is free.
TEST(HomeMap, WhatThePlayerIsGivenOutOfSightIsShownToHimUnlessHeTidiesUp) {
    for (const bool tidiesUp : {false, true}) {
        GamePlay play;
        play.Boot();
        play.Set("level", "5");
        std::vector<Ref<Cell>> free = Board::Current()->EmptyLivingCells();
        CameraManager::SetZoom(4.8f);
        const WorldPoint seen = free.front()->Center();
        // Sorts by distance from the first free cell, which itself comes first with 0, so the back
        // is the farthest.
        std::ranges::sort(free, {}, [&](const Ref<Cell>& cell) { return (cell->Center() - seen).Length(); });
        const Ref<Cell> last = free.back();
        // Taken out before the rest is filled; otherwise no place would be left for the gift.
        free.pop_back();
        for (const Ref<Cell>& cell : free)
            play.Set("A3", std::to_string(cell->XIndex()) + "," + std::to_string(cell->YIndex()));
        CameraManager::SetPosition(seen);
        play.Set("give", "PR_B1,1");
        play.Wait(1);
        if (tidiesUp) play.Tap("btn_Sort");
        play.Wait(6);
        ASSERT_EQ(play.At(last->XIndex(), last->YIndex()), "PR_B1");
        // Within one unit of the map the camera must have gone to the gift, or, if he tidied up a
        // second after it came, have stayed where he was looking.
        EXPECT_LT((CameraManager::Position() - (tidiesUp ? seen : last->Center())).Length(), 1) << tidiesUp;
    }
}
} // namespace
