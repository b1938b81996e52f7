/*
 * Compares what the opened lands of home call for with what is on the board or on its way there,
 * and gives back what is missing. Mines are looked at first, then castles, then neighbours. Mines,
 * neighbours and castles not yet discovered return as a collected reward, while a discovered
 * castle is set on the board directly from a record made up here.
 */
#include "levels/LostThings.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "definitions/BranchDefinition.h"
#include "definitions/EconTypes.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Rewards.h"
#include "engine/Screen.h"
#include "foundation/Game.h"
#include "persistence/LevelRecord.h"

namespace {
// Each family of buildings has a mine on one land and a castle on another.
struct Family {
    char letter;
    const char *mineLand, *castleLand;
};
// Letter K has both on C5, so opening that one land can bring back its mine and its castle.
constexpr Family families[] = {{'A', "F4", "D4"}, {'B', "H4", "I4"}, {'C', "J4", "K4"}, {'D', "N4", "M4"},
                               {'E', "O4", "P4"}, {'F', "S4", "R4"}, {'G', "T4", "U4"}, {'H', "X4", "W4"},
                               {'I', "Y4", "Z4"}, {'J', "B5", "A5"}, {'K', "C5", "C5"}, {'L', "E5", "D5"},
                               {'M', "F5", "G5"}};
constexpr int FullCastle = 5;

void GiveBackIfLost(const std::string& name) {
    if (MatchObjectDefinition::ContainsKey(name) && !DrawnObject::IsExistsOrComes(name))
        Rewards::Grant({{name, 1}}, EnumEconEarnType::COLLECT);
}

// It was grown up already.
void RaiseCastle(const MatchObjectDefinition& kind) {
    const Board& board = *Board::Current();
    const MetaCell place = board.GetHollowbyEmptyMetaCellByMatchDefinition(kind, View::Instance().centre);
    // Without a place on the board the castle goes the way of the other rewards.
    if (!place) return GiveBackIfLost(kind.PrefabName);
    SaveData_DrawnObject record{.prefabName = kind.PrefabName, .position = Vec3(place.Center())};
    record.isOriginalObjectInitialized = true;
    // The record has to carry the level, as nothing else here tells that the castle was full
    // grown.
    record.kind = SaveData_CastleObject{.curentLevel = FullCastle};
    DrawnObject::LoadFromSave_Entity(record);
}
} // namespace

void LostThings::GiveBack() {
    // A garden that just began has lost nothing.
    if (!Game::InAHomeArea() || !*SaveData_Level::CurrentLoadedData) return;
    const FogMap drawn(Board::Current()->Map()); // land that the map lacks isn't open
    const auto isOpen = [&](const char* land) {
        return drawn.Has(ToFogGroupID(land)) && !Board::Current()->Fog().Has(ToFogGroupID(land));
    };
    for (const Family& family : families) {
        const std::string mine = std::string("MN_") + family.letter;
        const auto isThere = [&](const char* step) { return DrawnObject::IsExistsOrComes(mine + step); };
        // Any step of the mine counts as having it. With F4 open, MN_A3 returns only if MN_A1,
        // MN_A2 and MN_A3 are all absent; GiveBackIfLost tests the last.
        if (isOpen(family.mineLand) && !isThere("1") && !isThere("2")) GiveBackIfLost(mine + "3");
    }
    for (const Family& family : families) {
        const std::string castle = std::string(1, family.letter) + "M";
        if (!isOpen(family.castleLand) || DrawnObject::IsExistsOrComes(castle) ||
            DrawnObject::IsExistsOrComes(castle + "Fake"))
            continue;
        // For family A, AM returns if it was discovered, otherwise AMFake.
        if (const auto* kind = MatchObjectDefinition::GetDefinition(castle); kind && kind->IsDiscovered())
            RaiseCastle(*kind);
        else
            GiveBackIfLost(castle + "Fake");
    }
    for (const std::string& chain : BranchDefinition::GetNPCKeyChain(Game::LevelHomeID))
        if (const auto* neighbour = DiscoveryChain::GetLastPosition(chain); neighbour && neighbour->IsDiscovered())
            GiveBackIfLost(neighbour->PrefabName);
}
