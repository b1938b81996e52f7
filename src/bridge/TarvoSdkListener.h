#pragma once
#include "bridge/TarvoSdkBase.h"
#include <deque>

// Hears what the services of the device have to say, and turns each message into one signal. The rest of the game
// connects to these, and never sees a message itself. One that can't be read is reported by its name and size, and
// changes nothing.
class TarvoSdkListener : public Singleton<TarvoSdkListener> {
public:
    // As the services send it. The game may do the same: what it learned by another way then reaches everybody alike.
    static void Receive(const std::string& message, const std::string& text);
    static bool Knows(const std::string& message);

    template <class... A> using Event = PerRun<Signal<A...>>;
    using TextEvent = Event<const std::string&>;

    // Each message and its text, for whoever tests the game.
    inline static Event<const std::string&, const std::string&> OnMessage;

    inline static Event<> OnInitialized, OnRemoteConfigPrepared;
    inline static Event<TarvoSdk::NetworkStatus> OnNetworkChangedEvent;

    // ---- Ads: what happened, the reward that was asked for (-1: none), the placement's tag, and the kind of ad:
    // 1 full screen, 2 rewarded film, 3 banner, 4 icon, 5 native
    inline static Event<TarvoSdk::AdEventType, int, const std::string&, int> OnAdEvent;
    inline static TextEvent OnAdLoaded, OnOfferwallAdCredited;
    inline static Event<> OnResumeAdEvent, OnPauseGameMusic, OnResumeGameMusic;

    // ---- The store. What was bought before anybody listens is kept.
    inline static TextEvent OnPaymentSuccessWithPurchase; // payID|orderID|purchaseToken|payload
    inline static Event<TarvoSdk::PaymentResult, int> OnPaymentEvent;
    inline static Event<TarvoSdk::PaymentResult, int, const std::string&> OnPaymentWithPayloadEvent;
    inline static TextEvent OnConsumeSuccess, OnConsumeError; // token; token|code|text
    inline static TextEvent OnPaymentData;                    // payID|{"price" ...}
    inline static TextEvent OnReceivePaymentsPrice, OnStoreLoaded;
    inline static Event<bool> OnPaymentSystemValid;
    inline static Event<int> OnRestoreSuccessEvent;
    inline static Event<> OnRestoreFailureEvent;
    // Brings what was kept, each once, also when it is put back meanwhile.
    static void CompletedLoadPayData();
    static void OnHandlePaymentPurchaseData() { Replay("onPaymentSuccessWithPurchase"); }
    static void AddPaymentPurchaseData(std::string purchase) {
        Instance().kept["onPaymentSuccessWithPurchase"].push_back(std::move(purchase));
    }

    // ---- Accounts and documents: collection|{...} or collection|id|{...}
    inline static TextEvent OnFirestoreConnected, OnFirestoreConnectError, OnFirestoreLinkError, OnFirestoreUnlinked,
        OnFirestoreUnlinkedError;
    inline static TextEvent OnFirestoreReadData, OnFirestoreReadFail, OnFirestoreSetSuccess, OnFirestoreSetFail,
        OnFirestoreUpdateSuccess, OnFirestoreUpdateFail, OnFirestoreMergeSuccess, OnFirestoreMergeFail,
        OnFirestoreSnapshot;
    inline static TextEvent OnCloudFunctionResult, OnCloudFunctionFailed; // function|{...}
    inline static TextEvent OnSignInSuccess, OnSignInFailed;              // channel|open id
    inline static TextEvent OnReceiveIdCardVerifiedResult, SignInAppleSuccess, SignInAppleFailure, OnLoginAppleSuccess,
        OnLoginAppleFailed, OnGameCenterLoginSuccessEvent;
    inline static Event<> OnGameCenterLoginFailureEvent;
    inline static Event<TarvoSdk::GoogleEventType> OnSilentLoginGoogleEvent, OnLogoutGoogleEvent;
    inline static Event<TarvoSdk::GoogleEventType, const std::string&> OnLoginGoogleEvent, OnUpdateLeaderBoardEvent,
        OnUpdateAchievementEvent;

    // ---- Messages to the player, friends, other games
    inline static TextEvent OnInAppMessageDisplayed, OnInAppMessageEvent; // the first is kept until somebody listens
    static void ReplayInAppMessages() { Replay("onInAppMessageDisplayed"); }
    inline static TextEvent OnDeepLinkReceived; // the last one is kept
    static void ReplayDeepLink() { Replay("onDeepLinkReceived"); }
    inline static TextEvent OnGameMessage; // action|what with
    inline static TextEvent OnChatMessage, OnChatMessageChanged, OnChatMessageRemoved;
    inline static TextEvent OnShareSuccess, OnReceiveNotificationData, OnReceiveServerExtra, OnSavedGameRead,
        OnSaveGameSuccess, OnGetMoreGames, OnLoadingPromotion, OnInvitedPlayerData;
    inline static Event<> OnCrossPromotionDisplayed;
    inline static Event<TarvoSdk::SnsEventType, int> OnSNSEvent;
    // Whether something was submitted, not loaded; whether it went well; the board; what it holds.
    inline static Event<bool, bool, const std::string&, const std::string&> OnLeaderBoardEvent;
    inline static Event<int, bool, const std::string&> OnReceiveServerResult; // request, went well, data
    inline static Event<bool, int, const std::string&> OnCacheUrlResult;      // went well, request, path
    inline static Event<int, std::int64_t> OnCheckSubscriptionResult;

private:
    static void Replay(const std::string& message);
    std::map<std::string, std::deque<std::string>> kept; // by message, oldest first
};
