/*
 * Runs one ad at a time and pays for a film even when it comes after the game has stopped waiting.
 * PlayAd and PlayFullAd go through Ask, which notes placement, kind and callback, and Begin, which
 * pauses game and music and sets a time limit. The service's events come back through the
 * constructor's handlers to Hear, which sets a new limit, has Pay make the call, or lets End
 * resume the game. End leaves placement and seen alone, so that a late event still finds them. The
 * lower part keeps times and counts of watching under keys in the save.
 */
#include "ui/AdManager.h"
#include "bridge/QZAnalyticsHelper.h"
#include "bridge/TarvoSdkListener.h"
#include "engine/Sequence.h"
#include "foundation/EnumNames.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "persistence/Commit.h"
#include "persistence/Prefs.h"
#include "ui/MusicManager.h"
#include "ui/Toast.h"

namespace {
// Real seconds until a film begins, and until it is over. Longer than that nobody waits: the game and its music go on.
constexpr float LongestWait = 5, LongestFilm = 120;
constexpr int FullScreen = 1, Film = 2;  // as the services call the kinds of ads
constexpr const char* NoTag = "Default"; // of an answer that doesn't say which one it is about

void TellThereIsNone() {
    Toast::ShowScreenTipFlyTip(Say("Script/RV_NoAd"), InfoTextColorID::Red);
}
} // namespace

AdManager::AdManager() {
    TarvoSdkListener::OnAdEvent->Connect(
        *this, [this](TarvoSdk::AdEventType event, int rewardId, const std::string& tag, int kind) {
            // Events of the ad last asked for go to Hear, also when it is over, as placement
            // stays. Of the others only a finished film matters: it pays the callback that waits
            // in slow under its tag, if there is one. A negative kind fits either kind.
            if (!placement.empty() && (tag == placement || tag == NoTag) && (kind == this->kind || kind < 0))
                Hear(event, rewardId);
            else if (event == TarvoSdk::AdEventType::RewardAdShowFinished)
                Pay(tag, TakeSlow(tag), rewardId);
        });
    TarvoSdkListener::OnAdLoaded->Connect(*this, [this](const std::string& kind) {
        // The listeners get a copy, since one of them may call ClearFailEvent or PlayAd, which can
        // reset missed while it is being read. Nothing is reset here, so a later load raises it
        // again if missed is still set.
        if (kind == std::to_string(Film) && missed && CanShowAD_Normal()) OnReadyAgain->Raise(ADFailLoadEvent(*missed));
    });
}
void AdManager::Hear(TarvoSdk::AdEventType event, int rewardId) {
    using enum TarvoSdk::AdEventType;
    if (event == RewardAdShown || event == FullAdShown) {
        hasBegun = true;
        if (!seen) seen = TakeSlow(placement); // one of the same kind, that was paid for already, was faster
        TarvoSdk::Instance().HideProgressBar();
        Begin(LongestFilm);
    } else if (event == RewardAdShowFinished) {
        // seen is emptied before the call, so a second finished event finds nothing there and Pay
        // gives false.
        if (Pay(placement, std::exchange(seen, {}), rewardId) && isPlaying) Begin(LongestWait); // it has only to close
    } else if (event == RewardAdShowFailed) {
        if (isPlaying && !hasBegun) TellThereIsNone();
        End();
    } else if (event == AdClosed || event == RewardAdClosed || event == FullAdClosed) {
        // End clears isPlaying, so when two closing events come for one ad the second raises
        // nothing.
        if (isPlaying && kind == FullScreen) OnSeen->Raise(0);
        End();
    }
}
// False when it was told twice.
bool AdManager::Pay(const std::string& tag, const std::function<void()>& call, int rewardId) {
    if (!call) return false;
    Guarded("AdManager " + tag, call);
    OnSeen->Raise(rewardId);
    // Comes last, so that what the callback and the listeners of OnSeen have changed is there to
    // be saved.
    Commit();
    return true;
}
std::function<void()> AdManager::TakeSlow(const std::string& tag) {
    const auto found = std::ranges::find(slow, tag, &std::pair<std::string, std::function<void()>>::first);
    if (found == slow.end()) return {};
    auto call = std::move(found->second);
    slow.erase(found);
    return call;
}
void AdManager::Begin(float longest) {
    // A Begin during another only sets a new limit: one Pause stands against the one Resume in
    // End.
    if (!std::exchange(isPlaying, true)) {
        Game::Pause(PauseCause::Ad, *this);
        MusicManager::AudioPlayer().Pause();
    }
    // An old limit is not cancelled but outdated. Asked at 0 s, wait 1 is due at 5 s; a film shown
    // at 2 s starts wait 2, so at 5 s the first finds 1 != 2 and does nothing. Unscaled, because
    // the game is paused meanwhile.
    Tweens::After(*this, longest, [this, wait = ++waits] {
        if (wait != waits || !isPlaying) return;
        if (!hasBegun) TellThereIsNone();
        End();
    }).Unscaled();
}
void AdManager::End() {
    if (!std::exchange(isPlaying, false)) return;
    TarvoSdk::Instance().HideProgressBar();
    Game::Resume(PauseCause::Ad, *this);
    if (MusicManager::Is(MusicManager::AudioStateID::Paused)) MusicManager::AudioPlayer().UnPause();
}

