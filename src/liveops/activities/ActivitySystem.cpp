#include "liveops/activities/ActivitySystem.h"
#include "bridge/CloudDocument.h"
#include "bridge/TarvoSdkBase.h"
#include "engine/Moments.h"
#include "engine/Time.h"
#include "foundation/SceneAttachment.h"
#include "foundation/TimerSystem.h"
#include "liveops/RemoteConfigSystem.h"
#include "persistence/Prefs.h"

namespace {
constexpr const char *Collection = "activities", *Awaited = "activities_awaited";
}

// Each second: none of them needs a timer of its own.
void ActivitySystem::Refresh() {
    if (!TimerService::IsKnown()) return;
    if (SaveUtils::HasKey(Awaited)) return DownloadProgress();
    for (const auto& [key, entry] : activities) {
        using enum ActivityModuleState;
        ActivityBase& activity = entry.instance();
        if (activity.InitState() == None || activity.InitState() == NeedRefresh ||
            activity.IsOutdated(TimerService::UtcNow()))
            activity.InitActivity(RemoteConfigSystem::GetRemoteConfig_String(key));
    }
}

void ActivitySystem::UploadProgress() {
    if (SaveUtils::HasKey(Awaited)) return; // what lies there is better
    Json progress{Json::Object()};
    for (const auto& [key, entry] : activities)
        if (!entry.cloudDataKey.empty()) progress.Set(entry.cloudDataKey, entry.instance().GetCloudData());
    CloudDocument::Change(Collection, progress);
}
void ActivitySystem::AwaitProgress() {
    SaveUtils::SetBool(Awaited, true);
}
// He is signed in a moment after the start, if there is a network. What can't be read in some minutes never will be.
void ActivitySystem::DownloadProgress() {
    constexpr double interval = 60;
    constexpr int most = 5;
    if (TarvoSdk::Instance().GetFirebaseUserId().empty() || Time::UnscaledNow() < nextDownload) return;
    nextDownload = Time::UnscaledNow() + interval;
    const auto take = [](const Json& progress) {
        for (const auto& [key, entry] : activities)
            if (const Json& copy = progress[entry.cloudDataKey]; copy.IsObject()) entry.instance().SetCloudData(copy);
        SaveUtils::DeleteKey(Awaited);
        Instance().Refresh();
    };
    if (downloads++ == most) return take({});
    CloudDocument::Read(Collection).Then(SceneAttachment::Instance(), take);
}

void ActivitySystem::Install() {
    Moments::Enter("load", "player data", [] {
        TimerSystem::Instance().OnUpdatePerSecond.Connect([] { Instance().Refresh(); });
        RemoteConfigSystem::OnRefresh->Connect([] {
            for (const auto& [key, entry] : activities) entry.instance().SetNeedRefresh();
            Instance().Refresh();
        });
        Instance().Refresh();
    });
}
