/*
 * Turns a named text message from the device's services into a typed signal. Receive looks the
 * name up in a static table, whose row tells whether anybody listens, how to read the text and
 * raise the signal, and whether to keep the text when nobody does. Rows read their text through
 * Fields, which throws on what it can't read; Receive catches that and reports it. Kept texts wait
 * in the singleton under their message's name until Replay sends them through Receive again, so
 * listeners must connect first and ask for the replay afterwards.
 */
#include "bridge/TarvoSdkListener.h"
#include "bridge/LogUtils.h"
#include "engine/Text.h"
#include "engine/Utf8.h"

namespace {
using Sdk = TarvoSdk;
using Listener = TarvoSdkListener;
using Ad = Sdk::AdEventType;
using Google = Sdk::GoogleEventType;
using Sns = Sdk::SnsEventType;
using Payment = Sdk::PaymentResult;

// No document that the game knows comes near this.
constexpr std::size_t Longest = 4 << 20;

// A message's text, cut at each mark. What is asked for and isn't there, or is no number, makes the message unreadable.
class Fields {
public:
    // The parts are views, so the text must outlive the Fields; in Receive it is a local that
    // lives through the raise. An empty text leaves no parts at all: Count is 0 and At(0) throws.
    explicit Fields(std::string_view text, char mark = '|') : text(text) {
        if (!text.empty()) parts = Text::Split(text, mark);
    }
    std::size_t Count() const { return parts.size(); }
    std::string At(std::size_t i) const {
        if (i >= parts.size()) throw std::invalid_argument("a field is missing");
        return std::string(parts[i]);
    }
    // Throws the same type as At, because that is the one type Receive catches and turns into a
    // report.
    template <class T = int> T Number(std::size_t i) const {
        if (const auto number = Text::ToWhole<T>(At(i))) return *number;
        throw std::invalid_argument("a field is no number");
    }
    // The services send some numbers only now and then, and not always as numbers.
    int Loose(std::size_t i, int missing) const {
        // Missing and unreadable differ here. With missing = 1, the text "shop" gives 1 for field
        // 1, but "shop|x" gives 0.
        return i < parts.size() ? Text::ToWhole<int>(parts[i]).value_or(0) : missing;
    }
    std::string Tag(std::size_t i) const { return i < parts.size() ? At(i) : "Default"; }

