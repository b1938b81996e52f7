/*
 * Gathers what the shop has to offer and lays it out as a panel. Now collects the packs of all
 * entered shelves and the gems from the definitions; InitPanel then builds the roof, the row of
 * baskets and the board of gems from that data. Install hands Now to the UIManager and also makes
 * the shop the answer when premium currency runs short. Without gems the panel is lower and names
 * other sources instead.
 */
#include "purchases/shop/UIPanel_NewShop.h"
#include "engine/drawing/Raster.h"
#include "foundation/Clock.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "hud/Component_CurrencyBar.h"
#include "purchases/Billing.h"
#include "purchases/StorePrices.h"
#include "ui/NotEnough.h"
#include "ui/Toast.h"
#include "ui/UIManager.h"

namespace {
// Over every good stall.
class Awning : public Widget {
public:
    static constexpr float Height = 96;
    void Draw(const Brush& brush) override {
        brush.Baked("awning", Area(), [](Raster& on) {
            // An odd number, so that both ends have the same colour.
            constexpr int stripes = 25;
            // The cloth takes only 86% of the height and leaves a strip for its shadow. At a
            // height of 96, h is about 82.6 and the shadow lies 6 lower.
            const float w = float(on.Width()) / stripes, h = float(on.Height()) * 0.86f;
            for (int i = 0; i < stripes; ++i) {
                const Fill cloth = i % 2 == 0 ? Fill{Rgb(0xFF9470), Rgb(0xEE6040)} : Fill{Rgb(0xFFFFFF), Rgb(0xFFEBD3)};
                const float x = (float(i) + 0.5f) * w;
                // One wider than its stripe, so that no gap shows between neighbours. Box and
                // ellipse share the colour run from 0 to h, which hides the seam between them.
                on.Draw(Figure::Box({x, h * 0.34f}, {w + 1, h * 0.68f}), cloth, 0, h);
                on.Draw(Figure::Ellipse({x, h * 0.68f}, {w, h * 0.62f}), cloth, 0, h);
            }
            // The shadow is made from the finished cloth but must lie beneath it, so both go onto
            // a new raster, shadow first, which then replaces the old one.
            Raster whole(on.Width(), on.Height());
            whole.Draw(on.Silhouette(Skin::Ink.Faded(0.4f), 0, h * 0.06f), 0, int(h * 0.08f));
            whole.Draw(on, 0, 0);
            on = std::move(whole);
        });
    }
};

// Gems of one size: they stand on the board, with the price on its edge.
class UI_Shop_ShortCardItem : public TouchArea {
public:
    UI_Shop_ShortCardItem(const PremiumCurrencyPackDefinition& pack, float side) : pack(pack), side(side) {}
    void Awake() override {
        // Each part cuts its piece from this room, so the order matters: button, title, second
        // line, and the picture gets what remains.
        Rect room = Area();
        PushButton& buy = Add<PushButton>("btn_Buy", room.CutBottom(84).Inside(16, 0), Look::Leaf, "", Skin::Speech);
        // The card and its button share one handler, so a tap beside the button buys too.
        StorePrices::Show(buy, pack).onClick = onClick = [this] { Billing::TryMakePurchase(pack); };
        const std::vector<RewardItem> goods = Billing::GoodsNow(pack);
        if (!goods.empty()) Add<Label>("label_Title", room.CutTop(54), Inline(goods[0]), Skin::Dark(46));
        if (goods.size() > 1)
            Add<Label>("label_down", room.CutTop(38), "+ " + Inline(goods[1]), Skin::Dark(Skin::Value));
        // The wished size gives way if the card is too narrow or the labels leave too little
        // height.
        side = std::min({side, room.Width(), room.Height()});
        Add<Thing>("drawnObject_MainIcon", room.AtBottom(side).Middle(side, side), pack.IconName()).alignToBottom =
            true;
    }

private:
    // A copy, so the purchase doesn't depend on the panel's list of gems staying as it is.
    const PremiumCurrencyPackDefinition pack;
    float side; // of its picture: who pays more sees more
};
// Of gems that nobody sells.
std::string Source() {
    return Say("screen.gems.source", "<sprite name=icon_Crystals>");
}
} // namespace

