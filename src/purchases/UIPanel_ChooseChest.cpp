/*
 * Shows chests that are sold for money: one kind with fixed contents, and one to which the buyer
 * adds gifts picked in a second popup. The panels ask MapChestManager for the offer again through
 * Info when they need it, because the chest can go while they are open. The choice travels as
 * indexes into the chest's chooseRewardItems. UIPanel_ChooseChest hands its list to
 * UIPanel_Choose, which fills it up with None for empty places while it is open, and gives it back
 * without gaps when it closes.
 */
#include "purchases/UIPanel_ChooseChest.h"
#include "board/DrawnObject.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Sequence.h"
#include "foundation/Terms.h"
#include "purchases/Billing.h"
#include "purchases/MapChestManager.h"
#include "purchases/PrizeCard.h"
#include "purchases/StorePrices.h"
#include "ui/GiveReward.h"
#include "ui/UIManager.h"

namespace {
// "shop.hourglass.tip,300"
std::string TipOf(const ChestInfo& info) {
    const auto parts = Text::Split(info.text, ',');
    // The example gives the term "shop.hourglass.tip" with "300" as its argument; without a comma
    // the argument is empty. If text_Value is set there is no tip, and AddChest shows that value
    // on the star.
    if (!info.text_Value.empty() || info.text.empty()) return "";
    return Say(std::string(parts[0]), std::string(parts.size() > 1 ? parts[1] : ""));
}
} // namespace

// ---- What it holds

const ChestInfo* UIPanel_CountDownChest::Info() const {
    return data.chest ? MapChestManager::Instance().ClickMapChest(*data.chest) : nullptr;
}
std::vector<RewardItem> UIPanel_CountDownChest::Shown(const std::vector<ChestInfo::Gift>& gifts) const {
    // The gifts are put into a copy of the chest's pack, so that GoodsNow counts them as it would
    // the pack's own goods. The chest and its offer must exist here, so callers check Info() or
    // AddChest() first.
    PremiumCurrencyPackDefinition pack = MapChestManager::PackOf(*data.chest, *Info());
    pack.BundleItems = {gifts.begin(), gifts.end()};
    return Billing::GoodsNow(pack);
}
std::optional<Rect> UIPanel_CountDownChest::AddChest() {
    const ChestInfo* info = Info();
    if (!info) return {};
    return AddOffer({.title = data.chest->OriginalDefinition()->Name(),
                     .text = TipOf(*info),
                     .hero = data.chest->GetPrefabName(),
                     .value = ValueStar::Times(info->text_Value),
                     .valueWords = ValueStar::Words(),
                     .time = {.end = MapChestManager::EndOf(*info)}});
}
void UIPanel_CountDownChest::InitPanel() {
    const auto room = AddChest();
    // Having room means that the chest and its offer were found, which is why the lines below use
    // both unchecked.
    if (!room) return;
    AddItems(*room, Shown(Info()->regularRewardItems));
    StorePrices::Show(AddButton<PushButton>("btn_Pay", Look::Leaf, ""), MapChestManager::PackOf(*data.chest, *Info()))
        .onClick = [this] {
        if (data.chest) MapChestManager::Instance().Buy(*data.chest);
    };
}

// ---- With gifts

