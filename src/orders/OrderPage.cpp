/*
 * Keeps the list of open orders and moves each one from wanted through being made to finished and
 * handed out. A timer calls ManagerUpdate every second: its first working pass checks the loaded
 * orders against the definitions, later ones let an idle neighbour think of an order. ToProduct
 * takes the goods and starts a timed job, whose end calls OnFinished; Receive puts the dish on the
 * board and removes the order. All() owns the orders, while memory holds what outlasts a single
 * one, and both go through the same Save and Load. Nothing here runs by itself until Install has
 * hooked it in.
 */
#include "orders/OrderPage.h"
#include "board/Board.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "board/Drops.h"
#include "board/SavedThings.h"
#include "bridge/QZAnalyticsHelper.h"
#include "bridge/UPushNotification.h"
#include "definitions/EconTypes.h"
#include "definitions/GameActionHandler.h"
#include "definitions/LvDefinition.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/OrderDefinition.h"
#include "definitions/Remote.h"
#include "definitions/Rewards.h"
#include "definitions/SeasonProductManager.h"
#include "engine/Sequence.h"
#include "foundation/DevTools.h"
#include "foundation/Game.h"
#include "foundation/RandomUtil.h"
#include "foundation/TimerSystem.h"
#include "objects/NPCObject.h"
#include "orders/OrderWarehourse.h"
#include "orders/SeasonChange.h"
#include "persistence/Commit.h"
#include "persistence/ObjectRecord.h"
#include "persistence/SavedModules.h"
#include "purchases/offers/FloatingBalloonManager.h"
#include "ui/AudioManager.h"
#include "ui/GuideGate.h"
#include "ui/Popups.h"
#include "ui/Toast.h"
#include "ui/VibrateSystem.h"

namespace {
// Orders and neighbours are noted by prefab name, not by pointer, so the entries still hold after
// an order has been deleted or loaded anew. The first two are saved; isLookedThrough is not, so
// the check in ManagerUpdate is made again after a restart.
struct Memory {
    std::map<std::string, std::string> lastOrders; // of each neighbour
    std::vector<std::string> shortened;            // orders for which a film was seen
    bool isLookedThrough = false;
};
PerRun<Memory> memory;

// What is left after Finished and Make is an order still in Init, and the stock decides between
// its two looks.
NPCObject::OrderLook LookOf(const OrderPage& page) {
    using enum NPCObject::OrderLook;
    if (page.State() == OrderStateID::Finished) return Finished;
    if (page.State() == OrderStateID::Make) return Making;
    return page.IsPricesFull() ? CanMake : Wanted;
}
// None: there is no room for it.
Ref<DrawnObject> DropCloseTo(const DrawnObject& other, const std::string& name) {
    // Room is checked before anything is created, so a full board leaves no stray object behind.
    // The new thing starts on the other's cell and flies to a free one from there.
    if (Board::Current()->BoardTooFullFor(name)) return {};
    const Ref<DrawnObject> made = DrawnObject::Create(name);
    made->SetRootPosition(other.TargetMetaCell().Center());
    Drops::FlyDropToFreeMetaCell(*made);
    return made;
}
} // namespace

// The job's callback holds this, so an order must stay at one address: All() keeps unique_ptrs,
// and sorting moves only those. The parameter producer has been moved from by the time make is
// built, so the member is passed, which is declared before make and therefore ready.
OrderPage::OrderPage(std::string order, std::string producer)
    : orderPrefabName(std::move(order)),
      producerName(std::move(producer)),
      make(producerName,
           {.notification = PushMessageID::MakeOrder,
            .skipSpend = EnumEconSpendType::BUY_ORDER,
            .clock = TimedJob::Clock::None},
           [this] { OnFinished(); }) {}

