#pragma once
#include "definitions/Rewards.h"
#include "events/EventSchedule.h"
#include "events/QZEventDefinition.h"
#include "events/SaveData_Event.h"

// The two events that can go on at the same time, each on an island of its own: that of the week, and a neighbour's. It
// finds out which one's turn it is, and begins and ends it; LiveEvent tells all others. The first event of a player is
// his own: it begins when he is far enough, and lasts three days.
class QZEventManager : public Singleton<QZEventManager> {
public:
    // None while nothing of that kind goes on or is announced.
    static const QZEventDefinition* Of(EventTypeID type) { return Instance().SlotOf(type).event; }
    static const QZEventDefinition* GetCurrentEvent() { return Of(EventTypeID::Type1_ResourceCollection); }
    static const QZEventDefinition* GetCurrentNpcEvent() { return Of(EventTypeID::Type_NpcEvnet); }
    // The neighbour who invites now, or will be the next to do so. None: nobody knows of one.
    static const QZEventDefinition* GetNextNpcEvent();
    // Of all that went on in this run, the last turn.
    static const QZEventDefinition* Find(std::string_view id);
    // Whose island is played.
    static const QZEventDefinition* Here();

    static constexpr int OPEN_EVENT_LEVEL = 7, OPEN_NPC_EVENT_LEVEL = 10, NOTICE_NPC_EVENT_LEVEL = 8;
    static bool AreEventsUnlockedForPlayer();
    static bool AreNpcEventUnlockedForPlayer();
    static bool AreNpcEventNoticeForPlayer(); // he may know, but not go yet
    // Whether the week's event is still the player's own first one, or will be.
    static bool IsFirstTime();
    // In this turn he hasn't made anything on its island yet: he is shown around when he comes.
    static bool FirstLoadEveryEvent();
    static void SetFirstLoadEveryEvent(bool isFirst);

    // ---- Points

    static SaveData_Event& GetEventSaveData(const QZEventDefinition& event) {
        return EventRecords::FindOrAdd(event.id);
    }
    // His way through the prizes. They are those of this moment: some follow the seasons.
    static RewardTrack& TrackOf(const QZEventDefinition& event);
    static void RecieveEventCurrency(const QZEventDefinition& event, int points, const Rewards::From& from = {});
    // A step was reached, from 1.
    inline static PerRun<Signal<const QZEventDefinition&, int>> OnEventLevelUp;

    static void Install();

    // ---- Nothing uses these yet
    bool OPEN_EVENT_ACTIVE = true, OPEN_NPC_EVENT_ACTIVE = true;
    int npcEventLevel = OPEN_NPC_EVENT_LEVEL; // from which on neighbours invite him
    // A neighbour's event for this player alone: it begins now, or goes on as it began, and lasts three days.
    void RequestFirstNpcEvent();

private:
    friend Singleton;
    QZEventManager();
    static void SaveMoment(const char* key, std::optional<DateTime>& moment);
    struct Slot {
        EventTypeID type;
        const char *collection, *kept; // of its documents; where the last one is kept
        std::string plan = {};         // the document that says which event goes on when
        EventSchedule schedule = {};
        QZEventDefinition* event = nullptr;
        bool isPlanNew = false;    // it was read in this run, else it may be of yesterday
        bool isCurrent = true;     // else the server may have changed it since it was kept
        bool isLandToCome = false; // the server has changed that, too, and he was on its island
        bool isAsking = false;
        double askAgain = 0; // not before this moment
        std::string wish;    // of a tester
    };
    Slot& SlotOf(EventTypeID type) { return slots[type == EventTypeID::Type_NpcEvnet]; }
    static bool IsWanted(const Slot& slot);
    void Look();
    void Look(Slot& slot);
    static bool TryEnd(Slot& slot);
    std::optional<EventSchedule::Turn> Choose(const Slot& slot) const;
    static void AskForPlan(Slot& slot, std::function<void()> then);
    void Ask(Slot& slot, const EventSchedule::Turn& turn);
    bool Accept(Slot& slot, const Json& document, const EventSchedule::Turn& turn);
    void AskWhoIsNext(Slot& slot);
    static void InstallPoints();
    static void BeginTurn(QZEventDefinition& event, bool isFirst);
    void BeginWithKept();
    void AskWhatChanged(Slot& slot);
    void TakeChanges(Slot& slot, const Json& document, const EventSchedule::Turn& turn);
    void TakeLand(Slot& slot);
    static void Keep(const Slot& slot, const Json& document, const std::string& id);
    static bool IsAsInGarden(const Json& document, const TimeWindow& when);
    static void KeepWhatIsReached(const QZEventDefinition& changed);
    static void GoOnAs(QZEventDefinition& event, QZEventDefinition changed, bool isFirst);
    void AddTesters();

    std::array<Slot, 2> slots;
    std::deque<QZEventDefinition> all;     // of this run
    std::optional<QZEventDefinition> next; // neighbour's, before it is announced
    std::optional<DateTime> userEventFirstTimeStamp, userNpcEventFirstTimeStamp;
};
