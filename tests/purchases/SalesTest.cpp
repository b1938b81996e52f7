/*
 * Plays through the seasonal sales, the weekly lanterns, the daily baskets and the shelves defined
 * by the server, mostly by moving a driven game from date to date. The fixture brings the player
 * to a day, clears whatever panels appear and opens the wanted one; the tests then tap, pay, kill
 * or sleep and look at gems, icons and labels. Days must follow each other in time within a test,
 * since each visit is reached by staying away until then. Two tests do without the game and check
 * how packs and their time windows are read.
 */
#include "board/DrawnObject.h"
#include "bridge/TarvoSdkListener.h"
#include "definitions/Remote.h"
#include "definitions/Rewards.h"
#include "hud/MainScreen.h"
#include "persistence/Player.h"
#include "persistence/Prefs.h"
#include "play/driver/GamePlay.h"
#include "purchases/sales/ChristmasEvent.h"
#include "purchases/sales/CycleGiftManager.h"
#include "purchases/sales/SeasonSale.h"
#include "purchases/shop/UIPanel_NewShop.h"
#include "Purse.h"
#include "QuietRun.h"
#include "ui/UIManager.h"

namespace {
constexpr float Soon = 2;

TEST(SeasonPacks, FollowTheirDocument) {
    constexpr SeasonPacks::Sale sale{.document = "sale", .records = "records", .end = "end", .inherits = true};
    // Each document gets a run of its own, so nothing of the last one can leak into the next. The
    // name of a pack is the prefix followed by its key in the document.
    const auto read = [&](const char* document) {
        QuietRun run;
        RemoteConfig::Offer("sale", document);
        std::string all;
        for (const SeasonPack& pack : SeasonPacks::Read(sale, "Box_"))
            all += pack.product.SaveID + " " + Text::Of(pack.product.PayID()) + " " + pack.discount + " " +
                   Text::Of(pack.level) + " until " + pack.window.end.ToString() + "; ";
        return all;
    };
    const std::string first = R"("a": {"PayID": "74", "discount": "2", "count_down": 432000, "level": 7,
                                       "startTime": "2026-10-20T00:00:00Z", "items": {"x": "gems,10"}})";
    // The second pack names neither discount, level nor time and takes them from the one before.
    // 432000 seconds are 5 days, so both end on 25 October.
    EXPECT_EQ(read(("[{" + first + R"(}, {"b": {"PayID": 75, "items": {"x": "gems,20"}}}])").c_str()),
              "Box_a 74 2 7 until 2026-10-25 00:00:00Z; Box_b 75 2 7 until 2026-10-25 00:00:00Z; ");
    // A pack with goods but no product empties the whole sale, although a complete pack follows
    // it. An entry with nothing in it, as in the next case, is merely skipped.
    EXPECT_EQ(read(("[{\"b\": {\"items\": {\"x\": \"gems,20\"}}}, {" + first + "}]").c_str()), "") << "no product";
    EXPECT_EQ(read(("[{" + first + ", \"b\": {}}]").c_str()), "Box_a 74 2 7 until 2026-10-25 00:00:00Z; ") << "empty";
    // One unknown item is enough to drop the pack, although its gems are known.
    EXPECT_EQ(read(R"([{"a": {"PayID": 74, "items": {"x": "gems,10", "y": "Unheard_Of,1"}}}])"), "") << "unknown goods";
    EXPECT_EQ(read("{}"), "");
    // Only the name and the product are compared, nine characters with the blank. The rest depends
    // on fields this document leaves out.
    EXPECT_EQ(read(R"([{"a": "{\"PayID\": 74, \"items\": {\"x\": \"gems,10\"}}"}])").substr(0, 9), "Box_a 74 ")
        << "a pack may be a text";

    // What was kept before the end stood beside the records.
    DateTime end;
    const SeasonRecords records = SeasonPacks::ReadRecords(
        sale, Json::Parse(R"({"records": {"Box_a": {"saveId": "Box_a", "payTimes": 1, "collected": true,
                                                    "lastTime": "2026-10-21 08:30:00Z"}}})"),
        end);
    // A save without an end gives the empty date, while its records are read all the same.
    EXPECT_EQ(end, DateTime());
    EXPECT_EQ(records.at("Box_a").lastTime, DateTime(2026, 10, 21, 8, 30));
    EXPECT_TRUE(records.at("Box_a").collected);
}

