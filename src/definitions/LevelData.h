#pragma once
#include "engine/Pch.h"

enum class EventTypeID : std::int32_t { NONE, Type1_ResourceCollection, Type2_ScorePuzzle, Type_NpcEvnet };

// One area of the game: a row of the sheet "Levels".
struct LevelData {
    std::string LevelID;
    int MapVersion = 0;
    bool IsAHomeArea = false, IsTest = false, StartsVisible = false;
    // Before the names of the area's loot tables.
    std::string LevelLootPrefix;
    EventTypeID EventType = EventTypeID::NONE;
    // What a first visit shows. Only a row with all three of them has a start.
    struct StartView {
        WorldPoint centre;
        float zoom = 0;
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
