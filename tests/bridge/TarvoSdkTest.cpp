#include "bridge/TarvoSdkBase.h"
#include "engine/Files.h"
#include "engine/RunSettings.h"
#include "persistence/ProfileFolder.h"

namespace {
TEST(TarvoSdk, ThisDeviceKnowsItselfAndKeepsItsLogs) {
    ProfileFolder folder;
    std::string id;
    for (int start = 0; start < 2; ++start) {
        GameRun run;
        RunSettings::Instance().profile = folder.path;
        TarvoSdk& sdk = TarvoSdk::Instance();
        if (start == 0) id = sdk.GetConfig(TarvoSdk::Config::UserID);
        EXPECT_EQ(sdk.GetConfig(TarvoSdk::Config::UserID), id);
        EXPECT_EQ(id.size(), 36u);
        EXPECT_EQ(sdk.GetConfig(TarvoSdk::Config(12)), "_");
        EXPECT_EQ(sdk.GetRemoteConfigString("off_annoymous"), "false");
        EXPECT_EQ(sdk.GetRemoteConfigString("nothing"), "");
        sdk.LogError("one");
        sdk.TrackEvent("enter", "level=3");
    }
    EXPECT_THAT(Files::Read(folder.path / "errors.log"), testing::ContainsRegex("Z one\n.*Z one\n"));
    EXPECT_THAT(Files::Read(folder.path / "analytics.log"), testing::HasSubstr("Z enter level=3\n"));
}

struct Failing : NativeBridge {
    Json Call(const std::string& operation, const Json::List&) override {
        Send({"onHeard", operation});
        throw std::runtime_error("no such service");
    }
};
TEST(TarvoSdk, AFailingServiceReadsAsNone) {
    GameRun run;
    Log::SetSilent(true);
    std::string heard;
    NativeBridge::OnMessage->Connect([&](auto& message) { heard += message.name + "|" + message.text; });
    TarvoSdk::Instance().Use(std::make_unique<Failing>());
    EXPECT_EQ(TarvoSdk::Instance().GetConfig(TarvoSdk::Config::Version), "_");
    EXPECT_EQ(heard, "");
    Scene::Instance().Frame();
    EXPECT_EQ(heard, "onHeard|getConfig");
    EXPECT_EQ(run.errors.Count(), 1);
    Log::SetSilent(false);
}
} // namespace
