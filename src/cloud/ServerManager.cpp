/*
 * Keeps the garden on the device and the one online in step. Meet reads the online documents, and
 * Settle has Decide choose: go on saving, take the online garden, ask the player, or leave both
 * alone. Send is reached only with canSend set, which takes a settled comparison or the player's
 * choice, so an unknown garden online isn't overwritten unasked. Answers come late, so they
 * compare the account number they started with to the present one, which
 * TakeOffCanSendServerMessage counts up. The save line in the prefs tells which saves this garden
 * has behind it.
 */
#include "cloud/ServerManager.h"
#include "bridge/CloudDocument.h"
#include "bridge/GameUtil.h"
#include "bridge/QZAnalyticsHelper.h"
#include "bridge/Region.h"
#include "bridge/SaveLine.h"
#include "bridge/TarvoSdkListener.h"
#include "cloud/PlayerDocuments.h"
#include "cloud/RestoreUtils.h"
#include "definitions/Currencies.h"
#include "definitions/Remote.h"
#include "engine/Input.h"
#include "engine/Moments.h"
#include "engine/Time.h"
#include "foundation/Clock.h"
#include "foundation/Game.h"
#include "foundation/LoadScript.h"
#include "foundation/SceneAttachment.h"
#include "foundation/Terms.h"
#include "foundation/TimeText.h"
#include "hud/MainScreen.h"
#include "levels/VersionUpdate.h"
#include "liveops/activities/ActivitySystem.h"
#include "persistence/Claims.h"
#include "persistence/Commit.h"
#include "persistence/GardenDocument.h"
#include "persistence/Player.h"
#include "persistence/SavedModules.h"
#include "purchases/Billing.h"
#include "purchases/InnerMetrics.h"
#include "purchases/OrderBook.h"
#include "purchases/StoreVisits.h"
#include "purchases/UserDayAction.h"
#include "ui/Messages.h"
#include "ui/Popups.h"
#include "ui/Toast.h"
#include "ui/UIPanel_Loading.h"

using Documents = PlayerDocuments;

namespace {
// Read from the prefs anew each time. Every change is Here, then the change, then Keep; a copy
// held while waiting for an answer would overwrite what was marked meanwhile.
SaveLine Here() {
    return SaveLine(Json(PlayerDataPrefs::Instance().GetString(SaveLine::Key)));
}
void Keep(const SaveLine& line) {
    PlayerDataPrefs::Instance().SetString(SaveLine::Key, line.Write());
}
void Tell(const char* term) {
    Toast::ShowScreenTipFlyTip(Say(term));
}
constexpr const char* Account = "UIPanel_AccountLogin";
constexpr const char* KeptBy = "cloud_save_kept_by"; // the garden's last save, and the account that has it
constexpr const char* KeptWith = "cloud_save_kept_with";
// Save and account in one text: IsKeptElsewhere compares the first part alone and then the whole.
std::string Receipt(const SaveLine& line) {
    return line.Id() + " " + RestoreUtils::FirestoreID();
}
std::string Experience() {
    const QZUserModel::Player& player = QZUserModel::Player::Instance();
    return std::to_string(player.curentLevel) + " " + std::to_string(player.curentExperience);
}
// isAnswered is false while another request is still under way; the progress bar then stays for
// that one to hide.
void ShowAccount(bool isAnswered) { // whatever stands before it stays
    if (isAnswered) TarvoSdk::Instance().HideProgressBar();
    if (const auto panel = UIManager::GetUIByPrefabName(Account)) panel->Refresh();
}
// Nothing is said for Wish::None: he didn't ask for anything and needn't know.
void TellFailed(ServerManager::Wish wish) {
    if (wish == ServerManager::Wish::Save) Tell("Dialogs/CloudSave_Upload_Fail");
    if (wish == ServerManager::Wish::Load) Tell("window.account.unboundfailed");
}
void TellTesters(const char* why) {
    if (GameUtil::IsDebugVersion()) Toast::ShowScreenTipFlyTip(Say("common.title.error") + why, InfoTextColorID::Red);
}
// The online garden was saved by a newer version of the game, and this one can't play it.
void ForceUpdateVersion() {
    UIPanel_EasyPopup::Open(
        {.title = Say("Script/Dialog_Update_NewVersion_Title"),
         .content = Say("Script/Dialog_Update_NewVersion_Text", Say("Script/Dialog_Update_NewVersion_GoogleStore")),
         .funcAction = VersionUpdate::OpenStore,
         .btnText = Say("Script/Dialog_Update_NewVersion_Button")});
}
ServerManager::Cloud Judge(const Json& document, bool isGarden) {
    using enum ServerManager::Cloud;
    if (document.IsNullOrEmpty()) return Empty;
    // Asked before wholeness: a save that this garden already contains has nothing to offer, even
    // if it couldn't be played.
    if (Here().Knows(SaveLine(document).Id())) return Known;
    // The base info alone can't be tested for wholeness, so it passes as Other; the garden itself
    // is read after that and judged anew.
    return !isGarden || Documents::IsWhole(document) ? Other : Unreadable;
}
// Since it was saved last. Whatever came to him without a touch counts, too.
bool HasMoneyChanged() {
    // Compares the prefs with the live values, so it tells something only as long as the prefs
    // still hold the last save.
    PlayerDataPrefs& saved = PlayerDataPrefs::Instance();
    const QZUserModel::Player& player = QZUserModel::Player::Instance();
    return saved.GetInt("coin") != Currencies::GetCurrencyAmount(CurrencyID::Emblems) ||
           saved.GetInt("premium") != Currencies::GetCurrencyAmount(CurrencyID::Premium) ||
           saved.GetInt("exp") != player.curentExperience || saved.GetInt("lv") != player.curentLevel;
}
bool IsTouched() {
    return Input::Instance().IsTouched();
}
int SaveInterval() { // seconds; an event doesn't last long
    const int seconds = RemoteConfig::Int("firestore_auto_save", 600, 300);
    // A configured 900 gives 900 seconds, but 600 in an event area; 0 or less gives 300.
    return std::min(seconds < 1 ? 300 : seconds, Game::InAnEventArea() ? 600 : INT_MAX);
}
int DaysSince(const Json& document, const char* member) {
    const auto then = DateTime::Parse(document.GetString(member));
    // Whole days, rounded down. A missing or unreadable date counts as endlessly long ago, so that
    // a backup never made is due.
    return then ? int(TimerService::PassedSince(*then) / 86400) : INT32_MAX;
}
} // namespace

