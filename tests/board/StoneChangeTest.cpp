#include "board/SmallGarden.h"
#include "board/StoneChangeInfo.h"
#include "definitions/BringSceneRewards.h"

namespace {
struct StoneChange : SmallGarden {
    const FreshFolder folder;
    StoneChange() {
        Files::Write(folder.path / "areas.json", R"(["zoo"])");
        Files::Write(folder.path / "zoo/config/stones.json", R"([
            {"stone": "Rock", "x": 0, "y": 0, "toX": 3, "toY": 3}, {"stone": "Stone", "x": 1, "y": 0, "toX": 3, "toY": 4},
            {"stone": "Gone", "x": 1, "y": 1, "toX": 2, "toY": 2}])");
    }
    void Change() {
        const auto content = std::exchange(RunSettings::Instance().content, folder.path);
        StoneChangeInfo::ChangeStoneAndItemPos();
        RunSettings::Instance().content = content;
        Settle();
    }
};

TEST_F(StoneChange, StonesOfOlderGardensFindTheirNewPlaces) {
    Put("Rock", 0, 0);
    Put("Stone", 1, 0);
    Put("House", 3, 3); // in the way of both of them
    Settle();
    Change();
    EXPECT_EQ(At(3, 3) + At(3, 4), "RockStone");
    EXPECT_EQ(Things(), "Rock 1, Stone 1");
    const auto owed = BringSceneRewards::Instance().GetRewardsByTarget(RewardTargetType::Garden);
    ASSERT_EQ(owed.size(), 1u);
    EXPECT_EQ(owed[0].PrefabName, "House");
    Change();
    EXPECT_EQ(Errors(), "");
}

TEST_F(StoneChange, ASmallThingChangesPlacesWithTheStone) {
    Put("Rock", 0, 0);
    Put("Egg", 3, 3);
    Put("Stone", 5, 0); // somebody has moved it
    Settle();
    Change();
    EXPECT_EQ(At(3, 3) + At(0, 0) + At(5, 0), "RockEggStone");
    EXPECT_EQ(Things(), "Egg 1, Rock 1, Stone 1");
    EXPECT_THAT(Errors(), testing::HasSubstr("Stone:"));
}
} // namespace
