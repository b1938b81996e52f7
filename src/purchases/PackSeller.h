#pragma once
#include "definitions/Catalogue.h"
#include "definitions/Rewards.h"

enum class EnumEconEarnType : std::int32_t;

// What an order brought: its own copy of the pack, with the goods as they were sold.
class PaidPack : public PremiumCurrencyPackDefinition {
public:
    // Its gems and goods go where they belong. False: it holds none, or nothing that anybody knows. They fly from the
    // button that sells it, if there still is one, and he is told what a balloon brings.
    bool Give(const std::optional<Rewards::From>& from = {});
    // The same, and the player is thanked.
    bool GiveAndThank();
    // What it was bought for is over, or his already and of no use a second time, as another device may have bought it:
    // he gets the gems of its product of the store instead, or what the shop sells for its price, and is thanked.
    bool GiveGems();
    void Double();
    std::vector<RewardItem> GoodsToGive() const;

    // Everything counts double just now. The goods are doubled already; gems are when they are given.
    bool isDouble = false;
    bool isLaidDown = false; // see PackSeller, as the next
    std::optional<EnumEconEarnType> earned;
    // What the purchase belongs to, as the seller said when the player went to the store. Empty: nobody knows.
    std::string turn;
    // From then on the order counts as delivered, also when the seller fails after it. Give() says so by itself.
    bool isHandedOut = false;

private:
    Rewards::Granted HandOut(const Rewards::From& from);
};

// Whoever sells packs for money. The road of a purchase (Billing) does the rest; see the README of this folder.
struct PackSeller {
    std::function<bool(const PremiumCurrencyPackDefinition&)> owns;
    // Hands out what was bought. False: not now. Then the order stays open at the store, and comes again.
    std::function<bool(PaidPack&)> paid;
    // What a purchase belongs to that is made now: the turn of an offer, of an event. It comes back with the order,
    // which may be late (PaidPack::turn).
    std::function<std::string(const PremiumCurrencyPackDefinition&)> turn = {};
    bool doubles = true;                         // its goods count double when everything does
    bool isLaidDown = false;                     // its things lie on free cells at once; others wait in the balloon
    std::optional<EnumEconEarnType> earned = {}; // what reports call its money; none: a purchase
    bool hasSizes = false;                       // one pack is several products of the store
    // Of packs that are made in code: as which products of the store they are sold. Without a row in the catalogue the
    // store doesn't know them, and the game doesn't start.
    std::vector<int> products = {};

    // game/Boot.cpp names them all, in the order in which they are asked whose a pack is.
    static void Add(std::string name, PackSeller seller);
    // None: the pack is what it holds, and nobody needs to hear of it.
    static const PackSeller* Of(const PremiumCurrencyPackDefinition& pack);
    static const PackSeller* Find(std::string_view name);
    // Once the catalogue is there.
    static void CheckProducts();

    // For .owns: packs are known by their SaveID, or by how it begins.
    struct Named {
        std::string saveID;
        bool isWhole = false;
        bool operator()(const PremiumCurrencyPackDefinition& pack) const {
            return isWhole ? pack.SaveID == saveID : pack.SaveID.starts_with(saveID);
        }
    };
    static Named Is(std::string saveID) { return {std::move(saveID), true}; }
    static Named Begins(std::string with) { return {std::move(with)}; }
};