// Touches no state, so the whole policy can be read here. Known means that this garden goes on
// from the online save, so writing over it loses nothing. Only a save from elsewhere can lead to
// Take or Ask, and one that can't be played is neither taken nor overwritten.
ServerManager::Next ServerManager::Decide(Cloud there, bool isNothingToLose, bool isTrusted) {
    if (!isTrusted) return Next::Rest;
    switch (there) {
    case Cloud::Empty:
    case Cloud::Known:
        return Next::Save;
    case Cloud::Other:
        return isNothingToLose ? Next::Take : Next::Ask;
    case Cloud::Unreadable:
        return Next::Rest;
    }
    return Next::Rest;
}

bool ServerManager::IsNothingToLose(const Json& online) const {
    const SaveLine here = Here();
    // Three things are needed: he has done nothing in this run, nothing since the last save, and
    // the online garden went on from that very save. If it doesn't know our save, the two have
    // parted and only he can choose. For a new player the start alone is enough.
    return isStarting &&
           (PlayerDataPrefs::Instance().NewPlayer() || (here.IsUntouched() && SaveLine(online).Knows(here.Id())));
}

// ---- Comparing

void ServerManager::TakeOffCanSendServerMessage() {
    ServerManager& self = Instance();
    // Answers still under way for the former account see another number and leave the state alone.
    ++self.account;
    self.canSend = self.isComparing = self.isSending = false;
    self.wish = Wish::None;
    self.baseInfo = {};
    self.other.reset();
    MainScreen::Refresh();
}
void ServerManager::Compare(Wish wish) {
    // Noted even while a comparison runs, which then answers it at its end. A silent call doesn't
    // wipe out a wish that is still waiting.
    if (wish != Wish::None) Instance().wish = wish;
    if (!Instance().isComparing) SceneAttachment::AttachRoutine(Meet(wish == Wish::Load));
}
// The few words are enough where they tell of a save that this garden knows. A thorough look also sees what was saved
// when there was no time left for them.
Routine ServerManager::Meet(bool isThorough) {
    ServerManager& self = Instance();
    const int account = self.account;
    self.isComparing = true;
    // Stays empty if any of the reads fails, so Settle never judges by half of the documents.
    std::optional<Found> found;
    try {
        Found read{.baseInfo = co_await CloudDocument::Read(Documents::BaseInfo)};
        UIPanel_Loading::SetScreenTransitionProgress(0.3f);
        if (read.baseInfo.GetBool("is_3Days")) read.backup = co_await CloudDocument::Read(Documents::Backup);
        // Also true when nothing is online: Judge says Empty then, and there is no garden worth
        // reading.
        const bool isKnown = Judge(read.baseInfo, false) != Cloud::Other;
        if (isThorough || !isKnown || read.baseInfo.GetBool("open_retreated") || !read.backup.IsNull()) {
            read.garden = co_await CloudDocument::Read(Documents::Garden);
            UIPanel_Loading::SetScreenTransitionProgress(0.8f);
            read.record = co_await CloudDocument::Read(Documents::Record);
        }
        found = std::move(read);
    } catch (const std::exception& error) {
        Log::Warning("The online garden can't be read: " + std::string(error.what()));
    }
    // The account changed while this was reading. Even isComparing is left as it is, since it may
    // belong to the comparison of the new account by now.
    if (account != self.account) co_return;
    // Has to be cleared before OnSettled is raised: whoever then asks Claims::MayReceive would
    // still be refused.
    self.isComparing = false;
    self.next = Time::UnscaledNow() + SaveInterval();
    const Wish wish = std::exchange(self.wish, Wish::None);
    if (found)
        self.Settle(wish, std::move(*found));
    else {
        TellFailed(wish);
        if (RestoreUtils::FirestoreID().empty()) {
            if (!ServerlessConnect::IsCN()) QZAnalyticsHelper::AdjustTrack("firestore_null");
            TellTesters("ID为空？");
        }
    }
    // With a question open nothing is settled yet; Choose raises it when the player keeps this
    // garden.
    if (!self.other) OnSettled->Raise();
    // If Settle has begun to send, the progress bar stays until that is answered.
    ShowAccount(!self.isSending);
}
void ServerManager::Settle(Wish wish, Found found) {
    baseInfo = std::move(found.baseInfo);
    if (const std::string uid = baseInfo.GetString("uid"); !uid.empty()) SaveUtils::SetString("last_server_uid", uid);
    const bool hasGarden = !found.garden.IsNull();
    // The garden itself where it was read, else the base info, which carries a save line as well.
    const Json& seen = hasGarden ? found.garden : baseInfo;
    const Cloud there = Judge(seen, hasGarden);
    const std::string id = SaveLine(seen).Id();
    const bool isTrusted = RestoreUtils::IsFirestoreUpdate();
    Next then = Decide(there, IsNothingToLose(seen), isTrusted);

    // Whoever keeps the server can have the player choose: between this garden and an older one, too.
    if (isTrusted && baseInfo.GetBool("is_3Days")) {
        // Here the backup is offered, not the online garden, but "there" still names the online
        // save: that is the one replaced if he keeps his own.
        if (Documents::IsWhole(found.backup))
            return Ask(
                {.garden = std::move(found.backup), .baseInfo = {}, .record = std::move(found.record), .there = id});
        // The flag is taken back when there is no usable backup, or each comparison would run into
        // it again.
        CloudDocument::Change(Documents::BaseInfo, Json::Object{{"is_3Days", false}});
    }
    // Asks even where Decide would simply have saved over a known garden.
    if (isTrusted && baseInfo.GetBool("open_retreated") && Documents::IsWhole(found.garden)) then = Next::Ask;

    Other online{
        .garden = std::move(found.garden), .baseInfo = baseInfo, .record = std::move(found.record), .there = id};
    switch (then) {
    case Next::Take:
        // If it can't be restored, the question stays open for him and nothing is sent.
        if (!Take(online)) Ask(std::move(online));
        return;
    case Next::Ask:
        Ask(std::move(online));
        // Otherwise he isn't interrupted: the question waits among the popups and behind the icon
        // on the main screen.
        if (wish != Wish::None || UIManager::GetUIByPrefabName(Account)) OpenQuestion();
        return;
    case Next::Rest:
        // With trust, Rest can only mean Unreadable, so whoever ends here is signed in with an
        // account that this device doesn't trust.
        if (there != Cloud::Unreadable || !isTrusted) {
            TellFailed(wish);
            return isTrusted ? void() : TellTesters("账号与数据不匹配？");
        }
        Log::Error("The online garden can't be played, and stays as it is.");
        if (!VersionUpdate::IsNewer(baseInfo.GetString("app_version"), GameUtil::GetVersion())) return TellFailed(wish);
        if (wish != Wish::None) return ForceUpdateVersion();
        // Once in a run when nobody asked; when he did ask, he is told each time.
        if (!std::exchange(isToldOfUpdate, true)) Popups::Ask("two gardens", ForceUpdateVersion);
        return;
    case Next::Save:
        // A known save online without a wish to save isn't due: the next one goes out after the
        // usual interval.
        GoOnFrom(id, wish, there == Cloud::Empty || wish == Wish::Save);
    }
}
// From now on this garden is saved online by itself.
void ServerManager::GoOnFrom(const std::string& save, Wish wish, bool isDue) {
    canSend = true;
    SaveLine line = Here();
    line.Reached(save);
    Keep(line);
    if (wish == Wish::Load) Tell("window.account.recoverytips");
    if (!isDue) return;
    if (Game::State() == GameStateID::InLevel)
        Send(wish);
    else
        next = 0;
}

