/*
 * Plays weekly events and those of neighbours through the whole game, and checks that points,
 * prizes, passes and islands outlast sudden ends, wrong clocks, late orders and changed server
 * documents. Most tests use a fixture that begins on a fixed date with an event going on. They act
 * through GamePlay with taps, set values and passing time, then read the outcome from the event
 * manager, the event records and the currencies. Changes on the server are written to the cloud
 * folder and count from a restart or from the beginning of an event, so definitions are fetched
 * anew after a restart.
 */
#include "board/Cell.h"
#include "board/DrawnObject.h"
#include "bridge/local/CloudFolder.h"
#include "definitions/BringSceneRewards.h"
#include "definitions/Currencies.h"
#include "definitions/DialogDefinition.h"
#include "definitions/EconTypes.h"
#include "definitions/GameActionHandler.h"
#include "definitions/LevelData.h"
#include "definitions/LiveEvent.h"
#include "definitions/Rewards.h"
#include "engine/Files.h"
#include "engine/RunSettings.h"
#include "events/EventHelp.h"
#include "events/EventPacks.h"
#include "events/EventTrack.h"
#include "events/QZEventManager.h"
#include "foundation/Terms.h"
#include "objects/Component_ArrowTip.h"
#include "objects/ObstacleObject.h"
#include "OnBoard.h"
#include "persistence/LevelRecord.h"
#include "persistence/Prefs.h"
#include "play/driver/GamePlay.h"
#include "purchases/Billing.h"
#include "purchases/OrderBook.h"
#include "quests/MainGoals.h"
#include "quests/MainGoalsManager.h"
#include "QuietRun.h"
#include "ui/Parts.h"
#include "ui/UIManager.h"
#include <random>

