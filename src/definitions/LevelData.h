#pragma once
#include "definitions/Table.h"
#include "engine/Space.h"

enum class EventTypeID : std::int32_t { NONE, Type1_ResourceCollection, Type2_ScorePuzzle, Type_NpcEvnet };

// One area of the game: a row of the sheet "Levels".
struct LevelData {
    static constexpr SheetInfo Sheet{.name = "Levels", .repeated = SheetInfo::Repeated::Replaces};
    const std::string& Key() const { return LevelID; }
    void Read(const SheetRow& cell);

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

    bool IsEventLevel() const { return EventType == EventTypeID::Type1_ResourceCollection; }
    bool IsEventLevel_Type1_ResourceCollection() const { return IsEventLevel(); }
    bool IsEventLevel_Type2_ScorePuzzle() const { return EventType == EventTypeID::Type2_ScorePuzzle; }
    bool IsNpcEventLevel() const { return EventType == EventTypeID::Type_NpcEvnet; }
    bool IsZoo() const { return LevelID.starts_with("Level_Zoo"); }
    bool IsALevel() const { return !IsAHomeArea; }
};