    // The whole text, uncut, for rows that pass it on or cut it at another mark.
    std::string_view text;

private:
    std::vector<std::string_view> parts;
};

// All queues the texts in the order they came; Last lets a new text replace the one before.
enum class Keep : std::uint8_t { Nothing, All, Last };
// Plain function pointers are enough: the signals are template arguments, so the lambdas below
// capture nothing.
struct Row {
    std::string name;
    bool (*heard)();
    void (*raise)(const Fields& fields);
    Keep keep = Keep::Nothing; // of what comes while nobody listens
};
// One listener on one of the events is enough. A row that raises two signals must name both here,
// or its message is dropped or kept while somebody listens to the other.
template <auto&... events> bool Heard() {
    return (events->Heard() || ...);
}
// The text goes on as it came.
template <auto& event> Row Pass(const char* name, Keep keep = Keep::Nothing) {
    // The text goes out with its marks; cutting it is left to the listener.
    return {name, Heard<event>, [](const Fields& f) { event->Raise(std::string(f.text)); }, keep};
}
// The message alone says it all.
template <auto& event, auto... what> Row Say(const char* name) {
    // The values come from the template arguments, so a text that comes along is ignored and can't
    // make the message unreadable.
    return {name, Heard<event>, [](const Fields&) { event->Raise(what...); }};
}

constexpr int Film = 2;
// For messages whose name already settles the kind. The first field is the tag, "Default" when
// there is none, and -1 stands for no reward.
template <Ad type, int kind> Row AdTag(const char* name) {
    return {name, Heard<Listener::OnAdEvent>,
            [](const Fields& f) { Listener::OnAdEvent->Raise(type, -1, f.Tag(0), kind); }};
}
// The kind is the second field here: "shop|3" gives kind 3, "shop" gives -1, and "shop|x" gives 0.
template <Ad type> Row AdTagAndKind(const char* name) {
    return {name, Heard<Listener::OnAdEvent>,
            [](const Fields& f) { Listener::OnAdEvent->Raise(type, -1, f.Tag(0), f.Loose(1, -1)); }};
}
Ad ClickOn(int kind) {
    constexpr Ad kinds[] = {Ad::RewardAdClicked, Ad::BannerAdClicked, Ad::IconAdClicked, Ad::NativeAdClicked};
    // The table starts at kind 2, so kind 3 takes index 1, the banner. The range check guards the
    // index; whatever lies outside, such as 1, 0 or -1, counts as a click on a full screen ad.
    return kind >= 2 && kind <= 5 ? kinds[kind - 2] : Ad::FullAdClicked;
}
void RaiseReward(const Fields& f) {
    // Fewer than two fields still count as a failed show rather than an unreadable message, so
    // whoever waits for the film's end gets an answer.
    if (f.Count() < 2) return Listener::OnAdEvent->Raise(Ad::RewardAdShowFailed, -1, "Default", Film);
    // Result, reward, tag: "0|5|shop" finishes with reward 5, and "1|5|shop" fails. Both numbers
    // are read strictly, so "0|x" raises nothing and is reported.
    const Ad type = f.Number(0) == 0 ? Ad::RewardAdShowFinished : Ad::RewardAdShowFailed;
    Listener::OnAdEvent->Raise(type, f.Number(1), f.Tag(2), Film);
}
// The kind comes first and the tag second. Kinds 1 and 2 have events of their own; "3|menu" goes
// out as AdShown with kind 3. A single field isn't read at all and counts as a full screen ad with
// the tag "Default".
void RaiseShown(const Fields& f) {
    if (f.Count() < 2) return Listener::OnAdEvent->Raise(Ad::FullAdShown, -1, "Default", 1);
    const int kind = f.Loose(0, 1);
    Ad shown = Ad::AdShown;
    if (kind == 1) shown = Ad::FullAdShown;
    if (kind == 2) shown = Ad::RewardAdShown;
    Listener::OnAdEvent->Raise(shown, -1, f.Tag(1), kind);
}
void RaiseClicked(const Fields& f) {
    if (f.Count() < 2) return Listener::OnAdEvent->Raise(Ad::FullAdClicked, -1, "Default", 1);
    // An unreadable kind becomes 0, which ClickOn takes for a full screen ad, while the listener
    // still gets the 0 as the kind.
    const int kind = f.Loose(0, 1);
    Listener::OnAdEvent->Raise(ClickOn(kind), -1, f.Tag(1), kind);
}

// The first field is the number that goes out with the result. When nobody listens, a kept text
// isn't read yet, so an unreadable one is reported only when it is replayed.
template <Payment result> Row Paid(const char* name, Keep keep = Keep::Nothing) {
    return {name, Heard<Listener::OnPaymentEvent>,
            [](const Fields& f) { Listener::OnPaymentEvent->Raise(result, f.Number(0)); }, keep};
}
void RaisePayload(const Fields& f) {
    // Both fields are read before the signal is raised, so a message without its payload raises
    // nothing.
    Listener::OnPaymentWithPayloadEvent->Raise(Payment::Success, f.Number(0), f.At(1));
}
void RaisePaymentFailure(const Fields& f) {
    // Read once, ahead of both signals: an unreadable number then stops the message before either
    // has gone out, and the two groups of listeners can't end up with different stories.
    const int id = f.Number(0);
    Listener::OnPaymentEvent->Raise(Payment::Failed, id);
    Listener::OnPaymentWithPayloadEvent->Raise(Payment::Failed, id, "");
}
void RaisePaymentValid(const Fields&) {
    // No single purchase is meant, so -1 takes the number's place.
    Listener::OnPaymentEvent->Raise(Payment::PaymentSystemValid, -1);
    Listener::OnPaymentSystemValid->Raise(true);
}

// "1" and nothing at all say that it went wrong.
bool WentWell(std::string_view result) {
    return !result.empty() && result != "1";
}
template <auto& event, Google good, Google bad> Row Login(const char* name) {
    return {name, Heard<event>, [](const Fields& f) { event->Raise(WentWell(f.text) ? good : bad); }};
}
// Two fields, the subject and its result: "top|0" raises good with "top", "top|1" raises bad with
// "top". With fewer fields nothing tells the subject, so "-1" takes its place and the result is
// bad.
template <auto& event, Google good, Google bad> Row Updated(const char* name) {
    return {name, Heard<event>, [](const Fields& f) {
                if (f.Count() < 2) return event->Raise(bad, "-1");
                event->Raise(WentWell(f.At(1)) ? good : bad, f.At(0));
            }};
}
// Zero is success and any other number is failure. The number isn't passed on; listeners get 0
// either way.
template <Sns good, Sns bad> Row Social(const char* name) {
    return {name, Heard<Listener::OnSNSEvent>,
            [](const Fields& f) { Listener::OnSNSEvent->Raise(f.Number(0) == 0 ? good : bad, 0); }};
}
template <bool submitted, bool good> Row Board(const char* name) {
    return {name, Heard<Listener::OnLeaderBoardEvent>, [](const Fields& f) {
                // The second field is needed only after a good load, where it holds what was
                // loaded. The other three rows make do with the board's name and send an empty
                // text, so "top" alone is a complete message for them.
                Listener::OnLeaderBoardEvent->Raise(submitted, good, f.At(0), !submitted && good ? f.At(1) : "");
            }};
}
void RaiseChallenge(const Fields& f) {
    // The other way round from Social: a number above zero is success. 3 gives ChallengeSuccess
    // with 3, while 0 gives ChallengeFailed with 0.
    const int result = f.Number(0);
    Listener::OnSNSEvent->Raise(result > 0 ? Sns::ChallengeSuccess : Sns::ChallengeFailed, result);
}
void RaiseNetwork(const Fields& f) {
    // Any number above zero counts as reachable; zero and negative numbers do not.
    const int reach = f.Number(0);
    Listener::OnNetworkChangedEvent->Raise(reach > 0 ? Sdk::NetworkStatus::StatusReachable
                                                     : Sdk::NetworkStatus::StatusNotReachable);
}
void RaiseServerResult(const Fields& f) {
    // Request, result, data: "12|0|ok" raises 12, true, "ok". The data field must be there after a
    // failure too, or the message is refused.
    Listener::OnReceiveServerResult->Raise(f.Number(0), f.Number(1) == 0, f.At(2));
}
void RaiseCached(const Fields& f) {
    // The path is asked for only when the result is 0, so "5|1" is complete and raises false, 5
    // and an empty path. The signal takes the result first, though the text has the request first.
    const bool good = f.Number(1) == 0;
    Listener::OnCacheUrlResult->Raise(good, f.Number(0), good ? f.At(2) : "");
}
void RaiseSubscription(const Fields& whole) {
    // This message is cut at commas, so the cut at "|" that Receive made is set aside and the
    // whole text is cut again.
    const Fields f(whole.text, ',');
    if (f.Count() < 2) return Listener::OnCheckSubscriptionResult->Raise(-1, 0);
    // The second number is read with 64 bits, so 5000000000 still fits, where an int would not
    // hold it.
    Listener::OnCheckSubscriptionResult->Raise(f.Number(0), f.Number<std::int64_t>(1));
}

// A new message needs a row here and a signal in the header. Names must be unique, because Find
// stops at the first match. A row that keeps its texts also needs a Replay under exactly the same
// name, or they stay in the queue unheard.
const Row Rows[] = {
    Say<Listener::OnInitialized>("onInitialized"),
    Say<Listener::OnRemoteConfigPrepared>("onRemoteConfigPrepared"),
    {"onNetworkChanged", Heard<Listener::OnNetworkChangedEvent>, RaiseNetwork},

    {"onReceiveReward", Heard<Listener::OnAdEvent>, RaiseReward},
    {"onAdShow", Heard<Listener::OnAdEvent>, RaiseShown},
    {"onAdClicked", Heard<Listener::OnAdEvent>, RaiseClicked},
    {"adDidClick", Heard<Listener::OnAdEvent>,
     [](const Fields& f) {
         const int kind = f.Loose(1, 1);
         Listener::OnAdEvent->Raise(ClickOn(kind), -1, f.Tag(0), kind);
     }},
    {"adReward", Heard<Listener::OnAdEvent>,
     [](const Fields& f) {
         Listener::OnAdEvent->Raise(Ad::RewardAdShowFinished, f.Loose(1, -1), f.Tag(0), Film);
         Log::Information("adReward : " + std::string(f.text));
     }},
    AdTag<Ad::FullAdClosed, 1>("onFullAdClosed"),
    AdTag<Ad::FullAdClicked, 1>("onFullAdClicked"),
    AdTag<Ad::RewardAdClosed, Film>("onVideoAdClosed"),
    AdTag<Ad::BannerAdClicked, 3>("onBannerAdClicked"),
    AdTag<Ad::CrossAdClicked, -1>("onCrossAdClicked"),
    AdTagAndKind<Ad::AdLoadCompleted>("adLoaded"),
    AdTagAndKind<Ad::AdLoadFailed>("adShowFailed"),
    AdTagAndKind<Ad::AdShown>("adDidShown"),
    AdTagAndKind<Ad::AdClosed>("adDidClose"),
    Pass<Listener::OnAdLoaded>("onAdLoaded"),
    Pass<Listener::OnOfferwallAdCredited>("onOfferwallAdCredited"),
    Say<Listener::OnResumeAdEvent>("OnResumeAd"),
    Say<Listener::OnPauseGameMusic>("onPauseGameMusic"),
    Say<Listener::OnResumeGameMusic>("onResumeGameMusic"),

    Pass<Listener::OnPaymentSuccessWithPurchase>("onPaymentSuccessWithPurchase", Keep::All),
    Paid<Payment::Success>("onPaymentSuccess", Keep::All),
    {"onPaymentSuccessWithPayload", Heard<Listener::OnPaymentWithPayloadEvent>, RaisePayload, Keep::All},
    Paid<Payment::Failed>("onPaymentFail"),
    Paid<Payment::Cancel>("onPaymentCanceled"),
    {"onPaymentFailure", Heard<Listener::OnPaymentEvent, Listener::OnPaymentWithPayloadEvent>, RaisePaymentFailure},
    Say<Listener::OnPaymentEvent, Payment::PaymentSystemError, -1>("onPaymentSystemError"),
    {"onPaymentSystemValid", Heard<Listener::OnPaymentEvent, Listener::OnPaymentSystemValid>, RaisePaymentValid},
    Pass<Listener::OnConsumeSuccess>("onConsumeSuccess"),
    Pass<Listener::OnConsumeError>("onConsumeError"),
    Pass<Listener::OnPaymentData>("onPaymentData"),
    Pass<Listener::OnReceivePaymentsPrice>("onReceiveBillPrices"),
    Pass<Listener::OnStoreLoaded>("onStoreLoaded"),
    {"onRestoreSuccess", Heard<Listener::OnRestoreSuccessEvent>,
     [](const Fields& f) { Listener::OnRestoreSuccessEvent->Raise(f.Number(0)); }},
    Say<Listener::OnRestoreFailureEvent>("onRestoreFailure"),

    Pass<Listener::OnFirestoreConnected>("onFirestoreConnected"),
    Pass<Listener::OnFirestoreConnectError>("onFirestoreConnectError"),
    Pass<Listener::OnFirestoreLinkError>("onFirestoreLinkError"),
    Pass<Listener::OnFirestoreUnlinked>("onFirestoreUnlinked"),
    Pass<Listener::OnFirestoreUnlinkedError>("onFirestoreUnlinkedError"),
    Pass<Listener::OnFirestoreReadData>("onFirestoreReadData"),
    Pass<Listener::OnFirestoreReadFail>("onFirestoreReadFail"),
    Pass<Listener::OnFirestoreSetSuccess>("onFirestoreSetSuccess"),
    Pass<Listener::OnFirestoreSetFail>("onFirestoreSetFail"),
    Pass<Listener::OnFirestoreUpdateSuccess>("onFirestoreUpdateSuccess"),
    Pass<Listener::OnFirestoreUpdateFail>("onFirestoreUpdateFail"),
    Pass<Listener::OnFirestoreMergeSuccess>("onFirestoreMergeSuccess"),
    Pass<Listener::OnFirestoreMergeFail>("onFirestoreMergeFail"),
    Pass<Listener::OnFirestoreSnapshot>("onFirestoreSnapshot"),
    Pass<Listener::OnCloudFunctionResult>("onCloudFunctionResult"),
    Pass<Listener::OnCloudFunctionFailed>("onCloudFunctionFailed"),

    Pass<Listener::OnSignInSuccess>("onSignInSuccess"),
    Pass<Listener::OnSignInFailed>("onSignInFailed"),
    Pass<Listener::OnReceiveIdCardVerifiedResult>("onReceiveIdCardVerifiedResult"),
    Pass<Listener::SignInAppleSuccess>("signInAppleSuccess"),
    Pass<Listener::SignInAppleFailure>("signInAppleFailure"),
    Pass<Listener::OnLoginAppleSuccess>("onLoginAppleSuccess"),
    Pass<Listener::OnLoginAppleFailed>("onLoginAppleFailed"),
    Pass<Listener::OnGameCenterLoginSuccessEvent>("onGameCenterLoginSuccess"),
    Say<Listener::OnGameCenterLoginFailureEvent>("onGameCenterLoginFailure"),
    Login<Listener::OnSilentLoginGoogleEvent, Google::SilentLoginSuccess, Google::SilentLoginFailed>(
        "onSilentLoginGoogle"),
    Login<Listener::OnLogoutGoogleEvent, Google::LogoutSuccess, Google::LogoutFailed>("onLogoutGoogle"),
    {"onLoginGoogleSuccess", Heard<Listener::OnLoginGoogleEvent>,
     [](const Fields& f) { Listener::OnLoginGoogleEvent->Raise(Google::LoginSuccess, std::string(f.text)); }},
    {"onLoginGoogleFailure", Heard<Listener::OnLoginGoogleEvent>,
     [](const Fields&) { Listener::OnLoginGoogleEvent->Raise(Google::LoginFailed, ""); }},

    Updated<Listener::OnUpdateLeaderBoardEvent, Google::UpdateLeaderBoardSuccess, Google::UpdateLeaderBoardFailed>(
        "onUpdateLeaderBoard"),
    Updated<Listener::OnUpdateAchievementEvent, Google::UpdateAchievementSuccess, Google::UpdateAchievementFailed>(
        "onUpdateAchievement"),
    Board<true, true>("onSubmitSuccess"),
    Board<true, false>("onSubmitFailure"),
    Board<false, true>("onLoadSuccess"),
    Board<false, false>("onLoadFailure"),

    Social<Sns::LoginSuccess, Sns::LoginFailed>("onReceiveLoginResult"),
    Social<Sns::InviteSuccess, Sns::InviteFailed>("onReceiveInviteResult"),
    Social<Sns::LikeSuccess, Sns::LikeFailed>("onReceiveLikeResult"),
    {"onReceiveChallengeResult", Heard<Listener::OnSNSEvent>, RaiseChallenge},
    Say<Listener::OnSNSEvent, Sns::LoginSuccess, 0>("snsLoginSuccess"),
    Say<Listener::OnSNSEvent, Sns::LoginFailed, 0>("snsLoginFailure"),
    Say<Listener::OnSNSEvent, Sns::ShareSuccess, 0>("snsShareSuccess"),
    Say<Listener::OnSNSEvent, Sns::ShareFailed, 0>("snsShareFailure"),
    Say<Listener::OnSNSEvent, Sns::ShareCancel, 0>("snsShareCancel"),
    Pass<Listener::OnShareSuccess>("onShareSuccess"),

    Pass<Listener::OnInAppMessageDisplayed>("onInAppMessageDisplayed", Keep::All),
    Pass<Listener::OnInAppMessageEvent>("onInAppMessageEvent"),
    Pass<Listener::OnDeepLinkReceived>("onDeepLinkReceived", Keep::Last),
    Pass<Listener::OnGameMessage>("onGameMessage"),
    Pass<Listener::OnChatMessage>("onChatMessage"),
    Pass<Listener::OnChatMessageChanged>("onChatMessageChanged"),
    Pass<Listener::OnChatMessageRemoved>("onChatMessageRemoved"),
    Pass<Listener::OnReceiveNotificationData>("onReceiveNotificationData"),

    {"onServerResult", Heard<Listener::OnReceiveServerResult>, RaiseServerResult},
    {"onCacheUrlResult", Heard<Listener::OnCacheUrlResult>, RaiseCached},
    {"onCheckSubscriptionResult", Heard<Listener::OnCheckSubscriptionResult>, RaiseSubscription},
    Pass<Listener::OnReceiveServerExtra>("onReceiveServerExtra"),
    Pass<Listener::OnSavedGameRead>("onSavedGameRead"),
    Pass<Listener::OnSaveGameSuccess>("onSaveGameSuccess"),
    Pass<Listener::OnSavedGameRead>("onSaveGameFailed"), // who reads saved games hears of both
    Pass<Listener::OnGetMoreGames>("onGetMoreGames"),
    Pass<Listener::OnLoadingPromotion>("onLoadingPromotion"),
    Say<Listener::OnCrossPromotionDisplayed>("onCrossPromotionDisplayed"),
    Pass<Listener::OnInvitedPlayerData>("onInvitedPlayerData"),
};
// The pointer leads into the static table, so nobody owns it; null means that the name is unknown.
// Upper and lower case matter.
const Row* Find(const std::string& name) {
    const auto row = std::ranges::find(Rows, name, &Row::name);
    return row == std::end(Rows) ? nullptr : row;
}
} // namespace

