/*
 * Runs command lines and looks up the ways to places. A line is read by the parameters of the
 * function it was added with, and one that doesn't fit throws before that function runs.
 */
#include "foundation/DevTools.h"

TEST(DevTools, CommandsTakeWhatTheyWereMadeFor) {
    const GameRun run;
    std::string done;
    DevTools::AddCommand("Coins", "", [&](int amount) { done += std::to_string(amount) + ";"; });
    // A lone text takes the rest of the line, blanks included; in give it ends at the blank before
    // the number.
    DevTools::AddCommand("put", "", [&](const std::string& what) { done += what + ";"; });
    DevTools::AddCommand("finish", "", [&] { done += "finished"; });
    DevTools::AddCommand("give", "", [&](const std::string& what, int many) { done += std::to_string(many) + what; });
    for (const char* line : {"Coins 5", " coins  -7 ", "put PR_C1 24,6", "finish", "give PR_C1  3"})
        DevTools::Run(line);
    EXPECT_EQ(done, "5;-7;PR_C1 24,6;finished3PR_C1");
    for (const char* line : {"", "Coin 5", "Coins", "Coins many", "Coins 5 6", "put", "finish now", "give 3",
                             "give PR_C1", "give PR_C1 many"})
        EXPECT_THROW(DevTools::Run(line), std::invalid_argument) << line;
    EXPECT_EQ(done, "5;-7;PR_C1 24,6;finished3PR_C1");
}

TEST(DevTools, PlacesLieOnTheWayToOthers) {
    const GameRun run;
    // Zoo names home before that place exists, so steps are resolved only when the way is asked
    // for.
    DevTools::AddPlace("zoo", "", {"home", "area Level_Zoo"});
    DevTools::AddPlace("home", "", {"level 3", "Coins 50"});
    EXPECT_THAT(DevTools::WayTo("zoo"), testing::ElementsAre("level 3", "Coins 50", "area Level_Zoo"));
    EXPECT_THROW(DevTools::WayTo("moon"), std::invalid_argument);
}
