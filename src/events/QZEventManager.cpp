#include "events/QZEventManager.h"
#include "board/Board.h"
#include "bridge/CloudDocument.h"
#include "bridge/GameUtil.h"
#include "bridge/Region.h"
#include "definitions/Currencies.h"
#include "definitions/DialogDefinition.h"
#include "definitions/LiveEvent.h"
#include "definitions/Sheet.h"
#include "engine/ContentFiles.h"
#include "engine/Moments.h"
#include "events/EventNpcHelper.h"
#include "events/IslandEnd.h"
#include "events/OldEventReward.h"
#include "foundation/DevTools.h"
#include "foundation/Terms.h"
#include "foundation/TimerSystem.h"
#include "hud/MainScreen.h"
#include "levels/Level.h"
#include "persistence/Commit.h"
#include "persistence/Player.h"
#include "persistence/SavedModules.h"
#include "ui/Messages.h"
#include "ui/Popups.h"
#include "ui/UIManager.h"
#include <ranges>

namespace {
constexpr double FirstEvent = 3 * 86400, Patience = 10;
constexpr const char *FirstDocument = "event_tiger_v2", *FirstLoad = "SK_event_firstload";

// In China what goes on comes with the game, as far as it does; all else is asked of the server.
std::string Shipped(const std::string& document) {
    return ServerlessConnect::IsCN() ? Sheets::Config(document) : "";
}
Promise<Json> ReadDocument(const std::string& collection, const std::string& id) {
    if (const std::string text = Shipped(id); !text.empty()) return Promise<Json>::Resolved(Json::Parse(text));
    return CloudDocument::Read(collection, id);
}

bool GoesOn(const TimeWindow& turn) {
    const DateTime now = TimerService::UtcNow();
    return turn.notice <= now && now < turn.end;
}

void Forget(const std::string& island) {
    Level::VisitsOf(island).TimesExitedWithoutEnd = 0;
    PlayerDataPrefs& saved = PlayerDataPrefs::Instance();
    if (saved.HasLevelData(island)) saved.ClearLevelData(island);
}

// The player is on the island when everything there is over.
void SendHome(const QZEventDefinition& event) {
    static const PerLevel<DateTime> told;
    if (std::exchange(*told, event.when.end) == event.when.end) return;
    UIManager::LeaveScene(); // what they sell, or give, is over
    const auto go = [] {
        if (LiveEvent::IsOverHere()) Game::Request_LoadHome();
    };
    Popups::Ask("events", [go, name = Say(event.name)] {
        UIPanel_EasyPopup::Open({.title = Say("Script/Event_Title", name),
                                 .content = Say("Script/Thanksgiving_End_of_Event_Title"),
                                 .hideFun = go});
    });
}
} // namespace

QZEventManager::QZEventManager()
    : slots{{{.type = EventTypeID::Type1_ResourceCollection, .collection = "configs_event", .kept = "event_now"},
             {.type = EventTypeID::Type_NpcEvnet, .collection = "configs_npc", .kept = "event_npc_now"}}} {}

bool QZEventManager::AreEventsUnlockedForPlayer() {
    return Instance().OPEN_EVENT_ACTIVE && PlayerLevel() >= OPEN_EVENT_LEVEL;
}
bool QZEventManager::AreNpcEventUnlockedForPlayer() {
    return Instance().OPEN_NPC_EVENT_ACTIVE && PlayerLevel() >= Instance().npcEventLevel;
}
bool QZEventManager::AreNpcEventNoticeForPlayer() {
    return Instance().OPEN_NPC_EVENT_ACTIVE && PlayerLevel() >= NOTICE_NPC_EVENT_LEVEL &&
           !AreNpcEventUnlockedForPlayer();
}
bool QZEventManager::IsFirstTime() {
    const auto& began = Instance().userEventFirstTimeStamp;
    return began ? TimerService::UtcNow() < *began + FirstEvent : AreEventsUnlockedForPlayer();
}
bool QZEventManager::FirstLoadEveryEvent() {
    return SaveUtils::GetString(FirstLoad) != "False";
}
void QZEventManager::SetFirstLoadEveryEvent(bool isFirst) {
    if (isFirst != FirstLoadEveryEvent()) SaveUtils::SetString(FirstLoad, isFirst ? "True" : "False");
}
const QZEventDefinition* QZEventManager::Here() {
    for (const Slot& slot : Instance().slots)
        if (slot.event && slot.event->level == Game::CurrentLevelID()) return slot.event;
    return nullptr;
}

