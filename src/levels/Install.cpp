#include "levels/Install.h"
#include "game/Game.h"
#include "levels/Level.h"
#include "persistence/SavedModules.h"

void InstallLevels() {
    // The record of the area that is played, and which it is: there the next start begins.
    SavedModules::Add({.key = "m_savedInLevelID",
                       .saveValues =
                           [] {
                               const Ref<Level> level = Game::CurrentLevel();
                               PlayerDataPrefs::Instance().SetString("m_savedInLevelID", Game::CurrentLevelID());
                               if (level) level->SaveDataLevel();
                           },
                       .loadValues = [] {}});
}
