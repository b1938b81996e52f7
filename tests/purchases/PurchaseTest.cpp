#include "board/DrawnObject.h"
#include "bridge/LocalStore.h"
#include "bridge/TarvoSdkListener.h"
#include "definitions/BringSceneRewards.h"
#include "definitions/Currencies.h"
#include "definitions/Rewards.h"
#include "engine/Files.h"
#include "engine/RunSettings.h"
#include "engine/Web.h"
#include "fog/Component_FogArea.h"
#include "foundation/Base64.h"
#include "foundation/Game.h"
#include "game/Boot.h"
#include "objects/Worker.h"
#include "OnBoard.h"
#include "persistence/Commit.h"
#include "persistence/Prefs.h"
#include "persistence/ProfileFolder.h"
#include "play/driver/GamePlay.h"
#include "purchases/Billing.h"
#include "purchases/InnerMetrics.h"
#include "purchases/OtherProgress.h"
#include "purchases/PackSeller.h"
#include "purchases/PayLoadData.h"
#include "purchases/ShopSaveManager.h"
#include "purchases/StorePrices.h"
#include "purchases/StoreVisits.h"
#include "purchases/UserDayAction.h"
#include "Purse.h"
#include "QuietRun.h"
#include "ui/DevPages.h"
#include "ui/UIManager.h"

