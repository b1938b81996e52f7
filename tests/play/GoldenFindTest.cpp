/*
 * Checks when the find SSS_A comes, how long it stays and what holds it back from going. Has()
 * earns energy up to an amount and reads from the open panels whether a find came, while Find()
 * looks for one on living land. Time is moved on step by step, so each expectation builds on the
 * hours passed before it.
 */
#include "board/DrawnObject.h"
#include "definitions/Currencies.h"
#include "definitions/EconTypes.h"
#include "foundation/DevTools.h"
#include "objects/ObstacleObject.h"
#include "play/driver/GamePlay.h"

namespace {
struct GoldenFinds : testing::Test {
    GamePlay play;
    GoldenFinds() {
        play.Boot();
        play.Set("fog", "A4");
        play.Wait(3);
        play.ClosePanels();
    }
    static Ref<DrawnObject> Find() {
        for (const Ref<DrawnObject>& one : DrawnObject::GetDefObject("SSS_A"))
            if (one->OnLivingLand()) return one;
        return {};
    }
    // Gives whether one comes.
    bool Has(int energy) {
        // The last point is earned, not set: for 500 it stands at 499 and one is credited. A panel
        // left open from an earlier find would count as a new one, so close it first.
        Currencies::SetCurrencyAmount(CurrencyID::Energy, energy - 1);
        Currencies::Credit(CurrencyID::Energy, 1, true, EnumEconEarnType::DEBUG);
        play.Wait(6);
        return play.Value("panels").find("UIPanel_SSSMine") != std::string::npos;
    }
};

TEST_F(GoldenFinds, ComeOnceADayForHalfAnHour) {
    EXPECT_FALSE(Has(500)) << "without a castle";
    play.Set("AMFake", "27,3");
    play.Wait(1);
    EXPECT_FALSE(Has(499));
    EXPECT_TRUE(Has(500));
    DevTools::Run("nogoldenfind");
    play.Wait(2);
    EXPECT_FALSE(Find()) << "testers don't wait for its end";
    play.ClosePanels();
    DevTools::Run("goldenfind");
    play.Wait(6);
    play.Restart();
    play.Wait(1);
    ASSERT_TRUE(Find());
    EXPECT_TRUE(WidgetRoot::Find("WorldUI_SSSMineTime/lbl_Time"));
    play.ClosePanels();
    EXPECT_FALSE(Has(500)) << "one is there";
    play.Kill();
    EXPECT_TRUE(Find());
    for (const double days : {300., -300.}) {
        play.MoveClock(days * 86400);
        play.StartDevice();
        play.Restart();
        play.Wait(2);
        EXPECT_TRUE(Find()) << "whatever the device's clock shows";
    }
    play.StayAway(0.5f);
    play.Wait(2);
    EXPECT_FALSE(Find());
    play.ClosePanels();
    EXPECT_FALSE(Has(500));
    // With the half hour before, 23.5 hours are over, which is too early; one more makes 24.5.
    play.StayAway(23);
    play.ClosePanels();
    EXPECT_FALSE(Has(500));
    play.StayAway(1);
    play.ClosePanels();
    EXPECT_TRUE(Has(500));
}

// The player has paid for what he began.
TEST_F(GoldenFinds, StayUntilWhatWasBegunThereIsDone) {
    play.Set("AMFake", "27,3");
    play.Wait(1);
    ASSERT_TRUE(Has(500));
    play.ClosePanels();
    play.Set("Worker1", "25,4");
    play.Wait(0.5f);
    play.TapCell(25, 4);
    play.Wait(2);
    ObstacleObject& find = *Find()->Part<ObstacleObject>();
    // Of the 1800 seconds about 8.5 went by in the waits since Has() began. With 1784 more the
    // work starts just before the end, and the next 30 seconds pass it.
    play.Sleep(1799 - 15);
    find.Clear();
    ASSERT_TRUE(find.job.Running());
    play.Sleep(30);
    play.Wait(4);
    ASSERT_TRUE(Find());
    EXPECT_TRUE(find.HasLoot());
    Find()->TriggerTapBehavior();
    play.Wait(3);
    EXPECT_FALSE(Find());
}
} // namespace
