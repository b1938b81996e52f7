/*
 * Plays three tracks of prizes: the garden pass, which goes on by tasks and starts anew each
 * month, the level pass with its prizes for levels, and the treasure hunt, which counts points
 * while it lasts. Purse hears of every reward that arrives or is owed, PrizesOf sums what a track
 * promises, and the tests compare the two. Kill and Restart begin a new run, so after them a new
 * Purse is made and the managers are asked for again through Instance.
 */
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "bridge/local/CloudFolder.h"
#include "definitions/BringSceneRewards.h"
#include "definitions/ChestDefinition.h"
#include "definitions/GameActionHandler.h"
#include "definitions/LvDefinition.h"
#include "definitions/MatchObjectDefinition.h"
#include "events/FlyingPoints.h"
#include "events/passes/BattlePassActivity.h"
#include "events/passes/ScoreFindTreasureActivity.h"
#include "events/passes/ScorePassManager.h"
#include "fog/Component_FogArea.h"
#include "foundation/Terms.h"
#include "objects/EventScoreSceneIconManager.h"
#include "persistence/Prefs.h"
#include "play/driver/ChangedContent.h"
#include "play/driver/GamePlay.h"
#include "purchases/Billing.h"
#include "purchases/OtherProgress.h"
#include "Purse.h"
#include "quests/MainGoals.h"
#include "QuietRun.h"
#include "ui/UIManager.h"

