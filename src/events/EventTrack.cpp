/*
 * Runs the prize track of an event and the sale of its pass. Open remembers the event's type, and
 * Now builds the panel's whole data from that type and the saved record; buttons on the panel lead
 * back to ReceiveAllEvent, TakePortrait and the ticket. A pass taken for gems or for nothing and
 * one paid for as a product both end in OnSuccessEventPayPass, which sets the flag once and
 * refreshes what is on screen. Since the panel's data holds copies of the state, a change shows
 * only after such a refresh.
 */
#include "events/EventTrack.h"
#include "books/EventProfileManager.h"
#include "bridge/AnalyticsUtils.h"
#include "bridge/QZAnalyticsHelper.h"
#include "definitions/EconTypes.h"
#include "events/EventHelp.h"
#include "events/EventIslands.h"
#include "events/QZEventManager.h"
#include "events/TakeTrack.h"
#include "foundation/Terms.h"
#include "hud/MainScreen.h"
#include "levels/Level.h"
#include "motion/EffectManager.h"
#include "motion/FlyTargets.h"
#include "persistence/Commit.h"
#include "purchases/PackSeller.h"
#include "purchases/TrackPanel.h"
#include "ui/AudioManager.h"
#include "ui/GuideGate.h"
#include "ui/UIManager.h"

namespace {
using Row = RewardTrack::Row;
constexpr const char *TrackName = "UIPanel_EventScore_Event", *TicketName = "TicketPanel";
constexpr int PassPrice = 600;

// The type is kept and not the event, so that Now looks it up again at each build and can find
// that it has gone.
PerRun<EventTypeID> shown;

void Report(const QZEventDefinition& event, const TakenPrize& prize) {
    const auto [step, row] = prize;
    const std::string name = row == Row::Free ? "event_rewards_claim_free" : "event_rewards_claim";
    QZAnalyticsHelper::AdjustEventTrack(name, {{"label", std::to_string(step)}});
    // Steps count from 0: with 20 levels the last one is step 19.
    if (step + 1 == event.GetMaxLevel()) {
        QZAnalyticsHelper::AdjustEventTrack(name + "_all");
        // The last step can be reported once for each row, but only the free one ends the
        // activity.
        if (row == Row::Free) AnalyticsUtils::TrackActivityEnd(event.type);
    }
    // Prizes of the pass are counted 100 higher, so that step 3 is reported as 3 for the free row
    // and as 103 for the other.
    AnalyticsUtils::TrackActivityStep(event.type, row == Row::Free ? step : step + 100);
}
PassTicket TicketOf(const QZEventDefinition& event) {
    PassTicket ticket;
    // There are three kinds of ticket. On the first time an island event's pass is free, with the
    // gem price given only as the usual one. Otherwise it is sold as a product if the event has
    // one and no gem price of its own, or else for gems. A goldPrice of 450 asks 450 gems even
    // where a product exists; a goldPrice of 0 without a product asks 600.
    const bool isFree = !event.npcEvent && QZEventManager::IsFirstTime();
    if (!isFree && event.pass && event.goldPrice < 1)
        ticket.product = *event.pass;
    else if (!isFree)
        ticket.price = {"gems", event.goldPrice < 1 ? PassPrice : event.goldPrice};
    else
        ticket.usual = {"gems", event.goldPrice < 1 ? PassPrice : event.goldPrice};
    ticket.take = [&event, price = ticket.price] {
        // Looked at again when he takes it, since the ticket may have been open for a while: the
        // event can have ended, or the pass can have come meanwhile. This stands before the
        // charge, so that no gems are spent for nothing.
        if (QZEventManager::GetEventSaveData(event).track.hasPass || !event.IsLive()) return;
        if (!price || price.Charge(EnumEconSpendType::EVENT_BUY_PASS)) EventTrack::OnSuccessEventPayPass(event);
        Commit();
    };
    return ticket;
}
// The picture that waits at the end; a neighbour has none.
std::string PortraitOf(const QZEventDefinition& event) {
    // Chosen by the start of the turn, so the picture stays the same as long as the turn lasts.
    return event.npcEvent ? "" : EventProfileManager::GetNowProfile(event.when.start);
}
void TakePortrait(const std::string& picture, UIPoint from) {
    // When the picture isn't added, nothing is saved and nothing flies.
    if (!EventProfileManager::AddProfile(picture)) return;
    // Saved before the picture flies, so that it is his even if the flight is never finished.
    Commit();
    constexpr const char* there = "btn_Profile";
    AudioManager::Play(AudioPlayID::LevelUp);
    FlyTargets::Lift(there, 3);
    EffectManager::Fly({.icon = picture, .to = there, .from = from, .way = EffectManager::Way::Leap, .onHit = [] {
                            AudioManager::Play(AudioPlayID::CommonGet);
                        }});
}
// What is left comes home by itself, and nothing may be sold any more.
void Close() {
    for (const char* panel : {TicketName, TrackName}) UIManager::CloseUIPanel(panel);
}
TrackPanel::Data Now() {
    const QZEventDefinition* event = QZEventManager::Of(*shown);
    // The event can be gone by the time the panel asks; then the data stays empty.
    if (!event) return {};
    // TrackOf fills in the steps, which the comparison for isWhole below depends on.
    const RewardTrack& track = QZEventManager::TrackOf(*event);
    const int points = QZEventManager::GetEventSaveData(*event).progress;
    // Without any progress the default stands in. The step shown is one above the level but not
    // above the highest: at level 4 of 10 it is 5, at level 10 it stays 10.
    const auto progress = event->GetEventProgress(points).value_or(QZEventDefinition::Progress());
    const bool isHere = QZEventManager::Here() == event;
    const bool isWhole = track.Reached(points) >= float(track.steps.size());
    const std::string portrait = PortraitOf(*event);
    return {.title = Say(event->name),
            .look = event->npcEvent ? Look::Leaf : Look::Grape,
            .head = {.area = LookOf(*event),
                     .desc = Say(isWhole ? "window.event.whole" : event->message),
                     .end = event->when.end,
                     .atEnd = Close,
                     .token = "icon_Token",
                     .points = progress.progressInCurrentTier,
                     .needed = progress.pointsInCurrentTier,
                     .step = std::min(progress.level + 1, event->GetMaxLevel()),
                     .word = Say("quest.arrow.progress"),
                     .button = Say(isHere ? "common.button.show" : "common.button.play"),
                     .play =
                         [event, isHere] {
                             // On the island itself the button explains the event; from elsewhere
                             // it travels there. The panel may have stood open past the end, so
                             // the event must still be live before energy is charged.
                             if (isHere) return EventHelp::Open(*event);
                             UIManager::CloseAllUI();
                             if (event->IsLive()) Level::EnterLevelAndChargeEnergy(event->level);
                         }},
            .note = Say("Script/Event_GoldenTicketAvailabl"),
            .track = track,
            .points = points,
            .manner = {.points =
                           [hasPass = track.hasPass, isFirst = QZEventManager::IsFirstTime()](int step, Row row) {
                               constexpr int second = 1; // whoever stands there is offered the pass
                               // Steps count from 0 here too. On his first event without the pass,
                               // the free row says no at step 1 and yes at the others; later, or
                               // with the pass, it says yes everywhere.
                               if (row == Row::Free) return hasPass || !isFirst || step != second;
                               // The row of the pass says yes only to its owner, and not during a
                               // tutorial.
                               return hasPass && !GuideGate::IsTutoring();
                           },
                       .showsInside = true},
            .portrait = {portrait, EventProfileManager::IsUnlockProfile(portrait),
                         [portrait](UIPoint from) { TakePortrait(portrait, from); }},
            .ticket = TicketOf(*event),
            .take = [event](int, Row) { EventTrack::ReceiveAllEvent(*event); },
            .takeAll = [event] { EventTrack::ReceiveAllEvent(*event); }};
}

// For the pass of an event that is over, or that he has already, he gets gems.
bool Paid(PaidPack& pack) {
    for (const EventTypeID type : {EventTypeID::Type1_ResourceCollection, EventTypeID::Type_NpcEvnet}) {
        const QZEventDefinition* event = QZEventManager::Of(type);
        // The purchase names its pass by SaveID, which is compared with the PassID of each live
        // event. If that event has the pass already, the call below returns false, and the
        // purchase goes on to the gems at the end.
        if (event && event->IsLive() && event->PassID(pack.OrvelID) == pack.SaveID) // also if it is sold otherwise now
            if (EventTrack::OnSuccessEventPayPass(*event)) return pack.isHandedOut = true;
    }
    Log::Error("Purchase Error, event active closed or repeat!saveID:" + pack.SaveID);
    return pack.GiveGems();
}
} // namespace

