#pragma once
#include "bridge/NativeBridge.h"
#include "engine/Routine.h"
#include "engine/Signal.h"

// The game's single door to the services of the device. Asking them never fails: what they can't answer reads as if it
// weren't there. Whatever takes time is answered by a signal of TarvoSdkListener, one frame later at the earliest.
class TarvoSdkBase : public Singleton<TarvoSdkBase>, public Living {
public:
    enum class Config : std::int32_t { Version = 9, PackageID = 10, UserID = 11 };
    enum class AdEventType : std::int32_t {
        FullAdLoadCompleted = 1,
        FullAdLoadFailed,
        RewardAdLoadFailed,
        RewardAdLoadCompleted,
        RewardAdShown,
        RewardAdShowFinished,
        RewardAdShowFailed,
        RewardAdClosed,
        RewardAdClicked,
        FullAdClosed,
        FullAdShown,
        FullAdClicked,
        BannerAdClicked,
        CrossAdClicked,
        AdLoadCompleted,
        AdLoadFailed,
        AdShown,
        AdClosed,
        AdClicked,
        IconAdClicked,
        NativeAdClicked
    };
    enum class PaymentResult : std::int32_t { Success = 1, Failed, Cancel, PaymentSystemError, PaymentSystemValid };
    enum class GoogleEventType : std::int32_t {
        SilentLoginSuccess,
        SilentLoginFailed,
        LoginSuccess,
        LoginFailed,
        LogoutSuccess,
        LogoutFailed,
        UpdateLeaderBoardSuccess,
        UpdateLeaderBoardFailed,
        UpdateAchievementSuccess,
        UpdateAchievementFailed
    };
    enum class SnsEventType : std::int32_t {
        LoginSuccess = 1,
        LoginFailed,
        InviteSuccess,
        InviteFailed,
        ChallengeSuccess,
        ChallengeFailed,
        LikeSuccess,
        LikeFailed,
        ShareSuccess,
        ShareFailed,
        ShareCancel
    };
    enum class NetworkStatus : std::int32_t {
        StatusUnknown = -1,
        StatusNotReachable,
        StatusReachableViaWWAN,
        StatusReachableViaWiFi,
        StatusReachable
    };
    // Who vouches for an account. Each is known to the services by its text.
    static constexpr const char *ProviderID_Email = "password", *ProviderID_Google = "google",
                                *ProviderID_FaceBook = "facebook", *ProviderID_Apple = "apple",
                                *ProviderID_GameCneter = "gamecenter";

    TarvoSdkBase();
    // Other services than those of this device.
    void Use(std::unique_ptr<NativeBridge> other) { bridge = std::move(other); }

    // ---- The game's life. InitAsync ends when the services are ready, or after ten seconds without them. The boot
    // starts it; whoever needs the services for his own start waits for IsReady.
    Routine InitAsync();
    bool IsReady() const { return isReady; }
    void OnStart() { Call("onStart"); }
    void OnResume() { Call("onResume"); }
    void OnPause() { Call("onPause"); }
    void OnStop() { Call("onStop"); }
    void OnDestroy() { Call("onDestroy"); }
    void OnExit() { Call("onQuit"); } // the store's own way out, which may ask
    void OnKill() { Call("onKill"); }
    // The services end the game; it saves before, as when its window is closed.
    inline static PerRun<Signal<>> OnEnd;

    // ---- The device
    std::string GetConfig(Config id); // "_" where there is none
    std::string GetLocation() { return Text("getLocation"); }
    std::string GetPlatform() { return Text("getPlatform"); }                   // "android", "ios", "windows"
    std::string IsCNProviderPlatform() { return Text("isCNProviderPlatform"); } // the store's channel in China
    std::string GetPushToken() { return Text("getPushToken"); }
    bool CheckAppInstalled(const std::string& packageName) { return Is("checkAppInstalled", packageName); }
    void CopyText(const std::string& text) { Call("copyText", text); }
    void Vibrate(const std::string& cue) { Call("vibrate", cue); }
    // Waiting for an answer shows; whoever gets one hides it, also when nothing is shown.
    void ShowProgressBar();
    void HideProgressBar();

