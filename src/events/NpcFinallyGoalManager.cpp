/*
 * Keeps the two gifts of a neighbour's event, the free one for finishing his tasks and the one for
 * sale, and shows them on a main screen icon and a panel. The gifts come from a remote document
 * that is read once. Whether each was had is saved together with the start of the turn it belongs
 * to, and LookAtTurn must bring these flags up to date before they are trusted, which IsOpen does
 * on its way. Finishing the last task stores the end of the turn apart from them, so that an
 * unclaimed gift can still be sent later.
 */
#include "events/NpcFinallyGoalManager.h"
#include "definitions/EconTypes.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/ReadGoods.h"
#include "definitions/Remote.h"
#include "definitions/Rewards.h"
#include "engine/Moments.h"
#include "events/QZEventManager.h"
#include "foundation/Clock.h"
#include "foundation/Convert.h"
#include "foundation/Terms.h"
#include "hud/MainScreen.h"
#include "persistence/Commit.h"
#include "persistence/CommitTogether.h"
#include "persistence/Prefs.h"
#include "persistence/SavedModules.h"
#include "purchases/LiveIcon.h"
#include "purchases/PackSeller.h"
#include "quests/MainGoalsManager.h"
#include "ui/Popups.h"
#include "ui/UIManager.h"

namespace {
constexpr const char *SaveID = "NpcFinallyGoal", *PanelName = "UIPanel_NpcFinallyGoal";
// All of his tasks are done: the end of that turn. 1 where an older version of the game didn't say it.
constexpr const char* Earned = "npc_thanks_earned";

// Of his tasks.
float Share() {
    const auto [done, all] = MainGoalsManager::NpcProgress();
    // At least 1 below the line, so an island without tasks gives 0 and no division by zero.
    return float(done) / float(std::max(1, all));
}
// It stays as long as the island does, so below it stands how many of his tasks are done.
class GoalIcon : public LiveIcon {
public:
    GoalIcon() : LiveIcon("icon_gift", Scenery::Meadow, [] { return ::Share(); }) {}
    void Update() override {
        LiveIcon::Update();
        SetClock(MainGoalsManager::GetNpcEventGoalProgressText());
    }
};
// Who lives on the island: the mayor only comes along, or he is all there is.
constexpr const char* Mayor = "NPC_A";
// The first role that isn't the mayor and has a definition wins, so the order of the roles matters
// when there are several.
std::string HostOf(const QZEventDefinition& event) {
    for (const std::string& role : event.roles)
        if (role != Mayor && MatchObjectDefinition::ContainsKey(role)) return role;
    return Mayor;
}
// So many gems, against those that the shop sells for the same money.
std::string TimesItsPrice(const PremiumCurrencyPackDefinition& pack, double gems) {
    // Gems per unit of money in this pack, divided by the same for the plain one. If the plain
    // pack sells 100 gems for 1 and this one is worth 514 for 2, that is 2.57, cut down to 2.5 so
    // that it never promises too much. Below 1.1 there is no star, nor when either pack lacks the
    // numbers to compare.
    const auto* plain = PremiumCurrencyPackDefinition::GetPackBySaveID("Gems1");
    if (!plain || plain->NumberOfGems < 1 || pack.Cost <= 0) return {};
    const double times = gems / double(pack.Cost) * double(plain->Cost) / plain->NumberOfGems;
    return times < 1.1 ? "" : ValueStar::Times(std::floor(times * 10) / 10);
}
// Throws on a missing text, which ends the whole reading in Read: a document counts completely or
// not at all.
std::string Required(const Json& document, const char* key) {
    const std::string text = document[key].ToText();
    if (text.empty()) throw std::invalid_argument(std::string("\"") + key + "\" is missing");
    return text;
}
} // namespace