// ---- Two gardens

DateTime ServerManager::Other::Time() const {
    const SaveLine line(garden);
    // WriteBackup empties the save line, so the time of a backup is found in lastTime.
    return line.Id().empty() ? DateTime::Parse(garden.GetString("lastTime")).value_or(DateTime()) : line.Time();
}

void ServerManager::Ask(Other question) {
    // As long as he hasn't chosen, no save may go over the online garden.
    canSend = false;
    other = std::move(question);
    MainScreen::Refresh();
    Popups::Ask("two gardens", [] {
        // Run when its turn comes. By then the question may have been answered or the account
        // changed, and there is nothing to open.
        return Question() ? UIManager::OpenUIPanel("UIPanel_CloudSelect", UILayer::Popup) : Ref<PopupUIBase>();
    });
}
void ServerManager::OpenQuestion() {
    if (Question() && !UIManager::GetUIByPrefabName("UIPanel_CloudSelect"))
        UIManager::OpenUIPanel("UIPanel_CloudSelect", UILayer::Popup);
}
void ServerManager::Choose(bool takesOnline) {
    ServerManager& self = Instance();
    // Answered already, or dropped with the account.
    if (!self.other) return;
    if (takesOnline) {
        // When it fails, the question stays as it was and he can still choose.
        if (!self.Take(*self.other)) TellFailed(Wish::Load);
        return;
    }
    const Other online = *std::exchange(self.other, std::nullopt);
    SaveLine line = Here();
    // The online save is entered as replaced before Send marks the new one, so that this garden
    // counts as its successor.
    line.Replace(online.there);
    Keep(line);
    // He gives up the other garden, not what he bought in it. This has to come before Send, which
    // writes the record anew.
    OrderBook::Instance().SetConsumeData(online.record["billings"].ToText());
    StoreVisits::Instance().TakeRecord(online.record["visits"]);
    if (Game::InAHomeArea()) Billing::GiveMissing(); // he paid for it, wherever it was
    self.canSend = true;
    self.Send(Wish::Save);
    OnSettled->Raise();
    MainScreen::Refresh();
}
bool ServerManager::Take(const Other& online) const {
    // First of all, so that a failed attempt leaves the server's flags standing and the question
    // can come again.
    if (!Documents::Restore(online.garden, online.baseInfo, online.record, online.there)) return false;
    // Looks at the member, not at online.baseInfo: that one is empty when a backup is taken.
    if (baseInfo.GetBool("open_retreated") || baseInfo.GetBool("is_3Days"))
        CloudDocument::Change(Documents::BaseInfo, Json::Object{{"open_retreated", false}, {"is_3Days", false}});
    Game::StartAgain();
    return true;
}

