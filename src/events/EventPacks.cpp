/*
 * Offers two packs for each event and hands over what was paid for. The first appears when a
 * certain item is made on the island, the second for a limited time when energy gets dear. Save
 * keys hold what has been shown, when the second ends and how often each was paid; IsOffered reads
 * them for both the icons and the popups. Whoever changes them must therefore do so before calling
 * Offer. A paid pack goes through Paid, which gives its things during the event and gems
 * otherwise.
 */
#include "events/EventPacks.h"
#include "board/DrawnObject.h"
#include "bridge/AnalyticsUtils.h"
#include "bridge/QZAnalyticsHelper.h"
#include "definitions/LiveEvent.h"
#include "energy_ads/EnergyShop.h"
#include "events/QZEventManager.h"
#include "foundation/Terms.h"
#include "foundation/TimerSystem.h"
#include "hud/MainScreen.h"
#include "persistence/Commit.h"
#include "persistence/DayCounter.h"
#include "persistence/Prefs.h"
#include "purchases/LiveIcon.h"
#include "purchases/offers/UIPanel_GiftBag.h"
#include "purchases/PackSeller.h"
#include "ui/Popups.h"
#include "ui/UIManager.h"
#include "ui/WorldValue.h"

namespace {
using Event = QZEventDefinition;
using Which = EventPacks::Which;

// Here the key goes by the event's id, while ShownKey goes by its level. For an id "x" the two
// packs count under sk_pay_x_pack and sk_pay_x_pack2.
std::string PaidKey(const Event& event, Which which) {
    return "sk_pay_" + event.id + (which == Which::First ? "_pack" : "_pack2");
}
std::string ShownKey(const Event& event) {
    return "sk_showpack_" + event.level;
}
std::string EndKey(const Event& event) {
    return "sk_showpack_" + event.id + "_pack2";
}
// Of the last time that the second one came.
DateTime LastEnd(const Event& event) {
    // A missing or unreadable entry becomes the empty DateTime, which TryOpenEventPack2 takes to
    // mean that the pack hasn't come yet.
    const DateTime end = DateTime::Parse(SaveUtils::GetString(EndKey(event))).value_or(DateTime());
    // One that a wrong clock has left lies too far off.
    return end > TimerService::UtcNow() + event.packs[Which::Second].duration ? DateTime() : end;
}
DateTime EndOf(const Event& event, Which which) {
    // The second pack has its own end but can't outlast the event: with five hours to run and
    // three left of the event, it ends in three.
    return which == Which::First ? event.when.end : std::min(LastEnd(event), event.when.end);
}

// Who brings it: a neighbour his own, the mayor what helps out with energy.
std::string PortraitOf(const Event& event, Which which) {
    return which == Which::Second ? "NPC_A_Dialog" : event.npcEvent ? event.bannerIcon : "NPC_H_Dialog";
}

// Whose pack it is, also one that the server has given another number since it was paid.
const Event* Find(const PremiumCurrencyPackDefinition& pack) {
    for (const EventTypeID type : {EventTypeID::Type_NpcEvnet, EventTypeID::Type1_ResourceCollection})
        if (const Event* event = QZEventManager::Of(type); event && event->PackID(pack.OrvelID) == pack.SaveID)
            return event;
    return nullptr;
}
std::string TurnOf(const PremiumCurrencyPackDefinition& pack) {
    const Event* found = Find(pack);
    const LiveEvent* event = found ? LiveEvent::Of(found->Type()) : nullptr;
    // Empty when no event claims the pack. Paid takes an empty turn as no objection and then looks
    // only at whether the event is live.
    return event ? event->Key() : "";
}
// Its things are worth nothing when the event is over by now, or the next one has begun.
bool Paid(PaidPack& pack) {
    const Event* event = Find(pack);
    const bool isOn = event && event->IsLive() && (pack.turn.empty() || pack.turn == TurnOf(pack));
    // Nothing below may run if giving fails: the pack would count as paid, and its offer would
    // vanish, without the player having anything.
    if (!(isOn ? pack.GiveAndThank() : pack.GiveGems())) return false;
    for (const Which which : {Which::First, Which::Second}) {
        // Counted only if the things themselves were given. This count is what makes IsOffered
        // withdraw the pack, so after gems alone the offer is left as it was.
        if (!isOn || event->packs[which].product.SaveID != pack.SaveID) continue;
        const std::string key = PaidKey(*event, which);
        SaveUtils::SetInt(key, SaveUtils::GetInt(key) + 1);
        if (event->npcEvent)
            QZAnalyticsHelper::AdjustEventTrack(which == Which::First ? "event_npc_packgems" : "event_npc_packpy");
        break;
    }
    if (isOn) AnalyticsUtils::TrackActivityEvent(event->type, pack.SaveID, pack.Cost, true);
    QZAnalyticsHelper::AdjustEventTrack("event_buy_ticket");
    UIPanel_GiftBag::CloseAfter(pack);
    MainScreen::Refresh();
    return true;
}

// Counts by the product's SaveID, so the two packs of an event are counted apart as long as their
// IDs differ.
DayCounter Looks(const Event& event, Which which) {
    return DayCounter("offer_" + event.packs[which].product.SaveID);
}
// Unless he opens it himself before that.
void Offer(const Event& event, Which which) {
    Popups::Ask("offers", [&event, which] {
        // Asked when its turn comes, so it checks again whether the pack is still offered. Opening
        // stands last, as it counts as a look itself and so keeps the same offer from coming up
        // unasked again.
        return EventPacks::IsOffered(event, which) && Looks(event, which).Count() == 0 &&
               EventPacks::Open(event, which);
    });
}
void OfferFirst(DrawnObject& made) {
    const Event* event = QZEventManager::Here();
    if (!event || made.GetPrefabName() != event->showPackNeedItem || SaveUtils::HasKey(ShownKey(*event))) return;
    // Has to be set before Offer, because IsOffered wants this key for the first pack. It also
    // lets a second item of the same kind pass without effect.
    SaveUtils::SetString(ShownKey(*event), "True");
    AutoCommit::Soon();
    MainScreen::Refresh();
    Offer(*event, Which::First);
}

void AddIcons() {
    for (const EventTypeID type : {EventTypeID::Type1_ResourceCollection, EventTypeID::Type_NpcEvnet})
        for (const Which which : {Which::First, Which::Second}) {
            const bool isNpc = type == EventTypeID::Type_NpcEvnet;
            // Captures the type and not the event: the icon stays registered while events come and
            // go, so the present one is looked up at each call.
            const auto isOpen = [type, which] {
                const Event* event = QZEventManager::Of(type);
                return event && EventPacks::IsOffered(*event, which);
            };
            MainScreen::AddIcon(
                {.name = std::string(isNpc ? "npc_event_pack" : "event_pack") + (which ? "2" : ""),
                 .called =
                     [=] {
                         // The name may be asked for when no event is on, and is empty then. The
                         // picture further down keeps the same rule.
                         const Event* event = QZEventManager::Of(type);
                         return event ? Say(event->packs[which].title) : "";
                     },
                 .rank = MainScreen::Sales - 1 - which, // beside its event: the last one offered is in sight
                 .area = isNpc ? MainScreen::Neighbours : MainScreen::Event,
                 .open = isOpen,
                 .ends = [=] { return std::optional(EndOf(*QZEventManager::Of(type), which)); },
                 .tap = [=] { EventPacks::Open(*QZEventManager::Of(type), which); },
                 .make = LiveIcon::Maker(
                     [=] {
                         const Event* event = QZEventManager::Of(type);
                         return event ? event->packs[which].icon : "";
                     },
                     Scenery::Harvest)});
        }
}
} // namespace

