/*
 * Pays for packs in a driven game and checks what arrives in the purse, on the board and in the
 * counters. Purchases start from the "buy" setting, from a tapped button or straight from Billing,
 * while Service scripts how store and server answer. Restart, Kill and StayAway put the end of a
 * run between payment and delivery. An order that could not be delivered stays open and is tried
 * again in a later run, so tests wait after a restart before they look. Balances carry over from
 * step to step within a test, so its steps can't be reordered.
 */
#include "board/DrawnObject.h"
#include "bridge/TarvoSdkListener.h"
#include "definitions/BringSceneRewards.h"
#include "definitions/Rewards.h"
#include "engine/Moments.h"
#include "engine/Web.h"
#include "events/passes/ScoreFindTreasureData.h"
#include "fog/Component_FogArea.h"
#include "foundation/Base64.h"
#include "game/Boot.h"
#include "objects/Worker.h"
#include "OnBoard.h"
#include "play/driver/GamePlay.h"
#include "purchases/Billing.h"
#include "purchases/InnerMetrics.h"
#include "purchases/PackSeller.h"
#include "purchases/ShopSaveManager.h"
#include "purchases/StoreOrders.h"
#include "purchases/StorePrices.h"
#include "purchases/UserDayAction.h"
#include "Purse.h"
#include "QuietRun.h"
#include "ui/DevPages.h"
#include "ui/UIManager.h"