// ---- Saving online

void ServerManager::SaveBeforeLeaving() {
    ServerManager& self = Instance();
    // Without canSend the online garden hasn't been settled with, and must not be overwritten just
    // because he leaves.
    if (self.canSend && !self.isSending) self.Send(Wish::None);
}
bool ServerManager::IsKeptElsewhere() {
    const SaveLine line = Here();
    const std::string kept = LocalCachePrefs::Instance().GetString(KeptBy);
    // What he has done since then is in no account.
    const bool isAll = LocalCachePrefs::Instance().GetString(KeptWith) == Experience();
    // With the save "s7" kept as "s7 A", this is true when signed in as B, whose receipt would be
    // "s7 B", and false as A. The space keeps "s7" from matching "s70 A".
    return isAll && !line.Id().empty() && kept.starts_with(line.Id() + " ") && kept != Receipt(line);
}
void ServerManager::SaveNow() {
    ServerManager& self = Instance();
    RestoreUtils::SignInIfNeeded();
    if (self.other) return OpenQuestion();
    TarvoSdk::Instance().ShowProgressBar();
    // If sending isn't allowed yet or a save is on its way, the wish goes through a comparison,
    // which saves at its end if it may.
    if (self.canSend && !self.isSending)
        self.Send(Wish::Save);
    else
        Compare(Wish::Save);
}
// As whoever keeps the server can have it done.
void ServerManager::Debug_requestRestore() {
    CloudDocument::Change(Documents::BaseInfo, Json::Object{{"is_3Days", true}})
        .Then(SceneAttachment::Instance(), [](const Done&) { Compare(); });
}
void ServerManager::LoadNow() {
    RestoreUtils::SignInIfNeeded();
    if (Question()) return OpenQuestion();
    Compare(Wish::Load);
    // Only after Compare has noted the wish: the cover waits for the wish to go, and would
    // otherwise lift at once.
    SceneAttachment::AttachRoutine(Cover());
}
// Lies over the garden for as long as the other one may still take its place, whatever becomes of it.
Routine ServerManager::Cover() {
    UIPanel_Loading::ShowScreenTransition(Say("Dialogs/Cloud_Settings_DataRecovery_Header"));
    UIPanel_Loading::SetScreenTransitionProgress(0);
    // Meet takes the wish back before it settles. If the other garden is taken, the restart is
    // what keeps the cover there.
    co_await Until{[] { return Instance().wish != Wish::Load && Game::StartsAgainIn().empty(); }};
    UIPanel_Loading::HideScreenTransition();
}
std::string ServerManager::LastSave() {
    const SaveLine line = Here();
    return Question() || RestoreUtils::IsAnonymous() || !line.HasArrived()
               ? ""
               : TimeText::GetLastSaveString(line.Time().ToString());
}
// The garden goes first: it is what counts, and the cloud refuses it if another device has saved meanwhile.
void ServerManager::Send(Wish wish) {
    SaveLine line = Here();
    line.Save(TimerService::UtcNow());
    Keep(line);
    // isMarked keeps the callback in Install from entering the freshly saved line as played on
    // during Commit, and isSending turns away an OnSaved raised meanwhile. Clearing hasPlayed
    // below sends Watch back to waiting for a touch.
    isSending = isMarked = true;
    hasPlayed = false;
    const bool isKept = Commit();
    isMarked = false;
    // What isn't kept on the device doesn't go online either, or the cloud would be ahead of the
    // garden here.
    if (!isKept) {
        isSending = false;
        return TellFailed(wish);
    }
    Living& owner = SceneAttachment::Instance(); // the end of the run is no answer
    const Promise<> arrival = CloudDocument::Write(Documents::Garden, Documents::MakeGarden());
    baseInfo = Documents::MakeBaseInfo(baseInfo);
    // The few words there may be of a garden that was refused.
    CloudDocument::Write(Documents::BaseInfo, baseInfo).Catch(owner, [this, was = account](const std::string&) {
        // Tried again only if the garden has arrived after all; otherwise the base info would tell
        // of a save that isn't there.
        if (was == account && Here().HasArrived()) CloudDocument::Change(Documents::BaseInfo, baseInfo);
    });
    CloudDocument::Change(Documents::Record, Documents::MakeRecord());
    SendBackup();

    // Receipt and experience are taken now, not on arrival: what he plays during the upload isn't
    // in this save, and IsKeptElsewhere must be able to notice that.
    arrival.Then(
        owner, [this, wish, id = line.Id(), receipt = Receipt(line), with = Experience(), was = account](const Done&) {
            // Noted even if he has changed accounts since: the garden did arrive in the former
            // one, and that is just what IsKeptElsewhere wants to know. Everything after the check
            // belongs to the present account.
            LocalCachePrefs::Instance().SetString(KeptBy, receipt);
            LocalCachePrefs::Instance().SetString(KeptWith, with);
            if (was != account) return;
            isSending = false;
            // Read again, since he may have played on during the upload; writing back the line
            // from before would lose that mark.
            SaveLine now = Here();
            now.Reached(id);
            Keep(now);
            ActivitySystem::UploadProgress(); // for older versions of the game, and never of a garden that was refused
            PlayerDataPrefs::Instance().UnNewPlayer();
            if (wish == Wish::Save) Tell("Dialogs/CloudSave_Upload_SaveSuccess");
            ShowAccount(!isComparing);
        });
    // Perhaps another device has saved meanwhile. Sending stops until a thorough comparison has
    // looked at the garden itself. The wish has had its answer here, so that comparison runs
    // without one.
    arrival.Catch(owner, [this, wish, was = account](const std::string&) {
        if (was != account) return;
        isSending = canSend = false;
        TellFailed(wish);
        if (!isComparing) SceneAttachment::AttachRoutine(Meet(true));
    });
}
// A second copy, for the day when the first turns out to be wrong.
void ServerManager::SendBackup() const {
    constexpr int days = 3;
    // Neither for a young account nor while the last copy is recent. A copy made 3 days and 20
    // hours ago counts as 3 and is left alone; after 4 full days a new one is written.
    if (DaysSince(baseInfo, "first_session") <= RemoteConfig::Int("days_new_account", 3, 3) ||
        DaysSince(baseInfo, "backup_3Days") <= days)
        return;
    WriteBackup();
}
void ServerManager::WriteBackup() const {
    const std::string now = TimerService::UtcNow().ToString();
    Json backup = Documents::MakeGarden();
    backup.Set(SaveLine::Key, ""); // it is nobody's next save
    backup.Set("lastTime", now);
    // Comes after both changes, so that the seal fits the garden as it is written.
    GardenDocument::Seal(backup);
    CloudDocument::Write(Documents::Backup, backup)
        .Then(SceneAttachment::Instance(), [now, was = account](const Done&) {
            if (was != Instance().account) return;
            // Only on arrival: a copy that failed stays due, and the next Send tries it again.
            Instance().baseInfo.Set("backup_3Days", now);
            CloudDocument::Change(Documents::BaseInfo, Json::Object{{"backup_3Days", now}});
        });
}
// By itself every few minutes, and when the player goes: he may play on elsewhere.
void ServerManager::OnSaved() {
    if (isSending || isComparing || other || !RestoreUtils::IsFirestoreUpdate()) return;
    // When he leaves, the interval doesn't count, but only if sending is allowed: a comparison
    // might not be answered any more.
    if (!(isLeaving && canSend) && Time::UnscaledNow() < next) return;
    next = Time::UnscaledNow() + SaveInterval();
    if (canSend)
        Send(Wish::None);
    else
        Compare();
}

