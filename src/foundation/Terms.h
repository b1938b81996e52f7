#pragma once
#include "engine/Run.h"
#include "engine/Signal.h"
#include "engine/Text.h"
#include <span>
#include <unordered_map>

// The words of the game, by term, in the player's language. What is missing there is English; what is missing
// everywhere shows as its term, so that a finished sentence may stand in a term's place.
class ScriptLocalization : public Singleton<ScriptLocalization> {
public:
    // "{0}", "{1}" in the text are replaced by the arguments: texts and numbers.
    template <class... A> static std::string Get(std::string_view term, const A&... arguments) {
        const std::string texts[] = {Text::Of(arguments)..., {}};
        return Instance().Find(term, std::span(texts, sizeof...(A)));
    }
    static std::string GetEnglish(std::string_view term); // as it stands in the file
    static bool Has(std::string_view term);

    // "en", "pt-BR", "zh-CN": the codes in the names of content/texts.
    static const std::string& Language() { return Instance().language; }
    static void SetLanguage(const std::string& code);
    // Whoever shows words says them again. Open panels are built anew by themselves.
    inline static PerRun<Signal<>> OnLanguageChanged;

private:
    using Words = std::unordered_map<std::string, std::string, Text::Hash, std::equal_to<>>;
    friend Singleton;
    ScriptLocalization();
    static Words Read(const std::string& code);
    std::string Find(std::string_view term, std::span<const std::string> arguments) const;
    std::string language = "en";
    Words english, words;
};

// Say("screen.mail.title"): what nearly everybody wants of it.
template <class... A> std::string Say(std::string_view term, const A&... arguments) {
    return ScriptLocalization::Get(term, arguments...);
}
