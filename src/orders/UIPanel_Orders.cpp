#include "orders/UIPanel_Orders.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/OrderDefinition.h"
#include "definitions/SeasonProductManager.h"
#include "foundation/Terms.h"
#include "objects/NPCObject.h"
#include "orders/OrderWarehourse.h"
#include "persistence/Player.h"
#include "ui/GuideGate.h"
#include "ui/UIManager.h"

namespace {
std::string Say(const char* term, const auto&... arguments) {
    return ScriptLocalization::Get(term, arguments...);
}
std::string NameOf(const std::string& thing) {
    const auto* kind = MatchObjectDefinition::GetDefinition(thing);
    return kind ? kind->Name() : thing;
}
// "2/5", red as long as something is missing.
std::string CountText(const PrefabItem& price) {
    const int held = OrderWarehourse::GetMaterialCount(price.name);
    return std::string(held < price.num ? "[D8321F]" : "[2E8B3D]") + std::to_string(held) + "[-]/" +
           std::to_string(price.num);
}

// One of the orders, with who wants it. A tick or a mark says what can be done.
class UI_Order_Item : public Button {
public:
    UI_Order_Item(const OrderPage& page, bool isOn) : page(page) {
        style = &Skin::Style(isOn ? Look::CardGold : Look::Card);
    }
    void Awake() override {
        Rect room = Area().Inside(12);
        Add<Sprite>("npc", room.AtLeft(64).AtTop(64), page->producerName + "_Icon");
        Add<Thing>("product", room.Inside(26, 6).Moved(22, -4), page->orderPrefabName);
        const char* mark = page->State() == OrderStateID::Finished ? "icon_Tick"
                           : page->State() == OrderStateID::Make   ? "icon_Clock"
                                                                   : nullptr;
        if (mark) Add<Sprite>("state", room.AtRight(44).AtTop(44), mark);
        if (page->State() == OrderStateID::Init && page->IsPricesFull())
            Add<Dot>("ready", room.AtRight(Dot::Side).AtTop(Dot::Side));
    }

private:
    Ref<const OrderPage> page;
};
} // namespace

void UIPanel_Orders::OpenBy(const NPCObject& npc) {
    const Ref<OrderPage> page = OrderPage::FindOrder(npc);
    if (page && page->State() == OrderStateID::Finished)
        page->Receive(false);
    else
        UIManager::OpenUIPanel<UIPanel_Orders>({page});
}

void UIPanel_Orders::InitPanel() {
    room = AddWindow({1500, 880}, Look::Coral, Say("screen.orders.title"));
    const std::vector<std::string> pages{"<sprite name=icon_Orders>" + Say("screen.orders.title"),
                                         "<sprite name=RC_A>" + Say("screen.orders.recipes"),
                                         "<sprite name=PR_C5>" + Say("screen.orders.larder")};
    tabs = Container().Add<TabRow>("tabs", room.CutTop(TabRow::Height), pages);
    tabs->onSelect = [this](int) { OnRefresh(); };
}
void UIPanel_Orders::OnRefresh() {
    if (page) Scene::Instance().Destroy(page->GetObject());
    const std::vector<Ref<OrderPage>> all = OrderPage::OrderPages();
    if (!data.page && !all.empty()) data.page = all.front();
    shown = Seen();
    page = Container().Add<Panel>("page", room);
    const Rect inside(room.Size());
    if (tabs->Selected() == 1)
        ShowRecipes(*page, inside);
    else if (tabs->Selected() == 2)
        ShowLarder(*page, inside);
    else
        ShowOrders(*page, inside);
}
std::string UIPanel_Orders::Seen() const {
    std::string look = std::to_string(tabs->Selected());
    for (const Ref<OrderPage>& one : OrderPage::OrderPages())
        look += one->orderPrefabName + std::to_string(int(one->State())) +
                (one->make.IsInFreeTime() ? "free"
                 : one->IsPricesFull()    ? "full"
                                          : "");
    return look + (data.page ? data.page->orderPrefabName + std::to_string(data.page->make.SkipPrice().num) : "");
}
void UIPanel_Orders::Update() {
    if (page && shown != Seen()) OnRefresh();
}

// ---- What they want

