/*
 * Checks what survives a restart. Values and module streams go to disk in one commit; a module
 * that fails keeps its former state, and a vital one that fails stops the whole commit. Tests
 * change something, call Commit, then Restart, which opens the same folder in a new run, and
 * SavedModules::Load before they read a module. That order matters, since a module that was not
 * loaded is not written. The last tests let commits come with time and kill a process in the
 * middle of its work.
 */
#include "persistence/Commit.h"
#include "bridge/StoredKeys.h"
#include "engine/Moments.h"
#include "persistence/ProfileFolder.h"
#include "persistence/SavedModules.h"
#include <csignal>
#include <random>
#include <sqlite3.h>
#include <sys/wait.h>

namespace {
// A feature with a stream of its own.
struct Garden : Singleton<Garden> {
    // The single 1 is what a new run starts with, so a test can tell it from plants that were
    // loaded.
    std::vector<int> plants{1};
    template <class Archive> void Fields(Archive& archive) {
        archive.Version(1);
        archive.Array(plants);
    }
};

// Has to run in each new run before modules are loaded or saved. Both moments share one order, in
// which the board comes last.
void Begin() {
    const std::vector<std::string> order{"mk_garden", "mk_page", "board"};
    Moments::Define("full load", order);
    Moments::Define("full save", order);
    SavedModules::Add<Garden>("mk_garden");
}

struct CommitTest : testing::Test {
    ProfileFolder folder;
    // Optional, so that a test can end one run and begin another on the same folder.
    std::optional<GameRun> run;
    CommitTest() { Log::SetSilent(true); }
    ~CommitTest() override { Log::SetSilent(false); }

