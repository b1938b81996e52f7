#include "bridge/Install.h"
#include "bridge/CloudDocument.h"
#include "bridge/CloudFunctions.h"
#include "bridge/QZAnalyticsHelper.h"
#include "bridge/SnapMessageSystem.h"
#include "bridge/UPushNotification.h"
#include "engine/Moments.h"

void InstallBridge() {
    TarvoSdk& sdk = TarvoSdk::Instance();
    GameRun& run = GameRun::Current();
    run.errors.onNew = [&run, &sdk](std::string_view text, std::string_view thrown) {
        const std::string message = std::string(text) + " uid:" + run.errors.who;
        sdk.LogError(thrown.empty() ? "[Error message]:" + message
                                    : "message:" + message + " e:" + std::string(thrown));
    };
    run.AtEnd([&run, &sdk] {
        run.errors.onNew = {};
        sdk.OnStop();
        sdk.OnDestroy();
    });
    CloudFunctions::Install();
    CloudDocument::Install();
    SnapMessageSystem::Install();
    Moments::Enter("pause", "analytics", QZAnalyticsHelper::commitCoreAction);
    Moments::Enter("area entry", "analytics", QZAnalyticsHelper::commitCoreAction);
    Moments::Enter("pause", "reminders", UPushNotification::Leave);
    Moments::Enter("pause", "services", [&sdk] { sdk.OnPause(); });
    Moments::Enter("resume", "services", [&sdk] { sdk.OnResume(); });
    Moments::Enter("resume", "reminders", UPushNotification::Return);
    Routines::Instance().Start(sdk, sdk.InitAsync());
}
