#pragma once
#include "engine/Run.h"
#include <map>

// The platform's achievements, by what the player did for them.
class ArchievementDefinition : public Singleton<ArchievementDefinition> {
public:
    using Ids = std::map<std::string, std::string>;
    Ids LevelData;  // by the player's level
    Ids MergeData;  // by the number of merges of five or more
    Ids CastleData; // by a building's name
    Ids NpcData;    // by a neighbour's name, in capitals

    // Merges of five or more so far. Saved as "merge_five_count".
    int MergeFiveCount = 0;
    static void Save();
    static void Load();

    ArchievementDefinition();
};
