#include "bridge/LocalStore.h"
#include "events/passes/BattlePassActivity.h"
#include "events/passes/ScoreFindTreasureActivity.h"
#include "events/QZEventManager.h"
#include "FreshFolder.h"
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
        ended = Clock::UtcNow();
    }
    static void TearDownTestSuite() { garden.reset(); }
    static void Settle(GamePlay& play) {
        play.Wait(5);
        play.ClosePanels();
        Commit();
    }
    inline static std::optional<FreshFolder> garden{std::in_place};
    inline static DateTime ended;
};

TEST_F(WrongClock, TakesNothingAwayAndGivesNothing) {
    const auto savedAfter = [&](double wrong) {
        const FreshFolder copy;
        std::filesystem::copy(garden->path, copy.path, std::filesystem::copy_options::recursive);
        GamePlay play("home", 1, copy.path);
        play.StartDevice();
        play.BeginOn(ended + 600 + wrong);
        play.Boot();
        Settle(play);
        play.MoveClock(-wrong);
        play.StartDevice();
        play.Restart();
        Settle(play);
        return LocalStore::Instance().All();
    };
    // What comes anew each day, and refills by itself.
    const auto isOfTheDay = [](const std::string& key) {
        static const std::set<std::string> keys{
            "adshop",    "enery_time", "event_energy_time", "event_npc_energy_time",      "mk_dailytask", "mk_energy",
            "mk_market", "popups",     "time_put_right",    "ScorePass_LastOpenPanelTime"};
        return key.ends_with("_shown") || keys.contains(key.substr(key.find('.') + 1));
    };
    const StoredValues right = savedAfter(0);
    for (const double wrong : {-300 * Day, -30 * Day, -13 * Hour, 13 * Hour, 30 * Day, 300 * Day}) {
        SCOPED_TRACE(wrong / Day);
        const StoredValues now = savedAfter(wrong);
        for (const auto& [some, others] : {std::pair(&now, &right), {&right, &now}})
            for (const auto& [key, value] : *some)
                if (!isOfTheDay(key)) EXPECT_TRUE(others->contains(key) && others->at(key) == value) << key;
    }
}
} // namespace
