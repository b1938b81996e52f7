/*
 * Reads event entries with their date windows from a document and answers which turn is on at a
 * given moment. Read keeps only usable entries, AllAt takes at most one turn from each, At picks
 * the earliest end among those, and Next also sees turns that are not yet announced.
 */
#include "events/EventSchedule.h"
#include "bridge/GameUtil.h"
#include "engine/Files.h"
#include "foundation/Convert.h"
#include "foundation/PartOf.h"

// "1.2.10" is later than "1.2.9".
bool EventSchedule::IsForThisVersion(const std::string& since) {
    // The lists compare number by number, so 10 beats 9 where text would not. A shorter list comes
    // before a longer one that begins with it: 1.2 is earlier than 1.2.0.
    const auto numbers = [](const std::string& version) {
        std::vector<int> list;
        for (const std::string_view part : Text::Split(version, '.')) list.push_back(ConvertExtensions::Int(part));
        return list;
    };
    return !since.empty() && numbers(GameUtil::GetVersion()) >= numbers(since);
}

void EventSchedule::Read(const Json& document, std::string_view name, double notice) {
    std::vector<Entry> usable;
    for (const Json& event : PartOf(document, name).Items()) {
        Entry entry{event.GetString("event_id"), {}};
        for (const Json& dates : event["dates"].Items()) {
            TimeWindow& window = entry.dates.emplace_back(TimeWindow::Read(dates));
            if (window.notice == DateTime()) window.notice = window.start - notice;
        }
        // A "0" in is_active rules an event out whatever else it says. Otherwise the active flag
        // or a version that is new enough lets it in.
        const bool isActive = event.GetString("is_active") != "0" &&
                              (event.GetBool("active") || IsForThisVersion(event.GetString("open_version")));
        if (isActive && Files::IsPlainName(entry.id) && !entry.dates.empty()) usable.push_back(std::move(entry));
    }
    if (!usable.empty()) entries = std::move(usable);
}

std::vector<EventSchedule::Turn> EventSchedule::AllAt(DateTime now, DateTime after) const {
    std::vector<Turn> turns;
    for (const Entry& entry : entries)
        for (const TimeWindow& dates : entry.dates) {
            const auto turn = dates.At(now);
            // Only this window is passed over, not the entry: a later one of its windows may still
            // count.
            if (!turn || turn->start <= after) continue;
            turns.push_back({entry.id, *turn});
            break;
        }
    return turns;
}
std::optional<EventSchedule::Turn> EventSchedule::At(DateTime now, DateTime after) const {
    const std::vector<Turn> turns = AllAt(now, after);
    const auto next = std::ranges::min_element(turns, {}, [](const Turn& turn) { return turn.when.end; });
    return next == turns.end() ? std::nullopt : std::optional(*next);
}
std::optional<EventSchedule::Turn> EventSchedule::Next(DateTime now) const {
    std::optional<Turn> next;
    for (const Entry& entry : entries)
        for (const TimeWindow& dates : entry.dates) {
            TimeWindow known = dates;
            known.notice = DateTime::FromTicks(1); // always
            auto turn = known.At(now);
            if (!turn || (next && next->when.end <= turn->end)) continue;
            // The notice was replaced only to find the turn, so it is rebuilt with the lead of the
            // original window. If that starts on day 10 and is announced on day 8, its turn of day
            // 24 is announced on day 22.
            turn->notice = dates.notice == DateTime() ? turn->start : turn->start - (dates.start - dates.notice);
            next = Turn{entry.id, *turn};
        }
    return next;
}
