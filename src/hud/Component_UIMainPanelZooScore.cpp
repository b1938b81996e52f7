/*
 * Of splits a total of experience along what the levels take, and RefreshImmediate draws the
 * result.
 */
#include "hud/Component_UIMainPanelZooScore.h"

Component_UIMainPanelZooScore::Standing Component_UIMainPanelZooScore::Of(int experience,
                                                                          const std::vector<int>& spans) {
    Standing standing;
    int end = 0;
    for (std::size_t i = 0; i < spans.size(); ++i) {
        standing.level = int(i);
        if (experience < end) break;
        // With spans of 10 and 20, an experience of 15 leaves 5 points of 20. One of 35 leaves 25
        // of 20, which RefreshImmediate takes for a full bar.
        standing.points = experience - end;
        standing.span = spans[i];
        end += spans[i];
        if (i + 1 == spans.size() && experience >= end) standing.level = int(spans.size());
    }
    return standing;
}
void Component_UIMainPanelZooScore::RefreshImmediate(const Standing& standing) {
    const std::string level = std::to_string(standing.level);
    const bool isLast = standing.points >= standing.span; // all others end there
    isLast ? ShowFull(level) : Show(level, standing.points, standing.span);
}
