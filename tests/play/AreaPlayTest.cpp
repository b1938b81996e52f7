/*
 * Checks what can be said of an area from outside it: its type by its id, whether energy is left
 * for it, and whether a balloon floats there.
 */
#include "board/DrawnObject.h"
#include "definitions/Currencies.h"
#include "definitions/LevelData.h"
#include "engine/Screen.h"
#include "levels/Level.h"
#include "play/driver/GamePlay.h"

// What the cards of the travel map say of areas.
TEST(AreaPlay, CardsKnowWhatWaitsThere) {
    GamePlay play;
    play.Boot();
    using Globals::GetSceneTypeByLevelID;
    // Capitals don't matter, but the bare prefix without a name or number is no event.
    EXPECT_EQ(GetSceneTypeByLevelID("Level_Event_Npc_Lily"), SceneType::Event_Npc);
    EXPECT_EQ(GetSceneTypeByLevelID("level_event_7"), SceneType::Event_Weekend);
    EXPECT_EQ(GetSceneTypeByLevelID("Level_Event"), SceneType::None);

    // Five is enough and four isn't, for both areas.
    Currencies::SetCurrencyAmount(CurrencyID::Energy, 5);
    EXPECT_TRUE(Globals::IsEnergyCanUsed("Level_Home"));
    Currencies::SetCurrencyAmount(CurrencyID::Energy, 4);
    EXPECT_FALSE(Globals::IsEnergyCanUsed("Level_Home"));
    EXPECT_FALSE(Globals::IsEnergyCanUsed("Level_Zoo"));

    EXPECT_FALSE(Level::IsAircraftExist("Level_Home"));
    DrawnObject::Create("Air_Balloon")->SetRootPosition(View::Instance().centre);
    play.Wait(0.1f);
    EXPECT_TRUE(Level::IsAircraftExist("Level_Home"));
    EXPECT_FALSE(Level::IsAircraftExist("Level_Zoo")) << "nobody was there yet";
}
