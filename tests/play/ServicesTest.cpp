#include "bridge/TarvoSdkListener.h"
#include "engine/Files.h"
#include "engine/RunSettings.h"
#include "foundation/Game.h"
#include "game/GameLoop.h"
#include "play/driver/GamePlay.h"

namespace {
// A film covers the game: nothing behind it moves or is touched, until the player has chosen.
TEST(Services, TheGameWaitsBehindAFilm) {
    GamePlay play;
    play.Service("ads", "ask");
    play.Boot();
    std::string heard;
    TarvoSdkListener::OnMessage->Connect([&](const std::string& name, const std::string&) {
        if (!name.starts_with("onFirestore")) heard += name + " "; // the cloud goes on
    });
    TarvoSdk::Instance().ShowRewardAd("Shop", 3);
    play.Wait(1);
    EXPECT_TRUE(Game::IsSimulationPaused());
    EXPECT_THROW(play.Tap("Service/btn_0"), std::runtime_error); // it has just begun
    play.Wait(3);
    EXPECT_EQ(heard, "onAdShow ");
    play.Tap("Service/btn_0");
    play.Frames(2);
    EXPECT_EQ(heard, "onAdShow onReceiveReward adDidClose onAdLoaded ");
    EXPECT_FALSE(Game::IsSimulationPaused());
}

// Two questions at once: the front one has the back key, and what is on its way hides neither.
TEST(Services, TheFrontQuestionIsAnsweredFirst) {
    GamePlay play;
    for (const char* service : {"ads", "payments"}) play.Service(service, "ask");
    play.Boot();
    std::string heard;
    TarvoSdkListener::OnMessage->Connect([&](const std::string& name, const std::string&) { heard += name + " "; });
    TarvoSdk::Instance().ShowRewardAd("Shop", 3);
    TarvoSdk::Instance().PayWithPayload2(1, "Gems1", "");
    TarvoSdk::Instance().ShowProgressBar();
    play.Wait(4);
    heard.clear();
    play.Press(Input::Key::Back);
    EXPECT_EQ(heard, "onPaymentCanceled ");
    play.Press(Input::Key::Back);
    EXPECT_THAT(heard, testing::HasSubstr("adDidClose"));
    TarvoSdk::Instance().PayWithPayload2(1, "Gems1", "");
    play.Frames(2);
    play.Tap("Service/btn_0");
    play.Frames(2);
    EXPECT_THAT(heard, testing::HasSubstr("onPaymentSuccess"));
}

TEST(Services, RemindersAreThereOnlyWhileThePlayerIsAway) {
    GamePlay play;
    play.Boot();
    play.Set("level", "7"); // each day has its tasks
    play.Set("Energy", "10");
    const auto notices = [] {
        std::string keys;
        const Json memory = Files::ReadJson(RunSettings::Instance().profile / "services.json");
        for (const Json& one : memory["notices"].Items()) keys += one["key"].ToText() + " ";
        return keys;
    };
    GameLoop::OnApplicationPause(true);
    EXPECT_EQ(notices(), "5_cb 4_energy 2_daily_goal ");
    GameLoop::OnApplicationPause(false);
    EXPECT_EQ(notices(), "");
    GameLoop::RunShutdownTasks();
    EXPECT_EQ(notices(), "5_cb 4_energy 2_daily_goal ");
    play.Kill();
    EXPECT_EQ(notices(), "");
}
} // namespace
