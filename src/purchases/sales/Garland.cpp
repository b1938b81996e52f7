/*
 * Runs a chain of gifts taken in order and draws it as a string of cards. NextPacks turns the
 * gifts from taken on into cards, whose buttons lead to Take, or after a film to Seen; sold ones
 * come back through Paid. The step itself is left to the goOn callback. GarlandPanel gets the
 * finished cards and, when taken has grown, plays the move before it draws the new ones.
 */
#include "purchases/sales/Garland.h"
#include "definitions/EconTypes.h"
#include "definitions/Rewards.h"
#include "engine/Sequence.h"
#include "foundation/Terms.h"
#include "persistence/CommitTogether.h"
#include "purchases/Billing.h"
#include "ui/AdManager.h"
#include "ui/Toast.h"

// After the last the first ones follow, which he has.
std::vector<Pack> Garland::NextPacks() const {
    constexpr int most = 6;
    const int count = int(gifts.size());
    std::vector<Pack> packs;
    // With 8 gifts and 6 taken this gives 6, 7, 0, 1, 2, 3. Without gifts the loop doesn't run, so
    // nothing is divided by 0.
    for (int i = taken; i < taken + std::min(count, most); ++i) packs.push_back(CardOf(i % count));
    return packs;
}
Pack Garland::CardOf(int gift) const {
    using enum Pack::State;
    const CyclePack& about = gifts[std::size_t(gift)];
    Pack pack{.rewards = about.rewards,
              .state = gift < taken    ? Taken
                       : gift == taken ? Ready
                                       : Locked,
              .taken = Say("TaskResult/Received")};
    if (about.type == "pay") {
        pack.product = {.SaveID = saveID + Text::Of(gift),
                        .OrvelID = Text::Of(about.payID),
                        .Cost = float(about.cost),
                        .BundleItems = about.rewards};
        pack.product.TakeCost();
    } else if (about.type == "gems" || about.type == "coins") {
        // At least 1, so a gift whose cost is 0 in the data isn't given away.
        const PrefabItem price{about.type == "gems" ? "Crystals" : "Coins", std::max(1, about.cost)};
        if (pack.state == Locked)
            pack.button = Inline({price.name, price.num}); // grey until then
        else
            pack.price = price;
        // The whole Garland is copied into the button, which may outlive this one: it can be a
        // temporary.
        pack.takeFrom = [my = *this, gift, price](const Rewards::From& from) { my.Take(gift, price, from); };
    } else {
        pack.button = Say("common.button.free");
        pack.takeFrom = [my = *this, gift](const Rewards::From& from) { my.Take(gift, {}, from); };
        if (about.type != "free") {
            pack.button = "<sprite name=icon_AD>" + pack.button;
            pack.buttonLook = Look::Sky;
            pack.takeFrom = [my = *this, gift](const Rewards::From& from) {
                AdManager::PlayAd(
                    AdManager::ADTag::CycleGift, [my, gift, from] { my.Seen(gift, from); }, {.gives = [my, gift] {
                        // Asked anew at the call: a gift that can't be taken by then gives an
                        // empty list.
                        return my.canTake(gift) ? my.gifts[std::size_t(gift)].rewards : std::vector<RewardItem>();
                    }});
            };
        }
    }
    if (pack.state == Locked) {
        // Replaces what the kind of gift has set above, so this has to come last.
        pack.takeFrom = {};
        pack.take = [] { Toast::ShowScreenTipFlyTip(Say("Obj/Name/Cyclegift/Tips"), InfoTextColorID::Red); };
    }
    return pack;
}
void Garland::Paid(const PremiumCurrencyPackDefinition& pack) const {
    if (pack.SaveID == saveID + Text::Of(taken)) goOn();
}
void Garland::Take(int gift, const PrefabItem& price, const Rewards::From& from) const {
    // A free gift just taken has moved the next one into its place; a quick second touch there
    // doesn't pay.
    if (price && Billing::IsGiftJustTaken()) return;
    // canTake comes before Charge, so a stale card costs nothing, and a failed charge gives
    // nothing. Payment, goods and step belong to one commit.
    const bool isHis = CommitTogether([&] {
        if (!canTake(gift) || (price && !price.Charge(EnumEconSpendType::INAPP_MESSAGE))) return false;
        Rewards::Grant(gifts[std::size_t(gift)].rewards, EnumEconEarnType::CycleGift, from, RewardTargetType::Garden);
        goOn();
        return true;
    });
    if (isHis && !price) Billing::GiftTaken();
    if (isHis) refresh();
}
void Garland::Seen(int gift, const Rewards::From& from) const {
    // While the turn runs Take decides, and a film for a gift already taken brings nothing. After
    // its end the goods are given without goOn, so the next turn isn't moved on.
    if (canTake(gift) || TimerService::UtcNow() < end) return Take(gift, {}, from);
    Rewards::Grant(gifts[std::size_t(gift)].rewards, EnumEconEarnType::CycleGift, from, RewardTargetType::Garden);
}

