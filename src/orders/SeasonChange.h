#pragma once
#include "definitions/Season.h"
#include "engine/Run.h"

// Once the player is far enough, his garden follows the seasons. At his first visit in a new one he is told what grows
// now, and gets a sack of seeds to begin with.
class SeasonChange : public Singleton<SeasonChange> {
public:
    DateTime lastOrderTipTime; // saved with the orders
    static bool CanShowSeasonOrderTips();
    static void ShowSeasonChange();
    static std::string NameOf(Season season);  // "autumn", in a sentence
    static std::string TitleOf(Season season); // "Autumn in Hollowby", by itself
    static void Install();
};
