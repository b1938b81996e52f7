/*
 * Checks when fogs may be opened, what the player is told until then, and how goals are created,
 * counted and completed. The Fogs object writes and loads the content, answers from its set which
 * groups are still covered and puts the player at home, so a test must create it before looking
 * anything up. A test then changes shared state, such as the player's level, discovered pieces,
 * wands or the entered area, and asks the definitions and GoalManager again. Problems found on the
 * way are gathered in Errors, which the tests read back.
 */
#include "definitions/FogDefinition.h"
#include "definitions/ComplexDefinition.h"
#include "definitions/Currencies.h"
#include "definitions/GoalManager.h"
#include "definitions/LevelData.h"
#include "definitions/LiveEvent.h"
#include "definitions/MainGoalDefinition.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/SmallContent.h"
#include "persistence/Player.h"

namespace {
using enum GameActionTypeID;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Tests create this as a local object instead of using TEST_F. Deriving from SmallContent gives
// them Write, for further sheets, and Errors.
struct Fogs : SmallContent {
    // Groups still covered by fog. IsFogged looks here at each call, so erasing a group clears its
    // fog at once.
    std::set<FogGroupID> lying;
    struct Place : Living {
    } place;
    Fogs() {
        // The short texts let a test tell from the tip alone which condition is unmet: the level
        // or the piece.
        Write("texts/en", R"({"message.error.fogLevel": "Level {0}", "message.error.fogHero": "First {0}"})");
        Write("home/Object_Definitions_Pellimar", R"([
            {"Prefab": "NPC_B", "Code": 1}, {"Prefab": "CR_A3", "Code": 2}, {"Prefab": "PR_A1", "Code": 3}])");
        // The two event levels differ in Event Type, and that decides below whether chain goals
        // and quest rows are accepted for them.
        Write("home/Levels", R"([{"Level ID": "Level_Home", "Is a Home Area": "x"},
                                 {"Level ID": "Level_Event_NPC_Lily", "Event Type": 3},
                                 {"Level ID": "Level_Event_Panda", "Event Type": 1}])");
        // B4 and J6 ask for the same level and piece, but only B4 has a Count. A4 names B4 in
        // Unlock and stands after it, so the link can't be complete until the last row has been
        // read. E4, Nowhere and the name Fog_Gone hold values that can't be resolved.
        Write("home/Main_Fogs", R"([
            {"Goal ID": "Fog_B4", "Fog Group": "B4", "Level": 3, "Count": 5, "Piece": "NPC_B"},
            {"Goal ID": "Fog_D6", "Fog Group": "D6", "Objective Type": "PremiumLand3", "Count": 1, "Start": "12,3"},
            {"Goal ID": "Fog_E4", "Fog Group": "E4", "Start": "12"},
            {"Goal ID": "Fog_Nowhere", "Fog Group": "Q9"},
            {"Goal ID": "Fog_J6", "Fog Group": "J6", "Level": 3, "Piece": "NPC_B"},
            {"Goal ID": "Fog_A4", "Fog Group": "A4", "Count": 2, "Unlock": "Fog_B4,Fog_Gone", "Reward": "Coins,4;x"}])");
        // The list in Unlock starts with an empty entry, which must not count as an animal that is
        // still to be found.
        Write("zoo/Zoo_Fogs", R"([
            {"Goal ID": "Fog_Zoo_1", "Fog Group": "A4", "Level": 2},
            {"Goal ID": "Fog_Zoo_1_1", "Fog Group": "A", "Level": 1, "Unlock": ",CR_A3"},
            {"Goal ID": "Fog_Zoo_13", "Fog Group": "B4", "Level": 9, "Objective Type": "zoo_premium_land4"}])");
        Table<LevelData>::LoadData();
        MatchObjectDefinition::LoadData();
        MainFogDefinition::LoadData();
        ZooFogDefinition::LoadData();
        FogDefinition::IsFogged.Answer([this](FogGroupID group) { return lying.contains(group); });
        // A4 holds back B4, and D6 keeps its land closed, until a test removes them.
        lying = {FogGroupID::A4, ToFogGroupID("D6")};
        Game::EnterArea({"Level_Home", true}, place);
    }
};
// Finds a home fog by its group name; the result is dereferenced at once, so the group must have a
// row in Main_Fogs.
const MainFogDefinition& Fog(const char* group) {
    return *MainFogDefinition::GetDefinition(ToFogGroupID(group));
}

