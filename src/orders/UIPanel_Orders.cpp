/*
 * Builds the orders window with its three tabs and carries out what the player does there:
 * choosing an order, having it made, shortening it and collecting it. OnRefresh throws the page
 * away and builds it anew; Update asks for that when the text from Seen differs from the one last
 * shown. data.page is the chosen order, and the buttons act on it. ShowOrder notes where the dish
 * and the goods lie in dishAt and goodsAt, from which PlayMakeEffect starts, so a refresh has to
 * come before the effect.
 */
#include "orders/UIPanel_Orders.h"
#include "board/Board.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "board/InputManager.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/OrderDefinition.h"
#include "engine/Sequence.h"
#include "engine/Time.h"
#include "foundation/NumberText.h"
#include "foundation/Terms.h"
#include "motion/Sparkle.h"
#include "motion/Tween.h"
#include "objects/NPCObject.h"
#include "orders/OrderLists.h"
#include "orders/OrderWarehourse.h"
#include "orders/UIPanel_Orders_TipPanel.h"
#include "persistence/Player.h"
#include "quests/NameTag.h"
#include "quests/QuestFinder.h"
#include "quests/UI_Character.h"
#include "ui/AdManager.h"
#include "ui/GuideGate.h"
#include "ui/PointerArrows.h"
#include "ui/Popups.h"
#include "ui/Toast.h"
#include "ui/UIManager.h"

namespace {
PerRun<Ref<OrderPage>> lastPage; // where the player was

// What can be made, else what can be collected, which ends the visit; else where the player was.
Ref<OrderPage> FirstToSee() {
    // min_element returns the first of equals, so putting the last page in front lets it win
    // against others of the same rank. That it is in the list twice then does no harm.
    std::vector<Ref<OrderPage>> all = OrderPage::OrderPages();
    if (*lastPage) all.insert(all.begin(), *lastPage);
    const auto use = [](const Ref<OrderPage>& page) {
        return page->State() == OrderStateID::Finished ? 1 : page->IsReady() ? 0 : 2;
    };
    const auto best = std::ranges::min_element(all, {}, use);
    return best == all.end() ? nullptr : *best;
}

// "2/5", red as long as something is missing.
std::string CountText(const PrefabItem& price) {
    // The stock isn't cut to the price: 7 held of 5 wanted reads "7/5" in green.
    const int held = OrderWarehourse::GetMaterialCount(price.name);
    return std::string(held < price.num ? "[D8321F]" : "[2E8B3D]") + NumberText::Whole(held) + "[-]/" +
           std::to_string(price.num);
}

// Each thing with its "x2"; of a single one the picture says enough.
std::string RewardsText(const OrderDefinition& order, const char* between) {
    std::string text;
    for (const RewardItem& one : order.Rewards) {
        text += (text.empty() ? "" : between) + ("<sprite name=" + one.PrefabName + ">");
        if (one.Num > 1) text += "x" + std::to_string(one.Num);
    }
    return text;
}
std::string FaceOf(const OrderPage& page) {
    return NPCObject::SkinOf(page.producerName + "_Icon");
}

// One of the orders: who wants what, and what it brings. A tick or a mark says what can be done.
class UI_Order_Item : public Button {
public:
    UI_Order_Item(const OrderPage& page, bool isOn) : page(page) {
        style = &Skin::Style(isOn ? Look::CardGold : Look::Card);
    }
    void Awake() override {
        constexpr float face = 104, dish = 118, words = 44, mark = 46;
        Rect room = Area().Inside(12);
        const Rect corner = room.AtRight(mark).AtTop(mark);
        // Words are cut off the bottom first, and the two halves for face and dish share what is
        // left. The corner was taken from the full card and may lie over the dish.
        if (const OrderDefinition* order = page->GetOrderDefinition())
            Add<Label>("rewardsIcon", room.CutBottom(words), RewardsText(*order, " "), Skin::Dark(Skin::Note))
                .caption.pictureSize = 1.6f;
        const std::vector<Rect> halves = room.Columns(2);
        Add<Thing>("product", halves[1].Moved(0, -4).Middle(dish, dish), page->orderPrefabName);
        Add<Sprite>("npc", halves[0].Middle(face, face), FaceOf(*page));
        if (page->State() == OrderStateID::Finished)
            Add<Sprite>("state", corner, "icon_Tick");
        else if (page->State() == OrderStateID::Make)
            Add<Sprite>("state", corner, "icon_Clock");
        else if (page->IsPricesFull())
            Add<Dot>("ready", corner.AtRight(Dot::Side).AtTop(Dot::Side));
    }

private:
    Ref<const OrderPage> page;
};

// How far an order has come.
class TimeBar : public ProgressBar {
public:
    explicit TimeBar(const OrderPage& page) : ProgressBar(Look::Sky), page(page) {}
    void Draw(const Brush& brush) override {
        // With 300 seconds in all and 75 left the bar stands at 1 - 75 / 300 = 0.75. max keeps a
        // job of 0 seconds from dividing by zero, and once the order is gone the bar stays where
        // it was.
        if (page) Set(1 - float(page->make.SecondsLeft()) / float(std::max(1, page->make.Seconds())));
        ProgressBar::Draw(brush);
    }

private:
    Ref<const OrderPage> page;
};

// Where another order will lie: a plate that nobody has filled yet.
class EmptyPlace : public Box {
public:
    EmptyPlace() : Box(Skin::Style(Look::Inset)) {}
    void Awake() override {
        constexpr float dish = 118;
        Add<Sprite>("dish", Area().Middle(dish, dish), "RC_A", Tint{.look = Tint::Look::Outline})
            .GetObject()
            .SetAlpha(0.4f);
    }
};
} // namespace

