/*
 * Plays quests and daily tasks in a booted game and checks what counts towards them, what is paid,
 * what a kill or a restart leaves, and where the player is led. A test sets the board or the
 * player up through the driver, reports actions or asks for the way, lets time pass, and then
 * reads the managers, the widgets or the board. The waits matter, because cards fly and the camera
 * travels over many frames. The daily tests build on the same fixture, but raise the level first.
 * Where an event would be slow to play, a replaced hook or a directly written field takes its
 * place.
 */
#include "board/Board.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "bridge/TarvoSdkListener.h"
#include "bubbles/NameBoard.h"
#include "definitions/ArchievementDefinition.h"
#include "definitions/DailyGoalDefinition.h"
#include "definitions/FogDefinition.h"
#include "definitions/LiveEvent.h"
#include "definitions/MainGoalDefinition.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Season.h"
#include "engine/RunSettings.h"
#include "fog/Component_FogArea.h"
#include "objects/CastleObject.h"
#include "objects/Component_ArrowTip.h"
#include "objects/LootBundle.h"
#include "objects/ObstacleObject.h"
#include "OnBoard.h"
#include "persistence/Player.h"
#include "play/driver/GamePlay.h"
#include "Purse.h"
#include "quests/DailyGoalsManager.h"
#include "quests/MainGoalsManager.h"
#include "quests/QuestFinder.h"
#include "quests/UI_TaskObjectTargetPrefabName_Item.h"
#include "quests/UIPanel_PellimarMainPanel_TaskItem.h"
#include "ui/Popups.h"
#include "ui/UIManager.h"

