/*
 * Plays the game through merges, kills, a full disk, damaged records and restarts, and checks that
 * what was saved comes back whole. Most tests drive a GamePlay and call Commit() or let the game
 * save by itself. Tests that need the same files again share one ProfileFolder, which must outlive
 * the games that use it. Where things are bought and sold, Wealth is the measure: DoBusiness
 * leaves it unchanged, so a difference means that something was lost or doubled. KillWhile runs a
 * game in a child process and kills it there, after which the parent opens the same folder.
 */
#include "board/DrawnObject.h"
#include "board/ObjectPart.h"
#include "bridge/LocalStore.h"
#include "definitions/Currencies.h"
#include "definitions/EconTypes.h"
#include "foundation/Game.h"
#include "levels/Level.h"
#include "persistence/Commit.h"
#include "persistence/LevelRecord.h"
#include "persistence/Prefs.h"
#include "persistence/ProfileFolder.h"
#include "play/driver/GamePlay.h"
#include "Purse.h"
#include "QuietRun.h"
#include "ui/DevPages.h"
#include "ui/UIManager.h"
#include <csignal>
#include <random>
#include <sys/wait.h>

namespace {
// DoBusiness pays this for each PR_A1 and Wealth counts with it, so both have to use the same
// number.
const int price = 10;

// Money and what was bought for it, as it would be saved now: whatever is merged, together they stay the same.
int Wealth() {
    int worth = Coins();
    // A PR_A2 counts as the three PR_A1 it was merged from. With 1000 coins, three purchases leave
    // 970 and three pieces worth 30; merged they are still 30, and the sale brings the coins back
    // to 1000. Other things count as 0.
    for (const SaveData_DrawnObject& thing : DrawnObject::GetSaveDataForAllDrawnObjects())
        worth += thing.prefabName == "PR_A1" ? price : thing.prefabName == "PR_A2" ? 3 * price : 0;
    return worth;
}
// Buys three of a kind, merges them, and sells what came of it.
void DoBusiness(GamePlay& play) {
    for (const char* cell : {"26,5", "27,5", "31,5"}) {
        // Nothing may run a frame or save between the charge and the piece it pays for, or Wealth
        // would be seen ten short.
        Currencies::Charge(CurrencyID::Emblems, price, EnumEconSpendType::BUY_ITEM);
        play.Set("PR_A1", cell);
    }
    play.DragCell(31, 5, 26, 5);
    play.Wait(3);
    // front() needs a PR_A2 to be there, so the wait above has to last until the merge is over.
    const Ref<DrawnObject> made = DrawnObject::GetDefObject("PR_A2").front();
    // Credit and removal belong together like charge and piece: between them Wealth is 30 too
    // high.
    Currencies::Credit(CurrencyID::Emblems, 3 * price, true, EnumEconEarnType::SELL);
    made->DestroyDrawnObject_Immediate(DeathReasonID::SoldOrTrashed);
}

// Plays in a process of its own, which is killed that long after it said that it is ready.
template <class Play> void KillWhile(Play play, useconds_t after) {
    // The child sends one byte through this pipe when it is ready, so the time until the kill
    // counts from there and not from the fork.
    int ends[2];
    ASSERT_EQ(pipe(ends), 0);
    const pid_t child = fork();
    if (child == 0) {
        // The empty literal still holds its terminating zero, which is the one byte sent.
        play([&] { (void)!write(ends[1], "", 1); });
        // Reached only if the play returns. The child must not go on into the parent's tests, and
        // its normal exit makes the last check below fail.
        std::_Exit(1);
    }
    // With the parent's own writing end closed, a child that dies before it is ready ends the read
    // with 0 bytes instead of leaving it waiting for ever.
    close(ends[1]);
    char ready;
    ASSERT_EQ(read(ends[0], &ready, 1), 1);
    close(ends[0]);
    usleep(after);
    ::kill(child, SIGKILL);
    int end = 0;
    // Collects the child, so that it is surely gone before the caller opens its folder.
    waitpid(child, &end, 0);
    ASSERT_TRUE(WIFSIGNALED(end)) << "it ended by itself";
}

TEST(Saving, MissesNothingInAnyFrameOfAMerge) {
    GamePlay play;
    play.Boot();
    play.Set("Coins", "1000");
    const int wealth = Wealth();
    int frames = 0, wrong = 0;
    Game::OnUpdate->Connect([&] {
        ++frames;
        // Reports the first five wrong frames only, though it counts them all.
        if (Wealth() != wealth && wrong++ < 5) ADD_FAILURE() << Wealth() << " in frame " << frames;
    });
    DoBusiness(play);
    // Shows that the handler really ran during the merge; without frames the check above would
    // prove nothing.
    EXPECT_GT(frames, 200);
    EXPECT_EQ(Wealth(), wealth);
}

// Ten times, or as often as HOLLOWBY_KILLS says.
TEST(Kill, TheBusyGameIsWholeAndPlayableAfterwards) {
    ProfileFolder folder;
    int wealth = 0;
    {
        GamePlay play("home", 1, folder.path);
        play.Boot();
        play.Set("Coins", "1000");
        wealth = Wealth();
        play.Restart();
        EXPECT_EQ(Wealth(), wealth);
    }
    // The fixed seed gives the same row of delays in each run.
    std::mt19937 random(1);
    const char* more = std::getenv("HOLLOWBY_KILLS");
    // A value that is no number becomes 0, and then nothing is killed.
    for (int kill = more ? std::atoi(more) : 10; kill > 0; --kill) {
        const auto busy = [&](auto ready) {
            GamePlay play("home", 1, folder.path);
            play.Boot();
            ready();
            for (;;) {
                // Much more often than it happens by itself, and in the midst of everything.
                Game::OnUpdate->Connect([frame = 0]() mutable {
                    // Saves in frames 7, 14, 21 and so on, so that a kill may well hit a save or a
                    // half-done merge.
                    if (++frame % 7 == 0) Commit();
                });
                DoBusiness(play);
                play.Restart();
            }
        };
        // The delay is anything below one second, in microseconds.
        KillWhile(busy, random() % 1'000'000);
        // A failed ASSERT in KillWhile leaves only that function, so the test has to stop here by
        // itself.
        if (HasFatalFailure()) return;

        GamePlay play("home", 1, folder.path);
        play.Boot();
        ASSERT_EQ(LocalStore::Instance().Notice(), "");
        // Holds wherever the kill struck, before the merge, after it or after the sale, since each
        // of these states is worth the same.
        ASSERT_EQ(Wealth(), wealth);
        ASSERT_EQ(GameRun::Current().errors.Count(), 0);
        // Sells what lies there, and plays on.
        for (const auto& [name, things] : {std::pair("PR_A1", 1), {"PR_A2", 3}})
            for (const Ref<DrawnObject>& thing : std::vector(DrawnObject::GetDefObject(name))) {
                // The loop goes over a copy of the list, so destroying a thing can't disturb it. A
                // PR_A1 brings 10 and a PR_A2 30, just what Wealth counted for them.
                Currencies::Credit(CurrencyID::Emblems, price * things, true, EnumEconEarnType::SELL);
                thing->DestroyDrawnObject_Immediate(DeathReasonID::SoldOrTrashed);
            }
        DoBusiness(play);
        ASSERT_EQ(Wealth(), wealth);
        play.Restart();
        ASSERT_EQ(Wealth(), wealth);
    }
}

TEST(Kill, ACountdownOnScreenGoesOn) {
    ProfileFolder folder;
    const auto untilSaved = [&](auto ready) {
        GamePlay play("home", 1, folder.path);
        play.Boot();
        play.Wait(62); // it saves by itself
        ready();
        // Sleeps until the kill, so only what was saved before ready() can be found later. That is
        // why no further delay is needed.
        pause();
    };
    KillWhile(untilSaved, 0);
    GamePlay play("home", 1, folder.path);
    // The clock moves before Boot, so the countdown is loaded as if 100 seconds had passed.
    play.MoveClock(100);
    play.Boot();
    const auto shown = [&] {
        DevPages::Open("Time");
        play.Wait(0.5f);
        return play.Says("UIPanel_DevPages/energy");
    };
    // Of 180 seconds 79 are left, so 101 are gone: the 100 of the clock and the short time played.
    // Thirty more lead to 49.
    EXPECT_EQ(shown(), "01m 19s") << "of three minutes";
    play.Wait(30);
    EXPECT_EQ(shown(), "49s");
}

// What the player reads about his saved game, and then puts away.
std::string Told(GamePlay& play) {
    play.Wait(0.5f);
    // An empty answer means that no panel is open, which is how the tests see that a notice
    // doesn't come twice.
    if (!UIManager::HasUI()) return "";
    const std::string text = play.Says("UIPanel_EasyPopup/label_DescUp");
    play.Tap("UIPanel_EasyPopup/btn");
    play.Wait(0.5f);
    return text;
}

TEST(Saving, ThePlayerHearsOnceThatTheDiskIsFull) {
    ProfileFolder folder;
    GamePlay play("home", 1, folder.path);
    play.Boot();
    play.Set("Coins", "1000");
    {
        const Silence silence; // the log may be a file
        // The disk is full until this block ends; the Commit after it has to succeed again.
        const ProfileFolder::FullDisk full(1000);
        EXPECT_FALSE(Commit());
        EXPECT_THAT(Told(play), testing::HasSubstr("can't be saved"));
        DoBusiness(play);
        // Long enough for the game to try saving by itself more than once, and still the player
        // isn't told again.
        play.Wait(130);
        EXPECT_EQ(Told(play), "");
    }
    EXPECT_TRUE(Commit());
    play.Kill();
    EXPECT_EQ(Wealth(), 1000);
}

TEST(Saving, ThePlayerHearsOnceWhatWasFound) {
    ProfileFolder folder;
    GamePlay play("home", 1, folder.path);
    play.Boot();
    play.Set("Coins", "1000");
    play.Restart();
    EXPECT_EQ(Told(play), "");
    {
        ProfileFolder::ReadOnly closed(folder);
        Log::SetSilent(true);
        // The game has to start from a folder it can't write to, and still find the 1000.
        play.Kill();
        EXPECT_EQ(Wealth(), 1000);
        play.Set("Coins", "900");
        EXPECT_FALSE(Commit());
        EXPECT_THAT(Told(play), testing::HasSubstr("can't be saved"));
    }
    // The folder can be written again, and the 900 that failed before must be saved now, in the
    // copy too: the next step cuts progress.db to 100 bytes, and 900 is still expected.
    play.Restart();
    std::filesystem::resize_file(folder.path / "progress.db", 100);
    play.Kill();
    Log::SetSilent(false);
    EXPECT_THAT(Told(play), testing::HasSubstr("last copy"));
    EXPECT_EQ(Wealth(), 900);
}

// Remembers a wish, until it forgets how to write.
struct Wisher : ObjectPart {
    // While false, the record gets its taps; once true, writing throws.
    bool forgot = false;
    void FillRecord(SaveData_DrawnObject& record) const override {
        if (forgot) throw std::runtime_error("no pen");
        record.limitedTaps = {3, 7};
    }
};

TEST(Saving, OneThingThatCantBeWrittenHoldsNobodyUp) {
    const Silence silence;
    GamePlay play;
    play.Boot();
    ObjectParts::Enter<Wisher>("wisher");
    play.Set("PR_A1", "26,5");
    Wisher& wisher = DrawnObject::GetDefObject("PR_A1").front()->Add<Wisher>();
    EXPECT_TRUE(Commit());
    wisher.forgot = true;
    play.DragCell(26, 5, 28, 4);
    play.Set("Coins", "1000");
    EXPECT_TRUE(Commit());
    play.Kill();
    EXPECT_EQ(Coins(), 1000);
    // The piece was moved after its part began to throw, so the new cell shows that its record is
    // still brought up to date. The taps must not get lost with it.
    ASSERT_EQ(play.At(28, 4), "PR_A1");
    EXPECT_EQ(DrawnObject::GetDefObject("PR_A1").front()->GetSaveDataObject().limitedTaps->left, 3);
}

TEST(Saving, GoalsThatNobodyKnowsAreKept) {
    GamePlay play;
    play.Boot();
    auto record = Level::LoadSaveDataWithID("Level_Home").value();
    record.goals = {{.localID = "A1", .timesDoneSoFar = 3}};
    SaveCustomStream(record, "Level_Home");
    EXPECT_TRUE(LocalStore::Instance().Commit());
    for (int i = 0; i < 2; ++i) {
        // Kills first and restarts second, with a save after each, so the goal has to outlast
        // being loaded and written again both ways.
        i == 0 ? play.Kill() : play.Restart();
        EXPECT_TRUE(Commit());
    }
    record = Level::LoadSaveDataWithID("Level_Home").value();
    ASSERT_EQ(record.goals.size(), 1u);
    EXPECT_EQ(record.goals[0].timesDoneSoFar, 3);
}

// Leaves an area with half of its record, as an error of an earlier version might have.
std::string Damage(const ProfileFolder& folder, const std::string& area) {
    PlayerDataPrefs& prefs = PlayerDataPrefs::Instance();
    const std::string text = prefs.GetString(area);
    // Cuts to a multiple of four, at half the length or just below: 103 characters become 48.
    const std::string damaged = text.substr(0, text.size() / 8 * 4);
    prefs.SetString(area, damaged);
    EXPECT_TRUE(LocalStore::Instance().Commit());
    return damaged;
}

TEST(Saving, AnAreaThatCantBeReadIsTakenFromTheCopy) {
    const Silence silence;
    ProfileFolder folder;
    GamePlay play("home", 1, folder.path);
    play.Boot();
    play.Set("PR_A1", "26,5");
    play.Restart();
    Damage(folder, "Level_Home");
    play.Kill();
    EXPECT_THAT(Told(play), testing::HasSubstr("last copy"));
    // The piece was saved by the restart before the damage, so it can only come back if the copy
    // is read.
    EXPECT_EQ(play.At(26, 5), "PR_A1");
    EXPECT_TRUE(Commit());
}

TEST(Saving, WhatHappensInAHalfReadAreaCountsForNothingUntilItIsBegunAnew) {
    const Silence silence;
    for (const std::string area : {"Level_Home", "Level_Zoo"}) {
        SCOPED_TRACE(area);
        ProfileFolder folder;
        GamePlay play("home", 1, folder.path);
        play.Boot();
        play.Set("PR_A1", "26,5");
        play.Set("Coins", "1000");
        play.Set("area", area);
        play.Restart();
        ASSERT_EQ(Game::CurrentLevelID(), area);
        const std::string damaged = Damage(folder, area);
        // Without the copy nothing can replace the damaged record, and the game has to ask the
        // player.
        std::filesystem::remove(folder.path / "progress.copy.db");
        play.Kill();
        // If the damaged area is not home, the game starts at home, where saving works, and meets
        // the damage only on going back.
        if (area != "Level_Home") {
            EXPECT_EQ(play.At(26, 5), "PR_A1") << "what can't be read is no place to begin";
            EXPECT_TRUE(Commit());
            play.Set("area", area);
        }
        // Each round declines to begin anew, changes the coins, sees the save refused and leaves
        // for the next area, once the same and once the other. The coins must be 1000 again and
        // the damaged text untouched.
        for (const char* next : {"Level_Home", "Level_Zoo"}) {
            play.Wait(0.5f);
            EXPECT_THAT(play.Says("UIPanel_EasyPopup_TwoButton/label_DescUp"), testing::HasSubstr("is saved"));
            play.Tap("UIPanel_EasyPopup_TwoButton/btn_Cancel");
            play.Set("Coins", "5");
            play.Wait(10);
            EXPECT_FALSE(Commit());
            play.Set("area", next);
            play.Wait(1);
            EXPECT_EQ(Game::CurrentLevelID(), next);
            EXPECT_EQ(Coins(), 1000);
            EXPECT_EQ(PlayerDataPrefs::Instance().GetString(area), damaged);
            // Goes back to the damaged area, so that the next round, or the step after the loop,
            // finds the question open.
            if (next != area) play.Set("area", area);
        }
        play.Wait(0.5f);
        // This time he agrees to begin anew. From here on saving works, and the kill shows that
        // the new area was stored.
        play.Tap("UIPanel_EasyPopup_TwoButton/btn");
        play.Wait(1);
        EXPECT_EQ(Game::CurrentLevelID(), area);
        EXPECT_FALSE(UIManager::HasUI());
        EXPECT_TRUE(Commit());
        play.Kill();
        EXPECT_EQ(Game::CurrentLevelID(), area);
        EXPECT_EQ(Coins(), 1000);
    }
}
} // namespace
