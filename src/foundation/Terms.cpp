/*
 * Loads the texts of a language from its JSON files and looks terms up in them. English is read
 * once, when the instance is made, and stays as the fallback. Find also puts the arguments into
 * the text. A change of language swaps the table first and raises the signal last, so listeners
 * already read the new words.
 */
#include "foundation/Terms.h"
#include "engine/Canvas.h"
#include "engine/ContentFiles.h"
#include "engine/RunSettings.h"

namespace {
// "window.market.title", and not "Wait..." or a sentence.
bool IsTerm(std::string_view text) {
    // Just the first dot counts. "UI/Time/Day" has none, so its absence is not logged.
    const std::size_t dot = text.find('.');
    return dot != text.npos && dot > 0 && dot + 1 < text.size() &&
           std::isalpha(static_cast<unsigned char>(text[dot - 1])) &&
           std::isalpha(static_cast<unsigned char>(text[dot + 1])) && text.find(' ') == text.npos;
}
} // namespace

ScriptLocalization::ScriptLocalization() : english(Read("en")) {}

ScriptLocalization::Words ScriptLocalization::Read(const std::string& code) {
    // "en.json" is home, "zoo.en.json" the zoo, "ui.en.json" what all of the game says.
    Words words;
    std::error_code error;
    // With an error code, a folder that can't be opened gives an empty loop instead of an
    // exception.
    for (const auto& file : std::filesystem::directory_iterator(RunSettings::Instance().content / "texts", error)) {
        const std::string name = file.path().filename();
        // The dot before the code matters: "garden.json" ends in "en.json" but isn't English.
        if (name != code + ".json" && !name.ends_with("." + code + ".json")) continue;
        Guarded("ScriptLocalization", [&] {
            const Json read = ContentFiles::Read("texts/" + name);
            words.reserve(words.size() + read.Members().size());
            for (const auto& [term, text] : read.Members()) words[term] = text.ToText();
        });
    }
    if (words.empty()) Log::Error("There are no words for the language " + code);
    return words;
}

std::string ScriptLocalization::Find(std::string_view term, std::span<const std::string> arguments) const {
    auto found = words.find(term);
    if (found == words.end()) found = english.find(term);
    if (found == english.end()) {
        if (IsTerm(term)) Log::Error("There is no text for " + std::string(term));
        return std::string(term);
    }
    // All at once: a name may look like the place of another argument.
    std::string text;
    for (std::string_view rest = found->second; !rest.empty();) {
        const bool isPlace = rest.size() > 2 && rest[0] == '{' && rest[2] == '}';
        // A character below '0' wraps to a huge index and fails the range check, as "{1}" does
        // with a single argument; the braces then stay in the text.
        const std::size_t which = isPlace ? std::size_t(rest[1] - '0') : arguments.size();
        text += which < arguments.size() ? std::string_view(arguments[which]) : rest.substr(0, 1);
        rest.remove_prefix(which < arguments.size() ? 3 : 1);
    }
    return text;
}

std::string ScriptLocalization::GetEnglish(std::string_view term) {
    const Words& english = Instance().english;
    const auto found = english.find(term);
    return found == english.end() ? std::string(term) : found->second;
}

bool ScriptLocalization::Has(std::string_view term) {
    return Instance().words.contains(term) || Instance().english.contains(term);
}

void ScriptLocalization::SetLanguage(const std::string& code) {
    ScriptLocalization& all = Instance();
    if (code == all.language) return;
    // English leaves this table empty, since its words are in the other one anyway.
    all.words = code == "en" ? Words() : Read(code);
    all.language = code;
    Canvas::SetLanguage(code);
    OnLanguageChanged->Raise();
}
