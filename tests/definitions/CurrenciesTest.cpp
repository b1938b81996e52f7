/*
 * Checks how amounts are credited, charged, capped and regrown, how values from the server fall
 * back to those of the game, and how rewards are read, written and handed out. The currencies,
 * conditions and receivers are global, so a test sets up a QuietRun or SmallContent before it
 * touches them, and sets the amounts that it relies on. Time is given by hand where it matters.
 * Many cases stand in tables with the expected result beside the input, and a case often builds on
 * the state that the one before has left.
 */
#include "definitions/Currencies.h"
#include "bridge/TarvoSdkBase.h"
#include "definitions/BringSceneRewards.h"
#include "definitions/Catalogue.h"
#include "definitions/Conditions.h"
#include "definitions/EconTypes.h"
#include "definitions/EnergyPace.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Price.h"
#include "definitions/ReadGoods.h"
#include "definitions/Remote.h"
#include "definitions/Reports.h"
#include "definitions/Rewards.h"
#include "definitions/SmallContent.h"
#include "foundation/Clock.h"
#include "foundation/Game.h"
#include "persistence/Player.h"
#include "persistence/Prefs.h"
#include "QuietRun.h"

namespace {
using enum CurrencyID;
using testing::ElementsAre;

TEST(Reports, CallThingsByShortNames) {
    QuietRun run;
    // A type with a short name gets it; one without, such as ORDER, keeps its own.
    EXPECT_EQ(Reports::ConvertEarnType(EnumEconEarnType::COLLECT), "collect");
    EXPECT_EQ(Reports::ConvertEarnType(EnumEconEarnType::ORDER), "ORDER");
    EXPECT_EQ(Reports::ConvertSpendType(EnumEconSpendType::BOOSTER_PURCHASE), "booster");
    Currencies::SetCurrencyAmount(Premium, 7);
    EXPECT_EQ(Reports::getCurrencyStrValue(Premium), std::pair(std::string("gem"), 7));
    EXPECT_EQ(Reports::getCurrencyStrValue(Stone).first, "");
    AnalyticsUtils::Pairs pairs;
    const PremiumCurrencyPackDefinition pack{.DebugAnalyticsStoreItemName = "Bowl of Gems"};
    Reports::addPackFields(pairs, &pack);
    // Without a pack two fields are still added, both with -1. They are the last four entries of
    // the expected text, after the eight of the real pack, whose name has lost its spaces.
    Reports::addPackFields(pairs, nullptr);
    EXPECT_EQ(AnalyticsUtils::ConvertKeyValueData(pairs), "item,BowlofGems,item_level,0,item_fid,PremiumCurrencyPack,"
                                                          "item_iid,-1,item_level,-1,item_iid,-1,");
}

TEST(Currencies, CapsHoldEnergyAndGrowWithAllOthers) {
    QuietRun run;
    // Credit returns what didn't fit. Energy at 79 with 5 more takes one up to the cap of 80 and
    // returns 4; with overfill, 80 becomes 85 and nothing is left. The cap of emblems rises with
    // the amount to 140. Near the largest int the amount stops there, and the surplus is not
    // returned.
    const struct {
        CurrencyID id;
        int before, delta;
        bool overfill;
        int after, left, cap;
    } cases[] = {
        {Energy, 79, 5, false, 80, 4, 80},     {Energy, 80, 5, false, 80, 5, 80},
        {Energy, 80, 5, true, 85, 0, 80},      {EventEnergy, 70, 9, false, 75, 4, 75},
        {Emblems, 90, 50, false, 140, 0, 140}, {Emblems, INT32_MAX - 1, 5, false, INT32_MAX, 0, INT32_MAX},
        {LevelKey, 0, 5, false, 0, 0, -1},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.before);
        Currencies::SetCurrencyAmount(c.id, c.before);
        EXPECT_EQ(Currencies::Credit(c.id, c.delta, c.overfill, EnumEconEarnType::COLLECT), c.left);
        EXPECT_EQ(Currencies::GetCurrencyAmount(c.id), c.after);
        EXPECT_EQ(Currencies::GetCurrencyCaps(c.id), c.cap);
    }
}

