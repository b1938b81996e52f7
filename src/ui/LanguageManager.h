#pragma once
#include "engine/Run.h"
#include "foundation/Terms.h"

// Which language the game speaks: the player's choice, else that of his device, else English. The choice lasts.
class LanguageManager {
public:
    struct Language {
        std::string name; // as its speakers write it
        std::string code;
    };
    // Those that the game offers, in this order.
    static const std::vector<Language>& LocalizedLanguageNameToCode();

    static const std::string& CurrentLanguageCode() { return ScriptLocalization::Language(); }
    static bool CurrentLanguageIsEnglish() { return CurrentLanguageCode() == "en"; }

    // At the start of a run, before anything is said.
    static void SelectStartupLanguage();
    // By its name.
    static void PlayerSelectedNewLanguage(std::string name);

    // ---- Nothing uses it yet
    static const std::string& GetCurrentLanguageName();
};
