/*
 * Sets discovery states by hand, restarts the game and checks which of them were saved and which
 * fall back to undiscovered.
 */
#include "definitions/DiscoveryChain.h"
#include "definitions/MatchObjectDefinition.h"
#include "play/driver/GamePlay.h"

namespace {
using enum DiscoveryItemStateID;

TEST(Discoveries, AreKnownAfterARestart) {
    GamePlay play;
    play.Boot();
    const auto kind = [](const char* name) -> const MatchObjectDefinition& {
        return *MatchObjectDefinition::GetDefinition(name);
    };
    const auto states = [&] {
        return std::vector{kind("PR_A3").DiscoveryState, kind("PR_A4").DiscoveryState, kind("OB1_A").DiscoveryState,
                           kind("PR_A5").DiscoveryState};
    };
    kind("PR_A3").DiscoveryState = Discovered;
    kind("PR_A4").DiscoveryState = JustDiscoveredAndUnlockable;
    kind("OB1_A").DiscoveryState = JustDiscoveredAndUnlockable; // stands in no chain, so the book never shows it
    play.Restart();
    // The definitions are looked up by name again, so no reference is held over the restart. PR_A5
    // was never set and shows the default.
    EXPECT_EQ(states(), (std::vector{Discovered, JustDiscoveredAndUnlockable, Undiscovered, Undiscovered}));
    EXPECT_THAT(*DiscoveryChain::NewDiscoveryList, testing::Contains(&kind("PR_A4")));
}
} // namespace
