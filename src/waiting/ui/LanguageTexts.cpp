/*
 * Fits texts, objects and pictures to the current language. The text keeps its term and the words
 * around it, and puts them together again when the language changes. The hider decides at its
 * start and at each change, but the picture is chosen only when its object is enabled.
 */
#include "waiting/ui/LanguageTexts.h"
#include "engine/Text.h"
#include "ui/LanguageManager.h"

void Localization_TextObjectToggler::Awake() {
    ScriptLocalization::OnLanguageChanged->Connect(*this, [this] { Write(); });
}
void Localization_TextObjectToggler::SetText_ByLocKey(const std::string& key, std::string first, std::string last,
                                                      std::string number, bool show) {
    if (key.empty()) return;
    term = key;
    before = std::move(first);
    after = std::move(last);
    replacement = std::move(number);
    showTerm = show;
    Write();
}
void Localization_TextObjectToggler::Write() {
    if (term.empty()) return;
    std::string text = before + (showTerm ? ScriptLocalization::Get(term) : "") + after;
    // Done after joining, so a "{#}" in the fixed texts is replaced as well. Without a replacement
    // it stays visible.
    if (!replacement.empty()) text = Text::Replace(std::move(text), "{#}", replacement);
    caption.text = std::move(text);
}
void Localization_TextObjectToggler::SetText(std::string text, std::string first, std::string last) {
    // Without a term, Write leaves these words alone when the language changes.
    term.clear();
    caption.text = first + text + last;
}

void Localization_TextObjectToggler::SetColor(InfoTextColorID to) {
    if (to == colour) return;
    // Saved only on leaving White. Between two other colours the style is already a changed one,
    // and saving it would lose the original.
    if (colour == InfoTextColorID::White) own = caption.style;
    colour = to;
    struct Row {
        Colour letters, rim;
    };
    constexpr Row rows[] = {
        {Rgb(0xABE7FF), Rgb(0x00044B)}, {Rgb(0x5EFF8C), Rgb(0x000D06)}, {Rgb(0xAB0008), Rgb(0xFFFFFF)}};
    caption.style = own;
    // The rows are indexed by the colour's value, so those below White must keep to their order
    // and number.
    if (to >= InfoTextColorID::White) return;
    caption.style.colour = rows[std::size_t(to)].letters;
    caption.style.rim = rows[std::size_t(to)].rim;
}

void Localization_ObjectHiderShower::Start() {
    const auto show = [this] {
        GetObject().SetActive(LanguageManager::CurrentLanguageIsEnglish() ? showInEnglish : showInNonEnglish);
    };
    ScriptLocalization::OnLanguageChanged->Connect(*this, show);
    show();
}

void AutoChoosePicByLanguage::OnEnable() {
    const Ref<Sprite> target = GetObject().Get<Sprite>();
    for (const auto& [language, sprite] : item_AutoChoosePics)
        if (target && language == LanguageManager::CurrentLanguageCode() && !sprite.empty()) target->name = sprite;
}
