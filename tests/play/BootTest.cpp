#include "game/Game.h"
#include "play/driver/GamePlay.h"

TEST(Boot, RunsComeOneAfterTheOther) {
    GamePlay play;
    play.Boot();
    for (int i = 0; i < 200; ++i) {
        EXPECT_EQ(Game::CurrentLevelID(), "Level_Home");
        play.Frames(3);
        play.Restart();
    }
    EXPECT_EQ(GameRun::Current().errors.Count(), 0);
}

TEST(Game, CausesHoldTheWorldAsLongAsTheirOwners) {
    GamePlay play;
    play.Boot();
    EXPECT_FALSE(Game::IsSimulationPaused());
    Object& panel = Scene::Instance().Create("panel");
    Object& advert = Scene::Instance().Create("ad");
    Game::Pause(PauseCause::Panel, panel);
    EXPECT_TRUE(Game::IsSimulationPaused());
    EXPECT_TRUE(Game::IsModalShowingInLevel());
    EXPECT_FALSE(Game::IsSimulationPausedNew()) << "things go on moving behind panels";
    Game::Pause(PauseCause::Ad, advert);
    Game::Resume(PauseCause::Panel, panel);
    EXPECT_TRUE(Game::IsSimulationPausedNew());
    Scene::Instance().DestroyNow(advert);
    EXPECT_FALSE(Game::IsSimulationPaused());
}
