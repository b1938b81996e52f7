/*
 * Settles the language at startup and changes it when the player picks another. A saved code
 * counts only if it is in the table of offered languages; otherwise the device's locale is matched
 * to that table, and English is the last resort. Both ways end in ScriptLocalization, which holds
 * the current code, so nothing is cached here.
 */
#include "ui/LanguageManager.h"
#include "bridge/GameUtil.h"
#include "engine/RunSettings.h"
#include "persistence/Prefs.h"

namespace {
// The pointer to member picks the column to search, name or code. The result points into the
// static table and stays valid; null means no exact match.
const LanguageManager::Language* Find(std::string LanguageManager::Language::* by, std::string_view what) {
    const auto& all = LanguageManager::LocalizedLanguageNameToCode();
    const auto found = std::ranges::find(all, what, by);
    return found == all.end() ? nullptr : &*found;
}
// "de_AT" is German, "pt" Portuguese; Chinese is written in two ways, by the country.
std::string OfDevice(std::string_view device) {
    // Without a separator the position is npos, and the whole string is taken as the language.
    const std::string_view language = device.substr(0, device.find_first_of("_-."));
    if (language == "zh") {
        // Looks through the whole device string, so "zh_TW" and "zh-Hant-HK" both count as
        // traditional.
        const bool traditional = std::ranges::any_of(std::array{"TW", "HK", "MO", "Hant"}, [&](std::string_view place) {
            return device.find(place) != device.npos;
        });
        return traditional ? "zh-TW" : "zh-CN";
    }
    // Only the part before the hyphen is compared: "pt_PT" is cut to "pt" and finds "pt-BR".
    for (const auto& [name, code] : LanguageManager::LocalizedLanguageNameToCode())
        if (!language.empty() && std::string_view(code).substr(0, code.find('-')) == language) return code;
    return {};
}
} // namespace

const std::vector<LanguageManager::Language>& LanguageManager::LocalizedLanguageNameToCode() {
    static const std::vector<Language> all = {
        {"English", "en"},     {"Español", "es"},      {"Deutsch", "de"}, {"Nederlands", "nl"}, {"Français", "fr"},
        {"Italiano", "it"},    {"Português", "pt-BR"}, {"Русский", "ru"}, {"Türkçe", "tr"},     {"中文", "zh-CN"},
        {"繁體中文", "zh-TW"}, {"日本語", "ja"},       {"한국어", "ko"},
    };
    return all;
}

const std::string& LanguageManager::GetCurrentLanguageName() {
    const std::string& code = CurrentLanguageCode();
    if (const Language* language = Find(&Language::code, code)) return language->name;
    Log::Error("Could not find current language in LocalizedLanguageNameToCode dictionary for language code: " + code);
    return code;
}

void LanguageManager::SelectStartupLanguage() {
    std::string code = SaveUtils::GetString(SaveUtils::Language);
    if (!Find(&Language::code, code)) {
        // A language found from the device is not saved, so it is worked out again at the next
        // start; the English fallback is saved.
        code = OfDevice(RunSettings::Instance().language);
        if (code.empty()) SaveUtils::SetString(SaveUtils::Language, code = "en");
    }
    ScriptLocalization::SetLanguage(code);
}

void LanguageManager::PlayerSelectedNewLanguage(std::string name) {
    // A carriage return left at the end of a name would spoil the exact comparison below.
    std::erase(name, '\r');
    if (name == "...") return; // stands in a list before he has chosen
    const Language* language = Find(&Language::name, name);
    if (!language)
        return Log::Error("Player was able to choose language: " + name +
                          " but it isn't in the LocalizedLanguageNameToCode dictionary in LanguageManager.");
    if (language->code == CurrentLanguageCode()) return;
    SaveUtils::SetString(SaveUtils::Language, language->code);
    ScriptLocalization::SetLanguage(language->code);
    if (GameUtil::IsDebugVersion()) Log::Information("Language changed to: " + name + " (" + language->code + ")");
}
