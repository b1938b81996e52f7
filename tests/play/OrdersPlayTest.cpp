/*
 * Plays neighbours' orders from the wish to the reward through a GamePlay driver: goods are
 * harvested into the larder, the order is made, waits at the neighbour's door, becomes a dish on
 * the board and breaks up into its rewards. The fixture boots a game at level 6 with three known
 * neighbours on an emptied board. Tests move an OrderPage through Init, Make and Finished, by taps
 * on panels or directly through ToProduct and make, and then read board, panels and currencies.
 * Kill and Restart begin a new run, so whoever goes on after them keeps names and looks the
 * objects up again.
 */
#include "board/Board.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "definitions/EconTypes.h"
#include "definitions/LvDefinition.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/OrderDefinition.h"
#include "definitions/Rewards.h"
#include "definitions/SeasonProductManager.h"
#include "engine/Screen.h"
#include "engine/widgets/Widget.h"
#include "fog/balloons/AirBalloon.h"
#include "fog/balloons/UIPanel_Tip_AirBalloon.h"
#include "foundation/Terms.h"
#include "hud/PipManager.h"
#include "objects/NPCObject.h"
#include "objects/TimedJob.h"
#include "orders/OrderPage.h"
#include "orders/OrderWarehourse.h"
#include "orders/SeasonChange.h"
#include "orders/UIPanel_Orders.h"
#include "persistence/Commit.h"
#include "persistence/Player.h"
#include "play/driver/GamePlay.h"
#include "ui/GuideGate.h"
#include "ui/GuiManager.h"
#include "ui/Popups.h"
#include "ui/UIManager.h"

