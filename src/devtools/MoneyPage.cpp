/*
 * Builds a page with one line for each of six currencies, where its amount stands beside a button
 * that pays and one that earns, and a foot that gives a thing and lists what is owed. Payments go
 * through PrefabItem::Charge and gifts through Rewards::Grant, both marked DEBUG. No tap writes a
 * text here: the Readings hold functions, which ask for the amounts and debts when they are
 * called.
 */
#include "definitions/BringSceneRewards.h"
#include "definitions/Currencies.h"
#include "definitions/EconTypes.h"
#include "definitions/Price.h"
#include "definitions/Rewards.h"
#include "devtools/Pages.h"
#include "foundation/EnumNames.h"
#include "ui/DevPages.h"
#include "ui/Parts.h"

namespace {
using Align = TextStyle::Align;

std::string Amount(CurrencyID id) {
    std::string text = Text::Of(Currencies::GetCurrencyAmount(id)) + " / " + Text::Of(Currencies::GetCurrencyCaps(id));
    // A time that has already passed reads as 0 s, not as a negative number. A full currency shows
    // no wait, even if a time is set.
    const auto& next = Currencies::NextEnergyTime(id);
    if (next && !Currencies::IsFull(id)) text += ", next in " + Text::Of(std::max(0, next->SecondsLeft())) + " s";
    return text;
}
std::string Owed() {
    std::string text;
    for (const RewardTargetType area :
         {RewardTargetType::Garden, RewardTargetType::Level, RewardTargetType::Zoo, RewardTargetType::NpcEvent})
        for (const BundleItem& item : BringSceneRewards::Instance().GetRewardsByTarget(area))
            text += " <sprite name=" + item.PrefabName + ">×" + Text::Of(item.Num) + " " +
                    std::string(EnumNames<RewardTargetType>::Of(area));
    return text.empty() ? "Nothing is owed" : "Owed:" + text;
}

void AddCurrency(Widget& in, Rect place, const char* name) {
    const CurrencyID id = UIHelper::GetCurrencyIDByString(name);
    // Each cut takes its part off place, so the order makes the line: picture at the left, Pay at
    // the far right, Earn beside it, and the amount in what remains.
    in.Add<Sprite>("icon", place.CutLeft(64, Skin::Cards), std::string(UIHelper::GetPrefabNameByCurrencyID(id)));
    // The name is kept as a bare pointer and must outlive the button. The literals in
    // BuildMoneyPage do.
    in.Add<PushButton>("btn_Pay", place.CutRight(220, Skin::Cards), Look::Sun, "Pay 50").onClick = [name] {
        // What the player is told then lies behind this page.
        if (!PrefabItem(name, 50).Charge(EnumEconSpendType::DEBUG)) DevPages::Toggle();
    };
    in.Add<PushButton>("btn_Earn", place.CutRight(220, Skin::Cards), Look::Leaf, "Earn 20").onClick = [name] {
        Rewards::Grant({{name, 20}}, EnumEconEarnType::DEBUG);
    };
    in.Add<Reading>("amount", place, [id] { return Amount(id); }).caption.style = Skin::Dark(Skin::Value, Align::Left);
}
} // namespace

void BuildMoneyPage(Panel& container, Rect room) {
    constexpr const char* names[] = {"Coins", "Crystals", "Energy", "MagicWand", "EventEnergy", "NpcEventEnergy"};
    // The foot comes off first, so the rows share what is left above it.
    Rect foot = room.CutBottom(84, Skin::Cards);
    const std::vector<Rect> places = room.Rows(int(std::size(names)), Skin::Cards);
    for (std::size_t i = 0; i < places.size(); ++i) {
        Widget& row = container.Add(names[i], places[i]);
        AddCurrency(row, row.Area(), names[i]);
    }
    container.Add<PushButton>("btn_Give", foot.CutRight(460, Skin::Cards), Look::Leaf, "Give <sprite name=PR_C1>×5")
        .onClick = [] { Rewards::Grant({{"PR_C1", 5}}, EnumEconEarnType::DEBUG); };
    container.Add<Reading>("owed", foot, Owed).caption.style = Skin::Dark(Skin::Note, Align::Left);
}
