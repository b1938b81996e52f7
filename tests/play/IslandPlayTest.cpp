/*
 * Plays the event islands, and the presents of the season, through the game's own panels and
 * saves. In some tests a Gardener plays whole visits by himself and mainly the outcome is judged;
 * in the others play.Set arranges a board and a few taps try one rule. Restart and Kill often
 * stand between a deed and its check, so that what counts is what was saved. Prizes won on an
 * island travel home, which is why they are looked for both on their way and on the board.
 */
#include "board/Board.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "bridge/local/CloudFolder.h"
#include "definitions/BringSceneRewards.h"
#include "definitions/LootTable.h"
#include "engine/Files.h"
#include "engine/RunSettings.h"
#include "engine/Screen.h"
#include "events/EventPacks.h"
#include "events/NpcFinallyGoalManager.h"
#include "events/QZEventManager.h"
#include "events/SeasonGiftEventManager.h"
#include "events/UIPanel_NPCEventChainTip.h"
#include "fog/balloons/AirBalloon.h"
#include "fog/Component_FogArea.h"
#include "hud/UIPanel_PellimarMainPanel.h"
#include "objects/Component_ArrowTip.h"
#include "OnBoard.h"
#include "play/driver/ChangedContent.h"
#include "play/driver/Gardener.h"
#include "purchases/Billing.h"
#include "Purse.h"
#include "quests/MainGoalsManager.h"
#include "quests/QuestFinder.h"
#include "tutorial/UI_TutorManager.h"
#include "ui/PointerArrows.h"
#include "ui/UIManager.h"