const NpcFinallyGoalManager::Gifts* NpcFinallyGoalManager::Read() {
    // Marked as read before the attempt, so a faulty document is tried once and not again at each
    // call. Afterwards the result is either the complete gifts or null.
    if (!std::exchange(isRead, true))
        Guarded("NpcFinallyGoalManager ReadConfig", [&] {
            const Json& document = RemoteConfig::Document("ENPC_Goals_Pack");
            const Json &free = document["free"], &pay = document["pay"];
            Gifts read{.title = Required(document, "title"),
                       .body = Required(document, "tips"),
                       .worth = ConvertExtensions::Double(Required(pay, "value")),
                       .free = ReadGoods(free["rewards"]),
                       .pay = {.OrvelID = Required(pay, "pay_id"), .BundleItems = ReadGoods(pay["rewards"])}};
            if (read.free.empty() || read.pay.BundleItems.empty() || read.pay.PayID() <= 0)
                throw std::invalid_argument("a gift is empty, or has no price");
            // Both gifts are meant for home, whatever target the document gives, since the island
            // goes away with its event.
            for (auto* goods : {&read.free, &read.pay.BundleItems})
                for (RewardItem& reward : *goods) reward.Target = RewardTargetType::Garden;
            read.pay.TakeCost();
            // Last on purpose: anything thrown above leaves the gifts unset, and callers never see
            // half of them.
            gifts = std::move(read);
        });
    return gifts ? &*gifts : nullptr;
}
// Another turn brings both again. Whoever never came back for his gift has it then.
void NpcFinallyGoalManager::LookAtTurn() {
    const QZEventDefinition* event = QZEventManager::GetCurrentNpcEvent();
    const std::int64_t earned = SaveUtils::GetLong(Earned);
    // Without an event the start stays the saved one, so a missing event never looks like a new
    // turn.
    const std::string start = event ? event->when.start.ToGeneralString() : lastStartTimeStr;
    // Two reasons to act: another start than the saved one, or no event while the stored end has
    // passed. A stored 1 means that the end is unknown, so only a new turn can settle that one.
    const bool isNew = start != lastStartTimeStr,
               isOver = earned > 1 && !event && TimerService::UtcNow().UnixSeconds() >= earned;
    if (!isNew && !isOver) return;
    CommitTogether([&] {
        // Must come before the flags change, as it asks whether the gift of the old turn was
        // received. The sending, the deleted key and the new flags go into one commit, so the gift
        // isn't sent a second time at the next look.
        if (earned && !isReceived && Read()) Rewards::Send(gifts->free, EnumEconEarnType::REWARDED);
        SaveUtils::DeleteKey(Earned);
        lastStartTimeStr = start;
        // A new turn makes both gifts open again. When the old one is merely over, the free gift
        // counts as received, because it was sent just now or had already been taken, and isPay
        // keeps its value.
        isReceived = !isNew;
        isPay = isPay && !isNew;
        return true;
    });
}

bool NpcFinallyGoalManager::IsOpen() {
    const QZEventDefinition* event = QZEventManager::Here();
    if (!event || !event->npcEvent) return false;
    // Before anything is answered, as IsReady and Now read isReceived and isPay right after this
    // call.
    Instance().LookAtTurn();
    return Instance().Read();
}
bool NpcFinallyGoalManager::IsReady() {
    return IsOpen() && !Instance().isReceived && MainGoalsManager::IsNpcEventGoalFinish();
}
void NpcFinallyGoalManager::ReceiveReward(const Rewards::From& from) {
    // Asked again at the moment of taking, so a second tap on the button finds the gift received
    // and gives nothing.
    if (!IsReady()) return;
    CommitTogether([&] {
        Instance().isReceived = true;
        Rewards::Send(Instance().gifts->free, EnumEconEarnType::REWARDED, from);
        return true;
    });
    MainScreen::Refresh();
}

// Of this turn.
std::string NpcFinallyGoalManager::PackID() {
    // The start of the turn is part of the ID, such as "NpcFinallyGoal1700000000". So each turn
    // sells a pack of its own, while the seller recognises them all by how they begin.
    const QZEventDefinition* event = QZEventManager::GetCurrentNpcEvent();
    return event ? SaveID + std::to_string(event->when.start.UnixSeconds()) : "";
}
// The order brings its own copy of the goods, and the turn in which it was asked for.
bool NpcFinallyGoalManager::PaySuccess(PaidPack& pack) {
    if (!pack.Give()) return false;
    // First the goods, which come from the order and not from the current gifts. Then the turn is
    // brought up to date, because a new one clears isPay and would wipe a flag set before it. An
    // order from an earlier turn still gives its goods but leaves this turn's pack for sale.
    LookAtTurn();
    if (pack.SaveID == PackID()) isPay = true;
    if (const Ref<PopupUIBase> panel = UIManager::GetUIByPrefabName(PanelName)) panel->Refresh();
    return true;
}

