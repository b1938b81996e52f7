#include "definitions/LevelData.h"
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
    if (!cell.Has("Start X") || !cell.Has("Start Y") || !cell.Has("Zoom 16x9")) return;
    StartView& start = StartCameraVars.emplace();
    cell("Start X", start.centre.x);
    cell("Start Y", start.centre.y);
    cell("Zoom 16x9", start.zoom);
    cell("Zoom 4x3", StartZoom4x3Override);
}