TEST(Fogs, KnowWhatOpensThem) {
    Fogs fogs;
    // Loading goes on after a bad row, and the errors keep the order of the rows: the short Start
    // of E4 comes before the unknown group Q9.
    EXPECT_THAT(fogs.Errors(), ElementsAre(HasSubstr("\"Start\" can't be read"), testing::_, HasSubstr("Q9")));
    // Fog_Gone matches no row and is dropped from the list.
    EXPECT_THAT(Fog("A4").GetUnlocks(), ElementsAre(ToFogGroupID("B4")));
    // The condition runs backwards: A4 lists B4 in Unlock, so B4 has to wait until A4 no longer
    // lies.
    EXPECT_FALSE(Fog("B4").IsPreUnlockClear()) << "also when the fog before it stands in the last row";
    fogs.lying.erase(FogGroupID::A4);
    EXPECT_TRUE(Fog("B4").IsPreUnlockClear());

    auto& player = QZUserModel::Player::Instance();
    EXPECT_FALSE(Fog("B4").IsMainFogUnlock());
    // The missing piece is reported before the missing level, although both conditions are unmet
    // at this point.
    EXPECT_THAT(Fog("B4").GetMainFogTouchTipContent(), HasSubstr("First"));
    EXPECT_THAT(Fog("J6").GetMainFogTouchTipContent(), HasSubstr("First"));
    MatchObjectDefinition::GetDefinition("NPC_B")->DiscoveryState = DiscoveryItemStateID::Discovered;
    // Having discovered the piece is not enough for B4, which wants it on the board; J6 is
    // satisfied and goes on to the level.
    EXPECT_THAT(Fog("B4").GetMainFogTouchTipContent(), HasSubstr("First"));
    EXPECT_EQ(Fog("J6").GetMainFogTouchTipContent(), "Level 3") << "there it is enough to know him";
    ComplexDefinition::IsOnBoard.Answer([](const MatchObjectDefinition* kind) { return kind->PrefabName == "NPC_B"; });
    EXPECT_EQ(Fog("B4").GetMainFogTouchTipContent(), "Level 3");
    // The level required is inclusive: 3 is enough for "Level": 3. The tip is empty once nothing
    // is left to ask for.
    player.curentLevel = 3;
    EXPECT_TRUE(Fog("B4").IsMainFogUnlock());
    EXPECT_EQ(Fog("B4").GetMainFogTouchTipContent(), "");

    // D6 still lies, so its start cell is not reported.
    EXPECT_THAT(FogDefinition::GetUnlockLandStartCells(), IsEmpty());
    fogs.lying.clear();
    // Only D6 adds a cell, since the Start of E4 was rejected. The second number changes on the
    // way from the sheet to the board, from 3 to 8.
    EXPECT_THAT(FogDefinition::GetUnlockLandStartCells(), ElementsAre(std::pair(12, 8)));
}

TEST(Fogs, OfTheZooWaitForItsLevelAndItsAnimals) {
    Fogs fogs;
    const auto& land = *ZooFogDefinition::GetDefinitionByGoalID("Fog_Zoo_1");
    const auto& nest = *ZooFogDefinition::GetDefinitionByGoalID("Fog_Zoo_1_1");
    EXPECT_TRUE(nest.IsZooNest() && !land.IsZooNest());
    // The two rows are linked through their Goal IDs, where the nest adds _1 to the land's
    // Fog_Zoo_1, and the link works in both directions.
    EXPECT_EQ(land.GetPartner(), &nest);
    EXPECT_EQ(nest.GetPartner(), &land);
    EXPECT_EQ(land.GetZooFogTouchTipContent(), "Level 2");
    // The nest has a level as well, but the undiscovered CR_A3 is what the tip names.
    EXPECT_THAT(nest.GetZooFogTouchTipContent(), HasSubstr("First"));
    MatchObjectDefinition::GetDefinition("CR_A3")->DiscoveryState = DiscoveryItemStateID::Discovered;
    EXPECT_TRUE(nest.HasFoundAllUnlock());
}

