/*
 * Checks that currencies and rewards are neither lost nor given twice, whether the clock jumps,
 * the board is full, the player is elsewhere or the game is killed. Each test starts from a
 * freshly booted game, changes it through the driver or the game's own calls, and compares amounts
 * before and after. Rewards land on the board as far as there is room, and the rest is kept as
 * owed, which is why Count looks in both places.
 */
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "definitions/BringSceneRewards.h"
#include "definitions/ChestDefinition.h"
#include "definitions/ComplexDefinition.h"
#include "definitions/Currencies.h"
#include "definitions/EconTypes.h"
#include "definitions/LvDefinition.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Price.h"
#include "definitions/Rewards.h"
#include "definitions/SeasonProductManager.h"
#include "orders/OrderHarvest.h"
#include "persistence/Player.h"
#include "play/driver/GamePlay.h"

namespace {
struct Money : testing::Test {
    GamePlay play;
    Money() { play.Boot(); }
    int Amount(const char* name) { return Currencies::GetCurrencyAmount(UIHelper::GetCurrencyIDByString(name)); }
    // On the board and owed.
    std::pair<int, int> Count(const std::string& name) {
        // The first number is what lies on the board, the second what is still owed to the garden.
        // Keeping them apart lets a test see that something moved from one to the other, while
        // their sum shows that nothing was lost.
        std::pair<int, int> count;
        for (const Json& object : play.State("objects").Items()) count.first += object.GetString("name") == name;
        for (const BundleItem& item : BringSceneRewards::Instance().GetRewardsByTarget(RewardTargetType::Garden))
            if (item.PrefabName == name) count.second += item.Num;
        return count;
    }
};

TEST_F(Money, EnergyComesBackWhateverHappensToTheClock) {
    play.StartDevice();
    play.Restart();
    const int full = Amount("Energy");
    EXPECT_TRUE(PrefabItem("Energy", 30).Charge());
    // One energy comes back in three minutes: none after 170 seconds, one after 190. Turning the
    // clock back a day must not hold up the next one, which is due at 360 seconds of play and is
    // there at 371.
    play.Wait(170);
    EXPECT_EQ(Amount("Energy"), full - 30);
    play.Wait(20);
    EXPECT_EQ(Amount("Energy"), full - 29);
    play.MoveClock(-86400);
    play.Wait(181);
    EXPECT_EQ(Amount("Energy"), full - 28) << "not only after a day";
    play.Restart();
    EXPECT_EQ(Amount("Energy"), full - 28);
    // Half an hour away is 1800 seconds, or ten times three minutes, so 28 missing become 18. The
    // whole day slept afterwards would bring far more than that, but filling up stops at the full
    // amount.
    play.StayAway(0.5f);
    EXPECT_EQ(Amount("Energy"), full - 18);
    play.Sleep(86400);
    play.Wait(1);
    EXPECT_EQ(Amount("Energy"), full);
}

TEST_F(Money, ThePlayerIsToldWhatHeLacksAndPaysNothing) {
    play.Set("Coins", "49");
    // A charge is all or nothing: with 49 coins a price of 50 takes none of them and opens a
    // popup, while a price of exactly 49 is paid and leaves 0.
    EXPECT_FALSE(PrefabItem("Coins", 50).Charge());
    play.Wait(1);
    EXPECT_EQ(play.Value("panels[0]"), "UIPanel_EasyPopup");
    EXPECT_EQ(Amount("Coins"), 49);
    EXPECT_TRUE(PrefabItem("Coins", 49).Charge());
    EXPECT_EQ(Amount("Coins"), 0);
}

TEST_F(Money, WhatFindsNoRoomIsOwedAndNothingIsLost) {
    play.Set("RC_A", "26,5");
    play.Set("RC_A", "33,6");
    play.TapCell(26, 5);
    play.Wait(1);
    EXPECT_EQ(Count("RC_A").first, 1);
    EXPECT_EQ(Count("Mana1").first, 5) << "a finished order gives what its row says";
    DrawnObject& order = *DrawnObject::GetDefObject("RC_A").front();
    // Both calls come with no frame between them, like a double tap. The second must be refused,
    // so that the two orders together give 10 and not 15.
    EXPECT_TRUE(OrderHarvest::TryGetOrderHarvest(order));
    EXPECT_FALSE(OrderHarvest::TryGetOrderHarvest(order)) << "it gives that once";
    play.Frames(2);
    EXPECT_EQ(Count("Mana1").first, 10);

    // The cell is chosen and filled with an order first, because the grant below leaves no room on
    // the board.
    const Ref<Cell> free = Board::Current()->EmptyLivingCells().front();
    play.Set("RC_A", std::to_string(free->XIndex()) + "," + std::to_string(free->YIndex()));
    const auto before = Count("PR_C1");
    Rewards::Grant({{"PR_C1", 1500}}, EnumEconEarnType::MAIL);
    play.Frames(2);
    const auto given = Count("PR_C1");
    EXPECT_GT(given.first, 20);
    EXPECT_GT(given.second, 20);
    // The sum counts on nothing of this piece being owed beforehand, as it adds only what lay on
    // the board.
    EXPECT_EQ(given.first + given.second, before.first + 1500);
    play.TapCell(free->XIndex(), free->YIndex());
    EXPECT_EQ(Count("RC_A").first, 1) << "it waits for room";
    play.Wait(3);
    play.Kill();
    // Both numbers must be the same after the kill, not just their sum: what is owed stays owed as
    // long as the board is full.
    EXPECT_EQ(Count("PR_C1"), given);
    EXPECT_EQ(Count("RC_A").first, 1);
}

TEST_F(Money, ExperienceEarnedElsewhereCountsAtHome) {
    // This is a reference, so the checks below read the current value, while the next line keeps a
    // copy to compare with.
    const int& experience = QZUserModel::Player::Instance().curentExperience;
    const int before = experience;
    play.Set("area", "Level_Zoo");
    Rewards::Grant({{"Experience", 3}}, EnumEconEarnType::MAIL);
    EXPECT_EQ(experience, before);
    play.Set("area", "Level_Home");
    EXPECT_EQ(experience, before + 3);
}

TEST_F(Money, ReachingALevelGivesAndOpensWhatItsRowSays) {
    const int gems = Amount("Gems");
    // Going from level 1 to 3 passes two rows, and both pay their gems; paying just the last one
    // would lose those of level 2.
    play.Set("level", "3");
    EXPECT_EQ(Currencies::GetCurrencyCaps(CurrencyID::Energy), LvDefinition::GetDefinition(3)->EnergyCap);
    EXPECT_EQ(Amount("Gems") - gems,
              LvDefinition::GetDefinition(2)->RewardCrystals + LvDefinition::GetDefinition(3)->RewardCrystals);
    EXPECT_FALSE(LvDefinition::GetWeightList().GetPairByName("PR_L1"));
    play.Restart();
    EXPECT_EQ(Currencies::GetCurrencyCaps(CurrencyID::Energy), LvDefinition::GetDefinition(3)->EnergyCap);

    // It is May: from now on strawberries drop, and no grapes.
    play.Set("level", "13");
    EXPECT_TRUE(LvDefinition::GetWeightList().GetPairByName("PR_L1"));
    EXPECT_FALSE(LvDefinition::GetWeightList().GetPairByName("PR_G1"));
    const auto& chest = *MatchObjectDefinition::GetDefinition("CH3_A");
    EXPECT_THAT(ChestDefinition::GetChestObjectChancePrefabs(chest), testing::Contains("PR_L1"));
    // The basket is drawn by chance, so one draw would prove little. Each of twenty must belong to
    // the current season.
    for (int film = 0; film < 20; ++film) {
        const std::string basket = ComplexDefinition::TryGetParsePrefabName("config_lv_resource");
        EXPECT_TRUE(SeasonProductManager::IsCurSeasonProduct(*MatchObjectDefinition::GetDefinition(basket))) << basket;
    }
}
} // namespace
