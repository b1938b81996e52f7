#include "foundation/DevTools.h"

TEST(DevTools, CommandsTakeWhatTheyWereMadeFor) {
    const GameRun run;
    std::string done;
    DevTools::AddCommand("Coins", "", [&](int amount) { done += std::to_string(amount) + ";"; });
    DevTools::AddCommand("put", "", [&](const std::string& what) { done += what + ";"; });
    DevTools::AddCommand("finish", "", [&] { done += "finished"; });
    for (const char* line : {"Coins 5", " coins  -7 ", "put PR_C1 24,6", "finish"}) DevTools::Run(line);
    EXPECT_EQ(done, "5;-7;PR_C1 24,6;finished");
    for (const char* line : {"", "Coin 5", "Coins", "Coins many", "Coins 5 6", "put", "finish now"})
        EXPECT_THROW(DevTools::Run(line), std::invalid_argument) << line;
    EXPECT_EQ(done, "5;-7;PR_C1 24,6;finished");
}

TEST(DevTools, PlacesLieOnTheWayToOthers) {
    const GameRun run;
    DevTools::AddPlace("zoo", "", {"home", "area Level_Zoo"});
    DevTools::AddPlace("home", "", {"level 3", "Coins 50"});
    EXPECT_THAT(DevTools::WayTo("zoo"), testing::ElementsAre("level 3", "Coins 50", "area Level_Zoo"));
    EXPECT_THROW(DevTools::WayTo("moon"), std::invalid_argument);
}
