/*
 * Checks the tables for levels, orders, market, daily goals, dialogs, lottery, mists and profiles,
 * mostly with rows that are incomplete, repeated or unreadable. Each test writes its sheets, loads
 * the tables and then sets the shared state the answers depend on, such as the player's level, the
 * current event or the server's config. The orders need the level table as well, because it says
 * when they open.
 */
#include "definitions/DailyGoalDefinition.h"
#include "definitions/DialogDefinition.h"
#include "definitions/LiveEvent.h"
#include "definitions/LotteryDefinition.h"
#include "definitions/LvDefinition.h"
#include "definitions/MarketDefinition.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/MistLandDefinition.h"
#include "definitions/OrderDefinition.h"
#include "definitions/ProfileDefinition.h"
#include "definitions/Remote.h"
#include "definitions/SmallContent.h"
#include "foundation/Clock.h"
#include "persistence/Player.h"
#include "Purse.h"

namespace {
using testing::ElementsAre;
using testing::HasSubstr;

// Keeps the order of the list, so the tests can check that too.
std::vector<std::string> NamesOf(const OrderDefinition::List& orders) {
    std::vector<std::string> names;
    for (const OrderDefinition* order : orders) names.push_back(order->PrefabName);
    return names;
}

TEST(Levels, OpenAndEndWhatTheirRowsSay) {
    SmallContent run;
    // The number behind an order tells what the level does with it; 1 opens it. Row 2 has RC_B
    // with a 2, so RC_B opens only at level 3. The second row with Index 3 is dropped, and with it
    // RC_Z.
    run.Write("home/Lv", R"([
        {"Index": 1, "EnergyCap": 70, "Orders1": "RC_I,1", "Piece1": "PR_C1,10", "Piece2": "PR_A1", "Resources1": "PR_C5,1"},
        {"Index": 2, "EnergyCap": 85, "Rewards_Coins": 30, "Orders1": "RC_A,0", "Orders2": "RC_B,2", "Piece1": "PR_B1,5"},
        {"Index": 3, "Orders1": "RC_A,1", "Orders2": "RC_B,1", "Orders3": "RC_C,1", "Orders4": "RC_I,1", "Orders5": "RC_X,1",
         "Piece1": "PR_C1,0"},
        {"Index": 3, "Orders1": "RC_Z,1"}])");
    run.Write("home/Orders", R"([{"Prefab": "RC_A"}, {"Prefab": "RC_B"}, {"Prefab": "RC_C"}, {"Prefab": "RC_I"}])");
    LvDefinition::LoadData();
    OrderDefinition::LoadData();
    EXPECT_THAT(run.Errors(), ElementsAre(HasSubstr("\"Piece2\" can't be read"), HasSubstr("LvDefinition Found two")));
    EXPECT_EQ(LvDefinition::TryGetOrderOpenLevel("RC_B"), 3);
    // INT32_MAX stands for an order that no level opens.
    EXPECT_EQ(LvDefinition::TryGetOrderOpenLevel("RC_Z"), INT32_MAX);
    // The 70 in row 1 is raised to 80, which is also the answer for a level without a row.
    EXPECT_EQ(LvDefinition::EnergyCapAt(1), 80);
    EXPECT_EQ(LvDefinition::EnergyCapAt(2), 85);
    EXPECT_EQ(LvDefinition::EnergyCapAt(9), 80);

    auto& player = QZUserModel::Player::Instance();
    // PR_A1 has no weight and was refused, and the Resources column doesn't feed this list.
    EXPECT_THAT(LvDefinition::GetWeightList().GetTotalItem(), ElementsAre("PR_C1"));
    std::vector<std::string> told;
    // The listener has to be connected before the update, which is what sends out the new orders.
    LvDefinition::OnNewOrders->Connect([&](const OrderDefinition::List& orders) { told = NamesOf(orders); });
    player.curentLevel = 3;
    LvDefinition::UpdateLvOverrideWeightList();
    // Level 3 names five orders. RC_X has no row among the orders, and RC_I was already open at
    // level 1.
    EXPECT_THAT(told, ElementsAre("RC_B", "RC_C"))
        << "an order that was ended before is not new, the first one is taught";
    // PR_B1 comes from row 2. Row 3 names only PR_C1, with a weight of 0, which takes it out of
    // the draw.
    EXPECT_THAT(LvDefinition::GetWeightList().GetTotalItem(), ElementsAre("PR_B1"));
    EXPECT_EQ(LvDefinition::DropLvProductPrefab(), "PR_B1");
    player.curentLevel = 2;
    LvDefinition::GiveLevelRewards();
    EXPECT_EQ(Coins(), 30);
}