UIPanel_NpcFinallyGoal::Data NpcFinallyGoalManager::Now() {
    const QZEventDefinition* event = QZEventManager::Here();
    // IsOpen is also what makes sure that the gifts have been read: below they are used without
    // another check.
    if (!event || !IsOpen()) return {};
    using State = Pack::State;
    const bool isReady = IsReady();
    const State unclaimed = isReady ? State::Ready : State::Plain;
    // A copy, so that the ID of this turn isn't written into the gifts that are kept.
    PremiumCurrencyPackDefinition pay = gifts->pay;
    pay.SaveID = PackID();
    const std::string host = HostOf(*event);
    UIPanel_NpcFinallyGoal::Data data{.title = Say(gifts->title, MatchObjectDefinition::GetDefinition(host)->Name()),
                                      .body = isReceived ? Say("EnpcGoals/done") : Say(gifts->body),
                                      .npc = host == Mayor ? "NPC_A_Dialog" : event->bannerIcon,
                                      .free = {.name = Say("common.button.free"),
                                               .rewards = gifts->free,
                                               .state = isReceived ? State::Taken : unclaimed,
                                               .taken = Say("window.market.item.claimed")},
                                      .pay = {.name = Say("EnpcGoals/tips3"),
                                              .state = isPay ? State::Taken : State::Premium,
                                              .taken = Say("window.market.item.claimed"),
                                              .worth = TimesItsPrice(pay, gifts->worth),
                                              .product = pay}};
    // Three cases for the free gift: ready gets the button, not yet earned gets the bar and the
    // count, and received gets neither.
    if (isReady) {
        data.free.button = Say("common.button.claim");
        data.free.takeFrom = ReceiveReward;
    } else if (!isReceived) {
        data.free.progress = Share();
        data.free.count = MainGoalsManager::GetNpcEventGoalProgressText();
    }
    return data;
}

void NpcFinallyGoalManager::Install() {
    SavedModules::Add<NpcFinallyGoalManager>("mk_npc_finallygoal");
    PackSeller::Add("neighbour's goal", {.owns = PackSeller::Begins(SaveID),
                                         .paid = [](PaidPack& pack) { return Instance().PaySuccess(pack); },
                                         .doubles = false});
    UIManager::Add<UIPanel_NpcFinallyGoal>([] { return Instance().Now(); });
    Moments::Enter("area entry", "live events", [] { Instance().LookAtTurn(); });
    MainGoalsManager::OnComplete->Connect([](MainGoals&) {
        if (!Game::InAnNpcEventArea()) return;
        // The count doesn't hold the task just completed, hence the one added. With 9 of 10 done
        // before, 10 is not below 10 and this was the last; with 8 it returns.
        const auto [done, all] = MainGoalsManager::NpcProgress(); // before this one
        if (done + 1 < all) return;
        const QZEventDefinition* event = QZEventManager::GetCurrentNpcEvent();
        // Kept as a value of its own so that LookAtTurn can tell an earned gift from an unearned
        // one when the event has gone. Without a known event it stores 1, which never runs out by
        // time.
        SaveUtils::SetLong(Earned, event ? event->when.end.UnixSeconds() : 1);
        MainScreen::Refresh();
        // The condition is part of the request and is checked when its time comes: if the gift was
        // taken meanwhile, the panel doesn't open.
        Popups::Ask("events", [] { return IsReady() && UIManager::OpenUIPanel(std::string(PanelName)); });
    });
    MainScreen::AddIcon({.name = "npcFinallyGoal",
                         .word = "screen.main.gifts",
                         .rank = MainScreen::Events + 30,
                         .area = MainScreen::Neighbours,
                         .open = IsOpen,
                         .dot = [] { return int(IsReady()); },
                         .tap = PanelName,
                         .make = [](Widget& parent, const std::string& name) -> Widget& {
                             return parent.Add<GoalIcon>(name, {LiveIcon::Side, LiveIcon::Side});
                         }});
}
