#pragma once
#include "definitions/Rewards.h"
#include "definitions/Season.h"
#include "engine/Hook.h"
#include "persistence/DateText.h"
#include "purchases/market/MarketProduct.h"

// The market of the village. Every six hours it is filled up with other goods; for gems that happens at once.
class MarketManager : public Singleton<MarketManager> {
public:
    using Product = std::shared_ptr<MarketProduct>;
    using Products = std::vector<Product>;
    static constexpr int RefreshSeconds = 6 * 3600, ResetGems = 99;
    static void Install();

    // All that is sold anywhere, filled up if it is time.
    const Products& GetMarkets();
    // Something is there for free, or the goods are others since he was there last.
    bool HasGift() const;
    // Something is there for free in another area: "Main", "Zoo".
    bool HasGiftIn(std::string_view area) const;
    // On one stall, in the area that the player is in. Coins are sold everywhere to him who lacks them.
    Products OnTab(TabType tab, bool isEverywhere = false);
    // He can buy one of these things there now.
    bool Sells(const std::function<bool(const std::string& thing)>& wanted);
    DateTime GetMarketRefreshTime() const { return next; }
    void Refresh();
    void RefreshTab(TabType tab);

    // Takes the price, hands over what was bought and saves both. What finds no room is owed, and comes by balloon.
    // False: nothing was taken; he lacks something, and was told, or it is gone. A film is watched first.
    bool Buy(const Product& product, const Rewards::From& from);
    // A button leads him to what is free. Who taps it twice doesn't buy what lies there in the market.
    void LeadToGift();
    // The zoo's lesson gives him his first crate.
    static bool IsPresent(const MarketProduct& product);
    // Other goods at once. False: he lacks the gems.
    bool ResetForGems();

    // Something was sold or given away, or the goods are others.
    inline static PerRun<Signal<>> OnChanged;
    inline static PerRun<Signal<const MarketProduct&>> OnSold;
    inline static const Hook<bool()> HasZooMarket{[] { return false; }};
    // It gives away nuts, and sells what bears them, as soon as their first tree has been reached.
    inline static const Hook<bool()> HasZooNuts{[] { return false; }};

    template <class Archive> void Fields(Archive& archive) {
        const int version = archive.Version(2);
        if (version < 1) return Log::Error("Market ReadStream error ,format :" + std::to_string(version));
        std::vector<MarketProduct> goods, packs;
        if constexpr (!Archive::Reads) Collect(goods, packs);
        SaveAsSeconds(archive, next);
        archive.Array(goods);
        if (version > 1) archive.Array(packs);
        if constexpr (Archive::Reads) Restore(goods, packs);
    }

private:
    void Collect(std::vector<MarketProduct>& goods, std::vector<MarketProduct>& packs) const;
    void Restore(const std::vector<MarketProduct>& goods, const std::vector<MarketProduct>& packs);
    void Fill(std::optional<TabType> tab);
    void MeetSeason();
    void MeetEvent(TabType tab, const std::string& family);
    void Deliver(const Product& product, const PrefabItem& price, const Rewards::From& from);
    Products products;
    std::vector<MarketProduct> unknownGoods, unknownPacks; // of slots that no sheet has today, until it is filled up
    DateTime next;
    bool isFilled = false;                   // in this run, perhaps with nothing
    std::map<TabType, std::string> families; // of the events whose goods are sold
    Season season = Season::NONE;            // whose seeds are sold
    Product lastSold;
    double lastSale = -1; // by the run's clock
    bool wasGift = false;
    double sellsAgain = 0; // after he was led to a gift
};
