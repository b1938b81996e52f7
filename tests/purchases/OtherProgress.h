#pragma once
#include "foundation/Game.h"
#include "persistence/Commit.h"
#include "persistence/Prefs.h"
#include "play/driver/GamePlay.h"

// What a garden is when it is saved online, and the game that goes on with one of them in place of its own.
inline Json SavedOnline() {
    EXPECT_TRUE(Commit());
    return PlayerDataPrefs::Instance().GetServerData();
}
inline void GoOnWith(GamePlay& play, const Json& garden) {
    EXPECT_TRUE(ReplaceProgress([&] { PlayerDataPrefs::Instance().Restore(garden); }));
    Game::StartAgain();
    play.Wait(2); // until it has asked the store
}
