#pragma once
#include "definitions/Rewards.h"
#include "foundation/DateTime.h"

struct Pack;

// A few gems for a film, on a shelf of the shop. So many a day, with a rest after each; the server says how many, how
// long and for what.
class ShopFilm {
public:
    static void Install();

    static bool HasAD(); // there is one at all
    static bool CanAD(); // and now
    static std::vector<RewardItem> GetReward_AD();
    static void SaveShopADTime(); // one was watched

private:
    static int LastWatchADTimes(); // today
    static DateTime RestsUntil();
    static DateTime BeginRest();
    static void Watch(const Rewards::From& from);
    static std::vector<Pack> OnTheShelf();
};