TEST(Currencies, APriceIsPaidWholeOrNotAtAll) {
    QuietRun run;
    std::vector<std::string> heard;
    Currencies::OnSpent->Connect([&](CurrencyID, int amount, EnumEconSpendType, const MatchObjectDefinition*) {
        heard.push_back("spent " + std::to_string(amount));
    });
    Currencies::OnLack->Connect([&](CurrencyID) { heard.push_back("tip"); });
    Currencies::SetCurrencyAmount(Premium, 10);
    // The name is read without regard to capitals. Of 10 gems 3 remain, so the same price can't be
    // paid a second time and takes nothing.
    EXPECT_TRUE(PrefabItem("GEMS,7").Charge());
    EXPECT_FALSE(PrefabItem("gems,7").Charge());
    // A negative amount, a thing that is no currency and a price without an amount are refused
    // silently: neither "spent" nor "tip" is heard. The negative charge below leaves the amount
    // and the list alone, too.
    EXPECT_FALSE(PrefabItem("gems,-7").Charge());
    EXPECT_FALSE(PrefabItem("A4,1").Charge());
    EXPECT_FALSE(PrefabItem("gems").Charge());
    Currencies::Charge(Premium, -5, EnumEconSpendType::UNLOCK);
    EXPECT_EQ(Currencies::GetCurrencyAmount(Premium), 3);
    EXPECT_THAT(heard, ElementsAre("spent 7", "tip"));
    // Connected only now, so the refused price above has left no "lack" in the list.
    Currencies::OnCantAfford->Connect([&](CurrencyID) { heard.push_back("lack"); });
    EXPECT_TRUE(Currencies::CanAfford(Premium, 3));
    // The first call is false, so the second one runs as well. The first adds "lack", the second
    // "lack" and "tip".
    EXPECT_FALSE(Currencies::CanAfford(Premium, 4) || Currencies::CanAffordOrTip(Premium, 4));
    *Game::NoPurchaseModeOn = true;
    // Three gems would be enough for one, but in this mode nothing can be afforded. The refusal
    // adds nothing to the list.
    EXPECT_FALSE(Currencies::CanAfford(Premium, 1));
    *Game::NoPurchaseModeOn = false;
    EXPECT_THAT(heard, ElementsAre("spent 7", "tip", "lack", "lack", "tip"));

    // The energy cap goes from 80 to 120. Lowering it by 40 again ends at 100, not at 80. The cap
    // of the gems had grown to 10 with their amount, and 9 more make 19.
    for (const auto& [id, difference, decrease, cap] :
         {std::tuple(Energy, 40, false, 120), {Energy, 40, true, 100}, {Premium, 9, false, 19}}) {
        Currencies::UpdateCurrencyCap(id, difference, decrease);
        EXPECT_EQ(Currencies::GetCurrencyCaps(id), cap);
    }

    Currencies::SetCurrencyAmount(Energy, 7);
    Currencies::Charge(Energy, 4, EnumEconSpendType::UNLOCK);
    // Only 3 are left for a charge of 4: the amount stops at 0 instead of going below, and this
    // counts as one time of running empty.
    Currencies::Charge(Energy, 4, EnumEconSpendType::UNLOCK);
    EXPECT_EQ(Currencies::GetCurrencyAmount(Energy), 0);
    EXPECT_EQ(Currencies::EnergyEmptyTimes(), 1);
    Currencies::SetCurrencyAmount(Energy, 7);
    // While energy is free, a charge goes through without taking anything, so the 7 remain.
    Currencies::IsFree.Answer([](CurrencyID id) { return id == Energy; });
    Currencies::Charge(Energy, 4, EnumEconSpendType::UNLOCK);
    EXPECT_EQ(Currencies::GetCurrencyAmount(Energy), 7);
}