struct Sales : testing::Test {
    GamePlay play;
    // Somebody of that level comes back on that day.
    void ComeOn(const char* day, int level = 12) {
        // Boots only on the first visit, so a test can set up the services before the game starts.
        if (!hasBegun) play.Boot();
        hasBegun = true;
        // The level is only ever raised. A test that begins at a low level reaches 12 with its
        // next visit unless it names another.
        if (QZUserModel::Player::Instance().curentLevel < level) play.Set("level", Text::Of(level));
        // StayAway counts in hours and the difference is in seconds. The day must be later than
        // the game's present time.
        play.StayAway(float((*DateTime::Parse(day) - TimerService::UtcNow()) / 3600));
        if (rests) Rest();
    }
    // Turned off by the test that counts the panels appearing by themselves, as Rest would close
    // them uncounted.
    bool rests = true;
    void Rest() { // whatever shows itself is read
        // Several rounds, because closing one panel may make room for the next.
        for (int i = 0; i < 6; ++i) {
            play.Wait(Soon);
            play.ClosePanels();
        }
    }
    // Clears the screen first, so that nothing which shows itself lies over the wanted panel or
    // takes its taps.
    void Open(const char* panel) {
        Rest();
        UIManager::OpenUIPanel(panel);
        play.Wait(1);
    }
    // An icon may exist without being open, so the name alone is not enough.
    static bool Hangs(const std::string& name) {
        const auto icons = MainScreen::IconsOf(MainScreen::Place::Right);
        return std::ranges::any_of(icons, [&](auto* icon) { return icon->name == name && MainScreen::IsOpen(*icon); });
    }
    static std::string Saved(const char* key) { return PlayerDataPrefs::Instance().GetString(key); }

private:
    bool hasBegun = false;
};

// What stands side by side ends with the first, what is sold one after the other with the last.
TEST(SeasonPacks, EndTogether) {
    std::vector<SeasonPack> packs(3);
    // The dates keep position and order in time apart. Side by side, the window runs from the 2nd
    // to the 4th, as that of the first pack does. One after the other, it runs from the earliest
    // start, the 1st, to the 8th: the end of the last pack in the list, not the latest end, which
    // is the 10th.
    constexpr int days[][2] = {{2, 4}, {1, 10}, {3, 8}};
    for (std::size_t i = 0; i < packs.size(); ++i)
        packs[i].window = {.start = DateTime(2026, 10, days[i][0]), .end = DateTime(2026, 10, days[i][1])};
    const auto window = [&](bool endsWithLast) {
        const TimeWindow all = SeasonPacks::WindowOf({.endsWithLast = endsWithLast}, packs);
        return all.start.ToDateString() + " " + all.end.ToDateString();
    };
    const auto day = [](int day) { return DateTime(2026, 10, day).ToDateString(); };
    EXPECT_EQ(window(false), day(2) + " " + day(4));
    EXPECT_EQ(window(true), day(1) + " " + day(8));
}

// A thing may be named by a rule, one without a count is one, and all of them may stand in a text.
TEST_F(Sales, UnderTheTreeTheServerLaysWhatItLikes) {
    // The document has to be there before the first visit boots the game. 864000 seconds are 10
    // days, so the sale lasts until 25 December and the visit on the 20th falls within it.
    play.Service("remote.christmas_pack", R"([{"a": {"PayID": "74", "count_down": 864000, "level": 7,
        "startTime": "2026-12-15T00:00:00Z", "items": "{\"x\": \"character1,2\", \"y\": \"CH1_A\", \"z\": \"gems,0\"}"}}])");
    ComeOn("2026-12-20T12:00:00Z");
    Open("UIPanel_ChristmasEvent");
    const auto panel = UIManager::TryGetUI<UIPanel_ChristmasEvent>();
    ASSERT_TRUE(panel);
    const std::vector<RewardItem> goods = panel->data.packs.at(0).product.BundleItems;
    // Two of three are left, as the gems have a count of 0.
    ASSERT_EQ(goods.size(), 2u);
    // The rule may settle on one of several things, so the test asks only that the result is a
    // known one.
    EXPECT_TRUE(Rewards::IsKnown(goods[0].PrefabName)) << goods[0].PrefabName;
    EXPECT_EQ(goods[1].PrefabName + Text::Of(goods[1].Num), "CH1_A1");
}