    // ---- Values that the server may tune; empty, 0 and false when it has none
    std::string GetRemoteConfigString(const std::string& key) { return Text("getRemoteConfigString", key); }

    // ---- Ads
    bool HasRewardAd() { return Is("hasRewardAd"); }
    bool IsAdSystemAvailable() { return Is("isAdSystemAvailable"); }
    void ShowAd(const std::string& tag) { Call("showFullAd", tag); }
    void ShowRewardAd(const std::string& tag, int rewardId) { Call("showRewardAd", tag, rewardId); }

    // ---- The store
    void PayWithPayload2(int billingId, const std::string& itemId, const std::string& payload) {
        Call("pay", billingId, itemId, payload);
    }
    // What was paid for and not consumed comes again; -1 asks about everything.
    void HasPaid(int billingId) { Call("query", billingId); }
    void ConsumePurchase(const std::string& purchaseToken) { Call("consumePurchase", purchaseToken); }
    // {"price": "$4.99", "usd": "4.99", "title", "descStr"}, or {}.
    std::string GetPaymentData(int billingId);
    void GetPaymentDataAsyn(int billingId) { Call("getPaymentDataAsyn", billingId); }

    // ---- Accounts
    void SignIn() { Call("signIn"); }
    void SignOutFirestore() { Call("signOutFirestore"); }
    // The next SignIn takes the account of this one.
    void SetSignInProvider(const std::string& provider, const std::string& email, const std::string& password) {
        Call("setSignInProvider", provider, email, password);
    }
    void SignInWithPlayGames() { Call("signInWithPlayGames"); }
    void SignInWithFacebook() { Call("signInWithFacebook"); }
    void SignInWithEmailAndPassword(const std::string& email, const std::string& password) {
        Call("signInWithEmailAndPassword", email, password);
    }
    void SignInWith(const std::string& channel) { Call("signInWith", channel); } // "qq", "wechat", "": the store's
    void LogoutFacebook() { Call("logoutFacebook"); }
    void UnlinkProvider(const std::string& provider) { Call("unlinkProvider", provider); }
    bool CanUnlink(const std::string& provider) { return Is("canUnlink", provider); }
    bool IsProviderLinked(const std::string& provider) { return Is("isProviderLinked", provider); }
    std::string GetProviderLinkedDisplayName(const std::string& provider) {
        return Text("getProviderLinkedDisplayName", provider);
    }
    bool IsAnonymous() { return Is("isAnonymous"); }
    std::string GetFirebaseUserId() { return Text("getFirebaseUserId"); } // empty: nobody is signed in

    // ---- Documents in the cloud
    void ReadFirestore(const std::string& collection) { Call("readFirestore", collection); }
    void ReadFirestore(const std::string& collection, const std::string& documentId) {
        Call("readFirestore", collection, documentId);
    }
    void SetFirestore(const std::string& collection, const std::string& json) {
        if (!json.empty()) Call("setFirestore", collection, json);
    }
    void UpdateFirestore(const std::string& collection, const std::string& updateId, const std::string& json) {
        Call("updateFirestore", collection, updateId, json);
    }
    void SnapshotFirestore(const std::string& collection) { Call("snapshotFirestore", collection); }
    void CloudFunction(const std::string& name, const std::string& json) { Call("cloudfunction", name, json); }
    void ClubListenChat(const std::string& leagueId, const std::string& url) {
        Call("listen", url, "chats/" + leagueId);
    }

    // ---- Reminders; UPushNotification is the way to them
    void PushLocalNotification(const std::string& key, const std::string& title, const std::string& content,
                               int seconds) {
        Call("pushLocalMessage", key, title, content, seconds, 0, false, "", "");
    }
    void CancelLocalNotification(const std::string& key) { Call("cancelLocalMessage", key); }

