/*
 * Puts the same two neighbours on the board in an event area and at home, and checks that Lily
 * changes into her home form only there.
 */
#include "board/SmallGarden.h"
#include "events/Install.h"
#include "foundation/Game.h"

using Neighbours = SmallGarden;

TEST_F(Neighbours, AreOfTheFamilyAtHome) {
    InstallEvents();
    const auto meet = [&](Game::Area area) {
        Game::EnterArea(std::move(area), *board);
        // Clears what the area or the previous round left, so Things lists just these two.
        for (const auto& object : DrawnObject::GetAllDrawnObjects()) object->DestroyDrawnObject_Immediate();
        Put("NPC_EN_Lily", 2, 2);
        Put("NPC_EN_Rose", 4, 2);
        Settle();
        return Things();
    };
    EXPECT_EQ(meet({.levelID = "Level_Event_NPC_Lily", .event = EventTypeID::Type_NpcEvnet}),
              "NPC_EN_Lily 1, NPC_EN_Rose 1");
    EXPECT_EQ(meet({.levelID = "Level_Home", .isHome = true}), "NPC_EN_Rose 1, NPC_Lily 1");
}