namespace {
using Pack = PremiumCurrencyPackDefinition;
constexpr float Soon = 2; // after coming home the store was asked by then

// Orders as the store keeps them, and those that it still waits for.
Json::List Orders() {
    return Files::ReadJson(RunSettings::Instance().profile / "services.json")["orders"].Items();
}
int OpenOrders() {
    return int(std::ranges::count(Orders(), false, [](const Json& order) { return order.GetBool("consumed"); }));
}
std::string AsText(const Json& order) {
    return order["id"].ToText() + "|" + order["order"].ToText() + "|" + order["token"].ToText() + "|" +
           order["payload"].ToText();
}

// An order that can't be handed out just now stays open.
TEST(Purchases, EveryPackGivesWhatItHolds) {
    GamePlay play;
    play.Service("remote.scorepass_reward", "{}");
    play.Boot();
    const auto gain = [&](const std::string& saveID, const std::function<int()>& count) {
        const int before = count();
        play.Set("buy", saveID);
        play.Wait(1);
        return count() - before;
    };
    const auto energy = [] { return Energy(); };
    const auto chests = [] {
        int owed = 0;
        for (const BundleItem& item : BringSceneRewards::Instance().GetRewardsByTarget(RewardTargetType::Garden))
            if (item.PrefabName == "CH_NPC") owed += item.Num;
        return owed + int(DrawnObject::GetDefObject("CH_NPC").size());
    };
    EXPECT_EQ(gain("Gems1", Gems), 50);
    EXPECT_EQ(gain("Gems4", energy), 150);
    EXPECT_EQ(gain("starter_pack", chests), 4);
    EXPECT_EQ(gain("Worker1", [] { return int(Worker::HasExtraWorker()); }), 1);
    EXPECT_EQ(OpenOrders(), 0);
    EXPECT_EQ(gain("scorepass_reward", Gems), 0);
    EXPECT_EQ(OpenOrders(), 1);

    EXPECT_EQ(InnerMetrics::Instance().NumPurchasesMade, 4);
    EXPECT_EQ(InnerMetrics::Instance().GemsPurchased, 50 + 1150 + 120);
    EXPECT_NEAR(UserDayAction::Instance().GetTotalPrice(1), 0.99 + 19.99 + 1.99 + 1.99, 0.001);
    EXPECT_TRUE(ShopSaveManager::Instance().IsBuyToday("Gems1"));

    play.Service("remote.scorepass_reward", "");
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
    const auto closed = [](const char* land) { return Component_FogArea::Of(ToFogGroupID(land)); };
    const auto tap = [&] {
        const auto [x, y] = closed("D6")->Covered().front();
        play.TapCell(x, y);
        play.Wait(1);
    };
    play.Set("level", "6");
    play.Wait(1);
    tap();
    play.Tap("WorldUI_PremiumLandFog/removeButton");
    play.Wait(Soon);
    play.Restart();
    tap();
    EXPECT_EQ(play.Says("UIPanel_UnlockArea/btn_Buy"), "$0.99");
    const std::vector<RewardItem> promised = closed("D6")->Contents();
    EXPECT_FALSE(promised.empty());
    play.Tap("UIPanel_UnlockArea/btn_Buy");
    play.Wait(Soon);
    EXPECT_FALSE(closed("D6"));
    for (const RewardItem& item : promised) EXPECT_GE(OnBoard(item.PrefabName), item.Num) << item.PrefabName;

    play.Set("buy", "premium_land");
    play.Wait(Soon);
    EXPECT_FALSE(closed("A6"));
    EXPECT_TRUE(closed("B6"));
    // Somebody pays for it on his other device, too.
    const int gems = Gems();
    play.Set("buy", "premium_land");
    play.Wait(Soon);
    EXPECT_EQ(Gems(), gems + 101) << "as many as the shop sells for that";
    play.ClosePanels();
    play.Set("area", "Level_Zoo");
    play.Wait(Soon);
    play.Set("buy", "premium_land_2");
    play.Wait(Soon);
    play.Set("area", "Level_Home");
    play.Wait(2 * Soon);
    EXPECT_FALSE(closed("B6"));
    EXPECT_EQ(OpenOrders(), 0);
}

struct Answer {
    const char* what;
    const char *service, *value; // how the store behaves when it is asked
    std::function<void(GamePlay&)> then;
    int times; // the pack is delivered
};
TEST(Purchases, WhateverTheStoreAnswers) {
    const auto wait = [](GamePlay& play) { play.Wait(Soon); };
    const auto comeHome = [](GamePlay& play) {
        play.Set("area", "Level_Zoo");
        play.Wait(Soon);
        play.Set("area", "Level_Home");
        play.Wait(Soon);
    };
    const auto tellAgain = [](GamePlay& play) {
        for (int i = 0; i < 2; ++i) TarvoSdkListener::Receive("onPaymentSuccessWithPurchase", AsText(Orders().back()));
        play.Wait(Soon);
    };
    const auto takeOtherProgress = [](GamePlay& play) {
        const Json garden = PlayerDataPrefs::Instance().GetServerData();
        EXPECT_TRUE(ReplaceProgress([&] { PlayerDataPrefs::Instance().Restore(garden); }));
        TarvoSdkListener::Receive("onPaymentSuccessWithPurchase", AsText(Orders().back()));
        Game::StartAgain();
        play.Wait(Soon);
    };
    const auto closeLate = [&](GamePlay& play) {
        play.Service("offline", "true");
        tellAgain(play);
        const Json garden = PlayerDataPrefs::Instance().GetServerData();
        EXPECT_TRUE(ReplaceProgress([&] { PlayerDataPrefs::Instance().Restore(garden); }));
        Game::StartAgain();
        play.Wait(Soon);
        play.Service("offline", "false");
        comeHome(play);
    };
    const Answer answers[] = {
        {"paid", "payments", "succeed", wait, 1},
        {"refused", "payments", "fail", wait, 0},
        {"given up", "payments", "cancel", wait, 0},
        {"no network", "offline", "true", wait, 0},
        {"held until he comes home", "payments", "hold", comeHome, 1},
        {"held, and the game ended", "payments", "hold", [](GamePlay& play) { play.Restart(); }, 1},
        {"held, and the game was killed", "payments", "hold", [](GamePlay& play) { play.Kill(); }, 1},
        {"told three times", "payments", "succeed", tellAgain, 1},
        {"told late, and again after a restart", "payments", "hold",
         [&](GamePlay& play) {
             tellAgain(play);
             play.Restart();
         },
         1},
        {"told on the way to another area", "latency", "0.05", comeHome, 1},
        {"paid twice", "payments", "succeed", [](GamePlay& play) { play.Set("buy", "Gems1"); }, 2},
        {"asked for again before it came", "payments", "hold", [](GamePlay& play) { play.Set("buy", "Gems1"); }, 1},
        {"told while another saved game takes the place", "payments", "hold", takeOtherProgress, 1},
        {"closed only after another progress has come", "payments", "hold", closeLate, 1},
        {"the network goes before the order is closed", "payments", "hold",
         [&](GamePlay& play) {
             play.Service("offline", "true");
             tellAgain(play);
             play.Service("offline", "false");
             play.Kill();
         },
         1},
    };
    for (const Answer& answer : answers) {
        SCOPED_TRACE(answer.what);
        GamePlay play;
        play.Boot();
        play.Service(answer.service, answer.value);
        play.Set("buy", "Gems1");
        play.Frames(1);
        answer.then(play);
        for (const auto& [key, usual] : {std::pair("payments", ""), {"offline", "false"}, {"latency", "0"}})
            play.Service(key, usual);
        play.Wait(Soon);
        EXPECT_EQ(Gems(), 50 * answer.times);
        EXPECT_EQ(InnerMetrics::Instance().NumPurchasesMade, answer.times);
        play.Restart();
        play.Wait(Soon);
        EXPECT_EQ(Gems(), 50 * answer.times);
        if (answer.times) EXPECT_EQ(OpenOrders(), 0);
    }
}

// What was paid for is never lost with a progress, and never given to one twice.
TEST(Purchases, AnotherProgressGetsWhatItLacks) {
    GamePlay play;
    play.Boot();
    const Json before = SavedOnline();
    play.Set("buy", "Gems1");
    play.Wait(1);
    const Json after = SavedOnline();
    Currencies::SetCurrencyAmount(CurrencyID::Premium, 5); // the rest was spent
    for (const Json& garden : {before, after}) {
        GoOnWith(play, garden);
        EXPECT_EQ(Gems(), 50);
    }
    play.Restart();
    play.Wait(Soon);
    EXPECT_EQ(Gems(), 50);
    EXPECT_EQ(UserDayAction::Instance().GetTotalPrice(1), 0) << "the record came with neither, and bought nothing anew";
}

// What was paid stays with its account: another one that plays on this device gets none of it, whether it was delivered
// before or comes late; and nobody waits for ever.
TEST(Purchases, EachAccountGetsItsOwn) {
    GamePlay play;
    play.Boot();
    const auto signIn = [&](const char* account) { SaveUtils::SetString("security_firestoreId", account); };
    const Json fresh = SavedOnline();
    play.Set("buy", "Gems1"); // nobody has signed in yet
    play.Wait(1);
    signIn("ANNA");
    EXPECT_EQ(OrderBook::Instance().GetConsumeData().Members().size(), 1u);
    play.Service("payments", "hold");
    play.Set("buy", "Gems2");
    signIn("BEN");
    EXPECT_EQ(OrderBook::Instance().GetConsumeData().Members().size(), 0u);
    EXPECT_EQ(StoreVisits::Instance().ToRecord(2), Json(Json::List()));
    GoOnWith(play, fresh);
    EXPECT_EQ(Gems(), 0);
    EXPECT_EQ(OpenOrders(), 1);
    signIn("ANNA");
    GoOnWith(play, fresh);
    EXPECT_EQ(Gems(), 50 + 265);
    EXPECT_EQ(OpenOrders(), 0);
    play.Set("buy", "Gems2");
    signIn("BEN");
    play.StayAway(24 * 8);
    play.Wait(Soon);
    EXPECT_EQ(OpenOrders(), 0) << "that account may be gone";
}

// The store may be slow, forget what it was given with an order, and tell another device of it.
TEST(Purchases, LateOrdersBringWhatHeWentFor) {
    Json record;
    {
        GamePlay play;
        play.Service(
            "remote.black_friday_time",
            R"({"black_friday_start_time":"2024-05-01T00:00:00Z","black_friday_end_time":"2024-06-01T00:00:00Z"})");
        play.Boot();
        play.Service("payments", "hold");
        play.Set("buy", "Gems4");
        record = StoreVisits::Instance().ToRecord();
    }
    GamePlay play;
    play.Boot();
    StoreVisits::Instance().TakeRecord(record);
    play.Kill(); // not saved yet
    StoreVisits::Instance().TakeRecord(record);
    EXPECT_TRUE(Commit());
    play.Kill();
    const Silence silence;
    auto deliver = [&, token = 0](int payID, const char* payload) mutable {
        const int before = Gems();
        TarvoSdkListener::Receive("onPaymentSuccessWithPurchase",
                                  std::to_string(payID) + "|O|" + std::to_string(++token) + "|" + payload);
        play.Wait(1);
        return Gems() - before;
    };
    EXPECT_EQ(deliver(4, ""), 2300) << "twice, as it was promised";
    EXPECT_EQ(deliver(4, "x"), 1150) << "of this one nobody knows more than its product";
    EXPECT_EQ(deliver(999, "x"), 0);
}

// Whoever waits is told so, and gets it wherever he is.
TEST(Purchases, WhatIsPaidComesByItself) {
    for (const char* area : {"Level_Home", "Level_Zoo", "Level_Event_Tiger"}) {
        SCOPED_TRACE(area);
        GamePlay play;
        play.Boot();
        play.Set("level", "10");
        play.Set("area", area);
        play.Wait(Soon);
        const int before = Gems();
        play.Service("payments", "hold");
        play.Set("buy", "Gems1");
        play.Wait(30);
        EXPECT_EQ(Gems(), before);
        play.Wait(60);
        EXPECT_EQ(Gems(), before + 50);
    }
}

// The disk is copied at each step of the road: what a game finds that is killed right there. However much of it had
// been done, the next run does the rest.
TEST(Purchases, KilledAtAnyStep) {
    struct Step {
        std::string name;
        ProfileFolder folder;
        int gems = 0; // that are saved by then
    };
    std::deque<Step> steps;
    {
        GamePlay play;
        play.Boot();
        const auto copy = [&](const char* name) {
            Step& step = steps.emplace_back(name);
            std::filesystem::copy(RunSettings::Instance().profile, step.folder.path,
                                  std::filesystem::copy_options::recursive);
        };
        TarvoSdkListener::OnMessage->Connect([&](const std::string& name, const std::string&) {
            if (name.starts_with("onPayment") || name.starts_with("onConsume")) copy(name.c_str());
        });
        // Features save when something was given, and would save half of a purchase.
        Rewards::OnArrived->Connect([&](const RewardItem&, const Rewards::From&) {
            Commit();
            copy("given");
        });
        OrderBook::OnChangeConsumePurchaseOrder->Connect([&](const BillingInfo& order) {
            copy(order.consumeDate == DateTime() ? "booked" : "closed");
            play.Service("offline", "true"); // so the store never hears that it is delivered
        });
        Billing::TryMakePurchase(*Pack::GetPackBySaveID("Gems4"));
        copy("asked");
        play.Wait(1);
        copy("saved");
        play.Service("offline", "false");
        play.Set("area", "Level_Zoo");
        play.Wait(Soon);
        play.Set("area", "Level_Home");
        play.Wait(Soon);
        copy("done");
    }
    std::string names;
    for (const Step& step : steps) {
        SCOPED_TRACE(step.name);
        names += step.name + " ";
        GamePlay play("first", 1, step.folder.path);
        play.Service("offline", "false");
        play.Boot();
        if (!Game::InAHomeArea()) play.Set("area", "Level_Home");
        play.Wait(Soon);
        EXPECT_EQ(Gems(), 1150);
        EXPECT_EQ(InnerMetrics::Instance().NumPurchasesMade, 1);
        EXPECT_EQ(OpenOrders(), 0);
    }
    EXPECT_EQ(names, "asked onPaymentSuccessWithPurchase given given booked onConsumeError saved "
                     "onPaymentSuccessWithPurchase onConsumeSuccess closed done ");
}

// The order has its own copy of what was sold: the offer may be gone, or hold something else by now.
TEST(Purchases, SellersComeAndGo) {
    struct WithSeller : GamePlay::Watcher {
        void RunBegins() override { TrialFeature::Instance().sellers = {"trial"}; }
    };
    GamePlay play;
    play.Watch(std::make_shared<WithSeller>());
    play.Boot();
    play.Service("payments", "hold");
    const Pack offer{
        .SaveID = "Spring_1", .OrvelID = "21", .Cost = 2.99f, .NumberOfGems = 7, .BundleItems = {{"coins", 40}}};
    int heard = 0;
    const auto sell = [&](bool fails) {
        PackSeller::Add("trial", {.owns = PackSeller::Begins("Spring_"), .paid = [&heard, fails](PaidPack& pack) {
                                      ++heard;
                                      if (fails) throw std::runtime_error("not yet");
                                      pack.Give();
                                      throw std::runtime_error("given, but the panel is gone");
                                      return true;
                                  }});
    };
    const auto coins = [] { return Coins(); };
    const Silence silence;

    Pack unknown = offer;
    unknown.BundleItems.push_back({"NobodyKnowsIt", 1});
    Billing::TryMakePurchase(unknown);
    EXPECT_EQ(OpenOrders(), 0) << "and he would not get all of it";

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
    play.Restart();
    play.Wait(Soon);
    EXPECT_EQ(heard, 2);
    EXPECT_EQ(Gems(), 14);
    EXPECT_EQ(coins(), 80);
    EXPECT_EQ(OpenOrders(), 0);
}

TEST(Purchases, EverythingDoubleIsDoubleOnce) {
    GamePlay play;
    play.Service(
        "remote.black_friday_time",
        R"({"black_friday_start_time":"2024-05-01T00:00:00Z","black_friday_end_time":"2024-06-01T00:00:00Z"})");
    play.Boot();
    const int energy = Energy();
    for (int i = 1; i <= 2; ++i) {
        play.Set("buy", "Gems4");
        play.Wait(1);
        EXPECT_EQ(Gems(), 2300 * i);
        EXPECT_EQ(Energy(), energy + 300 * i);
    }
    EXPECT_EQ(InnerMetrics::Instance().GemsPurchased, 2300);
    ASSERT_TRUE(UIManager::OpenUIPanel("UIPanel_Worker"));
    EXPECT_EQ(play.Says("UIPanel_Worker/label_Buy"), "For 14 days");
    // Also when the order comes after the last of these days; whoever buys then gets what he sees.
    play.Service("payments", "hold");
    play.Set("buy", "Gems1");
    play.Kill();
    play.Wait(Soon);
    EXPECT_EQ(Gems(), 4700);
    play.Set("buy", "Gems1");
    play.StayAway(24 * 30);
    play.Wait(Soon);
    EXPECT_EQ(Gems(), 4800);
    play.Service("payments", "");
    play.Set("buy", "Gems1");
    play.Wait(Soon);
    EXPECT_EQ(Gems(), 4850);
}

// Without network a button says what the catalogue says, until the store answers.
TEST(Purchases, PricesComeFromTheStore) {
    GamePlay play;
    play.Service("offline", "true");
    play.Boot();
    DevPages::Open("Store");
    play.Wait(1);
    const auto price = [&](const char* answer) {
        TarvoSdkListener::Receive("onPaymentData", answer);
        return play.Says("Gems1/btn_Pay");
    };
    const Silence silence;
    for (const char* nothing : {"", "1", "1|", "x|{\"price\":\"a\"}", "1|{", "1|{}", "1|{\"price\":\"$0\"}",
                                "1|{\"price\":\"???\",\"usd\":1}", "2|{\"price\":\"a\"}"})
        EXPECT_EQ(price(nothing), "0.99") << nothing;
    EXPECT_EQ(price(R"(1|{"usd":4.99})"), "US$4.99");
    const char* whole = R"x(1|{"price":"1,09 €","usd":"1.19","title":"Gems (Hollowby)"})x";
    EXPECT_EQ(price(whole), "1,09 €");
    const BillingPriceInfo* info = StorePrices::Find(1);
    EXPECT_EQ(info->Title, "Gems ");
    EXPECT_FLOAT_EQ(info->UsdCost, 1.19f);
}

// What could not be read when it comes back must not be paid.
TEST(Purchases, OrdersCarryTheirGoods) {
    const QuietRun run;
    const auto write = [](std::string saveID, int gems, std::vector<BundleItem> goods) {
        return PayLoadData::Write(
            {.SaveID = saveID, .OrvelID = "5", .Cost = 2.99f, .NumberOfGems = gems, .BundleItems = goods});
    };
    using enum RewardTargetType;
    EXPECT_EQ(write("pack_b", 120, {}), "pack_b,120,2.99");
    EXPECT_EQ(write("pack_a", 0, {{"item_x", 3}, {"item_y", 1, Zoo}}), "pack_a,0,2.99:b:item_x,0,3,0;item_y,0,1,2");
    for (const char* bad : {"", "a,b", "a:b", "a|b"}) EXPECT_EQ(write(bad, 1, {}), "") << bad;
    for (const char* bad : {"", "a,b", "a:b", "a;b", "a|b"}) EXPECT_EQ(write("a", 1, {{bad, 1}}), "") << bad;
    EXPECT_EQ(write("a", 1, {{"x", 0}}), "");
    EXPECT_EQ(write("a", -1, {}), "");
    EXPECT_EQ(PayLoadData::Write({.SaveID = "a", .NumberOfGems = 1}), "") << "the store has no such product";

    struct Case {
        const char* text;
        int gems;
        std::vector<BundleItem> goods;
    };
    for (const Case& c :
         {Case{"a,abc,x", 0, {}}, Case{"a,5,1:g:x,2,3;y,1;z,1,0", 5, {{"x", 2, NpcEvent}, {"z", 1, Garden}}},
          Case{"a,5,1:q:x,2,3", 5, {}}, Case{"a,-5,1:b:x,0,-3,0;y,0,2,77", 0, {{"y", 2, Garden}}}}) {
        const auto read = PayLoadData::Read(5, c.text);
        ASSERT_TRUE(read) << c.text;
        EXPECT_EQ(read->NumberOfGems, c.gems) << c.text;
        EXPECT_EQ(read->BundleItems, c.goods) << c.text;
        EXPECT_EQ(read->PayID(), 5);
    }
    for (const char* bad : {"", "a", "a,1", "a,1,2,3", "a,1,2:b", "a,1,2:b:x,0,1,0:"})
        EXPECT_FALSE(PayLoadData::Read(5, bad)) << bad;
}

// A book that can't be read is replaced by its last copy, so nothing is given twice; and no word of it is logged.
TEST(Purchases, TheBookIsKeptAndSecret) {
    testing::internal::CaptureStderr();
    GamePlay play;
    play.Boot();
    play.Set("buy", "Gems1");
    play.Wait(1);
    const Json order = Orders().at(0);
    AutoCommit::KeepAll();
    const std::string key = "billings_purchase_token", book = LocalStore::Instance().GetString(key);
    EXPECT_THAT(book, testing::HasSubstr(order["token"].ToText()));
    LocalStore::Instance().SetString(key, book.substr(0, book.size() - 5));
    Commit();
    play.Kill();
    for (const std::string& text : {AsText(order), AsText(order) + "|more", "x|" + AsText(order).substr(2),
                                    "1|a|" + order["token"].ToText() + "2|" + order["payload"].ToText() + ":b"})
        TarvoSdkListener::Receive("onPaymentSuccessWithPurchase", text);
    play.Wait(1);
    EXPECT_EQ(Gems(), 100) << "one has lost its goods, and brings the gems of its product";
    std::string log = testing::internal::GetCapturedStderr();
    for (const ErrorReport::Entry& entry : GameRun::Current().errors.Entries()) log += entry.text;
    EXPECT_THAT(log, testing::HasSubstr("length != 4"));
    for (const char* secret : {"token", "payload"})
        EXPECT_THAT(log, testing::Not(testing::HasSubstr(order[secret].ToText())));

    // The cloud's record of it.
    OrderBook& orders = OrderBook::Instance();
    const std::string record = orders.GetConsumeData().Write();
    for (const char* nothing : {"", "{}", "{\"a\"", "[]"}) orders.SetConsumeData(nothing);
    EXPECT_EQ(orders.GetConsumeData().Write(), record);
    orders.SetConsumeData(R"({"T":{"billId":"7","orderId":"O","payload":"P","sendtime":"2024-05-01 10:00:00Z"}})");
    const Json both = orders.GetConsumeData();
    EXPECT_EQ(both["T"].Write(), R"({"billId":"7","orderId":"O","payload":"P","sendtime":"2024-05-01 10:00:00Z"})");
    EXPECT_EQ(both.Members().size(), 3u) << "what was handed out here stays";
    play.Restart();
    EXPECT_EQ(OrderBook::Instance().GetConsumeData(), both);
}
} // namespace
