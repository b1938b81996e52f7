/*
 * Keeps one record for each event the player has met, and turns the records into JSON text and
 * back. Loading fills the list that lookups search and extend; saving writes a selection of it, so
 * older records stay in memory until the next load but are gone after it. Begin resets a record
 * for a new turn, while its start, end and goals are left to the caller.
 */
#include "events/SaveData_Event.h"
#include "events/EventNpcHelper.h"
#include "foundation/Clock.h"
#include "foundation/Convert.h"
#include "persistence/SavedModules.h"

namespace {
constexpr const char* Key = "mk_event";

std::vector<bool> ReadMarks(const Json& list) {
    std::vector<bool> marks;
    for (const Json& mark : list.Items()) marks.push_back(ConvertExtensions::Bool(mark.ToText()));
    return marks;
}
} // namespace

SaveData_Event::SaveData_Event(const Json& saved)
    : id(saved.GetString("id")),
      progress(saved.GetInt("progress")),
      times(saved.GetInt("times")),
      payland(saved.GetBool("payland")),
      steps(ReadMarks(saved["steps"])) {
    // ToJson writes 0 for a missing end and leaves out a missing start; both come back as the
    // default DateTime.
    if (const std::int64_t seconds = saved.GetLong("end"); seconds > 0) end = DateTime::FromUnixSeconds(seconds);
    if (const std::int64_t seconds = saved.GetLong("start"); seconds > 0) start = DateTime::FromUnixSeconds(seconds);
    // AddDialog drops repeats, so a saved 3, 3, 5 becomes 3, 5.
    for (const Json& dialog : saved["dialogs"].Items()) AddDialog(ConvertExtensions::Int(dialog.ToText()));
    track.hasPass = saved.GetBool("paypass");
    track.taken = {ReadMarks(saved["frees"]), ReadMarks(saved["supers"])};
    if (saved["EventAllGoals"].IsList()) EventAllGoals = saved["EventAllGoals"];
}
Json SaveData_Event::ToJson() const {
    // HasPay and HasLand repeat paypass and payland; the constructor reads only the latter two.
    Json json = Json::Object{{"id", id},
                             {"progress", progress},
                             {"times", times},
                             {"end", end == DateTime() ? 0 : end.UnixSeconds()},
                             {"paypass", track.hasPass},
                             {"payland", payland},
                             {"dialogs", Json(dialogs)},
                             {"frees", Json(track.taken[RewardTrack::Free])},
                             {"supers", Json(track.taken[RewardTrack::Pass])},
                             {"steps", Json(steps)},
                             {"EventAllGoals", EventAllGoals},
                             {"HasPay", track.hasPass},
                             {"HasLand", payland}};
    if (start != DateTime()) json.Set("start", start.UnixSeconds());
    return json;
}

void SaveData_Event::Begin(int count) {
    constexpr int least = 10;
    // At least 10 marks, whatever the count: 4 gives 10, 14 gives 14. A negative count is raised
    // before the cast, which would otherwise make it huge.
    const std::vector<bool> none(std::size_t(std::max(count, least)));
    progress = 0;
    ++times;
    payland = false;
    dialogs.clear();
    steps = none;
    track.Begin();
    track.taken = {none, none};
}
bool SaveData_Event::IsEventOver() const {
    // At the very moment of the end the event still goes on.
    return TimerService::UtcNow() > end;
}
std::string SaveData_Event::GetPeriodsNumberKey() const {
    if (id.empty() || end == DateTime()) return "";
    return id + "_" + Text::Replace(end.ToDateString(), "-", "");
}

SaveData_Event* EventRecords::Find(std::string_view id) {
    auto& all = Instance().all;
    const auto found = std::ranges::find(all, id, &SaveData_Event::id);
    return found == all.end() ? nullptr : &*found;
}
SaveData_Event& EventRecords::FindOrAdd(const std::string& id) {
    if (SaveData_Event* known = Find(id)) return *known;
    // Adding at the end of a deque leaves references to the other records valid; Load, which
    // clears it, does not.
    return Instance().all.emplace_back(id);
}

std::vector<const SaveData_Event*> EventRecords::Kept() const {
    constexpr std::size_t weeks = 3, visits = 2;
    std::vector<const SaveData_Event*> weekly, neighbours;
    for (const SaveData_Event& event : all)
        (EventNpcHelper::IsEventNpcID(event.id) ? neighbours : weekly).push_back(&event);
    const auto latestFirst = [](auto& events, std::size_t most) {
        // Sorted only when something has to go, latest end first. Of five weekly events the three
        // that end last remain.
        if (events.size() > most) std::ranges::stable_sort(events, std::greater(), &SaveData_Event::end);
    };
    latestFirst(weekly, weeks);
    latestFirst(neighbours, visits);
    weekly.resize(std::min(weekly.size(), weeks));
    // A neighbour's event beyond the first two is kept only if it still goes on: with ends in two
    // days, in one day, in an hour and yesterday, three are saved.
    for (std::size_t i = 0; i < neighbours.size(); ++i)
        if (i < visits || !neighbours[i]->IsEventOver()) weekly.push_back(neighbours[i]);
    return weekly;
}
void EventRecords::Save() const {
    // Without records the stored text is left alone, not replaced by an empty list.
    if (all.empty()) return;
    Json list{Json::List()};
    for (const SaveData_Event* event : Kept()) list.Add(event->ToJson());
    PlayerDataPrefs::Instance().SetString(Key, list.Write());
}
void EventRecords::Load() {
    const auto read = [&](const std::string& text) {
        Json saved;
        // Unreadable text is refused before the list is cleared, so the records in memory survive
        // it, and Repair can use the same reader.
        if (!ConvertExtensions::TryDeserializeObject(text, saved) || !saved.IsList()) return false;
        all.clear();
        // Of two records with the same id the first one wins; one without an id is dropped.
        for (const Json& event : saved.Items())
            if (const std::string id = event.GetString("id"); !id.empty() && !Find(id)) all.emplace_back(event);
        return true;
    };
    PlayerDataPrefs& prefs = PlayerDataPrefs::Instance();
    const std::string text = prefs.GetString(Key);
    if (!text.empty() && !read(text)) prefs.Repair(Key, read);
}
void EventRecords::Install() {
    SavedModules::Add({.key = Key, .saveValues = [] { Instance().Save(); }, .loadValues = [] { Instance().Load(); }});
}
