/*
 * Lists the premium currency packs as cards, each with its icon, name, contents and a button that
 * starts the purchase, above one line of purchase totals. Space is shared out by cutting strips
 * off a rectangle, so the order of the Cut calls is the layout, and whatever comes last gets the
 * remainder.
 */
#include "devtools/Pages.h"
#include "foundation/Terms.h"
#include "purchases/Billing.h"
#include "purchases/InnerMetrics.h"
#include "purchases/StorePrices.h"
#include "ui/DevPages.h"
#include "ui/Parts.h"

namespace {
using Align = TextStyle::Align;

std::string Bought() {
    const InnerMetrics& metrics = InnerMetrics::Instance();
    const auto& orders = OrderBook::Instance().Orders();
    // An order counts as open while its consumeDate still equals a default DateTime.
    const auto open = std::ranges::count(orders, DateTime(), [](const auto& one) { return one.second.consumeDate; });
    return Text::Of(metrics.NumPurchasesMade) + " bought for $" +
           Text::TruncateFloatString(Text::Of(metrics.TotalPurchasePrice), 2) + ", " + Text::Of(orders.size()) +
           " orders in the book, " + Text::Of(open) + " of them not closed";
}
} // namespace

void BuildStorePage(Panel& container, Rect room) {
    container.Add<Reading>("bought", room.CutBottom(44, 10), Bought).caption.style =
        Skin::Dark(Skin::Note, Align::Left);
    Grid& grid = DevPages::AddList(container, room, 96);
    for (const auto* pack : Table<PremiumCurrencyPackDefinition>::All()) {
        Pane& row = grid.Add<Pane>(pack->SaveID, grid.cell, Skin::Style(Look::Card));
        Rect inside = row.Area().Moved(0, 3).Inside(20, 12);
        row.Add<Sprite>("icon", inside.CutLeft(64, 16), pack->IconName());
        // Show returns the button it has filled in, so the tap can be set on it in the same
        // statement.
        StorePrices::Show(row.Add<PushButton>("btn_Pay", inside.CutRight(200, 16), Look::Leaf, ""), *pack).onClick =
            [pack] { Billing::TryMakePurchase(*pack); };
        std::string holds = pack->NumberOfGems > 0 ? " <sprite name=icon_Crystals>" + Text::Of(pack->NumberOfGems) : "";
        for (const BundleItem& item : pack->BundleItems)
            holds +=
                " <sprite name=" + UIUtils::GetCurrencyOrPrefabIconName(item.PrefabName) + ">" + Text::Of(item.Num);
        // Cut after the button, so the contents stand to its left and the name keeps the rest of
        // the card.
        row.Add<Label>("holds", inside.CutRight(460, 16)).caption = {holds, Skin::Dark(Skin::Note, Align::Right)};
        row.Add<Label>("name", inside).caption = {Say(pack->Name), Skin::Dark(Skin::Body, Align::Left)};
    }
    grid.Reposition();
}
