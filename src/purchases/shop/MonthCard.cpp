/*
 * Sells the monthly basket, hands out its goods day by day and tells the player when it is empty.
 * The pass itself lives in ShopSaveUnit; ToBuy(), ToClaim() and AtItsEnd() only read it to fill
 * the three panels, and OnTheShelf() does so for the shop. A paid order arrives in Begin(), which
 * either starts the pass or remembers the order in next until the running one is used up;
 * BeginNext() then asks for it again. ShowWhatIsNew() decides which panel opens by itself, and
 * Install() connects all this with the shop, the seller, the popups and the change of day.
 */
#include "purchases/shop/MonthCard.h"
#include "bridge/Region.h"
#include "engine/Moments.h"
#include "engine/Sequence.h"
#include "engine/Text.h"
#include "foundation/DevTools.h"
#include "foundation/Game.h"
#include "foundation/SceneAttachment.h"
#include "foundation/Terms.h"
#include "foundation/TimerSystem.h"
#include "hud/PipManager.h"
#include "persistence/DayCounter.h"
#include "persistence/Player.h"
#include "purchases/Billing.h"
#include "purchases/InnerMetrics.h"
#include "purchases/PackSeller.h"
#include "purchases/shop/ShopSaveUnit.h"
#include "purchases/shop/UIPanel_NewShop.h"
#include "purchases/StoreVisits.h"
#include "ui/Popups.h"
#include "ui/Toast.h"
#include "ui/UIManager.h"
#include "ui/WorldValue.h"

// ---- The panels

namespace {
// Seconds. The tweens and the routines that wait for them share these, so the wait ends with the
// movement.
constexpr float ComesIn = 0.35f, GoesIn = 0.3f;
} // namespace
void StarryPanel::AddStars() {
    m_GO_Stars = Add<TitleStars>("m_GO_Stars", Area());
    m_GO_Stars->GetObject().SetOrder(1); // behind the window
}
void StarryPanel::Slide(bool comes) {
    const Vec2 below{0, -1.3f * size.y};
    const Vec3 above{0, 0.4f * size.y};
    const Ease ease = comes ? OutBack : InBack;
    const float seconds = comes ? ComesIn : GoesIn;
    // A panel may be closed while it is still coming in. Without this, two tweens would pull at
    // the same shift.
    Tweens::Instance().KillOf(Container());
    // Set before the tween takes its first step, so that the window isn't seen in its place for a
    // moment.
    Container().motion.shift = comes ? below : Vec2();
    // In a panel 1000 high the window starts 1300 below, at t = 0, and is in place at t = 1.
    // OutBack runs a little beyond 1 before it settles, which lifts the window slightly too high
    // and lets it sink back.
    const auto move = [=](Panel& panel, float t) { panel.motion.shift = below * (comes ? 1 - t : t); };
    // Unscaled, like the RealSeconds in the routines: the window also moves while the game's time
    // stands still.
    Tweens::New(Container()).Unscaled().Append(Container(), seconds, move, ease);
    Object& stars = m_GO_Stars->GetObject();
    Tweens::Instance().KillOf(stars);
    // Only on the way in. On the way out the stars leave from wherever they are.
    if (comes) stars.SetPosition(above);
    Tweens::New(stars).Unscaled().Append(stars, seconds, MoveTo(comes ? Vec3() : above), ease);
}
Routine StarryPanel::ShowPopupTween() {
    Slide(true);
    co_await RealSeconds{ComesIn};
}
Routine StarryPanel::HidePopupTween() {
    Slide(false);
    co_await RealSeconds{GoesIn};
}

void UIPanel_MonthCard::OnRefresh() {
    ShowPacks(room, data.packs, "UI_MonthCard_");
    const std::string gift = Inline(data.free) + " " + Say("common.button.free");
    // GetOrAdd finds the button of the last refresh by its name, so there is never a second one;
    // its reward and onClick are set anew each time.
    PushButton& free = Container().GetOrAdd<PushButton>("m_Btn_FreeItem", stage.AtBottom(84), Look::Leaf, gift);
    free.Show(bool(data.free));
    free.onClick = [this, &free] {
        data.takeFree(UIPoint(free.GetObject().World().position.XY()));
        // Asks for the data again, and with the gift taken the button hides itself.
        Refresh();
    };
}

