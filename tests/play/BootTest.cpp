/*
 * Drives the whole game through GamePlay and checks what outlives a restart, a kill, a start that
 * fails or a change of progress. A test puts things on cells or sets values, lets the game run
 * with Wait or Frames, and then reads the board, the panels, the state or the logs. Where several
 * runs have to meet the same saved garden, a ProfileFolder is made first and its path is given to
 * one GamePlay after another. The order of steps carries the meaning: a value set before a commit,
 * a restart or a snapshot is expected back, one set after it is not.
 */
#include "game/Boot.h"
#include "board/DrawnObject.h"
#include "bridge/GameUtil.h"
#include "bridge/local/ServiceMemory.h"
#include "bridge/TarvoSdkListener.h"
#include "bridge/UPushNotification.h"
#include "engine/Files.h"
#include "engine/RunSettings.h"
#include "engine/Text.h"
#include "foundation/Game.h"
#include "foundation/LoadScript.h"
#include "foundation/TimerSystem.h"
#include "game/GameLoop.h"
#include "levels/Level.h"
#include "levels/VersionUpdate.h"
#include "persistence/Commit.h"
#include "persistence/Prefs.h"
#include "persistence/ProfileFolder.h"
#include "play/driver/GamePlay.h"
#include "QuietRun.h"
#include "ui/UIManager.h"

// Nothing gathers from one to the next.
TEST(Boot, RunsComeOneAfterTheOther) {
    GamePlay play;
    play.Boot();
    // Counts the entries of two folders in /proc, so this needs Linux. The iterator holds a
    // descriptor of its own while it counts, but does so in both measurements, so the comparison
    // stays even.
    const auto held = [] { // open files, and threads
        const auto count = [](const char* folder) {
            return std::distance(std::filesystem::directory_iterator(folder), std::filesystem::directory_iterator());
        };
        return std::pair(count("/proc/self/fd"), count("/proc/self/task"));
    };
    std::optional<decltype(held())> first;
    for (int i = 0; i < 200; ++i) {
        play.Restart();
        play.Frames(3);
        EXPECT_EQ(Game::CurrentLevelID(), "Level_Home");
        EXPECT_EQ(GameRun::Current().errors.Count(), 0);
        // Measured after the first restart and not after Boot, so that what is opened once and
        // then kept doesn't look like growth. The remaining 199 restarts must end with exactly the
        // same two numbers.
        if (!first) first = held();
    }
    EXPECT_EQ(held(), first);
}

// A pause belongs to a cause together with the object that asked for it. Resuming the panel's
// leaves the ad's in force, and destroying the advert ends its pause without any call to Resume.
TEST(Game, CausesHoldTheWorldAsLongAsTheirOwners) {
    GamePlay play;
    play.Boot();
    EXPECT_FALSE(Game::IsSimulationPaused());
    Object& panel = Scene::Instance().Create("panel");
    Object& advert = Scene::Instance().Create("ad");
    Game::Pause(PauseCause::Panel, panel);
    EXPECT_TRUE(Game::IsSimulationPaused());
    EXPECT_TRUE(Game::IsModalShowingInLevel());
    // The two questions differ: a panel alone counts for IsSimulationPaused but not for
    // IsSimulationPausedNew, while an ad counts for both.
    EXPECT_FALSE(Game::IsSimulationPausedNew()) << "things go on moving behind panels";
    Game::Pause(PauseCause::Ad, advert);
    Game::Resume(PauseCause::Panel, panel);
    EXPECT_TRUE(Game::IsSimulationPausedNew());
    Scene::Instance().DestroyNow(advert);
    EXPECT_FALSE(Game::IsSimulationPaused());
}