TEST(Orders, KnowTheirPriceAndSeason) {
    SmallContent run;
    // A fixed day in December makes the current season winter whenever the test is run.
    GivenTime time(DateTime(2024, 12, 1));
    Clock::Use(time);
    run.Write("home/Lv", R"([{"Index": 4, "Orders1": "Free,1"}])");
    run.Write("home/Object_Definitions_Pellimar", R"([{"Prefab": "A"}, {"Prefab": "B"}])");
    run.Write("home/Orders", R"([
        {"Prefab": "Winter", "Season": "[1, 4, 4, 0]", "Prices1": "A,2", "Prices2": "C,1", "Rewards1": "Coins,2", "Rewards2": "Coins"},
        {"Prefab": "Free", "Delay": 5},
        {"Prefab": "Known", "Prices1": "A,2", "Prices3": "B,1"},
        {"Prefab": "New", "Prices1": "A,-2", "Prices2": "B,1"},
        {"Prefab": "Half", "Prices1": "A,2", "Prices2": "A,x"},
        {"Prefab": "Broken", "Prices1": "A", "Prices2": "A,1", "Rewards1": "Coins,2"}])");
    LvDefinition::LoadData();
    MatchObjectDefinition::LoadData();
    OrderDefinition::LoadData();
    MatchObjectDefinition::GetDefinition("A")->DiscoveryState = DiscoveryItemStateID::Discovered;
    // The warehouse holds two of A and nothing else, just enough for a price of "A,2".
    OrderDefinition::InWarehouse.Answer([](const std::string& name) { return name == "A" ? 2 : 0; });
    const OrderDefinition& winter = *OrderDefinition::GetDefinition("Winter");
    // The second 4 in the Season cell is dropped; the others keep their order.
    EXPECT_THAT(winter.Seasons, ElementsAre(Season::SPRING, Season::WINTER, Season::NONE));
    // The second reward has no amount and is left out, while the first one stays.
    EXPECT_THAT(winter.Rewards, ElementsAre(RewardItem("Coins", 2)));
    EXPECT_TRUE(winter.IsCurSeasonOrder());
    // C is named as a price but has no object row, and is still listed as a crop.
    EXPECT_THAT(OrderDefinition::SeasonCrops(GetSeason()), ElementsAre("A", "C"));
    EXPECT_THAT(OrderDefinition::SeasonOrderCropssByName("C").size(), 3u);
    // Only Free has an opening level, so it moves to the front. The others keep the order of the
    // sheet.
    EXPECT_THAT(NamesOf(OrderDefinition::LevelOrders()),
                ElementsAre("Free", "Winter", "Known", "New", "Half", "Broken"));
    EXPECT_THAT(NamesOf(OrderDefinition::GetNewBirdOrder()), ElementsAre("Free"));
    // Unlocked needs each price to be discovered, full needs the stock to cover each one. Free has
    // no prices, so it is full but not unlocked. In Known the missing Prices2 ends the list, so B
    // isn't asked for. In Half and Broken a price can't be read, which blocks the order and
    // doesn't make it cheaper.
    const struct {
        const char* name;
        bool unlocked, full;
    } cases[] = {{"Winter", false, false}, {"Free", false, true},  {"Known", true, true},
                 {"New", false, false},    {"Half", false, false}, {"Broken", false, false}};
    for (const auto& c : cases) {
        EXPECT_EQ(OrderDefinition::GetDefinition(c.name)->IsPricesUnlock(), c.unlocked) << c.name;
        EXPECT_EQ(OrderDefinition::GetDefinition(c.name)->IsPricesFull(), c.full) << c.name;
    }
}