namespace {
using enum GameActionTypeID;

struct QuestPlay : testing::Test {
    GamePlay play;
    QuestPlay() { play.Boot(); }
    // Hands an action straight to the handler, as if the player had done it, without changing the
    // board. The kind is looked up by name, so an action that concerns no thing passes on whatever
    // the lookup gives for the empty name.
    static void Report(GameActionTypeID type, const char* kind = "", int amount = 1) {
        GameActionHandler::RegisterAction(
            {.type = type, .kind = MatchObjectDefinition::GetDefinition(kind), .amount = amount});
    }
};

TEST_F(QuestPlay, TheWayToAThingHidesWhatThePlayerHasNotMet) {
    const auto* thing = MatchObjectDefinition::GetDefinition("Soft3");
    auto& step = Widget::Make<UI_TaskObjectTargetPrefabName_Item>(UIManager::GetUIParent(UILayer::MostTop), "step",
                                                                  Rect(200, 100), *thing, false);
    EXPECT_EQ(play.Says("step/questionIcon"), "?");
    // The widget was built while the thing was unmet, so the new state shows after PageRefresh has
    // looked again. That the question mark is gone is seen from Says throwing for a widget it
    // can't find.
    thing->DiscoveryState = DiscoveryItemStateID::JustDiscoveredAndUnlockable;
    step.PageRefresh();
    EXPECT_THROW(play.Says("step/questionIcon"), std::exception);
}

TEST_F(QuestPlay, AQuestCountsWhatItAsksForAlone) {
    struct Case {
        GameActionTypeID type;
        const char *kind, *target, *category;
        bool counts;
    };
    // Each row sets one action, its type and kind, against the target and category of a goal. The
    // pairs show where the match is strict and where it isn't: a CH2_A counts for a goal that
    // wants CH1_A, but not the other way round, and MN_A2 counts for MN_A while MN_B1 doesn't. A
    // Create without any kind is refused even by a goal that names neither target nor category.
    for (const Case& one : {
             Case{Create, "PR_C4", "PR_C4", "", true},
             {Create, "PR_C3", "PR_C4", "", false},
             {Create, "A2", "", "building", true},
             {Create, "A3Fake", "", "building", false},
             {Create, "", "", "", false},
             {Match, "A1", "", "", true},
             {Match, "A2", "A1", "", false},
             {CollectIngredient, "PR_B5", "", "product", true},
             {CollectIngredient, "A1", "", "product", false},
             {OpenChest, "CH1_A", "", "", true},
             {OpenChest, "CH2_A", "CH1_A", "", true}, // a better one
             {OpenChest, "CH1_A", "CH2_A", "", false},
             {OpenChest, "A1", "", "", false},
             {CompleteOrder, "RC_A", "", "", true},
             {CompleteOrder, "A1", "", "", false},
             {UseMine, "MN_A2", "MN_A", "", true},
             {UseMine, "MN_B1", "MN_A", "", false},
             {CoinCollect, "", "", "", true},
             {Have, "A1", "A1", "", false},
         })
        EXPECT_EQ(MainGoals::Verifiy_Conform({.type = one.type, .kind = MatchObjectDefinition::GetDefinition(one.kind)},
                                             one.target, one.category),
                  one.counts)
            << int(one.type) << " " << one.kind << " for " << one.target << one.category;
}

// Whenever the game ends, what the quest brings and that it is done are saved together.
TEST_F(QuestPlay, IsPaidOnceWhateverHappens) {
    ASSERT_EQ(play.Value("quests.1_CreatePiece_PR_C4"), "0/1");
    Report(Create, "PR_C4");
    play.Wait(3);
    const int paid = Coins(); // with the level that it brings, which is celebrated first
    EXPECT_GE(paid, 20);
    // The kill may fall before or after the state was saved, so two outcomes are allowed below,
    // but no mixture: the quest is done and the coins are there, or it is open and there are none.
    play.Kill();
    const bool isDone = MainGoalsManager::IsHistory("1_CreatePiece_PR_C4");
    EXPECT_EQ(Coins(), isDone ? paid : 0);
    // An open quest is completed by this report, a finished one needs none. The report after it
    // then meets a finished quest on both paths and must pay nothing, so the coins end at the same
    // sum either way.
    if (!isDone) Report(Create, "PR_C4");
    Report(Create, "PR_C4");
    play.Wait(3);
    EXPECT_EQ(Coins(), paid);
    play.Restart();
    EXPECT_EQ(Coins(), paid);
    EXPECT_EQ(play.Value("quests.1_2_CompleteOrder"), "0/1");
    // This quest runs already, as the line before shows, so adding it again is refused. The other
    // one is new and accepted.
    EXPECT_FALSE(MainGoalsManager::AddFreeTask("1_2_CompleteOrder"));
    EXPECT_TRUE(MainGoalsManager::AddFreeTask("39_CoinSpend"));
    Report(CoinSpend, "", 70);
    play.Restart();
    EXPECT_THAT(play.Value("quests.39_CoinSpend"), testing::StartsWith("70/"));
    // The 70 from before the restart are still counted, and 70 + 2000000000 = 2000000070 stays
    // below 2147483647, the top of a 32-bit int. A larger amount here could overflow such a sum.
    Report(CoinSpend, "", 2000000000);
    EXPECT_TRUE(MainGoalsManager::IsHistory("39_CoinSpend"));

    // Who has the first land already goes on without the order that would open it.
    play.Set("fog", "A4");
    play.Wait(3);
    EXPECT_TRUE(MainGoalsManager::IsAriseByGoalID("1_2_CompleteOrder"));
}

TEST_F(QuestPlay, IsPaidWhenItsCropGoesToSleep) {
    play.StartDevice();
    play.Set("level", "14");
    play.Wait(2);
    // Apples ripen in summer and in winter, wheat between.
    const bool isApples = GetSeason() == Season::SUMMER || GetSeason() == Season::WINTER;
    // The quest has to ask for a crop that ripens now, or it would not be open at the first check.
    // In summer this gives 35_CollectIngredient, in spring or autumn 61_CollectIngredient.
    const std::string quest = isApples ? "35_CollectIngredient" : "61_CollectIngredient";
    ASSERT_TRUE(MainGoalsManager::AddFreeTask(quest));
    play.Restart();
    play.Wait(2);
    EXPECT_FALSE(MainGoalsManager::IsHistory(quest));
    const int before = QZUserModel::Player::Instance().curentExperience;
    // 92 days are as long as the longest three calendar months in a row, such as June to August
    // with 30 + 31 + 31, so the season in which the quest began is over on return. The experience
    // taken before shows that the quest was paid and not just struck off.
    play.StayAway(92 * 24);
    play.Wait(2);
    EXPECT_TRUE(MainGoalsManager::IsHistory(quest));
    EXPECT_GT(QZUserModel::Player::Instance().curentExperience, before);
}

// Who has cleared all lands before a quest asks for it isn't left with one that he can't do.
TEST_F(QuestPlay, NobodyIsAskedToClearWhatIsGone) {
    for (const FogGroupID group : Board::Current()->Fog().Groups())
        if (!Board::IsPremiumLand(group)) play.Set("fog", NameOf(group));
    for (const char* quest : {"57_KillTree", "263_HitTree"}) ASSERT_TRUE(MainGoalsManager::AddFreeTask(quest));
    // The first absence is the counter-check: the lands are clear but obstacles still stand, so
    // the quest has to stay open. It may end after the second one, when the obstacles are gone as
    // well.
    play.StayAway(24);
    EXPECT_FALSE(MainGoalsManager::IsHistory("57_KillTree"));
    // The loop walks a copy of the references, so that destroying the obstacles can't disturb the
    // list it is walking.
    for (const Ref<ObstacleObject>& one : std::vector(DrawnObject::GetAllParts<ObstacleObject>()))
        one->Thing().DestroyDrawnObject_Immediate();
    play.StayAway(24);
    for (const char* quest : {"57_KillTree", "263_HitTree"}) EXPECT_TRUE(MainGoalsManager::IsHistory(quest));
}

// Lifting fog uncovers houses that nobody has made; and a ledger that somebody has lost.
TEST_F(QuestPlay, WhatIsFoundWasNotMade) {
    MainGoalsManager::AddFreeTask("428_CreatePiece_A4");
    MainGoalsManager::AddFreeTask("66_CreatePiece_NPC_B3");
    for (const char* fog : {"A4", "B4", "C4", "D4", "E4"}) play.Set("fog", fog);
    play.Wait(1);
    // Without a house on living land the 0/1 below would prove nothing, since there would have
    // been none to count by mistake.
    ASSERT_TRUE(
        std::ranges::any_of(DrawnObject::GetDefObject("A4"), [](const auto& one) { return one->OnLivingLand(); }));
    EXPECT_EQ(play.Value("quests.428_CreatePiece_A4"), "0/1");
    EXPECT_EQ(play.Value("quests.66_CreatePiece_NPC_B3"), "0/1"); // rocks close it off
    play.Set("take", "39,19");
    play.Wait(1);
    EXPECT_TRUE(MainGoalsManager::IsHistory("66_CreatePiece_NPC_B3"));
}

// A quest that runs was begun when more was asked for.
TEST_F(QuestPlay, AsksForAsMuchAsItsWordsSay) {
    // Begins a quest and overwrites its running numbers, as if it had been saved with 500 to do.
    // The reference points into the active goal, so it is used at once and not kept over a
    // restart. If the quest isn't among the active ones there is nothing to refer to, hence the
    // throw.
    const auto begin = [](const char* id, int done) -> MainGoals& {
        MainGoalsManager::AddFreeTask(id);
        for (const Ref<MainGoals>& goal : MainGoalsManager::GetActiveGoals())
            if (goal->GoalID == id) {
                goal->TimesToComplete = 500;
                goal->TimesDoneSoFar = done;
                return *goal;
            }
        throw std::logic_error("it hasn't begun");
    };
    // The expected number comes from the definition and not from the running goal, which says 500
    // by now. After the restart the goal must show the definition's number again and keep its 3.
    const int asked = begin("431_Match", 3).GoalDefinition->Count;
    // 400 of 500 would still be open. The restart brings back the definition's count, which 400
    // already reaches, so the quest must end on loading without any further action.
    begin("366_KillTree", 400);
    play.Restart();
    EXPECT_EQ(play.Value("quests.431_Match"), "3/" + std::to_string(asked));
    EXPECT_TRUE(MainGoalsManager::IsHistory("366_KillTree"));
    MainGoalDefinition row;
    row.KeyDec = "quest.supermatch.message";
    EXPECT_EQ(row.Task(), "Merge 5 alike at once");
}

// The card leads to a thing that helps, and an arrow stands over it.
TEST_F(QuestPlay, ACardLeadsToWhereItIsDone) {
    play.Wait(4); // it has flown there
    // The camera is set 8 and 3 away from a plant, a distance of about 8.5. Being less than 1 from
    // a plant at the end therefore takes a move, and can't come from where it stood.
    CameraManager::SetPosition(WorldPoint(DrawnObject::GetDefObject("PR_C3")[0]->Position2D() + Vec2{8, 3}));
    play.Tap("Tasks/1_CreatePiece_PR_C4");
    play.Wait(1);
    play.Tap("UIPanel_TaskQuest/btn_Find");
    play.Wait(4);
    EXPECT_FALSE(UIManager::HasUI());
    const auto& plants = DrawnObject::GetDefObject("PR_C3");
    // Which plant is chosen is left open, but arrow and camera have to agree: both conditions are
    // asked of the same plant.
    EXPECT_TRUE(std::ranges::any_of(plants, [](const Ref<DrawnObject>& plant) {
        return plant->Part<Component_ArrowTip>() && (plant->Position2D() - CameraManager::Position()).Length() < 1;
    }));
}

TEST_F(QuestPlay, TheArrowLeansBesideTheBubbleOfWhatIsFound) {
    play.Set("PR_C4", "27,6");
    play.Wait(1);
    ASSERT_TRUE(QuestFinder::FindPrefab("PR_C4"));
    play.Wait(4);
    DrawnObject& bed = *DrawnObject::GetDefObject("PR_C4").front();
    // Makes sure that the bubble is really there, for without it the arrow would have nothing to
    // lean beside and the last check would pass for the wrong reason.
    ASSERT_TRUE(bed.Part<LootBundle>()->HasShowLoot());
    EXPECT_TRUE(bed.Part<Component_ArrowTip>()->IsShown());
}

TEST_F(QuestPlay, TheWayToWhatIsToBeClearedLeadsPastWhoIsAtWork) {
    play.Set("Worker1", "25,4");
    play.TapCell(25, 4);
    for (const char* cell : {"24,6", "27,6"}) play.Set("OB1_A", cell);
    play.Wait(2);
    const auto rocks = DrawnObject::GetDefObject("OB1_A");
    // The camera stands on the rock that is being cleared, so distance alone would choose that
    // one. The arrow can reach the other rock only if the search passes over a running job.
    CameraManager::SetPosition(rocks[0]->Position2D());
    rocks[0]->Part<ObstacleObject>()->Clear();
    ASSERT_TRUE(rocks[0]->Part<ObstacleObject>()->job.Running());
    EXPECT_TRUE(QuestFinder::Find(KillTree, ""));
    play.Wait(4);
    EXPECT_TRUE(rocks[1]->Part<Component_ArrowTip>());
}

TEST_F(QuestPlay, TheWayToACastleLeadsPastTheOneThatRests) {
    // Each thing gets a second on the board before it is looked up and before the next one is put
    // down.
    const auto put = [&](const char* name, const char* cell) {
        play.Set(name, cell);
        play.Wait(1);
        return DrawnObject::GetDefObject(name).front();
    };
    const Ref<DrawnObject> near = put("AM", "24,6"), far = put("BM", "27,6");
    // The resting castle is also the one under the camera, so the search would take it if it went
    // by distance alone. The rest has to last beyond the wait below, or both castles would be fit
    // to use.
    near->Part<CastleObject>()->rest.Begin(600);
    CameraManager::SetPosition(near->Position2D());
    EXPECT_TRUE(QuestFinder::Find(UseMonument, ""));
    play.Wait(4);
    EXPECT_TRUE(far->Part<Component_ArrowTip>());
}

// Whoever tells of a new quest sends its card off; whatever becomes of that one, the quest has a card in the end.
TEST_F(QuestPlay, ANewCardComesFlying) {
    using Card = UIPanel_PellimarMainPanel_TaskItem;
    const std::string id = "447_UserName", path = "Tasks/" + id;
    bool told = false;
    RunSettings::Instance().stories = false; // nobody else tells of it
    // The hook reads told by reference at each call, so setting the variable later is enough to
    // let the card appear. Until then it is held back for this one quest, and the list shows no
    // card for it.
    UIGridInTask::IsToBeTold.Replace([&](const MainGoals& goal) { return goal.GoalID == id && !told; });
    // Does what a teller of news does: builds a card of its own above the rest, fills it from the
    // active goal and sends it to the list. The returned reference turns empty once that card is
    // destroyed, which is how the test sees that it has arrived.
    const auto fly = [&] {
        Card& card = Widget::Make<Card>(UIManager::GetUIParent(UILayer::Tip), "card", Rect(Card::Size));
        for (const Ref<MainGoals>& goal : MainGoalsManager::GetActiveGoals())
            if (goal->GoalID == id) card.PageRefresh(*goal);
        UIGridInTask::TasksMoveStart(card);
        return Ref<Object>(card.GetObject());
    };
    ASSERT_TRUE(MainGoalsManager::AddFreeTask(id));
    play.Wait(2);
    EXPECT_FALSE(WidgetRoot::Find(path));
    told = true;
    Ref<Object> flying = fly();
    play.Wait(0.5f);
    // Looks the card up anew at each call, because the list may have been rebuilt since, as after
    // the change of screen below. A kept pointer could outlive its widget.
    const auto alpha = [&] { return WidgetRoot::Find(path)->widget->GetObject().World().alpha; };
    // Half a second in, the card in the list holds its place but can't be seen, while the flying
    // one is on its way and tilted by about 30. After 0.5 + 1.2 = 1.7 seconds they have changed
    // roles: the first is visible and the second is gone.
    EXPECT_EQ(alpha(), 0);
    EXPECT_NE(flying->World().position.XY(), Vec2());
    EXPECT_NEAR(flying->World().angle, 30, 2);
    play.Wait(1.2f);
    EXPECT_EQ(alpha(), 1);
    EXPECT_FALSE(flying);

    flying = fly(); // once more, and what showed it is closed
    // The flying card dies before it can arrive, so the one in the list must become visible
    // without being told by it. Otherwise the quest would keep an invisible card.
    Scene::Instance().Destroy(*flying);
    play.Wait(1.5f);
    EXPECT_EQ(alpha(), 1);
    fly();
    play.SetScreen(1024, 768); // or the main screen is built anew
    play.Wait(2);
    EXPECT_EQ(alpha(), 1);
}

TEST_F(QuestPlay, AGardenWithANameIsAskedForNone) {
    const std::string id = "447_UserName";
    const auto hasArrow = [] { return Component_WorldUITextForNameBoard::Current()->GetArrowState(); };
    ASSERT_TRUE(MainGoalsManager::AddFreeTask(id));
    EXPECT_TRUE(hasArrow());
    // The name is written into the player directly and no action is reported, so the quest has to
    // notice by itself, at the next start, that it asks for what is there already.
    QZUserModel::Player::Instance().Name = "Rosehill";
    play.Restart();
    EXPECT_TRUE(MainGoalsManager::IsHistory(id));
    EXPECT_FALSE(hasArrow());
}

// The pass has the first card, as long as it asks for something.
TEST_F(QuestPlay, ThePassHasACardOfItsOwn) {
    std::optional<BattlePassTask> task;
    int found = 0;
    // The hook returns the local task as it is at the moment of the call. The test can thus give,
    // change or withdraw the task by changing the variable, and the list follows within the wait.
    UIGridInTask::GetBPCurentTask.Replace([&] { return task; });
    play.Wait(1.5f);
    EXPECT_FALSE(WidgetRoot::Find("Tasks/BattlePass"));
    task = {.icon = "Soft3", .title = "Coins", .done = 2, .all = 5, .find = [&] { ++found; }};
    play.Wait(1.5f);
    EXPECT_GT(WidgetRoot::Find("Tasks/BattlePass")->centre.y, WidgetRoot::Find("Tasks/1_CreatePiece_PR_C4")->centre.y);
    play.Tap("Tasks/BattlePass");
    EXPECT_EQ(found, 1);
    // There is no wait between this change and the tap, so the card must call the function that
    // the task has now. Had it kept the one it was built with, found would be 2 instead of 10.
    task->find = [&] { found = 10; }; // the next one
    play.Tap("Tasks/BattlePass");
    EXPECT_EQ(found, 10);
    task.reset();
    play.Wait(1.5f);
    EXPECT_FALSE(WidgetRoot::Find("Tasks/BattlePass"));
}

// ---- The neighbour's island

TEST_F(QuestPlay, ANeighboursQuestsBelongToOneEvent) {
    const std::string island = "Level_Event_NPC_Cousin";
    const DateTime now = TimerService::UtcNow();
    LiveEvent event{.id = "event_npc_cousin",
                    .level = island,
                    .tileSet = {{"Cell_Grass", "Cell_Meadow"}},
                    .banner = "NPC_S_Dialog",
                    .when = {.start = now - 3600, .end = now + 86400}};
    LiveEvent::Set(EventTypeID::Type_NpcEvnet, event);
    play.Set("area", island);
    play.Wait(2);
    const std::string first = "Npc_Cousin_01_HitTree";
    ASSERT_EQ(play.Value("quests." + first), "0/4");
    const std::string none = MainGoalsManager::GetNpcEventGoalProgressText();
    EXPECT_EQ(none.substr(0, 2), "0/");
    Report(HitTree, "", 4);
    // Replaces the first character alone, so if none were 0/8, this would expect 1/8. It relies on
    // the count being a single digit before the slash, which was checked above.
    EXPECT_EQ(MainGoalsManager::GetNpcEventGoalProgressText(), "1" + none.substr(1));
    EXPECT_EQ(play.Value("quests.Npc_Cousin_02_OpenChest"), "0/1");
    MainGoalsManager::RefreshNpcEventGoal();
    EXPECT_EQ(MainGoalsManager::GetNpcEventGoalProgressText(), "1" + none.substr(1));
    // The id stays the same and the start alone differs, from an hour ago to a minute ago. This
    // makes it another run of the event, so the progress begins at zero again, whereas the refresh
    // before, with the event unchanged, had to keep it.
    event.when.start = now - 60;
    LiveEvent::Set(EventTypeID::Type_NpcEvnet, event);
    MainGoalsManager::RefreshNpcEventGoal();
    EXPECT_EQ(MainGoalsManager::GetNpcEventGoalProgressText(), none);
    EXPECT_EQ(play.Value("quests." + first), "0/4");
    EXPECT_FALSE(MainGoalsManager::IsNpcEventGoalFinish());
    ASSERT_TRUE(MainGoalsManager::AddFreeTask("Npc_Cousin_08_ClearFog"));
    EXPECT_EQ(MainGoalsManager::GetActiveGoals().back()->Shown().Text(), "0/1") << "no light of the garden's B5";
}

// ---- Today's tasks

struct DailyPlay : QuestPlay {
    DailyPlay() {
        play.Set("level", "7"); // before that there are none
        play.Wait(6);
    }
    static int Done() {
        int done = 0;
        for (const DailyGoals& goal : DailyGoalsManager::GetTodayGoals()) done += goal.TimesDoneSoFar;
        return done;
    }
    // Reports each goal's type with one kind of every sort, since the goals differ in what they
    // accept. Several goals may gain from one report, so the tests compare sums with each other or
    // with zero and don't expect a fixed number.
    static void ReportAll(int times) {
        for (const DailyGoals& goal : DailyGoalsManager::GetTodayGoals())
            for (const char* kind : {"A1", "PR_B5", "CH1_A", "RC_A", "MN_A1"})
                Report(goal.GoalDefinition->ObjectiveType, kind, times);
    }
    // Completes all tasks and collects each but the one for all of them, which is left ready for
    // the test to collect.
    static void DoAll() {
        ReportAll(1000);
        for (const DailyGoals& goal : DailyGoalsManager::GetTodayGoals())
            if (!goal.IsOfAll()) {
                EXPECT_TRUE(DailyGoalsManager::FinishDailyGoals(goal.GoalID, {}));
                EXPECT_FALSE(DailyGoalsManager::FinishDailyGoals(goal.GoalID, {})) << "once is enough";
            }
    }
};

TEST_F(DailyPlay, WhatIsDoneOnAnIslandCounts) {
    play.Set("area", "Level_Event_Tiger");
    play.Wait(1);
    ReportAll(1);
    EXPECT_GT(Done(), 0);
}

// Half a minute before midnight the game begins; from then on the server's clock counts by itself.
TEST_F(DailyPlay, OthersComeAtMidnightByTheServersClock) {
    constexpr int hour = 3600;
    ASSERT_EQ(DailyGoalsManager::GetTodayGoals().size(), 8u);
    ReportAll(1);
    const int done = Done();
    ASSERT_GT(done, 0);
    // Today() is the day's beginning, so this moves the clock to 30 seconds before the next one.
    // At ten o'clock, for example, it is 86400 - 30 - 36000 = 50370 seconds.
    play.MoveClock(TimerService::Today() + 24 * hour - 30 - TimerService::UtcNow());
    play.Restart();
    // The moves add up to zero, 5 - 10 + 5 hours, so the device's clock is right again at the end.
    // Three waits of 5 seconds leave about 15 until midnight, and the 17 that follow go past it.
    for (const int moved : {5 * hour, -10 * hour, 5 * hour}) { // that is the device's clock alone
        play.MoveClock(moved);
        play.Wait(5);
        EXPECT_EQ(Done(), done);
    }
    play.Wait(17);
    EXPECT_EQ(Done(), 0);
    EXPECT_EQ(DailyGoalsManager::GetDailyRefreshTime(), DateTime(2024, 5, 17));
    ReportAll(1);
    const int again = Done();
    ASSERT_GT(again, 0);
    play.Restart();
    EXPECT_EQ(Done(), again);
}

TEST_F(DailyPlay, TheBigRewardMovesOnWhenItWasCollected) {
    DoAll();
    const auto goals = DailyGoalsManager::GetTodayGoals();
    ASSERT_TRUE(goals.front().IsOfAll() && goals.front().MayCollect());
    EXPECT_EQ(DailyGoalsManager::CountToCollect(), 1);
    const int before = OnBoardOrComing("Soft4");
    play.Tap("btn_Task");
    play.Wait(1);
    play.Tap("UIPanel_DailyObjectives/btn");
    play.Wait(1);
    EXPECT_EQ(OnBoardOrComing("Soft4"), before + 1);
    EXPECT_EQ(DailyGoalsManager::CountToCollect(), 0);
    EXPECT_FALSE(UIManager::HasUI());
    play.Tap("btn_Task");
    play.Wait(1);
    EXPECT_THAT(play.Says("UIPanel_DailyObjectives/label_centre_ResetCountDown"), testing::HasSubstr(":"))
        << "until there are others";
    // The reward and the mark that it was received must both have been saved by now. If one were
    // lost, the player would get the reward twice or not at all.
    play.Kill();
    EXPECT_TRUE(DailyGoalsManager::IsTodayReceived());
    EXPECT_EQ(OnBoardOrComing("Soft4"), before + 1);
    // The index moved to 1 on the day after the collecting. On the second day it has to stay at 1,
    // because that day's reward was left alone.
    for (const int step : {1, 1}) { // nobody collects it on the second day
        play.MoveClock(86400);
        play.Restart();
        EXPECT_EQ(DailyGoalsManager::CurentPermanentIndex(), step);
    }
}

// He did them, and then slept: nothing of it is lost, the big reward neither.
TEST_F(DailyPlay, WhatIsLeftAtMidnightIsCollectedForHim) {
    ReportAll(1000);
    const int ready = DailyGoalsManager::CountToCollect();
    // More than two must be waiting, so that the collecting at midnight is tried on several tasks
    // and not just on the big one.
    ASSERT_GT(ready, 2);
    const int bags = OnBoardOrComing("Soft4");
    play.MoveClock(86400);
    play.Restart();
    play.Wait(2);
    EXPECT_EQ(DailyGoalsManager::CountToCollect(), 0);
    EXPECT_EQ(DailyGoalsManager::CurentPermanentIndex(), 1);
    EXPECT_EQ(OnBoardOrComing("Soft4"), bags + 1);
    // The second start must find that the collecting was saved, or it would hand out the bag
    // again.
    play.Restart();
    EXPECT_EQ(OnBoardOrComing("Soft4"), bags + 1);
}

// Otherwise a second tap on the button would meet another task, and lead away to it.
TEST_F(DailyPlay, ACollectedTaskKeepsItsPlaceWhileItIsLookedAt) {
    // Enough to finish a task about coins, which then stands at the front of the list and can be
    // collected.
    Report(CoinCollect, "", 1000);
    const std::string done = DailyGoalsManager::GetTodayGoals().front().GoalID;
    play.Tap("btn_Task");
    play.Wait(1);
    const std::string lowest = play.Says("UIPanel_DailyObjectives/scrollView/label_Name");
    EXPECT_TRUE(DailyGoalsManager::FinishDailyGoals(done, {}));
    play.Wait(0.1f);
    EXPECT_EQ(play.Says("UIPanel_DailyObjectives/scrollView/label_Name"), lowest);
    play.Press(Input::Key::Back);
    play.Wait(1);
    play.Tap("btn_Task");
    play.Wait(1);
    EXPECT_NE(play.Says("UIPanel_DailyObjectives/scrollView/label_Name"), lowest);
}

TEST_F(QuestPlay, ThePlatformHearsOfAchievements) {
    std::string told;
    TarvoSdkListener::OnUpdateAchievementEvent->Connect(
        [&](TarvoSdk::GoogleEventType, const std::string& id) { told += id + " "; });
    // The key is in capitals while the thing put down later is called Soft2, so the entry must be
    // found in spite of the different case.
    ArchievementDefinition::Instance().NpcData["SOFT2"] = "achievement_in_capitals";
    play.Set("BM", "28,4");
    // Level 6 is past the mark at 5 and short of the one at 10, so the first must be told and the
    // second must not.
    play.Set("level", "6");
    play.Wait(1);
    play.Set("Soft2", "26,4");
    EXPECT_THAT(told, testing::HasSubstr("achievement_in_capitals"));
    EXPECT_THAT(told, testing::HasSubstr("achievement_stone_castle"));
    EXPECT_THAT(told, testing::HasSubstr("achievement_level_5"));
    EXPECT_THAT(told, testing::Not(testing::HasSubstr("achievement_level_10")));
}
// Whatever a quest or a task asks for, he is led to it, to what becomes it, or to who sells it.
TEST_F(QuestPlay, ShowsTheWayToAllThatCanBeAskedFor) {
    play.Set("level", "12");
    play.ClosePanels();
    // Panels are closed after each search, since one that a search has opened would still be there
    // for the next. The message names the type, target and category, as a failure inside the long
    // loops could not be told apart otherwise.
    const auto leads = [&](GameActionTypeID what, const std::string& target, const std::string& category) {
        EXPECT_TRUE(QuestFinder::Find(what, target, category)) << int(what) << " " << target << category;
        play.ClosePanels();
    };
    for (const MainGoalDefinition* row : Table<MainGoalDefinition>::All())
        if (!row->IsEventNpcGoal()) leads(row->ObjectiveType, row->ObjectTargetPrefabName, "");
    for (const DailyGoalDefinition* row : Table<DailyGoalDefinition>::All())
        if (row->ObjectiveType != CompleteDaily) leads(row->ObjectiveType, "", row->ObjectTargetCategory);
    for (const char letter : {'A', 'B', 'C', 'D'}) leads(Create, std::string("SN_") + letter + "12", "");
}
TEST_F(QuestPlay, TheWayLeadsToWhatIsWantedAndStaysInSight) {
    play.Set("level", "12");
    play.Set("CH2_A", "28,5"); // there is no stone in it
    play.ClosePanels();
    int told = 0;
    // Asks for a popup right after the search, while the arrow is being shown. It must wait its
    // turn: told is still 0 after 4 seconds and 1 after 8, and the second search holds its own
    // popup back in the same way.
    const auto follow = [&](GameActionTypeID what, const char* category) {
        EXPECT_TRUE(QuestFinder::Find(what, "", category));
        Popups::Ask("greeting", [&] { ++told; });
        play.Wait(4);
    };
    follow(Match, "stone");
    for (const Ref<DrawnObject>& chest : DrawnObject::GetDefObject("CH2_A")) {
        const Ref<Component_ArrowTip> arrow = chest->Part<Component_ArrowTip>();
        EXPECT_FALSE(arrow && arrow->IsShown());
    }
    EXPECT_EQ(told, 0);
    play.Wait(4);
    EXPECT_EQ(told, 1);
    follow(CompleteOrder, "");
    EXPECT_EQ(told, 1);
}
TEST_F(QuestPlay, TheWayToMoreLandLeadsPastIslandsThatWaitForANeighbour) {
    play.Set("level", "13");
    play.ClosePanels();
    // Clears A4 to L4, twelve lands, as the loop stops before M.
    for (char land = 'A'; land < 'M'; ++land) play.Set("fog", std::string(1, land) + "4");
    play.Set("fog", "H5"); // the shore of those islands
    play.Wait(3);
    EXPECT_TRUE(QuestFinder::Find(ClearFog, "Z4", "")); // which can't be seen yet
    play.Wait(4);
    const auto away = [](const Ref<Component_FogArea>& land) {
        return (land->Position2D() - CameraManager::Position()).Length();
    };
    const auto all = Component_FogArea::All();
    // Takes the land nearest to the camera as the one that was found. The distance below 1
    // confirms that the camera really stopped there, and then that land must not belong to a
    // neighbour.
    const auto found = *std::ranges::min_element(all, {}, away);
    EXPECT_LT(away(found), 1);
    EXPECT_EQ(MainFogDefinition::GetDefinition(found->Group())->NPCName, "") << NameOf(found->Group());
}
} // namespace
