/*
 * Drives the registered activities once a second, and at once when the server's texts change.
 * While the mark Awaited lies on the device, none of them is begun or uploaded: the cloud's copy
 * is fetched first and handed to the activities it belongs to, then the mark goes and they begin.
 * Without the mark, an activity is given its text when it hasn't had one, was marked for renewal
 * or is outdated.
 */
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
constexpr const char* Awaited = "activities_awaited";
}

// Each second: none of them needs a timer of its own.
void ActivitySystem::Refresh() {
    if (!TimerService::IsKnown()) return;
    if (SaveUtils::HasKey(Awaited)) return DownloadProgress();
    for (const auto& [key, entry] : activities) {
        using enum ActivityModuleState;
        ActivityBase& activity = entry.instance();
        // One that is Error or Closed isn't tried again here until a new text marks it or it says
        // that it is outdated.
        if (activity.InitState() == None || activity.InitState() == NeedRefresh ||
            activity.IsOutdated(TimerService::UtcNow()))
            activity.InitActivity(RemoteConfigSystem::GetRemoteConfig_String(key));
    }
}

void ActivitySystem::UploadProgress() {
    if (SaveUtils::HasKey(Awaited)) return; // what lies there is better
    // Gathered by document first, so that each document is changed once with all its parts.
    std::map<std::string, Json> progress;
    for (const auto& [key, entry] : activities)
        if (!entry.cloudDataKey.empty())
            progress[entry.cloudDataCollection].Set(entry.cloudDataKey, entry.instance().GetCloudData());
    for (const auto& [collection, document] : progress) CloudDocument::Change(collection, document);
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
    std::vector<std::string> collections;
    std::vector<std::function<Promise<Json>()>> reads;
    for (const auto& [key, entry] : activities) {
        if (entry.cloudDataKey.empty() || Contains(collections, entry.cloudDataCollection)) continue;
        collections.push_back(entry.cloudDataCollection);
        reads.push_back([name = entry.cloudDataCollection] { return CloudDocument::Read(name); });
    }
    // The list is copied, since the answer comes after this method has returned; documents[i]
    // belongs to collections[i].
    const auto take = [collections](const std::vector<Json>& documents) {
        for (std::size_t i = 0; i < documents.size(); ++i)
            for (const auto& [key, entry] : activities)
                if (const Json& copy = documents[i][entry.cloudDataKey];
                    entry.cloudDataCollection == collections[i] && copy.IsObject())
                    entry.instance().SetCloudData(copy);
        // Before Refresh(), which would otherwise turn back to DownloadProgress() and begin
        // nothing.
        SaveUtils::DeleteKey(Awaited);
        Instance().Refresh();
    };
    // Five tries read, a minute or more apart; the sixth hands on no documents, so the progress on
    // the device stands and the activities begin.
    if (downloads++ == most) return take({});
    Promise<Json>::Sequence(std::move(reads)).Then(SceneAttachment::Instance(), take);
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