const QZEventDefinition* QZEventManager::Find(std::string_view id) {
    const auto last = std::ranges::find(std::views::reverse(Instance().all), id, &QZEventDefinition::id);
    return last == Instance().all.rend() ? nullptr : &*last;
}

// ---- Whose turn it is

bool QZEventManager::IsWanted(const Slot& slot) {
    if (slot.type == EventTypeID::Type1_ResourceCollection) return AreEventsUnlockedForPlayer();
    return AreNpcEventUnlockedForPlayer() || AreNpcEventNoticeForPlayer();
}
void QZEventManager::Look() {
    for (Slot& slot : slots) Guarded("QZEventManager.Look", [&] { Look(slot); });
}
void QZEventManager::Look(Slot& slot) {
    if (slot.event && slot.wish.empty()) TakeLand(slot);
    if (slot.event && ((GoesOn(slot.event->when) && slot.wish.empty()) || !TryEnd(slot)))
        return slot.wish.empty() ? AskWhatChanged(slot) : void();
    if (!IsWanted(slot) || slot.isAsking || Clock::Elapsed() < slot.askAgain) return;
    if (const auto turn = Choose(slot))
        Ask(slot, *turn);
    else if (slot.type == EventTypeID::Type_NpcEvnet)
        AskWhoIsNext(slot);
}
// Before it is announced it is only looked at.
void QZEventManager::AskWhoIsNext(Slot& slot) {
    constexpr double farOff = 60 * 86400.; // nobody counts the days for so long
    const DateTime now = TimerService::UtcNow();
    const auto turn = slot.schedule.Next(now);
    if (!turn || turn->when.start > now + farOff ||
        (next && next->id == turn->id && next->when.start == turn->when.start))
        return;
    slot.askAgain = Clock::Elapsed() + Patience;
    ReadDocument(slot.collection, turn->id).Then([this, turn](const Json& document) {
        Guarded("Failed to parse event data from server", [&] { next.emplace(document, turn->when); });
        MainScreen::Refresh();
    });
}
const QZEventDefinition* QZEventManager::GetNextNpcEvent() {
    if (const QZEventDefinition* event = GetCurrentNpcEvent()) return event;
    const auto& next = Instance().next;
    return next && TimerService::UtcNow() < next->when.end && IsWanted(Instance().SlotOf(EventTypeID::Type_NpcEvnet))
               ? &*next
               : nullptr;
}
// Nothing is begun or taken away under the feet of a player who is still there.
bool QZEventManager::TryEnd(Slot& slot) {
    const QZEventDefinition& event = *slot.event;
    if (Game::CurrentLevelID() == event.level) {
        SendHome(event);
        return false;
    }
    // Its island stays until the next turn there: perhaps the clock is wrong, and it goes on when that is put right.
    if (event.GetEventState() == QZEventDefinition::EventState::Finished) IslandEnd::BringHome(event.level);
    slot.event = nullptr;
    LiveEvent::Set(slot.type, {});
    OldEventReward::TryDealHeritage();
    AutoCommit::Soon();
    MainScreen::Refresh();
    return true;
}

std::optional<EventSchedule::Turn> QZEventManager::Choose(const Slot& slot) const {
    const DateTime now = TimerService::UtcNow();
    if (!slot.wish.empty()) return EventSchedule::Turn{slot.wish, {now, now, now + 7 * 86400.}};
    if (slot.type == EventTypeID::Type_NpcEvnet) return slot.schedule.At(now);
    // A clock that was wrong then doesn't keep him waiting.
    const DateTime began = std::min(userEventFirstTimeStamp.value_or(now), now), end = began + FirstEvent;
    if (now < end) return EventSchedule::Turn{"", {began, began, end}};
    return slot.schedule.At(now, end);
}

// ---- How it begins

