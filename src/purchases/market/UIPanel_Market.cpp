/*
 * Shows the market's window with its stalls and cards, and adds the market to the main screen, to
 * the travel panel and to the shop for lacking coins. InitPanel lays out the window and connects
 * the signals, ChooseTab picks the stall, and AddTabs builds the row of tabs for it. ShowTab then
 * puts the goods of the selected stall into shown, from which the list sets its cards by index.
 * MarketManager's OnChanged leads to OnRefresh, which slides the goods out and in if none of the
 * old ones is left, and else updates them in place.
 */
#include "purchases/market/UIPanel_Market.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "definitions/ChestDefinition.h"
#include "definitions/Currencies.h"
#include "definitions/Extensions.h"
#include "definitions/LiveEvent.h"
#include "definitions/Rarity.h"
#include "definitions/ZooChestDefinition.h"
#include "engine/Sequence.h"
#include "foundation/EnumNames.h"
#include "foundation/Game.h"
#include "foundation/NumberText.h"
#include "foundation/Terms.h"
#include "hud/MainScreen.h"
#include "hud/UIPanel_Travel.h"
#include "objects/UIPanel_ChestTip.h"
#include "ui/GuideGate.h"
#include "ui/Messages.h"
#include "ui/NotEnough.h"

namespace {
// Stalls goes through them in this order, so it is the order of the tabs, and ChooseTab takes the
// first stall that fits.
constexpr TabType allTabs[] = {TabType::Coins, TabType::Supplies, TabType::Building, TabType::Magic,
                               TabType::Event, TabType::Zoo,      TabType::NpcEvent};
std::string NewGoodsIn(double seconds) {
    return Say("window.event.workshop.button.refresh", TimeText::GetFormatCountDownTime(seconds));
}
// The picture of a stall.
const char* IconOf(TabType tab) {
    // The index is the number of the tab, so the pictures must follow the order of TabType, and a
    // new tab needs one here.
    constexpr const char* icons[] = {"icon_Coins", "PR_C3", "A3", "CH_NPC", "icon_Market", "BOX_A1", "icon_Market"};
    return icons[std::size_t(tab)];
}
// How rare an animal is. Empty: it is none.
std::string BadgeOf(const MatchObjectDefinition* kind) {
    if (!Game::InAnZooArea() || !kind || !kind->Rarity || !Extensions::IsAnimal(kind)) return "";
    switch (kind->Rarity->Rareness) {
    case RarityID::Common:
        return "icon_ZooCommon";
    case RarityID::Rare:
        return "icon_ZooRare";
    case RarityID::Legendary:
        return "icon_ZooLegendary";
    default:
        return "";
    }
}
// A locked slot is no gift, even without a price, since IsFree is false below its level.
bool IsGift(const MarketManager::Product& product) {
    return product->IsFree() && !product->IsSoldOut();
}
} // namespace

// ---- A card