// What is on sale is saved by these numbers.
TEST(Market, SlotsKeepTheirNumbersWhateverRowIsBroken) {
    SmallContent run;
    // The bare 5 can't be read but still takes slot 1, and counting goes on into the next area.
    // The slots are therefore 0, 2 and 3.
    run.Write("home/Market", R"([{"Amount": "2,6", "Price": "Coins,5"}, 5, {"TabType": "Attic", "Amount": 5}])");
    run.Write("zoo/Market", R"([{"TabType": "Zoo", "Amount": "1,2,3", "Price": "Coins", "RandomType": "ZooRare3"}])");
    MarketDefinition::LoadData();
    EXPECT_FALSE(MarketDefinition::GetDefinition(1));
    const MarketDefinition &range = *MarketDefinition::GetDefinition(0), &fixed = *MarketDefinition::GetDefinition(2),
                           &zoo = *MarketDefinition::GetDefinition(3);
    // Two numbers fill the minimum and maximum and leave Amount at 0; a single number does the
    // opposite.
    EXPECT_THAT((std::array{range.Amount, range.MinAmout, range.MaxAmout}), ElementsAre(0, 2, 6));
    EXPECT_THAT((std::array{fixed.Amount, fixed.MinAmout, fixed.MaxAmout}), ElementsAre(5, 0, 0));
    // A tab that doesn't exist is reported, but the row stays, with Coins as its tab.
    EXPECT_EQ(fixed.Tab, TabType::Coins);
    EXPECT_EQ(zoo.Random, RandomType::ZooRare3);
    // The price lacks its amount. It still counts as a price, so a broken cell doesn't give the
    // goods away.
    EXPECT_TRUE(zoo.Price) << "it isn't free";
    EXPECT_FALSE(zoo.Price.IsCharge());
    EXPECT_THAT(run.Errors(),
                ElementsAre("home/Market.json row 2: has no cells", "home/Market.json row 3: \"TabType\" is no Attic",
                            HasSubstr("1,2,3"), HasSubstr("\"Price\" can't be read: Coins")));
}

TEST(DailyGoals, AreDrawnFromEveryGroupWithoutRepeats) {
    SmallContent run;
    run.Write("home/Goals_Daily", R"([
        {"Goal ID": "e1", "Group": "Easy"}, {"Goal ID": "e2", "Group": "Easy"},
        {"Goal ID": "late", "Group": "Easy", "PlayerLevel": 10}, {"Goal ID": "n1", "Group": "Normal"},
        {"Goal ID": "p1", "Group": "Permanent"}, {"Goal ID": "Daily_Quest_13", "Group": "Permanent"},
        {"Goal ID": "p2", "Group": "Permanent"}, {"Goal ID": "p3", "Group": "Permanent"}, {"Goal ID": "x", "Group": "Silly"}])");
    DailyGoalDefinition::LoadData();
    const auto today = [] {
        std::string ids;
        for (const DailyGoalDefinition* goal : DailyGoalDefinition::SelectTodayGoals()) ids += goal->GoalID + " ";
        return ids;
    };
    QZUserModel::Player::Instance().curentLevel = 8;
    std::set<std::string> days;
    for (int day = 0; day < 100; ++day) days.insert(today());
    // At level 8 late is out of reach, which leaves two easy goals, and p1, p2 and p3 can stand in
    // 3! = 6 orders: 2 * 6 = 12 different days.
    EXPECT_EQ(days.size(), 2u * 6) << "either easy one, and three others in any order";
    // Goal x has an unknown group, which is reported, yet it is still drawn and comes last.
    for (const std::string& day : days) EXPECT_THAT(day, testing::MatchesRegex("e. n1 p. p. p. x "));
    QZUserModel::Player::Instance().curentLevel = 9;
    // From level 9 on Daily_Quest_13 has a fixed place at the head of the permanent goals. There
    // are still three of them, so only two are drawn.
    EXPECT_THAT(today(), testing::MatchesRegex("e. n1 Daily_Quest_13 p. p. x "));
    // Two normal goals are wanted and one exists. The shortage recurs on each draw but is listed
    // once.
    EXPECT_THAT(run.Errors(),
                ElementsAre(HasSubstr("\"Group\" is no Silly"), "SelectList error num > count ,num:2  count:1"));
}

