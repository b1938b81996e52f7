/*
 * Plays through the ways to get energy and gifts: packs for coins or money, scratch cards, films
 * and balloons on the board. Most cases use EnergyPlay, a booted game with coins, and call KnowAll
 * first when the gifts of the beginning would be in the way. They then let time pass, set how the
 * film service answers, and compare energy, purse, prices and countdowns. The cases with a clock
 * or services of their own set these up before the game or the run reads them. What matters
 * throughout is when an offer closes, when it opens again, and that this outlasts a kill of the
 * game.
 */
#include "energy_ads/EnergyShop.h"
#include "board/DrawnObject.h"
#include "bridge/local/ServiceMemory.h"
#include "bridge/TarvoSdkListener.h"
#include "bridge/UPushNotification.h"
#include "bubbles/ActionPopup.h"
#include "definitions/Price.h"
#include "definitions/Remote.h"
#include "definitions/Rewards.h"
#include "energy_ads/ADShopSystem.h"
#include "energy_ads/FlyADSystem.h"
#include "energy_ads/LotteryManager.h"
#include "foundation/Game.h"
#include "game/GameLoop.h"
#include "hud/PipManager.h"
#include "objects/ObstacleObject.h"
#include "objects/TimedJob.h"
#include "OnBoard.h"
#include "persistence/Prefs.h"
#include "persistence/Stream.h"
#include "play/driver/GamePlay.h"
#include "purchases/Billing.h"
#include "Purse.h"
#include "ui/AdManager.h"
#include "ui/UIManager.h"

