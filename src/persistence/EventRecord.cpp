/*
 * Turns the record of a live event into JSON and back, and works out from its end whether it is
 * over and which key belongs to its period. The constructor and ToJson meet in the names of the
 * members alone, so a name changed in one of them loses that value at the next load. Times are
 * compared as UTC, by the clock of TimerService.
 */
#include "persistence/EventRecord.h"
#include "engine/Text.h"
#include "foundation/Clock.h"
#include "foundation/Convert.h"

namespace {
// The place in the list is the tier, so an entry that isn't true still has to add its false;
// leaving it out would move the later tiers down.
std::vector<bool> Flags(const Json& list) {
    std::vector<bool> flags;
    for (const Json& flag : list.Items()) flags.push_back(Text::IsTrue(flag.ToText()));
    return flags;
}
} // namespace

SaveData_Event::SaveData_Event(const Json& saved)
    : id(saved.GetString("id")),
      progress(saved.GetInt("progress")),
      times(saved.GetInt("times")),
      end(saved.GetLong("end")),
      paypass(saved.GetBool("paypass")),
      payland(saved.GetBool("payland")),
      frees(Flags(saved["frees"])),
      supers(Flags(saved["supers"])),
      steps(Flags(saved["steps"])) {
    for (const Json& dialog : saved["dialogs"].Items()) dialogs.push_back(ConvertExtensions::Int(dialog.ToText()));
    for (const Json& goal : saved["EventAllGoals"].Items())
        EventAllGoals.push_back({goal.GetString("m_localID"), goal.GetInt("m_timesDoneSoFar"),
                                 goal.GetBool("m_completed"), goal.GetBool("m_everViewed")});
}
Json SaveData_Event::ToJson() const {
    Json::List goals;
    for (const SaveData_Goal& goal : EventAllGoals)
        goals.push_back(Json::Object{{"m_localID", goal.localID},
                                     {"m_timesDoneSoFar", goal.timesDoneSoFar},
                                     {"m_completed", goal.completed},
                                     {"m_everViewed", goal.everViewed}});
    // HasPay and HasLand say the same as paypass and payland once more; the constructor reads just
    // the latter two.
    return Json::Object{{"id", id},
                        {"progress", progress},
                        {"times", times},
                        {"end", end},
                        {"paypass", paypass},
                        {"payland", payland},
                        {"dialogs", Json(dialogs)},
                        {"frees", Json(frees)},
                        {"supers", Json(supers)},
                        {"steps", Json(steps)},
                        {"EventAllGoals", std::move(goals)},
                        {"HasPay", paypass},
                        {"HasLand", payland}};
}

bool SaveData_Event::IsEventOver() const {
    // An end of 0 is the start of 1970, so a record without an end counts as over.
    return TimerService::UtcNow() > DateTime::FromUnixSeconds(end);
}
std::string SaveData_Event::GetPeriodsNumberKey() const {
    if (id.empty() || end < 1) return "";
    // An end on 2024-01-31 becomes 20240131. So two runs of an event with one id have different
    // keys, unless they end on the same day.
    return id + "_" + Text::Replace(DateTime::FromUnixSeconds(end).ToDateString(), "-", "");
}
