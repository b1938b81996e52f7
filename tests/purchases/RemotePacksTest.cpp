/*
 * Feeds documents to the readers of server-defined packs and checks the packs that come out.
 * Numbers may be texts, and a nested object may itself be a text holding JSON. Each test has a run
 * of its own; without a document, offers are either absent or fall back to a built-in pack.
 */
#include "purchases/offers/RemotePacks.h"
#include "definitions/Remote.h"
#include "purchases/PremiumLands.h"
#include "QuietRun.h"

namespace {
TEST(RemotePacks, AreWhatTheServerSays) {
    const QuietRun run;
    // The coins are left out because their count is 0, and the second list is ignored.
    const auto pack = RemotePacks::Read("first", Json::Parse(R"({"payID": "28", "price": "1.99",
        "items": [{"a": "energy,1100", "b": "coins,0"}, {"a": "gems,9"}]})"));
    EXPECT_EQ(pack.SaveID + pack.OrvelID, "first28");
    EXPECT_FLOAT_EQ(pack.Cost, 1.99f);
    EXPECT_EQ(pack.BundleItems, std::vector<RewardItem>({{"energy", 1100}})) << "of several lists the first one counts";
    EXPECT_EQ(RemotePacks::Read("text", Json::Parse(R"({"items": "[{\"a\": \"energy,9\"}]"})")).BundleItems,
              std::vector<RewardItem>({{"energy", 9}}));
    // Unreadable values give a pack without a valid product instead of an error.
    EXPECT_LT(RemotePacks::Read("none", Json::Parse(R"({"payID": "x", "items": "?"})")).PayID(), 1);
}
TEST(RemotePacks, OfTheEnergyShopTheHuntAndTheGardenPass) {
    const QuietRun run;
    EXPECT_EQ(RemotePacks::EnergyShopPackDefinition().BundleItems, std::vector<RewardItem>({{"energy", 500}}));
    EXPECT_FALSE(RemotePacks::TryGetFindTreasurePack());
    EXPECT_FALSE(RemotePacks::TryGetBattlePassLastPayOffer());
    RemoteConfig::Offer("pack_energy", R"({"first": {"payID": "27", "price": 1.99, "items": [{"a": "energy,90"}]},
        "second": "{\"payID\": \"28\", \"items\": [{\"a\": \"energy,1100\"}]}", "empty": {}})");
    RemoteConfig::Offer("pack_minievent", R"({"payID": 31, "items": [{"item_1": "gems,300", "item_2": "CH3_A,2"}]})");
    RemoteConfig::Offer("battle_pass_offer",
                        R"({"goldpass": {"type": "bill", "payID": "29", "items": {"1": "energy,5", "12": "gems,7"}}})");
    // The second entry is chosen, although it is a text and an empty one follows.
    EXPECT_EQ(RemotePacks::EnergyShopPackDefinition().SaveID, "second");
    const auto hunt = RemotePacks::TryGetFindTreasurePack();
    ASSERT_TRUE(hunt);
    EXPECT_EQ(hunt->Goods(), std::vector<RewardItem>({{"Gems", 300}, {"CH3_A", 2}}));
    const auto last = RemotePacks::TryGetBattlePassLastPayOffer();
    ASSERT_TRUE(last);
    // The front half has no product to pay for; the back one carries it.
    EXPECT_TRUE(last->front().payID.empty());
    EXPECT_EQ(last->back().payID, "29");
    // Keys count from 1, so the goods under "12" stand at index 11.
    EXPECT_EQ(last->back().rewardItems[11], RewardItem("gems", 7));
    RemoteConfig::Offer("level_home_four", R"({"type": "gems", "value": 500})");
    EXPECT_EQ(PremiumLands::PremiumLand4ShowPrice(), "500");
}
} // namespace
