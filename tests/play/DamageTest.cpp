/*
 * Feeds the game altered copies of its own save, and content that lacks a sheet, and checks that
 * it goes on and loses nothing. The fixture plays one game to fill a profile folder and notes the
 * keys of the saved streams. The first test damages those streams through the preferences of a
 * running game, the second damages one at a time in the database file between two games, and the
 * third leaves the save alone and swaps the content folder. Damage is always made from an
 * undamaged copy, so that it doesn't add up over the rounds.
 */
#include "bridge/LocalStore.h"
#include "definitions/BringSceneRewards.h"
#include "engine/Moments.h"
#include "engine/RunSettings.h"
#include "foundation/Base64.h"
#include "persistence/Prefs.h"
#include "persistence/ProfileFolder.h"
#include "play/driver/GamePlay.h"
#include <random>
#include <sqlite3.h>

namespace {
struct Damage : testing::Test {
    ProfileFolder folder;
    // The seed is fixed, so the draws come in the same order in each run; how many rounds are
    // reached depends on the time.
    std::mt19937 random{1};
    std::vector<std::string> streams; // keys of what is saved as one

    Damage() {
        GamePlay play("home", 1, folder.path);
        play.Boot();
        BringSceneRewards& owed = BringSceneRewards::Instance();
        owed.AddItemToSavedBringRewards({"PR_A1", 3});
        owed.UIRewardInfo[7].list = {{"Coins", 5}, {"Crystals", 1}};
        play.Restart();
        // The keys are read from the store after the restart. The part up to the first dot is cut
        // off, so player_data.mk_x is noted as mk_x: the preferences take the short name, and the
        // test on the file puts the prefix back.
        for (const auto& [key, value] : LocalStore::Instance().All())
            if (key.starts_with("player_data.mk_") || key.starts_with("player_data.Level_"))
                streams.push_back(key.substr(key.find('.') + 1));
        // Rounds pick from this list by a random index, so its order must not depend on that of
        // the store.
        std::ranges::sort(streams);
        Log::SetSilent(true);
    }
    ~Damage() override { Log::SetSilent(false); }

    // Text that isn't Base64 counts as empty. The result is encoded again, so the damage gets past
    // the decoder to the code that reads the bytes.
    std::string Damaged(const std::string& text) {
        std::string bytes = Base64::Decode(text).value_or("");
        // One time in three the bytes are cut to a length from 0 to the full size. The + 1 also
        // avoids a division by zero when there are none.
        if (random() % 3 == 0) bytes.resize(random() % (bytes.size() + 1));
        for (auto changes = random() % 6; changes > 0 && !bytes.empty(); --changes)
            bytes[random() % bytes.size()] = char(random() % 3 ? random() : 0xFF);
        // The additional byte makes the result differ from the original even if nothing was cut or
        // changed.
        return Base64::Encode(bytes + "x");
    }
    // Ten times at least, for two seconds or as many as HOLLOWBY_FUZZ says.
    template <class Step> static void Repeat(Step step) {
        const char* longer = std::getenv("HOLLOWBY_FUZZ");
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(longer ? std::atoi(longer) : 2);
        // A failed ASSERT leaves only the step it stands in, so it is HasFailure that ends the
        // loop.
        for (int i = 0; (i < 10 || std::chrono::steady_clock::now() < end) && !testing::Test::HasFailure(); ++i) step();
    }
};

TEST_F(Damage, NoFeatureIsHurtByWhatItReads) {
    GamePlay play("home", 1, folder.path);
    play.Boot();
    PlayerDataPrefs& prefs = PlayerDataPrefs::Instance();
    std::map<std::string, std::string> whole;
    for (const std::string& key : streams) whole[key] = prefs.GetString(key);
    Repeat([&] {
        // All streams are damaged at once here. The test expects nothing of the values that are
        // loaded, only that the load comes back.
        for (const std::string& key : streams) prefs.SetString(key, Damaged(whole[key]));
        Moments::Run("full load");
        GameRun::Current().errors.Clear();
    });
}

TEST_F(Damage, TheGameStartsAndKeepsWhatItCantRead) {
    const auto inFile = [&](const char* question) {
        sqlite3* db = nullptr;
        sqlite3_open((folder.path / "progress.db").c_str(), &db);
        std::set<std::string> found;
        // Returning 0 lets SQLite go on to the next row; another value would end the query.
        const auto row = [](void* to, int, char** columns, char**) {
            static_cast<std::set<std::string>*>(to)->insert(columns[0]);
            return 0;
        };
        sqlite3_exec(db, question, row, &found, nullptr);
        sqlite3_close(db);
        return found;
    };
    int unreadable = 0;
    Repeat([&] {
        const std::string key = streams[random() % streams.size()], full = "player_data." + key;
        StoredValue before, damaged;
        {
            const GameRun run;
            StoreFile file(folder.path / "progress.db");
            before = file.ReadAll().at(full);
            damaged = Damaged(std::get<std::string>(before));
            file.Write({{full, &damaged}}, {});
        }
        bool read = false;
        {
            GamePlay play("home", 1, folder.path);
            play.Boot();
            const auto& errors = GameRun::Current().errors.Entries();
            // This depends on how the message begins. If its wording changes, read stays true, and
            // only the count after the loop tells of it.
            read = std::ranges::none_of(errors, [](auto& e) { return e.text.starts_with("MMUtils InitFromStream"); });
            play.Set("Coins", "77");
            play.Wait(61);
            play.Restart();
        }
        if (!read) {
            ++unreadable;
            auto kept = inFile("SELECT value FROM store");
            // The damaged text may still be in its place or have been put aside; either will do,
            // so both tables are searched together.
            kept.merge(inFile("SELECT text FROM aside"));
            ASSERT_TRUE(kept.contains(std::get<std::string>(damaged))) << key;
        }
        const GameRun run;
        StoreFile(folder.path / "progress.db").Write({{full, &before}}, {});
    });
    EXPECT_GT(unreadable, 0);
}

// The things of the garden are parcels without their sheet, and themselves again with it.
TEST_F(Damage, AMissingSheetTakesNothingAway) {
    const std::filesystem::path shipped = RunSettings::FindContent(), content = folder.path / "content";
    std::filesystem::create_directories(content / "home");
    // Everything is linked except home, which has to be a real folder so that a single file can be
    // left out of it.
    for (const auto& entry : std::filesystem::directory_iterator(shipped))
        if (entry.path().filename() != "home")
            std::filesystem::create_symlink(entry.path(), content / entry.path().filename());
    for (const auto& entry : std::filesystem::directory_iterator(shipped / "home"))
        if (entry.path().filename() != "Object_Definitions_Pellimar.json")
            std::filesystem::create_symlink(entry.path(), content / "home" / entry.path().filename());

    std::multiset<std::string> whole;
    for (const char* profile : {"", "new"}) {
        const auto things = [&](const std::filesystem::path& played) {
            GamePlay play("home", 1, folder.path / profile);
            play.content = played;
            play.Boot();
            play.Wait(1); // what is owed comes now
            std::multiset<std::string> found;
            for (const Json& thing : play.State("objects").Items())
                if (thing.GetString("name") != "Air_Balloon") // comes for what is owed
                    found.insert(thing.GetString("name") + thing["cell"].Write());
            play.Restart();
            return found;
        };
        // Filled once, from the profile of the fixture. The second pass compares a new profile
        // with it, whose first start already happens without the sheet.
        if (whole.empty()) whole = things(shipped);
        EXPECT_EQ(things(content), whole) << "parcels stand there";
        EXPECT_EQ(things(shipped), whole) << profile;
    }
}
} // namespace