void UIPanel_Orders::ShowOrders(Panel& page, Rect room) {
    if (!data.page) {
        page.Add<Label>("label_NoOrder", room, Say("window.orders.message.orders.empty"),
                        Skin::Dark(Skin::Speech, TextStyle::Align::Centre, Skin::Quiet));
        return;
    }
    constexpr float columns = 2, rows = 3, width = 220;
    room = room.Inside(Skin::Pair);
    const std::vector<Ref<OrderPage>> all = OrderPage::OrderPages();
    Rect list = room.CutLeft(width * columns, Skin::Padding);
    std::size_t next = 0;
    for (const Rect& row : list.Rows(int(rows), Skin::Tabs))
        for (const Rect& place : row.Columns(int(columns), Skin::Tabs)) {
            if (next == all.size()) break;
            const Ref<OrderPage> one = all[next++];
            page.Add<UI_Order_Item>("UI_Order_Item", place, *one, one == data.page).onClick = [this, one] {
                data.page = one;
                OnRefresh();
            };
        }
    ShowOrder(page, room);
}
void UIPanel_Orders::ShowOrder(Panel& page, Rect room) {
    const OrderDefinition* order = data.page->GetOrderDefinition();
    if (!order) return;
    page.Add<Box>("inset", room, Skin::Style(Look::Inset));
    room = room.Inside(Skin::Cards);
    Rect head = room.CutTop(210, Skin::Pair);
    page.Add<Sprite>("npcIcon", head.CutLeft(190, Skin::Cards), data.page->producerName + "_Icon");
    page.Add<Thing>("productIcon", head.CutRight(190), order->PrefabName).hasGlow = true;
    page.Add<Label>("label_npc", head.CutTop(head.Height() / 2), NameOf(data.page->producerName),
                    Skin::Dark(Skin::Body, TextStyle::Align::Left, Skin::Quiet));
    page.Add<Label>("label_Name", head, NameOf(order->PrefabName), Skin::Dark(Skin::Speech, TextStyle::Align::Left));

    ShowButtons(page, room.CutBottom(96, Skin::Pair));
    std::string rewards = Say("window.orders.button.convert");
    for (const RewardItem& one : order->Rewards)
        rewards += "  <sprite name=" + one.PrefabName + ">" + std::to_string(one.Num);
    Label& label = page.Add<Label>("rewardsIcon", room.CutBottom(64, Skin::Pair), rewards, Skin::Dark(Skin::Value));
    label.caption.pictureSize = 2;
    const bool isWaiting = data.page->State() == OrderStateID::Init;
    const int count = int(order->PricesList.size());
    std::size_t i = 0;
    for (const Rect& place : room.Middle(float(count) * 190, room.Height()).Columns(count, Skin::Cards)) {
        const PrefabItem& price = order->PricesList[i++];
        page.Add<Pane>("needResObj", place, Skin::Style(Look::Card))
            .Add<Thing>("needResIcon", Rect(place.Size()).Inside(10), price.name, isWaiting ? CountText(price) : "");
    }
}
void UIPanel_Orders::ShowButtons(Panel& page, Rect room) {
    const OrderPage& order = *data.page;
    if (order.State() != OrderStateID::Make) {
        const bool isDone = order.State() == OrderStateID::Finished;
        page.Add<PushButton>("btn_Make", room.Middle(320, 92), isDone || order.IsPricesFull() ? Look::Leaf : Look::Sun,
                             Say(isDone ? "common.button.claim" : "common.button.produce"))
            .onClick = [this] { Make(); };
        return;
    }
    page.Add<Sprite>("clock", room.CutLeft(70, Skin::Pair).Middle(64, 64), "icon_Clock");
    Countdown::On(page.Add<Label>("label_TimeCount", room.CutLeft(190), "", Skin::Dark(Skin::Speech)),
                  {.end = order.make.End(), .clock = TimedJob::Now, .form = TimeText::GetFormatCountDownTime_Two});
    page.Add<PriceButton>("btn_BuildCost", room.CutRight(250, Skin::Cards), order.make.SkipPrice()).onClick = [this] {
        if (data.page) data.page->make.Skip();
    };
    constexpr int adLevel = 6;
    if (order.make.IsInFreeTime() || !order.MayShorten() || QZUserModel::Player::Instance().curentLevel < adLevel ||
        TimedJob::FilmToShorten() != TimedJob::Film::Ready)
        return;
    page.Add<PushButton>("btn_ad", room.CutRight(200), Look::Sky, "<sprite name=icon_AD>-5m").onClick = [this] {
        TimedJob::WatchFilm(data.page->make.Name(), [order = data.page] {
            if (order) order->Shorten();
        });
    };
}

