#include "board/Board.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "board/InputManager.h"
#include "bubbles/ActionPopup.h"
#include "definitions/FogDefinition.h"
#include "definitions/GoalManager.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Screen.h"
#include "fog/Component_FogArea.h"
#include "fog/FogClouds.h"
#include "fog/PremiumLand.h"
#include "fog/PremiumLandFogManager.h"
#include "foundation/Terms.h"
#include "objects/Component_ArrowTip.h"
#include "persistence/Player.h"
#include "play/driver/GamePlay.h"
#include "purchases/PremiumLands.h"
#include "Purse.h"
#include "quests/MainGoalsManager.h"
#include "ui/Toast.h"
#include "ui/UIManager.h"

namespace {
Ref<Component_FogArea> Area(const char* name) {
    return Component_FogArea::Of(ToFogGroupID(name));
}
// Where no tree before it takes the tap.
void TapLand(GamePlay& play, const char* name) {
    const auto isFree = [](const auto& at) {
        const GridPoint middle{float(at.first) + 0.5f, float(at.second) + 0.5f};
        return !InputManager::GetObjectUnderScreenPoint(View::ToPixels(Board::MapGridToWorld(middle)));
    };
    const Component_FogArea::Cells cells = Area(name)->Covered();
    const auto free = std::ranges::find_if(cells, isFree);
    ASSERT_NE(free, cells.end());
    play.TapCell(free->first, free->second);
}
// What lies there can be used.
int Living(const Component_FogArea::Cells& cells) {
    return int(std::ranges::count_if(cells, [](const auto& at) {
        const Ref<Cell> cell = Board::Current()->GetCell(at.first, at.second);
        return cell && cell->Alive();
    }));
}

// One land after another. The game is thrown out while the clouds leave.
TEST(FogPlay, EachLandIsPaidForAndOpens) {
    GamePlay play;
    play.Boot();
    for (const char* name : {"A4", "B4", "C4", "D4", "E4", "F4", "G4", "H4", "I4", "J4"}) {
        SCOPED_TRACE(name);
        const MainFogDefinition* row = MainFogDefinition::GetDefinition(ToFogGroupID(name));
        ASSERT_TRUE(Area(name)->IsVisible());
        if (QZUserModel::Player::Instance().curentLevel < row->Level) {
            EXPECT_EQ(Area(name)->WaitsFor().find("Lv. " + std::to_string(row->Level)), 0u);
            play.Set("level", std::to_string(row->Level));
        }
        if (!row->NPCName.empty()) {
            TapLand(play, name);
            EXPECT_FALSE(Area(name)->IsShownThin());
            MatchObjectDefinition::GetDefinition(row->NPCName)->DiscoveryState = DiscoveryItemStateID::Discovered;
            DrawnObject::CreateInFreeCell(row->NPCName, {.near = Board::Current()->LivingCells()[0]->Center()});
        }
        play.Set("MagicWand", std::to_string(row->Count - 1));
        play.Wait(0.5f);
        const std::string price = " / " + std::to_string(row->Count);
        EXPECT_TRUE(Area(name)->IsShownThin());
        EXPECT_EQ(Area(name)->WaitsFor(), std::to_string(row->Count - 1) + price);
        TapLand(play, name);
        EXPECT_THROW(play.Tap("WorldUI_ClearFog/clearButton"), std::exception) << "too little light";

        play.Set("MagicWand", std::to_string(row->Count + 3));
        play.Wait(6); // the view goes to where light can be had
        const Component_FogArea::Cells cells = Area(name)->Covered();
        EXPECT_EQ(Living(cells), 0);
        TapLand(play, name);
        play.Wait(0.5f);
        play.Tap("WorldUI_ClearFog/clearButton");
        play.Wait(0.4f);
        play.Kill();
        EXPECT_EQ(Light(), 3);
        EXPECT_FALSE(Area(name));
        for (const auto& [x, y] : cells) // trees and rocks may close the way
            if (const Ref<Cell> cell = Board::Current()->GetCell(x, y); cell && cell->IsNail())
                cell->Occupant()->DestroyDrawnObject(DeathReasonID::CheatUsed);
        play.Wait(1);
        EXPECT_GT(Living(cells), int(cells.size()) / 3);
    }
    EXPECT_EQ(GameRun::Current().errors.Count(), 0);
}

// Too little light: the player is led to who gives some. What the fog says follows his language.
TEST(FogPlay, WhatAFogWantsIsToldAndShown) {
    GamePlay play;
    play.Boot();
    EXPECT_EQ(Area("A4")->WaitsFor(), "Lv. 2");
    ScriptLocalization::SetLanguage("ru");
    EXPECT_EQ(Area("A4")->WaitsFor(), "Ур. 2");
    ScriptLocalization::SetLanguage("en");
    play.Set("level", "6");
    play.Set("NPC_A", "24,9");
    play.Wait(2);
    play.Set("goods", "50");
    for (const Ref<DrawnObject>& thing : DrawnObject::GetCellObjectList()) // light that lies about comes first
        if (thing->GetPrefabName().starts_with("Mana")) thing->DestroyDrawnObject_Immediate();
    TapLand(play, "A4");
    play.Wait(1);
    const Ref<DrawnObject> npc = DrawnObject::GetDefObject("NPC_A").front();
    ASSERT_TRUE(npc->Part<Component_ArrowTip>());
    EXPECT_LT((CameraManager::Position() - npc->Position2D()).Length(), 1.5f);
    for (const char* name : {"A4", "B4"}) GoalManager::OfFog(Area(name)->Group())->TimesToComplete = 1000;
    Component_FogArea::UpdateAll();
    play.Wait(1);
    EXPECT_EQ(play.Says("WorldUI_Slider_Fog/count"), "0 / 1,000");
    ScriptLocalization::SetLanguage("de");
    play.Wait(1);
    EXPECT_EQ(play.Says("WorldUI_Slider_Fog/count"), "0 / 1.000");
}

// It goes along with the view, as far as its clouds reach, and is never cut by the edge of the screen.
TEST(FogPlay, WhatAFogWantsIsSeenWhole) {
    GamePlay play;
    play.Boot();
    const WorldPoint middle = Area("A4")->Position2D();
    int seen = 0;
    for (int x = -12; x <= 12; x += 4)
        for (int y = -6; y <= 6; y += 4) {
            CameraManager::SetPosition(middle + Vec2{float(x), float(y)});
            play.Wait(0.5f);
            for (const auto& lock : WorldBubble::All<Component_MainFogLock>(Board::InWorldUIRoot())) {
                if (lock->GetObject().World().alpha == 0) continue;
                const Screen& screen = Screen::Instance();
                const PixelPoint at = View::ToPixels(WorldPoint(lock->GetObject().World().position.XY()));
                const float half = lock->size.x / 2 * float(screen.height) / Screen::UIHeight;
                EXPECT_GE(at.x - half, -1) << x << ", " << y;
                EXPECT_LE(at.x + half, float(screen.width) + 1) << x << ", " << y;
                ++seen;
            }
        }
    EXPECT_GT(seen, 20);
}

// Their land lies behind a shore of its own, and waits until they move in.
TEST(FogPlay, NeighboursFromOtherIslandsHaveLandAtHome) {
    GamePlay play;
    play.Boot();
    play.Set("level", "12");
    EXPECT_TRUE(Area("H5")->IsVisible());
    EXPECT_FALSE(Area("J6")->IsVisible());
    play.Set("fog", "H5");
    play.Wait(3);
    for (const auto& [land, neighbour, place] : {std::tuple("J6", "NPC_S", "24,9"), {"H6", "NPC_N", "26,9"}}) {
        SCOPED_TRACE(land);
        ASSERT_TRUE(Area(land)->IsVisible());
        TapLand(play, land);
        play.Wait(1);
        EXPECT_THAT(play.Says("UIPanel_Tip_HomeNpcFog/label_desc0"),
                    testing::HasSubstr(MatchObjectDefinition::GetDefinition(neighbour)->Name()));
        play.ClosePanels();
        play.Set(neighbour, place);
        play.Wait(2);
        play.ClosePanels();      // a welcome
        play.Set("take", place); // whoever was here once is known
        EXPECT_EQ(Area(land)->WaitsFor(), "0 / 400");
    }
}

// Land that is sold lies under a second layer of clouds, until the player is far enough and has a look.
TEST(FogPlay, LandForSaleIsRevealedAndBought) {
    GamePlay play;
    play.Boot();
    std::vector<std::string> offered;
    const auto sell = [&] {
        PremiumLand::Offer.Replace([&](const PremiumLand& land, bool isReady) {
            offered.push_back(land.name + (isReady ? "" : " later"));
            return true;
        });
    };
    sell();
    const char *button = "WorldUI_PremiumLandFog/removeButton", *land = "D6";
    TapLand(play, land);
    EXPECT_EQ(std::exchange(offered, {}), std::vector<std::string>{"premium_land_4 later"});
    EXPECT_EQ(Area(land)->WaitsFor().front(), '$') << "that it is sold is no surprise at its level";
    EXPECT_THROW(play.Tap(button), std::exception) << "not at this level";
    play.Set("level", "6");
    play.Wait(0.5f);
    TapLand(play, land);
    EXPECT_TRUE(offered.empty()) << "nobody buys what he hasn't seen";
    EXPECT_EQ(Area(land)->WaitsFor(), "") << "the button hangs there";
    play.Tap(button);
    play.Frames(10);
    TapLand(play, land);
    EXPECT_TRUE(offered.empty()) << "the clouds are still going";
    play.Kill();
    sell();
    EXPECT_THROW(play.Tap(button), std::exception) << "once is enough";
    EXPECT_EQ(Area(land)->WaitsFor().front(), '$');
    TapLand(play, land);
    EXPECT_EQ(offered, std::vector<std::string>{"premium_land_4"});
    // Whoever has no room is led there.
    EXPECT_TRUE(Toast::HasLandToBuy());
    CameraManager::SetPosition({75, 0});
    PremiumLands::TrySearchAreaToPopup();
    play.Wait(1);
    EXPECT_EQ(offered.size(), 2u);

    const Component_FogArea::Cells cells = Area(land)->Covered();
    PremiumLand::Open(4);
    play.Kill();
    EXPECT_FALSE(Area(land));
    EXPECT_GT(Living(cells), int(cells.size()) / 2);
    // One that is bought while it is still covered needs no look.
    PremiumLand::Open(1);
    play.Wait(3);
    EXPECT_FALSE(Area("A6"));
}

// Land beside a nest opens with the level of the zoo, the nest itself once its animal is known: one after another.
TEST(FogPlay, TheZooOpensByItself) {
    GamePlay play;
    play.Boot();
    play.Set("area", "Level_Zoo");
    play.Wait(8);
    EXPECT_TRUE(Area("A4") && Area("A") && Area("B4"));
    EXPECT_TRUE(Area("A4")->IsShownThin() && Area("A4")->WaitsFor().empty()) << "land has no nest's lock";
    ZooFogDefinition::ZooLevel.Replace([] { return 3; });
    GoalManager::CheckMainFogUnLock();
    play.Wait(3.5f);
    EXPECT_TRUE(!Board::Current()->Fog().Has(FogGroupID::A4) && Area("B4")->IsVisible());
    for (int second = 0; second < 12; ++second) { // new guests are presented meanwhile
        play.Wait(1);
        play.ClosePanels();
    }
    EXPECT_FALSE(Area("A4") || Area("B4"));
    EXPECT_TRUE(Area("A") && Area("B") && Area("C4"));
    DrawnObject::CreateInFreeCell("CR_F3", {});
    play.Wait(6);
    EXPECT_FALSE(Area("A"));
    EXPECT_TRUE(Area("B"));
}

// Until then there is sea. Who woke one before, when they lay there from the start, keeps it.
TEST(FogPlay, IslandsDriftByWithTheirQuests) {
    GamePlay play;
    play.Boot();
    const auto land = [](int x) { return Board::Current()->IsGround(x, 4); };
    constexpr int feather = 68, firefly = 47;
    EXPECT_FALSE(land(feather) || land(firefly));
    EXPECT_FALSE(Area("W5"));
    MainGoalsManager::AddFreeTask("671_ClearFog_W5");
    play.Set("fog", "X5");
    for (int i = 0; i < 2; ++i) {
        EXPECT_TRUE(Area("W5"));
        EXPECT_TRUE(land(feather) && land(firefly));
        EXPECT_TRUE(Board::Current()->GetCell(firefly, 4));
        EXPECT_FALSE(Area("Y5"));
        play.Restart();
    }
}

// On the island of an event it waits for a thing to be made, and costs nothing.
TEST(FogPlay, AnIslandOpensForWhatIsMade) {
    GamePlay play;
    play.Boot();
    play.Set("area", "Level_Event_Panda");
    const FogGroupID group = *Board::Current()->Fog().Groups().begin();
    const std::string name = NameOf(group), made = "PR_A2";
    GoalManager::Add({.GoalType = GameActionTypeID::Create,
                      .LevelID = "Level_Event_Panda",
                      .LocalID = "made",
                      .FogGroup = group,
                      .PrefabName = made});
    GoalManager::CheckMainFogUnLock();
    EXPECT_EQ(Area(name.c_str())->WaitsFor(), "0 / 1");
    TapLand(play, name.c_str()); // it answers, and calls from then on
    DrawnObject::CreateInFreeCell(made, {});
    play.Wait(3);
    EXPECT_EQ(Area(name.c_str())->WaitsFor(), "1 / 1");
    for (const char* does : {"asks", "asks no second time"}) {
        TapLand(play, name.c_str());
        play.Wait(5);
        EXPECT_TRUE(FogClouds::Current()->IsBreathing(group)) << does;
        EXPECT_EQ(WorldBubble::All<ActionPopup>(Board::InWorldNearUI()).size(), 1) << does;
    }
    UIManager::OpenUIPanel("UIPanel_Settings");
    play.Wait(1);
    play.ClosePanels();
    play.Tap("WorldUI_ClearFog/clearButton");
    play.Wait(2);
    EXPECT_FALSE(Area(name.c_str()));
}
} // namespace