// Only looks the name up: it raises nothing and doesn't tell whether anybody listens.
bool TarvoSdkListener::Knows(const std::string& message) {
    return Find(message) != nullptr;
}
void TarvoSdkListener::Receive(const std::string& message, const std::string& received) {
    // A text above the limit is refused further down, so cleaning it would be wasted work.
    const std::string text = received.size() > Longest ? received : Utf8::Clean(received); // what is kept must be text
    // Comes before the checks, so whoever tests the game also hears messages that are unknown, too
    // long or without a listener. A replayed message is heard here a second time.
    OnMessage->Raise(message, text);
    // The text may hold what the player owns or is called: a log has no business with it.
    const auto refuse = [&](const std::string& why) {
        // The name is cut to 40 characters, since an unknown one may have any length.
        LogUtils::LogErrorToSDK("The services' message " + message.substr(0, 40) + ", " + std::to_string(text.size()) +
                                " bytes, counts for nothing: " + why);
    };
    const Row* row = Find(message);
    if (!row) return refuse("nobody knows it");
    if (text.size() > Longest) return refuse("it is too long");
    // Asked before the text is read, so a message that nobody wants costs no parsing and reports
    // no errors. An empty text isn't kept.
    if (!row->heard()) {
        if (row->keep == Keep::Nothing || text.empty()) return;
        // The first text kept under a name creates its queue.
        std::deque<std::string>& kept = Instance().kept[message];
        if (row->keep == Keep::Last) kept.clear();
        kept.push_back(text);
        return;
    }
    try {
        // The row reads its fields and raises its signal in this one call; a field that can't be
        // read ends it with the exception below.
        row->raise(Fields(text));
    } catch (const std::invalid_argument& problem) {
        refuse(problem.what());
    }
}

void TarvoSdkListener::Replay(const std::string& message) {
    std::deque<std::string>& kept = Instance().kept[message];
    // The count is fixed at the start because Receive puts a text back when still nobody listens.
    // Three kept texts take three rounds and end in their old order, instead of going round
    // forever. The check for an empty queue is for a listener that replays the same message
    // meanwhile.
    for (std::size_t count = kept.size(); count > 0 && !kept.empty(); --count) {
        // Taken out before Receive runs, since Receive may add to this queue or clear it, and a
        // reference to its front would not survive that.
        const std::string text = std::move(kept.front());
        kept.pop_front();
        Receive(message, text);
    }
}
void TarvoSdkListener::CompletedLoadPayData() {
    // Purchases without a payload go first. The third kind of kept purchase has its own replay in
    // the header.
    Replay("onPaymentSuccess");
    Replay("onPaymentSuccessWithPayload");
}