namespace {
using Row = RewardTrack::Row;
using Sums = std::map<std::string, int>;

// All that the player has got since the run began, wherever it went.
class Purse {
public:
    Purse() {
        // The listener holds a shared pointer of its own to the sums, so it may still be called
        // after the Purse is gone.
        const auto add = [sums = sums](const RewardItem& reward, const Rewards::From&) {
            (*sums)[reward.PrefabName] += reward.Num;
        };
        // A reward for another place is owed and not handed out. Listening to both signals counts
        // it wherever it goes.
        Rewards::OnArrived->Connect(add);
        Rewards::OnOwed->Connect(add);
    }
    // Empties the purse as well, so each call tells what came since the one before.
    Sums Take() { return std::exchange(*sums, {}); }

private:
    std::shared_ptr<Sums> sums = std::make_shared<Sums>();
};
// Sums the gifts of one row for the steps from "from" up to, but not including, "to": 0 and 12 are
// the first twelve. Steps with nothing in that row are passed over. "to" may be at most the number
// of steps.
Sums PrizesOf(const RewardTrack& track, Row row, int from, int to) {
    Sums sums;
    for (int i = from; i < to; ++i)
        if (const RewardItem& gift = track.steps[std::size_t(i)].gifts[row]) sums[gift.PrefabName] += gift.Num;
    return sums;
}
// Names in both are added up, the others are kept: gems 5 plus gems 3 and coins 1 give gems 8 and
// coins 1. The left side is a copy, so neither argument changes.
Sums operator+(Sums a, const Sums& b) {
    for (const auto& [name, count] : b) a[name] += count;
    return a;
}

// Asks for the instance at each call, so it is also right after a restart.
BattlePassActivity& Garden() {
    return BattlePassActivity::Instance();
}
// What the task of now asks for, with something that fits.
void DoTask() {
    // A copy, because the last action below moves the pass on to its next task. There must be a
    // task left.
    const BattlePassData task = *Garden().NextLevelData();
    // Goes through all kinds of objects and keeps the last one that fits the task. If none fits it
    // stays null, and the action is registered without a kind.
    const MatchObjectDefinition* fitting = nullptr;
    for (const MatchObjectDefinition* kind : MatchObjectDefinition::GetMap())
        if (MainGoals::Verifiy_Conform({.type = task.levelTaskType, .kind = kind}, "", task.levelTargetCategory))
            fitting = kind;
    const int level = Garden().GetCurrentLevel();
    // The level may not move before the last action: if the task asks for 3, it is still the old
    // one before the first, second and third, and one higher after the loop.
    for (int i = 1; i <= task.levelTimesToComplete; ++i) {
        EXPECT_EQ(Garden().GetCurrentLevel(), level);
        GameActionHandler::RegisterAction({.type = task.levelTaskType, .kind = fitting});
    }
    EXPECT_EQ(Garden().GetCurrentLevel(), level + 1) << task.levelTasklocKeyText;
}

// He looks at the shop meanwhile, and had left the pass open behind it.
TEST(GardenPass, IsShownOnceWhenItsTicketComesLate) {
    GamePlay play;
    play.Boot();
    play.Set("level", "9");
    play.Wait(5);
    play.ClosePanels();
    // The purchase hangs from here until the payments succeed below, by which time the pass lies
    // open behind another panel.
    play.Service("payments", "hold");
    const auto open = [&](const char* panel) {
        UIManager::OpenUIPanel(panel);
        play.Wait(1);
    };
    open("UIPanel_BattlePass");
    open("UIPanel_BattlePass_Worker");
    play.Tap("UIPanel_BattlePass_Worker/btn_Buy");
    play.Wait(2);
    play.Service("payments", "succeed");
    open("UIPanel_NewShop");
    play.Wait(3);
    EXPECT_TRUE(Garden().track.hasPass);
    // The pass that was left open comes back in front, and no second one is opened. The shop has
    // made way for it.
    EXPECT_EQ(UIManager::GetUIsByPrefabName("UIPanel_BattlePass").size(), 1u);
    EXPECT_FALSE(UIManager::GetUIByPrefabName("UIPanel_NewShop"));
}

TEST(GardenPass, IsPlayedFromItsFirstTaskToItsLast) {
    GamePlay play;
    play.Boot();
    // Done before the pass has begun, so it must not count.
    GameActionHandler::RegisterAction({.type = GameActionTypeID::Match, .kind = MatchObjectDefinition::GetMap()[0]});
    EXPECT_EQ(Garden().Points(), 0) << "it begins at level 5";
    play.Set("level", "5");
    Purse purse;
    const RewardTrack& track = Garden().track;
    const int last = int(track.steps.size());

    for (int i = 0; i < 12; ++i) DoTask();
    EXPECT_EQ(Garden().Waiting(), 12);
    play.ClosePanels();
    // Empties what the tasks themselves may have brought, so that the next sum holds just the
    // prizes.
    purse.Take();
    play.Tap("btn_BattlePass");
    play.Tap("UIPanel_BattlePass/scrollView/free/btn");
    EXPECT_EQ(purse.Take(), PrizesOf(track, Row::Free, 0, 12)) << "one tap takes all that waits";
    play.Kill();
    EXPECT_EQ(Garden().Waiting(), 0) << "and nothing of it comes twice";

    // In the middle of the season the ticket brings the second row of all that is done already.
    Purse second;
    play.Tap("btn_BattlePass");
    play.Tap("UIPanel_BattlePass/btn_buy");
    play.Wait(1);
    ASSERT_TRUE(Garden().track.hasPass);
    // The free row has been taken, so these twelve are the second row of the same steps.
    EXPECT_EQ(Garden().Waiting(), 12);
    play.Tap("UIPanel_BattlePass/scrollView/pass/btn");
    EXPECT_EQ(second.Take(), PrizesOf(Garden().track, Row::Pass, 0, 12));

    play.ClosePanels();
    while (Garden().NextLevelData()) DoTask();
    EXPECT_EQ(Garden().GetCurrentLevel(), last);
    play.Restart();
    Purse third;
    // Two gifts wait for each step after the twelfth, as the ticket is there: with 30 steps that
    // would be 2 * 18 = 36.
    EXPECT_EQ(Garden().Waiting(), 2 * (last - 12));
    Garden().TakeAll();
    EXPECT_EQ(third.Take(),
              PrizesOf(Garden().track, Row::Free, 12, last) + PrizesOf(Garden().track, Row::Pass, 12, last));
    // A second call finds nothing more to give.
    Garden().TakeAll();
    EXPECT_EQ(third.Take(), Sums());
}

// Only once: after that the track is there at once.
TEST(GardenPass, GlidesToTheFirstPrizeThatWaits) {
    GamePlay play;
    play.Boot();
    play.Set("level", "5");
    // Twelve are done and taken, then three more are done, so the first prize that waits is the
    // thirteenth, well down the list.
    for (int i = 0; i < 12; ++i) DoTask();
    Garden().TakeAll();
    for (int i = 0; i < 3; ++i) DoTask();
    play.ClosePanels();
    // Gives back the first list in the panel at once, without letting time pass, so the caller
    // sees the value it opens with.
    const auto open = [&] {
        play.Tap("btn_BattlePass");
        std::vector<Ref<ScrollView>> lists;
        UIManager::GetUIByPrefabName("UIPanel_BattlePass")->GetObject().AllInChildren(lists);
        return lists.at(0);
    };
    const Ref<ScrollView> list = open();
    // Starts at the top and has moved down two seconds later. The second opening has that same
    // value from the start.
    EXPECT_EQ(list->Value(), 0);
    play.Wait(2);
    const float there = list->Value();
    EXPECT_GT(there, 0);
    play.ClosePanels();
    EXPECT_EQ(open()->Value(), there);
}

// Whether the ticket was bought before anything was done, or on the last day; and when no sheet tells the prizes at
// first.
TEST(GardenPass, GivesWhatWasEarnedWhenTheMonthIsOver) {
    const Silence silence;
    // Another set of content in which the table of the pass is an empty list. It is used just in
    // the early round, for the time when the month ends.
    const ChangedContent nothing("events/BattlePass.json", [](auto&) { return "[]"; });
    for (const bool early : {true, false}) {
        GamePlay play;
        play.Boot();
        play.Set("level", "5");
        play.Wait(1);
        if (early) play.Set("buy", "battlepass");
        play.Wait(1);
        // Seven steps count as done. The ticket is bought before this in one round and after it in
        // the other, and both must pay for all seven.
        Garden().SetLevel(7);
        if (!early) play.Set("buy", "battlepass");
        play.Wait(1);
        ASSERT_TRUE(Garden().track.hasPass);
        const Sums earned = PrizesOf(Garden().track, Row::Free, 0, 7) + PrizesOf(Garden().track, Row::Pass, 0, 7);
        const int gems = Gems();
        // From here on no sheet tells the prizes, so what was earned has to be known without it or
        // wait. The right content comes back with the restart below.
        if (early) play.content = nothing.folder.path;
        // 31 days are as long as the longest month, so the next one has begun in any case.
        play.StayAway(31 * 24);
        if (early) {
            play.content = RunSettings::FindContent();
            play.Restart();
        }
        // Gems go straight to the account, while things for the board are owed to the garden and
        // compared below. at() throws if these seven steps had no gems, so the check can't pass
        // for nothing.
        EXPECT_EQ(Gems(), gems + earned.at("gems"));
        Sums owed;
        for (const BundleItem& item : BringSceneRewards::Instance().GetRewardsByTarget(RewardTargetType::Garden))
            owed[item.PrefabName] += item.Num;
        // Compares just what can stand on the board, since currencies aren't kept as owed things.
        for (const auto& [name, count] : earned)
            if (MatchObjectDefinition::ContainsKey(name)) EXPECT_EQ(owed[name], count) << name;
        EXPECT_EQ(Garden().GetCurrentLevel(), 0);
        EXPECT_FALSE(Garden().track.hasPass);
        EXPECT_EQ(Garden().Waiting(), 0);
    }
}

TEST(GardenPass, SaysThatAllIsDone) {
    GamePlay play;
    play.Boot();
    play.Set("level", "5");
    play.Wait(1);
    // As many levels as there are steps, so no task is left to describe.
    Garden().SetLevel(int(Garden().track.steps.size()));
    play.ClosePanels();
    play.Tap("btn_BattlePass");
    play.Wait(1);
    EXPECT_EQ(play.Says("UIPanel_BattlePass/label_desc"), Say("screen.pass.done"));
}

TEST(GardenPass, SellsNoTicketForAMonthThatIsOver) {
    GamePlay play;
    play.Boot();
    play.Set("level", "5");
    play.Wait(1);
    Garden().SetLevel(3);
    play.Sleep(16 * 86400.);
    play.Wait(3);
    play.ClosePanels();
    play.Tap("btn_BattlePass");
    play.Tap("UIPanel_BattlePass/btn_buy"); // so late he is asked once more
    // The month ends while he is being asked. The pass stays as it is until he has answered, and
    // then starts anew without a ticket.
    play.Sleep(86400);
    play.Wait(2);
    EXPECT_EQ(Garden().GetCurrentLevel(), 3) << "nothing changes under his eyes";
    EXPECT_FALSE(UIManager::GetUIByPrefabName("UIPanel_BattlePass")) << "nor does it offer what comes by itself";
    const Sums earned = PrizesOf(Garden().track, Row::Free, 0, 3);
    Purse purse;
    play.Tap("UIPanel_EasyPopup/btn");
    play.Wait(3);
    EXPECT_FALSE(Garden().track.hasPass);
    EXPECT_EQ(Garden().GetCurrentLevel(), 0);
    const Sums got = purse.Take();
    // At least as many, because other rewards may arrive in the same seconds.
    for (const auto& [name, count] : earned) EXPECT_GE(got.contains(name) ? got.at(name) : 0, count) << name;
}

// He has paid on the last day, and reads something else when the month ends; or he goes on with his garden as it was
// saved before that.
TEST(GardenPass, KeepsALateTicketForTheNextMonth) {
    GamePlay play;
    play.Boot();
    play.Set("level", "5");
    play.Wait(1);
    Garden().SetLevel(3);
    // Taken before the ticket is paid for, so it knows nothing of it.
    const Json saved = SavedOnline();
    play.Service("payments", "hold");
    play.Set("buy", "battlepass");
    play.Wait(1);
    play.ClosePanels();
    // An open panel keeps the month from changing: the level is still 3 after the 17 days, and
    // goes to 0 once the panel is closed.
    UIManager::OpenUIPanel("UIPanel_Market");
    const Silence silence; // it can't be handed out yet
    play.Sleep(17 * 86400.);
    play.Wait(3);
    ASSERT_EQ(Garden().GetCurrentLevel(), 3);
    EXPECT_FALSE(Garden().track.hasPass);
    play.ClosePanels();
    play.Wait(3);
    EXPECT_EQ(Garden().GetCurrentLevel(), 0);
    EXPECT_TRUE(Garden().track.hasPass);
    // Goes back to the earlier garden, which had level 3 and no ticket. It too must come to the
    // new month, and the ticket must not be lost with the later state.
    GoOnWith(play, saved);
    EXPECT_EQ(Garden().GetCurrentLevel(), 0);
    EXPECT_TRUE(Garden().track.hasPass);
}

// He bought it for what he had reached, and the store needs a moment.
TEST(GardenPass, CountsATicketOfItsLastSecondsForAMinute) {
    // The store answers after 39 seconds in one round and after 100 in the other. About 9 seconds
    // of the month are left when he buys, so the answers come some 30 and 91 seconds after its
    // end.
    for (const int latency : {39, 100}) {
        SCOPED_TRACE(latency);
        GamePlay play;
        play.Boot();
        play.Set("level", "5");
        play.Wait(1);
        Garden().SetLevel(3);
        const Sums free = PrizesOf(Garden().track, Row::Free, 0, 3), pass = PrizesOf(Garden().track, Row::Pass, 0, 3);
        // The first of a month plus 32 days falls into the next month whatever its length: January
        // 1 leads to February 2. The line below goes back to the first of that month and stops 10
        // seconds before it.
        const DateTime now = TimerService::UtcNow(), next = DateTime(now.Year(), now.Month(), 1) + 32 * 86400.;
        play.Sleep(DateTime(next.Year(), next.Month(), 1) - now - 10);
        play.Wait(1);
        Purse purse;
        const auto wait = [&](float seconds) {
            play.Wait(seconds);
            play.ClosePanels(); // the next month begins when he has read all
            play.Wait(3);
        };
        play.Service("latency", std::to_string(latency));
        play.Set("buy", "battlepass");
        // With the 3 seconds added in the lambda this ends some 14 seconds into the new month. No
        // panel is open any more, and still the old pass stands, as it waits for the ticket.
        wait(20);
        EXPECT_EQ(Garden().GetCurrentLevel(), 3);
        wait(100);
        EXPECT_EQ(Garden().GetCurrentLevel(), 0);
        const bool isInTime = latency < 60;
        // A ticket in time was used up by the old month and gives its second row too. A late one
        // belongs to the new month, and the old month gives just its free prizes.
        EXPECT_EQ(Garden().track.hasPass, !isInTime);
        const Sums got = purse.Take();
        for (const auto& [name, count] : isInTime ? free + pass : free)
            EXPECT_GE(got.contains(name) ? got.at(name) : 0, count) << name;
    }
}

TEST(GardenPass, KeepsWhatItWasWhenTheTicketWasBought) {
    GamePlay play;
    play.Boot();
    play.Set("level", "5");
    LocalCachePrefs& kept = LocalCachePrefs::Instance();
    // Changes the first task to 3 chests with a prize of 77 gems. The second row has nothing but a
    // level and must not spoil the first.
    kept.SetCustomObject("battlepass_net_override",
                         Json::Parse(R"([{"lv": 1, "type": "OpenChest", "count": 3, "free": "gems,77"}, {"lv": 99}])"));
    kept.SetInt("battlepass_net_version", 5);
    play.Restart();
    EXPECT_EQ(Garden().track.steps[0].gifts[Row::Free], RewardItem("gems", 77, RewardTargetType::Garden));
    EXPECT_EQ(Garden().NextLevelData()->levelTimesToComplete, 3);
    play.Set("buy", "battlepass");
    play.Wait(1);
    // Asks for the instance again, as there was a restart since the reference was taken. The table
    // now says 9, but with the ticket bought the task stays at 3.
    LocalCachePrefs::Instance().SetCustomObject("battlepass_net_override", Json::Parse(R"([{"lv": 1, "count": 9}])"));
    play.Restart();
    EXPECT_EQ(Garden().NextLevelData()->levelTimesToComplete, 3);
}

TEST(GardenPass, TakesATaskForDoneThatAsksForLessNow) {
    GamePlay play;
    play.Boot();
    play.Set("level", "5");
    // Changes the table and starts again, after which the new task holds. What was counted so far
    // is kept.
    const auto ask = [&](const char* task) {
        LocalCachePrefs::Instance().SetCustomObject("battlepass_net_override", Json::Parse(task));
        play.Restart();
    };
    ask(R"([{"lv": 1, "type": "Match", "count": 9}])");
    const MatchObjectDefinition* seed = MatchObjectDefinition::GetDefinition("PR_C1");
    for (int i = 0; i < 5; ++i) GameActionHandler::RegisterAction({.type = GameActionTypeID::Match, .kind = seed});
    EXPECT_EQ(Garden().GetCurrentLevel(), 0);
    // Five matches were too few for 9 and are enough for 4. The step is done without another
    // match.
    ask(R"([{"lv": 1, "type": "Match", "count": 4}])");
    play.Wait(1);
    EXPECT_EQ(Garden().GetCurrentLevel(), 1);
}

TEST(GardenPass, AsksForNoMoreHealingThanThereIsDeadLand) {
    GamePlay play;
    play.Boot();
    play.Set("level", "5");
    // The second task asks for 30 healed pieces of land, far more than the two dead ones that will
    // be there.
    LocalCachePrefs::Instance().SetCustomObject(
        "battlepass_net_override",
        Json::Parse(
            R"([{"lv": 1, "type": "HealLandCell", "count": 2}, {"lv": 2, "type": "HealAllLand", "count": 30}])"));
    play.Restart();
    play.Set("area", "Level_Zoo");
    // The fog has to go first, so that there are living cells to work with.
    for (const Ref<Component_FogArea>& fog : Component_FogArea::All()) Board::Current()->ClearFog(fog->Group());
    const std::vector<Ref<Cell>> land = Board::Current()->EmptyLivingCells();
    ASSERT_GT(land.size(), 1u);
    const auto at = [&](std::size_t i) {
        return std::to_string(land[i]->XIndex()) + "," + std::to_string(land[i]->YIndex());
    };
    // Kills two cells. Healing the first is one of the two the first task wants, so the level
    // stays 0.
    for (const std::size_t i : {0u, 1u}) play.Set("dead", at(i) + " 1");
    play.Set("heal", at(0) + " 10");
    play.Wait(1);
    EXPECT_EQ(Garden().GetCurrentLevel(), 0);
    play.Set("heal", at(1) + " 10");
    play.Wait(1);
    // The second healing ends the first task and also leaves no dead land, so the second task
    // counts as done too: from 0 to 2 in one go.
    EXPECT_EQ(Garden().GetCurrentLevel(), 2);
}

// Trees and rocks may all be gone by then.
TEST(GardenPass, AsksWhoHasATicketForNothingThatRunsOut) {
    GamePlay play;
    play.Boot();
    play.Set("level", "5");
    // Both tasks need trees, and the first has a prize that is easy to recognise, so it can be
    // seen afterwards that just the task was exchanged.
    LocalCachePrefs::Instance().SetCustomObject(
        "battlepass_net_override",
        Json::Parse(R"([{"lv": 1, "type": "KillTree", "free": "gems,77"}, {"lv": 2, "type": "HitTree"}])"));
    play.Restart();
    play.Set("buy", "battlepass");
    play.Wait(1);
    play.Restart();
    EXPECT_EQ(Garden().track.steps[0].gifts[Row::Free].Num, 77);
    // Both tasks have been replaced by others, and DoTask shows that these can really be done.
    for (int i = 0; i < 2; ++i) {
        const GameActionTypeID task = Garden().NextLevelData()->levelTaskType;
        EXPECT_TRUE(task != GameActionTypeID::KillTree && task != GameActionTypeID::HitTree);
        DoTask();
    }
}

// ---- The pass for levels

TEST(LevelPass, GivesAPrizeForEachLevelAndTwoWithTheTicket) {
    GamePlay play;
    play.Boot();
    // Good until the Kill below; after that the instance is asked for again.
    const ScorePassManager& pass = ScorePassManager::Instance();
    play.Set("level", "5");
    EXPECT_FALSE(pass.IsOpen());
    play.Set("level", "8");
    play.Wait(3);
    play.ClosePanels();
    // Level 8 has reached the first three steps, for the levels 6, 7 and 8.
    EXPECT_EQ(pass.Waiting(), 3);
    Purse purse;
    play.Tap("btn_Score");
    play.Tap("UIPanel_ScorePass/scrollView/free/btn");
    EXPECT_EQ(pass.Waiting(), 2) << "without the ticket one at a time";
    // The tap took the third step, the last one reached, and not the first.
    EXPECT_EQ(purse.Take(), PrizesOf(pass.track, Row::Free, 2, 3));
    play.Tap("UIPanel_ScorePass/btn_buy");
    play.Wait(1);
    // Two are left in the free row, and the ticket adds the three of the second row.
    EXPECT_EQ(pass.Waiting(), 5);
    play.Tap("UIPanel_ScorePass/btn_All");
    EXPECT_EQ(purse.Take(), PrizesOf(pass.track, Row::Free, 0, 2) + PrizesOf(pass.track, Row::Pass, 0, 3));
    play.Kill();
    EXPECT_EQ(ScorePassManager::Instance().Waiting(), 0);
    EXPECT_TRUE(ScorePassManager::Instance().track.hasPass);
}
TEST(LevelPass, ShowsItselfOnceADayAlsoToWhoLeavesEarly) {
    GamePlay play;
    play.Boot();
    play.Set("level", "8");
    play.StayAway(1);
    play.Wait(5); // nobody is greeted with a price
    // Goes away for an hour, comes back and watches for 20 seconds. All panels are closed each
    // second, so that another one doesn't keep the pass from coming.
    const auto comes = [&] {
        play.StayAway(1);
        play.Set("peace", "0");
        bool came = false;
        for (int second = 0; second < 20; ++second) {
            play.Wait(1);
            came = came || UIManager::GetUIByPrefabName("UIPanel_ScorePass");
            UIManager::CloseAllUI();
        }
        return came;
    };
    EXPECT_TRUE(comes());
    // An hour later it is still the same day, so it doesn't come again.
    EXPECT_FALSE(comes());
    play.StayAway(24);
    play.Wait(3);
    play.ClosePanels();
    // On the next day he opens the pass by hand, which counts as having seen it.
    play.Tap("btn_Score");
    EXPECT_FALSE(comes()) << "he has opened it himself";
}

// What he takes elsewhere waits for him at home, and nowhere is a trunk full of gems or empty.
TEST(LevelPass, GivesForTheGarden) {
    GamePlay play;
    play.Boot();
    play.Set("level", "18");
    play.Wait(3);
    // What the trunk holds differs from one opening to the next, so it is opened 200 times and
    // everything that came out is put into one set.
    const auto open = [] {
        std::set<std::string> things;
        for (int i = 0; i < 200; ++i)
            for (const std::string& thing :
                 ChestDefinition::OpenChestByTap(*MatchObjectDefinition::GetDefinition("CH_NPC")))
                things.insert(thing);
        return things;
    };
    // Places the neighbours that aren't there yet, so that all of them stand in the garden.
    for (const char* name : {"NPC_A", "NPC_B", "NPC_C", "NPC_D", "NPC_E", "NPC_F", "NPC_S", "NPC_N"})
        if (DrawnObject::GetDefObject(name).empty()) DrawnObject::CreateInFreeCell(name, {});
    play.Wait(2);
    const std::string crop = LvDefinition::GetWeightList().GetTotalItem().front();
    // Changes the last character to 3: PR_A1 becomes PR_A3. The trunk must hold this stage of the
    // crop that heads the list of drops.
    const std::string plant = crop.substr(0, crop.size() - 1) + "3";
    EXPECT_THAT(open(), testing::AllOf(testing::Contains(plant), testing::Not(testing::Contains("Hard5"))));

    play.Set("area", "Level_Zoo");
    play.Wait(2);
    EXPECT_FALSE(open().contains("Hard5"));
    // Takes the prizes while he is in another area. The trunk among them must be owed to the
    // garden.
    ScorePassManager::Instance().TakeAll();
    const auto owed = BringSceneRewards::Instance().GetRewardsByTarget(RewardTargetType::Garden);
    EXPECT_TRUE(std::ranges::any_of(owed, [](const RewardItem& item) { return item.PrefabName == "CH_NPC"; }));
}

// As they were saved once.
TEST(LevelPass, KnowsPrizesThatWereTakenByTheirPlace) {
    GamePlay play;
    play.Boot();
    play.Set("level", "8");
    QZBinaryWriter old;
    // The old form: after the first byte and a flag comes a list of two, not taken and taken, then
    // an empty list. Each flag belongs to the step at the same place in the track.
    old(std::uint8_t(1), false, std::int32_t(2), false, true, std::int32_t(0));
    QZBinaryReader reader(old.Bytes());
    reader(ScorePassManager::Instance());
    // Looks twice, right after reading and after a restart, so that what was read is also saved
    // and read again correctly. Of the three steps at level 8 one is taken, so two wait.
    for (int start = 0; start < 2; ++start) {
        const RewardTrack& track = ScorePassManager::Instance().track;
        EXPECT_FALSE(track.IsTaken(0, Row::Free));
        EXPECT_TRUE(track.IsTaken(1, Row::Free));
        EXPECT_EQ(ScorePassManager::Instance().Waiting(), 2);
        play.Restart();
    }
}

// A server that tells nonsense takes nothing away, and what was paid meanwhile waits for a better day.
TEST(LevelPass, WaitsUntilItsPrizesCanBeRead) {
    GamePlay play;
    play.Boot();
    play.Set("level", "9");
    // The prize is a bare name without a number, unlike a readable one such as "gems,77". The pass
    // has to stay closed instead of opening with a broken track.
    play.Service("remote.scorepass_reward",
                 R"({"payid": 19, "text_1": "", "text_2": "", "rewards": [{"lv": 6, "free": "coins"}]})");
    play.Restart();
    EXPECT_FALSE(ScorePassManager::Instance().IsOpen());
    // Paid for while the pass is closed. The ticket is kept back, and is there once the prizes can
    // be read again.
    play.Set("buy", "scorepass_reward");
    play.Wait(2);
    EXPECT_FALSE(ScorePassManager::Instance().track.hasPass);
    play.Service("remote.scorepass_reward", "");
    play.Restart();
    play.Wait(3);
    EXPECT_TRUE(ScorePassManager::Instance().track.hasPass);
    // Level 9 has reached four steps, for the levels 6 to 9, and the ticket gives two prizes for
    // each: 8.
    EXPECT_EQ(ScorePassManager::Instance().Waiting(), 8);
}

// ---- The treasure hunt

ScoreFindTreasureActivity& Hunt() {
    return ScoreFindTreasureActivity::Instance();
}
// Brings the player to level 9, starts the hunt with this id and closes what it opened. A failed
// ASSERT leaves just this helper, and the test goes on after it.
void BeginHunt(GamePlay& play, const std::string& id) {
    play.Set("level", "9");
    play.Wait(3);
    play.Set("hunt", id);
    play.Wait(3);
    play.ClosePanels();
    ASSERT_TRUE(Hunt().IsCheckEventID(id));
}

TEST(TreasureHunt, CountsWhatItAsksFor) {
    GamePlay play;
    play.Boot();
    BeginHunt(play, "event_match_v2");
    for (const char* cell : {"26,5", "27,5", "31,5"}) play.Set("PR_A1", cell);
    // Pulls the third piece to the other two. The one piece that comes of it gives its own score
    // as points.
    play.DragCell(31, 5, 26, 5);
    play.Wait(2);
    EXPECT_EQ(Hunt().Points(), MatchObjectDefinition::GetDefinition("PR_A2")->Score);
    EXPECT_FALSE(EventScoreSceneIconManager::Mission() == GameActionTypeID::OpenChest);

    // The next one asks for chests. Their points come in balloons, which go with their hunt.
    BeginHunt(play, "event_chest_v2");
    EXPECT_EQ(Hunt().Points(), 0);
    const auto balloons = [] { return DrawnObject::GetDefObject("Token_Balloon").size(); };
    // Opens one chest on the same cell each time, so whatever the last one left there is taken
    // away first.
    const auto open = [&] {
        if (!play.At(26, 5).empty()) play.Set("take", "26,5");
        play.Set("CH1_A", "26,5");
        play.Wait(1);
        play.ClosePanels();
        play.TapCell(26, 5);
        play.Wait(1);
        play.Tap("UIPanel_OpenChest/btn_Buy");
        play.Wait(2);
    };
    open();
    ASSERT_EQ(balloons(), 1u);
    // A balloon that wasn't tapped is still there after a restart, and its points count once it is
    // tapped.
    play.Restart();
    ASSERT_EQ(balloons(), 1u);
    DrawnObject::GetDefObject("Token_Balloon")[0]->Tapped();
    play.Wait(1);
    EXPECT_EQ(balloons(), 0u);
    const int score = ChestDefinition::GetDefinition(*MatchObjectDefinition::GetDefinition("CH1_A"))->Score;
    EXPECT_EQ(Hunt().Points(), score);
    open();
    // The second balloon is left alone until the hunt is over, and must then be gone.
    play.StayAway(2);
    play.Wait(2);
    EXPECT_EQ(balloons(), 0u);
}

TEST(TreasureHunt, BeginsAlsoWithoutANetwork) {
    GamePlay play;
    // Which hunt is on depends on the calendar, so the day is fixed.
    play.BeginOn(DateTime(2026, 1, 14, 12));
    play.Boot();
    play.Set("level", "9");
    play.Wait(15);
    EXPECT_FALSE(Hunt().IsOpen()) << "it is announced";
    play.Service("offline", "true");
    // 75 hours are three days and three hours: from noon on the 14th to 15:00 on the 17th. The
    // hunt must begin by what was known before the network went.
    play.StayAway(75);
    play.Wait(3);
    EXPECT_TRUE(Hunt().IsCheckEventID("event_match_v2"));
}

// The next one is asked for before it begins, and answered when it has begun.
TEST(TreasureHunt, IsNotEndedByTheNextOne) {
    GamePlay play;
    play.Boot();
    BeginHunt(play, "event_match_v2");
    play.Set("score", "350");
    const DateTime now = TimerService::UtcNow();
    // The next hunt is announced since a minute, begins in 120 seconds and ends in a day.
    const Json dates = Json::Object{
        {"notice", (now - 60.).ToString()}, {"start", (now + 120.).ToString()}, {"end", (now + 86400.).ToString()}};
    const Json row = Json::Object{{"event_id", "event_chest_v2"}, {"active", true}, {"dates", Json::List{dates}}};
    CloudFolder::Write("configs_score/time_setting_v2", Json::Object{{"scoreevents", Json::List{row}}});
    play.Restart();
    // Waits until 95 seconds after "now", 25 before the next hunt begins. The rest is worked out
    // from the clock, because the restart may have taken time too.
    play.Wait(float((now + 95.) - TimerService::UtcNow()));
    play.Restart();
    play.Wait(3);
    // Answers take 28 seconds from here on. One that is asked for at 98 comes at 126, when the
    // next hunt has begun 6 seconds ago, and must not push out the one that is running.
    play.Service("latency", "28");
    play.Wait(60);
    EXPECT_TRUE(Hunt().IsCheckEventID("event_match_v2"));
    EXPECT_EQ(Hunt().Points(), 350);
}

TEST(TreasureHunt, HasATicketForMoneyToo) {
    GamePlay play;
    play.Boot();
    BeginHunt(play, "event_match_v2");
    Billing::TryMakePurchase(*PremiumCurrencyPackDefinition::GetPackBySaveID("ScoreEvent_PackDef"));
    play.Wait(3);
    EXPECT_TRUE(Hunt().track.hasPass);
    // Two packs share this pay ID. Asking for one gives the ticket of the level pass, so the one
    // of the hunt has to be looked for in the list.
    EXPECT_EQ(PremiumCurrencyPackDefinition::GetPackByPayID(19)->SaveID, "scorepass_reward");
    EXPECT_TRUE(Contains(PremiumCurrencyPackDefinition::GetPackByPayIDList(19), "ScoreEvent_PackDef",
                         &PremiumCurrencyPackDefinition::SaveID));
}

TEST(TreasureHunt, GivesEverythingOnceAndTheRestAtItsEnd) {
    GamePlay play;
    play.Boot();
    BeginHunt(play, "event_match_v2");
    // A copy, because the prizes are still summed after the Kill and after the hunt is over.
    const RewardTrack track = Hunt().track;
    Purse purse;
    play.Set("score", "350");
    play.Wait(1);
    EXPECT_EQ(Hunt().Points(), 350);
    // The points are already counted, while their icons are still on the way.
    EXPECT_GT(FlyingPoints::To("item_EventScore"), 0);
    play.Wait(5);
    EXPECT_EQ(FlyingPoints::To("item_EventScore"), 0) << "all are counted, and then the prize comes";
    EXPECT_EQ(purse.Take(), Sums({{"energy", 10}})) << "the steps' own gifts, on one page";
    play.Kill();
    play.Wait(1);
    play.ClosePanels();
    Purse second;
    play.Tap("item_EventScore");
    play.Tap("UIPanel_EventScore/scrollView/free/btn");
    // 350 points have reached two steps. Their prizes in the free row wait until he takes them,
    // unlike the gifts that came by themselves.
    EXPECT_EQ(second.Take(), PrizesOf(track, Row::Free, 0, 2));

    play.Wait(1);
    // Exactly the price of the ticket, so nothing is left after it.
    play.Set("Gems", "150");
    play.Tap("UIPanel_EventScore/btn_buy");
    EXPECT_EQ(Gems(), 0);
    play.ClosePanels();
    play.Set("score", "100000");
    // Points stop at what the last step needs, however many are added.
    EXPECT_EQ(Hunt().Points(), track.steps.back().need);
    play.Tap("item_EventScore");
    play.Wait(1);
    EXPECT_EQ(play.Says("UIPanel_EventScore/label_desc"), Say("screen.pass.done"));
    play.ClosePanels();
    const int gems = Gems(), steps = int(track.steps.size());
    // What was never collected: the free row from the third step on, as two were taken, and the
    // whole second row.
    const Sums left = PrizesOf(track, Row::Free, 2, steps) + PrizesOf(track, Row::Pass, 0, steps);
    play.StayAway(2);
    play.Wait(3);
    EXPECT_GE(Gems(), gems + left.at("gems"));
    EXPECT_FALSE(Hunt().IsOpen());
    EXPECT_EQ(Hunt().Waiting(), 0);
}

TEST(TreasureHunt, ReadsOlderRecords) {
    // Writes a record by hand as each format had it, and reads it back. The three numbers at the
    // end of the head are followed by the items of a single step, which needs 10 points.
    const auto read = [](int format) {
        QZBinaryWriter writer;
        writer(std::uint8_t(format), "event_x", "name", "icon", true, GameActionTypeID::Match, CategoryID::NONE, "tip",
               std::int32_t(300), std::int32_t(1), std::int32_t(10));
        // Format 1 has two items, format 3 none and the others three. Each is a name and a number,
        // from format 4 on also its target, and format 5 adds one more text at the end.
        for (int item = 0; item < (format == 1 ? 2 : format == 3 ? 0 : 3); ++item) {
            writer("coins", std::int32_t(item));
            if (format > 3) writer("Zoo");
        }
        if (format > 4) writer("ANY");
        ScoreFindTreasureData data;
        QZBinaryReader reader(writer.Bytes());
        reader(data);
        // Reading a format by the wrong layout would leave bytes over or take too many.
        EXPECT_EQ(reader.Left(), 0u) << format;
        EXPECT_EQ(data.Rewards.at(0).needCount, 10) << format;
        return data;
    };
    for (const int format : {1, 2, 3, 4, 5}) {
        const ScoreFindTreasureData data = read(format);
        EXPECT_FALSE(data.Rewards[0].freeItem) << "none of it is nothing";
        // The number of each item is its place: 0, 1 and 2. The second one is there in all formats
        // but 3, and the third, with the number 2, is lacking in 1 and 3.
        EXPECT_EQ(bool(data.Rewards[0].goldItem), format != 3);
        EXPECT_EQ(data.Rewards[0].stepItem.Num, format == 1 || format == 3 ? 0 : 2);
        EXPECT_EQ(data.TargetType, format == 5 ? "ANY" : "");
    }
}
} // namespace