// The very first one leads to the bed where its goods grow.
void UIPanel_Orders::Make() {
    if (!data.page) return;
    const bool isFirst = GuideGate::IsLegal_Local(SoftGuideType::firstOrder);
    if (data.page->State() == OrderStateID::Finished) {
        if (data.page->Receive(true)) CloseBtnClickedEvent();
    } else if (data.page->IsPricesFull()) {
        data.page->ToProduct(false);
        GuideGate::Unlock_Local(SoftGuideType::firstOrder);
    } else if (!isFirst) {
        UIManager::OpenUIPanel<UIPanel_Orders_TipPanel>({data.page}, UILayer::Popup, ShowUIType::AddFirst, false);
    } else {
        CloseBtnClickedEvent();
        const auto& beds = DrawnObject::GetDefObject("PR_C4");
        if (beds.empty())
            GuideGate::Unlock_Local(SoftGuideType::firstOrder);
        else
            CameraManager::Instance().SwoopTo(beds.front()->Position2D(), {}, 0.05f);
    }
}

// ---- What they ever want, and what there is

void UIPanel_Orders::ShowRecipes(Panel& page, const Rect& room) {
    const bool isSeason = SeasonProductManager::CanUseSeasonOrder();
    const OrderDefinition::List orders =
        isSeason ? OrderDefinition::SeasonOrderBySeason(GetSeason()) : OrderDefinition::GetNewBirdOrder();
    const auto fill = [orders, isSeason](ListRow& row, int i) {
        const OrderDefinition& order = *orders[std::size_t(i)];
        const bool isOpen = isSeason || order.OpenLevel <= QZUserModel::Player::Instance().curentLevel;
        constexpr std::size_t most = 3;
        for (std::size_t k = most; k-- > 0;) {
            const bool isNeeded = isOpen && k < order.PricesList.size();
            Thing& need = row.AtRight<Thing>("needRes" + std::to_string(k), 70);
            need.Show(isNeeded);
            if (!isNeeded) continue;
            need.Set(order.PricesList[k].name);
            need.count.text = std::to_string(order.PricesList[k].num);
        }
        row.Set({.name = NameOf(order.PrefabName),
                 .picture = order.PrefabName,
                 .note = isOpen ? "" : Say("common.message.level", order.OpenLevel),
                 .look = isOpen ? Look::Card : Look::CardOff});
    };
    page.Add<LongList<ListRow>>("recipes", room, Vec2{620, ListRow::Height}, fill).SetCount(orders.size());
}
void UIPanel_Orders::ShowLarder(Panel& page, const Rect& room) {
    const std::vector<OrderWarehourse::Grid> goods = OrderWarehourse::GetWarehouseList();
    auto& list = page.Add<LongList<GoodsCard>>("ingredients", room, Vec2{200, 230}, [goods](GoodsCard& card, int i) {
        const auto& [kind, count] = goods[std::size_t(i)];
        const bool sleeps =
            SeasonProductManager::CanUseSeasonOrder() && !SeasonProductManager::IsCurSeasonProduct(*kind);
        card.Set({.name = kind->Name(),
                  .picture = kind->PrefabName,
                  .note = std::to_string(count),
                  .look = sleeps ? Look::CardOff : Look::Card});
    });
    list.empty.text = Say("window.market.description.ingredients");
    list.SetCount(goods.size());
}

void UIPanel_Orders_TipPanel::InitPanel() {
    const OrderDefinition* order = data.page ? data.page->GetOrderDefinition() : nullptr;
    if (!order) return;
    std::vector<Goods> missing;
    for (const PrefabItem& price : order->PricesList)
        if (const int count = price.num - OrderWarehourse::GetMaterialCount(price.name); count > 0)
            missing.push_back({.name = std::to_string(count), .picture = price.name});
    const Rect room = AddMessage({.title = Say("screen.orders.missing"), .more = 190});
    Container().Add<GoodsRow>("missing", room, std::move(missing));
    AddAnswer(
        "btn_Buy", Look::Grape,
        Say("common.button.buyFor", "<sprite name=icon_Crystals>" + std::to_string(data.page->GetLessPricesCrystal())),
        [page = data.page] {
            if (page) page->ToProduct(true);
        });
}