OrderPage::List& OrderPage::All() {
    static PerRun<List> all;
    return *all;
}
// A separate list, so callers may delete or receive an order while they walk through it, although
// that erases it from All().
std::vector<Ref<OrderPage>> OrderPage::OrderPages() {
    std::vector<Ref<OrderPage>> pages;
    for (const auto& page : All()) pages.push_back(*page);
    return pages;
}
// The link is the neighbour's prefab name, which IncOrderPages stored as producerName. Null if he
// has no order.
Ref<OrderPage> OrderPage::FindOrder(const NPCObject& npc) {
    const auto found = std::ranges::find(All(), npc.Thing().GetPrefabName(), &OrderPage::producerName);
    return found == All().end() ? nullptr : Ref<OrderPage>(**found);
}
// A finished order outranks one that could be made: with both present the result is the tick.
std::string OrderPage::Waiting() {
    const auto any = [](auto test) { return std::ranges::any_of(All(), test); };
    if (any([](const auto& page) { return page->state == OrderStateID::Finished; })) return "✓";
    return any([](const auto& page) { return page->IsReady(); }) ? "!" : "";
}
std::optional<DateTime> OrderPage::NextEnd() {
    std::optional<DateTime> next;
    for (const auto& page : All())
        if (page->state == OrderStateID::Make && (!next || page->make.End() < *next)) next = page->make.End();
    return next;
}
bool OrderPage::IsReady() const {
    return state == OrderStateID::Finished || (state == OrderStateID::Init && IsPricesFull());
}
const OrderDefinition* OrderPage::GetOrderDefinition() const {
    return OrderDefinition::GetDefinition(orderPrefabName);
}
Ref<NPCObject> OrderPage::GetProducter() const {
    return NPCObject::TryGetNPC(producerName);
}

// ---- Its course

bool OrderPage::IsPricesFull() const {
    const OrderDefinition* order = GetOrderDefinition();
    return order && order->IsPricesFull();
}
// Adds up the lacking units of all goods and multiplies them by the rate. With 5 wanted and 2 held
// of one good, and 1 wanted and 0 held of another, 3 + 1 = 4 units are missing, which makes 12
// gems at a rate of 3. It is 0 for an order without a definition.
int OrderPage::GetLessPricesCrystal() const {
    std::int64_t missing = 0;
    if (const OrderDefinition* order = GetOrderDefinition())
        for (const PrefabItem& price : order->PricesList) missing += OrderWarehourse::Missing(price);
    // Worked out in 64 bits and capped before the cast, so that a large product can't wrap round
    // to a negative price.
    return int(std::min<std::int64_t>(missing * GameNetConfig::Least("order_material_less_pay", 3), INT32_MAX));
}
// The gems are charged before any goods are taken: if the charge fails, the stock is untouched and
// the order is still in Init. Without useGems a short stock is refused before any charge.
bool OrderPage::ToProduct(bool useGems) {
    const OrderDefinition* order = GetOrderDefinition();
    if (!order || state != OrderStateID::Init || (!useGems && !IsPricesFull())) return false;
    const int gems = GetLessPricesCrystal();
    if (gems > 0 && !PrefabItem("Gems", gems).Charge(EnumEconSpendType::BUY_ORDER)) return false;
    // Takes what is there, as the gems cover the rest. For 5 wanted and 2 held, Missing gives 3
    // and 2 are popped; with none held Pop gets 0, refuses and changes nothing.
    for (const PrefabItem& price : order->PricesList)
        OrderWarehourse::Pop(price.name, price.num - OrderWarehourse::Missing(price));
    state = OrderStateID::Make;
    make.Begin(order->Delay);
    QZAnalyticsHelper::TrackEvent_MakeOrder(orderPrefabName, gems);
    return true;
}
// Runs as the callback of make. The state check keeps a repeated call from counting the order
// twice.
void OrderPage::OnFinished() {
    if (state != OrderStateID::Make) return;
    state = OrderStateID::Finished;
    QZAnalyticsHelper::recordCoreAction("order");
    AutoCommit::Soon();
}
bool OrderPage::MayShorten() const {
    return !Contains(memory->shortened, orderPrefabName);
}
// Takes off 5 * 60 = 300 seconds and notes the name, which makes MayShorten refuse the next time.
// The state is tested because the film takes time, and the order may be finished when it ends.
void OrderPage::SkipMinutes() {
    if (state != OrderStateID::Make || !MayShorten()) return;
    memory->shortened.push_back(orderPrefabName);
    make.Shorten(FilmMinutes * 60);
}
// The dish is placed first and the order deleted only afterwards. Without room the method leaves
// early, so the state stays Finished and the player can try again.
Ref<DrawnObject> OrderPage::Receive(bool followIt, const Ref<DrawnObject>& closeTo) {
    constexpr float speed = 0.037f, lookTime = 4; // it wants to be tapped
    const Ref<NPCObject> npc = GetProducter();
    if (state != OrderStateID::Finished || !npc) return {};
    const Ref<DrawnObject> made = closeTo ? DropCloseTo(*closeTo, orderPrefabName)
                                          : DrawnObject::TryDrop_CheckFreeCells(orderPrefabName, npc->Thing());
    if (!made) {
        Toast::TellNoRoom();
        return {};
    }
    if (followIt && made->TargetMetaCell())
        CameraManager::Instance().SwoopTo(made->TargetMetaCell().Center(), {}, speed);
    Popups::LeaveSeen(lookTime);
    AudioManager::Play(AudioPlayID::SpawnResource, npc->Thing().Position2D());
    VibrateSystem::Haptic(HapticType::Selection);
    // Lets the next order for the same dish be shortened again. This has to come before Delete(),
    // which destroys the object that owns orderPrefabName.
    std::erase(memory->shortened, orderPrefabName);
    GameActionHandler::RegisterAction({.type = GameActionTypeID::CompleteOrder, .kind = made->OriginalDefinition()});
    // From here on this no longer exists; the lines below use only locals and a static method.
    Delete();
    TryCreateBallon(npc->Thing().Position2D());
    return made;
}
void OrderPage::TryCreateBallon(WorldPoint at) {
    const bool any = std::ranges::any_of(GetUnlockOrderDefinitions(), &OrderDefinition::IsPricesFull);
    if (!any) FloatingBalloonManager::TryCreateSeeds(at);
}
// Taking the order out of the list destroys it, so the erase has to be the last statement. The job
// is cancelled and the neighbour released before that, while the members can still be read.
void OrderPage::Delete() {
    state = OrderStateID::Delete;
    make.Cancel();
    if (const Ref<NPCObject> npc = GetProducter()) npc->SetNPCState(NPCStateID::Relax);
    AutoCommit::Soon();
    std::erase_if(All(), [this](const auto& page) { return page.get() == this; });
}