bool EventPacks::IsOffered(const Event& event, Which which) {
    // Being paid once is enough to end an offer. For the second pack TryOpenEventPack2 puts the
    // count back to zero.
    if (!Game::CanMakePurchase() || !event.IsLive() || SaveUtils::GetInt(PaidKey(event, which)) > 0) return false;
    return which == First ? SaveUtils::HasKey(ShownKey(event)) : TimerService::UtcNow() < EndOf(event, which);
}
bool EventPacks::Open(const Event& event, Which which) {
    const QZEventPack& pack = event.packs[which];
    OfferLook look{.title = Say(pack.title),
                   .text = Say(pack.description),
                   .hero = PortraitOf(event, which),
                   .time = {.end = EndOf(event, which)}};
    look.Praise(pack.saleType, pack.saleValue);
    // Counts every opening, also a tap on the icon, so that Offer doesn't bring up what the player
    // has just seen.
    Looks(event, which).Once();
    return bool(UIManager::OpenUIPanel<UIPanel_GiftBag>(
        {.offer = std::move(look), .pack = pack.product, .isLimited = true}, UILayer::Popup));
}
bool EventPacks::TryOpenEventPack2(const Event& event) {
    // Comes at most once a day by UTC, judged by its start: the saved end less the duration. Two
    // hours from 23:00 on Monday end at 01:00 on Tuesday, yet count as Monday, so Tuesday may have
    // its own. A duration of zero turns the second pack off.
    const int duration = event.packs[Second].duration;
    const DateTime now = TimerService::UtcNow(), last = LastEnd(event);
    if (duration <= 0 || !Game::CanMakePurchase() || !event.IsLive() ||
        (last != DateTime() && (last - duration).Date() == now.Date()))
        return false;
    // New end and cleared count belong together: with the old count a pack bought before would
    // stay hidden, with the old end it would be over. Both must be saved before Offer asks
    // IsOffered.
    SaveUtils::SetString(EndKey(event), (now + duration).ToString());
    SaveUtils::SetInt(PaidKey(event, Second), 0);
    AutoCommit::Soon();
    MainScreen::Refresh();
    Offer(event, Second);
    return true;
}

namespace {
// What is sold here, and what is won, ends with the event.
void Watch() {
    static const PerRun<std::array<WorldValue<std::string>, 2>> events;
    for (const EventTypeID type : {EventTypeID::Type1_ResourceCollection, EventTypeID::Type_NpcEvnet}) {
        // Place 0 keeps the key of the weekly event, place 1 that of the neighbour's. An event
        // that is off counts as an empty key, so its end is noticed as a change just like the
        // start of the next one.
        const LiveEvent* event = LiveEvent::Of(type);
        (*events)[type == EventTypeID::Type_NpcEvnet].Changes(event && event->IsOn() ? event->Key() : "");
    }
}
} // namespace

void EventPacks::Install() {
    // Looks once a second, as an event may end while the player does nothing.
    TimerSystem::Instance().OnUpdatePerSecond.Connect(Watch);
    // Products whose ID begins with offer_event_ belong here; TurnOf names the turn that Paid
    // later compares with the one still running.
    PackSeller::Add("event offer", {.owns = PackSeller::Begins("offer_event_"), .paid = Paid, .turn = TurnOf});
    DrawnObject::OnCreated->Connect(OfferFirst);
    UIPanel_EnergyShop::OnDear->Connect([] {
        if (const Event* event = QZEventManager::Here()) TryOpenEventPack2(*event);
    });
    AddIcons();
}