void UIPanel_Orders::OpenBy(const NPCObject& npc) {
    if (GuideGate::Lesson() == "UnlockOrder") return; // something else lies before the first order
    // A finished order is handed out on the spot, without the window. In other cases the window
    // opens on his order, or with none if he has no wish, and then OnRefresh picks one.
    const Ref<OrderPage> page = OrderPage::FindOrder(npc);
    if (page && page->State() == OrderStateID::Finished)
        page->Receive(false);
    else
        UIManager::OpenUIPanel<UIPanel_Orders>({page});
}

void UIPanel_Orders::InitPanel() {
    room = AddWindow({1500, 930}, Look::Coral, Say("screen.orders.title"));
    const std::vector<std::string> pages{"<sprite name=icon_Orders>" + Say("screen.orders.title"),
                                         "<sprite name=RC_A>" + Say("screen.orders.recipes"),
                                         "<sprite name=PR_C5>" + Say("screen.orders.larder")};
    // CutTop takes the tabs' strip out of room, so from here on room is the space for the page
    // that OnRefresh builds.
    tabs = Container().Add<TabRow>("tabs", room.CutTop(TabRow::Height), pages);
    tabs->onSelect = [this](int) { OnRefresh(); };
}
void UIPanel_Orders::OnRefresh() {
    // The page is built anew as a whole, so nothing may hold on to its parts across a refresh;
    // PlayMakeEffect looks the dish up by name for that reason.
    if (content) Scene::Instance().Destroy(content->GetObject());
    if (!data.page) data.page = FirstToSee();
    *lastPage = data.page;
    shown = Seen();
    // The button that ends the waiting for gems compares this time with the tap, to ignore one
    // that was meant for the page before.
    refreshedAt = Time::UnscaledNow();
    content = Container().Add<Panel>("page", room);
    // The page has its own coordinates. Places noted while it is built need room.centre added
    // before they fit the container, as in PlayMakeEffect.
    const Rect inside(room.Size());
    if (tabs->Selected() == 1)
        OrderLists::ShowRecipes(*content, inside);
    else if (tabs->Selected() == 2)
        OrderLists::ShowLarder(*content, inside);
    else
        ShowOrders(*content, inside);
}
// Puts what the page depends on into one text, so that a single comparison tells whether it is out
// of date: the tab, each order with its state and whether it is free or its goods are there, and
// the chosen one with its price. A change that isn't in this text doesn't redraw the page.
std::string UIPanel_Orders::Seen() const {
    std::string look = std::to_string(tabs->Selected());
    for (const Ref<OrderPage>& one : OrderPage::OrderPages()) {
        look += one->orderPrefabName + std::to_string(int(one->State()));
        if (one->make.IsInFreeTime())
            look += "free";
        else if (one->IsPricesFull())
            look += "full";
    }
    return look + (data.page ? data.page->orderPrefabName + std::to_string(data.page->make.SkipPrice().num) : "");
}
// Closing the window is a moment for seeds to come, at the place the camera looks at.
// TryCreateBallon does nothing while some open order has its goods in stock.
void UIPanel_Orders::OnRemove() {
    OrderPage::TryCreateBallon(CameraManager::Position());
}
// Not under a finger, whose button would be gone before it is lifted.
void UIPanel_Orders::Update() {
    if (content && !InputManager::IsDown() && shown != Seen()) OnRefresh();
}