void UI_Market_CardItem::Set(const MarketManager::Product& to) {
    product = to;
    GetObject().SetName(product->Weight_Uid);
    const MarketDefinition& slot = *product->slot;
    // Money has no kind, so its name comes from the slot, and so does its picture if the slot has
    // one.
    const bool isMoney = !product->kind;
    Goods goods{.name = isMoney ? Say(slot.Name) : product->kind->Name(),
                .picture = isMoney && !slot.Icon.empty() ? slot.Icon : product->Weight_Uid,
                .corner = BadgeOf(product->kind)};
    // Asked before the lock, so a slot that is both shows as sold out. If it has no price, it then
    // says "soldOut" and not "claimed", because IsFree is false while it is locked.
    if (product->IsSoldOut()) {
        goods.look = Look::CardOff;
        goods.button = product->IsFree() ? Say("window.market.item.claimed") : Say("common.button.soldOut");
        goods.buttonLook = Look::Off;
    } else if (product->IsLocked()) {
        goods.look = Look::CardOff;
        goods.button = "<sprite name=icon_Lock>" + Say("window.market.item.locked.message", slot.UnlockLevel);
        goods.buttonLook = Look::Off;
    } else {
        if (!slot.IsPermanent) goods.note = Say("window.market.item.capacity", product->Capacity);
        // The lesson's crate looks like a gift, with a price of 0 coins on a gold card, even if
        // its slot has a price.
        const bool isPresent = MarketManager::IsPresent(*product);
        if (product->IsForFilm()) {
            goods.button = "<sprite name=icon_AD>" + Say("common.button.ad");
            goods.buttonLook = Look::Sky;
        } else
            goods.price = product->Price && !isPresent ? product->Price : PrefabItem("Coins", 0);
        if (!product->Price || isPresent) goods.look = Look::CardGold;
    }
    GoodsCard::Set(goods);
    // Product and place are read at the tap, not now: the list may have moved the card since, and
    // the goods come from where its picture is then.
    btn->onClick = [this] { MarketManager::Instance().Buy(product, UIPoint(icon->GetObject().World().position.XY())); };
}
// The picture fills all that name and price leave. How many one gets stands beside the price.
void UI_Market_CardItem::Lay() {
    // The base lays out its parts first, and the lines below move them. Title and foot are cut off
    // the room before the picture gets what is left, so the order of the cuts matters.
    GoodsCard::Lay();
    constexpr float mark = 52, title = 66, button = 70;
    const bool isLarge = size.x > 300;
    Rect room = Area().Inside(12, 10);
    const Rect above = room.CutTop(title);
    label_Name->Put(above);
    // Pictures have some air around them, but none below a name of two lines.
    const bool isLow = label_Name->caption.Layout(above.Size()).lines.size() > 1;
    // Below a name of one line the picture may reach 8 beyond the room above and below: a height
    // of 150 allows a side of 166, if the width does too.
    const float over = isLow ? 0 : 8;
    // On a card 230 wide the foot is 202 wide; from 348 on it stays at 320.
    Rect foot = room.CutBottom(button + 10).Middle(std::min(size.x - 28, 320.f), button).Moved(0, 4);
    amount = GetOrAdd<Label>("amount", Rect());
    // No amount is shown without a product, for a single piece or while the slot is locked.
    const bool isMany = product && product->Amount > 1 && !product->IsLocked();
    const std::string text = isMany ? "x" + NumberText::Whole(product->Amount) : "";
    amount->caption = {text, Skin::Dark(isLarge ? 42 : Skin::Value)};
    // This takes its width off the foot, so the button must be placed after it and becomes
    // narrower by that much.
    if (!text.empty()) amount->Put(foot.CutLeft(Canvas::TextWidth(text, amount->caption.style.size) + 6, Skin::Pair));
    btn->Put(foot);
    const float side = std::min(room.Width(), room.Height() + 2 * over);
    icon->Put(room.Middle(side, side).Moved(0, isLow ? 0 : 5));
    icon->scale = isLarge || isLow ? 1 : 1.12f;
    label_Note->Put(room.AtBottom(30));
    // All of the picture answers, not only the mark.
    Button& info = GetOrAdd<Button>("btn_Quest", room);
    info.onClick = [this] { Explain(); };
    Button& round = info.GetOrAdd<Button>("label_Quest", info.Area().AtLeft(mark).AtTop(mark).Moved(-4, 0));
    round.style = &Skin::Style(Look::Round);
    round.GetOrAdd<Label>("mark", Rect(mark, mark).Moved(0, 3)).caption = {
        "?", Skin::Dark(Skin::Value, TextStyle::Align::Centre, Skin::Quiet)};
    round.onClick = info.onClick;
    if (corner) corner->Put(room.AtRight(mark).AtTop(mark)); // beside the animal, off its name
}
void UI_Market_CardItem::Explain() {
    const auto* kind = product->kind;
    std::string text = Say(product->slot->Description);
    // Asked before the chests: a locked chest tells which level it needs, not what is in it.
    if (product->IsLocked())
        text = Say("window.market.description.lock", product->slot->UnlockLevel);
    else if (kind && ChestDefinition::GetDefinition(*kind))
        return UIPanel_ChestTip::Open(*kind);
    else if (kind && ZooChestDefinition::IsZooChest(kind->PrefabName))
        return UIPanel_ChestTip::ZooOpen(*kind);
    UIPanel_EasyPopup::Open({.title = Say("window.market.description.title"), .content = text});
}

// ---- The panel