namespace {
// One of thirty.
class UI_MonthCard_Item : public Button {
public:
    // The same box is used again at each refresh, so everything is set in every state, also the
    // plain alpha and the empty tint; otherwise the look of yesterday would remain. The number
    // counts from 1.
    void Set(int number, UIPanel_MonthCard_Claim::Day day) {
        using Day = UIPanel_MonthCard_Claim::Day;
        const bool isToday = day == Day::Today, isOver = day == Day::Claimed || day == Day::Missed;
        style = &Skin::Style(isToday ? Look::CardGold : isOver ? Look::CardOff : Look::Card);
        Rect room = Area().Moved(0, 3).Inside(6, 8);
        GetOrAdd<Label>("m_Lbl_Day", room.CutTop(34)).caption = {
            std::to_string(number), Skin::Dark(Skin::Body, TextStyle::Align::Centre, isOver ? Skin::Faint : Skin::Ink)};
        const float side = std::min(room.Width(), room.Height());
        Sprite& picture = GetOrAdd<Sprite>("gift", room.Middle(side, side));
        picture.name = day == Day::Claimed ? "icon_Tick" : "icon_gift";
        picture.GetObject().SetAlpha(day == Day::Coming ? 0.6f : 1);
        picture.tint = day == Day::Missed ? Tint{.look = Tint::Look::Locked} : Tint{};
    }
};
} // namespace

void UIPanel_MonthCard_Claim::InitPanel() {
    AddStars();
    room = AddOffer(data.offer, {1500, 860});
}
void UIPanel_MonthCard_Claim::OnRefresh() {
    constexpr int columns = 10;
    const bool isReady = Contains(data.days, Day::Today);
    // Shared by the button and all the days: a tap on any day takes today's goods, and when there
    // are none to take, it does nothing.
    const auto claim = [this, isReady] {
        if (!isReady) return;
        // The goods fly from the button, even if a day was tapped.
        const Ref<Object> button = Container().GetObject().Find("m_Btn_Claim");
        data.claim(UIPoint(button->World().position.XY()));
        Refresh();
    };
    Rect rest = room;
    Rect today = rest.CutBottom(190, Skin::Cards);
    int next = 0;
    const int count = int(data.days.size());
    // Rounded up to whole rows: 30 days make (30 + 9) / 10 = 3 rows, and 31 would make 4.
    for (const Rect& row : rest.Rows((count + columns - 1) / columns, Skin::Pair))
        for (const Rect& place : row.Columns(columns, Skin::Pair)) {
            // Leaves only the inner loop; in a last row that isn't full, the other places stay
            // empty.
            if (next == count) break;
            // next is raised here, so from now on it is the number that is shown: the day at index
            // 0 becomes "day_1".
            const Day day = data.days[std::size_t(next++)];
            auto& box = Container().GetOrAdd<UI_MonthCard_Item>("day_" + std::to_string(next), place);
            box.Set(next, day);
            box.onClick = claim;
        }
    Rect right = today.CutRight(360, Skin::Cards);
    Countdown::On(Container().GetOrAdd<Label>("m_Lbl_nextTime", right.CutBottom(48), "",
                                              Skin::Dark(Skin::Body, TextStyle::Align::Centre, Skin::Quiet)),
                  {.end = data.next,
                   .form =
                       [](double seconds) {
                           return Say("SceneUI/PremiumShop/MonthlyCard/Desc5") + " " +
                                  TimeText::GetFormatCountDownTime(seconds);
                       },
                   .atEnd = [this] { Refresh(); }});
    PushButton& button = Container().GetOrAdd<PushButton>("m_Btn_Claim", right.Middle(right.Width(), 108), Look::Leaf,
                                                          Say("common.button.claim"));
    // Only the look changes. The button can still be tapped, and claim itself turns that away.
    button.SetLook(isReady ? Look::Leaf : Look::Off);
    button.onClick = claim;
    Container().GetOrAdd<Contents>("m_RewardGrid", today).Set(data.rewards);
}