TEST(Goals, OfHomeFollowTheWandsThatThePlayerHas) {
    Fogs fogs;
    // Loading the fog sheets has already created these goals. The digit at the end of the
    // Objective Type is the number they are looked up by, with separate lookups for home and zoo;
    // a number without a row gives null.
    EXPECT_EQ(GoalManager::GetPremiumLandGoal(3)->LocalID, "Fog_D6");
    EXPECT_EQ(GoalManager::GetPremiumLandGoal(1), nullptr);
    EXPECT_EQ(GoalManager::GetZooPremiumLandGoal(4)->LocalID, "Fog_Zoo_13");
    Goal& goal = *GoalManager::OfFog(ToFogGroupID("B4"));
    // The label shows the wands owned, capped at the Count of 5, so 9 reads as 5 / 5. The last
    // round goes down to 1 to show that the count follows the purse and does not keep its peak.
    for (const auto& [wands, shown] : {std::pair(3, "3 / 5"), std::pair(9, "5 / 5"), std::pair(1, "1 / 5")}) {
        Currencies::SetCurrencyAmount(CurrencyID::MagicWand, wands);
        goal.UpdateHomeMainFogsCount(false);
        EXPECT_EQ(goal.CountLabelText(), shown);
    }
    EXPECT_FALSE(goal.m_completed) << "wands may be spent elsewhere";
}

TEST(Goals, InAChainAreNumberedAndCountedAsStars) {
    Fogs fogs;
    const auto add = [](const char* level, const char* id, GoalChainID chain) {
        return GoalManager::AddChainGoal({.LevelID = level, .LocalID = id, .ChainID = chain});
    };
    // Running the same steps on two levels shows that numbers start again at 1 for each level, and
    // within it for each chain.
    for (const char* level : {"Level_Home", "Level_Event_Panda"}) {
        EXPECT_EQ(add(level, "a1", GoalChainID::A)->ChainQuestNumber, 1);
        EXPECT_EQ(add(level, "b1", GoalChainID::B)->ChainQuestNumber, 1);
        EXPECT_EQ(add(level, "a2", GoalChainID::A)->ChainQuestNumber, 2);
        // Adding a known LocalID returns the existing goal, so Skip acts on the first a2. That is
        // why there are 3 stars and not 4, of which the skipped one counts as complete.
        add(level, "a2", GoalChainID::A)->Skip();
        EXPECT_EQ(GoalManager::GoalChain(level, GoalChainID::A).back()->LocalID, "a2");
        EXPECT_EQ(GoalManager::MaxStars(level), 3);
        EXPECT_EQ(GoalManager::GoalsCompleteTotal(level), 1);
    }
    // Both refusals return null and leave an error: one goal has no chain, the other belongs to an
    // NPC island.
    EXPECT_FALSE(add("Level_Home", "c1", GoalChainID::NONE));
    EXPECT_FALSE(add("Level_Event_NPC_Lily", "c1", GoalChainID::C));
    // Building the fixture has already logged errors of its own, so the two expected ones are only
    // looked for among the rest.
    EXPECT_THAT(fogs.Errors(), testing::IsSupersetOf({HasSubstr("does not have a chain set: Level_Home c1"),
                                                      HasSubstr("non-home level: Level_Event_NPC_Lily c1")}));
}