TEST(Game, AreasKeepWhatLiesInThem) {
    GamePlay play;
    play.Boot();
    play.Set("PR_A1", "26,5");
    // Checks both ends of a change of area: the simulation is paused as soon as LoadLevel returns,
    // and within a second the area is entered and running again.
    const auto go = [&](const char* area) {
        Game::LoadLevel(area);
        EXPECT_TRUE(Game::IsSimulationPaused());
        play.Wait(1);
        EXPECT_EQ(Game::CurrentLevelID(), area);
        EXPECT_EQ(Game::State(), GameStateID::InLevel);
        EXPECT_FALSE(Game::IsSimulationPaused());
    };
    go("Level_Home");
    EXPECT_EQ(play.At(26, 5), "PR_A1") << "loaded anew, with what was done a moment ago";
    go("Level_Zoo");
    EXPECT_TRUE(Game::InAnZooArea());
    play.Kill(); // the zoo itself was never saved, so the next start is at home
    EXPECT_EQ(Game::CurrentLevelID(), "Level_Home");
    EXPECT_EQ(play.At(26, 5), "PR_A1");
    go("Level_Zoo");
    // Unlike Kill above, Restart brings the player back to the zoo, so here the area he was in has
    // been saved.
    play.Restart();
    EXPECT_EQ(Game::CurrentLevelID(), "Level_Zoo");
    Level::Current()->SetState(LevelStateID::Defeat);
    // Nothing is tapped in these 17 seconds; the defeat alone has to lead home. The visit stays
    // counted as lost although the saved state of the area is gone.
    play.Wait(17);
    EXPECT_EQ(Game::CurrentLevelID(), "Level_Home") << "a lost area is left by itself";
    EXPECT_EQ(Level::VisitsOf("Level_Zoo").TimesLost, 1);
    EXPECT_FALSE(PlayerDataPrefs::Instance().HasLevelData("Level_Zoo")) << "and begins anew";
    EXPECT_EQ(play.At(26, 5), "PR_A1");
    EXPECT_EQ(GameRun::Current().errors.Count(), 0);
}

// What keeps the game from starting is told by the name of its file, and the player's garden stays as it was.
TEST(Boot, LeavesTheGardenAloneWhileItCannotStart) {
    // One folder holds the garden through all the starts, the other takes the content that is
    // damaged anew for each case.
    const ProfileFolder profile, copy;
    {
        // The inner block ends this run before the damaged ones begin, so that only its saved
        // files remain. The restart shows the garden is really read back from them.
        GamePlay play("home", 1, profile.path);
        play.Boot();
        play.Set("PR_A1", "26,5");
        play.Restart();
    }
    const std::filesystem::path content = copy.path / "content";
    struct Case {
        const char* file;
        std::string from, to; // the text that changes; without one the file breaks off
        const char* says;
    };
    const char* map = "maps/Level_Home.xml";
    const std::string whole = Files::Read(RunSettings::FindContent() / map);
    const std::size_t at = whole.find("width=");
    const std::string size = whole.substr(at, whole.find('>', at) - at); // width="50" height="40"
    // Swaps the two names by way of "?": width="50" height="40" becomes ?="50" height="40", then
    // ?="50" width="40", then height="50" width="40". Without the detour both would read "height"
    // and could not be told apart. The map still claims 2000 cells, so a check of the total alone
    // would not notice; the rows are what no longer fit.
    const std::string turned =
        Text::Replace(Text::Replace(Text::Replace(size, "width", "?"), "height", "width"), "?", "height");
    for (const Case& broken : {Case{"home/Levels.json", "", "", "Levels.json"},
                               {"areas.json", "", "", "areas.json"},
                               {map, "", "", "Level_Home.xml"},
                               {map, "\"Death\" width=\"1", "\"Death\" width=\"2", "size mismatch"},
                               {map, "tiles=\"0,", "tiles=\"99999,", "[99999]"},
                               {map, size, turned, "has only"}}) {
        // A fresh copy for each case, removed at the end of the round. Otherwise the damage of one
        // case would reach the next, and copy, told nothing about overwriting, would fail on files
        // that exist.
        std::filesystem::copy(RunSettings::FindContent(), content, std::filesystem::copy_options::recursive);
        const std::string text = Files::Read(content / broken.file);
        // An empty "from" keeps just the first 20 characters, so the file breaks off in the
        // middle; otherwise the text is replaced and the file stays complete but wrong in one
        // place.
        Files::Write(content / broken.file,
                     broken.from.empty() ? text.substr(0, 20) : Text::Replace(text, broken.from, broken.to));
        const QuietRun run;
        RunSettings::Instance().profile = profile.path;
        RunSettings::Instance().content = content;
        Boot();
        // Stops at the first frame in the error state. The limit of 300 frames turns a start that
        // never gets there into a failed check instead of an endless loop.
        for (int i = 0; i < 300 && Game::State() != GameStateID::Error; ++i) Scene::Instance().Frame();
        EXPECT_EQ(Game::State(), GameStateID::Error);
        EXPECT_THAT(Game::LoadProblem(), testing::HasSubstr(broken.says));
        EXPECT_EQ(UIManager::OpenPanels().size(), 1u);
        // Leaving and shutting down are run in the error state too, since the garden must survive
        // them as well. Whether it did is seen in the last check, after all six cases.
        GameLoop::OnApplicationPause(true);
        GameLoop::RunShutdownTasks();
        std::filesystem::remove_all(content);
    }
    GamePlay play("home", 1, profile.path);
    play.Boot();
    EXPECT_EQ(play.At(26, 5), "PR_A1");
}

