#include "bridge/TarvoSdkListener.h"
#include "QuietRun.h"

namespace {
using Listener = TarvoSdkListener;

struct ListenerTest : testing::Test {
    QuietRun run;
    std::string heard;
    // Writes down what a signal says.
    template <class... A> void Hear(const PerRun<Signal<A...>>& event) {
        event->Connect([this](A... said) { ((heard += Text(said) + " "), ...); });
    }
    template <class T> static std::string Text(const T& said) {
        if constexpr (std::is_convertible_v<T, std::string>)
            return said;
        else
            return std::to_string(std::int64_t(said));
    }
    std::string Say(const std::string& message, const std::string& text) {
        heard.clear();
        Listener::Receive(message, text);
        return heard;
    }
};

TEST_F(ListenerTest, MessagesBecomeSignals) {
    Hear(Listener::OnAdEvent);
    Hear(Listener::OnPaymentEvent);
    Hear(Listener::OnPaymentWithPayloadEvent);
    Hear(Listener::OnNetworkChangedEvent);
    Hear(Listener::OnSNSEvent);
    Hear(Listener::OnUpdateAchievementEvent);
    Hear(Listener::OnSilentLoginGoogleEvent);
    Hear(Listener::OnLeaderBoardEvent);
    Hear(Listener::OnReceiveServerResult);
    Hear(Listener::OnCacheUrlResult);
    Hear(Listener::OnCheckSubscriptionResult);
    Hear(Listener::OnFirestoreReadData);
    Hear(Listener::OnSavedGameRead);
    struct Case {
        const char *message, *text, *heard;
    };
    for (const Case& c : {
             Case{"onReceiveReward", "0|3|Shop", "6 3 Shop 2 "},
             {"onReceiveReward", "1|3", "7 3 Default 2 "},
             {"onReceiveReward", "", "7 -1 Default 2 "},
             {"onAdShow", "2|Bar", "5 -1 Bar 2 "},
             {"onAdClicked", "4|Bar", "20 -1 Bar 4 "},
             {"onAdClicked", "Bar", "12 -1 Default 1 "},
             {"adDidClick", "Bar|3", "13 -1 Bar 3 "},
             {"adDidClose", "Bar|2", "18 -1 Bar 2 "},
             {"adReward", "Bar|7", "6 7 Bar 2 "},
             {"adLoaded", "Bar|x", "15 -1 Bar 0 "},
             {"adLoaded", "Bar", "15 -1 Bar -1 "},
             {"onCrossAdClicked", "", "14 -1 Default -1 "},
             {"onPaymentCanceled", "5", "3 5 "},
             {"onPaymentFailure", "5", "2 5 2 5  "},
             {"onPaymentSuccessWithPayload", "12|a|b", "1 12 a "},
             {"onNetworkChanged", "1", "3 "},
             {"onNetworkChanged", "-3", "0 "},
             {"onReceiveLoginResult", "2", "2 0 "},
             {"onReceiveChallengeResult", "3", "5 3 "},
             {"onUpdateAchievement", "a7|0", "8 a7 "},
             {"onUpdateAchievement", "a7|", "9 a7 "},
             {"onUpdateAchievement", "a7", "9 -1 "},
             {"onSilentLoginGoogle", "0", "0 "},
             {"onSilentLoginGoogle", "", "1 "},
             {"onLoadSuccess", "board|data", "0 1 board data "},
             {"onSubmitFailure", "board", "1 0 board  "},
             {"onServerResult", "7|2|x", "7 0 x "},
             {"onCacheUrlResult", "3|1", "0 3  "},
             {"onCacheUrlResult", "3|0|pictures/a.png", "1 3 pictures/a.png "},
             {"onCheckSubscriptionResult", "4,5000000000", "4 5000000000 "},
             {"onCheckSubscriptionResult", "4", "-1 0 "},
             {"onFirestoreReadData", "mails|{\"a\": 1}", "mails|{\"a\": 1} "},
             {"onSaveGameFailed", "x", "x "},
         })
        EXPECT_EQ(Say(c.message, c.text), c.heard) << c.message << " " << c.text;
    EXPECT_EQ(run.errors.Count(), 0);
}

TEST_F(ListenerTest, WhatCantBeReadIsNamedAndChangesNothing) {
    Hear(Listener::OnAdEvent);
    Hear(Listener::OnPaymentEvent);
    Hear(Listener::OnPaymentWithPayloadEvent);
    Hear(Listener::OnNetworkChangedEvent);
    Hear(Listener::OnReceiveServerResult);
    Hear(Listener::OnLeaderBoardEvent);
    Hear(Listener::OnFirestoreReadData);
    struct Case {
        const char* message;
        std::string text;
    };
    for (const Case& c : {Case{"onReceiveReward", "0|secret"},
                          {"onPaymentSuccess", "secret"},
                          {"onPaymentSuccess", ""},
                          {"onPaymentSuccess", "99999999999"},
                          {"onPaymentSuccessWithPayload", "12"},
                          {"onNetworkChanged", "secret"},
                          {"onServerResult", "7|0"},
                          {"onLoadSuccess", "board"},
                          {"onNothing", "secret"},
                          {"onFirestoreReadData", "secret" + std::string(10'000'000, 'x')}}) {
        run.errors.Clear();
        EXPECT_EQ(Say(c.message, c.text), "") << c.message;
        ASSERT_EQ(run.errors.Entries().size(), 1u) << c.message;
        const std::string& report = run.errors.Entries()[0].text;
        EXPECT_THAT(report, testing::HasSubstr(c.message));
        EXPECT_THAT(report, testing::HasSubstr(std::to_string(c.text.size()) + " bytes"));
        EXPECT_THAT(report, testing::Not(testing::HasSubstr("secret")));
    }
    // One who fails doesn't keep it from the others.
    Listener::OnGameMessage->Connect([](const std::string&) { throw std::runtime_error("no"); });
    Hear(Listener::OnGameMessage);
    EXPECT_EQ(Say("onGameMessage", "hello"), "hello ");
}

TEST_F(ListenerTest, WhatWasBoughtWaitsUntilSomebodyListens) {
    for (const char* id : {"1", "2", "x", "3"}) Listener::Receive("onPaymentSuccess", id);
    for (const char* text : {"1|o|t|p", "2|o|u|p"}) Listener::Receive("onPaymentSuccessWithPurchase", text);
    Listener::CompletedLoadPayData(); // still nobody
    Hear(Listener::OnPaymentEvent);
    Listener::CompletedLoadPayData();
    Listener::CompletedLoadPayData();
    EXPECT_EQ(heard, "1 1 1 2 1 3 ");

    // Whoever can't take it yet puts it back, and gets it the next time.
    heard.clear();
    bool ready = false;
    Listener::OnPaymentSuccessWithPurchase->Connect([&](const std::string& purchase) {
        ready ? heard += purchase + " " : (Listener::AddPaymentPurchaseData(purchase), "");
    });
    Listener::OnHandlePaymentPurchaseData();
    ready = true;
    Listener::OnHandlePaymentPurchaseData();
    EXPECT_EQ(heard, "1|o|t|p 2|o|u|p ");

    // Of links only the last one still matters.
    heard.clear();
    for (const char* link : {"a", "b"}) Listener::Receive("onDeepLinkReceived", link);
    Hear(Listener::OnDeepLinkReceived);
    Listener::ReplayDeepLink();
    EXPECT_EQ(heard, "b ");
}
} // namespace