// ---- What they want

void UIPanel_Orders::ShowOrders(Panel& page, Rect room) {
    page.Add<Box>("inset", room.Inside(-8, -6), Skin::Style(Look::Inset)); // as that of the lists
    if (!data.page) {
        room = room.Middle(room.Width() - 2 * Skin::Padding, 460);
        page.Add<Thing>("dish", room.CutTop(300), "RC_A").hasGlow = true;
        page.Add<Label>("label_NoOrder", room.CutTop(80), Say("window.orders.message.orders.empty"),
                        Skin::Dark(Skin::Speech, TextStyle::Align::Centre, Skin::Quiet));
        page.Add<Label>("_Lbl_NoOrder", room, Say("window.market.description.ingredients"),
                        Skin::Dark(Skin::Body, TextStyle::Align::Centre, Skin::Quiet));
        return;
    }
    // All places are there from the first order on, so that nothing moves when more of them come.
    constexpr int columns = 2, rows = OrderPage::OrderPage_MaxNUmber / columns;
    room = room.Inside(Skin::Tabs);
    const std::vector<Ref<OrderPage>> all = OrderPage::OrderPages();
    // Runs on across the rows, so the orders fill the places from left to right and the rest
    // become empty plates. With 4 orders two of the 2 * 3 places stay empty.
    std::size_t next = 0;
    for (const Rect& row : room.CutLeft(430, Skin::Cards).Rows(rows, Skin::Tabs))
        for (const Rect& place : row.Columns(columns, Skin::Tabs)) {
            if (next == all.size()) {
                page.Add<EmptyPlace>("empty", place);
                continue;
            }
            // The handler gets a copy of the reference, as the local list is gone by the time of a
            // tap.
            const Ref<OrderPage> one = all[next++];
            page.Add<UI_Order_Item>("UI_Order_Item", place, *one, one == data.page).onClick = [this, one] {
                data.page = one;
                OnRefresh();
            };
        }
    ShowOrder(page, room);
}
// On the left the dish and who would like it, on the right what it takes and what it brings.
void UIPanel_Orders::ShowOrder(Panel& page, Rect room) {
    constexpr float foot = 104, person = 136, overlap = 44, tag = 0.76f, title = 96, gain = 134, tick = 54;
    const OrderDefinition* order = data.page->GetOrderDefinition();
    // Without a definition there is nothing to draw, and so no button that could start anything
    // either.
    if (!order) return;
    page.Add<Box>("bubble", room, Skin::Style(Look::Bubble));
    room = room.Moved(0, 3).Inside(30, 22);
    // The buttons get their strip first; the sizes below are worked out from the height that is
    // left.
    ShowButtons(page, room.CutBottom(foot, Skin::Cards));

    // The dish is a square bound by height and width alike. In a room 900 wide and 500 high it may
    // be 500 - 136 + 44 = 408 by height and 432 by width, so it gets 408.
    const float side = std::min(room.Height() - person + overlap, room.Width() * 0.48f);
    Rect left = room.CutLeft(side, Skin::Padding);
    const Rect dish = left.AtBottom(room.Height() - person + overlap).Middle(side, side);
    dishAt = dish.centre;
    if (data.page->State() == OrderStateID::Finished) page.Add<Rays>("rays", dish.Middle(side * 1.25f, side * 1.25f));
    Thing& product = page.Add<Thing>("productIcon", dish, order->PrefabName);
    product.hasGlow = true;
    product.scale = 1.08f;
    Rect speaker = left.AtTop(person);
    page.Add<Sprite>("npcIcon", speaker.CutLeft(person, Skin::Pair), FaceOf(*data.page));
    const std::string& who = data.page->producerName;
    // Without a definition the tag shows the neighbour's prefab name.
    const MatchObjectDefinition* neighbour = MatchObjectDefinition::GetDefinition(who);
    NameTag& name =
        page.Add<NameTag>("label_npc", speaker, neighbour ? neighbour->Name() : who, StoryPerson::ColourOf(who));
    // The tag is laid out at full size and then drawn at 0.76, so its limit is divided by that. A
    // space of 304 allows 304 / 0.76 = 400 before scaling. Without this, long names would be
    // squeezed sooner than they need.
    const float width = std::min(name.Width() + 2, speaker.Width() / tag);
    name.Put(speaker.AtLeft(width * tag).Middle(width, 104));
    name.GetObject().SetScale(tag);

    page.Add<Label>("label_Name", room.CutTop(title), order->Name(), Skin::Dark(44, TextStyle::Align::Left));
    Rect plate = room.CutBottom(gain, Skin::Cards);
    page.Add<Box>("gain", plate, Skin::Style(Look::Inset));
    plate = plate.Inside(Skin::Cards, Skin::Tabs);
    page.Add<Label>("label_Get", plate.CutTop(36), Say("window.orders.button.convert"),
                    Skin::Dark(Skin::Body, TextStyle::Align::Centre, Skin::Quiet));
    Label& rewards = page.Add<Label>("rewardsIcon", plate, RewardsText(*order, " "), Skin::Dark(Skin::Speech));
    rewards.caption.pictureSize = order->Rewards.size() > 2 ? 1.6f : 1.9f;
    rewards.caption.leastShare = 0.5f; // its pictures are too high for two lines

    // Counts and missing goods matter only before the order is begun. Afterwards the goods are
    // paid for, and the stock says nothing about this order any more.
    const bool isWaiting = data.page->State() == OrderStateID::Init;
    // Counting at least two keeps a single good from taking the whole width.
    const float count = std::max(2.f, float(order->PricesList.size()));
    // Solves count * card + (count - 1) * gap = width for card. With 4 goods, a width of 390 and a
    // gap of 10, it is 400 / 4 - 10 = 90, and 4 * 90 + 3 * 10 is 390 again. Few goods stop at 170.
    const float card = std::min(170.f, (room.Width() + Skin::Tabs) / count - Skin::Tabs);
    // Emptied here and filled in the order of PricesList, as PlayMakeEffect pairs the two by
    // index.
    goodsAt.clear();
    for (const PrefabItem& price : order->PricesList) {
        const Rect place = room.CutLeft(card, Skin::Tabs).Middle(card, std::min(room.Height(), card * 1.2f));
        goodsAt.push_back(place.centre);
        const bool isThere = !isWaiting || OrderWarehourse::Missing(price) == 0;
        Pane& need = page.Add<Pane>("needResObj", place, Skin::Style(Look::Card));
        Thing& goods = need.Add<Thing>("needResIcon", need.Area().Moved(0, 3).Inside(10), price.name,
                                       isWaiting ? CountText(price) : "");
        if (!isWaiting) goods.GetObject().SetAlpha(0.5f); // they are in the dish
        if (isThere) need.Add<Sprite>("tick", need.Area().AtRight(tick).AtTop(tick).Moved(10, 10), "icon_Tick");
    }
}
void UIPanel_Orders::ShowButtons(Panel& page, Rect room) {
    constexpr float make = 340;
    const OrderPage& order = *data.page;
    // Wanted and finished orders share one button, and Make() tells the two apart by the state at
    // the time of the tap.
    if (order.State() != OrderStateID::Make) {
        const bool isDone = order.State() == OrderStateID::Finished;
        PushButton& button = page.Add<PushButton>("btn_Make", room.Middle(make, 92),
                                                  isDone || order.IsPricesFull() ? Look::Leaf : Look::Sun,
                                                  Say(isDone ? "common.button.claim" : "common.button.produce"));
        button.onClick = [this] { Make(); };
        constexpr double collects = 5; // seconds
        // Set once, when the first order is seen finished, so that further refreshes don't begin
        // the five seconds again. 0 means that it hasn't been seen yet.
        if (isDone && first == data.page && firstUntil == 0) firstUntil = Time::UnscaledNow() + collects;
        const double until = isDone && first == data.page ? firstUntil : 0;
        const bool isFirst = GuideGate::IsLegal_Local(SoftGuideType::firstOrder);
        // The arrow asks its condition again while it is there, so it goes when the time is up
        // without a refresh. isFirst is copied and holds until the page is built anew.
        if (isFirst || until > Time::UnscaledNow()) // from aside: above lie the goods
            UI_ArrowAlways::Show(button)
                .SetRotation(-90)
                .SetShowByCondition([=] { return isFirst || Time::UnscaledNow() < until; })
                .GetObject()
                .SetPosition({make / 2 + 54, 0});
        return;
    }
    // The time runs where the button was that began it: a second tap there must neither pay nor start a film. Beside
    // it lies what makes it shorter, all on one bar. Gems aren't asked for where the last seconds are free.
    constexpr float clock = 56, words = 176, widest = 844;
    room = room.Middle(std::min(room.Width(), widest), room.Height());
    page.Add<Box>("bar", room, Skin::Style(Look::Card));
    room = room.Moved(0, 3).Inside(14, 10);
    // What the clock and the words leave is shared by the two buttons, less a gap for each. In a
    // room 816 wide that is (816 - 56 - 176) / 2 = 292, minus the gap.
    const float side = (room.Width() - clock - words) / 2 - Skin::Cards;
    const bool isFree = order.make.IsInFreeTime();
    // A film is offered only while it helps: not in the free last seconds, not twice for one
    // order, and not before the player's level and the ads allow it.
    const bool hasFilm =
        !isFree && order.MayShorten() && PlayerLevel() >= AdManager::FromLevel && AdManager::CanShowAD_Normal();
    // Each cut shrinks room, and the time bar below takes what remains. So the buttons come first,
    // and without a film the bar grows into its place.
    const Rect price = isFree ? room.CutRight(side, Skin::Cards) : room.CutLeft(side, Skin::Cards);
    const Rect film = hasFilm ? room.CutRight(side, Skin::Cards) : Rect(); // else the time has its room
    page.Add<PriceButton>("btn_BuildCost", price, order.make.SkipPrice(), Skin::Value).onClick = [this] {
        // Another order may just have come, and moved this below a finger that taps on.
        constexpr double hurry = 1.5;
        if (data.page && (data.page->make.IsInFreeTime() || Time::UnscaledNow() > refreshedAt + hurry))
            data.page->make.Skip();
    };
    const Rect time = room.Middle(room.Width(), 50);
    page.Add<TimeBar>("time", time, order);
    page.Add<Sprite>("clock", room.AtLeft(clock).Middle(clock, clock).Moved(-6, 0), "icon_Clock");
    Countdown::On(page.Add<Label>("label_TimeCount", time.Inside(clock - 6, 0), "", Skin::OverMap(Skin::Value)),
                  {.end = order.make.End(), .form = TimeText::GetFormatCountDownTime_Two});
    if (!hasFilm) return;
    // With less than 5 * 60 = 300 seconds left the film finishes the order, so the button says so;
    // from 300 on it names the minutes.
    const std::string gain = order.make.SecondsLeft() < OrderPage::FilmMinutes * 60
                                 ? Say("window.daily.quest.task.button.done")
                                 : "-" + Say("Script/Time_Minute_Unit", OrderPage::FilmMinutes);
    page.Add<PushButton>("btn_ad", film, Look::Sky, "<sprite name=icon_AD>" + gain, Skin::Value).onClick = [this] {
        // The order is held by the callback itself, as the player may have chosen another before
        // the film is over. It is tested because it may be gone by then, and SkipMinutes checks
        // its state once more.
        AdManager::PlayAd(AdManager::ADTag::Order, [order = data.page] {
            if (order) order->SkipMinutes();
        });
    };
}

