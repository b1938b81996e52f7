/*
 * Sets up the player's books by running the installers of this folder, and enters
 * EventProfileManager among the saved modules.
 */
#include "books/Install.h"
#include "books/Albums.h"
#include "books/EventProfileManager.h"
#include "books/NpcSkinManager.h"
#include "books/Showcases.h"
#include "books/UIPanel_ChooseProfile.h"
#include "persistence/SavedModules.h"

void InstallBooks() {
    NpcSkinManager::Install();
    SavedModules::Add<EventProfileManager>("mk_eventProfile");
    UIPanel_ChooseProfile::Install();
    NewFace::Install();
    InstallAlbums();
}
