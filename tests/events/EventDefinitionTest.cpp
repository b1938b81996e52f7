/*
 * Reads event definitions from short JSON texts and checks what is made of them: reward steps, the
 * island, and what neighbours ask for. The fixture writes small level and object tables and loads
 * them, since the definitions are checked against them. Read wraps the members under test in a
 * valid head, for the fox event or for the neighbour's, so that a case has to state only what it
 * is about. What is missing gets a standard value or stays empty, while an event without a fitting
 * level is refused by an exception.
 */
#include "definitions/GoalManager.h"
#include "definitions/LevelData.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/SmallContent.h"
#include "events/QZEventDefinition.h"

namespace {
using testing::ElementsAre;
using testing::HasSubstr;

struct EventDefinition : testing::Test {
    SmallContent run;
    EventDefinition() {
        run.Write("home/Levels", R"([{"Level ID": "Level_Home", "Is a Home Area": "x"},
                                     {"Level ID": "Level_Event_Fox", "Event Type": 1},
                                     {"Level ID": "Level_Event_NPC_Owl", "Event Type": 3}])");
        // F4Fake has no chain of its own and leads to F4 by its Delay_FinishTo, which the build
        // prices below depend on.
        run.Write("home/Object_Definitions_Pellimar", R"([
            {"Prefab": "F3", "Code": 3, "Key - Chain": "fox", "Chain Order": 3, "Categories": ["creature", "fox"]},
            {"Prefab": "F4", "Code": 4, "Key - Chain": "fox", "Chain Order": 4, "Categories": ["creature", "fox"]},
            {"Prefab": "F4Fake", "Code": 5, "Delay": 60, "Delay_FinishTo": "F4", "Categories": ["fox"]}])");
        // Both tables must be written before they are loaded, and loaded before a test reads an
        // event.
        Table<LevelData>::LoadData();
        MatchObjectDefinition::LoadData();
    }
    // The head is left without its closing brace, so the members can be appended. The comma goes
    // in only when there are some, or the text would be no valid JSON.
    static QZEventDefinition Read(const std::string& members, bool isNpc = false) {
        const std::string head = isNpc
                                     ? R"({"id": "event_npc_owl", "custom_data": {"level_name": "Level_Event_NPC_Owl"})"
                                     : R"({"id": "event_fox", "custom_data": {"level_name": "Level_Event_Fox"})";
        return {Json::Parse(head + (members.empty() ? "" : ", ") + members + "}"), {}};
    }
    // Writes the level, then the points within the current step and its size, as in "1 0/45";
    // empty when there is no progress to tell.
    static std::string Progress(const QZEventDefinition& event, int points) {
        const auto progress = event.GetEventProgress(points);
        return !progress ? ""
                         : std::to_string(progress->level) + " " + std::to_string(progress->progressInCurrentTier) +
                               "/" + std::to_string(progress->pointsInCurrentTier);
    }
};

TEST_F(EventDefinition, CountsTheStepsThatPointsHavePassed) {
    const auto event = Read(R"("rewards": [{"point": 15, "free_item": "coins,5"}, {"point": 60}, {"point": 160}])");
    // Steps end at 15, 60 and 160. With 159 points two are passed, and 159 - 60 = 99 of the
    // third's 100 are there. Exactly 160 still counts as level 2 with a full bar; from 161 on it
    // is level 3, and the bar stays full.
    const std::pair<int, const char*> cases[] = {{0, "0 0/15"},     {14, "0 14/15"},    {15, "1 0/45"},
                                                 {159, "2 99/100"}, {160, "2 100/100"}, {161, "3 100/100"},
                                                 {500, "3 100/100"}};
    for (const auto& [points, progress] : cases) EXPECT_EQ(Progress(event, points), progress) << points;
    EXPECT_EQ(Progress(Read(R"("rewards": [])"), 5), "") << "an empty list is no missing one";
    EXPECT_EQ(Progress(Read(R"("rewards": [{"point": 0}])"), 5), "1 0/0");
    // Without a list of rewards there are ten standard steps, with rewards named after the prefix.
    const auto standard = Read(R"("zooprefix": "CR_A")");
    EXPECT_EQ(standard.GetMaxLevel(), 10);
    EXPECT_EQ(standard.tiers[1].reward, "CR_A2,2,zoo");
    EXPECT_EQ(Read("", true).tiers[9].superReward, "EN1_A4,1,garden");
}

