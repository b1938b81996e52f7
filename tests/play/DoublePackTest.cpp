/*
 * Announces a sale through the remote service and checks when its panel opens: not for a beginner,
 * once a day for others, and no more after the end.
 */
#include "foundation/Clock.h"
#include "play/driver/GamePlay.h"
#include "ui/UIManager.h"

namespace {
std::string SaleOf(double seconds) {
    const DateTime now = Clock::UtcNow();
    return Json(Json::Object{{"black_friday_start_time", (now - 60).ToString()},
                             {"black_friday_end_time", (now + seconds).ToString()}})
        .Write();
}
// Tries ten times for 20 seconds each and closes whatever else has opened, so a false answer takes
// 200 seconds of play.
bool Comes(GamePlay& play) {
    for (int i = 0; i < 10; ++i) { // others greet him, too
        play.Set("peace", "0");
        play.Wait(20);
        if (UIManager::GetUIByPrefabName("UIPanel_DoublePackTip")) return true;
        UIManager::CloseAllUI();
    }
    return false;
}

TEST(DoublePack, IsToldOnceADayUntilItEnds) {
    constexpr double day = 86400;
    GamePlay play;
    play.Boot();
    play.Service("remote.black_friday_time", SaleOf(2 * day));
    play.Restart();
    EXPECT_FALSE(Comes(play)) << "a beginner doesn't know the shop";
    play.Set("level", "5");
    play.Restart();
    ASSERT_TRUE(Comes(play));
    EXPECT_THAT(play.Says("UIPanel_DoublePackTip/countDown_Hour"), testing::AnyOf("46", "47"));
    EXPECT_EQ(play.Says("UIPanel_DoublePackTip/countDown_Second").size(), 2);
    play.Restart();
    EXPECT_FALSE(Comes(play));
    play.StayAway(24);
    ASSERT_TRUE(Comes(play));
    // The 24 hours away and this day make 48, the whole length of the sale.
    play.Sleep(day);
    play.Wait(2);
    EXPECT_FALSE(UIManager::GetUIByPrefabName("UIPanel_DoublePackTip")) << "it is over";
}
} // namespace
