/*
 * Signs the player in to his cloud account and remembers on the device whose account it is.
 * SignInAs starts an attempt, through the serverless functions in China and through TarvoSdk
 * elsewhere, and the answer comes back as a TarvoSdkListener event to OnFirestoreConnectSuccess or
 * OnFirestoreConnectFail. Success fills firestoreID and isTrusted, and for a trusted account has
 * ServerManager compare the gardens. isRunning, began and pause keep the silent attempts apart.
 * Install has to run before the first attempt, or nobody hears its answer.
 */
#include "cloud/RestoreUtils.h"
#include "bridge/CloudDocument.h"
#include "bridge/GameUtil.h"
#include "bridge/QZAnalyticsHelper.h"
#include "bridge/Region.h"
#include "bridge/TarvoSdkListener.h"
#include "cloud/ServerManager.h"
#include "definitions/GameActionHandler.h"
#include "definitions/Remote.h"
#include "engine/Moments.h"
#include "engine/Time.h"
#include "foundation/Game.h"
#include "foundation/SceneAttachment.h"
#include "foundation/Terms.h"
#include "foundation/TimerSystem.h"
#include "hud/GiftCodes.h"
#include "persistence/Player.h"
#include "persistence/Prefs.h"
#include "purchases/OrderBook.h"
#include "ui/Messages.h"
#include "ui/Toast.h"

namespace {
// Last is overwritten by whichever account connects, and only names him in error reports until the
// next answer. Trusted changes by the rules of IsTrusted, and is deleted when he becomes somebody
// else.
constexpr const char *Last = "last_firebase_id", *Trusted = "security_firestoreId";
// In China: as whom others know him.
constexpr const char *QQ = "qq_bind_openid", *WeChat = "wechat_bind_openid", *Channel = "cnPlatform_bind_openid",
                     *ChannelName = "cnPlatform_type";

// Errors are reported under the name by which support finds him.
void TellReports(const std::string& account) {
    if (!account.empty()) GameRun::Current().errors.who = account;
}
void ShowAccount() {
    if (const auto account = UIManager::GetUIByPrefabName("UIPanel_AccountLogin")) account->Refresh();
}
} // namespace