// ---- Perhaps he has played elsewhere: then he begins where he was.

// A game that only lies there open does nothing that would be lost.
Routine ServerManager::Watch() {
    while (true) {
        co_await Until{IsTouched};
        Instance().hasPlayed = true;
        // Send clears the flag; from then on the next touch counts again.
        co_await Until{[] { return !Instance().hasPlayed; }};
    }
}
// He comes back to a game that slept. Until he touches something it is as if it had just started.
Routine ServerManager::Return() {
    ServerManager& self = Instance();
    // Only after a pause, and the flag is used up here, so that later saves keep to the interval
    // again.
    if (!std::exchange(self.isLeaving, false) || self.other || !RestoreUtils::IsFirestoreUpdate()) co_return;
    Compare();
    self.isStarting = true;
    co_await Until{[&self] { return !self.isComparing || IsTouched(); }};
    // From the first touch on there is something to lose, and a garden from elsewhere is no longer
    // taken without asking.
    self.isStarting = false;
}

Promise<> ServerManager::AwaitGarden() {
    // A garden with something unsaved in it would have to be asked about anyway, so the start
    // doesn't wait for the cloud.
    if (!PlayerDataPrefs::Instance().NewPlayer() && !Here().IsUntouched()) {
        Instance().isStarting = false;
        return Promise<>::Resolved();
    }
    auto [promise, resolver] = Promise<>::Make();
    SceneAttachment::AttachRoutine(Await(resolver));
    return promise;
}
Routine ServerManager::Await(Promise<>::Resolver done) {
    const bool isNew = PlayerDataPrefs::Instance().NewPlayer();
    // Seconds for the sign-in, and for everything together. A new player has no garden to show and
    // waits longer: with newuser_timeout at 45 it is 12 + 45 = 57, and never less than 42. Others
    // wait 4 and 8.
    const double signIn = isNew ? 12 : 4,
                 all = isNew ? 12 + std::max(30, RemoteConfig::Int("newuser_timeout", 30, 0)) : 8;
    const double begin = Time::UnscaledNow();
    co_await Until{[=] {
        // The other garden has been taken and the game is about to start again; letting the load
        // go on would show the old one for a moment.
        if (!Game::StartsAgainIn().empty()) return false; // with that garden
        const double waited = Time::UnscaledNow() - begin;
        // While the sign-in runs only its own limit counts. A refusal by the game service ends the
        // wait early, as an answer won't come soon.
        if (RestoreUtils::IsFirestoreLoginning()) return waited > signIn || RestoreUtils::HasLoginFailed();
        return !Instance().isComparing || waited > all;
    }};
    // The load goes on from here, but this routine doesn't end yet: isStarting has to outlast it
    // for the slow answers.
    done.Resolve();
    // Slow answers find him in this garden. As long as he touches nothing he may still go on with the other one.
    if (!isNew)
        co_await Until{
            [] { return IsTouched() || (!RestoreUtils::IsFirestoreLoginning() && !Instance().isComparing); }};
    Instance().isStarting = false;
}