TEST(Goals, OfTheFogAreTheStarsOfAnIsland) {
    Fogs fogs;
    const std::string island = "Level_Event_NPC_Lily";
    // The LocalID is made from the fog's name, so the second A4 repeats the first goal and the
    // island ends up with two stars.
    for (const char* fog : {"A4", "B4", "A4"})
        GoalManager::Add({.LevelID = island, .LocalID = std::string(fog) + fog, .FogGroup = ToFogGroupID(fog)});
    Fogs::Place place;
    Game::EnterArea({island, false, EventTypeID::Type_NpcEvnet}, place);
    // The index counts from 0: 1 marks the second star as viewed, while 2 is past the end and only
    // logs an error.
    GoalManager::SetGoalInfoPanelTextAndState(1);
    GoalManager::SetGoalInfoPanelTextAndState(2);
    EXPECT_TRUE(GoalManager::StarGoals(island)[1]->EverViewed);
    EXPECT_EQ(GoalManager::MaxStars(island), 2);
    EXPECT_THAT(fogs.Errors(), testing::Contains(HasSubstr("Index: 2")));
}

TEST(Fogs, OfIslandsComeFromASheetOfTheirOwn) {
    Fogs fogs;
    fogs.Write("home/Event_Fogs", R"([
        {"Goal ID": "one", "Level ID": "Level_Event_Panda", "Fog Group": "A4", "Count": 3, "Reward": "Coins,4"},
        {"Goal ID": "one", "Level ID": "Level_Event_Panda", "Fog Group": "B4"},
        {"Goal ID": "one", "Level ID": "Level_Event_NPC_Lily", "Fog Group": "A4", "Piece": "NPC_B", "Start": "12,3"}])");
    // A Goal ID must be unique within its level only. The second "one" of the panda level is
    // reported and dropped, while the one on the island is kept.
    EventFogDefinition::LoadData();
    EXPECT_THAT(fogs.Errors(), testing::Contains(HasSubstr("same Prefab Name! --> [one]")));
    EXPECT_EQ(GoalManager::Of("Level_Event_Panda").size(), 1u);
    EXPECT_EQ(GoalManager::Of("Level_Event_Panda").front()->CountLabelText(), "0 / 3");
    // The lookup by group takes the level from the area the player is in, so A4 finds no event row
    // at home.
    EXPECT_FALSE(EventFogDefinition::GetDefinition(FogGroupID::A4)) << "the player is at home";
    Fogs::Place island;
    Game::EnterArea({"Level_Event_NPC_Lily", false, EventTypeID::Type_NpcEvnet}, island);
    // The panda's A4 has a reward and the island's has none, so this also proves that the right
    // level was chosen.
    EXPECT_FALSE(EventFogDefinition::GetDefinition(FogGroupID::A4)->HasReward());
    EXPECT_THAT(EventFogDefinition::GetDefinition(FogGroupID::A4)->GetEventFogTouchTipContent(), HasSubstr("First"));
    fogs.lying.clear();
    EXPECT_THAT(FogDefinition::GetUnlockLandStartCells(), ElementsAre(std::pair(12, 8)));
}

TEST(Goals, OfAnIslandCountWhatIsDoneThere) {
    Fogs fogs;
    const auto add = [](const char* id, GameActionTypeID type, const char* thing, int times) -> Goal& {
        return GoalManager::Add({.GoalType = type,
                                 .LevelID = "Level_Event_NPC_Lily",
                                 .LocalID = id,
                                 .PrefabName = thing,
                                 .TimesToComplete = times});
    };
    // The references stay in use after further calls of Add, so GoalManager must keep its goals at
    // fixed addresses.
    Goal& make = add("make", Create, "PR_A1", 2);
    Goal& sold = add("sold", PremiumLand, "", 0);
    EXPECT_EQ(GoalManager::GetNpcEventPremiumLandGoal(), &sold);
    std::vector<std::string> done;
    GoalManager::OnComplete->Connect([&](const Goal& goal) { done.push_back(goal.LocalID); });
    const GameAction carrot{.type = Create, .kind = MatchObjectDefinition::GetDefinition("PR_A1")};
    const GameAction other{.type = Create, .kind = MatchObjectDefinition::GetDefinition("NPC_B")};

    GoalManager::Count(carrot);
    EXPECT_EQ(make.TimesDoneSoFar, 0) << "the player is at home";
    Fogs::Place island;
    Game::EnterArea({"Level_Event_NPC_Lily", false, EventTypeID::Type_NpcEvnet}, island);
    // Of the four actions three fit: NPC_B is the wrong piece, and the last carrot comes after the
    // target of 2, so neither the count nor OnComplete moves again.
    for (const GameAction& action : {carrot, other, carrot, carrot}) GoalManager::Count(action);
    EXPECT_EQ(make.TimesDoneSoFar, 2);
    EXPECT_THAT(done, ElementsAre("make"));
    // Adding the goal again with a higher target returns the same object and does not reopen it: 2
    // done of 3 still leaves it completed.
    EXPECT_EQ(&add("make", Create, "PR_A1", 3), &make) << "the sheet was loaded again";
    EXPECT_TRUE(make.m_completed);
}