void RestoreUtils::SignIn() {
    Instance().SignInAs(Known());
}
void RestoreUtils::SignInAs(const Person& person) {
    isRunning = true;
    hasLoginFailed = false;
    // Both the patience of IsFirestoreLoginning and the pause between silent attempts are counted
    // from here, so each attempt has to set it, whoever asked for it.
    began = Time::UnscaledNow();
    TellReports(SaveUtils::GetString(Last));
    if (ServerlessConnect::IsCN())
        InitFirestoreServerless(person);
    else
        TarvoSdk::Instance().SignIn();
}
RestoreUtils::Person RestoreUtils::Known() {
    // The first key with a name wins, the store before the messengers. When none has one, the
    // empty Person that comes back is what IsAnonymous takes for "nobody vouches for him".
    for (const auto& [channel, key] :
         {std::pair(SaveUtils::GetString(ChannelName), Channel), {"qq", QQ}, {"wechat", WeChat}})
        if (std::string name = SaveUtils::GetString(key); !name.empty()) return {channel, std::move(name)};
    return {};
}
// One at a time: each has an account of its own.
void RestoreUtils::Know(const Person& person) {
    // Without this a repeated sign-in by the same person would delete Trusted, and any account
    // that answered next would be trusted.
    if (person == Known()) return;
    // Trusted goes too: it was the account of the former person. {"qq", "abc"} then leaves only
    // qq_bind_openid = "abc"; a store also leaves its channel name, which Known needs to tell
    // whose name it is.
    for (const char* key : {QQ, WeChat, Channel, ChannelName, Trusted}) SaveUtils::DeleteKey(key);
    const bool isStore = person.channel != "qq" && person.channel != "wechat";
    SaveUtils::SetString(isStore ? Channel : person.channel == "qq" ? QQ : WeChat, person.name);
    if (isStore) SaveUtils::SetString(ChannelName, person.channel);
}
bool RestoreUtils::IsAnonymous() {
    return ServerlessConnect::IsCN() ? Known().name.empty() : TarvoSdk::Instance().IsAnonymous();
}
// In China: a store or a messenger has said who he is, else his device does. His account has to answer before he is
// somebody else here.
void RestoreUtils::InitFirestoreServerless(const Person& person) {
    const bool isNamed = !person.name.empty();
    const Promise<Json> answer = ServerlessConnect::SignIn(
        "vq_init_firestore",
        Json::Object{{"platform", isNamed ? person.channel : ServerlessConnect::GetDevicePlatform()},
                     {"openid", isNamed ? person.name : QZUserModel::Player::Instance().Id}});
    Living& owner = SceneAttachment::Instance();
    answer.Then(owner, [=](const Json&) {
        // Only now, when the account has answered: after a failure the device still knows the
        // former person.
        if (isNamed) Know(person);
        if (!ServerlessConnect::IsCN()) return SignIn(); // the server knows better
        TarvoSdkListener::Receive("onFirestoreConnected", "serverless");
    });
    answer.Catch(owner, [](const std::string& reason) {
        // Put together as the SDK's errors are, code first, because OnFirestoreConnectFail cuts
        // the text at the bar.
        TarvoSdkListener::Receive("onFirestoreConnectError", "ERROR_NETWORK|" + reason);
    });
}
// "qq|his name there"; without a name the store has only answered.
void RestoreUtils::OnSignInSuccess(const std::string& answer) {
    // "qq|abc" gives the channel "qq" and the name "abc". "qq" has no bar and "qq|" nothing after
    // it, so both end here.
    const std::size_t end = answer.find('|');
    if (end == answer.npos || end + 1 == answer.size()) return;
    const Person person{answer.substr(0, end), answer.substr(end + 1)};
    if (!Game::IsLoaded()) return Know(person); // his garden isn't there yet, and the start signs in later
    // This has to come before the new sign-in: its success calls TakeOffCanSendServerMessage, and
    // after that nothing may be sent until the gardens are compared again.
    ServerManager::SaveBeforeLeaving();
    Instance().SignInAs(person);
}
bool RestoreUtils::IsLinked(const std::string& provider) {
    return ServerlessConnect::IsCN() ? Known().channel == provider : TarvoSdk::Instance().IsProviderLinked(provider);
}
// The services may forget to answer.
bool RestoreUtils::IsFirestoreLoginning() {
    // In seconds. After that isRunning may still be true, but it no longer keeps SignInIfNeeded or
    // the timer from trying again.
    constexpr double patience = 30;
    return Instance().isRunning && Time::UnscaledNow() - Instance().began < patience;
}
void RestoreUtils::SignInWith(const std::string& provider, std::string address, std::string password) {
    RestoreUtils& self = Instance();
    TarvoSdk& sdk = TarvoSdk::Instance();
    // Kept beyond this call because the answer may be that the credential belongs to another
    // account; SwitchAccount then signs in with the same data.
    self.asked = {provider, std::move(address), std::move(password)};
    self.isAsked = true;
    if (ServerlessConnect::IsCN()) return sdk.SignInWith(provider);
    sdk.ShowProgressBar(); // nobody asks twice
    if (provider == TarvoSdk::ProviderID_Email)
        sdk.SignInWithEmailAndPassword(self.asked.address, self.asked.password);
    else if (provider == TarvoSdk::ProviderID_FaceBook) {
        sdk.LogoutFacebook(); // else it takes whoever was there last
        sdk.SignInWithFacebook();
    } else
        sdk.SignInWithPlayGames();
}
void RestoreUtils::UnlinkProvider(const std::string& provider) {
    TarvoSdk::Instance().ShowProgressBar();
    TarvoSdk::Instance().UnlinkProvider(provider);
}

