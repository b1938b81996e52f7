/*
 * Plays in-app messages through the running game. Each comes as JSON with an action link, whose
 * parameters say what is offered, at what price and for how long. It is brought in by a setting,
 * by the listener or by a file in the cloud folder; InAppMessageSystem keeps the current one, and
 * after a while its panel opens to be tapped. Purse and Current then tell what the player owns and
 * which message counts. Kills, restarts and moved clocks come in between, since a reward must be
 * given once and no more.
 */
#include "bridge/TarvoSdkListener.h"
#include "definitions/Currencies.h"
#include "engine/Files.h"
#include "liveops/activities/Activity_CycleGift.h"
#include "liveops/messages/InAppMessageEvent.h"
#include "liveops/messages/InAppMessageSystem.h"
#include "persistence/ProfileFolder.h"
#include "play/driver/GamePlay.h"
#include "ui/UIManager.h"

namespace {
constexpr const char* Panel = "UIPanel_InAppMessage";
constexpr float Soon = 6; // it waits until the player has a moment

struct Messages : testing::Test {
    ProfileFolder profile;
    GamePlay play{"home", 1, profile.path};
    Messages() {
        play.Boot();
        play.Set("Gems", "100");
        play.Set("Coins", "500");
        play.Set("Energy", "10");
    }
    static std::string Message(const std::string& id, const std::string& action) {
        return Json(Json::Object{{"id", id}, {"title", "Hello"}, {"body", "You"}, {"action", "hollowby://" + action}})
            .Write();
    }
    static bool IsOpen() { return bool(UIManager::GetUIByPrefabName(Panel)); }
    static std::string Current() {
        const auto& pack = InAppMessageSystem::Instance().CurrentPackData();
        return pack ? pack->id : "";
    }
    // In the order gems, coins, energy: Premium is what play.Set calls Gems, and Emblems is its
    // Coins.
    static std::vector<int> Purse() {
        std::vector<int> purse;
        for (const CurrencyID id : {CurrencyID::Premium, CurrencyID::Emblems, CurrencyID::Energy})
            purse.push_back(Currencies::GetCurrencyAmount(id));
        return purse;
    }
};

TEST_F(Messages, ArePaidAndGivenOnce) {
    struct Case {
        const char *action, *button;
        std::vector<int> after; // gems, coins, energy
    };
    // Each case goes on from the purse that the one before it left: 105 gems less the price of 20
    // are 85, and 10 energy with 200 more are 210.
    const Case cases[] = {{"inappmessage?type=free&lt=60&rewards=gems:5", "btn_free", {105, 500, 10}},
                          {"inappmessage?type=gems&num=20&lt=60&rewards=energy:200", "btn_currency", {85, 500, 210}},
                          {"inappmessage?type=coins&num=150&rewards=gems:7", "btn_currency", {92, 350, 210}},
                          {"inappmessage?type=ad&lt=60&rewards=coins:60", "btn_WatchAD", {92, 410, 210}},
                          {"inappmessage?type=iap&payid=91&lt=60&rewards=gems:60", "btn_Buy", {152, 410, 210}}};
    for (const Case& one : cases) {
        SCOPED_TRACE(one.action);
        // The action serves as the id too, so each case has an id of its own.
        const std::string message = Message(one.action, one.action);
        play.Set("peace", "0"); // nobody is greeted with a price
        play.Set("message", message);
        play.Wait(Soon);
        ASSERT_TRUE(IsOpen());
        const std::string button = std::string(Panel) + "/" + one.button;
        play.Tap(button);
        // While the panel is still open, a second tap must neither pay nor give again.
        if (UIManager::GetUIByPrefabName(Panel)) Guarded("a second finger", [&] { play.Tap(button); });
        play.Wait(6);
        play.ClosePanels();
        EXPECT_EQ(Purse(), one.after);
        // The id has to be remembered over the kill, or the same message would open and give once
        // more.
        play.Kill();
        play.Set("message", message); // it comes again
        play.Wait(Soon);
        EXPECT_FALSE(IsOpen());
        EXPECT_EQ(Purse(), one.after);
    }
}

TEST_F(Messages, ThatWerePaidBeforeTheGameEndedAreGivenInTheNext) {
    play.Set("message", "picnic");
    play.Wait(Soon);
    // The payment is held open, so the kill falls between paying and giving. The next run has to
    // finish it: 100 + 60 gems and 10 + 200 energy.
    play.Service("payments", "hold");
    play.Tap("UIPanel_InAppMessage/btn_Buy");
    play.Kill();
    play.Wait(3);
    EXPECT_EQ(Purse(), (std::vector{160, 500, 210}));
    EXPECT_EQ(Current(), "");
    // One more start must not give it a second time.
    play.Restart();
    play.Wait(Soon);
    EXPECT_EQ(Purse(), (std::vector{160, 500, 210}));
}

TEST_F(Messages, ThatCannotBeUsedChangeNothing) {
    const std::vector<int> before = Purse();
    const std::string long_ = "inappmessage?type=free&rewards=gems:5&flag=" + std::string(20000, 'x');
    // Among these, g has a price of -50, which would add gems if it were taken off, h has a price
    // that is no number, and m names its type twice. In e none of the three rewards can be used,
    // and o asks for two billion things.
    const std::string cases[] = {"",
                                 "{broken",
                                 "[]",
                                 "{\"id\": \"a\", \"title\": null, \"action\": \"a://b?type=free&rewards=gems:5\"}",
                                 Message("", "inappmessage?type=free&rewards=gems:5"),
                                 Message("b", "inappmessage"),
                                 Message("c", "inappmessage?type=bonus&rewards=gems:5"),
                                 Message("d", "inappmessage?type=free"),
                                 Message("e", "inappmessage?type=free&rewards=gems:-5,bad,x:0"),
                                 Message("f", "inappmessage?type=free&rewards=NobodyKnowsThis:1"),
                                 Message("o", "inappmessage?type=free&rewards=PR_A1:2000000000"),
                                 Message("g", "inappmessage?type=gems&num=-50&rewards=gems:1"),
                                 Message("h", "inappmessage?type=coins&num=lots&rewards=gems:1"),
                                 Message("i", "inappmessage?type=iap&rewards=gems:1"),
                                 Message("j", "inappmessage?type=remote_config&config_key=nothing_there"),
                                 Message("k", "crosspromotion?pkg="),
                                 Message("l", "cyclegift?remote_key=nothing_there"),
                                 Message("m", "event?type=a&type=b"),
                                 Message("q", "inappmessage?type=ui&lt=2000000000"),
                                 Message("n", long_)};
    for (const std::string& message : cases) {
        SCOPED_TRACE(message.substr(0, 100));
        const int errors = GameRun::Current().errors.Count();
        TarvoSdkListener::Receive("onInAppMessageDisplayed", message);
        // Dropping such a message is not enough; it has to be reported as well.
        EXPECT_GT(GameRun::Current().errors.Count(), errors);
        play.Wait(1.1f);
        EXPECT_EQ(Current(), "");
    }
    play.Wait(Soon);
    EXPECT_FALSE(UIManager::HasUI());
    EXPECT_EQ(Purse(), before);
}

// One counts, and five may wait for it. Those are there again after a restart, and so is one that the player has seen,
// for as long as it lives; one whose moment never came is not.
TEST_F(Messages, ComeOneAfterTheOther) {
    play.Set("area", "Level_Zoo"); // where they are not offered
    // Eight messages with seven ids, more than there is room for, and none can open in this area.
    for (const char* id : {"a", "b", "c", "d", "e", "f", "g", "c"})
        play.Set("message", Message(id, "inappmessage?type=free&lt=3600&rewards=gems:1&area=garden"));
    play.Wait(Soon);
    EXPECT_FALSE(IsOpen());
    play.Restart();
    play.Set("area", "Level_Home");
    std::string seen;
    // Seven rounds are more than the messages that are left, so the loop ends when no panel opens.
    for (int i = 0; i < 7; ++i) {
        play.Wait(i % 3 == 0 ? 320 : Soon); // after three in a row he is left in peace
        if (!IsOpen()) break;
        seen += Current();
        play.Tap("UIPanel_InAppMessage/btn_free");
        play.Wait(1);
    }
    EXPECT_EQ(seen, "defg");

    play.Set("message", Message("h", "inappmessage?type=free&lt=3600&rewards=gems:1"));
    play.Wait(320);
    // It was closed without a tap on its button, so it still counts, and its icon opens it again
    // after the restart.
    play.ClosePanels();
    play.Restart();
    play.Wait(2);
    play.Tap("inAppMessage_PackIcon");
    play.Wait(1);
    EXPECT_TRUE(IsOpen());
    play.ClosePanels();
    // Staying away outlasts its lt of 3600, and the message is gone.
    play.StayAway(1);
    play.Wait(2);
    EXPECT_EQ(Current(), "");
}

// The device starts with a clock that is far ahead, and is put right.
TEST_F(Messages, StayForTheirTimeWhateverTheClockShows) {
    // Moves the clock by whole days, then starts the device and the game anew, so that the jump
    // falls between two runs.
    const auto startDevice = [&](int days) {
        play.ClosePanels();
        play.MoveClock(days * 86400.);
        play.StartDevice();
        play.Restart();
        play.Wait(2);
    };
    play.Set("message", Message("a", "inappmessage?type=free&lt=3600&rewards=gems:1"));
    play.Wait(Soon);
    // 300 days are far more than the 3600 seconds it has, yet it stays: a clock that was moved is
    // not time that has passed.
    startDevice(300);
    EXPECT_EQ(Current(), "a");
    startDevice(-300);
    EXPECT_EQ(Current(), "a");
    play.StayAway(1);
    EXPECT_EQ(Current(), "");
    startDevice(300);
    play.Set("message", Message("b", "inappmessage?type=free&lt=3600&rewards=gems:1"));
    play.Wait(Soon);
    // It came while the clock was 300 days ahead. Once that is put right, its end must not lie 300
    // days off, so it still goes when its own time is over.
    startDevice(-300);
    EXPECT_EQ(Current(), "b");
    play.StayAway(1);
    play.Wait(2);
    EXPECT_EQ(Current(), "") << "others wait for it to go";

    play.Set("message", "garland");
    play.Wait(Soon);
    // A row of gifts has to outlast the jump there and back too.
    for (const int days : {300, -300}) {
        startDevice(days);
        EXPECT_TRUE(Activity_CycleGift::Instance().HasCycleGift()) << days;
    }
}

TEST_F(Messages, ComeFromTheCloudWhileTheGameRuns) {
    const Json list = Json::List{Json::Parse(Message("cloudy", "inappmessage?type=free&lt=3600&rewards=gems:5"))};
    Files::Write(profile.path / "cloud" / "global_notify" / "messages.json", list.Write());
    play.Wait(Soon + 2);
    ASSERT_TRUE(IsOpen());
    play.Tap("UIPanel_InAppMessage/btn_free");
    // The file is still there after the restart, so it is the remembered id that keeps the message
    // from opening again.
    play.Restart();
    play.Wait(Soon + 2);
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(Purse()[0], 105);
}

TEST_F(Messages, MayBringGiftsInARow) {
    play.Service("remote.activity_cycle_gift", R"({"duration": 3600, "title": "", "packages": [
        {"type": "free", "rewards": [{"name": "energy", "num": 25}]},
        {"type": "gems", "cost": 20, "rewards": [{"name": "coins", "num": 7}]},
        {"type": "pay", "pay_id": 81, "rewards": [{"name": "energy", "num": 100}]},
        {"type": "ad", "rewards": [{"name": "gems", "num": 5}]}]})");
    play.Wait(2);
    play.Set("message", "garland");
    play.Wait(Soon);
    const auto take = [&](int gift) {
        play.Tap("UIPanel_GiftsInARow/item_" + std::to_string(gift) + "/btn");
        play.Wait(4);
    };
    // A gift out of its turn brings nothing: the purse shows just the first one, 10 + 25 energy.
    // After each claim item_1 stands for the next gift, so the same button is tapped again.
    take(3);
    take(1);
    EXPECT_EQ(Purse(), (std::vector{100, 500, 35}));
    take(1);
    EXPECT_EQ(Purse(), (std::vector{80, 507, 35}));
    // The third gift is for money. Its payment is held open over the kill, and the next run gives
    // the energy: 35 + 100 = 135.
    play.Service("payments", "hold");
    take(1);
    play.Kill();
    play.Wait(4);
    EXPECT_EQ(Purse(), (std::vector{80, 507, 135})) << "paid in one run, given in the next";
    play.ClosePanels();
    // The same id doesn't begin the row again. The icon leads to the fourth gift, which brings 80
    // + 5 gems and closes the row.
    play.Set("message", "garland");
    play.Wait(2);
    play.Tap("GiftsInARow");
    play.Wait(1);
    take(1);
    EXPECT_EQ(Purse(), (std::vector{85, 507, 135}));
    const auto isOpen = [] { return bool(UIManager::GetUIByPrefabName("UIPanel_GiftsInARow")); };
    EXPECT_FALSE(isOpen());
    // The id "garland" has had its row, while "another" is new and may open the same gifts once
    // more.
    for (const char* id : {"garland", "another"}) {
        play.Set("message", Message(id, "cyclegift?remote_key=activity_cycle_gift"));
        play.Wait(Soon);
        EXPECT_EQ(isOpen(), id == std::string("another"));
    }
}

TEST_F(Messages, MayAlsoTellTheGameSomething) {
    std::string heard;
    const auto hear = [&](const ActionLink& link) { heard += link["from"] + ";"; };
    play.Set("message", Message("", "event?type=news&from=NPC_A"));
    play.Set("message", Message("late", "event?type=news&from=NPC_B"));
    // Both messages came before anybody listened. The first is kept and handed over now; the
    // second is not heard.
    InAppMessageEvent::Listen("news", hear);
    // The path doesn't matter to this receiver and empty parts are passed over. A value begins
    // after the first equals sign, so from=a=b gives a=b.
    TarvoSdkListener::Receive("onInAppMessageEvent", Message("x", "anything?type=news&&=&from=a=b"));
    EXPECT_EQ(heard, "NPC_A;a=b;");

    GameMessageUtil::Listen("hello", [&](const std::string& data) { heard = data; });
    // The name ends at the first bar, so the data of the first message is a|b. The other four must
    // not reach the listener, or they would overwrite it.
    for (const char* message : {"hello|a|b", "|x", "hello|", "hello", ""})
        TarvoSdkListener::Receive("onGameMessage", message);
    EXPECT_EQ(heard, "a|b");
}
} // namespace
