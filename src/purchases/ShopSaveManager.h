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

    // What was bought once and for all, as long as the game runs.
    void HardCoinPurchaseMade(const PremiumCurrencyPackDefinition& pack) { HardCoinIDsPurchased.insert(pack.SaveID); }

    // ---- Nothing uses these yet
    bool HardCoinEverPurchased(const PremiumCurrencyPackDefinition& pack) const {
        return HardCoinIDsPurchased.contains(pack.SaveID);
    }
    std::int64_t GetBuyTime(const std::string& saveID) const; // in ticks; 0: never
    bool PurchaseAllPremiumLand_Home() const;
    bool PurchaseAllPremiumLand_Event() const; // in the zoo
    bool DidPlayerActivateUnlock(const std::string& id) const { return PlayerActivatedUnlocks.contains(id); }
    void NewUnlockActivated(const std::string& id); // a second time is an error
    void EventTimedOfferPurchased(const std::string& id) { EventTimedOffersPurchased.insert(id); }
    bool DidPurchaseEventTimedOffer(const std::string& id) const { return EventTimedOffersPurchased.contains(id); }
    void PurchasedTimedBundleChest(const std::string& id) { PurchasedTimedBundleChests.insert(id); }
    bool HasPurchasedTimedBundleChest(const std::string& id) const { return PurchasedTimedBundleChests.contains(id); }
    void PurchasedProgressionDupe(const std::string& id) { PurchasedProgressionDupes.insert(id); }
    bool HasPurchasedProgressionDupe(const std::string& id) const { return PurchasedProgressionDupes.contains(id); }
    void RemovePurchasedProgressionDupe(const std::string& id) { PurchasedProgressionDupes.erase(id); }
    // For testers.
    void Debug_ResetOneTimePurchases() { HardCoinIDsPurchased.clear(); }
    void Debug_ResetShopUnlocks() { PlayerActivatedUnlocks.clear(); }

private:
    void Save() const;
    void Load();
    std::set<std::string> lands;
    std::map<std::string, DateTime> lastBuyDataTimeDict;
    std::set<std::string> HardCoinIDsPurchased, PlayerActivatedUnlocks, EventTimedOffersPurchased,
        PurchasedTimedBundleChests, PurchasedProgressionDupes;
};