void ServerManager::Install() {
    LoadScript::waits.Enter("RestoreNewPlayer", {AwaitGarden, 120});
    // What he received now would be lost with this garden if the online one took its place.
    Claims::MayReceive.Answer([] { return !Question() && !Instance().isComparing; });
    AutoCommit::OnSaved->Connect([] { Instance().OnSaved(); });
    SavedModules::Add({.key = SaveLine::Key, .saveValues = [] {
                           SaveLine line = Here();
                           const ServerManager& self = Instance();
                           // During the start the line has to stay untouched, or IsNothingToLose
                           // would fail and he would be asked about a garden he hasn't played in.
                           // A line already marked needs no second mark.
                           if (self.isMarked || self.isStarting || !line.IsUntouched()) return;
                           if (!self.hasPlayed && !HasMoneyChanged()) return;
                           line.Play();
                           Keep(line);
                       }});
    Moments::Enter("load", "player data", [] { SceneAttachment::AttachRoutine(Watch()); });
    Moments::Enter("pause", "services", [] { Instance().isLeaving = true; });
    Moments::Enter("resume", "services", [] { SceneAttachment::AttachRoutine(Return()); });
    // A changed network ends the wait: the next save on the device goes online or compares at
    // once.
    TarvoSdkListener::OnNetworkChangedEvent->Connect([](TarvoSdk::NetworkStatus) { Instance().next = 0; });
    OrderBook::OnChangeConsumePurchaseOrder->Connect([](const BillingInfo& order) {
        if (!RestoreUtils::IsFirestoreUpdate()) return;
        // Purchases go online one by one, without waiting for the next garden. The path names a
        // single member, so the orders already there stay.
        CloudDocument::Change(Documents::Record, Json::Object{{"billings." + order.purchaseToken, order.ToRecord()}});
    });
    StoreVisits::OnChanged->Connect([](int payID) {
        if (!RestoreUtils::IsFirestoreUpdate()) return;
        CloudDocument::Change(Documents::Record, Json::Object{{"visits." + std::to_string(payID),
                                                               StoreVisits::Instance().ToRecord(payID)}});
    });
    UserDayAction::OnChanged->Connect([](const std::string& date, const SaveData_UserDayAction& day) {
        if (!RestoreUtils::IsFirestoreUpdate()) return;
        // The day goes along with the current figures in one change to the record.
        Json record = Documents::MakeFigures();
        record.Set("day_actions." + date, day.ToJson());
        CloudDocument::Change(Documents::Record, record);
    });
    InnerMetrics::OnCounted->Connect([] {
        if (Instance().canSend) CloudDocument::Change(Documents::Record, Documents::MakeFigures());
    });
    MainScreen::AddIcon({.icon = "icon_Cloud",
                         .name = "btn_RestoreButton",
                         .title = "Dialogs/Cloud_Settings_DataRecovery_btn",
                         .rank = -MainScreen::Events, // before all others: his garden is at stake
                         .area = MainScreen::Everywhere,
                         .open = [] { return Question().has_value(); },
                         .tap = OpenQuestion});
}