TEST(DailyGoals, NeverAskTwiceForTheSame) {
    SmallContent run;
    // Goals clash when they ask for the same thing. few and many both collect ingredients, so only
    // one of them can join mine. orders repeats Daily_Quest_13. chest and piece share an
    // objective, but their target categories differ, so both may come.
    run.Write("home/Goals_Daily", R"([
        {"Goal ID": "few", "Group": "Normal", "Objective Type": "CollectIngredient", "Object Target Category": "product"},
        {"Goal ID": "many", "Group": "Normal", "Objective Type": "CollectIngredient"},
        {"Goal ID": "mine", "Group": "Normal", "Objective Type": "UseMine"},
        {"Goal ID": "Daily_Quest_13", "Group": "Permanent", "Objective Type": "CompleteOrder"},
        {"Goal ID": "orders", "Group": "Permanent", "Objective Type": "CompleteOrder"},
        {"Goal ID": "chest", "Group": "Permanent", "Objective Type": "Create", "Object Target Category": "chest"},
        {"Goal ID": "piece", "Group": "Permanent", "Objective Type": "Create", "Object Target Category": "building"}])");
    DailyGoalDefinition::LoadData();
    QZUserModel::Player::Instance().curentLevel = 9;
    // The draw is random, so it is repeated. The superset leaves open whether few or many was
    // taken.
    for (int day = 0; day < 50; ++day) {
        std::set<std::string> ids;
        for (const DailyGoalDefinition* goal : DailyGoalDefinition::SelectTodayGoals()) ids.insert(goal->GoalID);
        EXPECT_THAT(ids, testing::IsSupersetOf({"mine", "Daily_Quest_13", "chest", "piece"}));
    }
}

TEST(Dialogs, ArePlayedWithTheGuestWhoIsHere) {
    SmallContent run;
    // CharacterId_3 is missing, but the gap doesn't end the talk: number 4 becomes the third line
    // and keeps Message_4. CharacterId_7 adds no line.
    run.Write("home/Dialogs", R"([
        {"Id": "462", "RightInner": "Julie", "RightOuter": "Event_Npc", "CharacterId_1": "Julie", "CharacterId_2": "Annika",
         "CharacterId_4": "Event_Npc", "Message_4": "hello", "CharacterId_7": "Nobody"}])");
    run.Write("home/People",
              R"([{"Name": "Leo", "Figure": "NPC_Y_Dialog"}, {"Name": "Julie", "Figure": "NPC_S_Dialog"}])");
    DialogDefinition::LoadData();
    const DialogDefinition& row = *DialogDefinition::GetDefinition("462");
    ASSERT_EQ(row.Contents.size(), 3u);
    EXPECT_EQ(row.Contents[2].Message, "hello");
    // The banner of the event names a figure, and People turns it into a guest. Leo takes the
    // outer place and speaks the guest's line. Julie already stands on the inner right, so the
    // outer place stays empty; without a guest she also speaks the line.
    const struct {
        const char *banner, *outer, *speaker;
    } cases[] = {{"NPC_Y_Dialog", "Leo", "Leo"}, {"NPC_S_Dialog", "", "Julie"}, {"", "", "Julie"}};
    for (const auto& c : cases) {
        LiveEvent::Set(EventTypeID::Type_NpcEvnet, LiveEvent{.banner = c.banner});
        EXPECT_EQ(row.CopyToPlay().RightOuter, c.outer) << c.banner;
        EXPECT_EQ(row.CopyToPlay().Contents[2].CharacterId, c.speaker) << c.banner;
    }
    // Only the copy is changed. The row keeps its placeholder, so it can be played with another
    // guest later.
    EXPECT_EQ(row.RightOuter, "Event_Npc");
    // The time is kept for each place by itself, so setting it for Home leaves Event without one.
    EXPECT_FALSE(row.GetLastPopupDialogTime("Home"));
    row.SetLastPopupDialogTime(DateTime(2024, 3, 5, 17, 8, 9), "Home");
    EXPECT_EQ(row.GetLastPopupDialogTime("Home"), DateTime(2024, 3, 5, 17, 8, 9));
    EXPECT_FALSE(row.GetLastPopupDialogTime("Event"));
}

