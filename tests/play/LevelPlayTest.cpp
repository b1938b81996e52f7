/*
 * Plays through boots, restarts, kills and changes of area, and checks what is still there
 * afterwards: things on the board, the view, goals, coins and maps. Each test makes its own
 * GamePlay and boots it before anything else. Areas, things and amounts are then set through play,
 * while the game's static managers are asked what came of it. What a manager handed out before a
 * restart is fetched again after it.
 */
#include "board/Board.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "definitions/GoalManager.h"
#include "definitions/MatchObjectDefinition.h"
#include "game/GameLoop.h"
#include "levels/Level.h"
#include "persistence/Commit.h"
#include "persistence/LevelRecord.h"
#include "persistence/Prefs.h"
#include "play/driver/ChangedContent.h"
#include "play/driver/GamePlay.h"
#include "ui/UIManager.h"

namespace {
using testing::ElementsAre;
using testing::IsEmpty;

// Keeps the order of the names it is given, so a test can compare with ElementsAre; what isn't
// there is left out. It tells whether a thing stands, not how many of it.
std::vector<std::string> Standing(std::initializer_list<const char*> names) {
    std::vector<std::string> found;
    for (const char* name : names)
        if (DrawnObject::IsExistsOrComes(name)) found.push_back(name);
    return found;
}

// What home can't do without comes again; nobody gets what he never had, and nothing that the game doesn't have.
TEST(LevelPlay, HomeGivesBackWhatWasLost) {
    GamePlay play;
    play.Boot();
    play.Restart();
    const auto all = {"AM", "AMFake", "BMFake", "CMFake", "MN_A1", "MN_A3", "MN_B3", "MN_C3", "NPC_B"};
    EXPECT_THAT(Standing(all), IsEmpty()) << "their lands lie under fog";

    // Opening the fog is enough to bring both things, and the restart after it must neither add a
    // name nor take one away.
    play.Set("fog", "D4");
    play.Set("fog", "F4");
    EXPECT_THAT(Standing(all), ElementsAre("AMFake", "MN_A1"));
    play.Restart();
    EXPECT_THAT(Standing(all), ElementsAre("AMFake", "MN_A1"));

    // front() needs one of each on the board, which is what the check above expects.
    for (const char* name : {"AMFake", "MN_A1"})
        DrawnObject::GetDefObject(name).front()->DestroyDrawnObject_Immediate();
    play.Restart();
    // AMFake comes back as itself, but the lost MN_A1 is replaced by MN_A3.
    EXPECT_THAT(Standing(all), ElementsAre("AMFake", "MN_A3"));

    // The discovery state decides what comes: with AM discovered, AM takes the place of the
    // destroyed AMFake. MN_A3 was left standing and simply stays.
    for (const char* name : {"AM", "NPC_B"})
        MatchObjectDefinition::GetDefinition(name)->DiscoveryState = DiscoveryItemStateID::Discovered;
    DrawnObject::GetDefObject("AMFake").front()->DestroyDrawnObject_Immediate();
    play.Restart();
    EXPECT_THAT(Standing(all), ElementsAre("AM", "MN_A3", "NPC_B"));
    const auto castle = DrawnObject::GetDefObject("AM").front()->GetSaveDataObject();
    EXPECT_EQ(std::get<SaveData_CastleObject>(castle.kind).curentLevel, 5);
    EXPECT_EQ(GameRun::Current().errors.Count(), 0);
}

// An event enters what there is to reach on its island each time the game starts.
Goal& AddGoal(const char* id, const char* thing, int times, const char* fog = "NONE") {
    return GoalManager::Add({.GoalType = GameActionTypeID::Create,
                             .LevelID = "Level_Event_Panda",
                             .LocalID = id,
                             .FogGroup = ToFogGroupID(fog),
                             .PrefabName = thing,
                             .TimesToComplete = times});
}

TEST(LevelPlay, WhoComesBackSeesHisVillage) {
    GamePlay play;
    play.Boot();
    // Counts things on living land less than 8 to either side of the view's centre and less than 6
    // above or below it. One at 7.9 to the side counts, one at 8 doesn't.
    const auto seen = [] {
        return std::ranges::count_if(DrawnObject::GetCellObjectList(), [](const Ref<DrawnObject>& thing) {
            const Vec2 off = thing->Position2D() - CameraManager::Position();
            return thing->OnLivingLand() && std::abs(off.x) < 8 && std::abs(off.y) < 6;
        });
    };
    ASSERT_GE(seen(), 6);
    const WorldPoint left = CameraManager::Position();
    play.Restart();
    EXPECT_LT((CameraManager::Position() - left).Length(), 0.1f) << "the view stays where he left it";
    CameraManager::SetPosition(left + Vec2{-40, 20}); // above clouds
    // Makes sure the view really is off the village, or the last check would pass without the
    // restart doing anything.
    ASSERT_LT(seen(), 6);
    play.Restart();
    EXPECT_GE(seen(), 6);
}

TEST(LevelPlay, GoalsOfAnIslandGoOnWhereThePlayerLeft) {
    GamePlay play;
    play.Boot();
    // A pointer and not a reference, because the goal is added again after the restart and this
    // must then point to the new one.
    Goal* carrots = &AddGoal("carrots", "PR_A1", 3);
    play.Set("area", "Level_Event_Panda");
    const auto make = [] { DrawnObject::CreateInFreeCell("PR_A1", {.allowLootOrb = false}); };
    make();
    make();
    play.Wait(1);
    EXPECT_EQ(carrots->CountLabelText(), "2 / 3");
    play.Set("area", "Level_Home");
    // Would be the third of three if things made at home counted for the island.
    make();
    play.Wait(1);
    EXPECT_EQ(carrots->CountLabelText(), "2 / 3") << "that was elsewhere";

    play.Restart();
    play.Set("area", "Level_Event_Panda");
    play.Set("area", "Level_Home"); // the event isn't there now, which mustn't cost what was done
    carrots = &AddGoal("carrots", "PR_A1", 3);
    // Asks for one PR_A1, which was made before this goal existed, so it is complete on entering.
    // For carrots the two standing there aren't counted a second time: it stays at 2, not 4.
    Goal* grown = &AddGoal("grown", "PR_A1", 1);
    play.Set("area", "Level_Event_Panda");
    EXPECT_EQ(carrots->TimesDoneSoFar, 2);
    EXPECT_TRUE(grown->m_completed) << "it stands there already";
}

TEST(LevelPlay, NothingIsLostWhenTheGameEndsOnTheWay) {
    GamePlay play;
    play.Boot();
    // Each round stops the game one frame further into the change of area. Cell and coins take a
    // new number, 26 to 29, so what an earlier round saved can't pass for this one.
    for (int frames = 0; frames < 4; ++frames) {
        const int x = 26 + frames;
        play.Set("PR_A1", std::to_string(x) + ",5");
        play.Set("Coins", std::to_string(x));
        play.Wait(3);
        Game::LoadLevel("Level_Zoo");
        play.Frames(frames);
        GameLoop::OnApplicationPause(true); // and never comes back
        play.Kill();
        // The game may come up again in either area, and the cell to look at is at home.
        if (!Game::InHomeCampArea()) play.Set("area", "Level_Home");
        EXPECT_EQ(play.At(x, 5), "PR_A1") << frames;
        EXPECT_EQ(play.Value("currencies.Coins"), std::to_string(x));
    }
    EXPECT_EQ(GameRun::Current().errors.Count(), 0);
}

TEST(LevelPlay, AnAreaWithANewMapBeginsAnew) {
    GamePlay play;
    play.Boot();
    // One visit leaves a saved record behind; without it value() below would throw.
    play.Set("area", "Level_Zoo");
    play.Set("area", "Level_Home");
    auto record = Level::LoadSaveDataWithID("Level_Zoo").value();
    const auto enter = [&] { // true: he is told
        EXPECT_TRUE(Level::EnterLevelAndChargeEnergy("Level_Zoo"));
        play.Wait(3);
        EXPECT_TRUE(Game::InAnZooArea());
        const bool isTold = play.Value("panels").find("UIPanel_EasyPopup") != std::string::npos;
        // Leaves no panel open and the player at home, so the next call starts like the first.
        UIManager::CloseAllUI();
        play.Set("area", "Level_Home");
        return isTold;
    };
    // Stored under another map number, the record makes the first entry tell him; that visit saves
    // anew, so the second is silent.
    record.mapVersion = 7;
    SaveCustomStream(record, "Level_Zoo");
    EXPECT_TRUE(enter());
    EXPECT_FALSE(enter()) << "what was saved since then fits";
}

TEST(LevelPlay, AnIslandStaysAsItWasBegunWhenTheGameBringsAnotherMap) {
    GamePlay play;
    play.Boot();
    play.Set("area", "Level_Event_Tiger");
    const int width = Board::Current()->Map().Width();
    play.Set("put", "ET5 9,9");
    // Whoever reads the Tiger map from the changed folder gets the text of the Panda map; the old
    // text passed in isn't used.
    const ChangedContent newer("maps/Level_Event_Tiger.xml", [](const std::string&) {
        return Files::Read(RunSettings::FindContent() / "maps/Level_Event_Panda.xml");
    });
    play.content = newer.folder.path;
    // The second visit shows that what the first one saved still holds the old map.
    for (int visit = 0; visit < 2; ++visit) {
        play.Restart();
        play.Set("area", "Level_Event_Tiger");
        EXPECT_EQ(Board::Current()->Map().Width(), width);
        EXPECT_EQ(play.At(9, 9), "ET5");
    }
}
} // namespace