void QZEventManager::AskForPlan(Slot& slot, std::function<void()> then) {
    slot.isAsking = true;
    const Promise<Json> plan = ReadDocument(slot.collection, slot.plan);
    plan.Catch([&slot](const std::string&) { slot.isAsking = false; });
    plan.Then([&slot, then = std::move(then)](const Json&) {
        slot.isAsking = false;
        slot.isPlanNew = true;
        then();
    });
}
void QZEventManager::Ask(Slot& slot, const EventSchedule::Turn& turn) {
    slot.askAgain = Clock::Elapsed() + Patience;
    if (turn.id.empty()) {
        if (Accept(slot, Json::Parse(Sheets::Config(FirstDocument)), turn)) userEventFirstTimeStamp = turn.when.start;
        return;
    }
    if (!slot.isPlanNew && slot.wish.empty())
        return AskForPlan(slot, [this, &slot] {
            slot.askAgain = 0;
            Look(slot);
        });
    slot.isAsking = true;
    const Promise<Json> answer = ReadDocument(slot.collection, turn.id);
    answer.Then([this, &slot, turn](const Json& document) {
        slot.isAsking = false;
        if (!slot.event && (slot.wish.empty() || slot.wish == turn.id)) Accept(slot, document, turn);
    });
    answer.Catch([&slot](const std::string&) { slot.isAsking = false; });
}
// One that can't be read changes nothing. While one goes on, this is the same with what the server has changed.
bool QZEventManager::Accept(Slot& slot, const Json& document, const EventSchedule::Turn& turn) {
    std::optional<QZEventDefinition> read;
    Guarded("Failed to parse event data from server", [&] {
        read.emplace(document, turn.when);
        if (read->Type() == slot.type && (turn.id.empty() || turn.id == read->id) &&
            (!slot.event || (slot.event->id == read->id && slot.event->level == read->level)))
            return;
        const std::string id = read->id;
        read.reset();
        throw std::invalid_argument(id + " stands where another event should");
    });
    if (!read) return false;
    slot.wish.clear();
    if (slot.event)
        GoOnAs(*slot.event, std::move(*read), turn.id.empty());
    else {
        // What the last one left comes first: its record may be the same.
        OldEventReward::TryDealHeritage();
        QZEventDefinition& begun = all.emplace_back(std::move(*read));
        if (DateTime end = GetEventSaveData(begun).end; !begun.when.IsNewFor(end)) KeepWhatIsReached(begun);
        BeginTurn(begun, turn.id.empty());
        slot.event = &begun;
        slot.isLandToCome = false;
    }
    const QZEventDefinition& event = *slot.event;
    OldEventReward::Keep(event);
    Keep(slot, document, turn.id);
    LiveEvent::Set(slot.type,
                   LiveEvent{event.id, event.level, event.tileSet, event.bannerIcon, event.when, event.backdrop});
    AutoCommit::Soon();
    MainScreen::Refresh();
    return true;
}
void QZEventManager::Keep(const Slot& slot, const Json& document, const std::string& id) {
    const TimeWindow& when = slot.event->when;
    LocalCachePrefs::Instance().SetCustomObject(slot.kept, Json::Object{{"document", document},
                                                                        {"id", id},
                                                                        {"notice", when.notice.ToString()},
                                                                        {"start", when.start.ToString()},
                                                                        {"end", when.end.ToString()}});
}
void QZEventManager::BeginTurn(QZEventDefinition& event, bool isFirst) {
    SaveData_Event& record = GetEventSaveData(event);
    if (event.GetEventState() == QZEventDefinition::EventState::Finished) return;
    // His first event comes once: when it is there again, only a clock was put right.
    if (!event.when.IsNewFor(record.end) || (isFirst && record.times > 0)) {
        record.steps.resize(std::max(record.steps.size(), event.tiers.size())); // its document may have more by now
        // By its start quests and purchases know the turn, so it stays for him, also on another device. Nor is he sent
        // away when the server puts off what he has begun.
        const DateTime now = TimerService::UtcNow();
        if (!isFirst && record.start != DateTime() && record.start <= now &&
            (event.when.start <= now || PlayerDataPrefs::Instance().HasLevelData(event.level)))
            event.when.start = record.start;
        record.start = event.when.start;
        return;
    }
    record.Begin(event.GetMaxLevel());
    record.start = event.when.start;
    if (!event.npcEvent) SetFirstLoadEveryEvent(true);
    if (Game::CurrentLevelID() != event.level) {
        IslandEnd::BringHome(event.level);
        Forget(event.level);
    }
    IslandEnd::SendOwedHome(event.npcEvent ? RewardTargetType::NpcEvent : RewardTargetType::Level);
    const CurrencyID energy = event.npcEvent ? CurrencyID::NpcEventEnergy : CurrencyID::EventEnergy;
    Currencies::RestartAppointment(energy);
    Currencies::Fill(energy); // more than that was paid for
}

// ---- What the server changes while it goes on