TEST_F(EventDefinition, KnowsItsIsland) {
    // The fogs name A4 twice and B4 once, hence two goals for the level. Only the first has a
    // start, which comes after the event's own start_position among the cells to find.
    const auto event = Read(R"("start_position": "5,7", "tile_set": "{\"Cell_Grass\": \"Cell_Sand\"}", "key_fogs": [
        {"fogid": "A4", "prefab": "F3", "start": "1,2"}, {"fogid": "A4", "prefab": "F4"}, {"fogid": "B4", "prefab": "F4"}],
        "build_price": {"4": "EventEnergy,9", "F9Fake": "EventEnergy"})");
    EXPECT_EQ(event.tileSet.at("Cell_Grass"), "Cell_Sand") << "a part may stand there as a text";
    EXPECT_THAT(event.GetEventFindCellStart(), ElementsAre(std::pair(5, 7), std::pair(1, 2)));
    EXPECT_EQ(GoalManager::Of("Level_Event_Fox").size(), 2u);
    const auto price = [](const QZEventDefinition& of, const char* site) {
        const PrefabItem item = of.GetBuildPrice(*MatchObjectDefinition::GetDefinition(site));
        return item.name + " " + std::to_string(item.num);
    };
    // F4Fake is priced by the entry "4", through the F4 that it becomes. F3 has no entry and gets
    // the standard 5, and a neighbour's event has its own energy and standard.
    EXPECT_EQ(price(event, "F4Fake"), "EventEnergy 9");
    EXPECT_EQ(price(event, "F3"), "EventEnergy 5");
    EXPECT_EQ(price(Read("", true), "F4Fake"), "NpcEventEnergy 7");
    // One number alone makes no place, so the position stays unset.
    EXPECT_FALSE(Read(R"("start_position": "5")").startPosition);
    const auto fogs = Read(R"("eventprefix": "F")");
    ASSERT_EQ(fogs.fogs.size(), 3u);
    EXPECT_EQ(fogs.fogs[1].prefab, "F5");
    EXPECT_EQ(fogs.mainIcon, "F8");
}

TEST_F(EventDefinition, KnowsWhatNeighboursAskFor) {
    // "F4" lacks its number and is left out, though GT1 keeps "F3,2". GT2 asks for nothing and is
    // dropped whole. The place "3" is dropped too, but only the first two are reported as errors.
    const auto event = Read(R"("task_ob": [{"obid": "GT1", "prefab": ["F3,2", "F4"]}, {"obid": "GT2", "prefab": []}],
        "PaidLand": "H4,40,gems,25,2", "Land_TitleTipIcon": "title,text,icon",
        "dialog_play": {"roles": ["Owl"], "steps": [{"id": 7, "to": "enter", "pos": ["1,2", "3"], "scale": ["-1,1"]}]})",
                            true);
    ASSERT_EQ(event.obstacles.size(), 1u);
    EXPECT_EQ(event.obstacles.at("GT1").size(), 1u) << "what can't be read isn't asked for";
    ASSERT_TRUE(event.land);
    EXPECT_EQ(event.land->start, (IntVector2{25, 2}));
    ASSERT_EQ(event.steps.size(), 1u);
    EXPECT_EQ(event.steps[0].places.size(), 1u);
    EXPECT_THAT(run.Errors(), ElementsAre(HasSubstr("\"F4\""), HasSubstr("GT2")));
    // No land comes of half a start place, of missing title texts, or of a second number that is
    // 0.
    for (const char* land : {R"("PaidLand": "H4,40,gems,25", "Land_TitleTipIcon": "a,b,c")",
                             R"("PaidLand": "H4,40,gems")", R"("PaidLand": "H4,0,gems", "Land_TitleTipIcon": "a,b,c")"})
        EXPECT_FALSE(Read(land, true).land) << land;
}

// Whatever an event says, the player's garden is none of its business.
TEST_F(EventDefinition, IsRefusedWithoutAnIslandOfItsOwn) {
    // In turn: no id, an id that is a path, no level, the home level, and a level of the other
    // kind of event, both ways round. The last one gives its custom_data as a text, which doesn't
    // spare it the check.
    for (const char* document : {"{}", R"({"id": "../event"})", R"({"id": "event_fox"})",
                                 R"({"id": "event_fox", "custom_data": {"level_name": "Level_Home"}})",
                                 R"({"id": "event_fox", "custom_data": {"level_name": "Level_Event_NPC_Owl"}})",
                                 R"({"id": "event_npc_owl", "custom_data": "{\"level_name\": \"Level_Event_Fox\"}"})"})
        EXPECT_THROW(QZEventDefinition(Json::Parse(document), {}), std::invalid_argument) << document;
}
} // namespace