void UIPanel_MonthCard_End::InitPanel() {
    const std::string term = "SceneUI/PremiumShop/MonthlyCard/";
    Rect room = AddMessage({.title = Say(term + "Desc3"),
                            .text = Say(term + "Desc4"),
                            .look = Look::Sun,
                            .picture = data.picture,
                            .more = 290});
    Container()
        .Add<ProgressBar>("_Lbl_Days", room.CutTop(44, Skin::Cards).Middle(420, 44), Look::Sun)
        .Set(float(data.collected) / float(std::max(1, data.days)),
             std::to_string(data.collected) + "/" + std::to_string(data.days));
    Container().Add<Contents>("_Grid", room.Inside(20, 0)).Set(data.rewards);
    AddAnswer("_Btn_Buy", Look::Leaf, Say("common.button.ok"), data.buy);
}

// ---- What they show

namespace {
// The first isn't the name of its class: UIPanel_MonthCard is entered under it in Install(), and
// whoever opens or closes that panel has to use it too.
constexpr const char *Buy = "UIPanel_BuyMonthCard", *Claim = "UIPanel_MonthCard_Claim", *End = "UIPanel_MonthCard_End",
                     *Shop = "UIPanel_NewShop";
std::string Title() {
    return Say("SceneUI/PremiumShop/MonthlyCardTitle");
}
std::string PictureOf(const DailyPass& pass) {
    const auto* pack = PremiumCurrencyPackDefinition::GetPackBySaveID(pass.SaveId);
    // A pass from an older save has no SaveId, and a pack may have left the catalogue; both get
    // the common picture.
    return pack ? pack->IconName() : "MonthCard_Small";
}

// One that was paid while another is running waits at the store until that one is empty.
struct NextBasket {
    std::string saveID, account;
};
// Not saved. After a restart it is filled again when the order comes once more and Begin() turns
// it down.
const PerRun<NextBasket> next;
const PremiumCurrencyPackDefinition* Next() {
    // Bound to the account that paid, so another one on the same device sees no waiting basket.
    return OrderBook::IsMine(next->account) ? PremiumCurrencyPackDefinition::GetPackBySaveID(next->saveID) : nullptr;
}
// True when there is one, and its turn has come. The store brings it; or the book of orders, if another progress has
// had it before.
bool BeginNext() {
    if (ShopSaveUnit::HasDailyPass() || !Next()) return false;
    // Only sets the asking in motion and returns at once. The true tells the caller to hold back
    // its own offers, as the basket itself arrives later through Begin(). The goods that are
    // missing are given only in a home area, but the orders are asked for anywhere.
    Tweens::After(SceneAttachment::Instance(), 0.1f, [] {
        if (Game::InAHomeArea()) Billing::GiveMissing();
        Billing::AskForOrders();
    });
    return true;
}

bool IsBasket(const PremiumCurrencyPackDefinition* pack) {
    // This decides what is shown for sale. Which seller takes the payment is decided in Install()
    // by SubscriptionDays, so a new basket needs both the tag and the days.
    return pack->IsCurrencyPack && Contains(pack->Tags, "monthcard");
}
bool IsAnyAwaited() {
    return std::ranges::any_of(Table<PremiumCurrencyPackDefinition>::All(), [](const auto* pack) {
        return IsBasket(pack) && StoreVisits::Instance().IsAwaited(pack->PayID());
    });
}
// While one may be on its way, no other is sold.
std::vector<Pack> Baskets() {
    std::vector<Pack> packs;
    // Building the list can have an effect: if a paid basket is due, this asks for it.
    // IsAnyAwaited() is then not needed any more.
    const bool isOnItsWay = BeginNext() || IsAnyAwaited();
    for (const auto* pack : Table<PremiumCurrencyPackDefinition>::All()) {
        if (!IsBasket(pack)) continue;
        const bool isLarge = pack->SaveID == "dailypass2";
        packs.push_back({.name = Say(pack->Name),
                         .note = Say("SceneUI/PremiumShop/MonthlyCard/Desc2"),
                         .picture = pack->IconName(),
                         .state = isLarge ? Pack::State::Premium : Pack::State::Ready,
                         .mark = isLarge ? "icon_Hot" : "",
                         .product = *pack});
    }
    if (isOnItsWay)
        for (Pack& pack : packs) {
            // They stay in the list but can't be bought; a tap explains the wait instead of
            // starting a second payment.
            pack.state = Pack::State::Locked;
            pack.take = [] { Toast::ShowScreenTipFlyTip(Say("window.shop.waits")); };
        }
    return packs;
}
// Something for whoever only looks.
std::vector<Pack> CoinsOfTheDay() {
    // Once the coins are taken, the shelf has nothing to show until they can be claimed again.
    if (!ShopSaveUnit::CanClaimFreeReward()) return {};
    return {{.name = Say("common.button.free"),
             .picture = "icon_Coins",
             .rewards = {ShopSaveUnit::FreeReward},
             .state = Pack::State::Ready,
             .button = Say("common.button.claim"),
             .takeFrom =
                 [](const Rewards::From& from) {
                     Billing::GiftTaken();
                     ShopSaveUnit::ClaimFreeReward(from);
                 },
             .leavesPicture = true}};
}
UIPanel_MonthCard::Data ToBuy() {
    return {.offer = {.title = Title(), .text = Say("Dialogs/DailyPassConfirm_Title"), .hero = "icon_MonthCard"},
            .packs = Baskets(),
            .free = ShopSaveUnit::CanClaimFreeReward() ? ShopSaveUnit::FreeReward : RewardItem(),
            .takeFree = ShopSaveUnit::ClaimFreeReward};
}

// He is told once that it is empty: when he has closed it, or else the next time that he plays.
bool ShowEnd() {
    // The opening stands last because it is the only step that does something. It is noted as told
    // only if the panel did open; otherwise the next occasion tries again.
    if (!ShopSaveUnit::CanShowMonthCardEnd() || !Game::CanMakePurchase() || !UIManager::OpenUIPanel(End)) return false;
    ShopSaveUnit::RecordShowMonthCardRenewals();
    return true;
}

UIPanel_MonthCard_Claim::Data ToClaim() {
    using enum UIPanel_MonthCard_Claim::Day;
    const DailyPass* pass = ShopSaveUnit::Pass();
    // With no days in it, the panel finds no Today and never calls the missing claim.
    if (!pass) return {.offer = {.title = Title()}};
    // Counted from 0 and the same before and after the claim. On the first of 30 days it is 30 -
    // 30 - 0 = 0, and when that is taken, 30 - 29 - 1 = 0. After the end it is 30, so every day
    // lies behind it.
    const int today = pass->ToDay();
    const auto stateOf = [&](int day) {
        if (day > today) return Coming;
        // Today can't be missed yet: it is either ready or claimed.
        if (day == today) return pass->HasGemsToCollectToday() ? Today : Claimed;
        return ShopSaveUnit::Instance().HasClaimed(day) ? Claimed : Missed;
    };
    std::vector<UIPanel_MonthCard_Claim::Day> days;
    for (int i = 0; i < pass->TotalDaysStartedWith; ++i) days.push_back(stateOf(i));
    return {.offer = {.title = Title(), .hero = PictureOf(*pass)},
            .next = today + 1 < pass->TotalDaysStartedWith ? TimerService::Tomorrow() : DateTime(),
            .rewards = pass->GoodsOfADay(),
            .days = std::move(days),
            .claim = ShopSaveUnit::CollectToday,
            .closed = [] {
                // A basket that is already paid goes first; the player isn't told that his is
                // empty when the next one is about to begin.
                if (!BeginNext()) Popups::Ask("month card", ShowEnd);
            }};
}

UIPanel_MonthCard_End::Data AtItsEnd() {
    const DailyPass* pass = ShopSaveUnit::Pass();
    if (!pass) return {};
    std::vector<RewardItem> all = pass->GoodsOfADay();
    // What he really took, not what he could have had: 25 gems a day and 28 days collected make
    // 700.
    for (RewardItem& item : all) item.Num *= pass->DaysCollected;
    return {.picture = PictureOf(*pass),
            .collected = pass->DaysCollected,
            .days = pass->TotalDaysStartedWith,
            .rewards = std::move(all),
            .buy = [] { UIManager::OpenUIPanel(Buy); }};
}

std::vector<Pack> OnTheShelf() {
    const DailyPass* pass = ShopSaveUnit::Pass();
    // An empty pass can still be there, as the panel at the end needs it. That is why
    // HasDailyPass() decides here and not the pointer.
    if (!ShopSaveUnit::HasDailyPass()) {
        std::vector<Pack> packs = Baskets();
        for (Pack& pack : packs) pack.note = Say("Dialogs/DailyPassConfirm_Title");
        if (ServerlessConnect::IsCN()) // where the shop has no large one
            std::erase_if(packs,
                          [](const Pack& pack) { return pack.product.AppleProductID == "com.hollowby.monthlycard.2"; });
        return packs;
    }
    const std::string left = Say("window.worker.timeLeft") + std::to_string(pass->DaysLeft()) + Say("UI/Time/Day");
    const bool isReady = pass->HasGemsToCollectToday();
    std::vector<Pack> packs{{.name = Title(),
                             .note = std::string(Text::Trim(left)),
                             .picture = PictureOf(*pass),
                             .rewards = pass->GoodsOfADay(),
                             .state = isReady ? Pack::State::Ready : Pack::State::Plain,
                             .dot = isReady ? "!" : "",
                             .button = Say(isReady ? "common.button.claim" : "common.button.showme"),
                             .take = [] {
                                 // The goods aren't given from the shelf. The shop makes room for
                                 // the claim panel, where they are taken.
                                 UIManager::CloseUIPanel(Shop);
                                 MonthCard::OpenClaim();
                             }}};
    // Shown beside the running one, so that the player sees that his second payment isn't lost.
    if (const auto* paid = Next())
        packs.push_back({.name = Say(paid->Name),
                         .note = Say("window.shop.monthly.next"),
                         .picture = paid->IconName(),
                         .rewards = paid->Goods()});
    return packs;
}

// ---- What it does by itself

bool Begin(PaidPack& pack) {
    // The pass refuses while it can't be started. The false leaves the order open, so that the
    // store can bring it again, and next remembers whose it is; the shop is redrawn to show it as
    // waiting.
    if (!ShopSaveUnit::Event_BuyDailyPass(pack)) {
        *next = {.saveID = pack.SaveID, .account = OrderBook::Account()};
        OfferPanel::ShowWhatIsTrue<UIPanel_NewShop>();
        return false;
    }
    *next = {};
    // Has to be read before the panels are closed. Whoever has one of them open is waiting for his
    // basket and sees it at once; an order that comes at another time queues up with the other
    // popups.
    const bool isWaiting = UIManager::GetUIByPrefabName(Buy) || UIManager::GetUIByPrefabName(Shop);
    UIManager::CloseUIPanel(Buy);
    UIManager::CloseUIPanel(Shop);
    if (isWaiting)
        MonthCard::OpenClaim();
    else
        Popups::Ask("month card", MonthCard::OpenClaim);
    return true;
}
// Each new day, and whenever the player begins to play. What was asked for yesterday may come only today, when the
// device has slept. Whoever had a basket then is sold none, though it is empty by now.
bool ShowWhatIsNew(bool isHis) {
    static const PerRun<DateTime> offered;
    const DateTime today = TimerService::Today();
    // The date is noted before the panel opens, so the claim panel comes by itself once a day in
    // each run, and a second call on the same day ends here.
    if (ShopSaveUnit::DailyPassReceiveInToday())
        return std::exchange(*offered, today) != today && UIManager::OpenUIPanel(Claim);
    // A running pass that has nothing left for today needs no panel, and a paid one that is on its
    // way rules out any offer.
    if (ShopSaveUnit::HasDailyPass() || BeginNext() || !Game::CanMakePurchase()) return false;
    if (ShowEnd()) return true;
    // Who has just begun is left in peace.
    constexpr int fromLevel = 4;
    // Once() uses up the day as it answers, so it comes after all the other conditions. If it
    // stood first, a player below level 4 would spend the day's offer without seeing it.
    return !isHis && PlayerLevel() >= fromLevel && !InnerMetrics::Instance().FirstSession.IsToday() &&
           DayCounter("monthcard_shown").Once() && UIManager::OpenUIPanel(Buy);
}
void Ask() {
    if (!Game::InAHomeArea()) return;
    // Read now and handed on as a copy, because the pass may run out before the popup has its
    // turn.
    const bool isHis = ShopSaveUnit::HasDailyPass();
    const char* sale = Popups::HasPlayed() ? "offers" : "basket of the day";
    Popups::Ask(isHis ? "month card" : sale, [isHis] { return ShowWhatIsNew(isHis); });
}
} // namespace

