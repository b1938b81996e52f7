#pragma once
#include "foundation/DateTime.h"

// Gems for a film, on the main screen: as often in a day as the server says, and not one right after the other.
class GemFilm : public Singleton<GemFilm> {
public:
    static void Install();
    static bool CanWatchAD_Premium();
    static void WatchPremium();

private:
    friend class LotteryManager; // saves it, and begins each day anew
    std::int32_t today = 0;
    DateTime last;
};