// The goods go into the dish.
void UIPanel_Orders::PlayMakeEffect() {
    constexpr float side = 130, seconds = 0.55f, apart = 0.12f, left = 0.4f;
    const OrderDefinition* order = data.page->GetOrderDefinition();
    // Bounded by both lists, so places and prices are paired safely by index; an order without a
    // definition lets nothing fly.
    for (std::size_t i = 0; order && i < std::min(goodsAt.size(), order->PricesList.size()); ++i) {
        // The flying pictures hang on the container and not on the page, so a refresh in the
        // middle of their flight doesn't remove them.
        Object& goods =
            Container()
                .Add<Thing>("orderTipIcon", Rect(room.centre + goodsAt[i], {side, side}), order->PricesList[i].name)
                .GetObject();
        // Each sets off 0.12 seconds after the one before. Of three goods the last starts at 0.24
        // and lands at 0.24 + 0.55 = 0.79.
        Tweens::New(goods)
            .Unscaled()
            .Wait(apart * float(i))
            .Append(goods, seconds, MoveTo(Vec3(room.centre + dishAt)), InOutQuad)
            .Join(goods, seconds, ScaleTo({left, left}))
            .OnEnd([&goods] { Scene::Instance().Destroy(goods); });
    }
    // Waits just as long as the last of the goods needs, so that the dish jumps when it arrives.
    Tweens::New(*this).Unscaled().Wait(seconds + apart * float(goodsAt.size() - 1)).Call([this] {
        // The page may have been built anew or show another tab by now, so the dish is looked for
        // at this moment, and nothing happens if there is none.
        const Ref<Object> dish = content ? content->GetObject().Find("productIcon") : nullptr;
        if (!dish) return;
        Tween::PunchScale(*dish, "made", 0.5f, {0.1f, 0.1f});
        Sparkle::Burst(*dish->Get<Thing>());
    });
}

