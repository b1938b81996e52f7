#pragma once
#include "engine/Registry.h"
#include "purchases/OfferPanel.h"

// The shop: above what changes, below the gems on their shelf.
class UIPanel_NewShop : public OfferPanel {
public:
    // Whoever has something to sell or to give here enters what it is just now; the lowest rank stands first:
    //     UIPanel_NewShop::AddShelf("month card", {.rank = 20, .packs = OnTheShelf});
    struct Shelf {
        int rank = 100;
        std::function<std::vector<Pack>()> packs;
    };
    static void AddShelf(std::string name, Shelf shelf) { shelves.Enter(std::move(name), std::move(shelf)); }
    static void Install();

    struct Data {
        std::vector<Pack> baskets; // passes, films, the monthly basket, shelves of the season
        std::vector<PremiumCurrencyPackDefinition> gems;
    } data;
    void InitPanel() override;
    void OnOpened() override;
    void OnRefresh() override { list->SetCount(data.baskets.size()); }

private:
    void AddRoof(Rect roof);
    void AddBaskets(Rect room);
    void AddGems(Rect shelf);
    inline static const Registry<Shelf> shelves{"shelves of the shop"};
    static Data Now();
    Ref<LongList<PackCard>> list;
};
