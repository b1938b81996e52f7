/*
 * Checks how the state of the land decides what becomes of the things on it: cells closed off by
 * obstacles, a board with hardly any room, dead land and its sparks, a neighbour's things, and
 * weeds. Each case boots a game of its own, shapes the board with Set and then lets time pass,
 * since many effects come with a delay. Where the very moment counts, it looks both before and
 * after the wait.
 */
#include "board/Board.h"
#include "board/Component_FilledWithDeath.h"
#include "board/DrawnObject.h"
#include "definitions/BringSceneRewards.h"
#include "engine/Screen.h"
#include "OnBoard.h"
#include "play/driver/GamePlay.h"
#include "ui/FloatingText.h"

namespace {
TEST(LandPlay, WhatRocksCloseOffComesAliveWhenOneIsCleared) {
    GamePlay play;
    play.Boot();
    for (const char* fog : {"A4", "B4", "C4"}) play.Set("fog", fog);
    play.Wait(3);
    const Ref<Cell> corner = Board::Current()->GetCell(36, 16);
    DrawnObject& seeds = *corner->Occupant();
    // Isolated() is asked of the cell and changes at once, while the grey is a tint of the picture
    // and goes later, so the two are checked apart.
    const auto grey = [&] { return seeds.GetPicture()->tint.grey > 0; };
    EXPECT_TRUE(corner->Isolated() && grey());
    play.DragCell(36, 16, 28, 6);
    play.Wait(2);
    // A closed-off thing can't be dragged: the very same object, not just one of its kind, is
    // still there.
    EXPECT_EQ(corner->Occupant(), &seeds);

    play.Set("take", "33,16");
    EXPECT_FALSE(corner->Isolated());
    EXPECT_TRUE(grey()) << "it is seen from the opening on";
    play.Wait(2);
    EXPECT_FALSE(grey());
    play.DragCell(36, 16, 28, 6);
    play.Wait(2);
    EXPECT_EQ(play.At(28, 6), seeds.GetPrefabName());
}

// Its far corners touch nothing but itself and the sea.
TEST(LandPlay, ALargeThingAtTheShoreIsReachedAsAWhole) {
    GamePlay play;
    play.Boot();
    play.Set("fog", "M4");
    play.Wait(3);
    const auto boats = DrawnObject::GetDefObject("OB10_A");
    // Boats may also lie in land that is still under fog; the rule is checked on one that is out
    // of it.
    const auto isHere = [](const Ref<DrawnObject>& boat) { return !boat->InFog(); };
    const auto boat = std::ranges::find_if(boats, isHere);
    ASSERT_NE(boat, boats.end());
    EXPECT_FALSE((*boat)->Isolated());
}

TEST(LandPlay, AChestOnAFullBoardOwesWhatFindsNoPlace) {
    GamePlay play;
    play.Boot();
    const Ref<Cell> chest = Board::Current()->GetCell(28, 8);
    // Free are only three cells, one farther away than the other, and a grey corner.
    const std::set<std::pair<int, int>> free{{29, 9}, {26, 10}, {24, 4}};
    // Fills the other empty cells with Soft1, so that only three of the six pieces below can land.
    for (const Ref<Cell>& cell : Board::Current()->EmptyLivingCells())
        if (!free.contains({cell->XIndex(), cell->YIndex()}))
            play.Set("Soft1", std::to_string(cell->XIndex()) + "," + std::to_string(cell->YIndex()));
    const auto places = [&] {
        std::string names;
        // Nearest to the chest at 28,8 first: 29,9 is one diagonal step away, 26,10 two and 24,4
        // four.
        for (const auto& [x, y] : {std::pair(29, 9), {26, 10}, {24, 4}}) names += play.At(x, y) + " ";
        return names;
    };
    const auto owed = [] {
        std::string names;
        for (const auto& item : BringSceneRewards::Instance().GetRewardsByTarget(RewardTargetType::Garden))
            names += item.PrefabName + " ";
        return names;
    };
    // MN_A1 is asked for first and is owed all the same, while A1, A2 and A3 take the three cells
    // in turn and A4 and A5 find none left.
    for (const char* piece : {"MN_A1", "A1", "A2", "A3", "A4", "A5"})
        DrawnObject::CreateAtPointAndSwoopToFreeCell(piece, chest->Center());
    play.Wait(3);
    EXPECT_EQ(places(), "A1 A2 A3 ");
    EXPECT_EQ(owed(), "MN_A1 A4 A5 ");
    // What was placed and what is owed must both outlast the end of the game, with nothing lost or
    // given twice.
    play.Kill();
    EXPECT_EQ(places(), "A1 A2 A3 ");
    EXPECT_EQ(owed(), "MN_A1 A4 A5 ");
}

// It takes a moment, shows how far it is, and what is left over becomes sparks that heal the next one.
TEST(LandPlay, DeadLandIsHealedBySparks) {
    GamePlay play;
    play.Boot();
    const Ref<Cell> first = Board::Current()->GetCell(26, 5), second = Board::Current()->GetCell(29, 5);
    play.Set("dead", "26,5 1");
    play.Set("dead", "29,5 1");
    play.Set("heal", "26,5 4");
    play.Wait(2);
    // Full health is 10 here, so healing by 4 leaves 6, and the tip counts what is done: 4/10.
    EXPECT_EQ(first->Death()->HP, 6);
    const auto says = [](const std::string& text) {
        std::vector<Ref<FloatingText>> texts;
        Toast::WorldTips().AllInChildren(texts);
        return std::ranges::any_of(texts, [&](const auto& one) { return one->Text() == text; });
    };
    play.TapCell(26, 5);
    EXPECT_TRUE(says("Recovering 4/10"));

    // 6 were lacking, so 14 leaves 8 over, and these make one spark.
    play.Set("heal", "26,5 14");
    EXPECT_TRUE(first->Dead()) << "not at once";
    play.Wait(2);
    EXPECT_FALSE(first->Dead());
    std::multiset<std::string> sparks;
    for (const auto& spark : DrawnObject::GetCategoryObjects("LifeParticles")) sparks.insert(spark->GetPrefabName());
    EXPECT_EQ(sparks, (std::multiset<std::string>{"Life_Particle_3_Root"})) << "of the eight that were too many";

    const Ref<DrawnObject> spark = DrawnObject::GetCategoryObjects("LifeParticles")[0];
    play.Drag({View::ToPixels(spark->Position2D()), View::ToPixels(second->Center())});
    play.Wait(2);
    EXPECT_FALSE(spark);
    // The spark is used up and brings all of its 8: 10 - 8 = 2.
    EXPECT_EQ(second->Death()->HP, 2);

    // With many about, all that is left becomes a single one.
    for (int i = 0; i < 39; ++i) DrawnObject::Create("Life_Particle_1_Root")->SetRootPosition(first->Center());
    // 2 were lacking, so 502 leaves 500 over.
    play.Set("heal", "29,5 502");
    play.Wait(2);
    const auto strengthOfTheLast = [] {
        const auto& large = DrawnObject::GetDefObject("Life_Particle_Dynamic_Root");
        // Gives 0 unless there is exactly one, so several sparks fail the check as well as none.
        return large.size() == 1 ? large[0]->Part<LifeParticle>()->Strength() : 0;
    };
    EXPECT_EQ(strengthOfTheLast(), 500);
    play.Restart();
    EXPECT_EQ(strengthOfTheLast(), 500);

    play.Set("dead", "24,6 10");
    play.TapCell(24, 6);
    EXPECT_TRUE(says("This land can't be healed"));
}

// Also what the player is holding just then.
TEST(LandPlay, ANeighbourWhoIsHomeNeedsNoneOfHisThings) {
    GamePlay play;
    play.Boot();
    play.Set("NPC_A1", "28,5");
    play.Set("NPC_A1", "26,5");
    play.Frames(2);
    DrawnObject& held = ThingOn(28, 5);
    // A thing in the player's hand is spared until he lets go: at first only the one at 26,5 turns
    // into Soft1.
    held.Select();
    play.Set("NPC_A", "24,4");
    play.Wait(1);
    EXPECT_EQ(play.At(28, 5) + play.At(26, 5), "NPC_A1Soft1");
    held.Deselect();
    play.Wait(1);
    EXPECT_EQ(play.At(28, 5), "Soft1");
}

// A plant that has borne all its crops leaves weeds, which close off what lies behind them.
TEST(LandPlay, WeedsWhereTheLandBeginsDontCloseOffAllOfIt) {
    GamePlay play;
    play.Boot();
    const auto isolated = [] { return Board::Current()->GetLandCellCountStats().isolated; };
    const int before = isolated();
    for (const Ref<Cell>& cell : Board::Current()->LivingCells()) {
        const Ref<DrawnObject> there = cell->Occupant();
        if (cell->Isolated() || (there && !there->CanDrag())) continue;
        const std::string at = std::to_string(cell->XIndex()) + "," + std::to_string(cell->YIndex());
        // What is taken isn't put back, so the board grows emptier from turn to turn. The count
        // from before the loop stays the measure: a single weed may close off at most 9 cells
        // more.
        if (there) play.Set("take", at);
        play.Set("OB1_G", at);
        Board::Current()->UpdateObstacleCells(); // as with the next start
        EXPECT_LT(isolated(), before + 10) << at;
        play.Set("take", at);
    }
}
} // namespace
