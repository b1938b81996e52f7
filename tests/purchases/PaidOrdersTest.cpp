/*
 * Checks that a purchase is given once whatever happens between paying and closing the order:
 * store answers, a lost network, kills, another saved game, account or device. The order goes out
 * with its goods written into a payload, the store reports it in a message, the goods are given
 * and booked under the order's token, and the order is closed at the store. Until then the store
 * may tell of it again, so the book decides what is new. Tests get a message by waiting, by coming
 * home, or by handing it to the listener themselves.
 */
#include "bridge/LocalStore.h"
#include "bridge/TarvoSdkListener.h"
#include "definitions/Currencies.h"
#include "definitions/Rewards.h"
#include "engine/Files.h"
#include "engine/RunSettings.h"
#include "foundation/Game.h"
#include "persistence/Commit.h"
#include "persistence/Prefs.h"
#include "persistence/ProfileFolder.h"
#include "play/driver/GamePlay.h"
#include "purchases/Billing.h"
#include "purchases/InnerMetrics.h"
#include "purchases/OtherProgress.h"
#include "purchases/PayLoadData.h"
#include "purchases/StoreOrders.h"
#include "purchases/StoreVisits.h"
#include "purchases/UserDayAction.h"
#include "Purse.h"
#include "QuietRun.h"

