/*
 * Checks what the game remembers of a player's spending and what follows from it: the payment
 * history for analytics, the totals by day, the player's layer, the packs offered to that layer
 * and the stored figures. The first two tests play a booted game and move its clock between
 * purchases, with restarts so that the answers come from the save. The last one needs no played
 * game and writes and reads an InnerMetrics directly.
 */
#include "bridge/QZAnalyticsHelper.h"
#include "persistence/Stream.h"
#include "play/driver/GamePlay.h"
#include "purchases/InnerMetrics.h"
#include "purchases/ShopSaveManager.h"
#include "purchases/UserDayAction.h"
#include "purchases/UserLayer.h"
#include "QuietRun.h"

namespace {
constexpr double Day = 86400;

// What is told of a player who bought for 5 dollars, 6 days later for 1 and 1, and 4 days after that for 20.
TEST(Spending, IsKnownDayByDay) {
    GamePlay play;
    play.Boot();
    const auto buy = [&](const char* pack) {
        play.Set("buy", pack);
        play.Wait(1);
    };
    // Joins the values in their given order, so a changed order fails as well as a changed figure.
    const auto history = [] {
        std::string text;
        for (const auto& [name, value] : QZAnalyticsHelper::Payments().history) text += value + " ";
        return text;
    };
    EXPECT_EQ(history(), "0 0 0 0 0 0 0 9999 ");
    EXPECT_EQ(UserLayer::GetUserLayer(), 1);
    buy("Gems2");
    EXPECT_EQ(history(), "0 0 0 0 0 0 0 0 ");
    EXPECT_EQ(UserLayer::GetUserLayer(), 101);
    play.Sleep(6 * Day);
    buy("Gems1");
    buy("Gems1");
    play.MoveClock(4 * Day);
    play.Restart();
    // The 1.98 is two purchases of 0.99, and the final 4 is the number of days since the last
    // purchase. Before any purchase that place holds 9999, and on the day of one 0.
    EXPECT_EQ(history(), "1 1 4.99 1 1 2 1.98 4 ");
    const UserDayAction& days = UserDayAction::Instance();
    // Today is the first day of the span, so purchases of 4 days ago are outside 4 and inside 5.
    // The result is the highest total of a single day, not the sum: over 11 days it is 4.99 and
    // not 6.97.
    EXPECT_FLOAT_EQ(days.GetTotalPrice(4), 0);
    EXPECT_FLOAT_EQ(days.GetTotalPrice(5), 1.98f);
    EXPECT_FLOAT_EQ(days.GetTotalPrice(11), 4.99f);
    buy("Gems4");
    EXPECT_FLOAT_EQ(days.GetTotalPrice(11), 19.99f);
    EXPECT_FLOAT_EQ(days.GetMaxTotalPrice(), 19.99f);
    EXPECT_FLOAT_EQ(days.CalcTotalPurchase(), 4.99f + 1.98f + 19.99f);
    const auto& pack = *PremiumCurrencyPackDefinition::GetPackBySaveID("Gems4");
    EXPECT_TRUE(ShopSaveManager::Instance().HardCoinEverPurchased(pack));
    EXPECT_EQ(DateTime::FromTicks(ShopSaveManager::Instance().GetBuyTime("Gems4")).Date(), TimerService::Today());
    EXPECT_EQ(UserLayer::GetUserLayer(), 101);
    for (int i = 0; i < 2; ++i) buy("Gems5");
    play.Restart();
    EXPECT_EQ(UserLayer::GetUserLayer(), 100);
    EXPECT_TRUE(UserLayer::IsPayUser());
}

// Each day another basket, for some hours, and once.
TEST(Spending, PacksForAKindOfPlayerChangeEachDay) {
    GamePlay play;
    // Two baskets for layer 7, taken in turn on different days, each shown for 3600 seconds.
    play.Service("remote.daily1_7", R"({"payID":"124","price":"0.99","time":3600,"items":[
        {"item_1":"gems,10"},{"item_1":"gems,20","item_2":"CH_NPC,x","item_3":"a,b,c","item_4":"group_none,2"}]})");
    play.Boot();
    const auto basket = [] { return UserLayer::GetDailyPack1(7); };
    const std::string name = "daily1_7";
    // Layer 8 has no pack of its own here and gets the common ones.
    EXPECT_EQ(UserLayer::GetDailyPack1(8)->SaveID, "dailypack");
    const PremiumCurrencyPackDefinition* home = nullptr;
    // The answer is false, yet home is filled in, so the pointer can be used either way.
    EXPECT_FALSE(UserLayer::GetHomePackV2(8, home));
    EXPECT_EQ(home->SaveID, "homepack_new");
    EXPECT_EQ(UserLayer::GetHomePackDiscount(8), "-50%");
    EXPECT_EQ(UserLayer::GetHomePack(8)->SaveID, "Gems2");
    ASSERT_EQ(basket()->SaveID, name);
    EXPECT_EQ(basket()->NumberOfGems, 10);
    EXPECT_TRUE(UserLayer::CanPackShowTodayOrPayToday(name));
    // The payment stays on its way, and still the pack must count as paid today after a restart.
    play.Service("payments", "hold");
    play.Set("buy", name);
    play.Restart();
    play.Wait(2);
    EXPECT_TRUE(UserLayer::IsPayToday(name));
    play.Sleep(3600);
    EXPECT_FALSE(UserLayer::IsShowingTime(name));

    play.MoveClock(3 * Day);
    play.Restart();
    EXPECT_TRUE(UserLayer::CanPackShowTodayOrPayToday(name));
    EXPECT_EQ(basket()->NumberOfGems, 20);
    // The gems went into NumberOfGems. Of the other items just CH_NPC is kept, with 1 in place of
    // its unreadable number; the entry with three parts and the group_none entry are dropped.
    EXPECT_EQ(basket()->BundleItems, (std::vector<BundleItem>{{"CH_NPC", 1, RewardTargetType::Garden}}));
    EXPECT_FALSE(UserLayer::IsShowingTime("homepack_8"));
}

// Byte for byte: the figures of players who come from older versions.
TEST(Spending, FiguresAreKeptAsTheyWere) {
    const QuietRun run;
    InnerMetrics metrics;
    const auto size = [&] {
        QZBinaryWriter writer;
        writer(metrics);
        return writer.Bytes().size();
    };
    // Adds up to 87 bytes, and 96 once a purchase adds its time. A field added, removed or resized
    // shows here before it can spoil older saves.
    constexpr std::size_t whole = 1 + 4 * 4 + 1 + 9 + 9 + 4 + 7 + 1 + 4 + 3 + 4 + 2 + 4 + 4 + 9 + 9;
    EXPECT_EQ(size(), whole);
    metrics.NumPurchasesMade = 1;
    EXPECT_EQ(size(), whole + 9) << "and when that was";
    metrics.GemsSpent = 7;
    metrics.TotalPurchasePrice = 4.99f;
    metrics.NumInterstitialWatched = 3;
    const auto text = GetSaveStream(metrics);
    InnerMetrics read;
    ASSERT_TRUE(text && InitFromStream(read, *text));
    EXPECT_EQ(read.GemsSpent, 7);
    // Compared exactly, since a stored float has to come back unchanged.
    EXPECT_EQ(read.TotalPurchasePrice, 4.99f);
    EXPECT_EQ(read.NumInterstitialWatched, 3);
}
} // namespace
