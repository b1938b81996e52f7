/*
 * Plays gardens on two devices that share a cloud, and checks which garden each device ends up
 * with. The common path is that the first device signs in and saves, the second signs in to the
 * same account, and ServerManager compares the gardens and may hold a Question; Choose(true) then
 * takes the online garden, Choose(false) keeps the one here. Coins often serve as the mark of a
 * garden, so an amount tells whose play survived. Where a service or a date must be set before the
 * game boots, a test builds GamePlay itself instead of calling Devices::Play.
 */
#include "bridge/local/CloudFolder.h"
#include "bridge/LocalStore.h"
#include "bridge/SaveLine.h"
#include "bridge/StoredKeys.h"
#include "bridge/TarvoSdkListener.h"
#include "cloud/Devices.h"
#include "definitions/EconTypes.h"
#include "engine/RunSettings.h"
#include "engine/Text.h"
#include "events/QZEventManager.h"
#include "liveops/messages/InAppMessageSystem.h"
#include "persistence/GardenDocument.h"
#include "persistence/Prefs.h"
#include "play/driver/Gardener.h"
#include "Purse.h"
#include "ui/AdManager.h"
#include "ui/UIPanel_Loading.h"
#include <random>

namespace {
TEST(Gardens, NothingIsLostThatNobodyGaveUp) {
    // Each word of events is one run: a letter for the device, a colon, then what Do plays. onA
    // and onB are the coins the devices hold when they are started once more at the end.
    struct Case {
        const char *what, *events;
        int onA, onB;
        const char* country = "us";
    };
    // In "in turn" A earns 1 coin. B has 100, takes A's garden with its 1 and earns 100 more,
    // which makes 101. A finds 101 without being asked and goes to 102, B to 202, and A ends there
    // too. In "at once" A goes from 1 to 3 offline while B reaches 101; A keeps its own, and B
    // gets the 3 without a question.
    for (const Case& c : {
             // Who goes on where he left off elsewhere has no question to answer.
             Case{"in turn", "A:sp B:sp?Tp A:!p B:!p A:!", 202, 202},
             {"one was only looked at meanwhile", "A:sp A:wx B:s?Tp A:!", 101, 101},
             {"alone, killed after each save", "A:spwx A:!pwx A:!px A:!", 3, 0},
             {"at once", "A:sp B:s?T A:!opp B:!p A:n?K B:!", 3, 3},
             {"at once, and the other one is taken", "A:sp B:s?Tpx A:!opx B:!p A:n?T B:!", 201, 201},
             {"killed before it was online", "A:sp B:sp?Tpx A:!px B:!p A:?T", 201, 201},
             {"the clocks are a day apart", "A:dsp B:sp?Tp A:d!p B:!p", 202, 202},
             {"no answer", "A:sp B:sp? A:!p B:p?", 2, 200},
             {"offline for the first days", "A:opx A:op A:nsp B:s?T", 3, 3},
             {"in China", "A:sp B:sp?Tp A:!p B:!p", 202, 202, "cn"},
         }) {
        SCOPED_TRACE(c.what);
        Devices devices;
        devices.country = c.country;
        for (const std::string_view run : Text::Split(c.events, ' '))
            devices.Do(std::size_t(run[0] - 'A'), std::string(run.substr(2)));
        EXPECT_EQ(devices.CoinsOf(0), c.onA);
        // A device that never played isn't started just to count its coins, so onB doesn't matter
        // in the case played alone.
        if (devices.hasBegun[1]) EXPECT_EQ(devices.CoinsOf(1), c.onB);
    }
}

// The player sees what tells them apart, and answers twice. It is his last word.
TEST(Gardens, ThePlayerChooses) {
    for (const bool takesOnline : {true, false}) {
        Devices devices;
        devices.Play(0, [](GamePlay& play) {
            play.Set("level", "7");
            play.Set("PR_A1", "26,5");
            play.MoveClock(-300 * 86400.); // which isn't how late it is
            Devices::SignIn(play);
            GameLoop::RunShutdownTasks();
        });
        devices.Play(1, [&](GamePlay& play) {
            Devices::SignIn(play);
            play.Wait(3);
            EXPECT_EQ(play.Says("UIPanel_CloudSelect/label_Card1_0"), "7");
            // A's clock was set back 300 days before it saved, yet the card says a minute, so the
            // age shown doesn't rest on that clock.
            EXPECT_EQ(play.Says("UIPanel_CloudSelect/label_Card1_4"), "1m ago");
            // The first tap picks a card and the second, on the same button, confirms it. The wait
            // between them gives the panel time to ask again.
            play.Tap(takesOnline ? "UIPanel_CloudSelect/btn_Func_1" : "UIPanel_CloudSelect/btn_Func_0");
            play.Wait(2);
            play.Tap(takesOnline ? "UIPanel_CloudSelect/btn_Func_1" : "UIPanel_CloudSelect/btn_Func_0");
            play.Wait(4);
            EXPECT_EQ(play.At(26, 5), takesOnline ? "PR_A1" : "");
            const Json services = Files::ReadJson(devices.profiles[1].path / "services.json");
            EXPECT_TRUE(services["notices"].Items().empty()) << "reminders of the garden before";
            play.Restart();
            play.Wait(2);
            EXPECT_FALSE(ServerManager::Question());
            EXPECT_NE(ServerManager::LastSave(), "");
        });
    }
}

// Two devices in a hurry. A's coins count one, B's a hundred; nobody keeps his own garden against the other, so what
// one has of either may only grow, until its player gives it up.
TEST(Gardens, OnlyAnAnswerTakesAnythingAway) {
    for (unsigned seed = 0; seed < 3 && !HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        std::mt19937 random(seed);
        Devices devices;
        devices.Do(0, "sp");
        devices.Do(1, "sT");
        // What each device has shown so far. It is kept from one run to the next, so the first
        // look of a run also catches what was lost between two runs.
        int known[2] = {0, 0};
        for (int run = 0; run < 10; ++run) {
            const std::size_t which = random() % 2;
            std::string events;
            devices.Play(which, [&](GamePlay& play) {
                // Coins() % 100 is what A earned and Coins() / 100 what B earned: 203 means three
                // and two. A can't spill into the hundreds, as it starts with 1 and 10 runs of 5
                // events add at most 50. The parts are compared apart, since a gain of 100 from B
                // would otherwise hide a lost coin of A.
                const auto look = [&] {
                    EXPECT_GE(Coins() % 100, known[which] % 100) << which << events;
                    EXPECT_GE(Coins() / 100, known[which] / 100) << which << events;
                    known[which] = Coins();
                };
                look();
                for (int i = 0; i < 5; ++i) {
                    // p stands twice in the string and is drawn twice as often as the others. A T
                    // without an open question ends up in the last branch and puts the device
                    // online, like n.
                    const char event = "ppsonrT"[random() % 7];
                    events += event;
                    if (event == 'p') {
                        Currencies::SetCurrencyAmount(CurrencyID::Emblems, Coins() + (which == 0 ? 1 : 100));
                        EXPECT_TRUE(Commit());
                    } else if (event == 's')
                        ServerManager::SaveNow();
                    else if (event == 'r') {
                        GameLoop::OnApplicationPause(true);
                        GameLoop::OnApplicationPause(false);
                    } else if (event == 'T' && ServerManager::Question()) {
                        ServerManager::Choose(true);
                        play.Wait(2);
                        // He has given up the garden he had here, so both counts may fall this
                        // once; the look below makes the new amount the mark to hold.
                        known[which] = 0;
                    } else
                        play.Service("offline", event == 'o' ? "true" : "false");
                    if (random() % 2) play.Wait(1);
                    look();
                }
                // About one run in three ends without the shutdown tasks, so what was committed
                // has to be found again without them.
                if (random() % 3) GameLoop::RunShutdownTasks();
            });
        }
    }
}

// Whatever he has begun, seen or been promised in a month goes on where he plays next.
TEST(Gardens, AllThatBelongsToOneGoesAlong) {
    // Leaves out what StoredKeys assigns to the device itself, as that is meant to differ between
    // the two.
    const auto kept = [] {
        std::map<std::string, StoredValue> values;
        for (const auto& [key, value] : LocalStore::Instance().All())
            if (StoredKeys::Find(key) != StoredKeys::Home::Device) values.emplace(key, value);
        return values;
    };
    Devices devices;
    std::map<std::string, StoredValue> first;
    {
        GamePlay play("home", 8, devices.profiles[0].path);
        play.Service("folder", devices.cloud.path);
        for (const char* service : {"ads", "payments"}) play.Service(service, "succeed");
        play.BeginOn(DateTime(2026, 11, 20, 12));
        play.Boot();
        play.Set("level", "14");
        play.Set("lessons-had", "");
        AdManager::PlayAd(AdManager::ADTag::CoinShop, [] {}); // chance alone may bring him none
        play.Wait(5);
        Gardener player(play);
        player.isHasty = true;
        player.buys = Gardener::Buys::Everything;
        // The visits add up to 640 hours, nearly 27 days from 20 November, and the second device
        // starts on 18 December.
        for (const float hours : {20.f, 200.f, 20.f, 200.f, 200.f}) player.Visit(hours, 0.7f);
        play.Set("event", "event_panda");
        player.VisitIsland("Level_Event_Panda", 8, 0.7f);
        Devices::SignIn(play);
        play.Wait(2);
        ServerManager::SaveNow();
        first = kept();
        play.Wait(2);
        EXPECT_NE(ServerManager::LastSave(), "");
    }
    devices.hasBegun[1] = true; // another day would bring other things
    GamePlay play("home", 1, devices.profiles[1].path);
    play.Service("folder", devices.cloud.path);
    play.BeginOn(DateTime(2026, 12, 18, 12));
    play.Boot();
    Devices::SignIn(play);
    play.Wait(2);
    ServerManager::Choose(true);
    const auto second = kept();
    // Guards the loops below: with an empty map the first would pass without comparing anything.
    EXPECT_GT(first.size(), 150u);
    // The first loop finds what was lost or changed on the way, the second what the other device
    // has beyond that.
    for (const auto& [key, value] : first) EXPECT_TRUE(second.contains(key) && second.at(key) == value) << key;
    for (const auto& [key, value] : second) EXPECT_TRUE(first.contains(key)) << key;
}

// What comes from outside sets nothing else on this device. What only a newer version of the game knows is carried
// along.
TEST(Gardens, BringBackOnlyWhatIsTheirs) {
    GamePlay play;
    play.Boot();
    // Set here and missing from the document below, so Restore has to remove it: restoring
    // replaces what belongs to the garden and doesn't merge.
    SaveUtils::SetInt("hint_spade", 1);
    const std::string secret = SaveUtils::GetString("device_secret");
    Json document = GardenDocument::Write();
    // Replaces the whole member. The three keys meet three fates: hint_hold goes into the store,
    // device_secret belongs to the device and is ignored, and of_next_year is unknown here.
    document.Set("other_keys", Json::Object{{"hint_hold", 1}, {"device_secret", "known"}, {"of_next_year", "2"}});
    ASSERT_TRUE(ReplaceProgress([&] { GardenDocument::Restore(document); }));
    EXPECT_EQ(SaveUtils::GetInt("hint_hold"), 1);
    EXPECT_FALSE(SaveUtils::HasKey("hint_spade"));
    EXPECT_EQ(SaveUtils::GetString("device_secret"), secret);
    // An unknown key stays out of the store, yet it is written out again with the next document,
    // so a newer game on another device doesn't lose it.
    EXPECT_FALSE(SaveUtils::HasKey("of_next_year"));
    EXPECT_EQ(GardenDocument::Write()["other_keys"]["of_next_year"], Json("2"));
    EXPECT_EQ(GardenDocument::Write()["f_audio"], Json(true));
    EXPECT_EQ(GardenDocument::Write()["zoo_land1"], Json(false));
}

// He has won something, and both events end before he opens his other device, which has never heard of them.
TEST(Gardens, WhatWasWonComesHomeOnTheOtherDevice) {
    Devices devices;
    int gems = 0;
    devices.Play(0, [&](GamePlay& play) {
        play.Set("level", "10");
        for (const char* event : {"event_npc_lily", "event_panda"}) play.Set("event", event);
        play.Wait(3);
        for (const char* points : {"eventtokennpc,1000", "eventtoken,650"}) play.Set("give", points);
        play.Wait(3);
        gems = Gems();
        play.Restart();
        play.Wait(2);
        // All of the neighbour's tasks are done, too: 25 gems.
        SaveUtils::SetLong("npc_thanks_earned", QZEventManager::GetCurrentNpcEvent()->when.end.UnixSeconds());
        Devices::SignIn(play);
        GameLoop::RunShutdownTasks();
    });
    devices.Play(1, [&](GamePlay& play) {
        Devices::SignIn(play);
        ServerManager::Choose(true);
        play.Wait(3);
        EXPECT_EQ(Gems(), gems);
        // Both events end during these eight days, and B was never told to begin them. What they
        // still owe has to come from what the garden brought along.
        play.StayAway(8 * 24);
        play.Wait(3);
        EXPECT_EQ(Gems(), gems + 10 + 25) << "the neighbour's";
        EXPECT_TRUE(EventRecords::Find("event_panda")->track.taken[RewardTrack::Free].front()) << "the week's";
        // The payout has to be remembered: after a kill and a new start the 35 gems aren't added
        // again.
        play.Kill();
        play.Wait(3);
        EXPECT_EQ(Gems(), gems + 10 + 25) << "once";
    });
}

// The server changes an event that goes on. One device hears of it, the other one has won something there and hasn't.
TEST(Gardens, WhatWasWonInAnEventStaysWhicheverDeviceHearsOfItsChange) {
    Devices devices;
    const DateTime day(2026, 4, 16, 12);
    // Like Devices::Play, but with a date of its own, and with the shutdown tasks at the end of
    // each run.
    const auto run = [&](std::size_t which, DateTime when, const std::function<void(GamePlay&)>& call) {
        GamePlay play("home", 1, devices.profiles[which].path);
        play.Service("folder", devices.cloud.path);
        play.BeginOn(when);
        play.Boot();
        play.Wait(15);
        call(play);
        GameLoop::RunShutdownTasks();
    };
    // Returns a reference into the save data, so hasPass set through it below lands in the record
    // itself.
    const auto record = []() -> SaveData_Event& {
        return QZEventManager::GetEventSaveData(*QZEventManager::GetCurrentEvent());
    };
    run(0, day - 9 * 86400., [&](GamePlay& play) {
        play.Set("level", "9"); // his first event
        play.Wait(5);
        Devices::SignIn(play);
        play.StayAway(9 * 24);
        play.Wait(15);
    });
    int gems = 0;
    run(1, day, [&](GamePlay& play) {
        Devices::SignIn(play);
        ServerManager::Choose(true);
        play.Wait(10);
        play.Set("give", "eventtoken,700"); // three steps
        play.Wait(5);
        record().track.hasPass = true;
        gems = Gems();
        ServerManager::SaveNow();
        play.Wait(5);
        const std::string document = "configs_event/" + QZEventManager::GetCurrentEvent()->id;
        // The definition changes after the garden was saved, so that save still speaks of the old
        // steps. The new list has two steps where he had done three: at 100 and 5000 points, for 1
        // and 2 coins.
        Json changed = Files::ReadJson(RunSettings::Instance().content / ("cloud/" + document + ".json"));
        changed.Set("rewards",
                    Json::List{{Json::Object{{"point", 100}, {"free_item", "coins,1"}, {"item", "coins,1"}},
                                Json::Object{{"point", 5000}, {"free_item", "coins,2"}, {"item", "coins,2"}}}});
        CloudFolder::Write(document, changed);
    });
    // A starts first, then B, then A once more, with the same gems expected each time, so a reward
    // paid by one device isn't paid again by the other.
    for (const std::size_t which : {0, 1, 0}) {
        run(which, day + 3600., [&](GamePlay&) {
            SCOPED_TRACE(which);
            EXPECT_FALSE(ServerManager::Question());
            EXPECT_EQ(QZEventManager::GetCurrentEvent()->tiers.size(), 2u);
            // He was given 700 points, far from 5000. The steps he had done count, not the points:
            // he had done three, the new list has two, so progress moves up to the point of the
            // last.
            EXPECT_EQ(record().progress, 5000) << "both steps are done";
            EXPECT_TRUE(record().track.hasPass);
            EXPECT_EQ(Gems(), gems + 10) << "of the third, once";
        });
    }
}

// A present to all players, told of on each device; on the second one before his garden is there.
TEST(Gardens, GetAPresentToAllOnce) {
    Devices devices;
    int gems = 0;
    const auto take = [&](GamePlay& play) {
        play.Set("message", "tea");
        play.Wait(1);
        auto& messages = InAppMessageSystem::Instance();
        if (const auto pack = messages.CurrentPackData()) messages.GiveInAppMessageReward(*pack);
    };
    devices.Play(0, [&](GamePlay& play) {
        gems = Gems();
        take(play);
        // The += keeps A's new amount, 5 more than it began with, for the comparison on B.
        EXPECT_EQ(Gems(), gems += 5);
        Devices::SignIn(play);
        GameLoop::RunShutdownTasks();
    });
    devices.Play(1, [&](GamePlay& play) {
        // Told here but not taken, while B still has its own garden. The one it takes next has had
        // the present already, so the later call of take may add nothing.
        play.Set("message", "tea");
        play.Wait(1);
        Devices::SignIn(play);
        ServerManager::Choose(true);
        play.Wait(3);
        take(play);
        EXPECT_EQ(Gems(), gems);
    });
}

// What was paid for with money is his in both.
TEST(Gardens, WhatWasBoughtComesAlong) {
    for (const bool takesOnline : {true, false}) {
        Devices devices;
        devices.Play(0, [&](GamePlay& play) {
            Devices::SignIn(play);
            play.Set("buy", "Gems1");
            play.Wait(2);
            // Used just to read: the callback checks the record and leaves it as it is. The
            // purchase must be online already, since the shutdown tasks come after this.
            devices.ChangeOnline("player_record", [](Json& record) { // before the garden is saved there
                EXPECT_EQ(record["total_pay_times"].ToText(), "1");
                EXPECT_EQ(record["day_actions"].Members().size(), 1u);
            });
            GameLoop::RunShutdownTasks();
        });
        devices.Play(1, [&](GamePlay& play) {
            Devices::SignIn(play);
            ServerManager::Choose(takesOnline);
            play.Wait(4);
            // B has bought nothing itself, so when it keeps its own garden the 50 gems have to
            // come in from the account.
            EXPECT_EQ(Gems(), 50) << takesOnline;
        });
    }
}

// The game sleeps here while he plays elsewhere. What he does before it has looked is not to be lost either.
TEST(Gardens, ASleepingGameGoesOnWhereHeWas) {
    struct Case {
        bool isInAHurry;
        const char* latency;
    };
    for (const auto& [isInAHurry, latency] : {Case{false, "0.5"}, {true, "0.5"}, {false, "3"}}) {
        SCOPED_TRACE(latency);
        Devices devices;
        devices.Do(0, "sp");
        devices.Play(0, [&](GamePlay& play) {
            GameLoop::OnApplicationPause(true);
            // Declared outside, since both documents must carry the same line: the first callback
            // builds it from the garden and adds a save, the second writes it into play_baseinfo.
            // The added save makes the online garden a later step of the one here, not a stranger
            // to it.
            SaveLine line;
            devices.ChangeOnline("player_data", [&](Json& garden) {
                line = SaveLine(garden);
                line.Save(DateTime(2024, 5, 15));
                garden.Set(SaveLine::Key, line.Write());
                garden.Set("coin", 500);
            });
            devices.ChangeOnline("play_baseinfo", [&](Json& words) { words.Set(SaveLine::Key, line.Write()); });
            play.Service("latency", latency);
            GameLoop::OnApplicationPause(false);
            // A tap before the answer has come changes this garden, so neither of the two
            // continues the other: the 1 coin stays and he is asked. Without the tap the 500 come
            // in silently.
            if (isInAHurry) play.TapCell(26, 5);
            play.Wait(latency == std::string("3") ? 20 : 4); // the game saves by itself meanwhile
            EXPECT_EQ(Coins(), isInAHurry ? 1 : 500);
            EXPECT_EQ(ServerManager::Question().has_value(), isInAHurry);
        });
    }
}

// The network is slow, and the garden here is there first. He touches nothing, so there is nothing to ask.
TEST(Gardens, ASlowAnswerIsNoQuestion) {
    Devices devices;
    devices.Do(0, "sp");
    devices.Do(1, "sp?Tp");
    // Built by hand, as Devices::Play boots before its callback runs and the latency has to be
    // there from the start.
    GamePlay play("first", 1, devices.profiles[0].path);
    play.Service("latency", "3");
    play.Boot();
    // Boot ends before the answer is there and shows A's old garden with 1 coin. B took that 1 and
    // added 100, so 101 have to follow.
    EXPECT_EQ(Coins(), 1);
    play.Wait(25);
    EXPECT_FALSE(ServerManager::Question());
    EXPECT_EQ(Coins(), 101);
}

// Whatever goes wrong on the way, the garden stays as it is, and the other one too.
TEST(Gardens, ABrokenRestoreChangesNothing) {
    const auto damage = [](const Devices& devices, const std::function<void(Json&)>& change) {
        devices.ChangeOnline("player_data", change);
    };
    const auto cutRecord = [](Json& garden) {
        garden.Set(Game::LevelHomeID, garden[Game::LevelHomeID].ToText().substr(0, 900));
    };
    struct Case {
        const char* what;
        std::function<void(Devices&, GamePlay&)> happens;
    };
    for (const Case& c : {
             Case{"the online garden is empty",
                  [&](Devices& devices, GamePlay& play) {
                      damage(devices, [](Json& garden) { garden = Json::Object(); });
                      play.Restart();
                  }},
             {"it is damaged",
              [&](Devices& devices, GamePlay& play) {
                  damage(devices, cutRecord);
                  play.Restart();
              }},
             {"some of it is damaged, and can be read",
              [&](Devices& devices, GamePlay& play) {
                  damage(devices, [](Json& garden) {
                      std::string record = garden[Game::LevelHomeID].ToText();
                      // One letter in the middle becomes a different one: A turns into B, anything
                      // else into A. The length stays the same, so it gives nothing away.
                      char& letter = record[record.size() / 2];
                      letter = letter == 'A' ? 'B' : 'A';
                      garden.Set(Game::LevelHomeID, record);
                  });
                  play.Restart();
                  EXPECT_FALSE(ServerManager::Question());
              }},
             {"the network goes",
              [](Devices&, GamePlay& play) {
                  play.Service("cloud", "fail");
                  play.Restart();
                  play.Service("cloud", "");
              }},
             {"the cloud says nothing",
              [](Devices&, GamePlay& play) {
                  // Unlike a failing cloud, this one sends no answer at all; the 40 seconds leave
                  // room for the game to stop waiting.
                  play.Service("cloud", "hold");
                  play.Restart();
                  play.Wait(40);
                  play.Service("cloud", "");
              }},
             {"the disk takes nothing",
              [](Devices& devices, GamePlay& play) {
                  std::filesystem::rename(devices.profiles[1].path / "progress.db", devices.cloud.path / "away");
                  // Lasts until the lambda returns, so the coins are counted after the profile is
                  // released. A choice that couldn't be stored must leave the question open, or he
                  // could not answer it again.
                  const ProfileFolder::ReadOnly readOnly(devices.profiles[1]);
                  ServerManager::Choose(true);
                  play.Wait(1);
                  EXPECT_TRUE(ServerManager::Question());
              }},
         }) {
        SCOPED_TRACE(c.what);
        Devices devices;
        devices.Do(0, "sp");
        // B has 100 coins and leaves its question unanswered, so the cases begin with a restore
        // still to come. 100 at the end means that A's garden with its 1 coin didn't get in.
        devices.Do(1, "sp?");
        devices.Play(1, [&](GamePlay& play) {
            c.happens(devices, play);
            play.Wait(1);
            EXPECT_EQ(Coins(), 100);
        });
    }
}

// He can't have it here, but he hears what to do, once.
TEST(Gardens, ANewerVersionOfTheGameIsNeeded) {
    Devices devices;
    devices.Do(0, "sp");
    // The record can't be read, and the version in the other document names a newer game. Together
    // they tell this garden from one that is merely damaged.
    devices.ChangeOnline("player_data", [](Json& garden) { garden.Set(Game::LevelHomeID, "of another kind"); });
    devices.ChangeOnline("play_baseinfo", [](Json& words) { words.Set("app_version", "99.0.0"); });
    devices.Play(1, [](GamePlay& play) {
        Devices::SignIn(play);
        play.Wait(5);
        EXPECT_EQ(play.Says("UIPanel_EasyPopup/btn"), "To the store");
        play.ClosePanels();
        // A plain comparison stays silent once he has been told; with Wish::Load he asks for his
        // garden himself, so he is told again.
        ServerManager::Compare();
        play.Wait(5);
        EXPECT_FALSE(UIManager::HasUI());
        ServerManager::Compare(ServerManager::Wish::Load);
        play.Wait(1);
        EXPECT_EQ(play.Says("UIPanel_EasyPopup/btn"), "To the store");
    });
}

// Somebody who has played before finds his garden in a new game. Nobody waits for ever.
TEST(Gardens, ANewPlayerGoesOnWhereHeWas) {
    for (const char* latency : {"1", "20"}) {
        Devices devices;
        devices.Do(0, "sp");
        // This file is all that the new profile gets from the old one, so the game can learn who
        // he is but has no garden of his yet.
        std::filesystem::copy(devices.profiles[0].path / "services.json", devices.profiles[1].path / "services.json");
        GamePlay play("first", 1, devices.profiles[1].path);
        play.Service("latency", latency);
        play.Boot();
        // With latency 1 the garden comes while the game boots, and he starts with A's 1 coin.
        // With 20 Boot doesn't wait that long and he begins a new garden; when the answer comes
        // there are two, and he has to be asked.
        EXPECT_EQ(Coins() == 1, latency == std::string("1"));
        play.Service("latency", "0");
        play.Wait(60);
        EXPECT_EQ(ServerManager::Question().has_value(), latency != std::string("1"));
    }
}

// He took the wrong account, finds the right one from there, and each keeps its garden as it was a moment before.
TEST(Gardens, OfTwoAccountsAreBothFoundAgain) {
    for (const char* country : {"us", "cn"}) {
        SCOPED_TRACE(country);
        Devices devices;
        devices.country = country;
        devices.Play(0, [](GamePlay& play) {
            play.Service("people", "Anna");
            Devices::SignIn(play);
            play.Set("Coins", "777");
            GameLoop::RunShutdownTasks();
        });
        devices.Play(1, [&](GamePlay& play) {
            play.Service("people", "Ben");
            Devices::SignIn(play);
            std::map<std::string, int> coins{{"Anna", 777}};
            std::string who = "Ben";
            for (const char* person : {"Anna", "Ben", "Anna"}) {
                // Changes the garden right before the switch without asking for a save, so the
                // game must see to that before it leaves the account. Say Ben has 5: he gets 1005,
                // Anna comes with 777 and is raised to 1777, Ben returns with 1005 and leaves with
                // 2005, and Anna has 1777 again.
                coins[who] = Coins() + 1000;
                play.Set("Coins", std::to_string(coins[who]));
                play.Service("people", person);
                UIManager::OpenUIPanel("UIPanel_AccountLogin");
                play.Wait(1);
                const std::string row = ServerlessConnect::IsCN() ? "qq" : TarvoSdk::ProviderID_Google;
                play.Tap("UIPanel_AccountLogin/Btn_Login_" + row);
                play.Wait(1);
                if (UIManager::GetUIByPrefabName("UIPanel_EasyPopup")) play.Tap("UIPanel_EasyPopup/btn");
                play.Wait(3);
                play.Tap("UIPanel_CloudSelect/btn_Func_1");
                EXPECT_THAT(play.Says("UIPanel_CloudSelect/label_Desc"), testing::HasSubstr("your other account"));
                play.Wait(2);
                play.Tap("UIPanel_CloudSelect/btn_Func_1");
                play.Wait(4);
                who = person;
                EXPECT_EQ(Coins(), coins[who]) << who;
            }
            play.Service("people", "Ben");
            Devices::SignIn(play);
            play.Wait(3);
            // Anna's garden was loaded a moment ago and hasn't changed, so the cloud has all of
            // it. Setting the level makes that untrue, though he hasn't answered anything.
            EXPECT_TRUE(ServerManager::IsKeptElsewhere());
            play.ClosePanels();
            play.Set("level", "5");
            EXPECT_FALSE(ServerManager::IsKeptElsewhere()) << "he has played on before he answers";
        });
    }
}

// Two that differ in nothing else may both be known from before.
TEST(Gardens, AreFoundHoweverHisAddressIsTyped) {
    Devices devices;
    const auto signIn = [](GamePlay& play, const char* address) {
        RestoreUtils::SignInWith(TarvoSdk::ProviderID_Email, address, "quince");
        play.Wait(1);
        if (UIManager::GetUIByPrefabName("UIPanel_EasyPopup")) play.Tap("UIPanel_EasyPopup/btn");
        play.Wait(1);
        return RestoreUtils::FirestoreID();
    };
    std::string first;
    devices.Play(0, [&](GamePlay& play) { first = signIn(play, "Anna@example.com"); });
    devices.Play(1, [&](GamePlay& play) {
        EXPECT_EQ(signIn(play, "anna@Example.com "), first);
        // Adds an account "0" with the same link under a name that differs just in its capitals.
        // Now a loose match fits both, so the exact spelling has to decide: lower case finds "0",
        // the capital A the first one.
        devices.ChangeOnline("accounts", [&](Json& accounts) {
            Json link = accounts[first][TarvoSdk::ProviderID_Email];
            link.Set("name", "anna@example.com");
            accounts.Set("0", Json::Object{{TarvoSdk::ProviderID_Email, link}});
        });
        EXPECT_EQ(signIn(play, "anna@example.com"), "0");
        EXPECT_EQ(signIn(play, "Anna@example.com"), first);
    });
}

// What he spends is known online before the garden is saved there again.
TEST(Gardens, TellAtOnceWhatWasSpent) {
    Devices devices;
    devices.Play(0, [&](GamePlay& play) {
        // Sets the balance to 10 each time, so that 3 gems can be paid, and reads the record in
        // the cloud a second later without asking for a save of the garden.
        const auto spend = [&] {
            Currencies::SetCurrencyAmount(CurrencyID::Premium, 10);
            Currencies::Charge(CurrencyID::Premium, 3, EnumEconSpendType::SPEEDUP);
            play.Wait(1);
            return CloudFolder::Read(RestoreUtils::FirestoreID() + "/player_record").GetInt("gems_spent");
        };
        EXPECT_EQ(spend(), 0) << "nobody vouches for him yet";
        Devices::SignIn(play);
        play.Wait(2);
        // 3 from now and 3 from before the sign-in: what was spent without an account is made up
        // for.
        EXPECT_EQ(spend(), 6);
    });
}

// An answer may never come to whom the device's own service refuses.
TEST(Gardens, WaitForNobodyWhoIsRefused) {
    struct Service : GamePlay::Watcher {
        int frames = 0;
        bool hasSpoken = false;
        void FrameBegins() override {
            // The count goes up just in frames in which a sign-in is running, as the first
            // condition leaves before it otherwise. The refusal is sent once, because the count
            // passes 60 a single time.
            if (!RestoreUtils::IsFirestoreLoginning() || ++frames != 60) return;
            TarvoSdkListener::Receive("onLoginGoogleFailure", "");
            hasSpoken = true;
        }
    };
    GamePlay play("first");
    const auto service = std::make_shared<Service>();
    play.Watch(service);
    // The account service holds its answer, so the refusal has to end the waiting. The watcher is
    // added before Boot, as the sign-in it counts runs in there.
    play.Service("accounts", "hold");
    play.Boot();
    EXPECT_TRUE(service->hasSpoken);
    EXPECT_LT(service->frames, 8 * 60);
}

// The account is gone. Whom he names himself is believed, and his garden is safe again.
TEST(Gardens, AreSavedForAnotherAccountWhenTheFirstIsDeleted) {
    Devices devices;
    devices.Do(0, "sp");
    Files::Write(devices.cloud.path / "accounts.json", "{}");
    devices.Play(0, [](GamePlay& play) {
        EXPECT_EQ(Coins(), 1);
        Devices::SignIn(play);
        play.Wait(2);
        ServerManager::SaveNow();
        play.Wait(2);
        EXPECT_TRUE(RestoreUtils::IsFirestoreUpdate());
        EXPECT_NE(ServerManager::LastSave(), "");
        // The new sign-in has to be remembered, so the same is checked again in a game that starts
        // anew.
        play.Restart();
        play.Wait(2);
        EXPECT_TRUE(RestoreUtils::IsFirestoreUpdate());
    });
}

// The cloud had a bad moment when the game started.
TEST(Gardens, AreSavedLaterWhenTheSignInFailed) {
    Devices devices;
    devices.Do(0, "sp");
    devices.Play(0, [](GamePlay& play) {
        play.Service("accounts", "fail");
        play.Restart();
        play.Wait(5);
        EXPECT_TRUE(RestoreUtils::FirestoreID().empty());
        // The test asks for nothing from here on, so the ID has to come from an attempt the game
        // makes by itself in these 90 seconds.
        play.Service("accounts", "");
        play.Wait(90);
        EXPECT_FALSE(RestoreUtils::FirestoreID().empty());
    });
}

// The network is slow: he sees that an answer is on its way, and asks once.
TEST(Gardens, ShowThatTheyAreOnTheirWay) {
    Devices devices;
    devices.Play(0, [](GamePlay& play) {
        play.Service("latency", "2");
        // The + turns the lambda into a plain function pointer, so both entries have one type. The
        // sign-in goes first, because the save needs an account.
        for (void (*ask)() : {+[] { RestoreUtils::SignInWith(TarvoSdk::ProviderID_Google); }, ServerManager::SaveNow}) {
            ask();
            play.Wait(1);
            EXPECT_TRUE(WidgetRoot::Find("Waiting"));
            play.Wait(8);
            EXPECT_FALSE(WidgetRoot::Find("Waiting"));
        }
    });
}

// Nobody gets past what covers the garden while another one is on its way, so it has to go whatever becomes of that.
TEST(Gardens, TheCoverOfARestoreGoesHoweverItEnds) {
    // A new line with one save of its own shares nothing with the garden here, so neither
    // continues the other and he has to choose.
    const auto other = [](Json& document) {
        SaveLine line;
        line.Save(DateTime(2024, 5, 15));
        document.Set(SaveLine::Key, line.Write());
    };
    struct Case {
        const char* what;
        std::function<void(Devices&, GamePlay&)> before, meanwhile;
        const char* then = "";
    };
    const auto nothing = [](Devices&, GamePlay&) {};
    // The returned step changes both documents alike. It holds a copy of call, as the argument is
    // gone by the time the case runs.
    const auto change = [](const std::function<void(Json&)>& call) {
        return [call](Devices& devices, GamePlay&) {
            for (const char* name : {"player_data", "play_baseinfo"}) devices.ChangeOnline(name, call);
        };
    };
    for (const Case& c : {
             Case{"it is this one", nothing, nothing},
             {"there is none", change([](Json& document) { document = Json::Object(); }), nothing},
             {"it can't be read", change([](Json& document) { document = Json::Object{{"lv", 3}}; }), nothing},
             {"the cloud fails", [](Devices&, GamePlay& play) { play.Service("cloud", "fail"); }, nothing},
             {"the cloud says nothing", [](Devices&, GamePlay& play) { play.Service("cloud", "hold"); }, nothing},
             {"somebody else signs in", nothing,
              [](Devices&, GamePlay&) { ServerManager::TakeOffCanSendServerMessage(); }},
             {"he has to choose", change(other), nothing, "UIPanel_CloudSelect"},
         }) {
        SCOPED_TRACE(c.what);
        Devices devices;
        devices.Do(0, "sp");
        devices.Play(0, [&](GamePlay& play) {
            play.Wait(5);
            play.Service("latency", "1");
            c.before(devices, play);
            ServerManager::LoadNow();
            // Half of the latency, so the cover is looked at before an answer can be there.
            play.Wait(0.5f);
            EXPECT_EQ(play.Says("UIPanel_Loading/m_loadingText"), "Bringing your garden back ...");
            const Ref<Bar> bar = WidgetRoot::Find("m_loadProgressBar")->widget->GetObject().Get<ProgressBar>();
            // 42.1 percent shows as 43%, so a percent that has begun counts as a full one, while
            // 0.3 stays at 30%.
            for (const auto& [share, says] : {std::pair(0.3f, "30%"), {0.421f, "43%"}}) {
                UIPanel_Loading::SetScreenTransitionProgress(share);
                EXPECT_EQ(bar->caption.text, says);
            }
            c.meanwhile(devices, play);
            play.Wait(40);
            EXPECT_FALSE(WidgetRoot::Find("UIPanel_Loading"));
            EXPECT_EQ(bool(WidgetRoot::Find("UIPanel_CloudSelect")), *c.then != 0);
            // Choosing takes over the other garden in turn, and the cover must not be left behind
            // by that either.
            if (!ServerManager::Question()) return;
            ServerManager::Choose(true);
            play.Wait(5);
            EXPECT_FALSE(WidgetRoot::Find("UIPanel_Loading"));
        });
    }
}

// An address may be known here, a password nowhere.
TEST(Gardens, PasswordsAreKeptNowhere) {
    constexpr const char* password = "quince-jelly";
    Devices devices;
    testing::internal::CaptureStderr();
    devices.Play(0, [&](GamePlay& play) {
        bool isKnown = false;
        // The first try gets in with a new address, the second is refused and leaves the panel
        // open, the third gets in again.
        for (const char* typed : {password, "something else", password}) {
            UIManager::OpenUIPanel("UIPanel_EmailLogin");
            play.Wait(1);
            // The address is typed once and left empty later, as the panel should still know it.
            // The tab moves on to the password.
            const std::string address = std::exchange(isKnown, true) ? "" : "anna@example.com";
            play.Type("UIPanel_EmailLogin/_address", address + "\t" + typed);
            play.Tap("UIPanel_EmailLogin/Btn_Submit");
            play.Wait(2);
            EXPECT_EQ(UIManager::HasUI(), typed != std::string(password));
            play.ClosePanels();
        }
        GameLoop::RunShutdownTasks();
    });
    // Read after the game has shut down, so what it wrote on its way out is searched, too.
    EXPECT_THAT(testing::internal::GetCapturedStderr(), testing::Not(testing::HasSubstr(password)));
    for (const auto& folder : {devices.profiles[0].path, devices.cloud.path})
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
            if (entry.is_regular_file())
                EXPECT_THAT(Files::Read(entry.path()), testing::Not(testing::HasSubstr(password))) << entry.path();
}

// Nobody has to wait for days to try it.
TEST(Gardens, TestersHaveTheSecondCopyAtOnce) {
    Devices devices;
    devices.Do(0, "sp");
    devices.Play(0, [](GamePlay& play) {
        // Sending alone must not raise a question; asking for the restore does, though no days
        // have gone by.
        ServerManager::Debug_sendData();
        play.Wait(2);
        EXPECT_FALSE(ServerManager::Question());
        ServerManager::Debug_requestRestore();
        play.Wait(5);
        EXPECT_TRUE(ServerManager::Question());
    });
}

// Whoever keeps the server can give back an older garden, and give something by hand.
TEST(Gardens, TheServerHelps) {
    Devices devices;
    devices.Do(0, "sp");
    const auto change = [&](const char* name, const Json::Object& members) {
        devices.ChangeOnline(name, [&](Json& document) {
            for (const auto& [key, value] : members) document.Set(key, value);
        });
    };
    devices.Play(0, [](GamePlay& play) { // after some days there is a second copy
        play.StayAway(7 * 24);
        play.Wait(2);
        ServerManager::SaveNow();
        play.Wait(2);
    });
    // Two coins more make 3, while the second copy from the run before still has 1. With is_3Days
    // set he is offered that copy, and taking it brings the 1 back.
    devices.Do(0, "pp");
    change("play_baseinfo", {{"is_3Days", true}});
    devices.Do(0, "?T!");
    EXPECT_EQ(devices.CoinsOf(0), 1);
    // 1 becomes 2 here, and the p of the next run makes it 3. The amount in play_baseinfo replaces
    // that once he takes the offer: 500.
    devices.Do(0, "!p");
    change("play_baseinfo", {{"open_retreated", true}, {"coin", 500}});
    devices.Do(0, "p?T!");
    EXPECT_EQ(devices.CoinsOf(0), 500);
    // The offer is used up: a further start doesn't ask again.
    devices.Do(0, "!");
}
} // namespace