TEST_F(Sales, OfSeasonsComeAndGoOnTheirDays) {
    // Visits lie a few hours before and after each change: the stall stands from 20 October to 2
    // November, the tree from 15 December to 1 January. The last two show that both come back the
    // year after. The rows must stay in order of time.
    const struct {
        const char* day;
        bool stall, tree;
    } year[] = {
        {"2026-10-19T22:00:00Z", false, false}, {"2026-10-20T01:00:00Z", true, false},
        {"2026-11-02T22:00:00Z", true, false},  {"2026-11-03T01:00:00Z", false, false},
        {"2026-12-14T22:00:00Z", false, false}, {"2026-12-15T01:00:00Z", false, true},
        {"2027-01-01T22:00:00Z", false, true},  {"2027-01-02T01:00:00Z", false, false},
        {"2027-10-21T01:00:00Z", true, false},  {"2027-12-16T01:00:00Z", false, true},
    };
    // At level 6 the lanterns are not offered yet. The visits in the loop raise the level to 12.
    ComeOn("2026-10-19T20:00:00Z", 6);
    EXPECT_FALSE(Hangs("activity_CycleGift")) << "he is new here";
    play.Service("latency", "0.5"); // sales are asked for already while the game starts
    for (const auto& [day, stall, tree] : year) {
        ComeOn(day);
        EXPECT_EQ(Hangs("_event_HalloweenGO"), stall) << day;
        EXPECT_EQ(Hangs("_event_ChristmasGO"), tree) << day;
        EXPECT_TRUE(Hangs("activity_CycleGift")) << day;
        EXPECT_TRUE(Hangs("dailyPackIcon")) << day;
    }
    // Only the device's clock jumps, to the middle of February. The game goes on with the time it
    // has, so the tree stays.
    play.MoveClock(60 * 86400.);
    play.Wait(Soon);
    EXPECT_TRUE(Hangs("_event_ChristmasGO")) << "whatever the device's clock says";
}

// The device's clock was some days ahead, and is put right.
TEST_F(Sales, AreOverWhenAWrongClockHadBegunThem) {
    ComeOn("2026-12-10T12:00:00Z");
    // Here the device is started anew as well, and only then does the game follow the wrong clock.
    // The days are counted from the present setting, so 6 and then -6 lead back to the true date.
    const auto moveTo = [&](double days) {
        play.MoveClock(days * 86400);
        play.StartDevice();
        play.Restart();
        play.Wait(Soon);
    };
    // From 10 December this leads to the 16th, a day after the tree goes up.
    moveTo(6);
    EXPECT_TRUE(Hangs("_event_ChristmasGO"));
    moveTo(-6);
    EXPECT_FALSE(Hangs("_event_ChristmasGO"));
    // The sale that began by mistake must not use up the one of this year.
    ComeOn("2026-12-16T01:00:00Z");
    EXPECT_TRUE(Hangs("_event_ChristmasGO")) << "on its own day it comes";
}

// Each has its chance among all that is offered.
TEST_F(Sales, ShowThemselvesOnceADayAtMost) {
    rests = false;
    std::map<std::string, int> days;
    for (const char* day : {"11", "12", "13", "14", "15", "16", "17"}) {
        ComeOn(("2026-11-" + std::string(day) + "T12:00:00Z").c_str());
        std::map<std::string, int> panels;
        for (int i = 0; i < 60; ++i) {
            play.Set("peace", "0");
            play.Wait(1);
            // Each panel found is counted and then closed with the back key, so that another can
            // show itself in a later round.
            if (!UIManager::HasUI()) continue;
            ++panels[play.Value("panels[0]")];
            play.Press(Input::Key::Back);
        }
        for (const char* panel : {"UIPanel_CycleGift", "UIPanel_ThreePack"}) {
            EXPECT_LE(panels[panel], 1) << panel;
            // Reading through the map makes an entry even for a panel that did not come. Without
            // it such a panel would be missing from the last loop, and the test would pass.
            days[panel] += panels[panel];
        }
    }
    for (const auto& [panel, count] : days) EXPECT_GE(count, 1) << panel;
}