// ---- New ones

std::vector<const OrderDefinition*> OrderPage::GetUnlockOrderDefinitions() {
    OrderDefinition::List orders;
    if (SeasonProductManager::CanUseSeasonOrder()) {
        orders = OrderDefinition::SeasonOrderBySeason(GetSeason());
        // A banquet is offered only with its goods in stock, while other season orders need just
        // their prices unlocked.
        std::erase_if(orders, [](const OrderDefinition* order) {
            return !order->IsPricesUnlock() || (order->IsBanquet() && !order->IsPricesFull());
        });
        return orders;
    }
    const WeightDefinitionList goods = LvDefinition::LvResources(), open = LvDefinition::LvOrders();
    const auto grows = [&](const PrefabItem& price) {
        return std::ranges::any_of(goods.Elements(),
                                   [&](const auto& one) { return one.Element == price.name && one.Weight > 0; });
    };
    // An order is open when its own weight is above 0 and each of its goods is listed for the
    // level with a weight above 0. One good that fails rules it out, and a name without a
    // definition is skipped.
    for (const auto& [name, weight] : open.Elements())
        if (const OrderDefinition* order = OrderDefinition::GetDefinition(name);
            order && weight > 0 && std::ranges::all_of(order->PricesList, grows))
            orders.push_back(order);
    return orders;
}

