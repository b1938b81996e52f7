/*
 * Takes sprites with a ChangePicBySeason through July, January and July again, under a clock that
 * the test sets, and compares name and flip with a table. Each reading hides and shows the sprite
 * first, since the picture is looked for as it appears.
 */
#include "waiting/ui/ChangePicBySeason.h"
#include "engine/widgets/Views.h"
#include "foundation/Clock.h"

namespace {
// Two kinds of flowers bear partly the same names, told apart by the way they look.
TEST(Season, FlowersFollowIt) {
    GivenTime time(DateTime(2024, 7, 1));
    const GameRun run;
    Clock::Use(time);
    struct Case {
        const char* shown;
        bool flipped;
        const char *summer, *winter;
    };
    // An unflipped FlowerSpring turns into FlowerSummer flipped, but one that is flipped to begin
    // with keeps name and flip in both seasons, as does a picture that is no flower.
    for (const auto& [shown, flipped, summer, winter] : std::initializer_list<Case>{
             {"FlowerSpring", false, "FlowerSummer flipped", "FlowerWinter"},
             {"FlowerSpring2", false, "FlowerSummer", "FlowerWinter2"},
             {"FlowerSpring", true, "FlowerSpring flipped", "FlowerSpring flipped"},
             {"icon_Coins", false, "icon_Coins", "icon_Coins"},
         }) {
        Sprite& flower = Widget::Make<Sprite>(Scene::Instance().Create("garden"), "flower", {50, 50}, shown);
        flower.flipped = flipped;
        flower.GetObject().Add<ChangePicBySeason>();
        const auto now = [&] {
            flower.Show(false);
            flower.Show(true);
            return flower.name + (flower.flipped ? " flipped" : "");
        };
        EXPECT_EQ(now(), summer);
        time.SetDevice(DateTime(2024, 1, 5));
        EXPECT_EQ(now(), winter);
        time.SetDevice(DateTime(2024, 7, 1));
        // By now the sprite bears its winter name, so the summer one must be found from that too.
        EXPECT_EQ(now(), summer);
    }
}
} // namespace
