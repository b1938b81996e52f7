/*
 * Keeps the player's choice about vibration in a flag, and carries it to and from the saved game
 * under one key.
 */
#include "hud/VibrateSystem.h"
#include "persistence/Commit.h"
#include "persistence/SavedModules.h"

void VibrateSystem::SetHapticsActive(bool on) {
    *IsHapticsActive = on;
    AutoCommit::Soon();
}
void VibrateSystem::Install() {
    SavedModules::Add({.key = "f_haptics",
                       .saveValues = [] { PlayerDataPrefs::Instance().SetBool("f_haptics", *IsHapticsActive); },
                       .loadValues = [] { *IsHapticsActive = PlayerDataPrefs::Instance().GetBool("f_haptics"); }});
}
