#pragma once
#include "definitions/RewardTrack.h"
#include "engine/Json.h"
#include "foundation/DateTime.h"
#include <deque>

// What the player has done in an event, in its last turn: one for each event that there is.
struct SaveData_Event {
    SaveData_Event() = default;
    explicit SaveData_Event(std::string id) : id(std::move(id)) {}
    explicit SaveData_Event(const Json& saved);
    Json ToJson() const;

    std::string id;
    int progress = 0;    // points
    int times = 0;       // turns that he has seen
    DateTime start, end; // of the last one, as it began for him
    bool payland = false;
    std::vector<int> dialogs; // that were told
    std::vector<bool> steps;  // whose gifts on the island he has got
    RewardTrack track;        // its prizes are known as long as the event goes on
    Json EventAllGoals = Json::List();

    // A new turn: nothing is done yet.
    void Begin(int count);
    bool IsEventOver() const;
    bool HasDialog(int dialog) const { return Contains(dialogs, dialog); }
    void AddDialog(int dialog) {
        if (!HasDialog(dialog)) dialogs.push_back(dialog);
    }

    // ---- Nothing uses it yet

    // "event_tiger_20240131", after its last day; empty without an end.
    std::string GetPeriodsNumberKey() const;
};

// All of them, saved as "mk_event": three of the weekly events, and two of the neighbours' with all that still go on.
class EventRecords : public Singleton<EventRecords> {
public:
    // None for an event that he has never seen.
    static SaveData_Event* Find(std::string_view id);
    static SaveData_Event& FindOrAdd(const std::string& id);
    static const std::deque<SaveData_Event>& All() { return Instance().all; }
    static void Install();

private:
    void Save() const;
    void Load();
    std::vector<const SaveData_Event*> Kept() const;
    std::deque<SaveData_Event> all;
};
