/*
 * Sells packs one after another and adds a free treat to those that have one. Now turns packs and
 * records into two rows, baskets to buy and treats to collect; a ready treat leads back to
 * Collect, which marks the record. After the end of the sale the baskets not yet bought are
 * locked, but treats that were earned can still be collected.
 */
#include "purchases/sales/HalloweenEvent.h"
#include "definitions/EconTypes.h"
#include "definitions/Rewards.h"
#include "foundation/Terms.h"
#include "persistence/CommitTogether.h"
#include "persistence/Player.h"
#include "ui/Toast.h"

int HalloweenEvent::Limit() const {
    // The test for empty has to come first, as back needs a pack. The last pack's level opens the
    // sale.
    if (Packs().empty() || PlayerLevel() < Packs().back().level) return 0;
    return int(std::ranges::count_if(Packs(), [](auto& pack) { return pack.limit > 0; }));
}
int HalloweenEvent::Bought() const {
    // Counts packs, not payments: one paid three times is still 1.
    return int(std::ranges::count_if(Packs(), [this](auto& pack) { return RecordOf(pack).payTimes > 0; }));
}
bool HalloweenEvent::CanCollect(const SeasonPack& pack) const {
    const SaveData_HalloweenPayData record = RecordOf(pack);
    return record.payTimes > 0 && !record.collected && !pack.treat.empty();
}
int HalloweenEvent::Ready() const {
    return int(std::ranges::count_if(Packs(), [this](auto& pack) { return CanCollect(pack); }));
}
std::optional<DateTime> HalloweenEvent::Ends() const {
    const DateTime last = Time().end;
    // Without a value Now shows no time and makes no basket ready.
    return TimerService::UtcNow() < last ? std::optional(last) : std::nullopt;
}

// ---- What is bought, and what comes with it

bool HalloweenEvent::Deliver(PaidPack& pack) {
    if (!pack.GiveAndThank()) return false;
    Toast::ShowScreenTipFlyTip(Say("window.halloweensale.tip2"));
    return true;
}
void HalloweenEvent::Collect(const std::string& saveID, const Rewards::From& from) {
    for (const SeasonPack& pack : Packs()) {
        // Checked again here, since the card may be older than the record: a second touch finds
        // collected set and gives nothing.
        if (pack.product.SaveID != saveID || !CanCollect(pack)) continue;
        // The mark and the goods belong to one commit, so that one isn't kept without the other.
        CommitTogether([&] {
            records[saveID].collected = true;
            Rewards::Grant(pack.treat, EnumEconEarnType::COLLECT, from);
            return true;
        });
        Refresh();
    }
}

// ---- The stall

UIPanel_HalloweenEvent::Data HalloweenEvent::Now() const {
    using enum Pack::State;
    UIPanel_HalloweenEvent::Data data{
        .offer = {.title = Say("window.halloweensale.title"), .hero = "NPC_L_Dialog", .scenery = row.scenery}};
    if (Ends()) data.offer.time = Time();
    const auto refuse = [](const char* term) {
        return [term] { Toast::ShowScreenTipFlyTip(Say(term), InfoTextColorID::Red); };
    };
    bool isNext = Ends().has_value(); // the first one that he hasn't bought
    for (const SeasonPack& pack : Packs()) {
        const SaveData_HalloweenPayData record = RecordOf(pack);
        const bool isBought = record.payTimes > 0;
        Pack& basket = data.baskets.emplace_back();
        basket = {.state = isBought                   ? Taken
                           : isNext && pack.limit > 0 ? Ready
                                                      : Locked,
                  .taken = Say("window.settings.bought"),
                  .worth = ValueStar::Times(pack.discount),
                  .product = pack.product};
        if (basket.state == Locked) basket.take = refuse("window.halloweensale.tip1");
        // Stays true through the bought ones and falls at the first that isn't: bought, not, not
        // gives Taken, Ready, Locked. An unbought one with limit 0 is locked and stops the row
        // there too.
        isNext &= isBought;

        Pack& treat = data.treats.emplace_back();
        const Pack::State earned = isBought ? Ready : Locked;
        treat = {.rewards = pack.treat,
                 .state = record.collected ? Taken : earned,
                 .taken = Say("window.market.item.claimed"),
                 .button = Say("common.button.free"),
                 .take = refuse("window.halloweensale.tip3")};
        // Catches the SaveID and not the pack, so the touch looks up pack and record as they are
        // then.
        if (treat.state == Ready)
            treat.takeFrom = [saveID = pack.product.SaveID](const Rewards::From& from) {
                Instance().Collect(saveID, from);
            };
    }
    return data;
}
void UIPanel_HalloweenEvent::OnRefresh() {
    Rect rest = room;
    // CutBottom shrinks rest, so the treats get 40 percent of the height and the baskets what is
    // left.
    const Rect below = rest.CutBottom(rest.Height() * 0.4f, Skin::Cards);
    ShowPacks(rest, data.baskets, "basket_");
    ShowPacks(below, data.treats, "treat_");
    int next = 0;
    for (const Rect& treat : below.Columns(int(data.treats.size()), Skin::Cards)) {
        // Half a gap above the treat's top edge, so the plus sits between the two rows.
        const Rect at({treat.centre.x, treat.Top() + Skin::Cards / 2}, {44, Tag::Height});
        Tag& plus = Container().GetOrAdd<Tag>("plus_" + Text::Of(++next), at);
        plus.Set("+", Look::Leaf);
        plus.GetObject().SetScale(1.4f);
    }
}