namespace {
using Worth = std::map<std::string, std::int64_t>;

// Adds to what is there, so a prefab that several rewards name is summed: 5 and then 3 of one name
// give 8. A name that is new to the map starts at 0.
void AddTo(Worth& worth, const OrderDefinition& order) {
    for (const RewardItem& reward : order.Rewards) worth[reward.PrefabName] += reward.Num;
}
// Game and helpers that the tests below share. The framework builds a new fixture for each test,
// so every one of them starts from this constructor's board.
struct Customers : testing::Test {
    GamePlay play;
    Customers() {
        play.Boot();
        play.Set("level", "6");
        // Emptied after the level is set and before the neighbours come, so that no pieces lie on
        // the cells they are put on.
        Clear();
        // The first entry spells out std::pair to give the list its element type; the braces after
        // it are converted to that.
        for (const auto& [npc, cell] : {std::pair("NPC_A", "24,9"), {"NPC_B", "26,9"}, {"NPC_C", "28,9"}}) {
            MatchObjectDefinition::GetDefinition(npc)->DiscoveryState = DiscoveryItemStateID::Discovered; // old friends
            play.Set(npc, cell);
        }
    }
    // The things on living land that aren't neighbours; with a name, just those of that prefab.
    // The vector is the function's own copy, so a caller may destroy things while walking through
    // it, as Clear does.
    static std::vector<Ref<DrawnObject>> Pieces(const std::string& name = {}) {
        std::vector<Ref<DrawnObject>> pieces = DrawnObject::GetCellObjectList();
        std::erase_if(pieces, [&](const Ref<DrawnObject>& thing) {
            return !thing->OnLivingLand() || thing->Part<NPCObject>() ||
                   (!name.empty() && thing->GetPrefabName() != name);
        });
        return pieces;
    }
    static void Clear() {
        for (const Ref<DrawnObject>& thing : Pieces()) thing->DestroyDrawnObject_Immediate();
        // Comes after the loop, so that what is committed is the emptied board.
        Commit();
    }
    // What rewards of orders the player has, or is certain to get: as pieces, in a dish, at a neighbour's door.
    static Worth Promised() {
        // The sum stays the same while an order moves on. If it brings 2 of a thing, these 2 are
        // counted from its page while that is Make or Finished, then from the dish, and at last as
        // two pieces on the board. Tests compare sums from different moments to see that nothing
        // is lost or doubled.
        Worth worth;
        // Sets the number instead of adding, because several orders may bring the same thing: 3
        // pieces that two orders name stay 3 and don't become 6. It has to run first, as the loops
        // below add to it.
        for (const OrderDefinition* order : OrderDefinition::GetOrderDefinitions())
            for (const RewardItem& reward : order->Rewards)
                worth[reward.PrefabName] = std::int64_t(Pieces(reward.PrefabName).size());
        // A dish that lies on the board still holds all rewards of its order, so they are added
        // once for each such dish.
        for (const OrderDefinition* order : OrderDefinition::GetOrderDefinitions())
            for (std::size_t i = DrawnObject::GetDefObject(order->PrefabName).size(); i > 0; --i) AddTo(worth, *order);
        // A page in Init promises nothing yet. A new wish that turns up meanwhile therefore leaves
        // the sum as it is.
        for (const Ref<OrderPage>& page : OrderPage::OrderPages())
            if (page->State() == OrderStateID::Finished || page->State() == OrderStateID::Make)
                AddTo(worth, *page->GetOrderDefinition());
        return worth;
    }
    // Puts the goods on one cell and taps them, until the larder holds enough. What is there
    // already counts too: with 1 in store and 3 asked for, it goes on from 1. The loop has no
    // limit, so cell 27,4 must be free and the tap must bring the piece into the larder.
    void Harvest(const PrefabItem& goods) {
        while (OrderWarehourse::GetMaterialCount(goods.name) < goods.num) {
            play.Set(goods.name, "27,4");
            play.Wait(0.3f);
            play.TapCell(27, 4);
            play.Wait(0.5f);
        }
    }
    // Panels would catch the tap, so they are closed first. One frame passes after the camera is
    // moved, so that the position is turned into pixels with the new view. A drag with a single
    // point is a tap.
    void TapThing(const DrawnObject& thing) {
        play.ClosePanels();
        CameraManager::SetPosition(thing.Position2D());
        play.Frames(1);
        // Where it is seen also when houses stand before it.
        play.Drag({View::ToPixels(thing.Position2D() + Vec2{0, 0.5f})});
    }
    // Finds the first page nobody has begun, and lets up to 120 seconds pass in steps of one until
    // there is one. It doesn't use the wish up: a second call gives the same page while that is
    // still in Init and first. It throws instead of returning null, so callers need no check.
    Ref<OrderPage> NextWish() {
        for (int seconds = 0; seconds < 120; ++seconds) {
            for (const Ref<OrderPage>& page : OrderPage::OrderPages())
                if (page->State() == OrderStateID::Init) return page;
            play.Wait(1);
        }
        throw std::logic_error("nobody asks for anything");
    }
};

TEST_F(Customers, TheirButtonTellsWhenSomethingIsReady) {
    const Ref<OrderPage> page = NextWish();
    for (const PrefabItem& price : page->GetOrderDefinition()->PricesList) Harvest(price);
    EXPECT_EQ(PipManager::Text("btn_Order"), "!") << "it can be made";
    const double delay = page->GetOrderDefinition()->Delay;
    // Begins the order without its panel, which pays with the goods harvested above.
    ASSERT_TRUE(page->ToProduct(false));
    // Nothing else is being made, so the next end is the end of this order.
    EXPECT_EQ(OrderPage::NextEnd(), page->make.End());
    play.Wait(float(delay));
    EXPECT_EQ(PipManager::Text("btn_Order"), "✓") << "it can be fetched";
    // With the only order finished, there is no end left to wait for.
    EXPECT_FALSE(OrderPage::NextEnd());
}

// Whenever the game is thrown out, what was made is there once: at the neighbour's, on the board, or taken.
TEST_F(Customers, GetTenOrdersAndPayOnceForEach) {
    for (int i = 0; i < 10; ++i) {
        const Ref<OrderPage> page = NextWish();
        const OrderDefinition order = *page->GetOrderDefinition(); // its table goes with the run
        const std::string who = page->producerName;
        SCOPED_TRACE(std::to_string(i) + ": " + order.PrefabName + " for " + who);
        EXPECT_LE(order.OpenLevel, 6);
        for (const PrefabItem& price : order.PricesList) Harvest(price);
        // Taken after the harvest and before the order is begun. With the rewards of this order
        // added, it is the sum that has to hold from then until the pieces lie on the board.
        Worth expected = Promised();
        AddTo(expected, order);

        TapThing(NPCObject::TryGetNPC(who)->Thing());
        play.Wait(0.5f);
        play.Tap("UIPanel_Orders/btn_Make");
        play.Press(Input::Key::Back);
        // Stops about 3 seconds before the end and then goes 4 further. An order of 30 seconds is
        // looked at after 27, when it must still be in the making, and again after 31.
        play.Wait(float(order.Delay) - 3);
        // A Ref turns false when its object is gone, so this guards the line below.
        ASSERT_TRUE(page);
        EXPECT_EQ(page->State(), OrderStateID::Make) << "it takes its time";
        play.Wait(4);
        int step = 0;
        // One tap in each round: on the dish if there is one, else on the neighbour while he holds
        // the finished order, else it is over. Neighbour, page and dishes are looked up anew every
        // time, because a Kill in the round before has replaced them.
        while (true) {
            const Ref<NPCObject> npc = NPCObject::TryGetNPC(who);
            const Ref<OrderPage> now = OrderPage::FindOrder(*npc);
            const auto& dishes = DrawnObject::GetDefObject(order.PrefabName);
            if (!dishes.empty())
                TapThing(*dishes.front());
            else if (now && now->State() == OrderStateID::Finished && now->orderPrefabName == order.PrefabName)
                TapThing(npc->Thing());
            else
                break;
            // The moment of the Kill changes with the order. For i = 0, 4 and 8 there is none, as
            // step starts at 1; for 1, 5 and 9 it comes right after the first tap, for 2 and 6
            // after the second, for 3 and 7 after a third if it comes to that.
            if (++step == i % 4) play.Kill();
            // Looks after one second in even rounds and after three in odd ones, so the sum is
            // also taken while things may still be under way.
            play.Wait(i % 2 == 0 ? 1 : 3);
            EXPECT_EQ(Promised(), expected);
        }
        // Sweeps the rewards away, so that ten rounds of them don't fill the board.
        Clear();
    }
}

// What was made waits at the neighbour's, and what it brings in the dish.
// What he lacks stands on his land: he is led there, and nobody offers it for gems.
TEST_F(Customers, LeadToGoodsThatAreRipe) {
    GuideGate::Unlock_Local(SoftGuideType::firstOrder);
    play.Wait(30);
    ASSERT_FALSE(OrderPage::OrderPages().empty());
    const Ref<OrderPage> page = OrderPage::OrderPages().front();
    // Goes the player's way, from the neighbour to the button, and tells whether the panel with
    // the tip came up.
    const auto ask = [&] {
        TapThing(page->GetProducter()->Thing());
        play.Wait(1);
        play.Tap("UIPanel_Orders/btn_Make");
        play.Wait(1);
        return bool(UIManager::GetUIByPrefabName("UIPanel_Orders_TipPanel"));
    };
    // Holds one entry for each single piece: if 2 of one thing and 1 of another are lacking, the
    // list has three entries, the first name twice.
    std::vector<std::string> missing;
    for (const PrefabItem& price : page->GetOrderDefinition()->PricesList)
        missing.insert(missing.end(), std::size_t(OrderWarehourse::Missing(price)), price.name);
    // With fewer than two, the loop would see just the text for i = 0 and never the one for goods
    // that lie there already.
    ASSERT_GT(missing.size(), 1u);
    // Asks before each piece is put down, so in round i exactly i of them are on the board. At 0
    // the upper line is empty; from 1 on it tells to collect.
    for (std::size_t i = 0; i < missing.size(); ++i) {
        EXPECT_TRUE(ask()) << i << " of them don't do";
        EXPECT_EQ(play.Says("UIPanel_Orders_TipPanel/label_DescUp"), i > 0 ? Say("quest.help.CollectIngredient") : "");
        play.ClosePanels();
        // Every second cell, 24, 26, 28 and so on, so that equal goods don't lie side by side.
        play.Set(missing[i], std::to_string(24 + 2 * i) + ",4");
    }
    // Now all that is lacking is on the board, and neither the tip nor any other panel comes up.
    EXPECT_FALSE(ask());
    EXPECT_FALSE(UIManager::HasUI());
}

// A full board holds up both steps: the finished order stays with the neighbour, and the dish
// stays whole, until there are cells for what comes out of them.
TEST_F(Customers, WaitUntilThereIsRoom) {
    play.Set("goods", "20");
    const Ref<OrderPage> page = NextWish();
    const OrderDefinition& order = *page->GetOrderDefinition();
    const NPCObject& npc = *page->GetProducter();
    ASSERT_TRUE(page->ToProduct(false));
    // Far more than the order takes, so it is finished at once.
    page->make.Shorten(100000);
    play.Wait(0.5f);
    // Puts a piece on each empty living cell and returns the cells as "x,y", the form in which
    // they are taken free again below.
    const auto fill = [&] {
        std::vector<std::string> filled;
        for (const Ref<Cell>& cell : Board::Current()->EmptyLivingCells()) {
            filled.push_back(std::to_string(cell->XIndex()) + "," + std::to_string(cell->YIndex()));
            play.Set("put", "A5 " + filled.back());
        }
        return filled;
    };
    const std::vector<std::string> filled = fill();
    TapThing(npc.Thing());
    play.Wait(1);
    EXPECT_EQ(page->State(), OrderStateID::Finished);
    // One free cell is enough for the dish, which then fills it again.
    play.Set("take", filled.front());
    play.Wait(1);
    TapThing(npc.Thing());
    play.Wait(2);
    const Ref<DrawnObject> dish = DrawnObject::GetDefObject(order.PrefabName).at(0);
    // Counted while the rewards are still inside the dish. The last line compares it with the
    // pieces that came out.
    const Worth before = Promised();
    TapThing(*dish);
    play.Wait(1);
    EXPECT_TRUE(dish) << "there is no room for what it brings";
    // Starts at 1 because the first cell was freed above. It frees 19 more, and at() throws if the
    // board had fewer than 20 empty cells.
    for (std::size_t i = 1; i < 20; ++i) play.Set("take", filled.at(i));
    play.Wait(1);
    TapThing(*dish);
    play.Wait(2);
    EXPECT_FALSE(dish);
    EXPECT_EQ(Promised(), before);
}

// A second tap on the button that begins an order meets nothing that costs something.
TEST_F(Customers, AreServedByTwoQuickTaps) {
    play.Set("Gems", "50");
    play.Set("goods", "20");
    play.Wait(60);
    const auto pages = OrderPage::OrderPages();
    // Takes an order of more than 30 seconds, so that it is surely still being made when the taps
    // are over.
    const auto slow =
        std::ranges::find_if(pages, [](const auto& one) { return one->GetOrderDefinition()->Delay > 30; });
    ASSERT_NE(slow, pages.end());
    TapThing((*slow)->GetProducter()->Thing());
    play.Wait(1);
    // Kept in a variable because the iterator found below points into it.
    const auto seen = WidgetRoot::AllSeen();
    const auto button =
        std::ranges::find(seen, "btn_Make", [](const auto& one) { return one.widget->GetObject().Name(); });
    ASSERT_NE(button, seen.end());
    const PixelPoint at = button->centre;
    // The place is remembered from before the first tap, since the panel changes under the finger.
    // The two taps after it land 80 pixels to the right and to the left, where other buttons may
    // have appeared.
    for (const Vec2 beside : {Vec2(), Vec2{80, 0}, Vec2{-80, 0}}) play.Drag({at + beside});
    play.Wait(0.1f);
    EXPECT_EQ((*slow)->State(), OrderStateID::Make);
    // Neither way of making it faster was used: the gems are all there, and the offer to shorten
    // still stands.
    EXPECT_EQ(play.Value("currencies.Gems"), "50");
    EXPECT_TRUE((*slow)->MayShorten()) << "no film was shown";
}

// The board shows first what can be done, and hands out together what is finished together.
TEST_F(Customers, GetAllThatIsFinishedAtOnce) {
    play.Set("goods", "20");
    play.Wait(90);
    const std::vector<Ref<OrderPage>> pages = OrderPage::OrderPages();
    // One wish for each of the three neighbours. The rest speaks of them by their index.
    ASSERT_EQ(pages.size(), 3u);
    play.Tap("btn_Order");
    play.Wait(1);
    const std::string first = play.Says("UIPanel_Orders/label_Name");
    // Another one changes under the finger: the button is still the same.
    const auto seen = WidgetRoot::AllSeen();
    const auto button =
        std::ranges::find(seen, "btn_Make", [](const auto& one) { return one.widget->GetObject().Name(); });
    ASSERT_NE(button, seen.end());
    // The finger goes down on the button of the first order and stays there while another order
    // begins. When it is lifted, the first order must be the one that is made.
    Input::Instance().TouchTo(1, button->centre);
    play.Frames(2);
    ASSERT_TRUE(pages[1]->ToProduct(false));
    play.Frames(2);
    Input::Instance().TouchEnd(1);
    play.Wait(1);
    EXPECT_EQ(pages[0]->State(), OrderStateID::Make);
    play.ClosePanels();
    // Two are finished together, while the third is still just a wish.
    for (int i : {0, 1}) pages[std::size_t(i)]->make.Finish();
    play.Wait(1);
    // The names are kept now, because the pages are handed out before the dishes are looked for.
    const std::vector<std::string> dishes{pages[0]->orderPrefabName, pages[1]->orderPrefabName};
    // What can be made comes first. The button that made it collects nothing when the finger taps on.
    play.Tap("btn_Order");
    play.Wait(1);
    const std::string last = play.Says("UIPanel_Orders/label_Name");
    EXPECT_NE(last, first);
    play.Tap("UIPanel_Orders/btn_Make");
    play.Wait(3);
    // The panel stays at the order it has just begun and doesn't jump to a finished one below the
    // finger.
    EXPECT_EQ(play.Says("UIPanel_Orders/label_Name"), last);
    EXPECT_EQ(pages[2]->State(), OrderStateID::Make);
    play.ClosePanels();
    // Nothing is left to be made now, so the finished ones come first. One tap on the button then
    // hands out both and closes the panel.
    play.Tap("btn_Order");
    play.Wait(1);
    EXPECT_EQ(play.Says("UIPanel_Orders/label_Name"), first);
    play.Tap("UIPanel_Orders/btn_Make");
    play.Wait(3);
    EXPECT_EQ(play.Value("panels"), "[]");
    for (const std::string& dish : dishes) {
        const auto& made = DrawnObject::GetDefObject(dish);
        ASSERT_EQ(made.size(), 1u) << dish;
        EXPECT_TRUE(GuiManager::IsWorldPositionInScreen(made.front()->Position2D())) << dish;
    }
}

// One sees it fly from the house. Until then nothing is lost, and two taps don't bring two.
TEST_F(Customers, HandOutWhatIsCollectedOnceTheBoardHasGone) {
    play.Set("goods", "20");
    // Nothing is begun between the two calls, so both give the same wish. Its name is kept as
    // text, since it is needed after the Kill.
    const std::string name = NextWish()->orderPrefabName;
    ASSERT_TRUE(NextWish()->ToProduct(false));
    OrderPage::OrderPages().front()->make.Finish();
    play.Wait(1);
    // Taps twice on the same spot and looks at once, without letting time pass: there is no dish
    // yet, and the order still counts as finished.
    const auto collect = [&] {
        UIManager::OpenUIPanel<UIPanel_Orders>({OrderPage::OrderPages().front()});
        play.Wait(1);
        const PixelPoint at = WidgetRoot::Find("UIPanel_Orders/btn_Make")->centre;
        for (int i = 0; i < 2; ++i) play.Drag({at});
        EXPECT_TRUE(DrawnObject::GetDefObject(name).empty());
        EXPECT_EQ(OrderPage::OrderPages().front()->State(), OrderStateID::Finished);
    };
    collect();
    // Ends the run between the tap and the handing out. The order must still be there afterwards,
    // to be collected again.
    play.Kill();
    play.Wait(1);
    ASSERT_EQ(OrderPage::OrderPages().front()->State(), OrderStateID::Finished);
    collect();
    play.Wait(2);
    // This time it has two seconds to arrive, and the two taps bring one dish.
    EXPECT_EQ(DrawnObject::GetDefObject(name).size(), 1u);
}

// The arrow at the very first order goes while that is made, and comes back where it is collected.
TEST_F(Customers, ShowWhereTheFirstDishIsCollected) {
    // The arrow may stay in the panel while it is transparent, so being found isn't enough: it
    // must have some alpha as well.
    const auto arrow = [] {
        const auto seen = WidgetRoot::Find("UIPanel_Orders/UI_ArrowAlways");
        return seen && seen->widget->GetObject().World().alpha > 0;
    };
    const Ref<OrderPage> page = NextWish();
    for (const PrefabItem& price : page->GetOrderDefinition()->PricesList) Harvest(price);
    UIManager::OpenUIPanel<UIPanel_Orders>({page});
    play.Wait(1);
    EXPECT_TRUE(arrow());
    play.Tap("UIPanel_Orders/btn_Make");
    play.Wait(0.1f);
    EXPECT_TRUE(WidgetRoot::Find("UIPanel_Orders/orderTipIcon"));
    EXPECT_FALSE(arrow());
    play.Wait(1);
    page->make.Finish();
    play.Wait(1);
    EXPECT_TRUE(arrow());
    // Without another tap the arrow leaves by itself within five seconds.
    play.Wait(5);
    EXPECT_FALSE(arrow());
}

// Who takes it at the door doesn't have to look for it.
TEST_F(Customers, PutTheDishWhereThePlayerSeesIt) {
    const DrawnObject& house = NPCObject::TryGetNPC("NPC_A")->Thing();
    play.Set("zoom", "50");
    for (const float aside : {0, -7}) { // there he stands at the right edge
        CameraManager::SetPosition(house.Position2D() + Vec2{aside, 0});
        play.Wait(0.1f);
        // Eight dishes in a row use up the nearest cells, so the later ones have to look further
        // away and must still stay in the picture. The second round finds the eight of the first
        // already there.
        for (int i = 0; i < 8; ++i) {
            const Ref<DrawnObject> dish = DrawnObject::TryDrop_CheckFreeCells("RC_A", house);
            // Asks for the cell the dish is bound for, as no time passes in which it could arrive.
            EXPECT_TRUE(GuiManager::IsWorldPositionInScreen(dish->TargetMetaCell().Center())) << aside << " " << i;
        }
    }
}

// A new season comes over a garden full of seeds.
TEST_F(Customers, WakeTheirSeedsByOneTap) {
    play.Set("level", "13");
    play.Wait(6);
    play.ClosePanels();
    // Looks for a seed that goes by another name in the present season. The first name is put on
    // the board, the second is what it has to become. If several fit, the last one is used.
    std::string asleep, awake;
    for (const char* seeds : {"PR_A1", "PR_D1", "PR_E1", "PR_F1", "PR_G1"}) {
        const std::string now = SeasonProductManager::FindCurSeasonChangePrefabName(seeds);
        if (!now.empty() && now != seeds) std::tie(asleep, awake) = std::pair(std::string(seeds), now);
    }
    ASSERT_NE(asleep, "");
    Clear();
    // The four lie two cells apart and just the second is tapped, yet all of them have to change.
    for (const char* cell : {"24,5", "26,5", "28,5", "30,5"}) play.Set(asleep, cell);
    play.Wait(1);
    play.TapCell(26, 5);
    play.Wait(2);
    for (const int x : {24, 26, 28, 30}) EXPECT_EQ(play.At(x, 5), awake);
}

// The garden pass ends in the same night.
TEST_F(Customers, LeaveTheirWordsToOtherThingsThatComeWithTheSeasonsSeeds) {
    play.Set("level", "13");
    play.Wait(6);
    play.Tap("UIPanel_SeasonOrder/btn_OK");
    play.Wait(1);
    // Opens the balloon's panel with words of its own before the season's gift is sent. The gift
    // must not replace these words.
    UIPanel_Tip_AirBalloon::Open({{"A5", 1}});
    UIPanel_Tip_AirBalloon::Explain("screen.pass.previous");
    play.Tap("UIPanel_SeasonOrder_Recipe/btn_OK");
    play.Wait(3);
    EXPECT_EQ(play.Says("UIPanel_Tip_AirBalloon/label_about"), Say("screen.pass.previous"));
    play.Tap("UIPanel_Tip_AirBalloon/item");
    play.Wait(3);
    EXPECT_FALSE(UIManager::HasUI()) << "he is told once";
}

// Goes through a whole year in one game, and each part builds on the one before: the wishes at
// level 6, the next level, the season's gift that comes once, then what is asked for in four
// seasons, and at last the banquets.
TEST_F(Customers, AskForWhatTheirLevelAndTheSeasonHave) {
    // Lets a minute pass for new wishes and collects their names in a set. Two equal wishes would
    // make it smaller than the number of pages.
    const auto asked = [&] {
        std::set<std::string> names;
        play.Wait(60);
        for (const Ref<OrderPage>& page : OrderPage::OrderPages()) names.insert(page->orderPrefabName);
        return names;
    };
    EXPECT_EQ(asked().size(), 3u) << "each asks for something else";
    const int level = QZUserModel::Player::Instance().curentLevel;
    // Gives exactly the experience that the present level requires, which brings the next one.
    Rewards::Grant({{"Experience", LvDefinition::GetDefinition(level)->RequireExperience}}, EnumEconEarnType::MATCH);
    play.Wait(2);
    ASSERT_EQ(play.Value("panels[0]"), "UIPanel_LevelUP");
    EXPECT_TRUE(WidgetRoot::Find("UIPanel_LevelUP/dish1")) << "what is new stands on the same page";
    play.ClosePanels();
    play.Set("level", "13");
    play.Wait(6);
    EXPECT_EQ(play.Value("panels[0]"), "UIPanel_SeasonOrder");
    play.Tap("UIPanel_SeasonOrder/btn_OK");
    play.Wait(1);
    play.Kill();                                                           // told, but not given yet: it is told again
    Popups::Ask("greeting", [] { return Popups::LeaveSeen(0.5f), true; }); // and given, whatever else greets him
    play.Wait(2);
    play.Tap("UIPanel_SeasonOrder/btn_OK");
    play.Wait(1);
    play.Tap("UIPanel_SeasonOrder_Recipe/btn_OK");
    play.Wait(1);
    EXPECT_EQ(play.Value("panels[0]"), "UIPanel_Tip_AirBalloon");
    play.Kill(); // sent is sent
    play.Wait(2);
    ASSERT_TRUE(AirBalloon::Current());
    AirBalloon::Current()->Thing().Tapped();
    play.Wait(1);
    EXPECT_EQ(DrawnObject::GetDefObject("SK3_PR").size(), 1u);
    // The moves add up: none, 80 days back, 80 days on, so the clock ends where it began. After
    // each restart there is no new announcement and still one gift.
    for (const double days : {0, -80, 80}) { // a clock that goes back to winter, and is put right, brings no more
        play.MoveClock(days * 86400);
        play.Restart();
        play.Wait(3);
        EXPECT_FALSE(UIManager::GetUIByPrefabName("UIPanel_SeasonOrder")) << days;
        EXPECT_EQ(DrawnObject::GetDefObject("SK3_PR").size(), 1u);
    }

    // Only what he knows can be asked for, if only by its seeds, and only in its season.
    const OrderDefinition& melons = *OrderDefinition::GetDefinition("RC_SU7");
    EXPECT_FALSE(melons.IsPricesUnlock());
    // One seed on the board makes the goods known, and they stay known when it is taken away
    // again.
    play.Set("PR_H1", "27,4");
    EXPECT_TRUE(melons.IsPricesUnlock());
    play.Set("take", "27,4");
    play.Set("goods", "9");
    // Puts each crop down once and takes it away, so that the orders made of them can be asked for
    // in their season.
    for (const char* goods :
         {"PR_A5", "PR_B5", "PR_C5", "PR_D5", "PR_E5", "PR_F5", "PR_G5", "PR_H5", "PR_K5", "PR_L5"}) {
        play.Set(goods, "27,4");
        play.Set("take", "27,4");
    }
    // Collects the name at the head of the list of drops in each quarter. More than one name by
    // the end shows that the list changes with the seasons.
    std::set<std::string> grown;
    for (int quarter = 0; quarter < 4; ++quarter) {
        SCOPED_TRACE(SeasonChange::NameOf(GetSeason()));
        for (const std::string& order : asked()) {
            EXPECT_TRUE(OrderDefinition::GetDefinition(order)->IsCurSeasonOrder());
            EXPECT_FALSE(OrderDefinition::GetDefinition(order)->IsBanquet()) << "the larder isn't full";
        }
        EXPECT_FALSE(OrderPage::OrderPages().empty());
        grown.insert(LvDefinition::GetWeightList().Elements().front().Element);
        // 24 * 92 hours are 92 days, about a quarter of a year.
        play.StayAway(24 * 92);
        play.Wait(3);
        EXPECT_EQ(play.Value("panels[0]"), "UIPanel_SeasonOrder");
        play.ClosePanels();
    }
    EXPECT_GT(grown.size(), 1u);

    // The same question with a fuller larder: with 9 of the goods no banquet was asked for, with
    // 200 there must be one.
    play.Set("goods", "200");
    play.StayAway(24 * 92);
    play.Wait(3);
    play.ClosePanels();
    EXPECT_TRUE(std::ranges::any_of(
        asked(), [](const std::string& order) { return OrderDefinition::GetDefinition(order)->IsBanquet(); }));
}

TEST_F(Customers, BringNoMoreSeedsOfWhatTheLarderIsFullOf) {
    play.Set("level", "6");
    // A seed can drop as long as the list of weights has an entry for it.
    const auto drops = [](const char* seed) { return LvDefinition::GetWeightList().GetPairByName(seed) != nullptr; };
    EXPECT_TRUE(drops("PR_C1") && drops("PR_A1"));
    // The larder is full of one crop, and the seed of just that one leaves the list. When
    // everything is full, all seeds come back, as the list would otherwise be empty.
    OrderWarehourse::Push("PR_C5", 100);
    EXPECT_TRUE(!drops("PR_C1") && drops("PR_A1"));
    play.Set("goods", "100");
    EXPECT_TRUE(drops("PR_C1") && drops("PR_A1")) << "something has to fall out of a chest of seeds";
}
} // namespace
