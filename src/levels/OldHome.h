#pragma once
#include "persistence/LevelRecord.h"

// The home garden as early versions of the game saved it: other streams, under keys of their own, and on a map of fewer
// rows. What lies there is read, never written.
class OldHome {
public:
    // Makes a record of today's form, if there is an old one. False when that can't be read whole.
    static bool CheckOldHomeDataConvert(const std::string& level);
    // Land was added below: everything keeps its place on the land that was there.
    static void MigrateCampForPremiumLand(SaveData_Level& saved, int mapHeight);
};