namespace {
// In hours, as StayAway takes them. Sleep, MoveClock and sums with DateTime count in seconds,
// which is why 86400 stands there.
constexpr float Day = 24;
constexpr const char* Tigers = "Level_Event_Tiger";

// A player of level 7 in April 2026, when his first event begins.
struct EventPlay : testing::Test {
    GamePlay play;
    EventPlay() {
        play.StartDevice();
        // The date has to be set before Boot, so that the first start already sees it. The level
        // is raised afterwards, and the two seconds let the event begin.
        play.BeginOn(DateTime(2026, 4, 7, 12));
        play.Boot();
        play.Set("level", "7");
        play.Wait(2);
    }
    // An empty text stands for no event, so tests can compare the result without asking for null
    // first.
    static std::string Now() {
        const QZEventDefinition* event = QZEventManager::GetCurrentEvent();
        return event ? event->id : "";
    }
    // Dereferences the current event, so it may be called only while there is one.
    static int Points() { return QZEventManager::GetEventSaveData(*QZEventManager::GetCurrentEvent()).progress; }
    static bool HasIsland(const char* level) { return PlayerDataPrefs::Instance().HasLevelData(level); }
    static int Amount(CurrencyID id) { return Currencies::GetCurrencyAmount(id); }
    // Things that are on their way home.
    static std::string Owed() {
        // Gives a text such as "CH1_TR,1 Boost_CR2,2 ", with name, comma, number and a space for
        // each item. Tests compare it as a whole or search it for a name with its number; an empty
        // text means that nothing is owed to the garden.
        std::string all;
        for (const BundleItem& item : BringSceneRewards::Instance().GetRewardsByTarget(RewardTargetType::Garden))
            all += item.PrefabName + "," + std::to_string(item.Num) + " ";
        return all;
    }
    // The ASSERT at the end leaves only this function. A test that calls it goes on after a
    // failure.
    void TravelTo(const std::string& level) {
        play.ClosePanels();
        play.Tap("btn_travel");
        play.Tap("UIPanel_Travel/" + level + "/btn_Go");
        play.Wait(3);
        ASSERT_EQ(play.Value("area"), level);
    }
    // A week later he has its ticket, and reaches its third step.
    const QZEventDefinition* PlayTheEvent() {
        play.StayAway(7 * Day);
        play.Wait(15);
        const QZEventDefinition* event = QZEventManager::GetCurrentEvent();
        if (!event) return nullptr;
        TravelTo(event->level);
        play.Set("give", "eventtoken,600");
        play.Wait(3);
        EventTrack::OnSuccessEventPayPass(*event);
        return event;
    }
    void SeeAllSteps() {
        for (int i = 0; i < 400 && (play.Wait(0.5f), i < 20 || UIManager::HasUI()); ++i)
            if (WidgetRoot::Find("UIPanel_StageComplete/label_continue")) play.Tap("UIPanel_StageComplete");
    }
};

// A minute before one begins.
void BootBeforeEvent(GamePlay& play) {
    play.StartDevice();
    play.BeginOn(DateTime(2026, 1, 8, 7, 59));
    play.Boot();
}

// Who asks before an event has begun reads when it does; from then on he sees its prizes.
TEST(AnnouncedEvent, InvitesUntilItBegins) {
    GamePlay play;
    BootBeforeEvent(play);
    play.Set("level", "9");
    play.Wait(2);
    EXPECT_FALSE(WidgetRoot::Find("item_EventNpc_main")) << "he can't go there yet";
    play.Set("level", "10");
    play.Wait(2);
    play.ClosePanels();
    play.Tap("item_EventNpc_main");
    play.Wait(1);
    ASSERT_EQ(play.Value("panels[0]"), "UIPanel_EventPreview");
    // The game was started at 7:59, so these 60 seconds lead past the beginning at 8:00. The open
    // preview has to close by itself.
    play.Wait(60);
    EXPECT_FALSE(WidgetRoot::Find("UIPanel_EventPreview"));
    play.ClosePanels();
    play.Tap("item_EventNpc_main");
    play.Wait(1);
    EXPECT_EQ(play.Value("panels[0]"), "UIPanel_EventScore_Event");
}

// In a pause he sees who is next, and the guest of talks is the same.
TEST(AnnouncedEvent, IsKnownBeforeItIsAnnounced) {
    GamePlay play;
    BootBeforeEvent(play);
    const Json dates = Json::Object{{"notice", "2026-02-01"}, {"start", "2026-02-02"}, {"end", "2026-02-09"}},
               next = Json::Object{{"event_id", "event_npc_lily"}, {"active", true}, {"dates", Json::List{dates}}};
    CloudFolder::Write("configs_npc/event_config_npc", Json::Object{{"events", Json::List{next}}});
    // The schedule in the cloud is read at the start, so what was written above counts only from
    // here.
    play.Restart();
    EXPECT_EQ(DialogDefinition::GetCurentEventNPCDialogName(), "Julie");
    for (const char* level : {"8", "10"}) {
        play.Set("level", level);
        play.Wait(15);
        play.ClosePanels();
        // The game stands in January and the notice is for 1 February. So there is a next event,
        // but no current one yet.
        EXPECT_FALSE(QZEventManager::GetCurrentNpcEvent());
        const QZEventDefinition* lily = QZEventManager::GetNextNpcEvent();
        ASSERT_TRUE(lily);
        EXPECT_EQ(lily->when.start, DateTime(2026, 2, 2));
        EXPECT_NE(DialogDefinition::GetCurentEventNPCDialogName(), "Julie");
        UIManager::OpenUIPanel("UIPanel_Travel");
        play.Wait(1);
        play.Tap("UIPanel_Travel/" + lily->level + "/btn_Go");
        play.Wait(0.5f);
        EXPECT_TRUE(WidgetRoot::Find("ScreenTip"));
        EXPECT_EQ(play.Value("area"), "Level_Home");
    }
}

// The player looks on while an island comes out of the clouds, and while it goes.
TEST(AnnouncedEvent, OpensAndClosesBeforeTheTravellersEyes) {
    GamePlay play;
    BootBeforeEvent(play);
    play.Set("level", "10");
    play.Wait(2);
    play.ClosePanels();
    // An event that is announced is the current one before it has begun. That is why its island is
    // listed here although nobody can enter it.
    const QZEventDefinition& event = *QZEventManager::GetCurrentNpcEvent();
    const std::string island = event.level, go = "UIPanel_Travel/" + island + "/btn_Go";
    play.Tap("btn_travel");
    play.Tap(go);
    play.Wait(0.5f);
    EXPECT_TRUE(WidgetRoot::Find("ScreenTip")) << "says that it isn't open yet";
    // The travel panel stays open over the beginning, and the same button that only gave a tip
    // before now has to work.
    play.Wait(60);
    EXPECT_EQ(play.Value("area"), "Level_Home");
    play.Tap(go);
    play.Wait(3);
    EXPECT_EQ(play.Value("area"), island);

    play.Set("area", "Level_Home");
    play.Wait(3);
    // Sleeps until ten seconds before the end, so that the panel is opened in time and the eleven
    // seconds below cross the end while it is open.
    play.Sleep(float(event.when.end - TimerService::UtcNow()) - 10);
    play.ClosePanels();
    play.Tap("btn_travel");
    EXPECT_TRUE(WidgetRoot::Find(go));
    play.Wait(11);
    EXPECT_FALSE(WidgetRoot::Find(go));
    EXPECT_TRUE(WidgetRoot::Find("UIPanel_Travel/Level_Home"));
}

// Who begins there is on the island before the server has told of the event.
TEST(EventIsland, FogsSayWhatTheyWaitForAlsoWhenTheEventComesLate) {
    GamePlay play("event");
    // The answers of the server are delayed, so the island is there first and the fogs have to
    // take in the event afterwards. Eight seconds leave enough time for that.
    play.Service("latency", "2");
    play.Boot();
    play.Wait(8);
    EXPECT_EQ(play.Value("fogs[0].waits for"), "0 / 1");
    // The same once more with an island that comes from the save instead of being new.
    play.Kill();
    play.Wait(8);
    EXPECT_EQ(play.Value("fogs[0].waits for"), "0 / 1");
}

TEST_F(EventPlay, ArrowsLeadToTheGreatestObstaclesOfHisFirstIsland) {
    const auto arrows = [] {
        // A palm may have no arrow at all, or one that is hidden; only those that are shown count.
        return std::ranges::count_if(DrawnObject::GetDefObject("ETO3"), [](const Ref<DrawnObject>& palm) {
            const Ref<Component_ArrowTip> arrow = palm->Part<Component_ArrowTip>();
            return arrow && arrow->IsShown();
        });
    };
    TravelTo(Tigers);
    play.ClosePanels();
    play.Wait(1);
    ASSERT_EQ(arrows(), 2);
    // The cell is noted before the palm is cleared, because afterwards the first ETO3 is another
    // one. What the palm leaves behind is tapped on this same cell later.
    const MetaCell palm = DrawnObject::GetDefObject("ETO3").front()->GetMetaCell();
    play.TapCell(palm.Anchor()->XIndex(), palm.Anchor()->YIndex());
    play.Wait(1);
    EXPECT_EQ(Component_ArrowTip::GetCountForGroup("event_highObstacle"), 2) << "so far he only knows what it costs";
    DrawnObject::GetDefObject("ETO3").front()->Part<ObstacleObject>()->Clear();
    play.Wait(1);
    EXPECT_EQ(Component_ArrowTip::GetCountForGroup("event_highObstacle"), 1);
    play.Wait(5);
    const auto isBesideFind = [&] { return Component_ArrowTip::GetCountForGroup("event_tilt"); };
    EXPECT_EQ(isBesideFind(), 1);
    play.TapCell(palm.Anchor()->XIndex(), palm.Anchor()->YIndex());
    play.Wait(2);
    EXPECT_EQ(isBesideFind(), 0) << "he has taken it";
}

TEST_F(EventPlay, ObstaclesOfAnIslandAreNotThoseOfTheGarden) {
    TravelTo(Tigers);
    play.ClosePanels();
    int cleared = 0;
    GameActionHandler::OnAction->Connect([&](const GameAction& action) {
        if (action.type == GameActionTypeID::KillTree) ++cleared;
    });
    DrawnObject::GetDefObject("ETO3").front()->DestroyDrawnObject(DeathReasonID::Clear);
    play.Wait(1);
    EXPECT_EQ(cleared, 0);
}

TEST_F(EventPlay, PointsCountAsTheyArrive) {
    const auto bar = [] {
        return WidgetRoot::Find("item_EventLevel")->widget->GetObject().GetInChildren<ProgressBar>()->caption.text;
    };
    TravelTo(Tigers);
    play.ClosePanels();
    const std::string before = bar();
    EXPECT_TRUE(before.starts_with("0 / ")) << before;
    play.Set("give", "eventtoken,5");
    // After five frames the tokens are still on their way, so the bar must read as before. Four
    // seconds later they have arrived and it shows 5.
    play.Frames(5);
    EXPECT_EQ(bar(), before);
    play.Wait(4);
    EXPECT_TRUE(bar().starts_with("5 / ")) << bar();
}

// What its things let out a second after they were made isn't lost when he is faster.
TEST_F(EventPlay, WhatAThingLetsOutComesBeforeItMergesOn) {
    play.Set("event", "event_panda");
    play.Set("area", "Level_Event_Panda");
    play.Wait(2);
    for (const char* cell : {"6,8", "6,9"}) play.Set("EPA5", cell);
    // The two EPA5 above wait for a third. These three EPA4 become one EPA5 on 8,9 when the last
    // is dragged there from 10,8.
    for (const char* cell : {"8,9", "8,10", "10,8"}) play.Set("EPA4", cell);
    play.Wait(3);
    // Counted three seconds after the first two EPA5 were put down, so that what they let out is
    // in the number already and the differences below come from later things.
    const int guests = OnBoard("EP3"), more = OnBoard("EP4");
    play.DragCell(10, 8, 8, 9);
    play.Wait(0.5f);
    ASSERT_EQ(play.At(8, 9), "EPA5");
    EXPECT_EQ(OnBoard("EP3"), guests);
    // The restart falls between the merge and the moment when the new thing lets something out, so
    // what is still to come has to be in the save.
    play.Restart();
    play.Wait(1);
    play.ClosePanels();
    play.TapCell(8, 9);
    play.Wait(1);
    EXPECT_EQ(OnBoard("EP3"), guests + 2) << "saved with it";
    ThingOn(8, 9).DestroyDrawnObject(DeathReasonID::Clear);
    play.Set("EPA5", "8,9");
    play.Wait(0.2f);
    // The EPA5 on 8,9 is only 0.2 seconds old when it joins the two on 6,8 and 6,9 to make one
    // EPA6. Its two EP3 must come all the same: 2 from before and 2 now make the 4 below.
    play.DragCell(8, 9, 6, 9);
    play.Wait(3);
    EXPECT_EQ(OnBoard("EPA6"), 1);
    EXPECT_EQ(OnBoard("EP3"), guests + 4);
    EXPECT_EQ(OnBoard("EP4"), more + 2);
}

TEST_F(EventPlay, EachPrizeComesOnceWhateverHappens) {
    ASSERT_EQ(Now(), "event_tiger");
    const int coins = Amount(CurrencyID::Emblems), gems = Amount(CurrencyID::Premium);
    TravelTo(Tigers);
    EXPECT_EQ(Amount(CurrencyID::EventEnergy), 75);
    play.Set("give", "eventtoken,7200");
    play.Wait(3);
    play.Kill(); // the gifts of ten steps are told one by one
    EXPECT_EQ(play.Value("area"), Tigers);
    EXPECT_EQ(Points(), 7200);
    play.Set("area", "Level_Home");
    play.Wait(5);
    // The game ended before all gifts were told. The energy that was still to be shown, 220 on top
    // of the 75 from the beginning, has to be there after the next start.
    EXPECT_EQ(Amount(CurrencyID::EventEnergy), 75 + 220) << "what he had not seen yet";
    EXPECT_EQ(Amount(CurrencyID::Premium), gems + 10);

    // His first golden ticket is free. One tap takes all.
    play.ClosePanels();
    play.Tap("item_EventLevel_main");
    play.Wait(1);
    play.Tap("UIPanel_EventScore_Event/last/pass");
    play.Wait(1);
    EXPECT_TRUE(UIManager::GetUIByPrefabName("UIPanel_ChestTip")) << "what the ticket would open";
    UIManager::CloseUIPanel("UIPanel_ChestTip");
    play.Wait(1);
    EXPECT_TRUE(UIManager::GetUIByPrefabName("TicketPanel"));
    UIManager::CloseUIPanel("TicketPanel");
    play.Wait(1);
    play.Tap("UIPanel_EventScore_Event/btn_buy");
    const RewardTrack& track = QZEventManager::TrackOf(*QZEventManager::GetCurrentEvent());
    EXPECT_TRUE(track.hasPass);
    // With the pass both sides of the ten steps are open, which makes 20 prizes, and none has been
    // taken by hand yet.
    EXPECT_EQ(EventTrack::CountReady(*QZEventManager::GetCurrentEvent()), 20);
    // The first round takes everything, and the other two must add nothing. The first 10 gems of
    // the sum came with the steps before the pass was there; the other 50 are taken here.
    for (int i = 0; i < 3; ++i) {
        EventTrack::ReceiveAllEvent(*QZEventManager::GetCurrentEvent());
        EXPECT_EQ(Amount(CurrencyID::Emblems), coins + 60 + 150);
        EXPECT_EQ(Amount(CurrencyID::Premium), gems + 10 + 5 + 10 + 5 + 10 + 20);
        EXPECT_EQ(EventTrack::CountReady(*QZEventManager::GetCurrentEvent()), 0);
        // Moves the clock 20 days ahead, then 40 back, then 20 ahead, so it is right again after
        // the third round. The kill follows at once, so that each new start meets the changed
        // clock.
        i == 1 ? play.MoveClock(-40 * 86400.) : play.MoveClock(20 * 86400.);
        play.Kill();
        play.Wait(3);
        ASSERT_EQ(Now(), "event_tiger") << "the device's clock is nobody's business";
    }
}

TEST_F(EventPlay, PointsOfNoEventAreExplainedToo) {
    EventHelp::Open();
    play.Wait(1);
    EXPECT_EQ(play.Says("UIPanel_Tip_Tiger/label_title"), Say("window.navigation.help.popup.title"));
    EXPECT_TRUE(WidgetRoot::Find("UIPanel_Tip_Tiger/steps"));
}

TEST_F(EventPlay, ANeighbourMayInviteThisPlayerAlone) {
    QZEventManager::Instance().RequestFirstNpcEvent();
    const auto goesOn = [] {
        const QZEventDefinition* event = QZEventManager::GetCurrentNpcEvent();
        return event && event->id == "event_npc_cousin" && event->IsLive();
    };
    ASSERT_TRUE(goesOn());
    const DateTime end = QZEventManager::GetCurrentNpcEvent()->when.end;
    play.Set("level", "10");
    // The second look is 60 hours after the first invitation, 10 and 50 together. The end must
    // still be the one he was given then, give or take a second.
    for (const float hours : {10.f, 50.f}) { // first while she invites everybody, too
        play.StayAway(hours);
        play.Wait(15);
        EXPECT_TRUE(goesOn());
        EXPECT_LT(std::abs(QZEventManager::GetCurrentNpcEvent()->when.end - end), 1);
    }
}

// He plays, takes prizes and travels, the game ends at any moment, and the clock is set: at the end he has all of them,
// and none twice.
TEST_F(EventPlay, NothingIsLostOrComesTwiceOverManyEnds) {
    const int coins = Amount(CurrencyID::Emblems), gems = Amount(CurrencyID::Premium);
    // A fixed seed gives the same course of play each time, so a failure can be repeated.
    // chance(n) gives 0 to n - 1, and n must not be 0.
    std::mt19937 random(7);
    const auto chance = [&](int of) { return int(random() % unsigned(of)); };
    // Plays 25 rounds with random gifts, then goes on until the last step is reached. From round
    // 25 on each gift is 7200 points, followed by three more seconds in which they can arrive
    // before a kill.
    for (int i = 0; i < 25 || Points() < 7200; ++i) {
        ASSERT_EQ(Now(), "event_tiger");
        const QZEventDefinition& event = *QZEventManager::GetCurrentEvent();
        play.Set("give", "eventtoken," + std::to_string(i < 25 ? chance(700) : 7200));
        if (chance(3) == 0) EventTrack::ReceiveAllEvent(event);
        if (i == 10) EventTrack::OnSuccessEventPayPass(event);
        if (chance(3) == 0) play.Set("area", chance(2) ? Tigers : "Level_Home");
        play.Wait(float(chance(40)) / 10);
        if (i >= 25) play.Wait(3);
        // Moves the device's clock by -40 to +39 days. The moves add up, so it may end far from
        // the right time.
        if (chance(4) == 0) play.MoveClock(chance(80) * 86400. - 40 * 86400.);
        if (chance(2)) play.Kill();
    }
    // Makes sure that the golden side counts in the sums below, whatever became of the pass from
    // round 10.
    if (!QZEventManager::GetEventSaveData(*QZEventManager::GetCurrentEvent()).track.hasPass)
        EventTrack::OnSuccessEventPayPass(*QZEventManager::GetCurrentEvent());
    play.Set("area", Tigers); // where the gifts of the steps are
    play.Wait(3);
    // Three days and an hour lead past the end of the event. Prizes that were never taken by hand
    // have to come by themselves then, so the sums are those of a player who took everything.
    play.StayAway(3 * Day + 1);
    play.Wait(5);
    EXPECT_EQ(Amount(CurrencyID::Emblems), coins + 60 + 150);
    EXPECT_EQ(Amount(CurrencyID::Premium), gems + 10 + 5 + 10 + 5 + 10 + 20);
}

TEST_F(EventPlay, WhatIsLeftComesHomeWhenItIsOver) {
    TravelTo(Tigers);
    play.Set("give", "eventtoken,650");
    play.Wait(3);
    const int coins = Amount(CurrencyID::Emblems);
    const QZEventDefinition& last = *QZEventManager::GetCurrentEvent();
    EXPECT_EQ(last.GetEventProgress(650)->level, 4);
    play.StayAway(3 * Day + 1);
    play.Wait(3);
    EXPECT_EQ(play.Value("area"), "Level_Home");
    EXPECT_EQ(Amount(CurrencyID::Emblems), coins + 60);
    // The chest may stand in the garden already or still be owed, so either counts.
    const auto brought = [&] { return DrawnObject::GetDefObject("CH1_TR").size() + (Owed() == "" ? 0 : 1); };
    EXPECT_GT(brought(), 0u);
    const std::string owed = Owed();
    // Each start could settle the ended event again. Neither the coins nor what is owed may grow.
    for (int i = 0; i < 2; ++i) {
        play.Kill();
        play.Wait(3);
        EXPECT_EQ(Amount(CurrencyID::Emblems), coins + 60) << "once";
        EXPECT_EQ(Owed(), owed);
    }

    // The week's event began without him: he joins in when its next chance comes.
    const auto isOn = [] { return QZEventManager::GetCurrentEvent() && QZEventManager::GetCurrentEvent()->IsLive(); };
    // Asks for a live event, since an announced one is current before it begins. It looks at most
    // 14 times, six hours apart, which covers three and a half days.
    for (int hours = 0; !isOn() && hours < 84; hours += 6) {
        play.StayAway(6);
        play.Wait(3);
    }
    ASSERT_NE(Now(), "");
    EXPECT_EQ(Points(), 0);
    // Only the ticket of his first event was free.
    EXPECT_EQ(QZEventManager::GetCurrentEvent()->goldPrice, 450);
    EXPECT_FALSE(QZEventManager::IsFirstTime());
    const std::string first = Now();
    play.Set("give", "eventtoken,60");
    play.StayAway(24);
    play.Wait(2);
    // Another event may have begun during these 24 hours. The points belong to the first one, so
    // they are compared only while it is still on.
    if (Now() == first) {
        EXPECT_EQ(Points(), 60);
    }
}

// This device slept through a turn that the garden has seen on another one.
TEST_F(EventPlay, AnOldTurnThatADeviceRemembersEndsNothing) {
    TravelTo(Tigers);
    ASSERT_TRUE(DrawnObject::CreateInFreeCell("Hard1", {}));
    play.Set("area", "Level_Home");
    play.Wait(2);
    // Counts in the saved level and not on the board, because the player is at home and the island
    // isn't loaded. An island that can't be loaded counts as 0.
    const auto money = [] {
        SaveData_Level island;
        return LoadCustomStream(island, Tigers)
                   ? std::ranges::count(island.drawnObjects, "Hard1", &SaveData_DrawnObject::prefabName)
                   : 0;
    };
    const auto before = money();
    // Without this the last comparison could be 0 with 0 and prove nothing.
    ASSERT_GT(before, 0);
    LocalCachePrefs& device = LocalCachePrefs::Instance();
    Json kept = device.GetCustomObject("event_now");
    // Moves all three moments back by 21 days, so a start on 28 April becomes one on 7 April. The
    // device then remembers a turn of the same event that is long over, while the save belongs to
    // the present one.
    for (const char* moment : {"notice", "start", "end"})
        kept.Set(moment, (*DateTime::Parse(kept.GetString(moment)) - 21 * 86400.).ToString());
    kept.Set("id", "event_tiger");
    device.SetCustomObject("event_now", kept);
    play.Restart();
    play.Wait(2);
    EXPECT_EQ(money(), before);
}

TEST_F(EventPlay, EndsUnderThePlayersFeetWithAWord) {
    TravelTo(Tigers);
    // A mark on the island. It has to be gone when the next turn of the same event is entered
    // below.
    play.Set("put", "ET5 9,9");
    const DateTime end = QZEventManager::GetCurrentEvent()->when.end;
    // 0.005 hours are 18 seconds, so he is back just before the end and the 30 seconds below cross
    // it while he stands on the island.
    play.StayAway(float((end - TimerService::UtcNow()) / 3600) - 0.005f);
    EXPECT_EQ(play.Value("area"), Tigers);
    play.Wait(30);
    EXPECT_EQ(play.Value("panels[0]"), "UIPanel_EasyPopup");
    play.Tap("UIPanel_EasyPopup/btn");
    play.Wait(5);
    EXPECT_EQ(play.Value("area"), "Level_Home");
    EXPECT_FALSE(LiveEvent::IsOnIn(Tigers));

    play.Set("event", "event_tiger");
    play.Wait(2);
    TravelTo(Tigers);
    EXPECT_TRUE(DrawnObject::GetDefObject("ET5").empty()) << "the next turn begins anew";
}

// Without a network, and after a start of the device, nobody knows the time better than its clock.
TEST_F(EventPlay, AWrongClockThatIsPutRightCostsNoIsland) {
    play.Service("offline", "true");
    double wrong = 0;
    const auto setClock = [&](double days) {
        // days is the distance from the right time, not from the last setting. exchange gives back
        // the old distance, so the calls with 4, 0, -2 and 0 move the clock by 4, -4, -2 and 2
        // days.
        play.MoveClock((days - std::exchange(wrong, days)) * 86400);
        play.StartDevice();
        play.Kill();
        play.Wait(3);
        play.ClosePanels();
    };
    TravelTo(Tigers);
    play.Set("put", "ET5 9,9");
    play.Set("give", "eventtoken,7");
    play.Wait(3);
    play.Set("area", "Level_Home");
    // Four days ahead the event would be over, and two days back it would not have begun. Neither
    // may settle it or take its island, as the clock is put right each time.
    for (const double days : {4., 0., -2., 0.}) setClock(days);
    ASSERT_EQ(Now(), "event_tiger");
    EXPECT_EQ(Points(), 7);
    TravelTo(Tigers);
    EXPECT_FALSE(DrawnObject::GetDefObject("ET5").empty());
}

// The same, but it was wrong already when his first event began.
TEST(FirstEvent, GoesOnWhenTheClockThatBeganItIsPutRight) {
    GamePlay play;
    play.StartDevice();
    play.Boot();
    play.Service("offline", "true");
    play.MoveClock(3 * 86400.);
    play.StartDevice();
    play.Kill();
    // The level comes after the clock was moved, so his first event takes its dates from the wrong
    // time. Put right, the clock stands about three days before the beginning of that event.
    play.Set("level", "7");
    play.Wait(2);
    play.Set("give", "eventtoken,7");
    play.Wait(3);
    const auto points = [] { return QZEventManager::GetEventSaveData(*QZEventManager::GetCurrentEvent()).progress; };
    ASSERT_EQ(points(), 7);
    play.MoveClock(-3 * 86400.);
    play.StartDevice();
    play.Kill();
    play.Wait(3);
    ASSERT_TRUE(QZEventManager::GetCurrentEvent());
    EXPECT_EQ(points(), 7);
}

TEST_F(EventPlay, ANeighboursPrizesComeHomeToo) {
    // A trunk that is owed counts like one that stands in the garden, so the number doesn't change
    // when it is delivered.
    const auto trunks = [] {
        int count = int(DrawnObject::GetDefObject("CH_NPC").size());
        for (const BundleItem& item : BringSceneRewards::Instance().GetRewardsByTarget(RewardTargetType::Garden))
            if (item.PrefabName == "CH_NPC") count += item.Num;
        return count;
    };
    play.Set("level", "10");
    // The event ends once while he is away and once while he is on the island. Both ways must
    // bring the same: one trunk and ten gems.
    for (const bool isThere : {false, true}) {
        play.Set("event", "event_npc_lily");
        play.Wait(3);
        const QZEventDefinition* event = QZEventManager::GetCurrentNpcEvent();
        ASSERT_TRUE(event);
        const std::string island = event->level;
        const double left = event->when.end - TimerService::UtcNow();
        if (isThere) TravelTo(island);
        play.Set("give", "eventtokennpc,1000");
        play.ClosePanels();
        const int before = trunks(), gems = Amount(CurrencyID::Premium);
        if (isThere) {
            play.Sleep(left);
            play.Wait(10);
            play.Tap("UIPanel_EasyPopup/btn");
            play.Wait(5);
        }
        for (int i = 0; i < 3; ++i) {
            // If he was at home, the first of these absences passes the end by an hour. The later
            // ones, and all three after a stay on the island, only show that nothing comes again.
            play.StayAway(isThere ? 1 : float(left / 3600) + 1);
            play.Wait(3);
            EXPECT_EQ(play.Value("area"), "Level_Home");
            EXPECT_EQ(trunks(), before + 1) << "once";
            EXPECT_EQ(Amount(CurrencyID::Premium), gems + 10);
        }
    }
}

// Energy for an island comes once a day, for two hours. His first event ends soon after midnight.
TEST(FirstEvent, OffersItsEnergyOnceADay) {
    GamePlay play;
    play.StartDevice();
    play.BeginOn(DateTime(2026, 4, 7, 0, 30));
    play.Boot();
    play.Set("level", "7");
    play.Wait(2);
    const auto event = [] { return QZEventManager::GetCurrentEvent(); };
    const auto isOffered = [&] { return EventPacks::IsOffered(*event(), EventPacks::Second); };
    const auto comes = [&] { return EventPacks::TryOpenEventPack2(*event()); };
    constexpr double hour = 3600;
    *Game::NoPurchaseModeOn = true;
    EXPECT_FALSE(comes()) << "nobody could buy it";
    *Game::NoPurchaseModeOn = false;
    EXPECT_TRUE(comes());
    // The offer still stands, as the next line shows, but it isn't opened a second time on the
    // same day.
    EXPECT_FALSE(comes());
    EXPECT_TRUE(isOffered());
    Billing::TryMakePurchase(event()->packs[EventPacks::Second].product);
    play.Wait(3);
    play.Restart();
    EXPECT_FALSE(isOffered()) << "he has it";
    play.Sleep(24 * hour);
    EXPECT_TRUE(comes());
    // Three hours are longer than the two that an offer lasts, and it is still the same day for
    // the next one.
    play.Sleep(3 * hour);
    EXPECT_FALSE(isOffered());
    EXPECT_FALSE(comes());
    // Wakes 18 minutes before the end. Midnight has passed by then, so it is a new day and the
    // offer comes once more, though the event has less time left than an offer usually lasts.
    play.Sleep(event()->when.end - TimerService::UtcNow() - 0.3 * hour);
    EXPECT_TRUE(comes());
    EXPECT_FALSE(comes()) << "that the event ends doesn't make it another day";
}

// What flies to the island's counter then is nothing that he has done.
TEST_F(EventPlay, ANeighboursSiteAsksToBeBuiltAlsoAfterAMergeOfFive) {
    play.Set("level", "10");
    play.Set("event", "event_npc_lily");
    play.Wait(3);
    TravelTo("Level_Event_NPC_Lily");
    play.ClosePanels();
    // Four of them form a square and the fifth lies apart on 10,6. Dragging it onto 14,4 merges
    // all five in one move.
    for (const char* cell : {"14,4", "14,5", "15,4", "15,5", "10,6"}) play.Set("EN3_A2", cell);
    play.Wait(1);
    play.DragCell(10, 6, 14, 4);
    play.Wait(4);
    EXPECT_TRUE(WidgetRoot::Find("WorldUI_BuildDelayModal"));
}

// It ends while he looks at its prizes: no gems are spent on a ticket that brings nothing any more.
TEST_F(EventPlay, NothingIsSoldOnceItIsOver) {
    play.Set("level", "10");
    play.Set("Gems", "2000");
    for (const bool isThere : {false, true}) {
        play.Set("event", "event_npc_lily");
        play.Wait(3);
        const QZEventDefinition* event = QZEventManager::GetCurrentNpcEvent();
        ASSERT_TRUE(event);
        if (isThere) TravelTo(event->level);
        play.ClosePanels();
        ASSERT_TRUE(EventTrack::Open(*event));
        play.Wait(1);
        play.Tap("UIPanel_EventScore_Event/btn_Question");
        play.Wait(1);
        EXPECT_EQ(play.Value("panels[0]"), "TicketPanel");
        // Both panels are open when the end passes. Only one frame runs before the tap, which is
        // the moment when the button may still be there; the panel may also have closed already,
        // hence the question before the tap.
        play.Sleep(event->when.end - TimerService::UtcNow() + 1);
        play.Frames(1);
        if (WidgetRoot::Find("TicketPanel/btn_Buy")) play.Tap("TicketPanel/btn_Buy");
        play.Wait(3);
        EXPECT_EQ(Amount(CurrencyID::Premium), 2000) << isThere;
        // Looks for the record by its id, because the event manager need not name an ended event
        // as the current one.
        EXPECT_FALSE(EventRecords::Find(event->id)->track.hasPass);
        for (const char* panel : {"TicketPanel", "UIPanel_EventScore_Event"}) EXPECT_FALSE(WidgetRoot::Find(panel));
    }
}

// What he has found there or paid for is his when it is over while he is away: money and jokers that lay there, what
// still waited for a balloon as far as home knows it, and gems for a pack whose order comes late. The next one takes no
// energy away.
TEST_F(EventPlay, LeavesNothingOfWorthOnItsIsland) {
    TravelTo(Tigers);
    for (const char* thing : {"Hard4", "Boost_CR2", "Boost_CR2"}) ASSERT_TRUE(DrawnObject::CreateInFreeCell(thing, {}));
    play.Set("EventEnergy", "325");
    for (const char* thing : {"CH_NPC", "ETB2"}) Rewards::Owe({thing, 1, RewardTargetType::Level});
    // A copy, since the definition belongs to an event that is over when the order arrives.
    const PremiumCurrencyPackDefinition pack = QZEventManager::GetCurrentEvent()->packs[EventPacks::First].product;
    play.Service("payments", "hold");
    Billing::TryMakePurchase(pack);
    play.Wait(2);
    // Read after the money was laid out and the order was held back, so neither is in this number
    // yet.
    const int before = Amount(CurrencyID::Premium);
    play.StayAway(14 * Day);
    for (int i = 0; i < 5; ++i) {
        play.Wait(4);
        play.ClosePanels();
    }
    EXPECT_EQ(play.Value("area"), "Level_Home");
    ASSERT_NE(Now(), "event_tiger");
    constexpr int piece = 14;
    EXPECT_EQ(Amount(CurrencyID::Premium),
              before + piece + PremiumCurrencyPackDefinition::GetPackByPayID(pack.PayID())->NumberOfGems);
    // The next event may add its own energy, but must not set the amount back to what a beginner
    // gets.
    EXPECT_GE(Amount(CurrencyID::EventEnergy), 325);
    EXPECT_TRUE(BringSceneRewards::Instance().GetRewardsByTarget(RewardTargetType::Level).empty());
    // One trunk in all, either in the garden or still owed. The ETB2 that waited beside it is not
    // brought home, and the two jokers are owed as one item with the number 2.
    EXPECT_EQ(DrawnObject::GetDefObject("CH_NPC").size() + (Owed().find("CH_NPC") != std::string::npos), 1u);
    EXPECT_EQ(Owed().find("ETB2"), std::string::npos);
    EXPECT_NE(Owed().find("Boost_CR2,2"), std::string::npos) << Owed();
}

// A store's order may come late: for the pass of an event that is over he gets the gems of its product.
TEST_F(EventPlay, APassForMoneyBelongsToItsEvent) {
    play.StayAway(4 * Day);
    Json document = Files::ReadJson(RunSettings::Instance().content / "cloud/configs_event/event_panda.json");
    // A price of 0 in gems together with a payID makes the pass one for money, so the button below
    // shows the price of the store.
    document.Set("gold_price", 0);
    document.Set("payID", "201");
    CloudFolder::Write("configs_event/event_panda", document);
    const auto begin = [&](const char* event) {
        play.Set("event", event);
        play.Wait(3);
        ASSERT_EQ(Now(), event);
        play.ClosePanels();
        EventTrack::Open(*QZEventManager::GetCurrentEvent());
        play.Wait(1);
    };
    const auto hasPass = [] { return EventRecords::Find("event_panda")->track.hasPass; };
    begin("event_panda");
    EXPECT_EQ(play.Says("UIPanel_EventScore_Event/btn_buy"), "$1.99");
    // Held back before the tap, so that the order is still open when the next event takes the
    // place of this one.
    play.Service("payments", "hold");
    const int gems = Amount(CurrencyID::Premium);
    play.Tap("UIPanel_EventScore_Event/btn_buy");
    play.Wait(2);
    EXPECT_FALSE(hasPass());
    begin("event_unicorn");
    const Silence silence;
    play.Restart();
    play.Wait(3);
    EXPECT_FALSE(hasPass());
    EXPECT_EQ(OrderBook::Instance().Orders().size(), 1u);
    // The order is booked once and brings gems, while the record of the ended event stays without
    // a pass.
    EXPECT_EQ(Amount(CurrencyID::Premium), gems + 105);
    GameRun::Current().errors.Clear();
}

// It counts from the next start of the game, and costs him nothing that he has begun, paid or won.
TEST_F(EventPlay, TheServerMayChangeWhatGoesOn) {
    const QZEventDefinition* event = PlayTheEvent();
    ASSERT_TRUE(event);
    const std::string id = event->id, island = event->level;
    const DateTime start = event->when.start, end = event->when.end;
    // Takes the free prize of the first step under the old document. It has to count as taken
    // under the new one as well.
    QZEventManager::TrackOf(*event).Take(0, RewardTrack::Free, Points(), EnumEconEarnType::REWARDED);
    const std::string ground = event->tileSet.at("Cell_Grass");

    const Json before = Files::ReadJson(RunSettings::Instance().content / ("cloud/configs_event/" + id + ".json"));
    Json document = before;
    document.Set("gold_price", 77);
    document.Set("tile_set", Json::Object{{"Cell_Grass", "Cell_Sand"}});
    // The new document has only two steps, at 100 and at 5000 points. The player has 600 points
    // and has reached the third of the old steps, so he is lifted to 5000, where both new ones are
    // done.
    document.Set("rewards", Json::List{{Json::Object{{"point", 100}, {"free_item", "coins,1"}, {"item", "gems,1"}},
                                        Json::Object{{"point", 5000}, {"free_item", "coins,2"}, {"item", "gems,2"}}}});
    CloudFolder::Write("configs_event/" + id, document);
    const auto schedule = [&](DateTime from, DateTime until) {
        const Json dates = Json::Object{
            {"notice", (start - 86400.).ToString()}, {"start", from.ToString()}, {"end", until.ToString()}};
        const Json row = Json::Object{{"event_id", id}, {"active", true}, {"dates", Json::List{dates}}};
        CloudFolder::Write("configs_event/event_config_v3", Json::Object{{"events", Json::List{row}}});
    };
    // Moves the beginning by an hour and the end by two days. Only the new end may be taken over.
    schedule(start + 3600., end + 2 * 86400.);
    play.Wait(700);
    EXPECT_EQ(QZEventManager::GetCurrentEvent()->when.end, end) << "not while he plays";
    const int gems = Amount(CurrencyID::Premium);
    play.Service("latency", "3"); // he is on the island before the server has answered
    play.Restart();
    play.Wait(25);
    event = QZEventManager::GetCurrentEvent();
    ASSERT_EQ(Now(), id);
    EXPECT_EQ(play.Value("area"), island);
    EXPECT_EQ(event->when.end, end + 2 * 86400.);
    EXPECT_EQ(event->when.start, start) << "quests and purchases know the turn by it";
    EXPECT_EQ(event->goldPrice, 77);
    // The ground under a player stays as it was while he is on the island. It changes when he has
    // gone home, as is checked further down.
    EXPECT_EQ(event->tileSet.at("Cell_Grass"), ground) << "he stands on it";
    const SaveData_Event& record = QZEventManager::GetEventSaveData(*event);
    EXPECT_TRUE(record.track.hasPass);
    EXPECT_TRUE(record.track.IsTaken(0, RewardTrack::Free));
    EXPECT_EQ(Points(), 5000) << "two steps were done, and are";
    EXPECT_GT(Amount(CurrencyID::Premium), gems) << "the third has gone, and was his";
    play.Set("area", "Level_Home");
    play.Wait(15);
    EXPECT_EQ(event->tileSet.at("Cell_Grass"), "Cell_Sand");

    // Nor is he sent away from what he has begun, and without a network it goes on as it is.
    schedule(TimerService::UtcNow() + 86400., end + 3 * 86400.);
    play.Restart();
    play.Wait(15);
    play.Service("offline", "true");
    play.Restart();
    play.Wait(5);
    ASSERT_EQ(Now(), id);
    EXPECT_TRUE(QZEventManager::GetCurrentEvent()->IsLive());
    EXPECT_EQ(QZEventManager::GetCurrentEvent()->when.end, end + 3 * 86400.);
    EXPECT_EQ(Points(), 5000);
}

// A neighbour's quests, his land and what was paid go on, also where the player wasn't when it changed.
TEST_F(EventPlay, TheServerMayChangeWhatANeighbourHasBegun) {
    play.Set("level", "10");
    play.StayAway(10 * Day);
    play.Wait(15);
    const QZEventDefinition* event = QZEventManager::GetCurrentNpcEvent();
    ASSERT_TRUE(event && event->IsLive() && event->land && !event->obstacles.empty());
    // Names and dates are copied here, because the event is fetched anew after the restart.
    const std::string id = event->id, island = event->level, obstacle = event->obstacles.begin()->first;
    const DateTime start = event->when.start, end = event->when.end;
    TravelTo(island);
    play.ClosePanels();
    ASSERT_FALSE(MainGoalsManager::GetActiveGoals().empty());
    // Skipping one quest gives a progress that can be told from an untouched one, so that a reset
    // would show.
    MainGoalsManager::Skip(*MainGoalsManager::GetActiveGoals().front());
    play.Wait(2);
    QZEventManager::GetEventSaveData(*event).payland = true;
    EventTrack::OnSuccessEventPayPass(*event);
    play.Set("give", "eventtokennpc,200");
    play.Wait(2);
    const auto quests = MainGoalsManager::NpcProgress();
    EXPECT_EQ(quests.first, 1);
    const int points = QZEventManager::GetEventSaveData(*event).progress;
    const PremiumCurrencyPackDefinition pack = event->packs[EventPacks::First].product;
    play.Service("payments", "hold");
    Billing::TryMakePurchase(pack);
    play.Wait(2);

    Json document = Files::ReadJson(RunSettings::Instance().content / ("cloud/configs_npc/" + id + ".json"));
    document.Set("gold_price", 77);
    // The first obstacle now holds a single thing, so a number of 1 shows that the new document is
    // in use. It is expected only after he has left the island and come back.
    document.Set("task_ob",
                 Json::List{{Json::Object{{"obid", obstacle}, {"prefab", Json::List{{Json("EN3_SB4,1")}}}}}});
    // The pack gets another number and loses its items while an order for the old one is open.
    // That order still has to bring the 250 energy he paid for.
    document.Set("event_pack", Json::Object{{"payID", "19"}, {"title", "x"}, {"items", Json::List{}}});
    CloudFolder::Write("configs_npc/" + id, document);
    const Json dates = Json::Object{{"notice", (start - 86400.).ToString()},
                                    {"start", (start - 7200.).ToString()},
                                    {"end", (end + 86400.).ToString()}};
    const Json row = Json::Object{{"event_id", id}, {"active", true}, {"dates", Json::List{dates}}};
    CloudFolder::Write("configs_npc/event_config_npc", Json::Object{{"events", Json::List{row}}});
    const int energy = Amount(CurrencyID::NpcEventEnergy);
    play.Service("latency", "3");
    play.Restart();
    play.Wait(20);
    event = QZEventManager::GetCurrentNpcEvent();
    ASSERT_TRUE(event && event->id == id);
    EXPECT_EQ(play.Value("area"), island);
    EXPECT_EQ(event->when.end, end + 86400.);
    EXPECT_EQ(event->goldPrice, 77);
    EXPECT_NE(event->obstacles.at(obstacle).front().num, 1) << "not before he comes again";
    EXPECT_EQ(MainGoalsManager::NpcProgress(), quests);
    const SaveData_Event& record = QZEventManager::GetEventSaveData(*event);
    EXPECT_TRUE(record.payland && record.track.hasPass);
    EXPECT_EQ(record.progress, points);
    EXPECT_GE(Amount(CurrencyID::NpcEventEnergy), energy + 250) << "paid under the number it had then";
    play.Set("area", "Level_Home");
    play.Wait(3);
    play.ClosePanels();
    TravelTo(island);
    EXPECT_EQ(event->obstacles.at(obstacle).front().num, 1);
    EXPECT_EQ(MainGoalsManager::NpcProgress(), quests);
}

// What this device knows of the schedule is of yesterday then.
TEST_F(EventPlay, GoesOnForWhoComesBackWhenItWasMadeLonger) {
    const QZEventDefinition* event = PlayTheEvent();
    ASSERT_TRUE(event);
    const std::string id = event->id, island = event->level;
    const DateTime start = event->when.start, end = event->when.end;
    play.Set("area", "Level_Home");
    const auto endsAt = [&](DateTime until) {
        const Json dates = Json::Object{{"start", start.ToString()}, {"end", until.ToString()}};
        const Json row = Json::Object{{"event_id", id}, {"active", true}, {"dates", Json::List{dates}}};
        CloudFolder::Write("configs_event/event_config_v3", Json::Object{{"events", Json::List{row}}});
    };
    // Written while he is at home and before any restart, so the game that goes to sleep knows
    // only the old end.
    endsAt(end + 2 * 86400.);
    // He comes back five hours after the old end, but well before the new one. The game must not
    // settle the event by the dates it remembers.
    play.StayAway(float((end - TimerService::UtcNow()) / 3600) + 5);
    play.Wait(15);
    ASSERT_EQ(Now(), id);
    EXPECT_TRUE(QZEventManager::GetCurrentEvent()->IsLive());
    EXPECT_EQ(Points(), 600);
    EXPECT_TRUE(EventRecords::Find(id)->track.hasPass && HasIsland(island.c_str()));
    const std::string owed = Owed();

    const DateTime soon = TimerService::UtcNow() + 3600.;
    // Now the event is cut short to one hour from now. He reads that at the restart, and 3700
    // seconds lead 100 seconds past the end.
    endsAt(soon);
    play.Restart();
    play.Wait(15);
    ASSERT_EQ(Now(), id);
    EXPECT_LT(std::abs(QZEventManager::GetCurrentEvent()->when.end - soon), 1);
    play.Sleep(3700);
    play.Wait(15);
    EXPECT_EQ(Now(), "");
    EXPECT_EQ(Owed(), owed) << "he had all of it already";
}

// The store knows its product, the catalogue doesn't.
TEST_F(EventPlay, ALetterBringsAPassForMoneyOnceMore) {
    // Four days let his first event end, so that the next one can be begun from the document that
    // is changed here.
    play.StayAway(4 * Day);
    Json document = Files::ReadJson(RunSettings::Instance().content / "cloud/configs_event/event_panda.json");
    document.Set("gold_price", 0);
    document.Set("payID", "777");
    CloudFolder::Write("configs_event/event_panda", document);
    play.Set("event", "event_panda");
    play.Wait(3);
    ASSERT_EQ(Now(), "event_panda");
    Billing::GiveBilling_Mail(777);
    play.Wait(2);
    EXPECT_TRUE(EventRecords::Find("event_panda")->track.hasPass);
}

// Whatever the cloud says, or doesn't.
TEST_F(EventPlay, ABrokenDocumentLeavesWhatGoesOnAlone) {
    play.Set("level", "10");
    play.StayAway(10 * Day);
    play.Wait(15);
    const std::string week = Now();
    ASSERT_NE(week, "");
    ASSERT_TRUE(QZEventManager::GetCurrentNpcEvent());
    const std::string island = QZEventManager::GetCurrentNpcEvent()->level;
    const Silence silence;
    // Each document gets a wrong id, a text where the list of events should be, and the garden as
    // its island. If that were believed, the end of the event could clear the garden, hence the
    // check for Level_Home at the end.
    for (const char* document :
         {"configs_event/event_panda", "configs_event/event_unicorn", "configs_event/event_tiger",
          "configs_event/event_config_v3", "configs_npc/event_config_npc", "configs_npc/event_npc_cousin",
          "configs_npc/event_npc_lily"})
        CloudFolder::Write(document, Json::Object{{"id", "event_panda"},
                                                  {"events", "[{"},
                                                  {"custom_data", Json::Object{{"level_name", "Level_Home"}}}});
    play.Kill();
    play.Wait(15);
    EXPECT_EQ(Now(), week);
    // The second start has no cloud at all and must reach the same event from what was kept.
    play.Service("offline", "true");
    play.Kill();
    play.Wait(3);
    EXPECT_EQ(Now(), week);
    TravelTo(island);
    play.Kill();
    EXPECT_EQ(play.Value("area"), island);
    play.StayAway(14 * Day);
    play.Wait(15);
    EXPECT_EQ(play.Value("area"), "Level_Home") << "what comes next can't be read";
    EXPECT_TRUE(HasIsland("Level_Home"));
    GameRun::Current().errors.Clear();
}
} // namespace
