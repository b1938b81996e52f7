/*
 * Ties the run to the device's services: errors and warnings are reported to the sdk, and pause
 * and resume are passed on to it. The listeners for the cloud are connected before the sdk's own
 * start is set going, so they are in place for whatever it brings.
 */
#include "bridge/Install.h"
#include "bridge/CloudDocument.h"
#include "bridge/CloudFunctions.h"
#include "bridge/LogUtils.h"
#include "bridge/QZAnalyticsHelper.h"
#include "bridge/SnapMessageSystem.h"
#include "bridge/UPushNotification.h"
#include "engine/Moments.h"
#include "engine/Warnings.h"

void InstallBridge() {
    TarvoSdk& sdk = TarvoSdk::Instance();
    GameRun& run = GameRun::Current();
    run.errors.onNew = [&run, &sdk](std::string_view text, std::string_view thrown) {
        // When LogUtils holds a text that it tells the sdk itself, that one goes out in place of
        // the general message, without the player's id added here.
        if (!LogUtils::ToldToSDK().empty()) return sdk.LogError(LogUtils::ToldToSDK());
        const std::string message = std::string(text) + " uid:" + run.errors.who;
        sdk.LogError(thrown.empty() ? "[Error message]:" + message
                                    : "message:" + message + " e:" + std::string(thrown));
    };
    Warnings& warnings = Warnings::Instance();
    warnings.onNew = [&sdk](std::string_view text) { sdk.LogError("[Warning message]:" + std::string(text)); };
    // The reports are unhooked before the sdk is stopped, so an error during its end isn't sent to
    // a service that is shutting down.
    run.AtEnd([&run, &sdk, &warnings] {
        run.errors.onNew = {};
        warnings.onNew = {};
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