namespace {
constexpr const char *Tigers = "Level_Event_Tiger", *Julies = "Level_Event_NPC_Cousin";

// Adds up what still waits to be brought to the garden. What has landed is no longer in it, so a
// check made while things are landing has to add OnBoard.
int OnItsWayHome(const std::string& name) {
    int count = 0;
    for (const BundleItem& item : BringSceneRewards::Instance().GetRewardsByTarget(RewardTargetType::Garden))
        count += item.PrefabName == name ? item.Num : 0;
    return count;
}

// Somebody who comes three times a day, and never pays.
struct Guest {
    GamePlay play;
    Gardener player{play};
    int lastGems = 0, gemsSpent = 0;
    Guest() {
        play.stories = true;
        play.StartDevice();
        play.Boot();
        player.meanwhile = [this] {
            // Counts falls and lets rises pass: from 10 to 7 to 12 gems adds 3, not -2. Since
            // lastGems begins at 0, the gems he starts with are not taken for spending. The
            // callback keeps a pointer to this Guest, which therefore must stay where it is.
            gemsSpent += std::max(0, lastGems - Gems());
            lastGems = Gems();
        };
    }
    int PlayFor(const char* island, int visits, std::function<bool()> isDone) {
        constexpr float hours = 7.8f, minutes = 6;
        // The player gets the same condition that the loop asks between visits. It stays with him
        // after the return, so whoever calls player.Play later on has to replace it first.
        player.isEnough = isDone;
        int visit = 1;
        while (visit < visits && !isDone()) {
            player.VisitIsland(island, hours, minutes);
            ++visit;
        }
        return visit;
    }
    void ExpectPeace() const {
        EXPECT_EQ(gemsSpent, 0);
        EXPECT_EQ(play.Value("purchases.made"), "0");
        EXPECT_THAT(player.diary.errors, testing::IsEmpty());
        EXPECT_THAT(player.diary.stuckIn, testing::IsEmpty());
    }
};

// Three days that begin with an invitation, a lesson and a ticket for nothing.
TEST(Island, TheFirstEventIsPlayedToItsLastPrize) {
    Guest guest;
    using enum TutorStep;
    for (const TutorStep lesson : {Tiger, BuyEventPass, BuyEventPass_Inner})
        UI_TutorManager::UpdateTutorState(lesson, true);
    guest.play.Set("level", "7");
    const auto isThere = [] { return Game::CurrentLevelID() == Tigers; };
    guest.player.isEnough = isThere;
    guest.play.Wait(60); // else he finds the way himself before he is invited
    guest.player.Play(3);
    ASSERT_TRUE(isThere()) << guest.player.Sum();
    EXPECT_THAT(guest.player.diary.lessons, testing::Contains("Tiger"));

    const auto record = [] { return QZEventManager::GetEventSaveData(*QZEventManager::GetCurrentEvent()); };
    // The score of the last tier is the goal. It stays the same, while record() is read anew at
    // each call because the progress grows as he plays.
    const int last = QZEventManager::GetCurrentEvent()->tiers.back().scoreThreshold;
    // The condition from before is true by now, as he is on the island, and would still be in
    // force for the next Play.
    guest.player.isEnough = [] { return false; };
    guest.player.Play(6);
    guest.PlayFor(Tigers, 9, [&] { return record().progress >= last; });
    EXPECT_GE(record().progress, last) << guest.player.Sum();
    EXPECT_TRUE(record().track.hasPass);
    EXPECT_THAT(guest.player.diary.lessons, testing::Contains("BuyEventPass_Inner"));
    guest.ExpectPeace();
}

TEST(Island, ANeighboursTasksAreDoneWithinTheWeek) {
    for (const auto& [event, island] :
         {std::pair("event_npc_cousin", Julies), {"event_npc_lily", "Level_Event_NPC_Lily"}}) {
        SCOPED_TRACE(event);
        // A new guest for each neighbour: gems, diary and save of the first must not count for the
        // second.
        Guest guest;
        guest.play.Set("level", "10");
        guest.play.Set("event", event);
        const auto isThanked = [] {
            // A reward that is no longer ready has been taken, but it is not ready before the
            // tasks are done either. The first two conditions tell these cases apart.
            return MainGoalsManager::IsNpcEventGoalFinish() && NpcFinallyGoalManager::IsOpen() &&
                   !NpcFinallyGoalManager::IsReady();
        };
        const int visits = guest.PlayFor(island, 20, isThanked);
        EXPECT_TRUE(isThanked()) << guest.player.Sum() << guest.play.Value("quests");
        EXPECT_GE(visits, 6) << "there is something to do for some days";
        EXPECT_EQ(QZEventManager::GetEventSaveData(*QZEventManager::GetCurrentNpcEvent()).dialogs.size(), 5u);
        guest.ExpectPeace();

        // All of it is at home.
        const int gifts = OnItsWayHome("CH3_TR");
        EXPECT_GE(gifts, 1);
        guest.play.ClosePanels();
        guest.play.Set("area", "Level_Home");
        const int chests = OnBoard("CH3_TR");
        // Sixty rounds of two seconds are the limit, so a gift that never lands ends in a failed
        // check below and not in an endless loop. Panels are closed in each round before the
        // balloon is tapped.
        for (int i = 0; i < 60 && OnItsWayHome("CH3_TR") > 0; ++i) {
            guest.play.Wait(2);
            guest.play.ClosePanels();
            if (const Ref<AirBalloon> balloon = AirBalloon::Current()) balloon->Thing().Tapped();
        }
        guest.play.Wait(2);
        EXPECT_EQ(OnBoard("CH3_TR"), chests + gifts);
    }
}

struct OnJuliesIsland : testing::Test {
    GamePlay play;
    // Whether there are stories has to be known here, since the constructor boots the game and
    // flies to the island. A test body comes too late to choose.
    explicit OnJuliesIsland(bool stories = false) {
        play.stories = stories;
        play.StartDevice();
        play.Boot();
        play.Set("level", "10");
        play.Set("event", "event_npc_cousin");
        play.Wait(2);
        play.Set("area", Julies);
        play.Wait(2);
    }
};

// Follows one obstacle from its wish to its departure. It wants two EN2_SC4 and three EN2_SA3, and
// okLabel is there just as long as all five are on the board.
TEST_F(OnJuliesIsland, WhoSitsInTheWaySaysWhatHeWishesForAndGoesWhenHeHasIt) {
    constexpr int x = 7, y = 7; // a seal, before the land A5
    const auto tap = [&] {
        play.TapCell(x, y);
        play.Wait(1);
    };
    ASSERT_EQ(play.At(x, y), "EN2_GT1");
    EXPECT_TRUE(WidgetRoot::Find("WorldUI_SpecialObstacleClear/_showStateGO"));
    tap();
    EXPECT_TRUE(WidgetRoot::Find("WorldUI_SpecialObstacleClear/_hideStateGO"));
    tap();
    play.Tap("QuestionBtn");
    play.Wait(1);
    const Ref<UIPanel_NPCEventChainTip> help = UIManager::TryGetUI<UIPanel_NPCEventChainTip>();
    ASSERT_TRUE(help);
    // A copy, because the panel it comes from is closed before the search is used.
    const auto search = help->data.search;
    play.ClosePanels();
    // The second search must add an arrow to the first one's and not move it: the count goes from
    // 1 to 2, and ten seconds of waiting take none away.
    for (const int ways : {1, 2}) { // each keeps its arrow
        EXPECT_TRUE(search("EN2_SC4"));
        play.Wait(10);
        EXPECT_EQ(Component_ArrowTip::GetCountForGroup("npc_eventchaintip"), ways);
        EXPECT_FALSE(WidgetRoot::Find("WorldUI_SpecialObstacleClear/_hideStateGO")) << "one lies behind it";
    }

    // He asks again where the main screen's buttons would hide the answer.
    const WorldPoint seal = DrawnObject::GetDefObject("EN2_GT1").front()->Position2D();
    // The camera is set off from the seal by 0.25 * 1280 = 320 pixels sideways and 0.445 * 720,
    // about 320, in height, turned into world units. On a screen 720 high the seal is then some 40
    // pixels from the edge.
    CameraManager::SetPosition(seal + Vec2{0.25f * 1280, 0.445f * 720} * (1 / View::PixelsPerUnit()));
    play.Wait(0.5f);
    play.Drag({View::ToPixels(seal + Vec2{0, 0.4f})});
    play.Wait(2);
    play.Tap("QuestionBtn");
    play.Wait(1);
    EXPECT_TRUE(UIManager::TryGetUI<UIPanel_NPCEventChainTip>());
    play.ClosePanels();

    play.Set("give", "EN2_SC4,1");
    play.Wait(2);
    // The search still succeeds now that the thing itself is there, but it may not hang an arrow
    // on it.
    EXPECT_TRUE(search("EN2_SC4"));
    play.Wait(4);
    EXPECT_FALSE(DrawnObject::GetDefObject("EN2_SC4").front()->Part<Component_ArrowTip>()) << "he would tap it away";
    play.Set("give", "EN2_SC4,1");
    // Two of three, while both EN2_SC4 are there. The next two make four, so one more than is
    // wanted.
    play.Set("give", "EN2_SA3,2");
    play.Wait(2);
    EXPECT_FALSE(WidgetRoot::Find("okLabel")) << "one is missing";
    play.Set("give", "EN2_SA3,2");
    play.Wait(2);
    EXPECT_TRUE(WidgetRoot::Find("okLabel"));
    // The sign has to follow the board in both directions: with one EN2_SC4 gone the wish is open
    // again, though it was fulfilled a moment ago.
    DrawnObject::GetDefObject("EN2_SC4").front()->DestroyDrawnObject(DeathReasonID::CheatUsed);
    play.Wait(1);
    EXPECT_FALSE(WidgetRoot::Find("okLabel")) << "he sold it";
    play.Set("give", "EN2_SC4,1");
    play.Wait(2);
    // Taken after the last gift and before the handing over, so that the difference of 3 is the
    // price alone.
    const int before = OnBoard("EN2_SA3");
    tap();
    // The restart falls between paying and leaving. Afterwards the whole exchange must be
    // complete: the price gone, the seal gone and the land behind it free. Half of it would cost
    // him either his things or the way.
    play.Restart(); // he leaves before the seal has
    play.Wait(4);
    EXPECT_EQ(OnBoard("EN2_SC4"), 0);
    EXPECT_EQ(OnBoard("EN2_SA3"), before - 3);
    EXPECT_FALSE(DrawnObject::IsExists("EN2_GT1"));
    EXPECT_FALSE(Board::Current()->Fog().Has(FogGroupID(int(FogGroupID::A5))));
    EXPECT_FALSE(WidgetRoot::Find("okLabel"));
    // The departure was finished after the restart, so it needs a save of its own.
    play.Kill();
    EXPECT_FALSE(DrawnObject::IsExists("EN2_GT1"));
}

TEST_F(OnJuliesIsland, WhatMergesJustThenIsNotGivenAwayToo) {
    play.Set("give", "EN2_SC4,2");
    for (const char* place : {"EN2_SA3 12,7", "EN2_SA3 12,8", "EN2_SA3 14,8"}) play.Set("put", place);
    play.Wait(2);
    ASSERT_TRUE(WidgetRoot::Find("okLabel"));
    // The third one joins its two neighbours, and the merge begins.
    play.DragCell(14, 8, 12, 8);
    // Short enough for the merge to be still under way when the seal is tapped. The same three
    // things are then wanted twice; one EN2_SA4 and a seal that still sits there show that the
    // merge has them.
    play.Wait(0.2f);
    play.TapCell(7, 7);
    play.Wait(3);
    EXPECT_EQ(OnBoard("EN2_SA4"), 1);
    EXPECT_TRUE(DrawnObject::IsExists("EN2_GT1"));
}

TEST_F(OnJuliesIsland, FogThatMayBeLiftedAsksAgainAfterARestart) {
    play.Set("give", "EN2_A4,1");
    play.Wait(3);
    const auto asks = [] { return bool(WidgetRoot::Find("WorldUI_ClearFog/clearButton")); };
    ASSERT_TRUE(asks());
    play.Restart();
    play.Wait(3);
    EXPECT_TRUE(asks());
    // One covered cell is as good as another. front() needs the fog to cover at least one.
    const auto [x, y] = Component_FogArea::Of(ToFogGroupID("B4"))->Covered().front();
    play.TapCell(x, y);
    play.Wait(0.5f);
    EXPECT_FALSE(WidgetRoot::Find("ScreenTip")) << "he has made already what it asks for";
    play.Wait(2);
    // This is a check as well: Tap throws when there is nothing to tap.
    play.Tap("WorldUI_ClearFog/clearButton"); // wherever he tapped it
}

// A great house takes four cells, and the three that it is made of stand far apart.
TEST_F(OnJuliesIsland, AGreatHouseBringsItsPointsWhereverItLands) {
    const auto points = [] { return QZEventManager::GetEventSaveData(*QZEventManager::GetCurrentNpcEvent()).progress; };
    constexpr const char *small = "EN2_A5", *great = "EN2_A6Fake";
    while (!Board::Current()->BoardTooFullFor(1)) DrawnObject::CreateInFreeCell(small, {.allowLootOrb = false});
    play.Wait(2);
    const std::vector<Ref<DrawnObject>> houses = DrawnObject::GetDefObject(small);
    const int before = points();
    // The board is full of small houses, so merging the first, the middle and the last of the list
    // frees three cells that are not side by side. The great one finds no place and has to wait,
    // hence 0 on the board, but its 260 points count at once.
    ASSERT_TRUE(houses.front()->MergeWith({houses[houses.size() / 2], houses.back()}));
    play.Wait(4);
    EXPECT_EQ(OnBoard(great), 0);
    EXPECT_TRUE(DrawnObject::IsExistsOrComes(great));
    EXPECT_EQ(points(), before + 260);
}

struct OnJuliesIslandWithStories : OnJuliesIsland {
    OnJuliesIslandWithStories() : OnJuliesIsland(true) {}
};
// The fog is told to lift and he leaves in the same moment, before its dialog is heard. The first
// return brings the number from 1 to 2; the second must leave it at 2, or he would hear the same
// again.
TEST_F(OnJuliesIslandWithStories, WhoLeavesWhileFogLiftsHearsLaterWhatIsSaidThere) {
    const auto heard = [] {
        return QZEventManager::GetEventSaveData(*QZEventManager::GetCurrentNpcEvent()).dialogs.size();
    };
    play.Wait(1);
    EXPECT_EQ(heard(), 1u);
    play.Set("fog", "A4");
    for (int i = 0; i < 2; ++i) {
        play.Set("area", "Level_Home");
        play.Set("area", Julies);
        play.Wait(3);
        EXPECT_EQ(heard(), 2u);
    }
}

// Land for gems, and a pack once he has made what it is about. Both are had once.
TEST_F(OnJuliesIsland, SellsLandAndAPack) {
    play.Set("Gems", "100");
    const auto gems = [] { return Currencies::GetCurrencyAmount(CurrencyID::Premium); };
    const auto isFogged = [] { return Board::Current()->Fog().Has(ToFogGroupID("H4")); };
    play.ClosePanels();
    play.TapCell(26, 3);
    play.Wait(1);
    // The land costs 40 of the 100 gems. After the kill both halves are looked at again, since
    // gems without land, or land without the price, would mean that they were saved apart.
    play.Tap("UIPanel_UnlockArea/btn_Buy");
    play.Wait(3);
    EXPECT_EQ(gems(), 60);
    EXPECT_FALSE(isFogged());
    play.Kill();
    play.ClosePanels();
    EXPECT_EQ(gems(), 60);
    EXPECT_FALSE(isFogged());

    // A function and not a kept pointer, so that the event is looked up anew after each restart.
    const auto event = [] { return QZEventManager::GetCurrentNpcEvent(); };
    const auto isOffered = [&] { return EventPacks::IsOffered(*event(), EventPacks::First); };
    EXPECT_FALSE(isOffered());
    DrawnObject::CreateInFreeCell(event()->showPackNeedItem, {});
    play.Wait(1);
    EXPECT_TRUE(isOffered());
    // The offer has to outlast the restart, although nothing new is made afterwards.
    play.Restart();
    EXPECT_TRUE(isOffered());
    // Buys straight from the store, past the panel; what matters is that the offer is gone for
    // good.
    Billing::TryMakePurchase(event()->packs[EventPacks::First].product);
    play.Wait(3);
    play.Restart();
    EXPECT_FALSE(isOffered());
}

// Until he has made something there, and in each turn anew.
TEST(Island, AGuestIsShownAround) {
    GamePlay play;
    play.stories = true;
    play.StartDevice();
    play.Boot();
    play.Set("level", "7");
    play.Wait(2);
    // Each call goes home first, so that it is a new arrival, and closes what it found, so that
    // the next answer does not come from an old panel.
    const auto isShown = [&](const char* island = "Level_Event_Tiger") {
        play.Set("area", "Level_Home");
        play.Set("area", island);
        play.Wait(1);
        const bool isOpen(UIManager::GetUIByPrefabName("UIPanel_WeeklyEventTips"));
        play.ClosePanels();
        return isOpen;
    };
    EXPECT_TRUE(isShown());
    play.Restart();
    EXPECT_TRUE(isShown());
    DrawnObject::CreateInFreeCell("ET1", {});
    EXPECT_FALSE(isShown());
    play.Restart();
    EXPECT_FALSE(isShown());
    play.Set("area", "Level_Home");
    // With another event his ET1 from the last one no longer counts, and he is shown around again.
    play.Set("event", "event_panda");
    play.Wait(2);
    EXPECT_TRUE(isShown("Level_Event_Panda"));
    // Nothing stands before the island as he flies down. Then the buttons are there again.
    const Object& buttons = UIPanel_PellimarMainPanel::Current()->GetObject();
    play.Wait(1);
    EXPECT_EQ(buttons.World().alpha, 0);
    play.Wait(4);
    EXPECT_EQ(buttons.World().alpha, 1);
}

TEST_F(OnJuliesIsland, ThanksAreHadOnceInATurnAndBoughtOnce) {
    NpcFinallyGoalManager::ReceiveReward();
    EXPECT_EQ(OnItsWayHome("Boost_WR"), 0) << "nothing is done yet";
    const auto buy = [&] {
        play.Tap("npcFinallyGoal");
        play.Wait(1);
        const auto btn = WidgetRoot::Find("UIPanel_NpcFinallyGoal/pay/btn");
        // The button may be missing or have nothing to do; both mean that it cannot be bought. The
        // cast is to a reference, so a widget of another kind throws instead of passing for sold.
        const bool isSold = btn && dynamic_cast<Button&>(*btn->widget).onClick;
        if (isSold) play.Tap("UIPanel_NpcFinallyGoal/pay/btn");
        play.Wait(3);
        play.ClosePanels();
        return isSold;
    };
    // A payment on hold has been started and not confirmed: nothing may be handed out yet.
    play.Service("payments", "hold");
    EXPECT_TRUE(buy());
    EXPECT_EQ(OnItsWayHome("CH3_TR"), 0);
    play.Service("payments", "succeed");
    play.Restart(); // the store tells of it then
    play.Set("area", "Level_Home");
    play.Wait(4);
    // Some chests may have landed and others not, so both places are added up to the three that
    // were paid for.
    EXPECT_EQ(OnBoard("CH3_TR") + OnItsWayHome("CH3_TR"), 3);
    play.Set("area", Julies);
    play.Wait(2);
    play.ClosePanels();
    EXPECT_FALSE(buy()) << "he has it";

    while (!MainGoalsManager::GetActiveGoals().empty())
        play.Set("quest", MainGoalsManager::GetActiveGoals().front()->GoalID);
    play.Wait(3);
    play.ClosePanels();
    const int gems = Gems();
    // The first round brings the 25 gems. The second comes after a kill and must add nothing, so
    // the receipt has to be saved together with the gems.
    for (int i = 0; i < 2; ++i) {
        NpcFinallyGoalManager::ReceiveReward();
        EXPECT_EQ(Gems(), gems + 25);
        play.Kill();
    }
}

TEST_F(OnJuliesIsland, TheFirstPrizeIsATrunkWithAQuestAtHome) {
    using enum TutorStep;
    for (const TutorStep lesson : {NpcChest_1, NpcChest_2, NpcChest_3, NpcChest_4, NpcChest_5})
        UI_TutorManager::UpdateTutorState(lesson, true);
    // Asked by the goal's id among the active ones, as other goals may be active at the same time.
    const auto isAsked = [] {
        return std::ranges::any_of(MainGoalsManager::GetActiveGoals(),
                                   [](const auto& goal) { return goal->GoalID == "515_OpenChest_CH_NPC"; });
    };
    play.Set("give", "eventtokennpc,45");
    play.Wait(8);
    play.ClosePanels();
    play.Wait(8);
    // The trunk is won but he is still on the island, where its quest has no business yet. It must
    // come up after the kill and the journey home.
    EXPECT_FALSE(isAsked());
    play.Kill();
    play.Set("area", "Level_Home");
    play.Wait(8);
    play.ClosePanels();
    play.Wait(3);
    EXPECT_TRUE(isAsked());

    for (const char* chest : {"CH_NPC", ""}) {
        QuestFinder::Find(GameActionTypeID::OpenChest, chest);
        const auto icon = WidgetRoot::Find("item_EventNpc_main");
        ASSERT_TRUE(icon);
        EXPECT_TRUE(icon->widget->GetObject().GetInChildren<UI_ArrowAlways>())
            << "he is led to the trunk that he has won, not to one for sale";
        // Sends the arrow to another button, so that the next round cannot pass with the arrow
        // left over from this one.
        QuestFinder::PointAtButton("btn_Market");
    }
}

TEST_F(OnJuliesIsland, WhoLeavesWithoutHisThanksHasThemWhenTheNextNeighbourInvites) {
    while (!MainGoalsManager::GetActiveGoals().empty())
        play.Set("quest", MainGoalsManager::GetActiveGoals().front()->GoalID);
    play.Set("area", "Level_Home");
    play.Wait(2);
    // Taken after leaving and before the next event begins, because it is the change of events
    // that pays him.
    const int gems = Gems();
    play.Set("event", "event_npc_lily");
    play.Wait(2);
    // Moving about and being killed must not pay him again: it is 25 more in both rounds, not 50
    // in the second.
    for (int i = 0; i < 2; ++i) {
        play.Set("area", "Level_Zoo");
        play.Wait(2);
        play.Kill();
        EXPECT_EQ(Gems(), gems + 25);
    }
}

TEST(Island, WhatIsMadeThereCallsGuestsAndTheWindBringsMore) {
    GamePlay play("event");
    play.Boot();
    play.Wait(2);
    const int guests = OnBoard("ET1");
    play.Set("give", "ETA3,1");
    play.Wait(4);
    EXPECT_EQ(OnBoard("ET1"), guests + 2);
    const auto wind = [] { return LootTable::GetLoot_CreateIfNecessary("#FlyEventSpawn")->DropPrefab(); };
    const auto brought = [&] {
        std::set<std::string> things;
        // The set drops repeated names, so the check is that both things occur and nothing else
        // does. Fifty draws keep chance from hiding one of them, unless it were very rare.
        for (int i = 0; i < 50; ++i) things.insert(wind());
        return things;
    };
    EXPECT_THAT(brought(), testing::UnorderedElementsAre("ETA1", "ETB1"));
    play.Set("area", "Level_Home");
    EXPECT_EQ(wind(), "");

    // Another time the same island has another name.
    Json document = Files::ReadJson(RunSettings::Instance().content / "cloud/configs_event/event_tiger.json");
    // Everything but the id is the tiger event's, so the same two things show that the wind does
    // not go by the event's name.
    document.Set("id", "event_lantern");
    CloudFolder::Write("configs_event/event_lantern", document);
    play.Set("event", "event_lantern");
    play.Wait(2);
    play.Set("area", Tigers);
    play.Wait(2);
    EXPECT_THAT(brought(), testing::UnorderedElementsAre("ETA1", "ETB1"));
}

TEST(Island, WhatIsLeftOverFromAMergeCallsNoGuestsAgain) {
    GamePlay play("event");
    play.Boot();
    play.Wait(2);
    play.Set("give", "ETA3,4");
    play.Wait(4);
    // The four that were given have called their guests by now. Whatever is added from here on
    // would come from the merge.
    const int guests = OnBoard("ET1");
    const std::vector<Ref<DrawnObject>> things = DrawnObject::GetDefObject("ETA3");
    ASSERT_EQ(things.size(), 4);
    // Of four things three become one ETA4 and one ETA3 remains. That one may not count as newly
    // made, or each merge with a remainder would call guests.
    ASSERT_TRUE(things[0]->MergeWith(things));
    play.Wait(4);
    EXPECT_EQ(OnBoard("ETA3"), 1);
    EXPECT_EQ(OnBoard("ETA4"), 1);
    EXPECT_EQ(OnBoard("ET1"), guests);
}

// In May: the four best decorations of spring are the last ones.
TEST(SeasonGift, EachDecorationBringsOnePresentAMonth) {
    GamePlay play;
    play.StartDevice();
    play.Boot();
    play.Set("level", "12");
    play.Wait(5);
    play.ClosePanels();
    using Manager = SeasonGiftEventManager;
    ASSERT_TRUE(Manager::IsOpen());
    ASSERT_EQ(Manager::Gifts().size(), 8u);
    EXPECT_EQ(Manager::Gifts()[3].piece, "SN_A8");
    EXPECT_EQ(Manager::CountReady(), 0);
    // The second SN_A8 adds nothing, and SN_D8 has no present ready, hence 1.
    for (const char* thing : {"SN_A8,1", "SN_A8,1", "SN_D8,1"}) play.Set("give", thing);
    play.Wait(2);
    EXPECT_EQ(Manager::CountReady(), 1);
    const int gems = Gems();
    for (int i = 0; i < 2; ++i) {
        // Present 3 brings 10 gems; present 4 is not ready and brings nothing. After the kill both
        // are asked for once more, and the sum must stay.
        for (const int gift : {3, 4}) Manager::ReceiveReward(gift);
        EXPECT_EQ(Gems(), gems + 10);
        play.Kill();
    }
    for (const char* thing : {"SN_A5,1", "SN_A7,1"}) play.Set("give", thing); // nobody takes their presents
    play.Wait(2);
    EXPECT_EQ(Manager::CountReady(), 2);
    const int coins = Coins();
    // An empty list of seasons takes the place of the real one. The object has to live as long as
    // the game reads from its folder.
    const ChangedContent nothing("events/config/Seasons_Event.json", [](auto&) { return "{}"; });
    play.content = nothing.folder.path;
    // 432 hours lead into the next month with two presents still open. Without the list they
    // cannot be paid, but they must not be forgotten either: they come as soon as the content is
    // back.
    play.StayAway(24 * 18); // June, and for now nobody knows what they were
    EXPECT_EQ(Coins(), coins);
    play.content = RunSettings::FindContent();
    play.Restart();
    play.Wait(2);
    EXPECT_EQ(Coins(), coins + 150);
    EXPECT_EQ(OnItsWayHome("SK2_PR"), 1);
    EXPECT_TRUE(Manager::IsOpen());
    EXPECT_EQ(Manager::Gifts()[3].piece, "SN_B8");
    EXPECT_FALSE(Manager::IsReceivedReward(3));
    EXPECT_EQ(Manager::CountReady(), 0);

    // Whoever comes back after a year finds it as new as everybody else, and so in the month before.
    for (const int days : {365, 335}) {
        // The mark of a received present must hold for one month of one year. The first round ends
        // in June a year later, the second in a May, where present 3 had been received in the
        // first spring.
        play.Set("give", "SN_B8,1");
        play.Wait(2);
        Manager::ReceiveReward(3);
        ASSERT_TRUE(Manager::IsReceivedReward(3));
        play.StayAway(24 * float(days));
        play.Wait(2);
        EXPECT_TRUE(Manager::IsOpen()) << days;
        EXPECT_FALSE(Manager::IsReceivedReward(3)) << days;
    }
}
} // namespace
