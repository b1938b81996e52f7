/*
 * Turns the season's packs and their payment records into counts for the sale and cards for its
 * panel. LimitOf is shared by Limit, Bought and Now, so the three agree on when a pack is used up.
 * The panel itself adds a sparkle over the tree when it opens.
 */
#include "purchases/sales/ChristmasEvent.h"
#include "foundation/Terms.h"
#include "motion/Sparkle.h"
#include "persistence/Player.h"
#include "purchases/StorePrices.h"

namespace {
// Whatever the server says, one can be bought.
int LimitOf(const SeasonPack& pack) {
    return std::max(1, pack.limit);
}
} // namespace

void UIPanel_ChristmasEvent::OnOpened() {
    if (const Ref<Object> tree = Container().GetObject().Find("BG")) Sparkle::Over(*tree->Get<Panel>());
}

int ChristmasEvent::Limit() const {
    int limit = 0;
    bool isOpen = false;
    // One pack within the player's level opens the sale, and then all packs count: limits 0, 1 and
    // 3 give 1 + 1 + 3 = 5.
    for (const SeasonPack& pack : Packs()) {
        limit += LimitOf(pack);
        isOpen |= pack.level <= PlayerLevel();
    }
    return isOpen ? limit : 0;
}
int ChristmasEvent::Bought() const {
    int bought = 0;
    // Capped, so that a pack paid more often than its limit can't fill the place of another.
    for (const SeasonPack& pack : Packs()) bought += std::min(RecordOf(pack).payTimes, LimitOf(pack));
    return bought;
}
PacksPanel::Data ChristmasEvent::Now() const {
    using enum Pack::State;
    PacksPanel::Data data{
        .offer = {
            .title = Say("window.christmassale.title"), .hero = row.picture, .scenery = row.scenery, .time = Time()}};
    for (const SeasonPack& pack : Packs())
        data.packs.push_back({.state = RecordOf(pack).payTimes < LimitOf(pack) ? Plain : Taken,
                              .taken = StorePrices::GetBillingIdPrice(pack.product),
                              .worth = ValueStar::Times(pack.discount),
                              .product = pack.product});
    // The largest one shines.
    if (!data.packs.empty() && data.packs.back().state == Plain) data.packs.back().state = Ready;
    return data;
}