void UIPanel_ChooseChest::InitPanel() {
    const auto room = AddChest();
    if (!room) return;
    // Used by btn_Choose, by the empty places and by btn_ReChoose. It reads chosen when it is
    // tapped, so the list opens with what is picked by then.
    const auto choose = [this] {
        if (const ChestInfo* info = Info())
            UIManager::OpenUIPanel<UIPanel_Choose>({Shown(info->chooseRewardItems), chosen}, UILayer::Popup,
                                                   ShowUIType::AddFirst, false);
    };
    places.clear();
    const std::vector<RewardItem> fixed = Shown(Info()->regularRewardItems);
    // A chest that offers fewer gifts than Gifts gets only that many places. With more, chosen
    // could never fill them all and btn_Pay would stay hidden.
    const std::size_t gifts = std::min<std::size_t>(MapChestManager::Gifts, Info()->chooseRewardItems.size());
    const std::vector<Rect> cells = ItemPlaces(LeaveFoot(*room), fixed.size() + gifts);
    for (std::size_t i = 0; i < cells.size(); ++i) {
        auto& card = Container().Add<PackCard>("item_" + std::to_string(i), cells[i]);
        // The fixed goods come first and are set once. With two of them, cells 0 and 1 are done
        // here and cell 2 becomes places[0], which belongs to chosen[0] and gets its look in
        // OnRefresh.
        if (i < fixed.size()) {
            card.Set({.rewards = {fixed[i]}});
            card.onClick = PrizeCard::InsideOf(fixed[i]);
        } else
            places.push_back(card);
    }
    btn_Choose = AddButton<PushButton>("btn_Choose", Look::Sun, Say("window.energyplot.BtnTips2"));
    btn_ReChoose = AddButton<PushButton>("btn_ReChoose", Look::Sky, Say("window.energyplot.BtnTips3"));
    btn_Pay = AddButton<PushButton>("btn_Pay", Look::Leaf, "");
    btn_Choose->onClick = choose;
    btn_ReChoose->onClick = [this, choose] {
        // Emptied before the list opens, so that it starts with nothing picked. If it is then
        // closed without a pick, the places stay empty.
        chosen.clear();
        OnRefresh();
        choose();
    };
    StorePrices::Show(*btn_Pay, MapChestManager::PackOf(*data.chest, *Info())).onClick = [this] {
        const ChestInfo* info = Info();
        if (!info) return;
        std::vector<RewardItem> gifts;
        // Buy gets the gifts as the chest's list has them, not the amounts from Shown, which go to
        // the cards.
        for (const int gift : chosen) gifts.push_back(info->chooseRewardItems.at(std::size_t(gift)));
        MapChestManager::Instance().Buy(*data.chest, gifts);
    };
}
void UIPanel_ChooseChest::OnRefresh() {
    const ChestInfo* info = Info();
    // btn_Pay is the last button that InitPanel makes, so once it is there the other buttons and
    // the places are too.
    if (!info || !btn_Pay) return;
    const std::vector<RewardItem> gifts = Shown(info->chooseRewardItems);
    // chosen has no gaps, so its gifts fill the first places in order. The rest show the gift
    // icon, and a tap on them opens the list.
    for (std::size_t i = 0; i < places.size(); ++i)
        if (i < chosen.size()) {
            const RewardItem& gift = gifts.at(std::size_t(chosen[i]));
            places[i]->Set({.rewards = {gift}});
            places[i]->onClick = PrizeCard::InsideOf(gift);
        } else {
            places[i]->Set({.picture = "icon_gift", .state = Pack::State::Ready});
            places[i]->onClick = btn_Choose->onClick;
        }
    // With two of three places filled, btn_Choose stays and the other two are hidden. The third
    // gift swaps it for btn_ReChoose, and btn_Pay joins if purchases are allowed.
    const bool isReady = chosen.size() == places.size();
    btn_Choose->Show(!isReady);
    btn_ReChoose->Show(isReady);
    btn_Pay->Show(isReady && Game::CanMakePurchase());
    LayButtons();
}
void UIPanel_ChooseChest::OnRemove() { // its hour is over, and nobody needs the list
    UIManager::CloseUIPanel(TypeName<UIPanel_Choose>());
}

// ---- The list