    // ---- Reports; AnalyticsUtils and QZAnalyticsHelper are the way to them
    void LogError(const std::string& text) { Call("logError", text); }
    void TrackEvent(const std::string& category, const std::string& pairs) { Call("trackEvent", category, pairs); }
    void TrackMainLine(const std::string& label, int value) { Call("trackMainLine", label, value); }
    void RecordCoreAction(const std::string& label, int count) { Call("recordCoreAction", label, count); }
    void CommitCoreAction(const std::string& label) { Call("commitCoreAction", label); }
    void TrackActivityStart(const std::string& label, const std::string& catalog) {
        Call("trackActivityStart", label, catalog);
    }
    void TrackActivityStep(const std::string& label, int value) { Call("trackActivityStep", label, value); }
    void TrackActivityEnd(const std::string& label) { Call("trackActivityEnd", label); }
    void TrackActivityEvent(const std::string& label, const std::string& catalog, float value, bool iap) {
        Call("trackActivityEvent", label, catalog, value, iap);
    }
    void SetUserProperty(const std::string& key, const std::string& value) { Call("setUserProperty", key, value); }
    void SaveUserAttribute(const std::string& json) { Call("saveUserAttribute", json); }
    void TrackEngagement(std::int64_t seconds) { Call("trackEngagement", seconds); }

    // ---- Pages, other games, friends
    void DisplayUrl(const std::string& title, const std::string& url) { Call("displayUrl", title, url); }
    void AppFeedback();
    void OpenUrl(const std::string& url) { Call("openUrl", url); }
    void OpenPromoteUrl(const std::string& packageName, const std::string& url) {
        Call("openPromoteUrl", packageName, url);
    }
    void GetApp(const std::string& packageName) { Call("getApp", packageName); }
    void Rate() { Call("rate"); }
    void ShowUserAgreementDialog() { Call("showUserAgreementDialog"); }
    void ShowPrivacyDialog() { Call("showPrivacyDialog"); }
    void ShareOnFacebook(const std::string& tag) { Call("shareOnFacebook", tag); }
    void DisplayLeaderboards() { Call("showGoogleLeaderBoards"); }
    void DisplayArchievements() { Call("showGoogleAchievements"); }
    void UpdateArchievement(const std::string& id, int step) { Call("updateGoogleAchievement", id, step); }
    void UpdateLeaderboard(const std::string& id, std::int64_t score) { Call("updateGoogleLeaderBoard", id, score); }

    // ---- Nothing uses these yet
    int GetRemoteConfigInt(const std::string& key) { return Number("getRemoteConfigInt", key); }
    bool GetRemoteConfigBoolean(const std::string& key) { return Is("getRemoteConfigBoolean", key); }
    void ShowRewardedInterstitial(const std::string& tag, int rewardId) {
        Call("showRewardedInterstitial", tag, rewardId);
    }
    void GetPaymentDatasAsyn(const std::string& billingIds) { Call("getPaymentDatasAsyn", billingIds); } // "1,2"
    void EarnVirtualCurrency(const std::string& label, const std::string& item, int value, int current) {
        Call("earnVirtualCurrency", label, item, value, current);
    }
    void InAppReview() { Call("inAppReview"); }

private:
    template <class... A> Json Call(const char* operation, const A&... arguments) {
        return Ask(operation, Json::List{Json(arguments)...});
    }
    template <class... A> std::string Text(const char* operation, const A&... arguments) {
        return Call(operation, arguments...).ToText();
    }
    template <class... A> bool Is(const char* operation, const A&... arguments) {
        return Call(operation, arguments...) == Json(true);
    }
    int Number(const char* operation, const std::string& about);
    Json Ask(const char* operation, const Json::List& arguments);
    std::unique_ptr<NativeBridge> bridge;
    bool hasInit = false, isReady = false, progress = false;
};
using TarvoSdk = TarvoSdkBase;
