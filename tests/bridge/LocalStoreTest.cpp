/*
 * Runs a LocalStore through several games on a profile folder: values are set and committed, the
 * run ends, the folder is opened again, and what is left is compared. The store is a single
 * instance, so the fixture's GameRun marks where one game ends and the next begins, and Open has
 * to follow each new run. In between, or while a game is still open, the tests harm, remove or
 * lock the files. They check the values as well as what the store says through Notice, Error and
 * WhatWasFound.
 */
#include "bridge/LocalStore.h"
#include "persistence/ProfileFolder.h"
#include <fstream>
#include <sys/wait.h>

namespace fs = std::filesystem;

namespace {
struct LocalStoreTest : testing::Test {
    ProfileFolder folder;
    std::optional<GameRun> run;
    LocalStoreTest() { Log::SetSilent(true); }
    ~LocalStoreTest() override { Log::SetSilent(false); }

    // As a new game would find it.
    LocalStore& Reopen() {
        run.reset();
        run.emplace();
        LocalStore::Instance().Open(folder.path);
        return LocalStore::Instance();
    }
    // Writes over the first place where the text stands.
    void Damage(const char* name, std::string_view text) {
        std::fstream file(folder.path / name, std::ios::in | std::ios::out | std::ios::binary);
        const std::string bytes{std::istreambuf_iterator(file), {}};
        // The text has to be in the file, since a failed find gives no place to write. Reading
        // through istreambuf_iterator goes straight to the buffer and leaves the stream's eof flag
        // unset, so this seek works without a clear().
        file.seekp(long(bytes.find(text)));
        for (int i = 0; i < 64; ++i) file.put('#');
    }
    int CountDamaged() {
        int count = 0;
        for (auto& entry : fs::directory_iterator(folder.path))
            count += entry.path().filename().string().starts_with("damaged");
        return count;
    }
};

TEST_F(LocalStoreTest, OnlyWhatWasCommittedStays) {
    LocalStore& store = Reopen();
    store.SetLong("coin", 1LL << 40);
    store.SetString("name", "caf\xC3\xA9");
    store.SetString("level", std::string(200'000, 'x'));
    store.SetString("gone", "x");
    EXPECT_TRUE(store.Commit());
    store.DeleteKey("gone");
    EXPECT_TRUE(store.Commit());
    // GetLong sees the 7 at once, but it is never committed, so the next run has to find 1 << 40
    // again.
    store.SetLong("coin", 7);
    EXPECT_EQ(store.GetLong("coin"), 7);

    LocalStore& next = Reopen();
    EXPECT_EQ(next.GetLong("coin"), 1LL << 40);
    EXPECT_EQ(next.GetString("name"), "caf\xC3\xA9");
    EXPECT_EQ(next.GetString("level").size(), 200'000u);
    EXPECT_FALSE(next.HasKey("gone"));
    EXPECT_EQ(next.GetLong("gone", 5), 5);
    EXPECT_EQ(next.Notice(), "");
}

TEST_F(LocalStoreTest, WhatWasSetBeforeItWasOpenedTouchesNothing) {
    Reopen().SetLong("coin", 5);
    LocalStore::Instance().Commit();
    // Not Reopen, which would open the folder before the 0 is set. A value from before Open must
    // not reach the file with a later Commit, or the saved 5 would be lost.
    run.reset();
    run.emplace();
    LocalStore::Instance().SetLong("coin", 0);
    LocalStore::Instance().Open(folder.path);
    EXPECT_TRUE(LocalStore::Instance().Commit());
    EXPECT_EQ(Reopen().GetLong("coin"), 5);
}

TEST_F(LocalStoreTest, ValuesAreReadAsWhatTheySay) {
    LocalStore& store = Reopen();
    // The key exists each time, so the default of 9 isn't used: text that is no number, like y or
    // the empty one, reads as 0.
    for (auto [text, number] : std::map<std::string, int>{{"12", 12}, {"True", 1}, {"False", 0}, {"y", 0}, {"", 0}}) {
        store.SetString("v", text);
        EXPECT_EQ(store.GetLong("v", 9), number) << text;
    }
    store.SetLong("v", -3);
    EXPECT_EQ(store.GetString("v"), "-3");
}

TEST_F(LocalStoreTest, ADamagedFileIsSetAsideAndItsCopyTaken) {
    // A database file begins with the word SQLite, so the first round breaks the header. The a's
    // lie in the stored text, so the second round leaves the header whole and damages the
    // contents.
    for (const char* place : {"SQLite", "aaaaaaaa"}) {
        LocalStore& store = Reopen();
        store.SetString("level", std::string(20'000, 'a'));
        store.SetLong("coin", 5);
        store.Commit();
        store.KeepCopy();
        // An orderly end brings the commits from the log into progress.db, the one file that
        // Damage searches.
        run.reset();
        const int before = CountDamaged();
        Damage("progress.db", place);

        LocalStore& next = Reopen();
        EXPECT_EQ(next.GetLong("coin"), 5);
        EXPECT_THAT(next.Notice(), testing::HasSubstr("copy was taken"));
        EXPECT_EQ(CountDamaged(), before + 1);
        next.SetLong("coin", 6);
        EXPECT_TRUE(next.Commit());
        EXPECT_EQ(Reopen().GetLong("coin"), 6);
        LocalStore::Instance().KeepCopy();
    }
    // The file lost, emptied, and then both of them damaged.
    run.reset();
    fs::remove(folder.path / "progress.db");
    EXPECT_EQ(Reopen().GetLong("coin"), 6);
    run.reset();
    // SQLite takes a file of no bytes for a new, empty database and opens it without an error. The
    // 6 shows that the copy is used here too.
    fs::resize_file(folder.path / "progress.db", 0);
    EXPECT_EQ(Reopen().GetLong("coin"), 6);
    run.reset();
    const int before = CountDamaged();
    Damage("progress.db", "SQLite");
    Damage("progress.copy.db", "SQLite");
    EXPECT_FALSE(Reopen().HasKey("coin"));
    EXPECT_EQ(CountDamaged(), before + 2);
}

TEST_F(LocalStoreTest, OneDamagedTextIsTakenFromTheCopy) {
    LocalStore& store = Reopen();
    store.SetString("level", "good");
    store.SetLong("coin", 5);
    store.Commit();
    store.KeepCopy();
    // From here the copy holds "good" and 5, the file "damaged" and 6, so each value below tells
    // where it came from. For SQLite both texts are sound; only the check passed to Repair can
    // refuse one.
    store.SetString("level", "damaged");
    store.SetLong("coin", 6);
    store.Commit();

    LocalStore& next = Reopen();
    EXPECT_FALSE(next.Repair("level", [](const std::string&) { return false; }));
    EXPECT_EQ(next.GetString("level"), "damaged");
    EXPECT_TRUE(next.Repair("level", [](const std::string& text) { return text == "good"; }));
    EXPECT_EQ(next.WhatWasFound(), LocalStore::Found::Copy);
    EXPECT_TRUE(next.Commit());
    EXPECT_EQ(Reopen().GetString("level"), "good");
    EXPECT_EQ(LocalStore::Instance().GetLong("coin"), 6);
}

// SQLite passes over the commits behind a damaged one in silence. The player is told, and what came before is there.
TEST_F(LocalStoreTest, AFlippedBitInTheLogOfAKilledGameIsTold) {
    LocalStore& store = Reopen();
    for (int coins = 1; coins <= 9; ++coins) {
        store.SetLong("coin", coins);
        ASSERT_TRUE(store.Commit());
    }
    const std::array<ProfileFolder, 2> copies; // as the killed game leaves it
    // Copied while the run is still going: an orderly end would empty the log into the database
    // and remove it, leaving no progress.db-wal to damage.
    for (const ProfileFolder& killed : copies) fs::copy(folder.path, killed.path);
    run.reset();
    for (const bool isDamaged : {false, true}) {
        const ProfileFolder& killed = copies[isDamaged];
        const fs::path log = killed.path / "progress.db-wal";
        if (isDamaged) {
            std::fstream file(log, std::ios::in | std::ios::out | std::ios::binary);
            // Half way in, so that some commits lie before the damage: the coin then comes out
            // below 9 but above 0.
            file.seekp(long(fs::file_size(log) / 2));
            const int byte = file.peek();
            // An fstream that has just read must be positioned again before it writes.
            file.seekp(long(fs::file_size(log) / 2)).put(char(byte ^ 4));
        }
        GameRun next;
        LocalStore::Instance().Open(killed.path);
        EXPECT_EQ(LocalStore::Instance().WhatWasFound(),
                  isDamaged ? LocalStore::Found::Copy : LocalStore::Found::Whole);
        EXPECT_EQ(LocalStore::Instance().GetLong("coin") == 9, !isDamaged);
        EXPECT_GT(LocalStore::Instance().GetLong("coin"), 0);
    }
}

TEST_F(LocalStoreTest, AnotherGameMayNotPlayOverThisOne) {
    LocalStore& store = Reopen();
    store.SetLong("coin", 5);
    EXPECT_TRUE(store.Commit());
    // The second opener gets an exception while this run holds the file, and the attempt must not
    // cost the first its hold: the next commit still works.
    EXPECT_THROW(StoreFile(folder.path / "progress.db"), StoreError);
    store.SetLong("coin", 6);
    EXPECT_TRUE(store.Commit());
}

TEST_F(LocalStoreTest, AFullDiskIsReportedAndTakesEverythingLater) {
    LocalStore& store = Reopen();
    store.SetLong("coin", 5);
    ASSERT_TRUE(store.Commit());
    {
        const ProfileFolder::FullDisk full(50'000);
        store.SetLong("coin", 6);
        store.SetString("level", std::string(100'000, 'x'));
        EXPECT_FALSE(store.Commit());
        EXPECT_NE(store.Error(), "");
    }

    EXPECT_EQ(store.GetLong("coin"), 6);
    // Nothing is set again before this commit. The changes that didn't fit were kept, go out now,
    // and the error is cleared.
    EXPECT_TRUE(store.Commit());
    EXPECT_EQ(store.Error(), "");
    {
        const ProfileFolder::FullDisk full(50'000);
        store.KeepCopy();
    }
    EXPECT_FALSE(fs::exists(folder.path / "progress.new.db")) << "half a copy takes the last room";
    EXPECT_EQ(Reopen().GetLong("coin"), 6);
}

// The latest commits of a killed game can't leave the log then, and are read from there.
TEST_F(LocalStoreTest, AFullDiskAtTheStartHidesNothing) {
    LocalStore& store = Reopen();
    for (int coins = 1; coins <= 3; ++coins) {
        store.SetLong("coin", coins);
        ASSERT_TRUE(store.Commit());
    }
    const ProfileFolder killed;
    fs::copy(folder.path, killed.path);
    run.reset();
    for (const rlim_t room : {1000, 1'000'000}) {
        const GameRun next;
        {
            const ProfileFolder::FullDisk full(room);
            LocalStore::Instance().Open(killed.path);
        }
        EXPECT_EQ(LocalStore::Instance().Notice(), "") << room;
        EXPECT_EQ(LocalStore::Instance().GetLong("coin"), 3);
    }
}

TEST_F(LocalStoreTest, AReadOnlyFolderIsPlayedFromButNotWritten) {
    {
        // Nothing there yet.
        ProfileFolder::ReadOnly closed(folder);
        LocalStore& store = Reopen();
        EXPECT_THAT(store.Notice(), testing::HasSubstr("Nothing can be saved"));
        store.SetLong("coin", 3);
        EXPECT_FALSE(store.Commit());
    }
    EXPECT_TRUE(LocalStore::Instance().Commit());

    // The files as a killed game leaves them, and then as one that ended.
    ProfileFolder killed;
    fs::copy(folder.path, killed.path);
    run.reset();
    for (int i = 0; i < 2; ++i) {
        // The first round plays in the copy, which was taken from a running game; the second swaps
        // back to the folder whose game has ended.
        std::swap(folder.path, killed.path);
        {
            ProfileFolder::ReadOnly closed(folder);
            LocalStore& store = Reopen();
            EXPECT_EQ(store.GetLong("coin"), 3);
            store.SetLong("coin", 4);
            EXPECT_FALSE(store.Commit());
            EXPECT_NE(store.Error(), "");
        }
        if (i == 0) { // the player allows it meanwhile
            EXPECT_TRUE(LocalStore::Instance().Commit());
        } else {
            // This StoreFile is a temporary and closes with the statement, so the file isn't in
            // use when Commit is called. It has changed since it was read, though, and the waiting
            // 4 must not go over that.
            StoreFile(folder.path / "progress.db").Write({{"other", nullptr}, {"coin", nullptr}}, {});
            EXPECT_FALSE(LocalStore::Instance().Commit());
        }
        EXPECT_EQ(Reopen().GetLong("coin"), i == 0 ? 4 : 0);
        run.reset();
    }
}

TEST_F(LocalStoreTest, AProgressThatAppearsLaterIsNotWrittenOver) {
    Reopen().SetLong("coin", 900);
    LocalStore::Instance().Commit();
    run.reset();
    const fs::path away = folder.path.string() + "-away";
    fs::rename(folder.path, away);
    std::ofstream(folder.path) << "a file where the folder should be";
    // Opening may throw, which leaves this null, or return a store that can't save. Both are
    // accepted.
    LocalStore* store = nullptr;
    try {
        store = &Reopen();
    } catch (const StoreError&) {}
    fs::remove(folder.path);
    fs::rename(away, folder.path);
    if (store) {
        store->SetLong("coin", 0);
        // The real folder is back and could be written, but this run never read its 900 and must
        // not replace it with 0.
        EXPECT_FALSE(store->Commit());
    }
    EXPECT_EQ(Reopen().GetLong("coin"), 900);
}

// A cleaner, or a folder that another program keeps alike with others.
TEST_F(LocalStoreTest, ALogThatIsTakenAwayIsWrittenAnew) {
    LocalStore& store = Reopen();
    store.SetLong("coin", 5);
    store.SetLong("old", 1);
    ASSERT_TRUE(store.Commit());
    store.DeleteKey("old");
    store.SetString("purchase", "basket");
    ASSERT_TRUE(store.Commit());
    // On POSIX systems an open file can be removed, and writes through the old handle still
    // succeed although no later game can find them. The next commit has to notice that.
    ASSERT_TRUE(fs::remove(folder.path / "progress.db-wal"));
    store.SetLong("coin", 6);
    ASSERT_TRUE(store.Commit());

    // What a game finds that is killed now.
    const ProfileFolder killed;
    fs::copy(folder.path, killed.path, fs::copy_options::recursive | fs::copy_options::overwrite_existing);
    run.reset();
    run.emplace();
    LocalStore& next = LocalStore::Instance();
    next.Open(killed.path);
    EXPECT_EQ(next.GetLong("coin"), 6);
    // The basket and the deletion of "old" weren't repeated after the log vanished, so the commit
    // of the 6 had to write the whole contents.
    EXPECT_EQ(next.GetString("purchase"), "basket");
    EXPECT_FALSE(next.HasKey("old"));
    // The fixture's run would outlive killed, a local of this test, so the game is ended before
    // its folder goes.
    run.reset();
}

TEST_F(LocalStoreTest, AClearedFolderIsFilledAgain) {
    LocalStore& store = Reopen();
    store.SetLong("coin", 5);
    store.Commit();
    fs::remove_all(folder.path);
    // Only gem is set after the clearing; the 5 has to come from what the store still holds in
    // memory.
    store.SetLong("gem", 2);
    EXPECT_TRUE(store.Commit());
    EXPECT_EQ(Reopen().GetLong("coin"), 5);
}
} // namespace
