/*
 * Ties a season sale to its panel at compile time: the class hands itself to SeasonSale as a
 * template argument, with constants for its names and methods for its counts and cards. Nothing in
 * the sale is marked override, so a renamed member isn't caught at its declaration.
 */
#pragma once
#include "purchases/PacksPanel.h"
#include "purchases/sales/SeasonSale.h"

class UIPanel_ChristmasEvent : public PacksPanel {
public:
    void OnOpened() override; // the tree begins to glitter
};

// Parcels under the tree.
class ChristmasEvent : public SeasonSale<ChristmasEvent> {
public:
    static constexpr Row row{.seller = "christmas",
                             .key = "sk_christmas",
                             .pack = "Christmas_Event_Pack_",
                             .button = "_event_ChristmasGO",
                             .picture = "icon_TreeSale",
                             .scenery = Scenery::Snow,
                             .staysOpen = true};
    static constexpr SeasonPacks::Sale sale{
        .document = "christmas_pack", .records = "sk_christmas_pay", .end = "sk_christmas_end", .drawsItems = true};
    using Panel = UIPanel_ChristmasEvent;

    int Limit() const;
    int Bought() const;
    PacksPanel::Data Now() const;
    bool Deliver(PaidPack& pack) { return pack.GiveAndThank(); }
};
