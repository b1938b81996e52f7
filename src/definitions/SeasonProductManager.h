#pragma once
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Weighted.h"

// Crops and the season: from level 13 on, what drops in the home garden is what the season's orders need.
class SeasonProductManager {
public:
    using Chain = MatchObjectDefinition::List;

    static constexpr int FirstLevel = 13;
    static bool CanUseSeasonOrder();
    // The same, and it is the home garden that is played.
    static bool RulesHere();
    static bool IsCurSeasonProduct(const MatchObjectDefinition& definition);
    // What grows in the season in place of a young crop. Its chain stays the same for the season. Any other thing is
    // its own.
    static std::string FindCurSeasonChangePrefabName(const std::string& prefabName);
    // The chains of crops that belong to the season, and what each begins with. None away from home.
    static std::vector<Chain> GetAllCurSeasonProducts();
    static Chain GetAllCurSeasonProductFirstLevel();
    // Ripe ones that the player knows, as likely as each other.
    static WeightDefinitionList GetCurSeasonFruits();
};
