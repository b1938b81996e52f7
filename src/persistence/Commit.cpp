#include "persistence/Commit.h"
#include "bridge/SDKHelper.h"
#include "engine/Time.h"
#include "persistence/SavedModules.h"

bool Commit() {
    AutoCommit& self = AutoCommit::Instance();
    const PlayerDataPrefs& prefs = PlayerDataPrefs::Instance();
    if (self.committing || self.replaced || prefs.SavingHeld() || !LocalStore::Instance().IsKept()) return false;
    self.next = Time::UnscaledNow() + AutoCommit::Interval;

    std::string problem;
    bool whole = true;
    if (prefs.HaveErrorNotSave())
        problem = "what was saved before could not be read whole";
    else {
        self.committing = true;
        try {
            Scene::Instance().RunPendingStarts(); // what was made in this frame belongs to it too
            whole = SavedModules::Save();
            if (!LocalStore::Instance().Commit()) problem = LocalStore::Instance().Error();
        } catch (const std::exception& error) {
            problem = error.what();
        }
        self.committing = false;
    }
    if (!problem.empty() && !self.failing) {
        Log::Error("Nothing is saved: " + problem);
        AutoCommit::OnNotSaved->Raise(problem);
    }
    self.failing = !problem.empty();
    SDKHelper::TrackEngagementTime();
    return whole && !self.failing;
}

bool ReplaceProgress(const std::function<void()>& fill) {
    const auto forget = [] {
        PlayerDataPrefs::Instance().Clear();
        PlayerRecordPrefs::Instance().Clear();
        LocalCachePrefs::Instance().Clear();
    };
    forget();
    AutoCommit::Instance().replaced = LocalStore::Instance().Replace(fill);
    forget();
    return AutoCommit::Instance().replaced;
}

void AutoCommit::Soon() {
    Instance().next = std::min(Instance().next, Time::UnscaledNow() + AfterChange);
}
void AutoCommit::Step() {
    if (Time::UnscaledNow() >= Instance().next) Commit();
}
void AutoCommit::Leave() {
    if (Commit()) LocalStore::Instance().KeepCopy();
}
