#include "bridge/TarvoSdkListener.h"
#include "engine/Time.h"
#include "foundation/Clock.h"
#include "QuietRun.h"

namespace {
// Services that never say that they are ready.
struct Deaf : NativeBridge {
    std::string& called;
    explicit Deaf(std::string& called) : called(called) {}
    Json Call(const std::string& operation, const Json::List&) override {
        called += operation + " ";
        Send("onShareSuccess", operation);
        throw std::runtime_error("no such service");
    }
};

TEST(TarvoSdk, TheGameStartsWithoutServices) {
    QuietRun run;
    GivenTime time;
    Clock::Use(time);
    TarvoSdk& sdk = TarvoSdk::Instance();
    std::string called, heard;
    TarvoSdkListener::OnShareSuccess->Connect([&](const std::string& text) { heard += text + " "; });
    sdk.Use(std::make_unique<Deaf>(called));

    struct Host : Living {
    } host;
    const Ref<RunningRoutine> starting = Routines::Instance().Start(host, sdk.InitAsync());
    Routines::Instance().Start(host, sdk.InitAsync()); // the second one has nothing to do
    double waited = 0;
    for (; starting && waited < 20; waited += Time::Step) {
        if (waited > 5 && waited < 5.01) time.SetDevice(DateTime(2031, 1, 1)); // the player's clock has no say
        time.Pass(Time::Step);
        Scene::Instance().Frame();
    }
    EXPECT_NEAR(waited, 10.5, 0.1);
    EXPECT_TRUE(sdk.IsReady());
    EXPECT_EQ(called, "onCreate onStart ");
    EXPECT_EQ(heard, called);

    // What they can't answer reads as if it weren't there, and their messages never come inside of the call.
    heard.clear();
    EXPECT_EQ(sdk.GetConfig(TarvoSdk::Config::Version), "_");
    EXPECT_EQ(sdk.GetPaymentData(1), "{}");
    EXPECT_EQ(sdk.GetRemoteConfigInt("a"), 0);
    EXPECT_FALSE(sdk.HasRewardAd());
    EXPECT_EQ(heard, "");

    called.clear();
    sdk.HideProgressBar(); // nothing is shown
    sdk.ShowProgressBar();
    sdk.HideProgressBar();
    sdk.HideProgressBar();
    EXPECT_EQ(called, "showProgressBar hideProgressBar ");
}
} // namespace
