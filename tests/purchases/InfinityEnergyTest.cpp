/*
 * Plays through spells of endless energy: one of no length is refused, one that starts during
 * another is added to it, and they run down while the player is away. What spending leaves behind
 * shows whether it cost anything.
 */
#include "definitions/EconTypes.h"
#include "definitions/Price.h"
#include "play/driver/GamePlay.h"
#include "purchases/InfinityEnergySystem.h"
#include "Purse.h"

namespace {
using System = InfinityEnergySystem;

int AfterSpending(int amount) {
    PrefabItem("Energy", amount).Charge(EnumEconSpendType::SPEEDUP);
    return Energy();
}

TEST(EndlessEnergy, AddsUpFillsTheBarAndEnds) {
    GamePlay play;
    play.Boot();
    play.Set("Energy", "20");
    EXPECT_FALSE(System::AddInfinityTime(0));
    EXPECT_EQ(AfterSpending(5), 15);
    ASSERT_TRUE(System::AddInfinityTime(600));
    const int full = Energy();
    EXPECT_EQ(full, Currencies::GetCurrencyCaps(CurrencyID::Energy));
    EXPECT_EQ(AfterSpending(full), full);
    ASSERT_TRUE(System::AddInfinityTime(3600));
    EXPECT_NEAR(System::GetInfinityTimeLeft(), 4200, 1);
    play.StayAway(1);
    // 4200 seconds less the hour away leave 600; the 10 seconds of slack are for what the run
    // itself takes.
    EXPECT_NEAR(System::GetInfinityTimeLeft(), 600, 10);
    EXPECT_EQ(AfterSpending(5), full);
    play.StayAway(1);
    EXPECT_FALSE(System::IsInInfinity());
    EXPECT_EQ(AfterSpending(5), full - 5);
    ASSERT_TRUE(System::AddInfinityTime(3600));
    EXPECT_NEAR(System::GetInfinityTimeLeft(), 3600, 1) << "what is over isn't taken off";
}
} // namespace