namespace {
// In seconds, as MoveClock and Sleep take them; StayAway takes hours.
constexpr double Minute = 60, Hour = 60 * Minute, Day = 24 * Hour;

// It begins at noon, when a scratch card has just come.
struct EnergyPlay : testing::Test {
    GamePlay play;
    EnergyPlay() {
        play.StartDevice();
        play.Boot();
        play.Set("Coins", "10000");
        play.Wait(2);
    }
    // What it brings, beside the time.
    static int Gain(const std::function<void()>& call) {
        const int before = Energy();
        call();
        return Energy() - before;
    }
    // Uses up what a new player gets for nothing, the free pack and the first card, so that what
    // follows meets the shop in its everyday state.
    static void KnowAll() {
        LotteryManager::OpenShop();
        LotteryManager::TakeFirstEnergy();
        ScratchCards::Scratch(0);
        UIManager::CloseUIPanel("UIPanel_EnergyShop");
    }
    static int CardsOpen() { return int(ScratchCards::ScratchedToday().size()); }
};

TEST_F(EnergyPlay, LeadsWhoLacksItStepByStep) {
    play.Set("level", "9");
    play.Wait(2); // it brings coins
    const int purse = Coins();
    EXPECT_EQ(UIPanel_EnergyShop::Now().packs.size(), 2u);
    play.Tap("btn_Energy_Add");
    play.Wait(1);
    const auto take = [&](const char* path) {
        return Gain([&] {
            play.Tap(path);
            play.Wait(1);
        });
    };
    // The same slot is the free pack at first and the way to the scratch card after that.
    EXPECT_EQ(take("UIPanel_EnergyShop/UI_EnergyShop_CardItem_1/btn"), 90);
    play.Tap("UIPanel_EnergyShop/UI_EnergyShop_CardItem_1/btn");
    play.Wait(1);
    EXPECT_EQ(take("UIPanel_ScratchCard/cell_5"), 80) << "the first card is a good one";
    EXPECT_EQ(take("UIPanel_ScratchCard/cell_6"), 0) << "one cell each time";
    play.Kill();
    EXPECT_EQ(CardsOpen(), 1);
    EXPECT_FALSE(LotteryManager::Get_FirstEnergy());
    // With both gifts taken the shelf has grown from two packs to four, and the kill has not
    // brought the gifts back.
    EXPECT_EQ(UIPanel_EnergyShop::Now().packs.size(), 4u);
    EXPECT_EQ(Coins(), purse);
}

// From level 6 on he hears of the large pack once a day, and finds the shop behind it. All else leads to the shop
// alone.
TEST_F(EnergyPlay, WhoCantPayForAnObstacleIsOfferedMoreOnceADay) {
    KnowAll();
    play.Set("OB2_TT", "28,5");
    // Takes away all energy, tries to clear the obstacle and returns the name of the panel that
    // opens.
    const auto lack = [&] {
        play.Set("Energy", "0");
        ThingOn(28, 5).Part<ObstacleObject>()->Clear();
        play.Wait(1);
        return play.Value("panels[0]");
    };
    play.Set("level", "5");
    EXPECT_EQ(lack(), "UIPanel_EnergyShop");
    play.ClosePanels();
    play.Set("level", "6");
    play.Set("Energy", "0");
    // A lack that has nothing to do with an obstacle leads straight to the shop and must not use
    // up the day's offer, which lack() still finds below.
    EXPECT_FALSE(PrefabItem("Energy", 5).Charge());
    play.Wait(1);
    EXPECT_EQ(play.Value("panels[0]"), "UIPanel_EnergyShop");
    play.ClosePanels();
    EXPECT_EQ(lack(), "UIPanel_GiftBag");
    play.Tap("UIPanel_GiftBag/btn_Close");
    play.Wait(1);
    EXPECT_EQ(play.Value("panels[0]"), "UIPanel_EnergyShop");
    play.ClosePanels();
    EXPECT_EQ(lack(), "UIPanel_EnergyShop");
}

// No panel opens, but the "+" and the first card are there.
TEST_F(EnergyPlay, AQuestionThatIsTooDearShowsWhereEnergyIs) {
    // Asks for a price of 5 energy, so that 5 is just enough and 4 is one short, and returns the
    // mark on the "+" button.
    const auto ask = [&](const char* energy) {
        play.Set("Energy", energy);
        ActionPopup::PriceText({"Energy", 5});
        play.Wait(0.1f);
        return PipManager::Text("btn_Energy_Add");
    };
    EXPECT_EQ(ask("5"), "");
    EXPECT_TRUE(LotteryManager::Get_DisableAddEnergy());
    EXPECT_EQ(ask("4"), "!");
    EXPECT_FALSE(LotteryManager::Get_DisableAddEnergy() || UIManager::HasUI());
    KnowAll();
    play.Set("level", "9");
    play.Wait(1);
    EXPECT_EQ(ask("4"), "<sprite name=icon_AD>") << "only a film waits";
}
TEST_F(EnergyPlay, WhoComesHomeAtLevelSevenFindsTheFirstCard) {
    play.Set("level", "7");
    play.Wait(1);
    // The level alone doesn't bring the card; it is there once he has been away and come back.
    EXPECT_FALSE(LotteryManager::IsSecondEnergyThere());
    play.StayAway(3); // no other card comes at that hour
    play.ClosePanels();
    play.Wait(1);
    EXPECT_EQ(PipManager::Text("btn_Energy_Add"), "!");
}

// Four times a day, once each time; the countdown shows what comes next.
TEST_F(EnergyPlay, ScratchCardsComeAtTheirHours) {
    KnowAll(); // at noon
    // While a card is open the clock runs down to the end of its time (at 17.1 to 19), otherwise
    // to the next opening (at 20 to 21). At 13.9 it already shows 17, because KnowAll has
    // scratched the card of noon. Hours count on past midnight: 32 is eight the next morning.
    struct {
        double hour;
        bool isOpen;
        double next; // hour of what the clock runs down to
    } const day[] = {{13.9, false, 17}, {14.5, false, 17}, {17.1, true, 19},
                     {20, false, 21},   {21.5, true, 23},  {23.5, false, 32}};
    double now = 12;
    for (const auto& [hour, isOpen, next] : day) {
        // Passes the hours since the row before, such as 17.1 - 14.5 = 2.6.
        play.StayAway(float(hour - std::exchange(now, hour)));
        EXPECT_EQ(ScratchCards::IsCanFlop(), isOpen) << hour;
        // Has to be checked before the scratch below, which moves the countdown on to the next
        // opening.
        EXPECT_NEAR(ScratchCards::GetNextTimePoint() - TimerService::UtcNow(), (next - hour) * Hour, 3 * Minute)
            << hour;
        // The cells are used from 0 up, so the number of cards scratched is also the index of a
        // fresh cell.
        const int cards = CardsOpen();
        EXPECT_EQ(Gain([&] { ScratchCards::Scratch(cards); }) > 0, isOpen) << hour;
        EXPECT_FALSE(ScratchCards::IsCanFlop()) << hour;
        // Cell 8 is untouched, so it is the used-up card and not the cell that refuses.
        EXPECT_EQ(Gain([&] { ScratchCards::Scratch(8); }), 0) << hour;
    }
    // The card of noon and those at 17.1 and 21.5.
    EXPECT_EQ(CardsOpen(), 3);
    // 23.5 + 9 = 32.5, which is half past eight: the list of the day is empty again and the
    // morning's card is open.
    play.StayAway(9); // the next morning
    EXPECT_EQ(CardsOpen(), 0);
    EXPECT_TRUE(ScratchCards::IsCanFlop());
}

// In Tokyo the day by UTC begins at nine: who has had his four finds the next one then, and not at eight.
TEST(ScratchCards, OpenWhenTheirClockSaysSo) {
    // This is 21:30 in Tokyo, within the time of the evening card, so what keeps it closed is the
    // count of four in the record.
    GivenTime time(DateTime(2026, 4, 1, 12, 30));
    time.localOffset = int(9 * Hour);
    GameRun run;
    Clock::Use(time);
    const auto now = std::uint64_t(TimerService::UtcNow().UnixSeconds());
    QZBinaryWriter hadFour;
    // The record starts with its format, 3, and a time; the 4 after them is the number of cards
    // scratched that day.
    hadFour(3, now, 4, 0, 0, now, std::uint64_t(0), 0);
    QZBinaryReader reader(hadFour.Bytes());
    reader(LotteryManager::Instance());
    // Midnight by UTC is nine in the morning in Tokyo. Eight o'clock there is 23:00 by UTC, a step
    // at which the loop below still expects no card.
    const DateTime opens(2026, 4, 2);
    for (; TimerService::UtcNow() < opens; time.Pass(Hour / 2)) {
        EXPECT_FALSE(ScratchCards::IsCanFlop()) << TimerService::UtcNow().ToString();
        EXPECT_EQ(ScratchCards::GetNextTimePoint(), opens) << TimerService::UtcNow().ToString();
    }
    time.Pass(1);
    EXPECT_TRUE(ScratchCards::IsCanFlop());
}

// In the night between, the clocks in Paris are put forward.
TEST(ScratchCards, ComeAtTheirHoursAfterAShorterNight) {
    const DateTime change(2026, 3, 29, 1);
    struct Paris : GivenTime {
        using GivenTime::GivenTime;
        // A local class can't use the variable change of the function around it, so the moment is
        // written out again.
        int LocalOffset(DateTime utc) const override { return int(utc < DateTime(2026, 3, 29, 1) ? Hour : 2 * Hour); }
    } time(change - 2 * Hour);
    GameRun run;
    Clock::Use(time);
    PlayerDataPrefs::Instance().SetBool("free_energy_told", true);
    ScratchCards::Install();
    // It is midnight in Paris, still one hour ahead of UTC. Eight in the morning comes after the
    // change, at two hours ahead, and so is 6:00 by UTC; with the offset of the moment it would be
    // 7:00, an hour late.
    EXPECT_EQ(ScratchCards::GetNextTimePoint(), DateTime(2026, 3, 29, 6));
    UPushNotification::Leave();
    std::map<std::string, std::int64_t> due;
    for (const Json& one : ServiceMemory::Get("notices").Items()) due[one["key"].ToText()] = one.GetLong("due");
    // The notice has to work out the same moment as the countdown, with the offset of the morning.
    EXPECT_EQ(due["6_free_e1"], DateTime(2026, 3, 29, 6).UnixSeconds());
}

TEST_F(EnergyPlay, WhoeverLeavesIsToldOfTheNextCard) {
    // Leaves the game, which writes the notices, and comes back so that it can be left again. The
    // card of noon is used up by KnowAll, so the next is the one at 17, named free_e3; the
    // morning's is free_e1.
    const auto isTold = [] {
        GameLoop::OnApplicationPause(true);
        const std::string notices = ServiceMemory::Get("notices").ToText();
        GameLoop::OnApplicationPause(false);
        return notices.find("free_e3") != notices.npos;
    };
    play.Set("fog", "C4");
    EXPECT_FALSE(isTold()) << "he couldn't get at it yet";
    KnowAll();
    for (const char* area : {"Level_Home", "Level_Zoo"}) {
        play.Set("area", area);
        play.Wait(5);
        // The second round shows that coming back doesn't lose the notice for the next time he
        // leaves.
        for (int time = 0; time < 2; ++time) EXPECT_TRUE(isTold()) << area << time;
    }
}

// What a record didn't know yet begins anew.
TEST_F(EnergyPlay, IsReadFromOlderRecords) {
    const auto now = std::uint64_t(TimerService::UtcNow().UnixSeconds()), never = std::uint64_t(0);
    // After the format and the time come the cards of the day, the packs bought and a list of
    // cells with its length. Two packs bought make the third cost 700, four make the fifth cost
    // 1050.
    QZBinaryWriter third, eighth;
    third(3, now, 1, 2, 1, 5, "3", now, now, 1);
    eighth(8, now, 2, 4, 2, 5, "3", 6, "1", now, never, 0, false, false, false, false, 1, now, 0, now, 3, now);
    struct {
        const QZBinaryWriter& record;
        int cards, price;
        bool mayWatch, mayHaveGems;
    } const cases[] = {{third, 1, 700, false, true}, {eighth, 2, 1050, true, false}};
    for (const auto& [record, cards, price, mayWatch, mayHaveGems] : cases) {
        // Starts all four from their defaults, so that nothing of the booted game or of the case
        // before can pass for something read. Reading LotteryManager fills the other three as
        // well.
        ScratchCards::Instance() = {};
        EnergyShelf::Instance() = {};
        GemFilm::Instance() = {};
        LotteryManager::Instance() = {};
        QZBinaryReader reader(record.Bytes());
        reader(LotteryManager::Instance());
        EXPECT_EQ(CardsOpen(), cards);
        EXPECT_EQ(EnergyShelf::getCost(), price);
        EXPECT_EQ(EnergyShelf::NextFilm() <= TimerService::UtcNow(), mayWatch) << price;
        EXPECT_EQ(GemFilm::CanWatchAD_Premium(), mayHaveGems) << price;
        EXPECT_FALSE(LotteryManager::Get_FirstEnergy() || ScratchCards::IsCanFlop()) << price;
        EXPECT_EQ(EnergyShelf::GetPackDefinitionPayEnergy()->left, 2) << price;
    }
}

TEST_F(EnergyPlay, CostsMoreWithEachPackOfADay) {
    KnowAll();
    // Tries made 1.25 and 2.5 seconds after the free pack still bring nothing, so that hasty taps
    // on what was free don't cost coins. The first sale below comes a second later.
    for (const char* tap : {"a second ago it was free", "he taps three times"}) {
        play.Wait(1.25f);
        EXPECT_EQ(Gain([] { EnergyShelf::TryBuyEnegy(); }), 0) << tap;
    }
    // The price goes up by 350 after two packs and stops at 1050: with six packs bought it is
    // still 1050, as the check after the kill shows.
    for (const int price : {350, 350, 700, 700, 1050, 1050}) {
        play.Wait(1);
        const int purse = Coins();
        EXPECT_EQ(Gain([] { EnergyShelf::TryBuyEnegy(); }), 90);
        // This comes at the same moment as the purchase before it. The purse below must have gone
        // down by one price, not two.
        EXPECT_EQ(Gain([] { EnergyShelf::TryBuyEnegy(); }), 0) << "a tap too many";
        EXPECT_EQ(Coins(), purse - price);
    }
    play.Kill();
    EXPECT_EQ(EnergyShelf::getCost(), 1050) << "what was bought is saved with what it cost";
    play.StayAway(24);
    EXPECT_EQ(EnergyShelf::getCost(), 350);
    // One coin short of the price: nothing is sold and nothing is taken.
    play.Set("Coins", "349");
    EXPECT_EQ(Gain([] { EnergyShelf::TryBuyEnegy(); }), 0);
    EXPECT_EQ(Coins(), 349);
}

TEST_F(EnergyPlay, AFilmGivesItOnceInAWhile) {
    KnowAll();
    const auto watch = [&] {
        return Gain([&] {
            EnergyShelf::WatchFilm();
            play.Wait(3);
        });
    };
    // A film he leaves must not start the wait, or the one that succeeds next would bring nothing.
    play.Service("ads", "cancel");
    EXPECT_EQ(watch(), 0);
    play.Service("ads", "succeed");
    EXPECT_EQ(watch(), 30) << "nothing was lost with one that he left";
    EXPECT_EQ(watch(), 0);
    play.Kill();
    EXPECT_EQ(watch(), 0);
    // Setting the device's clock, forward or back, doesn't count as waiting; five hours spent away
    // do.
    for (const double moved : {5 * Hour, -300 * Day}) {
        play.MoveClock(moved);
        EXPECT_EQ(watch(), 0) << "whatever his clock shows";
    }
    play.StayAway(5);
    EXPECT_EQ(watch(), 30);
}

TEST_F(EnergyPlay, LargerPacksFollowEachOther) {
    KnowAll();
    std::vector<int> bought;
    // Buys whatever is offered until nothing is left for the day: two packs of 510, two of 1080
    // and one of 2260.
    while (const auto paid = EnergyShelf::GetPackDefinitionPayEnergy()) {
        EXPECT_LE(paid->left, paid->of);
        bought.push_back(Gain([&] {
            Billing::TryMakePurchase(paid->pack);
            play.Wait(3);
        }));
        // Ends the test if the offers don't run out, where the loop would otherwise go on for
        // ever.
        ASSERT_LE(bought.size(), 5u);
    }
    EXPECT_EQ(bought, (std::vector{510, 510, 1080, 1080, 2260}));
    play.StayAway(24);
    EXPECT_EQ(EnergyShelf::GetPackDefinitionPayEnergy()->left, 2);
    *Game::NoPurchaseModeOn = true;
    EXPECT_FALSE(EnergyShelf::GetPackDefinitionPayEnergy());
}

// Each film counts, and the gift comes with the last one it takes; the day ends at midnight.
TEST_F(EnergyPlay, GiftsForFilmsAreNewEveryDay) {
    // Returns the films counted today for the task and whether it is finished. item1 takes one
    // film, so a further one isn't counted; item4 takes two.
    const auto watched = [&](const char* task) {
        ADShopSystem::Watch(task);
        play.Wait(3);
        const auto& tasks = ADShopSystem::Tasks();
        const auto found = std::ranges::find(tasks, task, &ADShopSystem::ADShop_Task::taskKey);
        return std::pair(found->todayTotalWatchADTimes, found->IsFinished());
    };
    EXPECT_EQ(watched("item1"), std::pair(1, true));
    EXPECT_EQ(watched("item1"), std::pair(1, true));
    EXPECT_EQ(watched("item4"), std::pair(1, false));
    EXPECT_EQ(watched("item4"), std::pair(1, false)) << "not at once";
    play.Kill();
    // A tenth of an hour, six minutes, is enough for the second film to count. The first was kept
    // over the kill, so the count reaches 2.
    play.StayAway(0.1f);
    EXPECT_EQ(watched("item4"), std::pair(2, true));
    play.StayAway(24);
    EXPECT_TRUE(std::ranges::none_of(ADShopSystem::Tasks(), &ADShopSystem::ADShop_Task::IsFinished));
}

TEST_F(EnergyPlay, WhatIsUsedUpIsGoneWhenHeComesAgain) {
    const auto open = [&] {
        UIManager::OpenUIPanel("UIPanel_ADShop");
        play.Wait(1);
        return UIManager::TryGetUI<UIPanel_ADShop>()->data.tasks;
    };
    const std::size_t all = open().size();
    ADShopSystem::Watch("item1");
    play.Wait(4);
    // While the panel stays open the finished task keeps its place, marked as taken and without a
    // dot. It is left out when the panel is opened anew.
    const std::vector<Pack> now = UIManager::TryGetUI<UIPanel_ADShop>()->data.tasks;
    ASSERT_EQ(now.size(), all);
    EXPECT_EQ(now.front().state, Pack::State::Taken);
    EXPECT_TRUE(now.front().dot.empty() && now.back().dot == "!");
    play.ClosePanels();
    EXPECT_EQ(open().size(), all - 1);
}

// His first scratch card is held back, but he has had the free pack.
TEST(EnergyShop, SellsToWhomTheScratchCardIsHeldBack) {
    for (const char* isOpen : {"", R"({"open_pack_energy": "T"})"}) {
        GamePlay play;
        play.Service("remote.open_pack", isOpen);
        play.Boot();
        LotteryManager::TakeFirstEnergy();
        ASSERT_TRUE(LotteryManager::Get_LockSecondEnergy());
        const std::vector<Pack> packs = UIPanel_EnergyShop::Now().packs;
        // With open_pack_energy set there are three packs, and the second is sold already;
        // otherwise there are two, and the second can still be had.
        EXPECT_EQ(packs.size(), *isOpen ? 3u : 2u);
        EXPECT_TRUE(packs[0].price);
        EXPECT_EQ(packs[1].IsSold(), *isOpen != 0);
    }
}

TEST_F(EnergyPlay, FilmsOfAKeyAreCounted) {
    const std::string key = "ADShop_item1";
    // Asks for at least 60 seconds between two films and at most 2 films a day.
    const auto may = [&] { return AdManager::JustifyCanWatchADNow(key, 60, 2); };
    EXPECT_TRUE(may());
    for (int i = 1; i <= 2; ++i) {
        AdManager::SaveAD_DateTimeAndWatchTimes(key);
        EXPECT_FALSE(may());
        // This wait does follow the device's clock, unlike the one of EnergyShelf. After the first
        // film a minute is enough; after the second the limit of the day still holds.
        play.MoveClock(60);
        EXPECT_EQ(may(), i < 2);
    }
    EXPECT_EQ(AdManager::TryGetDayWatchTimes(key), 2);
    play.MoveClock(Day);
    EXPECT_TRUE(may());
    EXPECT_EQ(AdManager::TryGetDayWatchTimes(key), 0);
    // A new day clears the count of the day and leaves the total.
    EXPECT_EQ(AdManager::TryGetTotalWatchTimes(key), 2);

    // Switching films off for paying players has no effect until he has bought something.
    AdManager::SetEnableWatchRewardedAD_ForPaidPlayer(false);
    EXPECT_TRUE(AdManager::EnableWatchRewardedAD_ForPaidPlayer()) << "he hasn't paid yet";
    play.Set("buy", "Gems1");
    play.Wait(3);
    EXPECT_FALSE(AdManager::EnableWatchRewardedAD_ForPaidPlayer());
}

// By then the shelf holds other gifts.
TEST_F(EnergyPlay, AFilmOverMidnightBringsWhatItWasWatchedFor) {
    // The service stays silent by itself, so the messages below decide when the film begins and
    // ends.
    play.Service("ads", "hold");
    std::string came;
    const auto named = [](const RewardItem& gift) { return gift.PrefabName + std::to_string(gift.Num) + " "; };
    const auto hear = [&](const RewardItem& gift, const Rewards::From&) { came += named(gift); };
    // A gift may be handed over at once or be owed for later, so both ways are listened to.
    Rewards::OnArrived->Connect(hear);
    Rewards::OnOwed->Connect(hear);
    for (const char* task : {"item1", "item2", "item3"}) {
        // Ten seconds before midnight; the sleep of 30 after the film has begun ends about 20
        // seconds into the new day. Each round thus crosses a midnight of its own.
        play.Sleep(TimerService::Tomorrow() - TimerService::UtcNow() - 10);
        const auto& tasks = ADShopSystem::Tasks();
        // What the shelf promises has to be noted before the film, since another day's gifts stand
        // there afterwards.
        std::string shown;
        for (const auto& gift : std::ranges::find(tasks, task, &ADShopSystem::ADShop_Task::taskKey)->rewardItems)
            shown += named(gift);
        came.clear();
        ADShopSystem::Watch(task);
        TarvoSdkListener::Receive("onAdShow", "2|ADShop");
        play.Sleep(30);
        play.Frames(120);
        TarvoSdkListener::Receive("onReceiveReward", "0|1|ADShop");
        TarvoSdkListener::Receive("adDidClose", "ADShop|2");
        EXPECT_EQ(came, shown) << task;
        // The film belongs to the day before and must not finish a task of the new one.
        EXPECT_TRUE(std::ranges::none_of(ADShopSystem::Tasks(), &ADShopSystem::ADShop_Task::IsFinished)) << task;
    }
}

TEST_F(EnergyPlay, ANoticeKeepsItsPromise) {
    play.Set("level", "9");
    KnowAll();
    play.Service("ads", "none");
    // From the shelf item4 takes two films, yet the one film behind the notice has to finish it.
    ADShopSystem::Watch("item4");
    play.Wait(2);
    play.Service("ads", "succeed");
    play.Wait(5);
    play.Tap("UIPanel_TopNoticeBar/btn_Goto");
    play.Wait(3);
    EXPECT_TRUE(ADShopSystem::Tasks().back().IsFinished()) << "it said nothing of a second film";
}

// Whatever the services answer, each place gives its reward exactly when the film was seen, and offers it again.
TEST_F(EnergyPlay, EveryPlaceGivesWhatWasSeen) {
    play.Set("level", "9");
    KnowAll();
    const auto gems = [] { return Gems(); };
    TimedJob job("kitchen", {}, [] {});
    // The job is measured in steps of 500 seconds, so the waits don't look like a gain. All twenty
    // take 20 * 6 = 120 seconds, and -3980 / 500 and -3880 / 500 both come to -7; a higher value
    // needs the film's shortening.
    job.Begin(4000);
    struct {
        const char* place;
        std::function<void()> watch;
        std::function<int()> has;
    } const places[] = {
        {"energy", [] { EnergyShelf::WatchFilm(); }, Energy},
        {"gems", GemFilm::WatchPremium, gems},
        {"gifts", [] { ADShopSystem::Watch("item1"); },
         [] { return ADShopSystem::Tasks().front().todayTotalCollectTimes; }},
        {"job", [&] { TimedJob::WatchFilm("kitchen", [&] { job.Shorten(); }); },
         [&] { return -job.SecondsLeft() / 500; }},
    };
    // "succeed" has to come last: a film that was seen closes some places for a while, and
    // refusals after it would prove nothing. It also shows that the four failures before it cost
    // no place its offer.
    for (const char* answer : {"cancel", "fail", "hold", "none", "succeed"}) {
        play.Service("ads", answer);
        const bool isSeen = std::string_view(answer) == "succeed";
        for (const auto& [place, watch, has] : places) {
            const int before = has();
            watch();
            play.Wait(6);
            EXPECT_EQ(has() > before, isSeen) << place << " " << answer;
            EXPECT_FALSE(AdManager::AdIsPlaying()) << place << " " << answer;
        }
    }
}

TEST_F(EnergyPlay, ABalloonBringsGiftsForFilms) {
    play.Set("level", "9");
    const auto count = [] { return DrawnObject::GetDefObject("FlyAD_Root").size(); };
    const auto blow = [&] {
        FlyADSystem::CreateFlyADItem();
        play.Frames(2);
    };
    const Json server = GameNetConfig::ConfigSetting();
    Json closed = server;
    closed.Set("open_fly_adselet", false);
    GameNetConfig::Parse(closed);
    for (int i = 0; i < 20; ++i) blow();
    EXPECT_EQ(count(), 0u) << "the server has switched them off";
    GameNetConfig::Parse(server);
    // Whether a balloon comes is left to chance, hence up to 100 tries.
    for (int i = 0; i < 100 && count() == 0; ++i) blow();
    EXPECT_EQ(count(), 1u);
    for (int i = 0; i < 20; ++i) blow();
    EXPECT_EQ(count(), 1u) << "not soon after another";
    // Puts a second balloon on a known cell to tap, beside the one that came by chance. Both are
    // left after the failed film, and one after the film that succeeds.
    play.Set("FlyAD_Root", "26,8");
    play.TapCell(26, 8);
    play.Wait(1);
    play.Service("ads", "fail");
    play.Tap("UIPanel_AdSelect/UI_AdSelect_CardItem_2/btn");
    play.Wait(2);
    EXPECT_EQ(count(), 2u);
    EXPECT_TRUE(UIManager::TryGetUI<UIPanel_AdSelect>()) << "he may try again";
    play.Service("ads", "succeed");
    play.Tap("UIPanel_AdSelect/UI_AdSelect_CardItem_2/btn");
    play.Wait(2);
    EXPECT_EQ(count(), 1u);
    EXPECT_FALSE(UIManager::TryGetUI<UIPanel_AdSelect>());
}
TEST(FilmBalloons, FollowTheServersDocument) {
    // A document of its own needs both a weight and a limit for balloons to come. The empty one
    // leaves the game's own rules in force.
    struct {
        const char* document;
        bool comes;
    } const cases[] = {{"{}", true},
                       {R"({"limit": 4, "items": [{"item_1": "Soft3,2"}]})", false},
                       {R"({"weight": 1, "items": [{"item_1": "Soft3,2"}]})", false},
                       {R"({"weight": 1, "limit": 4, "items": [{"item_1": "Soft3,2"}]})", true}};
    for (const auto& [document, comes] : cases) {
        GamePlay play;
        // Both documents have to be there before Boot.
        play.Service("remote.ad_float_garden", document);
        play.Service("remote.ad_float_level", document);
        play.Boot();
        play.Set("level", "9");
        bool came = false;
        // One answer may be no by chance, so it counts if any of 50 is yes.
        for (int i = 0; i < 50; ++i) came |= FlyADSystem::CanShowFlyADNow();
        EXPECT_EQ(came, comes) << document;
        EXPECT_EQ(FlyADSystem::RulesElsewhere().Members().empty(), std::string_view(document) == "{}");
    }
}
} // namespace