bool RestoreUtils::IsTrusted(const std::string& account, bool isChosen) {
    // Comes first, so that an anonymous account is never written down as the trusted one.
    if (IsAnonymous()) return ServerlessConnect::IsCN(); // nobody could find it again
    // If A is trusted and B connects by itself, A stays and the answer is false. If the player
    // asked for B, or none was trusted yet, B is written down and the answer is true.
    if (isChosen || SaveUtils::GetString(Trusted).empty()) SaveUtils::SetString(Trusted, account);
    return SaveUtils::GetString(Trusted) == account;
}
// The documents are asked for last: they are those of this account.
void RestoreUtils::OnFirestoreConnectSuccess() {
    TarvoSdk& sdk = TarvoSdk::Instance();
    sdk.HideProgressBar();
    isRunning = false;
    pause = FirstPause;
    // The player's wish counts for one answer. If it stayed set, a later silent sign-in with
    // another account would pass for his choice.
    const bool isChosen = std::exchange(isAsked, false);
    // What ServerManager knows belongs to the former account; it has to be dropped before the new
    // one is compared.
    ServerManager::TakeOffCanSendServerMessage();
    firestoreID = sdk.GetFirebaseUserId();
    isTrusted = !firestoreID.empty() && IsTrusted(firestoreID, isChosen);
    // A connection without an id counts as not signed in: FirestoreID stays empty, so the timer
    // tries again.
    if (!firestoreID.empty()) {
        SaveUtils::SetString(Last, firestoreID);
        TellReports(firestoreID);
        if (IsAnonymous())
            QZAnalyticsHelper::AdjustTrack("anonymous_login");
        else
            GameActionHandler::RegisterAction({.type = GameActionTypeID::Login});
        if (ServerlessConnect::IsCN()) {
            const Promise<Json> values = ServerlessConnect::Call("vq_get_remote_config", {});
            values.Then([](const Json& all) {
                for (const auto& [key, text] : all.Members()) RemoteConfig::Offer(key, text.ToText());
            });
        } else
            ServerlessConnect::SignIn("vq_get_token", Json::Object{{"uid", firestoreID}});
        CloudDocument::RequestAll();
        // Needs isTrusted from above, as the comparison asks IsFirestoreUpdate what it may do.
        if (isTrusted) ServerManager::Compare();
    }
    UIManager::CloseUIPanel("UIPanel_EmailLogin");
    ShowAccount();
}

// "ERROR_EMAIL_ALREADY_IN_USE|...": what comes after the bar is for developers.
void RestoreUtils::OnFirestoreConnectFail(const std::string& answer) {
    TarvoSdk::Instance().HideProgressBar();
    isRunning = false;
    if (GameUtil::IsDebugVersion()) Toast::ShowScreenTipFlyTip(answer, InfoTextColorID::Red);
    // A silent attempt also fails silently, and the timer repeats it.
    if (!std::exchange(isAsked, false)) return;
    const std::string code = answer.substr(0, answer.find('|'));
    if (code == "ERROR_CREDENTIAL_ALREADY_IN_USE" || code == "ERROR_EMAIL_ALREADY_IN_USE") {
        // While he is still signed in with the old account: SwitchAccount signs out of it.
        ServerManager::SaveBeforeLeaving();
        UIManager::CloseUIPanel("UIPanel_EmailLogin"); // the account stays open: there he sees how it goes on
        UIPanel_EasyPopup::Open({.title = Say("Script/Android_BackExitConfirm_Header2"),
                                 .content = Say("window.accounterror.tips4"),
                                 .funcAction = [this] { SwitchAccount(); }});
    } else if (code != "ERROR_CANCELED" && !GameUtil::IsDebugVersion())
        Toast::ShowScreenTipFlyTip(
            Say(code == "ERROR_WRONG_PASSWORD" ? "window.account.wrongpassword" : "window.account.unboundfailed"));
}
// The garden stays as it is. If the other account has one too, the player is asked which he wants.
void RestoreUtils::SwitchAccount() {
    // The new account starts with nothing left of the old one: saving is off, the id and both keys
    // are gone. The provider has to be set before SignIn, and asked is copied there before it is
    // emptied, so that the password doesn't stay here.
    TarvoSdk& sdk = TarvoSdk::Instance();
    ServerManager::TakeOffCanSendServerMessage();
    sdk.SignOutFirestore();
    for (const char* key : {Last, Trusted}) SaveUtils::DeleteKey(key);
    firestoreID.clear();
    isTrusted = false;
    sdk.SetSignInProvider(asked.provider, asked.address, asked.password);
    asked = {};
    // Set anew, as the failure had used it up: the account that answers is one he chose, and a
    // further failure is shown to him.
    isAsked = true;
    SignIn();
    sdk.ShowProgressBar();
}

