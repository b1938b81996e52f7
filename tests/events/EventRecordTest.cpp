/*
 * Checks that an event's saved record survives the way to JSON and back, that damaged members fall
 * back to their defaults, and what its end date decides.
 */
#include "events/SaveData_Event.h"
#include "foundation/Clock.h"

namespace {
TEST(EventRecord, ComesBackFromItsJson) {
    GameRun run;
    SaveData_Event event;
    event.id = "tiger";
    event.end = DateTime(2024, 1, 31, 12);
    event.track.hasPass = true;
    event.track.taken[RewardTrack::Free] = {true, false};
    event.AddDialog(7);
    // Added twice, the dialog is still saved once, as "dialogs":[7].
    event.AddDialog(7);
    event.EventAllGoals.Add(Json::Object{{"m_localID", "g"}});
    const std::string text = event.ToJson().Write();
    // The end is written in seconds since 1970: noon on 31 January 2024, UTC.
    EXPECT_EQ(text, R"({"id":"tiger","progress":0,"times":0,"end":1706702400,"paypass":true,"payland":false,)"
                    R"("dialogs":[7],"frees":[true,false],"supers":[],"steps":[],"EventAllGoals":[{"m_localID":"g"}],)"
                    R"("HasPay":true,"HasLand":false})");
    EXPECT_EQ(SaveData_Event(Json::Parse(text)).ToJson(), event.ToJson());
    EXPECT_EQ(SaveData_Event(Json::Parse(R"({"dialogs": null, "frees": 5})")).ToJson(), SaveData_Event().ToJson());

    EXPECT_TRUE(event.track.IsTaken(0, RewardTrack::Free));
    // Steps outside the list count as not taken.
    EXPECT_FALSE(event.track.IsTaken(-1, RewardTrack::Free) || event.track.IsTaken(5, RewardTrack::Free));
    EXPECT_EQ(event.GetPeriodsNumberKey(), "tiger_20240131");
    GivenTime time(DateTime(2024, 1, 31, 12));
    Clock::Use(time);
    // At the very second of its end the event still runs; one second later it is over.
    EXPECT_FALSE(event.IsEventOver());
    time.Pass(1);
    EXPECT_TRUE(event.IsEventOver());
    event.end = {};
    EXPECT_EQ(event.GetPeriodsNumberKey(), "");
}
} // namespace
