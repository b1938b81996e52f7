#include "game/Game.h"
#include "play/driver/Script.h"

namespace {
TEST(Panel, KeepsFingersFromTheBoardBehindIt) {
    Script script;
    const auto merge = [&] { return script.Do("drag-cell 30 5 26 5"); };
    for (const char* step : {"boot", "set PR_A1 26,5", "set PR_A1 27,5", "set PR_A1 30,5", "open Shop"})
        script.Do(step);
    EXPECT_TRUE(Game::IsSimulationPaused());
    merge();
    EXPECT_EQ(script.Do("expect panels[0] UIPanel_DevPages"), "");
    script.Do("tap UIPanel_DevPages/btn_Close");
    script.Do("wait 1");
    EXPECT_FALSE(Game::IsSimulationPaused());
    const auto count = [&] {
        const std::string state = script.Do("state");
        std::size_t found = 0;
        for (std::size_t at = 0; (at = state.find("\"PR_A1\"", at)) != state.npos; ++at) ++found;
        return found;
    };
    EXPECT_EQ(count(), 3u);
    merge();
    script.Do("wait 2");
    EXPECT_EQ(count(), 0u);
    EXPECT_THROW(script.Do("tap UIPanel_DevPages/btn_Close"), std::runtime_error);
}
} // namespace