void UIPanel_Market::InitPanel() {
    Rect room = AddWindow({1500, 960}, Look::Coral, Say("screen.market.title"));
    // Tabs, then foot, are cut off the room; the list gets the rest and so must come last.
    tabRoom = room.CutTop(TabRow::Height);
    constexpr float ribbon = 320; // half of it, with its tail and some air: on a narrow screen it comes nearer
    // At most 420 wide. In a room of 1400 it is 380, half the room less the ribbon.
    purse = Container().Add<Label>("purse",
                                   tabRoom.AtLeft(std::min(420.f, room.Width() / 2 - ribbon)).AtTop(50).Moved(8, 62),
                                   "", Skin::Dark(Skin::Value, TextStyle::Align::Left));
    // Who came for coins gets no foot, so label_CountDown stays empty and OnRefresh has to ask for
    // it.
    if (!data.onlyCoin) AddFoot(room.CutBottom(80, 12));
    // The index goes straight into shown, so the list's count must follow each change of shown, as
    // it does in ShowTab.
    const auto fill = [this](UI_Market_CardItem& card, int i) { card.Set(shown[std::size_t(i)]); };
    list = Container().Add<LongList<UI_Market_CardItem>>("_ScrollView", room, Vec2{230, 286}, fill);
    list->fewCell = {330, 480};
    MarketManager::OnChanged->Connect(*list, [this] { OnRefresh(); });
    MarketManager::OnSold->Connect(*list, [this](const MarketProduct& sold) {
        // Only during the market's lesson does a sale close the window. The name of the thing is
        // kept for OnHideEnd, which looks for it on the board.
        if (GuideGate::Lesson() != "Market") return;
        gift = sold.Weight_Uid;
        CloseBtnClickedEvent();
    });
    // Must come before AddTabs, which selects the tab that lastTab names.
    ChooseTab();
    AddTabs();
}
// Where he is led, else where a gift waits, else where he was last.
void UIPanel_Market::ChooseTab() {
    const std::vector<TabType> all = Stalls();
    if (data.isADCardFirst) {
        const auto isFilm = [](const auto& product) { return product->IsForFilm() && product->Capacity > 0; };
        const auto withFilm =
            std::ranges::find_if(all, [&](TabType tab) { return std::ranges::any_of(GoodsOn(tab), isFilm); });
        // With no film on any stall the wish is dropped; else OnOpened would glide to the end of a
        // stall for nothing.
        data.isADCardFirst = withFilm != all.end();
        if (data.isADCardFirst) data.tab = *withFilm;
    }
    // From here on later choices win over earlier ones: coins over the film's stall, and the zoo
    // and the lesson over everything.
    if (data.onlyCoin) data.tab = TabType::Coins;
    if (data.tab) *lastTab = *data.tab;
    const auto withGift = std::ranges::find_if(all, [this](TabType tab) { return HasGift(tab); });
    // A stall that was asked for is not left for a gift. The last one is kept only while something
    // on it can still be had.
    if (!data.tab && withGift != all.end()) {
        *lastTab = *withGift;
    } else if (!*lastTab || !HasGoods(**lastTab)) {
        // The player's first look falls on things, not on coins.
        const auto found =
            std::ranges::find_if(all, [this](TabType tab) { return tab != TabType::Coins && HasGoods(tab); });
        // If nothing is on sale except coins, lastTab stays as it was, perhaps empty, and AddTabs
        // falls back to the first tab.
        if (found != all.end()) *lastTab = *found;
    }
    if (Game::InAnZooArea()) *lastTab = TabType::Zoo;
    if (GuideGate::Lesson() == "Market") *lastTab = TabType::Magic;
}
void UIPanel_Market::AddFoot(Rect foot) {
    const std::string gems = "<sprite name=icon_Crystals>" + std::to_string(MarketManager::ResetGems);
    PushButton& reset = Container().Add<PushButton>("btn_Reset", foot.CutRight(330, 20), Look::Grape,
                                                    Say("window.market.button.reset", gems), Skin::Value);
    reset.onClick = [this] { AskReset(); };
    reset.wantsThought = true; // on a narrow screen it comes below the finger that opens the market
    Container().Add<Sprite>("clock", foot.CutLeft(56, 12).Middle(52, 52), "icon_Clock");
    label_CountDown = Container().Add<Label>("label_CountDown", foot, "", Skin::Dark(30, TextStyle::Align::Left));
}

