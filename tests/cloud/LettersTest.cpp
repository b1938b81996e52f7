/*
 * Runs the whole game through GamePlay, or on several devices through Devices, and checks that
 * letters and server messages arrive when due and that what they carry is given once. Letters are
 * put into the cloud's data or come from the game itself, then read back through LetterBox::Now(),
 * whose data holds both the list and the read, take and remove calls. Messages come through
 * TarvoSdkListener::Receive or a write to the messages folder. Little happens at once: a step
 * takes effect after Wait has let game time pass, so the order of actions, waits and restarts is
 * part of what is tested.
 */
#include "bridge/local/CloudFolder.h"
#include "bridge/SnapMessageSystem.h"
#include "bridge/TarvoSdkListener.h"
#include "cloud/Devices.h"
#include "cloud/LetterBox.h"
#include "engine/Files.h"
#include "engine/RunSettings.h"
#include "hud/GiftCodes.h"
#include "persistence/Prefs.h"
#include "Purse.h"

namespace {
// Returns null if no letter has this id. The pointer leads into the list of the inbox passed in,
// so with a temporary such as LetterBox::Now() it is used within the same expression and not kept.
const Mail_Reward* Find(const UIPanel_Inbox::Data& inbox, const std::string& id) {
    const auto letter = std::ranges::find(*inbox.letters, id, &Mail_Reward::id);
    return letter == inbox.letters->end() ? nullptr : &*letter;
}
// The ids keep the order of the inbox, so front() is the letter on top. The data is held in a
// local so that it lives as long as the loop over its list.
std::vector<std::string> Ids() {
    const UIPanel_Inbox::Data inbox = LetterBox::Now();
    std::vector<std::string> found;
    for (const Mail_Reward& letter : *inbox.letters) found.push_back(letter.id);
    return found;
}
// Replaces the whole file by this one letter, stored under its id as text, so a second call would
// drop the letter of the first. The letter comes by value: id, type and expiry are set on the copy
// and win over whatever the caller gave.
void SendToAll(int id, Json letter) {
    letter.Set("id", id);
    letter.Set("type", "system");
    letter.Set("expired_time", "1893456000000"); // in years
    Files::Write(RunSettings::Instance().profile / "cloud" / "global_notify" / "mails.json",
                 Json(Json::Object{{std::to_string(id), letter}}).Write());
}
constexpr const char* Welcome = "1001"; // energy, 10 gems, and things
constexpr const char *January = "1004", *February = "1005";

TEST(Letters, AreReadAndTheirPresentsTakenOnce) {
    GamePlay play;
    play.Boot();
    play.Set("level", "2"); // who has just begun has enough to look at
    play.Wait(4);
    // Counted after the boot, so what the garden starts with doesn't matter; the ten gems of the
    // letter are the whole difference expected at every later check.
    const int before = Gems();
    play.Tap("btn_Email");
    play.Wait(1);
    EXPECT_EQ(play.Says("UIPanel_Inbox/label_EmailTitle"), "Welcome to Hollowby");
    const auto inbox = LetterBox::Now();
    inbox.read(Welcome);
    inbox.take(Welcome);
    // This second request follows with no time in between, the next one a second later. So neither
    // a present still on its way nor one already given may be given again.
    inbox.take(Welcome);
    play.Wait(1);
    inbox.take(Welcome);
    play.Wait(1);
    EXPECT_EQ(Gems(), before + 10);
    EXPECT_TRUE(Find(LetterBox::Now(), Welcome)->received);
    LetterBox::Load();
    // The call comes from the inbox fetched before the letters were loaded again. An open panel
    // may hold such older data, and its calls still have to reach the letter by id.
    inbox.remove("1003");
    play.Wait(1);
    EXPECT_FALSE(Find(LetterBox::Now(), "1003"));
    // Two rounds, because the first restart reads what play saved, and the second reads what the
    // restarted game saved in its turn. A removed letter or a taken mark lost on the way would
    // show in the second.
    for (int i = 0; i < 2; ++i) {
        play.Restart();
        play.Wait(2);
        EXPECT_FALSE(Find(LetterBox::Now(), "1003"));
        EXPECT_TRUE(Find(LetterBox::Now(), Welcome)->received);
        LetterBox::Now().take(Welcome);
        play.Wait(1);
        EXPECT_EQ(Gems(), before + 10);
    }
}

TEST(Letters, AboutAVersionAwaitWhoeverGetsIt) {
    GamePlay play;
    play.Boot();
    play.Wait(3);
    SendToAll(21, Json::Object{{"record_time", "1715688000000"}, // yesterday
                               {"title", "What is new"},
                               {"para1", "version"},
                               {"para2", "1.1.0,1.1.1"}});
    // The version that is not named comes first. The game sees the letter's conditions then and
    // must leave it for later: with 1.0.0 it is absent, with 1.1.1, the second entry of para2, it
    // is there.
    for (const char* version : {"1.0.0", "1.1.1"}) {
        play.Service("version", version);
        play.Restart();
        play.Wait(3);
        EXPECT_EQ(bool(Find(LetterBox::Now(), "21")), std::string(version) == "1.1.1");
    }
}

// Ben's is on top when he has woken up.
TEST(Letters, OfWhoSleepsComeOnceHeIsAwake) {
    GamePlay play;
    play.BeginOn(DateTime(2026, 12, 25, 12));
    play.Boot();
    play.Wait(3);
    EXPECT_FALSE(Find(LetterBox::Now(), "1002"));
    // A day passes and the neighbour's entry is set before the restart. The letter has to be first
    // in the list then, not merely somewhere in it.
    play.StayAway(24);
    play.Set("NPC_B", "27,5");
    play.Restart();
    play.Wait(3);
    EXPECT_EQ(Ids().front(), "1002");
}

// He hears of it without a restart; and one may be published later than it was written.
TEST(Letters, ComeWhileThePlayerPlays) {
    GamePlay play;
    play.Boot();
    play.Wait(3);
    SendToAll(22, Json::Object{{"record_time", "1715083200000"}, // last week
                               {"title", "A fair"}});
    // A little over ten minutes without a restart, so the running game has to look for new letters
    // by itself within that time.
    play.Wait(610);
    EXPECT_TRUE(Find(LetterBox::Now(), "22"));
}

// Each is written long before.
TEST(Letters, OfTheNeighboursComeOnTheirDay) {
    GamePlay play;
    play.BeginOn(DateTime(2027, 1, 8, 12));
    play.Boot();
    play.Wait(3);
    EXPECT_FALSE(Find(LetterBox::Now(), January));
    // The first day is one too early. After 24 hours the letter is on top while the next month's
    // is still absent, and 90 days later a newer one has taken its place and it is gone.
    play.StayAway(24);
    play.Wait(3);
    EXPECT_EQ(Ids().front(), January);
    EXPECT_FALSE(Find(LetterBox::Now(), February));
    play.StayAway(90 * 24);
    play.Wait(3);
    EXPECT_EQ(Ids().front(), "1007");
    EXPECT_FALSE(Find(LetterBox::Now(), January));
}
// Who begins later reads the last ones, too, one after the other.
TEST(Letters, OfTheLastMonthsComeOneByOneToWhoIsNew) {
    GamePlay play;
    play.BeginOn(DateTime(2027, 2, 10, 12));
    play.Boot();
    play.Wait(3);
    // The whole list is compared, not just its top, so a letter that comes too early or drops out
    // fails as well. Both monthly letters are overdue at the start, yet neither is here.
    std::vector<std::string> expected{Welcome, "1003", "2001"};
    EXPECT_EQ(Ids(), expected);
    for (const char* next : {January, February}) {
        play.StayAway(5 * 24);
        play.Wait(3);
        // The newest goes to the front. After five days 1004 stands before the three first
        // letters, after ten days 1005 stands before 1004.
        expected.insert(expected.begin(), next);
        EXPECT_EQ(Ids(), expected);
    }
}

// However late it comes, there is time to read it.
TEST(Letters, ThatComeLateStayForWeeks) {
    GamePlay play;
    play.BeginOn(DateTime(2027, 3, 28, 12));
    play.Boot();
    // The stays add up: the letter is looked for 5 days after the start and again 25 days after
    // it.
    for (const int days : {5, 20}) {
        play.StayAway(days * 24);
        play.Wait(3);
        EXPECT_TRUE(Find(LetterBox::Now(), January)) << days;
    }
}

// A garden gets each present once, on whichever device: it knows itself what it has. The other one took it, and its
// battery was empty before that garden was saved online.
TEST(Letters, AGardenGetsAPresentOnce) {
    Devices devices;
    devices.Do(0, "s");
    // Marks the welcome letter online as received under a claim that isn't this garden's. The mail
    // is copied out, changed and set back, so its other members stay as they were.
    const auto takeElsewhere = [&] {
        devices.ChangeOnline("system_mails", [](Json& letters) {
            Json mail = letters[Welcome];
            mail.Set("received", true);
            mail.Set("claim", "another device's");
            letters.Set(Welcome, mail);
        });
    };
    // Lives outside the sessions, because the second one has to compare with the amount that the
    // first ended with.
    int gems = 0;
    devices.Play(0, [&](GamePlay& play) {
        gems = Gems();
        takeElsewhere();
        for (int i = 0; i < 2; ++i) { // the first time he learns that somebody else has asked
            LetterBox::Now().take(Welcome);
            play.Wait(2);
        }
        EXPECT_TRUE(Find(LetterBox::Now(), Welcome)->received);
        // Two requests, one present: the mark of another device doesn't keep this garden from its
        // 10 gems, and its own record stops the second request. The sum is stored for the next
        // session.
        EXPECT_EQ(Gems(), gems += 10);
        // With this latency the session ends while the request for the coins is still open. The
        // next session must finish it.
        play.Service("latency", "9");
        LetterBox::Now().take("1003"); // 100 coins
        play.Wait(3);
    });
    devices.Play(0, [&](GamePlay& play) {
        const int coins = Coins();
        play.Service("latency", "0");
        play.Restart();
        play.Wait(2);
        // The coins were counted before this restart, so the 100 come from the request left open.
        // A second restart must not bring them again.
        EXPECT_EQ(Coins(), coins + 100);
        play.Restart();
        play.Wait(2);
        EXPECT_EQ(Coins(), coins + 100);
        EXPECT_EQ(Gems(), gems);
    });
}

// The player may give this garden up.
TEST(Letters, WaitUntilHeHasChosenAGarden) {
    Devices devices;
    devices.Do(0, "sp");
    devices.Do(1, "sp?");
    devices.Play(1, [](GamePlay& play) {
        play.Wait(2);
        // Without an open question the checks below would prove nothing, so the session ends here
        // if there is none.
        ASSERT_TRUE(ServerManager::Question());
        const int gems = Gems();
        LetterBox::Now().take(Welcome);
        // Both ways to get gems are tried while the question is open, and neither may change the
        // amount, since this garden may be given up a moment later.
        TarvoSdkListener::Receive("onFirestoreSnapshot", R"(messages|{"snap": true, "add_gem": 50})");
        play.Wait(2);
        EXPECT_EQ(Gems(), gems);
        ServerManager::Choose(false);
        play.Wait(2);
        // The message was kept and gives its 50 by itself after the choice. The letter's 10 don't
        // follow: taking it has to be asked for again, which makes 60 in all.
        EXPECT_EQ(Gems(), gems + 50);
        LetterBox::Now().take(Welcome);
        play.Wait(2);
        EXPECT_EQ(Gems(), gems + 60);
    });
}

// A code is good for one garden only.
TEST(Letters, ACodeGoesToTheGardenThatHeKeeps) {
    Devices devices;
    devices.Do(0, "sp");
    devices.Do(1, "sp?");
    devices.Play(1, [](GamePlay& play) {
        const auto enter = [&] {
            GiftCodes::Open();
            play.Wait(1);
            play.Type("UIPanel_InputCDKey/input_CDKey", "carrotcake");
            play.Tap("UIPanel_InputCDKey/btn");
            play.Wait(3);
        };
        play.Wait(2);
        ASSERT_TRUE(ServerManager::Question());
        // Clears the screen for the panel of the codes. The question is still unanswered until
        // Choose is called below.
        UIManager::CloseAllUI();
        play.Wait(1);
        const int before = Gems();
        enter();
        EXPECT_EQ(Gems(), before);
        ServerManager::Choose(true);
        play.Wait(5);
        // Counted anew, because the garden that stays after the choice may hold another amount
        // than the one before.
        const int gems = Gems();
        enter();
        // The same code as before works now, so the refused attempt must not have used it up.
        EXPECT_EQ(Gems(), gems + 10);
    });
}

// Mixes good, odd and unreadable letters in one document. One bad entry must not keep the others
// from the inbox, and what can't be read must still lie online afterwards, unchanged.
TEST(Letters, WhatCannotBeReadStaysAndHarmsNobody) {
    Devices devices;
    devices.Do(0, "s");
    const Json usual = Json::Object{{"id", 7},
                                    {"record_time", "1715774400000"}, // today
                                    {"title", "News"},
                                    {"gift", Json(Json::List{})},
                                    {"link", "https://example.com"}};
    // Copies the good letter and changes its id and one more member, so a letter that is treated
    // differently is so because of that member alone.
    const auto with = [&](int id, const char* member, Json value) {
        Json mail = usual;
        mail.Set("id", id);
        mail.Set(member, std::move(value));
        return mail;
    };
    const Json broken = Json::Object{{"id", 17}, {"title", "No day"}};
    devices.ChangeOnline("accounts", [](Json&) {});
    devices.Play(0, [&](GamePlay& play) {
        // Letters may come in a list under "users", as an object under their id, or as a text that
        // holds such an object. The unreadable ones are a cut text and a letter without a day, the
        // latter both in the list and by itself.
        const Json mails = Json::Object{
            {"users", Json(Json::List{with(11, "title", "An old place"), broken})},
            {"12", with(12, "record_time", "1715000000000")}, // too old
            {"13", with(13, "expired_time", "0")},            // deleted
            {"14", with(14, "link", "file:///etc/passwd")},
            {"15", with(15, "title", "As a text").Write()},
            {"16", "{broken"},
            {"17", broken},
            {"19", with(19, "gift", "[{\"name\": \"NotYetMade\", \"num\": 1}]")},
            {"18", with(18, "gift", "[{\"name\": \"retrybilling\", \"num\": 1}, {\"name\": \"gems\", \"num\": 5}]")}};
        TarvoSdk::Instance().SetFirestore("user_mails", mails.Write());
        play.Restart();
        play.Wait(2);
        const auto inbox = LetterBox::Now();
        std::string ids;
        // The letters of this test have ids of two characters, which leaves out the game's own
        // with four. Each adds three characters with its space, so five letters make 15, and one
        // too many would show in the length.
        for (const Mail_Reward& letter : *inbox.letters)
            if (letter.id.size() == 2) ids += letter.id + " ";
        EXPECT_THAT(ids, testing::AllOf(testing::HasSubstr("11"), testing::HasSubstr("14"), testing::HasSubstr("15"),
                                        testing::HasSubstr("18"), testing::HasSubstr("19")));
        EXPECT_EQ(ids.size(), 5 * 3u) << ids;
        inbox.take("19"); // this version doesn't know what it is
        play.Wait(1);
        EXPECT_FALSE(Find(LetterBox::Now(), "19")->received);
        // A link to a file is emptied while the letter itself stays. The https link of the letter
        // that came as text is kept.
        EXPECT_EQ(Find(inbox, "14")->link, "");
        EXPECT_NE(Find(inbox, "15")->link, "");
        const int gems = Gems();
        inbox.take("18");
        play.Wait(2);
        EXPECT_EQ(Gems(), gems + 55) << "a purchase of 50, and 5 more";
    });
    devices.ChangeOnline("user_mails", [&](Json& mails) {
        // The readable letter 11 has left the list and has a place under its own id, so only the
        // broken one remains in "users". The cut text and the letter without a day are as they
        // were.
        EXPECT_EQ(mails["users"].Write(), Json(Json::List{broken}).Write());
        EXPECT_EQ(mails["16"], Json("{broken"));
        EXPECT_EQ(mails["17"], broken);
        EXPECT_TRUE(mails.Find("11"));
    });
}

TEST(Letters, TheServerGivesOnceWhatItSends) {
    GamePlay play;
    play.Boot();
    play.Wait(1);
    // A known amount, so that the message's -1 gives exactly 9 and a second giving would show as
    // 8.
    play.Set("Coins", "10");
    const int gems = Gems();
    const auto send = [&](const char* text) {
        TarvoSdkListener::Receive("onFirestoreSnapshot", std::string("messages|") + text);
        play.Wait(0.5f);
    };
    // One member can't be read, and the rest must count nevertheless: 50 gems from add_gem and 50
    // from retrybilling make 100.
    constexpr const char* present =
        R"({"snap": true, "add_gem": 50, "add_coins": -1, "add_items": "{broken", "retrybilling": 1})";
    // With snap false the message is not a new one, so its gems are not given.
    send(R"({"snap": false, "add_gem": 50})");
    EXPECT_EQ(Gems(), gems);
    play.Service("cloud", "fail"); // it doesn't hear that all has arrived
    send(present);
    play.Restart();
    send(present);
    EXPECT_EQ(Gems(), gems + 100);
    EXPECT_EQ(Coins(), 9);
    play.Service("cloud", "");
    // The cloud answers again, but the confirmation has had no time to get there. The same words
    // are therefore still the same gift.
    send(present);
    EXPECT_EQ(Gems(), gems + 100);
    play.Wait(3); // now it does
    send(present);
    EXPECT_EQ(Gems(), gems + 200) << "another one, with the same words";
}

// The id decides, not the words: a second letter with id 7 doesn't replace the first, so its title
// stays.
TEST(Letters, TheGameWritesOnce) {
    GamePlay play;
    play.Boot();
    play.Wait(3);
    const auto write = [&](const char* title) {
        LetterBox::AutoAddUserEmails(Json::Object{
            {"id", 7}, {"record_time", std::to_string(Clock::UtcNow().UnixMilliseconds())}, {"title", title}});
        play.Wait(2);
    };
    write("It snows");
    write("It rains");
    const UIPanel_Inbox::Data inbox = LetterBox::Now();
    ASSERT_TRUE(Find(inbox, "7"));
    EXPECT_EQ(Find(inbox, "7")->title, "It snows");
}

TEST(Letters, AsMuchAgainIsAnotherGiftAlsoWhenTheGameHasDied) {
    GamePlay play;
    play.Boot();
    play.Wait(3);
    const int gems = Gems();
    const auto send = [] {
        CloudFolder::Write(RestoreUtils::FirestoreID() + "/messages", Json::Object{{"snap", true}, {"add_gem", 5}});
    };
    send();
    play.Wait(2);
    EXPECT_EQ(Gems(), gems + 5);
    send();
    // No time passes between the write and the end of the game. The first gift was settled in the
    // two seconds before, so these equal words count as a new gift, which must survive the kill.
    play.Kill();
    play.Wait(3);
    EXPECT_EQ(Gems(), gems + 10);
}

// Each goes to whom it is for. What nobody knows yet, or can take just now, stays.
TEST(Letters, MessagesLieBesideEachOther) {
    GamePlay play;
    play.Boot();
    play.Wait(3);
    const int gems = Gems();
    std::string heard;
    bool isReady = false;
    const auto hear = [&](const char* who) {
        // The returned function outlives this call, so it keeps a copy of who and refers only to
        // heard, which lives as long as the test. Returning true tells that the message has been
        // taken.
        return [&heard, who](const std::string& key, const Json& message) {
            heard += who + (":" + key) + message.ToText() + " ";
            return true;
        };
    };
    // This one hears keys that end in "_request", the next just the exact key. Both get the
    // message, the exact one first although it is registered later.
    SnapMessageSystem::ListenTo("_request", hear("all"));
    SnapMessageSystem::Listen("friend_request", hear("one"));
    // Answers false until isReady is set, which leaves the message in the box.
    SnapMessageSystem::Listen("later", [&](auto&, auto&) { return isReady; });
    const std::string box = RestoreUtils::FirestoreID() + "/messages";
    // Adds to what lies in the box instead of replacing it, as several senders would.
    const auto write = [&](const Json::Object& members) {
        Json all = CloudFolder::Read(box);
        for (const auto& [key, value] : members) all.Set(key, value);
        CloudFolder::Write(box, all);
        play.Wait(3);
    };
    write(
        {{"snap", true}, {"add_gem", 50}, {"add_stone", 4}, {"friend_request", "Anna"}, {"later", 1}, {"unknown", 2}});
    EXPECT_EQ(Gems(), gems + 50);
    EXPECT_EQ(Currencies::GetCurrencyAmount(CurrencyID::Stone), 4);
    EXPECT_EQ(heard, "one:friend_requestAnna all:friend_requestAnna ");
    Json left = CloudFolder::Read(box);
    // What was taken is removed and snap goes back to false. What nobody took stays, and so does
    // "time", which the test didn't write.
    EXPECT_EQ(left["snap"], Json(false));
    for (const char* gone : {"add_gem", "friend_request"}) EXPECT_FALSE(left.Find(gone)) << gone;
    for (const char* stays : {"later", "unknown", "time"}) EXPECT_TRUE(left.Find(stays)) << stays;
    isReady = true;
    // Offers what has stayed once more, without a new write to the box.
    SnapMessageSystem::Look();
    play.Wait(2);
    EXPECT_FALSE(CloudFolder::Read(box).Find("later"));

    // The confirmation is lost, and another message arrives beside the gift.
    const auto tell = [&](const char* text) {
        TarvoSdkListener::Receive("onFirestoreSnapshot", std::string("messages|") + text);
        play.Wait(0.5f);
    };
    play.Service("cloud", "fail");
    tell(R"({"snap": true, "add_gem": 7})");
    // The same gift in another order of members and with a neighbour is still the same: 50 from
    // before and 7 make 57, not 64.
    tell(R"({"add_gem": 7, "snap": true, "help_request": "Ben"})");
    EXPECT_EQ(Gems(), gems + 57);
    // An older version of the game kept all that lay there.
    PlayerDataPrefs::Instance().SetString("snap_given", R"({"snap":true,"add_gem":9,"mail_message":"1"})");
    // The stored record has a member that this message lacks. The 9 gems must be recognised all
    // the same, so the amount stays at 57.
    tell(R"({"snap": true, "add_gem": 9})");
    EXPECT_EQ(Gems(), gems + 57);
}
} // namespace
