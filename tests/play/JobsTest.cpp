#include "bridge/UPushNotification.h"
#include "definitions/Currencies.h"
#include "objects/TimedJob.h"
#include "play/driver/GamePlay.h"
#include "ui/UIManager.h"

namespace {
struct Jobs : testing::Test {
    GamePlay play;
    Jobs() { play.Boot(); }
    static int Gems() { return Currencies::GetCurrencyAmount(CurrencyID::Premium); }
};

TEST_F(Jobs, EndByAClockThatNobodySets) {
    int meals = 0;
    TimedJob cooking("kitchen", {}, [&] { ++meals; });
    EXPECT_TRUE(cooking.Begin(100));
    play.MoveClock(86400);
    play.Wait(50);
    EXPECT_EQ(cooking.SecondsLeft(), 50);
    play.MoveClock(-3 * 86400);
    play.Wait(49);
    EXPECT_EQ(meals, 0);
    play.Wait(1.1f);
    EXPECT_EQ(meals, 1);

    // What was saved while the clock stood years ahead takes as long as a new one, no longer.
    const std::uint64_t now = std::uint64_t(TimedJob::Now().UnixSeconds());
    cooking.Resume(now + 1'000'000'000, 100);
    EXPECT_EQ(cooking.SecondsLeft(), 100);
    // What ended while the game was closed is there at once, and once only.
    cooking.Resume(now - 5, 100);
    play.Frames(3);
    EXPECT_EQ(meals, 2);
    cooking.Resume(0, 100);
    play.Frames(3);
    EXPECT_EQ(meals, 2);
}

TEST_F(Jobs, AreSkippedAtAPriceThatFallsWithTheTime) {
    int meals = 0;
    TimedJob cooking("kitchen", {.mayStop = true}, [&] { ++meals; });
    cooking.Begin(3600);
    EXPECT_EQ(cooking.SkipPrice(), PrefabItem("Gems", 41));
    cooking.Shorten(3600 - 180);
    EXPECT_EQ(cooking.SkipPrice(), PrefabItem("Gems", 3));
    EXPECT_EQ(cooking.ShownSeconds(), 3600);
    play.Set("Gems", "2");
    cooking.Tapped();
    play.Wait(2.5f);
    EXPECT_EQ(cooking.ShownSeconds(), cooking.SecondsLeft()) << "the clock has run down";
    play.Tap("UIPanel_JumpTimePopup/btn_Func");
    play.Wait(1);
    EXPECT_EQ(meals, 0) << "too few gems";
    UIManager::CloseAllUI();
    play.Wait(1);
    play.Set("Gems", "20");
    cooking.Tapped();
    play.Wait(1);
    play.Tap("UIPanel_JumpTimePopup/btn_Func");
    play.Wait(1);
    EXPECT_EQ(meals, 1);
    EXPECT_EQ(Gems(), 17);
    EXPECT_FALSE(UIManager::HasUI());

    cooking.Begin(31);
    cooking.Tapped();
    play.Wait(1.5f);
    EXPECT_EQ(play.Says("UIPanel_JumpTimePopup/btn_Func"), "Free");
    UIManager::CloseAllUI();
    cooking.Tapped();
    EXPECT_EQ(meals, 2);
    EXPECT_EQ(Gems(), 17);
}
} // namespace
