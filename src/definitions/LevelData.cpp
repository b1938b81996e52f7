/*
 * Reads the rows that describe the areas, and derives from an area's id what kind it is and which
 * energy is spent there. The functions in Globals work on the id alone and need no row. They build
 * on each other: the id gives the scene type, that gives the currency, and its amount decides
 * whether the player can act.
 */
#include "definitions/LevelData.h"
#include "definitions/Currencies.h"
#include "engine/Files.h"

void LevelData::Read(const SheetRow& cell) {
    cell("Level ID", LevelID);
    // The area's map and what is saved of it are called so.
    if (!LevelID.starts_with("Level_") || !Files::IsPlainName(LevelID))
        throw BadRow(LevelID + " can't be an area's id");
    cell("Ver", MapVersion);
    cell("Is a Home Area", IsAHomeArea);
    cell("Test?", IsTest);
    cell("Starts Visible", StartsVisible);
    cell("Level Loot Prefix", LevelLootPrefix);
    cell("Event Type", EventType);
    cell("Wind Loot", wind.loot);
    cell("Wind Loot Speed Range", wind.speed);
    cell("Wind Loot Spawn Delay Range Seconds", wind.betweenThings);
    cell("Wind Loot Count per Wave Range", wind.perWave);
    cell("Wind Loot Wave Delay Range Seconds", wind.betweenWaves);
    // Without all three columns StartCameraVars stays empty, and the zoom for 4x3 isn't read
    // either.
    if (!cell.Has("Start X") || !cell.Has("Start Y") || !cell.Has("Zoom 16x9")) return;
    StartView& start = StartCameraVars.emplace();
    cell("Start X", start.centre.x);
    cell("Start Y", start.centre.y);
    cell("Zoom 16x9", start.zoom);
    cell("Zoom 4x3", StartZoom4x3Override);
}

SceneType Globals::GetSceneTypeByLevelID(std::string_view levelID) {
    const std::string id = Text::Lower(levelID);
    if (id == "level_home") return SceneType::Main;
    if (id == "level_zoo") return SceneType::Zoo;
    // Has to be asked before the shorter "level_event_", which these ids begin with as well.
    if (id.starts_with("level_event_npc_")) return SceneType::Event_Npc;
    return id.starts_with("level_event_") ? SceneType::Event_Weekend : SceneType::None;
}
std::optional<CurrencyID> Globals::EnergyOf(std::string_view levelID) {
    switch (GetSceneTypeByLevelID(levelID)) {
    case SceneType::Main:
        return CurrencyID::Energy;
    case SceneType::Event_Weekend:
        return CurrencyID::EventEnergy;
    case SceneType::Event_Npc:
        return CurrencyID::NpcEventEnergy;
    default:
        return {};
    }
}
bool Globals::IsEnergyCanUsed(std::string_view levelID) {
    constexpr int Enough = 5;
    const auto energy = EnergyOf(levelID);
    if (!energy) return false;
    // The energy is updated first, so that the amount compared below isn't an outdated one. With 5
    // the answer is yes, with 4 no.
    Currencies::UpdateEnergyFromAppointment(*energy);
    return Currencies::GetCurrencyAmount(*energy) >= Enough;
}