void UIPanel_Choose::InitPanel() {
    constexpr float picked = 170, foot = 96;
    cards.clear();
    places.clear();
    // The list handed in may be short or empty; filling it with None gives each place a slot. As
    // shown starts out equal to it, the first OnRefresh moves nothing.
    data.chosen.resize(MapChestManager::Gifts, None);
    shown = data.chosen;
    Rect room = AddWindow({1000, 900}, Look::Sky, Say("window.energyplot.BtnTips2"));
    const Rect buttons = room.CutBottom(foot, Skin::Cards);
    const Rect above = room.CutTop(picked, Skin::Cards);
    Container().Add<Box>("picked", above, Skin::Style(Look::Inset));
    for (const Rect& place : above.Inside(Skin::Cards, 14).Columns(MapChestManager::Gifts, Skin::Cards)) {
        const std::size_t i = places.size();
        Container().Add<Box>("empty_" + std::to_string(i), place, Skin::Style(Look::CardOff));
        places.push_back(Container().Add<GoodsCard>("place_" + std::to_string(i), place));
        // The gift in a place is by definition chosen, so Tap takes it back. An empty place does
        // nothing.
        places.back()->onClick = [this, i] {
            if (i < data.chosen.size() && data.chosen[i] != None) Tap(data.chosen[i]);
        };
        // Empty places start at nothing, the size from which Move lets a card grow.
        if (shown[i] == None) places.back()->GetObject().SetScale(0);
    }
    // Half of the gifts, rounded up, go in a row: 7 gifts make 4 columns, with 4 cards above and 3
    // below. The limit of 1 further down keeps an empty list from asking for no columns.
    const int columns = (int(data.gifts.size()) + 1) / 2;
    for (const Rect& row : room.Rows(2, Skin::Cards))
        for (const Rect& cell : row.Columns(std::max(1, columns), Skin::Cards)) {
            const int gift = int(cards.size());
            if (gift == int(data.gifts.size())) break;
            cards.push_back(Container().Add<GoodsCard>("gift_" + std::to_string(gift), cell));
            cards.back()->onClick = [this, gift] { Tap(gift); };
        }
    const float width = (buttons.Width() - Skin::Cards) / 2;
    Container()
        .Add<PushButton>("btn_Clear", buttons.AtLeft(width), Look::Sky, Say("window.energyplot.BtnTips1"))
        .onClick = [this] {
        // OnRefresh fills the emptied list with None again before it reads any slot.
        data.chosen.clear();
        OnRefresh();
    };
    Container()
        .Add<PushButton>("btn_OK", buttons.AtRight(width), Look::Leaf, Say("window.confirmation.title"))
        .onClick = [this] { CloseBtnClickedEvent(); };
}
void UIPanel_Choose::OnRefresh() {
    data.chosen.resize(MapChestManager::Gifts, None);
    const auto show = [this](GoodsCard& card, int gift, Look look, const char* corner) {
        const RewardItem& item = data.gifts[std::size_t(gift)];
        card.Set({.name = NumberOf(item),
                  .picture = UIGlobal::GetGiftRewardShowPrefabName(item),
                  .look = look,
                  .corner = corner});
    };
    for (int i = 0; i < int(cards.size()); ++i) {
        const bool isChosen = std::ranges::count(data.chosen, i) > 0;
        show(*cards[std::size_t(i)], i, isChosen ? Look::CardOff : Look::Card, isChosen ? "icon_Tick" : "");
    }
    for (std::size_t i = 0; i < places.size(); ++i) {
        const int gift = data.chosen[i];
        if (gift != None) show(*places[i], gift, Look::CardGold, "");
        // exchange stores the new gift and returns the old one, so a card moves only if its place
        // has changed. A card that goes isn't set anew above and shrinks away with its old
        // picture.
        if (std::exchange(shown[i], gift) != gift) Move(places[i]->GetObject(), gift != None);
    }
}
// It grows in its place from nothing, or shrinks away.
void UIPanel_Choose::Move(Object& card, bool comes) {
    constexpr float grows = 0.2f, shrinks = 0.1f;
    // A quick second tap can come while the card is still moving. The old tween is stopped so that
    // two of them don't pull at the same scale.
    Tweens::Instance().KillOf(card);
    if (comes) card.SetScale(0);
    Tweens::New(card).Unscaled().Append(card, comes ? grows : shrinks, ScaleTo(comes ? Vec2{1, 1} : Vec2()));
}
// One that goes leaves its place to the next.
void UIPanel_Choose::Tap(int gift) {
    // With three places holding {4, None, 2}, a tap on 7 gives {4, 7, 2}, and a tap on 4 then
    // gives {None, 7, 2}; the others keep their places. If the gift is new and no slot is None,
    // the second search ends at end() and the tap does nothing.
    auto place = std::ranges::find(data.chosen, gift);
    const bool isNew = place == data.chosen.end();
    if (isNew) place = std::ranges::find(data.chosen, None);
    if (place == data.chosen.end()) return;
    *place = isNew ? gift : None;
    OnRefresh();
}
void UIPanel_Choose::CloseBtnClickedEvent() {
    // The gaps must go before the list is handed over: the chest's panel compares its size with
    // the number of places and uses each entry as an index.
    std::erase(data.chosen, None);
    if (const auto chest = UIManager::TryGetUI<UIPanel_ChooseChest>(); chest && !data.chosen.empty()) {
        chest->chosen = data.chosen;
        chest->OnRefresh();
    }
    PopupUIBase::CloseBtnClickedEvent();
}
