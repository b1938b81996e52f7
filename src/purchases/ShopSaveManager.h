#pragma once
#include "definitions/Catalogue.h"
#include "foundation/DateTime.h"
#include <map>

// What the player has bought for money, as far as the game asks about it later: land, and when he bought a pack last.
class ShopSaveManager : public Singleton<ShopSaveManager> {
public:
    static void Install();

    void PurchaseNow(const PremiumCurrencyPackDefinition& pack);
    bool IsBuyToday(const std::string& saveID) const;

    // Land below the fog, by the name of its pack.
    bool IsBought(const std::string& land) const { return lands.contains(land); }
    void BuyLand(const std::string& land) { lands.insert(land); }

private:
    void Save() const;
    void Load();
    std::set<std::string> lands;
    std::map<std::string, DateTime> lastBuyDataTimeDict;
};
