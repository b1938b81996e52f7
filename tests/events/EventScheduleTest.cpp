/*
 * Checks which event is on at a given time, first against the game's own configuration and then
 * against a small list with known answers. Read takes in a list, and At picks a turn from it,
 * which carries the event's id and its dates. A later Read of something unusable must leave the
 * earlier list in force.
 */
#include "events/EventSchedule.h"
#include "engine/Files.h"
#include "engine/RunSettings.h"
#include "QuietRun.h"

namespace {
TEST(EventSchedule, HasSomethingOnEveryDay) {
    GameRun run;
    for (const auto& [file, list] : {std::pair("configs_event/event_config_v3.json", "events"),
                                     {"configs_npc/event_config_npc.json", "events"},
                                     {"configs_score/time_setting_v2.json", "scoreevents"}}) {
        EventSchedule schedule;
        schedule.Read(Files::ReadJson(RunSettings::Instance().content / "cloud" / file), list);
        const DateTime first(2026, 1, 6, 12);
        std::set<std::string> seen;
        bool wasAnnounced = false;
        int announced = 0;
        // Goes through three years day by day, at noon. There must be a turn on each day, but its
        // id is noted only if it has begun, as it may be merely announced.
        for (int day = 0; day < 3 * 365; ++day) {
            const DateTime now = first + day * 86400.;
            const auto turn = schedule.At(now);
            ASSERT_TRUE(turn) << file << " " << now.ToString();
            if (turn->when.IsOn(now)) seen.insert(turn->id);
            const bool isAnnounced = turn->when.IsAnnounced(now);
            ASSERT_FALSE(isAnnounced && wasAnnounced) << "for two days: " << now.ToString();
            // Counts changes in either direction, so one announcement counts once when it begins
            // and once when it ends. Here only being more than 0 matters.
            announced += std::exchange(wasAnnounced, isAnnounced) != isAnnounced;
        }
        EXPECT_GE(seen.size(), 2u) << file;
        EXPECT_EQ(announced > 0, list == std::string("events")) << "the day before an event tells of it";
    }
}

TEST(EventSchedule, ChoosesWhatEndsFirstAndHasNotBegunTooEarly) {
    GameRun run;
    EventSchedule schedule;
    // "../home" and event_later end on the 11th, before event_week, so they would win on the 6th
    // if they weren't refused.
    schedule.Read(Json::Parse(R"({"events": [
        {"event_id": "event_long", "active": true, "dates": [{"start": "2026-01-01", "end": "2026-02-01"}]},
        {"event_id": "event_over", "active": true, "dates": [{"start": "2025-01-01", "end": "2025-02-01"}]},
        {"event_id": "event_never", "active": true, "dates": []},
        {"event_id": "../home", "active": true, "dates": [{"start": "2026-01-01", "end": "2026-01-11"}]},
        {"event_id": "event_later", "active": false, "open_version": "99.0", "dates": [{"start": "2026-01-01", "end": "2026-01-11"}]},
        {"event_id": "event_week", "active": true, "dates": [
            {"start": "2026-01-08", "end": "2026-01-12"}, {"start": "2026-01-05", "end": "2026-01-12"}]}]})"));
    // Day 0 for after stands for no limit, passed on as an empty DateTime.
    const auto at = [&](int day, int after = 0) {
        const auto turn = schedule.At(DateTime(2026, 1, day, 12), after ? DateTime(2026, 1, after, 12) : DateTime());
        return turn ? turn->id + " " + std::to_string(turn->when.start.Day()) : "";
    };
    EXPECT_EQ(at(2), "event_long 1");
    EXPECT_EQ(at(6), "event_week 5");
    // Both dates of event_week hold on the 9th and end together; the one that began later is
    // taken.
    EXPECT_EQ(at(9), "event_week 8");
    EXPECT_EQ(at(9, 6), "event_week 8") << "he was busy until the 6th, and joins in two days later";
    // The start on the 8th lies before noon of that day, and the others began earlier still, so
    // nothing is left.
    EXPECT_EQ(at(9, 8), "");
    for (const char* broken : {"{}", R"({"events": []})", R"({"events": "[{"})", R"({"events": [{"event_id": ""}]})"}) {
        const Silence silence;
        schedule.Read(Json::Parse(broken));
    }
    EXPECT_EQ(at(6), "event_week 5") << "what can't be used changes nothing";
}
} // namespace
