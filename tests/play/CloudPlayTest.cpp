/*
 * Plays the game through starts, restarts and outages, and checks what its cloud parts make of
 * them: remote switches, documents, accounts, function calls and the clock. A test sets a
 * condition with play.Service, acts, lets time run with play.Wait so that answers can arrive, and
 * then looks at the game or at CloudFolder, which holds the server's side. Some answers are handed
 * straight to TarvoSdkListener::Receive, to choose their exact text. The time tests move the
 * device's clock and compare TimerService::UtcNow with a moment noted at the beginning.
 */
#include "bridge/CloudDocument.h"
#include "bridge/CloudFunctions.h"
#include "bridge/local/CloudFolder.h"
#include "bridge/Region.h"
#include "bridge/TarvoSdkListener.h"
#include "cloud/RestoreUtils.h"
#include "cloud/ServerManager.h"
#include "definitions/Remote.h"
#include "engine/Files.h"
#include "engine/RunSettings.h"
#include "foundation/TimerSystem.h"
#include "liveops/activities/Activity_CycleGift.h"
#include "liveops/activities/ActivitySystem.h"
#include "persistence/DayCounter.h"
#include "persistence/Prefs.h"
#include "play/driver/GamePlay.h"
#include "QuietRun.h"

namespace {
constexpr double Day = 86400;

// Asks anew on each call, so a changed switch shows at once. The 10 is what remains when the
// server's document doesn't name the switch.
int SkipGems() {
    return GameNetConfig::Least("skip_clock_gems", 10);
}

TEST(CloudPlay, SwitchesReachTheGameAlsoWithoutANetwork) {
    GamePlay play;
    play.Boot();
    play.Wait(2);
    EXPECT_FALSE(RestoreUtils::FirestoreID().empty()) << "each start signs him in";
    // Not the 10 that SkipGems hands in, so a configured value is in use before this test writes
    // one.
    EXPECT_EQ(SkipGems(), 15);
    const std::string log = Files::Read(RunSettings::Instance().profile / "analytics.log");
    const std::size_t signIn = log.find("anonymous_login");
    EXPECT_NE(signIn, log.npos);
    // The second search begins one character after the first hit, so it can find only another
    // entry.
    EXPECT_EQ(log.find("anonymous_login", signIn + 1), log.npos) << "once";
    CloudFolder::Write("configs_buff/game_net_config", Json::Object{{"skip_clock_gems", 20}});
    play.Wait(610);
    EXPECT_EQ(SkipGems(), 20) << "it changed while the game runs";

    play.Service("offline", "true");
    // The network goes before the game is killed, so the next start can't fetch anything, and the
    // 20 has to come from what the device kept.
    play.Kill();
    play.Wait(5);
    EXPECT_EQ(SkipGems(), 20);
    EXPECT_TRUE(RestoreUtils::FirestoreID().empty());
    // Written while the game is offline. The 25 can reach it only after the network returns, and
    // then without a restart.
    CloudFolder::Write("configs_buff/game_net_config", Json::Object{{"skip_clock_gems", 25}});
    play.Service("offline", "false");
    play.Wait(5);
    EXPECT_EQ(SkipGems(), 25) << "the network is back";

    ErrorReport& errors = GameRun::Current().errors;
    // The count has to start from zero, or the entry read by front() below could belong to
    // something earlier.
    ASSERT_EQ(errors.Count(), 0);
    const Silence silence;
    // Hands over a text as if the server had answered a read: collection, document and content,
    // parted by bars.
    const auto read = [](const std::string& text) {
        TarvoSdkListener::Receive("onFirestoreReadData", "configs_buff|game_net_config|" + text);
    };
    // An object that is cut off, a valid list where an object belongs, and no text at all. None of
    // them may displace the 25 in use.
    for (const char* broken : {"{\"skip_clock_gems\": 1", "[1]", ""}) read(broken);
    EXPECT_EQ(SkipGems(), 25);
    // Stops the test if nothing was reported, since front() needs an entry.
    ASSERT_GE(errors.Count(), 1);
    EXPECT_THAT(errors.Entries().front().text, testing::HasSubstr("configs_buff/game_net_config"));
    errors.Clear();

    // Unlike the broken texts this is a valid object, so it replaces the old one and the 25 is
    // gone. The restart without a network shows that the empty document is kept too, and the 25
    // doesn't return.
    read("{}"); // the server wants none of them
    EXPECT_EQ(SkipGems(), 10);
    play.Service("offline", "true");
    play.Restart();
    EXPECT_EQ(SkipGems(), 10);
}

TEST(CloudPlay, WhoAsksForADocumentLearnsHowItWent) {
    GamePlay play;
    play.Boot();
    play.Wait(2);
    std::string heard;
    // Writes both outcomes into one string, "write " or "no write ". The name is captured by value
    // because the answer comes after this call has returned.
    const auto hear = [&](const auto& promise, const std::string& name) {
        promise.Then([&heard, name](const auto&) { heard += name + " "; });
        promise.Catch([&heard, name](const std::string&) { heard += "no " + name + " "; });
    };
    // The dot in "a.b" belongs to the key and must not be taken for a path into nested objects.
    hear(CloudDocument::Write("diary", Json::Object{{"page", 1}, {"notes", Json::Object{{"a.b", 1}}}}), "write");
    hear(CloudDocument::Change("diary", Json::Object{{"page", 2}}), "change");
    // Asked for without waiting for the write and the change. It still has to see both: page 2
    // from the change, and the notes from the write, which the change didn't mention.
    const Promise<Json> diary = CloudDocument::Read("diary"), other = CloudDocument::Read("configs_npc", "nothing");
    hear(other, "nothing");
    play.Wait(2);
    EXPECT_EQ(diary.Take().GetInt("page"), 2);
    EXPECT_EQ(diary.Take()["notes"].GetInt("a.b"), 1);
    EXPECT_THAT(heard, testing::AllOf(testing::HasSubstr("write "), testing::HasSubstr("change "),
                                      testing::HasSubstr("no nothing ")));

    heard.clear();
    play.Service("cloud", "hold");
    hear(CloudDocument::Write("diary", Json::Object{{"page", 3}}), "write");
    // A held request is given up between 29 and 31 seconds: nothing is heard at first, and two
    // seconds later it has failed.
    play.Wait(29);
    EXPECT_EQ(heard, "");
    play.Wait(2);
    EXPECT_EQ(heard, "no write ");
    play.Service("cloud", "fail");
    hear(CloudDocument::Read("diary"), "read");
    // A refusal is heard within a second, without the long wait above. The string wasn't cleared,
    // so it also shows that the held write isn't reported twice.
    play.Wait(1);
    EXPECT_EQ(heard, "no write no read ");
}

// He changes over while the first account's words are still on their way.
TEST(CloudPlay, NothingOfOneAccountGoesToTheNext) {
    GamePlay play;
    play.Boot();
    play.Wait(2);
    TarvoSdk& sdk = TarvoSdk::Instance();
    const std::string first = sdk.GetFirebaseUserId();
    // Slow answers keep the write and the change under way while the account is changed below.
    play.Service("latency", "1");
    CloudDocument::Write("diary", Json::Object{{"page", 1}});
    const Promise<> late = CloudDocument::Change("diary", Json::Object{{"page", 2}});
    bool isRefused = false;
    late.Catch([&](const std::string&) { isRefused = true; });
    sdk.SignOutFirestore();
    sdk.SignIn();
    play.Wait(5);
    const std::string second = sdk.GetFirebaseUserId();
    EXPECT_NE(second, first);
    EXPECT_TRUE(isRefused);
    // Page 1 and not 2: the write reached the first account, while the change behind it was
    // refused and went to neither.
    EXPECT_EQ(CloudFolder::Read(first + "/diary").GetInt("page"), 1);
    EXPECT_TRUE(CloudFolder::Read(second + "/diary").IsNull());
}

// Each has an account of its own, and whoever signs in elsewhere finds his garden again with the first.
TEST(CloudPlay, InChinaOnePersonAtATimeSignsIn) {
    GamePlay play;
    play.Service("country", "cn");
    play.Boot();
    play.Wait(3);
    EXPECT_EQ(ServerManager::LastSave(), "") << "only his device could open it";
    // Returns the account in use after the attempt, whether it succeeded or not. A failed attempt
    // therefore shows as the same ID as before.
    const auto signIn = [&](const char* messenger) {
        RestoreUtils::SignInWith(messenger);
        play.Wait(5);
        return RestoreUtils::FirestoreID();
    };
    const std::string first = signIn("qq");
    EXPECT_NE(ServerManager::LastSave(), "");
    for (const char* problem : {"cancel", "fail"}) {
        play.Service("accounts", problem);
        EXPECT_EQ(signIn("wechat"), first) << problem;
    }
    play.Service("accounts", "succeed");
    EXPECT_NE(signIn("wechat"), first);
    // The link belongs to the account now in use, so the first messenger no longer counts, though
    // its account still exists and is found again below.
    EXPECT_FALSE(RestoreUtils::IsLinked("qq"));
    play.Restart();
    play.Wait(3);
    EXPECT_TRUE(RestoreUtils::IsLinked("wechat"));
    EXPECT_EQ(signIn("qq"), first);
    // A bar with nothing behind it, an empty object and an empty text name no account. They must
    // neither sign him out nor undo the link.
    for (const char* nobody : {"qq|", "{}", ""}) { // the store has only answered
        TarvoSdkListener::Receive("onSignInSuccess", nobody);
        play.Wait(2);
        EXPECT_EQ(RestoreUtils::FirestoreID(), first);
        EXPECT_TRUE(RestoreUtils::IsLinked("qq")) << nobody;
    }
}
TEST(CloudPlay, StoresInChinaGoByTheirNames) {
    using enum CnPlatform::Provider;
    // Spaces around a name and capitals don't matter. An unknown store becomes CN, while an empty
    // name becomes None. Only the first entry is spelled as a pair, because the type of the list
    // is deduced from it.
    for (const auto& [name, store] :
         {std::pair(" HuaWei ", HuaWei), {"taptap", Taptap}, {"corner shop", CN}, {"", None}})
        EXPECT_EQ(CnPlatform::Of(name), store) << name;
}

TEST(CloudPlay, EachCallOfAFunctionHearsItsOwnAnswer) {
    GamePlay play;
    play.Boot();
    play.Service("cloud", "hold"); // the answers are given here
    std::string heard;
    for (const char* name : {"a", "b", "c"}) {
        const Promise<Json> answer = CloudFunctions::Call("add", Json::Object{{"to", name}});
        // The name is copied, since these run after the loop has moved on; the string is shared by
        // reference.
        answer.Then([&, name](const Json& sum) { heard += name + sum["sum"].ToText() + " "; });
        answer.Catch([&, name](const std::string& why) { heard += name + (": " + why) + " "; });
    }
    // Neither an answer of another function nor one to "add" with a foreign ID may settle the
    // waiting calls.
    TarvoSdkListener::Receive("onCloudFunctionResult", R"(multiply|{"sum": 1})");
    EXPECT_EQ(heard, "");
    TarvoSdkListener::Receive("onCloudFunctionResult", R"(add|{"sum": 2, "func_unique_id": "another's"})");
    EXPECT_EQ(heard, "");
    // A failure names the function but no call, so the three waiting ones fail, in the order they
    // were made. Only the first bar parts name from reason; the second stays in the text.
    TarvoSdkListener::Receive("onCloudFunctionFailed", "add|no | more");
    EXPECT_EQ(heard, "a: no | more b: no | more c: no | more ");

    heard.clear();
    play.Service("cloud", "");
    const Promise<Json> sent = CloudFunctions::Call("admin-send_rate_feedback", Json::Object{{"stars", 5}}),
                        other = CloudFunctions::Call("admin-send_rate_feedback", Json::Object{{"stars", 4}}),
                        unknown = CloudFunctions::Call("nothing", {});
    unknown.Catch([&](const std::string& why) { heard = why; });
    play.Wait(1);
    // Two calls of one function at the same time are told apart by the ID that comes back in each
    // result.
    EXPECT_NE(sent.Take()["func_unique_id"], other.Take()["func_unique_id"]);
    EXPECT_THAT(heard, testing::HasSubstr("there is no such function"));
}

TEST(CloudPlay, AnActivityMayKeepItsProgressElsewhere) {
    GamePlay play;
    play.Boot();
    play.Wait(3);
    // The last argument names the document that holds the progress, here "club" in place of
    // "activities".
    ActivitySystem::Add<Activity_CycleGift>("club_gift", "gift", "club");
    ActivitySystem::UploadProgress();
    play.Wait(1);
    const std::string his = RestoreUtils::FirestoreID();
    EXPECT_TRUE(CloudFolder::Read(his + "/club").Find("gift"));
    EXPECT_FALSE(CloudFolder::Read(his + "/activities").Find("gift"));
    EXPECT_TRUE(CloudFolder::Read(his + "/activities").Find("cycle_gift"));
    ActivitySystem::AwaitProgress();
    play.Wait(3);
    EXPECT_FALSE(SaveUtils::HasKey("activities_awaited")) << "both have come";
}

TEST(CloudPlay, WhoReadsACollectionGetsAllOfIt) {
    GamePlay play;
    play.Boot();
    play.Wait(1);
    std::string heard;
    // Registered before the reads, because it is told of documents as they arrive. Each single
    // read passes on its ID and content: "pie" and "apples" become "pieapples ".
    CloudDocument::AddAll(
        "recipes", [&](const std::string& id, const Json& recipe) { heard += id + recipe["of"].ToText() + " "; });
    CloudFolder::Write("recipes/pie", Json::Object{{"of", "apples"}});
    CloudFolder::Write("recipes/jam", Json::Object{{"of", "plums"}});
    CloudDocument::Read("recipes", "pie");
    CloudDocument::Read("recipes", "jam");
    play.Wait(1);
    EXPECT_EQ(heard, "pieapples jamplums ");
}

// ---- The time

// What the device's clock shows may be wrong when it starts, and is put right then. Nobody gains time by setting it.
TEST(GameTime, IsMovedByNobody) {
    GamePlay play;
    play.StartDevice();
    play.Boot();
    play.Wait(1);
    const DateTime began = TimerService::UtcNow();
    // In days, rounded to the hour, so the seconds spent playing vanish while half a day would
    // still show.
    const auto passed = [&] { return std::round((TimerService::UtcNow() - began) / Day * 24) / 24; };
    double shown = 0; // days that the device's clock is ahead of what has truly passed
    // Takes the total error and moves the clock by the difference: from 3 to -0.5 it goes back 3.5
    // days. The device stays on.
    const auto show = [&](double days) {
        play.MoveClock((days - std::exchange(shown, days)) * Day);
        play.Restart();
    };
    const auto startWith = [&](double days) {
        play.StartDevice();
        show(days);
    };
    for (const double days : {3., -0.5, 0.}) {
        show(days);
        EXPECT_EQ(passed(), 0) << days;
    }
    const DayCounter gift{"gift"};
    EXPECT_TRUE(gift.Once());
    EXPECT_FALSE(gift.Once());

    for (const double days : {-400., 400., 0., -0.5, 8., 0.}) {
        startWith(days);
        EXPECT_EQ(passed(), 0) << days;
    }
    EXPECT_FALSE(gift.Once());
    // Put right while the device is on, without another start.
    startWith(6);
    // After a start of the device, six days ahead pass for time away, though eight did not above.
    EXPECT_EQ(passed(), 6);
    EXPECT_TRUE(gift.Once());
    show(0);
    EXPECT_EQ(passed(), 0);
    EXPECT_FALSE(gift.Once()) << "what lies ahead was done today";
    show(6);
    EXPECT_EQ(passed(), 0) << "nobody moves it ahead";
    show(0);

    // A wrong one tells how long the device was off, too. The player is asked once.
    int asked = 0;
    play.whenAsked = [&](GamePlay& game, const std::string& panel) {
        ++asked;
        GamePlay::Answer(game, panel);
    };
    startWith(100);
    for (int day = 1; day <= 8; ++day) {
        play.StartDevice();
        play.StayAway(24);
        // The clock stays 100 days ahead throughout, yet each round adds exactly one day.
        EXPECT_EQ(passed(), day);
    }
    EXPECT_EQ(asked, 1);
    startWith(0);
    // Who was away for long says so, and finds his garden as late as it is; also when the game ended before he did.
    play.whenAsked = [&](GamePlay& game, const std::string& panel) {
        if (++asked == 2) return game.Kill();
        GamePlay::Answer(game, panel);
    };
    play.StartDevice();
    play.StayAway(24 * 20);
    // The 8 days from before and 20 more. The count goes on from 1: the second question ends the
    // game, and the third is answered.
    EXPECT_EQ(passed(), 28);
    EXPECT_EQ(asked, 3);
}

// Without a network nobody knows whether the player was away for long. A server tells as soon as it can be reached.
TEST(GameTime, IsWhatAServerSays) {
    GamePlay play;
    play.StartDevice();
    play.Boot();
    play.ServeTime();
    const DateTime began = TimerService::UtcNow();
    const auto passed = [&] { return std::round((TimerService::UtcNow() - began) / Day * 24) / 24; };
    // Here the moves add up, unlike in the test above: the five below sum to 5 days, which the -5
    // after them takes back.
    const auto startWith = [&](double days) {
        play.MoveClock(days * Day);
        play.StartDevice();
        play.Restart();
    };
    for (const double wrong : {300., -300., -300., 300., 5.}) {
        startWith(wrong);
        EXPECT_EQ(passed(), 0) << wrong;
    }
    startWith(-5);
    play.StartDevice();
    play.StayAway(24 * 20);
    EXPECT_EQ(passed(), 20) << "before anything is seen";
    play.Service("offline", "true");
    play.StartDevice();
    play.whenAsked = [](GamePlay& game, const std::string& panel) { game.Tap(panel + "/btn_No"); };
    play.StayAway(24 * 20);
    // His answer keeps the last 20 days from counting until the server is reached, which makes it
    // 40.
    EXPECT_EQ(passed(), 20) << "as he says";
    play.Service("offline", "false");
    play.Wait(62);
    EXPECT_EQ(passed(), 40);
    play.Service("offline", "true");
    play.Restart();
    EXPECT_EQ(passed(), 40);

    // Who leaves his clock ahead was told how far, and that holds while nobody can be asked, until he puts it right.
    play.Service("offline", "false");
    startWith(3);
    play.Service("offline", "true");
    for (const int day : {41, 42}) {
        play.StartDevice();
        play.StayAway(24);
        EXPECT_EQ(passed(), day);
    }
    // Takes back the three days. The time must stay at 42 and not fall to 39.
    startWith(-3);
    EXPECT_EQ(passed(), 42);

    // A slow one answers in the place of the player, who is asked meanwhile.
    play.Service("offline", "false");
    play.Service("latency", "3.5");
    int asked = 0;
    // Counts the question but leaves it open, so the 62, which is 42 and 20, can't come from an
    // answer of his.
    play.whenAsked = [&](GamePlay&, const std::string&) { ++asked; };
    play.MoveClock(300 * Day);
    play.StartDevice();
    play.StayAway(24 * 20);
    EXPECT_EQ(passed(), 62);
    EXPECT_GT(asked, 0);
}
} // namespace
