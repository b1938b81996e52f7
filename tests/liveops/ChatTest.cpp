/*
 * Lets chats follow a room kept as a JSON file in the profile's cloud folder, and checks what they
 * show of it. Say changes the room in memory, Write puts the whole of it into the file and waits,
 * and the chat takes up the difference. Public, private and league rooms are tried, also over a
 * lost connection and with messages that make no sense.
 */
#include "bridge/TarvoSdkListener.h"
#include "engine/Files.h"
#include "persistence/ProfileFolder.h"
#include "play/driver/GamePlay.h"
#include "QuietRun.h"
#include "waiting/liveops/SocialModules.h"

namespace {
TEST(Leaderboards, BeginWithAnActivityThatGoesOn) {
    QuietRun run;
    SampleActivity_WeekendActivity activity;
    activity.InitActivity("");
    EXPECT_TRUE(activity.IsOn());
}

constexpr const char* Address = "local:chats";

struct Chat : testing::Test {
    ProfileFolder profile;
    GamePlay play{"home", 1, profile.path};
    Json room = Json::Object();
    Chat() { play.Boot(); }
    // Somebody writes there, and a moment passes.
    void Say(const std::string& id, const std::string& from, std::int64_t when, const std::string& to = {}) {
        // An id that is already there is replaced, which is how a message gets changed.
        room.Set(id, Json::Object{{"uid", from}, {"listener_id", to}, {"type", "text"}, {"timestamp", when}});
    }
    void Write(const std::string& name) {
        // The whole room is written, so a message that is no longer in it counts as removed.
        Files::Write(profile.path / "cloud" / "chats" / (name + ".json"), room.Write());
        play.Wait(2);
    }
    static std::string Ids(const ChatMsgData& messages) {
        std::string ids;
        for (const ChatMsg& message : messages) ids += message.messageID + " ";
        return ids;
    }
};

TEST(ChatMessages, AreWrittenAsTheyAreRead) {
    constexpr const char* whole =
        R"({"uid":"1","name":"Anna","avatar":"a","_id":"m","listener_id":"2","type":"text","timestamp":"5"})";
    EXPECT_EQ(ChatMsg::Read(Json::Parse(whole))->ToJson().Write(), whole);
    // The uid, the name and the timestamp are written even when they hold nothing; the other unset
    // fields are left out.
    EXPECT_EQ(ChatMsg{.msgType = "join"}.ToJson().Write(), R"({"uid":"","name":"","type":"join","timestamp":""})");
}

TEST_F(Chat, ARoomIsFollowedAlsoOverALostConnection) {
    ChatModule_Public chat;
    int heard = 0;
    chat.MessageCallBackEvent.Connect([&](const ChatMsg&) { ++heard; });
    Say("b", "Ann", 2000);
    Say("a", "Ben", 2000);
    Say("c", "Ann", 1000);
    // It has no timestamp, so it is neither listed nor counted among those heard.
    room.Set("never sent", Json::Object{{"uid", "Ann"}, {"type", "text"}});
    Write("garden");
    chat.StartListenChat("garden", Address);
    play.Wait(1);
    EXPECT_EQ(Ids(chat.ChatMsgs()), "c a b ") << "by their times, then by their names";
    EXPECT_EQ(heard, 3);

    Say("c", "Ann", 3000);
    Write("garden");
    EXPECT_EQ(Ids(chat.ChatMsgs()), "a b c ");
    play.Service("offline", "true");
    room = Json::Object();
    Say("b", "Ann", 2500);
    Say("d", "Ben", 2200);
    Write("garden");
    EXPECT_EQ(Ids(chat.ChatMsgs()), "a b c ");
    play.Service("offline", "false");
    play.Wait(2);
    EXPECT_EQ(Ids(chat.ChatMsgs()), "d b ");
    // One for c, changed while connected, then four on coming back: a and c removed, b changed, d
    // new.
    EXPECT_EQ(heard, 3 + 1 + 4);

    // In another room nothing is heard of this one.
    chat.StartListenChat("pond", Address);
    // The room in memory still has b and d, so pond gets three messages.
    Say("e", "Ben", 4000);
    Write("garden");
    EXPECT_EQ(Ids(chat.ChatMsgs()), "");
    Write("pond");
    EXPECT_EQ(Ids(chat.ChatMsgs()), "d b e ");
    const Silence silence;
    for (const char* nonsense :
         {"", "{", "[]", R"({"path": "chats/pond", "_id": "f", "type": "song", "timestamp": 1})"})
        TarvoSdkListener::Receive("onChatMessage", nonsense);
    EXPECT_EQ(Ids(chat.ChatMsgs()), "d b e ");
    chat.StartListenChat("", Address);
    TarvoSdkListener::Receive("onChatMessageRemoved", R"({"_id": "e", "type": "text", "timestamp": 4000})");
    EXPECT_EQ(Ids(chat.ChatMsgs()), "");
}

TEST_F(Chat, PrivateTalksAreKeptByWhomTheyAreWith) {
    const std::string self = TarvoSdk::Instance().GetFirebaseUserId();
    ASSERT_NE(self, "");
    ChatModule_Private chat;
    // Ann's talk has a, written to her, and b, written by her; Ben's has c. Neither d, between two
    // others, nor e, which names no listener, belongs to a talk of one's own.
    Say("a", self, 1000, "Ann");
    Say("b", "Ann", 2000, self);
    Say("c", "Ben", 3000, self);
    Say("d", "Ben", 4000, "Ann");
    Say("e", self, 5000);
    Write("letters");
    chat.StartListenChat("letters", Address);
    play.Wait(1);
    ASSERT_EQ(chat.ChatMsgDic().size(), 2u);
    EXPECT_EQ(Ids(chat.ChatMsgDic().at("Ann")), "a b ");
    EXPECT_EQ(Ids(chat.ChatMsgDic().at("Ben")), "c ");
}

TEST_F(Chat, TheRoomsOfLeaguesLieTogether) {
    ChatSystem& chat = LeagueSystem::Instance()._ChatSystem;
    chat.InitSystem(Address);
    Say("a", "Ann", 1000);
    Write("league/7");
    // Both names lead to the same file, league/7.json.
    for (const char* name : {"7", "league/7"}) {
        chat.StartListenChat(name);
        play.Wait(1);
        EXPECT_EQ(Ids(chat.ChatMsgs()), "a ") << name;
    }
}
} // namespace