namespace {
// Builds the message the way the store sends it: product, order, token and payload with a bar
// between them. The listener takes exactly these four parts.
std::string AsText(const Json& order) {
    return order["id"].ToText() + "|" + order["order"].ToText() + "|" + order["token"].ToText() + "|" +
           order["payload"].ToText();
}

struct Answer {
    const char* what;
    const char *service, *value; // how the store behaves when it is asked
    std::function<void(GamePlay&)> then;
    int times; // the pack is delivered
};
TEST(PaidOrders, WhateverTheStoreAnswers) {
    const auto wait = [](GamePlay& play) { play.Wait(Soon); };
    // Coming back to the home area makes the game ask the store for open orders, which brings one
    // that was held.
    const auto comeHome = [](GamePlay& play) {
        play.Set("area", "Level_Zoo");
        play.Wait(Soon);
        play.Set("area", "Level_Home");
        play.Wait(Soon);
    };
    // Says by hand what the store would say of its last order, twice, so an order has to exist.
    // With the store's own message the purchase is told three times and still counts once.
    const auto tellAgain = [](GamePlay& play) {
        for (int i = 0; i < 2; ++i) TarvoSdkListener::Receive("onPaymentSuccessWithPurchase", AsText(Orders().back()));
        play.Wait(Soon);
    };
    // Puts a saved copy of the progress in place of the running one and lets the message arrive
    // before the game starts anew with it. The purchase must not vanish with the old run.
    const auto takeOtherProgress = [](GamePlay& play) {
        const Json garden = PlayerDataPrefs::Instance().GetServerData();
        EXPECT_TRUE(ReplaceProgress([&] { PlayerDataPrefs::Instance().Restore(garden); }));
        TarvoSdkListener::Receive("onPaymentSuccessWithPurchase", AsText(Orders().back()));
        Game::StartAgain();
        play.Wait(Soon);
    };
    // The goods are given while the network is off, so the order can't be closed. It is closed
    // under the replaced progress, and that must not give the goods again.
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
        {"the network goes before the order is closed, and comes again", "latency", "1",
         [](GamePlay& play) {
             play.Wait(0.5f);
             play.Service("offline", "true");
             play.Wait(3);
             play.Service("offline", "false");
             // The 65 seconds let the game close the first order once the network is back. The
             // same product can then be bought again and counts as a new purchase.
             play.Wait(65);
             play.Set("buy", "Gems1");
             play.Wait(3);
         },
         2},
    };
    for (const Answer& answer : answers) {
        SCOPED_TRACE(answer.what);
        GamePlay play;
        play.Boot();
        play.Service(answer.service, answer.value);
        play.Set("buy", "Gems1");
        play.Frames(1);
        answer.then(play);
        // The services go back to normal before anything is counted, so a held order has its
        // chance to arrive, and a refused one would show if it came after all.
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
TEST(PaidOrders, AnotherProgressGetsWhatItLacks) {
    GamePlay play;
    play.Boot();
    // Two gardens to go on with: this one from before the purchase, which lacks its 50 gems and
    // gets them, and one from after, which has them and gets nothing more.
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
TEST(PaidOrders, EachAccountGetsItsOwn) {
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
    // The held Gems2 belongs to the other account, so it stays open while this one plays.
    EXPECT_EQ(OpenOrders(), 1);
    signIn("ANNA");
    GoOnWith(play, fresh);
    // Gems1 is given anew, since this garden lacks it, and the held Gems2 arrives: 50 + 265.
    EXPECT_EQ(Gems(), 50 + 265);
    EXPECT_EQ(OpenOrders(), 0);
    play.Set("buy", "Gems2");
    signIn("BEN");
    play.StayAway(24 * 8);
    play.Wait(Soon);
    EXPECT_EQ(OpenOrders(), 0) << "that account may be gone";
}

// The store may be slow, forget what it was given with an order, and tell another device of it.
TEST(PaidOrders, LateOrdersBringWhatHeWentFor) {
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
    // Plays the store's message for a new order and returns the gems it brought. The token grows
    // with each call, because an order told again under the same token would bring nothing.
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
TEST(PaidOrders, WhatIsPaidComesByItself) {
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
        // Nobody lifts the hold or leaves the area: some time between 30 and 90 seconds the game
        // has to get the goods without help.
        play.Wait(30);
        EXPECT_EQ(Gems(), before);
        play.Wait(60);
        EXPECT_EQ(Gems(), before + 50);
    }
}

// The disk is copied at each step of the road: what a game finds that is killed right there. However much of it had
// been done, the next run does the rest.
TEST(PaidOrders, KilledAtAnyStep) {
    struct Step {
        std::string name;
        ProfileFolder folder;
        int gems = 0; // that are saved by then
    };
    std::deque<Step> steps;
    {
        GamePlay play;
        play.Boot();
        // Copies the profile of the running game as it lies on the disk, without saving first, so
        // the copy holds what a kill at this moment would leave.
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
            // The pack arrives in two parts. Saving at each puts a state on the disk with only one
            // of them given, and the next run must still end at 1150.
            Commit();
            copy("given");
        });
        OrderBook::OnChangeConsumePurchaseOrder->Connect([&](const BillingInfo& order) {
            copy(order.consumeDate == DateTime() ? "booked" : "closed");
            play.Service("offline", "true"); // so the store never hears that it is delivered
        });
        Billing::TryMakePurchase(*PremiumCurrencyPackDefinition::GetPackBySaveID("Gems4"));
        copy("asked");
        play.Wait(1);
        copy("saved");
        play.Service("offline", "false");
        // With the network back, a trip brings the store's message again; the order is already
        // booked, so it is closed without giving.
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
    // Fixes the order of the road: given, then booked, then closed. The second message has no
    // "given" after it, as that would be a second delivery.
    EXPECT_EQ(names, "asked onPaymentSuccessWithPurchase given given booked onConsumeError saved "
                     "onPaymentSuccessWithPurchase onConsumeSuccess closed done ");
}

// What could not be read when it comes back must not be paid.
TEST(PaidOrders, OrdersCarryTheirGoods) {
    const QuietRun run;
    const auto write = [](std::string saveID, int gems, std::vector<BundleItem> goods) {
        return PayLoadData::Write(
            {.SaveID = saveID, .OrvelID = "5", .Cost = 2.99f, .NumberOfGems = gems, .BundleItems = goods});
    };
    using enum RewardTargetType;
    EXPECT_EQ(write("pack_b", 120, {}), "pack_b,120,2.99");
    // A head with name, gems and price, then :b: and the goods, divided by semicolons.
    // item_y,0,1,2 is one item_y for the Zoo, whose value is 2.
    EXPECT_EQ(write("pack_a", 0, {{"item_x", 3}, {"item_y", 1, Zoo}}), "pack_a,0,2.99:b:item_x,0,3,0;item_y,0,1,2");
    // The empty text says that this can't be written down. A name with a separator in it would be
    // split in the wrong place when it is read, and a bar would break the store's message apart.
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
    // What is wrong is dropped alone. Of x,2,3;y,1;z,1,0 the second has too few parts and goes, x
    // and z stay. An unknown kind such as q loses the goods but keeps the 5 gems; -5 gems become
    // 0, a count of -3 drops its item, and the unknown target 77 becomes Garden.
    for (const Case& c :
         {Case{"a,abc,x", 0, {}}, Case{"a,5,1:g:x,2,3;y,1;z,1,0", 5, {{"x", 2, NpcEvent}, {"z", 1, Garden}}},
          Case{"a,5,1:q:x,2,3", 5, {}}, Case{"a,-5,1:b:x,0,-3,0;y,0,2,77", 0, {{"y", 2, Garden}}}}) {
        const auto read = PayLoadData::Read(5, c.text);
        ASSERT_TRUE(read) << c.text;
        EXPECT_EQ(read->NumberOfGems, c.gems) << c.text;
        EXPECT_EQ(read->BundleItems, c.goods) << c.text;
        EXPECT_EQ(read->PayID(), 5);
    }
    // The head needs three parts, and after it come both the kind and the goods or neither; else
    // the whole text is refused.
    for (const char* bad : {"", "a", "a,1", "a,1,2,3", "a,1,2:b", "a,1,2:b:x,0,1,0:"})
        EXPECT_FALSE(PayLoadData::Read(5, bad)) << bad;
}

// A book that can't be read is replaced by its last copy, so nothing is given twice; and no word of it is logged.
TEST(PaidOrders, TheBookIsKeptAndSecret) {
    testing::internal::CaptureStderr();
    GamePlay play;
    play.Boot();
    play.Set("buy", "Gems1");
    play.Wait(1);
    const Json order = Orders().at(0);
    AutoCommit::KeepAll();
    const std::string key = "billings_purchase_token", book = LocalStore::Instance().GetString(key);
    EXPECT_THAT(book, testing::HasSubstr(order["token"].ToText()));
    // Five characters less make the book unreadable, and the commit writes it to the disk like
    // that for the next run to find.
    LocalStore::Instance().SetString(key, book.substr(0, book.size() - 5));
    Commit();
    play.Kill();
    // Four messages, of which one is new: the known order again, one with a part too many, one
    // whose product is no number, and one under another token. The last has :b at the end of its
    // payload, which makes it unreadable, so its product's 50 gems come alone: 50 + 50.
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
    // Two orders were given here, under the token of the order and that of its altered message; T
    // from the cloud is the third.
    EXPECT_EQ(both.Members().size(), 3u) << "what was handed out here stays";
    play.Restart();
    EXPECT_EQ(OrderBook::Instance().GetConsumeData(), both);
}
} // namespace
