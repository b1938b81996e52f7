#pragma once
#include "definitions/RewardItem.h"
#include "definitions/Table.h"

// A pack that is sold for money: what it costs, and what it gives. Those of the shop stand in the sheet; offers and
// events make their own, with their SaveID, the number of a product of the store, a price and the goods. The SaveID
// says who sells it, see PackSeller.
struct PremiumCurrencyPackDefinition {
    std::string SaveID;
    std::string OrvelID; // the product of the store: "12"
    float Cost = 0;      // in US dollars
    int NumberOfGems = 0;
    std::vector<BundleItem> BundleItems;

    std::string Name; // its term
    std::string IconPrefab, DebugAnalyticsStoreItemName, SizzleTextLocKey, ValueStampText;
    std::string AppleProductID, GooglePlayProductID;
    int SubscriptionDays = 0;
    bool LimitToOne = false; // and so once a day
    bool IsCurrencyPack = false;
    std::vector<std::string> Tags;

    int PayID() const;
    // Costs what the sheet says of its product of the store, if it knows that.
    void TakeCost();
    // All that it gives: its gems, and its goods.
    std::vector<RewardItem> Goods() const;
    // Its own, or one by the number of its gems.
    std::string IconName() const;
    // Until the store says what it costs in the player's money: "$4.99", or "???" where that says nothing.
    std::string LocalizedCost() const;

    // None for an unknown one.
    static const PremiumCurrencyPackDefinition* GetPackBySaveID(const std::string& saveID);
    // Several may be the same product; the one that came first.
    static const PremiumCurrencyPackDefinition* GetPackByPayID(int payID);
    // Of an offer that found its goods by chance, or in a document, and keeps them for the run. None: there is one of
    // that name already.
    static const PremiumCurrencyPackDefinition* Register(PremiumCurrencyPackDefinition pack);
    // The same, in the place of the one that came by that name before: the server describes it anew.
    static const PremiumCurrencyPackDefinition* Renew(PremiumCurrencyPackDefinition pack);

    // By the name of its product in the store of either kind of device.
    static const PremiumCurrencyPackDefinition* GetPackByGooglePlayID(const std::string& product) {
        return GetPackBy(&PremiumCurrencyPackDefinition::GooglePlayProductID, product);
    }

    static constexpr SheetInfo Sheet{
        .name = "Catalog_Gems", .repeatedText = "LoadDefinitions DefinitionMap two definition equal SaveID!saveID: ["};
    const std::string& Key() const { return SaveID; }
    void Read(const SheetRow& cell);

    // ---- Nothing uses these yet
    static const PremiumCurrencyPackDefinition* GetPackByAppleID(const std::string& product) {
        return GetPackBy(&PremiumCurrencyPackDefinition::AppleProductID, product);
    }
    static std::vector<const PremiumCurrencyPackDefinition*> GetPackByPayIDList(int payID);

private:
    static const PremiumCurrencyPackDefinition* GetPackBy(std::string PremiumCurrencyPackDefinition::* name,
                                                          const std::string& product);
};
