/*
 * Builds the window that offers share. AddFrame opens it and gives the free room; AddOffer cuts
 * the hero's stage from the left, places star, clock and text, and returns what remains for cards
 * and buttons. Each part cuts its piece off a Rect and passes on the rest, so the order of the
 * cuts decides the layout. LeaveFoot must run before the first button, because buttons are laid
 * out in foot; AddItems does that itself. Panels that are already open can set packs, text and
 * price again, as these reuse what they find by name.
 */
#include "purchases/OfferPanel.h"
#include "foundation/Terms.h"
#include "motion/BaseAnimTween.h"
#include "objects/NPCObject.h"
#include "purchases/Billing.h"
#include "purchases/PrizeCard.h"
#include "purchases/StorePrices.h"
#include "ui/TimePill.h"

void OfferLook::Praise(const std::string& times) {
    value = ValueStar::Times(times);
    valueWords = ValueStar::Words();
}

Rect OfferPanel::AddFrame(Vec2 wanted, Look look, std::string title) {
    constexpr float frame = 20;
    buttons.clear(); // of another language
    // The window grows by Widening but leaves 100 of the panel's width free: 1500 wanted on a
    // panel 1400 wide, without widening, gives 1300.
    const float width = std::min(wanted.x * Skin::Widening(), size.x - 100);
    const Rect window = Rect(width, std::min(wanted.y, size.y - 120)).Moved(0, -20);
    AddWindowAt(window, look, std::move(title));
    Rect room = window.Inside(frame);
    room.CutBottom(Skin::Style(Look::Window).lipHeight);
    return room;
}
namespace {
// People breathe; a thing can hardly wait.
IdleMotion MotionOf(const OfferLook& offer, bool isPerson) {
    // Asked first, so a person breathes even when the offer is marked as aloft.
    if (isPerson) return {.swell = 0.012f, .swellSeconds = 1.7f};
    if (offer.isAloft) return {.bob = {0, 7}, .bobSeconds = 2.4f};
    return {.bob = {0, 5}, .bobSeconds = 1.2f, .jitter = {5, 3}, .jitterSeconds = 3.5f};
}
} // namespace
Rect OfferPanel::AddOffer(const OfferLook& offer, Vec2 wanted) {
    constexpr float star = 190;
    Rect room = AddFrame(wanted, offer.look, offer.title);
    // The hero gets 29 percent of the width, within limits: a room of 1360 gives about 394, one of
    // 1000 would give 290 and is raised to 340.
    stage = room.CutLeft(std::clamp(room.Width() * 0.29f, 340.f, 430.f), Skin::Padding);
    Panel& scene = Container().Add<Panel>("BG", stage);
    scene.GetObject().SetOrder(1); // behind the title's tails
    // A person is drawn wider than the land, at 1.16 of its width, and is cut off at the edges
    // here.
    scene.clips = true;
    const Rect land = stage.Size();
    scene.Add<Stage>("land", land, offer.scenery);
    // People stand behind the hill, things on it, and some float over it.
    const bool isPerson = offer.hero.ends_with("_Dialog");
    const float side = land.Width() * (isPerson ? 1.16f : 0.9f);
    // The share of the height below the hero. On land 700 high a person begins 63 above the
    // bottom, a thing 105 and a floating one 224.
    const float foot = isPerson ? 0.09f : offer.isAloft ? 0.32f : 0.15f;
    Rect place = land;
    place.CutBottom(land.Height() * foot);
    Thing& hero = scene.Add<Thing>("CharaIcon", place.AtBottom(side).Middle(side, side), NPCObject::SkinOf(offer.hero));
    hero.alignToBottom = true;
    hero.GetObject().Add<Component_GameObjBaseAnimTween>(MotionOf(offer, isPerson));
    scene.Add<Stage>("hill", land, offer.scenery, true);
    // Added to the container and not to the scene, whose clipping would cut it. It is placed by
    // the stage's outer edge, so this comes before the stage is made smaller.
    if (!offer.value.empty())
        Container().Add<ValueStar>("label_Value", {{stage.Left() + 76, stage.Top() - 76}, {star, star}}, offer.value,
                                   offer.valueWords);
    stage = stage.Inside(20);
    // An empty end means an offer without a clock. A caller's own atEnd is kept; otherwise the
    // panel closes itself. The clock takes its strip from the stage, so what is put there later
    // stays above it.
    if (offer.time.end != DateTime()) {
        Countdown::How time = offer.time;
        if (!time.atEnd) time.atEnd = [this] { CloseBtnClickedEvent(); };
        Container().Add<TimePill>("label_Time", stage.CutBottom(TimePill::Height, Skin::Tabs), std::move(time));
    }
    const float title = offer.text.empty() ? 86 : 72; // flags of packs need more room
    room = Rect::Sides(room.Left(), room.Bottom() + 16, room.Right() - 16, room.Top() - title);
    if (offer.text.empty()) return room;
    Caption text(offer.text, Skin::Dark(Skin::Value));
    // The height follows the wrapped text, within limits: 60 becomes 88, and 200 becomes 130.
    const float height = std::clamp(text.Layout({room.Width(), 0}).Extent().y, 88.f, 130.f);
    Container().Add<Label>("label_DescUp", room.CutTop(height, Skin::Tabs)).caption = std::move(text);
    return room;
}
void OfferPanel::ShowText(const OfferLook& offer) {
    // An offer that began without a text has no such label, and then nothing happens. The label
    // keeps the height measured for its first text.
    const Ref<Object> label = Container().GetObject().Find("label_DescUp");
    if (label) label->Get<Label>()->SetText(offer.text);
}