TEST(Game, AnAreaThatCantBeBuiltLeadsHome) {
    const Silence silence;
    const ProfileFolder content;
    std::filesystem::copy(RunSettings::FindContent(), content.path, std::filesystem::copy_options::recursive);
    // An opened tag that never closes, so this map can't be parsed while the home map in the same
    // folder stays whole.
    Files::Write(content.path / "maps/Level_Zoo.xml", "<map");
    GamePlay play;
    play.Boot();
    play.Set("area", "Level_Zoo");
    // Placed while the zoo can still be built, to have something saved there that the later
    // failure could lose.
    play.Set("CR_A1", "31,43");
    play.Set("area", "Level_Home");
    play.content = content.path;
    play.Restart();
    play.Set("PR_A1", "26,5");
    play.Set("area", "Level_Zoo");
    EXPECT_EQ(play.At(26, 5), "PR_A1");
    EXPECT_THAT(play.Says("UIPanel_EasyPopup/label_DescUp"), testing::HasSubstr("back home"));
    // Commits while the zoo is unreadable. With the intact content back after the next restart,
    // the thing at 31,43 must still be there, so a failed build may not write an empty area over
    // the saved one.
    EXPECT_TRUE(Commit());
    play.content.clear();
    play.Restart();
    play.Set("area", "Level_Zoo");
    EXPECT_EQ(play.At(31, 43), "CR_A1") << "what was there is kept";
}

// Three faults in six steps make 18 starts on one profile. Boot has to return or throw in each of
// them, also when a step hangs.
TEST(Boot, EndsWhateverBecomesOfItsSteps) {
    const Silence silence;
    const ProfileFolder profile;
    for (const char* fault : {"fail", "throw", "hang"})
        for (const char* step : {"saved game", "language", "SDK", "ConfigJson", "Currencies", "RestoreNewPlayer"}) {
            SCOPED_TRACE(std::string(step) + " " + fault);
            GamePlay play("home", 1, profile.path);
            play.Service("boot", std::string(step) + " " + fault);
            std::string problem;
            try {
                play.Boot();
            } catch (const std::runtime_error& error) {
                problem = error.what();
            }
            // Without these two the game starts all the same: no problem is told and no UI is put
            // up. The other four must stop Boot with an error and leave a UI open.
            const bool optional = step == std::string("SDK") || step == std::string("RestoreNewPlayer");
            // Cuts the message just after the first letter of the step's name. If it begins with
            // "language", find gives 0 and "l" remains, as expected. If the name comes later, more
            // letters remain and the check fails. If it isn't there at all, npos + 1 wraps to 0
            // and leaves "", which is right only for the optional steps.
            EXPECT_EQ(problem.substr(0, problem.find(step) + 1), optional ? "" : std::string(1, *step));
            EXPECT_EQ(UIManager::HasUI(), !optional) << "with a way to try again";
        }
}

TEST(Game, NoDayBeginsBecauseTheDevicesClockIsSet) {
    GamePlay play;
    play.MoveClock(12 * 3600 - 15); // it is shortly before midnight
    play.Boot();
    int days = 0;
    TimerSystem::Instance().RefreshOnNextDay.Connect([&] { ++days; });
    // The moves of one day forward, three back and two forward add up to nothing, so the clock
    // ends on the day it began. Each is followed by leaving and coming back, as when somebody
    // changes it in the settings.
    for (const double moved : {86400., -3 * 86400., 2 * 86400.}) {
        play.MoveClock(moved);
        GameLoop::OnApplicationPause(true);
        GameLoop::OnApplicationPause(false);
        play.Wait(3);
    }
    EXPECT_EQ(days, 0);
    // Midnight was 15 seconds away and the three rounds took 9 of them. These 8 make 17, so the
    // day changes by time that really passed, and is told once.
    play.Wait(8);
    EXPECT_EQ(days, 1);
}