TEST(Currencies, EnergyComesBackWithTimeAndOverARestart) {
    GivenTime time;
    // The process id keeps runs at the same time out of each other's folder, and the removal
    // clears what an earlier run may have left.
    const auto profile = std::filesystem::path(testing::TempDir()) / ("energy" + std::to_string(getpid()));
    std::filesystem::remove_all(profile);
    const auto start = [&] {
        Clock::Use(time);
        LocalStore::Instance().Open(profile);
        Currencies::LoadValues();
    };
    {
        // The inner block ends the first run, so that the second one starts from what was
        // committed to the disk.
        QuietRun run;
        start();
        EXPECT_EQ(Currencies::GetCurrencyAmount(Energy), 80);
        Currencies::Charge(Energy, 10, EnumEconSpendType::UNLOCK);
        time.Pass(150);
        // Ten points are missing at 180 seconds each. After 150 seconds the next one needs 30
        // more, and nine whole ones follow it.
        EXPECT_EQ(Currencies::GetEnergyToFullTime(), 30 + 9 * 180);
        Currencies::SaveValues();
        LocalStore::Instance().Commit();
    }
    QuietRun run;
    start();
    // Enough for the point that was under way, for one more and for 5 seconds of the next: 70
    // becomes 72, and 175 seconds are left. The 150 seconds before the restart must have been
    // saved for this to come out.
    time.Pass(30 + 180 + 5);
    Currencies::UpdateEnergyFromAppointment();
    EXPECT_EQ(Currencies::GetCurrencyAmount(Energy), 72);
    EXPECT_EQ(Currencies::NextEnergyTime()->SecondsLeft(), 175);
    // Far longer than the eight missing points need; the growth stops at the cap.
    time.Pass(100'000);
    Currencies::UpdateEnergyFromAppointment();
    EXPECT_EQ(Currencies::GetCurrencyAmount(Energy), 80);
    std::filesystem::remove_all(profile);
}

// A point that begins to grow while it is hurried takes half the time, also while nobody plays.
TEST(Currencies, EnergyCanBeHurriedForAWhile) {
    GivenTime time;
    QuietRun run;
    Clock::Use(time);
    const DateTime begin = TimerService::UtcNow();
    // The share is asked for the moment at which a point begins. It is a half strictly between 300
    // and 600 seconds after the start.
    EnergyPace::Share.Answer([begin](DateTime at) { return at > begin + 300 && at < begin + 600 ? 0.5f : 1; });
    Currencies::SetNewGameData();
    Currencies::SetCurrencyAmount(Energy, 0);
    // The second point begins at 180 and takes its full time, until 360. Those begun at 360, 450
    // and 540 take 90 seconds each, so the fifth is there at 630. The sixth takes 180 again and
    // comes at 810. From 450 to 809 there is one single jump, which has to give the same result.
    const std::pair<int, int> points[] = {{359, 1}, {360, 2}, {449, 2}, {450, 3}, {809, 5}, {810, 6}};
    for (const auto& [second, count] : points) {
        // The seconds count from the beginning, so just the difference to the current time is
        // added.
        time.Pass(begin + double(second) - TimerService::UtcNow());
        Currencies::UpdateEnergyFromAppointment();
        EXPECT_EQ(Currencies::GetCurrencyAmount(Energy), count) << second;
    }
}

TEST(RemoteConfig, FallsBackToWhatTheGameKnows) {
    QuietRun run;
    // Static because a local class can't use the ordinary locals of the function around it. It
    // outlives the test, so it is cleared first.
    static std::map<std::string, std::string> remote;
    remote.clear();
    struct Services : NativeBridge {
        Json Call(const std::string&, const Json::List& arguments) override {
            const auto text = remote.find(arguments.at(0).ToText());
            return text == remote.end() ? Json() : Json(text->second);
        }
    };
    TarvoSdk::Instance().Use(std::make_unique<Services>());
    // Without an answer the second argument counts. The third is for an answer that is no number,
    // as "x" shows below, where 3 comes back and not 2.
    EXPECT_EQ(RemoteConfig::Int("firestore_auto_save", 600, 300), 600);
    EXPECT_EQ(RemoteConfig::Member("event_buff_floatenergy", "energymax", 3), 3);
    EXPECT_EQ(run.errors.Count(), 0);

    remote = {
        {"firestore_auto_save", "abc"}, {"energy_buy_times", "x"},       {"event_buff_floatenergy", R"({"limit": 5})"},
        {"butterfly_timespan", "{}"},   {"group_seeds", R"(["PR_A3"])"}, {"more_purchase", "{init"},
    };
    // The first offer stays: 0 is neither replaced by the later 45 nor by the "abc" of the server.
    RemoteConfig::Offer("firestore_auto_save", "0");
    RemoteConfig::Offer("firestore_auto_save", "45");
    EXPECT_EQ(RemoteConfig::Int("firestore_auto_save", 600, 300), 0);
    EXPECT_EQ(RemoteConfig::Int("energy_buy_times", 2, 3), 3);
    EXPECT_EQ(RemoteConfig::Member("event_buff_floatenergy", "limit", 10), 5);
    // A document that has other members but lacks this one gives 0. An empty document, like a
    // missing one, gives the default, as the next line shows.
    EXPECT_EQ(RemoteConfig::Member("event_buff_floatenergy", "energymax", 3), 0);
    EXPECT_EQ(RemoteConfig::Member("butterfly_timespan", "limit", 10), 10);
    EXPECT_EQ(RemoteConfig::TryGetGroupRewardRandom("group_seeds"), "PR_A3");
    EXPECT_EQ(run.errors.Count(), 1);
    EXPECT_EQ(RemoteConfig::Document("more_purchase").GetInt("init_coin", 7), 7);
    // Asked twice, but the unreadable document adds just one error to the count.
    EXPECT_EQ(RemoteConfig::Document("more_purchase").GetInt("init_coin", 7), 7);
    EXPECT_EQ(run.errors.Count(), 2);
    EXPECT_FALSE(RemoteConfig::Document("ad_shop").IsNull()) << "what ships with the game";
}

// The larger of the server's value and the game's own counts: 2 against 3 gives 3, and 15 against
// 10 gives 15.
TEST(GameNetConfig, NeverGoesBelowWhatTheGameNeeds) {
    QuietRun run;
    GameNetConfig::Parse(Json::Object{{"order_material_less_pay", 2}, {"skip_clock_gems", 15}});
    EXPECT_EQ(GameNetConfig::Least("order_material_less_pay", 3), 3);
    EXPECT_EQ(GameNetConfig::Least("skip_clock_gems", 10), 15);
    GameNetConfig::Parse(Json::Object{{"order_material_less_pay", 5}});
    EXPECT_EQ(GameNetConfig::Least("skip_clock_gems", 10), 10) << "an answer takes the place of the one before";
    EXPECT_EQ(run.errors.Count(), 0);
}

TEST(Rewards, AreReadInAllTheirForms) {
    QuietRun run;
    using DefinitionUtils::SplitGiftReward;
    EXPECT_EQ(RewardItem("Coins,5"), RewardItem("Coins", 5));
    // An amount that is no number is read as 0, and the reward still exists. Too few or too many
    // parts give no reward at all.
    EXPECT_EQ(RewardItem("Coins,x"), RewardItem("Coins", 0));
    EXPECT_FALSE(RewardItem("Coins"));
    EXPECT_FALSE(RewardItem("Coins,5,1"));
    // The empty piece between the two semicolons and the C without an amount are left out, and the
    // rest is kept.
    EXPECT_THAT(DefinitionUtils::SplitRewards("A,1;;B,2;C"), ElementsAre(RewardItem("A", 1), RewardItem("B", 2)));
    EXPECT_EQ(SplitGiftReward("X,2"), RewardItem("X", 2));
    EXPECT_EQ(SplitGiftReward("X,2,Zoo"), RewardItem("X", 2, RewardTargetType::Zoo));
    EXPECT_EQ(run.errors.Count(), 0);
    // The area is compared with its capitals here: "zoo" isn't known, falls back to the garden and
    // reports an error.
    EXPECT_EQ(SplitGiftReward("X,2,zoo"), RewardItem("X", 2, RewardTargetType::Garden));
    EXPECT_EQ(run.errors.Count(), 1);
    EXPECT_EQ(DefinitionUtils::ConvertEnumRewardTargetType("Event"), RewardTargetType::Level);
    EXPECT_EQ(DefinitionUtils::ConvertEnumRewardTargetType("NPCEvent"), RewardTargetType::NpcEvent);
    EXPECT_EQ(DefinitionUtils::ConvertEnumRewardTargetType("sea"), RewardTargetType::Garden);
}

TEST(Rewards, AreReadFromAnyDocument) {
    const QuietRun run;
    using enum RewardTargetType;
    const std::vector<RewardItem> two{{"gems", 100}, {"CH_NPC", 2}}, inZoo{{"gems", 100}, {"CH_NPC", 2, Zoo}};
    // Lower case is enough for an area here. A colon may part name and amount, or end a head with
    // a source and an area; the head's area is for goods without their own, so in the "event,zoo"
    // case the gems stay in the garden. Amounts of 0, entries without a name and unreadable texts
    // give nothing. Members of an object keep their written order, "b" before "a".
    const std::pair<const char*, std::vector<RewardItem>> cases[] = {
        {"gems,100;CH_NPC,2", two},
        {"gems, 100;;CH_NPC,2;x,0;y", two},
        {"gems,100;CH_NPC,2,zoo", inZoo},
        {"gems:100,CH_NPC:2", two},
        {"mail,:gems,100,mail;CH_NPC,2,mail", two},
        {",:gems,100;CH_NPC,2,,Zoo", inZoo},
        {"event,zoo:gems,100,,Garden;CH_NPC,2", {{"gems", 100, Garden}, {"CH_NPC", 2, Zoo}}},
        {R"(["gems,100", "CH_NPC,2,Zoo", "", 7, null])", inZoo},
        {R"({"b": "gems,100", "a": "CH_NPC,2"})", two},
        {R"([{"name": "gems", "num": "100"}, {"name": "CH_NPC", "num": 2, "target": "Zoo"}, {"num": 3}])", inZoo},
        {"", {}},
        {"[", {}},
    };
    for (const auto& [text, goods] : cases) EXPECT_EQ(ReadGoods(text), goods) << text;
    // A thing without an amount counts as one.
    EXPECT_EQ(ReadGoods(Json::Parse(R"({"name": "PR_A1"})")), std::vector<RewardItem>({{"PR_A1", 1}}));

    // Without a source its place stays empty, so that the area is still the fourth part. With
    // "mail" it stands in the head and again with each thing.
    EXPECT_EQ(WriteGoods(inZoo), ",:gems,100;CH_NPC,2,,Zoo");
    EXPECT_EQ(WriteGoods(inZoo, "mail"), "mail,:gems,100,mail;CH_NPC,2,mail,Zoo");
    // Whatever was read must come back the same from both written forms, also an empty list.
    for (const auto& [text, goods] : cases) {
        EXPECT_EQ(ReadGoods(WriteGoods(goods, "mail")), goods) << text;
        EXPECT_EQ(ReadGoods(WriteGoodsList(goods, "mail")), goods) << text;
    }
    EXPECT_EQ(WriteGoodsList(two).Write(), R"([{"name":"gems","num":100},{"name":"CH_NPC","num":2}])");
    // An empty vector is written as a list without entries, the bare braces as null, so the two
    // can be told apart.
    EXPECT_EQ(WriteGoodsList(std::vector<RewardItem>()).Write() + WriteGoodsList({}).Write(), "[]null");
}

TEST(Conditions, HoldTogether) {
    const QuietRun run;
    Conditions::Install();
    Conditions::Add("EventID", [](const std::string& id) { return id == "tiger"; });
    // A condition may also ask for what the caller tells about the occasion. Without that, the
    // case with "Piece" below doesn't hold; with it, the last check does.
    Conditions::Add("Piece",
                    [](const std::string& piece, const Conditions::Asked& asked) { return piece == asked.made; });
    // A check that throws must count as not fulfilled and must not end the game.
    Conditions::Add("Weekly", [](const std::string&) -> bool { throw std::runtime_error("no calendar"); });
    QZUserModel::Player::Instance().curentLevel = 12;
    struct Case {
        std::vector<Conditions::Pair> pairs;
        bool hold;
    };
    // With level 12 a demand for 12 holds and one for 13 doesn't. No conditions at all hold. A
    // number that can't be read and a name that nobody knows don't stand in the way, nor does a
    // second level of 99 beside one that is reached.
    for (const Case& c : {Case{{}, true},
                          {{{"Level", "12"}, {"EventID", "tiger"}}, true},
                          {{{"Level", "12"}, {"Level", "99"}}, true},
                          {{{"EventID", "tiger"}, {"Level", "13"}}, false},
                          {{{"Level", "soon"}, {"NobodyKnows", "1"}}, true},
                          {{{"EnergyEmpty", "0"}}, true},
                          {{{"EnergyEmpty", "1"}}, false},
                          {{{"Piece", "PR_A1"}}, false},
                          {{{"Weekly", ""}}, false}})
        EXPECT_EQ(Conditions::Hold(c.pairs), c.hold) << (c.pairs.empty() ? "" : c.pairs[0].first);
    EXPECT_TRUE(Conditions::Hold({{"Piece", "PR_A1"}}, {.made = "PR_A1"}));
}

TEST(Rewards, ArriveWhereTheyBelongOrAreOwed) {
    SmallContent run;
    run.Write("home/Object_Definitions_Pellimar", R"([
        {"Prefab": "A1", "Code": 1}, {"Prefab": "Hat", "Code": 2, "Categories": "[\"Skin\"]"},
        {"Prefab": "Fly", "Code": 3, "Off-Grid": "x"}])");
    MatchObjectDefinition::LoadData();
    int room = 2, hats = 0;
    // Answers yes twice and then no, so of five A1 two are placed and three are owed.
    Rewards::PlaceThing.Answer([&](const MatchObjectDefinition&, const Rewards::From&) { return --room >= 0; });
    // Found by the category of the Hat, written there with a capital. It is called once with the
    // whole reward, so hats is 1 for three of them.
    Rewards::SetReceiver("skin", [&](const RewardItem&, const Rewards::From&) { return ++hats > 0; });
    bool atHome = false;
    int experience = 0;
    // Refuses until atHome is set, which leaves the reward owed. The name is matched without
    // regard to capitals.
    Rewards::SetReceiver("Experience", [&](const RewardItem& reward, const Rewards::From&) {
        if (atHome) experience += reward.Num;
        return atHome;
    });
    // Energy is at its cap, yet the reward of 3 must arrive in full and make 83.
    Currencies::SetCurrencyAmount(Energy, 80);

    const Rewards::Granted granted = Rewards::Grant({{"energy", 3},
                                                     {"A1", 5},
                                                     {"A1", 1, RewardTargetType::Zoo},
                                                     {"Hat", 3},
                                                     {"experience", 9},
                                                     {"nothing", 1},
                                                     {"A1", 0}},
                                                    EnumEconEarnType::MAIL);
    using enum RewardTargetType;
    // Goods for the zoo are owed even though they could be placed here, and the one of amount 0 is
    // in neither list. Where no area was given, the garden is filled in for what was placed or is
    // owed.
    EXPECT_THAT(granted.arrived,
                ElementsAre(RewardItem("energy", 3), RewardItem("A1", 2, Garden), RewardItem("Hat", 3)));
    EXPECT_THAT(granted.owed, ElementsAre(RewardItem("A1", 3, Garden), RewardItem("A1", 1, Zoo),
                                          RewardItem("experience", 9, Garden), RewardItem("nothing", 1, Garden)))
        << "newer sheets may know it";
    EXPECT_THAT(BringSceneRewards::Instance().GetRewardsByTarget(Zoo), ElementsAre(RewardItem("A1", 1, Zoo)));
    EXPECT_EQ(Currencies::GetCurrencyAmount(Energy), 83);
    EXPECT_EQ(hats, 1);
    EXPECT_THAT(run.Errors(), ElementsAre("not find definition infonothing"));

    // What features take waits for them, and for the right area. No balloon carries it.
    Rewards::Grant({{"EventToken", 2}, {"experience", 1}}, EnumEconEarnType::MAIL);
    Rewards::Grant({{"EventToken", 3}}, EnumEconEarnType::MAIL);
    // The tokens and the experience are owed as well, but they are not among the rewards that the
    // scene is to bring.
    EXPECT_THAT(BringSceneRewards::Instance().GetRewardsByTarget(Garden),
                ElementsAre(RewardItem("A1", 3, Garden), RewardItem("nothing", 1, Garden)));
    int tokens = 0;
    // Returns the new sum, which is true for any amount above 0. The 2 and 3 from before arrive
    // here, while the experience is still refused.
    Rewards::SetReceiver("eventtoken",
                         [&](const RewardItem& reward, const Rewards::From&) { return tokens += reward.Num; });
    Rewards::OfferOwed();
    EXPECT_EQ(std::pair(tokens, experience), std::pair(5, 0));
    atHome = true;
    // The second offer must find nothing left: 9 and 1 make 10, and a further giving would make
    // more.
    for (int i = 0; i < 2; ++i) Rewards::OfferOwed();
    EXPECT_EQ(std::pair(tokens, experience), std::pair(5, 10));

    // There is always room in the air.
    room = 1'000'000;
    const auto flies = Rewards::Grant({{"Fly", 1'000'000}}, EnumEconEarnType::MAIL);
    // At most 100 are placed in one go although there is room for all. The others have to be owed,
    // so that both parts add up to the whole amount.
    EXPECT_LE(flies.arrived[0].Num, 100);
    EXPECT_EQ(flies.arrived[0].Num + flies.owed[0].Num, 1'000'000);
}
} // namespace