// Somebody who has nothing in mind thinks of something: of what can be made at once, if possible, and not of what he
// had last time.
void OrderPage::IncOrderPages() {
    if (All().size() >= OrderPage_MaxNUmber || GuideGate::IsLegal_Local(SoftGuideType::lockOrder)) return;
    std::vector<Ref<NPCObject>> idle = DrawnObject::GetAllParts<NPCObject>();
    // FindOrder in this test keeps it at one order for each neighbour name, which is what lets
    // FindOrder stop at its first match.
    std::erase_if(idle, [](const Ref<NPCObject>& npc) {
        return npc->NPCState() != NPCStateID::Idle || FindOrder(*npc) || npc->Thing().spawnReplaceEffect ||
               !npc->Thing().OnLivingLand();
    });
    if (idle.empty()) return;
    const Ref<NPCObject> npc = RandomUtil::RandomElement(idle);
    const std::string who = npc->Thing().GetPrefabName();

    OrderDefinition::List wishes = GetUnlockOrderDefinitions();
    // No two neighbours are given the same dish at a time. The list of shortened orders depends on
    // that, as it tells orders apart by dish alone.
    std::erase_if(wishes, [](const OrderDefinition* order) {
        return Contains(All(), order->PrefabName, &OrderPage::orderPrefabName);
    });
    // His last dish is dropped only if there is a choice. From A and B with A last time, B is
    // left; if A is the only wish, he asks for A again.
    if (const auto last = memory->lastOrders.find(who); wishes.size() > 1 && last != memory->lastOrders.end())
        std::erase_if(wishes, [&](const OrderDefinition* order) { return order->PrefabName == last->second; });
    OrderDefinition::List inStock = wishes;
    std::erase_if(inStock, [](const OrderDefinition* order) { return !order->IsPricesFull(); });
    // A full larder makes every second one think of a feast.
    OrderDefinition::List feasts = inStock;
    std::erase_if(feasts, [](const OrderDefinition* order) { return !order->IsBanquet(); });
    // If the draw fails, the feasts are still in inStock among the rest. With one feast among four
    // dishes and an even pick, it comes up in 1/2 + 1/2 * 1/4 = 62.5 percent of cases.
    if (!feasts.empty() && Random::Play().Chance(0.5)) inStock = feasts;
    const OrderDefinition* order = RandomUtil::RandomElement(inStock.empty() ? wishes : inStock);
    if (!order) return;

    memory->lastOrders[who] = order->PrefabName;
    All().push_back(std::make_unique<OrderPage>(order->PrefabName, who));
    // The list stays sorted by the neighbours' names, and OrderPages() hands it out like that. A
    // new order may land between others, so positions in the list don't last.
    std::ranges::stable_sort(All(), {}, [](const auto& one) { return one->producerName; });
    npc->SetNPCState(NPCStateID::Work);
    AutoCommit::Soon();
    constexpr float untilHeard = 0.6f;
    Tweens::After(*npc, untilHeard,
                  [at = npc->Thing().Position2D()] { AudioManager::Play(AudioPlayID::OrderArise, at); });
}

void OrderPage::CheckOrderPagesFromData() {
    const bool isSeason = SeasonProductManager::CanUseSeasonOrder();
    for (const Ref<OrderPage>& page : OrderPages()) {
        const OrderDefinition* order = page->GetOrderDefinition();
        // Only an order that hasn't been begun can be outdated. One that is being made or finished
        // has been paid for, and stays when its season is over.
        const bool isOutdated = isSeason && page->state == OrderStateID::Init &&
                                !(order && order->IsCurSeasonOrder() && order->IsPricesUnlock());
        // The definition is gone but the order was paid for, so the dish is handed over without
        // waiting for the job: as a reward if its kind is known, else by name in SavedThings. This
        // must come before Delete(), which takes the name with it.
        if (!order && page->state != OrderStateID::Init) {
            if (MatchObjectDefinition::ContainsKey(page->orderPrefabName))
                Rewards::Grant({{page->orderPrefabName, 1}}, EnumEconEarnType::ORDER);
            else
                SavedThings::Keep({.prefabName = page->orderPrefabName, .position = Vec3(CameraManager::Position())});
        }
        if (!order || isOutdated) page->Delete();
    }
}
void OrderPage::ManagerUpdate() {
    if (!Game::InHomeCampArea() || Game::State() != GameStateID::InLevel || Game::IsSimulationPaused()) return;
    // exchange sets the flag and returns its old value, so the first pass that gets this far only
    // does the check, and new orders come from the next pass on.
    if (!std::exchange(memory->isLookedThrough, true)) return CheckOrderPagesFromData();
    IncOrderPages();
}

