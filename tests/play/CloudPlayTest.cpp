#include "bridge/CloudDocument.h"
#include "bridge/local/CloudFolder.h"
#include "bridge/TarvoSdkListener.h"
#include "cloud/RestoreUtils.h"
#include "definitions/Remote.h"
#include "foundation/TimerSystem.h"
#include "persistence/DayCounter.h"
#include "play/driver/GamePlay.h"
#include "purchases/InfinityEnergySystem.h"
#include "QuietRun.h"

namespace {
constexpr double Day = 86400;

int SkipGems() {
    return GameNetConfig::Least("skip_clock_gems", 10);
}

TEST(CloudPlay, SwitchesReachTheGameAlsoWithoutANetwork) {
    GamePlay play;
    play.Boot();
    play.Wait(2);
    EXPECT_FALSE(RestoreUtils::FirestoreID().empty()) << "each start signs him in";
    EXPECT_EQ(SkipGems(), 15);
    CloudFolder::Write("configs_buff/game_net_config", Json::Object{{"skip_clock_gems", 20}});
    play.Wait(610);
    EXPECT_EQ(SkipGems(), 20) << "it changed while the game runs";

    play.Service("offline", "true");
    play.Kill();
    play.Wait(5);
    EXPECT_EQ(SkipGems(), 20);
    EXPECT_TRUE(RestoreUtils::FirestoreID().empty());
    CloudFolder::Write("configs_buff/game_net_config", Json::Object{{"skip_clock_gems", 25}});
    play.Service("offline", "false");
    play.Wait(5);
    EXPECT_EQ(SkipGems(), 25) << "the network is back";

    ErrorReport& errors = GameRun::Current().errors;
    ASSERT_EQ(errors.Count(), 0);
    const Silence silence;
    for (const char* broken : {"{\"skip_clock_gems\": 1", "[1]", "", "{}"})
        TarvoSdkListener::Receive("onFirestoreReadData", std::string("configs_buff|game_net_config|") + broken);
    EXPECT_EQ(SkipGems(), 25);
    ASSERT_GE(errors.Count(), 1);
    EXPECT_THAT(errors.Entries().front().text, testing::HasSubstr("configs_buff/game_net_config"));
    errors.Clear();
}

TEST(CloudPlay, WhoAsksForADocumentLearnsHowItWent) {
    GamePlay play;
    play.Boot();
    play.Wait(2);
    std::string heard;
    const auto hear = [&](const auto& promise, const std::string& name) {
        promise.Then([&heard, name](const auto&) { heard += name + " "; });
        promise.Catch([&heard, name](const std::string&) { heard += "no " + name + " "; });
    };
    hear(CloudDocument::Write("diary", Json::Object{{"page", 1}, {"notes", Json::Object{{"a.b", 1}}}}), "write");
    hear(CloudDocument::Change("diary", Json::Object{{"page", 2}}), "change");
    const Promise<Json> diary = CloudDocument::Read("diary"), other = CloudDocument::Read("configs_npc", "nothing");
    hear(other, "nothing");
    play.Wait(2);
    EXPECT_EQ(diary.Take().GetInt("page"), 2);
    EXPECT_EQ(diary.Take()["notes"].GetInt("a.b"), 1);
    EXPECT_THAT(heard, testing::AllOf(testing::HasSubstr("write "), testing::HasSubstr("change "),
                                      testing::HasSubstr("no nothing ")));

    heard.clear();
    play.Service("cloud", "hold");
    hear(CloudDocument::Write("diary", Json::Object{{"page", 3}}), "write");
    play.Wait(29);
    EXPECT_EQ(heard, "");
    play.Wait(2);
    EXPECT_EQ(heard, "no write ");
    play.Service("cloud", "fail");
    hear(CloudDocument::Read("diary"), "read");
    play.Wait(1);
    EXPECT_EQ(heard, "no write no read ");
}

// ---- The time

// What the device's clock shows may be wrong when it starts, and is put right then. Nobody gains time by setting it.
TEST(GameTime, IsMovedByNobody) {
    GamePlay play;
    play.StartDevice();
    play.Boot();
    play.Wait(1);
    const DateTime began = TimerService::UtcNow();
    const auto passed = [&] { return std::round((TimerService::UtcNow() - began) / Day); };
    const auto set = [&](double days) {
        play.MoveClock(days * Day);
        play.Restart();
    };
    for (const double days : {3., -3.5, 0.5}) {
        set(days);
        EXPECT_EQ(passed(), 0) << days;
    }
    const DayCounter gift{"gift"};
    EXPECT_TRUE(gift.Once());
    EXPECT_FALSE(gift.Once());

    play.StartDevice(); // with an empty battery
    set(-400);
    EXPECT_EQ(passed(), -400);
    set(401);
    EXPECT_EQ(passed(), 1) << "it was surely wrong";
    EXPECT_EQ(gift.Count(), 0) << "a new day";
    set(1);
    EXPECT_EQ(passed(), 1) << "once";

    play.StartDevice();
    set(400);
    InfinityEnergySystem::AddInfinityTime(600);
    set(-400);
    EXPECT_EQ(passed(), 2);
    EXPECT_LE(InfinityEnergySystem::GetInfinityTimeLeft(), 600);
    EXPECT_TRUE(InfinityEnergySystem::IsInInfinity());

    const std::int64_t server = (began + 5 * Day).UnixMilliseconds();
    TarvoSdkListener::Receive("onCloudFunctionResult", "date|{\"value\": " + std::to_string(server) + "}");
    EXPECT_EQ(passed(), 5) << "a server knows better";
    play.Restart();
    EXPECT_EQ(passed(), 5);
}
} // namespace
