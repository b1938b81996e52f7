/*
 * Starts a game with changed content and checks that nothing the player has is lost, doubled or
 * moved by it. Content is changed by a ChangedContent, which puts an altered sheet or map into a
 * folder of its own. A test points play.content at that folder and restarts, then usually goes
 * back to the real content and restarts again. What he has is compared as lists of names or
 * amounts taken before and after, so the order in which things are stored doesn't matter.
 */
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "definitions/BringSceneRewards.h"
#include "definitions/ObjectDefState.h"
#include "engine/Files.h"
#include "engine/RunSettings.h"
#include "engine/Text.h"
#include "events/passes/BattlePassActivity.h"
#include "events/passes/ScorePassManager.h"
#include "objects/LootBundle.h"
#include "OnBoard.h"
#include "persistence/ObjectRecord.h"
#include "persistence/Stream.h"
#include "play/driver/ChangedContent.h"
#include "play/driver/GamePlay.h"
#include "purchases/market/MarketManager.h"
#include "quests/MainGoalsManager.h"
#include "QuietRun.h"
#include "ui/UIManager.h"

namespace {
namespace fs = std::filesystem;

// Without the rows whose cell begins like that.
std::string Without(const std::string& sheet, const char* column, const char* beginning) {
    // Keeps the other rows in their order. Every text begins with an empty one, so an empty
    // beginning leaves no row at all.
    Json::List rows;
    for (const Json& row : Json::Parse(sheet).Items())
        if (!row.GetString(column).starts_with(beginning)) rows.push_back(row);
    return Json(std::move(rows)).Write();
}

// What isn't known for one start is all there again afterwards, as it was.
TEST(MissingRows, LoseNothing) {
    const Silence silence;
    const char *things = "home/Object_Definitions_Pellimar.json", *prefab = "Prefab";
    const struct {
        const char *sheet, *column, *rows;
    } cases[] = {{things, prefab, "PR_"},
                 {things, prefab, "CH"},
                 {things, prefab, "NPC_"},
                 {things, prefab, "OB"},
                 {things, prefab, "MN_"},
                 {things, prefab, "Z"},
                 {things, prefab, "A"},
                 {things, prefab, ""},
                 {"home/Orders.json", "Prefab", "RC_A"},
                 {"home/Goals_Main.json", "Goal ID", ""},
                 {"home/Goals_Daily.json", "Goal ID", "Daily_Quest_1"},
                 {"home/Market.json", "", ""},
                 {"events/BattlePass.json", "", ""}};
    GamePlay play;
    play.Boot();
    play.Set("level", "9");
    play.Set("goods", "276");
    play.Set("pass", "3");
    play.Set("MN_A1", "26,5");
    play.Wait(3);
    play.Restart();
    // Writes all that he has as lines of text, each kind with its own beginning where names could
    // be confused. As doubles are kept, a thing that is missing, doubled or in another cell makes
    // the lists differ.
    const auto told = [&] {
        play.Wait(2);
        const Json state = play.State();
        std::multiset<std::string> all;
        for (const Json& thing : state["objects"].Items())
            if (thing.GetString("name").find("Balloon") == std::string::npos) // they drift
                all.insert(thing.GetString("name") + thing["cell"].Write());
        all.insert("pass " + std::to_string(BattlePassActivity::Instance().GetCurrentLevel()));
        for (const auto& goods : MarketManager::Instance().GetMarkets())
            all.insert("for sale " + goods->Weight_Uid + " " + std::to_string(goods->Capacity));
        for (const char* part : {"warehouse", "quests", "tasks"})
            for (const auto& [name, value] : state[part].Members()) all.insert(name + value.Write());
        // What he has discovered enters only as a hash of its saved bytes. A difference is
        // noticed, but the message can't say which object it was.
        QZBinaryWriter known;
        ObjectDefState::WriteStream(known);
        all.insert(std::to_string(std::hash<std::string>()(known.Bytes())));
        return all;
    };
    const auto before = told();
    // The same game goes through all cases, so a loss in one would show in those after it too.
    for (const auto& row : cases) {
        SCOPED_TRACE(std::string(row.sheet) + " without " + row.rows);
        const ChangedContent thinned(row.sheet,
                                     [&](const std::string& sheet) { return Without(sheet, row.column, row.rows); });
        play.content = thinned.folder.path;
        // Started twice without the rows: the second start reads what was saved while they were
        // unknown, so that has to be complete as well.
        play.Restart();
        play.Wait(8);
        play.Restart();
        // Set back before thinned goes out of scope at the end of this round, as its folder is the
        // content until then.
        play.content = RunSettings::FindContent();
        play.Restart();
        EXPECT_EQ(told(), before);
    }
}

// Without their sheet quests aren't done: nobody says that the last one was.
TEST(MissingRows, DoNoQuests) {
    const Silence silence;
    // Declared before the game and so destroyed after it, which keeps the folder there as long as
    // the game uses it.
    const ChangedContent nothing("home/Goals_Main.json", [](auto&) { return "[]"; });
    GamePlay play;
    play.Boot();
    play.content = nothing.folder.path;
    play.Restart();
    // Of an empty list one could say that all of it is done, and that answer would be wrong here.
    EXPECT_FALSE(MainGoalsManager::IsAllDone());
}

// Of what a chest holds, only that waits.
TEST(MissingRows, LeaveTheRestOfAChest) {
    const Silence silence;
    const ChangedContent thinned("home/Object_Definitions_Pellimar.json",
                                 [](const std::string& sheet) { return Without(sheet, "Prefab", "PR_A1"); });
    GamePlay play;
    play.Boot();
    play.Set("CH1_A", "26,5");
    // The unknown thing lies between two known ones, so the one after it has to be read correctly
    // too.
    for (const char* name : {"A1", "PR_A1", "A2"}) ThingOn(26, 5).Add<LootBundle>().AddPrefabLoot(name);
    play.content = thinned.folder.path;
    play.Restart();
    // The chest is opened while PR_A1 is unknown. The two others come out at once, and the third
    // has to come by itself when the rows are back.
    play.TapCell(26, 5);
    play.Wait(2);
    EXPECT_TRUE(DrawnObject::IsExists("A1") && DrawnObject::IsExists("A2"));
    EXPECT_FALSE(DrawnObject::IsExists("PR_A1"));
    play.content = RunSettings::FindContent();
    play.Restart();
    EXPECT_TRUE(DrawnObject::IsExistsOrComes("PR_A1"));
}

// Not even coins are for sale, or the calendar has ended: whoever looks finds an empty stall.
TEST(MissingRows, LeaveTheMarketStanding) {
    const Silence silence;
    // The rows stay, but their goods get names that nobody knows: "Coins" becomes "NoCoins".
    const ChangedContent nothing("home/Market.json", [](const std::string& sheet) {
        return Text::Replace(sheet, "\"Prefab\": \"", "\"Prefab\": \"No");
    });
    // Two separate cases: with 0 the sheet is changed and the clock is right, with the other the
    // sheet is whole and the clock is moved.
    for (const double away : {0., 260e9}) {
        GamePlay play;
        if (away == 0) play.content = nothing.folder.path;
        play.Boot();
        play.Set("level", "9");
        play.MoveClock(away);
        play.Restart();
        UIManager::OpenUIPanel("UIPanel_Market");
        play.Wait(2);
        EXPECT_EQ(play.Value("panels[0]"), "UIPanel_Market");
    }
}

// What is sold, and what was taken, stays what it is when something new stands before it.
TEST(NewRows, MoveNothingThatIsSaved) {
    GamePlay play;
    play.Boot();
    play.Set("level", "9");
    play.Set("Coins", "5000");
    play.Wait(2);
    auto& market = MarketManager::Instance();
    const auto gift =
        std::ranges::find(market.GetMarkets(), "CH_Free", [](const auto& one) { return one->Weight_Uid; });
    ASSERT_NE(gift, market.GetMarkets().end());
    // Sold out on purpose, so that a stock filled up by mistake would show in the comparison. The
    // second before each purchase keeps it from being refused as a double tap.
    while ((*gift)->IsOnSale()) {
        play.Wait(1);
        ASSERT_TRUE(market.Buy(*gift, {}));
    }
    // Adds up the stock by name, so it makes no difference at which place in the list a slot
    // stands.
    const auto goods = [] {
        std::map<std::string, int> left;
        for (const auto& one : MarketManager::Instance().GetMarkets()) left[one->Weight_Uid] += one->Capacity;
        return left;
    };
    auto& pass = ScorePassManager::Instance();
    // Takes the first step in the list, which is the one that moves to the second place when a
    // step is put before it.
    pass.Take(0, RewardTrack::Free); // of level 6
    const auto before = goods();
    const int waiting = pass.Waiting();
    // Puts a new slot before all others. Had the stock been saved by place, each slot would now
    // have its neighbour's.
    const ChangedContent slots("home/Market.json", [](const std::string& sheet) {
        return Text::Replace(sheet, "[\n", R"([
{"Slot": 900, "TabType": "Magic", "GameFieldType": "Main", "Amount": 1, "Prefab": "CH1_A", "Price": "Gems,1", "Capacity": 1},
)");
    });
    // Puts a step for level 5 before that of level 6. What was taken has to stay with level 6 and
    // not pass to the newcomer.
    const ChangedContent steps("shop/config/scorepass_reward.json", [](const std::string& document) {
        return Text::Replace(document, R"({"lv": 6,)", R"({"lv": 5, "free": "coins,1", "gold": "coins,1"}, {"lv": 6,)");
    });
    for (const ChangedContent* newer : {&slots, &steps}) {
        play.content = newer->folder.path;
        play.Restart();
        EXPECT_EQ(goods(), before);
        // The new step hasn't been taken, so one more waits with steps and none with slots.
        EXPECT_EQ(ScorePassManager::Instance().Waiting(), waiting + (newer == &steps));
    }
    // Both folders belong to objects declared after the game and so go before it, which is why the
    // game returns to the real content first.
    play.content = RunSettings::FindContent();
    play.Restart();
}

// Land at the edge may go, and come again: what stood there moves or waits, and the land is open afterwards.
TEST(MissingLand, LosesNothing) {
    GamePlay play;
    play.Boot();
    // The map is 106 cells wide and is cut down to the first 80.
    constexpr int columns = 106, left = 80;
    const FogMap fog = Board::Current()->Fog();
    for (const FogGroupID group : fog.Groups()) {
        // Looks for fog that lies wholly in the part to be cut off and covers more than 20 cells
        // there, and opens it. So there is open land to lose, and its return can be checked.
        int inside = 0, beyond = 0;
        for (int x = 0; x < columns; ++x)
            for (int y = 0; y < fog.Height(); ++y)
                if (fog.GetFogGroupId(x, y) == group) ++(x < left ? inside : beyond);
        if (inside == 0 && beyond > 20) {
            Board::Current()->ClearFog(group);
            break;
        }
    }
    play.Wait(3);
    // Counts what stands on the board together with what is owed to the garden, since a thing
    // whose cell is gone may wait there instead.
    const auto things = [] {
        std::multiset<std::string> names;
        for (const SaveData_DrawnObject& thing : DrawnObject::GetSaveDataForAllDrawnObjects())
            if (thing.prefabName != "Air_Balloon") names.insert(thing.prefabName);
        for (const BundleItem& owed : BringSceneRewards::Instance().GetRewardsByTarget(RewardTargetType::Garden))
            names.insert(owed.PrefabName);
        return names;
    };
    const auto open = [] { return Board::Current()->GetLandCellCountStats().unlocked; };
    const auto before = things();
    const int land = open();
    const ChangedContent cropped("maps/Level_Home.xml", [](const std::string& map) {
        std::string text;
        std::size_t from = 0;
        for (std::size_t data; (data = map.find("tiles=\"", from)) != std::string::npos;) {
            // Steps over the 7 characters of tiles=" to the first number. Up to there the map is
            // copied as it is.
            data += 7;
            text += map.substr(from, data - from);
            from = map.find('"', data);
            const std::string_view tiles = std::string_view(map).substr(data, from - data);
            // Counts the tiles through all rows, so the remainder by 106 is the column. Tile 185
            // is column 79 of the second row and stays, tile 186 is column 80 and goes. No comma
            // is put before the first tile, when the text still ends with the opening quote.
            int place = 0;
            for (const std::string_view tile : Text::Split(tiles, ','))
                if (place++ % columns < left) text += (text.back() == '"' ? "" : ",") + std::string(tile);
        }
        // Adds what follows the last tiles, and makes the stated width agree with the shortened
        // rows.
        return Text::Replace(text + map.substr(from), "width=\"106\"", "width=\"80\"");
    });
    play.content = cropped.folder.path;
    play.Restart();
    // Shows that the cut really took open land away, without which the comparison of the things
    // would prove little.
    EXPECT_LT(open(), land);
    EXPECT_EQ(things(), before);
    play.content = RunSettings::FindContent();
    play.Restart();
    EXPECT_EQ(open(), land);
    EXPECT_EQ(things(), before);
}
} // namespace
