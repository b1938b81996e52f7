#include "definitions/Remote.h"
#include "play/driver/GamePlay.h"
#include "QuietRun.h"

// What the server tunes counts from the next start on; what it spoils changes nothing, and is told once.
TEST(RemotePlay, ValuesReachTheGameAtItsNextStart) {
    GamePlay play;
    play.Boot();
    const int before = RemoteConfig::Int("energy_buy_times", 2, 3);
    play.Service("remote.energy_buy_times", std::to_string(before + 5));
    EXPECT_EQ(RemoteConfig::Int("energy_buy_times", 2, 3), before);
    play.Restart();
    EXPECT_EQ(RemoteConfig::Int("energy_buy_times", 2, 3), before + 5);

    const Silence silence;
    play.Service("remote.butterfly_timespan", "{\"limit\": 3");
    play.Restart();
    for (int i = 0; i < 2; ++i) EXPECT_EQ(RemoteConfig::Member("butterfly_timespan", "limit", 10), 10);
    ErrorReport& errors = GameRun::Current().errors;
    EXPECT_EQ(errors.Count(), 1);
    errors.Clear();
}
