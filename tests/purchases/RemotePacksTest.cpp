#include "purchases/offers/RemotePacks.h"
#include "engine/Json.h"
#include "QuietRun.h"

namespace {
TEST(RemotePacks, AreWhatTheServerSays) {
    const QuietRun run;
    const auto pack = RemotePacks::Read("first", Json::Parse(R"({"payID": "28", "price": "1.99",
        "items": [{"a": "energy,1100", "b": "coins,0"}, {"a": "gems,9"}]})"));
    EXPECT_EQ(pack.SaveID + pack.OrvelID, "first28");
    EXPECT_FLOAT_EQ(pack.Cost, 1.99f);
    EXPECT_EQ(pack.BundleItems, std::vector<RewardItem>({{"energy", 1100}})) << "of several lists the first one counts";
    EXPECT_LT(RemotePacks::Read("none", Json::Parse(R"({"payID": "x", "items": "?"})")).PayID(), 1);
}
} // namespace
