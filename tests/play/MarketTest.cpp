/*
 * Plays the game through a GamePlay driver and checks what the market sells, what buying does to
 * goods and money, the switch that forbids purchases, and gift codes. A test lays down a state
 * with Set, acts either on MarketManager directly or by tapping panels, lets time pass with Wait
 * or Sleep, and compares amounts read before and after. Restart and Kill stand between act and
 * check where something has to be saved. Stock changes with refreshes, restarts and the clock, so
 * most tests look a product up again by its name and keep a handle only where the old product
 * itself matters.
 */
#include "board/DrawnObject.h"
#include "bridge/TarvoSdkListener.h"
#include "definitions/BringSceneRewards.h"
#include "definitions/Currencies.h"
#include "definitions/SeasonProductManager.h"
#include "foundation/Clock.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "objects/CastleObject.h"
#include "objects/Worker.h"
#include "OnBoard.h"
#include "play/driver/GamePlay.h"
#include "purchases/Billing.h"
#include "purchases/market/MarketDraws.h"
#include "purchases/market/MarketManager.h"
#include "purchases/market/UIPanel_Market.h"
#include "ui/GuideGate.h"
#include "ui/Parts.h"
#include "ui/Templates.h"
#include "ui/UIManager.h"

namespace {
// A new fixture is built for each test, so each begins at level 12 with 100000 coins and 5000
// gems, whatever the test before it bought.
struct MarketPlay : testing::Test {
    GamePlay play;
    MarketPlay() {
        play.Boot();
        play.Set("level", "12");
        play.Set("Coins", "100000");
        play.Set("Gems", "5000");
        play.Wait(2);
    }
    // Asked for anew at each use, so that no test holds a reference across a Restart or Kill.
    static MarketManager& It() { return MarketManager::Instance(); }
    // The first match in the order of GetMarkets wins if several slots sell the same thing. A
    // missing thing throws, so the test fails with its name instead of going on with nothing.
    static MarketManager::Product Find(const std::string& thing) {
        for (const auto& product : It().GetMarkets())
            if (product->Weight_Uid == thing) return product;
        throw std::runtime_error("the market doesn't sell " + thing);
    }
    static int Amount(const std::string& money) {
        return Currencies::GetCurrencyAmount(UIHelper::GetCurrencyIDByString(money));
    }
    int Count(const std::string& thing) { return OnBoardOrComing(thing); }
    // Returns one second after the code was sent and leaves the panels open. With a latency of 3
    // the answer is therefore still on its way, which a test below relies on, and whoever enters
    // several codes has to close the panels in between.
    void EnterCode(const char* code) {
        UIManager::OpenUIPanel("UIPanel_Settings");
        play.Wait(1);
        play.Tap("UIPanel_Settings/btn_CDKey");
        play.Wait(1);
        play.Type("UIPanel_InputCDKey/input_CDKey", code);
        play.Tap("UIPanel_InputCDKey/btn");
        play.Wait(1);
    }
};

// All that home sells: each is paid once, and nothing is lost.
TEST_F(MarketPlay, SellsEachSlotForItsPrice) {
    std::set<std::string> paidWith;
    const auto buyAll = [&](TabType tab) {
        // Buys from a slot until it is no longer on sale, and checks after each purchase the
        // stock, the goods and the purse.
        for (const auto& product : It().OnTab(tab)) {
            const std::string what = product->Weight_Uid + " for " + product->Price.name;
            // A product with a kind is counted among the things, one without as a currency, so the
            // same check below serves both.
            const auto count = [&] { return product->kind ? Count(product->Weight_Uid) : Amount(product->Weight_Uid); };
            while (product->IsOnSale()) {
                // Read afresh for each purchase, as the one before has changed all three.
                const int left = product->Capacity, before = count(), purse = Amount(product->Price.name);
                EXPECT_TRUE(It().Buy(product, {})) << what;
                // Comes with no time in between. That the stock then falls by just one shows that
                // the refused call took nothing either.
                EXPECT_FALSE(It().Buy(product, {})) << what << ": a second tap buys nothing";
                // A film has to run before its goods come, so it gets five seconds. After other
                // purchases half a second is enough for the next one to be accepted.
                play.Wait(product->IsForFilm() ? 5 : 0.5f);
                EXPECT_EQ(product->Capacity, left - 1) << what;
                EXPECT_EQ(count(), before + product->Amount) << what;
                // What is free or paid with a film takes nothing from the purse, so there is no
                // sum to compare.
                if (product->Price && !product->IsForFilm())
                    EXPECT_EQ(Amount(product->Price.name), purse - product->Price.num) << what;
                paidWith.insert(product->Price.name);
                // One purchase is enough for a permanent slot. The others are bought empty.
                if (product->slot->IsPermanent) break;
            }
        }
    };
    // One stock needn't hold every way of paying, so four are bought up in turn.
    for (int round = 0; round < 4; ++round) {
        It().Refresh();
        for (const TabType tab : {TabType::Coins, TabType::Supplies, TabType::Building, TabType::Magic}) buyAll(tab);
    }
    // Without this the test would also pass if the tabs were empty or had only one sort of price.
    EXPECT_TRUE(paidWith.contains("") && paidWith.contains("ad") && paidWith.contains("Coins") &&
                paidWith.contains("Crystals"));
}

// The stock has to outlast a restart and a kill, and to be full again after 18:00, after midnight
// and after a paid reset.
TEST_F(MarketPlay, KeepsWhatIsSoldUntilItIsFilledUp) {
    // The full capacity is noted here, before anything is bought. The product is looked up at each
    // call, because a restart or a new stock may have replaced it.
    const auto isFull = [whole = Find("CH_Free")->Capacity] { return Find("CH_Free")->Capacity == whole; };
    const auto take = [&] {
        // A purchase right after another of the same product is refused, so each take first lets a
        // second pass.
        play.Wait(1);
        EXPECT_TRUE(It().Buy(Find("CH_Free"), {}));
        EXPECT_FALSE(isFull());
    };
    take();
    play.Restart();
    EXPECT_FALSE(isFull());
    play.Kill();
    EXPECT_FALSE(isFull()) << "it was saved at once";
    // From noon this leads just past 18:00. The seven hours further down lead from there to about
    // one in the morning, so each sleep crosses one refill.
    play.Sleep(6 * 3600 + 1); // noon has become evening
    EXPECT_TRUE(isFull());
    take();
    play.Sleep(7 * 3600); // past midnight
    EXPECT_TRUE(isFull());

    take();
    // Read just before the reset, so that the 99 gems are the only difference.
    const int gems = Amount("Gems");
    EXPECT_TRUE(It().ResetForGems());
    EXPECT_EQ(Amount("Gems"), gems - 99);
    EXPECT_TRUE(isFull());

    // A new level may change what the slots can offer, and no tab may be left empty by that after
    // the next start.
    play.Set("level", "13");
    play.Restart();
    for (const TabType tab : {TabType::Coins, TabType::Supplies, TabType::Building, TabType::Magic})
        EXPECT_FALSE(It().OnTab(tab).empty()) << "after a new level";
}

// Each slot that costs 75 draws from the crops that he knows, and so do all others once more.
TEST_F(MarketPlay, RepeatsCropsInDearerSlotsAlone) {
    // One object serves all three counts, because it remembers what was drawn. The order of the
    // counts below is therefore part of the test.
    MarketDraws draws;
    const auto count = [&](int price) {
        MarketDefinition slot;
        slot.Random = RandomType::Resources;
        slot.Price = PrefabItem("Coins", price);
        // Draws until nothing comes any more, so the result is how many crops this price could
        // still get.
        int found = 0;
        while (draws.Draw(slot)) ++found;
        return found;
    };
    MatchObjectDefinition::GetDefinition("PR_A5")->DiscoveryState = DiscoveryItemStateID::Discovered;
    // If 75 draws five crops, 120 draws the same number again, five, and 90 then gets none: the
    // one repetition is shared by all dearer prices and not granted to each of them.
    const int cheap = count(75);
    EXPECT_GT(cheap, 0);
    EXPECT_EQ(count(120), cheap);
    EXPECT_EQ(count(90), 0);
}

// The chosen stall is remembered from one opening to the next, but only until he goes to another
// area.
TEST_F(MarketPlay, ForgetsHisStallWhenHeTravels) {
    // Opens the market with the given request, reads which tab is selected, and closes it again so
    // that the next opening starts anew.
    const auto stall = [&](UIPanel_Market::Data data) {
        UIPanel_Market::Open(std::move(data));
        play.Wait(1);
        const int selected = UIManager::TryGetUI<UIPanel_Market>()->GetObject().GetInChildren<TabRow>()->Selected();
        play.ClosePanels();
        return selected;
    };
    // Walks a copy of the list, since buying inside the loop may change the original. The second
    // between purchases keeps the next one from being refused as a double tap.
    for (const auto& product : MarketManager::Products(It().GetMarkets())) // else he is led to what is free
        while (product->IsFree() && It().Buy(product, {})) play.Wait(1);
    // The stall it picks by itself must not be number 0, or the checks below couldn't tell a
    // remembered stall from the usual one.
    const int first = stall({});
    EXPECT_NE(first, 0);
    // Asks for the coins, and the next opening without a request has to show them still.
    EXPECT_EQ(stall({.tab = TabType::Coins}), 0);
    EXPECT_EQ(stall({}), 0);
    play.Set("area", "Level_Zoo");
    play.Wait(3);
    play.Set("area", "Level_Home");
    play.Wait(3);
    play.ClosePanels();
    EXPECT_EQ(stall({}), first);
}

// All that is new slides in, and what is gone can't be bought any more.
TEST_F(MarketPlay, ShowsWhatAFilmBuysAndThenOtherGoods) {
    // Counts instead of noting a mere yes, so that a close event sent twice would be found.
    int closed = 0;
    UIPanel_Market::Open({.isADCardFirst = true, .closeEvent = [&] { ++closed; }});
    play.Wait(2);
    const Ref<UIPanel_Market> panel = UIManager::TryGetUI<UIPanel_Market>();
    // The names are joined in the order of the cards, so a comparison also notices cards that have
    // only changed places.
    const auto cards = [&] {
        std::vector<Ref<UI_Market_CardItem>> found;
        panel->GetObject().AllInChildren(found);
        std::string names;
        for (const auto& card : found) names += card->GetObject().Name() + " ";
        return names;
    };
    const Ref<ScrollView> list = panel->GetObject().GetInChildren<ScrollView>();
    // Opened for the film cards, the list stands at its one end. After the new goods have come it
    // has to stand at the other, where Before is 0.
    EXPECT_NEAR(list->After(), 0, 1);
    const auto film = std::ranges::find_if(It().GetMarkets(), [](const auto& one) { return one->IsForFilm(); });
    ASSERT_NE(film, It().GetMarkets().end());
    // The iterator points into a list that the reset may replace, so the product itself is kept
    // for the attempt to buy it afterwards.
    const MarketManager::Product old = *film;
    EXPECT_NE(cards().find(old->Weight_Uid), std::string::npos);
    const std::string before = cards();
    // The panel lags behind the stock: its cards are still the old ones right after the reset,
    // while the old product is already refused.
    It().ResetForGems();
    EXPECT_EQ(cards(), before) << "they leave first";
    EXPECT_FALSE(It().Buy(old, {}));
    play.Wait(3);
    EXPECT_NEAR(list->Before(), 0, 1);
    play.ClosePanels();
    EXPECT_EQ(closed, 1);
}

// Whoever looks for something isn't sent to the market for what only other areas' stalls have.
TEST_F(MarketPlay, SellsHereWhatItsStallsShow) {
    // Goes through the tabs by number up to and including NpcEvent. That holds only while the
    // stalls of other areas have higher numbers, so a new TabType has to be placed with care.
    const auto isShown = [](const std::string& thing) {
        for (int tab = 0; tab <= int(TabType::NpcEvent); ++tab)
            for (const auto& product : It().OnTab(TabType(tab)))
                if (product->IsOnSale() && product->Weight_Uid == thing) return true;
        return false;
    };
    int elsewhere = 0;
    for (const auto& product : It().GetMarkets()) {
        const std::string& thing = product->Weight_Uid;
        // Sells has to agree with the stalls for each product in both directions, on those that
        // are shown and on those that aren't.
        EXPECT_EQ(It().Sells([&](const std::string& one) { return one == thing; }), isShown(thing)) << thing;
        // Adds one for a product that is on sale but on none of these tabs.
        elsewhere += product->IsOnSale() && !isShown(thing);
    }
    // At least one such product must exist, or the case that this test is about was never tried.
    EXPECT_GT(elsewhere, 0);
}

// On the season's first day nobody waits for its seeds, and no harvest is sold twice.
TEST_F(MarketPlay, SellsNoHouseThatNobodyCanUse) {
    play.Set("level", "17");
    play.Wait(2);
    // Asks the market anew at each call, with no refresh between, so a change on the board has to
    // count at once.
    const auto sells = [] { return It().Sells([](const std::string& thing) { return thing == "A7"; }); };
    play.Set("AM", "26,5");
    play.Frames(2);
    EXPECT_TRUE(sells());
    // The sale was seen just before, so only the experience can have ended it. front() needs at
    // least one castle on the board.
    DrawnObject::GetAllParts<CastleObject>().front()->AddExp(1000000);
    EXPECT_FALSE(sells()) << "the castle is full";
}

// Locked crops must come with the level they promise, and a change of season has to exchange the
// goods by itself.
TEST_F(MarketPlay, FollowsTheSeason) {
    constexpr int hour = 3600, day = 24 * hour;
    // Keeps names and not products, as the new level may replace the products.
    std::vector<std::string> promised;
    for (const auto& product : It().GetMarkets())
        if (product->IsLocked() && product->Weight_Uid.starts_with("PR_")) promised.push_back(product->Weight_Uid);
    play.Set("level", "14");
    for (const std::string& crop : promised)
        EXPECT_TRUE(It().Sells([&](const std::string& thing) { return thing == crop; })) << crop;
    // A multiset keeps doubles, which the check for one slot per crop further down needs.
    const auto sold = [](const char* begins = "PR_") {
        std::multiset<std::string> things;
        for (const auto& product : It().GetMarkets())
            if (product->Weight_Uid.starts_with(begins)) things.insert(product->Weight_Uid);
        return things;
    };
    // Goes ahead by days and then by hours as long as the season would still be the same after the
    // step, and so stops within its last hour. With 53.5 hours left it sleeps two days and five
    // hours, and half an hour remains.
    const Season before = GetSeason();
    while (GetSeason(TimerService::UtcNow() + double(day)) == before) play.Sleep(day);
    while (GetSeason(TimerService::UtcNow() + double(hour)) == before) play.Sleep(hour);
    // Fills the stalls in the last hour, so that the goods compared are the latest that the old
    // season can offer.
    It().Refresh();
    const auto last = sold(), boxes = sold("SN_CH_");
    // With no boxes the comparison after the change would prove nothing.
    ASSERT_FALSE(boxes.empty());
    // Crosses into the new season. No Refresh follows, so the market has to notice it alone.
    play.Sleep(hour);
    ASSERT_NE(GetSeason(), before);
    const auto first = sold();
    EXPECT_NE(first, last);
    for (const std::string& box : sold("SN_CH_")) EXPECT_FALSE(boxes.contains(box)) << box;
    EXPECT_FALSE(first.empty());
    for (const std::string& crop : first) {
        EXPECT_EQ(first.count(crop), 1u) << crop;
        EXPECT_TRUE(SeasonProductManager::IsCurSeasonProduct(*MatchObjectDefinition::GetDefinition(crop))) << crop;
    }
}

// What a hurried finger does: one tap too many on the last of its kind.
TEST_F(MarketPlay, BuysNothingElseWithATapTooMany) {
    UIManager::OpenUIPanel("UIPanel_Market");
    play.Wait(1);
    play.Tap("UIPanel_Market/tab_2");
    // This handle is kept through all taps, because the product must still be readable when it is
    // sold out.
    const MarketManager::Product seeds = Find("PR_C1");
    const int left = seeds->Capacity, purse = Amount("Coins");
    // Three taps more than there is stock. With two left at 75 coins, five taps may cost 150
    // coins, and neither a third piece nor a neighbour that moved up under the finger.
    for (int tap = 0; tap < left + 3; ++tap) {
        play.Tap("UIPanel_Market/PR_C1/btn");
        play.Wait(0.5f);
    }
    EXPECT_EQ(seeds->Capacity, 0);
    EXPECT_EQ(Amount("Coins"), purse - left * seeds->Price.num);
}

// Goods of the zoo appear with what he has opened and whom he has, and lessons and hurried taps
// must not spoil a purchase there.
TEST_F(MarketPlay, HasAStallOfItsOwnInTheZoo) {
    play.Set("area", "Level_Zoo");
    play.Wait(3);
    const auto isSold = [](const char* thing) {
        return std::ranges::any_of(It().OnTab(TabType::Zoo),
                                   [&](auto& product) { return product->Weight_Uid == thing; });
    };
    play.Set("zoomarket", "");
    EXPECT_FALSE(isSold("Z_SK_PR_Free")) << "the sack comes with the first tree of nuts";
    play.Set("fog", "D4");
    play.Wait(1);
    EXPECT_TRUE(isSold("Z_SK_PR_Free"));
    // Makes the game believe that this lesson is running until it is replaced again below. The
    // present is bought under it, and the three taps after that have to be refused.
    GuideGate::Lesson.Replace([] { return "ZooLevel4"; });
    EXPECT_TRUE(It().Buy(Find("BOX_B2"), {})) << "a present";
    for (const char* tap : {"he has tapped twice", "a second ago it was free there", "he goes on tapping"}) {
        EXPECT_FALSE(It().Buy(Find("BOX_A1"), {})) << "the goods have closed up: " << tap;
        play.Wait(1);
    }
    play.Wait(1);
    GuideGate::Lesson.Replace([] { return ""; });
    // Each crate is absent, appears as soon as its animal stands on the board, and the animal is
    // taken away again because the next one needs the same cell.
    for (const auto& [animal, crate] : {std::pair("CR_B1", "BOX_A2"), std::pair("CR_J1", "BOX_B3")}) {
        EXPECT_FALSE(isSold(crate)) << "he knows nobody yet who would come in it alone";
        play.Set(animal, "31,47");
        EXPECT_TRUE(isSold(crate));
        play.Set("take", "31,47");
    }
    const int boxes = Count("BOX_A2");
    EXPECT_TRUE(It().Buy(Find("BOX_A2"), {}));
    EXPECT_EQ(Count("BOX_A2"), boxes + 1);
    // Follows the crate without a pause. Only a second tap on the same product is refused, not a
    // purchase of another one.
    EXPECT_TRUE(It().Buy(Find("Z_SK_PR_Free"), {})) << "he has two thumbs";
    play.Wait(2);
    UIManager::OpenUIPanel("UIPanel_Tip_Nut");
    play.Wait(1);
    play.Tap("UIPanel_Tip_Nut/btn");
    play.Wait(1);
    // The refusal holds just for the moment: two seconds later the same purchase goes through.
    EXPECT_FALSE(It().Buy(Find("Z_PR_A3"), {})) << "a second tap on what led him to the sack";
    play.Wait(2);
    EXPECT_TRUE(It().Buy(Find("Z_PR_A3"), {}));
    play.ClosePanels();
    // Who lacks coins finds them there, too.
    Currencies::SetCurrencyAmount(CurrencyID::Emblems, 0);
    play.Wait(1);
    EXPECT_FALSE(It().Buy(Find("Z_PR_A3"), {}));
    play.Wait(1);
    // The refused purchase has opened a popup, and its button leads to the market, where the coins
    // have a card in the zoo as well.
    play.Tap("UIPanel_EasyPopup/btn");
    play.Wait(1);
    play.Tap("UIPanel_Market/Coins/btn");
    EXPECT_GT(Amount("Coins"), 0);
}

// It may be long on its way.
TEST_F(MarketPlay, SendsWhatAFilmBroughtToTheZoo) {
    play.Set("area", "Level_Zoo");
    play.Wait(3);
    // Delays the answer, so that he can press keys and leave while the film's goods are still
    // outstanding.
    play.Service("latency", "3");
    UIManager::OpenUIPanel("UIPanel_Market");
    play.Wait(1);
    play.Tap("UIPanel_Market/BOX_A1/btn");
    play.Press(Input::Key::Back);
    play.Wait(0.5f);
    EXPECT_EQ(play.Value("panels[0]"), "UIPanel_Market") << "the back key rests";
    play.Set("area", "Level_Home");
    // Long enough for the delayed answer. It arrives at home, so the box must wait among the
    // rewards for the zoo and not be given here.
    play.Wait(12);
    EXPECT_THAT(BringSceneRewards::Instance().GetRewardsByTarget(RewardTargetType::Zoo),
                testing::Contains(RewardItem("BOX_A1", 1, RewardTargetType::Zoo)));
}

// The lesson must come back if he leaves without taking the helper, and the free offer must be
// gone once he has.
TEST_F(MarketPlay, GivesOneHelperForFree) {
    Worker::AddWorkers();
    play.Set("lesson", "Worker_3days");
    play.Restart();
    const int before = Worker::WorkerCount();
    // Opening the panel alone moves the lesson on to its second step.
    const auto open = [&] {
        UIManager::OpenUIPanel("UIPanel_Worker");
        play.Wait(1);
        EXPECT_EQ(play.Value("lesson.name"), "Worker_3days2");
    };
    open();
    play.Restart();
    play.Wait(3);
    EXPECT_EQ(play.Value("lesson.name"), "Worker_3days") << "it leads there again";
    open();
    play.Tap("UIPanel_Worker/btn_Buy");
    play.Wait(2);
    EXPECT_EQ(Worker::WorkerCount(), before + 1);
    // Counted in days. The tolerance of 0.01 is 864 seconds, enough for what passes between buying
    // and reading.
    EXPECT_NEAR((Worker::ExWorkerTime() - TimerService::UtcNow()) / 86400, 3, 0.01);
    play.Kill();
    EXPECT_EQ(Worker::WorkerCount(), before + 1);
    UIManager::OpenUIPanel("UIPanel_Worker");
    play.Wait(1);
    // The next helper has a price in real money, so the free one can't be taken twice.
    EXPECT_THAT(play.Says("UIPanel_Worker/btn_Buy"), testing::StartsWith("$"));
}

// ---- Without purchases

struct LockPlay : MarketPlay {
    // As somebody does who can read it.
    std::string Digits() {
        // Turns the words of the dialog back into digits by comparing each with the game's own
        // words for 0 to 9, so it works in whatever language is set. Words for 4, 0 and 7 give
        // "407", and a word that is no number is passed over. The dialog has to be open.
        std::string digits;
        const std::string words = play.Says("Modal_NoPurchaseModeToggle/label_Code");
        for (const std::string_view word : Text::Split(words, ' '))
            for (int digit = 0; digit < 10; ++digit)
                if (word == Say("Script/Number_" + std::to_string(digit))) digits += std::to_string(digit);
        return digits;
    }
    void Answer(const std::string& code) {
        play.Type("Modal_NoPurchaseModeToggle/input", code);
        play.Tap("Modal_NoPurchaseModeToggle/btn_OK");
        play.Wait(1);
    }
    // Opens the dialog that Digits reads and Answer fills in, so it comes before both.
    void Ask() {
        UIManager::OpenUIPanel("UIPanel_Settings");
        play.Wait(1);
        play.Tap("UIPanel_Settings/btn_Lock");
        play.Wait(1);
    }
    // What the open panels ask for in real money.
    static std::set<std::string> Prices() {
        // Looks at what is on the screen now. A widget's label comes before its button caption,
        // and a price that is seen twice is kept once.
        std::set<std::string> prices;
        for (const WidgetRoot::Seen& seen : WidgetRoot::AllSeen()) {
            const Object& object = seen.widget->GetObject();
            const Ref<Label> label = object.Get<Label>();
            const Ref<Button> button = object.Get<Button>();
            const std::string text = label ? label->Text() : button ? button->caption.text : "";
            if (text.find('$') != text.npos) prices.insert(text);
        }
        return prices;
    }
};

TEST_F(LockPlay, IsSwitchedByWhoeverCanReadTheCode) {
    Ask();
    // A wrong code changes nothing and leaves the dialog open, so the right one can follow without
    // a new Ask.
    Answer("12");
    EXPECT_TRUE(Game::CanMakePurchase());
    Answer(Digits());
    EXPECT_FALSE(Game::CanMakePurchase());
    play.Kill();
    EXPECT_FALSE(Game::CanMakePurchase());
    const int gems = Amount("Gems");
    // The lock also stops what is paid with gems, and the gems have to be untouched after both
    // attempts.
    EXPECT_FALSE(It().ResetForGems());
    Billing::TryMakePurchase(*PremiumCurrencyPackDefinition::GetPackBySaveID("Gems1"));
    play.Wait(5);
    EXPECT_EQ(Amount("Gems"), gems);
    // The same way leads back: the right code switches purchases on again.
    Ask();
    Answer(Digits());
    EXPECT_TRUE(Game::CanMakePurchase());
}

TEST_F(LockPlay, LeavesNoPanelThatAsksForMoney) {
    std::set<std::string> selling;
    // Unlocked comes first, as the dialog only switches to and fro. That round shows which panels
    // ask for money at all, the second that none does under the lock.
    for (const bool isLocked : {false, true}) {
        if (isLocked) {
            Ask();
            Answer(Digits());
            UIManager::CloseAllUI();
            play.Wait(0.6f);
        }
        for (const std::string& name : Templates::Names()) {
            if (!name.starts_with("UIPanel_") || name.starts_with("UIPanel_Dev") || name == "UIPanel_HollowbyMainPanel")
                continue;
            UIManager::OpenUIPanel(name);
            play.Wait(0.6f);
            const std::set<std::string> prices = Prices();
            if (!prices.empty()) selling.insert(name);
            if (isLocked) EXPECT_THAT(prices, testing::IsEmpty()) << name;
            UIManager::CloseAllUI();
            play.Wait(0.6f);
        }
    }
    // Shows that Prices can find a price. Under the lock none may be seen, so this entry has to
    // stem from the first round.
    EXPECT_TRUE(selling.contains("UIPanel_Worker"));
}

// ---- Settings

TEST_F(MarketPlay, GiftCodesAreTypedAndGiven) {
    const auto enter = [&](const char* code) {
        EnterCode(code);
        UIManager::CloseAllUI();
        play.Wait(1);
    };
    const int gems = Amount("Gems");
    // Without a connection the code gives nothing, but it isn't used up either: the same code
    // works further down.
    play.Service("offline", "true");
    enter("carrotcake");
    EXPECT_EQ(Amount("Gems"), gems);
    play.Service("offline", "false");
    for (int time = 0; time < 2; ++time) enter("carrotcake");
    EXPECT_EQ(Amount("Gems"), gems + 10) << "once";
    EXPECT_EQ(Count("SK2_PR"), 1);

    // The answer comes twice.
    play.Service("cloud", "hold");
    // The game's own request gets no answer now, so the test hands over the answer itself, twice.
    // The 5 gems count once: 10 from before and 5 make 15.
    enter("leftglove");
    for (int time = 0; time < 2; ++time)
        TarvoSdkListener::Receive("onCloudFunctionResult", R"(admin-claim_cdk|{"result": "ok", "data": {"gift":
            [{"name": "gems", "num": 5, "target": ""}]}})");
    play.Wait(1);
    EXPECT_EQ(Amount("Gems"), gems + 15);
}
TEST_F(MarketPlay, InChinaAnotherServerKnowsTheGiftCodes) {
    play.Service("country", "cn");
    play.Restart();
    play.Wait(3);
    const int gems = Amount("Gems");
    // The unknown code gives nothing and the repeated one only its first 10 gems.
    for (const char* code : {"nonsense", "carrotcake", "carrotcake"}) {
        EnterCode(code);
        play.ClosePanels();
    }
    EXPECT_EQ(Amount("Gems"), gems + 10);
    // An answer that was lost is asked for again.
    play.Service("offline", "true");
    // Sent while offline and not typed again. The start after the connection is back has to repeat
    // the request.
    EnterCode("leftglove");
    EXPECT_EQ(Count("CH_NPC"), 0);
    play.Service("offline", "false");
    play.Restart();
    play.Wait(5);
    EXPECT_EQ(Count("CH_NPC"), 1);
}
TEST_F(MarketPlay, AGiftCodeIsGivenAlsoWhenTheGameEndedBeforeTheAnswer) {
    const int gems = Amount("Gems");
    play.Service("latency", "3");
    // Capitals and a space at the end must not matter. The answer takes 3 seconds and EnterCode
    // waits one, so the kill comes before it.
    EnterCode("CarrotCake ");
    play.Kill();
    // The first round shows that the gift still arrives, the second that another start doesn't
    // give it again.
    for (int i = 0; i < 2; ++i) {
        play.Wait(8);
        EXPECT_EQ(Amount("Gems"), gems + 10);
        play.Restart();
    }
}
TEST_F(MarketPlay, SettingsStay) {
    UIManager::OpenUIPanel("UIPanel_Settings");
    play.Wait(1);
    for (const char* name : {"btn_Audio", "btn_Effect", "btn_TapConfirm", "btn_Haptic"})
        play.Tap(std::string("UIPanel_Settings/") + name);
    play.Type("UIPanel_Settings/input_Name", "Meadow");
    play.Restart();
    const Json settings = play.State("settings");
    // Compares the whole text, so a new setting or another order of the fields has to be entered
    // here too. The reminders weren't tapped and stay as they were.
    EXPECT_EQ(settings.Write(),
              R"({"sound":false,"music":false,"secondTap":true,"vibration":true,"reminders":true,"name":"Meadow"})");
}
} // namespace