// ---- What the player gets

void OfferPanel::AddItems(const Rect& room, const std::vector<RewardItem>& items, const std::string& pictureOfGems) {
    std::size_t next = 0;
    // next is raised before the card gets its name, so the names count from item_1 while the items
    // count from 0.
    for (const Rect& place : ItemPlaces(LeaveFoot(room), items.size())) {
        const RewardItem& item = items[next++];
        PackCard& card = Container().Add<PackCard>("item_" + std::to_string(next), place);
        card.Set({.picture = item.PrefabName == "gems" ? pictureOfGems : "", .rewards = {item}});
        card.onClick = PrizeCard::InsideOf(item);
    }
}
std::vector<Rect> OfferPanel::ItemPlaces(Rect room, std::size_t count) {
    constexpr std::size_t most = 4;
    constexpr float widest = 290, highest = 330;
    // Up to four stand in one row. With five there are two rows and across is (5 + 1) / 2 = 3, so
    // three stand above and two below.
    const std::size_t rows = count > most ? 2 : 1, across = (count + rows - 1) / rows;
    std::vector<Rect> places;
    // Must come before the width, which divides by across, and that is 0 here.
    if (count == 0) return places;
    // A row has one gap fewer than cards. One gap is added to the room so that each card can be
    // counted with its own, and taken off again after the division.
    const float width = std::min((room.Width() + Skin::Cards) / float(across) - Skin::Cards, widest);
    room = room.Middle(room.Width(), std::min(room.Height(), highest * float(rows)));
    for (const Rect& row : room.Rows(int(rows), Skin::Cards)) {
        // The last row may hold fewer cards; they keep their width and stand in the middle.
        const std::size_t here = std::min(across, count - places.size());
        Rect rest = row.Middle((width + Skin::Cards) * float(here) - Skin::Cards, row.Height());
        for (std::size_t i = 0; i < here; ++i) places.push_back(rest.CutLeft(width, Skin::Cards));
    }
    return places;
}
void OfferPanel::ShowPack(PackCard& card, Pack pack) {
    // The new action runs the old one and then Refresh, so the panel shows the state after the
    // taking. An empty action stays empty, so the card can still tell that there is nothing to
    // take.
    if (pack.take)
        pack.take = [this, take = std::move(pack.take)] {
            take();
            Refresh();
        };
    if (pack.takeFrom)
        pack.takeFrom = [this, take = std::move(pack.takeFrom)](const Rewards::From& from) {
            take(from);
            Refresh();
        };
    card.Set(std::move(pack));
}
void OfferPanel::ShowPacks(const Rect& room, const std::vector<Pack>& packs, const std::string& name) {
    // Without packs there would be no columns to divide the room into.
    if (packs.empty()) return;
    std::size_t next = 0;
    for (const Rect& place : room.Columns(int(packs.size()), Skin::Cards)) {
        const Pack& pack = packs[next++];
        ShowPack(Container().GetOrAdd<PackCard>(name + std::to_string(next), place), pack);
    }
}

// ---- The buttons

Rect OfferPanel::LeaveFoot(Rect room) {
    constexpr float height = 108;
    foot = room.CutBottom(height, Skin::Cards);
    return room;
}
void OfferPanel::LayButtons() {
    constexpr float widest = 420;
    std::vector<Ref<PushButton>> shown = buttons;
    // Works on a copy, so hidden buttons leave their room to the others but stay in the list for
    // when they are shown again.
    std::erase_if(shown, [](const Ref<PushButton>& button) { return !button->GetObject().Active(); });
    // The same sum as for the cards: with a foot of 900 and gaps of 20, three buttons get about
    // 287 each, and two would get 440 and are held at 420. The max avoids a division by zero when
    // none is shown.
    const float count = float(shown.size()),
                width = std::min(widest, (foot.Width() + Skin::Cards) / std::max(1.f, count) - Skin::Cards);
    Rect rest = foot.Middle(count * (width + Skin::Cards) - Skin::Cards, foot.Height());
    for (const Ref<PushButton>& button : shown) button->Put(rest.CutLeft(width, Skin::Cards));
}
// May be called again for the same button, which AddButton then finds by name; so look, text and
// action are set anew in both cases. The action holds its own copy of the pack, as the reference
// may be gone by the time of the tap.
PushButton& OfferPanel::ShowPrice(const PremiumCurrencyPackDefinition& pack, bool isBought) {
    PushButton& buy = AddButton<PushButton>("btn_Buy", Look::Leaf, "");
    buy.SetLook(isBought ? Look::Off : Look::Leaf);
    if (isBought) {
        buy.SetText("<sprite name=icon_Tick>" + Say("window.settings.bought"));
        buy.onClick = {};
        StorePrices::Forget(buy.GetObject());
    } else
        StorePrices::Show(buy, pack).onClick = [pack] { Billing::TryMakePurchase(pack); };
    return buy;
}
