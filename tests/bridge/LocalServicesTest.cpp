#include "bridge/local/ServiceSettings.h"
#include "bridge/ServiceQuestion.h"
#include "bridge/TarvoSdkListener.h"
#include "engine/Files.h"
#include "engine/RunSettings.h"
#include "engine/Text.h"
#include "engine/Time.h"
#include "engine/Web.h"
#include "foundation/Base64.h"
#include "foundation/Clock.h"
#include "foundation/Terms.h"
#include "persistence/ProfileFolder.h"
#include "QuietRun.h"
#include <sys/wait.h>

namespace {
using testing::HasSubstr;

// A run on one of several devices, and all that its services said.
struct Device {
    GameRun run;
    GivenTime time;
    TarvoSdk* sdk = nullptr;
    std::string heard;

    explicit Device(const ProfileFolder& profile, const std::filesystem::path& cloud = {}) {
        RunSettings::Instance().profile = profile.path;
        Clock::Use(time);
        sdk = &TarvoSdk::Instance();
        if (!cloud.empty()) Set("folder", cloud);
        TarvoSdkListener::OnMessage->Connect(
            [this](const std::string& name, const std::string& text) { heard += name + " " + text + "\n"; });
    }
    static void Set(const std::string& key, const std::string& value) { ServiceSettings::Set(key, value); }
    // What was said since the last question. Nothing may be said inside of the call that caused it.
    std::string Hear(int frames = 1) {
        EXPECT_EQ(heard, "");
        for (int i = 0; i < frames; ++i) {
            time.Pass(Time::Step);
            Scene::Instance().Frame();
        }
        return std::exchange(heard, "");
    }
};
std::string PartOf(const std::string& message, std::size_t field) {
    return std::string(Text::Split(Text::Trim(message), '|').at(field));
}

struct LocalServicesTest : testing::Test {
    ProfileFolder profile, other, cloud;
    Silence silence;
};

TEST_F(LocalServicesTest, FilmsEndAsTheSettingsSay) {
    Device device(profile);
    struct Case {
        const char *key, *value, *heard;
    };
    for (const Case& c :
         {Case{"ads", "", "onAdShow 2|Shop\nonReceiveReward 0|7|Shop\nadDidClose Shop|2\nonAdLoaded 2\n"},
          {"ads", "cancel", "onAdShow 2|Shop\nonReceiveReward 1|7|Shop\nadDidClose Shop|2\nonAdLoaded 2\n"},
          {"ads", "fail", "onReceiveReward 1|7|Shop\nadDidClose Shop|2\nonAdLoaded 2\n"},
          {"ads", "hold", ""},
          {"ads", "none", "onReceiveReward 1|7|Shop\nadDidClose Shop|2\n"},
          {"offline", "true", "onReceiveReward 1|7|Shop\nadDidClose Shop|2\n"}}) {
        device.Set(c.key, c.value);
        device.Hear();
        EXPECT_EQ(device.sdk->HasRewardAd(), std::string(c.key) != "offline" && std::string(c.value) != "none");
        device.sdk->ShowRewardAd("Shop", 7);
        EXPECT_EQ(device.Hear(), c.heard) << c.key << " " << c.value;
    }
    EXPECT_THROW(device.Set("ads", "perhaps"), std::invalid_argument);
    EXPECT_THROW(device.Set("nothing", "1"), std::invalid_argument);

    // In a window the player is asked, and his choice counts once.
    device.Set("offline", "false");
    device.Set("ads", "ask");
    std::function<void(int)> answer;
    AskPlayer.Answer([&](const ServiceQuestion& question) { answer = question.answer; });
    device.sdk->ShowAd("Home");
    EXPECT_EQ(device.Hear(), "onNetworkChanged 1\nonAdLoaded 2\nonAdShow 1|Home\n");
    answer(0);
    answer(0);
    EXPECT_EQ(device.Hear(), "adDidClose Home|1\n");

    // What the device shows by itself needs no network: the way out, too.
    device.Set("offline", "true");
    device.Hear();
    bool ended = false;
    TarvoSdk::OnEnd->Connect([&] { ended = true; });
    device.sdk->OnExit();
    answer(0);
    EXPECT_TRUE(ended);
}

TEST_F(LocalServicesTest, AnswersKeepTheirOrderWhenTheyAreLate) {
    Device device(profile);
    device.Set("latency", "0.5");
    device.sdk->ShareOnFacebook("a");
    device.Set("latency", "0");
    device.sdk->ShareOnFacebook("b");
    EXPECT_EQ(device.Hear(29), "");
    EXPECT_EQ(device.Hear(3), "onShareSuccess a\nonShareSuccess b\n");
}

TEST_F(LocalServicesTest, WhatWasPaidForComesUntilItIsConsumed) {
    std::string token;
    {
        Device device(profile);
        device.sdk->PayWithPayload2(2, "Gems2", "Gems2:4.99;");
        const std::string bought = device.Hear();
        EXPECT_THAT(bought, testing::MatchesRegex("onPaymentSuccessWithPurchase 2\\|[^|.]+\\|[^|.]+\\|Gems2:4.99;\n"));
        token = PartOf(bought, 2);
        device.sdk->ConsumePurchase(token);
        device.sdk->ConsumePurchase("x");
        EXPECT_THAT(device.Hear(),
                    testing::MatchesRegex("onConsumeSuccess " + token + "\nonConsumeError x\\|8\\|.+\n"));

        device.Set("payments", "cancel");
        device.sdk->PayWithPayload2(2, "", "");
        device.Set("payments", "fail");
        device.sdk->PayWithPayload2(3, "", "");
        device.sdk->PayWithPayload2(4, "", "a|b"); // could not be told apart when it comes back
        EXPECT_EQ(device.Hear(), "onPaymentCanceled 2\nonPaymentFailure 3\nonPaymentFailure 4\n");
        device.sdk->HasPaid(-1);
        EXPECT_EQ(device.Hear(), "");
        device.Set("payments", "hold");
    }
    // Paid, and the game is killed before it hears of it.
    if (const pid_t child = fork(); child == 0) {
        Device device(profile);
        device.sdk->PayWithPayload2(5, "Gems5", "late");
        kill(getpid(), SIGKILL);
    } else
        waitpid(child, nullptr, 0);

    Device device(profile);
    device.sdk->HasPaid(7);
    EXPECT_EQ(device.Hear(), "");
    device.sdk->HasPaid(-1);
    const std::string open = device.Hear();
    EXPECT_THAT(open, testing::MatchesRegex("onPaymentSuccessWithPurchase 5\\|.+\\|late\n"));
    device.sdk->ConsumePurchase(PartOf(open, 2));
    device.sdk->HasPaid(5);
    EXPECT_THAT(device.Hear(), testing::StartsWith("onConsumeSuccess"));

    // A disk that refuses sells nothing.
    device.Set("payments", "succeed");
    const ProfileFolder::ReadOnly refusing(profile);
    device.sdk->PayWithPayload2(5, "Gems5", "");
    EXPECT_EQ(device.Hear(), "onPaymentFailure 5\n");
}

TEST_F(LocalServicesTest, TheStoreKnowsItsPrices) {
    Device device(profile);
    EXPECT_EQ(Json::Parse(device.sdk->GetPaymentData(2))["price"], Json("$4.99"));
    EXPECT_EQ(device.sdk->GetPaymentData(12345), "{}");
    ScriptLocalization::SetLanguage("de");
    EXPECT_EQ(Json::Parse(device.sdk->GetPaymentData(6))["title"], Json("Monatskorb"));
    device.sdk->GetPaymentDatasAsyn("1,x,2");
    EXPECT_THAT(device.Hear(),
                testing::MatchesRegex("onPaymentData 1\\|\\{.*\"usd\":\"0.99\".*\\}\nonPaymentData 2\\|\\{.*\\}\n"));
}

TEST_F(LocalServicesTest, AccountsAreLinkedAndChanged) {
    std::string first;
    {
        Device device(profile, cloud.path);
        device.sdk->SignIn();
        first = device.sdk->GetFirebaseUserId();
        EXPECT_EQ(device.Hear(), "onFirestoreConnected " + first + "\n");
        EXPECT_TRUE(device.sdk->IsAnonymous());
        device.sdk->SignInWithPlayGames();
        EXPECT_EQ(device.Hear(), "onFirestoreConnected " + first + "\nonLoginGoogleSuccess player-Anna\n");
        EXPECT_FALSE(device.sdk->IsAnonymous());
        EXPECT_FALSE(device.sdk->CanUnlink("google")); // nothing would lead back to the account
        device.sdk->SignInWithEmailAndPassword("a@b.de", "carrot");
        device.Hear();
        EXPECT_EQ(device.sdk->GetProviderLinkedDisplayName("password"), "a@b.de");
        EXPECT_TRUE(device.sdk->CanUnlink("google"));
        EXPECT_THAT(Files::Read(cloud.path / "accounts.json"), testing::Not(HasSubstr("carrot")));
    }
    Device device(other, cloud.path);
    device.sdk->SignIn();
    device.Hear();
    const std::string second = device.sdk->GetFirebaseUserId();
    EXPECT_NE(second, first);
    device.sdk->SignInWithPlayGames();
    device.sdk->SignInWithEmailAndPassword("a@b.de", "turnip");
    device.sdk->SignInWithEmailAndPassword("a@b.de", "carrot");
    EXPECT_THAT(device.Hear(), testing::MatchesRegex("onFirestoreConnectError ERROR_CREDENTIAL_ALREADY_IN_USE\\|.+\n"
                                                     "onFirestoreConnectError ERROR_WRONG_PASSWORD\\|.+\n"
                                                     "onFirestoreConnectError ERROR_EMAIL_ALREADY_IN_USE\\|.+\n"));
    EXPECT_EQ(device.sdk->GetFirebaseUserId(), second);
    device.sdk->SetSignInProvider("password", "a@b.de", "turnip");
    device.sdk->SignIn();
    EXPECT_THAT(device.Hear(), testing::StartsWith("onFirestoreConnectError ERROR_WRONG_PASSWORD|"));
    EXPECT_EQ(device.sdk->GetFirebaseUserId(), second) << "nobody loses his account by a typing error";
    // The player takes the account that it belongs to.
    device.sdk->SignOutFirestore();
    EXPECT_EQ(device.sdk->GetFirebaseUserId(), "");
    device.sdk->SetSignInProvider("google", "", "");
    device.sdk->SignIn();
    EXPECT_THAT(device.Hear(), HasSubstr("onFirestoreConnected " + first));

    device.sdk->UnlinkProvider("google");
    device.sdk->UnlinkProvider("password");
    EXPECT_EQ(device.Hear(), "onFirestoreUnlinked google\nonFirestoreUnlinkedError password\n");
    // Accounts that can't be read are not written over, and who signs in hears of it.
    const std::string accounts = Files::Read(cloud.path / "accounts.json");
    Files::Write(cloud.path / "accounts.json", "{");
    device.sdk->SignIn();
    EXPECT_THAT(device.Hear(), testing::StartsWith("onFirestoreConnectError ERROR_INTERNAL|"));
    EXPECT_EQ(Files::Read(cloud.path / "accounts.json"), "{");
    Files::Write(cloud.path / "accounts.json", accounts);

    device.Set("accounts", "cancel");
    device.sdk->SignInWithFacebook();
    device.sdk->SignInWith("qq");
    device.Set("offline", "true");
    device.sdk->SignIn();
    EXPECT_THAT(device.Hear(),
                testing::MatchesRegex("onFirestoreConnectError ERROR_CANCELED\\|.+\nonSignInFailed .+\n"
                                      "onNetworkChanged 0\nonFirestoreConnectError ERROR_NETWORK\\|offline\n"));
}

TEST_F(LocalServicesTest, DevicesSeeEachOthersDocuments) {
    {
        Device device(profile, cloud.path);
        device.sdk->SetFirestore("player_data", "{}"); // nobody is signed in
        device.sdk->SignInWithPlayGames();
        EXPECT_THAT(device.Hear(), testing::StartsWith("onFirestoreSetFail player_data\n"));
        device.sdk->ReadFirestore("player_data");
        device.sdk->SetFirestore("player_data", R"({"lv": 3, "name": "a|b"})");
        device.sdk->UpdateFirestore("player_data", "17", R"({"lv": 4, "billings.t.1": {"id": 2}})");
        device.sdk->SetFirestore("player_data", "no document");
        device.sdk->SetFirestore("../escape", "{}");
        EXPECT_EQ(device.Hear(), "onFirestoreReadData player_data|{}\n"
                                 "onFirestoreSetSuccess player_data\n"
                                 "onFirestoreUpdateSuccess player_data|17\n"
                                 "onFirestoreSetFail player_data\n"
                                 "onFirestoreSetFail ../escape\n");
        // Shared documents, as they are shipped until somebody writes others.
        device.sdk->ReadFirestore("configs_buff", "game_net_config");
        device.sdk->ReadFirestore("configs_buff", "nothing");
        const std::string read = device.Hear();
        EXPECT_THAT(read, testing::StartsWith("onFirestoreReadData configs_buff|game_net_config|{\""));
        EXPECT_THAT(read, testing::EndsWith("onFirestoreReadFail configs_buff\n"));
    }
    Device device(other, cloud.path);
    device.sdk->SignInWithPlayGames();
    device.Hear();
    device.sdk->ReadFirestore("player_data");
    EXPECT_EQ(device.Hear(), "onFirestoreReadData player_data|"
                             R"({"lv":4,"name":"a\u007cb","billings":{"t.1":{"id":2}}})"
                             "\n");

    device.sdk->UpdateArchievement("a", 50);
    device.sdk->UpdateLeaderboard("b", 5'000'000'000);
    EXPECT_EQ(device.Hear(), "onUpdateAchievement a|0\nonUpdateLeaderBoard b|0\n");
    EXPECT_EQ(Files::Read(cloud.path / device.sdk->GetFirebaseUserId() / "leaderboards.json"), R"({"b":5000000000})");

    // Whoever listens hears of the state, and of every change, whoever made it.
    device.sdk->SnapshotFirestore("messages");
    EXPECT_THAT(device.Hear(), testing::StartsWith("onFirestoreSnapshot messages|{\"snap\":false"));
    device.sdk->SetFirestore("messages", R"({"a":1})");
    EXPECT_EQ(device.Hear(), "onFirestoreSetSuccess messages\nonFirestoreSnapshot messages|{\"a\":1}\n");
    const std::filesystem::path file = cloud.path / device.sdk->GetFirebaseUserId() / "messages.json";
    Files::Write(file, R"({"a":2})");
    EXPECT_EQ(device.Hear(61), "onFirestoreSnapshot messages|{\"a\":2}\n");

    // What can't be read is no empty document: the game would write over it.
    Files::Write(file, R"({"a":)");
    device.sdk->ReadFirestore("messages");
    device.Set("offline", "true");
    device.sdk->ReadFirestore("player_data");
    device.sdk->UpdateFirestore("player_data", "18", "{}");
    EXPECT_EQ(device.Hear(), "onFirestoreReadFail messages\nonNetworkChanged 0\n"
                             "onFirestoreReadFail player_data\nonFirestoreUpdateFail player_data|18\n");
}

// Somebody's garden may be looked at. What else he has is nobody's business, and nobody else writes there.
TEST_F(LocalServicesTest, AnAccountIsItsOwners) {
    std::string anna;
    {
        Device device(profile, cloud.path);
        device.sdk->SignIn();
        anna = device.sdk->GetFirebaseUserId();
        device.sdk->SetFirestore("player_data", R"({"Level_Home": "a", "magic": 3, "coin": 5})");
        device.sdk->SetFirestore("play_baseinfo", R"({"lv": 3, "camp_name": "b", "push_token": "c"})");
        device.sdk->SetFirestore("player_record", R"({"total_pay_money": 7})");
    }
    Device device(other, cloud.path);
    device.sdk->SignIn();
    device.Hear();
    device.sdk->ReadFirestore("player_data", anna);
    device.sdk->ReadFirestore("play_baseinfo", anna);
    device.sdk->ReadFirestore("player_record", anna);
    device.sdk->ReadFirestore(anna, "player_data");
    device.sdk->SetFirestore(anna + "/player_data", "{}");
    device.sdk->UpdateFirestore(anna + "/player_data", "1", "{}");
    EXPECT_EQ(device.Hear(), "onFirestoreReadData player_data|" + anna + R"(|{"Level_Home":"a","magic":3})" + "\n" +
                                 "onFirestoreReadData play_baseinfo|" + anna + R"(|{"lv":3,"camp_name":"b"})" + "\n" +
                                 "onFirestoreReadFail player_record\nonFirestoreReadFail " + anna + "\n" +
                                 "onFirestoreSetFail " + anna + "/player_data\nonFirestoreUpdateFail " + anna +
                                 "/player_data|1\n");
}

TEST_F(LocalServicesTest, ACodeIsGoodOnceForEachPlayer) {
    Device device(profile, cloud.path);
    device.time.SetDevice(DateTime(2026, 3, 1));
    device.sdk->CloudFunction("admin-claim_cdk", R"({"cdk": "carrotcake"})"); // nobody is signed in
    EXPECT_THAT(device.Hear(), testing::StartsWith("onCloudFunctionFailed admin-claim_cdk|"));
    device.sdk->SignIn();
    device.Hear();
    struct Case {
        const char *code, *answer;
    };
    for (const Case& c : {Case{" carrotcake", R"("result":"ok","data":{"gift":[{"name":"gems","num":10)"},
                          {"CARROTCAKE", R"("code":"claimed")"},
                          {"LASTYEAR", R"("code":"expired")"},
                          {"SOMEDAY", R"("code":"not_started")"},
                          {"FULLHOUSE", R"("code":"max_limit")"},
                          {"", R"("code":"not_exists")"}}) {
        device.sdk->CloudFunction("admin-claim_cdk", Json(Json::Object{{"cdk", c.code}}).Write());
        EXPECT_THAT(device.Hear(), HasSubstr(c.answer)) << c.code;
    }
}

// In China the game asks servers: the same documents, by another way.
TEST_F(LocalServicesTest, ServersAnswerByTheWeb) {
    Device device(profile, cloud.path);
    std::string token;
    const auto ask = [&](const std::string& name, const Json& fields) {
        const auto answer = Web::Send({.url = "local:" + name,
                                       .method = WebRequest::Method::Post,
                                       .headers = {{"token", token}},
                                       .body = Web::Escape(Base64::Encode(fields.Write()))});
        device.Hear(2);
        const Json read = answer.Take().Good() ? Json::Parse(answer.Take().body) : Json();
        return read["result"] == Json("ok") ? Json::Parse(read["data"].ToText()) : read;
    };
    // A name can be read off a screen: only the device that came with it first has its account.
    const auto signIn = [&](const char* platform, char secret) {
        return ask("vq_init_firestore",
                   Json::Object{{"platform", platform}, {"openid", "7"}, {"secret", std::string(40, secret)}})["token"]
            .ToText();
    };
    token = signIn("android", 'a');
    EXPECT_EQ(signIn("android", 'b'), "");
    EXPECT_NE(signIn("android", 'a'), "");
    EXPECT_NE(token, device.sdk->GetFirebaseUserId()) << "it opens everything, and the name is shown";
    ask("vq_set_firestore", Json::Object{{"collection", "player_data"}, {"data", R"({"lv":5})"}});
    ask("vq_update_firestore", Json::Object{{"collection", "player_data"}, {"data", R"({"exp":6})"}});
    EXPECT_EQ(ask("vq_read_firestore", Json::Object{{"collection", "player_data"}}).Write(), R"({"lv":5,"exp":6})");
    EXPECT_EQ(ask("vq_claim_cdk", Json::Object{{"cdk", "x"}})["code"], Json("not_exists"));
    EXPECT_EQ(ask("vq_require_verify", Json())["pass"], Json(1));
    device.Set("remote.newuser_timeout", "7");
    EXPECT_EQ(ask("vq_get_remote_config", Json())["newuser_timeout"], Json("7"));
    EXPECT_TRUE(ask("vq_nothing", Json()).IsNull());
    device.Set("offline", "true");
    EXPECT_TRUE(ask("vq_require_verify", Json()).IsNull());
}

TEST_F(LocalServicesTest, ThisDeviceKnowsItselfAndKeepsItsLogs) {
    std::string id;
    for (int start = 0; start < 2; ++start) {
        Device device(profile);
        if (start == 0) id = device.sdk->GetConfig(TarvoSdk::Config::UserID);
        EXPECT_EQ(device.sdk->GetConfig(TarvoSdk::Config::UserID), id);
        EXPECT_EQ(id.size(), 36u);
        EXPECT_EQ(device.sdk->GetConfig(TarvoSdk::Config(12)), "_");
        EXPECT_EQ(device.sdk->GetRemoteConfigString("newuser_timeout"), start == 0 ? "30" : "7");
        EXPECT_EQ(device.sdk->GetRemoteConfigInt("days_new_account"), 3);
        device.Set("remote.newuser_timeout", "7");
        device.sdk->LogError("one\ntwo");
        device.sdk->TrackEvent("enter", "level,3,");
    }
    EXPECT_THAT(Files::Read(profile.path / "errors.log"), testing::ContainsRegex("Z one two\n.*Z one two\n"));
    EXPECT_THAT(Files::Read(profile.path / "analytics.log"), HasSubstr("Z trackEvent enter level,3,\n"));

    // What can't be read is set aside, not written over.
    Files::Write(profile.path / "services.json", "{\"orders\": [");
    Device device(profile);
    EXPECT_NE(device.sdk->GetConfig(TarvoSdk::Config::UserID), id);
    EXPECT_EQ(Files::Read(profile.path / "services.json.damaged"), "{\"orders\": [");
}
} // namespace
