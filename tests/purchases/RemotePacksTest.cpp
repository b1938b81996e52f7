#include "purchases/offers/RemotePacks.h"
#include "definitions/Remote.h"
#include "QuietRun.h"

namespace {
TEST(RemotePacks, AreWhatTheServerSays) {
    const QuietRun run;
    RemoteConfig::Offer("pack_energy", R"({"first": {"payID": "27", "price": 1.99, "items": [{"a": "energy,90"}]},
        "word": "none", "second": {"payID": "28", "items": [{"a": "energy,1100", "b": "coins,0"}, {"a": "gems,9"}]}})");
    RemoteConfig::Offer("pack_minievent", R"({"payID": 31, "items": [{"item_1": "gems,300", "item_2": "CH3_A,2"}]})");
    RemoteConfig::Offer("battle_pass_offer",
                        R"({"goldpass": {"type": "bill", "payID": "29", "items": {"1": "energy,5"}}})");
    const auto energy = RemotePacks::EnergyShop();
    EXPECT_EQ(energy.SaveID + energy.OrvelID, "second28");
    EXPECT_EQ(energy.BundleItems, std::vector<RewardItem>({{"energy", 1100}}));
    const auto hunt = RemotePacks::TreasureHunt();
    ASSERT_TRUE(hunt);
    EXPECT_EQ(hunt->Goods(), std::vector<RewardItem>({{"Gems", 300}, {"CH3_A", 2}}));
    EXPECT_FALSE(RemotePacks::BattlePassLast(false));
    ASSERT_TRUE(RemotePacks::BattlePassLast(true));
    EXPECT_EQ(RemotePacks::BattlePassLast(true)->pack.PayID(), 29);
}
TEST(RemotePacks, AreThereWithoutTheServerWhereSomebodyNeedsThem) {
    const QuietRun run;
    for (const char* key : {"pack_energy", "pack_minievent", "battle_pass_offer"})
        RemoteConfig::Offer(key, R"({"payID": "x"})");
    EXPECT_EQ(RemotePacks::EnergyShop().BundleItems, std::vector<RewardItem>({{"energy", 500}}));
    EXPECT_FALSE(RemotePacks::TreasureHunt());
    EXPECT_FALSE(RemotePacks::BattlePassLast(true));
}
} // namespace
