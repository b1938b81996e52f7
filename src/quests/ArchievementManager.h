#pragma once

// Tells the platform of its achievements: a castle or a neighbour that the player has, a level, so many merges of five.
// The platform keeps them, so telling one again does no harm.
class ArchievementManager {
public:
    static void Install();
    static void CheckAllAchievementUpload();
};
