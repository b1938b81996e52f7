#pragma once
#include "engine/Json.h"
#include "foundation/TimeWindow.h"

// Which event goes on when, as a document of the cloud tells it. Most come again and again.
class EventSchedule {
public:
    // Nothing that this version of the game is too old for; nor what names none.
    static bool IsForThisVersion(const std::string& since);
    // One in which nothing can ever go on changes nothing. What names no notice is announced so many seconds before.
    void Read(const Json& document, std::string_view list = "events", double notice = 0);

    struct Turn {
        std::string id;
        TimeWindow when;
    };
    // What goes on or is announced; of several the one that ends first. Only those that begin later than the given
    // moment: whoever has had an event of his own until then doesn't come late to another.
    std::optional<Turn> At(DateTime now, DateTime after = {}) const;
    std::vector<Turn> AllAt(DateTime now, DateTime after = {}) const;
    // What goes on or comes next, also before it is announced: the one that ends first.
    std::optional<Turn> Next(DateTime now) const;

private:
    struct Entry {
        std::string id;
        std::vector<TimeWindow> dates; // of several that go on, the first one counts
    };
    std::vector<Entry> entries;
};
