/*
 * Plays the change of scene in the whole game. EnterScene closes open panels, runs the given
 * function behind the curtain, and the curtain goes away afterwards.
 */
#include "waiting/ui/UIPanel_SceneChange.h"
#include "engine/widgets/Touches.h"
#include "foundation/Game.h"
#include "play/driver/GamePlay.h"
#include "ui/UIManager.h"

namespace {
TEST(SceneChange, TheCurtainOpensWhereverTheWayLeads) {
    GamePlay play;
    play.Boot();
    const auto isThere = [] { return bool(WidgetRoot::Find("UIPanel_SceneChange")); };
    UIManager::OpenUIPanel("UIPanel_Settings");
    play.Wait(1);
    bool came = false;
    UIPanel_SceneChange::EnterScene([&] {
        EXPECT_FALSE(UIManager::HasUI());
        came = true;
        Game::LoadLevel("Level_Zoo");
    });
    play.Wait(0.4f);
    EXPECT_FALSE(came) << "the panel closes first";
    play.Wait(0.7f);
    EXPECT_TRUE(came);
    EXPECT_TRUE(isThere());
    play.Wait(2);
    EXPECT_EQ(Game::CurrentLevelID(), "Level_Zoo");
    EXPECT_FALSE(isThere());

    // The function loads no level, so there is no arrival to wait for. The curtain must still go
    // by itself, between one and three seconds later.
    UIPanel_SceneChange::EnterScene([] {}); // nobody goes anywhere
    play.Wait(1);
    EXPECT_TRUE(isThere());
    play.Wait(2);
    EXPECT_FALSE(isThere());
}
} // namespace