void UIPanel_NewShop::InitPanel() {
    SetClosedBeside(false);
    const bool hasGems = !data.gems.empty();
    // The frame is 940 high with gems and 660 without; the room above the shelf is the same in
    // both cases.
    const float shelf = hasGems ? 356 : 76;
    Rect room = AddFrame({1760, 584 + shelf}, Look::Coral, Say("screen.shop.title"));
    AddRoof(room.CutTop(Awning::Height));
    room = room.Inside(8, 0);
    const Rect below = room.CutBottom(shelf, Skin::Cards);
    AddBaskets(room);
    if (hasGems)
        AddGems(below);
    else // there are other ways to them
        Container().Add<Label>("label_Source", below, Source(), Skin::Dark(Skin::Value));
}
// What the player has hangs on both sides of the title.
void UIPanel_NewShop::AddRoof(Rect roof) {
    Container().Add<Awning>("awning", roof).GetObject().SetOrder(1);
    // Roofs wider than about 1533 keep counters of 230; narrower ones shrink them to 15% of the
    // width.
    const float counter = std::min(230.f, roof.Width() * 0.15f);
    const Rect purse = roof.Moved(0, 6).Inside(50, (roof.Height() - Counter::Height) / 2);
    Container().Add<Component_CurrencyBar>("Bar_Crystals", purse.AtLeft(counter), CurrencyID::Premium, true);
    Container().Add<Component_CurrencyBar>("Bar_Coins", purse.AtRight(counter).Moved(-70, 0), CurrencyID::Emblems,
                                           true);

    // The label speaks of the gems, so it is left out when there are none, even while the doubling
    // runs.
    if (data.gems.empty() || !Billing::blackFridayDouble(TimerService::UtcNow())) return;
    const std::string text = Say("window.shop.double");
    const float width = Canvas::TextWidth(text, Skin::Note) + 40;
    Tag& tag = Container().Add<Tag>("label_Double", roof.AtBottom(Tag::Height).Middle(width, Tag::Height).Moved(0, 8));
    tag.Set(text, Look::Grape);
    tag.GetObject().SetOrder(2);
}
// Few of them are larger, and stand in the middle.
void UIPanel_NewShop::AddBaskets(Rect room) {
    constexpr float least = 324, most = 420, gap = 20, edges = 20;
    // At least 1, so that an empty shop doesn't divide by zero.
    const float baskets = float(std::max<std::size_t>(1, data.baskets.size()));
    // In a room of 1700, three baskets would get 540 each and are held to 420, so the list is 1340
    // wide. Six would get 260 and are raised to 324; they need 2084, so the list fills the room
    // and scrolls.
    const float card = std::clamp((room.Width() - edges) / baskets - gap, least, most);
    // Cards look up their pack in data when they are shown, so a refresh only has to set the
    // count. The widths stay as they were reckoned here.
    list = Container().Add<LongList<PackCard>>(
        "scrollView", room.Middle(std::min(room.Width(), (card + gap) * baskets + edges), room.Height()), Vec2{card, 0},
        [this](PackCard& card, int i) { ShowPack(card, data.baskets[std::size_t(i)]); }, ScrollView::Along::Horizontal);
}
void UIPanel_NewShop::AddGems(Rect shelf) {
    constexpr float board = 58;
    static const BoxStyle plank{.radius = 20,
                                .face = Rgb(0xEDBE82),
                                .faceBelow = Rgb(0xD39753),
                                .line = Rgb(0xA9642D),
                                .lineWidth = 4,
                                .lip = Rgb(0x8A4F22),
                                .lipHeight = 10,
                                .gloss = 0.2f,
                                .shadowBlur = 10,
                                .shadowDrop = 8,
                                .shadow = 0.3f};
    Container().Add<Box>("board", shelf.AtBottom(board).Moved(0, 10), plank);
    const int count = int(data.gems.size());
    const std::vector<Rect> places = shelf.Inside(12, 0).Columns(std::max(1, count));
    // The pictures grow with the place: 130 for the first, 160 for the third. This relies on Now
    // having sorted the gems by cost.
    for (int i = 0; i < count; ++i)
        Container().Add<UI_Shop_ShortCardItem>("gems_" + std::to_string(i + 1), places[std::size_t(i)],
                                               data.gems[std::size_t(i)], 130 + 15 * float(i));
}

void UIPanel_NewShop::OnOpened() {
    Billing::AskForOrders(); // he may wonder where one is
}

UIPanel_NewShop::Data UIPanel_NewShop::Now() {
    Data data;
    std::vector<const Shelf*> inOrder;
    for (const auto& [name, shelf] : shelves) inOrder.push_back(&shelf);
    // The lowest rank comes first, so the film with 10 stands before the server's packs with 40.
    // Shelves of equal rank keep the registry's order.
    std::ranges::stable_sort(inOrder, {}, &Shelf::rank);
    for (const Shelf* shelf : inOrder)
        Guarded("A shelf of the shop", [&] { std::ranges::move(shelf->packs(), std::back_inserter(data.baskets)); });
    // Gems are not even gathered in this case, and their empty list is what makes InitPanel choose
    // the lower frame.
    if (!Game::CanMakePurchase()) { // what is given stays, and what was paid
        std::erase_if(data.baskets, [](const Pack& pack) { return pack.IsSold(); });
        return data;
    }
    // A currency pack without the "shop" tag isn't listed here.
    for (const auto* pack : Table<PremiumCurrencyPackDefinition>::All())
        if (pack->IsCurrencyPack && Contains(pack->Tags, "shop")) data.gems.push_back(*pack);
    std::ranges::stable_sort(data.gems, {}, &PremiumCurrencyPackDefinition::Cost);
    return data;
}
void UIPanel_NewShop::Install() {
    UIManager::Add<UIPanel_NewShop>(Now);
    // Three outcomes: an open shop is refreshed, a shop with nothing in it is replaced by a short
    // hint at other sources, and otherwise it opens as a popup.
    NotEnough::AddShop(CurrencyID::Premium, [] {
        if (UIManager::TryGetUI<UIPanel_NewShop>()) return UIManager::RefreshUIPanel("UIPanel_NewShop");
        if (const Data now = Now(); now.gems.empty() && now.baskets.empty()) // purchases are locked, nothing is free
            return Toast::ShowScreenFlyTip(Source(), InfoTextColorID::White);
        UIManager::OpenUIPanel("UIPanel_NewShop", UILayer::Popup);
    });
}