bool EventTrack::Open(const QZEventDefinition& event) {
    *shown = event.Type();
    // The type has to be set before this, because the panel takes its data from Now, which reads
    // it.
    const bool isOpen = bool(UIManager::OpenUIPanel(std::string(TrackName)));
    if (isOpen) OnOpen->Raise();
    return isOpen;
}
int EventTrack::CountReady(const QZEventDefinition& event) {
    // What waits depends on the saved points and on the steps that TrackOf fills in.
    return QZEventManager::TrackOf(event).Waiting(QZEventManager::GetEventSaveData(event).progress);
}
bool EventTrack::IsPortraitReady(const QZEventDefinition& event) {
    const RewardTrack& track = QZEventManager::TrackOf(event);
    // All steps must be reached first. After that it is ready only if there is a picture and he
    // doesn't have it yet.
    if (track.Reached(QZEventManager::GetEventSaveData(event).progress) < float(track.steps.size())) return false;
    const std::string picture = PortraitOf(event);
    return !picture.empty() && !EventProfileManager::IsUnlockProfile(picture);
}
void EventTrack::ReceiveAllEvent(const QZEventDefinition& event) {
    RewardTrack& track = QZEventManager::TrackOf(event);
    // A touch on a single prize and the button for all of them both come here, so either takes
    // what is waiting. Each prize that TakeTrack returns is then reported by itself.
    for (const TakenPrize& prize : TakeTrack(track, QZEventManager::GetEventSaveData(event).progress, TrackName))
        Report(event, prize);
}
bool EventTrack::OnSuccessEventPayPass(const QZEventDefinition& event) {
    RewardTrack& track = QZEventManager::GetEventSaveData(event).track;
    // Sets the flag and learns in the same step whether it was set before. Paid relies on the
    // false that a second purchase gets.
    if (std::exchange(track.hasPass, true)) {
        Log::Error("OnPurchaseEventPayPass error!saveData == null || saveData.HasPay");
        return false;
    }
    AutoCommit::Soon();
    QZAnalyticsHelper::AdjustEventTrack(event.npcEvent ? "event_npc_batterpass" : "event_buy_ticket");
    // The panel may be closed when a purchase comes through. If it is open, it has to build its
    // data again, as it still holds the state without the pass.
    if (const Ref<PopupUIBase> panel = UIManager::GetUIByPrefabName(TrackName)) panel->Refresh();
    MainScreen::Refresh();
    return true;
}

void EventTrack::Install() {
    // Now is handed over as a function, so the panel's data is made when it is asked for and not
    // at installation.
    UIManager::Add<TrackPanel>(Now, TrackName);
    PackSeller::Add("live event pass",
                    {.owns = PackSeller::Begins("WeekendsEvent"), .paid = Paid}); // and of neighbours
}