// It counts from the next start of the game: so this is asked once in each run. One that the server no longer knows
// goes on as it was.
void QZEventManager::AskWhatChanged(Slot& slot) {
    if (slot.isCurrent || slot.isAsking || Clock::Elapsed() < slot.askAgain) return;
    slot.askAgain = Clock::Elapsed() + Patience;
    AskForPlan(slot, [this, &slot] {
        if (!slot.event || !slot.wish.empty()) return;
        const TimeWindow& now = slot.event->when;
        const auto turns = slot.schedule.AllAt(TimerService::UtcNow());
        const auto same = std::ranges::find_if(turns, [&](const EventSchedule::Turn& turn) {
            return turn.id == slot.event->id && turn.when.start < now.end && now.start < turn.when.end;
        });
        if (same == turns.end()) {
            slot.isCurrent = true;
            return;
        }
        slot.isAsking = true;
        const Promise<Json> answer = ReadDocument(slot.collection, same->id);
        answer.Catch([&slot](const std::string&) { slot.isAsking = false; });
        answer.Then([this, &slot, turn = *same](const Json& document) {
            slot.isAsking = false;
            if (slot.event && slot.event->id == turn.id && slot.wish.empty()) TakeChanges(slot, document, turn);
        });
    });
}
// While he is on the island its land stays as it is, and becomes what it is to be when he has left.
void QZEventManager::TakeChanges(Slot& slot, const Json& document, const EventSchedule::Turn& turn) {
    constexpr const char* Land[] = {"custom_data", "eventprefix", "start_position",    "tile_set",   "key_fogs",
                                    "PaidLand",    "task_ob",     "Land_TitleTipIcon", "dialog_play"};
    const Json kept = LocalCachePrefs::Instance().GetCustomObject(slot.kept), &before = kept["document"];
    slot.isCurrent = true;
    Json now = document;
    if (Game::CurrentLevelID() == slot.event->level && Board::Current())
        for (const char* part : Land)
            if (document[part] != before[part]) now.Set(part, before[part]);
    // Which of several starts led him here doesn't matter once it goes on.
    const DateTime start = slot.event->when.start;
    const bool isMoved = turn.when.end != slot.event->when.end ||
                         (turn.when.start != start && std::max(turn.when.start, start) > TimerService::UtcNow());
    if ((!isMoved && document == before) || !Accept(slot, now, turn)) return;
    slot.isLandToCome = now != document;
    Keep(slot, document, turn.id);
    UIManager::OnWorldChanged->Raise();
}
void QZEventManager::TakeLand(Slot& slot) {
    if (!slot.isLandToCome || Game::CurrentLevelID() == slot.event->level) return;
    slot.isLandToCome = false;
    const Json kept = LocalCachePrefs::Instance().GetCustomObject(slot.kept);
    Accept(slot, kept["document"], {kept.GetString("id"), slot.event->when});
}
// His points, his ticket and what he has taken stay, and a step that he has reached stays reached. It counts what his
// garden knows: he may have reached it on another device, which had heard of the change later, or earlier.
void QZEventManager::KeepWhatIsReached(const QZEventDefinition& changed) {
    SaveData_Event& record = GetEventSaveData(changed);
    const std::vector<int> needs = OldEventReward::NeedsOf(changed.id);
    const auto reached = std::size_t(std::ranges::count_if(needs, [&](int need) { return need <= record.progress; }));
    if (reached > changed.tiers.size()) OldEventReward::GiveNow(record);
    if (const std::size_t still = std::min(reached, changed.tiers.size()); still > 0)
        record.progress = std::max(record.progress, changed.tiers[still - 1].scoreThreshold);
}
void QZEventManager::GoOnAs(QZEventDefinition& event, QZEventDefinition changed, bool isFirst) {
    SaveData_Event& record = GetEventSaveData(event);
    if (std::abs(record.end - event.when.end) < 60) {
        KeepWhatIsReached(changed);
        record.end = changed.when.end;
    }
    event = std::move(changed); // where it is: open panels look at it
    BeginTurn(event, isFirst);
}
// Else his garden was in it on another device, and what this one has kept may be older.
bool QZEventManager::IsAsInGarden(const Json& document, const TimeWindow& when) {
    std::vector<int> kept, known = OldEventReward::NeedsOf(document.GetString("id"));
    Guarded("Failed to parse event data from server", [&] {
        for (const auto& tier : QZEventDefinition(document, when).tiers) kept.push_back(tier.scoreThreshold);
    });
    return known.empty() || kept == known;
}

