/*
 * Shows which goods an order still lacks and lets the player buy them for crystals or go to the
 * market instead. The counts come from the warehouse and the ripening times from the beds, and
 * both sources also choose the text above the row. Paying goes through the order page, and when
 * that succeeds the board, if it is open, plays its effect. Without a page or its definition the
 * panel stays empty.
 */
#include "orders/UIPanel_Orders_TipPanel.h"
#include "board/DrawnObject.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/OrderDefinition.h"
#include "foundation/Terms.h"
#include "objects/Plant.h"
#include "orders/OrderWarehourse.h"
#include "orders/UIPanel_Orders.h"
#include "purchases/market/UIPanel_Market.h"
#include "ui/Templates.h"
#include "ui/UIManager.h"

namespace {
// When the next harvest of these goods is ripe; none if no bed bears them.
DateTime NextHarvest(const std::string& goods) {
    DateTime next;
    for (const Ref<Plant>& bed : DrawnObject::GetAllParts<Plant>()) {
        // The goods are compared with the last link of the plant's chain, so a young plant counts
        // for the crop it ends in.
        const auto* crop = DiscoveryChain::GetLastPosition(bed->Thing().OriginalDefinition()->EnglishChainName());
        if (!bed->Thing().OnLivingLand() || !bed->job.Running() || !crop || crop->PrefabName != goods) continue;
        // A default DateTime means that no bed was found yet. Beds ending at 10:00 and 9:30 give
        // 9:30.
        if (next == DateTime() || bed->job.End() < next) next = bed->job.End();
    }
    return next;
}
} // namespace

void UIPanel_Orders_TipPanel::InitPanel() {
    const OrderDefinition* order = data.page ? data.page->GetOrderDefinition() : nullptr;
    if (!order) return;
    std::vector<Goods> missing;
    for (const PrefabItem& price : order->PricesList)
        if (const int count = OrderWarehourse::Missing(price); count > 0)
            missing.push_back(
                {.name = std::to_string(count), .picture = price.name, .clock = {.end = NextHarvest(price.name)}});
    const bool isGrowing =
        std::ranges::any_of(missing, [](const Goods& goods) { return goods.clock.end != DateTime(); });
    // Who has only to bring some of it in needn't pay for that.
    const bool isRipe =
        std::ranges::any_of(missing, [](const Goods& goods) { return OrderWarehourse::Ripe(goods.picture) > 0; });
    // Ripe goods win over growing ones in the text, but the extra height follows the clocks alone:
    // 230 as soon as one item has a harvest time, even under the text about collecting.
    const Rect room = AddMessage({.title = Say("screen.orders.missing"),
                                  .text = isRipe      ? Say("quest.help.CollectIngredient")
                                          : isGrowing ? Say("screen.orders.growing")
                                                      : "",
                                  .more = isGrowing ? 230.f : 190.f});
    // The list is moved away here, so whatever is asked about it has to be asked before.
    Container().Add<GoodsRow>("missing", room, std::move(missing));
    AddAnswer(
        "btn_Buy", Look::Grape,
        Say("common.button.buyFor", "<sprite name=icon_Crystals>" + std::to_string(data.page->GetLessPricesCrystal())),
        [page = data.page] {
            if (!page || !page->ToProduct(true)) return;
            constexpr float untilSeen = 0.2f; // the board is drawn anew, and this has gone
            if (const Ref<UIPanel_Orders> board = UIManager::TryGetUI<UIPanel_Orders>())
                Tweens::New(*board).Unscaled().Wait(untilSeen).Call([board = board.Get()] { board->PlayMakeEffect(); });
        });
    if (Templates::Has("UIPanel_Market"))
        AddAnswer("btn_Market", Look::Leaf, Say("Script/Gotostore"), [] {
            UIManager::CloseUIPanel("UIPanel_Orders", false);
            UIPanel_Market::Open({.tab = TabType::Supplies}); // where the seeds are
        });
}
