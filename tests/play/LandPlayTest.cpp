#include "board/Board.h"
#include "board/DrawnObject.h"
#include "definitions/BringSceneRewards.h"
#include "play/driver/GamePlay.h"

namespace {
TEST(LandPlay, WhatRocksCloseOffComesAliveWhenOneIsCleared) {
    GamePlay play;
    play.Boot();
    for (const char* fog : {"A4", "B4", "C4"}) play.Set("fog", fog);
    play.Wait(3);
    const Ref<Cell> corner = Board::Current()->GetCell(36, 16);
    DrawnObject& seeds = *corner->Occupant();
    const auto grey = [&] { return seeds.GetPicture()->tint.grey > 0; };
    EXPECT_TRUE(corner->Isolated() && grey());
    play.DragCell(36, 16, 28, 6);
    play.Wait(2);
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

TEST(LandPlay, AChestOnAFullBoardOwesWhatFindsNoPlace) {
    GamePlay play;
    play.Boot();
    const Ref<Cell> chest = Board::Current()->GetCell(28, 8);
    // Free are only three cells, one farther away than the other, and a grey corner.
    const std::set<std::pair<int, int>> free{{29, 9}, {26, 10}, {24, 4}};
    for (const Ref<Cell>& cell : Board::Current()->EmptyLivingCells())
        if (!free.contains({cell->XIndex(), cell->YIndex()}))
            play.Set("Soft1", std::to_string(cell->XIndex()) + "," + std::to_string(cell->YIndex()));
    const auto places = [&] {
        std::string names;
        for (const auto& [x, y] : {std::pair(29, 9), {26, 10}, {24, 4}}) names += play.At(x, y) + " ";
        return names;
    };
    const auto owed = [] {
        std::string names;
        for (const auto& item : BringSceneRewards::Instance().GetRewardsByTarget(RewardTargetType::Garden))
            names += item.PrefabName + " ";
        return names;
    };
    for (const char* piece : {"MN_A1", "A1", "A2", "A3", "A4", "A5"})
        DrawnObject::CreateAtPointAndSwoopToFreeCell(piece, chest->Center());
    play.Wait(3);
    EXPECT_EQ(places(), "A1 A2 A3 ");
    EXPECT_EQ(owed(), "MN_A1 A4 A5 ");
    play.Kill();
    EXPECT_EQ(places(), "A1 A2 A3 ");
    EXPECT_EQ(owed(), "MN_A1 A4 A5 ");
}

// Also what the player is holding just then.
TEST(LandPlay, ANeighbourWhoIsHomeNeedsNoneOfHisThings) {
    GamePlay play;
    play.Boot();
    play.Set("NPC_A1", "28,5");
    play.Set("NPC_A1", "26,5");
    play.Frames(2);
    DrawnObject& held = *Board::Current()->GetCell(28, 5)->Occupant();
    held.Select();
    play.Set("NPC_A", "24,4");
    play.Wait(1);
    EXPECT_EQ(play.At(28, 5) + play.At(26, 5), "NPC_A1Soft1");
    held.Deselect();
    play.Wait(1);
    EXPECT_EQ(play.At(28, 5), "Soft1");
}
} // namespace
