/*
 * Scales the logo before placing it, because its new height decides where its upper edge meets
 * that of the screen.
 */
#include "ui/LanguageObjects.h"
#include "engine/Screen.h"
#include "ui/LanguageManager.h"

void GameLoadingIconLocalize::Awake() {
    const bool english = LanguageManager::CurrentLanguageIsEnglish();
    name = "Logo_" + LanguageManager::CurrentLanguageCode();
    size = size * (english ? 1.5f : 1.3f);
    GetObject().SetPosition({0, (Screen::UIHeight - size.y) / 2 + (english ? 30.f : 0.f)});
}