TEST_F(Sales, UnderTheTreeEachParcelIsSoldOnceAYear) {
    ComeOn("2026-12-30T12:00:00Z");
    const int before = Gems();
    Open("UIPanel_ChristmasEvent");
    EXPECT_EQ(play.Says("UIPanel_ChristmasEvent/pack_2/btn"), "$2.99");
    play.Service("payments", "hold");
    play.Tap("UIPanel_ChristmasEvent/pack_2/btn");
    // One frame lets the tap become an order. The kill then comes before the payment is answered,
    // so the parcel has to arrive in the next run.
    play.Frames(1);
    play.Kill();
    play.Service("payments", "succeed");
    play.Wait(Soon);
    EXPECT_EQ(Gems(), before + 2 * 190) << "everything counts double in these days";
    Open("UIPanel_ChristmasEvent");
    // Taps the parcel itself, as its button is gone. The gems must stay as they were.
    play.Tap("UIPanel_ChristmasEvent/pack_2"); // it has no price any more
    play.Wait(Soon);
    EXPECT_EQ(Gems(), before + 2 * 190);
    play.Tap("UIPanel_ChristmasEvent/pack_1/btn");
    play.Wait(Soon);
    play.ClosePanels();
    Open("UIPanel_ChristmasEvent");
    play.Tap("UIPanel_ChristmasEvent/pack_3/btn");
    play.Wait(Soon);
    // All three parcels, doubled: 2 * 580 = 1160 more than at the start.
    EXPECT_EQ(Gems(), before + 2 * (60 + 190 + 330));
    // With everything sold the icon goes at once, although the sale has days left. The open panel
    // must not be closed along with it.
    EXPECT_FALSE(Hangs("_event_ChristmasGO"));
    EXPECT_TRUE(UIManager::GetUIByPrefabName("UIPanel_ChristmasEvent")) << "he looks at all that he has bought";
    ComeOn("2027-02-01T12:00:00Z");
    // Brings the saved text up to date before it is searched.
    Commit();
    EXPECT_EQ(Saved("sk_christmas").find("Christmas_Event_Pack"), std::string::npos) << "nothing is left";
    ComeOn("2027-12-20T12:00:00Z");
    EXPECT_TRUE(Hangs("_event_ChristmasGO"));
    Open("UIPanel_ChristmasEvent");
    // The records of last year are gone, so the same parcel has its price again.
    EXPECT_EQ(play.Says("UIPanel_ChristmasEvent/pack_2/btn"), "$2.99");
}

// The last evening: what he paid for he gets, and the treat waits for him.
TEST_F(Sales, AtTheStallATreatComesWithEachBasket) {
    ComeOn("2026-11-02T23:50:00Z");
    const int before = Gems();
    Open("UIPanel_HalloweenEvent");
    // Neither tap may do anything: the second basket has to wait for the first, and a treat for
    // its own basket.
    play.Tap("UIPanel_HalloweenEvent/basket_2/btn");
    play.Tap("UIPanel_HalloweenEvent/treat_1/btn");
    play.Wait(Soon);
    EXPECT_EQ(Gems(), before) << "one after the other";
    play.Tap("UIPanel_HalloweenEvent/basket_1/btn");
    play.Wait(Soon);
    EXPECT_EQ(Gems(), before + 110);
    // 15 minutes from ten to twelve, which leads past the end of the sale.
    play.Sleep(900);
    play.Wait(Soon);
    EXPECT_FALSE(UIManager::GetUIByPrefabName("UIPanel_HalloweenEvent")) << "it closes at midnight";
    // The icon stays beyond the end because the treat that belongs to the paid basket has not been
    // taken.
    EXPECT_TRUE(Hangs("_event_HalloweenGO"));
    play.Restart();
    Open("UIPanel_HalloweenEvent");
    // A new purchase is refused after the end, while the treat below is still handed out.
    play.Tap("UIPanel_HalloweenEvent/basket_2/btn");
    play.Wait(Soon);
    EXPECT_EQ(Gems(), before + 110) << "too late";
    play.Tap("UIPanel_HalloweenEvent/treat_1/btn");
    // Killed right after the tap, so the treat's 15 gems must survive into the next run. With it
    // taken there is nothing left to wait for, and the icon goes.
    play.Frames(1);
    play.Kill();
    play.Wait(Soon);
    EXPECT_EQ(Gems(), before + 110 + 15);
    EXPECT_FALSE(Hangs("_event_HalloweenGO"));
}

