/*
 * Checks which parts of the neighbours' land can be seen as the player's level rises and
 * belongings are discovered. NeighboursLand sets up the fogs and their conditions, and Seen asks
 * about each fog in a fixed order, so the result doesn't depend on the order of the table.
 */
#include "events/EventNpcHelper.h"
#include "definitions/FogDefinition.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/SmallContent.h"
#include "persistence/Player.h"

namespace {
// H5 and I5 open with the player's level; the others wait for belongings: two for Lily's, one for Julie's.
struct NeighboursLand : SmallContent {
    NeighboursLand() {
        Write("home/Object_Definitions_Pellimar", R"([
            {"Prefab": "NPC_N1", "Code": 1, "Key - Chain": "Lily", "Chain Order": 1},
            {"Prefab": "NPC_N2", "Code": 2, "Key - Chain": "Lily", "Chain Order": 2},
            {"Prefab": "NPC_S1", "Code": 3, "Key - Chain": "Julie", "Chain Order": 1}])");
        Write("home/Main_Fogs", R"([
            {"Goal ID": "Fog_K6", "Fog Group": "K6", "Piece": "NPC_S1"},
            {"Goal ID": "Fog_H6", "Fog Group": "H6", "Piece": "NPC_N2"},
            {"Goal ID": "Fog_J6", "Fog Group": "J6", "Piece": "NPC_N1"},
            {"Goal ID": "Fog_I5", "Fog Group": "I5", "Level": 14},
            {"Goal ID": "Fog_H5", "Fog Group": "H5", "Level": 12}])");
        MatchObjectDefinition::LoadData();
        MainFogDefinition::LoadData();
    }
    static std::string Seen() {
        std::string seen;
        // T5 has no row in the table and must stay out of sight throughout.
        for (const char* fog : {"H5", "I5", "J6", "H6", "K6", "T5"})
            if (EventNpcHelper::IsVisibileEventNpcFogID(ToFogGroupID(fog))) seen += std::string(fog) + " ";
        return seen;
    }
};

TEST(NeighboursLand, ShowsWhatIsOpenAndTheNextPart) {
    NeighboursLand land;
    // H5 opens at 12 but shows from 10. At 12 the next one, I5, joins it, and at 14 both of Lily's
    // come together.
    const std::pair<int, const char*> cases[] = {{9, ""}, {10, "H5 "}, {12, "H5 I5 "}, {14, "H5 I5 J6 H6 "}};
    for (const auto& [level, seen] : cases) {
        QZUserModel::Player::Instance().curentLevel = level;
        EXPECT_EQ(NeighboursLand::Seen(), seen) << "at level " << level;
    }
    // Discovering the second of Lily's belongings, which H6 waits for, brings Julie's K6 into
    // sight.
    MatchObjectDefinition::GetDefinition("NPC_N2")->DiscoveryState = DiscoveryItemStateID::Discovered;
    EXPECT_EQ(NeighboursLand::Seen(), "H5 I5 J6 H6 K6 ");
}
} // namespace
