/*
 * Plays the zoo through a driven game: a test places animals, food or experience by command, moves
 * fingers or taps widgets, lets game time pass, and then compares what lies on the board, in the
 * drawer and in the list of owed rewards. Most checks are sums, because an animal that changes
 * place must neither vanish nor appear twice. Waits stand between deed and check, since merges,
 * panels and balloons take time. Where a kill follows a commit, the same sums must hold for the
 * game that comes back.
 */
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "board/MasterObjectMover.h"
#include "definitions/BringSceneRewards.h"
#include "definitions/GameActionHandler.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Random.h"
#include "engine/Screen.h"
#include "foundation/Terms.h"
#include "persistence/Commit.h"
#include "play/driver/GamePlay.h"
#include "purchases/market/MarketManager.h"
#include "zoo/UISubPanel_ZooPackContainer.h"
#include "zoo/ZooAnimalObject.h"
#include "zoo/ZooSystem.h"

namespace {
// GoogleTest builds a new fixture for each test, so each one boots its own game and inherits no
// animals, panels or fingers from the test before it.
struct Zoo : testing::Test {
    GamePlay play{"zoo"};
    Zoo() { play.Boot(); }

    // The name must have a definition, since the pointer is dereferenced at once.
    static const MatchObjectDefinition& Kind(const std::string& name) {
        return *MatchObjectDefinition::GetDefinition(name);
    }
    static int OnBoard(const std::string& name) { return ZooSystem::GetAnimalCountInScene(Kind(name)); }
    static int InPack(const std::string& name) { return ZooSystem::GetAnimalCount(Kind(name)); }
    // Rewards still owed are left out of this sum. A test that kills the game has to add them
    // itself, as a held animal may come back that way.
    static int Everywhere(const std::string& name) { return OnBoard(name) + InPack(name); }
    // Has to run before a widget of the drawer is looked up. The half second lets the drawer
    // appear.
    void OpenDrawer() {
        play.Set("pack", "");
        play.Wait(0.5f);
    }
    static PixelPoint OfCell(int x, int y) { return View::ToPixels(Board::Current()->GetCell(x, y)->Center()); }
    // Throws when the widget can't be found, so the test ends with the path in its message and
    // doesn't go on to touch some other place.
    static PixelPoint OfWidget(const char* path) {
        const auto seen = WidgetRoot::Find(path);
        return seen ? seen->centre : throw std::runtime_error(std::string("nobody sees ") + path);
    }
    static constexpr const char* Slot = "dragPackItemWidget/item";
};

// Leaves first and then returns, because the fixture already starts in the zoo. Panels are closed
// in between so that nothing which opened on arrival covers the travel button.
TEST_F(Zoo, IsReachedByTravelAndLeftAgain) {
    play.Tap("btn_travel");
    play.Tap("UIPanel_Travel/Level_Home/btn_Go");
    play.Wait(3);
    EXPECT_EQ(play.Value("area"), "Level_Home");
    play.ClosePanels();
    play.Tap("btn_travel");
    play.Tap("UIPanel_Travel/Level_Zoo/btn_Go");
    play.Wait(3);
    EXPECT_EQ(play.Value("area"), "Level_Zoo");
}

TEST_F(Zoo, TellsTravellersWhatWaitsThere) {
    play.Set("fog", "D4"); // nuts are sold as soon as he has their first tree
    play.Set("zoomarket", "");
    play.Wait(1);
    play.Set("area", "Level_Home");
    play.Wait(3);
    // The travel panel is closed and opened anew for each question, so the answer reflects the
    // present state and not that of an earlier panel.
    const auto news = [&](const std::string& picture) {
        play.ClosePanels();
        play.Tap("btn_travel");
        play.Wait(0.5f);
        return WidgetRoot::Find("UIPanel_Travel/Level_Zoo/" + picture).has_value();
    };
    EXPECT_TRUE(news("icon_Market")) << "a free sack of nuts";
    EXPECT_FALSE(news("Air_Balloon"));
    // With no capacity left, the free product gives the market no more reason to show its picture.
    // The reward added next gives the balloon one, so the two answers swap from true and false to
    // false and true.
    for (const auto& product : MarketManager::Instance().GetMarkets())
        if (product->Weight_Uid == "Z_SK_PR_Free") product->Capacity = 0;
    BringSceneRewards::Instance().AddItemToSavedBringRewards({"CR_E1", 1, RewardTargetType::Zoo});
    EXPECT_FALSE(news("icon_Market"));
    EXPECT_TRUE(news("Air_Balloon"));

    // Two interruptions 0.4 seconds after the tap are compared. A change of language cancels the
    // journey: two seconds later he is still at home. Closing the panel doesn't: he is at home at
    // that moment, but in the zoo four seconds later.
    play.Tap("UIPanel_Travel/Level_Zoo/btn_Go");
    play.Wait(0.4f);
    ScriptLocalization::SetLanguage("de"); // the panel is built anew, and he chooses again
    play.Wait(2);
    EXPECT_EQ(play.Value("area"), "Level_Home");
    play.Tap("UIPanel_Travel/Level_Zoo/btn_Go");
    play.Wait(0.4f);
    play.Tap("UIPanel_Travel/btn_Close");
    EXPECT_EQ(play.Value("area"), "Level_Home") << "the balloon arrives first";
    play.Wait(4);
    EXPECT_EQ(play.Value("area"), "Level_Zoo");
}

// First the player finds what lies there.
TEST_F(Zoo, GetsWhatWasSentThereOnceItHasBegun) {
    // Stored before the restart, so the game finds it while starting. The three seconds after that
    // give a balloon time to come too early; only then does the empty list prove something.
    BringSceneRewards::Instance().AddItemToSavedBringRewards({"CR_E1", 1, RewardTargetType::Zoo});
    play.Restart();
    play.Wait(3);
    EXPECT_TRUE(DrawnObject::GetDefObject("Air_Balloon").empty());
    play.Set("zooexperience", "1");
    play.Wait(1);
    EXPECT_EQ(DrawnObject::GetDefObject("Air_Balloon").size(), 1u);
}

// One CR_E3 rests in the drawer and two stand on neighbouring cells. Dropping the third onto one
// of them makes 1 + 2 = 3, which merge into a single CR_E4, so both counts of CR_E3 fall to 0.
TEST_F(Zoo, AnAnimalComesOutIsMergedAndGoesBack) {
    play.Set("rest", "CR_E3");
    play.Set("CR_E3", "31,47");
    play.Set("CR_E3", "32,47");
    play.Wait(1);
    OpenDrawer();
    const PixelPoint slot = OfWidget(Slot);
    // Goes 60 pixels straight up before it turns to the cell, so that the finger first pulls the
    // animal out of its slot.
    play.Drag({slot, slot + Vec2{0, 60}, OfCell(31, 47)});
    play.Wait(3);
    EXPECT_EQ(InPack("CR_E3"), 0);
    EXPECT_EQ(OnBoard("CR_E3"), 0) << "three have become one";
    ASSERT_EQ(OnBoard("CR_E4"), 1);
    play.ClosePanels(); // a new level
    play.Wait(6);

    play.Set("rest", "CR_A1"); // others lie there meanwhile
    const Ref<DrawnObject> grown = DrawnObject::GetDefObject("CR_E4").front();
    // The drawer shows another family when the grown animal arrives. At first only the finishing
    // tip is there and no slot; a second later the title has changed to the family of the
    // newcomer.
    play.Drag({View::ToPixels(grown->Position2D()), OfWidget("dragPackItemWidget")});
    play.Wait(1);
    EXPECT_EQ(std::pair(OnBoard("CR_E4"), InPack("CR_E4")), std::pair(0, 1));
    EXPECT_TRUE(WidgetRoot::Find("dragPackItem_FinishTip")) << "it is seen a moment later";
    EXPECT_FALSE(WidgetRoot::Find(Slot));
    play.Wait(1);
    EXPECT_EQ(play.Says("dragPackItemWidget/dragPackItem_Title"), Kind("CR_E4").ChainName() + " x1");
}

TEST_F(Zoo, TheHouseOnTheScreenTakesAnimalsIn) {
    play.Set("zooexperience", "260"); // from level 6 on it is there
    for (int i = 0; i < 8; ++i) {     // and land opens
        play.Wait(8);
        play.ClosePanels();
    }
    play.Wait(2);
    play.Set("CR_E4", "31,47");
    play.Set("CR_E5", "32,47");
    // Both ways into the house are tried: the send button that a tap on the animal brings up, and
    // a drag onto the house itself.
    play.TapCell(31, 47);
    play.Wait(0.5f);
    play.Tap("btn_Send");
    play.Drag({OfCell(32, 47), OfWidget(UISubPanel_ZooPackContainer::ButtonName)});
    EXPECT_EQ(std::pair(InPack("CR_E4"), OnBoard("CR_E4")), std::pair(1, 0));
    EXPECT_EQ(std::pair(InPack("CR_E5"), OnBoard("CR_E5")), std::pair(1, 0));

    // The last one fits. The next one stays, and is told why.
    while (ZooSystem::PackItemCount() < ZooSystem::PackCapacity() - 1) ASSERT_TRUE(ZooSystem::AddAnimalToPack("CR_E1"));
    // Each call puts a new CR_E4 on the same cell and drags it to the house. With one place left,
    // the first goes in without a tip and frees the cell. The second finds no place, brings up the
    // tip and stays, which leaves exactly one on the board.
    const auto isToldWhy = [&] {
        play.Set("CR_E4", "31,47");
        play.Wait(3); // earlier words have gone
        play.Drag({OfCell(31, 47), OfWidget(UISubPanel_ZooPackContainer::ButtonName)});
        return WidgetRoot::Find("ScreenTip").has_value();
    };
    EXPECT_FALSE(isToldWhy());
    EXPECT_TRUE(isToldWhy());
    EXPECT_EQ(OnBoard("CR_E4"), 1);

    // Two hungry ones beside each other both ask, and a touch feeds each. Without food it asks whether he is to rest.
    play.Set("CR_E4", "32,47");
    play.Set("food", "2");
    play.Wait(6);
    for (const int x : {31, 32}) play.TapCell(x, 47);
    EXPECT_EQ(ZooSystem::FoodCount(), 0);
    play.Wait(12);
    play.TapCell(32, 47);
    play.Wait(0.5f);
    EXPECT_TRUE(WidgetRoot::Find("btn_Send"));
}

// Only animals answer while the drawer is open; all else, also what lies in it, waits.
TEST_F(Zoo, TheOpenDrawerInvitesAnimalsAndNothingElse) {
    play.Set("rest", "CR_A1");
    play.Set("CR_E5", "31,47");
    play.Set("Soft1", "32,47");
    play.Wait(1);
    OpenDrawer();
    const std::string family = play.Says("dragPackItemWidget/dragPackItem_Title");
    MasterObjectMover& hand = MasterObjectMover::Instance();
    play.HoldCell(32, 47);
    EXPECT_FALSE(hand.ActiveObject());
    play.Lift();
    play.HoldCell(31, 47);
    ASSERT_TRUE(hand.ActiveObject());
    // Kept so that the last check can compare the object itself. Another animal of the same kind
    // on that cell wouldn't pass.
    const Ref<DrawnObject> duck = hand.ActiveObject();
    // The driver chose the finger when it began to hold, so its number is read back here to move
    // that same touch.
    const int finger = Input::Instance().touches.front().finger;
    play.MoveFinger(finger, OfWidget("dragPackItemWidget"), 0.2f);
    play.Frames(2);
    EXPECT_NE(play.Says("dragPackItemWidget/dragPackItem_Title"), family);
    EXPECT_TRUE(WidgetRoot::Find("dragIcon"));
    // Somebody else takes the last bed: it goes back where it was.
    while (!ZooSystem::IsPackFull()) ASSERT_TRUE(ZooSystem::AddAnimalToPack("CR_A1"));
    play.Frames(2);
    EXPECT_TRUE(WidgetRoot::Find("dragIcon"));
    play.Lift();
    play.Wait(1);
    EXPECT_EQ(Board::Current()->GetCell(31, 47)->Occupant(), duck);
    EXPECT_FALSE(WidgetRoot::Find("dragIcon"));
}

TEST_F(Zoo, NoAnimalIsLostOrDoubledByHurriedFingers) {
    play.Set("rest", "CR_E3");
    OpenDrawer();
    const PixelPoint slot = OfWidget(Slot), beyond = OfWidget("packsBg");
    // Let go inside the drawer, over another part of it, and where nothing can stand.
    for (const PixelPoint end : {slot + Vec2{0, 40}, beyond, View::ToPixels(WorldPoint(-900, 900))}) {
        // Each path starts like a real removal and differs only in where it ends. The pair must
        // read 0 on the board and 1 in the drawer each time, so an animal lost in one round can't
        // be hidden by the next.
        play.Drag({slot, slot + Vec2{0, 60}, end});
        play.Wait(1);
        EXPECT_EQ(std::pair(OnBoard("CR_E3"), InPack("CR_E3")), std::pair(0, 1)) << end.x << "," << end.y;
    }
}

TEST_F(Zoo, TwoFingersTakeTwoAnimalsOneAfterTheOther) {
    play.Set("rest", "CR_E3");
    play.Set("rest", "CR_E3");
    OpenDrawer();
    Input& input = Input::Instance();
    const PixelPoint slot = OfWidget(Slot), other = slot + Vec2{100, 0};
    input.TouchTo(1, slot);
    play.Frames(1);
    input.TouchTo(2, other);
    // Ten frames carry the finger from one point to the other, a tenth of the way in each. The sum
    // is checked after every frame, so an animal that is missing or doubled for only a moment is
    // noticed too.
    const auto move = [&](int finger, PixelPoint from, PixelPoint to) {
        for (int i = 1; i <= 10; ++i) {
            input.TouchTo(finger, from + (to - from) * (float(i) / 10));
            play.Frames(1);
            EXPECT_EQ(Everywhere("CR_E3"), 2);
        }
    };
    move(1, slot, OfCell(31, 47));
    move(2, other, OfCell(32, 47));
    input.TouchEnd(1);
    play.Frames(2);
    // The second finger is still down after the first has let go, and must be able to go on and
    // put down its animal by itself.
    move(2, OfCell(32, 47), OfCell(30, 47));
    input.TouchEnd(2);
    play.Wait(2);
    EXPECT_EQ(Everywhere("CR_E3"), 2);
    EXPECT_FALSE(MasterObjectMover::Instance().ActiveObject());
}

TEST_F(Zoo, AKillWhileAnAnimalIsHeldKeepsOne) {
    play.Set("rest", "CR_E3");
    OpenDrawer();
    Input& input = Input::Instance();
    const PixelPoint slot = OfWidget(Slot);
    // Writes the touch list directly, which leaves this one finger in it with exactly the phase
    // given.
    const auto put = [&](PixelPoint at, Touch::Phase phase) {
        input.touches = {{.finger = 1, .position = at, .phase = phase}};
        play.Frames(1);
    };
    put(slot, Touch::Phase::Began);
    for (const float up : {30.f, 60.f, 260.f}) put(slot + Vec2{0, up}, Touch::Phase::Moved);
    EXPECT_EQ(InPack("CR_E3"), 0);
    // Saves at the hardest moment: the animal has left the drawer but hasn't been put down. After
    // the kill it may be on the board, in the drawer or owed, but these must add up to one.
    ASSERT_TRUE(Commit());
    play.Kill();
    play.Wait(1);
    const int owed = int(BringSceneRewards::Instance().GetRewardsByTarget(RewardTargetType::Zoo).size());
    EXPECT_EQ(Everywhere("CR_E3") + owed, 1);
}

// Two fingers all over the open drawer and the land, and the game ends now and then.
TEST_F(Zoo, NoAnimalIsLostOrDoubledInAMinuteOfHurry) {
    const std::vector<std::string> kinds{"CR_E5", "CR_B5", "CR_J5"}; // grown ones merge no more
    // Three kinds with three each make 9 in the drawer, and the one put on the land below makes
    // 10. That is the sum which must hold after each step.
    for (const std::string& kind : kinds)
        for (int i = 0; i < 3; ++i) play.Set("rest", kind);
    play.Set("CR_E5", "31,47");
    // Owed rewards are counted by their number and only for these three kinds, so other gifts that
    // arrive meanwhile don't disturb the sum.
    const auto all = [&] {
        int count = 0;
        for (const std::string& kind : kinds) count += InPack(kind) + int(DrawnObject::GetDefObject(kind).size());
        for (const RewardItem& owed : BringSceneRewards::Instance().GetRewardsByTarget(RewardTargetType::Zoo))
            if (std::ranges::find(kinds, owed.PrefabName) != kinds.end()) count += owed.Num;
        return count;
    };
    Random random;
    std::map<int, PixelPoint> fingers;
    int outside = 0;
    for (int step = 1; step <= 450; ++step) {
        if (!UISubPanel_ZooPackContainer::IsUIZooPackShow()) play.Set("pack", "");
        Input& input = Input::Instance();
        const int finger = random.Range(1, 2);
        // Most begin in the drawer and go up, some on the land.
        const bool isDown = fingers.contains(finger);
        // The index operator adds an entry for a finger that isn't there yet, so whether it is
        // down has to be asked before this line.
        PixelPoint& at = fingers[finger];
        const PixelPoint to{random.Range(20.f, 1000.f),
                            isDown || random.Chance(0.3) ? random.Range(20.f, 640.f) : random.Range(40.f, 120.f)};
        // A finger that is down glides to its goal in 1 to 12 frames; a new one touches its goal
        // directly in a single frame.
        const int frames = isDown ? random.Range(1, 12) : 1;
        for (int i = 1; i <= frames; ++i) {
            input.TouchTo(finger, isDown ? at + (to - at) * (float(i) / float(frames)) : to);
            play.Frames(1);
        }
        at = to;
        if (isDown && random.Chance(0.4)) {
            input.TouchEnd(finger);
            fingers.erase(finger);
            play.Frames(random.Range(1, 20));
        }
        // Counts the steps in which fewer than the first 9 were in the drawer. Were it to stay 0,
        // the sums would hold merely because nothing had moved.
        outside += ZooSystem::PackItemCount() < 9;
        ASSERT_EQ(all(), 10) << "in step " << step;
        if (step % 60 == 0) play.ClosePanels();
        // Steps 150, 300 and 450 go on to save and kill. The fingers are forgotten with the old
        // game, so the next step begins with a new touch.
        if (step % 150 != 0) continue;
        ASSERT_TRUE(Commit());
        play.Kill();
        fingers.clear();
        play.Wait(1);
        ASSERT_EQ(all(), 10) << "after a kill in step " << step;
    }
    EXPECT_GT(outside, 0) << "they did come out";
}

// Also those whom the player hasn't met yet. Who finds no room waits inside, and so does he when the game ends.
TEST_F(Zoo, ACrateLetsItsAnimalsOut) {
    play.Wait(2); // the keeper has come
    play.Set("BOX_CR_J", "31,47");
    std::vector<std::string> cells;
    play.Wait(1); // something more may come to rest
    for (const Ref<Cell>& cell : Board::Current()->EmptyLivingCells())
        cells.push_back(std::to_string(cell->XIndex()) + "," + std::to_string(cell->YIndex()));
    ASSERT_GT(cells.size(), 12u);
    // All but the first three empty cells are filled, so exactly three animals can leave the
    // crate. After the kill, cells 3 to 11 are cleared, which makes room for nine more. The size
    // check above keeps these indices in range.
    for (std::size_t i = 3; i < cells.size(); ++i) play.Set("CR_E5", cells[i]);
    for (int tap = 0; tap < 2; ++tap) play.TapCell(31, 47);
    play.Wait(1);
    EXPECT_EQ(OnBoard("CR_J1"), 3);
    ASSERT_TRUE(Commit());
    play.Kill();
    for (std::size_t i = 3; i < 12; ++i) play.Set("take", cells[i]);
    play.Wait(1);
    play.ClosePanels(); // they are new
    play.TapCell(31, 47);
    play.Wait(1);
    EXPECT_THAT(OnBoard("CR_J1"), testing::AllOf(testing::Ge(7), testing::Le(10)));
    EXPECT_EQ(DrawnObject::GetDefObject("BOX_CR_J").size(), 1) << "but that of the lions' own land";
}

// The first purchase takes the gems from 150 to 50 and the room to 18. The second must change
// neither, which is why both rounds expect the same pair.
TEST_F(Zoo, RoomIsSoldForGemsOnce) {
    play.Set("Gems", "150");
    OpenDrawer();
    for (const char* gems : {"50", "50"}) { // the second time there are too few
        play.Tap("btn_AddPackCount");
        play.Wait(0.5f);
        play.Tap("UIPanel_EasyPopup/btn");
        play.Wait(1);
        play.ClosePanels();
        play.Wait(0.5f);
        EXPECT_EQ(std::pair(play.Value("currencies.Gems"), ZooSystem::PackCapacity()),
                  std::pair(std::string(gems), 18));
    }
    EXPECT_EQ(play.Says("btn_AddPackCount"), "0/18");
}

TEST_F(Zoo, HungryAnimalsEatWhatThereIs) {
    play.Set("food", "2");
    for (int x = 29; x < 33; ++x) play.Set("CR_E3", std::to_string(x) + ",47");
    play.Set("CR_E2", "33,47");
    play.Wait(2);
    // Looks at all animals drawn, not just at those placed above, so one that asks for food
    // without any being there would raise the count.
    const auto hungry = [] {
        const auto all = DrawnObject::GetAllParts<ZooAnimalObject>();
        return std::ranges::count(all, ZooAnimalStateID::RequireFood,
                                  [](const auto& one) { return one->AnimalState(); });
    };
    EXPECT_EQ(hungry(), 2) << "no more than there is food for";
    // All four are tapped although only two ask. The food must end at exactly 0, so taps on the
    // other two may not use any.
    for (int x = 29; x < 33; ++x) play.TapCell(x, 47);
    EXPECT_EQ(std::pair(ZooSystem::FoodCount(), ZooSystem::FeedCount()), std::pair(0, 4));
    play.Wait(1);
    EXPECT_EQ(hungry(), 0);

    // The first call pays the reward and uses up what was fed, so the second has nothing to pay
    // and returns false.
    EXPECT_TRUE(ZooSystem::CollectFeedReward({}));
    EXPECT_EQ(BringSceneRewards::Instance().GetRewardsByTarget(RewardTargetType::Zoo).size(), 1);
    EXPECT_FALSE(ZooSystem::CollectFeedReward({}));
}

TEST_F(Zoo, WhatTheBoardCantHoldIsOwedAndTheDrawerTakesNoMoreThanItHas) {
    while (!ZooSystem::IsPackFull()) ASSERT_TRUE(ZooSystem::AddAnimalToPack("CR_E1"));
    play.Set("CR_E3", "31,47");
    play.Wait(1);
    const Ref<ZooAnimalObject> animal = DrawnObject::GetDefObject("CR_E3").front()->Part<ZooAnimalObject>();
    EXPECT_FALSE(animal->SendToPack());
    EXPECT_EQ(OnBoard("CR_E3"), 1);

    // With something on each empty cell, the crate for feeding has no place to land and must be
    // owed. The same full board is needed for the drag out of the drawer at the end.
    for (const Ref<Cell>& cell : Board::Current()->EmptyLivingCells())
        play.Set("Soft1", std::to_string(cell->XIndex()) + "," + std::to_string(cell->YIndex()));
    play.Set("food", "2");
    ZooSystem::FeedAnimal(Kind("CR_E3"));
    ZooSystem::FeedAnimal(Kind("CR_E3"));
    EXPECT_TRUE(ZooSystem::CollectFeedReward({}));
    const auto owed = BringSceneRewards::Instance().GetRewardsByTarget(RewardTargetType::Zoo);
    ASSERT_EQ(owed.size(), 1);
    EXPECT_EQ(owed.front().PrefabName, "BOX_Feed");

    // Nor does the full board take one out of the drawer.
    OpenDrawer();
    const PixelPoint slot = OfWidget(Slot);
    play.Drag({slot, slot + Vec2{0, 60}, OfCell(32, 47)});
    play.Wait(1);
    EXPECT_EQ(ZooSystem::PackItemCount(), ZooSystem::PackCapacity());
}

TEST_F(Zoo, NutsAreForTheAnimalsAndNoBaskets) {
    int baskets = 0;
    GameActionHandler::OnAction->Connect([&](const GameAction& action) {
        if (action.type == GameActionTypeID::CollectIngredient) baskets += action.amount;
    });
    // The stock is read first, as it needn't start at 0. One tap on the middle nut then has to
    // collect its two neighbours as well, which makes the 3.
    const int before = ZooSystem::FoodCount();
    for (int x = 30; x < 33; ++x) play.Set("Z_PR_A5", std::to_string(x) + ",47");
    play.Wait(1);
    play.TapCell(31, 47);
    EXPECT_EQ(ZooSystem::FoodCount(), before + 3);
    EXPECT_EQ(baskets, 0) << "quests ask for those of the garden";
}

// The nut trees of the zoo fill up by the game's own time, wherever the player is.
TEST_F(Zoo, FoodGrowsWhileHeIsElsewhere) {
    play.Set("Z_PR_A4", "31,47");
    play.Wait(1);
    play.TapCell(31, 47);
    play.Wait(2);
    // The nuts are never collected here, so the number on the board only grows when the tree gives
    // some. An equal count after a tap means that it gave nothing.
    const auto nuts = [] { return DrawnObject::GetDefObject("Z_PR_A5").size(); };
    const std::size_t first = nuts();
    EXPECT_GE(first, 3);
    play.TapCell(31, 47);
    play.Wait(1);
    play.MoveClock(86400);
    play.Wait(1);
    play.TapCell(31, 47);
    play.Wait(1);
    EXPECT_EQ(nuts(), first) << "it has to grow again, whatever the clock says";
    // The clock is set back before he leaves, so that only the time spent away can fill the tree.
    play.MoveClock(-86400);
    play.Set("area", "Level_Home");
    // The recharge time is in seconds and the stay in hours. A tree that needs 1800 seconds would
    // give 0.5 + 0.1 = 0.6 hours, a little more than it needs.
    play.StayAway(float(Kind("Z_PR_A4").TapBehavior->RechargeTapEveryNSeconds) / 3600 + 0.1f);
    play.Set("area", "Level_Zoo");
    play.Wait(1);
    play.ClosePanels(); // what greets him
    play.TapCell(31, 47);
    play.Wait(2);
    EXPECT_GT(nuts(), first);
}
} // namespace
