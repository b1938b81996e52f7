/*
 * Saves the whole game, at intervals or on request, and can put other progress in its place. A
 * commit first stages all modules in the local store and then commits the store, and the flags it
 * leaves behind tell the other methods how far it came. Once progress has been replaced, further
 * commits are refused, so the running game can't write over it.
 */
#include "persistence/Commit.h"
#include "bridge/SDKHelper.h"
#include "engine/RunSettings.h"
#include "engine/Time.h"
#include "persistence/SavedModules.h"

bool Commit() {
    AutoCommit& self = AutoCommit::Instance();
    const PlayerDataPrefs& prefs = PlayerDataPrefs::Instance();
    if (self.committing) return false;
    self.staged = self.saved = false;
    // Set before the checks below, so a commit that is refused or fails waits a full interval
    // before Step tries again.
    self.next = Time::UnscaledNow() + AutoCommit::Interval;
    if (self.replaced || prefs.SavingHeld() || !LocalStore::Instance().IsKept()) return false;

    bool whole = true;
    std::string why = "what was saved before could not be read";
    if (!prefs.HaveErrorNotSave()) {
        self.committing = true;
        try {
            Scene::Instance().RunPendingStarts(); // what was made in this frame belongs to it too
            LocalStore::Instance().Whole([&] { whole = SavedModules::Save(); });
            self.staged = true;
            self.saved = LocalStore::Instance().Commit();
            why = LocalStore::Instance().Error();
        } catch (const std::exception& error) {
            why = error.what();
        }
        self.committing = false;
    }
    // Reported at the first failure of a row; the next success clears the flag, and a later
    // failure is reported again.
    if (!self.saved && !self.failing) {
        Log::Error("Nothing is saved in " + RunSettings::Instance().profile.string() + ": " + why);
        AutoCommit::OnNotSaved->Raise(why);
    }
    self.failing = !self.saved;
    if (self.saved) AutoCommit::OnSaved->Raise();
    return whole && self.saved;
}

bool ReplaceProgress(const std::function<void()>& fill) {
    const auto forget = [] {
        PlayerDataPrefs::Instance().Clear();
        PlayerRecordPrefs::Instance().Clear();
        LocalCachePrefs::Instance().Clear();
    };
    // The values are emptied before the filling, so nothing old mixes in, and once more after it.
    forget();
    AutoCommit::Instance().replaced = LocalStore::Instance().Replace(fill);
    forget();
    return AutoCommit::Instance().replaced;
}

void AutoCommit::Soon() {
    // The minimum can bring the next save forward but not put it off, however often this is
    // called.
    Instance().next = std::min(Instance().next, Time::UnscaledNow() + AfterChange);
}
void AutoCommit::Step() {
    if (Time::UnscaledNow() >= Instance().next) Commit();
    if (Time::UnscaledNow() < Instance().nextMinute) return;
    Instance().nextMinute += Minute;
    SDKHelper::TrackEngagementTime();
}
void AutoCommit::KeepAll() {
    Commit();
    if (Instance().saved) LocalStore::Instance().KeepCopy();
    SDKHelper::TrackEngagementTime();
}
bool AutoCommit::LeaveArea() {
    Commit();
    // Staged is enough here, even if the store's own commit failed. A store that isn't kept has
    // nothing to wait for.
    return Instance().staged || !LocalStore::Instance().IsKept();
}