void MonthCard::OpenClaim() {
    // Asked again here because the call may come from the queue of popups, some time after the
    // purchase.
    if (ShopSaveUnit::HasDailyPass()) UIManager::OpenUIPanel(Claim);
}
void MonthCard::Install() {
    ShopSaveUnit::Install();
    UIManager::Add<UIPanel_MonthCard>(ToBuy, Buy);
    UIManager::Add<UIPanel_MonthCard_Claim>(ToClaim);
    UIManager::Add<UIPanel_MonthCard_End>(AtItsEnd);
    // This seller takes every pack with days in it, whatever its tags are.
    PackSeller::Add(
        "monthly card",
        {.owns = [](const auto& pack) { return pack.SubscriptionDays > 0; }, .paid = Begin, .doubles = false});
    UIPanel_NewShop::AddShelf("month card", {.rank = 20, .packs = OnTheShelf});
    UIPanel_NewShop::AddShelf("coins of the day", {.rank = 30, .packs = CoinsOfTheDay});
    PipManager::Add("btn_Diamond_Add", [] { // the shop has it
        return ShopSaveUnit::DailyPassReceiveInToday() || ShopSaveUnit::CanClaimFreeReward();
    });
    // The day may have begun while he was on an island. Nothing is sold to him for that.
    Moments::Enter("area entry", "area tasks", [isFirst = true]() mutable {
        // The area is checked first, so a start on an island doesn't use up isFirst. The first
        // entry to a home area asks in any case, and later ones only if there is a pass.
        if (Game::InAHomeArea() && (std::exchange(isFirst, false) || ShopSaveUnit::HasDailyPass())) Ask();
    });
    // Ask() checks the area itself, so midnight on an island passes quietly, and the area entry
    // makes up for it for whoever has a pass.
    TimerSystem::Instance().RefreshOnNextDay.Connect(Ask);
    DevTools::AddCommand("basket", "the monthly one: none, today (not taken yet), or so many days are left",
                         [](const std::string& what) {
                             // The two words are tried before the number; anything else is refused
                             // with an error.
                             if (what == "none")
                                 ShopSaveUnit::Debug_ClearDailyPass();
                             else if (what == "today")
                                 ShopSaveUnit::Debug_SetTodayAsNotCollected();
                             else if (const auto days = Text::ToWhole<int>(what))
                                 ShopSaveUnit::Debug_SetDaysLeft(*days);
                             else
                                 throw std::invalid_argument("no such basket: " + what);
                         });
    // Whoever has gone to the store, and comes back without an answer, finds none for sale.
    TimerSystem::Instance().OnUpdatePerSecond.Connect([isAwaited = WorldValue<bool>()]() mutable {
        // isAwaited lives in the lambda from one second to the next, which is why the lambda is
        // mutable.
        if (!Game::IsSimulationPausedWithoutUI()) isAwaited.Changes(IsAnyAwaited());
    });
}
