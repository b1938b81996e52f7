/*
 * Checks that the record of an event gives the same JSON after a round trip, that fields of the
 * wrong type fall back to their defaults, and how it answers about free steps, its period and its
 * end.
 */
#include "persistence/EventRecord.h"
#include "foundation/Clock.h"

namespace {
TEST(EventRecord, ComesBackFromItsJson) {
    GameRun run;
    SaveData_Event event;
    event.id = "tiger";
    event.end = DateTime(2024, 1, 31, 12).UnixSeconds();
    event.paypass = true;
    event.frees = {true, false};
    event.AddDialog(7);
    // Added twice, dialog 7 is listed once.
    event.AddDialog(7);
    event.EventAllGoals = {{"g", 3, true, false}};
    const std::string text = event.ToJson().Write();
    EXPECT_EQ(text, R"({"id":"tiger","progress":0,"times":0,"end":1706702400,"paypass":true,"payland":false,)"
                    R"("dialogs":[7],"frees":[true,false],"supers":[],"steps":[],"EventAllGoals":[{"m_localID":"g",)"
                    R"("m_timesDoneSoFar":3,"m_completed":true,"m_everViewed":false}],"HasPay":true,"HasLand":false})");
    EXPECT_EQ(SaveData_Event(Json::Parse(text)).ToJson(), event.ToJson());
    EXPECT_EQ(SaveData_Event(Json::Parse(R"({"dialogs": null, "frees": 5})")).ToJson(), SaveData_Event().ToJson());

    EXPECT_TRUE(event.IsFree(0));
    // 1 is in the list but false; -1 and 5 lie outside it and are answered without an error.
    EXPECT_FALSE(event.IsFree(-1) || event.IsFree(1) || event.IsFree(5));
    EXPECT_EQ(event.GetPeriodsNumberKey(), "tiger_20240131");
    GivenTime time(DateTime(2024, 1, 31, 12));
    Clock::Use(time);
    // At the very second of its end the event still runs; one second later it is over.
    EXPECT_FALSE(event.IsEventOver());
    time.Pass(1);
    EXPECT_TRUE(event.IsEventOver());
    event.end = 0;
    EXPECT_EQ(event.GetPeriodsNumberKey(), "");
}
} // namespace