MarketManager::Products UIPanel_Market::GoodsOn(TabType tab) const {
    // Who came for coins sees those of all areas, not only those of the one he is in.
    return MarketManager::Instance().OnTab(tab, data.onlyCoin);
}
bool UIPanel_Market::HasGoods(TabType tab) const {
    // Sold out and locked goods don't count here, though they do in Stalls.
    return std::ranges::any_of(GoodsOn(tab), [](const auto& product) { return product->IsOnSale(); });
}
bool UIPanel_Market::HasGift(TabType tab) const {
    return std::ranges::any_of(GoodsOn(tab), IsGift);
}
std::vector<TabType> UIPanel_Market::Stalls() const {
    std::vector<TabType> found;
    // A stall counts as long as it has any goods, so its tab doesn't vanish when the last piece is
    // sold.
    for (const TabType tab : allTabs)
        if ((!data.onlyCoin || tab == TabType::Coins) && !GoodsOn(tab).empty()) found.push_back(tab);
    return found;
}
void UIPanel_Market::AddTabs() {
    stalls = Stalls(); // which may fill the market up, and that comes back here
    // This may also be a row that the call above has just made by way of OnRefresh. Without
    // removing it, two rows would lie in the same place.
    if (tabs) Scene::Instance().DestroyNow(tabs->GetObject());
    std::vector<std::string> texts;
    for (const TabType tab : stalls)
        texts.push_back("<sprite name=" + std::string(IconOf(tab)) + ">" +
                        Say("screen.market.tab." + std::string(EnumNames<TabType>::Of(tab))));
    if (stalls.empty()) return;
    // A remembered stall that isn't there now selects the first tab, but lastTab itself changes
    // only when he taps another one.
    const auto last = std::ranges::find(stalls, *lastTab);
    tabs = Container().Add<TabRow>("tabs", tabRoom, texts, last == stalls.end() ? 0 : int(last - stalls.begin()));
    // The page is an index into stalls, so the row and stalls must always be renewed together.
    tabs->onSelect = [this](int page) {
        *lastTab = stalls[std::size_t(page)];
        ShowTab();
        list->ResetPosition();
    };
}
// What has been bought up stays in its place: the next tap of a hurried finger must not buy its neighbour.
void UIPanel_Market::ShowTab() {
    // Without stalls AddTabs has made no row, so there is no selected page to ask for.
    if (stalls.empty()) return;
    MarketManager::Products goods = GoodsOn(stalls[std::size_t(tabs->Selected())]);
    // The same products in another order leave shown as it is: if it holds A, B, C and the stall
    // now gives A, C, B, the cards stay A, B, C. One product more or less takes over the new
    // order.
    if (!std::ranges::is_permutation(goods, shown)) shown = std::move(goods);
    list->SetCount(shown.size());
    ShowDots();
    std::vector<CurrencyID> monies{CurrencyID::Emblems, CurrencyID::Premium};
    const auto takesLight = [](const auto& product) {
        return UIHelper::GetCurrencyIDByString(product->Price.name) == CurrencyID::MagicWand;
    };
    // Its balance is shown only on a stall where something costs it.
    if (std::ranges::any_of(shown, takesLight)) monies.push_back(CurrencyID::MagicWand);
    std::string money;
    for (const CurrencyID id : monies)
        money += "<sprite name=" + std::string(UIHelper::GetPrefabNameByCurrencyID(id)) + ">" +
                 NumberText::Whole(Currencies::GetCurrencyAmount(id)) + "  ";
    purse->SetText(money);
}
void UIPanel_Market::ShowDots() {
    for (std::size_t i = 0; i < stalls.size(); ++i) tabs->At(int(i)).SetDot(HasGift(stalls[i]) ? "!" : "");
}
bool UIPanel_Market::HasOtherGoods() const {
    // Nothing has been shown yet, so the first goods appear without sliding.
    if (shown.empty() || !tabs) return false;
    const MarketManager::Products goods = GoodsOn(stalls[std::size_t(tabs->Selected())]);
    // Products are compared as pointers. One that is still there is enough to keep the list in
    // place, as after a sale; a stall that has become empty counts as changed.
    return std::ranges::none_of(goods, [this](const auto& product) { return Contains(shown, product); });
}
// The old ones slide out of sight, and the new ones come in.
void UIPanel_Market::ChangeGoods() {
    constexpr float seconds = 0.2f, leaving = 0.3f; // nobody looks at an empty stall for longer
    // A second change during the slide needs no slide of its own, since the goods are read only
    // when the wait is over.
    if (std::exchange(isChanging, true)) return;
    // The goods are exchanged after 0.2 seconds and the list turns back after 0.3, so the new ones
    // are in place before it returns.
    list->GlideToPlace(-list->size.y, {.seconds = leaving, .atEnd = [this] { list->GlideToPlace(0); }});
    Tweens::New(*list).Unscaled().Wait(seconds).Call([this] {
        isChanging = false;
        if (Stalls() != stalls) AddTabs();
        ShowTab();
    });
}
void UIPanel_Market::OnRefresh() {
    if (HasOtherGoods())
        ChangeGoods();
    else {
        // The row is built anew only if the stalls differ; else the selected tab stays untouched.
        if (Stalls() != stalls) AddTabs();
        ShowTab();
    }
    // Read after the goods, because asking for them may fill the market up and so move this time.
    until = MarketManager::Instance().GetMarketRefreshTime();
    if (!label_CountDown) return;
    Countdown::On(*label_CountDown, {.end = until, .form = NewGoodsIn});
}
void UIPanel_Market::OnOpened() {
    const Glide glide{.speed = 1.5f * (list->Before() + list->After())};
    // 1 is the end of the list, where the goods for a film stand.
    if (data.isADCardFirst) return list->GlideTo(1, glide);
    // Only the open stall is searched; an item that isn't on it leaves the list where it is.
    const auto wanted = std::ranges::find(shown, data.item, [](const auto& product) { return product->Weight_Uid; });
    if (wanted != shown.end()) list->GlideToItem(int(wanted - shown.begin()), glide);
}
// What the lesson has given him is looked at next.
void UIPanel_Market::OnHideEnd() {
    // The name is taken out of gift, so the camera goes there once and not each time the window
    // closes.
    const std::vector<Ref<DrawnObject>> gifts = DrawnObject::GetDefObject(std::exchange(gift, {}));
    if (gifts.empty() || !gifts.back()->GetMetaCell()) return;
    // It is still on its way there.
    CameraManager::Instance().SwoopTo(gifts.back()->GetMetaCell().Center(), {}, 0.085f);
}
void UIPanel_Market::Reveal(const std::string& item) {
    const auto wanted = std::ranges::find(shown, item, [](const auto& product) { return product->Weight_Uid; });
    if (wanted != shown.end()) list->Reveal(int(wanted - shown.begin()));
}
void UIPanel_Market::Update() {
    // Called for its effect, not its result: new goods come back through OnChanged to OnRefresh,
    // which moves until on, and the asking ends.
    if (TimerService::UtcNow() >= until) MarketManager::Instance().GetMarkets(); // tells when there are others
}
void UIPanel_Market::AskReset() {
    const PrefabItem price("Gems", MarketManager::ResetGems);
    if (!price.IsCharge()) return;
    // The question keeps its own copy of until. Its condition fails at the time that was valid
    // when it was asked, even if OnRefresh has moved the panel's time since.
    UIPanel_EasyPopup_TwoButton::Open(
        {.title = Say("window.market.description.title"),
         .content = Say("window.market.confirmation.message"),
         .funcAction = [] { MarketManager::Instance().ResetForGems(); },
         .btnText = Say("window.market.button.reset", "<sprite name=icon_Crystals>" + std::to_string(price.num)),
         .stands = [until = until] { return TimerService::UtcNow() < until && !LiveEvent::IsOverHere(); }});
}

