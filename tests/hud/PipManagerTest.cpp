/*
 * A feature whose check throws counts as off, and the others are still asked and shown as usual.
 */
#include "hud/PipManager.h"
#include "QuietRun.h"

TEST(PipManager, AFeatureThatFailsLosesItsDotAlone) {
    const QuietRun run;
    bool waits = false;
    PipManager::Add("mail", []() -> bool { throw std::runtime_error("no box"); });
    PipManager::Add("parcels", [&] { return waits; });
    EXPECT_TRUE(PipManager::AllOn().empty());
    waits = true;
    EXPECT_THAT(PipManager::AllOn(), testing::ElementsAre("parcels"));
}