TEST(Quests, BeginWhenTheirRowsSaySo) {
    Fogs fogs;
    fogs.Write("home/Goals_Main", R"([
        {"Goal ID": "fog", "Objective Type": "Create", "FogCleared": "Fog_A4", "Object Target Prefab Name": "PR_A1"},
        {"Goal ID": "known", "Objective Type": "Match", "PieceUnlocked": "PR_A1"},
        {"Goal ID": "unknown", "PieceNotUnlocked": "PR_A1"},
        {"Goal ID": "level", "PlayerLevel": 4},
        {"Goal ID": "lesson", "TutorialStep": 1},
        {"Goal ID": "nowhere", "FogCleared": "Fog_X"}])");
    fogs.Write("home/Goals_Eventnpc", R"([
        {"Goal ID": "island", "PieceUnlocked": "Level_Event_NPC_Lily"},
        {"Goal ID": "weekend", "PieceUnlocked": "Level_Event_Panda"},
        {"Goal ID": "anywhere"}])");
    // One call reads both quest sheets, main rows first, which sets the order of the lists
    // compared below.
    Table<MainGoalDefinition>::LoadData();
    // The row names no icon, so the target piece serves as one.
    EXPECT_EQ(MainGoalDefinition::GetDefinition("fog")->IconPrefab, "PR_A1");
    // Rows of the event sheet are kept only if PieceUnlocked names an NPC event level; the panda
    // level has another type, and the last row names none.
    EXPECT_EQ(MainGoalDefinition::GetDefinition("weekend"), nullptr);
    EXPECT_EQ(MainGoalDefinition::GetDefinition("anywhere"), nullptr);
    const auto open = [] {
        std::vector<std::string> ids;
        for (const MainGoalDefinition* row : Table<MainGoalDefinition>::All())
            if (row->IsFullCondition()) ids.push_back(row->GoalID);
        return ids;
    };
    // PR_A1 is still undiscovered, which is just what this row asks for; the others wait for a
    // fog, a piece, a level, a lesson or an event.
    EXPECT_THAT(open(), ElementsAre("unknown"));
    fogs.lying.clear();
    QZUserModel::Player::Instance().curentLevel = 4;
    MatchObjectDefinition::GetDefinition("PR_A1")->DiscoveryState = DiscoveryItemStateID::JustDiscoveredAndUnlockable;
    // The event needs the matching level and a time span around the real clock, so the span is
    // made very wide.
    LiveEvent::Set(EventTypeID::Type_NpcEvnet,
                   LiveEvent{.level = "Level_Event_NPC_Lily",
                             .when = {.start = DateTime(2000, 1, 1), .end = DateTime(3000, 1, 1)}});
    // Discovering PR_A1 opens "known" and closes "unknown". "nowhere" stays shut although no fog
    // lies any more, because its fog doesn't exist, and "lesson" still waits for its tutorial
    // step.
    EXPECT_THAT(open(), ElementsAre("fog", "known", "level", "island"));
}
} // namespace
