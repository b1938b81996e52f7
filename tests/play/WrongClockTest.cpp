#include "bridge/LocalStore.h"
#include "events/passes/BattlePassActivity.h"
#include "events/passes/ScoreFindTreasureActivity.h"
#include "events/QZEventManager.h"
#include "FreshFolder.h"
#include "game/GameLoop.h"
#include "objects/Worker.h"
#include "persistence/Commit.h"
#include "play/driver/GamePlay.h"
#include "purchases/InfinityEnergySystem.h"
#include "purchases/shop/ShopSaveUnit.h"

namespace {
constexpr double Hour = 3600, Day = 24 * Hour;

// A garden in which the player has bought and won whatever runs by time, on a day on which all of it goes on.
class WrongClock : public testing::Test {
protected:
    static void SetUpTestSuite() {
        GamePlay play("home", 1, garden->path);
        play.BeginOn(DateTime(2026, 4, 1, 12));
        play.StartDevice();
        play.Boot();
        for (const char* service : {"ads", "payments"}) play.Service(service, "succeed");
        play.Set("level", "12");
        play.Wait(5);
        play.StayAway(24 * 6);
        play.StartDevice();
        play.Restart();
        play.Wait(15); // until the cloud has told what goes on
        for (const char* pack : {"dailypass", "battlepass"}) play.Set("buy", pack);
        ShopSaveUnit::CollectToday();
        Worker::AddExtraWorkersHasName(7);
        InfinityEnergySystem::AddInfinityTime(3 * int(Hour));
        play.Set("pass", "7");
        play.Set("score", "300");
        play.Set("piggybank", "1500");
        for (const char* gift : {"SN_A8,1", "eventtoken,500", "eventtokennpc,500"}) play.Set("give", gift);
        Settle(play);
        play.Restart();
        Settle(play);
        EXPECT_TRUE(ShopSaveUnit::HasDailyPass() && Worker::HasExtraWorker() && InfinityEnergySystem::IsInInfinity());
        EXPECT_TRUE(BattlePassActivity::Instance().track.hasPass);
        EXPECT_EQ(ScoreFindTreasureActivity::Instance().Points(), 300);
        for (const auto* event : {QZEventManager::GetCurrentEvent(), QZEventManager::GetCurrentNpcEvent()})
            EXPECT_TRUE(event && QZEventManager::GetEventSaveData(*event).progress == 500);
        GameLoop::OnApplicationPause(true); // he leaves
        ended = Clock::UtcNow();
    }
    static void TearDownTestSuite() { garden.reset(); }
    static void Settle(GamePlay& play) {
        play.Wait(5);
        play.ClosePanels();
        Commit();
    }
    static const std::filesystem::path& CopyTo(const FreshFolder& copy) {
        std::filesystem::copy(garden->path, copy.path, std::filesystem::copy_options::recursive);
        return copy.path;
    }
    static void ComeBackAfter(double seconds, GamePlay& play, double wrong = 0) {
        play.StartDevice();
        play.BeginOn(ended + seconds);
        play.MoveClock(wrong);
        play.Boot();
    }
    inline static std::optional<FreshFolder> garden{std::in_place};
    inline static DateTime ended;
};

// It may have been off for a night before, and that isn't taken for the mistake.
TEST_F(WrongClock, EndsNoEndlessEnergyAfterANight) {
    const FreshFolder copy;
    GamePlay play("home", 1, CopyTo(copy));
    ComeBackAfter(20 * Hour, play);
    InfinityEnergySystem::AddInfinityTime(3 * int(Hour));
    for (const double moved : {-13 * Hour, 13 * Hour, 13 * Hour, -13 * Hour}) {
        play.MoveClock(moved);
        play.StartDevice();
        play.Restart();
    }
    EXPECT_NEAR(InfinityEnergySystem::GetInfinityTimeLeft(), 3 * Hour, 300);
}

// That looks as if he had been away, until it is put right.
TEST_F(WrongClock, TakesNoPaidDaysWhenItWasSomeDaysAhead) {
    const FreshFolder copy;
    GamePlay play("home", 1, CopyTo(copy));
    ComeBackAfter(0, play, 3 * Day);
    for (int day = 0; day < 3; ++day) {
        ShopSaveUnit::CollectToday();
        play.StartDevice();
        play.StayAway(22);
    }
    play.MoveClock(-3 * Day);
    play.StartDevice();
    play.Restart();
    EXPECT_NEAR(TimerService::RemoteLocalTimeDelta(), 0, 1);
    EXPECT_NEAR(Worker::ExWorkerTime() - ended, 7 * Day, Hour);
    const DailyPass& basket = *ShopSaveUnit::Pass();
    EXPECT_EQ(basket.DaysCollected + basket.DaysLeft(), 30);
}

// He says that it is wrong, buys, and was away for two weeks after all: that was before.
TEST_F(WrongClock, EndsNothingThatWasBoughtBeforeItWasPutRight) {
    for (const bool isWhilePlaying : {true, false}) {
        const FreshFolder copy;
        GamePlay play("home", 1, CopyTo(copy));
        play.whenAsked = [](GamePlay& game, const std::string& panel) { game.Tap(panel + "/btn_No"); };
        ComeBackAfter(14 * Day, play);
        EXPECT_NEAR(TimerService::UtcNow() - ended, 0, Hour);
        Worker::AddExtraWorkersHasName(7);
        const double hired = Worker::ExWorkerTime() - TimerService::UtcNow();
        Settle(play);
        play.ServeTime();
        isWhilePlaying ? play.Wait(62) : play.Restart();
        EXPECT_NEAR(TimerService::UtcNow() - ended, 14 * Day, Hour);
        for (int i = 0; i < 2; ++i) {
            EXPECT_NEAR(Worker::ExWorkerTime() - TimerService::UtcNow(), hired, Hour) << isWhilePlaying;
            play.Restart();
        }
    }
}

// His device had forgotten the time, so nobody asked him. He sets it while he plays, and says so at the next start.
TEST_F(WrongClock, EndsNothingThatWasBoughtBeforeHeSetIt) {
    const FreshFolder copy;
    GamePlay play("home", 1, CopyTo(copy));
    constexpr double forgotten = 5 * 365 * Day;
    ComeBackAfter(14 * Day, play, -forgotten);
    Worker::AddExtraWorkersHasName(7);
    const double hired = Worker::ExWorkerTime() - TimerService::UtcNow();
    play.MoveClock(forgotten);
    play.Wait(62);
    play.Restart();
    EXPECT_NEAR(TimerService::UtcNow() - ended, 14 * Day, Hour);
    EXPECT_NEAR(Worker::ExWorkerTime() - TimerService::UtcNow(), hired, Hour);
}

// Somebody has set it back by years while the device runs. It is no question that this is wrong.
TEST_F(WrongClock, IsNothingToAskAboutBeforeTheGardenBegan) {
    const FreshFolder copy;
    GamePlay play("home", 1, CopyTo(copy));
    play.whenAsked = [](GamePlay&, const std::string& panel) { ADD_FAILURE() << panel; };
    ComeBackAfter(0, play);
    for (const double moved : {-5 * 365 * Day, 5 * 365 * Day}) {
        play.MoveClock(moved);
        play.Restart();
        EXPECT_NEAR(TimerService::UtcNow() - ended, 0, Hour);
    }
}

// While he is asked he sees that it is wrong, and sets it.
TEST_F(WrongClock, AsksForTheDayThatItShowsNow) {
    const FreshFolder copy;
    GamePlay play("home", 1, CopyTo(copy));
    play.whenAsked = [](GamePlay& game, const std::string& panel) {
        EXPECT_NE(game.Says(panel + "/label_DescUp").find("2027"), std::string::npos);
        game.MoveClock(-365 * Day);
        GameLoop::OnApplicationPause(false);
        EXPECT_NE(game.Says(panel + "/label_DescUp").find("2026"), std::string::npos);
        game.Tap(panel + "/btn_Yes");
    };
    ComeBackAfter(14 * Day, play, 365 * Day);
    EXPECT_NEAR(TimerService::UtcNow() - ended, 14 * Day, Hour);
}

// He takes it for right, though it is years ahead, and finds out later. One that shows a time before the garden began
// is nothing to ask about.
TEST_F(WrongClock, EndsNothingBecauseHeBelievedIt) {
    for (const double years : {-5, 5}) {
        const FreshFolder copy;
        GamePlay play("home", 1, CopyTo(copy));
        ComeBackAfter(years * 365 * Day, play);
        EXPECT_NEAR(TimerService::UtcNow() - ended, std::max(0., years) * 365 * Day, Hour);
        Settle(play);
        play.StartDevice();
        play.BeginOn(ended);
        play.Restart();
        EXPECT_NEAR(TimerService::UtcNow() - ended, 0, Hour);
        const DailyPass& basket = *ShopSaveUnit::Pass();
        EXPECT_EQ(basket.DaysCollected + basket.DaysLeft(), 30) << years;
        EXPECT_NEAR(Worker::ExWorkerTime() - ended, 7 * Day, Hour) << years;
    }
}

TEST_F(WrongClock, TakesNothingAwayAndGivesNothing) {
    const auto savedAfter = [&](double wrong, int days) {
        const FreshFolder copy;
        GamePlay play("home", 1, CopyTo(copy));
        ComeBackAfter(0, play, wrong);
        Settle(play);
        for (int day = 0; day < days; ++day) {
            play.StartDevice();
            play.StayAway(24);
            Settle(play);
        }
        play.MoveClock(-wrong);
        play.StartDevice();
        play.Restart();
        Settle(play);
        if (days == 0) EXPECT_NEAR(InfinityEnergySystem::GetInfinityTimeLeft(), 3 * Hour, 300) << wrong / Day;
        const DailyPass& basket = *ShopSaveUnit::Pass();
        StoredValues saved = LocalStore::Instance().All();
        saved["days of the basket"] = std::to_string(basket.DaysLeft()) + " " + std::to_string(basket.DaysCollected);
        return saved;
    };
    // Who is asked what day it is plays a moment later: that moves what shows itself, and the seconds of the shop.
    const auto isTheTime = [](const std::string& key) {
        static const std::set<std::string> keys{"player_data.time_seen", "player_data.adshop", "player_data.mk_shop",
                                                "ResumePromotion_LastPause"};
        return key.starts_with("local_cache.device_") || key.ends_with("_shown") || keys.contains(key);
    };
    // A clock may be some hours ahead because he was away: then that is what comes by itself.
    const auto isOfTheDay = [](const std::string& key) {
        static const std::set<std::string> keys{
            "enery_time", "event_energy_time", "event_npc_energy_time",      "mk_dailytask", "mk_energy",
            "popups",     "time_put_right",    "ScorePass_LastOpenPanelTime"};
        return keys.contains(key.substr(key.find('.') + 1));
    };
    // The second in which a neighbour's event begins follows the cloud's answers.
    const auto isSame = [](const std::string& key, const StoredValue& one, const StoredValue& other) {
        const auto *time = std::get_if<std::int64_t>(&one), *second = std::get_if<std::int64_t>(&other);
        return one == other || (key.ends_with("_energy_time") && time && second && std::abs(*time - *second) <= 1);
    };
    const auto compare = [&](int days, std::initializer_list<double> clocks) {
        const StoredValues right = savedAfter(0, days);
        for (const double wrong : clocks) {
            SCOPED_TRACE(std::to_string(wrong / Day) + " days, for " + std::to_string(days));
            const StoredValues now = savedAfter(wrong, days);
            for (const auto& [some, others] : {std::pair(&now, &right), {&right, &now}})
                for (const auto& [key, value] : *some)
                    if (!isTheTime(key) && !(wrong == 13 * Hour && isOfTheDay(key)))
                        EXPECT_TRUE(others->contains(key) && isSame(key, others->at(key), value)) << key;
        }
    };
    compare(0, {-300 * Day, -30 * Day, -13 * Hour, 13 * Hour, 30 * Day, 300 * Day});
    compare(3, {-300 * Day, -30 * Day, 30 * Day, 300 * Day});
}
} // namespace
