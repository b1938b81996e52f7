#include "play/driver/GamePlay.h"

namespace {
// Closes whatever shows itself within so many seconds, and tells what it was.
std::vector<std::string> LookIn(GamePlay& play, float seconds) {
    constexpr float step = 0.25f;
    std::vector<std::string> came;
    bool wasFree = true;
    for (float gone = 0; gone < seconds; gone += step) {
        play.Wait(step);
        const Json open = play.State("panels");
        EXPECT_LE(open.Items().size(), 1u) << open.Write();
        const bool isFree = open.Items().empty();
        if (!isFree && std::exchange(wasFree, isFree)) came.push_back(play.Value("panels[0]"));
        wasFree = isFree;
        if (!isFree) play.Press(Input::Key::Back);
    }
    return came;
}

// In December events, passes, offers, sales, a season, talks and news go on at once, and now and then the game is
// killed: somebody who looks in three times a day, and wants nothing of it, soon has his garden to himself.
TEST(LiveWeek, LeavesThePlayerHisGarden) {
    constexpr std::size_t most = 5; // of them three offers
    GamePlay play;
    play.stories = true;
    play.Boot();
    play.Set("lessons-had", "");
    play.Set("level", "14");
    play.StayAway(float((*DateTime::Parse("2026-12-14T12:00:00Z") - TimerService::UtcNow()) / 3600));
    std::size_t all = 0;
    constexpr int visits = 21;
    for (int visit = 0; visit < visits; ++visit) {
        SCOPED_TRACE(visit);
        const std::vector<std::string> came = LookIn(play, 40);
        EXPECT_LE(came.size(), most) << testing::PrintToString(came);
        all += came.size();
        if (visit % 4 == 1) play.Kill();
        play.StayAway(8);
    }
    EXPECT_LT(all, 2 * visits);
}
} // namespace