TEST(Game, ThePlayerIsRemindedOnlyWhileAway) {
    GamePlay play;
    play.Boot();
    // The message is added only when OnLeave is raised, so it first appears among the notices with
    // the pause and has to be taken out again on return.
    UPushNotification::OnLeave->Connect([] {
        UPushNotification::AddMessage(PushMessageID::EnergyFull, "energy", TimeStamp(TimerService::UtcNow() + 600));
    });
    const auto waiting = [] { return ServiceMemory::Get("notices").ToText(); };
    GameLoop::OnApplicationPause(true);
    EXPECT_THAT(waiting(), testing::HasSubstr("4_energy"));
    GameLoop::OnApplicationPause(false);
    EXPECT_THAT(waiting(), testing::Not(testing::HasSubstr("4_energy")));
    play.Restart();
    EXPECT_THAT(waiting(), testing::Not(testing::HasSubstr("4_energy"))) << "back after a restart too";
}

TEST(Game, AnotherProgressBeginsTheGameAnew) {
    GamePlay play;
    play.Boot();
    play.Set("PR_A1", "26,5");
    EXPECT_TRUE(Commit());
    // Taken after the commit and before the drag, so it holds the thing at 26,5. The three seconds
    // after the drag give the newer state time to settle before it is replaced.
    const Json garden = PlayerDataPrefs::Instance().GetServerData();
    play.DragCell(26, 5, 28, 4);
    play.Wait(3);
    EXPECT_TRUE(ReplaceProgress([&] { PlayerDataPrefs::Instance().Restore(garden); }));
    Game::StartAgain();
    play.Frames(1);
    EXPECT_EQ(play.At(26, 5), "PR_A1");
    EXPECT_EQ(play.At(28, 4), "");
}

// What the game tells of itself is the same as if there never had been any other: lessons, talks, puzzles, the zoo.
TEST(Game, AnotherProgressKnowsNothingOfTheOneBefore) {
    GamePlay play("first");
    play.stories = true;
    play.Boot();
    // Restarts before it looks, because restore also ends in a game begun anew. Both wait two
    // seconds, so the two written states can be compared as text.
    const auto save = [&] {
        play.Restart();
        play.Wait(2);
        const Json garden = PlayerDataPrefs::Instance().GetServerData();
        return std::pair(garden, play.State().Write());
    };
    const auto restore = [&](const Json& garden) {
        EXPECT_TRUE(ReplaceProgress([&] { PlayerDataPrefs::Instance().Restore(garden); }));
        Game::StartAgain();
        play.Wait(2);
        return play.State().Write();
    };
    const auto [beginning, first] = save();
    play.SolveRings();
    play.Set("lessons-had", "");
    play.Set("level", "9");
    play.Wait(10);
    play.ClosePanels();
    play.Set("area", "Level_Zoo");
    play.Set("zooexperience", "3");
    play.Wait(3);
    play.Set("area", "Level_Home");
    const auto [later, second] = save();
    // Leaves a lesson and a talk under way that belong to neither snapshot; nothing of them may
    // show after the first restore.
    play.Set("lesson", "Zoo0");
    play.Set("dialog", "445");
    play.Wait(1);
    EXPECT_EQ(restore(beginning), first);
    // Goes the other way, from the early progress to the late one. So neither direction may keep a
    // trace of what was there before.
    EXPECT_EQ(restore(later), second);
}

TEST(Game, ReportsAtEachStartHowMuchFogIsGone) {
    const ProfileFolder profile;
    GamePlay play("home", 1, profile.path);
    play.Boot();
    play.Set("fog", "A4");
    play.Restart();
    // Both reports are looked for in the one log of the profile, which goes on across the restart:
    // 0 from the first start, 1 after the fog is set.
    const std::string reports = Files::Read(profile.path / "analytics.log");
    EXPECT_THAT(reports, testing::HasSubstr("home_fog 0"));
    EXPECT_THAT(reports, testing::HasSubstr("home_fog 1"));
}