// When the goods are in the dish, the next order that can be made comes by itself, unless the player has chosen one.
// Never one that is finished: the same button would collect it then, under a finger that taps on.
void UIPanel_Orders::GoOn() {
    // Up to five goods have landed by then: 0.55 + 4 * 0.12 = 1.03 seconds.
    constexpr float seconds = 1.1f;
    // made keeps the order that was begun. If data.page is another one after the wait, the player
    // has moved on himself.
    Tweens::New(*this).Unscaled().Wait(seconds).Call([this, made = data.page] {
        const std::vector<Ref<OrderPage>> all = OrderPage::OrderPages();
        const auto next = std::ranges::find_if(
            all, [](const Ref<OrderPage>& one) { return one->State() == OrderStateID::Init && one->IsPricesFull(); });
        const bool isChosen = !(data.page == made) || tabs->Selected() != 0 || InputManager::IsDown();
        // If the order just begun is finished already, the view stays with it so that it can be
        // collected.
        if (isChosen || next == all.end() || (made && made->IsReady())) return;
        data.page = *next;
        OnRefresh();
    });
}

namespace {
// What is missing needn't be bought when all of it stands ripe on the land.
bool LeadToGoods(const OrderPage& page) {
    // Needs an order that has a definition; ShowOrder draws no button for one without.
    const std::vector<PrefabItem>& prices = page.GetOrderDefinition()->PricesList;
    // A good that isn't missing passes with none ripe, as 0 is enough for 0.
    const auto isThere = [](const PrefabItem& price) {
        return OrderWarehourse::Ripe(price.name) >= OrderWarehourse::Missing(price);
    };
    // Looks for a thing that bears something still missing, so that the player isn't led to goods
    // he has enough of.
    const auto holds = [&](const DrawnObject& thing) {
        return std::ranges::any_of(prices, [&](const PrefabItem& price) {
            return OrderWarehourse::Missing(price) > 0 && OrderWarehourse::CountIn(thing, price.name) > 0;
        });
    };
    // The search comes second, so nobody is led anywhere while some good isn't ripe in sufficient
    // number.
    const bool isLed = std::ranges::all_of(prices, isThere) && QuestFinder::FindPrefabByDrawnObjectCondition(holds);
    if (isLed) Toast::ShowTip(Say("screen.orders.ripe"), InfoTextColorID::White);
    return isLed;
}
} // namespace