void RestoreUtils::Install() {
    // The trusted account, not the one signed in at the moment; the two can differ.
    OrderBook::Account.Answer([] { return SaveUtils::GetString(Trusted); });
    GiftCodes::SignIn.Answer(SignIn);
    TarvoSdkListener::OnSignInSuccess->Connect(OnSignInSuccess);
    TarvoSdkListener::OnSignInFailed->Connect([](auto& text) {
        if (!text.empty() && text != "{}") Log::Warning("------------OnSignInFailed Error,result:" + text);
        Instance().OnFirestoreConnectFail(text);
    });
    TarvoSdkListener::OnLoginGoogleEvent->Connect([](TarvoSdk::GoogleEventType what, const std::string& id) {
        if (what == TarvoSdk::GoogleEventType::LoginSuccess) Instance().googleID = id;
        if (what != TarvoSdk::GoogleEventType::LoginFailed) return;
        Instance().hasLoginFailed = true;
        Log::Warning("Google LoginFailed!");
    });
    TarvoSdkListener::OnFirestoreConnected->Connect([](auto&) { Instance().OnFirestoreConnectSuccess(); });
    TarvoSdkListener::OnFirestoreConnectError->Connect([](auto& text) { Instance().OnFirestoreConnectFail(text); });
    // Makes the handler for both events, which differ in their message alone. The term is kept as
    // a bare pointer, so it has to be a literal.
    const auto unlinked = [](const char* term) {
        return [term](const std::string&) {
            TarvoSdk::Instance().HideProgressBar();
            Toast::ShowScreenTipFlyTip(Say(term));
            ShowAccount();
        };
    };
    TarvoSdkListener::OnFirestoreUnlinked->Connect(unlinked("window.account.unboundsuccess"));
    TarvoSdkListener::OnFirestoreUnlinkedError->Connect(unlinked("window.account.unboundfailed"));
    TarvoSdkListener::OnNetworkChangedEvent->Connect([](TarvoSdk::NetworkStatus status) {
        if (status != TarvoSdk::NetworkStatus::StatusNotReachable && Game::State() == GameStateID::InLevel)
            SignInIfNeeded();
    });
    // The cloud may have had a bad moment. It is asked ever more seldom.
    TimerSystem::Instance().OnUpdatePerSecond.Connect([] {
        constexpr double longest = 1800;
        RestoreUtils& self = Instance();
        // Measured from the start of the last attempt. With failures only, the pauses are 40, 80,
        // 160, 320, 640 and 1280 seconds, then 1800 each time; a success sets it back to 40.
        if (!FirestoreID().empty() || IsFirestoreLoginning() || Time::UnscaledNow() < self.began + self.pause) return;
        if (!Game::IsLoaded()) return; // the start signs in
        self.pause = std::min(2 * self.pause, longest);
        SignIn();
    });
    Moments::Enter("load", "player data", SignInIfNeeded);
}
