#pragma once
#include "purchases/market/MarketDraws.h"

// What a slot of the market sells now, for how much, and how many are left.
class MarketProduct {
public:
    const MarketDefinition* slot = nullptr;
    std::string Weight_Uid;                      // a thing, or money
    const MatchObjectDefinition* kind = nullptr; // none: it is money
    PrefabItem Price;                            // none: it is free
    int Capacity = 0;
    int Amount = 0;

    MarketProduct() = default;
    MarketProduct(const MarketDefinition& slot, MarketDraws& draws);
    // False for a slot that found nothing to sell.
    explicit operator bool() const { return slot && !Weight_Uid.empty(); }

    TabType Tab() const { return slot->Tab; }
    bool IsForFilm() const { return Price.name == "ad"; }
    bool IsSoldOut() const { return Capacity < 1 && !slot->IsPermanent; }
    bool IsLocked() const; // the player's level is too low
    bool IsFree() const { return !Price && !IsLocked(); }
    bool IsOnSale() const { return !IsSoldOut() && !IsLocked(); }

    // Slots are saved by their numbers.
    template <class Archive> void Fields(Archive& archive) {
        const int version = archive.Version(2);
        std::string id = slot ? std::to_string(slot->Id) : unknownSlot;
        archive(id, Weight_Uid, Capacity);
        if (version > 1) archive(Amount);
        if constexpr (Archive::Reads) Restore(id);
    }
    // What is the season's own is that of another one now.
    void MeetSeason();

private:
    void Settle();
    void Restore(const std::string& id);
    std::string unknownSlot; // or it sells what no sheet knows today: it stays as it was saved
};
