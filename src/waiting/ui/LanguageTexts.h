#pragma once
#include "engine/widgets/Views.h"
#include "ui/Toast.h"

// What follows the language by itself, while it is shown.

// A few words over the world or on the screen: a term, with fixed texts around it.
class Localization_TextObjectToggler : public Label {
public:
    // "{#}" in the words becomes the replacement. An empty term changes nothing.
    void SetText_ByLocKey(const std::string& term, std::string before = {}, std::string after = {},
                          std::string replacement = {}, bool showTerm = true);
    // Words that are finished.
    void SetText(std::string text, std::string before = {}, std::string after = {});
    const std::string& GetText() const { return caption.text; }
    // White gives back the colours that it had.
    void SetColor(InfoTextColorID to);
    void Awake() override;

private:
    void Write();
    std::string term, before, after, replacement;
    bool showTerm = true;
    InfoTextColorID colour = InfoTextColorID::White;
    TextStyle own;
};

// Something that is only shown in English, or only in all other languages.
class Localization_ObjectHiderShower : public Component {
public:
    bool showInEnglish = false, showInNonEnglish = true;
    void Start() override;
};

// The picture that each language has for a widget; others keep the one that it has.
class AutoChoosePicByLanguage : public Component {
public:
    struct Item_AutoChoosePic {
        std::string language, sprite; // "ja"
    };
    std::vector<Item_AutoChoosePic> item_AutoChoosePics;
    void OnEnable() override;
};
