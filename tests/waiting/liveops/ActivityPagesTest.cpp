/*
 * Works two activities through their developer pages and checks that the buttons change the same
 * state that the game reads.
 */
#include "waiting/liveops/ActivityPages.h"
#include "liveops/activities/ActivitySystem.h"
#include "play/driver/GamePlay.h"
#include "ui/DevPages.h"
#include "waiting/liveops/Activity_SignIn.h"
#include "waiting/liveops/Activity_TaskPass.h"

namespace {
TEST(ActivityPages, DoWhatAPanelWould) {
    GamePlay play;
    play.Boot();
    AddActivityPages();
    Activity_SignIn& calendar = Activity_SignIn::Instance();
    calendar.InitActivity(R"({"sign_in_type": 2, "daily_cycle": 7, "daily_rewards": {"9": {"name": "gems", "num": 1},
        "x": 5, "2": {"name": "gems", "num": 1}}, "cumulative_cycle": 7,
        "cumulative_reward": {"1": {"name": "gems", "num": 5}}})");
    // Of the three daily entries only "2" is kept: "9" lies beyond the cycle of seven days and "x"
    // is no day number.
    EXPECT_EQ(calendar.ActivityConfig().DailyRewards.size(), 1u) << "the cycle has no ninth day";
    DevPages::Open("SignIn");
    play.Wait(1);
    play.Type("UIPanel_DevPages/input_Number", "1");
    play.Tap("UIPanel_DevPages/btn_Today");
    // One sign-in makes the total one day, enough for the cumulative reward of day 1.
    EXPECT_TRUE(calendar.HasSignedInToday() && calendar.CanCollcetCumulativeRewardAtDay(1));
    play.Tap("UIPanel_DevPages/btn_Total");
    // Once collected, that reward cannot be taken again.
    EXPECT_FALSE(calendar.CanCollcetCumulativeRewardAtDay(1));
    DevPages::Open("TaskPass");
    play.Wait(1);
    play.Tap("UIPanel_DevPages/btn_Buy");
    EXPECT_TRUE(Activity_TaskPass::Instance().IsPay());
}
} // namespace