namespace {
using Pack = PremiumCurrencyPackDefinition;

// An order that can't be handed out just now stays open.
TEST(Purchases, EveryPackGivesWhatItHolds) {
    GamePlay play;
    // With this answer the scorepass_reward order below can't be handed out. It has to be replaced
    // before the restart, or the order would stay open there too.
    play.Service("remote.scorepass_reward", "{}");
    play.Boot();
    // Returns the difference around one purchase, so no test value depends on what a new player
    // starts with. The count is taken twice and must read the live state each time.
    const auto gain = [&](const std::string& saveID, const std::function<int()>& count) {
        const int before = count();
        play.Set("buy", saveID);
        play.Wait(1);
        return count() - before;
    };
    const auto energy = [] { return Energy(); };
    // Chests for the garden may still be owed or may already stand on the board. Adding both keeps
    // the sum right whichever way they have come by the time of counting.
    const auto chests = [] {
        int owed = 0;
        for (const BundleItem& item : BringSceneRewards::Instance().GetRewardsByTarget(RewardTargetType::Garden))
            if (item.PrefabName == "CH_NPC") owed += item.Num;
        return owed + int(DrawnObject::GetDefObject("CH_NPC").size());
    };
    EXPECT_EQ(gain("Gems1", Gems), 50);
    EXPECT_EQ(gain("Gems4", energy), 150);
    EXPECT_EQ(gain("starter_pack", chests), 4);
    // The flag is counted as a number, so 1 means that there was no extra worker before and there
    // is one now.
    EXPECT_EQ(gain("Worker1", [] { return int(Worker::HasExtraWorker()); }), 1);
    EXPECT_EQ(OpenOrders(), 0);
    // The payment went through but nothing was given, so the gems stay as they are and the order
    // is the one left open.
    EXPECT_EQ(gain("scorepass_reward", Gems), 0);
    EXPECT_EQ(OpenOrders(), 1);

    // Four of the five orders are delivered. The open one isn't counted until it is handed out,
    // which makes it 5 after the restart.
    EXPECT_EQ(InnerMetrics::Instance().NumPurchasesMade, 4);
    // Gems4 was measured by its energy above; here its 1150 gems show up. With the 50 of Gems1 and
    // 120 from the remaining packs that makes 1320.
    EXPECT_EQ(InnerMetrics::Instance().GemsPurchased, 50 + 1150 + 120);
    EXPECT_NEAR(UserDayAction::Instance().GetTotalPrice(1), 0.99 + 19.99 + 1.99 + 1.99, 0.001);
    EXPECT_TRUE(ShopSaveManager::Instance().IsBuyToday("Gems1"));

    play.Service("remote.scorepass_reward", "");
    // Nothing is bought again here: the open order alone has to be found and delivered by the new
    // run.
    play.Restart();
    play.Wait(Soon);
    EXPECT_EQ(OpenOrders(), 0);
    EXPECT_TRUE(ShopSaveManager::Instance().IsBuyToday("Gems1"));
    EXPECT_EQ(InnerMetrics::Instance().NumPurchasesMade, 5);
}

// Land that was bought is open, with all that was promised, also when the order is answered elsewhere.
TEST(Purchases, LandOpens) {
    GamePlay play;
    play.Boot();
    // Asks anew at each call, since the answer is null once the land is open. That null is what
    // the checks below rely on.
    const auto closed = [](const char* land) { return Component_FogArea::Of(ToFogGroupID(land)); };
    // Taps the first covered cell of D6, so it may be called only while that land is still closed.
    const auto tap = [&] {
        const auto [x, y] = closed("D6")->Covered().front();
        play.TapCell(x, y);
        play.Wait(1);
    };
    play.Set("level", "6");
    play.Wait(1);
    tap();
    // After this button was pressed, a tap on the same land leads straight to UIPanel_UnlockArea,
    // also in the next run.
    play.Tap("WorldUI_PremiumLandFog/removeButton");
    play.Wait(Soon);
    play.Restart();
    tap();
    EXPECT_EQ(play.Says("UIPanel_UnlockArea/btn_Buy"), "Buy now  $0.99");
    // The list has to be taken before paying, because afterwards there is no closed area left to
    // ask.
    const std::vector<RewardItem> promised = closed("D6")->Contents();
    EXPECT_FALSE(promised.empty());
    play.Tap("UIPanel_UnlockArea/btn_Buy");
    play.Wait(Soon);
    EXPECT_FALSE(closed("D6"));
    // At least as many, not exactly as many: the board may hold things of the same name from
    // elsewhere.
    for (const RewardItem& item : promised) EXPECT_GE(OnBoard(item.PrefabName), item.Num) << item.PrefabName;

    // Bought by its ID, without any panel. It opens A6 and must leave B6 closed, which is sold as
    // premium_land_2.
    play.Set("buy", "premium_land");
    play.Wait(Soon);
    EXPECT_FALSE(closed("A6"));
    EXPECT_TRUE(closed("B6"));
    // Somebody pays for it on his other device, too.
    const int gems = Gems();
    // A6 is open already, so this second payment is answered with 101 gems instead of land.
    play.Set("buy", "premium_land");
    play.Wait(Soon);
    EXPECT_EQ(Gems(), gems + 101) << "as many as the shop sells for that";
    play.ClosePanels();
    play.Set("area", "Level_Zoo");
    play.Wait(Soon);
    // Paid while another area is on the screen. The land lies in Level_Home, so the result is
    // looked at only after going back there.
    play.Set("buy", "premium_land_2");
    play.Wait(Soon);
    play.Set("area", "Level_Home");
    play.Wait(2 * Soon);
    EXPECT_FALSE(closed("B6"));
    EXPECT_EQ(OpenOrders(), 0);
}

// Two devices of one player may both buy what can be had only once. Whoever sells it, the second payment brings
// something, too; what comes again waits for its next turn.
TEST(Purchases, BringSomethingAlsoTheSecondTime) {
    GamePlay play;
    play.Service("remote.daily_pack", R"({"dailypack": {}})"); // the server says what these are called
    play.Boot();
    play.Set("level", "12");
    const auto& catalogue = Table<Pack>::All();
    int arrived = 0;
    const auto count = [&](const RewardItem&, const Rewards::From&) { ++arrived; };
    // A reward counts as brought whether it is given at once or noted as owed, so both signals
    // feed the same counter.
    Rewards::OnArrived->Connect(count);
    Rewards::OnOwed->Connect(count);
    const Silence silence;
    std::set<std::string> waiting;
    int product = 100; // one for each, as the store sells none anew while an order of it is open
    // Goes through the registered steps rather than a list of its own, so a seller added there is
    // tried here as well.
    for (const Moments::Step& step : Moments::StepsOf("sellers")) {
        SCOPED_TRACE(step.name);
        const PackSeller* seller = PackSeller::Find(step.name);
        if (!seller) continue; // nobody has that name any more
        // Finds a pack that this seller accepts: first one from the catalogue, else one with the
        // name the seller is bound to, else the usual pack of the score event.
        const auto row = std::ranges::find_if(catalogue, [&](const Pack* pack) { return seller->owns(*pack); });
        Pack pack;
        if (row != catalogue.end())
            pack = **row;
        else if (const auto* named = seller->owns.target<PackSeller::Named>())
            pack.SaveID = named->saveID;
        else
            pack.SaveID = ScoreFindTreasureData::UsualPack;
        // A pack without goods could bring nothing and would fail the check below for the wrong
        // reason.
        if (pack.Goods().empty()) pack.BundleItems = {{"coins", 5}};
        ASSERT_EQ(PackSeller::Of(pack), seller) << "no pack is known that it sells";
        // Lends a product number to a pack that has none. The search begins at 101 and skips
        // numbers the catalogue doesn't know; as the counter lives outside the loop over sellers,
        // no number is lent twice.
        while (pack.PayID() == 0)
            if (Pack::GetPackByPayID(++product)) pack.OrvelID = std::to_string(product);
        // Only the second payment has to bring something. A seller whose order stayed open in
        // either round is noted as waiting and is not asked for goods.
        for (const bool isFirst : {true, false}) {
            const int open = OpenOrders(), before = arrived;
            // An extra worker is no reward item, so the counter doesn't see him. A later end of
            // his time counts as goods instead.
            const DateTime helped = Worker::ExWorkerTime();
            Billing::TryMakePurchase(pack);
            play.Wait(1);
            if (OpenOrders() > open)
                waiting.insert(step.name);
            else if (!isFirst && !waiting.contains(step.name))
                EXPECT_TRUE(arrived > before || Worker::ExWorkerTime() > helped) << "he has paid for nothing";
        }
    }
    // Compared as a whole set, so it fails both when another seller begins to leave orders open
    // and when one of these no longer does.
    EXPECT_EQ(waiting,
              (std::set<std::string>{"monthly card", "battle pass", "newcomer gift", "three-day pack", "score event"}));
}

// The order has its own copy of what was sold: the offer may be gone, or hold something else by now.
TEST(Purchases, SellersComeAndGo) {
    struct WithSeller : GamePlay::Watcher {
        // Names the seller for each run, while sell() adds what stands behind the name. That way a
        // run can begin with the seller missing.
        void RunBegins() override { TrialFeature::Instance().sellers = {"trial"}; }
    };
    GamePlay play;
    play.Watch(std::make_shared<WithSeller>());
    play.Boot();
    play.Service("payments", "hold");
    const Pack offer{
        .SaveID = "Spring_1", .OrvelID = "21", .Cost = 2.99f, .NumberOfGems = 7, .BundleItems = {{"coins", 40}}};
    int heard = 0;
    // Throws in both cases, but on different sides of Give: before it the order must stay open,
    // after it the order must count as done. The counter is captured by reference because the
    // seller is called long after this function has returned.
    const auto sell = [&](bool fails) {
        PackSeller::Add("trial", {.owns = PackSeller::Begins("Spring_"), .paid = [&heard, fails](PaidPack& pack) {
                                      ++heard;
                                      if (fails) throw std::runtime_error("not yet");
                                      pack.Give();
                                      throw std::runtime_error("given, but the panel is gone");
                                      // Never reached, but it gives the lambda its bool result.
                                      return true;
                                  }});
    };
    const auto coins = [] { return Coins(); };
    const Silence silence;

    Pack unknown = offer;
    unknown.BundleItems.push_back({"NobodyKnowsIt", 1});
    // One unknown item is enough to refuse the whole pack before an order is made.
    Billing::TryMakePurchase(unknown);
    EXPECT_EQ(OpenOrders(), 0) << "and he would not get all of it";

    // No seller is there in the next run, so the goods come from the order's own copy: 7 gems and
    // 40 coins.
    Billing::TryMakePurchase(offer);
    play.Restart(); // without a seller
    play.Wait(Soon);
    EXPECT_EQ(Gems(), 7);
    EXPECT_EQ(coins(), 40);
    EXPECT_EQ(OpenOrders(), 0);

    Billing::TryMakePurchase(offer);
    play.Service("remote.pay_error_url", "local:help");
    play.Restart();
    sell(true);
    std::string told;
    Web::Local.Replace([&](const WebRequest& request) {
        // The report arrives as Base64 that was escaped for the web, so it is unescaped first and
        // decoded second.
        if (request.url == "local:help") told += *Base64::Decode(Web::Unescape(request.body));
        return WebAnswer();
    });
    play.Wait(Soon);
    EXPECT_EQ(heard, 1);
    EXPECT_THAT(told, testing::HasSubstr("payID:21 not yet"));
    EXPECT_EQ(Gems(), 7);
    EXPECT_EQ(OpenOrders(), 1) << "nothing was handed out";
    play.Restart();
    sell(false);
    play.Wait(Soon);
    // This run has no seller. Were the order still open, its goods would be handed out once more
    // and the purse would show 21 gems instead of 14.
    play.Restart();
    play.Wait(Soon);
    EXPECT_EQ(heard, 2);
    EXPECT_EQ(Gems(), 14);
    EXPECT_EQ(coins(), 80);
    EXPECT_EQ(OpenOrders(), 0);
}

TEST(Purchases, EverythingDoubleIsDoubleOnce) {
    GamePlay play;
    // The clock of the run stands within this window at boot. The 30 days away further below lead
    // out of it.
    play.Service(
        "remote.black_friday_time",
        R"({"black_friday_start_time":"2024-05-01T00:00:00Z","black_friday_end_time":"2024-06-01T00:00:00Z"})");
    play.Boot();
    const int energy = Energy();
    // Bought twice to show that the doubling neither adds up nor is used up: 1150 gems become 2300
    // each time, and 150 energy become 300.
    for (int i = 1; i <= 2; ++i) {
        play.Set("buy", "Gems4");
        play.Wait(1);
        EXPECT_EQ(Gems(), 2300 * i);
        EXPECT_EQ(Energy(), energy + 300 * i);
    }
    // The statistics count what was sold, without the doubling: 2 * 1150, while the purse holds
    // 4600.
    EXPECT_EQ(InnerMetrics::Instance().GemsPurchased, 2300);
    ASSERT_TRUE(UIManager::OpenUIPanel("UIPanel_Worker"));
    EXPECT_EQ(play.Says("UIPanel_Worker/label_Buy"), "For 14 days");
    // Also when the order comes after the last of these days; whoever buys then gets what he sees.
    play.Service("payments", "hold");
    // Ordered within the window and delivered after the kill: 50 gems doubled, so 4600 becomes
    // 4700.
    play.Set("buy", "Gems1");
    play.Kill();
    play.Wait(Soon);
    EXPECT_EQ(Gems(), 4700);
    play.Set("buy", "Gems1");
    // The order was made while everything was double and is delivered after the end. It still
    // brings 100, as the time of ordering decides.
    play.StayAway(24 * 30);
    play.Wait(Soon);
    EXPECT_EQ(Gems(), 4800);
    play.Service("payments", "");
    // Ordered after the end, so it brings the plain 50.
    play.Set("buy", "Gems1");
    play.Wait(Soon);
    EXPECT_EQ(Gems(), 4850);
}

// The store takes its time, and he looks once more meanwhile.
TEST(Purchases, WhoHasHiredHimIsNotAskedAgain) {
    GamePlay play;
    play.Boot();
    play.Wait(Soon);
    play.ClosePanels();
    // Long enough that the order is still unanswered when the panel is opened a second time, and
    // short enough to be answered within the wait of 15.
    play.Service("latency", "6");
    UIManager::OpenUIPanel("UIPanel_Worker");
    play.Wait(1);
    play.Tap("UIPanel_Worker/btn_Buy");
    play.Wait(1);
    ASSERT_TRUE(UIManager::OpenUIPanel("UIPanel_Worker"));
    play.Wait(15);
    EXPECT_TRUE(Worker::HasExtraWorker());
    // The second panel was opened before the hire was confirmed and has to close by itself when it
    // is.
    EXPECT_FALSE(UIManager::GetUIByPrefabName("UIPanel_Worker"));
}

// Without network a button says what the catalogue says, until the store answers.
TEST(Purchases, PricesComeFromTheStore) {
    GamePlay play;
    // Set before the boot, so that no price from the store is there before the answers given by
    // hand.
    play.Service("offline", "true");
    play.Boot();
    DevPages::Open("Store");
    play.Wait(1);
    // An answer is the product number, a bar and a JSON object. It is fed in as if the store had
    // sent it, then the button of product 1 is read.
    const auto price = [&](const char* answer) {
        TarvoSdkListener::Receive("onPaymentData", answer);
        return play.Says("Gems1/btn_Pay");
    };
    const Silence silence;
    // Broken or useless answers must leave the catalogue price alone, so they come before the
    // first good one. The last is a good answer for product 2: it must not touch this button, but
    // its price is remembered and turns up at the end.
    for (const char* nothing : {"", "1", "1|", "x|{\"price\":\"a\"}", "1|{", "1|{}", "1|{\"price\":\"$0\"}",
                                "1|{\"price\":\"???\",\"usd\":1}", "2|{\"price\":\"a\"}"})
        EXPECT_EQ(price(nothing), "$0.99") << nothing;
    // Without a price text, one is made from the amount in dollars.
    EXPECT_EQ(price(R"(1|{"usd":4.99})"), "US$4.99");
    // The raw string needs a delimiter of its own, because the title contains a bracket followed
    // by a quote, which would end a plain one. The amount is a text here and a number above; both
    // are read.
    const char* whole = R"x(1|{"price":"1,09 €","usd":"1.19","title":"Gems (Hollowby)"})x";
    EXPECT_EQ(price(whole), "1,09 €");
    const BillingPriceInfo* info = StorePrices::Find(1);
    // The part in brackets is cut off, the blank before it stays.
    EXPECT_EQ(info->Title, "Gems ");
    EXPECT_FLOAT_EQ(info->UsdCost, 1.19f);
    std::string told;
    StorePrices::OnMarketDisplayAction->Connect([&](const BillingPriceInfo& one) { told += one.Price + " "; });
    // Products 2 and 1 have prices already and are reported within the call, in the order asked
    // for. Product 3 has none yet and is not reported.
    StorePrices::SearchMarketPaymentAsync({{.OrvelID = "2"}, {.OrvelID = "1"}, {.OrvelID = "3"}});
    EXPECT_EQ(told, "a 1,09 € ") << "the store is asked for the others";
}
} // namespace
