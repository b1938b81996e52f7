#include "definitions/LevelData.h"

void LevelData::Read(const SheetRow& cell) {
    cell("Level ID", LevelID);
    cell("Ver", MapVersion);
    cell("Is a Home Area", IsAHomeArea);
    cell("Test?", IsTest);
    cell("Starts Visible", StartsVisible);
    cell("Level Loot Prefix", LevelLootPrefix);
    cell("Event Type", EventType);
    if (!cell.Has("Start X") || !cell.Has("Start Y") || !cell.Has("Zoom 16x9")) return;
    StartView& start = StartCameraVars.emplace();
    cell("Start X", start.centre.x);
    cell("Start Y", start.centre.y);
    cell("Zoom 16x9", start.zoom);
    cell("Zoom 4x3", StartZoom4x3Override);
}