TEST(Lottery, TheServerTunesOnlyPrizesThatThereAre) {
    SmallContent run;
    run.Write("home/Lottery",
              R"([{"Uid": "1", "Reward": "Energy,5"}, {"Uid": "3", "Reward": "Energy,9", "Weights_2": 0.25}])");
    LotteryDefinition::LoadData();
    // An entry belongs to the prize whose Uid is its place in the list, counted from 1, and holds
    // the amount and four weights. The second and fourth find no prize and add none, and the third
    // is too short to be used. The call still reports success.
    RemoteConfig::Offer("lottery", R"(["7,1,2,3,4", "8,1,2,3,4", "9,1", "10,1,2,3,4"])");
    EXPECT_TRUE(LotteryDefinition::TryChangeLotterysByRemoteConfig());
    EXPECT_EQ(LotteryDefinition::Lotterys().size(), 2u);
    EXPECT_EQ(LotteryDefinition::Lotterys()[0]->Reward, RewardItem("Energy", 7));
    EXPECT_THAT(LotteryDefinition::GetDefinition("1")->Weights, ElementsAre(1, 2, 3, 4));
    EXPECT_EQ(LotteryDefinition::GetDefinition("3")->Reward, RewardItem("Energy", 9));
}

TEST(SmallTables, ReadNumbersAndPlacesAsTheyAreWritten) {
    SmallContent run;
    // The number is taken from the UID however it is written, so Mist12 and 12 are the same mist
    // and the first row wins. That leaves two mists, 12 and 3.
    run.Write("home/Main_Mists",
              R"([{"UID": "Mist12", "Position": "20,28"}, {"UID": 12}, {"UID": "MistMist3", "Position": "5"}])");
    run.Write("home/Profile", R"([
        {"Index": 0, "Icon_Name": "none"}, {"Index": 7, "Icon_Name": "old", "Unlock_Type": "event"},
        {"Index": 3, "Icon_Name": "cat", "Unlock_Type": "Prefab", "Unlock_Prefab": "CR_A5"}])");
    MistLandDefinition::LoadData();
    ProfileDefinition::LoadData();
    EXPECT_EQ(MistLandDefinition::GetMistAreaValue().size(), 2u);
    EXPECT_EQ(MistLandDefinition::GetDefinition(12)->Yindex, 28);
    // A position with one number counts as none, so the 5 isn't taken as Xindex.
    EXPECT_EQ(MistLandDefinition::GetDefinition(3)->Xindex, 0);
    // The list is sorted by Index, so cat with 3 comes before old with 7, whatever the order in
    // the sheet.
    EXPECT_EQ(ProfileDefinition::ProfileDefinitionList().front()->iconName, "cat");
    EXPECT_EQ(ProfileDefinition::GetDefinition("old")->unlockType, ProfileDefinition::ProfileUnlockType::Unlock);
    EXPECT_EQ(ProfileDefinition::TryGetValueByUnlockPrefab("CR_A5")->iconName, "cat");
    // old has no unlock prefab, and an empty name must not find it.
    EXPECT_FALSE(ProfileDefinition::TryGetValueByUnlockPrefab(""));
    // The row with Index 0 is not offered as a profile.
    EXPECT_FALSE(ProfileDefinition::GetDefinition("none"));
}
} // namespace