    // Ends the run without a commit, so changes since the last one are lost. Prefs held from
    // before belong to the former run; go on with the one returned here.
    PlayerDataPrefs& Restart() {
        run.reset();
        run.emplace();
        LocalStore::Instance().Open(folder.path);
        Begin();
        return PlayerDataPrefs::Instance();
    }
};

TEST_F(CommitTest, ValuesAndModulesAreSavedTogether) {
    PlayerDataPrefs* prefs = &Restart();
    SavedModules::Load();
    prefs->SetInt("coin", 5);
    prefs->SetString("name", "Ann");
    prefs->SetString("name", "");
    prefs->SetFloat("share", 0.1f);
    prefs->SetBool("land1", true);
    // The three stores each have a "coin" of their own, 5, 6 and 7, and none may write over
    // another.
    LocalCachePrefs::Instance().SetLong("coin", 6);
    SaveUtils::SetInt("coin", 7);
    Garden::Instance().plants = {3, 4};
    EXPECT_TRUE(Commit());
    // Comes after the commit, so the next run has to find 5 and not 500.
    prefs->SetInt("coin", 500);

    prefs = &Restart();
    SavedModules::Load();
    EXPECT_EQ(prefs->GetInt("coin"), 5);
    EXPECT_EQ(prefs->GetString("name"), "Ann");
    EXPECT_EQ(prefs->GetFloat("share"), 0.1f);
    EXPECT_TRUE(prefs->GetBool("land1"));
    EXPECT_EQ(LocalCachePrefs::Instance().GetLong("coin"), 6);
    EXPECT_EQ(SaveUtils::GetInt("coin"), 7);
    // In the store below, the key carries the name of its collection in front, which keeps equal
    // keys apart.
    EXPECT_EQ(LocalStore::Instance().GetLong("player_data.coin"), 5);
    EXPECT_THAT(Garden::Instance().plants, testing::ElementsAre(3, 4));
}

TEST_F(CommitTest, ACollectionRemembersWhatWasAskedFirst) {
    PlayerDataPrefs& prefs = Restart();
    EXPECT_EQ(prefs.GetInt("k", 5), 5);
    // The first default asked for stays, so 5 comes back although 9 is offered now. HasKey still
    // says no, as nobody set the value, while IsExistKey says yes.
    EXPECT_EQ(prefs.GetInt("k", 9), 5);
    EXPECT_FALSE(prefs.HasKey("k"));
    EXPECT_TRUE(prefs.IsExistKey("k"));
    prefs.SetDataActive(false);
    // While the data is inactive a write is dropped without an error, and the remembered 5 stays.
    prefs.SetInt("k", 1);
    EXPECT_EQ(prefs.GetInt("k"), 5);
    prefs.SetDataActive(true);

    const Json days = Json::Parse(R"({"2024-05-15": {"pay_times": 2}})");
    prefs.SetCustomObject("days", days);
    EXPECT_EQ(prefs.GetCustomObject("days"), days);
    // Clear leaves custom objects alone; it takes ClearKey to remove one.
    prefs.Clear();
    EXPECT_EQ(prefs.GetCustomObject("days"), days);
    prefs.ClearKey("days");
    EXPECT_TRUE(prefs.GetCustomObject("days").IsNull());
}

TEST_F(CommitTest, WhatWasNotLoadedIsNeverSaved) {
    Restart();
    SavedModules::Load();
    Garden::Instance().plants = {3, 4};
    Commit();
    Restart();
    // The garden holds its starting plants here. The commit succeeds but passes over the garden,
    // or {1} would replace the saved {3, 4}.
    EXPECT_TRUE(Commit()); // while it still boots
    SavedModules::Load();
    EXPECT_THAT(Garden::Instance().plants, testing::ElementsAre(3, 4));

    PlayerDataPrefs& prefs = Restart();
    // A vital module that fails to load blocks saving for the rest of the run, so even the plain
    // value "coin" doesn't reach the disk.
    SavedModules::Add({.key = "board", .loadValues = [] { throw std::runtime_error("half"); }, .vital = true});
    SavedModules::Load();
    std::string told;
    AutoCommit::OnNotSaved->Connect([&](const std::string& why) { told += why + "|"; });
    prefs.SetInt("coin", 0);
    EXPECT_FALSE(Commit());
    EXPECT_FALSE(Commit());
    // Two commits were refused, but the player is told once.
    EXPECT_EQ(std::ranges::count(told, '|'), 1);
    EXPECT_FALSE(Restart().HasKey("coin"));
}

// Somebody who fails keeps what he had, and nobody else loses anything by it; without money or the area nothing counts.
TEST_F(CommitTest, WhatCantBeWrittenIsNotPassedOffAsSaved) {
    PlayerDataPrefs* prefs = &Restart();
    bool streamFails = false, valuesFail = false, vitalFails = false;
    int now = 1;
    SavedModules::Add({.key = "mk_page",
                       .save =
                           [&](QZBinaryWriter& writer) {
                               // Writes before it throws, so that half a stream is there to be
                               // thrown away.
                               writer(now);
                               if (streamFails) throw std::runtime_error("no page");
                           },
                       .saveValues =
                           [&] {
                               // "bell" is set before the failure and "whistle" after it. If the
                               // module weren't undone as a whole, "bell" would be saved as 2
                               // beside a "whistle" of 1.
                               prefs->SetInt("bell", now);
                               if (valuesFail) throw std::runtime_error("no values");
                               prefs->SetInt("whistle", now);
                           }});
    SavedModules::Add({.key = "board",
                       .saveValues =
                           [&] {
                               prefs->SetInt("coin", now);
                               if (vitalFails) throw std::runtime_error("no board");
                           },
                       .vital = true});
    // Without loading first, the modules would be left out of the commits below.
    SavedModules::Load();
    EXPECT_TRUE(Commit());
    const std::string page = prefs->GetString("mk_page");
    now = 2;
    streamFails = valuesFail = true;
    // False because two parts failed, but the board went through, so "coin" is 2 on disk while the
    // page, "bell" and "whistle" keep their first state.
    EXPECT_FALSE(Commit());
    now = 3;
    vitalFails = true;
    streamFails = valuesFail = false;
    // Now the page would succeed, yet the failing board is vital and takes everything of this
    // round with it. That is why no 3 turns up below.
    EXPECT_FALSE(Commit());
    EXPECT_FALSE(AutoCommit::LeaveArea());
    // Writes down whatever the failed commit might have left waiting in the store; the values read
    // after the restart show that there was nothing.
    EXPECT_TRUE(LocalStore::Instance().Commit()) << "and nothing of it is left over";
    prefs = &Restart();
    EXPECT_EQ(prefs->GetInt("coin"), 2);
    EXPECT_EQ(prefs->GetInt("bell"), 1);
    EXPECT_EQ(prefs->GetInt("whistle"), 1);
    EXPECT_EQ(prefs->GetString("mk_page"), page);
}

TEST_F(CommitTest, AnotherProgressComesWholeOrNotAtAll) {
    PlayerDataPrefs* prefs = &Restart();
    SavedModules::Load();
    prefs->SetInt("coin", 5);
    prefs->SetBool("f_audio", true);
    prefs->SetCustomObject("adshop", Json::Object{{"day", 3}});
    Garden::Instance().plants = {3, 4};
    PlayerRecordPrefs::Instance().SetInt("ad_open_num", 2);
    PlayerRecordPrefs::Instance().SetCustomObject("day_actions", Json::Object{{"1", Json::Object{{"pay_times", 1}}}});
    SaveUtils::SetInt("hints", 1);
    // Tells what a replacement does with keys outside the collections: those of the device stay,
    // as the language does, and those of the garden go with the old progress, as "hints" does.
    StoredKeys::List(StoredKeys::Home::Device, SaveUtils::Language);
    StoredKeys::List(StoredKeys::Home::Account, "record.*");
    StoredKeys::List(StoredKeys::Home::Garden, "player_data.* hints");
    SaveUtils::SetString(SaveUtils::Language, "ko");
    ASSERT_TRUE(Commit());
    // Written out and parsed again, so that the copy has no tie to the values changed below.
    const Json saved = Json::Parse(prefs->GetServerData().Write());
    const Json record = Json::Parse(PlayerRecordPrefs::Instance().GetServerData().Write());
    EXPECT_EQ(record.Write(), R"({"day_actions":{"1":{"pay_times":1}},"ad_open_num":2,"consume_puchase":{}})");

    // What this run has is of the progress that goes. On another device, or much later on this one.
    prefs->SetInt("coin", 900);
    prefs->SetInt("gem", 1);
    Garden::Instance().plants = {9};
    ASSERT_TRUE(Commit());
    // The failure comes after Restore has already put in the old values, so this shows that they
    // are taken back: "coin" is 900 again and commits still work.
    EXPECT_FALSE(ReplaceProgress([&] {
        prefs->Restore(saved);
        throw std::runtime_error("half of it");
    }));
    EXPECT_EQ(prefs->GetInt("coin"), 900);
    EXPECT_TRUE(Commit());
    EXPECT_TRUE(ReplaceProgress([&] {
        prefs->Restore(saved);
        PlayerRecordPrefs::Instance().RestoreData(record);
    }));
    // This run still holds the plants {9} of the progress that was replaced. Saving stays shut
    // until a restart, or they would be written over the new one.
    EXPECT_FALSE(Commit());

    prefs = &Restart();
    SavedModules::Load();
    EXPECT_EQ(prefs->GetInt("coin"), 5);
    // Neither key is in the restored progress, so they have to be gone and not merely left at
    // their old values.
    EXPECT_FALSE(prefs->HasKey("gem") || SaveUtils::HasKey("hints"));
    EXPECT_EQ(SaveUtils::GetString(SaveUtils::Language), "ko");
    EXPECT_TRUE(prefs->GetBool("f_audio"));
    EXPECT_EQ(prefs->GetCustomObject("adshop").GetInt("day"), 3);
    EXPECT_THAT(Garden::Instance().plants, testing::ElementsAre(3, 4));
    EXPECT_EQ(PlayerRecordPrefs::Instance().GetServerData(), record);
    // The text "7" is read as the number 7, the unknown "billings" is dropped, and the missing
    // "day_actions" becomes empty instead of keeping what it had.
    PlayerRecordPrefs::Instance().RestoreData(Json::Object{{"ad_open_num", "7"}, {"billings", 1}});
    EXPECT_EQ(PlayerRecordPrefs::Instance().GetServerData().Write(),
              R"({"day_actions":{},"ad_open_num":7,"consume_puchase":{}})");
}

TEST_F(CommitTest, NothingIsSavedWhileARestoreRuns) {
    PlayerDataPrefs& prefs = Restart();
    // Saving is held for as long as this handle lives; a restore that ends early lets go of it by
    // itself.
    auto hold = prefs.HoldSaving();
    prefs.SetInt("coin", 5);
    EXPECT_FALSE(Commit());
    hold.reset();
    EXPECT_TRUE(Commit());
}

TEST_F(CommitTest, AnUnreadableModuleIsSetAsideBeforeItIsWrittenOver) {
    Restart().SetString("mk_garden", "AQAAAP///38=");
    // The garden isn't loaded yet, so this commit leaves the text above as it is.
    Commit();
    Restart();
    SavedModules::Load();
    // The garden isn't vital, so the commit goes through and writes it anew; the text that
    // couldn't be read was put into the table "aside".
    EXPECT_TRUE(Commit());
    // The run closes before the test opens the database file on its own.
    run.reset();
    sqlite3* db = nullptr;
    sqlite3_open((folder.path / "progress.db").c_str(), &db);
    std::string kept;
    auto row = [](void* to, int, char** columns, char**) {
        *static_cast<std::string*>(to) += std::string(columns[0]) + "=" + columns[1];
        // Zero tells sqlite to go on with the next row; all rows are joined, so a second one would
        // show up in the comparison.
        return 0;
    };
    sqlite3_exec(db, "SELECT key, text FROM aside", row, &kept, nullptr);
    sqlite3_close(db);
    EXPECT_EQ(kept, "player_data.mk_garden=AQAAAP///38=");
}

TEST_F(CommitTest, CommitsComeByThemselves) {
    Restart();
    int commits = 0;
    // Called once in a commit, so it serves as the counter.
    SavedModules::Add({.key = "board", .saveValues = [&] { ++commits; }});
    SavedModules::Load();
    auto play = [](float seconds) {
        for (int i = 0; i < int(seconds * 60); ++i) {
            Scene::Instance().Frame();
            AutoCommit::Step();
        }
    };
    play(4.9f);
    EXPECT_EQ(commits, 0);
    play(0.2f);
    // Together that makes 5.1 seconds: without a call to Soon, a commit comes after about five.
    EXPECT_EQ(commits, 1);
    // Somebody who never stops merging loses no more than two seconds.
    for (int i = 0; i < 5; ++i) {
        AutoCommit::Soon();
        play(0.9f);
    }
    // Five calls over 4.5 seconds put the commit off again and again, yet one gets through. The
    // last call is still waiting and is served during the next play.
    EXPECT_EQ(commits, 2);
    play(4);
    EXPECT_EQ(commits, 3);
}

// Changes everything it has, over and over, always to the same number.
[[noreturn]] void ChangeAndCommit(const std::filesystem::path& folder, int pipe) {
    GameRun run;
    LocalStore::Instance().Open(folder);
    Begin();
    SavedModules::Load();
    // Goes on from the number on disk, so numbers grow from one kill to the next. The loop has no
    // end; the parent kills the process.
    for (int number = PlayerDataPrefs::Instance().GetInt("coin") + 1;; ++number) {
        PlayerDataPrefs::Instance().SetInt("coin", number);
        SaveUtils::SetInt("flag", number);
        // The size hangs on the number too: 5 gives 3005 plants that are all 5. A mix of two
        // commits would show in the size or in the plants.
        Garden::Instance().plants.assign(std::size_t(3000 + number % 1000), number);
        // Told only after Commit has returned true, so a number in the pipe is a promise that it
        // is on disk.
        if (Commit()) (void)!write(pipe, &number, sizeof number);
    }
}

// Four times 50 kills, or as many as HOLLOWBY_KILLS says.
struct KillTest : CommitTest, testing::WithParamInterface<unsigned> {};
// The end of the range is left out, so the seeds are 1 to 4.
INSTANTIATE_TEST_SUITE_P(Seed, KillTest, testing::Range(1u, 5u));
TEST_P(KillTest, AKillAtAnyMomentLeavesTheLastCommitWhole) {
    std::mt19937 random(GetParam());
    const char* more = std::getenv("HOLLOWBY_KILLS");
    int last = 0;
    for (int kill = more ? std::atoi(more) : 50; kill > 0; --kill) {
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        const pid_t child = fork();
        if (child == 0) ChangeAndCommit(folder.path, ends[1]);
        // The parent has to close its own writing end, or the read loop below would never see the
        // end of the pipe and would hang.
        close(ends[1]);
        // From its first commit on, as the start takes longer than all that follows.
        int said = 0;
        ASSERT_EQ(read(ends[0], &said, sizeof said), long(sizeof said));
        // Less than five milliseconds, so the kill lands at varying points of the commits that
        // follow.
        usleep(random() % 5000);
        ::kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        do last = said;
        while (read(ends[0], &said, sizeof said) == long(sizeof said));
        close(ends[0]);

        Restart();
        SavedModules::Load();
        const int coin = PlayerDataPrefs::Instance().GetInt("coin");
        // May be more than last, if the kill came after a commit but before its number was written
        // to the pipe.
        ASSERT_GE(coin, last);
        ASSERT_EQ(SaveUtils::GetInt("flag"), coin);
        ASSERT_THAT(Garden::Instance().plants, testing::Each(coin));
        ASSERT_EQ(Garden::Instance().plants.size(), std::size_t(3000 + coin % 1000));
        ASSERT_EQ(LocalStore::Instance().Notice(), "");
        // Closes the store before the next fork, as an open sqlite connection must not be carried
        // into a child.
        run.reset();
    }
}
} // namespace
