/*
 * Checks what the game tells the services around it: events, errors, counted actions, milestones,
 * reminders and letters to support. The first fixture gives TarvoSdk a bridge that writes requests
 * down as lines of text. A test acts, then compares Asked(), which also empties the text, so a
 * check sees just what came since the last one. The second fixture runs an HTTP server on the
 * loopback and looks at what arrives there and what the callbacks hear. In both, Play moves the
 * given time and the scene on frame by frame.
 */
#include "bridge/Install.h"
#include "bridge/local/ServiceSettings.h"
#include "bridge/LocalStore.h"
#include "bridge/LogUtils.h"
#include "bridge/QZAnalyticsHelper.h"
#include "bridge/SDKHelper.h"
#include "bridge/UPushNotification.h"
#include "bridge/WendrilHttpHelper.h"
#include "engine/LoopbackServer.h"
#include "engine/StackTrace.h"
#include "engine/Time.h"
#include "foundation/Clock.h"
#include "QuietRun.h"

namespace {
struct ReportsTest : testing::Test {
    // Writes down what it is asked, without the answers of a device.
    struct Listening : NativeBridge {
        std::string& asked;
        explicit Listening(std::string& asked) : asked(asked) {}
        Json Call(const std::string& operation, const Json::List& arguments) override {
            if (operation == "getFirebaseUserId") return "";
            asked += operation;
            for (const Json& one : arguments) asked += " " + one.ToText();
            asked += "\n";
            return {};
        }
    };
    GivenTime time{DateTime(2026, 3, 4, 12)}; // a Wednesday
    std::string asked;
    QuietRun run;
    ReportsTest() {
        Clock::Use(time);
        TarvoSdk::Instance().Use(std::make_unique<Listening>(asked));
    }
    std::string Asked() { return std::exchange(asked, ""); }
    void Play(double seconds) {
        for (int i = 0; i < int(seconds * 60); ++i) {
            time.Pass(Time::Step);
            Scene::Instance().Frame();
        }
    }
};

TEST_F(ReportsTest, EventsTellWhoPlays) {
    // The name is trimmed, the empty value goes together with its key, and the comma in a,b
    // becomes a dash because commas separate the fields.
    QZAnalyticsHelper::AdjustEventTrack(" market ", {{"label", "a,b"}, {"none", ""}, {"lv", "9"}});
    EXPECT_EQ(Asked(), "trackEvent market label,a-b,lv,9,character,UnKnow,\n");
    QZAnalyticsHelper::Player.Answer([] { return std::optional(PlayerFigures{.id = "ann", .level = 3, .coins = 40}); });
    // Once Player answers, its level 3 takes the place of the caller's 9.
    QZAnalyticsHelper::AdjustEventTrack("market", {{"lv", "9"}});
    EXPECT_EQ(Asked(), "trackEvent market lv,3,character,ann,exp,0,energy,0,premium,0,coin,40,\n");
    AnalyticsUtils::TrackEvent(" ", {{"a", "b"}});
    AnalyticsUtils::TrackActivityEvent("pass", "event", 0, true);
    EXPECT_EQ(Asked(), "");
}

TEST_F(ReportsTest, ErrorsTellWhoHadThemOnce) {
    InstallBridge();
    Asked(); // the services begin
    const auto fails = [] { throw std::runtime_error("no rake"); };
    // Logged before who is set, hence UNKNOW. The failure in Garden then happens twice and is
    // reported once.
    Log::Error("early");
    run.errors.who = "ann";
    for (int i = 0; i < 2; ++i) Guarded("Garden", fails);
    EXPECT_EQ(Asked(), "logError [Error message]:early uid:UNKNOW\n"
                       "logError message:Garden error! uid:ann e:no rake\n");
    EXPECT_EQ(run.errors.Last().text, "Garden error! no rake");
}

TEST(StackTrace, NamesItsCallers) {
    const std::string trace = GetStackTrace();
    EXPECT_GT(std::ranges::count(trace, '\n'), 3);
    EXPECT_FALSE(trace.starts_with('/')) << trace;
}

// Those of the services' layer name the account, the last one if nobody is signed in, and who had asked.
TEST_F(ReportsTest, WarningsAndTheServicesErrorsHaveFormsOfTheirOwn) {
    InstallBridge();
    Asked();
    for (int i = 0; i < 2; ++i) Log::Warning("no network");
    EXPECT_EQ(Asked(), "logError [Warning message]:no network\n");
    LogUtils::LogErrorToSDK("");
    LogUtils::LogErrorToSDK("no store");
    // The bridge has no id to give, so the account is read from this key. Log::Error goes by
    // errors.who instead and still says UNKNOW at the end.
    LocalStore::Instance().SetString("last_firebase_id", "ann");
    LogUtils::LogErrorToSDK("no shelf", std::runtime_error("empty"));
    const std::string asked = Asked();
    EXPECT_TRUE(asked.starts_with("logError msg:no store, uid:unknow\nlogError msg:no shelf, uid:ann, e:empty ,stack:"))
        << asked;
    EXPECT_EQ(run.errors.Last().text, "no shelf empty") << "it counts like any other";
    Log::Error("else");
    EXPECT_EQ(Asked(), "logError [Error message]:else uid:UNKNOW\n");
}

TEST_F(ReportsTest, WhatIsDoneOftenIsCountedTogether) {
    for (int i = 0; i < 9; ++i) QZAnalyticsHelper::recordCoreAction("match");
    QZAnalyticsHelper::recordCoreAction("zoo");
    EXPECT_EQ(Asked(), "");
    // The tenth match sends all ten in one report, while the single zoo stays silent. Amounts add
    // up as well: warehourse holds back the 4 and then sends 4 + 3 = 7. An order isn't held back.
    QZAnalyticsHelper::recordCoreAction("match");
    QZAnalyticsHelper::recordCoreAction("order");
    QZAnalyticsHelper::recordCoreAction("warehourse", 4);
    QZAnalyticsHelper::recordCoreAction("warehourse", 3);
    EXPECT_EQ(Asked(), "recordCoreAction match 10\nrecordCoreAction order 1\nrecordCoreAction warehourse 7\n");
    QZAnalyticsHelper::recordCoreAction("match", 7);
    // Seven more matches were too few to be sent. The first commit names match, and the second has
    // nothing new to tell.
    QZAnalyticsHelper::commitCoreAction();
    QZAnalyticsHelper::commitCoreAction();
    EXPECT_EQ(Asked(), "commitCoreAction match\n");
}

TEST_F(ReportsTest, MilestonesComeOnce) {
    // Static, so that the handlers below need no capture and don't point at locals of a test that
    // has ended. Statics keep their values if the test is repeated, so they are set anew first.
    static std::set<std::string> sent;
    static TimeStamp first;
    static int purchases;
    sent.clear();
    first = TimeStamp();
    purchases = 2;
    AdjustEvents::NoteFirst.Answer([](const std::string& event) { return sent.insert(event).second; });
    QZAnalyticsHelper::Payments.Answer([] { return PaymentFigures{.purchases = purchases, .firstSession = first}; });
    const auto reported = [&](double days) {
        time.SetDevice(first.ConvertUtcTime() + days * 86400);
        AdjustEvents::OnLaunch();
        return Asked() != "";
    };
    // 6.99 days are too few and 7 are reported; 7.9 and 8 bring nothing more, and the next report
    // is seen at 30.9.
    EXPECT_FALSE(reported(6.99));
    EXPECT_TRUE(reported(7));
    EXPECT_FALSE(reported(7.9));
    EXPECT_FALSE(reported(8));
    EXPECT_TRUE(reported(30.9));
    AdjustEvents::OnPurchase(); // the first one was missed
    EXPECT_EQ(Asked(), "");
    // The event depends on the count being exactly 1; with 2 it stayed out although it had never
    // been sent.
    purchases = 1;
    AdjustEvents::OnPurchase();
    EXPECT_THAT(Asked(), testing::HasSubstr("event_first_purchase"));
}

TEST_F(ReportsTest, ChestsForGemsCountInTheFirstDays) {
    static std::set<std::string> sent;
    static int opened;
    sent.clear();
    opened = 0;
    AdjustEvents::NoteFirst.Answer([](const std::string& event) { return sent.insert(event).second; });
    AdjustEvents::NoteChest.Answer([] { return ++opened; });
    static TimeStamp first;
    first = TimeStamp();
    QZAnalyticsHelper::Payments.Answer([] { return PaymentFigures{.firstSession = first}; });
    for (int i = 0; i < 6; ++i) AdjustEvents::OnChestOpenedWithGem();
    EXPECT_EQ(sent, std::set<std::string>{"event_chest_open5plus"});
    time.SetDevice(first.ConvertUtcTime() + 4 * 86400.);
    // Four days after the first session the chest is still counted, which makes opened 7, but no
    // further event is noted.
    AdjustEvents::OnChestOpenedWithGem();
    EXPECT_EQ(sent.size(), 1u);
    EXPECT_EQ(opened, 7);
}

TEST_F(ReportsTest, RemindersLastWhileThePlayerIsAway) {
    static int seconds;
    seconds = 15;
    UPushNotification::OnLeave->Connect([] {
        // Two of these four remain. 15 seconds ahead is enough while 14 is not, and BuildMine has
        // no text. The daily one lies 100 seconds back but repeats after 86400, so its next time
        // is still to come. The 5_cb in the results is the greeting, which Leave adds by itself.
        UPushNotification::AddMessage(PushMessageID::EnergyFull, "energy", TimeStamp(seconds));
        UPushNotification::AddMessage(PushMessageID::MakeOrder, "NPC_A", TimeStamp(14));
        UPushNotification::AddMessage(PushMessageID::BuildMine, "", TimeStamp(100));
        UPushNotification::AddMessage(PushMessageID::DailyTimeout, "d", TimeStamp(-100), 86400);
    });
    const auto keys = [](const std::string& text) {
        std::string found;
        for (const auto line : Text::Split(text, '\n')) {
            const auto words = Text::Split(line, ' ');
            // Leaves + for a push or - for another operation, then the key. The empty rest after
            // the last line end has no second word and is skipped.
            if (words.size() > 1) found += (words[0].starts_with("push") ? "+" : "-") + std::string(words[1]) + " ";
        }
        return found;
    };
    UPushNotification::Leave();
    EXPECT_EQ(keys(Asked()), "+5_cb +4_energy +2_d ");
    UPushNotification::Return();
    EXPECT_EQ(keys(Asked()), "-5_cb -4_energy -2_d ");
    UPushNotification::Return();
    EXPECT_EQ(Asked(), "");

    // Greetings come after the week's first day of play, and every second day from then on, whenever he left.
    for (const int day : {5, 8, 9, 10, 25}) {
        // In March 2026 these are a Thursday, Sunday, Monday, Tuesday and, two weeks on, a
        // Wednesday.
        time.SetDevice(DateTime(2026, 3, day, 20));
        UPushNotification::Leave();
        EXPECT_THAT(keys(Asked()), testing::HasSubstr("+5_cb")) << day;
    }
    Asked();
    // Once turned off, what the last Leave had planned is cancelled and nothing new is added.
    UPushNotification::SetOn(false);
    UPushNotification::Leave();
    EXPECT_EQ(keys(Asked()), "-5_cb -4_energy -2_d ");
}

TEST_F(ReportsTest, PlayingIsToldInWholeSeconds) {
    Play(4.9);
    SDKHelper::TrackEngagementTime();
    EXPECT_EQ(Asked(), "");
    // The first 4.9 seconds were too few to report but aren't lost: 4.9 + 7.8 = 12.7, told as 12.
    // The call right after has too little left to tell.
    Play(7.8);
    SDKHelper::TrackEngagementTime();
    SDKHelper::TrackEngagementTime();
    EXPECT_EQ(Asked(), "trackEngagement 12\n");
}

struct HelperTest : testing::Test {
    // Declared before server, so that these exist before its handler can run and outlive it. The
    // handler takes the mutex before it touches the strings.
    std::mutex mutex;
    std::string letter = "{}", bodies;
    LoopbackServer server{[this](const LoopbackServer::Request& request) -> LoopbackServer::Reply {
        std::lock_guard lock(mutex);
        bodies += request.method + " " + request.body + "\n";
        if (request.path == "/created") return {.status = 201, .body = "made"};
        if (request.path.starts_with("/echo")) return {.body = request.path};
        return {.body = letter};
    }};
    QuietRun run;
    GivenTime time;
    HelperTest() { Clock::Use(time); }
    void Play(double seconds) {
        for (int i = 0; i < int(seconds * 60); ++i) {
            time.Pass(Time::Step);
            Scene::Instance().Frame();
        }
    }
};

TEST_F(HelperTest, FormsAreSentFourAtATime) {
    std::string heard;
    const auto hear = [&](const std::optional<std::string>& answer) { heard += answer.value_or("none") + " "; };
    WendrilHttpHelper::MakeRequest("", {}, hear, 10);
    EXPECT_EQ(heard, "none ");
    // The empty e is left out and the rest is percent-encoded, ü as its two UTF-8 bytes. With
    // fields the request is a POST, without them a GET.
    WendrilHttpHelper::MakeRequest(server.Url("/"), {{"a b", "c&d"}, {"e", ""}, {"f", "ü"}}, hear, 10);
    WendrilHttpHelper::MakeRequest(server.Url("/created"), {}, hear, 10);
    Play(0.1);
    // Only the length is compared, since the two answers may come in either order. The 201 from
    // /created counts as none in spite of its body.
    EXPECT_EQ(heard.size(), std::string("none {} none ").size());
    EXPECT_THAT(bodies, testing::HasSubstr("POST a%20b=c%26d&f=%C3%BC\n"));
    EXPECT_THAT(bodies, testing::HasSubstr("GET \n"));

    heard.clear();
    WendrilHttpHelper::GetRequest(server.Url("/echo"), {{"a", "1"}, {"b", "c/d"}}, hear);
    Play(0.1);
    EXPECT_EQ(heard, "/echo?a=1&b=c/d ");

    bodies.clear();
    WendrilHttpHelper::MakeRequest(server.Url("/"), {{"a", "b"}}, hear, 10, std::string("\0\1", 2));
    Play(0.1);
    EXPECT_THAT(bodies, testing::HasSubstr("name=\"file\""));
    // The length is given because the text contains a zero byte: 4 for the blank line, 2 for the
    // file, 2 for the line end.
    EXPECT_THAT(bodies, testing::HasSubstr(std::string("\r\n\r\n\0\1\r\n", 8)));

    heard.clear();
    bodies.clear();
    for (int i = 0; i < 9; ++i) WendrilHttpHelper::MakeRequest(server.Url("/"), {}, hear, 10);
    const auto sent = [&] {
        std::lock_guard lock(mutex);
        return std::ranges::count(bodies, '\n');
    };
    while (heard.empty()) Play(Time::Step * 1.5);
    // When the first answer is heard, at most four requests are done and four more under way, so
    // the ninth can't have been sent.
    EXPECT_LE(sent(), 8);
    Play(0.2);
    EXPECT_EQ(sent(), 9);
}

TEST_F(HelperTest, LettersAreAnswered) {
    ServiceSettings::Set("remote.support_url", server.Url("/support"));
    std::string heard;
    const auto hear = [&](bool success, bool isNew, const std::string& text) {
        heard += std::to_string(success) + std::to_string(isNew) + text + " ";
    };
    SDKHelper::HelpEngagement("garden", "ann", "{}", hear);
    Play(62);
    // The first answer comes about a minute after the call: silence at 62 seconds, heard by 64.
    // The server's {} has no result, so both flags are 0.
    EXPECT_EQ(heard, "");
    Play(2);
    EXPECT_EQ(heard, "00 ");
    SDKHelper::HelpEngagement("garden", "ann", "", hear); // nothing to ask with: the one before goes on
    // Expected are success, isNew and the text. Content is passed on only with hasnew, so x is
    // dropped. The word True counts as true, but OK in capitals isn't ok, and text that is no JSON
    // reads as a failure.
    for (const auto& [answer, expected] :
         {std::pair(R"({"result":"ok","response":{"success":true,"hasnew":false,"content":"x"}})", "10 "),
          {R"({"result":"ok","response":{"success":"True","hasnew":true,"content":"Hello"}})", "11Hello "},
          {R"({"result":"OK","response":{"success":true}})", "00 "},
          {"no json", "00 "}}) {
        heard.clear();
        letter = answer;
        Play(60);
        EXPECT_EQ(heard, expected) << answer;
    }
    EXPECT_THAT(bodies, testing::HasSubstr("POST projectId=garden&customerId=ann\n"));
    SDKHelper::StopCheckHelpEngagementCoroutine();
    heard.clear();
    // Longer than three rounds of asking, so the silence shows that it has ended.
    Play(200);
    EXPECT_EQ(heard, "");
}
} // namespace