TEST(Game, TellsOfANewerOneInTheStore) {
    // Store version first, own version second. 1.10.0 against 1.9.9 needs the parts compared as
    // numbers, for as text "1" comes before "9". A missing last part counts no less than a 0.
    const std::tuple<const char*, const char*, bool> versions[] = {
        {"1.3.0", "1.2.9", true}, {"1.10.0", "1.9.9", true}, {"1.5.0", "2.0.0", false}, {"1.2.0", "1.2.0", false},
        {"1.2.0", "1.2", false},  {"1.x.4", "1.2.3", true},  {"", "1.0.0", false}};
    for (const auto& [there, here, isNewer] : versions)
        EXPECT_EQ(VersionUpdate::IsNewer(there, here), isNewer) << there;
    GamePlay play;
    play.Boot();
    play.Wait(5);
    EXPECT_EQ(play.Value("panels"), "[]");
    play.Service("remote.latest_version", "1.0.1");
    play.Restart();
    play.Wait(5);
    EXPECT_EQ(play.Value("panels[0]"), "UIPanel_VersionUpdate");
    play.Tap("UIPanel_VersionUpdate/btn");
    play.Set("area", "Level_Zoo");
    play.Set("area", "Level_Home");
    play.Wait(5);
    EXPECT_EQ(play.Value("panels"), "[]") << "once";

    // One without which it can't go on.
    const std::string here = GameUtil::GetVersion();
    EXPECT_FALSE(VersionUpdate::CompareLargeLocalVersion(here));
    // The second argument makes an equal version enough; without it only a larger one will do.
    EXPECT_TRUE(VersionUpdate::CompareLargeLocalVersion(here, true));
    for (const char* older : {"", "0.9.99", "1"}) EXPECT_FALSE(VersionUpdate::ForceUpdateVersion(older)) << older;
    EXPECT_FALSE(PlayerDataPrefs::Instance().HaveErrorNotSave());
    // A further part makes it newer: 1.2.0 would become 1.2.0.1. From here on the progress is
    // marked as not to be saved, and tapping the button doesn't get rid of the popup.
    EXPECT_TRUE(VersionUpdate::ForceUpdateVersion(here + ".1"));
    play.Wait(2);
    play.Tap("UIPanel_EasyPopup/btn");
    play.Wait(2);
    EXPECT_EQ(play.Value("panels[0]"), "UIPanel_EasyPopup");
    EXPECT_TRUE(PlayerDataPrefs::Instance().HaveErrorNotSave());
}

TEST(Game, TheKeeperComesToTheZooOnce) {
    GamePlay play;
    play.Boot();
    play.Set("level", "8");
    play.Set("area", "Level_Zoo");
    play.Wait(3);
    EXPECT_EQ(play.At(31, 43), "");
    play.Set("area", "Level_Home");
    play.Set("level", "9");
    play.Set("area", "Level_Zoo");
    play.Wait(3);
    EXPECT_EQ(play.At(31, 43), "NPC_I_Zoo");
    play.Restart();
    play.Wait(3);
    // Counts over the whole board and not at 31,43 alone, so a second keeper put on another cell
    // would be found as well.
    EXPECT_EQ(DrawnObject::GetDefObject("NPC_I_Zoo").size(), 1u);
}

TEST(Game, HearsWhatTheServicesSay) {
    GamePlay play;
    play.Boot();
    TarvoSdk::Instance().SignIn();
    play.Wait(1);
    std::vector<std::string> answers;
    TarvoSdkListener::OnCloudFunctionResult->Connect([&](const std::string& text) { answers.push_back(text); });
    TarvoSdkListener::OnCloudFunctionFailed->Connect([&](const std::string&) { answers.emplace_back("failed"); });
    // One call that is answered and one that fails. Either must take down the waiting sign, and
    // each must reach its own listener, once and in this order.
    for (const char* cloud : {"", "fail"}) {
        play.Service("cloud", cloud);
        TarvoSdk::Instance().ShowProgressBar();
        TarvoSdk::Instance().CloudFunction("admin-claim_cdk", R"({"cdk": "no such code"})");
        play.Wait(1);
        for (const auto& seen : WidgetRoot::AllSeen()) EXPECT_NE(seen.widget->GetObject().Name(), "Waiting");
    }
    EXPECT_THAT(answers, testing::ElementsAre(testing::HasSubstr("result"), "failed"));
    TarvoSdkListener::Receive("onGameMessage", "There is a fair!");
    play.Wait(1);
    EXPECT_EQ(play.Says("UIPanel_EasyPopup/label_DescUp"), "There is a fair!");
}

TEST(Game, EachMinuteOnANeighboursIslandIsReported) {
    const ProfileFolder profile;
    GamePlay play("home", 1, profile.path);
    play.Boot();
    // These 70 seconds at home must not count. The 125 on the island hold two full minutes;
    // together they would be 195 and give three reports.
    play.Wait(70);
    Game::LoadLevel("Level_Event_NPC_Lily");
    play.Wait(125);
    EXPECT_TRUE(Game::InAnNpcEventArea());
    const std::string reports = Files::Read(profile.path / "analytics.log");
    int minutes = 0;
    // The step of one past each find keeps the search from meeting the same entry again.
    for (std::size_t at = 0; (at = reports.find("event_npc_daytime", at)) != reports.npos; ++at) ++minutes;
    EXPECT_EQ(minutes, 2);
}