void UIPanel_Orders::Make() {
    if (!data.page) return;
    if (data.page->State() == OrderStateID::Finished) {
        const Ref<NPCObject> npc = data.page->GetProducter();
        if (!npc) return;
        // Room is checked while the window is still open. On a full board the player only gets the
        // message, and the window stays.
        if (Board::Current()->BoardTooFullFor(data.page->orderPrefabName)) return Toast::TellNoRoom();
        CloseBtnClickedEvent();
        // It stays his until it is seen flying from his house: whatever happens meanwhile, it is there once.
        constexpr float untilSeen = 0.25f;
        Popups::LeaveSeen(2 * untilSeen);
        // The wait hangs on the neighbour and not on this window, which has just been closed, and
        // the order is passed along for the same reason.
        Tweens::After(*npc, untilSeen, [page = data.page] {
            // Only the first dish moves the camera. The others land beside it, and the loop stops
            // at the first that can't be placed, since the board is then too full; what is left
            // stays finished.
            const Ref<DrawnObject> dish = page ? page->Receive(true) : Ref<DrawnObject>();
            if (!dish) return;
            // All that is finished comes with it, and lands there, too, where the view goes.
            for (const Ref<OrderPage>& one : OrderPage::OrderPages())
                if (one->State() == OrderStateID::Finished && !one->Receive(false, dish)) break;
        });
        return;
    }
    if (data.page->IsPricesFull()) {
        if (data.page->ToProduct(false)) {
            // Has to be asked before the lesson is ended below. ShowButtons uses first to point at
            // this order once it is finished.
            if (GuideGate::IsLegal_Local(SoftGuideType::firstOrder)) first = data.page;
            // The refresh fills goodsAt and dishAt for the effect that follows.
            OnRefresh();
            PlayMakeEffect();
            GoOn();
        }
        GuideGate::Unlock_Local(SoftGuideType::firstOrder);
        return;
    }
    // The very first one leads to the bed where its goods grow.
    if (GuideGate::IsLegal_Local(SoftGuideType::firstOrder)) {
        // Without a bed there is nothing to lead to, so the lesson is ended; otherwise each
        // further tap would come back to this place and only close the window.
        const auto& beds = DrawnObject::GetDefObject("PR_C4");
        if (beds.empty())
            GuideGate::Unlock_Local(SoftGuideType::firstOrder);
        else
            CameraManager::Instance().SwoopTo(beds.front()->Position2D(), {}, 0.05f);
        CloseBtnClickedEvent();
    } else if (LeadToGoods(*data.page))
        CloseBtnClickedEvent();
    else
        UIManager::OpenUIPanel<UIPanel_Orders_TipPanel>({data.page}, UILayer::Popup, ShowUIType::AddFirst, false);
}
