#pragma once
#include "foundation/Game.h"
#include "persistence/Commit.h"
#include "persistence/GardenDocument.h"
#include "persistence/Prefs.h"
#include "play/driver/GamePlay.h"

// What a garden is when it is saved online, and the game that goes on with one of them in place of its own.
inline Json SavedOnline() {
    EXPECT_TRUE(Commit());
    return GardenDocument::Write();
}
inline void GoOnWith(GamePlay& play, const Json& garden) {
    EXPECT_TRUE(ReplaceProgress([&] {
        GardenDocument::Restore(garden);
        PlayerRecordPrefs::Instance().RestoreData({}); // and a record without anything
    }));
    Game::StartAgain();
    play.Wait(2); // until it has asked the store
}