namespace {
// In the zoo only the hook decides, and it says no until something else is set there; elsewhere
// the guide's lock does.
bool IsMarketOpen() {
    if (Game::InAnZooArea()) return MarketManager::HasZooMarket();
    return !GuideGate::IsLegal_Local(SoftGuideType::lockMarket);
}
} // namespace
void InstallMarket() {
    MarketManager::Install();
    Templates::Add<UIPanel_Market>();
    // Who lacks coins gets the coin stall alone, without the foot that offers other goods for
    // gems.
    NotEnough::AddShop(CurrencyID::Emblems, [] { UIPanel_Market::Open({.onlyCoin = true}); });
    MainScreen::AddIcon({.icon = "icon_Market",
                         .name = "btn_Market",
                         .title = "screen.main.market",
                         .place = MainScreen::Place::LowerRight,
                         .rank = 10,
                         .area = MainScreen::Everywhere,
                         .open = IsMarketOpen,
                         .dot = [] { return MarketManager::Instance().HasGift(); },
                         .tap = "UIPanel_Market"});
    // Each level asks for gifts in its own area. The area is copied into the function, which is
    // called long after this loop has ended.
    for (const auto& [level, area] : {std::pair("Level_Home", "Main"), std::pair("Level_Zoo", "Zoo")})
        UIPanel_Travel::AddNews({.levelId = level, .picture = "icon_Market", .waits = [area] {
                                     return MarketManager::Instance().HasGiftIn(area);
                                 }});
}