namespace {
// Up to three hang side by side. More go down and up again, so that each hangs beside the one before it.
std::vector<Rect> Places(const Rect& room, std::size_t count) {
    const std::size_t across = count > 3 ? (count + 1) / 2 : count;
    if (across == count) return room.Columns(int(std::max<std::size_t>(1, count)), Skin::Padding);
    const std::vector<Rect> rows = room.Rows(2, Skin::Padding);
    const std::vector<Rect> above = rows[0].Columns(int(across), Skin::Padding),
                            below = rows[1].Columns(int(across), Skin::Padding);
    std::vector<Rect> places;
    // The column advances with every second card, the row goes above, below, below, above: five
    // cards hang at above 0, below 0, below 1, above 1, above 2.
    for (std::size_t i = 0; i < count; ++i) places.push_back((i % 4 == 0 || i % 4 == 3 ? above : below)[i / 2]);
    return places;
}
} // namespace
void GarlandPanel::InitPanel() {
    constexpr float string = 14;
    places = Places(AddOffer(data.offer, data.packs.size() > 3 ? Vec2{1500, 880} : Wide), data.packs.size());
    for (std::size_t i = 1; i < places.size(); ++i) {
        // Neighbours share a row or a column, so one part of way is 0 and the string is 14 thick
        // there: a way of 300 to the right makes 314 by 14.
        const Vec2 from = places[i - 1].centre, way = places[i].centre - from;
        Container().Add<Box>("string", Rect{from + way * 0.5f, {std::abs(way.x) + string, std::abs(way.y) + string}},
                             Skin::Style(Look::Well));
    }
    shown = data.taken;
    isMoving = false;
}
void GarlandPanel::OnRefresh() {
    if (isMoving) return;
    // Only a growing count moves the cards; a smaller one, as when a turn begins anew, is simply
    // drawn.
    if (std::exchange(shown, data.taken) < data.taken && !data.packs.empty()) return StartAnimation();
    for (std::size_t i = 0; i < places.size(); ++i) {
        PackCard& card = Container().GetOrAdd<PackCard>("item_" + Text::Of(i + 1), places[i]);
        card.Show(i < data.packs.size());
        if (i < data.packs.size()) ShowPack(card, data.packs[i]);
    }
    // Kept for StartAnimation: by then data no longer begins with this card.
    if (!data.packs.empty()) first = data.packs.front();
}
void GarlandPanel::StartAnimation() {
    constexpr float goes = 0.5f, rest = 1, moves = 0.6f;
    const auto card = [this](std::size_t i) { return Container().GetObject().Find("item_" + Text::Of(i + 1)); };
    isMoving = Container().deaf = true;
    first.state = Pack::State::Taken;
    ShowPack(*card(0)->Get<PackCard>(), first);
    // The new one comes from below the last column.
    const Rect& last = places.back();
    PackCard& next = Container().GetOrAdd<PackCard>("item_next", last);
    next.Put(last.Moved(0, -last.Height() - Skin::Padding));
    next.Set(data.packs.back());
    next.GetObject().SetAlpha(0);
    next.Show(true);
    // It ends with these cards: the panel may be built anew meanwhile.
    Sequence& sequence = Tweens::New(Container()).Unscaled().Append(*card(0), goes, ScaleTo({}));
    // The first card shrinks within 0.5 seconds; from second 1 on the others take 0.6 to reach the
    // place before their own.
    for (std::size_t i = 1; i < places.size(); ++i)
        sequence.Insert(rest, *card(i), moves, MoveTo(Vec3(places[i - 1].centre)), InOutQuad);
    sequence.Insert(rest, next.GetObject(), moves, MoveTo(Vec3(last.centre)), InOutQuad);
    sequence.Insert(rest, next.GetObject(), moves, FadeTo(1));
    sequence.Call([this, card] {
        // Cleared before Refresh, as OnRefresh returns at once while isMoving is set.
        isMoving = Container().deaf = false;
        if (!card(0)) return; // the panel goes in this frame
        // The same object serves as the new first card, so its size has to come back.
        card(0)->SetScale(1);
        if (const Ref<Object> next = Container().GetObject().Find("item_next")) next->SetActive(false);
        Refresh();
    });
}
