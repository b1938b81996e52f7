/*
 * Plays a simulated game through GamePlay and checks what the shop and the monthly basket sell,
 * give and remember. A test boots the game, opens a window or sets a state by name, lets game time
 * pass, and then compares gems, coins, window names or the saved ShopSaveUnit. The order matters:
 * purchases and windows get a Wait before they are checked, or the old state would be read. The
 * basket tests share a fixture whose Take and Left tell what a day brought and how many days
 * remain. Sleeping, staying away and setting the clock are separate ways to move time.
 */
#include "bridge/local/ServiceMemory.h"
#include "engine/widgets/Controls.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "FreshFolder.h"
#include "persistence/Commit.h"
#include "play/driver/GamePlay.h"
#include "purchases/Billing.h"
#include "purchases/InnerMetrics.h"
#include "purchases/OtherProgress.h"
#include "purchases/shop/MonthCard.h"
#include "purchases/shop/ShopSaveUnit.h"
#include "purchases/shop/UIPanel_NewShop.h"
#include "purchases/ShopSaveManager.h"
#include "Purse.h"
#include "QuietRun.h"
#include "ui/UIManager.h"

namespace {
// Seconds of play granted for a purchase or a window to arrive. Slower things wait for a multiple
// of it.
constexpr float Soon = 2;
// In seconds, as MoveClock and Sleep count. StayAway counts in hours, so its 24 is one Day here.
constexpr double Day = 86400;

// Everything in the shop, once, in the middle of a game and of the year.
TEST(Shop, SellsAllThatStandsInIt) {
    GamePlay play;
    play.MoveClock(700 * Day);
    play.Boot();
    play.Set("level", "12");
    play.Wait(1);
    play.ClosePanels(); // the coat of the season
    play.Tap("btn_Diamond_Add");
    play.Wait(1);
    EXPECT_EQ(play.Value("panels[0]"), "UIPanel_NewShop");
    const auto gems = UIManager::TryGetUI<UIPanel_NewShop>()->data.gems;
    ASSERT_EQ(gems.size(), 5u);
    // The widgets are numbered from one and the list from zero, so gems[0] is bought at gems_1.
    // The list was copied above and stays the same while the purchases change the shop.
    for (std::size_t i = 0; i < gems.size(); ++i) {
        const int before = Gems();
        play.Tap("UIPanel_NewShop/gems_" + std::to_string(i + 1) + "/btn_Buy");
        play.Wait(Soon);
        EXPECT_EQ(Gems(), before + gems[i].NumberOfGems) << gems[i].SaveID;
        // Every purchase is answered by a popup, which has to go before the next button is tapped.
        play.Tap("UIPanel_EasyPopup/btn");
        play.Wait(1);
    }
    for (const Pack& pack : UIManager::TryGetUI<UIPanel_NewShop>()->data.baskets) {
        // A subscription brings its goods day by day, so the sum below would not fit it.
        if (!pack.IsSold() || pack.product.SubscriptionDays > 0) continue;
        const int before = Gems();
        Billing::TryMakePurchase(pack.product);
        play.Wait(Soon);
        // This counts on gems being the first item of the bundle. A pack that lists something else
        // first would fail here although it was delivered.
        EXPECT_EQ(Gems(), before + pack.product.BundleItems[0].Num) << pack.name;
    }
    EXPECT_TRUE(ShopSaveManager::Instance().IsBuyToday("remoteconfig_packshop_62"));
}

// Once the free coins are taken, a pack for money comes below the finger that still taps.
TEST(Shop, SellsNothingByATapTooMany) {
    GamePlay play;
    play.Boot();
    play.Set("level", "12");
    play.Wait(1);
    play.ClosePanels();
    UIManager::OpenUIPanel("UIPanel_NewShop");
    play.Wait(1);
    const auto all = WidgetRoot::AllSeen();
    const auto free = std::ranges::find_if(all, [](const WidgetRoot::Seen& seen) {
        const auto* button = dynamic_cast<const Button*>(seen.widget);
        return button && button->caption.text == ScriptLocalization::Get("common.button.claim");
    });
    ASSERT_NE(free, all.end());
    // The place is kept and not the button, because the case is about whatever lies there after
    // the list has moved.
    const PixelPoint at = free->centre;
    const int before = Coins();
    // Four quick taps and two slow ones, all on the same point. Just the first may count: the
    // coins rise by 10 once, and no purchase is made.
    for (const int frames : {6, 6, 6, 6, 60, 60}) {
        play.Drag({at});
        play.Frames(frames);
    }
    play.Wait(Soon);
    EXPECT_EQ(Coins(), before + 10);
    EXPECT_EQ(InnerMetrics::Instance().NumPurchasesMade, 0);
    // After a pause the same point must work again, so the protection may delay the pack but not
    // lock it.
    play.Drag({at});
    play.Wait(Soon);
    EXPECT_EQ(InnerMetrics::Instance().NumPurchasesMade, 1) << "who means it buys it";
}

// The film brings 2 gems, rests for up to two hours and can be seen twice a day. Each step below
// moves time in another way and asks again.
TEST(Shop, ItsFilmRestsAndComesAgainTheNextDay) {
    GamePlay play;
    play.Boot();
    play.Wait(Soon);
    // One try to see the film, answered with the gems it brought: 2 when it was there, 0 when not.
    // The shop is opened anew each time, so its list is built from the present state.
    const auto watch = [&] {
        const int before = Gems();
        play.ClosePanels();
        UIManager::OpenUIPanel("UIPanel_NewShop");
        play.Wait(1);
        const Pack film = UIManager::TryGetUI<UIPanel_NewShop>()->data.baskets.at(0);
        // Without something to call, the try simply counts as 0.
        if (film.takeFrom) film.takeFrom({});
        play.Wait(Soon);
        return Gems() - before;
    };
    EXPECT_EQ(watch(), 2);
    EXPECT_EQ(watch(), 0) << "it rests";
    play.Sleep(7200);
    EXPECT_EQ(watch(), 2);
    // The count of the day has to come from the save: two hours later the rest is over, but both
    // films of the day are used up.
    play.Restart();
    play.Sleep(7200);
    EXPECT_EQ(watch(), 0) << "two a day";
    play.StayAway(24);
    play.Wait(Soon);
    EXPECT_EQ(watch(), 2);
    // The clock was far ahead, and is put right.
    play.MoveClock(-300 * Day);
    // The last film now seems to lie 300 days ahead. That must not lock it for 300 days: it rests
    // as usual and is back two hours later.
    play.StartDevice();
    play.Restart();
    EXPECT_EQ(watch(), 0);
    play.Sleep(7200);
    EXPECT_EQ(watch(), 2);
}

// With advertisements gone and purchases locked, the coins of the day are the last thing to be
// had. Once they are taken, the button that opened the shop before must open nothing.
TEST(Shop, OpensNoEmptyWindow) {
    GamePlay play;
    play.Boot();
    play.Set("level", "4");
    play.Wait(Soon);
    play.ClosePanels();
    play.Service("ads", "none");
    *Game::NoPurchaseModeOn = true;
    play.Tap("btn_Diamond_Add");
    play.Wait(1);
    play.Tap("UIPanel_NewShop/btn"); // the coins of the day
    play.Wait(Soon);
    play.ClosePanels();
    play.Tap("btn_Diamond_Add");
    play.Wait(1);
    EXPECT_FALSE(UIManager::HasUI());
}

// Fixture with a game of its own for each test. It does not boot the game: a test calls Boot or
// Buy before the other steps, which need a running game.
class MonthlyBasket : public testing::Test {
protected:
    GamePlay play;
    // What there is to take just now, as often as one may try.
    int Take() {
        // Read before the first wait, so gems that arrive during it are counted too.
        const int before = Gems();
        play.Wait(Soon);
        play.ClosePanels();
        MonthCard::OpenClaim();
        play.Wait(1);
        // The second round taps again if the window is still there. A day that could be claimed
        // twice would show as 20 instead of 10.
        for (int i = 0; i < 2; ++i) {
            if (UIManager::GetUIByPrefabName("UIPanel_MonthCard_Claim"))
                play.Tap("UIPanel_MonthCard_Claim/m_Btn_Claim");
            play.Wait(1);
        }
        return Gems() - before;
    }
    void Buy() {
        play.Boot();
        BuyHere();
    }
    // Sets the clock by some days, then starts the device and the game again. The starts are
    // needed: with MoveClock alone a running game keeps its own time, as
    // FollowsWhoeverSetsTheClock shows.
    void StartDevice(double movedDays) {
        play.MoveClock(movedDays * Day);
        play.StartDevice();
        play.Restart();
    }
    // Buys the first basket in a game that already runs, and leaves the claim window open that
    // comes by itself. Take can follow directly, since it closes the windows first.
    void BuyHere() {
        UIManager::OpenUIPanel("UIPanel_BuyMonthCard");
        play.Wait(1);
        play.Tap("UIPanel_BuyMonthCard/UI_MonthCard_1/btn");
        play.Wait(Soon);
        EXPECT_EQ(play.Value("panels[0]"), "UIPanel_MonthCard_Claim");
    }
    // Needs a basket, since Pass() is null without one. An empty basket still has a pass for a
    // while and answers 0.
    static int Left() { return ShopSaveUnit::Pass()->DaysLeft(); }
};
// Gems that the first basket brings on a day. The second one, dailypass2, brings 22.
constexpr int ADay = 10;

TEST_F(MonthlyBasket, BringsItsGoodsOnEachOfThirtyDaysOnce) {
    Buy();
    EXPECT_EQ(Take(), ADay);
    play.Kill();
    EXPECT_EQ(Take(), 0) << "what was taken is saved at once";
    EXPECT_EQ(Left(), 29);
    play.StayAway(24);
    play.Wait(2 * Soon);
    EXPECT_EQ(play.Value("panels[0]"), "UIPanel_MonthCard_Claim") << "it comes by itself";
    EXPECT_EQ(Take(), ADay);
    // Days count from 0. Day 1 was taken just before, so three days later it is day 4; days 2 and
    // 3 are lost, and 30 - 5 leaves 25.
    play.StayAway(72);
    EXPECT_EQ(Take(), ADay);
    EXPECT_EQ(Left(), 25) << "two days were missed";
    EXPECT_FALSE(ShopSaveUnit::Instance().HasClaimed(3));
    EXPECT_TRUE(ShopSaveUnit::Instance().HasClaimed(4));

    // Another one waits until this one is empty.
    play.Set("buy", "dailypass2");
    play.Wait(Soon);
    EXPECT_EQ(Left(), 25);
    // Days 5 to 29 are 25 more gifts, which bring the 25 days left down to 0.
    for (int day = 5; day < 30; ++day) {
        play.StayAway(24);
        EXPECT_EQ(Take(), ADay) << day;
    }
    EXPECT_EQ(Left(), 0);
    play.Restart();
    play.Wait(Soon);
    // The waiting basket starts on the same day the first one ended, with its own 22 gems and its
    // own 30 days.
    EXPECT_EQ(Take(), 22);
    EXPECT_EQ(Left(), 29);
}

TEST_F(MonthlyBasket, ComesAtHomeOnceWhenTheDayBeganElsewhere) {
    Buy();
    // In both rounds the day changes while he is in another area, and the window must come once he
    // is home, then stay away after Back. The second round lets one more day pass before the
    // window had its chance, which must not make it come twice.
    for (const bool sleepsAgain : {false, true}) {
        SCOPED_TRACE(sleepsAgain);
        EXPECT_EQ(Take(), ADay);
        play.ClosePanels();
        play.Set("area", "Level_Zoo");
        play.Sleep(Day);
        play.Wait(Soon);
        play.ClosePanels();
        play.Set("area", "Level_Home");
        if (sleepsAgain) play.Sleep(Day); // before it could come
        play.Wait(2 * Soon);
        EXPECT_EQ(play.Value("panels[0]"), "UIPanel_MonthCard_Claim");
        play.Press(Input::Key::Back);
        play.Wait(2 * Soon);
        EXPECT_FALSE(UIManager::GetUIByPrefabName("UIPanel_MonthCard_Claim"));
    }
}

TEST_F(MonthlyBasket, SellsNoOtherAsItsLastGiftIsTaken) {
    Buy();
    play.Set("level", "5");
    play.StayAway(24);
    play.Wait(Soon);
    play.ClosePanels();
    // Leaves a single day, so the claim below takes the last gift and the end window follows.
    play.Set("basket", "1");
    for (const char* area : {"Level_Zoo", "Level_Home", "Level_Zoo", "Level_Home", "Level_Zoo", "Level_Home"})
        play.Set("area", area);
    MonthCard::OpenClaim(); // before it offers itself
    play.Wait(1);
    play.Tap("UIPanel_MonthCard_Claim/m_Btn_Claim");
    play.Wait(1);
    play.Press(Input::Key::Back);
    play.Wait(Soon);
    EXPECT_EQ(play.Value("panels[0]"), "UIPanel_MonthCard_End");
    play.Press(Input::Key::Back);
    // The offer to buy another basket would be unwelcome right after the farewell, so it has to
    // stay away for these 90 seconds.
    play.Wait(90);
    EXPECT_FALSE(UIManager::GetUIByPrefabName("UIPanel_BuyMonthCard"));
}

// Locked purchases empty the shop of everything for sale, but what is already paid for must remain
// within reach: his basket is still listed and still opens its claim window.
TEST_F(MonthlyBasket, IsStillFoundWhenPurchasesAreLocked) {
    Buy();
    play.Wait(Soon);
    play.ClosePanels();
    *Game::NoPurchaseModeOn = true;
    play.Wait(1);
    play.Tap("btn_Diamond_Add");
    play.Wait(1);
    const Ref<UIPanel_NewShop> shop = UIManager::TryGetUI<UIPanel_NewShop>();
    ASSERT_TRUE(shop);
    EXPECT_TRUE(shop->data.gems.empty());
    // A copy, so that the entry found in it stays valid while take opens another window.
    const std::vector<Pack> baskets = shop->data.baskets;
    EXPECT_TRUE(std::ranges::none_of(baskets, &Pack::IsSold));
    const auto his = std::ranges::find(baskets, Say("SceneUI/PremiumShop/MonthlyCardTitle"), &Pack::name);
    ASSERT_NE(his, baskets.end());
    his->take();
    play.Wait(1);
    EXPECT_EQ(play.Value("panels[0]"), "UIPanel_MonthCard_Claim");
}

// The store needs a moment until its window is there.
TEST_F(MonthlyBasket, IsPaidForOnceHoweverManyFingersTap) {
    play.Boot();
    UIManager::OpenUIPanel("UIPanel_BuyMonthCard");
    play.Wait(1);
    // The store's window needs a second, and the three taps come 0.2 seconds apart, so all of them
    // fall into the gap. The last one aims at the other basket, since the lock must hold for both.
    play.Service("latency", "1");
    for (const char* basket : {"1", "1", "2"}) {
        play.Tap(std::string("UIPanel_BuyMonthCard/UI_MonthCard_") + basket + "/btn");
        play.Wait(0.2f);
    }
    play.Wait(3 * Soon);
    EXPECT_EQ(InnerMetrics::Instance().NumPurchasesMade, 1);
    EXPECT_EQ(ServiceMemory::Get("orders").Items().size(), 1u);
}

// While one is on its way no other is sold. Who has paid for a second one all the same sees that it comes next.
TEST_F(MonthlyBasket, ASecondOneBeginsWhenTheFirstIsEmpty) {
    play.Boot();
    play.Service("payments", "hold");
    UIManager::OpenUIPanel("UIPanel_BuyMonthCard");
    play.Wait(1);
    play.Tap("UIPanel_BuyMonthCard/UI_MonthCard_1/btn");
    play.Wait(2);
    // The whole list is counted, because an order on its way for one basket must lock the other as
    // well.
    const auto sold = std::ranges::count_if(UIManager::TryGetUI<UIPanel_MonthCard>("UIPanel_BuyMonthCard")->data.packs,
                                            [](const Pack& pack) { return pack.state != Pack::State::Locked; });
    EXPECT_EQ(sold, 0);
    play.Service("payments", "");
    play.Restart();
    play.Wait(Soon);
    ASSERT_TRUE(ShopSaveUnit::HasDailyPass());
    const Silence silence;
    play.Set("buy", "dailypass2");
    play.Wait(Soon);
    // Counts the baskets marked as coming next. The shop is opened anew for it, since the note is
    // part of the list it shows.
    const auto waiting = [&] {
        play.ClosePanels();
        UIManager::OpenUIPanel("UIPanel_NewShop");
        play.Wait(1);
        return std::ranges::count(UIManager::TryGetUI<UIPanel_NewShop>()->data.baskets, Say("window.shop.monthly.next"),
                                  &Pack::note);
    };
    EXPECT_EQ(waiting(), 1);
    play.StayAway(24 * 30);
    EXPECT_EQ(Take(), ADay);
    EXPECT_EQ(Left(), 0);
    play.ClosePanels();
    play.Wait(Soon);
    ASSERT_TRUE(ShopSaveUnit::HasDailyPass()) << "without a restart, and without another one for sale";
    EXPECT_EQ(ShopSaveUnit::Pass()->SaveId, "dailypass2");
    EXPECT_EQ(waiting(), 0);
    GameRun::Current().errors.Clear();
}

// The store's window was open when the game ended: nothing was paid, and he may buy as soon as the store says so.
TEST_F(MonthlyBasket, IsForSaleAgainAfterAVisitThatBoughtNothing) {
    play.Boot();
    play.Service("payments", "ask");
    play.Set("buy", "dailypass");
    // Cut off before the game is killed, so that the next start cannot ask the store what became
    // of the order.
    play.Service("offline", "true");
    play.Kill();
    play.Wait(Soon);
    play.ClosePanels();
    const auto isSold = [] {
        const Ref<UIPanel_MonthCard> panel = UIManager::TryGetUI<UIPanel_MonthCard>("UIPanel_BuyMonthCard");
        return panel && panel->data.packs.at(0).state != Pack::State::Locked;
    };
    UIManager::OpenUIPanel("UIPanel_BuyMonthCard");
    play.Wait(1);
    EXPECT_FALSE(isSold()) << "nobody knows";
    play.Service("offline", "false");
    // Long enough for the game to ask the store again by itself. The window is not reopened, so
    // the open one has to follow the answer.
    play.Wait(70);
    EXPECT_TRUE(isSold());
}

// A garden from before both were bought gets one after the other.
TEST_F(MonthlyBasket, TwoThatAProgressLacksComeInARow) {
    play.Boot();
    // The progress as it was before any purchase. Going on with it later leaves the store as the
    // one place that knows of both baskets.
    const Json without = SavedOnline();
    const Silence silence;
    play.Set("buy", "dailypass");
    // The first basket has run out by now, so the second is bought without having to wait. Both
    // count as unused again for the older progress.
    play.StayAway(24 * 31);
    play.Wait(Soon);
    play.Set("buy", "dailypass2");
    play.Wait(Soon);
    GoOnWith(play, without);
    EXPECT_EQ(Left(), 30);
    // Which of the two comes first is left open. The test just asks that the other one follows.
    const std::string first = ShopSaveUnit::Pass()->SaveId;
    Take();
    // Day 0 was taken just now, so 29 days later the last gift is due and 0 days are left.
    play.StayAway(24 * 29);
    Take();
    EXPECT_EQ(Left(), 0);
    play.ClosePanels();
    play.Wait(Soon);
    EXPECT_EQ(Left(), 30);
    EXPECT_NE(ShopSaveUnit::Pass()->SaveId, first);
    GameRun::Current().errors.Clear();
}

// What was claimed belongs to the progress, what was paid belongs to the player. The save without
// the basket gets it whole, with 30 days and day 0 unclaimed; the save with it comes back with 29
// days and nothing more to take today.
TEST_F(MonthlyBasket, GoesWithEachProgress) {
    play.Boot();
    const Json without = SavedOnline();
    play.Set("buy", "dailypass");
    EXPECT_EQ(Take(), ADay);
    const Json with = SavedOnline();
    GoOnWith(play, without);
    EXPECT_EQ(Left(), 30) << "he has paid for it";
    EXPECT_FALSE(ShopSaveUnit::Instance().HasClaimed(0));
    GoOnWith(play, with);
    EXPECT_EQ(Left(), 29);
    EXPECT_EQ(Take(), 0);
    EXPECT_TRUE(ShopSaveUnit::Instance().HasClaimed(0));
}

// The device's clock may be anything, and be put right later.
TEST_F(MonthlyBasket, FollowsWhoeverSetsTheClock) {
    play.Boot();
    StartDevice(300);
    BuyHere();
    EXPECT_EQ(Take(), ADay);
    // The moves add up to one day ahead (1 - 1 + 3 - 2), so the clock then stands 301 days too
    // far. That is why the next start goes back by 301.
    for (const double moved : {1., -1., 3., -2.}) {
        play.MoveClock(moved * Day);
        EXPECT_EQ(Take(), 0) << "time goes on as before";
    }
    StartDevice(-301);
    EXPECT_EQ(Take(), 0);
    EXPECT_EQ(Left(), 29);
    play.StayAway(24);
    EXPECT_EQ(Take(), ADay);
    // Together these are one day forward, so one more gift is due. With the gift before, the 29
    // days left go down to 27.
    StartDevice(100);
    StartDevice(-99);
    EXPECT_EQ(Take(), ADay);
    EXPECT_EQ(Left(), 27);
}

// Its clock begins long ago, and he plays for some days until a network puts it right.
TEST_F(MonthlyBasket, OutlivesAnEmptyBattery) {
    Buy();
    EXPECT_EQ(Take(), ADay);
    StartDevice(-300);
    for (int day = 1; day <= 3; ++day) {
        play.StayAway(24);
        EXPECT_EQ(Take(), ADay) << day;
    }
    // Puts the clock right again. The gifts go on without a gap or a double: day 0 and days 1 to 6
    // are seven, and 30 - 7 leaves 23.
    StartDevice(300);
    for (int day = 4; day <= 6; ++day) {
        play.StayAway(24);
        EXPECT_EQ(Take(), ADay) << day;
    }
    EXPECT_EQ(Left(), 23);
}

// No two clocks say quite the same, and one of them was put right long ago.
TEST_F(MonthlyBasket, StaysWhereAnotherDeviceIsAFewMinutesBehind) {
    const FreshFolder other;
    play.Boot();
    play.AddDevice(other.path);
    // There and back again: the date is as before, but this device now has a corrected clock
    // behind it, which the other one lacks.
    StartDevice(300);
    StartDevice(-300);
    play.StayAway(24 * 5 + 0.5f);
    BuyHere();
    EXPECT_EQ(Take(), ADay);
    // Ten minutes back, so the other device's clock stands before the moment of the purchase and
    // of the claim. The basket must neither vanish there nor give the day's goods again.
    play.MoveClock(-600);
    play.StartDevice();
    play.ChangeDevice();
    EXPECT_EQ(Take(), 0);
    EXPECT_EQ(Left(), 29);
}

TEST_F(MonthlyBasket, IsReadFromItsOlderRecord) {
    play.Boot();
    QZBinaryWriter empty, old;
    empty(ShopSaveUnit::Instance());
    // Without a basket the record stays this short. The size is pinned because saves are read byte
    // by byte.
    EXPECT_EQ(empty.Bytes().size(), 6u);
    const auto ago = [](int days) { return std::uint64_t((TimerService::UtcNow() - days * Day).UnixSeconds()); };
    // The two times lie four days and one day back. Once read, the basket has its full 30 days
    // before it and can be claimed today.
    old(1, false, true, ago(4), ago(1));
    QZBinaryReader reader(old.Bytes());
    reader(ShopSaveUnit::Instance());
    EXPECT_EQ(Left(), 30);
    EXPECT_EQ(Take(), ADay);

    // Later ones knew how many gems it brings, but not what else; the first of them not when it was looked at.
    for (const int format : {1, 2}) {
        SCOPED_TRACE(format);
        const std::int64_t yesterday = (TimerService::UtcNow() - Day).Ticks();
        QZBinaryWriter later;
        later(2, false, true, std::uint64_t(0), std::uint64_t(0), format, 25, 30, 0, 30, yesterday, std::int64_t(0));
        // The second format ends with one more time. Leaving it out for the first checks that the
        // reader does not look for it there.
        if (format > 1) later(yesterday);
        QZBinaryReader again(later.Bytes());
        again(ShopSaveUnit::Instance());
        EXPECT_EQ(Left(), 30);
        // The record tells of no goods besides the gems, so the reader has to add the others to
        // arrive at three.
        EXPECT_EQ(ShopSaveUnit::Pass()->GoodsOfADay().size(), 3u);
    }
}

TEST_F(MonthlyBasket, HasACoinForWhoOnlyLooks) {
    play.Boot();
    const auto coins = [] { return Coins(); };
    for (int day = 0; day < 2; ++day) {
        const int before = coins();
        play.ClosePanels();
        UIManager::OpenUIPanel("UIPanel_BuyMonthCard");
        play.Wait(1);
        play.Tap("UIPanel_BuyMonthCard/m_Btn_FreeItem");
        play.Wait(1);
        // Tap throws when there is nothing to tap, which shows that the free item is gone until
        // the next day.
        EXPECT_THROW(play.Tap("UIPanel_BuyMonthCard/m_Btn_FreeItem"), std::exception);
        EXPECT_EQ(coins(), before + 10);
        play.StayAway(24);
    }
}

TEST_F(MonthlyBasket, SaysThatItIsEmptyWhenItsLastDayWasTaken) {
    Buy();
    EXPECT_EQ(Take(), ADay);
    // Day 29 is the last of the thirty, so this gift empties the basket.
    play.StayAway(24 * 29);
    EXPECT_EQ(Take(), ADay);
    play.Tap("UIPanel_MonthCard_Claim/btn_Close");
    play.Wait(2 * Soon);
    ASSERT_EQ(play.Value("panels[0]"), "UIPanel_MonthCard_End");
    // Days on which something was taken, not days that passed: the first and the last make 2.
    EXPECT_EQ(UIManager::TryGetUI<UIPanel_MonthCard_End>()->data.collected, 2);
}

TEST_F(MonthlyBasket, SaysOnceThatItIsEmpty) {
    Buy();
    play.Set("level", "4");
    EXPECT_EQ(Take(), ADay);
    play.StayAway(24 * 31);
    play.Set("peace", "0");
    play.Wait(6 * Soon); // the next land is shown before
    ASSERT_EQ(play.Value("panels[0]"), "UIPanel_MonthCard_End");
    EXPECT_EQ(UIManager::TryGetUI<UIPanel_MonthCard_End>()->data.collected, 1);
    play.Restart();
    // Gathers the front window of each minute, so it does not matter when the offer comes, just
    // that it comes and the farewell does not.
    std::set<std::string> shown;
    for (int minute = 0; minute < 4; ++minute) {
        play.Set("peace", "0");
        play.Wait(60);
        shown.insert(play.Value("panels[0]"));
        play.Press(Input::Key::Back);
    }
    EXPECT_FALSE(shown.contains("UIPanel_MonthCard_End"));
    EXPECT_TRUE(shown.contains("UIPanel_BuyMonthCard")) << "he may want another";
}

// The values of "basket" in turn: a number sets the days left, "today" makes today's goods
// claimable again, and "none" removes the basket. "today" gives no day back: 3 days become 2 by
// collecting and stay 2.
TEST(Basket, IsWhatTestersSay) {
    GamePlay play;
    play.Boot();
    play.Set("buy", "dailypass");
    play.Wait(3);
    ASSERT_TRUE(ShopSaveUnit::HasDailyPass());
    play.Set("basket", "3");
    EXPECT_EQ(ShopSaveUnit::Pass()->DaysLeft(), 3);
    ShopSaveUnit::CollectToday();
    EXPECT_FALSE(ShopSaveUnit::DailyPassReceiveInToday());
    play.Set("basket", "today");
    EXPECT_TRUE(ShopSaveUnit::DailyPassReceiveInToday());
    EXPECT_EQ(ShopSaveUnit::Pass()->DaysLeft(), 2);
    play.Set("basket", "none");
    EXPECT_FALSE(ShopSaveUnit::Pass());
}
} // namespace