// The others still move up.
TEST_F(Sales, LanternsMayBeLeftInAnyFrame) {
    ComeOn("2026-11-09T12:00:00Z");
    // Each round takes one lantern. Five rounds stay within the first six, which cost nothing or a
    // film, so no payment gets in the way.
    for (int frame = 87; frame < 92; ++frame) { // then the panel is gone when they arrive
        Open("UIPanel_CycleGift");
        play.Tap("UIPanel_CycleGift/item_1/btn");
        play.Frames(frame);
        play.Press(Input::Key::Back);
        play.Wait(Soon);
        // Any error raised by lanterns that arrive after their panel was closed shows up in this
        // count.
        EXPECT_EQ(GameRun::Current().errors.Count(), 0) << frame;
    }
}

TEST_F(Sales, ALanternForAFilmComesAlsoWhenTheFilmEndsLater) {
    ComeOn("2026-11-09T12:00:00Z");
    // Asks the manager each time, since taking a lantern changes which one is in front. The loop
    // takes them until the front one is to be had for a film.
    const auto next = [] { return CycleGiftManager::Instance().Now().packs.front(); };
    while (next().button.find("icon_AD") == std::string::npos) next().takeFrom({});
    int came = 0;
    Rewards::OnArrived->Connect([&](const RewardItem& gift, const Rewards::From&) { came += gift.Num; });
    play.Service("ads", "hold");
    // Kept as a copy, because the offer it belongs to will be over by the time the film ends.
    const Pack lantern = next();
    lantern.takeFrom({});
    TarvoSdkListener::Receive("onAdShow", "2|CycleGift");
    // Sleeps exactly until the offer ends, so the reward is reported only after its week is over.
    play.Sleep(CycleGiftManager::Instance().Now().offer.time.end - TimerService::UtcNow());
    play.Frames(120);
    EXPECT_EQ(came, 0);
    // The reward is reported twice but may be given only once.
    for (int told = 0; told < 2; ++told) TarvoSdkListener::Receive("onReceiveReward", "0|1|CycleGift");
    EXPECT_EQ(came, lantern.rewards.front().Num);
}

TEST_F(Sales, LanternsAreTakenInTheirOrder) {
    ComeOn("2026-11-09T12:00:00Z"); // a Monday
    const auto taken = [] { return CycleGiftManager::Instance().Now().taken; };
    // It is always the first item that is tapped, as the taken one leaves and the others move up.
    const auto take = [&] {
        play.Tap("UIPanel_CycleGift/item_1/btn");
        play.Wait(Soon);
    };
    Open("UIPanel_CycleGift");
    // The second lantern can't be taken before the first.
    play.Tap("UIPanel_CycleGift/item_2/btn");
    play.Wait(Soon);
    EXPECT_EQ(taken(), 0);
    for (int i = 1; i <= 6; ++i) { // free, or for a film
        take();
        EXPECT_EQ(taken(), i);
    }
    play.Frames(1);
    play.Kill();
    EXPECT_EQ(taken(), 6);

    // The seventh is paid, and comes in the next run.
    Open("UIPanel_CycleGift");
    EXPECT_EQ(play.Says("UIPanel_CycleGift/item_1/btn"), "$0.99");
    const auto gems = [] { return DrawnObject::GetDefObject("Hard5").size(); };
    const std::size_t before = gems();
    // The payment is held until the kill, so the lantern and the step to 7 must both come from the
    // open order.
    play.Service("payments", "hold");
    take();
    play.Kill();
    play.Wait(2 * Soon);
    EXPECT_EQ(gems(), before + 1);
    EXPECT_EQ(taken(), 7);

    // Then one is free. Who taps it three times doesn't buy what comes after it.
    play.Service("payments", "succeed");
    Open("UIPanel_CycleGift");
    // 60 frames are enough for the next lantern to move under the finger. The count must stop at
    // 8, for the ninth costs money.
    for (int tap = 0; tap < 3; ++tap) {
        play.Tap("UIPanel_CycleGift/item_1/btn");
        play.Frames(60);
    }
    play.Wait(Soon);
    EXPECT_EQ(taken(), 8);

    // A week later, again a Monday, the row begins anew.
    ComeOn("2026-11-16T12:00:00Z");
    EXPECT_EQ(taken(), 0) << "a new week";
}