// The game may begin on an island, perhaps without a network: so it knows what went on there.
void QZEventManager::BeginWithKept() {
    for (Slot& slot : slots) {
        if (const std::string plan = Shipped(slot.plan); !plan.empty()) slot.schedule.Read(Json::Parse(plan));
        const Json kept = LocalCachePrefs::Instance().GetCustomObject(slot.kept);
        const EventSchedule::Turn turn{kept.GetString("id"), TimeWindow::Read(kept)};
        // His own first event is nobody else's: another progress may have come.
        const bool isHis =
            !turn.id.empty() || turn.when.start.ToString() == userEventFirstTimeStamp.value_or(DateTime()).ToString();
        // His garden may know a later turn, from another device: what lies on that island is of that one.
        const SaveData_Event* record = EventRecords::Find(kept["document"].GetString("id"));
        const bool isOld = record && record->end > turn.when.end;
        if (kept.IsNull() || !isHis || isOld || !IsWanted(slot) || !IsAsInGarden(kept["document"], turn.when) ||
            !Accept(slot, kept["document"], turn))
            continue;
        // What began for him alone stands in no schedule.
        const auto& own = userNpcEventFirstTimeStamp;
        slot.isCurrent = turn.id.empty() || (own && own->ToString() == turn.when.start.ToString());
        // His first one comes with the game, and a newer version may have changed it.
        if (!turn.id.empty()) continue;
        if (const Json document = Json::Parse(Sheets::Config(FirstDocument)); document != kept["document"])
            Accept(slot, document, turn);
    }
    Look();
}

void QZEventManager::RequestFirstNpcEvent() {
    Slot& slot = SlotOf(EventTypeID::Type_NpcEvnet);
    const DateTime now = TimerService::UtcNow(), began = std::min(userNpcEventFirstTimeStamp.value_or(now), now);
    if (slot.event || now >= began + FirstEvent) return;
    const std::string id = "event_npc_cousin";
    const Json document = ContentFiles::Read("cloud/configs_npc/" + id + ".json");
    if (Accept(slot, document, {id, {began, began, began + FirstEvent}})) userNpcEventFirstTimeStamp = began;
}

// ---- For testers

void QZEventManager::AddTesters() {
    DevTools::AddCommand("event", "begins for a week: event_panda, event_npc_lily", [this](const std::string& id) {
        Slot& slot = SlotOf(EventNpcHelper::IsEventNpcID(id) ? EventTypeID::Type_NpcEvnet
                                                             : EventTypeID::Type1_ResourceCollection);
        slot.wish = id;
        slot.askAgain = 0;
        Look(slot);
    });
    DevTools::AddState("events", [this] {
        Json list{Json::List()};
        for (const Slot& slot : slots)
            if (slot.event)
                list.Add(Json::Object{{"id", slot.event->id},
                                      {"level", slot.event->level},
                                      {"end", slot.event->when.end.ToString()},
                                      {"live", slot.event->IsLive()},
                                      {"points", GetEventSaveData(*slot.event).progress}});
        return list;
    });
    DevTools::AddPlace("event", "on the island of the first event", {"home", "level 7", "area Level_Event_Tiger"});
}

void QZEventManager::SaveMoment(const char* key, std::optional<DateTime>& moment) {
    SavedModules::Add({.key = key,
                       .saveValues =
                           [key, &moment] {
                               if (moment) PlayerDataPrefs::Instance().SetString(key, moment->ToString());
                           },
                       .loadValues =
                           [key, &moment] {
                               const std::string text = PlayerDataPrefs::Instance().GetString(key);
                               if (!text.empty()) moment = DateTime::Parse(text).value_or(DateTime());
                           }});
}
void QZEventManager::Install() {
    QZEventManager& events = Instance();
    EventRecords::Install();
    SaveMoment("mk_event_firsttime", events.userEventFirstTimeStamp);
    SaveMoment("mk_npcevent_firsttime", events.userNpcEventFirstTimeStamp);
    const bool isTest = GameUtil::IsDebugVersion();
    const char* schedules[] = {isTest ? "event_config_v2_test" : "event_config_v3",
                               isTest ? "event_config_npc_test" : "event_config_npc"};
    for (std::size_t i = 0; i < events.slots.size(); ++i) {
        Slot& slot = events.slots[i];
        slot.plan = schedules[i];
        CloudDocument::Add(slot.collection, slot.plan, [&slot](const Json& document) { slot.schedule.Read(document); },
                           {.again = 600, .wanted = [&slot] { return Shipped(slot.plan).empty(); }});
    }
    Moments::Enter("load", "LoadSceneAssetBundle", [&events] { events.BeginWithKept(); });
    TimerSystem::Instance().OnUpdatePerSecond.Connect([&events] { events.Look(); });
    Moments::Enter("area entry", "live events", [&events] {
        if (Game::InHomeCampArea()) OldEventReward::TryDealHeritage();
        events.Look();
    });
    DialogDefinition::NextGuest.Answer([] {
        const QZEventDefinition* event = GetNextNpcEvent();
        return event ? event->bannerIcon : std::string();
    });
    InstallPoints();
    events.AddTesters();
}
