#pragma once
#include "definitions/CurrencyID.h"
#include "definitions/Table.h"
#include "foundation/Game.h"

// The kinds of areas that the player can travel to.
enum class SceneType : std::int32_t { None, Main, Event_Weekend, Zoo, Event_Npc };

// One area of the game: a row of the sheet "Levels".
struct LevelData {
    static constexpr SheetInfo Sheet{.name = "Levels", .repeated = SheetInfo::Repeated::Replaces};
    const std::string& Key() const { return LevelID; }
    void Read(const SheetRow& cell);
    // Of the area that is shown, or none.
    static const LevelData* Current() { return Table<LevelData>::Find(Game::CurrentLevelID()); }

    std::string LevelID;
    int MapVersion = 0;
    bool IsAHomeArea = false, IsTest = false, StartsVisible = false;
    // Stands before the names of the area's loot tables.
    std::string LevelLootPrefix;
    EventTypeID EventType = EventTypeID::NONE;
    // What a first visit shows. Only a row with all three of them has a start.
    struct StartView {
        WorldPoint centre;
        float zoom;
    };
    std::optional<StartView> StartCameraVars;
    float StartZoom4x3Override = 0;
    // What drifts over it, in waves: the table that it is drawn from, and how many seconds lie between.
    struct Wind {
        std::string loot;
        RangeF speed, betweenThings, betweenWaves;
        RangeI perWave;
    } wind;

    bool IsEventLevel() const { return EventType == EventTypeID::Type1_ResourceCollection; }
    bool IsEventLevel_Type2_ScorePuzzle() const { return EventType == EventTypeID::Type2_ScorePuzzle; }
    bool IsNpcEventLevel() const { return EventType == EventTypeID::Type_NpcEvnet; }
};

namespace Globals {
// By its id, however that is written.
SceneType GetSceneTypeByLevelID(std::string_view levelID);
// What is worked with there; none in the zoo.
std::optional<CurrencyID> EnergyOf(std::string_view levelID);
// Whether there is enough of it now to do anything there.
bool IsEnergyCanUsed(std::string_view levelID);
} // namespace Globals