// ---- What is saved

void OrderPage::Save(QZBinaryWriter& writer) {
    constexpr std::size_t most = 29; // films are kept of the last ones only
    // The writes below must keep the order in which Load reads them. A further field needs a
    // higher version here and a test for it there.
    writer.Version(std::uint8_t(4));
    writer(std::uint16_t(All().size()));
    for (const auto& page : All()) {
        // Load reads the zero at the end of the record as an empty list, so it has to stay as long
        // as this format is 2.
        writer.Version(std::uint8_t(2));
        writer(page->orderPrefabName, page->producerName, std::uint8_t(page->state), page->make.SavedEnd(),
               std::int32_t(0));
    }
    writer.Array(memory->lastOrders);
    writer(SeasonChange::Instance().lastOrderTipTime.Ticks());
    const auto& all = memory->shortened;
    // Of 40 names the first 11 are left out and the newest 29 written. With fewer than 29, min
    // makes the copy start at the first one.
    writer.Array(std::vector(all.end() - std::ptrdiff_t(std::min(most, all.size())), all.end()));
}
void OrderPage::Load(QZBinaryReader& reader) {
    All().clear();
    const int version = reader.Version(std::uint8_t(4));
    for (int left = reader.Read<std::uint16_t>(); left > 0; --left) {
        // The whole record is read before it may be skipped, or the next one would be read from
        // the wrong place.
        const int format = reader.Version(std::uint8_t(2));
        std::string order = reader.Read<std::string>(), producer = reader.Read<std::string>();
        const auto state = OrderStateID(reader.Read<std::uint8_t>());
        const auto end = reader.Read<std::uint64_t>();
        std::vector<std::string> more;
        if (format > 1) reader.Array(more);
        const OrderDefinition* row = OrderDefinition::GetDefinition(order);
        // Drops records without a neighbour or with a state from Delete upwards. This also keeps
        // the states in the list within the three names that the dev tools pick from.
        if (producer.empty() || state >= OrderStateID::Delete) continue;
        OrderPage& page = *All().emplace_back(std::make_unique<OrderPage>(std::move(order), std::move(producer)));
        page.state = state;
        // An order whose definition is gone keeps its state but gets no running job, until
        // CheckOrderPagesFromData settles it.
        if (row && state == OrderStateID::Make) page.make.Resume(std::max<std::uint64_t>(1, end), row->Delay);
    }
    // A save of version 1 ends before this; 2 has the last orders, 3 also the time of the season
    // tip, and 4 the shortened orders as well.
    if (version > 1) reader.Array(memory->lastOrders);
    if (version > 2) SeasonChange::Instance().lastOrderTipTime = DateTime::FromTicks(reader.Read<std::int64_t>());
    if (version > 3) reader.Array(memory->shortened);
}

void OrderPage::Install() {
    SavedModules::Add({.key = "mk_page", .save = Save, .load = Load});
    TimerSystem::Instance().OnUpdatePerSecond.Connect([] { Guarded("ManagerUpdate error!", ManagerUpdate); });
    NPCObject::OrderOf.Answer([](const NPCObject& npc) -> std::optional<NPCObject::Order> {
        const Ref<OrderPage> page = FindOrder(npc);
        if (!page) return {};
        return NPCObject::Order{page->orderPrefabName, LookOf(*page)};
    });
    DevTools::AddState("orders", [] {
        constexpr const char* states[] = {"Init", "Make", "Finished"};
        Json::Object pages;
        for (const auto& page : All())
            pages.emplace_back(page->producerName, page->orderPrefabName + " " + states[int(page->state)]);
        return Json(std::move(pages));
    });
}
