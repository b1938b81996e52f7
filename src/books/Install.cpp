#include "books/Install.h"
#include "books/EventProfileManager.h"
#include "books/NpcSkinManager.h"
#include "persistence/SavedModules.h"

void InstallBooks() {
    NpcSkinManager::Install();
    SavedModules::Add<EventProfileManager>("mk_eventProfile");
}
