#pragma once
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Season.h"

// Which thing the state of the game means: the next chest to unlock, the neighbour who comes next, the guests of the
// event that runs. Patterns in sheets ask here. Positions count from 1. All of them answer none when there is no such
// thing.
class EUtils {
public:
    using Definition = const MatchObjectDefinition*;

    // Of the first building that the player has not finished: its chests; and the building itself.
    static Definition GetSceneNextUnlockBuildingDefinition(int position);
    static Definition GetSceneTopABCDUnlockBuildingDefinition(int position);
    // The belongings of the first neighbour whom the player never had; later on, helpers.
    static Definition GetSceneNextCollectNpcDefinition(int position);
    // Something that the player's level opens, by chance.
    static Definition GetSceneConfigLvResourceDefinition();
    static Definition GetBefitSeasonDefinition(int position, Season season = Season::NONE); // NONE: the present one

    // The neighbour who doesn't live at home yet: the first one.
    static Definition GetRecentCollectNpcDefinition();
    // Those whom the player has met at home, wherever he is now.
    static int CountMetNeighbours();
    // The neighbour whom the player knows and has not at home; else the last one there is.
    static Definition FindMaxLevelNPC();
    // The same of those who invite to their islands.
    static Definition GetRecentEventNpcDefinition();

    // The family of things that belongs to the event that runs. Empty without one.
    static std::string GetCategoriesForEvent();
    static std::string GetCategoriesForNpcEvent();
    static Definition GetBefitMarketDefinition(const std::string& templateId, int position);
    static Definition GetSeasonThing(const std::string& pattern, int position);
    static Definition GetNpcEventMarket(const std::string& templateId, int position);
    static Definition GetCreature(int position) { return ParseByIndexAndCategory(position, GetCategoriesForEvent()); }
    static Definition GetNpcEventCreature(int position) {
        return ParseByIndexAndCategory(position, GetCategoriesForNpcEvent());
    }
    static Definition ParseByIndexAndCategory(int position, const std::string& category);

    // Enters all of them as the meanings of patterns.
    static void Install();
};
