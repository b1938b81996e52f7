/*
 * Checks how experience is turned into a level, counted from 1, with what is gained in it and its
 * span.
 */
#include "hud/Component_UIMainPanelZooScore.h"

TEST(ZooScore, KnowsTheLevelOfSomeExperience) {
    using Standing = Component_UIMainPanelZooScore::Standing;
    const std::vector<int> spans{10, 20, 30};
    // Past the last span the level stays and its count runs over: 70 - 10 - 20 = 40 of 30.
    const std::pair<int, Standing> cases[] = {{0, {1, 0, 10}},  {5, {1, 5, 10}},   {15, {2, 5, 20}},
                                              {30, {2, 0, 30}}, {60, {3, 30, 30}}, {70, {3, 40, 30}}};
    for (const auto& [experience, standing] : cases)
        EXPECT_EQ(Component_UIMainPanelZooScore::Of(experience, spans), standing) << experience;
    EXPECT_EQ(Component_UIMainPanelZooScore::Of(5, {}), Standing());
}