TEST_F(Sales, ShelvesOfTheServerKeepTheirHours) {
    // Reads the data of the panel, which must therefore be open. Only packs with the server's
    // prefix are listed, by product number.
    const auto shelves = [] {
        std::string all;
        for (const Pack& pack : UIManager::TryGetUI<UIPanel_NewShop>()->data.baskets)
            if (pack.product.SaveID.starts_with("remoteconfig_packshop_")) all += pack.product.OrvelID + " ";
        return all;
    };
    // At level 8 only 61 stands there, at level 12 also 62. Pack 63 comes on Friday at noon,
    // between the third and fourth visit, and stays until Sunday midnight.
    const struct {
        const char* day;
        int level;
        const char* stands;
    } visits[] = {{"2026-11-14T12:00:00Z", 8, "61 "}, // a Saturday; the others are for who has got further
                  {"2026-11-19T12:00:00Z", 12, "61 62 "},
                  {"2026-11-20T11:50:00Z", 12, "61 62 "},
                  {"2026-11-20T12:10:00Z", 12, "61 62 63 "},
                  {"2026-11-22T23:50:00Z", 12, "61 62 63 "}};
    for (const auto& [day, level, stands] : visits) {
        ComeOn(day, level);
        Open("UIPanel_NewShop");
        EXPECT_EQ(shelves(), stands) << day;
    }
    // 15 minutes lead from Sunday into Monday. The panel isn't opened again, so it has to drop the
    // pack by itself.
    play.Sleep(900);
    play.Wait(Soon);
    EXPECT_EQ(shelves(), "61 62 ") << "the weekend is over while he looks at it";
}

TEST_F(Sales, BasketsOfTheDayAreThereAgainTomorrow) {
    ComeOn("2026-11-09T12:00:00Z");
    for (const char* pack : {"pack_1", "pack_2", "pack_3"}) {
        // Opened anew for each basket, which also clears away what the last purchase left on the
        // screen.
        Open("UIPanel_ThreePack");
        const int before = Gems();
        play.Tap("UIPanel_ThreePack/" + std::string(pack) + "/btn");
        play.Wait(Soon);
        EXPECT_GT(Gems(), before);
    }
    // With all three sold there is nothing more to offer today, and that must hold in the next run
    // too.
    EXPECT_FALSE(Hangs("dailyPackIcon"));
    play.Restart();
    EXPECT_FALSE(Hangs("dailyPackIcon"));
    // Still the same day, ten minutes before it ends, so the sold basket only points to tomorrow.
    ComeOn("2026-11-09T23:50:00Z");
    Open("UIPanel_ThreePack");
    const auto says = [&] { return play.Says("UIPanel_ThreePack/pack_2/btn"); };
    EXPECT_EQ(says(), "See you tomorrow");
    for (int day = 0; day < 2; ++day) { // also while he looks at them
        // The first sleep just crosses midnight, the second lasts a whole day. The panel stays
        // open throughout and has to put the price back by itself.
        play.Sleep(day == 0 ? 900 : 86400);
        play.Wait(Soon);
        EXPECT_EQ(says(), "$2.99") << day;
        EXPECT_TRUE(Hangs("dailyPackIcon"));
        play.Tap("UIPanel_ThreePack/pack_2/btn");
        play.Wait(Soon);
        play.Press(Input::Key::Back); // "Thank you!"
        play.Wait(1);
        EXPECT_EQ(says(), "See you tomorrow") << day;
    }
}
} // namespace