void AdManager::Ask(ADTag tag, int ofKind, std::function<void()> whenSeen) {
    // Must come before placement is overwritten: the unpaid callback is filed under the tag it was
    // asked with.
    if (seen) slow.emplace_back(placement, std::move(seen));
    placement = EnumNames<ADTag>::Of(tag);
    kind = ofKind;
    seen = std::move(whenSeen);
    hasBegun = kind == FullScreen; // nobody has asked for it, so nobody misses it
    Begin(LongestWait);
}

bool AdManager::EnableAllWatchAD() {
    return TarvoSdk::Instance().IsAdSystemAvailable();
}
bool AdManager::CanShowAD_Normal() {
    return EnableAllWatchAD() && TarvoSdk::Instance().HasRewardAd();
}
void AdManager::PlayAd(ADTag tag, std::function<void()> seen, FilmAgain again) {
    AdManager& ads = Instance();
    if (ads.isPlaying) return; // a second tap, or a second finger: the film on its way is for the first
    if (!CanShowAD_Normal()) {
        TellThereIsNone();
        if (again.gives && EnableAllWatchAD()) ads.missed = {tag, std::move(seen), std::move(again)};
        return;
    }
    if (ads.missed && ads.missed->tag == tag) ads.missed.reset(); // he has come back himself
    // Comes before ShowRewardAd, as the constructor's handler matches events against the placement
    // and kind that are set here.
    ads.Ask(tag, Film, std::move(seen));
    TarvoSdk::Instance().ShowProgressBar();
    TarvoSdk::Instance().ShowRewardAd(ads.placement, 1);
    QZAnalyticsHelper::TrackEvent_ADTag(ads.placement);
}
void AdManager::PlayFullAd(ADTag tag) {
    AdManager& ads = Instance();
    if (ads.isPlaying) return;
    ads.Ask(tag, FullScreen, {});
    TarvoSdk::Instance().ShowAd(ads.placement);
}

std::optional<DateTime> AdManager::TryGetLastWatchDateTime(const std::string& key) {
    const auto ticks = Text::ToWhole<std::int64_t>(SaveUtils::GetString(key));
    return ticks ? std::optional(DateTime::FromTicks(*ticks)) : std::nullopt;
}
bool AdManager::JustifyCanWatchADNow(const std::string& key, double interval, DateTime now) {
    const std::optional<DateTime> last = TryGetLastWatchDateTime(key);
    return !last || now - TimerService::Past(*last) >= interval;
}
void AdManager::SaveAD_DateTime(const std::string& key, DateTime now) {
    SaveUtils::SetString(key, std::to_string(now.Ticks()));
}

namespace {
constexpr const char* PaidPlayerKey = "EnableWatchRewardedADForPaidPlayer";
std::string TimesKey(const std::string& key) {
    return key + "_WatchTimes";
}
std::string TotalKey(const std::string& key) {
    return TimesKey(key) + "_Total";
}
} // namespace
int AdManager::TryGetDayWatchTimes(const std::string& key) {
    const std::optional<DateTime> last = TryGetLastWatchDateTime(key);
    return last && last->Date() == QZDate::UtcNow().Date() ? SaveUtils::GetInt(TimesKey(key)) : 0;
}
int AdManager::TryGetTotalWatchTimes(const std::string& key) {
    return SaveUtils::GetInt(TotalKey(key));
}
void AdManager::SaveAD_DateTimeAndWatchTimes(const std::string& key) {
    if (key.empty()) return;
    // The date is saved last, because TryGetDayWatchTimes compares it with today. After 3 films
    // yesterday it gives 0 here and 1 is stored; with the date written first it would be 4.
    SaveUtils::SetInt(TimesKey(key), TryGetDayWatchTimes(key) + 1);
    SaveUtils::SetInt(TotalKey(key), TryGetTotalWatchTimes(key) + 1);
    SaveAD_DateTime(key);
}
bool AdManager::JustifyCanWatchADNow(const std::string& key, double interval, int dayMaxTimes) {
    if (!EnableAllWatchAD()) return false;
    return !TryGetLastWatchDateTime(key) ||
           (JustifyCanWatchADNow(key, interval) && TryGetDayWatchTimes(key) < dayMaxTimes);
}
bool AdManager::EnableWatchRewardedAD_ForPaidPlayer() {
    return EnableAllWatchAD() && (!IsPayUser() || SaveUtils::GetInt(PaidPlayerKey, 1) == 1);
}
void AdManager::SetEnableWatchRewardedAD_ForPaidPlayer(bool on) {
    SaveUtils::SetInt(PaidPlayerKey, on);
}
